{
  queue: 3000,
  properties: {_MainTex: "black"},
  passes: [{tag: "SRPUnlit", state: {BlendSource: "SrcAlpha", BlendTarget: "OneMinusSrcAlpha", BlendSourceAlpha: "Zero", BlendTargetAlpha: "One", DepthTest: "Always"}}]
}
---
// A picture over the whole view that breaks like glass and falls out of its frame, shard by shard. The colour's alpha
// goes from 1 to 0 meanwhile.
VARYING vec2 place;
VARYING float rest;

#ifdef VERTEX
void main() {
  gl_Position = vec4(uv.xy * 2.0 - 1.0, 0.0, 1.0);
  place = uv.xy;
  rest = color.a;
}
#else
uniform sampler2D _MainTex;

vec2 Dice(vec2 cell) { return 0.15 + 0.7 * fract(sin(vec2(dot(cell, vec2(12.9, 78.2)), dot(cell, vec2(39.3, 11.1)))) * 4375.5); }

void main() {
  vec2 grid = place * vec2(8.0, 4.5), cell = floor(grid);
  vec2 shard;
  float nearest = 9.0, next = 9.0;
  for (int y = -1; y <= 1; ++y) {
    for (int x = -1; x <= 1; ++x) {
      vec2 other = cell + vec2(x, y);
      float away = distance(other + Dice(other), grid);
      if (away < nearest) {
        next = nearest;
        nearest = away;
        shard = other;
      } else {
        next = min(next, away);
      }
    }
  }
  vec2 dice = Dice(shard + 7.0);
  float fall = max(1.0 - rest - dice.x * 0.4, 0.0);
  vec4 picture = texture(_MainTex, place + vec2((dice.y - 0.5) * 0.2, 0.6 * fall) * fall + (dice - 0.5) * 0.012);
  float crack = smoothstep(0.05, 0.0, next - nearest);
  float middle = ((shard + Dice(shard)) / vec2(8.0, 4.5)).y;  // above and below stands what the player reads
  float seen = step(0.24, middle) * step(middle, 0.82) * (1.0 - smoothstep(0.15, 0.5, fall)) * picture.a;
  color0 = vec4(picture.rgb * (0.85 + 0.3 * dice.y) + crack * vec3(0.3, 0.34, 0.4), seen);
}
#endif

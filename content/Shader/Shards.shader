{
  queue: 3000,
  passes: [{tag: "SRPUnlit", state: {BlendSource: "SrcAlpha", BlendTarget: "OneMinusSrcAlpha", BlendSourceAlpha: "Zero", BlendTargetAlpha: "One", DepthTest: "Always"}}]
}
---
// Cracks run over the whole view, as over glass, and fade shard by shard. The colour's alpha goes from 1 to 0 meanwhile.
VARYING vec2 place;
VARYING float rest;

#ifdef VERTEX
void main() {
  gl_Position = vec4(uv.xy * 2.0 - 1.0, 0.0, 1.0);
  place = uv.xy;
  rest = color.a;
}
#else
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
  float crack = smoothstep(0.05, 0.0, next - nearest);
  float middle = ((shard + Dice(shard)) / vec2(8.0, 4.5)).y;  // above and below stands what the player reads
  float seen = step(0.24, middle) * step(middle, 0.82) * (1.0 - smoothstep(0.05, 0.4, fall));
  color0 = vec4(0.72, 0.82, 0.92, seen * (0.65 * crack + 0.08 * dice.y));
}
#endif

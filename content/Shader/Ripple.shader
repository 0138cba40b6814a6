{
  queue: 3100,
  properties: {_Strength: 0.05},
  passes: [{tag: "SRPUnlit", state: {BlendSource: "SrcAlpha", BlendTarget: "OneMinusSrcAlpha", BlendSourceAlpha: "Zero", BlendTargetAlpha: "One"}}]
}
---
// A ring of air that bends what is seen through it. Its renderer has a GrabPass beside it.
VARYING vec2 away;  // from the middle; 1 at the sides
VARYING vec4 tint;

#ifdef VERTEX
void main() {
  gl_Position = ClipPosition(position);
  away = uv.xy * 2.0 - 1.0;
  tint = color * _Tint;
}
#else
uniform sampler2D _GrabTexture;
uniform float _Strength;

void main() {
  float reach = length(away);
  float ring = smoothstep(0.5, 0.8, reach) * smoothstep(1.0, 0.8, reach);
  vec2 place = gl_FragCoord.xy * _Screen.zw;  // of the whole target, which the camera may not fill
  vec2 shift = away * vec2(_Screen.y / _Screen.x, 1.0) * ring * _Strength * tint.a;
  color0 = vec4(texture(_GrabTexture, place - shift).rgb + tint.rgb * ring * tint.a * 0.06, smoothstep(0.0, 0.2, ring));
}
#endif

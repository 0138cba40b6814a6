{
  queue: 3000,
  properties: {_Place: 0, _ShineColor: [1, 1, 1, 1]},
  passes: [{tag: "SRPUnlit", state: {BlendSource: "SrcAlpha", BlendTarget: "One", BlendSourceAlpha: "Zero", BlendTargetAlpha: "One"}}]
}
---
// Light that runs over a control, from the left (0) to the right (1).
VARYING vec2 point;
VARYING vec4 tint;

#ifdef VERTEX
void main() {
  gl_Position = ClipPosition(position);
  point = uv.xy;
  tint = color * _Tint;
}
#else
uniform float _Place;
uniform vec4 _ShineColor;

void main() {
  float away = point.x + point.y * 0.08 - _Place * 1.4 + 0.2;
  color0 = _ShineColor * tint;
  color0.a *= smoothstep(0.1, 0.0, abs(away)) * smoothstep(0.0, 0.08, point.x) * smoothstep(1.0, 0.92, point.x);
}
#endif

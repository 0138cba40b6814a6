{
  queue: 3000,
  properties: {_WaveTex: "black", _TintColor: "#1c4a50"},
  passes: [{tag: "SRPUnlit", state: {BlendSource: "SrcAlpha", BlendTarget: "OneMinusSrcAlpha", BlendSourceAlpha: "One"}}]
}
---
// Still water. A voice that is heard runs over it in rings.
VARYING vec2 place;

#ifdef VERTEX
void main() {
  gl_Position = ClipPosition(position);
  place = uv.xy;
}
#else
uniform sampler2D _WaveTex;
uniform vec4 _TintColor;

void main() {
  float way = abs(place.x - 0.5) * 2.0;
  float voice = texture(_WaveTex, vec2(way, 0.5)).r;
  float ripple = sin(place.y * place.y * 90.0 + way * 14.0) * 0.5 + 0.5;
  float shine = ripple * (0.06 + 0.5 * clamp(voice, 0.0, 1.0)) * place.y;
  color0 = vec4(_TintColor.rgb * (0.45 + 0.55 * place.y) + vec3(1.0, 0.8, 0.5) * shine, smoothstep(1.0, 0.93, place.y));
}
#endif

{
  properties: {_MainTex: "white", _GrayLerp: 1},
  keywords: ["_ENABLE_GRAY_BY_ALPHA"],
  passes: [{tag: "Copy", state: {DepthTest: "Always"}}]
}
---
VARYING vec2 place;

#ifdef VERTEX
void main() {
  gl_Position = vec4(position, 1.0);
  place = position.xy * 0.5 + 0.5;
}
#else
uniform sampler2D _MainTex;
uniform float _GrayLerp;

void main() {
  vec4 color = texture(_MainTex, place);
  float part = _GrayLerp;
#ifdef _ENABLE_GRAY_BY_ALPHA
  part *= color.a;
#endif
  color0 = vec4(mix(color.rgb, vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), part), color.a);
}
#endif

{
  properties: {_MainTex: "white", _Brightness: 1, _Saturation: 1, _Contrast: 1, _Gamma: 1},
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
uniform float _Brightness, _Saturation, _Contrast, _Gamma;

vec3 ControlColor(vec3 color) {
  color *= _Brightness;
  color = mix(vec3(dot(color, vec3(0.299, 0.587, 0.114))), color, _Saturation);
  color = max((color - 0.5) * _Contrast + 0.5, 0.0);
  return pow(color, vec3(_Gamma));
}

void main() {
  vec4 color = texture(_MainTex, place);
  color0 = vec4(ControlColor(color.rgb), color.a);
}
#endif

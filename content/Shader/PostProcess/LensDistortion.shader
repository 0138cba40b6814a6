{
  properties: {_MainTex: "white", _SourceTex: "white", _DisScale: 0.2, _Distortion: 0},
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
uniform sampler2D _SourceTex;
uniform float _DisScale, _Distortion;

void main() {
  vec2 far = place - 0.5;
  // The scale keeps the corners in the picture.
  color0 = texture(_SourceTex, 0.5 + far * (1.0 + _Distortion * dot(far, far)) / (1.0 + _Distortion * _DisScale));
}
#endif

{
  properties: {_BlitTex: "white", _Chroma_Params: [0, 0.5, 0.5, 0], _Chroma_Params2: [1, 0, 0, 0]},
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
uniform sampler2D _BlitTex;
uniform vec4 _Chroma_Params, _Chroma_Params2;

// Red and blue move apart from the centre on.
vec2 ChromaShift(vec2 point) {
  vec2 far = (point - _Chroma_Params.yz) * vec2(1.0, _Chroma_Params2.x);
  float reach = mix(length(far), abs(far.x), _Chroma_Params2.y) * 2.0;  // or from the sides only
  return far * _Chroma_Params.x * 0.02 * pow(max(reach, 0.0001), _Chroma_Params.w);
}

void main() {
  vec2 shift = ChromaShift(place);
  vec4 color = texture(_BlitTex, place);
  color0 = vec4(texture(_BlitTex, place - shift).r, color.g, texture(_BlitTex, place + shift).b, color.a);
}
#endif

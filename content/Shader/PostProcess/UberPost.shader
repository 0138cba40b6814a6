{
  properties: {_SourceTex: "white", _BloomResult: "black", _Intensity: 0, _Brightness: 1, _Saturation: 1, _Contrast: 1, _Gamma: 1,
               _Pixelate_Params: [1, 1, 1, 1], _Chroma_Params: [0, 0.5, 0.5, 0], _Chroma_Params2: [1, 0, 0, 0],
               _Vignette_Params1: [0, 0, 0, 0], _Vignette_Params2: [0, 0, 0, 0]},
  keywords: ["_BLOOM", "_COLOR_CONTROL", "_PIXELATE", "_CHROMATIC_ABERRATION"],
  variants: ["_BLOOM", "_COLOR_CONTROL", "_BLOOM _COLOR_CONTROL", "_CHROMATIC_ABERRATION", "_BLOOM _CHROMATIC_ABERRATION"],
  passes: [{tag: "Copy", state: {DepthTest: "Always"}}]
}
---
// Several effects over a picture at once.
VARYING vec2 place;

#ifdef VERTEX
void main() {
  gl_Position = vec4(position, 1.0);
  place = position.xy * 0.5 + 0.5;
}
#else
uniform sampler2D _SourceTex;

#ifdef _BLOOM
uniform sampler2D _BloomResult;
uniform float _Intensity;
#endif
#ifdef _PIXELATE
uniform vec4 _Pixelate_Params;  // the size of a cell
#endif
uniform vec4 _Vignette_Params1, _Vignette_Params2;

#ifdef _CHROMATIC_ABERRATION
uniform vec4 _Chroma_Params, _Chroma_Params2;

// Red and blue move apart from the centre on.
vec2 ChromaShift(vec2 point) {
  vec2 far = (point - _Chroma_Params.yz) * vec2(1.0, _Chroma_Params2.x);
  float reach = mix(length(far), abs(far.x), _Chroma_Params2.y) * 2.0;  // or from the sides only
  return far * _Chroma_Params.x * 0.02 * pow(max(reach, 0.0001), _Chroma_Params.w);
}
#endif

#ifdef _COLOR_CONTROL
uniform float _Brightness, _Saturation, _Contrast, _Gamma;

vec3 ControlColor(vec3 color) {
  color *= _Brightness;
  color = mix(vec3(dot(color, vec3(0.299, 0.587, 0.114))), color, _Saturation);
  color = max((color - 0.5) * _Contrast + 0.5, 0.0);
  return pow(color, vec3(_Gamma));
}
#endif

// 1 where the edges leave the picture as it is.
float Vignette(vec2 point) {
  vec2 far = abs(point - _Vignette_Params2.xy) * _Vignette_Params2.z;
  if (_Vignette_Params1.w > 0.5) far.x *= _Screen.x / _Screen.y;
  return pow(clamp(1.0 - dot(far, far), 0.0, 1.0), _Vignette_Params2.w);
}

void main() {
  vec2 point = place;
#ifdef _PIXELATE
  point = (floor(point / _Pixelate_Params.xy) + 0.5) * _Pixelate_Params.xy;
#endif
  vec4 color = texture(_SourceTex, point);
#ifdef _CHROMATIC_ABERRATION
  vec2 shift = ChromaShift(point);
  color.r = texture(_SourceTex, point - shift).r;
  color.b = texture(_SourceTex, point + shift).b;
#endif
#ifdef _BLOOM
  color.rgb += texture(_BloomResult, point).rgb * _Intensity;
#endif
#ifdef _COLOR_CONTROL
  color.rgb = ControlColor(color.rgb);
#endif
  if (_Vignette_Params2.z > 0.0) color.rgb *= mix(_Vignette_Params1.rgb, vec3(1.0), Vignette(point));
  color0 = color;
}
#endif

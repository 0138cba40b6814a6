{
  properties: {_MainTex: "white", _NoiseTex: "black", _StripColorAdjustColor: "#ffffff", _Indensity: 0},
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
uniform sampler2D _MainTex, _NoiseTex;
uniform vec4 _StripColorAdjustColor;
uniform float _Indensity;

void main() {
  float noise = texture(_NoiseTex, place).r;
  float moved = step(1.001 - _Indensity * 1.001, pow(noise, 3.0));
  vec4 color = texture(_MainTex, fract(place + vec2(noise * 0.5, noise * 0.1) * moved));
  color0 = vec4(mix(color.rgb, color.rgb * _StripColorAdjustColor.rgb, moved), color.a);
}
#endif

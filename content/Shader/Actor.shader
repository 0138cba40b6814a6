{
  queue: 3000,
  properties: {_MainTex: "white", _AlphaScale: 1, _Emission: [0, 0, 0, 0], _EmissionIntensity: 0, _TexScale: 1},
  passes: [{tag: "SRPUnlit", state: {BlendSource: "SrcAlpha", BlendTarget: "OneMinusSrcAlpha", BlendSourceAlpha: "One"}}]
}
---
VARYING vec2 texturePoint;
VARYING vec4 tint;

#ifdef VERTEX
void main() {
  gl_Position = ClipPosition(position);
  texturePoint = uv.xy;
  tint = color * _Tint;
}
#else
uniform sampler2D _MainTex;
uniform float _AlphaScale, _EmissionIntensity;
uniform vec4 _Emission;

void main() {
  color0 = texture(_MainTex, texturePoint) * tint;
  color0.rgb += _Emission.rgb * _EmissionIntensity;
  color0.a *= _AlphaScale;
}
#endif

{
  properties: {_MainTex: "white", _PixelSize: 2},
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
uniform vec4 _MainTex_TexelSize;
uniform float _PixelSize;

void main() {
  vec2 cells = _MainTex_TexelSize.zw / max(_PixelSize, 1.0);
  color0 = texture(_MainTex, (floor(place * cells) + 0.5) / cells);
}
#endif

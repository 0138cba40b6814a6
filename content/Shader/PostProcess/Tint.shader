{
  properties: {_MainTex: "white", _TintColor: "#ffffff", _AddColor: "#00000000"},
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
uniform vec4 _TintColor, _AddColor;

void main() { color0 = texture(_MainTex, place) * _TintColor + _AddColor; }
#endif

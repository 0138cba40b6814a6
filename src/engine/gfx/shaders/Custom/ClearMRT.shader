{
  properties: {_Color0: [0, 0, 0, 0], _Color1: [0, 0, 0, 0], _Color2: [0, 0, 0, 0], _Color3: [0, 0, 0, 0]},
  passes: [{tag: "Copy", state: {DepthTest: "Always"}}]
}
---
#ifdef VERTEX
void main() { gl_Position = vec4(position, 1.0); }
#else
uniform vec4 _Color0, _Color1, _Color2, _Color3;

void main() {
  color0 = _Color0;
  color1 = _Color1;
  color2 = _Color2;
  color3 = _Color3;
}
#endif

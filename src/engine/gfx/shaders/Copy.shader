{
  properties: {_MainTex: "white"},
  passes: [{tag: "Copy", state: {DepthTest: "Always"}}]
}
---
VARYING vec2 texturePoint;

#ifdef VERTEX
void main() {
  gl_Position = vec4(position, 1.0);
  texturePoint = position.xy * 0.5 + 0.5;
}
#else
uniform sampler2D _MainTex;

void main() { color0 = texture(_MainTex, texturePoint); }
#endif

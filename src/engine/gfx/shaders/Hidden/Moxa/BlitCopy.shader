{
  properties: {_MainTex: "white"},
  keywords: ["_DECK_HRS_CHECK"],
  passes: [{tag: "Copy", state: {DepthTest: "Always"}}]
}
---
#ifndef _DECK_HRS_CHECK
VARYING vec2 texturePoint;
#endif

#ifdef VERTEX
void main() {
  gl_Position = vec4(position, 1.0);
#ifndef _DECK_HRS_CHECK
  texturePoint = position.xy * 0.5 + 0.5;
#endif
}
#else
uniform sampler2D _MainTex;

void main() {
#ifdef _DECK_HRS_CHECK
  color0 = texelFetch(_MainTex, ivec2(gl_FragCoord.xy), 0);  // each pixel its own, unless two are shaded as one
#else
  color0 = texture(_MainTex, texturePoint);
#endif
}
#endif

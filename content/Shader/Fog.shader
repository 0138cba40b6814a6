{
  queue: 3000,
  properties: {_MainTex: "white", _TintColor: "#ffffff"},
  passes: [{tag: "SRPUnlit", state: {BlendSource: "SrcAlpha", BlendTarget: "OneMinusSrcAlpha", BlendSourceAlpha: "One"}}]
}
---
// Covers a map where its mask is dark.
VARYING vec2 texturePoint;
VARYING vec4 tint;
VARYING vec3 worldPoint;

#ifdef VERTEX
void main() {
  gl_Position = ClipPosition(position);
  worldPoint = (_ObjectToWorld * vec4(position, 1.0)).xyz;
  texturePoint = uv.xy;
  tint = color * _Tint;
}
#else
uniform sampler2D _MainTex;

void main() {
  color0 = tint;
  color0.a *= (1.0 - texture(_MainTex, texturePoint).r) * MaskAt(worldPoint);
}
#endif

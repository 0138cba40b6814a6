{
  queue: 3000,
  properties: {_MainTex: "white", _Color: "#ffffff"},
  passes: [{tag: "SRPUnlit", state: {BlendSource: "SrcAlpha", BlendTarget: "OneMinusSrcAlpha",
                                     BlendSourceAlpha: "One"}}]
}
---
VARYING vec2 texturePoint;
VARYING vec4 tint;

#ifdef VERTEX
uniform vec4 _Color;
uniform vec4 _MainTex_ST;

void main() {
  gl_Position = ClipPosition(position);
  texturePoint = uv.xy * _MainTex_ST.xy + _MainTex_ST.zw;
  tint = color * _Color * _Tint;
}
#else
uniform sampler2D _MainTex;

void main() { color0 = texture(_MainTex, texturePoint) * tint; }
#endif

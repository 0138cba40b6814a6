{
  queue: 3000,
  properties: {_MainTex: "black", _TintColor: "#ffffff", _ZWriteMode: 0, _CullMode: 0, _BlendTarget: 10},
  passes: [{tag: "SRPUnlit", state: {BlendSource: "SrcAlpha", BlendTarget: "_BlendTarget", BlendSourceAlpha: "One",
                                     DepthWrite: "_ZWriteMode", Cull: "_CullMode"}}]
}
---
VARYING vec2 texturePoint;
VARYING vec4 tint;

#ifdef VERTEX
uniform vec4 _TintColor;
uniform vec4 _MainTex_ST;

void main() {
  gl_Position = ClipPosition(position);
  texturePoint = uv.xy * _MainTex_ST.xy + _MainTex_ST.zw;
  tint = color * _TintColor * _Tint;
}
#else
uniform sampler2D _MainTex;

void main() { color0 = texture(_MainTex, texturePoint) * tint; }
#endif

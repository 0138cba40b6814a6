{
  queue: 3000,
  properties: {_MainTex: "white", _Color: "#ffffff", _TintColor: "#ffffff", _GrayscaleLerp: 0},
  keywords: ["_ENABLEGRAYSCALE_ON"],
  passes: [{tag: "SRPUnlit", state: {BlendSource: "SrcAlpha", BlendTarget: "OneMinusSrcAlpha",
                                     BlendSourceAlpha: "One"}}]
}
---
VARYING vec2 texturePoint;
VARYING vec4 tint;
VARYING vec3 worldPoint;

#ifdef VERTEX
uniform vec4 _Color;
uniform vec4 _MainTex_ST;

void main() {
  gl_Position = ClipPosition(position);
  worldPoint = (_ObjectToWorld * vec4(position, 1.0)).xyz;
  texturePoint = uv.xy * _MainTex_ST.xy + _MainTex_ST.zw;
  tint = color * _Color * _Tint;
}
#else
uniform sampler2D _MainTex;
uniform vec4 _TintColor;  // may exceed 1
uniform float _GrayscaleLerp;

void main() {
  color0 = texture(_MainTex, texturePoint) * tint;
#ifdef _ENABLEGRAYSCALE_ON
  color0.rgb = mix(color0.rgb, vec3(dot(color0.rgb, vec3(0.299, 0.587, 0.114))), _GrayscaleLerp);
#endif
  color0 *= _TintColor;
  color0.a *= MaskAt(worldPoint);
}
#endif

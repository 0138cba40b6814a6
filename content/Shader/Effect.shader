{
  queue: 3000,
  properties: {_MainTex: "white", _Color: "#ffffff", _BlendDst: 10, _Cull: 0, _Repeat: 0},
  passes: [{tag: "SRPUnlit", state: {BlendSource: "SrcAlpha", BlendTarget: "_BlendDst", BlendSourceAlpha: "Zero",
                                     BlendTargetAlpha: "One", Cull: "_Cull"}}]
}
---
// Parts of effects, which no light changes. With _BlendDst 1 they shine, with _Repeat 1 lines have a picture for each piece.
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
uniform float _Repeat;

void main() {
  vec2 point = vec2(mix(texturePoint.x, fract(texturePoint.x), _Repeat), texturePoint.y);
  color0 = texture(_MainTex, point) * tint;
}
#endif

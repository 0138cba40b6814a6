{
  queue: 3000,
  properties: {_MainTex: "white", _MaskTex: "black", _MaskTex_ST: [1, 1, 0, 1], _TintColor: "#ffffff"},
  passes: [{tag: "SRPUnlit", state: {BlendSource: "SrcAlpha", BlendTarget: "One", BlendSourceAlpha: "Zero", BlendTargetAlpha: "One"}}]
}
---
// Lamplight behind broken glass: it shines through panes and holes, and little over iron. The mask lets it rise.
VARYING vec2 place;

#ifdef VERTEX
void main() {
  gl_Position = ClipPosition(position);
  place = uv.xy;
}
#else
uniform sampler2D _MainTex, _MaskTex;
uniform vec4 _TintColor, _MaskTex_ST;

void main() {
  float light = texture(_MaskTex, clamp(place * _MaskTex_ST.xy + _MaskTex_ST.zw, 0.0, 1.0)).a;
  float iron = smoothstep(0.7, 0.95, texture(_MainTex, place).a);
  color0 = vec4(_TintColor.rgb, _TintColor.a * light * mix(1.0, 0.12, iron));
}
#endif

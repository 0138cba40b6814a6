{
  queue: 3000,
  properties: {_MainTex: "white", _TintColor: "#ffffff", _BlendSrc: 5, _BlendDst: 10, _ShapeType: 0,
               _FalloffIntensity: 0.65, _FalloffOffset: [0, 0, 0, 0], _InnerAngle: 1, _OutterAngle: 1, _InnerRange: 1},
  passes: [{tag: "SRPUnlit", state: {BlendSource: "_BlendSrc", BlendTarget: "_BlendDst", BlendSourceAlpha: "One",
                                     BlendTargetAlpha: "OneMinusSrcAlpha"}}]
}
---
// A picture, or the glow of a light, in one colour.
VARYING vec3 shapePoint;
VARYING vec4 tint;

#ifdef VERTEX
uniform vec4 _TintColor;

void main() {
  gl_Position = ClipPosition(position);
  shapePoint = uv.xyz;
  tint = _TintColor * _Tint;
}
#else
uniform sampler2D _MainTex;
uniform float _ShapeType, _FalloffIntensity, _InnerRange;

void main() {
  float rest = shapePoint.z;
  if (_ShapeType < 0.5) rest = 1.0;
  else if (_ShapeType > 1.5) rest = clamp((1.0 - length(shapePoint.xy * 2.0 - 1.0)) * _InnerRange, 0.0, 1.0);
  color0 = texture(_MainTex, shapePoint.xy) * tint;
  color0.a *= pow(rest, 1.0 / max(_FalloffIntensity, 0.01));
}
#endif

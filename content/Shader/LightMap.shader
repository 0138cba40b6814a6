{
  queue: 3000,
  merge: false,
  properties: {
    _MainTex: "white", _HighlightColor: "#000000", _BrightColor: "#000000", _AmbientColor: "#ffffff",
    _Pos: [0, 0, 0, 0], _Luminosity: 0.5, _Emission: 0, _HighlightThickness: 1,
    _ShapeType: 0, _FalloffIntensity: 0.65, _FalloffOffset: [0, 0, 0, 0], _InnerAngle: 1, _OutterAngle: 1, _InnerRange: 1,
    _ShadowMap: "black", _ShadowDepth: 1
  },
  keywords: ["LIGHT_INFO", "BRIGHT_INFO", "HIGH_LIGHT_INFO", "AMBIENT_INFO", "MRT_LIGHT_MAP", "USE_SHADOW"],
  variants: ["MRT_LIGHT_MAP", "MRT_LIGHT_MAP USE_SHADOW"],
  passes: [{tag: "LightMap", state: {DepthTest: "Always", BlendSource: "One", BlendTarget: "OneMinusSrcAlpha"}}]
}
---
// Writes what a light does into the light maps. Directions and ambient colours take the place of what is there,
// brightness and highlights add up.
VARYING vec3 shapePoint;  // where in the shape, and how far inside
VARYING vec2 fromCenter;
VARYING vec2 worldPoint;

#ifdef VERTEX
uniform vec4 _Pos;

void main() {
  gl_Position = ClipPosition(position);
  shapePoint = uv.xyz;
  fromCenter = position.xy - _Pos.xy;
  worldPoint = (_ObjectToWorld * vec4(position, 1.0)).xy;
}
#else
uniform sampler2D _MainTex, _ShadowMap;
uniform vec4 _HighlightColor, _BrightColor, _AmbientColor;
uniform float _Luminosity, _Emission, _HighlightThickness, _GlobalEmission;
uniform float _ShapeType, _FalloffIntensity, _InnerAngle, _OutterAngle, _InnerRange;
uniform mat4 _ShadowVP;
uniform float _ShadowStrength;
uniform float _ShadowDepth;  // where the surface lies on which shadows fall

float Falloff() {
  float rest = shapePoint.z;
  if (_ShapeType < 0.5) return 1.0;
  if (_ShapeType > 1.5) {
    vec2 way = shapePoint.xy * 2.0 - 1.0;
    float turn = abs(atan(way.x, way.y)) / 3.14159265;
    float edge = _OutterAngle * (1.0 - _InnerAngle);
    rest = clamp((1.0 - length(way)) * _InnerRange, 0.0, 1.0);
    if (_OutterAngle < 0.999) rest *= clamp((_OutterAngle - turn) / max(edge, 0.001), 0.0, 1.0);
  }
  return pow(rest, 1.0 / max(_FalloffIntensity, 0.01));
}

float Shadow() {
#ifdef USE_SHADOW
  vec4 seen = _ShadowVP * vec4(worldPoint, _ShadowDepth, 1.0);
  vec2 place = seen.xy / seen.w * 0.5 + 0.5;
  if (place == clamp(place, 0.0, 1.0)) return texture(_ShadowMap, place).r * _ShadowStrength;
#endif
  return 0.0;
}

void main() {
  float power = texture(_MainTex, shapePoint.xy).a * Falloff() * (1.0 - Shadow());
  float strength = power * clamp(_Luminosity * 2.0, 0.0, 1.0);
  vec2 towards = length(fromCenter) > 0.001 ? -normalize(fromCenter) : vec2(0.0);
  vec4 info = vec4(towards * 0.5 + 0.5, max(_Emission, _GlobalEmission), 1.0) * strength;
  vec4 bright = vec4(_BrightColor.rgb * power * _Luminosity * 2.0, 0.0);
  vec4 highlight = vec4(_HighlightColor.rgb * power * _HighlightThickness, 0.0);
  vec4 ambient = vec4(_AmbientColor.rgb, 1.0) * strength;
#ifdef MRT_LIGHT_MAP
  color0 = info;
  color1 = bright;
  color2 = highlight;
  color3 = ambient;
#elif defined(BRIGHT_INFO)
  color0 = bright;
#elif defined(HIGH_LIGHT_INFO)
  color0 = highlight;
#elif defined(AMBIENT_INFO)
  color0 = ambient;
#else
  color0 = info;
#endif
}
#endif

{
  queue: 3000,
  properties: {
    _MainTex: "white", _BrightTex: "white", _AlphaScale: 1, _Emission: [0, 0, 0, 0], _EmissionIntensity: 0, _TexScale: 1,
    _HighlightThickness: 1, _LocalWindTex: "black", _WindParam: [0, 0, 0, 0], _OutlineColor: [0, 0, 0, 0]
  },
  keywords: ["_UNLIT", "_USE_SCENE_LIGHT", "_BENDS"],
  variants: ["_UNLIT", "_USE_SCENE_LIGHT", "_USE_SCENE_LIGHT _BENDS"],
  passes: [
    {tag: "SRPUnlit", state: {BlendSource: "SrcAlpha", BlendTarget: "OneMinusSrcAlpha", BlendSourceAlpha: "One"}},
    {tag: "ShadowCaster", state: {DepthTest: "Always", BlendOperation: "Max"}},
    {tag: "OutLine", state: {BlendSource: "SrcAlpha", BlendTarget: "OneMinusSrcAlpha", BlendSourceAlpha: "One"}},
    {tag: "OutLine", state: {BlendSource: "SrcAlpha", BlendTarget: "OneMinusSrcAlpha", BlendSourceAlpha: "One"}},
    {tag: "OutLine", state: {BlendSource: "SrcAlpha", BlendTarget: "OneMinusSrcAlpha", BlendSourceAlpha: "One"}},
    {tag: "OutLine", state: {BlendSource: "SrcAlpha", BlendTarget: "OneMinusSrcAlpha", BlendSourceAlpha: "One"}}
  ]
}
---
// Fighters, and with _USE_SCENE_LIGHT what stands around them.
VARYING vec2 texturePoint;
VARYING vec4 tint;
VARYING vec3 seen;

#ifdef VERTEX
uniform mat4 _ShadowVP;     // of the light that looks for shadows
uniform vec4 _PreTransform;  // its casters are scaled and moved by this

void main() {
#if PASS == 1
  vec4 place = _ObjectToWorld * vec4(position.xy * _PreTransform.xy, position.z, 1.0);
  gl_Position = _ShadowVP * (place + vec4(_PreTransform.zw, 0.0, 0.0));
#elif PASS > 1  // the outline: the whole figure in one colour, moved to each side behind itself
  const vec2 sides[4] = vec2[](vec2(1.0, 0.6), vec2(-1.0, 0.6), vec2(1.0, -0.6), vec2(-1.0, -0.6));
  gl_Position = ClipPosition(position + vec3(sides[PASS - 2] * 0.04, 0.0));
#else
  gl_Position = ClipPosition(position);
#endif
  texturePoint = uv.xy;
  tint = color * _Tint;
  seen = gl_Position.xyw;
}
#else
uniform sampler2D _MainTex;
uniform float _AlphaScale, _EmissionIntensity;
uniform vec4 _Emission, _OutlineColor;

#ifdef _BENDS
uniform sampler2D _LocalWindTex;  // how far it is bent aside and up, with 0 in the middle
uniform vec4 _WindParam;          // by how much at most

// Grass: its roots stand, its tips sway a little and lie down when somebody comes.
vec2 PaintPoint() {
  vec2 bend = (texture(_LocalWindTex, texturePoint).rg * 2.0 - 1.0) * _WindParam.xy * vec2(0.24, 0.2);
  bend.x += sin(_Time.x * 1.4 + texturePoint.x * 11.0) * 0.012;
  return texturePoint - bend * texturePoint.y * texturePoint.y;
}
#else
vec2 PaintPoint() { return texturePoint; }
#endif

#if PASS == 0 && !defined(_UNLIT)
uniform sampler2D _BrightTex;
uniform float _HighlightThickness;
#ifdef _USE_SCENE_LIGHT
#define INFO _SLightMap
#define BRIGHT _SBrightMap
#define HIGHLIGHT _SHighlightMap
#define AMBIENT _SAmbientMap
#else
#define INFO _LightMap
#define BRIGHT _BrightMap
#define HIGHLIGHT _HighlightMap
#define AMBIENT _AmbientMap
#endif
uniform sampler2D INFO, BRIGHT, HIGHLIGHT, AMBIENT;

// Light maps are at least 32 pixels wide: a smaller one means that there are no lights.
vec3 Lit(vec4 paint, vec2 point) {
  if (textureSize(AMBIENT, 0).x < 32) return paint.rgb;
  vec2 place = seen.xy / seen.z * 0.5 + 0.5;
  vec3 light = texture(AMBIENT, place).rgb;
  light += texture(BRIGHT, place).rgb * texture(_BrightTex, point).rgb;
  vec4 info = texture(INFO, place);
  // An edge that faces the light shines: there is nothing a few pixels further.
  vec2 towards = (info.rg * 2.0 - 1.0) * _HighlightThickness * 2.0;
  vec2 further = point + dFdx(point) * towards.x + dFdy(point) * towards.y;
  float edge = clamp(paint.a - texture(_MainTex, further).a, 0.0, 1.0);
  light += info.b;
#ifndef _USE_SCENE_LIGHT
  float most = max(max(light.r, light.g), light.b);
  light = mix(light, vec3(most), 0.45) / max(most / 1.2, 1.0);  // coats keep their colour below a lamp, and skin stays skin where several meet
#endif
  return paint.rgb * light + texture(HIGHLIGHT, place).rgb * edge;
}
#endif

// Skin and lamps are light and warm, eyes are dark; all else is a coat.
float Cloth(vec3 paint) {
  return smoothstep(0.12, 0.2, max(max(paint.r, paint.g), paint.b)) * (1.0 - smoothstep(0.6, 0.72, paint.r));
}

void main() {
  vec2 point = PaintPoint();
  vec4 paint = texture(_MainTex, point);
#if PASS == 1
  color0 = vec4(paint.a * tint.a * _AlphaScale);
#elif PASS > 1
  color0 = vec4(_OutlineColor.rgb, paint.a * tint.a * _AlphaScale * _OutlineColor.a);
#else
  color0 = paint * tint;
#ifndef _UNLIT
  color0.rgb = Lit(color0, point);
#endif
  color0.rgb += _Emission.rgb * _EmissionIntensity * mix(1.0, Cloth(paint.rgb), _Emission.a);
  color0.a *= _AlphaScale;
#endif
}
#endif

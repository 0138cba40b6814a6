{
  queue: 3000,
  properties: {
    _FaceColor: "#ffffff", _FaceDilate: 0,
    _OutlineColor: "#000000", _OutlineWidth: 0,
    _UnderlayColor: "#00000000", _UnderlayOffset: [0, 0, 0, 0], _UnderlayDilate: 0, _UnderlaySoftness: 0,
    _TintColor: "#ffffff", _GrayscaleLerp: 0,
    _TypewriterOn: 0, _TypewriterPosition: 100000, _TypewriterWidth: 1
  },
  keywords: ["TYPEWRITER_ON", "_ENABLEGRAYSCALE_ON"],
  passes: [{tag: "SRPUnlit", state: {BlendSource: "One", BlendTarget: "OneMinusSrcAlpha"}}]
}
---
// Widths are measured in parts of the distance that the atlas knows on each side of an edge.
VARYING vec4 glyph;  // place in the atlas in texels, extra weight, number of the character and how far into it
VARYING vec4 tint;
VARYING vec3 worldPoint;

#ifdef VERTEX
void main() {
  gl_Position = ClipPosition(position);
  worldPoint = (_ObjectToWorld * vec4(position, 1.0)).xyz;
  glyph = uv;
  tint = color * _Tint;
}
#else
uniform sampler2D _GlyphAtlas;
uniform vec4 _FaceColor;
uniform float _FaceDilate;
uniform vec4 _OutlineColor;
uniform float _OutlineWidth;
uniform vec4 _UnderlayColor;
uniform vec4 _UnderlayOffset;  // in parts of the font size
uniform float _UnderlayDilate;
uniform float _UnderlaySoftness;
uniform vec4 _TintColor;  // may exceed 1
uniform float _GrayscaleLerp;
uniform float _TypewriterOn;  // for one text; the keyword is for all of a material
uniform float _TypewriterPosition;
uniform float _TypewriterWidth;

const float range = 6.0;      // as GlyphAtlas has it
const float emTexels = 40.0;

// From -1 to 1, above 0 inside of the shape.
float Inside(vec2 texel) { return texture(_GlyphAtlas, texel / vec2(textureSize(_GlyphAtlas, 0))).r * 2.0 - 1.0; }

void main() {
  float sharpness = range / max(length(fwidth(glyph.xy)) * 0.7071, 0.001);  // pixels in the whole distance
  float weight = glyph.z + _FaceDilate;
  float inside = Inside(glyph.xy) + weight;
  float face = clamp(inside * sharpness + 0.5, 0.0, 1.0);
  vec4 faceColor = _FaceColor * tint;
  color0 = vec4(faceColor.rgb * faceColor.a, faceColor.a) * face;

  if (_OutlineWidth > 0.0) {
    float outline = clamp((inside + _OutlineWidth) * sharpness + 0.5, 0.0, 1.0);
    float alpha = _OutlineColor.a * tint.a;
    color0 += vec4(_OutlineColor.rgb * alpha, alpha) * max(outline - face, 0.0);
  }
  if (_UnderlayColor.a > 0.0) {
    float below = Inside(glyph.xy - _UnderlayOffset.xy * emTexels) + weight + _UnderlayDilate;
    float shadow = clamp(below / (1.0 / sharpness + _UnderlaySoftness) + 0.5, 0.0, 1.0);
    float alpha = _UnderlayColor.a * tint.a * shadow;
    color0 += vec4(_UnderlayColor.rgb * alpha, alpha) * (1.0 - color0.a);
  }
#ifdef TYPEWRITER_ON
  bool isTyping = true;
#else
  bool isTyping = _TypewriterOn > 0.5;
#endif
  if (isTyping) {
    color0 *= clamp((_TypewriterPosition + _TypewriterWidth - glyph.w) / max(_TypewriterWidth, 0.001), 0.0, 1.0);
  }
#ifdef _ENABLEGRAYSCALE_ON
  color0.rgb = mix(color0.rgb, vec3(dot(color0.rgb, vec3(0.299, 0.587, 0.114))), _GrayscaleLerp);
#endif
  color0.rgb *= _TintColor.rgb;
  color0 *= _TintColor.a;
  color0 *= MaskAt(worldPoint);
}
#endif

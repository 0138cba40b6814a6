{
  properties: {_MainTex: "white", _SourceTex: "white", _LastUpTex: "black", _BlurThreashold: 0, _BlurRange: 0, _Threshold: 1,
               _Intensity: 1, _MinLuminance: 0.1},
  keywords: ["_ADDITIVE"],
  passes: [
    {tag: "Copy", state: {DepthTest: "Always"}},
    {tag: "Copy", state: {DepthTest: "Always"}},
    {tag: "Copy", state: {DepthTest: "Always"}},
    {tag: "Copy", state: {DepthTest: "Always"}},
    {tag: "Copy", state: {DepthTest: "Always"}}
  ]
}
---
// 0 keeps what is bright, 1 makes a picture smaller, 2 larger again, 3 puts it over the sharp one where that is bright
// enough, 4 adds it as light.
VARYING vec2 place;

#ifdef VERTEX
void main() {
  gl_Position = vec4(position, 1.0);
  place = position.xy * 0.5 + 0.5;
}
#else
uniform sampler2D _MainTex;
uniform vec4 _MainTex_TexelSize;

vec4 Box(float far) {
  vec4 offset = vec4(-far, -far, far, far) * _MainTex_TexelSize.xyxy;
  return (texture(_MainTex, place + offset.xy) + texture(_MainTex, place + offset.zy) +
          texture(_MainTex, place + offset.xw) + texture(_MainTex, place + offset.zw)) * 0.25;
}

float Brightness(vec3 color) { return max(max(color.r, color.g), color.b); }

#if PASS == 0
uniform float _Threshold;

void main() {
  vec4 color = texture(_MainTex, place);
  float brightness = Brightness(color.rgb);
  color0 = vec4(color.rgb * max(brightness - _Threshold, 0.0) / max(brightness, 0.0001), color.a);
}
#elif PASS == 1
void main() { color0 = Box(1.0); }
#elif PASS == 2
uniform sampler2D _LastUpTex;  // of this size, from the way down

void main() {
#ifdef _ADDITIVE
  color0 = (Box(0.75) + texture(_LastUpTex, place)) * 0.5;
#else
  color0 = Box(0.75);
#endif
}
#else
uniform sampler2D _SourceTex;
uniform float _BlurThreashold, _BlurRange, _Intensity, _MinLuminance;

void main() {
  vec4 sharp = texture(_SourceTex, place), blurred = Box(0.5);
#if PASS == 3
  float part = _BlurThreashold + _BlurRange < 0.0001
                   ? 1.0
                   : clamp((Brightness(sharp.rgb) - _BlurThreashold) / max(_BlurRange, 0.0001), 0.0, 1.0);
  color0 = mix(sharp, blurred, part);
#else
  vec3 light = max(blurred.rgb - _MinLuminance * 0.1, 0.0);
  color0 = vec4(sharp.rgb + light * _Intensity, sharp.a);
#endif
}
#endif
#endif

{
  properties: {_MainTex: "white", _SourceTex: "black", _BloomResult: "black", _Threshold: 1, _Intensity: 1},
  passes: [
    {tag: "Copy", state: {DepthTest: "Always"}},
    {tag: "Copy", state: {DepthTest: "Always"}},
    {tag: "Copy", state: {DepthTest: "Always"}},
    {tag: "Copy", state: {DepthTest: "Always"}},
    {tag: "Copy", state: {DepthTest: "Always"}},
    {tag: "Copy", state: {DepthTest: "Always"}},
    {tag: "Copy", state: {DepthTest: "Always", BlendTarget: "One"}}
  ]
}
---
// 0 keeps what is bright, 5 makes it smaller, 6 larger again, 4 adds it to the picture. The others copy.
VARYING vec2 place;

#ifdef VERTEX
void main() {
  gl_Position = vec4(position, 1.0);
  place = position.xy * 0.5 + 0.5;
}
#else
uniform sampler2D _MainTex;
uniform vec4 _MainTex_TexelSize;

vec3 Box(float far) {
  vec4 offset = vec4(-far, -far, far, far) * _MainTex_TexelSize.xyxy;
  return (texture(_MainTex, place + offset.xy).rgb + texture(_MainTex, place + offset.zy).rgb +
          texture(_MainTex, place + offset.xw).rgb + texture(_MainTex, place + offset.zw).rgb) * 0.25;
}

#if PASS == 0
uniform float _Threshold;

void main() {
  vec3 color = Box(1.0);
  float brightness = max(max(color.r, color.g), color.b);
  color0 = vec4(color * max(brightness - _Threshold, 0.0) / max(brightness, 0.0001), 1.0);
}
#elif PASS == 4
uniform sampler2D _SourceTex, _BloomResult;
uniform float _Intensity;

void main() {
  vec4 color = texture(_SourceTex, place);
  color0 = vec4(color.rgb + texture(_BloomResult, place).rgb * _Intensity, color.a);
}
#elif PASS == 5
void main() { color0 = vec4(Box(1.0), 1.0); }
#elif PASS == 6
void main() { color0 = vec4(Box(0.5), 1.0); }  // samples further apart would make four dots of one
#else
void main() { color0 = texture(_MainTex, place); }
#endif
#endif

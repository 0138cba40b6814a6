{
  properties: {_MainTex: "white", _SourceTex: "black", _BloomResult: "black", _LutTex: "white",
               _Threshold: [1, 0.5, 1, 0.5],
               _Params: [65472, 1, 3, 5], _Intensity: 1},
  passes: [
    {tag: "Copy", state: {DepthTest: "Always"}},
    {tag: "Copy", state: {DepthTest: "Always"}},
    {tag: "Copy", state: {DepthTest: "Always"}},
    {tag: "Copy", state: {DepthTest: "Always"}},
    {tag: "Copy", state: {DepthTest: "Always", BlendTarget: "One"}},
    {tag: "Copy", state: {DepthTest: "Always", BlendTarget: "One"}},
    {tag: "Copy", state: {DepthTest: "Always"}}
  ]
}
---
// 0 and 1 keep what is bright, 2 and 3 make it smaller, 4 and 5 larger again, the second of each with fewer samples;
// 6 adds it to the picture.
VARYING vec2 place;

#ifdef VERTEX
void main() {
  gl_Position = vec4(position, 1.0);
  place = position.xy * 0.5 + 0.5;
}
#else
uniform sampler2D _MainTex;
uniform vec4 _MainTex_TexelSize;
uniform vec4 _Params;  // the brightest value, intensity, the end of the table, how far samples lie apart

vec3 Sample(vec2 offset) { return min(texture(_MainTex, place + offset * _MainTex_TexelSize.xy).rgb, _Params.x); }
vec3 Box(float far) {
  return (Sample(vec2(-far, -far)) + Sample(vec2(far, -far)) + Sample(vec2(-far, far)) + Sample(vec2(far, far))) * 0.25;
}

#if PASS <= 1
uniform sampler2D _LutTex;
uniform vec4 _Threshold;  // of linear brightness: the limit, the begin of the knee, its width, 0.25 / its half

vec3 KeepBright(vec3 color) {
  float brightness = max(max(color.r, color.g), color.b);
  float linear = pow(texture(_LutTex, vec2(brightness / _Params.z, 0.5)).r * _Params.z, 2.2);
  float knee = clamp(linear - _Threshold.y, 0.0, _Threshold.z);
  return color * max(_Threshold.w * knee * knee, linear - _Threshold.x) / max(linear, 0.0001);
}

#if PASS == 0
void main() { color0 = vec4(KeepBright(Box(0.5)), 1.0); }
#else
void main() { color0 = vec4(KeepBright(Sample(vec2(0.0))), 1.0); }
#endif
#elif PASS == 2
void main() { color0 = vec4((Box(0.5) * 2.0 + Box(min(_Params.w, 2.5))) / 3.0, 1.0); }
#elif PASS == 3
void main() { color0 = vec4(Box(1.0), 1.0); }
// Samples of the smaller picture must overlap, or a single bright dot falls apart into four.
#elif PASS == 4
void main() { color0 = vec4((Box(0.5) * 2.0 + Box(min(_Params.w, 1.0))) / 3.0, 1.0); }
#elif PASS == 5
void main() { color0 = vec4(Box(0.5), 1.0); }
#else
uniform sampler2D _SourceTex, _BloomResult;
uniform float _Intensity;

void main() {
  vec4 color = texture(_SourceTex, place);
  color0 = vec4(color.rgb + texture(_BloomResult, place).rgb * _Intensity, color.a);
}
#endif
#endif

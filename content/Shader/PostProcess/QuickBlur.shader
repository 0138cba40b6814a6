{
  properties: {_MainTex: "white", _SourceTex: "white", _BlurThreashold: 0, _BlurRange: 0},
  keywords: ["_ZeroRange"],
  variants: ["_ZeroRange"],
  passes: [
    {tag: "Copy", state: {DepthTest: "Always"}},
    {tag: "Copy", state: {DepthTest: "Always"}},
    {tag: "Copy", state: {DepthTest: "Always"}},
    {tag: "Copy", state: {DepthTest: "Always"}}
  ]
}
---
// 1 makes a picture smaller, 2 larger again, 3 puts it over the sharp one. 0 copies.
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

#if PASS == 0
void main() { color0 = texture(_MainTex, place); }
#elif PASS == 1
void main() { color0 = Box(1.0); }
#elif PASS == 2
void main() { color0 = Box(0.75); }
#else
uniform sampler2D _SourceTex;
uniform float _BlurThreashold, _BlurRange;

void main() {
#ifdef _ZeroRange
  color0 = Box(0.75);
#else
  vec4 sharp = texture(_SourceTex, place);
  float brightness = max(max(sharp.r, sharp.g), sharp.b);
  color0 = mix(sharp, Box(0.75), clamp((brightness - _BlurThreashold) / max(_BlurRange, 0.0001), 0.0, 1.0));
#endif
}
#endif
#endif

{
  properties: {_MainTex: "white", _SourceTex: "white", _Center: [0.5, 0.5, 0, 0], _Threshold: 0.1, _Distance: 20},
  passes: [
    {tag: "Copy", state: {DepthTest: "Always"}},
    {tag: "Copy", state: {DepthTest: "Always"}},
    {tag: "Copy", state: {DepthTest: "Always"}}
  ]
}
---
// 1 smears a picture, 2 puts it over the sharp one. 0 copies.
VARYING vec2 place;

#ifdef VERTEX
void main() {
  gl_Position = vec4(position, 1.0);
  place = position.xy * 0.5 + 0.5;
}
#else
uniform sampler2D _MainTex;
uniform vec4 _MainTex_TexelSize;

#if PASS == 0
void main() { color0 = texture(_MainTex, place); }
#elif PASS == 1
uniform float _Distance;  // in pixels, at the edge
uniform vec4 _Center;

void main() {
  vec2 step = (place - _Center.xy) * 2.0 * _Distance * 0.25 * _MainTex_TexelSize.xy;
  color0 = texture(_MainTex, place) * 0.4 + (texture(_MainTex, place + step) + texture(_MainTex, place - step)) * 0.2 +
           (texture(_MainTex, place + step * 2.0) + texture(_MainTex, place - step * 2.0)) * 0.1;
}
#else
uniform sampler2D _SourceTex;
uniform float _Threshold;  // what is darker stays sharp

void main() {
  vec4 sharp = texture(_SourceTex, place), smeared = texture(_MainTex, place);
  float brightness = max(max(smeared.r, smeared.g), smeared.b);
  color0 = mix(sharp, smeared, smoothstep(0.0, max(_Threshold, 0.0001), brightness));
}
#endif
#endif

{
  queue: 3000,
  properties: {_MainTex: "white", _Size: 10, _Daylight: [0.6, 0.8, 0.78, 1]},
  keywords: ["_RIM"],
  variants: ["_RIM"],
  passes: [{tag: "SRPUnlit", state: {BlendSource: "SrcAlpha", BlendTarget: "OneMinusSrcAlpha", BlendSourceAlpha: "One"}}]
}
---
// A picture of _Size units that lies all over the world and shows wherever there is earth; with _RIM one that follows its edge.
VARYING vec2 place;
VARYING vec3 seen;

#ifdef VERTEX
uniform float _Size;

void main() {
  gl_Position = ClipPosition(position);
#ifdef _RIM
  place = uv.xy;
#else
  place = (_ObjectToWorld * vec4(position.xyz, 1.0)).xy / _Size;
#endif
  seen = gl_Position.xyw;
}
#else
uniform sampler2D _MainTex, _SAmbientMap;
uniform vec4 _Daylight;  // in which the pictures look as they were painted

void main() {
#ifdef _RIM
  color0 = texture(_MainTex, place);
#else
  color0 = textureLod(_MainTex, fract(place), 0.0);
#endif
  if (textureSize(_SAmbientMap, 0).x < 32) return;  // there are no lights
  vec3 light = texture(_SAmbientMap, seen.xy / seen.z * 0.5 + 0.5).rgb / _Daylight.rgb;
#ifdef _RIM
  light = sqrt(light);  // one sees where the ground ends in the dark, too
#endif
  color0.rgb *= light;
}
#endif

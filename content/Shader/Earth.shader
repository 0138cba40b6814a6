{
  queue: 3000,
  properties: {_MainTex: "white", _Size: 10},
  passes: [{tag: "SRPUnlit", state: {BlendSource: "SrcAlpha", BlendTarget: "OneMinusSrcAlpha", BlendSourceAlpha: "One"}}]
}
---
// A picture of _Size units that lies all over the world and shows wherever there is earth.
VARYING vec2 place;

#ifdef VERTEX
uniform float _Size;

void main() {
  gl_Position = ClipPosition(position);
  place = (_ObjectToWorld * vec4(position.xyz, 1.0)).xy / _Size;
}
#else
uniform sampler2D _MainTex;

void main() { color0 = textureLod(_MainTex, fract(place), 0.0); }
#endif

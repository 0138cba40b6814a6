{
  queue: 3000,
  properties: {_WaveTex: "black", _TintColor: "#1c4a50", _LightPosition: [0, 0, 0, 0], _LightOffset: [0, 0, 0, 0], _LightRange: 1, _LightColor: "#000000"},
  passes: [{tag: "SRPUnlit", state: {BlendSource: "SrcAlpha", BlendTarget: "OneMinusSrcAlpha", BlendSourceAlpha: "One"}}]
}
---
// Still water. A voice that is heard runs over it in rings, and a lamp lies on it.
VARYING vec2 place;
VARYING vec3 worldPoint;

#ifdef VERTEX
void main() {
  gl_Position = ClipPosition(position);
  place = uv.xy;
  worldPoint = (_ObjectToWorld * vec4(position, 1.0)).xyz;
}
#else
uniform sampler2D _WaveTex;
uniform vec4 _TintColor, _LightPosition, _LightOffset, _LightColor;
uniform float _LightRange;

// A column that small waves break up, the wider the nearer it comes.
vec3 Lamp() {
  vec2 away = worldPoint.xy - _LightPosition.xy - _LightOffset.xy;
  away.x += sin(away.y * 9.0 + _Time.x * 2.0) * 0.12 + sin(away.y * 23.0 - _Time.x * 3.0) * 0.05;
  float column = exp(-pow(away.x / (0.25 - 0.2 * away.y), 2.0)) * smoothstep(_LightRange, 0.0, -away.y);
  return _LightColor.rgb * column * (0.55 + 0.45 * sin(away.y * 16.0 + _Time.x * 2.6));
}

void main() {
  float way = abs(place.x - 0.5) * 2.0;
  float voice = texture(_WaveTex, vec2(way, 0.5)).r;
  float ripple = sin(place.y * place.y * 90.0 + way * 14.0) * 0.5 + 0.5;
  float shine = ripple * (0.06 + 0.5 * clamp(voice, 0.0, 1.0)) * place.y;
  color0 = vec4(_TintColor.rgb * (0.45 + 0.55 * place.y) + vec3(1.0, 0.8, 0.5) * shine + Lamp(), smoothstep(1.0, 0.93, place.y));
}
#endif

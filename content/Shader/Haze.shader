{
  queue: 3000,
  passes: [{tag: "SRPUnlit", state: {BlendSource: "SrcAlpha", BlendTarget: "OneMinusSrcAlpha", BlendSourceAlpha: "Zero", BlendTargetAlpha: "One"}}]
}
---
// Mist over water, as thick as the fog of the scene.
VARYING vec2 place;

#ifdef VERTEX
void main() {
  gl_Position = ClipPosition(position);
  place = uv.xy;
}
#else
uniform vec4 _FogColor, _FogRange;  // its density comes first

// Long swathes that pass through each other.
float Swathes(vec2 point, float time) {
  float sway = sin(point.y * 9.0 + time * 0.3) * 0.4;
  return 0.5 + 0.25 * sin(point.x * 11.0 + sway + time * 0.21) + 0.25 * sin(point.x * 4.7 - sway * 2.0 - time * 0.13 + point.y * 6.0);
}

void main() {
  float height = smoothstep(0.0, 0.25, place.y) * smoothstep(1.0, 0.3, place.y);
  color0 = vec4(_FogColor.rgb, height * Swathes(place, _Time.x) * _FogRange.x);
}
#endif

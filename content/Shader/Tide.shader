{
  queue: 3000,
  properties: {_TintColor: "#12343a", _FoamColor: "#9fd0c8", _Depth: 8},
  passes: [{tag: "SRPUnlit", state: {BlendSource: "SrcAlpha", BlendTarget: "OneMinusSrcAlpha", BlendSourceAlpha: "Zero", BlendTargetAlpha: "One"}}]
}
---
// Water between the player and the scene. One sees through it, the less the deeper it is.
VARYING vec2 place;
VARYING float along;

#ifdef VERTEX
void main() {
  gl_Position = ClipPosition(position);
  place = uv.xy;
  along = (_ObjectToWorld * vec4(position, 1.0)).x;
}
#else
uniform vec4 _TintColor, _FoamColor;
uniform float _Depth;

void main() {
  float swell = 0.05 * sin(along * 1.3 + _Time.x * 1.4) + 0.03 * sin(along * 3.7 - _Time.x * 2.3);
  float depth = (1.0 - place.y) * _Depth - 0.1 + swell;
  float foam = smoothstep(0.09, 0.03, depth) + 0.25 * smoothstep(0.3, 0.0, abs(depth - 0.3 - 0.12 * sin(along * 2.1 + _Time.x)));
  float thickness = mix(0.5, 0.88, clamp(depth / 3.0, 0.0, 1.0));
  color0 = vec4(mix(_TintColor.rgb, _FoamColor.rgb, clamp(foam, 0.0, 1.0) * 0.8), smoothstep(0.0, 0.03, depth) * thickness);
}
#endif

{
  properties: {_MainTex: "white", _EdgeThresholdMin: 0.0625, _EdgeThreshold: 0.166, _EdgeSharpness: 8},
  keywords: ["_DEBUG"],
  passes: [{tag: "Copy", state: {DepthTest: "Always"}}]
}
---
VARYING vec2 place;

#ifdef VERTEX
void main() {
  gl_Position = vec4(position, 1.0);
  place = position.xy * 0.5 + 0.5;
}
#else
uniform sampler2D _MainTex;
uniform vec4 _MainTex_TexelSize;
uniform float _EdgeThresholdMin, _EdgeThreshold, _EdgeSharpness;

vec4 Sample(float x, float y) { return texture(_MainTex, place + vec2(x, y) * _MainTex_TexelSize.xy); }
float Brightness(vec4 color) { return dot(color.rgb, vec3(0.299, 0.587, 0.114)); }

void main() {
  vec4 middle = Sample(0.0, 0.0);
  float here = Brightness(middle);
  float lowerLeft = Brightness(Sample(-0.5, -0.5)), lowerRight = Brightness(Sample(0.5, -0.5));
  float upperLeft = Brightness(Sample(-0.5, 0.5)), upperRight = Brightness(Sample(0.5, 0.5));
  float darkest = min(here, min(min(lowerLeft, lowerRight), min(upperLeft, upperRight)));
  float brightest = max(here, max(max(lowerLeft, lowerRight), max(upperLeft, upperRight)));
  color0 = middle;
  if (brightest - darkest < max(_EdgeThresholdMin, brightest * _EdgeThreshold)) return;

  // Along the edge.
  vec2 direction = vec2(upperLeft + upperRight - lowerLeft - lowerRight, lowerLeft + upperLeft - lowerRight - upperRight);
  direction = normalize(direction + vec2(0.00001, 0.0));
  vec2 far = clamp(direction / (min(abs(direction.x), abs(direction.y)) * _EdgeSharpness + 0.0001), -2.0, 2.0);
  vec4 close = (Sample(direction.x * 0.5, direction.y * 0.5) + Sample(-direction.x * 0.5, -direction.y * 0.5)) * 0.5;
  vec4 wide = (Sample(far.x, far.y) + Sample(-far.x, -far.y)) * 0.25 + close * 0.5;
  float found = Brightness(wide);
  color0 = found < darkest || found > brightest ? close : wide;
#ifdef _DEBUG
  color0 = vec4(1.0, 0.0, 0.0, middle.a);
#endif
}
#endif

precision highp float;
precision highp int;

#ifdef VERTEX
#define VARYING out
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 uv;
layout(location = 4) in vec4 uv1;
#else
#define VARYING in
layout(location = 0) out vec4 color0;
layout(location = 1) out vec4 color1;
layout(location = 2) out vec4 color2;
layout(location = 3) out vec4 color3;
#endif

uniform mat4 _ObjectToWorld;
uniform mat4 _ViewProjection;
uniform vec4 _Tint;    // of the object
uniform vec4 _Time;    // in seconds: game time, unscaled time, and the lengths of the frame
uniform vec4 _Screen;  // of the target in pixels: size, and 1 / size

vec4 ClipPosition(vec3 point) { return _ViewProjection * (_ObjectToWorld * vec4(point, 1.0)); }

#ifdef FRAGMENT
// Of the masks above something on a canvas.
uniform float _Masked;
uniform mat4 _MaskPlace;  // from the world to a square from 0 to 1
uniform mat4 _MaskTexturePlace;
uniform sampler2D _MaskTexture;

// How much of a point in the world is to be seen.
float MaskAt(vec3 point) {
  if (_Masked < 0.5) return 1.0;
  vec2 place = (_MaskPlace * vec4(point, 1.0)).xy;
  if (place != clamp(place, 0.0, 1.0)) return 0.0;
  return texture(_MaskTexture, (_MaskTexturePlace * vec4(point, 1.0)).xy).a;
}
#endif

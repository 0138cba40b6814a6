/*
 * Tells whether two values are the same within float rounding. Vectors and colours are taken
 * apart, overload by overload, down to single floats, so one component outside the tolerance of
 * AreNearlyEqual makes the whole differ. Textures get no tolerance, as the references themselves
 * are compared.
 */
#pragma once

#include "engine/core/nearly_equal.h"
#include "engine/gfx/color.h"
#include "engine/gfx/texture.h"

namespace zarn::Moxa::VFXInterpolator {

// Equal but for what float arithmetic loses.
class Comparer {
 public:
  static bool Approximately(float a, float b) { return AreNearlyEqual(a, b); }
  static bool Approximately(Vector2 a, Vector2 b) { return Approximately(a.x, b.x) && Approximately(a.y, b.y); }
  static bool Approximately(Vector3 a, Vector3 b) { return Approximately(a.XY(), b.XY()) && Approximately(a.z, b.z); }
  static bool Approximately(Vector4 a, Vector4 b) {
    return Approximately(Vector3(a.x, a.y, a.z), Vector3(b.x, b.y, b.z)) && Approximately(a.w, b.w);
  }
  static bool Approximately(Color a, Color b) { return Approximately(a.ToVector(), b.ToVector()); }
  static bool Approximately(const Ref<Texture>& a, const Ref<Texture>& b) { return a == b; }  // the same, or none
};

}  // namespace zarn::Moxa::VFXInterpolator

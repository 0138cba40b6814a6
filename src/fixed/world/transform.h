#pragma once

#include "fixed/fp_math.h"

namespace zarn::Corvex {
namespace Common {

struct Rotation {
  Fp Sin;
  Fp Cos = 1;

  Rotation() = default;
  Rotation(Fp sin, Fp cos) : Sin(sin), Cos(cos) {}
  explicit Rotation(Fp radians) : Sin(Fp::Sin(radians)), Cos(Fp::Cos(radians)) {}

  // Most boxes are not turned, and their products are skipped.
  bool IsNone() const { return Sin == Fp() && Cos.value == Fp::ONE; }
  Fp Angle() const { return Fp::Atan2(Sin, Cos); }
  Fp2 GetXAxis() const { return {Cos, Sin}; }
  Fp2 GetYAxis() const { return {-Sin, Cos}; }

  Fp2 operator*(Fp2 v) const { return IsNone() ? v : Fp2(Cos * v.x - Sin * v.y, Sin * v.x + Cos * v.y); }
  Fp2 Inverse(Fp2 v) const { return IsNone() ? v : Fp2(Cos * v.x + Sin * v.y, -Sin * v.x + Cos * v.y); }
  Rotation Inverse(Rotation other) const {  // `other` as seen from here
    return {Cos * other.Sin - Sin * other.Cos, Cos * other.Cos + Sin * other.Sin};
  }
};

struct B2Transform {
  Fp2 Position;
  Common::Rotation Rotation;

  Fp2 operator*(Fp2 v) const { return Rotation * v + Position; }
  Fp2 Inverse(Fp2 v) const { return Rotation.Inverse(v - Position); }
};

// The place of a box that is not turned. The collision tests take either, with equal results; this one saves
// them the products.
struct B2TransformNoRotation {
  struct None {
    Fp2 operator*(Fp2 v) const { return v; }
    Fp2 Inverse(Fp2 v) const { return v; }
    None Inverse(None) const { return {}; }
  };

  Fp2 Position;
  static constexpr None Rotation{};

  Fp2 operator*(Fp2 v) const { return v + Position; }
  Fp2 Inverse(Fp2 v) const { return v - Position; }
};

}  // namespace Common
using Common::B2Transform;
using Common::B2TransformNoRotation;
using Common::Rotation;

}  // namespace zarn::Corvex

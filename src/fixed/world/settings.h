#pragma once

#include "fixed/fp.h"

namespace zarn::Corvex {
namespace Common {

// What the collision tests are measured by.
struct Settings {
  static constexpr Fp MaxFloat = Fp::MaxValue;
  static constexpr Fp Epsilon = Fp::Epsilon;  // lengths below it are none
  static constexpr Fp Pi = Fp::Pi;
  static constexpr Fp TwoPi = Fp::PiTimes2;
  static constexpr Fp LengthUnitsPerMeter = 1;
  static constexpr int MaxManifoldPoints = 2;
  static constexpr int MaxPolygonVertices = 8;
  static constexpr Fp AABBExtension = 0;  // the boxes in the tree are exact
  static constexpr Fp AABBMultiplier = 4;
  static constexpr Fp LinearSlop = Fp::RawFp(21474836);  // 0.005
  static constexpr Fp AngularSlop = Fp::RawFp(149922640);  // 2 degrees, in radians
  static constexpr Fp PolygonRadius = 0;  // no skin around polygons
};

}  // namespace Common
using Common::Settings;
}  // namespace zarn::Corvex

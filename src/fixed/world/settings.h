#pragma once

#include "fixed/fp.h"

namespace zarn::Corvex {
namespace Common {

// Lengths below which the collision tests see no difference.
struct Settings {
  static constexpr Fp Epsilon = Fp::RawFp(4294);         // 0.000001
  static constexpr Fp LinearSlop = Fp::RawFp(21474836);  // 0.005
};

}  // namespace Common
using Common::Settings;
}  // namespace zarn::Corvex

#pragma once

#include <cstdint>

namespace zarn::Detmath::FixedPoint {

// Raw values over a quarter turn, both ends included. The last tangent is the code for infinity.
extern const int64_t SinLUT[4096];
extern const int64_t TanLUT[4096];

}  // namespace zarn::Detmath::FixedPoint

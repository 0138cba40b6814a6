#pragma once

#include <ostream>

#include "fixed/fp_vector.h"
#include "fixed/rect_fp.h"

// How a failed test shows fixed-point numbers and what is made of them. All sources of tests see this.

namespace zarn::Detmath::FixedPoint {

template <class T>
  requires requires(const T& value) { value.ToString(); }
void PrintTo(const T& value, std::ostream* out) {
  *out << value.ToString();
}

}  // namespace zarn::Detmath::FixedPoint

namespace zarn {
inline void PrintTo(const RectFp& rect, std::ostream* out) { *out << rect.ToString(); }
}  // namespace zarn

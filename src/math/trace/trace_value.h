#pragma once

#include <cstdint>
#include <type_traits>

#include "fixed/fp_vector.h"

namespace zarn {

// How a value goes into a trace: as one whole number, or as several. Specialise it for types of your own.
template <class T> struct TraceValue {
  static constexpr int count = 1;
  static void Write(int64_t* numbers, const T& value) {
    *numbers = 0;
    if constexpr (std::is_floating_point_v<T>) {
      if (!(value > -0x1p63 && value < 0x1p63)) return;  // what is no number, or too large
    }
    *numbers = static_cast<int64_t>(value);
  }
};
template <> struct TraceValue<Fp> {
  static constexpr int count = 1;
  static void Write(int64_t* numbers, Fp value) { *numbers = value.value; }
};
template <> struct TraceValue<Fp2> {
  static constexpr int count = 2;
  static void Write(int64_t* numbers, Fp2 value) { numbers[0] = value.x.value, numbers[1] = value.y.value; }
};
template <> struct TraceValue<Fp3> {
  static constexpr int count = 3;
  static void Write(int64_t* numbers, Fp3 value) {
    TraceValue<Fp2>::Write(numbers, value.xy());
    numbers[2] = value.z.value;
  }
};

}  // namespace zarn

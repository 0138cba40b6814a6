#pragma once

#include <type_traits>

// Makes an enumeration a set of bits: FLAGS(LockFlag), behind it, in its namespace.
#define FLAGS(E) \
  constexpr E operator|(E a, E b) { \
    return static_cast<E>(static_cast<std::underlying_type_t<E>>(a) | static_cast<std::underlying_type_t<E>>(b)); \
  } \
  constexpr E operator&(E a, E b) { \
    return static_cast<E>(static_cast<std::underlying_type_t<E>>(a) & static_cast<std::underlying_type_t<E>>(b)); \
  } \
  constexpr E operator~(E a) { return static_cast<E>(~static_cast<std::underlying_type_t<E>>(a)); } \
  constexpr E& operator|=(E& a, E b) { return a = a | b; } \
  constexpr E& operator&=(E& a, E b) { return a = a & b; }

namespace zarn {

// Whether the set holds any of these bits.
template <class E> constexpr bool Has(E set, E bits) {
  return (static_cast<std::underlying_type_t<E>>(set) & static_cast<std::underlying_type_t<E>>(bits)) != 0;
}

}  // namespace zarn

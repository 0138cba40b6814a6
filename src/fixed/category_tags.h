/*
 * Packs 32 on/off categories into one 32-bit mask and generates a getter and a setter for each bit
 * by macro. The implicit conversions from and to uint32_t let masks be combined with the plain
 * integer operators.
 */
#pragma once

#include <cstdint>

#include "fixed/marks.h"

namespace zarn::CorvexPhysics {

// 32 categories of colliders, each a bit of the mask.
struct PhysicsCategoryTags {
  uint32_t Value = 0;

  constexpr PhysicsCategoryTags() = default;
  constexpr PhysicsCategoryTags(uint32_t value) : Value(value) {}
  constexpr operator uint32_t() const { return Value; }

  static const PhysicsCategoryTags Everything;

  bool Equals(const PhysicsCategoryTags& other) const { return Value == other.Value; }
  int32_t GetHashCode() const { return static_cast<int32_t>(Value); }

#define ZARN_CATEGORY(number, bit) \
  PROPERTY bool Category##number() const { return Value >> (bit)&1; } \
  void SetCategory##number(bool isOn) { Value = isOn ? Value | 1u << (bit) : Value & ~(1u << (bit)); }
// Pastes the tens digit onto each unit digit: ZARN_CATEGORIES(1, 10) yields Category13 for bit 13,
// mask value 8192.
#define ZARN_CATEGORIES(tens, first) \
  ZARN_CATEGORY(tens##0, first) \
  ZARN_CATEGORY(tens##1, first + 1) \
  ZARN_CATEGORY(tens##2, first + 2) \
  ZARN_CATEGORY(tens##3, first + 3) \
  ZARN_CATEGORY(tens##4, first + 4) \
  ZARN_CATEGORY(tens##5, first + 5) \
  ZARN_CATEGORY(tens##6, first + 6) \
  ZARN_CATEGORY(tens##7, first + 7) \
  ZARN_CATEGORY(tens##8, first + 8) \
  ZARN_CATEGORY(tens##9, first + 9)
  ZARN_CATEGORIES(0, 0)
  ZARN_CATEGORIES(1, 10)
  ZARN_CATEGORIES(2, 20)
  ZARN_CATEGORY(30, 30)
  ZARN_CATEGORY(31, 31)
#undef ZARN_CATEGORIES
#undef ZARN_CATEGORY
};
// Defined after the struct because a constexpr member of its own type needs the complete type.
inline constexpr PhysicsCategoryTags PhysicsCategoryTags::Everything = UINT32_MAX;
inline constexpr PhysicsCategoryTags Everything = UINT32_MAX;

}  // namespace zarn::CorvexPhysics

/*
 * Declares small fixed-point vectors, matrices and a quaternion, along with the bool and integer
 * vectors that go with them. They are plain values, and apart from int2 division, hashing and text
 * their operations are constexpr and defined in the header. Macros generate much of Fp2: its
 * operators and the accessors that build an Fp3 or Fp4 from its components. As these types refer
 * to one another, the order counts: forward declarations, then the complete structs, then the
 * bodies and constants that need them.
 */
#pragma once

#include <cstdint>
#include <string>

#include "fixed/fp.h"

// All ways to pick three or four components from x and y.
#define ZARN_TRIPLES(EACH) \
  EACH(x, x, x) \
  EACH(x, x, y) \
  EACH(x, y, x) \
  EACH(x, y, y) \
  EACH(y, x, x) \
  EACH(y, x, y) \
  EACH(y, y, x) \
  EACH(y, y, y)
// Adds a fixed fourth component to the eight triples, so one use with x and one with y give all
// sixteen quadruples.
#define ZARN_TRIPLES_AND(EACH, last) \
  EACH(x, x, x, last) \
  EACH(x, x, y, last) \
  EACH(x, y, x, last) \
  EACH(x, y, y, last) \
  EACH(y, x, x, last) \
  EACH(y, x, y, last) \
  EACH(y, y, x, last) \
  EACH(y, y, y, last)

// Vectors and matrices of fixed-point numbers. All arithmetic goes component by component through the
// operators of Fp.
namespace zarn {
namespace Detmath::FixedPoint {

// Enough for Fp2 to declare accessors that return these types.
struct Fp3;
struct Fp4;

// Also the answer of Fp2's ordering operators, one flag per component. It doesn't convert to bool,
// so a condition has to read x and y.
struct bool2 {
  bool x = false, y = false;
  constexpr bool Equals(bool2 other) const { return x == other.x && y == other.y; }
  int32_t GetHashCode() const;
  std::string ToString() const;
};

struct int2 {
  int32_t x = 0, y = 0;
  static const int2 zero;
  friend int2 operator/(int2 a, int2 b);  // 0 where the divisor is 0
  constexpr bool Equals(int2 other) const { return x == other.x && y == other.y; }
  int32_t GetHashCode() const;
  std::string ToString() const;
};

struct uint2 {
  uint32_t x = 0, y = 0;
  // Products wrap at 32 bits: 0x80000000 * 2 gives 0.
  friend constexpr uint2 operator*(uint2 a, uint2 b) { return {a.x * b.x, a.y * b.y}; }
  constexpr bool Equals(uint2 other) const { return x == other.x && y == other.y; }
  int32_t GetHashCode() const;
  std::string ToString() const;
};

struct uint3 {
  uint32_t x = 0, y = 0, z = 0;
  friend constexpr uint3 operator*(uint3 a, uint3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
  friend constexpr uint3 operator+(uint3 a, uint3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
  constexpr bool Equals(uint3 o) const { return x == o.x && y == o.y && z == o.z; }
  int32_t GetHashCode() const;
  std::string ToString() const;
};

struct uint4 {
  uint32_t x = 0, y = 0, z = 0, w = 0;
  friend constexpr uint4 operator*(uint4 a, uint4 b) { return {a.x * b.x, a.y * b.y, a.z * b.z, a.w * b.w}; }
  friend constexpr uint4 operator+(uint4 a, uint4 b) { return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w}; }
  constexpr bool Equals(uint4 o) const { return x == o.x && y == o.y && z == o.z && w == o.w; }
  int32_t GetHashCode() const;
  std::string ToString() const;
};

struct Fp2 {
  Fp x, y;
  static const Fp2 zero, one, unitX, unitY;

  constexpr Fp2() = default;
  constexpr Fp2(Fp x, Fp y) : x(x), y(y) {}
  // Implicit, so that a single number can stand beside a vector: v * Fp::Two doubles both
  // components.
  constexpr Fp2(Fp both) : x(both), y(both) {}
  // An int needs its own constructor for v * 2 to work, because C++ won't chain two user-defined
  // conversions, int to Fp and Fp to Fp2. The constraint takes exactly int, so other integer types
  // don't convert implicitly through it.
  template <std::same_as<int> I> constexpr Fp2(I both) : Fp2(Fp(both)) {}
  template <std::same_as<uint32_t> I> constexpr explicit Fp2(I both) : Fp2(Fp(both)) {}
  constexpr explicit Fp2(int2 v) : x(v.x), y(v.y) {}
  constexpr explicit Fp2(uint2 v) : x(v.x), y(v.y) {}

// One use gives both forms. The assigning one goes through the binary one, so a += b and a = a + b
// can't drift apart. Products work per component; a * b is no dot product.
#define EACH(op) \
  friend constexpr Fp2 operator op(Fp2 a, Fp2 b) { return {a.x op b.x, a.y op b.y}; } \
  constexpr Fp2& operator op##=(Fp2 b) { return *this = *this op b; }
  EACH(+)
  EACH(-)
  EACH(*)
  EACH(/)
  EACH(%)
#undef EACH
#define EACH(op) \
  friend constexpr bool2 operator op(Fp2 a, Fp2 b) { return {a.x op b.x, a.y op b.y}; }
  EACH(<)
  EACH(<=)
  EACH(>)
  EACH(>=)
#undef EACH
  // For each component there is MathFp::equal.
  friend constexpr bool operator==(Fp2 a, Fp2 b) { return a.x == b.x && a.y == b.y; }
  friend constexpr Fp2 operator-(Fp2 a) { return {-a.x, -a.y}; }
  friend constexpr Fp2 operator+(Fp2 a) { return a; }
  constexpr Fp2& operator++() { return *this += Fp2(Fp::One); }
  constexpr Fp2& operator--() { return *this -= Fp2(Fp::One); }

  // An index other than 0 gives y, even 2 or -1.
  constexpr Fp& operator[](int i) { return i == 0 ? x : y; }
  constexpr Fp operator[](int i) const { return i == 0 ? x : y; }
  PROPERTY constexpr Fp2 xx() const { return {x, x}; }
  PROPERTY constexpr Fp2 xy() const { return {x, y}; }
  PROPERTY constexpr Fp2 yx() const { return {y, x}; }
  PROPERTY constexpr Fp2 yy() const { return {y, y}; }
  constexpr void SetXy(Fp2 v) { *this = v; }
  // Assigns through the swapped names: SetYx({1, 2}) sets y to 1 and x to 2.
  constexpr void SetYx(Fp2 v) { *this = v.yx(); }
// Pastes the letters into a name: EACH(x, y, y) declares xyy(). The bodies can't stand here, since
// Fp3 and Fp4 are still incomplete.
#define EACH(a, b, c) PROPERTY constexpr Fp3 a##b##c() const;
  ZARN_TRIPLES(EACH)
#undef EACH
#define EACH(a, b, c, d) PROPERTY constexpr Fp4 a##b##c##d() const;
  ZARN_TRIPLES_AND(EACH, x)
  ZARN_TRIPLES_AND(EACH, y)
#undef EACH

  constexpr bool Equals(Fp2 other) const { return *this == other; }
  // Equal vectors share a hash, but so do (0.25, 0) and (0.5, 0), so a match still has to be
  // confirmed with Equals.
  int32_t GetHashCode() const;  // of the whole parts only
  std::string ToString(std::string_view code = {}) const;
};

struct Fp3 {
  Fp x, y, z;
  static const Fp3 zero, one, unitX, unitY, unitZ;

  constexpr Fp3() = default;
  constexpr Fp3(Fp x, Fp y, Fp z) : x(x), y(y), z(z) {}
  constexpr Fp3(Fp2 xy, Fp z) : x(xy.x), y(xy.y), z(z) {}
  // Explicit, unlike the int constructor of Fp2, so a bare int in v + 1 isn't quietly spread over
  // all components.
  template <std::same_as<int> I> constexpr explicit Fp3(I all) : x(all), y(all), z(all) {}

  friend constexpr Fp3 operator+(Fp3 a, Fp3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
  friend constexpr Fp3 operator-(Fp3 a, Fp3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
  // Scaling has its own overloads, as no constructor turns a single Fp into an Fp3. Unlike Fp2,
  // this type has no product of two vectors.
  friend constexpr Fp3 operator*(Fp3 a, Fp b) { return {a.x * b, a.y * b, a.z * b}; }
  friend constexpr Fp3 operator*(Fp a, Fp3 b) { return {a * b.x, a * b.y, a * b.z}; }
  friend constexpr Fp3 operator/(Fp3 a, Fp b) { return {a.x / b, a.y / b, a.z / b}; }
  friend constexpr bool operator==(Fp3 a, Fp3 b) { return a.x == b.x && a.y == b.y && a.z == b.z; }

  PROPERTY constexpr Fp2 xy() const { return {x, y}; }
  constexpr bool Equals(Fp3 other) const { return *this == other; }
  int32_t GetHashCode() const;
  std::string ToString(std::string_view code = {}) const;
};

struct Fp4 {
  Fp x, y, z, w;
  static const Fp4 zero, one, unitX, unitY, unitZ, unitW;

  constexpr Fp4() = default;
  constexpr Fp4(Fp x, Fp y, Fp z, Fp w) : x(x), y(y), z(z), w(w) {}
  constexpr Fp4(Fp3 xyz, Fp w) : x(xyz.x), y(xyz.y), z(xyz.z), w(w) {}
  template <std::same_as<int> I> constexpr explicit Fp4(I all) : x(all), y(all), z(all), w(all) {}

  friend constexpr Fp4 operator+(Fp4 a, Fp4 b) { return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w}; }
  friend constexpr Fp4 operator-(Fp4 a, Fp4 b) { return {a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w}; }
  friend constexpr Fp4 operator*(Fp4 a, Fp b) { return {a.x * b, a.y * b, a.z * b, a.w * b}; }
  friend constexpr Fp4 operator*(Fp a, Fp4 b) { return {a * b.x, a * b.y, a * b.z, a * b.w}; }
  friend constexpr bool operator==(Fp4 a, Fp4 b) { return a.xyz() == b.xyz() && a.w == b.w; }

  // Indexes other than 0, 1 and 2 fall through to w.
  constexpr Fp& operator[](int i) { return i == 0 ? x : i == 1 ? y : i == 2 ? z : w; }
  constexpr Fp operator[](int i) const { return i == 0 ? x : i == 1 ? y : i == 2 ? z : w; }
  PROPERTY constexpr Fp3 xyz() const { return {x, y, z}; }
  constexpr bool Equals(Fp4 other) const { return *this == other; }
  int32_t GetHashCode() const;
  std::string ToString(std::string_view code = {}) const;
};

// Stored by columns; the constructor takes the elements row by row.
struct Fp3x3 {
  // Fp3x3(1, 2, 3, 4, 5, 6, 7, 8, 9) gives c0 = (1, 4, 7), c1 = (2, 5, 8) and c2 = (3, 6, 9).
  Fp3 c0, c1, c2;
  static const Fp3x3 identity, zero;

  constexpr Fp3x3() = default;
  constexpr Fp3x3(Fp m00, Fp m01, Fp m02, Fp m10, Fp m11, Fp m12, Fp m20, Fp m21, Fp m22)
      : c0(m00, m10, m20), c1(m01, m11, m21), c2(m02, m12, m22) {}
  constexpr bool Equals(const Fp3x3& o) const { return c0 == o.c0 && c1 == o.c1 && c2 == o.c2; }
  int32_t GetHashCode() const;
  std::string ToString(std::string_view code = {}) const;
};

struct Fp4x4 {
  Fp4 c0, c1, c2, c3;
  static const Fp4x4 identity, zero;

  constexpr Fp4x4() = default;
  // The first digit of a parameter is the row and the second the column: m12 lands in c2.y.
  constexpr Fp4x4(Fp m00, Fp m01, Fp m02, Fp m03, Fp m10, Fp m11, Fp m12, Fp m13, Fp m20, Fp m21, Fp m22, Fp m23, Fp m30,
                  Fp m31, Fp m32, Fp m33)
      : c0(m00, m10, m20, m30), c1(m01, m11, m21, m31), c2(m02, m12, m22, m32), c3(m03, m13, m23, m33) {}
  constexpr bool Equals(const Fp4x4& o) const { return c0 == o.c0 && c1 == o.c1 && c2 == o.c2 && c3 == o.c3; }
  int32_t GetHashCode() const;
  std::string ToString(std::string_view code = {}) const;
};

struct QuaternionFp {
  Fp4 value;
  static const QuaternionFp identity;

  constexpr QuaternionFp() = default;
  constexpr QuaternionFp(Fp x, Fp y, Fp z, Fp w) : value(x, y, z, w) {}
  // Compares components, so q and -q are unequal although both describe the same rotation.
  constexpr bool Equals(const QuaternionFp& other) const { return value == other.value; }
  int32_t GetHashCode() const { return value.GetHashCode(); }
  std::string ToString(std::string_view code = {}) const;
};

// Fp3 and Fp4 are complete by now, so the bodies can follow. As constexpr members they are
// implicitly inline, which lets several sources include the header.
#define EACH(a, b, c) \
  constexpr Fp3 Fp2::a##b##c() const { return {a, b, c}; }
ZARN_TRIPLES(EACH)
#undef EACH
#define EACH(a, b, c, d) \
  constexpr Fp4 Fp2::a##b##c##d() const { return {a, b, c, d}; }
ZARN_TRIPLES_AND(EACH, x)
ZARN_TRIPLES_AND(EACH, y)
#undef EACH
#undef ZARN_TRIPLES
#undef ZARN_TRIPLES_AND

inline constexpr int2 int2::zero{};
// Defined outside the struct because a constexpr object needs a complete type, and within its own
// definition the struct isn't complete yet.
inline constexpr Fp2 Fp2::zero{}, Fp2::one{1, 1}, Fp2::unitX{1, 0}, Fp2::unitY{0, 1};
inline constexpr Fp3 Fp3::zero{}, Fp3::one{1, 1, 1}, Fp3::unitX{1, 0, 0}, Fp3::unitY{0, 1, 0}, Fp3::unitZ{0, 0, 1};
inline constexpr Fp4 Fp4::zero{}, Fp4::one{1, 1, 1, 1}, Fp4::unitX{1, 0, 0, 0}, Fp4::unitY{0, 1, 0, 0},
    Fp4::unitZ{0, 0, 1, 0}, Fp4::unitW{0, 0, 0, 1};
inline constexpr Fp3x3 Fp3x3::identity{1, 0, 0, 0, 1, 0, 0, 0, 1}, Fp3x3::zero{};
inline constexpr Fp4x4 Fp4x4::identity{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1}, Fp4x4::zero{};
inline constexpr QuaternionFp QuaternionFp::identity{0, 0, 0, 1};

}  // namespace Detmath::FixedPoint
using Detmath::FixedPoint::Fp2;
using Detmath::FixedPoint::Fp3;
using Detmath::FixedPoint::Fp4;
using Detmath::FixedPoint::Fp3x3;
using Detmath::FixedPoint::Fp4x4;
using Detmath::FixedPoint::QuaternionFp;
}  // namespace zarn

/*
 * Hashes and prints the vector, matrix and quaternion types, and divides int2. Apart from bool2,
 * the hashes pass their components with one constant apiece and a starting sum to a shared
 * weighted sum, so the result depends on the order of the components. The texts go through one
 * list builder, which relies on overloads to print the component type at hand. Nothing here keeps
 * state, so the calls can come in any order.
 */
#include "fixed/fp_vector.h"

#include <initializer_list>

#include "fixed/fp_math.h"

namespace zarn::Detmath::FixedPoint {

namespace {

struct Term {
  uint32_t word, multiplier;
};
// Unsigned arithmetic lets the products and sums wrap, where signed overflow would be undefined.
// With all words zero the result is the starting sum. Changing a constant or its pairing with a
// component changes the hashes of that type.
int32_t Hash(std::initializer_list<Term> terms, uint32_t sum) {
  for (const Term& term : terms) sum += term.word * term.multiplier;
  return static_cast<int32_t>(sum);
}
uint32_t Word(Fp x) { return static_cast<uint32_t>(x); }  // its whole part

std::string Text(Fp x, std::string_view code) { return x.ToString(code); }
// Preferred for bool over the template below, which would accept it too and print 1 or 0.
std::string Text(bool x, std::string_view) { return x ? "True" : "False"; }
std::string Text(std::integral auto x, std::string_view) { return std::to_string(x); }

template <class T> std::string List(std::initializer_list<T> values, std::string_view code = {}, size_t rowLength = 4) {
  std::string text;
  size_t i = 0;
  for (const T& value : values) {
    // A gap of two spaces marks a new row: nine values with a row length of 3 get it before the
    // fourth and the seventh.
    if (i > 0) text += i % rowLength == 0 ? ",  " : ", ";
    text += Text(value, code);
    ++i;
  }
  return text;
}

}  // namespace

int2 operator/(int2 a, int2 b) {
  // Dividing in 64 bits keeps -2147483648 / -1 defined: the quotient 2147483648 fits there, and
  // the cast wraps it back to -2147483648.
  const auto divide = [](int64_t x, int64_t y) { return y == 0 ? 0 : static_cast<int32_t>(x / y); };
  return {divide(a.x, b.x), divide(a.y, b.y)};
}

int32_t bool2::GetHashCode() const {
  // Two true components add up to 0x144B8070A, which wraps to 0x44B8070A.
  return static_cast<int32_t>((x ? 0x9536A0F5u : 0xA1E92D39u) + (y ? 0xAF816615u : 0x4583C801u));
}
int32_t int2::GetHashCode() const {
  // A negative component wraps on the cast: -1 becomes 0xFFFFFFFF, so its term takes the
  // multiplier away from the sum once.
  return Hash({{static_cast<uint32_t>(x), 0xB8B208C7}, {static_cast<uint32_t>(y), 0x5D3ED947}}, 0x4473BBB1);
}
int32_t uint2::GetHashCode() const { return Hash({{x, 0xB966942F}, {y, 0xFE9856B3}}, 0xFA3A3285); }
int32_t uint3::GetHashCode() const { return Hash({{x, 0xB4501269}, {y, 0xE04B89FD}, {z, 0xDB3DE101}}, 0x7B6D1B4B); }
int32_t uint4::GetHashCode() const {
  return Hash({{x, 0x77E35E77}, {y, 0x863E3729}, {z, 0xE191B035}, {w, 0x68586FAF}}, 0xD4DFF6D3);
}
int32_t Fp2::GetHashCode() const { return Hash({{Word(x), 0x6E624EB7}, {Word(y), 0x7383ED49}}, 0xDD49C23B); }
int32_t Fp3::GetHashCode() const {
  return Hash({{Word(x), 0xB36DE767}, {Word(y), 0x6FCA387D}, {Word(z), 0xAF0F3103}}, 0xE4A056C7);
}
int32_t Fp4::GetHashCode() const {
  return Hash({{Word(x), 0x6E2BF6A9}, {Word(y), 0xCC74B3B7}, {Word(z), 0x83B58237}, {Word(w), 0x833E3E29}}, 0xA9D919BF);
}
int32_t Fp3x3::GetHashCode() const {
  // The terms go down the columns, while ToString goes along the rows.
  return Hash({{Word(c0.x), 0xAC60D0C3},
               {Word(c0.y), 0x9263662F},
               {Word(c0.z), 0xE69626FF},
               {Word(c1.x), 0xBD010EEB},
               {Word(c1.y), 0x9CEDE1D1},
               {Word(c1.z), 0x43BE0B51},
               {Word(c2.x), 0xAF836EE1},
               {Word(c2.y), 0xB130C137},
               {Word(c2.z), 0x54834775}},
              0x7C022221);
}
int32_t Fp4x4::GetHashCode() const {
  return Hash({{Word(c0.x), 0x509B84C9},
               {Word(c0.y), 0x91D13847},
               {Word(c0.z), 0x52F7230F},
               {Word(c0.w), 0xCF286E83},
               {Word(c1.x), 0xE121E6AD},
               {Word(c1.y), 0xC9CA1249},
               {Word(c1.z), 0x69B60C81},
               {Word(c1.w), 0xE0EB6C25},
               {Word(c2.x), 0xF648BEAB},
               {Word(c2.y), 0x6BDB2B07},
               {Word(c2.z), 0xEF63C699},
               {Word(c2.w), 0x9001903F},
               {Word(c3.x), 0xA895B9CD},
               {Word(c3.y), 0x9D23B201},
               {Word(c3.z), 0x4B01D3E1},
               {Word(c3.w), 0x7461CA0D}},
              0x79725379);
}

std::string bool2::ToString() const { return "bool2(" + List({x, y}) + ")"; }
std::string int2::ToString() const { return "int2(" + List({x, y}) + ")"; }
std::string uint2::ToString() const { return "uint2(" + List({x, y}) + ")"; }
std::string uint3::ToString() const { return "uint3(" + List({x, y, z}) + ")"; }
std::string uint4::ToString() const { return "uint4(" + List({x, y, z, w}) + ")"; }
std::string Fp2::ToString(std::string_view code) const { return "<" + List({x, y}, code) + ">"; }
std::string Fp3::ToString(std::string_view code) const { return "<" + List({x, y, z}, code) + ">"; }
std::string Fp4::ToString(std::string_view code) const { return "<" + List({x, y, z, w}, code) + ">"; }
std::string QuaternionFp::ToString(std::string_view code) const {
  return "QuaternionFp(" + List({value.x, value.y, value.z, value.w}, code) + ")";
}
std::string Fp3x3::ToString(std::string_view code) const {
  // Reading across the columns restores the constructor's order, so a matrix built from 1 to 9
  // prints them from 1 to 9.
  return "Fp3x3(" + List({c0.x, c1.x, c2.x, c0.y, c1.y, c2.y, c0.z, c1.z, c2.z}, code, 3) + ")";
}
std::string Fp4x4::ToString(std::string_view code) const {
  return "Fp4x4(" +
         List({c0.x, c1.x, c2.x, c3.x, c0.y, c1.y, c2.y, c3.y, c0.z, c1.z, c2.z, c3.z, c0.w, c1.w, c2.w, c3.w}, code) + ")";
}

}  // namespace zarn::Detmath::FixedPoint

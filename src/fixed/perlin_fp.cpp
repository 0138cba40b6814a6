/*
 * Computes gradient noise in one, two and three dimensions and sums octaves of it. The Noise
 * functions split each coordinate into a lattice cell and the place within it, look up the cell's
 * corners in a shared table, take a gradient at each corner and blend the results. The Fbm
 * functions hand their point to one template, which calls Noise at ever doubled coordinates. The
 * table is constant, so no call affects a later one.
 */
#include "fixed/fp_extra.h"

namespace zarn::GamePlay::FixedPointUtil {

// One entry more than the 256 cells: the last repeats the first, 151, so that perm[i + 1] stays in
// range for i = 255.
const int32_t PerlinFp::perm[257] = {
    151, 160, 137, 91,  90,  15,  131, 13,  201, 95,  96,  53,  194, 233, 7,   225, 140, 36,  103, 30,  69,  142, 8,   99,
    37,  240, 21,  10,  23,  190, 6,   148, 247, 120, 234, 75,  0,   26,  197, 62,  94,  252, 219, 203, 117, 35,  11,  32,
    57,  177, 33,  88,  237, 149, 56,  87,  174, 20,  125, 136, 171, 168, 68,  175, 74,  165, 71,  134, 139, 48,  27,  166,
    77,  146, 158, 231, 83,  111, 229, 122, 60,  211, 133, 230, 220, 105, 92,  41,  55,  46,  245, 40,  244, 102, 143, 54,
    65,  25,  63,  161, 1,   216, 80,  73,  209, 76,  132, 187, 208, 89,  18,  169, 200, 196, 135, 130, 116, 188, 159, 86,
    164, 100, 109, 198, 173, 186, 3,   64,  52,  217, 226, 250, 124, 123, 5,   202, 38,  147, 118, 126, 255, 82,  85,  212,
    207, 206, 59,  227, 47,  16,  58,  17,  182, 189, 28,  42,  223, 183, 170, 213, 119, 248, 152, 2,   44,  154, 163, 70,
    221, 153, 101, 155, 167, 43,  172, 9,   129, 22,  39,  253, 19,  98,  108, 110, 79,  113, 224, 232, 178, 185, 112, 104,
    218, 246, 97,  228, 251, 34,  242, 193, 238, 210, 144, 12,  191, 179, 162, 241, 81,  51,  145, 235, 249, 14,  239, 107,
    49,  192, 214, 31,  181, 199, 106, 157, 184, 84,  204, 176, 115, 121, 50,  45,  127, 4,   150, 254, 138, 236, 205, 93,
    222, 114, 67,  29,  24,  72,  243, 141, 128, 195, 78,  66,  215, 61,  156, 180, 151};

namespace {

// Splits a coordinate into its cell of the lattice and the place in it.
int Cell(Fp& x) {
  // Flooring and the mask also handle negative coordinates: -0.25 gives cell 255 and leaves 0.75
  // in x. Cells repeat every 256 units.
  const Fp whole = MathFp::floor(x);
  x -= whole;
  return static_cast<int32_t>(whole) & 255;
}

// Weights start at a half and keep halving: three octaves use 0.5, 0.25 and 0.125. With octave at
// 0 or below the sum is zero.
template <class V> Fp Sum(V at, int32_t octave) {
  Fp sum = Fp::Zero, weight = Fp::Point5;
  for (int32_t i = 0; i < octave; ++i) {
    sum += weight * PerlinFp::Noise(at);
    at = at * Fp::Two;
    weight *= Fp::Point5;
  }
  return sum;
}

}  // namespace

Fp PerlinFp::Grad(int32_t hash, Fp x, Fp y, Fp z) {
  // The low four bits alone choose the gradient. For 14, u is y and v is x with its sign turned,
  // giving y - x.
  const int32_t low = hash & 15;
  const Fp u = low & 8 ? y : x;
  const Fp v = low < 4 ? y : low == 12 || low == 14 ? x : z;
  return (low & 1 ? -u : u) + (low & 2 ? -v : v);
}

Fp PerlinFp::Noise(Fp x) {
  // Cell reduces x to its fraction, so it has to run before Fade and Grad use x.
  const int X = Cell(x);
  return Lerp(Fade(x), Grad(perm[X], x), Grad(perm[X + 1], x - 1)) * 2;
}

Fp PerlinFp::Noise(Fp x, Fp y) {
  const int X = Cell(x), Y = Cell(y);
  const Fp u = Fade(x), v = Fade(y);
  // The mask leaves room for A + 1 and B + 1, the corners one step up in y. With X = 0 and Y =
  // 200, A is (151 + 200) & 255 = 95.
  const int A = (perm[X] + Y) & 255, B = (perm[X + 1] + Y) & 255;
  const Fp low = Lerp(u, Grad(perm[A], x, y), Grad(perm[B], x - 1, y));
  const Fp high = Lerp(u, Grad(perm[A + 1], x, y - 1), Grad(perm[B + 1], x - 1, y - 1));
  return Lerp(v, low, high);
}

Fp PerlinFp::Noise(Fp x, Fp y, Fp z) {
  const int X = Cell(x), Y = Cell(y), Z = Cell(z);
  const Fp u = Fade(x), v = Fade(y), w = Fade(z);
  const int A = (perm[X] + Y) & 255, B = (perm[X + 1] + Y) & 255;
  const int AA = (perm[A] + Z) & 255, BA = (perm[B] + Z) & 255;
  const int AB = (perm[A + 1] + Z) & 255, BB = (perm[B + 1] + Z) & 255;
  // Blends the four corners of one z plane. up picks the plane, and the z passed in must be the
  // offset from that plane, hence z - 1 for the far one.
  const auto plane = [&](int up, Fp z) {
    const Fp low = Lerp(u, Grad(perm[AA + up], x, y, z), Grad(perm[BA + up], x - 1, y, z));
    const Fp high = Lerp(u, Grad(perm[AB + up], x, y - 1, z), Grad(perm[BB + up], x - 1, y - 1, z));
    return Lerp(v, low, high);
  };
  const Fp near = plane(0, z), far = plane(1, z - 1);
  return Lerp(w, near, far);
}

Fp PerlinFp::Fbm(Fp x, int32_t octave) { return Sum(x, octave); }
Fp PerlinFp::Fbm(Fp2 v, int32_t octave) { return Sum(v, octave); }
Fp PerlinFp::Fbm(Fp3 v, int32_t octave) { return Sum(v, octave); }

}  // namespace zarn::GamePlay::FixedPointUtil

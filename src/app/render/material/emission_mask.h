/*
 * Names every combination of five channel bits: X = 1, Y = 2, Z = 4, W = 8 and A = 16, so AXZ is
 * 16 + 1 + 4 = 21.
 */
#pragma once

#include <cstdint>

namespace zarn {

// Channels of a material's emission.
enum class EmissionMask : int32_t {
  None = 0,
  X = 1,
  Y = 2,
  XY = 3,
  Z = 4,
  XZ = 5,
  YZ = 6,
  XYZ = 7,
  W = 8,
  WX = 9,
  WY = 10,
  WXY = 11,
  WZ = 12,
  WXZ = 13,
  WYZ = 14,
  WXYZ = 15,
  A = 16,
  AX = 17,
  AY = 18,
  AXY = 19,
  AZ = 20,
  AXZ = 21,
  AYZ = 22,
  AXYZ = 23,
  AW = 24,
  AWX = 25,
  AWY = 26,
  AWXY = 27,
  AWZ = 28,
  AWXZ = 29,
  AWYZ = 30,
  AWXYZ = 31
};

}  // namespace zarn

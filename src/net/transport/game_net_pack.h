#pragma once

#include <cstdint>
#include <vector>

namespace zarn::NetModule {

// One message: an id and its encoded body.
struct GameNetPack {
  static constexpr int32_t Overhead = 2;     // bytes of the id
  static constexpr int32_t PackSizeLen = 4;  // bytes of the length in front of it

  uint16_t msgID = 0;
  std::vector<uint8_t> body;

  int32_t GetByteSize() const { return static_cast<int32_t>(body.size()) + Overhead; }
};

}  // namespace zarn::NetModule

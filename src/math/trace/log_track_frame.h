#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace zarn::LogTrack {

// The trace of one logic frame.
struct LogTrackFrame {
  int32_t frameIndex = 0;
  std::vector<uint16_t> items;  // a record each: id * 16 + how many of the values are its own
  std::vector<int64_t> args;    // the values of all records, one after the other
};

}  // namespace zarn::LogTrack

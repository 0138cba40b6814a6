#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace zarn::LogTrack {

// What tracing costs: records, values and growth of the stores. The recorder counts, and writes the sums as
// a warning when a trace ends.
class LogTrackStatistics {
 public:
  static inline int32_t TotalFrameCnt = 0;  // closed ones, as in all sums
  static inline int64_t TotalLogCnt = 0, TotalArgCnt = 0;
  static inline int64_t TotalMemAlloc = 0, TotalMemAllocCnt = 0;  // bytes, and how often
  // Of the heaviest frame; only MaxMemAlloc is the largest of any.
  static inline uint32_t MaxMemLogCnt = 0, MaxMemArgCnt = 0;
  static inline int64_t MaxMemAlloc = 0, MaxMemAllocCnt = 0;
  static inline int32_t MaxMemFrameIndex = 0;
  // Of the open frame.
  static inline uint32_t CurrentFrameLogCnt = 0, CurrentFrameArgCnt = 0;
  static inline int64_t CurrentFrameMemAlloc = 0, CurrentFrameMemAllocCnt = 0;
  static inline std::vector<uint64_t> ListTrackFrame;  // records << 32 | values

  static void BeginTrack();
  static void EndTrack();
  static void LogTrack(uint32_t argCnt) { ++CurrentFrameLogCnt, CurrentFrameArgCnt += argCnt; }
  static void AddMemAlloc(int32_t byteCnt) { CurrentFrameMemAlloc += byteCnt, ++CurrentFrameMemAllocCnt; }
  static void EnterTrackFrame(int32_t frameIndex);  // closes the open frame, which has this number
  static std::string ToDumpString();
};

}  // namespace zarn::LogTrack

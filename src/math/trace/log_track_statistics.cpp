/*
 * Adds up what a trace costs, in static fields that all callers share without a lock. LogTrack and
 * AddMemAlloc count into the open frame; EnterTrackFrame adds these counts to the sums and sets
 * them to zero. BeginTrack has to come first, or the sums go on from the trace before. EndTrack
 * doesn't close the open frame, so its counts show up in the lines of the current frame but not in
 * the sums.
 */
#include "math/trace/log_track_statistics.h"

#include <algorithm>

#include "engine/core/format.h"
#include "math/trace/debuger.h"
#include "math/trace/fsp_debuger.h"

namespace zarn::LogTrack {
namespace {

// Ten records with three values weigh 2 * 10 + 4 * 3 = 32, less than twenty records without
// values, which weigh 40.
uint32_t WeightOf(uint32_t records, uint32_t values) { return 2 * records + 4 * values; }

}  // namespace

void LogTrackStatistics::BeginTrack() {
  TotalFrameCnt = MaxMemFrameIndex = 0;
  TotalLogCnt = TotalArgCnt = TotalMemAlloc = TotalMemAllocCnt = 0;
  MaxMemLogCnt = MaxMemArgCnt = 0;
  MaxMemAlloc = MaxMemAllocCnt = 0;
  CurrentFrameLogCnt = CurrentFrameArgCnt = 0;
  CurrentFrameMemAlloc = CurrentFrameMemAllocCnt = 0;
  ListTrackFrame.clear();
  ListTrackFrame.reserve(4096);
}

void LogTrackStatistics::EndTrack() { Debuger::LogWarning("Statistics:\n" + ToDumpString()); }

void LogTrackStatistics::EnterTrackFrame(int32_t frameIndex) {
  ++TotalFrameCnt;
  TotalLogCnt += CurrentFrameLogCnt;
  TotalArgCnt += CurrentFrameArgCnt;
  TotalMemAlloc += CurrentFrameMemAlloc;
  TotalMemAllocCnt += CurrentFrameMemAllocCnt;
  // Widened before the shift, as 32 bits can't be shifted by 32. Three records and five values
  // give 0x0000000300000005.
  ListTrackFrame.push_back(uint64_t{CurrentFrameLogCnt} << 32 | CurrentFrameArgCnt);
  MaxMemAlloc = std::max(MaxMemAlloc, CurrentFrameMemAlloc);
  // Of equally heavy frames the first stays. The bytes above are compared on their own, so
  // MaxMemAlloc may be from another frame than MaxMemAllocCnt.
  if (WeightOf(CurrentFrameLogCnt, CurrentFrameArgCnt) > WeightOf(MaxMemLogCnt, MaxMemArgCnt)) {
    MaxMemLogCnt = CurrentFrameLogCnt;
    MaxMemArgCnt = CurrentFrameArgCnt;
    MaxMemAllocCnt = CurrentFrameMemAllocCnt;
    MaxMemFrameIndex = frameIndex;
  }
  CurrentFrameLogCnt = CurrentFrameArgCnt = 0;
  CurrentFrameMemAlloc = CurrentFrameMemAllocCnt = 0;
}

std::string LogTrackStatistics::ToDumpString() {
  std::string text;
  const auto line = [&](std::string_view pattern, int64_t value) { text += Format(pattern, value) + "\n"; };
  line("TotalFrameCnt:{0}", TotalFrameCnt);
  line("  TotalLogCnt:{0}", TotalLogCnt);
  line("  TotalArgCnt:{0}", TotalArgCnt);
  line("  TotalMemAlloc:{0}Bytes", TotalMemAlloc);
  line("  TotalMemAllocCnt:{0}", TotalMemAllocCnt);
  // Without a closed frame this would divide by zero. Averages are cut to whole numbers: 7 records
  // in 2 frames give 3.
  if (TotalFrameCnt > 0) {
    line("AvgLogCnt/Frame:{0}", TotalLogCnt / TotalFrameCnt);
    line("AvgArgCnt/Frame:{0}", TotalArgCnt / TotalFrameCnt);
  }
  line("MaxMemFrameIndex:{0}", MaxMemFrameIndex);
  line("  MaxMemLogCnt/Frame:{0}", MaxMemLogCnt);
  line("  MaxMemArgCnt/Frame:{0}", MaxMemArgCnt);
  line("  MaxMemAlloc/Frame:{0}Bytes", MaxMemAlloc);
  line("  MaxMemAllocCnt/Frame:{0}", MaxMemAllocCnt);
  line("CurentFrameIndex:{0}", TotalFrameCnt);
  line("  CurrentFrameLogCnt:{0}", CurrentFrameLogCnt);
  line("  CurrentFrameArgCnt:{0}", CurrentFrameArgCnt);
  line("  CurrentFrameMemAlloc:{0}Bytes", CurrentFrameMemAlloc);
  line("  CurrentFrameMemAllocCnt:{0}", CurrentFrameMemAllocCnt);
  line("RealUsedMemory:{0}", FSPDebuger::GetRealUsedMemorySize());
  return text;
}

}  // namespace zarn::LogTrack

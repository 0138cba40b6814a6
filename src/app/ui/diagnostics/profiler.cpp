/*
 * Keeps one fixed table of named counters, each with a function that reads its number when asked,
 * and sums up the readings of a chosen one. A lookup by category and name hands out a pointer into
 * the table. RecorderStatistic holds that pointer from Start to Stop and appends a reading in each
 * Update; GetStatistics condenses the readings and empties the list.
 */
#include "app/ui/diagnostics/profiler.h"

#include <malloc.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>

#include "engine/core/frame_time.h"
#include "engine/core/main_loop.h"
#include "engine/gfx/graphics.h"
#include "framework/asset/asset_manager.h"

namespace zarn::Analysis {
namespace {

Device::Load LastPicture() { return Graphics::Current() != nullptr ? Graphics::Current()->FrameLoad() : Device::Load(); }

// Nanoseconds that the latest whole frame has kept the main thread busy.
int64_t MainThreadTime() {
  static int64_t latest = 0;
  // Being static, the hook is added once, by the first call. Until it has run the result is 0;
  // later it is the time stored at its latest run, not the time up to this call.
  static const MainLoop::Hook hook = MainLoop::AddHook(
      FramePhase::Destruction, INT32_MAX, [] { latest = static_cast<int64_t>(FrameTime::sinceFrameBegan() * 1e9); });
  return latest;
}

int64_t ResidentMemory() {
  int64_t pages = 0, resident = 0;
  // The first two fields count pages, total and resident. If the read fails, resident stays 0 and
  // so does the result.
  std::ifstream("/proc/self/statm") >> pages >> resident;
  return resident * sysconf(_SC_PAGESIZE);
}

int64_t ReservedMemory() {
  const struct mallinfo2 memory = mallinfo2();
  return static_cast<int64_t>(memory.arena + memory.hblkhd);
}

int64_t UsedMemory() {
  const struct mallinfo2 memory = mallinfo2();
  // uordblks leaves out blocks that are mapped on their own, so hblkhd is added here as in the
  // reserved figure.
  return static_cast<int64_t>(memory.uordblks + memory.hblkhd);
}

}  // namespace

const std::vector<ProfilerCounter>& Profiler::Counters() {
  static const std::vector<ProfilerCounter> counters{
      {"Internal", "Main Thread", "Nanoseconds", MainThreadTime},
      {"Memory", "System Used Memory", "Bytes", ResidentMemory},
      {"Memory", "Total Reserved Memory", "Bytes", ReservedMemory},
      {"Memory", "Total Used Memory", "Bytes", UsedMemory},
      {"Render", "Batches Count", "Count", [] { return int64_t{LastPicture().drawCalls}; }},
      {"Render", "SetPass Calls Count", "Count", [] { return int64_t{LastPicture().shaderChanges}; }},
      {"Render", "Vertices Count", "Count", [] { return LastPicture().vertices; }},
      {PerfStats::Categroy, PerfStats::SkeldaUpdateName, "Nanoseconds",
       [] { return static_cast<int64_t>(PerfStats::SkeldaUpdate); }},
      {PerfStats::Categroy, PerfStats::SyncLoadingTimeName, "Nanoseconds",
       [] { return static_cast<int64_t>(Moxa::Asset::AssetManagerBase::SyncLoadingTicksStatistic) * 100; }},
      {PerfStats::Categroy, PerfStats::VFXEffectHubCountName, "Count", [] { return int64_t{PerfStats::VFXEffectHubCount}; }},
      {PerfStats::Categroy, PerfStats::VFXTweenName, "Nanoseconds",
       [] { return static_cast<int64_t>(PerfStats::VFXTweenUpdate); }},
  };
  return counters;
}

const ProfilerCounter* Profiler::Find(const std::string& category, const std::string& name) {
  const auto& counters = Counters();
  const auto found = std::ranges::find_if(
      counters, [&](const auto& counter) { return counter.category == category && counter.name == name; });
  // The table doesn't change once it is built, so callers may keep this pointer.
  return found != counters.end() ? &*found : nullptr;
}

void RecorderStatistic::Update() {
  if (recorder != nullptr) _frameTimeTemp.push_back(static_cast<double>(recorder->read()));
}

// Without readings Avg is 0, while Max and Min keep their infinities. Readings of 10 and 30 give
// 20, 30 and 10.
StatisticsPack RecorderStatistic::GetStatistics() {
  StatisticsPack pack;
  double sum = 0;
  for (const double value : _frameTimeTemp) {
    sum += value;
    pack.Max = std::max(pack.Max, static_cast<float>(value));
    pack.Min = std::min(pack.Min, static_cast<float>(value));
  }
  if (!_frameTimeTemp.empty()) pack.Avg = static_cast<float>(sum / static_cast<double>(_frameTimeTemp.size()));
  _frameTimeTemp.clear();
  return pack;
}

}  // namespace zarn::Analysis

#pragma once

#include <functional>
#include <limits>
#include <string>
#include <vector>

#include "engine/core/list.h"
#include "engine/core/marks.h"

namespace zarn::Analysis {

// A number that the program can tell about itself at any time.
struct HIDDEN ProfilerCounter {
  std::string category, name, unit;
  std::function<int64_t()> read;
};

class HIDDEN Profiler {
 public:
  static const std::vector<ProfilerCounter>& Counters();
  static const ProfilerCounter* Find(const std::string& category, const std::string& name);  // null: there is none
};

// The game's own ones, for whoever measures them.
struct PerfStats {
  static constexpr const char* Categroy = "Scripts";
  static constexpr const char* VFXTweenName = "VFXManager TweenUpdate";
  static constexpr const char* SkeldaUpdateName = "Skelda Update";
  static constexpr const char* VFXEffectHubCountName = "VFXEffectHub Count";
  static constexpr const char* SyncLoadingTimeName = "Sync Load";
  static inline uint64_t VFXTweenUpdate = 0, SkeldaUpdate = 0;  // nanoseconds
  static inline int32_t VFXEffectHubCount = 0;
};

struct StatisticsPack {
  float Avg = 0, Max = -std::numeric_limits<float>::infinity(), Min = std::numeric_limits<float>::infinity();
  PROPERTY float AvgPPM() const { return Avg / 1000 / 1000; }
  PROPERTY float MaxPPM() const { return Max / 1000 / 1000; }
  PROPERTY float Fps() const { return Avg > 0 ? 1000 / Avg : -1; }
};

// The values of one counter since somebody has asked for them.
class HIDDEN RecorderStatistic {
 public:
  RecorderStatistic(std::string category, std::string name) : Category(std::move(category)), StatName(std::move(name)) {}

  const std::string Category, StatName;
  void Start() { recorder = Profiler::Find(Category, StatName); }
  void Stop() { recorder = nullptr; }
  void Update();
  StatisticsPack GetStatistics();

 private:
  const ProfilerCounter* recorder = nullptr;
  std::vector<double> _frameTimeTemp;
};

}  // namespace zarn::Analysis

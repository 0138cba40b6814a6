#pragma once

#include <bit>
#include <cstdint>
#include <string>

#include "config/xlsx/achievement_conf.h"
#include "engine/core/marks.h"
#include "engine/core/ordered_map.h"
#include "engine/core/pointers.h"

// What stores for desktops know of a player's achievements, whichever store it is.
namespace zarn {

class Achievement : public Object {
 public:
  std::string Id;
  bool IsAchieved = false;
  std::string Name, Desc;
  bool IsValid = false;
};

// How far the player has got with an achievement.
class Stats : public Object {
 public:
  enum class ValueType : int32_t { Int = 0, Float = 1, Avg = 2 };

  std::string Id;
  double MaxVal = 0;  // here it is reached
  bool _dirty = false;  // the store doesn't know the value yet
  Ref<Achievement> LinkedAch;

  PROPERTY virtual ValueType VType() const = 0;

  // The same four bytes, read in either way.
  PROPERTY int32_t IntVal() const { return std::bit_cast<int32_t>(_val); }
  void SetIntVal(int32_t value);
  PROPERTY float FloatVal() const { return std::bit_cast<float>(_val); }
  void SetFloatVal(float value);
  void SetIfGreater(int32_t value) {
    if (value > IntVal()) SetIntVal(value);
  }
  void SetIfGreater(float value) {
    if (value > FloatVal()) SetFloatVal(value);
  }
  bool ReachMax() const;

 private:
  uint32_t _val = 0;
};

class IntStats : public Stats {
 public:
  PROPERTY ValueType VType() const override { return ValueType::Int; }
};

// All achievements of the game, as `T`.
template <class T> class AchievementsMgrBase : public Object {
 public:
  OrderedMap<uint32_t, Ref<T>> AchievementDict;
  OrderedMap<uint32_t, Ref<Stats>> StatsDict;  // of those that take several steps

  virtual void Init() {
    AchievementDict.clear();
    StatsDict.clear();
    for (const AchievementConfRow& row : Xlsx::AchievementConf()) {
      if (AchievementDict.contains(row.Id()))
        throw DuplicateKeyError("Two achievements have the id " + std::to_string(row.Id()));
      const Ref<T> achievement = MakeRef<T>();
      achievement->Id = std::to_string(row.Id());
      AchievementDict[row.Id()] = achievement;
      if (row.MaxProgress() < 2) continue;
      const Ref<IntStats> stats = MakeRef<IntStats>();
      stats->Id = achievement->Id;
      stats->LinkedAch = achievement;
      stats->MaxVal = row.MaxProgress();
      StatsDict[row.Id()] = stats;
    }
  }
};

}  // namespace zarn

#pragma once

#include "app/battle/values.h"
#include "engine/core/list.h"
#include "engine/core/log.h"
#include "math/physics/transform_fixed.h"

namespace zarn {

// What online battles read of the elements of a stage, instead of their floats. They stand on the same objects.

inline void WarnOfMissing(const NamedObject& element) { Log(LogLevel::Warning, "GamePlay", "缺少组件 " + element.name()); }

class MapElementFixed : public BaseFixed {
 public:
  Fp Width, Height;
};

class LogicRegionFixed : public MapElementFixed {};
class BoundsRegionFixed : public LogicRegionFixed {};
class TriggerRegionFixed : public LogicRegionFixed {};

class SpawnRegionByPoolAndScoreFixed : public LogicRegionFixed {
 public:
  Fp ScoreRatioMin = 1, ScoreRatioMax = 1;
};

class FollowFixed : public BaseFixed {
 public:
  Fp3 PosOffset, RotOffset;
  Fp2 SizeAdd;
};

class StageSpawnPointsMaskFixed : public BaseFixed {
 public:
  Fp ExtendX = 1, ExtendY = 1;
};

class SpawnRegionMonsterItemFixed : public Object {
 public:
  List<BuffAddConfigFp> Buffs;
};

class SpawnRegionFixed : public LogicRegionFixed {
 public:
  List<Ref<SpawnRegionMonsterItemFixed>> FixedSpawnList;
  Fp RandomWeight = 1;
  Fp3 PosOffset;
};

}  // namespace zarn

#pragma once

#include <string>

#include "app/battle/values/core_values.h"

namespace zarn {

// Which interval of a hit definition an attack box stands for.
struct HitBoxConfigAndIndex {
  Ref<ActionHitData> Conf;
  int32_t Index = 0;
  Fp EndTimeCached;  // in the action's time
};

struct BehitCollisionItem {
  Ptr<BehitBox> BHBox;
  Ptr<HitBox> HBox;
  int32_t HitBoxId = 0;  // its number when they touched: boxes are reused
};

// Hits that count as the same one.
struct BehitRecWTime {
  Ptr<ActorBase> Attacker;
  std::string AttackerAction, Id;
  Fp Time;  // left
  int32_t BehitTimes = 0, MaxBehitTimes = 0;
};

struct CountDownItem {
  std::string ID;
  Fp Time;  // left
  SkillStartSrcState Ssss;

  std::string ToString() const;
};

struct ScriptCallDelayed {
  Fp TimeRemain;
  std::string Func, ParamString;
};

struct PlayerObjSpawnAreaOccupy {
  Vector2 Size;
  float TimeExpire = 0;
};

// An icon of the player's display: of a blessing, a potential, a running effect.
struct ActorBuffUIShowStatus {
  int32_t Id = 0;
  PlayerTriggerNodeSource Source = PlayerTriggerNodeSource::None;
  std::string Icon;
  float HilightCDRemain = 0, HilightCDMax = 0, CDRemain = 0, CDMax = 0;
  bool Disabled = false;
  std::string DisplayCount;
  int32_t DisplayCountInt = 0;
  std::string CurrentEffect;
  int32_t BlessID = 0, Quality = 0, DisplayQuality = 0;
  EPlayerTriggerGroup PlaceIndex = EPlayerTriggerGroup::None;
  bool OverrideMpCostFromStrategy = false;
  int32_t ActionID = 0;
};

}  // namespace zarn

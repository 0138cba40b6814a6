#pragma once

#include <optional>
#include <string>

#include "app/battle/player/trigger/player_trigger_conf.h"

namespace zarn {

class PlayerTriggerBuff : public Object {
 public:
  PlayerBattleTriggerBuffAddTarget TargetType = PlayerBattleTriggerBuffAddTarget::Self;
  BuffAddConfigFp BufAdd;
  Fp Prob = 1;
};

// A passive effect of an actor. Pooled: `Generation` tells one use from the next.
class PlayerTriggerNode : public Object {
 public:
  PlayerBattleTriggerType TrigType = PlayerBattleTriggerType::None;
  Ref<PlayerBattleTriggerDetailCacheItem> Conf;
  Ref<zarn::ParamSet> ParamSet;
  List<Ref<PlayerTriggerBuff>> AddBuffArray;
  Fp HilightCDRemain, LastHilightCDMax, CDRemain, LastCDMax;
  int32_t TriggerSuccTimes = 0;
  // Set by those who add it
  std::string Tag, Icon;
  int32_t SortOrder = 0, Serie = 0;
  EPlayerTriggerGroup TriggerGroup = EPlayerTriggerGroup::None;
  bool Inactive = false;  // it neither fires nor cools down
  std::string DisplayCount, CurrentEffect;
  PlayerTriggerNodeSource Source = PlayerTriggerNodeSource::None;
  int32_t BlessID = 0, Quality = 0, DisplayQuality = 0;
  Ref<zarn::ParamSet> ExtData;
  std::string IdStringCached;  // the source of its buffs
  HIDDEN int32_t Generation = 0;

  PlayerTriggerNode() = default;
  explicit PlayerTriggerNode(const Ref<PlayerBattleTriggerDetailCacheItem>& conf) { Init(conf); }
  void Init(const Ref<PlayerBattleTriggerDetailCacheItem>& conf);
  void SetCD(Fp hilight, Fp cd) { SetCD(hilight, hilight, cd, cd); }
  void SetCD(Fp hilight, Fp hilightMax, Fp cd, Fp cdMax);
  PROPERTY int32_t Id() const { return Conf->Idx; }
  PROPERTY Fp Lvl() const { return Conf->Lvl; }
  bool isSameTrigger(int32_t idx, Fp lvl, bool inactive) const;
  void SetZero();
  std::string ToString() const;
};

struct PlayerTriggerPool {
  HIDDEN static Ref<PlayerTriggerNode> Take();
  HIDDEN static void Give(const Ref<PlayerTriggerNode>& node);  // sets it to zero
  static void Clear();
};

}  // namespace zarn

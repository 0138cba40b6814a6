#pragma once

#include <string>

#include "app/battle/values.h"
#include "engine/core/list.h"
#include "engine/core/ordered_map.h"
#include "framework/core/singleton_behaviour.h"

namespace zarn {

class PlayerBattleTriggerDetailFixedPointWrap;

// A row of the trigger table, ready for use. Shared, but for those between two levels.
class PlayerBattleTriggerDetailCacheItem : public Object {
 public:
  int32_t Idx = 0;
  Fp Lvl;
  std::string Name;
  List<Fp> Values;  // in use: those of the last two that belong to the mode
  List<Fp> BaseValues, PvpValues;
  std::string ActCond;
  PlayerBattleTriggerType TrigType = PlayerBattleTriggerType::None;
  List<std::string> TrigCond;  // accepted parameters of the event
  std::string OPFunc, OPParams;
  List<std::string> OPBuff;
  Fp HilightCD, CD;
  PlayerBattleTriggerUIShowType UIShowType = PlayerBattleTriggerUIShowType::None;
  PlayerTriggerEnableLimit TimeEnableLimit = PlayerTriggerEnableLimit::NoLimit;
  std::string ExtData;

  static Ref<PlayerBattleTriggerDetailCacheItem> FromProtoConf(const Ref<PlayerBattleTriggerDetailFixedPointWrap>& row);
  Fp GetConfValue_ConstOrValue(const std::string& text) const;  // "1.5", or "v2" for a value
  Ref<PlayerBattleTriggerDetailCacheItem> Clone() const { return MakeRef<PlayerBattleTriggerDetailCacheItem>(*this); }
  PROPERTY bool ConditionEmpty() const { return TrigCond.empty(); }
  bool CheckCondition(const std::string& param) const { return TrigCond.empty() || TrigCond.Contains(param); }
};

class PlayerTriggerConf : public Moxa::Singleton<PlayerTriggerConf> {
 public:
  class ConfGroup : public Object {
   public:
    int32_t Key = 0;
    List<Ref<PlayerBattleTriggerDetailCacheItem>> ConfList;  // by level
  };

  OrderedMap<int32_t, Ref<ConfGroup>> GroupMap;  // by id

  PlayerTriggerConf();
  static void InitReload() { ReleaseInstance(); }
  void Reload();
  Ref<PlayerBattleTriggerDetailCacheItem> GetConfByItemAndLevel(int32_t idx, int32_t lvl) const;
  Ptr<ConfGroup> GetConfGroup(int32_t idx) const;
  Ref<PlayerBattleTriggerDetailCacheItem> GetConfByItemAndLevel_Lerp(int32_t idx, Fp lvl) const;

  HIDDEN void BuildTriggerDetailMap(const List<Ref<PlayerBattleTriggerDetailCacheItem>>& rows);
};

}  // namespace zarn

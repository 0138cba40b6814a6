#pragma once

#include <string>

#include "app/battle/values.h"
#include "engine/core/list.h"
#include "engine/core/ordered_map.h"

namespace zarn {

struct BattleRecKillMonster {
  float Time = 0;
  int32_t MonsterId = 0, AttackerId = 0;
  std::string SkillId;
  int32_t SkillType = 0;
  EAttrElementType KilledByElementType = EAttrElementType::None;
};

struct BattleRecSkillCast {
  float Time = 0;
  int32_t Id = 0;
  std::string SkillId;
  int32_t SkillType = 0;
};

// What has happened in the current stage.
class BattleStatisticsRec : public Object {
 public:
  int32_t EnemyDieCountInStage = 0, StuffDieCountInStage = 0;
  // Losses as parts of the actors' hit points, by the group of their spawn and by their tags
  OrderedMap<int32_t, Fp> DamageHPROnMonsterGroupInStage;
  OrderedMap<std::string, Fp> DamageHPROnMonsterWithTagInStage;
  OrderedMap<int32_t, int32_t> KillMonsterCountById;
  OrderedMap<std::string, int32_t> KillMonsterCountByTag, MonsterDieCountByAttackerTag;
};

class BattleStatistic : public Object {
 public:
  Ptr<BattleBase> Owner;
  Own<BattleStatisticsRec> Data = MakeOwn<BattleStatisticsRec>();
  Fp m_LastPlayerHP;

  explicit BattleStatistic(Ptr<BattleBase> owner) : Owner(owner) {}
  void Release();
  void ClearOnStageChange();
  void OnPlayerKill(Ptr<PlayerObj> killer, Ptr<PlayerObj> dead);  // the killer may be unknown
  void OnActorDamage(Ptr<PlayerObj> actor, const ActorHpLoss& loss);
  void DoUpdate(Fp deltaTime);

  // Nothing is counted before a fight and after it; without any battle everything is.
  HIDDEN static bool IsCounting();
};

class BattleCounter : public Object {
 public:
  int32_t curCount = 0, maxCount = 0;

  BattleCounter() = default;
  BattleCounter(int32_t count, int32_t maximum) : curCount(count), maxCount(maximum) {}
  void UpdateCounter();
  void Reset();
  void ResetAll();
  int32_t GetCurCount() const { return curCount; }
  int32_t GetMaxCount() const { return maxCount; }
};

}  // namespace zarn

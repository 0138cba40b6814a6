#pragma once

#include <string>

#include "app/battle/values.h"
#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"
#include "engine/core/ordered_map.h"

namespace zarn {

// Rules by which a skill hits harder: against burning targets, from behind, …
class ActorDamageModifyItem : public Object {
 public:
  ActorDamageModifyCondition Condition = ActorDamageModifyCondition::None;
  List<std::string> ConditionMatches;  // names of buffs, or of their tags
  ValueRange ConditionV;
  List<int32_t> TriggerId4;            // triggers that the player must have as well, without their last digit
  ActorDamageModifyMethod ModMethod = ActorDamageModifyMethod::None;
  Fp ModValue;

  PROPERTY bool conditionRequireMatchContent() const;
  PROPERTY bool conditionRequireValueRange() const;
};

class ActorDamageModifyById : public Object {
 public:
  std::string Id;
  List<Ref<ActorDamageModifyItem>> Mods;
  ActionScriptCall Call;  // whether any of them applies or not
};

class ActorDamageModifyAsset : public DataAsset {
 public:
  List<Ref<ActorDamageModifyById>> ModList;

  static Ptr<ActorDamageModifyAsset> GetAsset();
};

class ActorDamageModifyConfig : public Object {
 public:
  HIDDEN OrderedMap<std::string, Ref<ActorDamageModifyById>> m_map;
  HIDDEN static inline Ref<ActorDamageModifyConfig> s_Instance;

  PROPERTY static Ptr<ActorDamageModifyConfig> Instance();
  static void ClearCache();
  void ReloadConf();
  Ptr<ActorDamageModifyById> Find(const std::string& id) const;
};

struct ActorDamageModifyCalc {
  static void CalcDamageModifyResult(Ptr<ActorHitResult> hitRes, const std::string& id);
  static std::string DefaultBuffByTag(const std::string& tag);  // empty when there is none

 private:
  static bool checkModeReq(const ActorDamageModifyItem& item, ActorHitResult& hit, PlayerObj& caster);
};

}  // namespace zarn

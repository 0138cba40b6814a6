/*
 * Works out what a player's hit gains from the rules kept under an id. ActorDamageModifyConfig
 * loads the asset into a map on first use and looks the rules up; CalcDamageModifyResult tests
 * them one by one with checkModeReq and adds up the values in the hit's own DamageModifyResult. A
 * script named by the rules is called last, with the same hit. When the root caster isn't a player
 * or the id is unknown, the result stays as reset.
 */
#include "app/battle/actor/actor_damage_modify.h"

#include <algorithm>
#include <utility>

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/data_assets.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_combo.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/battle/player/trigger/player_trigger_node.h"
#include "fixed/fp_math.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

using Condition = ActorDamageModifyCondition;

// The buffs that stand for a state of the target
constexpr std::pair<std::string_view, const char*> defaultBuffs[] = {
    {"ice", "2101"},     {"ice_end", "2101_end"}, {"slow", "2102"},        {"fire", "1116"},
    {"poison", "33551"}, {"blood", "32201"},      {"elec", "10001"},       {"paralysis", "21521"},
    {"light", "35021"},  {"lightmark", "35501"},  {"change_pos", "35071"},
};

// An actor without a BuffMgr counts as having no buffs.
bool HasBuff(const ActorBase& actor, const std::string& id) { return actor.BuffMgr && actor.BuffMgr->Find(id); }

bool HasBuffWithTag(const ActorBase& actor, const std::string& tag) {
  return actor.BuffMgr && actor.BuffMgr->FindByTagMask(Buff::TagMaskByTagName(tag));
}

// The attack must also go the way the target faces. Take a target at x 10 with face 1: a reach of
// 0.5 accepts a caster up to 10.5, a reach of -0.5 only up to 9.5. Back uses the first and Front
// denies the second, so a caster between 9.5 and 10.5 can meet both.
bool IsHitFromBehind(const ActorHitResult& hit, const ActorBase& caster, Fp reach) {
  const Fp face = hit.Target->DirFp();
  const Fp way = hit.Target->PositionFp().x + reach * face - caster.PositionFp().x;
  return way * face >= Fp::Zero && hit.AttackFace * face >= Fp::Zero;
}

// Counts those of the caster's arrows whose default target is this very actor.
int32_t CountArrowsAt(Ptr<ActorBase> caster, const Ptr<ActorBase>& target) {
  const auto& arrows = BattleBase::Cur->BulletMgr->GetBulletsByCasterAndActionGroupAndTag(caster, "morvebullet", "arrow");
  return static_cast<int32_t>(std::count_if(arrows.begin(), arrows.end(), [&](const Ptr<BulletObj>& arrow) {
    return arrow->TargetMgr->GetDefaultTarget() == target;
  }));
}

bool IsMet(const ActorDamageModifyItem& item, const ActorHitResult& hit, PlayerObj& caster) {
  const ActorBase &attacker = *hit.Attacker, &target = *hit.Target;
  const auto isAny = [&](auto&& test) {
    return std::any_of(item.ConditionMatches.begin(), item.ConditionMatches.end(), test);
  };
  const auto isIn = [&](Fp value) { return item.ConditionV.Contains(value); };
  switch (item.Condition) {
    case Condition::None: return true;
    case Condition::SelfHpr: return isIn(attacker.Attr->HPR());
    case Condition::TargHpr: return isIn(target.Attr->HPR());
    case Condition::TargDis: return isIn(MathFp::abs(target.PositionFp().x - caster.PositionFp().x));
    case Condition::SelfBuff:
      // The attacker may be a bullet, so the buffs of the player behind it count as well.
      return isAny([&](const std::string& id) { return HasBuff(attacker, id) || HasBuff(caster, id); });
    case Condition::TargBuff: return isAny([&](const std::string& id) { return HasBuff(target, id); });
    case Condition::SelfBuffTag:
      return isAny([&](const std::string& tag) { return HasBuffWithTag(attacker, tag) || HasBuffWithTag(caster, tag); });
    case Condition::TargBuffTag:
      return isAny([&](const std::string& tag) {
        // A tag is also met by the buff that stands for it in the table: "fire" is met by buff
        // "1116", whether or not that buff carries the tag.
        const std::string buff = ActorDamageModifyCalc::DefaultBuffByTag(tag);
        return HasBuffWithTag(target, tag) || (!buff.empty() && HasBuff(target, buff));
      });
    case Condition::Back: return IsHitFromBehind(hit, caster, Fp::Point5);
    case Condition::Front: return !IsHitFromBehind(hit, caster, -Fp::Point5);
    case Condition::Boss: return target.TagMgr->HasTag("Boss");
    case Condition::ComboNum: return isIn(hit.ComboNum);
    case Condition::KillNum: return !caster.ComboKill || isIn(caster.ComboKill->ComboKillNum);
    case Condition::SameTimeHitNum: {
      // The first name is the buff whose stacks are counted, and only the lower bound matters:
      // with a Min of 3, three stacks or more meet it.
      if (item.ConditionMatches.empty() || !attacker.BuffMgr) return false;
      const Ptr<Buff> buff = attacker.BuffMgr->Find(item.ConditionMatches[0]);
      return buff && Fp(buff->Stack()) >= item.ConditionV.Min;
    }
    case Condition::TargArrowNum: return isIn(CountArrowsAt(&caster, hit.Target));
    case Condition::HealableHp: return caster.Attr->HealableHp() != Fp::Zero;
  }
  return false;
}

}  // namespace

bool ActorDamageModifyItem::conditionRequireMatchContent() const {
  FSP_TRACK(1512);
  // The comparisons rest on the order of the enum's values, here and in
  // conditionRequireValueRange. A value inserted between two of these bounds falls into the range.
  return (Condition >= Condition::SelfBuff && Condition <= Condition::TargBuffTag) || Condition == Condition::SameTimeHitNum;
}

bool ActorDamageModifyItem::conditionRequireValueRange() const {
  FSP_TRACK(1513);
  return (Condition >= Condition::SelfHpr && Condition <= Condition::TargDis) ||
         (Condition >= Condition::ComboNum && Condition <= Condition::TargArrowNum);
}

Ptr<ActorDamageModifyAsset> ActorDamageModifyAsset::GetAsset() {
  FSP_TRACK(1514);
  return LoadBattleData<ActorDamageModifyAsset>("Actor/ActorDamageModifyAsset");
}

void ActorDamageModResult::Reset() {
  FSP_TRACK(1515);
  *this = {};
}

Ptr<ActorDamageModifyConfig> ActorDamageModifyConfig::Instance() {
  FSP_TRACK(1518);
  // Made and filled on first use; after ClearCache the next call reads the asset again.
  if (!s_Instance) {
    s_Instance = MakeRef<ActorDamageModifyConfig>();
    s_Instance->ReloadConf();
  }
  return s_Instance;
}

void ActorDamageModifyConfig::ClearCache() {
  FSP_TRACK(1519);
  s_Instance = nullptr;
}

// Of each id the first.
void ActorDamageModifyConfig::ReloadConf() {
  FSP_TRACK(1520);
  const Ptr<ActorDamageModifyAsset> asset = ActorDamageModifyAsset::GetAsset();
  m_map.clear();
  // The old rules are gone by now, so without the asset Find gives null for every id and hits stay
  // unchanged.
  if (!asset) return;
  for (const Ref<ActorDamageModifyById>& rules : asset->ModList) m_map.try_emplace(rules->Id, rules);
}

Ptr<ActorDamageModifyById> ActorDamageModifyConfig::Find(const std::string& id) const {
  FSP_TRACK(1521);
  const Ref<ActorDamageModifyById>* rules = m_map.Find(id);
  return rules ? Ptr<ActorDamageModifyById>(*rules) : nullptr;
}

void ActorDamageModifyCalc::CalcDamageModifyResult(Ptr<ActorHitResult> hitRes, const std::string& id) {
  FSP_TRACK(1516);
  ActorDamageModResult& result = hitRes->DamageModifyResult;
  // Comes before the early returns, so a hit that gets no rules doesn't keep values from an
  // earlier calculation.
  result.Reset();
  if (id.empty()) return;
  // Goes from the attacker, which may be a bullet, to the actor at the root, since the triggers
  // and combos tested are the player's.
  const Ptr<ActorBase> root = hitRes->Attacker->RootCaster();
  const Ptr<PlayerObj> caster = root ? root->AsPlayer() : nullptr;
  if (!caster || !caster->TriggerMgr) return;
  const Ref<ActorDamageModifyById> rules(ActorDamageModifyConfig::Instance()->Find(id));
  if (!rules) return;
  for (const Ref<ActorDamageModifyItem>& item : rules->Mods) {
    if (!checkModeReq(*item, *hitRes, *caster) || item->ModMethod != ActorDamageModifyMethod::Mul_Critical) continue;
    // Values add up instead of multiplying: two rules met with 0.2 and 0.3 give 0.5. Rules with
    // another ModMethod are skipped.
    result.DamageAddR += item->ModValue;
    result.Method |= ActorDamageModifyMethod::Mul_Critical;
  }
  // Runs after the sum, so the script finds the finished result in hitRes. It is the attacker's
  // ScriptMgr that is called, not that of the root caster.
  if (!rules->Call.Function.empty()) {
    hitRes->Attacker->ScriptMgr->CallWithParams(rules->Call.Function, rules->Call.Params, hitRes);
  }
}

bool ActorDamageModifyCalc::checkModeReq(const ActorDamageModifyItem& item, ActorHitResult& hit, PlayerObj& caster) {
  FSP_TRACK(1517);
  // Every id listed must be found, and an empty list passes. An id of 123 is met by a trigger from
  // 1230 to 1239, as the last digit is left open.
  return IsMet(item, hit, caster) && std::all_of(item.TriggerId4.begin(), item.TriggerId4.end(), [&](int32_t id) {
           return static_cast<bool>(caster.TriggerMgr->FindTriggerByIdxRange(id * 10, id * 10 + 9, true, false));
         });
}

std::string ActorDamageModifyCalc::DefaultBuffByTag(const std::string& tag) {
  for (const auto& [name, buff] : defaultBuffs) {
    if (name == tag) return buff;
  }
  return {};
}

}  // namespace zarn

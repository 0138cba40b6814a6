// What battles tell triggers.
#include "app/battle/action/items/hit_data.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "engine/core/number.h"

namespace zarn {
namespace {

using EventType = PlayerBattleTriggerType;

Ptr<PlayerObj> AsPlayer(Ptr<ActorBase> actor) { return actor ? actor->AsPlayer() : nullptr; }

}  // namespace

// Those that are added on the way fire, too. True when one was meant, whatever it did.
template <class Test>
bool PlayerTriggerMgr::Fire(TriggerList& list, const Any& obj, Ptr<PlayerObj> other, const Test& test) {
  // Says that a node matched, not that it acted: one that is still cooling down counts too.
  bool isAnyMeant = false;
  for (size_t i = 0; i < list.size(); ++i) {
    // The Ref is a copy, so the node outlives its removal from the list by the function it runs.
    // The size is read again on each round for the same reason.
    const Ref<PlayerTriggerNode> node = list[i];
    if (!node->Conf || !test(*node)) continue;
    isAnyMeant = true;
    procTrigger(node, obj, other);
  }
  return isAnyMeant;
}

bool PlayerTriggerMgr::FireCommon(EventType type, const Any& obj, Ptr<PlayerObj> other) {
  // Without an owner nothing fires and the result is false. The type has to be compared because
  // CommonTriggers holds every type that has no list of its own.
  return Owner && Fire(CommonTriggers, obj, other, [&](const auto& node) { return node.TrigType == type; });
}

// ---- Hits

void PlayerTriggerMgr::NotifyHitCalcStage(Ptr<ActorHitResult> hitRes, PlayerHitResultCalcStage stage) {
  if (!Owner) return;
  switch (stage) {
    case PlayerHitResultCalcStage::PreCalc: FireHit(HitTriggers1, hitRes, EventType::BoxHit_1, EventType::SkHit_1); break;
    case PlayerHitResultCalcStage::CalcDone: FireHit(HitTriggers2, hitRes, EventType::BoxHit_2, EventType::SkHit_2); break;
    case PlayerHitResultCalcStage::PostHit:
      // Both calls below walk HitTriggers3, so an empty list spares the work of either.
      if (HitTriggers3.empty()) break;
      FireHit(HitTriggers3, hitRes, EventType::BoxHit_3, EventType::SkHit_3);
      // Comes after the plain hit triggers, so their effects are in place when the counted ones
      // fire.
      FireMultiHit(hitRes);
      break;
    case PlayerHitResultCalcStage::None: break;
  }
}

void PlayerTriggerMgr::FireHit(TriggerList& list, Ptr<ActorHitResult> hitRes, EventType boxHit, EventType skillHit) {
  if (list.empty()) return;
  // Holds the result for as long as the triggers run, whatever their functions let go of.
  const Ref<ActorHitResult> hit(hitRes);
  const std::string boxId = hit->HitData ? hit->HitData->Id : std::string();
  const std::string skillGroup = std::to_string(hit->SkillGroup());
  Fire(list, hit, AsPlayer(hit->Target), [&](const PlayerTriggerNode& node) {
    const PlayerBattleTriggerDetailCacheItem& conf = *node.Conf;
    // Without conditions a node takes any box, even a hit that has no HitData. With conditions an
    // empty box id never matches.
    if (node.TrigType == boxHit) return conf.ConditionEmpty() || (!boxId.empty() && conf.CheckCondition(boxId));
    // Skill nodes need an activated skill as well as a fitting group. The group is compared as
    // text, so group 12 matches the condition "12".
    return node.TrigType == skillHit && hit->Ssss.SkillActivate && conf.CheckCondition(skillGroup);
  });
}

// For the box's so-manyeth hit.
void PlayerTriggerMgr::FireMultiHit(Ptr<ActorHitResult> hitRes) {
  const int32_t count = hitRes->AttackBox ? hitRes->AttackBox->EffectiveHitCount : 0;
  // First hits end here, so a condition of "1" never fires.
  if (count <= 1) return;
  Fire(HitTriggers3, hitRes, AsPlayer(hitRes->Attacker), [&](const PlayerTriggerNode& node) {
    // The count must be equal, not just reached: "3" fires when EffectiveHitCount is 3 and not
    // again at 4. Just the first condition is read, and one that is no number becomes 0, which no
    // count here can equal.
    return node.TrigType == EventType::MultiHit_3 && !node.Conf->ConditionEmpty() &&
           ParseInt(node.Conf->TrigCond[0]).value_or(0) == count;
  });
}

void PlayerTriggerMgr::ForceTriggerSkillHit(Ptr<ActorHitResult> hitRes, EventType type, const std::string& skillGroup) {
  // Types other than the three skill hits are ignored. The caller names the group itself, and
  // SkillActivate is not asked as it is in FireHit.
  if (type != EventType::SkHit_1 && type != EventType::SkHit_2 && type != EventType::SkHit_3) return;
  Fire(ListFor(type), hitRes, AsPlayer(hitRes->Target),
       [&](const PlayerTriggerNode& node) { return node.Conf->CheckCondition(skillGroup); });
}

void PlayerTriggerMgr::NotifyBeHitCalcStage(Ptr<ActorHitResult> hitRes, PlayerHitResultCalcStage stage) {
  if (stage == PlayerHitResultCalcStage::None) return;
  // PostHit is what remains for the last branch, since None has returned already. The attacker
  // goes along as the other player, so buffs not meant for the owner land on him.
  const EventType type = stage == PlayerHitResultCalcStage::PreCalc    ? EventType::Behit_1
                         : stage == PlayerHitResultCalcStage::CalcDone ? EventType::Behit_2
                                                                       : EventType::Behit_3;
  Fire(ListFor(type), hitRes, AsPlayer(hitRes->Attacker), [&](const auto& node) { return node.TrigType == type; });
}

// ---- All the rest

void PlayerTriggerMgr::NotifyKill(Ptr<PlayerObj> other) { FireCommon(EventType::Kill, other, {}); }
// With no other player, buffs aimed at one find no receiver; those for the owner still work.
void PlayerTriggerMgr::NotifySelfDie() { FireCommon(EventType::SelfDie, {}, {}); }
void PlayerTriggerMgr::NotifyOtherDie(Ptr<PlayerObj> other) { FireCommon(EventType::OtherPlayerDie, other, {}); }
bool PlayerTriggerMgr::TriggerTargetPassiveHitWall(Ptr<PlayerObj> other) {
  // Here the player is passed twice: as the object for the script function and as the receiver of
  // buffs.
  return FireCommon(EventType::TargetPassiveHitWall, other, other);
}
bool PlayerTriggerMgr::TriggerTargetPassiveHitGround(Ptr<PlayerObj> other) {
  return FireCommon(EventType::TargetPassiveHitGround, other, other);
}

void PlayerTriggerMgr::NotifyHpChange(Fp delta) {
  if (!Owner) return;
  Fire(HpChangeTriggers, {}, {}, [&](PlayerTriggerNode& node) {
    // A delta of zero fires HpChange but neither Up nor Down.
    const bool isMeant = node.TrigType == EventType::HpChange ||
                         (node.TrigType == EventType::HpChangeUp && delta > Fp::Zero) ||
                         (node.TrigType == EventType::HpChangeDown && delta < Fp::Zero);
    // Set within the test because Fire runs the node right after it, so the function finds the new
    // delta among its parameters.
    if (isMeant) node.ParamSet->Set("hpdelta", delta);
    return isMeant;
  });
}

bool PlayerTriggerMgr::NotifyEvent(EventType type, const std::string& param, const Any& obj, Ptr<PlayerObj> other) {
  return Owner && Fire(CommonTriggers, obj, other, [&](const PlayerTriggerNode& node) {
           // A node without conditions accepts any param. Otherwise the text must equal one of
           // them, so an action name has to be written as in the table.
           return node.TrigType == type && node.Conf->CheckCondition(param);
         });
}

bool PlayerTriggerMgr::TriggerAct(const std::string& actionName) {
  return NotifyEvent(EventType::ActionEnter, actionName, {}, {});
}
bool PlayerTriggerMgr::TriggerSkillStart(const std::string& param) {
  return NotifyEvent(EventType::SkillEnter, param, {}, {});
}
bool PlayerTriggerMgr::TriggerSkillExit(const std::string& param) {
  return NotifyEvent(EventType::SkillExit, param, {}, {});
}

void PlayerTriggerMgr::TriggerTrigger(const Ref<PlayerTriggerNode>& node, const Any& obj) {
  const bool isObject = obj.GetKind() == Any::Kind::Object;
  // Neither list nor condition is looked at here, but procTrigger still refuses a node that is
  // inactive or cooling down. A plain value as obj leaves the node without another player.
  procTrigger(node, obj, isObject ? Cast<PlayerObj>(obj.ToObject()) : nullptr);
}

}  // namespace zarn

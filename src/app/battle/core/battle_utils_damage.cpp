/*
 * Lands forced hits, deals direct damage, works out element ratios, finds the nearest box a ray
 * can strike, and drives the numbers, effects and vibration that go with damage. A forced hit runs
 * from its config rows through the repeat rule into BattleDamage, while direct damage goes
 * straight to the target's DealDamage and on to numbers and statistics. The battle, the number UI
 * and the misc settings may each be absent, and the display code then does without them.
 */
#include <algorithm>
#include <array>
#include <cmath>

#include "app/battle/action/action_logic_runner.h"
#include "app/battle/action/items/hit_data.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/buff/hit_data_simulate.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/core/battle_statistic.h"
#include "app/battle/core/battle_time_control.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/played_here.h"
#include "app/battle/hits/battle_damage.h"
#include "app/battle/hits/hit_refusal.h"
#include "app/battle/hits/repeat_rule.h"
#include "app/battle/overhead/damage_num_ui.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/input/game_input_manager.h"
#include "config/xlsx_fixed_point/skill_damage.h"
#include "engine/core/format.h"
#include "framework/debug/log_tool.h"
#include "host/settings/settings_manager.h"
#include "math/physics/physics_utility.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

Ref<MiscSettings> Settings() {
  const Ptr<SettingsManager> settings = SettingsManager::Instance();
  return settings ? settings->MiscSettings : nullptr;
}

// A null scanner switches the faction test off. Equal levels pass: with breakInvincipalLevel 2 an
// owner at level 2 can be found, one at level 3 cannot.
bool IsTargetable(const BehitBox& box, const Ptr<ActorBase>& scanner, float breakInvincipalLevel) {
  const Ptr<ActorBase> owner = box.Owner;
  return owner && !(scanner && owner->Faction == scanner->Faction) &&
         static_cast<float>(owner->GetInvincipalLevel()) <= breakInvincipalLevel && !owner->TagMgr->HasTag("InteractOnly") &&
         !owner->TagMgr->HasTag("NoRaycast");
}

}  // namespace

// A null target ends this silently and a missing damage row is logged. Later refusals go to
// RefuseHit with a reason, which is NoPlayerBehind if the player and the hit data are both
// missing.
void BattleUtils::ForceHit(Ptr<ActorBase> attacker, Ptr<ActorBase> target, const std::string& victimDataIdx,
                           uint32_t skDamBaseId, const std::string& skDamAction, Fp damScale,
                           const std::string& fromSkillName) {
  FSP_TRACK(299, damScale);
  if (!target) return;
  const auto damage = XlsxFixedPoint::Xlsx::SkillDamageFixedPoint().Get(skDamBaseId, skDamAction);
  if (!damage) {
    return Moxa::Debug::LogTool::LogError("GamePlay", Format("ForceHit cant get skdam:{0},{1}", skDamBaseId, skDamAction));
  }
  const Ptr<ActorBase> root = attacker ? attacker->RootCaster() : nullptr;
  const Ptr<PlayerObj> player = root ? root->AsPlayer() : nullptr;
  const Ref<ActionHitData> hitData = HitDataSimulateConfigMgr::Instance()->Find(victimDataIdx);
  if (!player || !hitData) {
    RefuseHit(attacker, target, player ? HitRefusal::UnknownHitData : HitRefusal::NoPlayerBehind);
    return;
  }
  Ref<PlayerSkill> skill;
  // The skill is optional: when neither name finds one, the hit goes on with a null SkillActivate.
  if (player->SkillMgr) {
    skill = player->SkillMgr->FindSkillByActionName(skDamAction);
    if (!skill && !fromSkillName.empty()) skill = player->SkillMgr->FindSkillByActionName(fromSkillName);
  }

  // For Id the rule gets no caster, so it is not bound to one attacker; otherwise it is tied to
  // the root caster.
  const bool isForAll = hitData->PreventHitBySameBoxType == PreventHitBoxHitByIdType::Id;
  const RepeatRule rule(target, hitData, isForAll ? nullptr : root, "");
  if (!rule.MayLand()) {
    RefuseHit(attacker, target, HitRefusal::TooSoonAgain);
    return;
  }
  const bool hasLanded = BattleDamage::ActorHitActor(attacker, target, hitData, nullptr, nullptr,
                                                     skill ? skill->SkillActivate : nullptr, damage, damScale);
  if (!hasLanded) return;
  // The attacker cannot be null here, since the player was found through it. The count and the
  // rule are touched only after a landed hit, so a failed one is not remembered against the next
  // try.
  if (attacker->ActorBehitHistory) ++attacker->ActorBehitHistory->HitCountInAction;
  rule.Remember(root);
}

// The target must not be null. Damage comes in positive and is negated, so 30 becomes an HPDelta
// of -30. The number shown is taken from the change DealDamage returns, while the statistics get
// the loss as requested, even when no number appears.
void BattleUtils::ActorDirectDamage(Ptr<ActorBase> attacker, Ptr<ActorBase> target, Fp damage, EAttrElementType elem) {
  FSP_TRACK(300, damage);
  const ActorHpLoss loss{.Attacker = attacker, .Reason = PlayerHPChangeReason::Other, .HPDelta = -damage, .Element = elem};
  const Fp change = target->DealDamage(loss);
  const auto numbers = DamageNumUIRoot::Cur();
  const auto kind = numbers ? elem == EAttrElementType::None ? numbers->Normal : numbers->Element : nullptr;
  if (kind && Fp::Abs(change) >= Fp::One && ShouldShowDamageNumber(attacker, target)) {
    const bool isWeak = elem != EAttrElementType::None && target->BuffMgr &&
                        target->BuffMgr->BuffAttr.ElementWeakness[static_cast<size_t>(elem)];
    const Vector2 place = PvpDefine::GetVec2Safe(target->GetGlobalPosByBindPosType(ActorBindPos::Center));
    kind->ShowNumber(-static_cast<float>(change), 0, place.x, place.y, isWeak, target->UniqueId, elem);
  }
  if (BattleBase::Cur && BattleBase::Cur->Statistics) {
    BattleBase::Cur->Statistics->OnActorDamage(target->AsPlayer(), loss);
  }
}

// The element's number is added to each Begin value, so both attribute blocks must keep the order
// of EAttrElementType. Bonus and reduction are summed, not multiplied: 1 + 0.3 - 0.5 gives 0.8,
// while 1 + 0 - 1.5 is held at 0 so that damage cannot turn negative. A missing actor gives the
// neutral 1.
Fp BattleUtils::GetElementDamageRatio(Ptr<ActorBase> attacker, Ptr<ActorBase> target, EAttrElementType elem) {
  FSP_TRACK(301);
  if (!attacker || !target) return 1;
  const auto of = [&](EAttrType begin) { return static_cast<EAttrType>(static_cast<int>(begin) + static_cast<int>(elem)); };
  return MathFp::max(0, Fp::One + attacker->Attr->FinalAttr[of(EAttrType::ElementDamAddRatioBegin)] -
                            target->Attr->FinalAttr[of(EAttrType::ElementDamReduceRatioBegin)]);
}

// Compares the distances of up to 16 hits, so the order in which physics reports them matters only
// for ties, where the first stays. A nearer box that is not targetable is passed over and does not
// stop the ray. If none qualifies, a default hit comes back.
RaycastHit2DWarp BattleUtils::RaycastBehitBox(Fp2 from, Fp2 dir, Fp maxDist, Ptr<ActorBase> scanner,
                                              float breakInvincipalLevel) {
  FSP_TRACK(302, from, dir, maxDist);
  std::array<RaycastHit2DWarp, 16> hits;
  const int32_t count =
      PhysicsUtility::RaycastBehitBox(from, dir, hits, maxDist, static_cast<int32_t>(LayerHelper::LayerMaskEx::BehitBox));
  RaycastHit2DWarp nearest;
  Fp distance = 999999;
  for (int32_t i = 0; i < count; ++i) {
    const Ptr<BehitBox> box = hits[i].collider ? hits[i].collider->GetComponent<BehitBox>() : nullptr;
    if (!box || !IsTargetable(*box, scanner, breakInvincipalLevel) || hits[i].distance >= distance) continue;
    nearest = hits[i];
    distance = nearest.distance;
  }
  return nearest;
}

// The global switch and the target's NoUIHitNumber come before the teammate option. That option
// hides the number when another player's main hero is on either side; the attacker is traced to
// its root caster, so what a hero summons counts as the hero. Without settings only the resistance
// can hide it.
bool BattleUtils::ShouldShowDamageNumber(Ptr<ActorBase> attacker, Ptr<ActorBase> target) {
  const Ref<MiscSettings> settings = Settings();
  if (settings && settings->HideDamageNum()) return false;
  if (target->Attr->GetResistance(ActorAttrResistance::NoUIHitNumber)) return false;
  if (!settings || !settings->hideDamageNumTeammate) return true;
  return !IsNotSelfMainPlayer(attacker ? attacker->RootCaster() : nullptr) && !IsNotSelfMainPlayer(target);
}

bool BattleUtils::IsNotSelfMainPlayer(Ptr<ActorBase> player) {
  const Ptr<PlayerObj> hero = player ? player->AsPlayer() : nullptr;
  return hero && IsMainHero(*hero) && BattleBase::Cur && BattleBase::Cur->PlayerSelf && !IsPlayedHere(*hero);
}

void BattleUtils::ShowDamageNumber(float dam, float x, float y) {
  const Ref<MiscSettings> settings = Settings();
  const auto numbers = DamageNumUIRoot::Cur();
  if (dam < 0.5f || (settings && settings->HideDamageNum()) || !numbers || !numbers->Normal) return;
  numbers->Normal->ShowNumberSimple(dam, x, y);
}

void BattleUtils::ShowMpGain(int32_t gain, float x, float y, bool forceShow) {
  const auto numbers = DamageNumUIRoot::Cur();
  if (gain >= 1 && forceShow && numbers) numbers->ShowMpAdd(gain, x, y, false, forceShow);
}

// For a hit of 250 on 1000 max HP with HPR at 0.7, lost is 0.25 and thus heavy: all four effects
// below start, the first as Hit/hit_612_gai. A hit of 100 with HPR at 0.5 is neither heavy nor low
// and starts only Hit/hit_612_gai.
void BattleUtils::SelfBehit(Ptr<PlayerObj> player, Ptr<ActorHitResult> hitResult) {
  FSP_TRACK(303);
  if (!BattleBase::Cur || !player->EffectMgr()) return;
  const Vector2 place = player->Position();
  if (const auto input = GameInputManager::Instance(); input && input->VibrationRunner()) {
    input->VibrationRunner()->Execute(player->Input ? player->Input->PlayerId() : 0,
                                      Plexin::Extensions::VibrationChannel::BeHit, "10_behit_ultimate_long",
                                      CalcVibrationFallOff(place.x, place.y));
  }

  const Fp left = player->Attr->HPR(), lost = hitResult->DamageTotal() / player->Attr->MaxHp();
  const bool isHeavy = lost > Fp::Point2, isLow = left < Fp::Point2 * Fp(2);
  // An effect already present under the same name is left alone, so hits in quick succession do
  // not stack it.
  const auto show = [&](const std::string& name) {
    if (player->EffectMgr()->FindEffectByName(name)) return;
    player->EffectMgr()->StartEffectSimple(name, player->GetGlobalPosByBindPosType(ActorBindPos::Center),
                                           ActorHitEffectCheck::All);
  };
  if (left < Fp::Point3 * Fp(2) || isHeavy) show(isLow ? "Hit/hit_612" : "Hit/hit_612_gai");
  if (isLow || isHeavy) show("Hit/hit_red_001");
  if (!isHeavy) return;
  show("Monster/Bigtree/bigtree_anger_01a");
  show("Monster/Bigtree/bigtree_anger_01b");
  // Online play stops here, because slow motion and the buff change how the battle runs, not just
  // how it looks.
  if (PvpDefine::IsOnlineMode()) return;
  BattleBase::Cur->BattleTimeControl->SetSlowMotion(1, 0, 1, true);
  constexpr const char* guardAfterHardHit = "2209";
  if (player->BuffMgr) player->BuffMgr->AddBuff(guardAfterHardHit, 1, 1, 1, player);
}

void BattleUtils::Vibrate(int32_t playerId, Ptr<const JoystickVibrationConfig> config, Vector2 place) {
  const auto input = GameInputManager::Instance();
  if (input && input->VibrationRunner()) {
    input->VibrationRunner()->Execute(playerId, config, CalcVibrationFallOff(place.x, place.y));
  }
}

// Full strength up to 10 units from the camera, then a straight fall to nothing at 20: a distance
// of 15 gives (20 - 15) / 10 = 0.5. The camera's z plays no part, and without a camera the
// strength is 1.
float BattleUtils::CalcVibrationFallOff(float x, float y) {
  const Ptr<CameraDirector> camera = BattleBase::Cur ? BattleBase::Cur->CameraDirector() : nullptr;
  if (!camera) return 1;
  constexpr float full = 10, none = 20;
  const Vector3 at = camera->FinalPos();
  return std::clamp((none - std::hypot(x - at.x, y - at.y)) / (none - full), 0.0f, 1.0f);
}

}  // namespace zarn

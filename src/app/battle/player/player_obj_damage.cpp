// Hits that a player takes and deals.
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/core/battle_define.h"
#include "app/battle/core/battle_player_statistics.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/played_here.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_ai.h"
#include "app/battle/player/player_combo.h"
#include "app/battle/player/player_mp_revert.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill_chain.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "config/live_fields_impl.h"
#include "config/xlsx_fixed_point/player_add_mp.h"
#include "config/xlsx_fixed_point/skill_damage.h"
#include "engine/core/format.h"
#include "math/support/game_utility.h"
#include "math/trace/fsp_debuger.h"
#include "math/trace/trace_pause.h"

namespace zarn {
namespace {

// The slots that GainMp pays as balls instead of adding to them directly.
constexpr int32_t mpBallSlot = 2, spBallSlot = 3;
constexpr int32_t mpPerBallUnit = 100;

Ptr<PlayerObj> PlayerOf(Ptr<ActorBase> actor) { return actor ? actor->AsPlayer() : nullptr; }

// The record is allocated once and then overwritten, so it stays valid on its own whatever becomes
// of the hit it was copied from.
void Keep(Ref<ActorHitResult>& record, const ActorHitResult& hit) {
  if (!record) record = ActorHitResult::New();
  record->CopyFrom(hit);
}

// How hard somebody comes down: 1 to 7 for speeds between the two, growing with the square.
Fp FallDamageRate(Fp speed, Fp slowest, Fp fastest) {
  // The clamp keeps t between 0 and 1. For limits of 10 and 30 a speed of 20 gives t = 0.5, and
  // with rates from 1 to 7 the result is 1 + 0.25 * 6 = 2.5. The two limits must differ, as their
  // difference divides.
  const Fp t = (MathFp::clamp(speed, slowest, fastest) - slowest) / (fastest - slowest);
  return BattleDefine::PlayerFallDamageRateMin +
         t * t * (BattleDefine::PlayerFallDamageRateMax - BattleDefine::PlayerFallDamageRateMin);
}

}  // namespace

// ---- Losses

Fp PlayerObj::DealDamage(ActorHpLoss hpLoss) {
  // A loss has a negative HPDelta, and the result is negative too: the sum of what shield and HP
  // really changed by. With a shield of 30, a delta of -100 takes 30 from the shield and 70 from
  // the HP and returns -100 if the HP suffices.
  FSP_TRACK(408, UniqueId, hpLoss.HPDelta, static_cast<int32_t>(hpLoss.Reason));
  if (Attr->IsHPZero()) return {};
  Fp damage = -hpLoss.HPDelta, result;
  if (damage > Fp::Zero && Attr->Shield() > Fp::Zero) {
    // The clamp works only while there is a shield, and before it: at a clamp of 50 and a shield
    // of 30, a loss of 100 leaves 20 for the HP.
    const Fp clamp = BuffMgr->BuffAttr.BehitDamageClampMax;
    if (clamp > Fp::Zero) damage = MathFp::min(damage, clamp);
    Attr->ChangeShieldBy(-damage, result);
    // result is what the shield changed by, a negative number, so adding it leaves the damage that
    // got through.
    damage += result;
    // Fully absorbed: the HP, LastHpLoss and the healable HP stay as they were.
    if (damage <= Fp::Zero) return result;
  }
  const Fp hpBefore = Attr->HP();
  // Read before the HP changes, so that going down is reported on the change itself and not for
  // each further loss.
  const bool wasNearDeath = nearDeath;
  Attr->ChangeHPBy(-damage);
  if (nearDeath && !wasNearDeath && PVPActor) NotifyDownBy(hpLoss.Attacker);
  // Measured from the HP instead of taken from damage, so a loss that the HP can't cover in full
  // isn't overstated.
  result += Attr->HP() - hpBefore;
  LastHpLoss = hpLoss;
  const Fp healable = BuffMgr->BuffAttr.HealableHpFromDamageRate;
  // Only losses caused by others become healable. The share is of the damage behind the shield: a
  // rate of 0.2 and 70 damage give 14.
  if (hpLoss.HPDelta < Fp::Zero && healable > Fp::Zero && hpLoss.Attacker != this) {
    Attr->ChangeHealableHpBy(healable * damage, true);
  }
  return result;
}

void PlayerObj::NotifyDownBy(Ptr<ActorBase> attacker) {
  // Damage by something that was cast counts for the one at the root of it. Without an attacker
  // nobody is credited.
  const Ptr<PlayerObj> by = attacker ? PlayerOf(attacker->RootCaster()) : nullptr;
  if (!by || !by->PVPActor || !by->ComboKill) return;
  by->ComboKill->ProcPvpPlayerDown(this);
  TargetMgr->SetPvpDownAttacker(by);
}

// ---- The stages of a hit

bool PlayerObj::OnBattleDamageBeHitCalcStage(Ptr<ActorHitResult> hitRes, PlayerHitResultCalcStage calcStage) {
  // The action is asked first, and only if the hit wants it; otherwise the hit can't be cancelled
  // here.
  const bool isCancelled = hitRes->NotifyActionHitEvents && ActionMgr->OnBattleDamageHitCalcStage(hitRes, calcStage);
  // Runs for a cancelled hit too, triggers before buffs.
  if (hitRes->NotifyBuffHitEvents) {
    TriggerMgr->NotifyBeHitCalcStage(hitRes, calcStage);
    BuffMgr->NotifyBehitCalcStage(hitRes, calcStage);
  }
  return isCancelled;
}

void PlayerObj::OnBattleDamageHitCalcStage(Ptr<ActorHitResult> hitRes, PlayerHitResultCalcStage calcStage) {
  // On the attacker's side the action isn't asked and nothing can be cancelled; triggers and buffs
  // hear of it in the same order as for the target.
  if (!hitRes->NotifyBuffHitEvents) return;
  TriggerMgr->NotifyHitCalcStage(hitRes, calcStage);
  BuffMgr->NotifyHitCalcStage(hitRes, calcStage);
}

void PlayerObj::NotifyBeHit(Ptr<ActorHitResult> hitResult) {
  const ActorHitResult& hit = *hitResult;
  if (Logger) Logger->Log("Battle", Format("BeHit:by {0}, {1}", hit.ToString(), hit.DamageTotal()));
  // A new blow may throw the actor against a wall and the ground once more.
  m_PassiveHitWallAlready = m_PassiveHitGroundAlready = false;
  // Kept before the test below, so the record also shows blows that didn't land or did next to
  // nothing.
  Keep(LastBehitResult, hit);
  LastBehitTimeStamp = Time;

  using enum BattleActorBehitType;
  const bool hasLanded = hit.BeHitType == NormalHit || hit.BeHitType == Armored || hit.BeHitType == Block;
  // Damage of exactly 1 or less ends here: skills, AI, combos and statistics don't hear of it.
  if (!hasLanded || !(hit.DamageTotal() > Fp::One)) return;
  SkillMgr->NotifyBehit(hitResult);
  if (AI) AI->OnBeHit(hitResult);
  if (!hit.SkipAddBehitTimes) {
    // The combo breaks only when the blow puts the actor in a passive state, the kill combo with
    // any blow that gets here.
    if (ActorDefine::IsPassiveState(hit.DestActionType)) Combo->Reset(true);
    if (ComboKill) ComboKill->Reset();
  }
  Statistics->OnBehit(hitResult);
  if (!IsPlayedHere(*this)) return;
  // Holds until the end of the method, as the rest runs only for a hero who is played here.
  const TracePause pause;
  if (hit.BeHitType == NormalHit) GameUtility::Vibrate();
  BattleUtils::SelfBehit(this, hitResult);
}

void PlayerObj::NotifyHitOther(Ptr<ActorHitResult> hitResult, int32_t) {
  const ActorHitResult& hit = *hitResult;
  if (Logger) Logger->Log("Battle", Format("Hit: {0}, {1}", hit.ToString(), hit.DamageTotal()));
  // The player who is told needn't be the attacker named in the hit. Only the attacker records the
  // target, while the target remembers this player in both cases.
  const bool isAttacker = hit.Attacker == this;
  if (isAttacker) TargetMgr->SetLastHit(hit.Target);
  if (hit.Target && hit.Target->TargetMgr) hit.Target->TargetMgr->SetLastAttacker(this);
  // A hit from an action that has since been left must not pass for one of the current action.
  if (isAttacker && hit.Ssss.CasterAction == ActionMgr->CurrentActionName()) {
    Keep(LastHitResultInCurAction, hit);
    LastHitResultInCurActionTimeStamp = Time;
  }
  AddMPOnHit(hitResult);
  ProcHealableHpOnHit(hitResult);
  Statistics->OnHitOther(hitResult);
}

// Some MP comes once for each cast, some with each hit of it.
void PlayerObj::AddMPOnHit(Ptr<ActorHitResult> hitResult) {
  const Ref<SkillDamageFixedPointWrap> conf = hitResult->SkillDamageConf;
  if (!conf) return;
  // 0 admits every attacker; another value admits only the one with that BaseID.
  const auto wanted = static_cast<int32_t>(conf->MpAddMatchAttacker());
  if (wanted != 0 && wanted != BaseID()) return;
  // Only the first effective hit of an attack box pays, so striking several targets at once
  // doesn't multiply the MP.
  if (hitResult->AttackBox && hitResult->AttackBox->EffectiveHitCount > 1) return;
  const bool isNewCast = hitResult->Ssss.SkillSessionId > m_lastHitSsss.SkillSessionId;
  for (const Ref<PlayerAddMpFixedPointWrap>& add : conf->MpAdd()) {
    Fp amount = isNewCast ? add->SkillAdd() : Fp();
    // The part for damage is spread over the hits: a DamageRAdd of 30 over 3 HitTimes gives 10
    // each. With a SkillAdd of 20 the first hit of a cast brings 30, before the rate. HitTimes of
    // 0 would divide by zero and leaves this part out.
    if (conf->HitTimes() > Fp::Zero) amount += add->DamageRAdd() / conf->HitTimes();
    amount *= Attr->FinalAttr.MPAddRate;
    if (!(amount == Fp::Zero)) GainMp(amount, add->Slot(), hitResult->Target);
  }
  m_lastHitSsss = hitResult->Ssss;
}

void PlayerObj::GainMp(Fp amount, int32_t slot, Ptr<ActorBase> from) {
  if (slot != mpBallSlot && slot != spBallSlot) return Attr->ChangeMPBy(amount, slot);
  const Fp2 center = from->GetGlobalPosByBindPosType(ActorBindPos::Center);
  // Balls count in units of 100, so an amount of 250 makes one of 2.5.
  if (slot == mpBallSlot) return BattleUtils::CreateMPBall(this, center, amount / mpPerBallUnit);
  const Ptr<PlayerSkillChain> ultra = (*SkillMgr)[static_cast<int32_t>(PlayerSkillGroup::Ultra)];
  // Without an ultra skill to spend it on, the gain for slot 3 is dropped.
  if (ultra && ultra->Count() > 0) BattleUtils::CreateSPBall(this, center, amount / mpPerBallUnit);
}

void PlayerObj::ProcHealableHpOnHit(Ptr<ActorHitResult> hitResult) {
  const Fp byDamage = Attr->HealableHpHealRateByTotalDamage, byMaxHp = Attr->HealableHpHealRateByAttackerHPMax;
  const bool heals = byDamage > Fp::Zero || byMaxHp > Fp::Zero;
  // Needs a critical hit, something left to heal and at least one of the two rates.
  if (hitResult->DamageType == ActorCriticalDamageType::None || Attr->HealableHp() <= Fp::Zero || !heals) return;
  // Many hits at the same moment heal once; the next heal comes 0.1 later at the earliest.
  if (Time < m_HealableHpLastTriggerStamp + Fp::Point1) return;
  m_HealableHpLastTriggerStamp = Time;

  const ActorHitResultDamageDetail& detail = *hitResult->DamageDetail;
  const Fp ofMaxHp =
      byMaxHp * Attr->MaxHpBaseOri() * detail.SkillDamageMul * detail.DamageScale * (Fp::One + detail.ScriptAddSpecialDamR);
  // Never more than the healable HP: 10 by damage and 30 by maximum HP make 40, but with 25
  // healable the heal is 25.
  const Fp heal = MathFp::min(byDamage * hitResult->DamageTotal() + ofMaxHp, Attr->HealableHp());
  if (heal <= Fp::Zero) return;
  // The healable HP goes down now, while the heal itself travels in a queued buff with the amount
  // as its strength. So a second hit can't spend the same HP.
  Attr->ChangeHealableHpBy(-heal, false);
  constexpr const char* healedByBlow = "51041_hp";
  BuffStartParam buff;
  buff.Idx = healedByBlow;
  buff.Duration = Fp::Point1;
  buff.StrengthInit = heal;
  buff.Stack = 1;
  BuffMgr->AddBuffQueued(buff);
}

// ---- What hits ask for

Fp PlayerObj::GetArmorType() {
  if (!ActionMgr) return {};
  const Fp armor = ActionMgr->Attr.Armor;
  // The lower bound is applied after the addition: armor 3 with 2 added is 5, and a bound of 7
  // lifts it to 7. Without a buff manager the action's armor stands alone.
  return BuffMgr ? MathFp::max(armor + BuffMgr->BuffAttr.ArmorAdd, BuffMgr->BuffAttr.ArmorLowerBound) : armor;
}

int32_t PlayerObj::GetInvincipalLevel() {
  if (!ActionMgr) return 0;
  const int32_t level = ActionMgr->Attr.Invincipal;
  // The stronger of the two counts; they aren't added up.
  return BuffMgr ? std::max(level, BuffMgr->BuffAttr.Invincipal) : level;
}

bool PlayerObj::IsAttackable() { return !Attr->IsHPZero(); }

void PlayerObj::OnMpChanged(Fp change, int32_t slot) {
  FSP_TRACK(409, UniqueId, change, slot);
  // Revert changes MP as well, so what it pays back passes through here and becomes a record like
  // any other.
  if (!(change == Fp::Zero) && MpRevert) MpRevert->RecordMpDec(change, slot);
}

// ---- Thrown about

void PlayerObj::NotifyHitWallOrGround(RaycastHit2DWarp rcHit, Fp2 velocity) {
  // Only somebody who has been knocked about takes harm from walls and falls; ordinary jumps and
  // landings end here.
  if (!ActorDefine::IsPassiveState(ActionMgr->CurrentActionType())) return;
  const Ptr<PlayerObj> attacker = PlayerOf(TargetMgr->GetLastAttacker());
  // A floor has a normal with y near 1. Below 0.5 are steep walls, and ceilings too, with y near
  // -1, so a ceiling can count in this part and in the one below.
  if (!m_PassiveHitWallAlready && rcHit.normal.y < Fp::Point5) {
    if (attacker) attacker->TriggerMgr->TriggerTargetPassiveHitWall(this);
    m_PassiveHitWallAlready = true;
    const Fp2 speed = ActorPosition->m_gravitySpeed;
    const bool bounces = Fp::Abs(speed.x) > ActorDefine::ActorHitWallMinSpeed;
    // Bounces back with half the speed: 12 to the right becomes 6 to the left. At or under the
    // minimum the sideways speed is lost; the vertical speed stays in either case.
    ActorPosition->ForceSetCurrentPhysicsVelocity({bounces ? -speed.x / 2 : Fp(), speed.y});
  }
  if (m_PassiveHitGroundAlready) return;
  using D = BattleDefine;
  Fp rate;
  // Landing needs both a fast enough fall and a surface that faces upwards; sliding down a wall at
  // the same speed doesn't count.
  if (velocity.y < -D::PlayerFallDamageVelocityYMin && rcHit.normal.y >= Fp::Point5) {
    rate = FallDamageRate(-velocity.y, D::PlayerFallDamageVelocityYMin, D::PlayerFallDamageVelocityYMax);
  } else if (velocity.y > D::PlayerFallCeilingDamageVelocityYMin && rcHit.normal.y <= -Fp::Point5) {
    // The minus sign marks a ceiling for those who read the rate.
    rate = -FallDamageRate(velocity.y, D::PlayerFallCeilingDamageVelocityYMin, D::PlayerFallCeilingDamageVelocityYMax);
  }
  // Too soft, or the wrong surface. The flag stays clear, so a harder impact after the same blow
  // still counts.
  if (rate == Fp::Zero) return;
  // Stored before the trigger runs, so that the trigger can already read this impact's rate.
  LastFallGroundDamageRate = rate;
  if (attacker) attacker->TriggerMgr->TriggerTargetPassiveHitGround(this);
  m_PassiveHitGroundAlready = true;
}

}  // namespace zarn

/*
 * Lets one fighter seize others, hold them through an action and release them with a last hit.
 * TryGrabStart scans a box, and Seize links both sides: the holder's list and the held one's back
 * pointer. While UpdateGrab is given a grab range, it poses the held fighters and deals timed
 * damage; the first call without a range ends the hold. LetGo takes back what a hold put on its
 * target: the link, the buffs with the grab tag and the drawing order.
 */
#include "app/battle/player/player_grab.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/action/items/grab_items.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/hits/battle_damage.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/battle/player/target_scan.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "config/xlsx_fixed_point/skill_damage.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

using Trigger = PlayerBattleTriggerType;

void AddGrabBuff(PlayerObj& actor, const std::string& idx, Fp duration, Ptr<PlayerObj> caster) {
  actor.BuffMgr->AddBuff(idx, duration, 1, 1, caster);
}

// Armour resists only when it is strictly above the break: against a break of 2, armour 2 is
// seized and armour 3 is not. The NoBeGrab resistance decides alone, whatever the armour.
bool Resists(PlayerObj& actor, ArmorType armorBreak) {
  return actor.GetArmorType() > Fp(static_cast<int32_t>(armorBreak)) ||
         actor.Attr->GetResistance(ActorAttrResistance::NoBeGrab);
}

// What prices the hits of the current action.
Ref<SkillDamageFixedPointWrap> DamageOfAction(PlayerObj& owner) {
  // The key is the action running at the moment of the call, so Hurt and End look it up once,
  // before their first hit can change anything.
  return XlsxFixedPoint::Xlsx::SkillDamageFixedPoint().Get(owner.BaseID(), owner.ActionMgr->CurrentActionName(),
                                                           XlsxReader::ErrType::Silent);
}

void Hit(PlayerObj& owner, PlayerObj& target, const Ref<ActionHitData>& hit, const Ref<SkillDamageFixedPointWrap>& damage) {
  const Ptr<PlayerSkill> skill = owner.LastSkill();
  BattleDamage::ActorHitActor(&owner, &target, hit, {}, {}, skill ? skill->SkillActivate : nullptr, damage, 1);
}

Ref<ActionHitData> HitThatHurts(Fp multiply) {
  auto hit = MakeRef<ActionHitData>();
  hit->HitBoxDir = ActionHitboxAttackDir::Front;
  hit->ArmorBreak = ArmorType::Strong;
  hit->InvincipalBreak = 999;
  hit->Victim = MakeRef<VictimData>();
  hit->Victim->DamageMultiply = multiply;
  return hit;
}

// Whether a hit that comes only so often may come again; it is then counted.
bool CountsAgain(PlayerObj& owner, PlayerObj& target, ActionHitData& hit) {
  // Without a duration or an id there is no limit, and nothing is recorded.
  if (!(hit.PreventHitBySameBoxIdDuration > Fp::Zero) || hit.Id.empty()) return true;
  using enum PreventHitBoxHitByIdType;
  const PreventHitBoxHitByIdType type = hit.PreventHitBySameBoxType;
  const bool countsAction = type == IdCasterCasterAction || type == IdCasterAttackerAction;
  const std::string action = countsAction ? owner.ActionMgr->CurrentActionName() : std::string();
  // Check and record must use the same attacker, action and id, or the record would not be found
  // again. Type Id leaves out attacker and action, so the id alone counts.
  const Ptr<ActorBase> attacker = type == Id ? nullptr : &owner;
  if (!target.ActorBehitHistory->CheckCanHit(attacker, action, hit.Id)) return false;
  const int32_t times = hit.PreventHitBySameBoxIdMaxTimesEx.Evaluate();
  target.ActorBehitHistory->AddBehitIdRec(attacker, action, hit.Id, hit.PreventHitBySameBoxIdDuration, times);
  return true;
}

void PutInOrder(PlayerObj& owner, PlayerObj& target, ActionGrabRenderLayer layer) {
  const Ptr<ActorVisualBase> own = owner.Renderer(), other = target.Renderer();
  int32_t sorting = 0, order = 0;
  // GetSortingOrder comes last because it fills both numbers. With the attacker at order 10, the
  // target gets 9 when behind and 11 otherwise.
  if (!own || !other || layer == ActionGrabRenderLayer::None || !own->GetSortingOrder(sorting, order)) return;
  other->SetSortingOrder(sorting, layer == ActionGrabRenderLayer::BehindAttacker ? order - 1 : order + 1);
}

}  // namespace

PlayerGrab::PlayerGrab(Ptr<PlayerObj> owner) : Owner(owner), m_GrabBuffTag(Buff::TagMaskByTagName("grab")) {}

// ---- Seizing

void PlayerGrab::TryGrabStart(Ptr<ActionGrabStart> conf) {
  if (!BattleBase::Cur || !conf->HitBox) return;
  const List<Ptr<ActorBase>>& found = FindTargets(*conf);
  // Evaluated once, so the limit stays the same for the whole call. With a limit of 2 and one
  // fighter already held, one more can be seized.
  const int32_t most = conf->MaxGrabEx.Evaluate();
  if (found.empty() || Grabbings.Count() >= most) return;
  for (const Ptr<ActorBase>& actor : found) {
    const Ptr<PlayerObj> target = actor->AsPlayer();
    if (!target || target == Owner || !target->Grab) continue;
    if (Resists(*target, conf->ArmorBreak)) {
      LastGrabResisted = target;
      LastGrabResistedTime = Owner->Time;
      continue;
    }
    Seize(target);
    if (Grabbings.Count() >= most) break;
  }

  const Ptr<GameActionLogic> action = Owner->ActionMgr->CurrentAction;
  // Without a duration of its own, the buff gets twice the action's length: an action of 1.5 gives
  // 3. Release normally removes it earlier, by its tag.
  const Fp duration = conf->BuffDur > Fp::Zero ? conf->BuffDur : (action ? action->TotalDuration * 2 : Fp());
  if (!conf->AttackerBuff.empty()) AddGrabBuff(*Owner, conf->AttackerBuff, duration, Owner);
  if (!conf->TargetBuff.empty()) {
    // Goes through everyone held, including those from an earlier grab. The copy keeps the loop
    // intact if a buff changes the list.
    for (const Ptr<PlayerObj>& target : List(Grabbings)) AddGrabBuff(*target, conf->TargetBuff, duration, Owner);
  }
  TellTriggers(*conf, found[0]->AsPlayer());
}

List<Ptr<ActorBase>>& PlayerGrab::FindTargets(const ActionGrabStart& conf) const {
  const Fp2 min = Owner->TransformPointToGlobal(conf.HitBox->Min);
  const Fp2 max = Owner->TransformPointToGlobal(conf.HitBox->Max);
  TargetScanParam scan;
  scan.Scanner = Owner;
  // The transformed corners can come out in either order, so they are sorted: x values of 5 and 2
  // give the range 2 to 5.
  scan.ScanRange.RangeX = {MathFp::min(min.x, max.x), MathFp::max(min.x, max.x)};
  scan.ScanRange.RangeY = {MathFp::min(min.y, max.y), MathFp::max(min.y, max.y)};
  scan.InvincipalBreak = conf.InvincipalBreak;
  scan.FactionFilter = conf.FactionFilter;
  scan.OtherParams.TargetAreaCheck = ActorTargetAreaCheck::HitboxFull;
  scan.OtherParams.OnlyCheckHitbox0 = conf.OnlyCheckBox0;
  return BattleTargetScanUtil::ScanTargetList(scan, BattleBase::Cur->PlayerObjMgr->ActorList);
}

void PlayerGrab::TellTriggers(const ActionGrabStart& conf, Ptr<PlayerObj> first) {
  // The flag is set only if the event is enabled, and it stays set until LetGo or Clear resets it.
  // GrabHit needs only somebody found by the scan, even one who resisted; GrabSucc needs somebody
  // held.
  if (conf.EnableGrabTriggerEvent && !std::exchange(m_hasNotifyedGrabHit, true)) {
    Owner->TriggerMgr->NotifyEvent(Trigger::GrabHit, {}, {}, first);
  }
  if (!conf.EnableGrabSuccTriggerEvent || Grabbings.empty() || std::exchange(m_hasNotifyedGrabSucc, true)) return;
  Owner->TriggerMgr->NotifyEvent(Trigger::GrabSucc, {}, {}, Grabbings[0]);
  for (const Ptr<PlayerObj>& target : List(Grabbings)) {
    target->TriggerMgr->NotifyEvent(Trigger::BeGrabSucc, {}, {}, Owner);
  }
}

// Who is seized lets go of everybody.
void PlayerGrab::Seize(Ptr<PlayerObj> target) {
  FSP_TRACK(400, target->UniqueId);
  // For a target this fighter already holds, Clear also takes it out of Grabbings. It is then
  // added again at the end, so the count does not grow.
  target->Grab->Clear();
  GrabbedBy = nullptr;
  target->Grab->GrabbedBy = Owner;
  if (!Grabbings.Contains(target)) Grabbings.push_back(target);
}

void PlayerGrab::LetGo(Ptr<PlayerObj> target) {
  FSP_TRACK(401, target->UniqueId);
  // This comes before the null check: an empty entry must leave the list too, or the loop in Clear
  // would never finish.
  Grabbings.Remove(target);
  m_hasNotifyedGrabHit = m_hasNotifyedGrabSucc = false;
  if (!target) return;
  if (target->Grab) target->Grab->GrabbedBy = nullptr;
  if (target->BuffMgr) target->BuffMgr->RemoveByTagMask(m_GrabBuffTag);
  const Ptr<ActorModel> model = target->ActorModel;
  if (model && model->OriginalRenderLayer > 0 && model->Renderer) {
    model->Renderer->SetSortingOrder(model->OriginalRenderLayer, model->OriginalRenderOrder);
  }
}

void PlayerGrab::Clear() {
  while (!Grabbings.empty()) LetGo(Grabbings.back());
  // The holder's list is edited directly instead of through its LetGo, so the holder's notify
  // flags stay as they are.
  if (GrabbedBy && GrabbedBy->Grab) GrabbedBy->Grab->Grabbings.Remove(Owner);
  GrabbedBy = LastGrabResisted = nullptr;
  LastGrabResistedTime = {};
  if (Owner->BuffMgr) Owner->BuffMgr->RemoveByTagMask(m_GrabBuffTag);
  m_hasNotifyedGrabHit = m_hasNotifyedGrabSucc = false;
}

// ---- Holding

void PlayerGrab::UpdateGrab(Ptr<ActionGrabTimeRange> grab, Ptr<GameActionLogic> action, Fp frameStart, Fp frameEnd,
                            bool procControl, bool procDamage) {
  const Ptr<ActionGrabTimeRange> before = std::exchange(CurGrabControl, grab);
  if (!grab) {
    // This happens once, on the change from a range to none. Without a GrabEndHit the fighters are
    // released unhurt.
    if (before) End(before->GrabEndHit ? before->GrabEndHit->HitData : nullptr);
    return;
  }
  if (procControl) {
    // Searched from the back, so where ranges overlap the later entry wins, and only one is
    // applied.
    for (size_t i = action->GrabControlFrames.size(); i-- > 0;) {
      const Ref<ActionGrabControlFrame> frame = action->GrabControlFrames[i];
      if (!frame->TimeRange.IsTimeInside(frameEnd)) continue;
      Control(*frame);
      break;
    }
  }
  for (size_t i = action->GrabDamages.size(); procDamage && i-- > 0;) {
    const Ref<ActionGrabDamage> damage = action->GrabDamages[i];
    // The start counts and the end does not, so adjoining frames never deal the same damage twice:
    // a time of 0.5 belongs to the frame 0.5 to 0.75, not to 0.25 to 0.5.
    if (damage->Time >= frameStart && damage->Time < frameEnd) Hurt(damage->DamageMultiply);
  }
}

void PlayerGrab::Control(ActionGrabControlFrame& frame) {
  // Goes by index and reads the size anew each time, because changing a target's action may change
  // the list.
  for (size_t i = 0; i < Grabbings.size(); ++i) {
    const Ptr<PlayerObj> target = Grabbings[i];
    if (!target) continue;
    target->ActionMgr->ChangeActionByParams({.Name = frame.TargetAction, .StartingTime = frame.TargetActionTime});
    if (frame.MatchPosType != ActionGrabMatchPositionType::CasterSkelda) {
      const Fp2 offset = PlayerGrabUtil::CalcGrabTargetOffset(Owner, target, &frame);
      // The way the target has to go to reach its place. With the owner at 0, the offset 2 and the
      // target at 5 it is -3: either the target moves to 2, or the owner moves to 3. Both leave
      // them 2 apart.
      const Fp2 way = Owner->PositionFp() + offset - target->PositionFp();
      const bool movesTarget = frame.MatchPosType == ActionGrabMatchPositionType::ToCaster;
      (movesTarget ? target : Owner)->ActorPosition->AddMove(movesTarget ? way : -way);
    }
    target->SetDirFp(frame.InvertFace ? -Owner->DirFp() : Owner->DirFp());
    target->SetRendererRotation(frame.Rotate);
    PutInOrder(*Owner, *target, frame.RenderLayer);
  }
}

void PlayerGrab::Hurt(Fp multiply) {
  if (Grabbings.empty()) return;
  const Ref<ActionHitData> hit = HitThatHurts(multiply);
  const Ref<SkillDamageFixedPointWrap> damage = DamageOfAction(*Owner);
  // A copy, since a hit may make the owner let go; those who were held at the start are still hit.
  for (const Ptr<PlayerObj>& target : List(Grabbings)) {
    if (target) Hit(*Owner, *target, hit, damage);
  }
}

void PlayerGrab::End(const Ref<ActionHitData>& hit) {
  if (Grabbings.empty()) return;
  const Ref<SkillDamageFixedPointWrap> damage = DamageOfAction(*Owner);
  const List<Ptr<PlayerObj>> targets = Grabbings;
  for (size_t i = targets.size(); i-- > 0;) {
    const Ptr<PlayerObj> target = targets[i];
    // The release comes first, so the hit meets a fighter who is no longer held and has lost the
    // grab buffs. It also happens when there is no hit or CountsAgain refuses it.
    LetGo(target);
    if (hit && target && CountsAgain(*Owner, *target, *hit)) Hit(*Owner, *target, hit, damage);
  }
  Grabbings.clear();
  LastGrabResisted = nullptr;
  LastGrabResistedTime = {};
  Owner->BuffMgr->RemoveByTagMask(m_GrabBuffTag);
}

// ---- Where to

// Draws twice, also for no range at all.
Fp2 PlayerGrabUtil::CalcGrabTargetOffset(Ptr<PlayerObj> attacker, Ptr<PlayerObj> target, Ptr<ActionGrabControlFrame> frame) {
  const Fp randomX = BattleUtils::RandomRange(-frame->RandomOffset.x, frame->RandomOffset.x);
  const Fp randomY = BattleUtils::RandomRange(-frame->RandomOffset.y, frame->RandomOffset.y);
  const Fp2 base{frame->Offset.x + randomX, frame->Offset.y + randomY};
  const Fp2 own = attacker->SceneCollideSize, other = target->SceneCollideSize;
  Fp2 offset;
  switch (frame->XOffset) {
    case ActionGrabXOffsetMode::PosOffsetX: offset.x = attacker->DirFp() * base.x; break;
    case ActionGrabXOffsetMode::SpaceX:
      // Half of each width is added, so base.x is the gap between the two bodies. Widths 2 and 1
      // with a gap of 0.5 put the target 2 away, on the side the attacker faces.
      offset.x = attacker->DirFp() * (base.x + own.x * Fp::Point5 + other.x * Fp::Point5);
      break;
  }
  switch (frame->YOffset) {
    case ActionGrabYOffsetMode::MatchBottom: offset.y = base.y; break;
    // Positions are taken at the feet. For heights 4 and 2 and no base offset, MatchCenter raises
    // the target by 1, MatchTop by 2 and AttackerTopToTargetBottom by 4.
    case ActionGrabYOffsetMode::MatchCenter: offset.y = own.y * Fp::Point5 + base.y - other.y * Fp::Point5; break;
    case ActionGrabYOffsetMode::MatchTop: offset.y = own.y + base.y - other.y; break;
    case ActionGrabYOffsetMode::AttackerTopToTargetBottom: offset.y = own.y + base.y; break;
  }
  return offset;
}

Fp2 PlayerGrabUtil::InverseCalcGrabOffset(Ptr<PlayerObj> attacker, Ptr<PlayerObj> target, ActionGrabXOffsetMode xOffset,
                                          ActionGrabYOffsetMode yOffset) {
  const Fp2 own = attacker->SceneCollideSize, other = target->SceneCollideSize;
  const Fp2 way = target->PositionFp() - attacker->PositionFp();
  // Undoes CalcGrabTargetOffset without its random part; multiplying by a facing of 1 or -1 again
  // cancels it. An attacker at 10 facing -1 and a target at 7 give 3, and in SpaceX mode with
  // widths 2 and 1 that leaves 1.5.
  Fp2 offset{attacker->DirFp() * way.x, way.y};
  if (xOffset == ActionGrabXOffsetMode::SpaceX) offset.x -= own.x * Fp::Point5 + other.x * Fp::Point5;
  switch (yOffset) {
    case ActionGrabYOffsetMode::MatchBottom: break;
    case ActionGrabYOffsetMode::MatchCenter: offset.y += other.y * Fp::Point5 - own.y * Fp::Point5; break;
    case ActionGrabYOffsetMode::MatchTop: offset.y += other.y - own.y; break;
    case ActionGrabYOffsetMode::AttackerTopToTargetBottom: offset.y -= own.y; break;
  }
  return offset;
}

}  // namespace zarn

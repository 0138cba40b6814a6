/*
 * Lets a hero set out copies of itself and change places with them. CreateClone tags each copy
 * fenshen, and the swap functions find their clones by that tag among allies. A swap leaves its
 * blast first, then moves the hero, and ends with FinishSwap, which mutes skills and gives buff
 * 2209. The swap functions return false once a swap is done and true when there was none.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/core/battle_utils.h"
#include "app/scripts/actors/heroes/hero_tools.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/copies.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/hits.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {
namespace {

void CreateClone(ActorCall& c) {
  const std::string action = c.p.GetS("action", c.player->ActionMgr->CurrentActionName()), tag = c.p.GetS("tag");
  const Fp dur = c.p.GetFp("dur", 1), invincible = c.p.GetFp("wudi");
  const Ptr<PlayerObj> clone = CopyHero(c.player, {.action = action, .lastSkill = true});
  if (!clone) return;
  AddBuff(clone, {HasAll(c.player, {5919, 5936}) ? "hb_fenshenzisha2" : "hb_fenshenzisha", dur, 1, c.player});
  AddBuff(clone, {"2206", invincible, 1, c.player});
  AddTag(clone, "fenshen");
  if (!tag.empty()) AddTag(clone, tag);
  CopyTriggers(c.player, clone);
  // The clone gets 1311 only while the hero has it, and with the hero's own strength.
  if (const Ptr<Buff> buff = FindBuff(c.player, "1311")) AddBuff(clone, {"1311", 999, buff->Strength(), c.player});
}

// ---- The hero takes the place of a clone, and leaves a blast at its own.

Scan Clones(ActorTargetSort sort = ActorTargetSort::Default, const std::string& tag = "fenshen") {
  Scan scan{Box(10, 10), sort, ActorTargetFactionFilter::ally};
  scan.filter.ReqPlTag = tag;
  return scan;
}

// The blast starts from the actor's present centre, so this has to run before ArriveAt.
void LeaveBlast(const ActorCall& c) { Shoot(c.actor, {10290101, "dashboom", Center(c.actor), {}, 1, LastSkill(c.player)}); }

void ArriveAt(const ActorCall& c, Fp2 place) {
  c.actor->SetPositionFp(place);
  PlayEffect(c.actor, "Role/Hb/hb_s6t2end_02");
}

void FinishSwap(const ActorCall& c, bool isLong, bool mutesSummon) {
  ActorFuncUtils::SetMuteAll(c.player, .1_fp);
  if (mutesSummon) ActorFuncUtils::SetMute(c.player, static_cast<int32_t>(PlayerSkillGroup::Summon), .2_fp);
  AddBuff(c.actor, {"2209", isLong ? 1 : .2_fp, 1, c.actor});
}

// It goes on with what the clone does. False when it can't; then it only stands there.
bool TakeOver(const ActorCall& c, const Ptr<ActorBase>& clone) {
  // The position is set before the action is tried. If EnterAt refuses, the actor stays at this
  // place, the clone stays active, and the caller goes on to its next candidate. The clone is
  // ended last, because its place, action and time are read from it first.
  ArriveAt(c, clone->PositionFp());
  if (!EnterAt(c.actor, clone->ActionMgr->CurrentActionName(), clone->ActionMgr->Time)) return false;
  clone->DeactivateOnDeadEnd();
  return true;
}

bool SwapWhenHit(ActorCall& c) {
  // The hit is emptied before clones are looked for, so this holds even when no swap follows.
  c.hit->MultiplyTotalDamageScaleBy(0);
  c.hit->DestActionName.clear();
  c.hit->TargetSpeed = {};
  c.hit->HitFreeze->FreezeVictimGround = {};
  const auto& clones = ScanAll(c.actor, Clones());
  LeaveBlast(c);
  const bool isLong = static_cast<bool>(Trigger(c.player, 5910));
  // A lone clone is used even if it is tagged fenshen0; the hero just stands at its place, and the
  // clone is not ended. Among several, those with fenshen0 are passed over, and the first one
  // whose action the hero can enter is taken over.
  if (clones.Count() == 1) {
    ArriveAt(c, clones[0]->PositionFp());
    c.actor->ActionMgr->ChangeAction("stand");
    FinishSwap(c, isLong, false);
    return false;
  }
  for (const auto& clone : clones) {
    if (!HasTag(clone, "fenshen0") && TakeOver(c, clone)) {
      FinishSwap(c, isLong, false);
      return false;
    }
  }
  return true;
}

bool SwapToTagged(ActorCall& c) {
  const std::string tag = c.p.GetS("tag");
  const auto& clones = ScanAll(c.actor, Clones());
  LeaveBlast(c);
  const bool isLong = static_cast<bool>(Trigger(c.player, 5910));
  for (const auto& clone : clones) {
    if (!tag.empty() && HasTag(clone, tag) && TakeOver(c, clone)) {
      FinishSwap(c, isLong, true);
      return false;
    }
  }
  return true;
}

// Bullets may mark places, too.
Ptr<ActorBase> PickSwapPlace(const ActorCall& c) {
  const Scan clones = Clones(ActorTargetSort::Nearest), marks = Clones(ActorTargetSort::Nearest, "fenshen_stop");
  TargetScanParamRarelyUsed filter = marks.filter;
  // While the player steers, clones and marking bullets compete in one list, and the result may be
  // none although some are near, since PickAlong drops those too far off the way. Without steering
  // a clone goes before a bullet, however near the bullet is.
  if (const Fp2 way = Steering(c.actor); way != Fp2{}) {
    List<Ptr<ActorBase>> found = ScanAll(c.actor, clones);
    const auto& bullets = BattleTargetScanUtil::ScanBullets(c.actor, marks.range, true, marks.faction, marks.sort, &filter);
    found.insert(found.end(), bullets.begin(), bullets.end());
    return PickAlong(c.actor, found, way, ActorBindPos::Origin);
  }
  if (const Ptr<ActorBase> clone = ScanOne(c.actor, clones)) return clone;
  return BattleTargetScanUtil::ScanOneBullet(c.actor, marks.range, true, marks.faction, marks.sort, &filter);
}

bool SwapOrSummon(ActorCall& c) {
  const bool isLong = static_cast<bool>(Trigger(c.player, 5910));
  const Ptr<ActorBase> other = PickSwapPlace(c);
  if (!other) {
    ActorFuncUtils::ChangeSkill(c.player, "summon");
    return true;
  }
  LeaveBlast(c);
  // The place is copied before the other actor is ended. For a bullet it is lowered by
  // GroundHeight, but by 1 at most: .4 lowers it by .4, and 3 lowers it by 1.
  Fp2 place = other->PositionFp();
  if (other->AsBullet()) place.y -= MathFp::min(BattleUtils::GroundHeight(place), 1);
  ArriveAt(c, place);
  other->DeactivateOnDeadEnd();
  FinishSwap(c, isLong, true);
  return false;
}

}  // namespace

void AddHeroesHbClones(ScriptKinds& k) {
  ActorFuncs& f = k["hb"].functions;
  f("CreateRoleAndAction", "buff 2206") = CreateClone;
  f("ScanFenshenAndSetPos", "buff 2209, bullet 10290101") = SwapWhenHit;
  f["ScanFenshenAndSetPos_summon"] = SwapOrSummon;
  f("ScanFenshenAndSetPosBySwitch", "buff 2209, bullet 10290101") = SwapToTagged;
}

}  // namespace zarn

/*
 * Finds the actors that may be aimed at within a range, out of the players, the bullets or a list
 * given by the caller. MakeRequest packs the arguments into a TargetScanParam, and IsTarget puts
 * each candidate through the tests of state, permission and reach. ScanOne returns a single actor
 * chosen by Sort, ScanAll returns all that pass. The lists returned are temporary ones lent by
 * BattleBase per tick, so a caller that needs the result longer has to copy it.
 */
#include "app/battle/player/target_scan.h"

#include <utility>

#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/player_obj_mgr.h"
#include "engine/core/type.h"

namespace zarn {
namespace {

using Actors = List<Ptr<ActorBase>>;

// ---- Who may be aimed at

bool HasBuffWithTag(const ActorBase& actor, const std::string& tag) {
  // An actor without a BuffMgr counts as having no buff: it fails a required tag and passes a
  // forbidden one.
  return actor.BuffMgr && actor.BuffMgr->FindByTagMask(Buff::TagMaskByTagName(tag));
}

// An empty string means that there is no such wish, so a default set of wishes leaves only the
// limit on the invincible level.
bool MeetsWishes(const TargetScanParamRarelyUsed& wishes, ActorBase& actor) {
  const auto hasBuff = [&](const std::string& idx) { return actor.BuffMgr && actor.BuffMgr->BuffExist(idx); };
  if (!wishes.ReqBuff.empty() && !hasBuff(wishes.ReqBuff)) return false;
  if (!wishes.NoBuff.empty() && hasBuff(wishes.NoBuff)) return false;
  if (!wishes.ReqBuffTag.empty() && !HasBuffWithTag(actor, wishes.ReqBuffTag)) return false;
  if (!wishes.NoBuffTag.empty() && HasBuffWithTag(actor, wishes.NoBuffTag)) return false;
  if (!wishes.ReqPlTag.empty() && !actor.TagMgr->HasTag(wishes.ReqPlTag)) return false;
  if (!wishes.NoPlTag.empty() && actor.TagMgr->HasTag(wishes.NoPlTag)) return false;
  return actor.GetInvincipalLevel() <= wishes.InvincipalMax;
}

bool IsInSight(ActorBase& scanner, ActorBase& actor, CollisionFilter filter) {
  const Fp2 from = scanner.GetGlobalPosByBindPosType(ActorBindPos::Center);
  const Fp2 way = actor.GetGlobalPosByBindPosType(ActorBindPos::Center) - from;
  const Fp distance = MathFp::length(way);
  // Two actors on the same spot see each other; this also keeps the division below from dividing
  // by zero.
  if (!(distance > Fp::Zero)) return true;
  // For a way of (3, 4) the distance is 5 and the direction (0.6, 0.8).
  const Fp2 dir{way.x / distance, way.y / distance};
  // The ray is only as long as the way, so ground behind the target does not hide it.
  return !BattleUtils::RayCastGround(from, dir, distance, ActorDefine::CollisionFilterToLayerMask(filter), false);
}

bool MayBeAimedAt(const TargetScanParam& param, ActorBase& actor) {
  const Ptr<ActorBase> scanner = param.Scanner;
  // Without a scanner the checks for locking, faction and sight drop out, and only the actor's own
  // state counts.
  if (scanner && !actor.IsLockableTargetBy(scanner)) return false;
  if (scanner && !BattleDefine::CheckTargetFactionFilter(scanner, &actor, param.FactionFilter)) return false;
  // The level has to satisfy both limits: with a break of 2 and an InvincipalMax of 1, level 2
  // passes here but fails in MeetsWishes.
  if (actor.GetInvincipalLevel() > param.InvincipalBreak || !MeetsWishes(param.OtherParams, actor)) return false;
  const CollisionFilter filter = param.OtherParams.CollisionCheck;
  // The ray is cast last, for those that have passed everything else.
  return filter == CollisionFilter::None || !scanner || IsInSight(*scanner, actor, filter);
}

// ---- Who is within reach

// How far the nearest edges of its boxes are, on each axis for itself.
Fp2 DistanceOfBoxes(const ActorBase& actor, Fp2 center, bool onlyFirst) {
  // Stays in place if no box is active, which puts the actor outside any ordinary range.
  constexpr Fp farAway = 9999;
  Fp2 distance{farAway, farAway};
  for (const auto& box : actor.BehitBoxMgr->BehitBoxList) {
    if (box && box->isActiveAndEnabled()) {
      Fp2 position, size;
      box->GetCenterAndSize(position, size);
      // From 0 to a box at 5 with a width of 4 it is 5 - 2 = 3; a box at 1 with that width gives
      // -1, as it reaches over the middle.
      distance.x = MathFp::min(distance.x, Fp::Abs(position.x - center.x) - size.x * Fp::Point5);
      distance.y = MathFp::min(distance.y, Fp::Abs(position.y - center.y) - size.y * Fp::Point5);
    }
    // Stops after the first entry even if that one is missing or inactive; the actor is then far
    // away, whatever its other boxes do.
    if (onlyFirst) break;
  }
  return distance;
}

Fp2 DistanceOf(const TargetScanParamRarelyUsed& wishes, ActorBase& actor, Fp2 center) {
  // Measured to a point, so unlike the boxes these are never below 0.
  const auto from = [&](Fp2 point) { return MathFp::abs(point - center); };
  switch (wishes.TargetAreaCheck) {
    case ActorTargetAreaCheck::Origin: return from(actor.PositionFp());
    case ActorTargetAreaCheck::CollisionCenter: return from(actor.GetGlobalPosByBindPosType(ActorBindPos::Center));
    case ActorTargetAreaCheck::HitboxCenter: return from(actor.GetGlobalPosByBindPosType(ActorBindPos::BehitBoxCenter));
    case ActorTargetAreaCheck::HitboxFull: return DistanceOfBoxes(actor, center, wishes.OnlyCheckHitbox0);
  }
  return {};
}

// Without any radius there is nothing but the middle. Boxes that reach over it have a distance below 0.
Fp SquaredPart(Fp distance, Fp radius) {
  if (distance <= Fp::Zero) return {};
  const Fp part = distance / radius;
  return part * part;
}

bool IsWithin(const TargetScanParam& param, ActorBase& actor) {
  const BattleTargetScanRange& range = param.ScanRange;
  const Fp2 half{range.RangeX.Size() * Fp::Point5, range.RangeY.Size() * Fp::Point5};
  const Fp2 distance = DistanceOf(param.OtherParams, actor, {range.RangeX.Center(), range.RangeY.Center()});
  // Here the edge itself is outside: with a half width of 4, a distance of 4 misses.
  if (range.Shape == BattleTargetScanShape::Rect) return distance.x < half.x && distance.y < half.y;
  // Any other shape is an ellipse, edge included. With halves of 4 and 2, a distance of (2, 1)
  // gives 0.25 + 0.25 and is inside, while (4, 2) gives 2 and is not, though it is the corner of
  // the rectangle.
  return SquaredPart(distance.x, half.x) + SquaredPart(distance.y, half.y) <= Fp::One;
}

bool IsTarget(const TargetScanParam& param, Ptr<ActorBase> actor) {
  // The order matters: the null test guards the rest, and the plain state is asked before the
  // longer checks.
  return actor && actor->LogicActiveState() && MayBeAimedAt(param, *actor) && IsWithin(param, *actor);
}

// ---- Requests

TargetScanParam MakeRequest(Ptr<ActorBase> scanner, BattleTargetScanRange range, bool local,
                            ActorTargetFactionFilter faction, ActorTargetSort sort, Ptr<TargetScanParamRarelyUsed> other) {
  // The range came by value, so the caller's own stays local. A local range needs a scanner to
  // turn it.
  if (local) BattleTargetScanUtil::TransformScanRangeToGlobal(scanner, range);
  TargetScanParam param;
  param.Scanner = scanner;
  param.FactionFilter = faction;
  param.Sort = sort;
  param.ScanRange = range;
  // Without further wishes the defaults of TargetScanParam stand.
  if (other) param.OtherParams = *other;
  return param;
}

// ---- The scan

template <class C> Actors& FindAll(const TargetScanParam& param, const List<C>& candidates) {
  // The candidates may be held by different kinds of pointer, but the result is always a list of
  // plain actors.
  Actors& targets = BattleBase::GetTempActorList(TempListClearType::PerTick);
  for (const C& actor : candidates) {
    if (IsTarget(param, actor)) targets.push_back(actor);
  }
  return targets;
}

// Of equal ones the first. One that is alone is taken without a draw.
Ptr<ActorBase> Choose(const TargetScanParam& param, const Actors& targets) {
  if (targets.size() <= 1) return targets.empty() ? nullptr : targets[0];
  if (param.Sort == ActorTargetSort::Random) {
    return targets[static_cast<size_t>(BattleUtils::RandomRangeInt(0, targets.Count()))];
  }
  // Compared with squared distances, so it stands for a little under 1000 units.
  constexpr Fp farAway = 999999;
  const bool isNearest = param.Sort == ActorTargetSort::Nearest;
  // Sorts that choose by neither chance nor distance find nobody here; ScanOne deals with Default
  // before it comes to this.
  if (!isNearest && param.Sort != ActorTargetSort::Farest) return {};
  Fp best = isNearest ? farAway : Fp();
  Ptr<ActorBase> found;
  for (const Ptr<ActorBase>& actor : targets) {
    // Nearest and Farest need a scanner as soon as there are two targets to compare.
    const Fp distance = MathFp::distancesq(param.Scanner->PositionFp(), actor->PositionFp());
    // A strict comparison, so that a later actor at the same distance does not replace the earlier
    // one.
    if (!(isNearest ? distance < best : distance > best)) continue;
    best = distance;
    found = actor;
  }
  return found;
}

template <class C> Ptr<ActorBase> ScanOne(const TargetScanParam& param, const List<C>& candidates) {
  if (!BattleBase::Cur) return {};
  // Any other order has to know all targets first, whereas Default can stop at the first that
  // passes.
  if (param.Sort != ActorTargetSort::Default) return Choose(param, FindAll(param, candidates));
  for (const C& actor : candidates) {
    if (IsTarget(param, actor)) return actor;
  }
  return {};
}

// In the order of the candidates, or shuffled.
template <class C> Actors& ScanAll(const TargetScanParam& param, const List<C>& candidates) {
  if (!BattleBase::Cur) return BattleBase::GetTempActorList(TempListClearType::PerTick);
  Actors& targets = FindAll(param, candidates);
  // With any other sort the loop ends before its first step and the order stays.
  for (int32_t i = 1; param.Sort == ActorTargetSort::Random && i < targets.Count(); ++i) {
    const int32_t other = BattleUtils::RandomRangeInt(0, i);
    // Drawn whether or not a swap follows, so the number of draws depends only on the number of
    // targets: 4 of them take 6.
    const Fp chance = BattleUtils::Random01();
    if (chance < Fp::Point5) std::swap(targets[static_cast<size_t>(i)], targets[static_cast<size_t>(other)]);
  }
  return targets;
}

template <class E> void Take(ParamSet& params, std::string_view key, E& value) {
  // A key that is absent leaves the field as it was, which makes this a merge and not a reset.
  if (params.FindIndexByKey(key) < 0) return;
  // The type of the field decides how the entry is read. A bool is true from 1 up, and whatever is
  // none of these three is read as a string.
  if constexpr (std::is_enum_v<E>) value = params.GetEnum(key, E{});
  else if constexpr (std::is_same_v<E, bool>) value = params.GetI(key) > 0;
  else if constexpr (std::is_same_v<E, int32_t>) value = params.GetI(key);
  else value = params.GetS(key);
}

}  // namespace

void TargetScanParamRarelyUsed::MergeFromParamSet(Ptr<ParamSet> param) {
  if (!param) return;
  // The keys are part of the data format and do not all match the field names.
  Take(*param, "CollisionCheck", CollisionCheck);
  Take(*param, "TargetAreaCheck", TargetAreaCheck);
  Take(*param, "buff", ReqBuff);
  Take(*param, "nobuff", NoBuff);
  Take(*param, "bufftag", ReqBuffTag);
  Take(*param, "nobufftag", NoBuffTag);
  Take(*param, "pltag", ReqPlTag);
  Take(*param, "nopltag", NoPlTag);
  Take(*param, "invincipalmax", InvincipalMax);
  Take(*param, "OnlyCheckHitbox0", OnlyCheckHitbox0);
}

void TargetScanParamRarelyUsed::MergeFromParamSet(const GamePlay::ParamSetForSerialize& param) {
  // Brought into a ParamSet first, so that the keys are listed in one place only. The copy need
  // not outlive the call.
  ParamSet copy;
  copy.MergeFrom(param);
  MergeFromParamSet(&copy);
}

Ptr<TargetScanParam> TargetScanParam::GetScanParamCached() {
  // One object shared by all callers: it still holds what the last one wrote, and a second use
  // changes it for the first.
  static TargetScanParam param;
  return &param;
}

void TargetScanParam::SetZero() {
  // Saved because the assignment below puts every field back to its default; the range is the one
  // thing to survive.
  const BattleTargetScanRange range = ScanRange;
  *this = {};
  ScanRange = range;
}

// This and the next three differ only in the list they search and in whether they return one actor
// or all.
Ptr<ActorBase> BattleTargetScanUtil::ScanOnePlayer(Ptr<ActorBase> scanner, BattleTargetScanRange range, bool local,
                                                   ActorTargetFactionFilter faction, ActorTargetSort sort,
                                                   Ptr<TargetScanParamRarelyUsed> other) {
  return ScanOne(MakeRequest(scanner, range, local, faction, sort, other), BattleBase::Cur->PlayerObjMgr->ActorList);
}

Actors& BattleTargetScanUtil::ScanPlayers(Ptr<ActorBase> scanner, BattleTargetScanRange range, bool local,
                                          ActorTargetFactionFilter faction, ActorTargetSort sort,
                                          Ptr<TargetScanParamRarelyUsed> other) {
  return ScanAll(MakeRequest(scanner, range, local, faction, sort, other), BattleBase::Cur->PlayerObjMgr->ActorList);
}

// Bullets go through the same tests as players, including the wishes about buffs and tags.
Ptr<ActorBase> BattleTargetScanUtil::ScanOneBullet(Ptr<ActorBase> scanner, BattleTargetScanRange range, bool local,
                                                   ActorTargetFactionFilter faction, ActorTargetSort sort,
                                                   Ptr<TargetScanParamRarelyUsed> other) {
  return ScanOne(MakeRequest(scanner, range, local, faction, sort, other), BattleBase::Cur->BulletMgr->BulletList);
}

Actors& BattleTargetScanUtil::ScanBullets(Ptr<ActorBase> scanner, BattleTargetScanRange range, bool local,
                                          ActorTargetFactionFilter faction, ActorTargetSort sort,
                                          Ptr<TargetScanParamRarelyUsed> other) {
  return ScanAll(MakeRequest(scanner, range, local, faction, sort, other), BattleBase::Cur->BulletMgr->BulletList);
}

// The request is taken as it is: its range must already be global, as nothing here transforms it.
Ptr<ActorBase> BattleTargetScanUtil::ScanOneTarget(const TargetScanParam& param, const Actors& candidates) {
  return ScanOne(param, candidates);
}
// The same scan for a list that holds its actors by Ref.
Ptr<ActorBase> BattleTargetScanUtil::ScanOneTarget(const TargetScanParam& param, const List<Ref<ActorBase>>& candidates) {
  return ScanOne(param, candidates);
}
Actors& BattleTargetScanUtil::ScanTargetList(const TargetScanParam& param, const Actors& candidates) {
  return ScanAll(param, candidates);
}
Actors& BattleTargetScanUtil::ScanTargetList(const TargetScanParam& param, const List<Ref<ActorBase>>& candidates) {
  return ScanAll(param, candidates);
}

// It keeps its size; only its middle turns with the actor.
void BattleTargetScanUtil::TransformScanRangeToGlobal(Ptr<ActorBase> actor, BattleTargetScanRange& range) {
  const Fp2 center{range.RangeX.Center(), range.RangeY.Center()};
  // Only the middle is transformed, and both ends move by the same amount. If a middle of 2 lands
  // at 8, the shift is 6 and a range from 1 to 3 becomes 7 to 9.
  const Fp2 shift = actor->TransformPointToGlobal(center) - center;
  range.RangeX = {range.RangeX.Min + shift.x, range.RangeX.Max + shift.x};
  range.RangeY = {range.RangeY.Min + shift.y, range.RangeY.Max + shift.y};
}

}  // namespace zarn

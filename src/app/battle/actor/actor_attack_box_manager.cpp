/*
 * Keeps the hit boxes of one actor in step with its current action. An update drops boxes whose
 * action or interval is over, opens boxes for the hit definitions whose time range holds the
 * current time, then moves the action boxes to where the actor is now. Custom boxes take another
 * path: the setters turn their arguments into one placement, and setCustomHitBox puts it in a
 * slot. Both kinds come from BoxesManager2D, end by the same test and are let go with
 * DisableAndUnref. The last part looks up attack action names by actor id.
 */
#include "app/battle/actor/actor_attack_box_manager.h"

#include <algorithm>

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_dir.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/boxes_manager2d.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/buff/hit_data_simulate.h"
#include "app/battle/core/battle_define.h"
#include "app/battle/data_assets.h"
#include "app/battle/player/actor_target_mgr.h"
#include "fixed/fp_extra.h"

namespace zarn {
namespace {

constexpr auto hitLayer = static_cast<int32_t>(LayerHelper::ObjectLayer::HitBox);

Ptr<HitBox> NewBox() { return BoxesManager2D::Instance()->AcquireBox(hitLayer); }

}  // namespace

ActorAttackBoxManager::ActorAttackBoxManager(Ptr<ActorBase> owner) : Owner(owner) { FSP_TRACK(86, owner); }

void ActorAttackBoxManager::UpdateHitBoxs(Ptr<GameActionLogic> action, Fp actionTime) {
  FSP_TRACK(87, actionTime);
  // While the owner isn't active, its boxes neither expire nor move here. Clear still removes
  // them.
  if (Owner->ActiveState != ActorActivity::Active) return;
  validateOrCreateHitBoxs(*action, actionTime);
  updateExistingHitBoxs(*action);
}

// A box lives as long as its interval. The next one begins with a box that has hit nobody yet.
void ActorAttackBoxManager::validateOrCreateHitBoxs(const GameActionLogic& action, Fp time) {
  FSP_TRACK(89, time);
  // Until the prewarm time is reached, boxes are judged as if it had been, so one that ends before
  // it goes at the next update.
  const Fp reached = MathFp::max(time, ActorDefine::ActionRunnerPrewarmTime);
  const auto isOver = [&](const Ptr<HitBox>& box) {
    // The comparison is strict: a box that ends at exactly this time stays for this update, and
    // the box of the next interval comes with a later one.
    return !box || box->ActionName != action.Name || box->Src.EndTimeCached < reached;
  };
  // Runs from the back because RemoveAt shifts the later entries down.
  for (size_t i = ActionHitBoxs.size(); i-- > 0;) {
    if (!isOver(ActionHitBoxs[i])) continue;
    if (ActionHitBoxs[i]) ActionHitBoxs[i]->DisableAndUnref();
    ActionHitBoxs.RemoveAt(i);
  }
  // Custom boxes are set to null instead of being removed, since their index is the slot number
  // that callers use.
  for (Ptr<HitBox>& box : CustomHitBoxs) {
    if (!box || !isOver(box)) continue;
    box->DisableAndUnref();
    box = nullptr;
  }

  // Boxes pushed in the loop below lie behind this count, so the search covers just those that
  // survived the cleanup.
  const auto present = ActionHitBoxs.Count();
  for (const Ref<ActionHitData>& hit : action.HitDataList) {
    if (!ActionTimeCheck::IsInRange(hit->TimeStart(), hit->TimeEnd(), time)) continue;
    const bool isThere = std::any_of(ActionHitBoxs.begin(), ActionHitBoxs.begin() + present,
                                     [&](const Ptr<HitBox>& box) { return box->Src.Conf == hit; });
    if (isThere) continue;
    const Ptr<HitBox> box = NewBox();
    box->Src = getHitDataByTime(hit, time);
    const Placement place = getBoxPosition(action, *hit);
    box->Init(Owner, action.Name, place.center, place.size, place.angle);
    ActionHitBoxs.push_back(box);
  }
}

void ActorAttackBoxManager::updateExistingHitBoxs(const GameActionLogic& action) {
  FSP_TRACK(91);
  for (const Ptr<HitBox>& box : ActionHitBoxs) {
    const Placement place = getBoxPosition(action, *box->Src.Conf);
    box->UpdatePosAndSize(place.center, place.size, place.angle);
  }
}

// Finds the interval that holds `time` and when it ends. With a start of 1, an interval of 0.5 and
// a range end of 2.25, time 1.75 gives index 1 and end 2; time 2.125 gives index 2, whose end of
// 2.5 is cut to 2.25. Without a positive interval the whole range is one hit with index 0, which
// also avoids a division by zero.
HitBoxConfigAndIndex ActorAttackBoxManager::getHitDataByTime(const Ref<ActionHitData>& hit, Fp time) {
  FSP_TRACK(92, time);
  const TimeRepeatOrRange& range = *hit->TickRange;
  if (range.HitInterval <= Fp::Zero) return {hit, 0, range.End};
  const auto index = static_cast<int32_t>(MathFp::floor((time - hit->TimeStart()) / range.HitInterval));
  return {hit, index, MathFp::min(hit->TimeStart() + range.HitInterval * (index + 1), range.End)};
}

// Places the box of a hit definition in the world. The box is given relative to the actor, so it
// is scaled first, then shifted by the actor's position and turned as the action's rotation type
// asks.
ActorAttackBoxManager::Placement ActorAttackBoxManager::getBoxPosition(const GameActionLogic& action,
                                                                       const ActionHitData& hit) const {
  FSP_TRACK(90);
  const Fp2 scale(Owner->m_currentScale), min = hit.HitBox->Min * scale, max = hit.HitBox->Max * scale;
  const Fp2 center = (min + max) / Fp2(2), size = max - min, position = Owner->PositionFp();

  // Turned into a direction, with its upper side up
  const auto along = [&](Fp2 way) -> Placement {
    const Fp2 d = MathFp::normalizesafe(way);
    // Of the two perpendiculars this takes the one whose y isn't negative, so a box doesn't flip
    // upside down when the actor heads left. For d = (-1, 0), up is (0, 1), and a centre of (2, 1)
    // lands at (-2, 1) from the actor.
    const Fp2 up = d.x > Fp::Zero ? Fp2(-d.y, d.x) : Fp2(d.y, -d.x);
    return {position + d * Fp2(center.x) + up * Fp2(center.y), size, ActorUtil::DeltaPos2Angle(d.x, d.y)};
  };
  const auto ahead = [&]() -> Placement {
    return {position + Owner->ActorDir->TransformDirToGlobal(center), size, Owner->ActorDir->GetRotateDegree()};
  };
  switch (action.HitBoxRot) {
    case ActionLogicRotationType::ToDeltaPos: {
      const Fp2 velocity = Owner->ActorPosition->RealVelocityByDeltaPos();
      // At or below this speed the movement gives no usable direction, so the box follows the way
      // the actor faces.
      return MathFp::maxabscomponent(velocity) > BattleDefine::ValidMinSpeedToChangeDir ? along(velocity) : ahead();
    }
    case ActionLogicRotationType::ToTarget: {
      const Ptr<ActorBase> target = Owner->TargetMgr->GetDefaultTarget();
      return target ? along(target->PositionFp() - position) : ahead();
    }
    case ActionLogicRotationType::ToDir: return ahead();
    // No turning: a negative DirFp mirrors the centre in x and the angle stays 0.
    default: return {{position.x + center.x * Owner->DirFp(), position.y + center.y}, size, Fp::Zero};
  }
}

// Lets go of the boxes before the lists are emptied. The custom list may hold null slots, hence
// the check, and its slots are gone afterwards too.
void ActorAttackBoxManager::Clear() {
  FSP_TRACK(88);
  for (const List<Ptr<HitBox>>* boxes : {&ActionHitBoxs, &CustomHitBoxs}) {
    for (const Ptr<HitBox>& box : *boxes) {
      if (box) box->DisableAndUnref();
    }
  }
  ActionHitBoxs.clear();
  CustomHitBoxs.clear();
}

// Without `restart` a box that is there moves, and hits nobody twice.
Ptr<HitBox> ActorAttackBoxManager::setCustomHitBox(int32_t slot, const std::string& hitId, const Placement& place,
                                                   Fp duration, bool restart) {
  FSP_TRACK(96, slot, place.center, place.size, place.angle, duration, restart);
  if (slot < 0) return {};
  const auto index = static_cast<size_t>(slot);
  if (CustomHitBoxs.size() <= index) CustomHitBoxs.resize(index + 1);
  // Taken after the resize, which may move the elements and would leave an earlier reference
  // dangling.
  Ptr<HitBox>& box = CustomHitBoxs[index];
  if (!restart) {
    // An empty slot stays empty on this path and null is returned; `hitId` and `duration` go
    // unused.
    if (box) box->UpdatePosAndSize(place.center, place.size, place.angle);
    return box;
  }
  if (box) box->DisableAndUnref();
  // Emptied before the lookup, so an unknown `hitId` leaves no released box in the slot.
  box = nullptr;
  const Ref<ActionHitData> hit = HitDataSimulateConfigMgr::Instance()->Find(hitId);
  if (!hit) return {};
  box = NewBox();
  // The end lies on the clock of the action. Together with the action name passed to Init, it lets
  // the next update end this box like those of the action, even before `duration` is over if the
  // action changes.
  box->Src = {.Conf = hit, .EndTimeCached = Owner->ActionMgr->Time + duration};
  box->Init(Owner, Owner->ActionMgr->CurrentActionName(), place.center, place.size, place.angle);
  return box;
}

void ActorAttackBoxManager::SetLocalCustomHitBox(int32_t slot, const std::string& hitId, Fp2 min, Fp2 max, Fp rotation,
                                                 Fp duration, bool restart) {
  FSP_TRACK(93, slot, min, max, rotation, duration, restart);
  // Mirrors the angle for an actor that faces left: 0 becomes 180, which takes a centre of (2, 0)
  // to (-2, 0).
  if (Owner->DirFp() < Fp::Zero) rotation = Fp(180) - rotation;
  const Fp2 center = MathFpExtra::Fp2Rotate((min + max) * Fp2(Fp::Point5), MathFp::radians(rotation));
  setCustomHitBox(slot, hitId, {Owner->PositionFp() + center, (max - min) * Fp2(Owner->m_currentScale), rotation}, duration,
                  restart);
}

// Takes world values as they are: the owner's position, direction and scale don't enter.
void ActorAttackBoxManager::SetGlobalCustomHitBox(int32_t slot, const std::string& hitId, Fp2 center, Fp2 size, Fp rotation,
                                                  Fp duration, bool restart) {
  FSP_TRACK(94, slot, center, size, rotation, duration, restart);
  setCustomHitBox(slot, hitId, {center, size, rotation}, duration, restart);
}

// Spans a box along a line. From (0, 0) to (4, 0) with width 1 it gets centre (2, 0) and size (4,
// 1); the angle comes from the direction of the line.
Ptr<HitBox> ActorAttackBoxManager::SetCustomHitBoxByStartEndPos(int32_t slot, const std::string& hitId, Fp2 start, Fp2 end,
                                                                Fp width, Fp duration, bool restart) {
  FSP_TRACK(95, slot, start, end, width, duration, restart);
  const Fp2 way = end - start;
  const Placement place{
      (start + end) * Fp2(Fp::Point5), {MathFp::length(way), width}, ActorUtil::DeltaPos2Angle(way.x, way.y)};
  return setCustomHitBox(slot, hitId, place, duration, restart);
}

Ptr<ActorIdAttackActionNamesAsset> ActorIdAttackActionNamesAsset::GetAsset() {
  FSP_TRACK(1511);
  return LoadBattleData<ActorIdAttackActionNamesAsset>("Actor/ActorIdAttackActionNames");
}

// The first entry with this id wins if there are several. The pointer leads into the asset's own
// list, so it is valid only as long as that list is.
const List<std::string>* ActorIdAttackActionNamesAsset::GetAttackActionNames(int32_t actorId) const {
  FSP_TRACK(1510, actorId);
  for (const ActorIdToAttackActionNamesPair& pair : idToAttackActionNamesPairs) {
    if (pair.actorBaseId == actorId) return &pair.attackActionNames;
  }
  return nullptr;
}

}  // namespace zarn

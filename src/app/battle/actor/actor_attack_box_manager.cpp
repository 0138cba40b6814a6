#include "app/battle/actor/actor_attack_box_manager.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_dir.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/boxes_manager2d.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/buff/hit_data_simulate.h"
#include "fixed/fp_extra.h"
#include "framework/asset/asset_manager.h"

namespace zarn {
namespace {

constexpr auto hitLayer = static_cast<int32_t>(LayerHelper::ObjectLayer::HitBox);

struct Placement {
  Fp2 center, size;
  Fp degrees;
};

// Along a direction the box turns, and its upper side stays up.
Placement PlaceAlong(const ActorBase& actor, const ActorDir& way, Fp2 center, Fp2 size) {
  return {actor.PositionFp() + way.TransformDirToGlobal(center), size, way.GetRotateDegree()};
}

Placement Place(const ActorBase& actor, const GameActionLogic& action, const LogicBoxProto& box) {
  const Fp2 center = (box.Min + box.Max) * Fp2(Fp::Point5 * actor.Scale());
  const Fp2 size = (box.Max - box.Min) * Fp2(actor.Scale());
  if (action.HitBoxRot == ActionLogicRotationType::ToDir) return PlaceAlong(actor, *actor.ActorDir, center, size);
  if (action.HitBoxRot == ActionLogicRotationType::ToDeltaPos) {
    const Fp2 velocity = actor.ActorPosition->RealVelocityByDeltaPos();
    if (MathFp::maxabscomponent(velocity) <= Fp::Point01) return PlaceAlong(actor, *actor.ActorDir, center, size);
    ActorDir way;
    way.ChangeDir2(velocity);
    return PlaceAlong(actor, way, center, size);
  }
  return {actor.PositionFp() + Fp2(center.x * actor.DirFp(), center.y), size, Fp::Zero};
}

// The repetition that a time falls into, and when the next one begins.
HitBoxConfigAndIndex RepetitionAt(const Ref<ActionHitData>& hit, Fp time) {
  const TimeRepeatOrRange& range = *hit->TickRange;
  if (range.HitInterval <= Fp::Zero) return {hit, 0, range.End};
  const Fp index = MathFp::floor((time - range.Start) / range.HitInterval);
  const Fp next = range.Start + range.HitInterval * (index + 1);
  // What rounding leaves behind the last one is no repetition of its own.
  return {hit, static_cast<int32_t>(index), range.End - next < Fp::Point001 ? range.End : next};
}

}  // namespace

void ActorAttackBoxManager::UpdateHitBoxs(Ptr<GameActionLogic> action, Fp actionTime) {
  if (Owner->ActiveState != ActorActivity::Active) return;
  const Fp time = MathFp::max(actionTime, ActorDefine::ActionRunnerPrewarmTime);
  const auto isOver = [&](const Ptr<HitBox>& box) {
    return box && (box->ActionName != action->Name || box->Src.EndTimeCached < time);
  };
  for (size_t i = ActionHitBoxs.size(); i-- > 0;) {
    if (!isOver(ActionHitBoxs[i])) continue;
    ActionHitBoxs[i]->DisableAndUnref();
    ActionHitBoxs.RemoveAt(i);
  }
  for (Ptr<HitBox>& box : CustomHitBoxs) {
    if (!isOver(box)) continue;
    box->DisableAndUnref();
    box = nullptr;
  }

  for (const Ref<ActionHitData>& hit : action->HitDataList) {
    if (!ActionTimeCheck::IsInRange(hit->TimeStart(), hit->TimeEnd(), actionTime)) continue;
    const bool isThere = std::any_of(ActionHitBoxs.begin(), ActionHitBoxs.end(),
                                     [&](const Ptr<HitBox>& box) { return box->Src.Conf == hit; });
    if (isThere) continue;
    const Ptr<HitBox> box = BoxesManager2D::Instance()->AcquireBox(hitLayer);
    box->Src = RepetitionAt(hit, time);
    const Placement place = Place(*Owner, *action, *hit->HitBox);
    box->Init(Owner, action->Name, place.center, place.size, place.degrees);
    ActionHitBoxs.push_back(box);
  }
  for (const Ptr<HitBox>& box : ActionHitBoxs) {
    const Placement place = Place(*Owner, *action, *box->Src.Conf->HitBox);
    box->UpdatePosAndSize(place.center, place.size, place.degrees);
  }
}

void ActorAttackBoxManager::Clear() {
  for (const List<Ptr<HitBox>>* boxes : {&ActionHitBoxs, &CustomHitBoxs}) {
    for (const Ptr<HitBox>& box : *boxes) {
      if (box) box->DisableAndUnref();
    }
  }
  ActionHitBoxs.clear();
  CustomHitBoxs.clear();
}

void ActorAttackBoxManager::SetLocalCustomHitBox(int32_t slot, const std::string& hitId, Fp2 min, Fp2 max, Fp rotation,
                                                 Fp duration, bool restart) {
  const Fp2 center = MathFpExtra::Fp2Rotate((min + max) * Fp2(Fp::Point5), MathFp::radians(rotation));
  const Fp dir = Owner->DirFp();
  SetGlobalCustomHitBox(slot, hitId, Owner->PositionFp() + Fp2(center.x * dir, center.y),
                        (max - min) * Fp2(Owner->Scale()), rotation * dir, duration, restart);
}

// Without `restart` a box that is there moves, and hits nobody twice.
void ActorAttackBoxManager::SetGlobalCustomHitBox(int32_t slot, const std::string& hitId, Fp2 center, Fp2 size,
                                                  Fp rotation, Fp duration, bool restart) {
  if (slot < 0) return;
  const auto index = static_cast<size_t>(slot);
  if (CustomHitBoxs.size() <= index) CustomHitBoxs.resize(index + 1);
  if (!restart) {
    if (const Ptr<HitBox> box = CustomHitBoxs[index]) box->UpdatePosAndSize(center, size, rotation);
    return;
  }
  if (const Ptr<HitBox> box = std::exchange(CustomHitBoxs[index], nullptr)) box->DisableAndUnref();
  const Ref<ActionHitData> hit = HitDataSimulateConfigMgr::Instance()->Find(hitId);
  if (!hit) return;
  const Ptr<HitBox> box = BoxesManager2D::Instance()->AcquireBox(hitLayer);
  box->Src = {hit, 0, Owner->ActionMgr->Time + duration};
  box->Init(Owner, Owner->ActionMgr->CurrentActionName(), center, size, rotation);
  CustomHitBoxs[index] = box;
}

Ptr<HitBox> ActorAttackBoxManager::SetCustomHitBoxByStartEndPos(int32_t slot, const std::string& hitId, Fp2 start,
                                                                Fp2 end, Fp width, Fp duration, bool restart) {
  const Fp2 way = end - start;
  SetGlobalCustomHitBox(slot, hitId, (start + end) * Fp2(Fp::Point5), {MathFp::length(way), width},
                        ActorUtil::DeltaPos2Angle(way.x, way.y), duration, restart);
  return slot >= 0 && slot < CustomHitBoxs.Count() ? CustomHitBoxs[static_cast<size_t>(slot)] : nullptr;
}

Ptr<ActorIdAttackActionNamesAsset> ActorIdAttackActionNamesAsset::GetAsset() {
  const auto assets = Moxa::Asset::AssetManagerBase::Instance();
  return assets ? assets->LoadAsset<ActorIdAttackActionNamesAsset>("Actor/ActorIdAttackActionNames", assets) : nullptr;
}

const List<std::string>* ActorIdAttackActionNamesAsset::GetAttackActionNames(int32_t actorId) const {
  for (const ActorIdToAttackActionNamesPair& pair : idToAttackActionNamesPairs) {
    if (pair.actorBaseId == actorId) return &pair.attackActionNames;
  }
  return nullptr;
}

}  // namespace zarn

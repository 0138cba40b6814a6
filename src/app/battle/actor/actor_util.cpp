#include "app/battle/actor/actor_util.h"

#include <cmath>
#include <numbers>
#include <optional>

#include "app/battle/action/items/spawn_items.h"
#include "app/battle/actor/actor_attr.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/not_built.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/i_input.h"
#include "config/live_fields.h"
#include "config/xlsx_fixed_point/base_actor_attr_conf.h"
#include "config/xlsx_fixed_point/st_attr.h"
#include "fixed/fp_math.h"
#include "math/physics/physics_utility.h"

namespace zarn {
namespace {

// Of the room in which players move.
std::optional<Fp> EdgeOfBounds(const ActorBase& actor, ChangePosRefCenter which) {
  const Ptr<BattleBase> battle = BattleBase::Cur;
  if (!battle || which < ChangePosRefCenter::MoveBoundLeft) return {};
  const RectFp& bounds = battle->PlayerMoveBounds;
  if (which == ChangePosRefCenter::MoveBoundXCenter) return bounds.center().x;
  const bool looksRight = actor.DirFp() > Fp::Zero;
  const bool isRight = which == ChangePosRefCenter::MoveBoundRight ||
                       (which == ChangePosRefCenter::MoveBoundFront && looksRight) ||
                       (which == ChangePosRefCenter::MoveBoundBack && !looksRight);
  return isRight ? bounds.xMax() : bounds.xMin();
}

}  // namespace

Ptr<ActorBase> ActorUtil::GetChangePosRefActor(Ptr<ActorBase> actor, ChangePosRefCenter refCenter) {
  if (refCenter == ChangePosRefCenter::Target) return actor->TargetMgr->GetDefaultTarget();
  if (refCenter == ChangePosRefCenter::LastAttacker) return actor->TargetMgr->GetLastAttacker();
  if (refCenter == ChangePosRefCenter::Caster) return actor->Caster();
  return actor;
}

// Where the reference is missing, the actor itself takes its place.
Fp2 ActorUtil::ActorCalculateChangePosByConfig(Ptr<ActorBase> actor, Ptr<ChangePosData> data) {
  const Ptr<ActorBase> found = GetChangePosRefActor(actor, data->RefCenter);
  const Ptr<ActorBase> center = found ? found : actor;
  Fp2 origin = center->PositionFp();
  if (const std::optional<Fp> edge = EdgeOfBounds(*actor, data->RefCenter)) origin.x = *edge;
  Fp dir = 1;
  if (data->RefOffsetType == ChangePosOffsetRef::Caster) dir = actor->DirFp();
  if (data->RefOffsetType == ChangePosOffsetRef::Target) dir = center->DirFp();
  const Fp x = data->OffsetX.Evaluate();
  const Fp y = data->OffsetY.Evaluate();
  Fp2 position = origin + Fp2(x * dir, y);

  const int32_t layers = ActorDefine::CollisionFilterToLayerMask(data->GroundColFilter);
  if (data->UseGroundHeight) {
    const RaycastHit2DWarp ground = PhysicsUtility::Raycast(position, {0, -1}, data->GroundHeightMaxScan, layers);
    if (ground) position.y = ground.point.y + data->GroundHeight;
  }
  return CalculateSafeChangePos(actor->PositionFp(), position, data->ScanMode, data->ScanWithRadius,
                                data->ScanWithStepUp, layers);
}

// As far towards `end` as nothing is in the way.
Fp2 ActorUtil::CalculateSafeChangePos(Fp2 start, Fp2 end, ChangePosScanMode mode, Fp margin, Fp stepUp,
                                      int32_t layerMask) {
  const Fp2 way = end - start;
  const Fp length = MathFp::length(way);
  if (mode == ChangePosScanMode::None || length <= Fp::Point001) return end;
  const Fp2 dir = way / Fp2(length);
  const Fp2 from = start + Fp2(0, mode == ChangePosScanMode::RayCastWithStepUp ? stepUp : Fp::Zero);
  const RaycastHit2DWarp hit = PhysicsUtility::Raycast(from, dir, length + margin, layerMask);
  return hit ? start + dir * Fp2(MathFp::max(hit.distance - margin, Fp::Zero)) : end;
}

Fp ActorUtil::GetWallDistance(Ptr<ActorBase> actor, Fp maxDistance, Fp stepUp, int32_t layerMask,
                              bool fromActorCollider, bool front, bool back) {
  Fp nearest = maxDistance;
  const Fp half = fromActorCollider ? actor->SceneCollideSize.x * Fp::Point5 : Fp::Zero;
  const auto look = [&](Fp dir) {
    const Fp2 from = actor->PositionFp() + Fp2(half * dir, stepUp);
    if (const auto hit = PhysicsUtility::Raycast(from, {dir, 0}, maxDistance, layerMask)) {
      nearest = MathFp::min(nearest, hit.distance);
    }
  };
  if (front) look(actor->DirFp());
  if (back) look(-actor->DirFp());
  return nearest;
}

bool ActorUtil::CheckActorDeltaMoveCollision(Ptr<ActorBase> actor, Fp2 delta, int32_t layerMask) {
  const Fp length = MathFp::length(delta);
  if (length <= Fp::Zero) return false;
  return static_cast<bool>(actor->ActorPosition->CheckCollideWithNoMove(delta / Fp2(length), length, layerMask, false));
}

float ActorUtil::DeltaPos2Angle(float x, float y) {
  return std::atan2(y, x) * 180 / std::numbers::pi_v<float>;
}
// Exact along the axis: most actors only look left or right.
Fp ActorUtil::DeltaPos2Angle(Fp x, Fp y) {
  if (y == Fp::Zero) return x < Fp::Zero ? 180 : 0;
  return MathFp::degrees(MathFp::atan2(y, x));
}
Fp2 ActorUtil::Angle2DeltaPos(Fp degrees) {
  const Fp radians = MathFp::radians(degrees);
  return {MathFp::cos(radians), MathFp::sin(radians)};
}
bool ActorUtil::ChangeFaceModeToDir(Ptr<ActorBase>, AIChangeFaceMode, bool, Fp&) {
  ThrowNotBuilt("ActorUtil.ChangeFaceModeToDir");
}

Fp ActorUtil::GetActorAddSpeedByDirType(Ptr<ActorBase> actor, SpeedChangeAddSpeedDirType dirType) {
  Fp2 direction;
  switch (dirType) {
    case SpeedChangeAddSpeedDirType::absolute: return 1;
    case SpeedChangeAddSpeedDirType::face: return actor ? actor->DirFp() : Fp::Zero;
    case SpeedChangeAddSpeedDirType::inputdir:
      return actor && actor->Input && actor->Input->GetMoveDir(direction) ? direction.x : Fp::Zero;
    case SpeedChangeAddSpeedDirType::speedfrommove: return actor->ActorPosition->RealVelocityByDeltaPos().x;
  }
  return {};
}

bool ActorUtil::GetPlayerValue(Ptr<PlayerObj>, PlayerValueType, Fp&) {
  NOT_BUILT("ActorUtil.GetPlayerValue");
  return {};
}
// What the tables say: monsters and bullets have none of their own.
Fp ActorUtil::BaseAttackByActorBaseId(int32_t actorBaseId) {
  Ref<BaseActorAttrConfFixedPointWrap> row;
  if (!XlsxFixedPoint::Xlsx::BaseActorAttrConfFixedPoint().TryGet(actorBaseId, row)) return {};
  ActorAttrBaseSet base;
  base.Add(row->Attr());
  return base[EAttrType::AtkBase];
}
bool ActorUtil::GetBonePos(Ptr<ActorBase>, const std::string&, float, float, Vector2&, float&) {
  NOT_BUILT("ActorUtil.GetBonePos");
  return {};
}
bool ActorUtil::SetBonePos(Ptr<ActorBase>, const std::string&, float, float) {
  ThrowNotBuilt("ActorUtil.SetBonePos");
}
void ActorUtil::BindSubParticleTracker(Ptr<VFXEffectHub>, Ptr<Transform>) {
  ThrowNotBuilt("ActorUtil.BindSubParticleTracker");
}
void ActorUtil::MonsterArmorBehitFx(Ptr<ActorBase>) { ThrowNotBuilt("ActorUtil.MonsterArmorBehitFx"); }
void ActorUtil::HeroArmorBehitFx(Ptr<ActorBase>) { ThrowNotBuilt("ActorUtil.HeroArmorBehitFx"); }
void ActorUtil::MonsterArmorBreakFx(Ptr<ActorBase>, Ptr<ActorBase>) {
  ThrowNotBuilt("ActorUtil.MonsterArmorBreakFx");
}
int32_t ActorUtil::GetBlessIconsForDisplay(Ptr<PlayerObj>, List<ActorBuffUIShowStatus>&) {
  NOT_BUILT("ActorUtil.GetBlessIconsForDisplay");
  return {};
}
int32_t ActorUtil::GetTalentIconsForDisplay(Ptr<PlayerObj>, List<ActorBuffUIShowStatus>&) {
  NOT_BUILT("ActorUtil.GetTalentIconsForDisplay");
  return {};
}
int32_t ActorUtil::GetAttrToResIconsForDisplay(Ptr<PlayerObj>, List<ActorBuffUIShowStatus>&) {
  NOT_BUILT("ActorUtil.GetAttrToResIconsForDisplay");
  return {};
}
int32_t ActorUtil::GetPotentialsForDisplay(Ptr<PlayerObj>, List<ActorBuffUIShowStatus>&) {
  NOT_BUILT("ActorUtil.GetPotentialsForDisplay");
  return {};
}
bool ActorUtil::GetOnePotentialForDisplay(Ptr<PlayerObj>, int32_t, ActorBuffUIShowStatus&) {
  NOT_BUILT("ActorUtil.GetOnePotentialForDisplay");
  return {};
}
bool ActorUtil::GetOneBlessIconForDisplay(Ptr<PlayerTriggerNode>, ActorBuffUIShowStatus&) {
  NOT_BUILT("ActorUtil.GetOneBlessIconForDisplay");
  return {};
}
void ActorUtil::triggerToBuffSt(Ptr<PlayerTriggerNode>, ActorBuffUIShowStatus&) {
  ThrowNotBuilt("ActorUtil.triggerToBuffSt");
}

}  // namespace zarn

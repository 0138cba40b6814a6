/*
 * Works out where an actor may go, which way it faces and what numbers describe it, in fixed point
 * apart from one float overload. A configured change of position picks a reference actor, takes a
 * base point from it or from the room, adds an offset, is held back by walls and may then be
 * snapped to the ground. The helpers keep no state of their own; they read the actor, its
 * managers, the current battle and the config tables. Where something needed is absent, many of
 * them fall back to zero or false.
 */
#include "app/battle/actor/actor_util.h"

#include <cmath>
#include <optional>

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/items/spawn_items.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_player_statistics.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_obj.h"
#include "config/live_fields.h"
#include "config/xlsx_fixed_point/base_actor_attr_conf.h"
#include "config/xlsx_fixed_point/st_attr.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

// Places, directions and values. What is only seen stands in actor_util_view.cpp.

namespace zarn {
namespace {

// Callers needn't check for a running battle; without one they work on a default rectangle.
RectFp MoveBounds() { return BattleBase::Cur ? BattleBase::Cur->PlayerMoveBounds : RectFp(); }

Fp CenterX(const RectFp& rect) { return rect.m_XMin + rect.m_Width * Fp::Point5; }

// The edge of the room in which players move.
Fp EdgeOf(const RectFp& bounds, ChangePosRefCenter edge, bool looksRight) {
  if (edge == ChangePosRefCenter::MoveBoundXCenter) return CenterX(bounds);
  // Front and back depend on the facing: for an actor that looks left, the front is the left edge
  // and the back is the right one.
  const bool isRight = edge == ChangePosRefCenter::MoveBoundRight ||
                       (edge == ChangePosRefCenter::MoveBoundFront && looksRight) ||
                       (edge == ChangePosRefCenter::MoveBoundBack && !looksRight);
  return isRight ? bounds.m_XMin + bounds.m_Width : bounds.m_XMin;
}

}  // namespace

// ---- Places

Ptr<ActorBase> ActorUtil::GetChangePosRefActor(Ptr<ActorBase> actor, ChangePosRefCenter refCenter) {
  if (refCenter == ChangePosRefCenter::LastAttacker) return actor->TargetMgr->GetLastAttacker();
  if (refCenter == ChangePosRefCenter::Target) return actor->TargetMgr->GetDefaultTarget();
  // The other centres, room edges included, refer to the actor itself, so only an absent attacker
  // or target can make the result null.
  return actor;
}

Fp2 ActorUtil::ActorCalculateChangePosByConfig(Ptr<ActorBase> actor, Ptr<ChangePosData> data) {
  if (!actor || !data) return {};
  const Ptr<ActorBase> reference = GetChangePosRefActor(actor, data->RefCenter);
  // Without a last attacker or target there is no base point, and the zero point is returned
  // before anything is scanned.
  if (!reference) return {};
  Fp2 position;
  switch (data->RefCenter) {
    case ChangePosRefCenter::Local:
    case ChangePosRefCenter::Caster:
    case ChangePosRefCenter::Target:
    case ChangePosRefCenter::LastAttacker: position = reference->PositionFp(); break;
    case ChangePosRefCenter::MoveBoundLeft:
    case ChangePosRefCenter::MoveBoundRight:
    case ChangePosRefCenter::MoveBoundFront:
    case ChangePosRefCenter::MoveBoundBack:
    case ChangePosRefCenter::MoveBoundXCenter:
      // The room decides x alone; the height stays the actor's own.
      position = {EdgeOf(MoveBounds(), data->RefCenter, actor->DirFp() > Fp::Zero), actor->PositionFp().y};
      break;
  }
  // RefOffsetType is independent of RefCenter: a point taken at the target can still be shifted in
  // the caster's directions. Global adds the offset without converting it.
  const Fp2 offset{data->OffsetX.Evaluate(), data->OffsetY.Evaluate()};
  switch (data->RefOffsetType) {
    case ChangePosOffsetRef::Caster: position += actor->TransformDirToGlobal(offset); break;
    case ChangePosOffsetRef::Target: position += reference->TransformDirToGlobal(offset); break;
    case ChangePosOffsetRef::Global: position += offset; break;
  }
  constexpr int32_t walls = ActorPosition::DefaultSolidLayers;
  // The scan begins at the reference, not at the moving actor. With the target as reference, walls
  // between actor and target don't matter, only those between the target and the shifted point.
  position = CalculateSafeChangePos(reference->PositionFp(), position, data->ScanMode, data->ScanWithRadius,
                                    data->ScanWithStepUp, walls);
  const int32_t ground = ActorDefine::CollisionFilterToLayerMask(data->GroundColFilter);
  // Snapping comes after the wall scan because that may change x, and the ground has to be looked
  // for below the final place. GroundHeight is added only if ground was found.
  if (data->UseGroundHeight && BattleUtils::SnapToGround(position, data->GroundHeightMaxScan, ground)) {
    position.y += data->GroundHeight;
  }
  return position;
}

// As far towards `end` as nothing is in the way.
Fp2 ActorUtil::CalculateSafeChangePos(Fp2 start, Fp2 end, ChangePosScanMode mode, Fp margin, Fp stepUp, int32_t layerMask) {
  const auto cast = [layerMask](Fp2 from, Fp2 dir, Fp distance) {
    return BattleUtils::RayCastGround(from, dir, distance, layerMask, false);
  };
  if (mode == ChangePosScanMode::RayCast) {
    const Fp2 way = end - start;
    const Fp length = MathFp::length(way);
    // A way no longer than the margin isn't scanned. With a margin of zero or more this also keeps
    // a zero length out of the division below.
    if (length <= margin) return end;
    const Fp2 dir = way / Fp2(length);
    const RaycastHit2DWarp hit = cast(start, dir, length);
    // Stops a margin short of the hit: from x 0 to 10 with a hit at 6 and a margin of 0.5, the
    // result is 5.5. A hit nearer than the margin gives a point behind the start.
    return hit ? start + dir * Fp2(hit.distance - margin) : end;
  }
  if (mode != ChangePosScanMode::RayCastWithStepUp) return end;
  // The way is split into a level ray, raised by stepUp so that it passes over low steps, and a
  // ray down from the same height.
  const Fp height = start.y + stepUp, way = end.x - start.x;
  if (MathFp::abs(way) > margin) {
    const Fp dir = MathFp::sign(way);
    if (const auto hit = cast({start.x, height}, {dir, 0}, MathFp::abs(way)))
      end.x = start.x + dir * (hit.distance - margin);
  }
  // Uses end.x as the level ray left it, so the two casts can't be swapped. With start.y 0, stepUp
  // 1 and a margin of 0.1, a step 0.4 high is hit at 0.6, and end.y becomes 1 - 0.5 = 0.5, just
  // above it. An end at or above the ray's height isn't scanned downwards.
  if (end.y < height) {
    if (const auto hit = cast({end.x, height}, {0, -1}, height - end.y)) end.y = height - (hit.distance - margin);
  }
  return end;
}

// The front is asked first and its hit is final, even if a wall behind is nearer. No hit gives
// maxDistance, which looks the same as a wall at exactly that distance.
Fp ActorUtil::GetWallDistance(Ptr<ActorBase> actor, Fp maxDistance, Fp stepUp, int32_t layerMask, bool fromActorCollider,
                              bool front, bool back) {
  // With fromActorCollider the ray starts half a width out: for a width of 1, a wall 2 away from
  // the position is reported as 1.5.
  const Fp half = fromActorCollider ? actor->SceneCollideSize.x * Fp::Point5 : Fp::Zero;
  const auto look = [&](Fp dir) {
    const Fp2 from = actor->PositionFp() + Fp2(half * dir, stepUp);
    return BattleUtils::RayCastGround(from, {dir, 0}, maxDistance, layerMask, false);
  };
  if (front) {
    if (const RaycastHit2DWarp hit = look(actor->DirFp())) return hit.distance;
  }
  if (back) {
    if (const RaycastHit2DWarp hit = look(-actor->DirFp())) return hit.distance;
  }
  return maxDistance;
}

bool ActorUtil::CheckActorDeltaMoveCollision(Ptr<ActorBase> actor, Fp2 delta, int32_t layerMask) {
  const Fp length = MathFp::length(delta);
  // A move this short has no usable direction and would divide by almost zero, so it counts as
  // free of collisions.
  if (length <= Fp::OneEMinus7) return false;
  return static_cast<bool>(actor->ActorPosition->CheckCollideWithNoMove(delta / Fp2(length), length, layerMask, false));
}

// ---- Directions. Exact along the axis: most actors only look left or right.

float ActorUtil::DeltaPos2Angle(float x, float y) {
  // An x of zero falls on the left side, so a zero offset gives 180. Off the axis the angle lies
  // between -180 and 180, for example 45 for (1, 1).
  if (std::abs(y) < 1e-5f) return x > 0 ? 0 : 180;
  return std::atan2(y, x) * 57.29578f;
}

Fp ActorUtil::DeltaPos2Angle(Fp x, Fp y) {
  // Same axis rule as the float overload, with the threshold as a fixed-point constant, so both
  // treat a zero offset as left.
  if (MathFp::abs(y) < Fp::OneEMinus5) return x > Fp::Zero ? 0 : 180;
  return MathFp::degrees(MathFp::atan2(y, x));
}

// Gives a direction of length one: 0 degrees is (1, 0), and 90 is (0, 1) up to rounding.
Fp2 ActorUtil::Angle2DeltaPos(Fp degrees) {
  const Fp radians = MathFp::radians(degrees);
  return {MathFp::cos(radians), MathFp::sin(radians)};
}

bool ActorUtil::ChangeFaceModeToDir(Ptr<ActorBase> actor, AIChangeFaceMode mode, bool invert, Fp& dir) {
  // Starting from the present facing makes None mean "stay", or "turn round" with invert. When
  // false is returned, dir holds this facing and invert hasn't been applied.
  dir = actor->DirFp();
  // Strictly greater, so somebody at the same x counts as being on the left.
  const auto towards = [&](Fp x) { return x > actor->PositionFp().x ? Fp(1) : Fp(-1); };
  switch (mode) {
    case AIChangeFaceMode::Target:
    case AIChangeFaceMode::LastAttacker: {
      const bool isTarget = mode == AIChangeFaceMode::Target;
      const auto other = isTarget ? actor->TargetMgr->GetDefaultTarget() : actor->TargetMgr->GetLastAttacker();
      if (!other) return false;
      dir = towards(other->PositionFp().x);
      break;
    }
    case AIChangeFaceMode::Random: dir = BattleUtils::Random01() > Fp::Point5 ? 1 : -1; break;
    case AIChangeFaceMode::GlobalRight: dir = 1; break;
    case AIChangeFaceMode::GlobalLeft: dir = -1; break;
    case AIChangeFaceMode::BoundsCenter: dir = towards(CenterX(MoveBounds())); break;
    case AIChangeFaceMode::None: break;
  }
  if (invert) dir = -dir;
  return true;
}

// The result is a factor or speed along x: 1 for absolute, the facing, the x of the input
// direction, or the real x velocity. A null actor is allowed for the first three and gives zero
// for face and inputdir; speedfrommove needs an actor.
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

// ---- Values

bool ActorUtil::GetPlayerValue(Ptr<PlayerObj> player, PlayerValueType type, Fp& value) {
  // Set first, so that a missing target or an unknown type leaves zero in value and not what the
  // caller had there.
  value = 0;
  switch (type) {
    case PlayerValueType::HP: value = player->Attr->HP(); return true;
    case PlayerValueType::HPR: value = player->Attr->HPR(); return true;
    case PlayerValueType::Armor: value = player->GetArmorType(); return true;
    case PlayerValueType::Dir: value = player->DirFp(); return true;
    case PlayerValueType::Mp: value = player->Attr->GetMP(static_cast<int32_t>(PlayerSkillGroup::Skill1)); return true;
    case PlayerValueType::TargetDistX:
    case PlayerValueType::TargetDistY:
    case PlayerValueType::TargetGroundDistY: {
      const Ptr<ActorBase> target = player->TargetMgr->GetDefaultTarget();
      if (!target) return false;
      // Absolute on both axes, so the distance doesn't tell on which side the target stands.
      const Fp2 way = MathFp::abs(target->PositionFp() - player->PositionFp());
      value = type == PlayerValueType::TargetDistX ? way.x : way.y;
      return true;
    }
    case PlayerValueType::CamBoundsOutDistance: value = ActorOutsideViewportDistance(player); return true;
    case PlayerValueType::IsPassive:
      value = ActorDefine::IsPassiveState(player->ActionMgr->CurrentActionType()) ? 1 : 0;
      return true;
    case PlayerValueType::IsFlying: value = player->ActorPosition->IsOffGround ? 1 : 0; return true;
    case PlayerValueType::BeHitTimes: value = player->Statistics->BehitTimes; return true;
    case PlayerValueType::Faction: value = player->Faction; return true;
    case PlayerValueType::AttrType: value = player->AttrType; return true;
  }
  return false;
}

Fp ActorUtil::ActorOutsideViewportDistance(Ptr<ActorBase> actor) {
  FSP_TRACK(539, actor ? actor->UniqueId : -1);
  if (PvpDefine::IsOnlineMode()) return -9999;
  const Ptr<CameraDirector> director = BattleBase::Cur ? BattleBase::Cur->CameraDirector() : nullptr;
  if (!actor || !director) return {};
  const RectFp view = PvpDefine::ToRectFp(director->GetCurrentViewportRange());
  const RectFp body = actor->GlobalSceneColliderRect();
  Fp distance = -99999;
  // Each entry is the gap beyond one side of the view, and the largest wins. For a view from x 0
  // to 10 and a body from 12 to 13 at a height within it, left gives -13 and right gives 2, so the
  // result is 2. Beyond a corner it is the larger of two gaps, not the diagonal.
  for (const Fp side : {view.m_XMin - (body.m_XMin + body.m_Width), view.m_YMin - (body.m_YMin + body.m_Height),
                        body.m_XMin - (view.m_XMin + view.m_Width), body.m_YMin - (view.m_YMin + view.m_Height)}) {
    if (side > distance) distance = side;
  }
  return distance;
}

// What the tables say: monsters and bullets have none of their own.
Fp ActorUtil::BaseAttackByActorBaseId(int32_t actorBaseId) {
  Ref<BaseActorAttrConfFixedPointWrap> row;
  if (!XlsxFixedPoint::Xlsx::BaseActorAttrConfFixedPoint().TryGet(actorBaseId, row)) return {};
  for (const Ref<STAttrFixedPointWrap>& attr : row->Attr()) {
    // The first AtkBase entry decides; further ones in the row aren't added. A row without one
    // gives zero, just as a missing row does.
    if (static_cast<EAttrType>(attr->Type()) == EAttrType::AtkBase) return attr->Value();
  }
  return {};
}

}  // namespace zarn

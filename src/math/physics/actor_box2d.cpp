/*
 * Keeps a box in two places: in the engine's collider and, once initAndRefresh has added it, in
 * the fixed-point world. UpdatePosAndSize writes the engine's side each time and the other only
 * while the box is in that world; GetCenterAndSize chooses its source by PhysicsType. The kind of
 * debug drawing is shared by all boxes, and an event tells of its change.
 */
#include "math/physics/actor_box2d.h"

#include "engine/scene/game_object.h"
#include "math/physics/layer_helper.h"
#include "math/physics/physics_utility.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

using LayerMask = LayerHelper::LayerMaskEx;
using ObjectLayer = LayerHelper::ObjectLayer;

void ActorBox2D::Awake() {
  if (render) NamedObject::Destroy(&render->gameObject());
}

void ActorBox2D::initAndRefresh(Fp2 pos, Fp2 size, Fp angle, int32_t layer, int32_t bodyType, int32_t debugLogId) {
  FSP_TRACK(936, pos, size, angle, layer, debugLogId);
  // A box that is already in the world stays as it is; later changes go through UpdatePosAndSize.
  if (PhysicsUtility::PhysicsType == 0 || isInWorld()) return;
  const auto ownLayer = static_cast<ObjectLayer>(layer);
  // Attacks and targets name each other's layer, and a box on another layer gets an empty mask.
  // The layer is also used as a bit number below, so it must lie between 0 and 31.
  const int32_t collidesWith = ownLayer == ObjectLayer::BehitBox ? LayerMask::HitBox
                               : ownLayer == ObjectLayer::HitBox ? LayerMask::BehitBox
                                                                 : LayerMask();
  AddToWorld(PhysicsUtility::B2Physics2D, pos, size, angle, static_cast<Corvex::Dynamics::BodyType>(bodyType), 1u << layer,
             static_cast<uint32_t>(collidesWith));
}

void ActorBox2D::UpdatePosAndSize(Fp2 pos, Fp2 size, Fp angle) {
  FSP_TRACK(938, pos, size, angle);
  transform().SetPosition(PvpDefine::GetVec2Safe(pos));
  transform().SetRotation(Quaternion::AroundZ(PvpDefine::GetFloatSafe(angle)));
  boxCollider()->SetSize(PvpDefine::GetVec2Safe(size));
  if (!isInWorld()) return;
  SetSize(size);
  SetB2Transform(pos, angle);
}

void ActorBox2D::GetCenterAndSize(Fp2& center, Fp2& size) const {
  FSP_TRACK(932);
  if (PhysicsUtility::PhysicsType != 0) {
    center = GetB2Transform().Position;
    size = _size;
  } else {
    center = PvpDefine::GetFp2Safe(transform().position().XY());
    size = PvpDefine::GetFp2Safe(boxCollider()->size());
  }
}

void ActorBox2D::SetBox2DActive(bool active) {
  FSP_TRACK(933, active);
  SetEnabled(active);
}

void ActorBox2D::SetActive(bool active) { gameObject().SetActive(active); }

void ActorBox2D::SetDebugDrawType(DebugDrawObjectType type) {
  // Stored before the event is raised, so that listeners who ask DebugDrawType get the new value.
  s_debugDrawType = type;
  OnDebugDrawChangeCallEvent.Raise();
}

Vector4 ActorBox2D::GetColor() const {
  FSP_TRACK(937);
  return ColorOf(gameObject().layer);
}

Vector4 ActorBox2D::ColorOf(int32_t layer) {
  // Scales 255 to 1: an alpha of 105 becomes about 0.41.
  const auto color = [](float r, float g, float b, float a) { return Vector4(r, g, b, a) * (1.0f / 255); };
  switch (static_cast<ObjectLayer>(layer)) {
    case ObjectLayer::HitBox: return color(255, 0, 0, 105);
    case ObjectLayer::BehitBox: return color(50, 195, 50, 100);
    case ObjectLayer::Bounds: return color(121, 85, 72, 127);
    default: return color(158, 158, 158, 127);
  }
}

}  // namespace zarn

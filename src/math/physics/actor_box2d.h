#pragma once

#include "engine/core/event.h"
#include "engine/physics2d/collider2d.h"
#include "math/physics/b2_collider2d.h"

namespace zarn {

// The box of an attack, or of what an attack can hit. It stands in the engine's physics, and in online battles
// in the fixed-point world as well.
class ActorBox2D : public CorvexPhysics::Hybrid::B2BoxCollider2D {
 public:
  enum class DebugDrawObjectType : int32_t { None = 0, HitBox = 1, BeHitBox = 2, RayCast = 4, BoxCast = 8, All = -1 };

  Ptr<Component> render;           // shows the box to authors only

  HIDDEN void Awake() override;

  // Into the fixed-point world, if the scene has one. Attacks only touch what they can hit, and each other way.
  void initAndRefresh(Fp2 pos, Fp2 size, Fp angle, int32_t layer, int32_t bodyType, int32_t debugLogId);
  void UpdatePosAndSize(Fp2 pos, Fp2 size, Fp angle);
  void GetCenterAndSize(Fp2& center, Fp2& size) const;
  void SetBox2DActive(bool active);  // in the fixed-point world
  void SetActive(bool active);       // the whole object

  PROPERTY static DebugDrawObjectType DebugDrawType() { return s_debugDrawType; }
  static void SetDebugDrawType(DebugDrawObjectType type);
  static inline Event<> OnDebugDrawChangeCallEvent;
  Vector4 GetColor() const;
  static Vector4 ColorOf(int32_t layer);  // each part from 0 to 1

  PROPERTY Ptr<BoxCollider2D> boxCollider() const { return GetComponent<BoxCollider2D>(); }  // the engine's

 private:
  static inline DebugDrawObjectType s_debugDrawType = DebugDrawObjectType::None;
};

}  // namespace zarn

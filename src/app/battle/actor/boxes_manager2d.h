#pragma once

#include <array>

#include "app/battle/fwd.h"
#include "engine/core/list.h"
#include "framework/core/singleton_behaviour.h"
#include "math/physics/actor_box2d.h"
#include "math/physics/raycast_hit2d_warp.h"

namespace zarn {

// Makes the attack boxes of a scene and keeps those that are idle.
class BoxesManager2D : public Moxa::ShortTermSingleton<BoxesManager2D> {
 public:
  using QueryCallback = Delegate<bool(Ptr<Collider2D>)>;
  using RaycastCallback = Delegate<bool(Ptr<ActorBox2D>, RaycastHit2DWarp)>;

  Ptr<HitBox> hitBoxTemplate;
  UNSAVED List<Ptr<HitBox>> m_hitBoxPool;
  UNSAVED List<Ptr<ActorBox2D>> m_allBoxes;

  Ptr<HitBox> AcquireBox(int32_t layer);
  void RecycleBox(Ptr<HitBox> box);
  void PreCreateBox(int32_t count);
  static constexpr int32_t OnlineCount = 100;  // made ahead by each device of a fight
  void ClearAllBox();
  PROPERTY ActorBox2D::DebugDrawObjectType DebugDrawType() const { return ActorBox2D::DebugDrawType(); }
  void SetDebugDrawType(ActorBox2D::DebugDrawObjectType type) { ActorBox2D::SetDebugDrawType(type); }
  // The nearest box on the way that the callback accepts. Without one, any.
  Ptr<ActorBox2D> RayCast(float x, float y, float dirX, float dirY, int32_t layer, float distance,
                          RaycastCallback callback = {});
  Ptr<Collider2D> Query(Fp2 position, Fp2 size, Fp angle, QueryCallback callback, int32_t layerMask);

  HIDDEN void Awake() override;
  HIDDEN void OnDestroy() override;

 private:
  static constexpr size_t mostResults = 128;

  Ptr<HitBox> NewBox();

  std::array<RaycastHit2DWarp, mostResults> rayCastCache;
  std::array<Ptr<Component>, mostResults> resultCache;
};

}  // namespace zarn

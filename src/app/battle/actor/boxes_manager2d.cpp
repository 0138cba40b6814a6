#include "app/battle/actor/boxes_manager2d.h"

#include "app/battle/not_built.h"

namespace zarn {

Ptr<HitBox> BoxesManager2D::AcquireBox(int32_t) { ThrowNotBuilt("BoxesManager2D.AcquireBox"); }
void BoxesManager2D::RecycleBox(Ptr<HitBox>) { ThrowNotBuilt("BoxesManager2D.RecycleBox"); }
void BoxesManager2D::PreCreateBox(int32_t) { ThrowNotBuilt("BoxesManager2D.PreCreateBox"); }
void BoxesManager2D::ClearAllBox() { NOT_BUILT("BoxesManager2D.ClearAllBox"); }
Ptr<ActorBox2D> BoxesManager2D::RayCast(float, float, float, float, int32_t, float, RaycastCallback) {
  ThrowNotBuilt("BoxesManager2D.RayCast");
}
Ptr<Collider2D> BoxesManager2D::Query(Fp2, Fp2, Fp, QueryCallback, int32_t) {
  NOT_BUILT("BoxesManager2D.Query");
  return {};
}
void BoxesManager2D::Awake() { ThrowNotBuilt("BoxesManager2D.Awake"); }
void BoxesManager2D::OnDestroy() { NOT_BUILT("BoxesManager2D.OnDestroy"); }

}  // namespace zarn

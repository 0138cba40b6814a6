#include "app/battle/actor/boxes_manager2d.h"

#include <array>

#include "app/battle/actor/hit_box.h"
#include "math/physics/physics_utility.h"

namespace zarn {
namespace {

constexpr size_t mostResults = 32;

}  // namespace

Ptr<HitBox> BoxesManager2D::AcquireBox(int32_t layer) {
  if (m_hitBoxPool.empty()) PreCreateBox(1);
  const Ptr<HitBox> box = m_hitBoxPool.back();
  m_hitBoxPool.pop_back();
  box->gameObject().layer = layer;
  return box;
}

void BoxesManager2D::RecycleBox(Ptr<HitBox> box) {
  if (box && !m_hitBoxPool.Contains(box)) m_hitBoxPool.push_back(box);
}

void BoxesManager2D::PreCreateBox(int32_t count) {
  for (int32_t i = 0; i < count; ++i) {
    const Ptr<GameObject> object = hitBoxTemplate
                                       ? NamedObject::Instantiate(&hitBoxTemplate->gameObject(), &transform())
                                       : GameObject::Create("HitBox", &transform());
    object->SetActive(false);
    object->GetOrAddComponent<BoxCollider2D>()->isTrigger = true;
    const Ptr<HitBox> box = object->GetOrAddComponent<HitBox>();
    m_hitBoxPool.push_back(box);
    m_allBoxes.push_back(box);
  }
}

void BoxesManager2D::ClearAllBox() {
  for (const Ptr<ActorBox2D>& box : m_allBoxes) {
    if (!box) continue;
    box->RemoveFromWorld();
    NamedObject::Destroy(&box->gameObject());
  }
  m_allBoxes.clear();
  m_hitBoxPool.clear();
}

Ptr<ActorBox2D> BoxesManager2D::RayCast(float x, float y, float dirX, float dirY, int32_t layer, float distance,
                                        RaycastCallback callback) {
  std::array<RaycastHit2DWarp, mostResults> hits;
  const int32_t count = PhysicsUtility::RaycastBehitBox(Fp2(Fp(x), Fp(y)), Fp2(Fp(dirX), Fp(dirY)), hits, Fp(distance),
                                                        1 << layer);
  for (size_t i = 0; i < static_cast<size_t>(count); ++i) {
    const Ptr<ActorBox2D> box = hits[i].collider ? hits[i].collider->GetComponent<ActorBox2D>() : nullptr;
    if (box && (!callback || callback(box, hits[i]))) return box;
  }
  return {};
}

Ptr<Collider2D> BoxesManager2D::Query(Fp2 position, Fp2 size, Fp angle, QueryCallback callback, int32_t layerMask) {
  std::array<Ptr<Component>, mostResults> found;
  const int32_t count = PhysicsUtility::OverlapBoxNonAlloc(position, size, angle, found, layerMask);
  for (size_t i = 0; i < static_cast<size_t>(count); ++i) {
    const Ptr<Collider2D> collider = found[i] ? found[i]->GetComponent<Collider2D>() : nullptr;
    if (collider && (!callback || callback(collider))) return collider;
  }
  return {};
}

void BoxesManager2D::Awake() {
  // Attacks meet bodies, and so does the wind.
  using Layer = LayerHelper::ObjectLayer;
  Physics2D::SetLayersMeet(static_cast<int>(Layer::HitBox), static_cast<int>(Layer::BehitBox));
  Physics2D::SetLayersMeet(static_cast<int>(Layer::Wind), static_cast<int>(Layer::BehitBox));
}

void BoxesManager2D::OnDestroy() {
  ClearAllBox();
  ShortTermSingleton::OnDestroy();
}

}  // namespace zarn

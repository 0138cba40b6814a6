/*
 * Hands out trigger boxes for attacks, takes them back into a pool, and answers ray and overlap
 * queries. NewBox enters a box in m_allBoxes, which lists idle and busy ones alike, while
 * m_hitBoxPool holds those given back. AcquireBox and RecycleBox move a box between use and pool,
 * and ClearAllBox destroys whatever m_allBoxes lists.
 */
#include "app/battle/actor/boxes_manager2d.h"

#include "app/battle/actor/hit_box.h"
#include "math/physics/physics_utility.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

Ptr<HitBox> BoxesManager2D::NewBox() {
  const Ptr<GameObject> object = hitBoxTemplate ? NamedObject::Instantiate(&hitBoxTemplate->gameObject(), &transform())
                                                : GameObject::Create("HitBox", &transform());
  object->GetOrAddComponent<BoxCollider2D>()->isTrigger = true;
  const Ptr<HitBox> box = object->GetOrAddComponent<HitBox>();
  m_allBoxes.push_back(box);
  return box;
}

Ptr<HitBox> BoxesManager2D::AcquireBox(int32_t layer) {
  FSP_TRACK(2706, layer);
  Ptr<HitBox> box;
  if (m_hitBoxPool.empty()) {
    box = NewBox();
  } else {
    box = m_hitBoxPool.back();
    m_hitBoxPool.pop_back();
  }
  box->gameObject().SetActive(true);
  box->gameObject().layer = layer;
  return box;
}

// Give a box back once per AcquireBox: the pool takes it without looking for duplicates, and a box
// listed twice would go to two users.
void BoxesManager2D::RecycleBox(Ptr<HitBox> box) {
  FSP_TRACK(2707, box->EffectiveHitCount, box->UniqueId);
  m_hitBoxPool.push_back(box);
  box->gameObject().SetActive(false);
}

void BoxesManager2D::PreCreateBox(int32_t count) {
  FSP_TRACK(2708, count);
  // Boxes made ahead pass through RecycleBox, so they wait inactive until AcquireBox wakes them.
  for (int32_t i = 0; i < count; ++i) RecycleBox(NewBox());
}

void BoxesManager2D::ClearAllBox() {
  FSP_TRACK(2709);
  // Going by m_allBoxes also reaches boxes that are still in use.
  for (const Ptr<ActorBox2D>& box : m_allBoxes) {
    if (!box) continue;
    box->RemoveFromWorld();
    NamedObject::Destroy(&box->gameObject());
  }
  m_allBoxes.clear();
  m_hitBoxPool.clear();
}

// A hit at the very start of the ray counts only once another one was taken.
Ptr<ActorBox2D> BoxesManager2D::RayCast(float x, float y, float dirX, float dirY, int32_t layer, float distance,
                                        RaycastCallback callback) {
  FSP_TRACK(2710, distance);
  // The layer is an index and becomes a mask here, so layer 3 gives 8. Query takes a finished mask
  // instead.
  const int32_t count = PhysicsUtility::Raycast({x, y}, {dirX, dirY}, {.layerMask = 1 << layer}, rayCastCache, distance);
  // -1 stands for nothing taken yet. With hits at 0.6 and then 0.3 both are taken in turn and the
  // box at 0.3 is returned. A hit that the callback refuses leaves best as it was.
  Fp best = -1;
  Ptr<ActorBox2D> found;
  for (size_t i = 0; i < static_cast<size_t>(count); ++i) {
    const RaycastHit2DWarp hit = rayCastCache[i];
    const bool isNearer = (hit.fraction != Fp::Zero && best < Fp::Zero) || hit.fraction < best;
    if (!isNearer || !hit.collider) continue;
    const Ptr<ActorBox2D> box = hit.collider->GetComponent<ActorBox2D>();
    if (callback && !callback(box, hit)) continue;
    best = hit.fraction;
    found = box;
  }
  return found;
}

Ptr<Collider2D> BoxesManager2D::Query(Fp2 position, Fp2 size, Fp angle, QueryCallback callback, int32_t layerMask) {
  FSP_TRACK(2711, position, size, angle, layerMask);
  const int32_t count = PhysicsUtility::OverlapBoxNonAlloc(position, size, angle, resultCache, layerMask);
  for (size_t i = 0; i < static_cast<size_t>(count); ++i) {
    const Ptr<Collider2D> collider = resultCache[i] ? resultCache[i]->GetComponent<Collider2D>() : nullptr;
    // The first accepted collider in the order of the results wins, whatever its distance.
    if (collider && (!callback || callback(collider))) return collider;
  }
  return {};
}

void BoxesManager2D::Awake() {
  if (hitBoxTemplate) hitBoxTemplate->gameObject().SetActive(false);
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

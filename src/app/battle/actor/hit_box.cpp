#include "app/battle/actor/hit_box.h"

#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/boxes_manager2d.h"
#include "fixed/world/body.h"
#include "math/physics/layer_helper.h"

namespace zarn {
namespace {

constexpr auto bodyType = static_cast<int32_t>(Corvex::Dynamics::BodyType::DynamicBody);

// Whether an attack may land at all. What it does then is decided after the step of the physics.
bool MayMeet(const HitBox& attack, ActorBase& victim) {
  const Ptr<ActorBase> attacker = attack.Attacker;
  if (!attacker || attacker->Faction == victim.Faction) return false;
  return !attacker->ActorBlackList || !attacker->ActorBlackList->HitBlackList.Contains(&victim);
}

void Meet(BehitBox& body, const Component& other) {
  const Ptr<HitBox> attack = other.GetComponent<HitBox>();
  if (!attack || !body.Owner || !MayMeet(*attack, *body.Owner)) return;
  if (body.Owner->BehitBoxMgr) body.Owner->BehitBoxMgr->AddBehitCollision(attack, &body);
}

bool IsWind(const Component& other) {
  return other.gameObject().layer == static_cast<int>(LayerHelper::ObjectLayer::Wind);
}

}  // namespace

void HitBox::Init(Ptr<ActorBase> attacker, const std::string& actionName, Fp2 position, Fp2 size, Fp rotation) {
  Attacker = attacker;
  ActionName = actionName;
  UniqueId = ++s_UniqueIdGen;
  EffectiveHitCount = 0;
  m_HitHistory.clear();
  initAndRefresh(position, size, rotation, gameObject().layer, bodyType, UniqueId);
  UpdatePosAndSize(position, size, rotation);
  SetActive(true);
  SetBox2DActive(true);
}

void HitBox::DisableAndUnref() {
  SetBox2DActive(false);
  SetActive(false);
  Attacker = nullptr;
  Src = {};
  m_HitHistory.clear();
  if (const auto boxes = BoxesManager2D::WeakInstance()) boxes->RecycleBox(this);
}

Vector2 HitBox::CenterPos() const { return transform().position().XY(); }

void BehitBox::Init(Ptr<ActorBase> actor, Fp2 position, Fp2 size, int32_t layer) {
  Owner = actor;
  gameObject().layer = layer;
  initAndRefresh(position, size, Fp::Zero, layer, bodyType, actor->UniqueId);
  UpdatePosAndSize(position, size, Fp::Zero);
}

void BehitBox::OnTriggerEnter2D(Collider2D& other) {
  if (IsWind(other)) OnWindTrigger.Raise(&other, true);
  else Meet(*this, other);
}

void BehitBox::OnTriggerExit2D(Collider2D& other) {
  if (IsWind(other)) OnWindTrigger.Raise(&other, false);
}

void BehitBox::OnTriggerB2Enter2D(B2Collider2D& other) {
  if (IsWind(other)) OnWindTrigger.Raise(&other, true);
  else Meet(*this, other);
}

void BehitBox::OnTriggerB2Exit2D(B2Collider2D& other) {
  if (IsWind(other)) OnWindTrigger.Raise(&other, false);
}

}  // namespace zarn

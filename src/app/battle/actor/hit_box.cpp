/*
 * Holds the boxes actors attack with and the boxes in which they can be hit. A HitBox is set up by
 * Init, remembers its victims while in use, and goes back to the pool through DisableAndUnref. A
 * BehitBox gets the physics callbacks, sorts out wind, turns down attacks that may not land, and
 * passes the rest to its owner's BehitBoxMgr.
 */
#include "app/battle/actor/hit_box.h"

#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/boxes_manager2d.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/hits/hit_refusal.h"
#include "fixed/world/body.h"
#include "math/physics/layer_helper.h"

namespace zarn {

using BodyType = Corvex::Dynamics::BodyType;
using ObjectLayer = LayerHelper::ObjectLayer;

// ---- Attacks

void HitBox::Init(Ptr<ActorBase> attacker, const std::string& actionName, Fp2 position, Fp2 size, Fp rotation) {
  // The attacker must not be null, as its UniqueId is read here. A reused box still carries the
  // state of its last use, so history and count are reset.
  FSP_TRACK(2712, attacker, position, size, rotation);
  Attacker = attacker;
  ActionName = actionName;
  initAndRefresh(position, size, rotation, static_cast<int32_t>(ObjectLayer::HitBox),
                 static_cast<int32_t>(BodyType::KinematicBody), attacker->UniqueId);
  UpdatePosAndSize(position, size, rotation);
  SetActive(true);
  SetBox2DActive(true);
  m_HitHistory.clear();
  EffectiveHitCount = 0;
  // Counts up before assigning, so the first use gets 1 and 0 marks a box that was not yet set up.
  UniqueId = ++s_UniqueIdGen;
}

void HitBox::DisableAndUnref() {
  FSP_TRACK(2713);
  SetActive(false);
  SetBox2DActive(false);
  Attacker = nullptr;
  Src.Conf = nullptr;
  m_HitHistory.clear();
  // Comes last, because the box may be handed out again once the pool has it; by then it must hold
  // no attacker, configuration or history. The manager may already be gone, hence the check.
  if (const auto boxes = BoxesManager2D::WeakInstance()) boxes->RecycleBox(this);
}

void HitBox::AddHistory(Ptr<ActorBase> victim) {
  FSP_TRACK(2714, victim);
  m_HitHistory.push_back(victim);
}

bool HitBox::HasHistory(Ptr<ActorBase> victim) const {
  FSP_TRACK(2715, victim);
  return m_HitHistory.Contains(victim);
}

Vector2 HitBox::CenterPos() const { return transform().position().XY(); }

// ---- What they hit

void BehitBox::Init(Ptr<ActorBase> actor, Fp2 position, Fp2 size, int32_t layer) {
  FSP_TRACK(2716, actor, position, size, layer);
  gameObject().layer = layer;
  Owner = actor;
  initAndRefresh(position, size, Fp::Zero, layer, static_cast<int32_t>(BodyType::DynamicBody), actor->UniqueId);
  UpdatePosAndSize(position, size, Fp::Zero);
}

// Whether an attack may land at all. What it does then is decided after the step of the physics.
void BehitBox::Enter(Component& other) {
  FSP_TRACK(2717);
  if (!Owner) return;
  const auto layer = static_cast<ObjectLayer>(other.gameObject().layer);
  if (layer == ObjectLayer::Wind) return OnWindTrigger.Raise(&other, true);
  const Ptr<HitBox> attack = layer == ObjectLayer::HitBox ? other.GetComponent<HitBox>() : nullptr;
  const Ptr<BattleBase> battle = BattleBase::Cur;
  // These cases end silently: no attack box, an attack without attacker, the owner's own attack,
  // or no battle. The refusals below are reported with a reason instead.
  if (!attack || !attack->Attacker || attack->Attacker == Owner || !battle) return;
  const ActorBase& attacker = *attack->Attacker;
  const auto refuse = [&](HitRefusal why) { RefuseHit(attack->Attacker, Owner, why); };
  // The order decides which reason is reported: an attack from the same faction while the battle
  // holds counts as BattleHolds, not SameFaction.
  if (battle->HoldLogic != BattleHoldLogicLevel::None) return refuse(HitRefusal::BattleHolds);
  if (attacker.Faction == Owner->Faction) return refuse(HitRefusal::SameFaction);
  if (Owner->PVPTreasureBox != 0) return refuse(HitRefusal::TreasureBox);
  if (attacker.ActorBlackList && attacker.ActorBlackList->HitBlackList.Contains(Owner)) return refuse(HitRefusal::Spared);
  Owner->BehitBoxMgr->AddBehitCollision(attack, this);
}

// Just wind cares about leaving; an attack was already passed on or refused when it entered.
void BehitBox::Leave(Component& other) {
  FSP_TRACK(2718);
  if (Owner && static_cast<ObjectLayer>(other.gameObject().layer) == ObjectLayer::Wind) OnWindTrigger.Raise(&other, false);
}

void BehitBox::OnTriggerEnter2D(Collider2D& other) { Enter(other); }

void BehitBox::OnTriggerExit2D(Collider2D& other) { Leave(other); }

void BehitBox::OnTriggerB2Enter2D(B2Collider2D& other) { Enter(other); }

void BehitBox::OnTriggerB2Exit2D(B2Collider2D& other) { Leave(other); }

}  // namespace zarn

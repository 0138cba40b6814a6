/*
 * Keeps the boxes in which an actor can be hit in line with its action, and turns gathered
 * contacts into hits. Init makes sure of the body's box where the owner has a game object, and a
 * refresh places the boxes by the shapes of the action, or the body by the actor's default size.
 * AddBehitCollision only queues contacts; ProcBehitCollisionInFrame later sorts them and takes
 * them one by one through the checks that end in BattleDamage::ActorHitActor. Repeats are held
 * back by the hit box's own history of victims and by records with a time and a count, as
 * ActorBehitHistory keeps them.
 */
#include "app/battle/actor/actor_behit_box_mgr.h"

#include <algorithm>
#include <utility>

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/actor_resource_manager.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/hits/battle_damage.h"
#include "app/battle/hits/hit_refusal.h"
#include "app/battle/hits/repeat_rule.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_skill.h"
#include "config/xlsx_fixed_point/skill_activate.h"
#include "config/xlsx_fixed_point/skill_damage.h"

namespace zarn {
namespace {

using CorvexPhysics::Hybrid::B2Collider2D;

constexpr auto bodyLayer = static_cast<int32_t>(LayerHelper::ObjectLayer::BehitBox);

Fp2 BodyCenter(const ActorBase& actor) { return actor.PositionFp() + Fp2(0, actor.DefaultBehitBoxSize.y * Fp::Point5); }

void Switch(BehitBox& box, bool isOn) {
  // A box already in the wanted state is left alone, so a refresh may call this each time without
  // disturbing the physics. The object and its Box2D side are switched together.
  if (box.gameObject().activeSelf() == isOn) return;
  box.SetActive(isOn);
  box.SetBox2DActive(isOn);
}

// By what hits with the same id count as the same one.
std::pair<Ptr<ActorBase>, std::string> RepeatKey(ActorBase& attacker, const std::string& casterAction,
                                                 PreventHitBoxHitByIdType type) {
  // The broader the type, the less goes into the key, and for Id nothing does. With IdCaster two
  // skills of one player share a key, with IdCasterCasterAction they count apart.
  switch (type) {
    case PreventHitBoxHitByIdType::IdCasterCasterAction: return {attacker.RootCaster(), casterAction};
    case PreventHitBoxHitByIdType::IdCaster: return {attacker.RootCaster(), {}};
    case PreventHitBoxHitByIdType::IdCasterAttackerAction:
      return {attacker.RootCaster(), attacker.ActionMgr->CurrentActionName()};
    case PreventHitBoxHitByIdType::Id: break;
  }
  return {};
}

// Carries the contact to the owner of the touched box without going through ActorHitActor. The
// fields are filled first because the face and the push speed are worked out on the same result.
void TellInteraction(ActorBase& attacker, ActorBase& victim, const BehitCollisionItem& contact) {
  const Ref<ActorHitResult> result = ActorHitResult::New();
  result->Reset();
  result->Attacker = &attacker;
  result->Target = &victim;
  result->HitData = contact.HBox->Src.Conf;
  result->AttackBox = contact.HBox;
  result->BehitBox = contact.BHBox;
  BattleDamage::calcAttackFace(*result);
  BattleDamage::calcPushSpeed(*result);
  contact.BHBox->Owner->NotifyInteract(result);
  result->Recycle();
}

// By what a hit is priced
struct DamageInputs {
  Ref<SkillActivateFixedPointWrap> activate;
  Ref<SkillDamageFixedPointWrap> damage;
  Fp scale = 1;
};

// A bullet is priced by the action it runs itself, a player by the caster's action. For an
// attacker that is neither, both rows stay unset and the scale stays 1.
DamageInputs InputsOf(ActorBase& attacker, const std::string& casterAction) {
  DamageInputs inputs;
  const auto priceOf = [&](const std::string& action) {
    XlsxFixedPoint::Xlsx::SkillDamageFixedPoint().TryGet(static_cast<uint32_t>(attacker.BaseID()), action, inputs.damage);
  };
  if (const Ptr<BulletObj> bullet = attacker.AsBullet()) {
    priceOf(bullet->ActionMgr->CurrentActionName());
    inputs.activate = bullet->Ssss.SkillActivate;
    inputs.scale = bullet->DamageScale;
    // The change is added to 1 before it multiplies: a DamageScale of 2 with a change of 0.25
    // gives 2 * 1.25 = 2.5.
    if (bullet->BuffMgr) inputs.scale *= Fp::One + bullet->BuffMgr->BuffAttr.BulletDamageScaleRChange;
  } else if (const Ptr<PlayerObj> player = attacker.AsPlayer()) {
    priceOf(casterAction);
    if (const Ptr<PlayerSkill> skill = player->LastSkill()) inputs.activate = skill->SkillActivate;
  }
  return inputs;
}

}  // namespace

ActorBehitBoxMgr::ActorBehitBoxMgr(Ptr<ActorBase> owner) : Owner(owner) { FSP_TRACK(194, owner); }

void ActorBehitBoxMgr::Init() {
  FSP_TRACK(195);
  // Boxes from an earlier Init are kept and only placed anew. Contacts still queued from before
  // are dropped below, so they can't hit an actor that starts afresh.
  if (BehitBoxList.empty()) tryCreateBox(1);
  RefreshHitBoxs();
  m_ListCollisionInCurFrame.clear();
}

// Tops the list up to count and never shortens it. Index is set before the push, so it equals the
// box's place in the list, and the body keeps 0.
void ActorBehitBoxMgr::tryCreateBox(int32_t count) {
  FSP_TRACK(197, count);
  const Ptr<GameObject> object = Owner->gameObject();
  if (!object) return;  // who isn't seen has no place in the engine's physics
  if (!m_folder) m_folder = object->transform().Find("BehitBoxs");
  if (!m_folder) m_folder = &GameObject::Create("BehitBoxs", &object->transform())->transform();
  while (BehitBoxList.Count() < count) {
    const Ptr<BehitBox> box = ActorResourceManager::Instance()->CreateStandaloneBehitBox();
    box->transform().SetParent(m_folder, false);
    box->Index = BehitBoxList.Count();
    box->Init(Owner, BodyCenter(*Owner), Owner->DefaultBehitBoxSize, bodyLayer);
    BehitBoxList.push_back(box);
  }
}

void ActorBehitBoxMgr::RefreshHitBoxs() {
  FSP_TRACK(198);
  if (!Owner || !Owner->ActionMgr) return;
  refreshBox0();
  refreshExtraBoxs();
}

void ActorBehitBoxMgr::refreshBox0() {
  FSP_TRACK(199);
  if (BehitBoxList.empty()) return;
  BehitBox& body = *BehitBoxList[0];
  // While the body is off it isn't moved either. Once enabled again, it is switched on and placed
  // within the same refresh.
  Switch(body, m_behitBoxEnabled);
  if (!m_behitBoxEnabled) return;
  if (const Ptr<ActionBehitBox> shape = Owner->ActionMgr->Attr.OverrideBehitBoxs[0]) PlaceAs(body, *shape);
  else body.UpdatePosAndSize(BodyCenter(*Owner), Owner->DefaultBehitBoxSize, Fp::Zero);
}

void ActorBehitBoxMgr::refreshExtraBoxs() {
  FSP_TRACK(200);
  const auto& shapes = Owner->ActionMgr->Attr.OverrideBehitBoxs;
  // Shapes are counted up to the first empty slot: with A, B and then an empty slot, wanted is 2,
  // and box 1 is made if it is missing.
  const auto gap = std::find_if(shapes.begin(), shapes.end(), [](const auto& shape) { return !shape; });
  const auto wanted = static_cast<int32_t>(gap - shapes.begin());
  if (BehitBoxList.Count() < wanted) tryCreateBox(wanted);
  // Starts at 1 because refreshBox0 sees to the body. The size is read again, as tryCreateBox
  // makes nothing for an owner without a game object. A box whose slot is empty is switched off
  // but kept for a later action.
  for (size_t i = 1; i < std::min(BehitBoxList.size(), shapes.size()); ++i) {
    Switch(*BehitBoxList[i], static_cast<bool>(shapes[i]));
    if (shapes[i]) PlaceAs(*BehitBoxList[i], *shapes[i]);
  }
}

// The corners are in the actor's own space. With a scale of 2, corners (0,0) and (1,2) become
// (0,0) and (2,4), so the size is (2,4) and the centre (1,2) is what gets transformed to global
// space.
void ActorBehitBoxMgr::PlaceAs(BehitBox& box, const ActionBehitBox& shape) {
  const Fp2 scale(Owner->ActorSettings->Scale), min = shape.Box->Min * scale, max = shape.Box->Max * scale;
  box.UpdatePosAndSize(Owner->TransformPointToGlobal((min + max) * Fp2(Fp::Point5)), max - min, Fp::Zero);
}

void ActorBehitBoxMgr::SetEnableBoxs(bool enabled) {
  FSP_TRACK(196, enabled);
  m_behitBoxEnabled = enabled;
}

// The flag set by SetEnableBoxs isn't touched, so a later refresh may switch boxes on again.
void ActorBehitBoxMgr::DisableAll() {
  FSP_TRACK(201);
  for (const Ptr<BehitBox>& box : BehitBoxList) {
    if (box) Switch(*box, false);
  }
}

void ActorBehitBoxMgr::KeepOnlyBody() {
  // The object is destroyed before its entry is popped, since the entry is the way to reach it.
  // The loop stops at one box, the body.
  for (; BehitBoxList.Count() > 1; BehitBoxList.pop_back())
    B2Collider2D::DestroyWithBoxes(&BehitBoxList.back()->gameObject());
}

Ptr<BehitBox> ActorBehitBoxMgr::GetFirstBehitBox() const {
  FSP_TRACK(205);
  return BehitBoxList.empty() ? nullptr : BehitBoxList.front();
}

// The id is noted now because the box may serve another attack by the time the queue is worked
// off; procOneBehitCol compares the two. hitBox is read here, so it must not be null.
void ActorBehitBoxMgr::AddBehitCollision(Ptr<HitBox> hitBox, Ptr<BehitBox> behitBox) {
  FSP_TRACK(202);
  m_ListCollisionInCurFrame.push_back({.BHBox = behitBox, .HBox = hitBox, .HitBoxId = hitBox->UniqueId});
}

void ActorBehitBoxMgr::ProcBehitCollisionInFrame(Fp) {
  if (m_ListCollisionInCurFrame.empty()) return;
  sortBehitCollisions();
  // A hit may end its victim and start it anew, which empties the list.
  for (size_t i = 0; i < m_ListCollisionInCurFrame.size(); ++i) {
    // The contact is passed as a copy, because a reference into the list would dangle if the hit
    // emptied it. The loop goes by index and reads the size each turn for the same reason.
    procOneBehitCol(BehitCollisionItem(m_ListCollisionInCurFrame[i]));
  }
  m_ListCollisionInCurFrame.clear();
}

// The body first. Which of two contacts of the same box comes first is part of a battle's state, so the steps of
// the sorting must stay as they are.
void ActorBehitBoxMgr::sortBehitCollisions() {
  FSP_TRACK(203);
  List<BehitCollisionItem>& contacts = m_ListCollisionInCurFrame;
  // Contacts without a box go first, as the comparison below reads Index from both sides.
  std::erase_if(contacts, [](const BehitCollisionItem& contact) { return !contact.BHBox; });
  for (size_t i = 0; i + 1 < contacts.size(); ++i) {
    for (size_t j = i + 1; j < contacts.size(); ++j) {
      // Contacts on boxes 2a, 2b, 0 end as 0, 2b, 2a, because the exchange throws 2a to the back.
      // A stable sort would give 0, 2a, 2b and thus another order of hits.
      if (contacts[j].BHBox->Index < contacts[i].BHBox->Index) std::swap(contacts[i], contacts[j]);
    }
  }
}

void ActorBehitBoxMgr::procOneBehitCol(const BehitCollisionItem& contact) {
  FSP_TRACK(204);
  const Ptr<HitBox> box = contact.HBox;
  const Ptr<ActorBase> attacker = box ? box->Attacker : nullptr, victim = Owner;
  const auto refuse = [&](HitRefusal why) { RefuseHit(attacker, victim, why); };
  // The attack may have ended since, and its box may serve another one.
  if (!box || !contact.BHBox || box->UniqueId != contact.HitBoxId) return refuse(HitRefusal::AttackIsOver);
  const Ref<ActionHitData> hit = box->Src.Conf;
  if (!hit || !attacker || !attacker->ActionMgr || !contact.BHBox->Owner) return refuse(HitRefusal::AttackIsOver);
  if (box->HasHistory(victim)) return refuse(HitRefusal::AlreadyHit);
  // Noted before the tags and limits are checked, so a contact refused further down still counts
  // as this box's try at the victim.
  box->AddHistory(victim);
  if (victim->TagMgr) {
    const auto hasTag = [&](const std::string& tag) { return victim->TagMgr->HasTag(tag); };
    if (std::any_of(hit->ExcludeTags.begin(), hit->ExcludeTags.end(), hasTag)) return refuse(HitRefusal::ExcludedTag);
    if (hasTag("InteractOnly")) {
      // Refused as a hit, yet still passed on as an interaction.
      refuse(HitRefusal::InteractOnly);
      return TellInteraction(*attacker, *victim, contact);
    }
  }

  const Ptr<BulletObj> bullet = attacker->AsBullet();
  // A bullet brings the name of the caster's action along, since its own ActionMgr runs an action
  // of the bullet.
  const std::string casterAction = bullet ? bullet->Ssss.CasterAction : attacker->ActionMgr->CurrentActionName();
  const Ptr<GameActionLogic> action = attacker->ActionMgr->CurrentAction;
  if (!attacker->ActorBehitHistory) return refuse(HitRefusal::AttackIsOver);
  // With a limit of 3, counts of 0, 1 and 2 let a hit through and the fourth is refused. The count
  // belongs to the attacker, so it adds up over different victims.
  if (action && attacker->ActorBehitHistory->HitCountInAction >= action->ActionMaxHitCount)
    return refuse(HitRefusal::EnoughInAction);

  const auto [keyAttacker, keyAction] = RepeatKey(*attacker, casterAction, hit->PreventHitBySameBoxType);
  const RepeatRule rule(victim, hit, keyAttacker, keyAction);
  if (!rule.MayLand()) return refuse(HitRefusal::TooSoonAgain);

  const DamageInputs inputs = InputsOf(*attacker, casterAction);
  // A hit that is turned down here uses up neither the count of the action nor the repeat rule.
  if (!BattleDamage::ActorHitActor(attacker, victim, hit, box, contact.BHBox, inputs.activate, inputs.damage,
                                   inputs.scale)) {
    return;
  }
  ++attacker->ActorBehitHistory->HitCountInAction;
  rule.Remember(attacker->RootCaster());
}

void ActorBehitBoxMgr::OnDrawGizmos() { FSP_TRACK(206); }

void ActorBlackList::ClearAll() {
  FSP_TRACK(212);
  HitBlackList.clear();
}

bool ActorBehitHistory::CheckCanHit(Ptr<ActorBase> attacker, const std::string& attackerAction,
                                    const std::string& id) const {
  FSP_TRACK(211);
  for (const BehitRecWTime& rec : m_list) {
    // An action left empty on either side fits any action.
    const bool isAction = attackerAction.empty() || rec.AttackerAction.empty() || rec.AttackerAction == attackerAction;
    // The first record that fits decides. With a limit of 2, one hit taken gives 1 < 2 and the
    // next may land; after the second, 2 < 2 refuses until the record runs out.
    if (rec.Attacker == attacker && rec.Id == id && isAction) return rec.BehitTimes < rec.MaxBehitTimes;
  }
  return true;
}

void ActorBehitHistory::AddBehitIdRec(Ptr<ActorBase> attacker, const std::string& attackerAction, const std::string& id,
                                      Fp time, int32_t maxTimes) {
  FSP_TRACK(209, time, maxTimes);
  for (BehitRecWTime& rec : m_list) {
    if (rec.Id != id || rec.AttackerAction != attackerAction) continue;
    // Only the count rises. Time and limit stay those of the first hit, so further hits don't
    // prolong the wait.
    ++rec.BehitTimes;
    return;
  }
  m_list.push_back({attacker, attackerAction, id, time, 1, maxTimes});
}

void ActorBehitHistory::DoUpdate(Fp dt) {
  FSP_TRACK(208, dt);
  for (BehitRecWTime& rec : m_list) {
    if (rec.Time >= Fp::Zero) rec.Time -= dt;
  }
  // A record of 0.5 with steps of 0.25 reaches 0 in the second step and goes at once, after which
  // CheckCanHit no longer finds it.
  std::erase_if(m_list, [](const BehitRecWTime& rec) { return rec.Time <= Fp::Zero; });
}

bool ActorBehitHistory::DeleteById(const std::string& id) {
  FSP_TRACK(210);
  return std::erase_if(m_list, [&](const BehitRecWTime& rec) { return rec.Id == id; }) > 0;
}

void ActorBehitHistory::Clear() {
  FSP_TRACK(207);
  m_list.clear();
  // DeleteById leaves this count alone; a full clear takes it back to 0 along with the records.
  HitCountInAction = 0;
}

}  // namespace zarn

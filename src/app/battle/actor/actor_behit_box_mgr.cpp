#include "app/battle/actor/actor_behit_box_mgr.h"

#include <algorithm>
#include <utility>

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_hit_hooks.h"
#include "app/battle/actor/actor_resource_manager.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/actor/hit_box.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

constexpr auto bodyLayer = static_cast<int32_t>(LayerHelper::ObjectLayer::BehitBox);

Fp2 BodyCenter(const ActorBase& actor) {
  return actor.PositionFp() + Fp2(0, actor.DefaultBehitBoxSize.y * Fp::Point5);
}

void Switch(BehitBox& box, bool isOn) {
  if (box.gameObject().activeSelf() == isOn) return;
  box.SetActive(isOn);
  box.SetBox2DActive(isOn);
}

void PlaceAs(BehitBox& box, ActorBase& actor, const LogicBoxProto& shape) {
  const Fp2 scale(actor.Scale());
  box.UpdatePosAndSize(actor.TransformPointToGlobal((shape.Min + shape.Max) * Fp2(Fp::Point5) * scale),
                       (shape.Max - shape.Min) * scale, Fp::Zero);
}

void AddBoxes(ActorBehitBoxMgr& mgr, size_t wanted) {
  if (mgr.BehitBoxList.size() >= wanted || !mgr.Owner->gameObject()) return;
  if (!mgr.m_folder) {
    mgr.m_folder = &GameObject::Create("BehitBoxs", &mgr.Owner->gameObject()->transform())->transform();
  }
  while (mgr.BehitBoxList.size() < wanted) {
    const Ptr<BehitBox> box = ActorResourceManager::Instance()->CreateStandaloneBehitBox();
    box->transform().SetParent(mgr.m_folder, false);
    box->Index = mgr.BehitBoxList.Count();
    box->Init(mgr.Owner, BodyCenter(*mgr.Owner), mgr.Owner->DefaultBehitBoxSize, bodyLayer);
    mgr.BehitBoxList.push_back(box);
  }
}

// By what hits with the same id count as the same one.
struct RepeatKey {
  Ptr<ActorBase> attacker;
  std::string action;
};

RepeatKey KeyOf(ActorBase& attacker, PreventHitBoxHitByIdType type) {
  if (type == PreventHitBoxHitByIdType::Id) return {};
  if (type == PreventHitBoxHitByIdType::IdCaster) return {attacker.RootCaster(), {}};
  const Ptr<BulletObj> bullet = attacker.AsBullet();
  const bool isOfCaster = bullet && type == PreventHitBoxHitByIdType::IdCasterCasterAction;
  return {attacker.RootCaster(), isOfCaster ? bullet->Ssss.CasterAction : attacker.ActionMgr->CurrentActionName()};
}

bool HasOneOf(const ActorBase& actor, const List<std::string>& tags) {
  return std::any_of(tags.begin(), tags.end(), [&](const std::string& tag) { return actor.TagMgr->HasTag(tag); });
}

// How many more hits the attacker's action may land.
bool IsUsedUp(const ActorBase& attacker) {
  const Ptr<GameActionLogic> action = attacker.ActionMgr->CurrentAction;
  return action && attacker.ActorBehitHistory->HitCountInAction >= action->ActionMaxHitCount;
}

void ProcessContact(ActorBase& victim, const BehitCollisionItem& contact) {
  const Ptr<HitBox> attack = contact.HBox;
  // The attack may have ended since, and its box may serve another one.
  if (!attack || !contact.BHBox || attack->UniqueId != contact.HitBoxId || !attack->Attacker) return;
  const Ref<ActionHitData> hit = attack->Src.Conf;
  const Ptr<ActorBase> attacker = attack->Attacker;
  if (!hit || !attacker->ActionMgr || !attacker->ActorBehitHistory || attack->HasHistory(&victim)) return;
  attack->AddHistory(&victim);
  if (HasOneOf(victim, hit->ExcludeTags) || IsUsedUp(*attacker)) return;

  const bool isLimited = hit->PreventHitBySameBoxIdDuration > Fp::Zero && !hit->Id.empty() && victim.ActorBehitHistory;
  const RepeatKey key = isLimited ? KeyOf(*attacker, hit->PreventHitBySameBoxType) : RepeatKey();
  if (isLimited && !victim.ActorBehitHistory->CheckCanHit(key.attacker, key.action, hit->Id)) return;
  if (!ActorHitHooks::Land || !ActorHitHooks::Land(attacker, &victim, attack, contact.BHBox)) return;

  ++attacker->ActorBehitHistory->HitCountInAction;
  if (!isLimited) return;
  const ActionContextScope context(attacker->RootCaster());
  const int32_t most = hit->PreventHitBySameBoxIdMaxTimesEx.Evaluate();
  victim.ActorBehitHistory->AddBehitIdRec(key.attacker, key.action, hit->Id, hit->PreventHitBySameBoxIdDuration, most);
}

}  // namespace

void ActorBehitBoxMgr::Init() {
  if (BehitBoxList.empty()) AddBoxes(*this, 1);
  m_ListCollisionInCurFrame.clear();
  RefreshHitBoxs();
}

void ActorBehitBoxMgr::RefreshHitBoxs() {
  if (!Owner || !Owner->ActionMgr || BehitBoxList.empty()) return;
  const auto& replaced = Owner->ActionMgr->Attr.OverrideBehitBoxs;
  size_t wanted = 1;
  while (wanted < replaced.size() && replaced[wanted]) ++wanted;
  AddBoxes(*this, wanted);

  for (size_t i = 0; i < BehitBoxList.size(); ++i) {
    const Ptr<ActionBehitBox> override = i < replaced.size() ? replaced[i] : nullptr;
    const bool isOn = i == 0 ? m_behitBoxEnabled : static_cast<bool>(override);
    Switch(*BehitBoxList[i], isOn);
    if (!isOn) continue;
    if (override) PlaceAs(*BehitBoxList[i], *Owner, *override->Box);
    else BehitBoxList[i]->UpdatePosAndSize(BodyCenter(*Owner), Owner->DefaultBehitBoxSize, Fp::Zero);
  }
}

void ActorBehitBoxMgr::SetEnableBoxs(bool enabled) { m_behitBoxEnabled = enabled; }

void ActorBehitBoxMgr::DisableAll() {
  for (const Ptr<BehitBox>& box : BehitBoxList) {
    if (box) Switch(*box, false);
  }
}

Ptr<BehitBox> ActorBehitBoxMgr::GetFirstBehitBox() const {
  return BehitBoxList.empty() ? nullptr : BehitBoxList.front();
}

void ActorBehitBoxMgr::AddBehitCollision(Ptr<HitBox> hitBox, Ptr<BehitBox> behitBox) {
  m_ListCollisionInCurFrame.push_back({.BHBox = behitBox, .HBox = hitBox, .HitBoxId = hitBox->UniqueId});
}

void ActorBehitBoxMgr::ProcBehitCollisionInFrame(Fp) {
  if (m_ListCollisionInCurFrame.empty()) return;
  // A hit may start attacks and end actors, so the list is free again before the first one lands.
  List<BehitCollisionItem> contacts = std::exchange(m_ListCollisionInCurFrame, {});
  std::stable_sort(contacts.begin(), contacts.end(), [](const BehitCollisionItem& a, const BehitCollisionItem& b) {
    return a.BHBox->Index < b.BHBox->Index;
  });
  for (const BehitCollisionItem& contact : contacts) ProcessContact(*Owner, contact);
}

void ActorBehitBoxMgr::OnDrawGizmos() {}

bool ActorBehitHistory::CheckCanHit(Ptr<ActorBase> attacker, const std::string& attackerAction,
                                    const std::string& id) const {
  FSP_TRACK(211);
  for (const BehitRecWTime& rec : m_list) {
    const bool isAction = attackerAction.empty() || rec.AttackerAction.empty() || rec.AttackerAction == attackerAction;
    if (rec.Attacker == attacker && rec.Id == id && isAction) return rec.BehitTimes < rec.MaxBehitTimes;
  }
  return true;
}

void ActorBehitHistory::AddBehitIdRec(Ptr<ActorBase> attacker, const std::string& attackerAction,
                                      const std::string& id, Fp time, int32_t maxTimes) {
  FSP_TRACK(209, time, maxTimes);
  for (BehitRecWTime& rec : m_list) {
    if (rec.Attacker != attacker || rec.Id != id || rec.AttackerAction != attackerAction) continue;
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
  std::erase_if(m_list, [](const BehitRecWTime& rec) { return rec.Time <= Fp::Zero; });
}

bool ActorBehitHistory::DeleteById(const std::string& id) {
  FSP_TRACK(210);
  return std::erase_if(m_list, [&](const BehitRecWTime& rec) { return rec.Id == id; }) > 0;
}

void ActorBehitHistory::Clear() {
  FSP_TRACK(207);
  m_list.clear();
  HitCountInAction = 0;
}

}  // namespace zarn

/*
 * Lets a player use objects nearby and decides which one is in focus. Objects register with
 * InteractableObjMgr when enabled and leave its list when destroyed, so disabled ones can still be
 * found by name and switched on again. GetNearestObj picks the best candidate and, if asked to
 * notify, passes it to setFocus, which drives the prompts and focus events. A use goes through
 * OnInteract, which checks the interval on the fight's clock before it raises the event.
 */
#include "app/battle/map/interactable_obj.h"

#include <cmath>

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_js_object.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/level_script/trigger_region.h"
#include "app/battle/player/player_obj.h"
#include "app/ui/widgets/ui_children_switcher.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

// Standing in for the position of a player who may use nothing, this puts objects at ordinary
// stage positions out of reach without a separate branch in the search.
const Vector2 nowhere{-9999, 9999};
constexpr int32_t selfRevivePick = 3;

bool IsGone(const PlayerObj& player) { return player.Attr->IsHPZero() || player.PVPExit; }

// Whether somebody near death may still use it.
bool HelpsTheDying(const InteractableObj& obj, const PlayerObj& player) {
  return obj.ParamSet->GetI("PickType") == selfRevivePick && player.SelfReviveCount >= 1;
}

}  // namespace

void InteractableObj::OnEnable() {
  // The count starts over each time the object is enabled, but LastInteractTimeStamp stays, so
  // switching it off and on does not shorten the interval.
  InteractTimes = 0;
  if (BattleBase::Cur && BattleBase::Cur->InteractableObjMgr) BattleBase::Cur->InteractableObjMgr->RegObj(this);
  Show(0);
}

void InteractableObj::Show(int32_t state) {
  if (Switcher) Switcher->SetState(state);
}

void InteractableObj::OnDisable() {
  // This also applies to objects hidden by DeactivateAllInteractables: with DestroyOnDisable set
  // they don't come back.
  if (DestroyOnDisable) GameObject::Destroy(&gameObject());
}

void InteractableObj::OnDestroy() {
  if (BattleBase::Cur && BattleBase::Cur->InteractableObjMgr) BattleBase::Cur->InteractableObjMgr->UnregObj(this);
}

void InteractableObj::OnPlayerFocus() {
  Show(1);
  OnFocusStateChanged.Raise(1);
}

void InteractableObj::OnPlayerUnfocus() {
  Show(0);
  OnFocusStateChanged.Raise(0);
}

void InteractableObj::OnInteract(Ptr<PlayerObj>) {
  if (!CanInteract || IsBlockedByInteractInterval()) return;
  ++InteractTimes;
  if (BattleBase::Cur) LastInteractTimeStamp = BattleBase::Cur->FightTime();
  OnInteractEvent.Raise(this);
}

bool InteractableObj::IsBlockedByInteractInterval() const {
  // The end of the interval is already free: after a use at 10 with an interval of 2, 11.9 is
  // blocked and 12 is not.
  return BattleBase::Cur && BattleBase::Cur->FightTime() < LastInteractTimeStamp + InteractInterval;
}

void InteractableObj::SetAutoTrigger(bool autoTrigger) {
  IsAutoTrigger = autoTrigger;
  // If this is already the battle's current object, it is used right away; otherwise only the flag
  // changes.
  if (!autoTrigger || !BattleBase::Cur || BattleBase::Cur->InteractableObj != this) return;
  const Ptr<PlayerObj> player = BattleBase::Cur->PlayerSelf;
  OnInteract(player);
  if (StopPlayerAction && !PvpDefine::PVPModeForbidden("SetAutoTrigger")) player->ActionMgr->ChangeAction("stand");
}

Ptr<ActorBase> InteractableObj::GetCheckTarget() const {
  if (!CheckFace || CheckTargetType != GameUtility::SpecialTargetType::Npc || !BattleBase::Cur) return {};
  const PlayerObjMgr::Actors& found = BattleBase::Cur->PlayerObjMgr->FindPlayersByTag(CheckTargetName);
  return found.empty() ? nullptr : found.front();
}

void InteractableObjInTriggerRegion::OnInteract(Ptr<PlayerObj> player) {
  if (!BattleBase::Cur || IsBlockedByInteractInterval()) return;
  // A player in a passive state is not reported to the region and sets no time here, yet the base
  // class still handles the use. A missing player counts as not passive.
  const bool isPassive = player && player->ActionMgr && ActorDefine::IsPassiveState(player->ActionMgr->CurrentActionType());
  if (!isPassive) {
    // With an interval, this refuses what follows.
    LastInteractTimeStamp = BattleBase::Cur->FightTime();
    if (const auto region = GetComponentInParent<TriggerRegion>()) region->OnInteractObj(this, player);
  }
  InteractableObj::OnInteract(player);
}

void InteractableObjMgr::RegObj(Ptr<InteractableObj> obj) {
  // OnEnable runs again after each reactivation, so the object may already be listed.
  if (!ObjList.Contains(obj)) ObjList.push_back(obj);
}

void InteractableObjMgr::UnregObj(Ptr<InteractableObj> obj) {
  ObjList.Remove(obj);
  m_tempDisactiveObj.Remove(obj);
  if (m_focusObj != obj) return;
  // The focus is cleared before the script hears of it, so a script that asks for the current
  // focus gets null.
  setFocus(nullptr);
  if (BattleBase::Cur && BattleBase::Cur->BattleJs) BattleBase::Cur->BattleJs->JsInteractableObjChange(nullptr);
}

void InteractableObjMgr::setFocus(Ptr<InteractableObj> obj) {
  // An inactive object is refused and the old focus stays as it was.
  if (obj == m_focusObj || (obj && !obj->gameObject().activeSelf())) return;
  if (m_focusObj) m_focusObj->OnPlayerUnfocus();
  m_focusObj = obj;
  if (obj) obj->OnPlayerFocus();
}

// Needs a player. Arenas compare Order first and then only the horizontal distance, so Order 1 at
// 0.9 beats Order 0 at 0.1; elsewhere the squared distance decides. On a tie the object registered
// earlier wins.
Ptr<InteractableObj> InteractableObjMgr::GetNearestObj(Ptr<PlayerObj> player, bool notify) {
  const bool isArena = PvpDefine::IsPVPGameMode();
  const bool isGone = isArena && IsGone(*player);
  nearList.clear();
  Ptr<InteractableObj> best;
  // Starting at 0 means that objects with a negative Order are not chosen in arenas.
  int32_t bestOrder = 0;
  float bestMetric = 999999;
  for (const Ptr<InteractableObj>& obj : ObjList) {
    if (!obj || !obj->isActiveAndEnabled()) continue;
    const bool isOut = isGone || (isArena && player->nearDeath && !HelpsTheDying(*obj, *player));
    const Vector2 from = isOut ? nowhere : player->Position();
    const Vector3 at = obj->transform().position();
    const float dx = std::abs(at.x - from.x), dy = std::abs(at.y - from.y);
    // The near list uses a fixed window of 3 by 2, independent of each object's own pick range, so
    // it can hold objects that cannot be picked yet.
    if (dx <= 3 && dy <= 2) nearList.push_back(obj);
    if (dx > obj->PickExtendX || dy > obj->PickExtendY) continue;
    const float metric = isArena ? dx : dx * dx + dy * dy;
    const bool isBetter =
        isArena ? obj->Order > bestOrder || (obj->Order == bestOrder && metric < bestMetric) : metric < bestMetric;
    if (!isBetter) continue;
    best = obj;
    bestOrder = obj->Order;
    bestMetric = metric;
  }
  if (notify) setFocus(best);
  return best && best->HideInteractableChange ? nullptr : best;
}

Ptr<InteractableObj> InteractableObjMgr::Find(const std::string& name, bool checkActive) const {
  for (const Ptr<InteractableObj>& obj : ObjList) {
    if (obj && obj->GameObjectName() == name && (!checkActive || obj->gameObject().activeSelf())) return obj;
  }
  return {};
}

Ptr<InteractableObj> InteractableObjMgr::Switch(const std::string& name, bool active) {
  // Inactive objects must be found too, or nothing could be switched back on. Among equal names
  // the first registered is taken.
  const Ptr<InteractableObj> obj = Find(name, false);
  if (obj) obj->gameObject().SetActive(active);
  return obj;
}

void InteractableObjMgr::DeactivateAllInteractables() {
  // Going by index with a fresh count stays valid when callbacks of SetActive change ObjList, as
  // UnregObj does.
  for (int i = 0; i < ObjList.Count(); ++i) {
    const Ptr<InteractableObj> obj = ObjList[i];
    if (!obj || !obj->gameObject().activeSelf()) continue;
    // Only objects that were active are remembered, so those already off stay off when
    // ActivateAllInteractables runs.
    if (!m_tempDisactiveObj.Contains(obj)) m_tempDisactiveObj.push_back(obj);
    obj->gameObject().SetActive(false);
  }
}

void InteractableObjMgr::ActivateAllInteractables() {
  while (!m_tempDisactiveObj.empty()) {
    const Ptr<InteractableObj> obj = m_tempDisactiveObj.back();
    // Taken off the list before it is activated, so the loop ends even if callbacks touch the
    // list.
    m_tempDisactiveObj.pop_back();
    if (obj) obj->gameObject().SetActive(true);
  }
}

void InteractableObjMgr::Release() {
  ObjList.clear();
  m_tempDisactiveObj.clear();
  nearList.clear();
  // Drops the focus without setFocus, so no unfocus event is raised and the prompt is left as it
  // is.
  m_focusObj = nullptr;
}

}  // namespace zarn

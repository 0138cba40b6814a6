/*
 * Ties level objects to where the player walks and what the package holds: zones call the battle
 * scripts on entry, and item switches act on their targets when a relevant item changes. Both
 * kinds add their handler in OnEnable and take the same one out in OnDisable. A zone that is done
 * switches off the object of its region, not its own.
 */
#include "app/level/dynamic_map/dm_pickups.h"

#include <algorithm>

#include "app/battle/level_script/bll_container.h"
#include "app/battle/level_script/bll_script_manager.h"
#include "app/battle/level_script/bll_trigger.h"
#include "app/battle/level_script/trigger_region.h"
#include "app/level/guests/grimhold_mode_event.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

using PackageEvent = GamePlay::BattleGrimhold::BattleGrimholdModeEvent;

// None passes both tests and changes nothing. Play does nothing to a target without a BLLTrigger.
void Apply(DMEnableOrPlayByItem::ControlMethod method, GameObject& target) {
  using Method = DMEnableOrPlayByItem::ControlMethod;
  if (method == Method::Enable || method == Method::Disable) target.SetActive(method == Method::Enable);
  if (method != Method::Play) return;
  if (const auto trigger = target.GetComponent<BLLTrigger>())
    BLLContainer::ChangeStatus(*trigger, BLLTriggerStatus::Execute);
}

}  // namespace

// ---- Zones

void DMEnterZone::OnEnable() {
  if (TrigRegion) TrigRegion->OnStateChangedCallBack.Add({this, &DMEnterZone::onTriggerChange});
}
void DMEnterZone::OnDisable() {
  if (TrigRegion) TrigRegion->OnStateChangedCallBack.Remove({this, &DMEnterZone::onTriggerChange});
}
void DMEnterZone::onTriggerChange(bool entered) {
  // Leaving the region is ignored; only coming in counts.
  if (entered) OnEntered();
}
void DMEnterZone::SetZoneActive(bool active) {
  if (TrigRegion) TrigRegion->gameObject().SetActive(active);
}

void DMEnterAddItem::OnLoadDone() {
  // With a limit of 3, a player who has 2 finds the zone on, and one who has 3 finds it off.
  if (TrigRegion) SetZoneActive(PackageItems::CountOf(DMItemId) < MaxItemNumLimit);
}

void DMEnterAddItem::OnEntered() {
  FSP_TRACK(619, MaxItemNumLimit);
  // A limit of 5 with 2 in the package asks for 3 more; with 7 it asks for 0, not -2.
  const int32_t missing = std::max(MaxItemNumLimit - PackageItems::CountOf(DMItemId), 0);  // whoever has more keeps it
  const Json change = Json::Object({{"id", DMItemId}, {"num", missing}, {"autosave", AutoSave ? 1 : 0}});
  BLLScriptManager::Call(nullptr, "BattleMorveAddPackageItem", change.Write());
  SetZoneActive(false);
}

void DMEnterSetTempRebornPoint::OnEntered() {
  FSP_TRACK(620);
  const Vector3 place = transform().position();
  BLLScriptManager::Call(nullptr, "BattleMorveSetTempRebornPoint", Json::Object({{"x", place.x}, {"y", place.y}}).Write());
  if (AutoClose) SetZoneActive(false);
}

// ---- Items that switch things

void DMEnableOrPlayByItem::OnEnable() {
  PackageEvent::OnGrimholdPackageItemChange.Add({this, &DMEnableOrPlayByItem::NotifyPackageItemChange});
}
void DMEnableOrPlayByItem::OnDisable() {
  PackageEvent::OnGrimholdPackageItemChange.Remove({this, &DMEnableOrPlayByItem::NotifyPackageItemChange});
}

void DMEnableOrPlayByItem::NotifyPackageItemChange(const std::string& itemId, int32_t, int32_t) {
  // Changes of other items stop here, which saves asking the scripts about each requirement. The
  // counts passed in aren't used, as the package is asked afresh.
  const bool isMeant =
      !itemId.empty() && std::ranges::any_of(ItemReqs, [&](const CheckItem& item) { return item.ItemId == itemId; });
  if (isMeant) checkOnceTryChangeState();
}

void DMEnableOrPlayByItem::checkOnceTryChangeState() {
  FSP_TRACK(621);
  const bool isKnown =
      ConditionCombineType == ConditionCombine::AllTrue || ConditionCombineType == ConditionCombine::AnyTrue;
  // No requirements, or an unknown way to combine them, counts as having the items. The empty list
  // must be tested here, because Hold answers false to it under AnyTrue.
  const bool hasItem = ItemReqs.empty() || !isKnown || PackageItems::Hold(ItemReqs, ConditionCombineType);
  for (int i = 0; i < Targets.Count(); ++i) {
    // A copy, with the count read again each turn, so no reference into the list is held while a
    // target is being switched.
    const ControlTarget target = Targets[i];
    if (target.Target) Apply(hasItem ? target.HasItemMethod : target.NoItemMethod, *target.Target);
  }
}

}  // namespace zarn

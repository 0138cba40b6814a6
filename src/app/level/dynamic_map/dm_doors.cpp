/*
 * Opens and closes doors of a dynamic map by running one of two script lists. Both kinds of door
 * listen for changes of the item package and pass the wanted state to changeState; one of them
 * also listens to a region, the other can put a monster at its place. Listeners are added in
 * OnEnable and must be removed in OnDisable with the same object and method.
 */
#include "app/level/dynamic_map/dm_doors.h"

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/level_script/bll_container.h"
#include "app/battle/level_script/bll_instruction_comp.h"
#include "app/battle/level_script/trigger_region.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/spawn/spawn_attempt.h"
#include "app/level/dynamic_map/package_items.h"
#include "app/level/guests/grimhold_mode_event.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

using GamePlay::BattleGrimhold::BattleGrimholdModeEvent;

constexpr int32_t doorMonster = 350501;

// Doors also change outside of the script's own frame.
Ptr<BLLContainer> RunningScript() {
  if (BLLContainer::Cur) return BLLContainer::Cur;
  // No container is current then, so the battle's own one serves. Without a battle the result is
  // null.
  return BattleBase::Cur ? BattleBase::Cur->BllContainer : nullptr;
}

}  // namespace

// Keeps no record of the last state: an item count going from 1 to 2 runs PassBLL a second time.
// On closing, PassBLL is stopped before BlockBLL starts, and OnClosed comes last.
void DMDoor::changeState(bool open) {
  FSP_TRACK(609, open);
  if (!open && PassBLL) PassBLL->Abort();
  const Ptr<BLLInstructionComp> list = open ? PassBLL : BlockBLL;
  if (list) list->ForceExecuteImmediately(RunningScript());
  if (open && BlockBLL) BlockBLL->Abort();
  if (!open) OnClosed();
}

// ---- By an item

void DMDataDoor::OnEnable() {
  BattleGrimholdModeEvent::OnGrimholdPackageItemChange.Add({this, &DMDataDoor::NotifyPackageItemChange});
}

void DMDataDoor::OnDisable() {
  if (m_monster && m_monster->UniqueId == m_monsterId) m_monster->DeactivateOnDeadEnd();
  m_monster = nullptr;
  BattleGrimholdModeEvent::OnGrimholdPackageItemChange.Remove({this, &DMDataDoor::NotifyPackageItemChange});
}

// The event tells only of later changes, so the first state is taken from the package: 2 items
// open, 0 close.
void DMDataDoor::OnLoadDone() {
  if (!DMItemId.empty()) changeState(PackageItems::CountOf(DMItemId) > 0);
}

void DMDataDoor::NotifyPackageItemChange(const std::string& itemId, int32_t, int32_t newCount) {
  if (!DMItemId.empty() && itemId == DMItemId) changeState(newCount > 0);
}

void DMDataDoor::OnClosed() {
  if (!AutoCreateFixedMonsterAtDoor || DMItemId.empty() || !BattleBase::Cur) return;
  const Fp2 place = PvpDefine::GetFp2Safe(transform().position().XY());
  m_monster = BattleUtils::SpawnMonster(doorMonster, place, 1, 0, nullptr, nullptr, nullptr, "", "", true);
  if (!m_monster) return;
  // OnDisable compares this id before it removes the monster.
  m_monsterId = m_monster->UniqueId;
  m_monster->Attr->SetResistance(ActorAttrResistance::FixPosition, true);
  m_monster->ExtParams->Set("TypeForSpecialMode", static_cast<int32_t>(BattlePlayerObjTypeForSpecialMode::Door));
  m_monster->ExtParams->Set("IdForSpecialMode", DMItemId);
}

// ---- By who comes near

void DMRegionLockDoor::OnEnable() {
  BattleGrimholdModeEvent::OnGrimholdPackageItemChange.Add({this, &DMRegionLockDoor::NotifyPackageItemChange});
  if (TrigRegion) TrigRegion->OnStateChangedCallBack.Add({this, &DMRegionLockDoor::onTriggerChange});
}

void DMRegionLockDoor::OnDisable() {
  BattleGrimholdModeEvent::OnGrimholdPackageItemChange.Remove({this, &DMRegionLockDoor::NotifyPackageItemChange});
  if (TrigRegion) TrigRegion->OnStateChangedCallBack.Remove({this, &DMRegionLockDoor::onTriggerChange});
}

// Leaving opens the door in any case; entering with a count of 0 closes it.
void DMRegionLockDoor::onTriggerChange(bool entered) { changeState(!entered || PackageItems::CountOf(DMPlayerId) > 0); }

void DMRegionLockDoor::NotifyPackageItemChange(const std::string& itemId, int32_t, int32_t newCount) {
  if (itemId == DMPlayerId) changeState(newCount > 0);
}

}  // namespace zarn

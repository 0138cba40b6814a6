/*
 * Sets where the camera and the players may go, and handles what players can use, pick up or meet
 * there. A region passes through SetCamAndPlayerBoundsRegion, which widens it for the camera,
 * keeps it in CurBounds and narrows it by the margins for the air wall. Changes to margins or wall
 * effects can replay CurBounds. updateInteractableObj picks the object in focus, which the pick
 * methods then read.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_js_object.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/map/interactable_obj.h"
#include "app/battle/map/map_mgr.h"
#include "app/battle/map/regions.h"
#include "app/battle/map/scene_air_wall.h"
#include "app/battle/map/stage_map_model.h"
#include "app/battle/player/drop_box_info.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/spawn/spawn_monster_provider_region.h"
#include "app/input/game_input_manager.h"
#include "app/ui/groups/input_action.h"
#include "framework/asset/asset_manager.h"
#include "framework/data/data_binding.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

// May be called repeatedly. If the prefab or its component is missing, AirWall stays null and the
// bounds are kept as a mere rectangle.
void BattleBase::ensureAirWall() {
  FSP_TRACK(40);
  if (AirWall) return;
  const Ptr<GameObject> object = Moxa::Asset::AssetHelper::InstantiatePrefab("GamePlay/Logic/SceneAirWall");
  AirWall = object ? object->GetComponent<SceneAirWall>() : nullptr;
  if (!AirWall) return;
  // Stays inactive until setPlayerBounds_Imp gives it a place.
  object->SetActive(false);
  PhysicsUtility::InitPhysicsAirWall(AirWall);
}

void BattleBase::releaseAirWall() {
  FSP_TRACK(41);
  if (AirWall) GameObject::Destroy(&AirWall->gameObject());
  AirWall = nullptr;
}

void BattleBase::setPlayerBounds_Imp(RectFp bounds) {
  FSP_TRACK(42);
  // Stored before the check, so PlayerMoveBounds holds even without a wall.
  PlayerMoveBounds = bounds;
  if (!AirWall) return;
  AirWall->gameObject().SetActive(true);
  AirWall->SetAirWall(bounds);
}

// Narrows the sides only. A region from x 0 to 20 with margins 1 and 2 becomes 1 to 18, so its
// width is 17; y and height stay.
RectFp BattleBase::WithoutMargins(RectFp region) const {
  const Fp left = region.xMin() + ActivityRegion2AirWallMarginLeft;
  const Fp right = region.xMax() - ActivityRegion2AirWallMarginRight;
  return RectFp(left, region.yMin(), right - left, region.height());
}

void BattleBase::SetCamAndPlayerBoundsRegion(RectFp region, bool force, Vector4 camBoundsExtendXXYY) {
  FSP_TRACK(43);
  CurCamBoundsExtendOffset = camBoundsExtendXXYY;
  if (BattleScene) {
    const Rect inner = PvpDefine::ToRectFloat(region);
    const Vector4& add = camBoundsExtendXXYY;
    // The offsets move the edges and are signed. With x 0, width 20, left -2 and right 3, the
    // result starts at -2 and is 20 + 3 + 2 = 25 wide, so it ends at 23.
    const Rect outer{inner.x + add.x, inner.y + add.z, inner.width + add.y - add.x, inner.height + add.w - add.z};
    BattleScene->setCameraBounds_Imp(outer, force, 0.5f, 0);
  }
  // Keeps the region without margins, so a refresh applies them afresh and they do not add up.
  CurBounds = region;
  setPlayerBounds_Imp(WithoutMargins(region));
}

// Leaves the camera and CurBounds as they are, so a later refresh returns the players to
// CurBounds.
void BattleBase::SetPlayerBounds(RectFp region) {
  FSP_TRACK(44);
  setPlayerBounds_Imp(WithoutMargins(region));
}

void BattleBase::SetAirWallDistance(Fp left, Fp right, bool autoRefresh) {
  FSP_TRACK(45, left, right, autoRefresh);
  ActivityRegion2AirWallMarginLeft = left;
  ActivityRegion2AirWallMarginRight = right;
  // Without autoRefresh the new margins take effect when bounds are next set.
  if (autoRefresh) SetCamAndPlayerBoundsRegion(CurBounds, false, CurCamBoundsExtendOffset);
}

void BattleBase::SetAirWallFXEnable(bool wallFXL, bool wallFXR, bool collideFX, bool autoRefresh) {
  FSP_TRACK(46, autoRefresh);
  // The switches live in the wall itself, so without one they are not remembered.
  if (AirWall) {
    AirWall->WallVFXLeftEnable = wallFXL;
    AirWall->WallVFXRightEnable = wallFXR;
    AirWall->SelfPlayerCollisionVFXEnable = collideFX;
  }
  if (autoRefresh) SetCamAndPlayerBoundsRegion(CurBounds, false, CurCamBoundsExtendOffset);
}

void BattleBase::ClearCamAndPlayerBoundsRegion() {
  FSP_TRACK(47);
  const auto region = Cast<BoundsRegion>(MapMgr ? MapMgr->FindLogicRegionByName("BoundsBase") : nullptr);
  // Without such a region the bounds run from -1000 to 1000 on both axes, and the effect switches
  // stay as they were.
  if (!region) return SetCamAndPlayerBoundsRegion(RectFp(-1000, -1000, 2000, 2000), false, {});
  SetCamAndPlayerBoundsRegion(region->GetGlobalRectFp(), false, region->CameraBoundsOffsetXXYY);
  // Refreshes from CurBounds, which the line above has just set; the other order would first
  // replay the old region.
  SetAirWallFXEnable(false, false, region->EnablePlayerCollisionFX, true);
}

void BattleBase::updateInteractableObj() {
  if (!PlayerSelf || PvpDefine::IsPVPReconnect() || PvpDefine::IsPVPReplay()) return;
  Ptr<zarn::InteractableObj> nearest;
  if (InteractableObjCheckMode == zarn::InteractableObjCheckMode::SinglePlayer) {
    nearest = InteractableObjMgr->GetNearestObj(PlayerSelf, true);
  } else {
    // Who is near something comes first. Only that search moves the focus, or it would go and come back each frame.
    const List<Ptr<PlayerObj>> players = GetAllMainPlayers();
    Ptr<PlayerObj> asked;
    // Ends at the first player with something near: if A has nothing and B has, asked is B and C
    // is not searched for. If nobody has, it is the last player, so the focus is still updated.
    for (int i = 0; i < players.Count() && !nearest; ++i) {
      asked = players[i];
      nearest = InteractableObjMgr->GetNearestObj(asked, false);
    }
    if (asked) nearest = InteractableObjMgr->GetNearestObj(asked, true);
  }
  if (nearest == InteractableObj) return;

  // Built from the same object and method for Remove and Add, so the one listener moves from the
  // old object to the new.
  const Delegate<void(Ptr<zarn::InteractableObj>)> listener(this, &BattleBase::OnInteract);
  if (InteractableObj) InteractableObj->OnInteractEvent.Remove(listener);
  InteractableObj = nearest;
  if (InteractableObj) InteractableObj->OnInteractEvent.Add(listener);

  // Null is passed on too, which tells the script that the focus is gone. An object that triggers
  // by itself is used at once instead.
  if (!InteractableObj || !InteractableObj->IsAutoTrigger) return BattleJs->JsInteractableObjChange(InteractableObj);
  InteractableObj->OnInteract(PlayerSelf);
  // Read again from the members, because the interaction may have changed the focus or removed the
  // player.
  const bool stops = InteractableObj && InteractableObj->IsAutoTrigger && InteractableObj->StopPlayerAction;
  if (stops && PlayerSelf && !PvpDefine::IsOnlineMode()) PlayerSelf->ActionMgr->ChangeAction("stand");
}

void BattleBase::OnInteract(Ptr<zarn::InteractableObj> target) {
  if (BattleJs) BattleJs->JsPlayerInteract(target);
}

// Not a mere query: it locks the actor's actions when holding begins and unlocks them when it
// ends. The unlocking happens inside a call, so the caller must go on asking after the release.
bool BattleBase::ShowPickProgress() {
  const bool isHeld = GetPickProgress() > 0;
  const auto input = GameInputManager::Instance();
  if (isHeld != m_LastBtnHoldState && input) input->SetActorActionLock(LockFlag::ScriptRequire, isHeld);
  return m_LastBtnHoldState = isHeld;
}

int32_t BattleBase::GetPickType() const { return InteractableObj ? InteractableObj->ParamSet->GetI("PickType") : 1; }
float BattleBase::GetPickProgress() const { return ButtonAction ? ButtonAction->HoldProgress() : 0; }

// With gen false it stops at the first match and leaves DropBoxList alone; with gen true it
// rebuilds the list from all objects near.
bool BattleBase::IsExistDropList(bool gen) {
  constexpr int32_t dropBox = 1;
  if (gen) DropBoxList.clear();
  for (const Ptr<zarn::InteractableObj>& near : InteractableObjMgr->nearList) {
    if (!near || near->ParamSet->GetI("PickType") != dropBox) continue;
    const Ptr<PlayerObj> owner = near->ParamSet->Get("Owner").ToObject<PlayerObj>();
    // Boxes need a living link to their owner, and owners with something in DropAccumulated are
    // passed over.
    if (!owner || !owner->DropAccumulated.empty()) continue;
    if (!gen) return true;
    const auto box = MakeRef<DropBoxInfo>();
    box->id = owner->bePickId;
    box->count = owner->bePickCount;
    box->contentId = owner->bePickContentId;
    box->uid = owner->UniqueId;
    DropBoxList.push_back(box);
  }
  return gen && !DropBoxList.empty();
}

void BattleBase::RequestDropList() {
  // Filled before the event, so listeners find the new list. The event is sent even if it is
  // empty.
  IsExistDropList(true);
  Moxa::Core::DataBinding::TriggerEvent("RefreshPvpDropList", {1});
}

void BattleBase::StartProcSpawnRegions() {
  FSP_TRACK(464);
  const Ptr<StageMapModel> stage = CurStageModel();
  if (!stage || !stage->StartSpawnRegionParent) return;
  for (const auto& region : stage->StartSpawnRegionParent->GetComponentsInChildren<SpawnMonsterProviderRegion>()) {
    if (region->Type() == MapElementType::None) continue;
    for (const SpawnMonsterAttemptItem& attempt : region->GetMonstersToSpawn()) {
      const Ptr<PlayerObj> monster = BattleUtils::SpawnMonsterBySpawnRegionOutputItem(attempt, 0, nullptr);
      // An attempt that yields no monster is not reported to its region, and the next ones still
      // run.
      if (monster) region->MonsterSpawnCallBack(monster);
    }
  }
}

}  // namespace zarn

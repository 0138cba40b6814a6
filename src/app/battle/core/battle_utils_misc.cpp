#include "app/battle/actor/actor_base.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/camera/camera_bounds.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/camera/camera_param_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_hooks.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/not_built.h"
#include "app/battle/player/target_scan.h"
#include "common_struct.pb.h"
#include "config/messages.h"
#include "framework/asset/asset_manager.h"
#include "host/script/js_util.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

bool BattleUtils::IsOnlineMode() { return PvpDefine::IsOnlineMode(); }
bool BattleUtils::IsPVPMode() { return PvpDefine::IsPVPGameMode(); }
bool BattleUtils::IsPVPReconnect() { return PvpDefine::IsPVPReconnect(); }

Bytes BattleUtils::GetPvpFightInfo() {
  const std::string bytes = ProtoExtension::ByteString(*PvpDefine::pvpFightInfo);
  return {bytes.begin(), bytes.end()};
}

void BattleUtils::ClearEngineMemory() {
  FSP_TRACK(311);
  Js::JsUtil::TriggerGC();
  if (const auto assets = Moxa::Asset::AssetManagerBase::Instance()) assets->CollectAssets();
}

void BattleUtils::ClearCacheEffect() {
  FSP_TRACK(312);
  Ask(battleHooks.releaseEffectCache);
}

void BattleUtils::TeamBattleFullResetBattle() { ThrowNotBuilt("BattleUtils.TeamBattleFullResetBattle"); }
void BattleUtils::PrintFrameSyncLogs(int32_t secs) { Ask(battleHooks.printLockstepLogs, secs); }

float BattleUtils::CameraZ() {
  const Ptr<BattleBase> battle = BattleBase::Cur;
  const Ptr<MapCameraValueOverride> own = battle && battle->BattleScene ? battle->BattleScene->MapCameraValueOverride : nullptr;
  return own ? own->CameraZ : BattleDefine::CameraZ;
}

// ---- Not there yet

void BattleUtils::CreateMPBall(Ptr<PlayerObj>, Fp2, Fp, Fp) { ThrowNotBuilt("BattleUtils.CreateMPBall"); }
void BattleUtils::CreateSPBall(Ptr<PlayerObj>, Fp2, Fp, Fp) { ThrowNotBuilt("BattleUtils.CreateSPBall"); }
Ptr<VFXEffectHub> BattleUtils::PlayTextEffect(const std::string&, Fp2, const std::string&) {
  NOT_BUILT("BattleUtils.PlayTextEffect");
  return {};
}
Rect BattleUtils::GetCameraBounds() {
  return BattleBase::Cur && BattleBase::Cur->CameraDirector() ? CameraUtil::GetCameraBounds() : Rect();
}
std::pair<bool, Vector2> BattleUtils::InScreenRayIntersectCameraRegion(Vector2, Vector2 end, float) {
  NOT_BUILT("BattleUtils.InScreenRayIntersectCameraRegion");
  return {false, end};
}
void BattleUtils::BulletSnapToSurface(Ptr<BulletObj>, Fp, Fp, int32_t, bool, bool) {
  ThrowNotBuilt("BattleUtils.BulletSnapToSurface");
}
Ptr<AddMotionData> BattleUtils::GetPresetMotion(const std::string&) {
  NOT_BUILT("BattleUtils.GetPresetMotion");
  return {};
}
void BattleUtils::EmitAurora(Ptr<TargetScanParam> targScan, const BuffStartParam& buffParam) {
  FSP_TRACK(2581);
  const List<Ref<ActorBase>>& actors = BattleBase::Cur->PlayerObjMgr->ActorList;
  const List<Ptr<ActorBase>> candidates(actors.begin(), actors.end());
  for (const Ptr<ActorBase>& actor : BattleTargetScanUtil::ScanTargetList(*targScan, candidates)) {
    if (actor && actor->BuffMgr) actor->BuffMgr->AddBuff(buffParam);
  }
}
Ptr<InteractableObj> BattleUtils::AddInteractObjOnActorBase(Ptr<ActorBase>, const std::string&, const std::string&) {
  ThrowNotBuilt("BattleUtils.AddInteractObjOnActorBase");
}
void BattleUtils::RemoveInteractObjOnActorBase(Ptr<ActorBase>) {
  ThrowNotBuilt("BattleUtils.RemoveInteractObjOnActorBase");
}
void BattleUtils::FixDualModeSecondPlayerLightFollow(Ptr<GameObject>, Ptr<PlayerObj>) {
  ThrowNotBuilt("BattleUtils.FixDualModeSecondPlayerLightFollow");
}
void BattleUtils::SetSpriteOnEffectMaterial(Ptr<Transform>, const std::string&, const std::string&, const std::string&) {
  ThrowNotBuilt("BattleUtils.SetSpriteOnEffectMaterial");
}

}  // namespace zarn

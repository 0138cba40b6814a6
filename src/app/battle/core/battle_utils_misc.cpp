#include "app/battle/camera/camera_bounds.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_hooks.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/not_built.h"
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

Ptr<VFXEffectHub> BattleUtils::PlayTextEffect(const std::string&, Fp2, const std::string&) {
  NOT_BUILT("BattleUtils.PlayTextEffect");
  return {};
}
void BattleUtils::FixDualModeSecondPlayerLightFollow(Ptr<GameObject>, Ptr<PlayerObj>) {
  ThrowNotBuilt("BattleUtils.FixDualModeSecondPlayerLightFollow");
}
void BattleUtils::SetSpriteOnEffectMaterial(Ptr<Transform>, const std::string&, const std::string&, const std::string&) {
  ThrowNotBuilt("BattleUtils.SetSpriteOnEffectMaterial");
}

}  // namespace zarn

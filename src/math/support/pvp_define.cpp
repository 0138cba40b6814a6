/*
 * Derives from the current LockstepState whether an online battle runs, and lets that answer steer
 * the rest: tips and kill history are held back during a reconnect, vibration and camera shake are
 * filtered by player, and conversions that online logic shouldn't use log a warning. It also sets
 * up and tears down the online instance, the room records and the log traces. Values read from
 * transforms are cut to a fixed number of decimals on their way to Fp.
 */
#include "math/support/pvp_define.h"

#include "LsApi.pb.h"
#include "common_struct.pb.h"
#include "config/xlsx/client_skin_conf.h"
#include "config/xlsx_fixed_point/hero_config.h"
#include "engine/core/format.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/number.h"
#include "engine/gfx/camera.h"
#include "fixed/fixed_hooks.h"
#include "framework/data/data_binding.h"
#include "host/script/js_manager.h"
#include "math/support/online_hooks.h"
#include "math/support/online_rooms.h"
#include "math/trace/fsp_debuger.h"
#include "net/rest/rest_manager.h"

namespace zarn {
namespace {

constexpr std::string_view onlineTag = "Online";
constexpr std::string_view instanceName = "OnlineInstance";

// Exists so that the lambda runs during static initialisation and fills the hooks, through which
// the fixed-point code reaches PvpDefine.
[[maybe_unused]] const bool isLinked = [] {
  fixedHooks.toRectFp = [](const Rect& rect) { return PvpDefine::ToRectFp(rect); };
  fixedHooks.onAuthoredFloat = [] { PvpDefine::OnlineWaring(); };
  return true;
}();

// 1.2345 becomes 1234 and then 1.234; the rest is cut, not rounded. The product must fit an int32,
// so x has to stay within about 2.1 million either way.
Fp Thousandths(float x) { return Fp(TruncToInt32(x * 1000.0f)) / Fp(1000); }
Fp3 Thousandths(Vector3 v) { return {Thousandths(v.x), Thousandths(v.y), Thousandths(v.z)}; }

// A null player is never local, even when the hook has no local player to give either.
bool IsLocal(const Ptr<Object>& player) { return player && player == Ask(onlineHooks.getLocalPlayer); }

void TellScripts(const std::string& event, const std::string& text) {
  if (!PvpDefine::IsPVPReconnect()) JsManager::Broadcast(event, text);
}

}  // namespace

Ref<PvpRoomInfo> PvpDefine::ls_info = MakeRef<PvpRoomInfo>();
Ref<PvpWaitRoomInfo> PvpDefine::waitRoominfo = MakeRef<PvpWaitRoomInfo>();
Ref<PvpPreparedDataCS> PvpDefine::preparedData = MakeRef<PvpPreparedDataCS>();
std::shared_ptr<::STPvpFightInfo> PvpDefine::pvpFightInfo = std::make_shared<::STPvpFightInfo>();

// Turns false as soon as the game is over, though the state still exists, and the mode, reconnect
// and replay checks built on it turn false too.
bool PvpDefine::IsOnlineMode() {
  const LockstepState* state = LockstepState::Current.Get();
  return state != nullptr && state->m_running && !state->m_isGameOver;
}

bool PvpDefine::EnableVibration(Ptr<Object> player) { return !IsOnlineMode() || (!IsPVPReconnect() && IsLocal(player)); }

// Offline and in boss mode the shake passes for whichever player, without a look at the reconnect
// or the CameraShake switch. Other online modes need both of these and the local player.
bool PvpDefine::EnableCameraShake(Ptr<Object> player) {
  return !IsOnlineMode() || IsOnlineBossMode() || (CameraShakeEnable() && IsLocal(player));
}

void PvpDefine::CreateOnlineInstance(Ptr<GameObject> root) {
  Log(LogLevel::Warning, onlineTag, "----------CreateOnlineInstance----------");
  // DestroyOnlineInstance finds the object again by this name, directly from the same root.
  Ask(onlineHooks.addOnlineParts, *GameObject::Create(std::string(instanceName), &root->transform()));
}

void PvpDefine::DestroyOnlineInstance(Ptr<GameObject> root) {
  const Ptr<Transform> instance = root->transform().Find(instanceName);
  if (instance) NamedObject::DestroyImmediate(&instance->gameObject());
}

void PvpDefine::EnterOnlineMode() {
  if (!LockstepState::Current) return;
  // A set m_changeScene makes ExitOnlineMode return early, so it has to be cleared here for a
  // later exit to work.
  LockstepState::Current->m_changeScene = LockstepState::Current->m_changeEnter = false;
  LockstepState::Current->loadEndFrame = 0;
}

void PvpDefine::ExitOnlineMode() {
  if (LockstepState::Current && LockstepState::Current->m_changeScene) return;
  // Emptied in place, so whoever holds the record sees the change. This happens even without a
  // LockstepState.
  ls_info->Clear();
  if (LockstepState::Current) LockstepState::Current->Exit();
}

void PvpDefine::CreatePvpFightInfo() {
  // A new object rather than a cleared one: holders of the old pointer keep the data of the
  // previous run.
  pvpFightInfo = std::make_shared<::STPvpFightInfo>();
  pvpFightInfo->mutable_fes_actor();
}

// The hash check is set for replays too, but a trace needs a live fight, two fighters and a
// buffer. TrackForceOpen overrules only the switch of the device tier, not those conditions.
void PvpDefine::InitLogTrack(bool openHashcheck, int32_t fighterCount) {
  const bool isReplay = LockstepState::Current && LockstepState::Current->m_isReplay;
  if (LockstepState::Current) LockstepState::Current->OpenHashCheck = openHashcheck && fighterCount != 1;
  // Reset before the early return, so that a leftover from an earlier fight doesn't let
  // OpenLogTrack switch on tracing in this one.
  FSPDebuger::TempLogTrack = false;
  if (isReplay || !openHashcheck || fighterCount < 2 || FSPDebuger::TrackBufferSize < 1) return;
  const bool isOpen = DeviceLevel == 1   ? FSPDebuger::LowTrackOpen
                      : DeviceLevel == 2 ? FSPDebuger::MidTrackOpen
                                         : FSPDebuger::HighTrackOpen;
  if (isOpen || FSPDebuger::TrackForceOpen) FSPDebuger::BeginTrack();
}

void PvpDefine::OpenLogTrack() {
  if (FSPDebuger::TempLogTrack) FSPDebuger::EnableLogTrackInternal = true;
}

void PvpDefine::CloseLogTrack() {
  if (FSPDebuger::TempLogTrack) FSPDebuger::EnableLogTrackInternal = false;
}

void PvpDefine::InitLogTrack(const ::orvane::orvservice::fight::FieldInfo& roomData) {
  InitLogTrack(roomData.open_hashcheck(), roomData.fighter_infos_size());
}

void PvpDefine::ShowOneLineTip(const std::string& msgTips) { TellScripts("ShowOneLineTip", msgTips); }
void PvpDefine::ShowPlayerTip(const std::string& msg) { TellScripts("ShowPlayerTip", msg); }

void PvpDefine::ShowPVPEvent(int32_t type, const std::string& msg) {
  // Scripts get one text, a list in which the type is a string as well: 3 and "hi" give
  // ["3","hi"].
  TellScripts("ShowPVPEvent", Json::List({std::to_string(type), msg}).Write());
}

void PvpDefine::ShowKillTip(const std::string& killerName, const std::string& killedName) {
  TellScripts("ShowKillTip", Json::List({killerName, killedName}).Write());
  AddKillHistory(killerName, killedName, 1);
}

void PvpDefine::AddKillHistory(const std::string& killerName, const std::string& killedName, int32_t isPlayerTeam) {
  // This event goes through DataBinding and not through TellScripts, so it needs its own check.
  if (IsPVPReconnect()) return;
  const Json line = Json::List({killerName, killedName, std::to_string(isPlayerTeam)});
  Moxa::Core::DataBinding::TriggerEvent("PVP/CreateHistoryInfo", {line.Write()});
}

RectFp PvpDefine::ToRectFp(Rect r) {
  OnlineWaring();
  return {GetFpUnknown(r.x), GetFpUnknown(r.y), GetFpUnknown(r.width), GetFpUnknown(r.height)};
}

Rect PvpDefine::ToRectFloat(const RectFp& r) { return {GetVec2Safe(r.position()), GetVec2Safe(r.size())}; }

Quaternion PvpDefine::GetQuaternion(QuaternionFp q) {
  const Fp4 v = q.value;
  return {GetFloatSafe(v.x), GetFloatSafe(v.y), GetFloatSafe(v.z), GetFloatSafe(v.w)};
}

// A frame of 1/60 s gives 166.67, cut to 166, and so 0.0166.
Fp PvpDefine::GetDeltaTime(float seconds) { return Fp(TruncToInt32(seconds * 10000.0f)) / 10000; }

void PvpDefine::OnlineWaring(const std::string& msg) {
  if (IsOnlineMode()) Log(LogLevel::Warning, onlineTag, msg.empty() ? "联机模式不应该运行到这里" : msg);
}

Fp3 PvpDefine::GetFp3GlobalPositionFromTransform(const Transform& transform) { return Thousandths(transform.position()); }

QuaternionFp PvpDefine::GetQuaternionFpFromTransform(const Transform& transform) {
  // Each part is cut on its own, so the result can fall slightly short of unit length: 0.7071
  // twice becomes 0.707 twice.
  const Quaternion q = transform.rotation();
  return {Thousandths(q.x), Thousandths(q.y), Thousandths(q.z), Thousandths(q.w)};
}

Fp3 PvpDefine::GetFp3GlobalScaleFromTransform(const Transform& transform) { return Thousandths(transform.lossyScale()); }

bool PvpDefine::IsPointInCameraView(const Camera& camera, Vector3 point) {
  const Vector3 seen = camera.WorldToViewportPoint(point);
  // Points on the edge count as seen. The test of z is needed because a point behind the camera
  // can also land between 0 and 1 in x and y.
  return seen.x >= 0 && seen.x <= 1 && seen.y >= 0 && seen.y <= 1 && seen.z > 0;
}

// Skin 0 skips the table and goes straight to the hero's first skin. An unknown hero, or one
// without skins, gives an empty name.
std::string PvpDefine::GetSkinName(int32_t heroId, int32_t skinId) {
  if (skinId != 0) {
    ClientSkinConfRow skin;
    if (Xlsx::ClientSkinConf().TryGet(static_cast<uint32_t>(skinId), skin)) return skin.SkinName();
  }
  const Ref<HeroConfigFixedPointWrap> hero = XlsxFixedPoint::Xlsx::HeroConfigFixedPoint().Get(heroId);
  return hero && hero->Skin().Count() > 0 ? hero->Skin()[0] : "";
}

// The seat in the room comes before the account, so the same player can have another ID inside a
// room than outside. An account ID that isn't a number gives 0.
uint64_t PvpDefine::playerID() {
  if (ls_info->seat != 0) return ls_info->seat;
  const auto services = Moxa::Network::Rest::RestManager::Instance();
  const auto identity = services ? services->GetService("world")->Identity : nullptr;
  return identity ? ParseNumber<uint64_t>(identity->AccountId).value_or(0) : 0;
}

std::string PvpDefine::GetPotentialName(int32_t boxId) { return Format("Invalid_ZhaoShi_Name_{0}", boxId); }

}  // namespace zarn

/*
 * Turns the program's arguments and the notices of the services into the shared settings that
 * online scenes start from. At the start, InitPVP looks for a room to host or join, then for a
 * replay, then for a robot test, and otherwise only points the "pvp" service at its server. When a
 * fight is ready, EnterFight stores the trace, lockstep and room values in their static places and
 * then has the scripts load the scene. Begin and finish of a match and its timer are kept in the
 * object itself.
 */
#include "app/lockstep/host/pvp_match.h"

#include <algorithm>
#include <cstdio>

#include "app/account/services/ping_helper.h"
#include "app/lockstep/driver/lock_step_manager.h"
#include "app/lockstep/driver/lockstep_log.h"
#include "app/lockstep/host/fight_svr_manager.h"
#include "app/lockstep/modes/pvp_boss.h"
#include "app/root/scene_manager.h"
#include "common_struct.pb.h"
#include "config/xlsx/multi_player_conf.h"
#include "engine/core/json.h"
#include "engine/core/number.h"
#include "engine/core/text.h"
#include "framework/native/host_info.h"
#include "framework/time/clocks.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"
#include "net/lockstep/connection_control.h"
#include "net/rest/http_handles.h"
#include "orvane/zarn/public/world/world.pb.h"

namespace zarn {

using Moxa::GameTime;
using Moxa::Native::HostInfo;

namespace {

constexpr int32_t mostTracedFrames = 600;  // each takes 140 kB and more; what a server wants is no reason to fill the memory

// "mode=ScenePvpBreed" names the scene of what is played.
std::string ModeOfArguments(const std::string& usual) {
  constexpr std::string_view key = "mode=";
  // The first argument with this key wins, and the usual scene counts only when there is none.
  const auto given = std::ranges::find_if(HostInfo::arguments, [=](const std::string& one) { return one.starts_with(key); });
  return given == HostInfo::arguments.end() ? usual : given->substr(key.size());
}

// The code is taken by value: the coroutine keeps its own copy across the wait, while the caller's
// string may be gone by then. An empty refusal means success.
Task<> JoinFriend(std::string code) {
  const std::string refusal = co_await FightSvrManager::JoinByCode(code);
  // Looked at after the wait. With a room set there is a match to load, without one the player has
  // only come into a lounge.
  const bool hasPart = !PvpDefine::ls_info->roomID.empty();
  if (refusal.empty() && hasPart) co_return Moxa::Scene::SceneManager::LoadScene(FightSvrManager::MatchScene);
  if (refusal.empty()) co_return TellScripts("JoinedLounge");
  ErrorLockstep("This match can't be joined: {0}", refusal);
  TellScripts("JoinRefused", refusal);
}

}  // namespace

void PvpMatch::SetRoomInfo(const std::string& roomId, const std::string& token, const std::string& tcpAddr,
                           const std::string& kcpAddr, const std::string& rdpAddr, bool reconnect) {
  PvpRoomInfo& room = *PvpDefine::ls_info;
  room.roomID = roomId;
  room.roomToken = token;
  room.tcpAddr = tcpAddr;
  room.kcpAddr = kcpAddr;
  room.rdpAddr = rdpAddr;
  room.reconnect = reconnect;
  // Each new room starts with seat 0, so whoever needs another seat has to set it after this call.
  room.seat = 0;
}

void PvpMatch::SetLogTrackInfo(int32_t bufferSize, bool force, bool low, bool mid, bool high) {
  // Only the upper end is limited: 2000 becomes 600, 300 stays.
  FSPDebuger::TrackBufferSize = std::min(bufferSize, mostTracedFrames);
  FSPDebuger::TrackForceOpen = force;
  FSPDebuger::LowTrackOpen = low;
  FSPDebuger::MidTrackOpen = mid;
  FSPDebuger::HighTrackOpen = high;
}

void PvpMatch::SetLockStepInfo(int32_t netDelayValueMs, int32_t checkFrameDelayCount, int32_t frameExecCacheSize) {
  LockStepManager::NetDelayValueMs = netDelayValueMs;
  LockStepManager::CheckFrameDelayCount = checkFrameDelayCount;
  LockStepManager::FrameExecCacheSize = frameExecCacheSize;
}

void PvpMatch::EnterFight(const ::orvane::zarn::world::EnterFightNotify& notice, const std::string& tcpAddr) {
  InfoLockstep("EnterFight fieldid:{0}, tcp:{1}, kcp:{2}, rdp:{3}, LogTrackSize:{4}", notice.fightfieldid(), tcpAddr,
               notice.kcpaddr(), notice.rdpaddr(), notice.logtrackbuffsize());
  // Trace and lockstep settings are stored before any of the returns below, so they hold for
  // waiting rooms and other kinds of fights too.
  SetLogTrackInfo(notice.logtrackbuffsize(), notice.mustopenlogtrack(), notice.lowmachineopenlogtrack(),
                  notice.midmachineopenlogtrack(), notice.highmachineopenlogtrack());
  SetLockStepInfo(notice.netdelayvaluems(), notice.checkframedelaycount(), notice.frameexeccachesize());
  if (PvpDefine::IsPVPWaitMode() && notice.fieldtype() == "PVP") return;  // the waiting room does the rest
  constexpr int32_t teamFight = 1, bossRush = 2;
  if (notice.subtype() != teamFight && notice.subtype() != bossRush) return;
  ScenePvpBoss::ClearFakeFighterInfo();  // there are others, also for who has just played alone
  // Must come before the scripts are told, since the scene they load enters the room that is set
  // here.
  SetRoomInfo(notice.fightfieldid(), notice.fightfieldtoken(), tcpAddr, notice.kcpaddr(), notice.rdpaddr(), false);
  TellScripts(notice.subtype() == teamFight ? "LoadTeamPveScene" : "LoadBossRushPveScene");
}

// Asking also stores: the path and the speed from the arguments are put into PvpDefine for the
// replay scene, so this has to run before that scene loads. A speed alone doesn't make it a
// replay, and one that is no number leaves the present speed.
bool PvpMatch::IsReplayMode() {
  for (const std::string& argument : HostInfo::arguments) {
    const std::vector<std::string_view> parts = Split(argument, "=");
    if (parts.size() < 2) continue;
    if (argument.find("replay_file") != argument.npos) {
      PvpDefine::IsReplay = true;
      PvpDefine::ReplayFilePath = parts[1];
      InfoLockstep("replay_file:{0}, ReplayFilePath={1}", argument, PvpDefine::ReplayFilePath);
    } else if (argument.find("replay_speed") != argument.npos) {
      PvpDefine::ReplaySpeed = ParseInt(parts[1]).value_or(PvpDefine::ReplaySpeed);
      InfoLockstep("replay_speed:{0}, ReplaySpeed={1}", argument, PvpDefine::ReplaySpeed);
    }
  }
  return PvpDefine::IsReplay;
}

bool PvpMatch::AutoTestLockstep() {
  return std::ranges::any_of(HostInfo::arguments, [](const std::string& one) { return one.find("autotest") != one.npos; });
}

std::string PvpMatch::GetUsingServer() {
  // The end is trimmed first, or a closing slash would be all that the cut below takes away. So
  // both "host/pvp/dev" and "host/pvp/dev/" give "host/pvp".
  const std::string_view url = TrimEnd(PvpServiceUrl, "/");
  return std::string(url.substr(0, url.rfind('/')));
}

std::string PvpMatch::GetClientVersion() {
  // Returns within the first pass, so the first row decides, and an empty table gives an empty
  // version.
  for (const MultiPlayerConfRow& row : Xlsx::MultiPlayerConf().All()) return row.FightVersion();
  return "";
}

bool PvpMatch::EnterByArguments() {
  static bool isDone = false;  // whoever comes back to the lobby stays there
  // The exchange hands back the old value: the first call asks for the manager, each later one
  // gets null and returns false. The one try is used up even if there is no manager at that time.
  const auto host = std::exchange(isDone, true) ? nullptr : FightSvrManager::Instance();
  if (!host) return false;
  for (const std::string& argument : HostInfo::arguments) {
    // Both keys, "join=" and "host=", have five characters. The minimum is for shorter arguments,
    // where substr would throw: two characters give an empty value.
    const std::string value = argument.substr(std::min(argument.size(), size_t{5}));
    if (argument.starts_with("join=")) {
      JoinFriend(value).Forget();
      // True means that the arguments have settled where to go, not that the room is reached.
      // JoinFriend tells the scripts how it ends.
      return true;
    }
    if (!argument.starts_with("host=")) continue;
    // "host=3" gives 3 seats, "host=9" gives 4, and "host=1" or no number at all gives 2.
    const int32_t seats = std::clamp(ParseInt(value).value_or(2), 2, 4);
    const std::string code = host->HostFight(ModeOfArguments("ScenePvpBoss"), seats);
    if (code.empty()) {
      ErrorLockstep("No room could be opened");
      // The caller then goes on with the usual start.
      return false;
    }
    std::printf("Others come by join=%s\n", code.c_str());
    Moxa::Scene::SceneManager::LoadScene(FightSvrManager::MatchScene);
    return true;
  }
  return false;
}

void PvpMatch::InitSingleton() {
  // Set before InitPVP, which may begin to join a room at once.
  LockstepModule::Internal::ConnectionControl::FindAddress = &Engine::Network::PingHelper::TryGetRealIpFromDns;
  InitPVP();
}

void PvpMatch::InitPVP() {
  // The order is the precedence: a room goes before a replay, and a replay before the robot test.
  // The first two end the start here, while the test goes on and still sets the address of the
  // service below.
  if (EnterByArguments()) return;
  if (IsReplayMode()) return Moxa::Scene::SceneManager::LoadScene(ModeOfArguments("ScenePvp"));
  if (AutoTestLockstep()) {
    constexpr int32_t robotsHero = 103501;
    InfoLockstep("Robot EnterMatch, playerNum={0}, actorID={1}", RobotTestPlayerNum, robotsHero);
    EnterMatchPvP(RobotTestPlayerNum, robotsHero, {}, {}, {});
  }
  const auto services = Moxa::Network::Rest::RestManager::Instance();
  if (services) services->GetService("pvp")->Url = GetUsingServer();
}

void PvpMatch::EnterMatchPvP(int32_t playerNum, int32_t actorId, const List<int32_t>& potentials,
                             const List<int32_t>& blessIds, const List<int32_t>& blessQualities) {
  // A call during a match, or with a number below 1, leaves the earlier choice untouched. This
  // method doesn't set inMatch itself; BeginMatch does.
  if (actorId < 1 || playerNum < 1 || inMatch) return;
  NowUseMatchKey = "TestMatch_" + std::to_string(playerNum);
  potentialArray = potentials;
  blesseArray_id = blessIds;
  blesseArray_qu = blessQualities;
}

void PvpMatch::SetPreparedData(const std::string&, const std::string& name, int32_t heroId, bool, int32_t summonerSkillId,
                               const List<int32_t>& potentialBoxes) {
  PvpPreparedDataCS& prepared = *PvpDefine::preparedData;
  // The prepared data is shared, so it is emptied before the new hero is filled in. The uid that
  // was passed in isn't used, GetPlayerUid gives it, and it also stands in for an empty name.
  prepared.Clear();
  prepared.playerUid = GetPlayerUid();
  prepared.playerName = name.empty() ? prepared.playerUid : name;
  prepared.heroId = heroId;
  prepared.summonerSkillId = summonerSkillId;
  prepared.potentialBoxList = potentialBoxes;

  PvpDefine::CreatePvpFightInfo();
  PvpDefine::pvpFightInfo->set_summonerskillid(summonerSkillId);
  auto& hero = *PvpDefine::pvpFightInfo->mutable_fes_actor();
  hero.set_id(static_cast<uint32_t>(heroId));
  for (const int32_t box : potentialBoxes) {
    for (const int32_t id : PvpDefine::GetPotentialIds(box)) {
      const auto isSame = [=](const auto& one) { return static_cast<int32_t>(one.id()) == id; };
      // One that is there already is only reported. It is added all the same, so two boxes that
      // share an id leave it in the list twice.
      if (std::ranges::any_of(hero.potentials(), isSame)) WarnLockstep("error {0}", id);
      auto& potential = *hero.add_potentials();
      potential.set_id(static_cast<uint32_t>(id));
      potential.set_active(true);
    }
  }
}

Ref<Moxa::Network::Rest::RestRequest> PvpMatch::PvpRequest(const std::string& resource) {
  return Moxa::Network::DelegatedBehaviourHttpEx::Request(*this, "pvp", resource, true);
}

std::string PvpMatch::GetPlayerUid() const { return PvpRoomInfo::GetPlayerID(); }

void PvpMatch::BeginMatch() {
  ShowMsgTips("进入匹配成功!");
  inMatch = true;
  beginMatchTime = GameTime::utc();
}

void PvpMatch::FinishMatch() {
  inMatch = false;
  _nextCheckTime = 0;
}

// 0 stands for no timer. Begun at second 100, it runs out at 103, and another call before that
// moves the end.
void PvpMatch::BeginMatchCheckTimer() { _nextCheckTime = GameTime::utc() + MatchCheckTimeout; }

void PvpMatch::CheckMatchUpdate() {
  if (_nextCheckTime != 0 && GameTime::utc() >= _nextCheckTime) _nextCheckTime = 0;
}

void PvpMatch::ShowMsgTips(const std::string& message) {
  WarnLockstep("{0}", message);
  // Written as JSON, the message is a quoted and escaped literal, so quotes or line breaks in it
  // can't break the script.
  EvalInScripts("require('Core/WindowUtil').default.QueueMessages(" + Json(message).Write() + ", 3)", "chunk");
}

}  // namespace zarn

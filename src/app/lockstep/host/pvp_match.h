#pragma once

#include <string>

#include "engine/core/list.h"
#include "framework/core/singleton_behaviour.h"

namespace zarn::Moxa::Network::Rest {
class RestRequest;
}

namespace orvane::zarn::world {
class EnterFightNotify;
}

namespace zarn {

// What has come of looking for a match, for the online scenes that follow.
class PvpMatch : public Moxa::Core::SingletonBehaviour<PvpMatch> {
 public:
  static constexpr int32_t MatchCheckTimeout = 3;  // seconds
  static inline std::string PvpServiceUrl = "http://127.0.0.1:8080/pvp/dev";  // for development

  int32_t TestPlayerNum = 0, RobotTestPlayerNum = 12;
  std::string NowUseMatchKey;
  int32_t HeroID = 0;
  List<int32_t> potentialArray, blesseArray_id, blesseArray_qu;

  // The room that the next online scene enters. Names of hosts stay names: they are looked up when it connects.
  static void SetRoomInfo(const std::string& roomId, const std::string& token, const std::string& tcpAddr,
                          const std::string& kcpAddr, const std::string& rdpAddr, bool reconnect);
  static void SetLogTrackInfo(int32_t bufferSize, bool force, bool low, bool mid, bool high);
  static void SetLockStepInfo(int32_t netDelayValueMs, int32_t checkFrameDelayCount, int32_t frameExecCacheSize);
  // What the services say when a fight is ready. This device's own relay is told the same way.
  HIDDEN static void EnterFight(const ::orvane::zarn::world::EnterFightNotify& notice, const std::string& tcpAddr);
  static bool IsReplayMode();  // by the program's arguments
  static bool AutoTestLockstep();
  static std::string GetUsingServer();
  static std::string GetClientVersion();

  void InitPVP();
  // "host=2" opens a room for so many players and prints the code for the others, "join=CODE" takes a seat in one. With
  // "mode=ScenePvpBreed" or "mode=ScenePvp" it is no boss rush.
  static bool EnterByArguments();
  void EnterMatchPvP(int32_t playerNum, int32_t actorId, const List<int32_t>& potentials, const List<int32_t>& blessIds,
                     const List<int32_t>& blessQualities);
  void SetPreparedData(const std::string& uid, const std::string& name, int32_t heroId, bool isSolo, int32_t summonerSkillId,
                       const List<int32_t>& potentialBoxes);
  Ref<Moxa::Network::Rest::RestRequest> PvpRequest(const std::string& resource);
  void CheckMatch() {}
  void RequestPvpDisconnectInfo() {}
  void CancelMatch() {}
  std::string GetPlayerUid() const;
  std::string GetPlayerName() const { return "Player" + GetPlayerUid(); }
  PROPERTY bool InMatch() const { return inMatch; }
  void BeginMatch();
  void FinishMatch();
  void BeginMatchCheckTimer();
  void CheckMatchUpdate();
  void ShowMsgTips(const std::string& message);

 protected:
  void InitSingleton() override;

 private:
  void Update() override { CheckMatchUpdate(); }

  int64_t _nextCheckTime = 0, beginMatchTime = 0;  // UTC seconds
  bool inMatch = false;
};

}  // namespace zarn

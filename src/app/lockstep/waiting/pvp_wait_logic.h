/*
 * Holds what one client knows of the waiting room and turns it into heroes on the stage. Lobby
 * notices come in through the On methods, the local player's commands through SendInputCommand and
 * Bounce, and SceneWait calls the update methods once a frame. Members are shared pointers, so the
 * list, the local member and a handler may hold the same object. Logic for the room is in
 * pvp_wait_logic.cpp, that for the heroes' making and looks in wait_avatars.cpp.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "app/lockstep/driver/online_heroes.h"
#include "engine/core/list.h"
#include "engine/core/ordered_map.h"
#include "engine/scene/vectors.h"
#include "framework/core/singleton_behaviour.h"

namespace orvane::orvservice::lobby {
// Declared only, to keep the generated protobuf headers out of this one; code that reads a message
// has to include them itself.
class Room;
class RoomBrief;
class RoomInputNotify;
class User;
}  // namespace orvane::orvservice::lobby
namespace orvane::zarn::client {
class LobbyRoomPlayerMsg;
class PvpPlayer;
}  // namespace orvane::zarn::client

namespace zarn {

namespace Engine::Network {
class LobbyService;
}
class PvpPreparedDataCS;

// The room where players meet before a fight. Each client moves its own hero, and tells the others where that is and
// what it does; nothing here has to be the same everywhere.
class PvpWaitLogic : public Moxa::Core::SingletonBehaviour<PvpWaitLogic>, public OnlineHeroes {
 public:
  using Member = std::shared_ptr<::orvane::zarn::client::PvpPlayer>;
  using Message = ::orvane::zarn::client::LobbyRoomPlayerMsg;

  // Replaced as a whole with each room change, so pointers to its elements don't last beyond one.
  UNSAVED List<Member> m_playerList;  // in the lobby's order
  UNSAVED List<std::shared_ptr<::orvane::orvservice::lobby::RoomBrief>> m_roomList;
  UNSAVED int32_t m_RoomID = 0;
  // The same object as the player's entry in m_playerList once InitLogic has found it; a change to
  // one is a change to both.
  UNSAVED Member m_selfPlayer;
  // Stays -1 until the local hero has an info board.
  UNSAVED int32_t m_selfGroupId = -1;
  float lockInputTime = 0, lockParam = 0;  // seconds that only moving is possible: still, and after a bounce
  // Has to be set before InitLogic, which then sends positions every 0.05 s. Hero ids are taken
  // without looking them up, and heroes get an extra buff.
  bool PveTest = false;
  // From hero id and painting, as in "1002_2", to the skin position that holds the tape's colour.
  // Filled on first use.
  static OrderedMap<std::string, int32_t> TapeLightSlotIdxMap;

  PvpWaitLogic();
  ~PvpWaitLogic() override;

  PROPERTY Ptr<PlayerObj> InteractablePlayer() const { return interactablePlayer; }
  PROPERTY int32_t FightCount() const { return fightCount; }  // seconds
  // Null after StopServer.
  PROPERTY Ref<Engine::Network::LobbyService> LobbyService() const { return m_lobbyService; }
  PROPERTY Ref<PvpPreparedDataCS> PvpClientData() const;

  // ---- The connection to the lobby
  void InitConnectInfo(const std::string& name, int32_t actorId, const std::vector<uint32_t>& skins, int32_t gameMode,
                       int32_t heatMode, int32_t heatLevel);
  void InitPlayerRecordInfo(const Bytes& record, const Bytes& heat, int32_t summaryDuration);
  void StartServer();
  void StopServer();
  void UpdateServer();
  void RequestRoomList();
  void RequestRoomSwitch(int32_t roomId);
  void RequestSetUserData();

  // ---- The room
  void InitLogic(const std::string& selfId, const List<Member>& members);
  void UpdateWaitLogic(float deltaTime);
  void UpdateWaitRender(float deltaTime);
  void SetRoomTime(int32_t ms);  // its age
  void ChangeLobbySucceed();
  void OnPrepareFight(const std::string& roomId, const std::string& rdpAddr, const std::string& kcpAddr,
                      const std::string& token);
  void QuitRoom(int32_t reason);
  void OnLobbyRoomInputNty(const ::orvane::orvservice::lobby::RoomInputNotify& notice);
  void OnLobbyRoomChangeNty(const ::orvane::orvservice::lobby::Room& room, bool isSwitch);
  void OnNetPlayerEnter(Member member, bool isSwitch);
  void OnNetPlayerExit(const std::string& id);
  // False for the local player's own id, even while the room is running.
  bool CheckMessageAvailable(const std::string& id) const;
  HIDDEN static Member MakeMember(const ::orvane::orvservice::lobby::User& user);

  // ---- What players do
  void SendInputCommand(int32_t command, Fp2 direction, int32_t press) override;
  void Bounce(Fp2 speed) override;
  Ptr<PlayerObj> MainPlayer() const override;
  // Asks no CheckMessageAvailable itself; a caller with a peer's message does that first.
  void ReceivePlayerInput(Member member, const Message& message);
  // Does its own check, so it may be called with a message straight from the lobby.
  void ReceivePlayerTransform(Member member, const Message& message);

  // ---- Their heroes
  Ptr<PlayerObj> FindPlayer(const std::string& id) const;
  // Null without a member or when the hero's config row is missing. A peer's hero needs
  // InitNetPlayer afterwards.
  Ptr<PlayerObj> CreateNetPlayer(Member member, bool isBorn, bool canInteract);
  Ptr<PlayerObj> CreatePlayerPvP(int32_t heroId, Fp2 position, const std::string& bornAction,
                                 Ptr<ActorAttrBaseSet> attributes);
  void InitNetPlayer(Ptr<PlayerObj> avatar);  // unseen, until it is known where it is
  // Does nothing for a hero that is already active.
  void ActivePlayer(Ptr<PlayerObj> avatar, Member member);
  static void ApplyAvartarColorAndSkin(Ptr<PlayerObj> avatar, const std::vector<uint32_t>& skins);
  static void PlayAvatarTapeEffect(Ptr<Object> avatarScript, const std::vector<uint32_t>& skins);
  Ptr<PlayerObj> GetNearestPlayer(Ptr<PlayerObj>) const { return {}; }
  void UpdateNearestPlayer() {}

 protected:
  void InitSingleton() override;
  void UninitSingleton() override;

 private:
  // Requires MainPlayer to be there.
  Message Describe(int32_t kind) const;  // the local player, as the others will see it
  void Send(const Message& message);
  void UpdateBounces(float deltaTime);
  void UpdatePosition(float deltaTime);
  void UpdateCountdown(float deltaTime);
  void SetGameMode(PlayerObj& avatar, const Member& member, int32_t gameMode);
  // Null when nobody has the id.
  const Member* FindMember(const std::string& id) const;
  static bool TryGetHero(const Member& member, int32_t& heroId);

  // By player id. This map owns them, while the heroes' SmoothObject refers to them, so an entry
  // must last as long as its hero is drawn.
  OrderedMap<std::string, Own<VisualObject>> visuals;  // what is seen of the others
  Ptr<PlayerObj> interactablePlayer;
  Ref<Engine::Network::LobbyService> m_lobbyService;
  // The least time between two positions, then the time since the last look at the place and since
  // the last forced sending.
  float mMoveSendDelay = 0.1f, mMoveSendTime = 0, mMoveSendForceTime = 0;  // seconds
  // The first place is one where no hero stands, so the first real one is sent. The other is how
  // far from a hero interacting with it works.
  Vector2 mLastSendPos{-9999, -9999}, interactExtend{3, 3};
  // Bounce periods finished in the room's life, and seconds left before the fight.
  int32_t bounceCounter = 0, fightCount = 0;
  float roomTime = 0, prepareTime = 0;
  // The first turns true with the first room time, and bounces wait for it; the second starts the
  // countdown.
  bool firstSetTime = false, fightPrepare = false;
};

}  // namespace zarn

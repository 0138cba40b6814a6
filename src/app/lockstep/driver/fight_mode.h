#pragma once

#include <cstdint>
#include <string>

#include "app/lockstep/driver/online_heroes.h"
#include "math/support/online_rooms.h"

class FightExDataAttrSync;

namespace zarn {

class ActorPVP;

// What the clock asks of the mode that runs, and what all modes do with the heroes of a room. The arena, the boss rush and
// the fens of a team derive from it, and each says in PvpDefine that it is there.
class FightMode : public OnlineHeroes {
 public:
  Ptr<PlayerObj> curWatchPlayer;  // whom the local player watches who is out
  bool m_preloadFinished = false;  // the fight waits for it

  virtual void InitLogic(uint64_t selfUid, const List<Ref<PvpNetPlayerInfo>>& playerList) = 0;  // the members of the room
  virtual void UpdatePVPLogic(Fp dt) = 0;  // in each step, after the battle
  HIDDEN virtual void UpdateView(float /*deltaTime*/) {}  // for each picture
  virtual void ShowBoards();  // above all heroes, once there is a window for them
  virtual void QuitFight(int32_t type) = 0;
  HIDDEN virtual void RecvPlayerAttrSync(uint64_t /*playerUid*/, const ::FightExDataAttrSync&) {}
  virtual void RequestQuitFight(int32_t /*type*/) {}

  Ptr<ActorPVP> InstallPVPActor(int32_t index, const std::string& name, uint64_t playerId, Ptr<PlayerObj> playerObj);
  List<Ptr<PlayerObj>> Actors() const override;

  // Those that there are: the arena, the boss rush, the fens of a team.
  HIDDEN static List<Ptr<FightMode>> Running();

 protected:
  static constexpr int32_t firstActorId = 1000;  // all clients number actors alike

  static Ptr<PlayerObj> MakeHero(const std::string& logic, const Own<ActorSettings>& settings);
  static void TagHero(PlayerObj& hero);  // some effects are weaker on players
  static void DescribeOwnHero(int32_t heroId);  // to scripts and services; what it gains is added later
  static void SayGoodbye();  // the others then know that this player won't come back
};

}  // namespace zarn

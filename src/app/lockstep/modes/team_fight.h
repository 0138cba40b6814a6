#pragma once

#include <memory>

#include "app/lockstep/driver/actor_pvp.h"
#include "app/lockstep/driver/fight_mode.h"
#include "math/support/online_rooms.h"

namespace zarn {

// What the boss rush and the dungeon of a team have in common: the members of a room fight on one side. Scripts lead the
// run; they send and receive what else the others must know.
class TeamFight : public FightMode {
 public:
  uint64_t m_selfUid = 0;
  List<Ref<PvpNetPlayerInfo>> m_playerList;  // as the room has them

  TeamFight();
  ~TeamFight() override;

  void InitLogic(uint64_t selfUid, const List<Ref<PvpNetPlayerInfo>>& playerList) override;
  void CreateAllPlayer();
  Ptr<PlayerObj> CreatePlayer(int32_t heroID, Fp2 bornPos, const std::string& bornAction, const std::string& skinName);
  void RenewHeroes();
  static Fp2 GetBornPosition(int32_t index);
  void UpdatePVPLogic(Fp dt) override;
  void BattleStart();
  void GatherAt(Fp2 place, int32_t staying);  // beside each other, as far as there is room; without some, a bit for each
  Ptr<PlayerObj> GetMainPlayer() const;
  void SendSelfPlayerAttrSync(Ptr<ActorAttrBaseSet> attrBase, bool mergeSelfPlayerHpMp);
  bool ChangeWatchPlayer();
  List<Ptr<PlayerObj>> ReviveAllPlayer();
  void QuitFight(int32_t type) override;
  void RequestDelPveDisconnectInfo();

  HIDDEN void RecvPlayerAttrSync(uint64_t uid, const ::FightExDataAttrSync& attrFp) override;
  void RequestQuitFight(int32_t type) override { QuitFight(type); }
  Ptr<PlayerObj> MainPlayer() const override { return GetMainPlayer(); }

 protected:
  // Where the modes differ
  virtual void PrepareHero(PlayerObj&) {}  // before it is placed
  virtual bool SyncsFlasks() const { return false; }
  virtual bool IsKeptByServices(bool /*hasRelay*/) const { return true; }  // for those who come back
  virtual const char* Name() const = 0;
  virtual Ptr<Moxa::Core::DelegatedBehaviour> Scene() const = 0;
  virtual void LeaveScene() = 0;

 private:
  void CreateMember(int32_t index, const PvpNetPlayerInfo& member);
  static void Hide(PlayerObj& hero);
  static void Bring(PlayerObj& hero, Fp2 place);

  std::unique_ptr<::FightExDataAttrSync> m_syncAttrCached;
};

}  // namespace zarn

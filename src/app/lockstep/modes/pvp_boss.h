#pragma once

#include "app/lockstep/modes/fight_scene.h"
#include "app/lockstep/modes/team_fight.h"

namespace orvane::orvservice::fight {
class FighterInfo;
}

namespace zarn {

class MonsterInBossRushConfigFixedPointWrap;

// Several players against bosses. Scripts lead through the stages, rewards and shops.
class PvpBossLogic : public Moxa::Core::SingletonBehaviour<PvpBossLogic>, public TeamFight {
 public:
  PROPERTY bool PreloadFinished() const { return m_preloadFinished; }
  void SetPreloadFinished(bool finished) { m_preloadFinished = finished; }

  static Ptr<PlayerObj> CreateMonster(int32_t id);
  static void ApplyReward(int32_t type, int32_t value, Ptr<PlayerObj> player);  // an EBossRushRewardType
  bool HasFreeTimeScale() const override;

 protected:
  void InitSingleton() override;
  void UninitSingleton() override;
  void PrepareHero(PlayerObj& hero) override;
  bool IsKeptByServices(bool hasRelay) const override { return hasRelay; }
  const char* Name() const override { return "BattleTeamBossRush"; }
  Ptr<Moxa::Core::DelegatedBehaviour> Scene() const override;
  void LeaveScene() override;
};

class ScenePvpBoss : public FightScene<ScenePvpBoss> {
 public:
  enum class BossrushMode : int32_t { Single = 0, Network = 1, Coop = 2 };

  static inline BossrushMode s_BossrushMode = BossrushMode::Network;
  static inline std::shared_ptr<::orvane::orvservice::fight::FighterInfo> s_RunAsSinglePlayerFighterInfo;  // in Single mode

  Task<> Enter() override;
  Task<> Exit() override;
  HIDDEN void OnGUI() override { DrawDebugUI(gameObject()); }
  void DebugUpdate(float delta) const;  // V revives all, N brings them here
  // Single mode: one player in a room that is only made up. The bytes are a BossRushFightPlayerData.
  static void InitFakeSinglePlayerFighterInfo(const Bytes& bsBuf);
  static void ClearFakeFighterInfo();

 protected:
  FightMode& Logic() const override { return *PvpBossLogic::Instance(); }
  const char* SceneName() const override { return "ScenePvpBoss"; }
  void ReadFighter(const std::string& id, const std::string& userData, PvpNetPlayerInfo& member) const override;
  void ForgetFighters() const override;

 private:
  void LoginSucc(std::shared_ptr<const FieldInfo> roomData) const;
};

}  // namespace zarn

#pragma once

#include "app/lockstep/modes/fight_scene.h"
#include "app/lockstep/modes/team_fight.h"

namespace zarn {

// Several players in one dungeon, which scripts lead through.
class PvpBreedLogic : public Moxa::Core::SingletonBehaviour<PvpBreedLogic>, public TeamFight {
 public:
  PROPERTY bool PreloadFinished() const { return m_preloadFinished; }
  void SetPreloadFinished(bool finished) { m_preloadFinished = finished; }

  static Fp2 GetBornPositionPhaseFive(int32_t index, int32_t count);

 protected:
  void InitSingleton() override;
  void UninitSingleton() override;
  void PrepareHero(PlayerObj& hero) override;
  bool SyncsFlasks() const override { return true; }
  const char* Name() const override { return "BattleTeamBreed"; }
  Ptr<Moxa::Core::DelegatedBehaviour> Scene() const override;
  void LeaveScene() override;
};

class ScenePvpBreed : public FightScene<ScenePvpBreed> {
 public:
  Task<> Enter() override;
  Task<> Exit() override;
  HIDDEN void OnGUI() override { DrawDebugUI(gameObject()); }
  void DebugUpdate(float delta) const;  // V begins anew, N brings the others here, dead
  // In the mode for tests, each entry plays the next of some stages, without the scripts of the dungeon.
  bool FightTestFun();

 protected:
  FightMode& Logic() const override { return *PvpBreedLogic::Instance(); }
  const char* SceneName() const override { return "ScenePvpBreed"; }
  void ReadFighter(const std::string& id, const std::string& userData, PvpNetPlayerInfo& member) const override;
  void ForgetFighters() const override;
  std::string DescribeFighter(const PvpPreparedDataCS& prepared) const override;

 private:
  void CreateTestBattle();
  void LoginSucc(std::shared_ptr<const FieldInfo> roomData);
};

}  // namespace zarn

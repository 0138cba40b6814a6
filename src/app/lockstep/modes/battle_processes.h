#pragma once

#include <string>

#include "app/battle/core/battle_process_base.h"
#include "app/vfx/playing_effect.h"
#include "engine/core/list.h"
#include "fixed/fp_vector.h"

namespace zarn {
class PlayerInput;
}

// How the heroes of a team come into a room and leave it. Scripts make these, and the battle runs them. The Breed ones are
// for modes that lead from stage to stage; the sample's fens are one world and need none.
namespace zarn::GamePlay {

inline const Fp roomForNames = Fp::One + Fp::Point5;  // from one hero to the next, where names stand above them

// They step out of a portal left of where the room begins, and walk there by themselves.
class BattleProcess_Enter : public BattleProcessBase {
 public:
  std::string enterPortalFX = "Scene/portal_603", enterSelfFX = "Scene/portal_602";

  void Start(const std::string& prm) override;
  void Update(DeltaTimeAndScale dt) override;
  bool IsFinished() override { return m_finish; }
  void Terminate() override;

 protected:
  virtual Fp2 Born() const;                  // where the room begins
  virtual Fp WayIn() const = 0;              // so far left of it
  virtual Fp Gap() const { return {}; }      // from one hero to the next
  virtual void Prepare(PlayerObj&) const {}  // before it is placed
  virtual void Block(PlayerInput&) const {}  // what would disturb the walk
  virtual void OpenBounds() const = 0;
  virtual void CloseBounds() const;
  virtual bool HoldsPlaces() const { return false; }  // whoever is pushed back comes again

 private:
  void Place(PlayerObj& hero, Fp2 place) const;

  bool m_finish = false;
  Fp m_hideFreezeTime, m_waitTime;
  PlayingEffect m_focusFx;
  List<Ptr<PlayerObj>> m_Arrived;
};

class BattleProcess_EnterFight : public BattleProcess_Enter {
 protected:
  Fp WayIn() const override;
  Fp Gap() const override { return 1; }
  void Block(PlayerInput& input) const override;
  void OpenBounds() const override;
};

class BattleProcess_CoopBreedEnterFight : public BattleProcess_EnterFight {
 public:
  float RunDistance = 0;  // 0: the usual one

 protected:
  Fp WayIn() const override;
  void Prepare(PlayerObj& hero) const override;
  void CloseBounds() const override;
};

class BattleProcess_TeamBreedEnterFight : public BattleProcess_EnterFight {
 protected:
  Fp2 Born() const override;
  Fp Gap() const override { return roomForNames; }
};

class BattleProcess_TeamBossEnterFight : public BattleProcess_EnterFight {
 protected:
  Fp2 Born() const override;
  Fp Gap() const override { return roomForNames; }
  void Block(PlayerInput& input) const override;
  bool HoldsPlaces() const override { return true; }
};

class BattleProcess_CoopBreedEnterRestRoom : public BattleProcess_Enter {
 public:
  void Terminate() override;

 protected:
  Fp WayIn() const override { return 5; }
  void OpenBounds() const override;
};

class BattleProcess_TeamBreedEnterRestRoom : public BattleProcess_CoopBreedEnterRestRoom {
 protected:
  Fp2 Born() const override;
};

// The way out opens at the right. It ends when the first of them is there.
class BattleProcess_CoopBreedExitStageToRight : public BattleProcessBase {
 public:
  bool IsBoss = false, IsFightRoom = true;

  void Start(const std::string& prm) override;
  void Update(DeltaTimeAndScale dt) override;
  bool IsFinished() override { return m_finished; }
  void Terminate() override {}

 private:
  bool m_finished = false;
  Fp2 m_exitPos;
};

class BattleProcess_TeamBreedExitStageToRight : public BattleProcess_CoopBreedExitStageToRight {};

// After a round of bosses they vanish, and stand together again where the stage begins.
class BattleProcess_TeamBossEndStage : public BattleProcessBase {
 public:
  void Start(const std::string& prm) override;
  void Update(DeltaTimeAndScale dt) override;
  bool IsFinished() override { return finished; }
  void Terminate() override;

 private:
  bool finished = false;
  Fp elapseTime;
};

}  // namespace zarn::GamePlay

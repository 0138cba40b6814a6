#pragma once

#include <string>

#include "app/battle/values.h"
#include "engine/core/list.h"
#include "engine/scene/component.h"
#include "math/support/param_set.h"

namespace zarn {

class BehitSplitter;
namespace Treelet {
class BehaviourTree;
class Node;
}  // namespace Treelet

// Runs the behaviour tree of an actor.
class PlayerAIBase : public Component {
 public:
  UNSAVED bool Pausing = false;

  HIDDEN static Ptr<PlayerObj> OwnerOf(const Ptr<Object>& agent);  // none when a tree runs for something else
  PROPERTY virtual Ptr<PlayerObj> Owner() const = 0;
  PROPERTY virtual std::string AIName() const = 0;
  PROPERTY virtual Fp UpdateInterval() const = 0;
  virtual void SetUpdateInterval(Fp interval) = 0;
  PROPERTY virtual bool IsValid() const = 0;
  PROPERTY virtual bool EnableWhenBattleHoldLogic() const = 0;
  virtual void SetEnableWhenBattleHoldLogic(bool enable) = 0;
  virtual bool Init(Ptr<PlayerObj> owner, const std::string& aiName) = 0;  // false when there is no such tree
  virtual void StartAI(Ptr<ParamSet> param) = 0;
  virtual void StopAI() = 0;
  virtual void Release() = 0;
  virtual void DoUpdate(Fp interval) = 0;
  virtual void OnBeHit(Ptr<ActorHitResult> hitResult) = 0;
  PROPERTY virtual bool AIStarted() const = 0;
};

// Stays on the actor's object over its pooled lives.
class PlayerAI_Treelet : public PlayerAIBase {
 public:
  UNSAVED bool Started = false;
  UNSAVED Ptr<PlayerObj> m_owner;
  UNSAVED std::string m_aiName;
  UNSAVED Fp m_updateInterval;
  UNSAVED bool m_EnableWhenBattleHoldLogic = false;
  UNSAVED bool m_behitAndPassiveState = false;  // it reacts to a hit that still throws it about
  UNSAVED Ptr<BehitSplitter> m_passiveBehitSplitter;
  UNSAVED List<Ptr<Treelet::Node>> m_behitNode;
  UNSAVED Fp m_BehitProcCD;  // until the next reaction
  HIDDEN Ref<Treelet::BehaviourTree> m_tree;

  PROPERTY Ptr<PlayerObj> Owner() const override { return m_owner; }
  PROPERTY std::string AIName() const override { return m_aiName; }
  PROPERTY std::string AIResPath() const { return m_aiName; }
  PROPERTY Fp UpdateInterval() const override { return m_updateInterval; }
  void SetUpdateInterval(Fp interval) override { m_updateInterval = interval; }
  PROPERTY bool IsValid() const override { return static_cast<bool>(m_tree); }
  PROPERTY bool EnableWhenBattleHoldLogic() const override { return m_EnableWhenBattleHoldLogic; }
  void SetEnableWhenBattleHoldLogic(bool enable) override { m_EnableWhenBattleHoldLogic = enable; }
  bool Init(Ptr<PlayerObj> owner, const std::string& aiName) override;
  void StartAI(Ptr<ParamSet> param) override;
  void StopAI() override;
  void Release() override;
  void DoUpdate(Fp interval) override;
  void OnBeHit(Ptr<ActorHitResult> hitResult) override;
  PROPERTY bool AIStarted() const override { return Started; }
  void SetBehitProcCD(Fp seconds) { m_BehitProcCD = seconds; }
  HIDDEN void ForgetLife();  // for the next actor in this body

 private:
  void ReturnTree();

  Ptr<Treelet::BehaviourTree> m_updatedTree;
};

}  // namespace zarn

#pragma once

#include "app/ai/ai_task.h"
#include "app/battle/values.h"
#include "engine/core/list.h"

namespace zarn::GamePlay::AINodes {

class WaitRandom : public Treelet::ActionTask {
 public:
  BBParameter<ValueRange> waitTime{{1, 2}};
  UNSAVED Fp m_waitTime = 1;

 protected:
  void OnExecute() override;
  void OnUpdate() override;
};

// Runs one of its nodes, and fails when none was drawn. It draws at the start and after each reset.
class AIRandomSelector : public Treelet::Node {
 public:
  UNSAVED int32_t randRunningNodeIndex = -1;

 protected:
  void Draw(const List<Fp>& weights);
  Treelet::Status Perform(const Ptr<Object>& agent, Treelet::Blackboard& blackboard) override;
  void OnGraphStarted() override { OnReset(); }
};

class RandomSelectorWithWeight : public AIRandomSelector {
 public:
  List<Fp> Weights{Fp(1)};

 protected:
  void OnReset() override;
};

class RandomSelectorWithWeightExpression : public AIRandomSelector {
 public:
  List<ActionLogicParamFloat> Weights{ActionLogicParamFloat(1)};
  UNSAVED List<Fp> m_listW;

  void reEvaluate();

 protected:
  void OnReset() override;
};

}  // namespace zarn::GamePlay::AINodes

/*
 * Waits for a random time, or runs one connection drawn by weight. The draw belongs to the reset,
 * not to Perform: Draw stores the index, and Perform goes on with that same connection until the
 * next reset. The variant with expressions works out its weights just before it draws.
 */
#include "app/ai/random_nodes.h"

#include "app/ai/ai_utils.h"
#include "engine/graph/graph.h"
#include "math/trace/fsp_debuger.h"

namespace zarn::GamePlay::AINodes {

using Treelet::Status;

void WaitRandom::OnExecute() {
  FSP_TRACK(530);
  m_waitTime = AIUtils::RandomRange(waitTime.Get().Min, waitTime.Get().Max);
}

void WaitRandom::OnUpdate() {
  FSP_TRACK(531);
  if (elapsedTime >= m_waitTime) EndAction();
}

void AIRandomSelector::Draw(const List<Fp>& weights) {
  FSP_TRACK(532);
  randRunningNodeIndex = -1;
  if (!graph()->isRunning()) return;  // a tree that ends draws no more
  Fp total;
  for (const Fp weight : weights) total += weight;
  // With weights 1 and 3 and a random factor of 0.5, drawn is 2. The sums are 1, then 4, and 4 is
  // the first above 2, so index 1 wins.
  const Fp drawn = total * AIUtils::RandomRange(0, 1);
  Fp sum;
  for (int32_t i = 0; i < weights.Count() && i < out.Count(); ++i) {
    sum += weights[static_cast<size_t>(i)];
    // Equality moves on, so a weight of 0 is not chosen even when drawn is 0. If all weights are
    // 0, the index stays -1 and Perform fails.
    if (sum <= drawn) continue;
    randRunningNodeIndex = i;
    return;
  }
}

Status AIRandomSelector::Perform(const Ptr<Object>& agent, Treelet::Blackboard& blackboard) {
  FSP_TRACK(533, randRunningNodeIndex);
  const int32_t chosen = randRunningNodeIndex;
  if (chosen < 0 || chosen >= out.Count()) return Status::Failure;
  for (int32_t i = 0; i < out.Count(); ++i) {
    // Whatever an earlier draw left running is stopped here, while the chosen node keeps its
    // progress.
    if (i != chosen) out[static_cast<size_t>(i)].Reset();
  }
  return out[static_cast<size_t>(chosen)].Execute(agent, blackboard);
}

void RandomSelectorWithWeight::OnReset() { Draw(Weights); }

void RandomSelectorWithWeightExpression::OnReset() {
  if (graph()->isRunning()) reEvaluate();
  Draw(m_listW);
}

void RandomSelectorWithWeightExpression::reEvaluate() {
  FSP_TRACK(534);
  m_listW.clear();
  for (ActionLogicParamFloat& weight : Weights) m_listW.push_back(weight.Evaluate());
}

}  // namespace zarn::GamePlay::AINodes

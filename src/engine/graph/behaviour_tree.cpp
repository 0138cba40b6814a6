/*
 * Runs a tree of nodes from the first one at each Tick. Nodes execute those they are connected to
 * and answer with a status; after Running, Chain, Parallel and Repeat go on from the progress they
 * keep, otherwise they start over. NestedTree runs its own copy of another tree, taking variables
 * in at the start and handing them back at the end.
 */
#include "engine/graph/behaviour_tree.h"

namespace zarn::Treelet {

// Nodes run inside those that lead to them.
void BehaviourTree::OnLoaded() {
  Graph::OnLoaded();
  // Execution is nested calls, so a ring would recurse without end.
  RefuseRings();
}

void BehaviourTree::Tick() {
  if (nodes.empty()) return;
  const Ref<Node> first = nodes[0];
  if (first->status != Status::Running) first->Reset();
  lastStatus = first->Execute(agent(), blackboard);
  if (!repeat && lastStatus != Status::Running) Stop(lastStatus != Status::Failure);
}

Status Chain::Run(Status passing, const Ptr<Object>& agent, Blackboard& blackboard) {
  const int reached = status == Status::Running ? current : 0;
  for (int i = recheck ? 0 : reached; i < out.Count(); ++i) {
    // With recheck, nodes before the reached one have already ended and must be reset to run anew.
    if (i < reached && out[i].target->status != Status::Running) out[i].Reset();
    const Status result = out[i].Execute(agent, blackboard);
    if (result == passing || result == Status::Optional) continue;
    if (result == Status::Resting) return result;
    // If a rechecked Sequence had reached node 2 and node 0 now answers Running, nodes 1 and 2 are
    // reset and node 0 becomes the current one.
    for (int later = i + 1; later <= reached && later < out.Count(); ++later) out[later].Reset();
    current = i;
    return result;
  }
  // An empty chain ends here too: a Sequence succeeds, a Select fails.
  return passing;
}

Status Parallel::Perform(const Ptr<Object>& agent, Blackboard& blackboard) {
  if (status != Status::Running) isDone.assign(out.size(), false);
  Status result = Status::Success;
  for (size_t i = 0; i < out.size(); ++i) {
    if (isDone[i]) continue;
    const Status one = out[i].Execute(agent, blackboard);
    if (one == Status::Failure) {
      // One failure resets all nodes, finished ones included; those further on aren't executed in
      // this update.
      for (const Connection& other : out) other.Reset();
      return one;
    }
    isDone[i] = one == Status::Success || one == Status::Optional;
    if (!isDone[i]) result = Status::Running;
  }
  return result;
}

Status Repeat::Perform(const Ptr<Object>& agent, Blackboard& blackboard) {
  if (out.empty()) return Status::Optional;
  if (status != Status::Running) rounds = 0;
  const Status result = out[0].Execute(agent, blackboard);
  if (result == Status::Running || result == Status::Resting) return result;
  // With times at 3, two rounds answer Running and the third gives its own result. Counting starts
  // at 1, so 0 doesn't match and the rounds go on.
  if (++rounds == times) return result;
  out[0].Reset();
  return Status::Running;
}

Status Guard::Perform(const Ptr<Object>& agent, Blackboard& blackboard) {
  if (out.size() < 2) return Status::Optional;
  // The condition is reset at each update so that it is tested afresh.
  out[0].Reset();
  const Status condition = out[0].Execute(agent, blackboard);
  if (condition == Status::Success) return out[1].Execute(agent, blackboard);
  out[1].Reset();
  return condition == Status::Resting ? condition : Status::Optional;
}

Status NestedTree::Perform(const Ptr<Object>& agent, Blackboard& blackboard) {
  const Ref<BehaviourTree> asset = Asset();
  if (!asset || asset->nodes.empty()) return Status::Optional;
  if (status == Status::Resting) Begin(asset, agent, blackboard);
  const Ref<BehaviourTree> running = instance;
  running->Update(graph()->deltaTime);
  const Status result = running->rootStatus();
  // Variables go back only when the tree has ended by itself; OnReset stops it without copying
  // them.
  if (result != Status::Running) End(blackboard);
  return result;
}

void NestedTree::Begin(const Ref<BehaviourTree>& asset, const Ptr<Object>& agent, const Blackboard& outer) {
  if (!instance || !(source == asset)) {
    source = asset;
    instance = asset->CloneAs<BehaviourTree>();
  }
  for (const auto& [inner, name] : variables) {
    // The first name is the inner tree's, the second the outer one's. A variable missing outside
    // leaves the copy's own value.
    if (const Any* value = outer.Find(name)) instance->blackboard.Set(inner, *value);
  }
  instance->Start(agent, nullptr, UpdateMode::Manual);
}

void NestedTree::End(Blackboard& outer) {
  for (const auto& [inner, name] : variables) {
    if (const Any* value = instance->blackboard.Find(inner)) outer.Set(name, *value);
  }
}

void NestedTree::OnReset() {
  if (instance) instance->Stop(true);
}

void NestedTree::OnDetached() {
  if (instance) instance->Detach();
}

}  // namespace zarn::Treelet

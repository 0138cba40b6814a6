/*
 * Walks through a graph one node at a time. OnStarted enters the first node, Run executes the
 * current one, and Continue leaves it and enters the next, all nested on one stack as long as no
 * node waits. Tick runs a waiting node again. DialogueNode lets a node's own code lead the tree
 * on.
 */
#include "engine/graph/dialogue_tree.h"

#include "engine/core/log.h"

namespace zarn::Treelet {
namespace {

// More nodes than that go on without a wait only when they lead in a ring.
constexpr int maxDepth = 500;

}  // namespace

void DialogueTree::OnStarted() {
  current = nullptr;
  if (nodes.empty()) Stop(true);
  else Enter(nodes[0]);
}

void DialogueTree::Tick() {
  if (current && current->status == Status::Running) Run();
}

void DialogueTree::Continue(int connection) {
  if (!isRunning() || !current) return;
  const Ref<Node> left(current);
  // Leaving first makes an Execute that is still on the stack drop its result, so the status set
  // here stands.
  left->Leave();
  if (left->status != Status::Failure) left->status = Status::Success;
  const bool exists = connection >= 0 && connection < left->out.Count();
  if (exists) Enter(left->out[connection].target);
  else Stop(true);
}

void DialogueTree::Enter(const Ptr<Node>& node) {
  if (depth == maxDepth) {
    Log(LogLevel::Error, "Treelet", name() + ": its nodes go round in a ring without a wait");
    return Stop(false);
  }
  ++depth;
  current = node;
  ++entries;
  node->status = Status::Resting;
  Run();
  --depth;
}

void DialogueTree::Run() {
  // Each entry counts up, so a node that led on during Execute, even back to itself, isn't
  // continued twice.
  const uint32_t entry = entries;
  const Ref<Node> node(current);
  const Status result = node->Execute(agent(), blackboard);
  if (!isRunning() || entry != entries || result == Status::Running) return;
  if (result != Status::Failure) Continue(0);
  else if (node->out.size() > 1) Continue(1);
  else Stop(false);
}

void DialogueNode::Continue(int connection) {
  const Ptr<DialogueTree> dialogue = Cast<DialogueTree>(graph());
  if (!dialogue || !(dialogue->currentNode() == this)) return;
  status = Status::Success;
  try {
    dialogue->Continue(connection);
  } catch (...) {
    LogError();
  }
}

Status DialogueNode::Perform(const Ptr<Object>& agent, Blackboard& blackboard) {
  if (status != Status::Running) return OnExecute(agent, blackboard);
  OnUpdate();
  return status;
}

}  // namespace zarn::Treelet

/*
 * Runs the nodes of a story dialogue: each declares itself to its tree and mostly stays Running
 * until something calls Continue with the index of a connection. Statements and choices wait for a
 * call from outside, while action nodes check a time and a blackboard result in OnUpdate.
 */
#include "app/cutscene/dialogue/dialogue_nodes.h"

#include <algorithm>

#include "app/cutscene/dialogue/dialogue_tree_controller.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "math/support/pvp_define.h"

namespace zarn::ZarnDialogue {

using Treelet::Status;

Ptr<ZarnDialogueTree> ZarnDTNode::ZarnDlgTree() const { return Cast<ZarnDialogueTree>(graph()); }

void ZarnDTNode::Declare() {
  if (const Ptr<ZarnDialogueTree> tree = ZarnDlgTree()) tree->Declaration(this);
}

Status ZarnStatementNode::OnExecute(const Ptr<Object>&, Treelet::Blackboard&) {
  Declare();
  return Status::Running;
}

Status ZarnChoiceListNode::OnExecute(const Ptr<Object>&, Treelet::Blackboard&) {
  Declare();
  return Status::Running;
}

void ZarnChoiceListNode::Confirm(int32_t index) {
  if (index < 0 || index >= AvailableChoices.Count()) {
    return Log(LogLevel::Error, "GamePlay", Format("{0}: there is no choice {1}", graph() ? graph()->name() : "", index));
  }
  const std::string& result = AvailableChoices[index]->DialogResult;
  const auto controller = graph() ? Cast<ZarnDialogueTreeController>(graph()->agent()) : nullptr;
  // Written before Continue, so that the nodes that follow can already read it.
  if (!result.empty() && controller) controller->SetBlackboardValue("dialogResult", result);
  Continue(index);
}

Status ZarnActionNode::OnExecute(const Ptr<Object>&, Treelet::Blackboard& blackboard) {
  // Cleared before Declare, so that the result of an earlier action node isn't taken for this
  // one's.
  blackboard.Set(BBActionResult, std::string());
  m_waitTime = PvpDefine::GetFpUnknown(WaitTime);
  const bool waitsForOne =
      std::any_of(ListAction.begin(), ListAction.end(), [](const auto& action) { return action.WaitResult; });
  if (!ListAction.empty() && !Results.empty() && !waitsForOne) ListAction.back().WaitResult = true;
  Declare();
  return Results.empty() && m_waitTime <= 0 ? Status::Success : Status::Running;
}

void ZarnActionNode::OnUpdate() {
  if (m_waitTime > 0 && elapsedTime < m_waitTime) return;
  int32_t index = 0;
  if (!Results.empty()) {
    const Any* result = graph()->blackboard.Find(BBActionResult);
    // With the results "win" and "lose", a written "lose" gives 1 and takes the second connection.
    // An unknown result gives -1, and the node keeps waiting.
    index = result != nullptr ? Results.IndexOf(Format("{0}", *result)) : -1;
  }
  if (index >= 0) Continue(index);
}

}  // namespace zarn::ZarnDialogue

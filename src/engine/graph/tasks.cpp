/*
 * Turns the steps of tasks into a node's status. An action stays Running from its OnExecute until
 * End stores an outcome, whether that comes from EndAction, an error or a reset; a condition
 * answers at once.
 */
#include "engine/graph/tasks.h"

namespace zarn::Treelet {

Status ActionTask::Perform(const Ptr<Object>& agentNow, Blackboard&) {
  agent = agentNow;
  try {
    if (isActive) {
      OnUpdate();
    } else {
      // Set before OnExecute, so that an EndAction inside it counts and the outcome is returned at
      // once.
      isActive = true;
      OnExecute();
    }
  } catch (...) {
    // Lets OnStop run before the error goes on to Execute, which logs it.
    EndAction(false);
    throw;
  }
  return isActive ? Status::Running : outcome;
}

void ActionTask::EndAction(bool success) { End(success ? Status::Success : Status::Failure); }

void ActionTask::OnReset() { End(Status::Resting); }

void ActionTask::End(Status result) {
  if (!isActive) return;
  // Cleared first, so an EndAction inside OnStop does nothing.
  isActive = false;
  outcome = result;
  OnStop();
}

Status ConditionTask::Perform(const Ptr<Object>& agentNow, Blackboard&) {
  agent = agentNow;
  return OnCheck() != invert ? Status::Success : Status::Failure;
}

namespace Tasks::Actions {

void SetFp::OnExecute() {
  const Fp operand = Fp::Convert(valueB.Get());
  const Fp value = valueA.Get();
  switch (Operation) {
    case OperationMethod::Set: valueA.Set(operand); break;
    case OperationMethod::Add: valueA.Set(value + operand); break;
    case OperationMethod::Subtract: valueA.Set(value - operand); break;
    case OperationMethod::Multiply: valueA.Set(value * operand); break;
    case OperationMethod::Divide: valueA.Set(value / operand); break;
  }
  EndAction();
}

void SetText::OnExecute() {
  valueA.Set(valueB.Get());
  EndAction();
}

}  // namespace Tasks::Actions

}  // namespace zarn::Treelet

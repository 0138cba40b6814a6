#pragma once

#include "engine/graph/node.h"
#include "engine/graph/parameter.h"

namespace zarn::Treelet {

// What a graph does or asks, without caring what comes next.
class Task : public Node {
 protected:
  Ptr<Object> agent;  // for whom the graph runs
};

// Starts with OnExecute; from the next update on comes OnUpdate, until somebody calls EndAction.
class ActionTask : public Task {
 public:
  void EndAction(bool success = true);  // nothing when it has ended before

 protected:
  virtual void OnExecute() {}
  virtual void OnUpdate() {}
  virtual void OnStop() {}  // once for each start, also when it is reset

  Status Perform(const Ptr<Object>& agent, Blackboard& blackboard) final;
  void OnReset() final;

 private:
  void End(Status result);

  bool isActive = false;
  Status outcome = Status::Failure;
};

class ConditionTask : public Task {
 public:
  bool invert = false;

 protected:
  virtual bool OnCheck() = 0;
  Status Perform(const Ptr<Object>& agent, Blackboard& blackboard) final;
};

namespace Tasks::Actions {

enum class OperationMethod : int32_t { Set, Add, Subtract, Multiply, Divide };

// Computes with a variable. The operand is text, so that no float comes near it.
class SetFp : public ActionTask {
 public:
  BBParameter<Fp> valueA;
  OperationMethod Operation = OperationMethod::Set;
  BBParameter<std::string> valueB;

 protected:
  void OnExecute() override;
};

// Remembers a text.
class SetText : public ActionTask {
 public:
  BBParameter<std::string> valueA, valueB;

 protected:
  void OnExecute() override;
};

}  // namespace Tasks::Actions

}  // namespace zarn::Treelet

#pragma once

#include "engine/graph/graph.h"

namespace zarn::Treelet {

// A spoken line or an answer.
struct Statement {
  std::string text;
  std::string audio;
  std::string meta;
};

// Is at one node at a time. A node is entered inside the call that leads to it. It goes on when somebody calls
// Continue, which may happen while it is still being entered, or when the node itself has an end: success leads
// on through the first connection, failure through the second.
class DialogueTree : public Graph {
 public:
  PROPERTY const Ptr<Node>& currentNode() const { return current; }
  // Without such a connection the dialogue ends well.
  void Continue(int connection = 0);

 protected:
  void OnStarted() override;
  void Tick() override;

 private:
  void Enter(const Ptr<Node>& node);
  void Run();

  Ptr<Node> current;
  uint32_t entries = 0;
  int depth = 0;  // of nodes entered inside each other
};

// Declares itself and waits until somebody continues the dialogue.
class DialogueNode : public Node {
 public:
  // Ends the node, and the dialogue goes on. An error on the way is logged.
  void Continue(int connection = 0);

 protected:
  virtual Status OnExecute(const Ptr<Object>& agent, Blackboard& blackboard) = 0;  // when it is entered
  virtual void OnUpdate() {}                                                      // at each update while it runs
  Status Perform(const Ptr<Object>& agent, Blackboard& blackboard) final;
};

}  // namespace zarn::Treelet

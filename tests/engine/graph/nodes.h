#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/graph/behaviour_tree.h"
#include "engine/graph/dialogue_tree.h"
#include "engine/graph/graph_owner.h"
#include "engine/graph/tasks.h"

namespace zarn {

// Notes what happens to it: "a+" begins, "a." is updated, "a-" has stopped; and does what the test wants then.
class Work : public Treelet::ActionTask {
 public:
  std::string name;
  Treelet::BBParameter<int> updates{0};  // it ends with the update of this number; below 0: never
  Treelet::BBParameter<bool> fails{false};
  UNSAVED int count = 0;

  HIDDEN static inline std::map<std::string, std::function<void(Work&)>> reactions;

 protected:
  void OnExecute() override;
  void OnUpdate() override;
  void OnStop() override;

 private:
  void Note(const std::string& mark);
  void EndIfDue();
};

class WaitFor : public Treelet::ActionTask {
 public:
  Treelet::BBParameter<Fp> time{1};

 protected:
  void OnUpdate() override {
    if (elapsedTime >= time.Get()) EndAction();
  }
};

class IsSet : public Treelet::ConditionTask {
 public:
  Treelet::BBParameter<bool> flag;

 protected:
  bool OnCheck() override { return flag.Get(); }
};

// Counts its resets as the selectors do that draw lots then.
class Lot : public Treelet::Node {
 public:
  static inline int draws = 0;

 protected:
  Treelet::Status Perform(const Ptr<Object>& agent, Treelet::Blackboard& blackboard) override;
  void OnReset() override { ++draws; }
  void OnGraphStarted() override { OnReset(); }
};

class Below : public Treelet::NestedTree {
 public:
  Treelet::BBParameter<Ref<Treelet::BehaviourTree>> tree;

 protected:
  Ref<Treelet::BehaviourTree> Asset() override { return tree.Get(); }
};

class Line : public Treelet::DialogueNode {
 public:
  std::string text;
  HIDDEN static inline std::function<void(Line&)> onEnter;

 protected:
  Treelet::Status OnExecute(const Ptr<Object>& agent, Treelet::Blackboard& blackboard) override;
};

// Data that names a Sequence where a node is wanted means the node.
struct Sequence {
  int length = 0;
};

class Thinker : public Treelet::GraphOwner<Treelet::BehaviourTree> {};

}  // namespace zarn

#pragma once

#include <vector>

#include "engine/core/ordered_map.h"
#include "engine/graph/graph.h"

namespace zarn::Treelet {

// Runs its first node at every update. What has come to an end begins anew at the next one.
class BehaviourTree : public Graph {
 public:
  bool repeat = true;  // otherwise the graph stops with its first node

  PROPERTY Status rootStatus() const { return lastStatus; }  // of the latest update

  HIDDEN void OnLoaded() override;

 protected:
  void OnStarted() override { lastStatus = Status::Resting; }
  void Tick() override;

 private:
  Status lastStatus = Status::Resting;
};

// Runs its nodes one after the other, and goes on with the one that was running.
class Chain : public Node {
 public:
  bool recheck = false;  // begins with the first node each time; when an earlier one answers otherwise, later ones stop

 protected:
  // Goes on behind nodes that end with `passing`.
  Status Run(Status passing, const Ptr<Object>& agent, Blackboard& blackboard);

 private:
  int current = 0;
};

// Until one fails.
class Sequence : public Chain {
 protected:
  Status Perform(const Ptr<Object>& agent, Blackboard& blackboard) override {
    return Run(Status::Success, agent, blackboard);
  }
};

// Until one succeeds.
class Select : public Chain {
 protected:
  Status Perform(const Ptr<Object>& agent, Blackboard& blackboard) override {
    return Run(Status::Failure, agent, blackboard);
  }
};

// Runs all nodes at once, until one fails or all have succeeded.
class Parallel : public Node {
 protected:
  Status Perform(const Ptr<Object>& agent, Blackboard& blackboard) override;

 private:
  std::vector<bool> isDone;
};

// Runs its node again and again, a round at each update.
class Repeat : public Node {
 public:
  int times = 0;  // 0: for ever

  int MaxOut() const override { return 1; }

 protected:
  Status Perform(const Ptr<Object>& agent, Blackboard& blackboard) override;

 private:
  int rounds = 0;
};

// Runs its second node while the first one, a condition, succeeds. Without that the node counts as missing.
class Guard : public Node {
 public:
  int MaxOut() const override { return 2; }

 protected:
  Status Perform(const Ptr<Object>& agent, Blackboard& blackboard) override;
};

// Runs another tree as one node. Without a tree the node counts as missing.
class NestedTree : public Node {
 public:
  OrderedMap<std::string, std::string> variables;  // of the other tree, each with the one here that it stands for

  int MaxOut() const override { return 0; }

 protected:
  virtual Ref<BehaviourTree> Asset() = 0;

  Status Perform(const Ptr<Object>& agent, Blackboard& blackboard) override;
  void OnReset() override;
  void OnDetached() override;

 private:
  void Begin(const Ref<BehaviourTree>& asset, const Ptr<Object>& agent, const Blackboard& outer);
  void End(Blackboard& outer);

  Ref<BehaviourTree> source, instance;
};

}  // namespace zarn::Treelet

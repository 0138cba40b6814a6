/*
 * Runs a tree held in a parameter as a nested node. SetSubGraph and subGraphParameter reach the
 * same _subTree that Asset reads, so a change shows the next time Asset is called.
 */
#pragma once

#include "app/ai/ai_task.h"
#include "engine/graph/behaviour_tree.h"

namespace zarn::GamePlay::AINodes {

// Runs another tree as one node.
class AIZarnSubBTree : public Treelet::NestedTree {
 public:
  BBParameter<Ref<Treelet::BehaviourTree>> _subTree;

  PROPERTY Ref<Treelet::BehaviourTree> subGraph() const { return _subTree.Get(); }
  void SetSubGraph(const Ref<Treelet::BehaviourTree>& tree) { _subTree.Set(tree); }
  HIDDEN BBParameter<Ref<Treelet::BehaviourTree>>& subGraphParameter() { return _subTree; }

 protected:
  Ref<Treelet::BehaviourTree> Asset() override { return _subTree.Get(); }
};

}  // namespace zarn::GamePlay::AINodes

#pragma once

#include "engine/graph/graph.h"
#include "engine/scene/component.h"

namespace zarn::Treelet {

// Base of components that run a graph of their own.
template <class G> class GraphOwner : public Component {
 public:
  Ref<G> graph;  // given by the scene, it is an asset until the component wakes
  Blackboard blackboard;

  // Takes a copy; null: none.
  void SetGraphAsset(const Ref<G>& asset) { graph = asset ? asset->template CloneAs<G>() : nullptr; }

  HIDDEN void Awake() override {
    if (graph && !graph->isRunning()) SetGraphAsset(graph);
  }
  HIDDEN void OnDestroy() override {
    if (graph) graph->Stop(false);
  }
};

}  // namespace zarn::Treelet

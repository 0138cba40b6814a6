#pragma once

#include <vector>

#include "engine/ui/layout/layout.h"

namespace zarn {

// One rebuild of an object and what is below it. Who takes part is found once, in the order of the tree; what
// is added meanwhile waits for the next rebuild.
class LayoutPlan {
 public:
  void Run(RectTransform& root);  // as often as wanted: it keeps its memory
  // What is below this object, and in it, is still to be handed out to.
  const RectTransform* Current() const { return current; }
  int CurrentAxis() const { return currentAxis; }

 private:
  struct Part {
    Component* component;  // stays in memory until the frame ends
    ILayoutElement* element;
    ILayoutController* controller;
  };
  struct Node {
    RectTransform* rect;
    size_t firstPart;
    size_t endPart;
    size_t endNode = 0;  // behind everything below it
    bool hasController = false;
  };

  // Children calculate before their parents, and are handed out to after them. The first pass also finds who
  // takes part, while it has them at hand.
  void FindAndCalculate(RectTransform& rect);
  void AddParts(RectTransform& rect, Node& node);
  void Calculate(size_t index, int axis);
  void HandOut(size_t index, int axis);
  void CallCalculate(const Node& node, int axis) const;
  template <class F> void CallParts(const Node& node, F&& call) const;

  std::vector<Node> nodes;
  std::vector<Part> parts;
  const RectTransform* current = nullptr;
  int currentAxis = 0;
};

}  // namespace zarn

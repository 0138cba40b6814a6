/*
 * Runs one rebuild over a tree that is flattened into nodes, parents before children, each with a
 * range in parts. Widths are calculated from the leaves up and handed out from the root down, then
 * heights likewise, so that heights can follow from widths already given. Meanwhile current and
 * currentAxis tell how far the handing out has come.
 */
#include "engine/ui/layout/layout_plan.h"

#include <algorithm>

#include "engine/scene/game_object.h"
#include "engine/ui/role.h"

namespace zarn {

void LayoutPlan::FindAndCalculate(RectTransform& rect) {
  Node node{&rect, parts.size(), parts.size()};
  AddParts(rect, node);
  // An object without parts ends its branch: nothing below it is searched.
  if (node.firstPart == node.endPart) return;
  // The index outlives the recursion, while a reference into nodes would not, since the vector may
  // grow and move.
  const size_t index = nodes.size();
  nodes.push_back(node);
  for (int i = 0; i < rect.childCount(); ++i) {
    auto* child = RoleOf<RectTransform>(*rect.GetChild(i));
    if (child != nullptr && child->gameObject().activeSelf()) FindAndCalculate(*child);
  }
  nodes[index].endNode = nodes.size();
  CallCalculate(node, 0);
}

void LayoutPlan::AddParts(RectTransform& rect, Node& node) {
  rect.VisitComponents(SearchIn::Self, true, [&](Component& component) {
    if (!component.enabled()) return false;
    const Part part{&component, RoleOf<ILayoutElement>(component), RoleOf<ILayoutController>(component)};
    if (part.element == nullptr && part.controller == nullptr) return false;
    node.hasController = node.hasController || part.controller != nullptr;
    parts.push_back(part);
    return false;
  });
  node.endPart = parts.size();
}

template <class F> void LayoutPlan::CallParts(const Node& node, F&& call) const {
  for (size_t i = node.firstPart; i < node.endPart; ++i) {
    const Part& part = parts[i];
    // Asked again before each call, because an earlier call may have ended or disabled the
    // component.
    if (!part.component->Ended() && part.component->enabled()) part.component->Guarded([&] { call(part); });
  }
}

void LayoutPlan::CallCalculate(const Node& node, int axis) const {
  CallParts(node, [&](const Part& part) {
    if (part.element == nullptr) return;
    if (axis == 0) part.element->CalculateLayoutInputHorizontal();
    else part.element->CalculateLayoutInputVertical();
  });
}

void LayoutPlan::Calculate(size_t index, int axis) {
  const Node& node = nodes[index];
  // Steps from child to child: if node 1 has node 2 below it, its endNode is 3, the next sibling.
  for (size_t child = index + 1; child < node.endNode; child = nodes[child].endNode) Calculate(child, axis);
  CallCalculate(node, axis);
}

void LayoutPlan::HandOut(size_t index, int axis) {
  const Node& node = nodes[index];
  // Without a controller here, nothing below is handed out either.
  if (!node.hasController) return;
  current = node.rect;
  // Self controllers go first, so that the others place children by the size the object ends up
  // with.
  for (bool isSelfTurn : {true, false}) {
    CallParts(node, [&](const Part& part) {
      const bool isSelf = RoleOf<ILayoutSelfController>(*part.component) != nullptr;
      if (part.controller == nullptr || isSelf != isSelfTurn) return;
      if (axis == 0) part.controller->SetLayoutHorizontal();
      else part.controller->SetLayoutVertical();
    });
  }
  for (size_t child = index + 1; child < node.endNode; child = nodes[child].endNode) HandOut(child, axis);
}

void LayoutPlan::Run(RectTransform& root) {
  nodes.clear();
  parts.clear();
  current = &root;
  currentAxis = 0;
  FindAndCalculate(root);
  if (nodes.empty()) return;
  HandOut(0, 0);
  // Nothing has been handed out vertically yet, so the marker returns to the root before heights
  // are calculated.
  current = &root;
  currentAxis = 1;
  Calculate(0, 1);
  HandOut(0, 1);
}

}  // namespace zarn

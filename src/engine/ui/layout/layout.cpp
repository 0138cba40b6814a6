#include "engine/ui/layout/layout.h"

#include <algorithm>
#include <unordered_set>

#include "engine/scene/game_object.h"

namespace zarn {
namespace {

template <class T> struct Part {
  const Component* component;
  T* role;
};

// The enabled components of an object that have a role in layout.
template <class T> std::vector<Part<T>> PartsOf(const RectTransform& node) {
  std::vector<Part<T>> parts;
  node.VisitComponents(SearchIn::Self, true, [&](Component& component) {
    if (!component.enabled()) return false;
    if (T* role = dynamic_cast<T*>(&component)) parts.push_back({&component, role});
    return false;
  });
  return parts;
}

template <class T> bool HasPart(const RectTransform& node) {
  bool isFound = false;
  node.VisitComponents(SearchIn::Self, true, [&](Component& component) {
    return isFound = component.enabled() && dynamic_cast<T*>(&component) != nullptr;
  });
  return isFound;
}

template <class T> void CallAll(const std::vector<Part<T>>& parts, void (T::*call)()) {
  for (const Part<T>& part : parts) {
    if (!part.component->Ended()) part.component->Guarded([&] { (part.role->*call)(); });
  }
}

template <class F> void VisitChildren(const RectTransform& node, F&& visit) {
  for (int i = 0; i < node.childCount(); ++i) {
    auto* child = dynamic_cast<RectTransform*>(node.GetChild(i).Get());
    if (child != nullptr && child->gameObject().activeSelf()) visit(*child);
  }
}

void Calculate(RectTransform& node, int axis) {
  const std::vector<Part<ILayoutElement>> elements = PartsOf<ILayoutElement>(node);
  if (elements.empty() && !HasPart<ILayoutController>(node)) return;
  VisitChildren(node, [&](RectTransform& child) { Calculate(child, axis); });
  CallAll(elements, axis == 0 ? &ILayoutElement::CalcInputH : &ILayoutElement::CalcInputV);
}

void HandOut(RectTransform& node, int axis) {
  std::vector<Part<ILayoutController>> controllers = PartsOf<ILayoutController>(node);
  if (controllers.empty()) return;
  std::stable_partition(controllers.begin(), controllers.end(), [](const Part<ILayoutController>& part) {
    return dynamic_cast<ILayoutSelfController*>(part.role) != nullptr;
  });
  CallAll(controllers, axis == 0 ? &ILayoutController::SetLayoutH : &ILayoutController::SetLayoutV);
  VisitChildren(node, [&](RectTransform& child) { HandOut(child, axis); });
}

// The object that a change of `node` is rebuilt from.
RectTransform* FindRoot(const RectTransform& node) {
  const RectTransform* root = &node;
  while (RectTransform* above = root->parentRect().Get()) {
    if (!HasPart<ILayoutGroup>(*above)) break;
    root = above;
  }
  return const_cast<RectTransform*>(root);
}

int DepthOf(const RectTransform& node) {
  int depth = 0;
  for (Ptr<Transform> above = node.parent(); above; above = above->parent()) ++depth;
  return depth;
}

struct Marks {
  std::vector<Ptr<RectTransform>> roots;  // each once
  std::unordered_set<int32_t> ids;

  void Add(RectTransform& root) {
    if (ids.insert(root.InstanceId()).second) roots.push_back(&root);
  }
};

struct State {
  Marks marked;
  bool isFlushing = false;
  std::unordered_set<int32_t> hadTurn;  // in the running flush
  Marks next;                            // for the next one
  std::vector<const RectTransform*> rebuilding;
};

State& Get() {
  static State state;
  return state;
}

void RebuildInOrder(std::vector<Ptr<RectTransform>> roots) {
  std::vector<std::pair<int, Ptr<RectTransform>>> byDepth;
  for (const Ptr<RectTransform>& root : roots) {
    if (root) byDepth.emplace_back(DepthOf(*root), root);
  }
  std::stable_sort(byDepth.begin(), byDepth.end(), [](auto& a, auto& b) { return a.first < b.first; });
  for (const auto& [depth, root] : byDepth) {
    if (!root || !root->gameObject().activeInHierarchy()) continue;
    if (Get().hadTurn.insert(root->InstanceId()).second) Layout::RebuildImmediate(*root);
  }
}

// The opinion that counts among several.
struct Best {
  float value = 0;
  int priority = INT32_MIN;

  void Offer(float offered, int offeredPriority) {
    if (!(offered >= 0) || offeredPriority < priority) return;
    value = offeredPriority > priority ? offered : std::max(value, offered);
    priority = offeredPriority;
  }
};

}  // namespace

LayoutExtent Layout::Measure(const RectTransform& node, int axis) {
  Best min, preferred, flexible;
  for (const Part<ILayoutElement>& part : PartsOf<ILayoutElement>(node)) {
    const int priority = part.role->LayoutPriority();
    min.Offer(part.role->MinSize(axis), priority);
    preferred.Offer(part.role->PreferredSize(axis), priority);
    flexible.Offer(part.role->FlexibleSize(axis), priority);
  }
  return {min.value, std::max(min.value, preferred.value), flexible.value};
}

float Layout::PreferredAlone(const RectTransform& node, int axis) {
  Best preferred;
  for (const Part<ILayoutElement>& part : PartsOf<ILayoutElement>(node)) {
    preferred.Offer(part.role->PreferredSize(axis), part.role->LayoutPriority());
  }
  return preferred.value;
}

void Layout::MarkForRebuild(const RectTransform& node) {
  if (!node.gameObject().activeInHierarchy()) return;
  RectTransform* root = FindRoot(node);
  if (!HasPart<ILayoutController>(*root)) return;
  State& state = Get();
  const bool hadTurn = state.isFlushing && state.hadTurn.contains(root->InstanceId());
  (hadTurn ? state.next : state.marked).Add(*root);
}

void Layout::OnChildToggled(const RectTransform& child) {
  const Ptr<RectTransform> parent = child.parentRect();
  if (parent && HasPart<ILayoutGroup>(*parent)) MarkForRebuild(*parent);
}

void Layout::RebuildImmediate(RectTransform& node) {
  struct Entry {
    explicit Entry(const RectTransform& node) { Get().rebuilding.push_back(&node); }
    ~Entry() { Get().rebuilding.pop_back(); }
  };
  const Ref<RectTransform> self(&node);
  const Entry entry(node);
  for (int axis : {0, 1}) {
    if (self) Calculate(node, axis);
    if (self) HandOut(node, axis);
  }
}

void Layout::Flush() {
  State& state = Get();
  if (state.isFlushing || state.marked.roots.empty()) return;
  state.isFlushing = true;
  while (!state.marked.roots.empty()) {
    const Marks batch = std::exchange(state.marked, {});
    RebuildInOrder(batch.roots);
  }
  state.isFlushing = false;
  state.hadTurn.clear();
  state.marked = std::exchange(state.next, {});
}

bool Layout::IsRebuilding(const RectTransform& node) {
  const std::vector<const RectTransform*>& rebuilding = Get().rebuilding;
  if (rebuilding.empty()) return false;
  return std::find(rebuilding.begin(), rebuilding.end(), FindRoot(node)) != rebuilding.end();
}

}  // namespace zarn

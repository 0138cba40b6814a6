/*
 * Collects the objects whose layout has to be redone and rebuilds them in batches, parents before
 * their descendants. MarkForRebuild climbs to the root of a change and files it in the shared
 * state; Flush empties that in rounds, and RebuildImmediate runs a LayoutPlan for one root, also
 * while another is running. Measure merges what the elements of an object answer. The state is
 * static and has no lock, so calls must not overlap between threads.
 */
#include "engine/ui/layout/layout.h"

#include <algorithm>
#include <memory>
#include <unordered_set>

#include "engine/scene/game_object.h"
#include "engine/ui/layout/layout_plan.h"
#include "engine/ui/role.h"

namespace zarn {
namespace {

// The enabled components of an object that have a role in layout.
template <class T, class F> void VisitParts(const RectTransform& node, F&& visit) {
  node.VisitComponents(SearchIn::Self, true, [&](Component& component) {
    T* role = component.enabled() ? RoleOf<T>(component) : nullptr;
    if (role != nullptr) visit(*role);
    return false;
  });
}

template <class T> bool HasPart(const RectTransform& node) {
  bool isFound = false;
  VisitParts<T>(node, [&](T&) { isFound = true; });
  return isFound;
}

// The object that a change of `node` is rebuilt from.
RectTransform* FindRoot(const RectTransform& node) {
  const RectTransform* root = &node;
  // The first parent without a group ends the climb, even if there are groups further up. An
  // object whose parent is no group is its own root.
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
  // Rebuilds nest when somebody who is told of a new size asks for one.
  std::vector<std::unique_ptr<LayoutPlan>> plans;
  // How many entries at the front of plans are in use; those behind them are kept for later
  // rebuilds.
  std::ptrdiff_t runningPlans = 0;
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
  // A parent's rebuild can change the sizes below it, so it goes first. Roots of equal depth keep
  // the order in which they were marked.
  std::stable_sort(byDepth.begin(), byDepth.end(), [](auto& a, auto& b) { return a.first < b.first; });
  for (const auto& [depth, root] : byDepth) {
    // Checked again here, as a rebuild earlier in this loop may have removed or deactivated the
    // object.
    if (!root || !root->gameObject().activeInHierarchy()) continue;
    // The turn is noted before the rebuild starts, so that a mark for the same root made during it
    // goes to the next flush. Otherwise two sizes that affect each other could keep Flush running
    // forever.
    if (Get().hadTurn.insert(root->InstanceId()).second) Layout::RebuildImmediate(*root);
  }
}

// The opinion that counts among several.
struct Best {
  float value = 0;
  int priority = INT32_MIN;

  void Offer(float offered, int offeredPriority) {
    // Written this way round, the test also rejects NaN. A higher priority replaces even a larger
    // value: after 50 at priority 0, 30 at priority 1 counts, and a further 40 at priority 1
    // raises it to 40.
    if (!(offered >= 0) || offeredPriority < priority) return;
    value = offeredPriority > priority ? offered : std::max(value, offered);
    priority = offeredPriority;
  }
};

}  // namespace

LayoutExtent Layout::Measure(const RectTransform& node, int axis) {
  // Each of the three has its own winner, so an element that leaves one open doesn't hide the
  // answer of a lower priority there.
  Best min, preferred, flexible;
  VisitParts<ILayoutElement>(node, [&](const ILayoutElement& element) {
    const int priority = element.LayoutPriority();
    min.Offer(element.MinSize(axis), priority);
    preferred.Offer(element.PreferredSize(axis), priority);
    flexible.Offer(element.FlexibleSize(axis), priority);
  });
  return {min.value, std::max(min.value, preferred.value), flexible.value};
}

float Layout::PreferredAlone(const RectTransform& node, int axis) {
  Best preferred;
  VisitParts<ILayoutElement>(
      node, [&](const ILayoutElement& element) { preferred.Offer(element.PreferredSize(axis), element.LayoutPriority()); });
  return preferred.value;
}

void Layout::MarkForRebuild(const RectTransform& node) {
  if (!node.gameObject().activeInHierarchy()) return;
  RectTransform* root = FindRoot(node);
  if (!HasPart<ILayoutController>(*root)) return;
  State& state = Get();
  // A root still waiting in the running batch may be marked again; its coming turn covers that,
  // and the later round skips it.
  const bool hadTurn = state.isFlushing && state.hadTurn.contains(root->InstanceId());
  (hadTurn ? state.next : state.marked).Add(*root);
}

void Layout::OnChildToggled(const RectTransform& child) {
  const Ptr<RectTransform> parent = child.parentRect();
  // The parent is marked because a child that was just deactivated would be turned away by
  // MarkForRebuild.
  if (parent && HasPart<ILayoutGroup>(*parent)) MarkForRebuild(*parent);
}

void Layout::RebuildImmediate(RectTransform& node) {
  State& state = Get();
  // An outer rebuild keeps a reference to its plan while a nested one may enlarge the vector. The
  // plans are held by pointer so that they stay in place.
  if (state.plans.size() == static_cast<size_t>(state.runningPlans)) state.plans.push_back(std::make_unique<LayoutPlan>());
  LayoutPlan& plan = *state.plans[static_cast<size_t>(state.runningPlans)];
  // Lowers the count again on leaving, even by an exception. It has to come after the plan was
  // picked by the old count.
  struct Turn {
    Turn() { ++Get().runningPlans; }
    ~Turn() { --Get().runningPlans; }
  } turn;
  plan.Run(node);
}

void Layout::Flush() {
  State& state = Get();
  if (state.isFlushing || state.marked.roots.empty()) return;
  state.isFlushing = true;
  while (!state.marked.roots.empty()) {
    // Taking the marks out leaves an empty set for those that this batch causes, which the loop
    // then picks up.
    const Marks batch = std::exchange(state.marked, {});
    RebuildInOrder(batch.roots);
  }
  state.isFlushing = false;
  state.hadTurn.clear();
  state.marked = std::exchange(state.next, {});
}

bool Layout::IsStillToCome(const RectTransform& node, int axis) {
  const State& state = Get();
  const auto isIn = [&](const std::unique_ptr<LayoutPlan>& plan) {
    // A plan that has reached heights (1) is done with widths (0).
    if (axis < plan->CurrentAxis()) return false;
    const RectTransform* next = &node;
    // Climbs from the node to the object the plan is working on. A parent without a controller in
    // between is a gap that the rebuild doesn't cross, and running out of parents means that the
    // node isn't below that object.
    while (next != nullptr && next != plan->Current()) {
      next = next->parentRect().Get();
      if (next != nullptr && !HasPart<ILayoutController>(*next)) return false;
    }
    return next != nullptr;
  };
  return std::any_of(state.plans.begin(), state.plans.begin() + state.runningPlans, isIn);
}

}  // namespace zarn

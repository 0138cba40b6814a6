// The tree follows that of Box2D 2.4 (see BOX2D-LICENSE.txt in this folder).
#include "fixed/world/dynamic_tree.h"

#include "fixed/world/transform.h"

namespace zarn::Corvex::Collision {
namespace {

// Raw and unchecked: boxes of bodies lie far within the range.
int64_t Perimeter(const AABB& box) {
  return 2 * ((box.UpperBound.x.value - box.LowerBound.x.value) + (box.UpperBound.y.value - box.LowerBound.y.value));
}

}  // namespace

int DynamicTree::AllocateNode() {
  if (freeList == NullNode) {
    nodes.emplace_back();
    return static_cast<int>(nodes.size()) - 1;
  }
  const int index = freeList;
  // Free nodes are chained through Parent. The reset below also clears marks left from the last
  // use.
  freeList = nodes[index].Parent;
  nodes[index] = {};
  return index;
}

void DynamicTree::FreeNode(int node) {
  nodes[node].Parent = freeList;
  freeList = node;
}

int DynamicTree::CreateProxy(const AABB& box, Dynamics::Body& body) {
  const int proxy = AllocateNode();
  nodes[proxy].AABB = box;
  nodes[proxy].Body = &body;
  nodes[proxy].Moved = true;
  InsertLeaf(proxy);
  return proxy;
}

void DynamicTree::DestroyProxy(int proxy) {
  // The leaf has to be unlinked first: FreeNode overwrites the Parent that RemoveLeaf reads.
  RemoveLeaf(proxy);
  FreeNode(proxy);
}

bool DynamicTree::MoveProxy(int proxy, const AABB& box) {
  // Boxes are stored without a margin, so any change puts the leaf in anew. Its index stays the
  // same.
  if (nodes[proxy].AABB == box) return false;
  RemoveLeaf(proxy);
  nodes[proxy].AABB = box;
  InsertLeaf(proxy);
  nodes[proxy].Moved = true;
  return true;
}

// Descends to where another box costs the least perimeter.
int DynamicTree::FindSibling(const AABB& box) const {
  // Needs a tree that is not empty; InsertLeaf deals with the first leaf itself.
  int index = root;
  int64_t area = Perimeter(nodes[index].AABB);
  int64_t combinedArea = Perimeter(nodes[index].AABB.Union(box));
  while (!nodes[index].IsLeaf()) {
    struct Descent {
      int child;
      int64_t area, combinedArea, cost;
    };
    // Going below this node enlarges it all the same, so both children bear that growth.
    const int64_t inheritanceCost = 2 * (combinedArea - area);
    const auto into = [&](int child) {
      const TreeNode& node = nodes[child];
      Descent way{child, Perimeter(node.AABB), Perimeter(node.AABB.Union(box)), inheritanceCost};
      // A leaf would get a new parent as large as the union; an inner node only grows. From 20 to
      // 24 here the inheritance is 8 and stopping costs 48. A leaf with a union of 12 costs 20, an
      // inner child growing from 10 to 16 costs 14 and is entered.
      way.cost += node.IsLeaf() ? way.combinedArea : way.combinedArea - way.area;
      return way;
    };
    const Descent first = into(nodes[index].Child1);
    const Descent second = into(nodes[index].Child2);
    const int64_t cost = 2 * combinedArea;
    if (cost < first.cost && cost < second.cost) break;
    const Descent& best = first.cost < second.cost ? first : second;
    index = best.child;
    area = best.area;
    combinedArea = best.combinedArea;
  }
  return index;
}

void DynamicTree::InsertLeaf(int leaf) {
  if (root == NullNode) {
    root = leaf;
    nodes[leaf].Parent = NullNode;
    return;
  }
  const int sibling = FindSibling(nodes[leaf].AABB);
  const int parent = AllocateNode();
  // The sibling's old parent is read here, before it is overwritten below.
  ReplaceChild(nodes[sibling].Parent, sibling, parent);
  nodes[parent].Child1 = sibling;
  nodes[parent].Child2 = leaf;
  nodes[sibling].Parent = parent;
  nodes[leaf].Parent = parent;
  // The new node needs its true height before RefitFrom balances it.
  Refit(parent);
  RefitFrom(parent);
}

void DynamicTree::RemoveLeaf(int leaf) {
  // A leaf at the top is the whole tree. Otherwise its parent goes too, and the sibling moves up.
  if (leaf == root) {
    root = NullNode;
    return;
  }
  const int parent = nodes[leaf].Parent;
  const int sibling = nodes[parent].Child1 == leaf ? nodes[parent].Child2 : nodes[parent].Child1;
  const int grandParent = nodes[parent].Parent;
  ReplaceChild(grandParent, parent, sibling);
  FreeNode(parent);
  RefitFrom(grandParent);
}

// Puts another node where `child` stood; NullNode as parent stands for the top.
void DynamicTree::ReplaceChild(int parent, int child, int replacement) {
  nodes[replacement].Parent = parent;
  if (parent == NullNode) {
    root = replacement;
  } else if (nodes[parent].Child1 == child) {
    nodes[parent].Child1 = replacement;
  } else {
    nodes[parent].Child2 = replacement;
  }
}

void DynamicTree::RefitFrom(int node) {
  while (node != NullNode) {
    // Balance may put another node here, so the climb goes on from what it returns. Lower nodes
    // are done first, which makes the children's heights reliable.
    node = Balance(node);
    Refit(node);
    node = nodes[node].Parent;
  }
}

void DynamicTree::Refit(int node) {
  TreeNode& self = nodes[node];
  const TreeNode &child1 = nodes[self.Child1], &child2 = nodes[self.Child2];
  self.AABB = child1.AABB.Union(child2.AABB);
  self.Height = 1 + std::max(child1.Height, child2.Height);
}

// Returns what stands in the node's place afterwards.
int DynamicTree::Balance(int node) {
  const TreeNode& self = nodes[node];
  if (self.IsLeaf() || self.Height < 2) return node;
  const int difference = nodes[self.Child2].Height - nodes[self.Child1].Height;
  // Heights of 0 and 2 differ by 2, so the second child rises; a difference of 1 is left alone.
  if (difference > 1) return RotateUp(node, self.Child2);
  if (difference < -1) return RotateUp(node, self.Child1);
  return node;
}

// The child takes the node's place and keeps its own higher child; the node gets the other one.
int DynamicTree::RotateUp(int node, int child) {
  TreeNode &low = nodes[node], &high = nodes[child];
  const bool keepsFirst = nodes[high.Child1].Height > nodes[high.Child2].Height;
  const int kept = keepsFirst ? high.Child1 : high.Child2;
  const int given = keepsFirst ? high.Child2 : high.Child1;
  // Comes before the change of low.Parent, which it reads.
  ReplaceChild(low.Parent, node, child);
  low.Parent = child;
  (low.Child1 == child ? low.Child1 : low.Child2) = given;
  nodes[given].Parent = node;
  high.Child1 = node;
  high.Child2 = kept;
  // The node is now below the child, so its box and height have to be right first. With a sibling
  // of height 0 and grandchildren of 1 and 0, the node ends at height 1 and the child at 2, where
  // the top was 3.
  Refit(node);
  Refit(child);
  return child;
}

SegmentLine::SegmentLine(Fp2 from, Fp2 to) : from(from) {
  // Lines along an axis get an exact normal without rounding. Equal ends land here too, so no zero
  // vector is normalized.
  if (from.x == to.x) {
    normal = {1, 0};
  } else if (from.y == to.y) {
    normal = {0, 1};
  } else {
    const Fp2 direction = MathFp::normalize(to - from);
    normal = {-direction.y, direction.x};
  }
  absNormal = {MathFp::abs(normal.x), MathFp::abs(normal.y)};
}

bool SegmentLine::Passes(const AABB& box) const {
  const Fp2 centre = Fp::Point5 * (box.LowerBound + box.UpperBound);
  const Fp2 extents = Fp::Point5 * (box.UpperBound - box.LowerBound);
  // True when the endless line misses the box; the ends of the segment play no part. For the line
  // y = 5 and a box from (0, 0) to (2, 4), the centre is 3 away and the extent is 2, so 1 is left.
  // At y = 4 nothing is left, and touching is no miss.
  return MathFp::abs(MathFp::dot(normal, from - centre)) - MathFp::dot(absNormal, extents) > Fp();
}

}  // namespace zarn::Corvex::Collision

#pragma once

#include <vector>

#include "fixed/world/aabb.h"

namespace zarn::Corvex {
namespace Dynamics {
class Body;
}

namespace Collision {

struct TreeNode {
  Collision::AABB AABB;
  Dynamics::Body* Body = nullptr;  // of a leaf
  int Parent = -1;                 // of a free node: the next free one
  int Child1 = -1, Child2 = -1;
  int16_t Height = 0;
  bool Moved = false;       // since pairs were last looked for
  bool IsBuffered = false;  // waits for pairs to be looked for

  bool IsLeaf() const { return Child1 < 0; }
};

// A balanced tree of boxes that finds what touches a box or lies on a segment. The leaves, called proxies,
// have the exact boxes of the bodies.
//
// The shape of the tree decides in which order queries meet the bodies, and callers see that order. So
// insertion, balancing and the reuse of nodes are part of the results, and must not depend on anything but
// the calls.
class DynamicTree {
 public:
  static constexpr int NullNode = -1;

  int CreateProxy(const AABB& box, Dynamics::Body& body);
  void DestroyProxy(int proxy);
  // Whether the box is another one now.
  bool MoveProxy(int proxy, const AABB& box);

  TreeNode& operator[](int node) { return nodes[node]; }
  const TreeNode& operator[](int node) const { return nodes[node]; }
  int Height() const { return root == NullNode ? 0 : nodes[root].Height; }

  // Calls `visit(proxy)` for each leaf whose box touches the box, until it answers false.
  template <class F> void Query(const AABB& box, F&& visit) const {
    Walk([&](const TreeNode& node) { return node.AABB.Touches(box); }, visit);
  }
  // The same for a segment.
  template <class F> void RayCast(Fp2 from, Fp2 to, F&& visit) const;

 private:
  // Second children come first.
  template <class T, class F> void Walk(T&& isWanted, F& visit) const {
    if (root == NullNode) return;
    int shallow[64];
    std::vector<int> deep(Height() < 64 ? 0 : Height() + 1);
    int* const stack = deep.empty() ? shallow : deep.data();
    int count = 0;
    stack[count++] = root;
    while (count > 0) {
      const int index = stack[--count];
      const TreeNode& node = nodes[index];
      if (!isWanted(node)) continue;
      if (node.IsLeaf()) {
        if (!visit(index)) return;
      } else {
        stack[count++] = node.Child1;
        stack[count++] = node.Child2;
      }
    }
  }
  int AllocateNode();
  void FreeNode(int node);
  int FindSibling(const AABB& box) const;
  void InsertLeaf(int leaf);
  void RemoveLeaf(int leaf);
  void ReplaceChild(int parent, int child, int replacement);
  void RefitFrom(int node);
  void Refit(int node);
  int Balance(int node);
  int RotateUp(int node, int child);

  std::vector<TreeNode> nodes;
  int root = NullNode;
  int freeList = NullNode;
};

// How far the line through a segment passes by a box; 0 or less when it crosses. Segments along an axis get
// exact directions, which a normalised one would not have.
class SegmentLine {
 public:
  SegmentLine(Fp2 from, Fp2 to);
  bool Passes(const AABB& box) const;

 private:
  Fp2 from;
  Fp2 normal, absNormal;
};

template <class F> void DynamicTree::RayCast(Fp2 from, Fp2 to, F&& visit) const {
  const SegmentLine line(from, to);
  const AABB box = AABB{from, from}.Union({to, to});
  Walk([&](const TreeNode& node) { return node.AABB.Touches(box) && !line.Passes(node.AABB); }, visit);
}

}  // namespace Collision
using Collision::DynamicTree;
}  // namespace zarn::Corvex

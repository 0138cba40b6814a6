/*
 * Answers questions about blessing trees from stores that GetTree loads and keeps in m_treesAsset.
 * Queries about one tree load just that one; those across trees go through TreesWhere, which first
 * has SetAllTree load what the table lists. Callers pass blessing ids, while the links inside a
 * store are node positions, so most work consists of going from one to the other with FindNode and
 * NodeAt.
 */
#include "app/worldgen/strategy_tree/strategy_tree_util.h"

#include <algorithm>

#include "config/xlsx/bless_tree.h"
#include "framework/asset/asset_manager.h"

namespace zarn::StrategyTreeGen {
namespace {

using NodeList = StrategyTreeStore::NodeList;
using Node = Ref<TreeRelativeEditor>;

Node FindNode(const NodeList& nodes, int32_t blessId) {
  // Gives the first node of the blessing, whereas GetNodeIndex of the store gives the last. They
  // differ when a blessing stands in layer 1 and in layer -1.
  const auto found = std::ranges::find(nodes, blessId, [](const Node& node) { return node->ID; });
  return found != nodes.end() ? *found : nullptr;
}

Node NodeAt(const NodeList& nodes, int32_t index) {
  const auto found = std::ranges::find(nodes, index, [](const Node& node) { return node->Index; });
  return found != nodes.end() ? *found : nullptr;
}

bool IsInLayerOne(const Ptr<StrategyTreeStore>& tree, int32_t blessId) {
  // Looks at each node instead of using FindNode, as a blessing may have more than one.
  return tree && std::ranges::any_of(tree->Nodes, [&](const Node& node) { return node->Layer == 1 && node->ID == blessId; });
}

// Trees in which `fits` holds, in the order in which they were loaded.
template <class F> List<Ptr<StrategyTreeStore>> TreesWhere(F&& fits) {
  StrategyTreeUtil::SetAllTree();
  List<Ptr<StrategyTreeStore>> trees;
  // `fits` must not call GetTree, which can insert into the map that is being walked.
  for (const auto& [id, tree] : StrategyTreeUtil::m_treesAsset) {
    if (tree && fits(tree)) trees.push_back(tree);
  }
  return trees;
}

// Links may lead round in a ring: `branch` holds what stands above.
void CollectBelow(const NodeList& nodes, const Node& node, List<int32_t>& branch, StrategyTreeUtil::Ids& ids) {
  ids.push_back(node->ID);
  branch.push_back(node->Index);
  for (const int32_t child : node->ChildIndex) {
    const Node next = NodeAt(nodes, child);
    // Only the way from the start down to this node is barred, not everything visited. If A leads
    // to B and C, and both lead to D, the result is A, B, D, C, D; a ring of A and B gives A, B.
    if (next && !branch.Contains(child)) CollectBelow(nodes, next, branch, ids);
  }
  branch.pop_back();
}

}  // namespace

Ptr<StrategyTreeStore> StrategyTreeUtil::GetTree(int32_t treeId) {
  Ptr<StrategyTreeStore>& tree = m_treesAsset[treeId];
  // A failed load leaves null in the map, and the next call tries again.
  if (!tree)
    tree = Moxa::Asset::AssetHelper::LoadAsset<StrategyTreeStore>(RefPath + ("StrategyTree_" + std::to_string(treeId)), {});
  return tree;
}

void StrategyTreeUtil::SetAllTree() {
  for (const BlessTreeRow& row : Xlsx::BlessTree()) GetTree(static_cast<int32_t>(row.Id()));
}

List<int32_t> StrategyTreeUtil::GetTreeIds(int32_t blessId) {
  auto trees = TreesWhere([&](const auto& tree) { return FindNode(tree->Nodes, blessId) != nullptr; });
  // Highest layer first: trees that hold the blessing in layers 1, 4 and -1 come out as 4, 1, -1.
  // Equal layers keep the order of loading.
  std::ranges::stable_sort(trees, std::greater(), [&](const auto& tree) { return FindNode(tree->Nodes, blessId)->Layer; });
  List<int32_t> ids;
  for (const auto& tree : trees) ids.push_back(tree->TreeID);
  return ids;
}

StrategyTreeUtil::Ids StrategyTreeUtil::GetMutexBleeses(int32_t blessId, int32_t treeId) {
  const BlessTreeRow row = Xlsx::BlessTree().Get(static_cast<uint32_t>(treeId));
  // The first two labels of the row are used as the ids of the blessings that head the two
  // branches.
  const Ptr<StrategyTreeStore> tree = row && row.Labels().Count() >= 2 ? GetTree(treeId) : nullptr;
  if (!tree) return {};
  const auto a = static_cast<int32_t>(row.Labels()[0]), b = static_cast<int32_t>(row.Labels()[1]);
  const Node nodeA = FindNode(tree->Nodes, a), nodeB = FindNode(tree->Nodes, b);
  if (!nodeA || !nodeB) return {};
  // Where the two heads share a child, the branches meet again, so only the heads exclude each
  // other.
  if (std::ranges::any_of(nodeA->ChildIndex, [&](int32_t child) { return nodeB->ChildIndex.Contains(child); })) {
    return blessId == a ? Ids{b} : blessId == b ? Ids{a} : Ids();
  }
  const Node node = FindNode(tree->Nodes, blessId);
  if (!node) return {};
  const bool isBelowA = FindTarget(tree->Nodes, node->Index, nodeA->Index),
             isBelowB = FindTarget(tree->Nodes, node->Index, nodeB->Index);
  // Below both or neither, nothing is excluded. If A leads to C and B to D, choosing A or C gives
  // B and D.
  return isBelowA == isBelowB ? Ids() : GetAllNodesAfter(tree->Nodes, isBelowA ? b : a);
}

bool StrategyTreeUtil::FindTarget(const NodeList& nodes, int32_t start, int32_t target) {
  const Node wanted = NodeAt(nodes, target);
  Node node = NodeAt(nodes, start);
  // A way without a ring visits each node at most once, so the limit can't cut it short. Start and
  // target may be the same, which gives true at once.
  for (int32_t step = 0; wanted && node && step <= nodes.Count(); ++step) {  // more steps than nodes: a ring
    if (node->ID == wanted->ID) return true;
    node = node->ParentIndex.empty() ? nullptr : NodeAt(nodes, node->ParentIndex.front());
  }
  return false;
}

StrategyTreeUtil::Ids StrategyTreeUtil::GetAllNodesAfter(const NodeList& nodes, int32_t blessId) {
  const Node node = FindNode(nodes, blessId);
  // A blessing without a node still counts as itself.
  if (!node) return {blessId};
  Ids ids;
  List<int32_t> branch;
  CollectBelow(nodes, node, branch, ids);
  return ids;
}

std::optional<StrategyTreeUtil::Ids> StrategyTreeUtil::GetChild(int32_t blessId, int32_t treeId) {
  const Ptr<StrategyTreeStore> tree = GetTree(treeId);
  // A missing tree gives an empty list, a missing blessing gives nullopt; callers can tell the two
  // apart.
  if (!tree) return Ids();
  const Node node = FindNode(tree->Nodes, blessId);
  if (!node) return {};
  Ids ids;
  for (const int32_t child : node->ChildIndex) ids.push_back(tree->Nodes[static_cast<size_t>(child)]->ID);
  return ids;
}

StrategyTreeUtil::Ids StrategyTreeUtil::GetGroupBlesses(int32_t blessId) {
  Ids ids;
  for (const auto& tree : TreesWhere([&](const auto& tree) { return IsInLayerOne(tree, blessId); })) {
    for (const Node& node : tree->Nodes) {
      // Links aren't followed: everything outside layers 1 and 4 counts, from each tree whose
      // first layer holds the blessing, and each id is listed once.
      if (node->Layer != 1 && node->Layer != 4 && !ids.Contains(node->ID)) ids.push_back(node->ID);
    }
  }
  return ids;
}

int32_t StrategyTreeUtil::LayerOneSelectedId(int32_t treeId, const Ids& blesses) {
  const Ptr<StrategyTreeStore> tree = GetTree(treeId);
  // The order of `blesses` decides if several of them stand in the first layer. A missing tree
  // gives -1.
  const auto found = std::ranges::find_if(blesses, [&](int32_t id) { return IsInLayerOne(tree, id); });
  return found != blesses.end() ? *found : -1;
}

bool StrategyTreeUtil::BlessInLayerOne(int32_t treeId, int32_t blessId) { return IsInLayerOne(GetTree(treeId), blessId); }

}  // namespace zarn::StrategyTreeGen

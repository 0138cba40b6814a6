/*
 * Generates the nodes and links of a blessing tree from the config tables. GenTree finds the root
 * blessing and hands its second label to a TreeBuilder, which adds the layers in order, since the
 * rows found for one layer supply the labels that open the next. Nodes are appended to the store's
 * list and linked by their positions in it, so the list must not be reordered afterwards. Angle
 * and Pos are the only values taken over from the nodes of the previous run.
 */
#include "app/worldgen/strategy_tree/strategy_tree_store.h"

#include <algorithm>

#include "config/xlsx/bless_conf.h"
#include "config/xlsx/bless_random_pool_conf.h"
#include "config/xlsx/bless_tree.h"
#include "framework/debug/log_tool.h"

namespace zarn::StrategyTreeGen {
namespace {

using Rows = List<BlessConfRow>;
using XlsxReader::RowList;

int32_t IdOf(const BlessConfRow& row) { return static_cast<int32_t>(row.Id()); }

bool Holds(const RowList<uint32_t>& list, uint32_t value) { return std::ranges::find(list, value) != list.end(); }

template <class F> Rows BlessingsWhere(F&& fits) {
  Rows rows;
  for (const BlessConfRow& row : Xlsx::BlessConf()) {
    if (fits(row)) rows.push_back(row);
  }
  return rows;
}

// The number of requirements must match exactly: a blessing with PreLabels {7, 9} is found by
// label 7 with requirements 2, but not with 1.
Rows OpenedBy(uint32_t label, int requirements) {
  return BlessingsWhere(
      [&](const BlessConfRow& row) { return row.PreLabels().Count() == requirements && Holds(row.PreLabels(), label); });
}

// The first label names the blessing itself; the others lead on.
List<uint32_t> LeadingLabels(const BlessConfRow& row) {
  List<uint32_t> labels;
  for (int i = 1; i < row.Labels().Count(); ++i) labels.push_back(row.Labels()[i]);
  return labels;
}

// One run of GenTree.
class TreeBuilder {
 public:
  // Copies the old nodes at once, because GenTree clears the list before it calls Build.
  TreeBuilder(StrategyTreeStore& store, const BlessTreeRow& tree)
      : store(store), tree(tree), earlier(StrategyTreeStore::CopyTree(store.Nodes)) {}

  void Build(uint32_t rootLabel) {
    // The root carries this label itself, so it is among these rows. Rows that BlessInclude
    // rejects get no node but still serve as parents, and their labels open further blessings.
    const Rows first =
        BlessingsWhere([&](const BlessConfRow& row) { return row.Labels().Count() >= 2 && Holds(row.Labels(), rootLabel); });
    for (const BlessConfRow& row : first) {
      if (store.BlessInclude(IdOf(row))) AddNode(row, 1);
    }
    const RowList<uint32_t> excluded = tree.ExcludeLabels();
    Rows second = Grow(first, 2, 1, {excluded.begin(), excluded.end()});
    // Has to come before the third layer is grown, so that the labels of the appended blessings
    // count there as well.
    Append(first, second);
    const Rows third = Grow(second, 3, 1);
    Rows fourth = Grow(third, 4, 2);
    AppendDouble(fourth);
    AddExtraLayer(third, fourth);
  }

 private:
  void AddNode(const BlessConfRow& row, int32_t layer) {
    const auto node = MakeRef<TreeRelativeEditor>();
    // Count() is taken before the push, so Index equals the position that the node gets.
    node->SetData(IdOf(row), store.Nodes.Count(), layer);
    store.AddLayerCount(layer);
    StrategyTreeStore::CopyProperty(earlier, *node);
    store.Nodes.push_back(node);
  }

  // What the labels of one layer open, which is the next one. Parents needn't be nodes themselves.
  Rows Grow(const Rows& parents, int32_t layer, int requirements, const List<uint32_t>& excluded = {}) {
    Rows added;
    for (const BlessConfRow& parent : parents) {
      for (const uint32_t label : LeadingLabels(parent)) {
        if (excluded.Contains(label)) continue;
        for (const BlessConfRow& child : OpenedBy(label, requirements)) {
          if (!store.BlessInclude(IdOf(child))) continue;
          // A blessing that several labels open is added once and then only gets further links.
          // With PreLabels {7, 9} it is met under both labels, and the second time just
          // SetRelative runs. One that already stands in an earlier layer isn't moved.
          if (store.GetNodeIndex(IdOf(child)) < 0) {
            added.push_back(child);
            AddNode(child, layer);
          }
          // Must follow AddNode, as SetRelative looks both ends up in the list and does nothing if
          // one is absent.
          store.SetRelative(IdOf(parent), IdOf(child));
        }
      }
    }
    return added;
  }

  void Append(const Rows& parents, Rows& layer) {
    for (const uint32_t id : tree.AppendBless()) {
      const BlessConfRow row = Xlsx::BlessConf().Get(id);
      if (!row) continue;
      layer.push_back(row);
      if (!store.BlessInclude(IdOf(row))) continue;
      AddNode(row, 2);
      // Appended blessings don't depend on labels here: each is linked to all first-layer
      // blessings that have a node.
      for (const BlessConfRow& parent : parents) store.SetRelative(IdOf(parent), IdOf(row));
    }
  }

  void AppendDouble(Rows& layer) {
    for (const uint32_t id : tree.AppendDoubleBless()) {
      const BlessConfRow row = Xlsx::BlessConf().Get(id);
      if (!row) continue;
      layer.push_back(row);
      if (!store.BlessInclude(IdOf(row))) continue;
      AddNode(row, 4);
      for (const uint32_t label : row.PreLabels()) {
        // Takes one parent for each required label, the first node in the list whose blessing
        // carries it, so two labels give at most two parents.
        const auto parent = std::ranges::find_if(store.Nodes, [&](const auto& node) {
          const BlessConfRow blessing = Xlsx::BlessConf().Get(static_cast<uint32_t>(node->ID));
          return blessing && Holds(blessing.Labels(), label);
        });
        if (parent != store.Nodes.end()) store.SetRelative((*parent)->ID, IdOf(row));
      }
    }
  }

  // What opens a blessing of the fourth layer without standing in the third.
  void AddExtraLayer(const Rows& third, const Rows& fourth) {
    for (const BlessConfRow& target : fourth) {
      // AppendDouble has already chosen the parents of these.
      if (Holds(tree.AppendDoubleBless(), target.Id())) continue;
      const Rows openers = BlessingsWhere([&](const BlessConfRow& row) {
        return std::ranges::any_of(LeadingLabels(row), [&](uint32_t label) { return Holds(target.PreLabels(), label); });
      });
      for (const BlessConfRow& opener : openers) {
        const bool isThird = std::ranges::any_of(third, [&](const BlessConfRow& row) { return row.Id() == opener.Id(); });
        // Openers from the third layer were linked when the fourth was grown.
        if (isThird || !store.BlessInclude(IdOf(opener))) continue;
        const int32_t present = store.GetNodeIndex(IdOf(opener));
        // An opener without a node gets one in layer -1. With isGenExtra, one that stands in layer
        // 1 gets a second node there; for the next target GetNodeIndex finds that second node, so
        // no third is made. In other cases the present node is just linked.
        if (present < 0 || (store.isGenExtra && store.Nodes[static_cast<size_t>(present)]->Layer == 1)) AddNode(opener, -1);
        store.SetRelative(IdOf(opener), IdOf(target));
      }
    }
  }

  StrategyTreeStore& store;
  const BlessTreeRow tree;
  const StrategyTreeStore::NodeList earlier;
};

}  // namespace

// Covers all fields of the base class. A new field has to be added here too, or the nodes shown in
// the panel will lack it.
void TreeRelative::CopyData(const TreeRelative& other) {
  ID = other.ID;
  Layer = other.Layer;
  Angle = other.Angle;
  Index = other.Index;
  Pos = other.Pos;
  ParentIndex = other.ParentIndex;
  ChildIndex = other.ChildIndex;
}

void StrategyTreeStore::GenTree(uint32_t treeId) {
  const BlessTreeRow tree = Xlsx::BlessTree().Get(treeId);
  // Must stand before Nodes.clear(), since the constructor saves the old layout. The error exits
  // below leave the store without nodes.
  TreeBuilder builder(*this, tree);
  Nodes.clear();
  MyLayerCount.clear();
  if (!tree) return Moxa::Debug::LogTool::LogError("非法id", std::to_string(treeId));
  const Rows roots = BlessingsWhere([&](const BlessConfRow& row) { return row.Id() == tree.BlessId(); });
  if (roots.empty()) return Moxa::Debug::LogTool::LogError("找不到BlessID", std::to_string(treeId));
  const RowList<uint32_t> labels = roots[0].Labels();
  if (labels.Count() < 2) {
    return Moxa::Debug::LogTool::LogError("BlessTree", "blessing " + std::to_string(tree.BlessId()) + " opens nothing");
  }
  builder.Build(labels[1]);
}

int32_t StrategyTreeStore::GetNodeIndex(int32_t id) const {
  // Searches from the end so that the newest node wins: for a blessing at position 0 in layer 1
  // and at 12 in layer -1 the result is 12, and links go there.
  int32_t index = Nodes.Count() - 1;
  while (index >= 0 && Nodes[static_cast<size_t>(index)]->ID != id) --index;
  return index;
}

void StrategyTreeStore::SetRelative(int32_t parentId, int32_t childId) {
  const int32_t parent = GetNodeIndex(parentId), child = GetNodeIndex(childId);
  if (parent < 0 || child < 0) return;
  Nodes[static_cast<size_t>(child)]->AddParent(parent);
  Nodes[static_cast<size_t>(parent)]->AddChild(child);
}

bool StrategyTreeStore::BlessInclude(int32_t id) const {
  // The exclusions come from the row of TreeID, not from the argument of GenTree, so both must
  // name the same tree. Without such a row nothing is excluded, but the blessing still needs a
  // pool of its faction.
  const BlessTreeRow tree = Xlsx::BlessTree().Get(static_cast<uint32_t>(TreeID));
  BlessConfRow row;
  if (!Xlsx::BlessConf().TryGet(static_cast<uint32_t>(id), row)) return false;
  const auto hasFaction = [&](const BlessRandomPoolConfRow& pool) { return pool.Faction() == row.Faction(); };
  return std::ranges::any_of(Xlsx::BlessRandomPoolConf(), hasFaction) && !(tree && Holds(tree.ExcludeBless(), row.Id()));
}

void StrategyTreeStore::AddLayerCount(int32_t layer) {
  const auto present = std::ranges::find(MyLayerCount, layer, &LayerCount::Layer);
  if (present != MyLayerCount.end()) ++present->Count;
  else MyLayerCount.push_back({layer, 1});
}

StrategyTreeStore::NodeList StrategyTreeStore::CopyTree(const NodeList& nodes) {
  NodeList copy;
  // Makes new nodes instead of sharing the references, so later changes to the originals don't
  // reach the copy.
  for (const auto& node : nodes) copy.push_back(MakeRef<TreeRelativeEditor>(*node));
  return copy;
}

void StrategyTreeStore::CopyProperty(const NodeList& earlier, TreeRelativeEditor& node) {
  const auto same =
      std::ranges::find_if(earlier, [&](const auto& old) { return old->ID == node.ID && old->Layer == node.Layer; });
  if (same == earlier.end()) return;
  node.Angle = (*same)->Angle;
  node.Pos = (*same)->Pos;
}

}  // namespace zarn::StrategyTreeGen

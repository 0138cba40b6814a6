#pragma once

#include <optional>

#include "app/worldgen/strategy_tree/strategy_tree_store.h"
#include "engine/core/ordered_map.h"

namespace zarn::StrategyTreeGen {

// What scripts ask of the blessing trees. Each is loaded once.
struct StrategyTreeUtil {
  using NodeList = StrategyTreeStore::NodeList;
  using Ids = List<int32_t>;  // of blessings, if nothing else is said

  static constexpr const char* RefPath = "GamePlay/Map/StrategyTree/";
  static inline OrderedMap<int32_t, Ptr<StrategyTreeStore>> m_treesAsset;  // null where there is none

  static Ptr<StrategyTreeStore> GetTree(int32_t treeId);
  static void SetAllTree();
  static List<int32_t> GetTreeIds(int32_t blessId);  // those that hold it, by the layer that it stands in

  // What nobody can choose any more after this one: of some trees, two branches exclude each other.
  static Ids GetMutexBleeses(int32_t blessId, int32_t treeId);
  // Whether one comes to the target by going from the start to the first parent of each. Both are positions.
  static bool FindTarget(const NodeList& nodes, int32_t start, int32_t target);
  // It, and all that comes behind it, once for each way there.
  static Ids GetAllNodesAfter(const NodeList& nodes, int32_t blessId);
  static std::optional<Ids> GetChild(int32_t blessId, int32_t treeId);  // none: it isn't in this tree
  static Ids GetGroupBlesses(int32_t blessId);  // what a blessing of the first layer leads to
  static int32_t LayerOneSelectedId(int32_t treeId, const Ids& blesses);  // -1: none of them is in the first layer
  static bool BlessInLayerOne(int32_t treeId, int32_t blessId);
};

}  // namespace zarn::StrategyTreeGen

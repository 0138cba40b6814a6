#pragma once

#include <cstdint>
#include <string>

#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"
#include "engine/scene/game_object.h"

namespace zarn::StrategyTreeGen {

// How blessings grow out of one another: a root's label picks the first layer, the labels of each layer pick the next
// one. Layer -1 holds what leads into the fourth layer from outside the third.

class TreeRelative : public Object {
 public:
  int32_t ID = 0;     // of the blessing
  int32_t Layer = 0;  // 1 to 4, or -1
  float Angle = 0;    // degrees on the circle of the layout tool; 0: not placed yet
  int32_t Index = 0;  // its position in the list; links are positions too
  List<int32_t> ParentIndex, ChildIndex;
  Vector2 Pos;

  void CopyData(const TreeRelative& other);
  void SetPos(float x, float y) { Pos = {x, y}; }
  void SetID(int32_t id) { ID = id; }
  void SetIndex(int32_t index) { Index = index; }
  void SetLayer(int32_t layer) { Layer = layer; }
  void SetAngle(float angle) { Angle = angle; }
  void AddParent(int32_t index) { ParentIndex.push_back(index); }
  void AddChild(int32_t index) { ChildIndex.push_back(index); }
  virtual void SetObject(Ptr<GameObject>) {}
};

class TreeRelativeEditor : public TreeRelative {
 public:
  void SetData(int32_t id, int32_t index, int32_t layer) { ID = id, Index = index, Layer = layer; }
};

// A node that is shown.
class TreeRelativeRuntime : public TreeRelative {
 public:
  Ptr<GameObject> Obj;

  TreeRelativeRuntime() = default;
  explicit TreeRelativeRuntime(const TreeRelative& other) { CopyData(other); }
  void SetObject(Ptr<GameObject> obj) override { Obj = obj; }
  void SetData(Ptr<GameObject> obj, int32_t id, int32_t index) { Obj = obj, ID = id, Index = index; }
};

struct LayerCount {
  int32_t Layer = 0, Count = 0;
};

// The tree of one row of the table BlessTree.
class StrategyTreeStore : public DataAsset {
 public:
  using NodeList = List<Ref<TreeRelativeEditor>>;

  std::string text;          // a note of its designer
  int32_t TreeID = 0;
  bool isGenExtra = false;   // blessings of the first layer may stand in layer -1 too
  NodeList Nodes;
  List<LayerCount> MyLayerCount;  // in the order in which layers got their first node

  // Builds the nodes from the tables. Those that were there before keep their place in the layout.
  void GenTree(uint32_t treeId);
  void GenTreeEditor() { GenTree(static_cast<uint32_t>(TreeID)); }

  int32_t GetNodeIndex(int32_t id) const;  // the last one of that blessing; -1: none
  void SetRelative(int32_t parentId, int32_t childId);
  bool BlessInclude(int32_t id) const;
  void AddLayerCount(int32_t layer);
  static NodeList CopyTree(const NodeList& nodes);
  static void CopyProperty(const NodeList& earlier, TreeRelativeEditor& node);
};

}  // namespace zarn::StrategyTreeGen

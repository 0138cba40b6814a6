#pragma once

#include "app/worldgen/stick_steps.h"
#include "app/worldgen/strategy_tree/strategy_tree_store.h"
#include "engine/core/event.h"
#include "engine/core/ordered_map.h"
#include "engine/ui/rect_transform.h"

namespace zarn::StrategyTreeGen {

// On the widget of a node, whose child "Content" is a button.
class TreeNodeRuntime : public Component {
 public:
  int32_t StrategyID = 0;  // of the blessing
  int32_t Index = 0, Layer = 0;
  Event<int32_t, int32_t> Click;  // layer, index

  void Awake() override;
  void OnDestroy() override { Click.Clear(); }
};

// A blessing tree as a panel of widgets, with a cursor that a stick, keys and taps move. Its columns are layers.
class StrategyTree : public Component {
 public:
  UNSAVED Ptr<StrategyTreeStore> TreeStore;
  Ptr<GameObject> StrategyCellWidget;  // the template of a widget
  UNSAVED Ptr<RectTransform> RectTrans;
  UNSAVED List<Ref<TreeRelativeRuntime>> Nodes;
  Ptr<GameObject> Navigation;          // has the axis action of the stick
  UNSAVED int32_t CurIndexX = 0, CurIndexY = 0;          // a position in IndexToLayer, and in that layer's list
  UNSAVED OrderedMap<int32_t, List<int32_t>> map;        // the nodes of each layer
  List<int32_t> IndexToLayer{1, 2, 3, -1, 4};
  Event<int32_t> Select, DeSelect;     // the index of a node; first what was selected is deselected

  void Awake() override;
  bool CreateStrategyTree(int32_t treeId);  // false when there is none, and the old panel stays
  bool LoadTreeStore(int32_t treeId);
  void OnClick(int32_t layer, int32_t index);
  void SelectByIndex(int32_t layer, int32_t index) { OnClick(layer, index); }
  void NavigationXY();
  static int32_t GetRealIndex(int32_t index, int32_t length);  // goes round

 private:
  const List<int32_t>& Column() const;
  void AddWidget(const TreeRelativeEditor& node);
  void OnStick(Vector2 value);
  int32_t StepInColumn(const List<int32_t>& column, int32_t current, int32_t up) const;
  void StepToColumn(int32_t current, int32_t side);
  Vector2 PlaceOf(int32_t node) const;

  StickSteps steps;
};

// Steps through a list of trees.
class StrategyTreeCatalogue : public Component {
 public:
  Ptr<GameObject> Navigation;
  Event<int32_t> XAxisChange, YAxisChange;  // 1 to the right and up, else -1

  void NavigationXY();

 private:
  StickSteps steps;
};

}  // namespace zarn::StrategyTreeGen

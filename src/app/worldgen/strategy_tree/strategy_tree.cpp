/*
 * Shows a blessing tree as widgets and moves a cursor over them. CreateStrategyTree loads a store
 * and makes a widget for each node, filling Nodes, whose positions are node indices, and map,
 * which lists those indices by layer. Taps reach OnClick through the Click event of
 * TreeNodeRuntime, stick values reach OnStick; both move CurIndexX and CurIndexY and raise
 * DeSelect before Select. The catalogue keeps no cursor and just passes steps on as events.
 */
#include "app/worldgen/strategy_tree/strategy_tree.h"

#include <algorithm>

#include "app/ui/binding/ui_extensions.h"
#include "app/worldgen/strategy_tree/strategy_tree_util.h"
#include "engine/core/number.h"
#include "framework/extension/extension.h"

namespace zarn::StrategyTreeGen {

using Moxa::UI::UIExtensions;

void TreeNodeRuntime::Awake() {
  // The lambda reads Layer and Index when the button is pressed. That matters because AddWidget
  // fills them in only after Instantiate.
  UIExtensions::BindButtonEvent(UIExtensions::QueryTransform(&transform(), "Content"),
                                Delegate<void()>(this, [this] { Click.Raise(Layer, Index); }));
}

void StrategyTree::Awake() {
  RectTrans = GetComponent<RectTransform>();
  Nodes.clear();
  CurIndexX = CurIndexY = 0;
  NavigationXY();
}

void StrategyTree::NavigationXY() {
  if (Navigation)
    UIExtensions::BindAxis2DEvent(&Navigation->transform(),
                                  Delegate<void(Vector2)>(this, [this](Vector2 value) { OnStick(value); }));
}

bool StrategyTree::LoadTreeStore(int32_t treeId) {
  TreeStore = StrategyTreeUtil::GetTree(treeId);
  return static_cast<bool>(TreeStore);
}

bool StrategyTree::CreateStrategyTree(int32_t treeId) {
  // Loading comes first, so a missing tree returns before a widget is removed. TreeStore is
  // already null then.
  if (!LoadTreeStore(treeId)) return false;
  map.clear();
  if (!RectTrans) RectTrans = GetComponent<RectTransform>();
  Nodes.clear();
  Moxa::Core::Extension::ClearChildren(gameObject());
  for (const Ref<TreeRelativeEditor>& node : TreeStore->Nodes) AddWidget(*node);
  return true;
}

void StrategyTree::AddWidget(const TreeRelativeEditor& node) {
  const Ptr<GameObject> widget = Instantiate(StrategyCellWidget, RectTrans);
  if (const auto rect = widget->GetComponent<RectTransform>()) rect->SetAnchoredPosition(node.Pos);
  // The panel works on a copy of the node, so the widget is attached without touching the loaded
  // store.
  const auto shown = MakeRef<TreeRelativeRuntime>(node);
  shown->SetObject(widget);
  Nodes.push_back(shown);
  if (const auto part = widget->GetComponent<TreeNodeRuntime>()) {
    part->StrategyID = node.ID;
    part->Index = node.Index;
    part->Layer = node.Layer;
    part->Click.Add({this, &StrategyTree::OnClick});
  }
  // PlaceOf uses these numbers as positions in Nodes, so node.Index has to match the order of the
  // store's list.
  map[node.Layer].push_back(node.Index);
}

// Empty for a layer without nodes.
const List<int32_t>& StrategyTree::Column() const {
  static const List<int32_t> none;
  const List<int32_t>* column = map.Find(IndexToLayer[static_cast<size_t>(CurIndexX)]);
  return column ? *column : none;
}

void StrategyTree::OnClick(int32_t layer, int32_t index) {
  if (!IndexToLayer.Contains(layer) || !map.Find(layer) || !map.at(layer).Contains(index)) return;
  const List<int32_t> old = Column();
  // The cursor isn't reset when another tree is built, so CurIndexY may lie beyond a shorter
  // column; then nothing is deselected.
  if (CurIndexY < old.Count()) DeSelect.Raise(old[static_cast<size_t>(CurIndexY)]);
  CurIndexX = IndexToLayer.IndexOf(layer);
  CurIndexY = Column().IndexOf(index);
  Select.Raise(index);
}

void StrategyTree::OnStick(Vector2 value) {
  const Vector2Int step = steps.Next(value);
  const List<int32_t> column = Column();
  // An empty column ends here too. StepToColumn relies on that: its loop stops at the latest in
  // the column it started from.
  if (step == Vector2Int() || CurIndexY >= column.Count()) return;
  const int32_t current = column[static_cast<size_t>(CurIndexY)];
  DeSelect.Raise(current);
  if (step.y != 0) CurIndexY = StepInColumn(column, current, step.y);
  else StepToColumn(current, step.x);
  Select.Raise(Column()[static_cast<size_t>(CurIndexY)]);
}

Vector2 StrategyTree::PlaceOf(int32_t node) const {
  const auto rect = Nodes[static_cast<size_t>(node)]->Obj->GetComponent<RectTransform>();
  return rect ? rect->anchoredPosition() : Vector2();
}

// The nearest one above or below. Beyond the last one the farthest follows, at the other end.
int32_t StrategyTree::StepInColumn(const List<int32_t>& column, int32_t current, int32_t up) const {
  // With nodes at heights 0, 100 and 200 and up = 1, the cursor goes from 0 to 100. At 200 nothing
  // lies above, so the farthest, at 0, is taken.
  int32_t nearest = -1, farthest = -1;
  float least = 0, most = 0;
  const Vector2 from = PlaceOf(current);
  for (int32_t i = 0; i < column.Count(); ++i) {
    if (column[static_cast<size_t>(i)] == current) continue;
    const Vector2 way = PlaceOf(column[static_cast<size_t>(i)]) - from;
    const float distance = way.Magnitude();
    if (way.y * static_cast<float>(up) > 0 && (nearest < 0 || distance < least)) {
      nearest = i;
      least = distance;
    }
    if (farthest < 0 || distance > most) {
      farthest = i;
      most = distance;
    }
  }
  // In a column of one node both are still -1, and GetRealIndex(-1, 1) gives 0, the node itself.
  return GetRealIndex(nearest >= 0 ? nearest : farthest, column.Count());
}

// Columns without nodes are passed.
void StrategyTree::StepToColumn(int32_t current, int32_t side) {
  // With five columns, a step right from position 4 gives GetRealIndex(5, 5) = 0, the first one
  // again.
  do CurIndexX = GetRealIndex(CurIndexX + side, IndexToLayer.Count());
  while (Column().empty());
  const auto distance = [&](int32_t node) { return (PlaceOf(node) - PlaceOf(current)).Magnitude(); };
  CurIndexY = static_cast<int32_t>(std::ranges::min_element(Column(), {}, distance) - Column().begin());
}

// Works whichever sign Mod gives to a negative number: for -1 of 5 the inner result is -1 or 4,
// and both end as 4. The length must not be 0.
int32_t StrategyTree::GetRealIndex(int32_t index, int32_t length) { return Mod(Mod(index, length) + length, length); }

void StrategyTreeCatalogue::NavigationXY() {
  if (!Navigation) return;
  UIExtensions::BindAxis2DEvent(&Navigation->transform(), Delegate<void(Vector2)>(this, [this](Vector2 value) {
    const Vector2Int step = steps.Next(value);
    // A diagonal step raises both events, Y first; in StrategyTree the vertical part alone counts.
    if (step.y != 0) YAxisChange.Raise(step.y);
    if (step.x != 0) XAxisChange.Raise(step.x);
  }));
}

}  // namespace zarn::StrategyTreeGen

/*
 * Turns the stored blessing tree into widgets and arrows, and writes the edited places back.
 * EditorToRuntime has to come first, as it fills Nodes. StrategyTreeGen or StrategyTreeGenCircle
 * then makes a widget for each node and keeps it in the node's Obj. Link and RuntimeToEditor read
 * that Obj, so they need one of the two layouts to have run.
 */
#include "app/worldgen/strategy_tree/gen_strategy_tree.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "config/xlsx/bless_quality_conf.h"
#include "engine/core/ordered_map.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/label.h"
#include "framework/asset/asset_manager.h"
#include "framework/extension/extension.h"
#include "framework/locale/localization_manager.h"

namespace zarn::StrategyTreeGen {
namespace {

// Without a localization manager the key itself is shown.
std::string Localized(const std::string& key) {
  const auto texts = Localization::LocalizationManager::Instance();
  return texts ? texts->GetString(key) : key;
}

}  // namespace

void StrategyGenUtil::ClearChildren(Transform& parent) { Moxa::Core::Extension::ClearChildren(parent.gameObject(), true); }

void StrategyGenUtil::SetSprite(Ptr<Transform> root, const std::string& key, const std::string& spriteName) {
  if (const auto image = GetComponent<Image>(root, key)) image->SetSprite(Ref<Sprite>(LoadSprite(spriteName)));
}

void StrategyGenUtil::SetText(Ptr<Transform> root, const std::string& key, const std::string& text) {
  if (const auto label = GetComponent<Label>(root, key)) label->SetText(text);
}

Ptr<Sprite> StrategyGenUtil::LoadSprite(const std::string& name) {
  return Moxa::Asset::AssetHelper::LoadSubAsset<Sprite>(RefPath, name, {});
}

Vector2 StrategyGenUtil::GetPosInCircle(float radius, float degrees) {
  // Sine goes to x and cosine to y, so angles run clockwise from the top: radius 100 at 90 degrees
  // is (100, 0).
  const float angle = degrees * std::numbers::pi_v<float> / 180;
  return {radius * std::sin(angle), radius * std::cos(angle)};
}

void GenStrategyTree::EditorToRuntime() {
  if (!treeStore) return;
  // The old runtime nodes go, and their links to widgets with them, so the layout must be made
  // again before Link.
  Nodes.clear();
  for (const auto& node : treeStore->Nodes) Nodes.push_back(MakeRef<TreeRelativeRuntime>(*node));
}

void GenStrategyTree::RuntimeToEditor() {
  if (!treeStore) return;
  // Rounds to one decimal, with halves going to the even digit in the default rounding mode: 12.34
  // becomes 12.3 and 0.25 becomes 0.2.
  const auto round = [](float value) { return static_cast<float>(std::nearbyint(static_cast<double>(value) * 10) / 10); };
  for (size_t i = 0; i < Nodes.size(); ++i) {
    // Nodes are matched by index, so the store's list must keep its order and length since
    // EditorToRuntime.
    TreeRelativeEditor& stored = *treeStore->Nodes[i];
    stored.CopyData(*Nodes[i]);
    // Read from the widget and not from the node's Pos, so a widget moved by hand is saved where
    // it now stands.
    const Vector2 place = Nodes[i]->Obj->GetComponent<RectTransform>()->anchoredPosition();
    stored.Pos = {round(place.x), round(place.y)};
  }
}

Ptr<GameObject> GenStrategyTree::AddWidget(TreeRelativeRuntime& node, Transform& parent, const std::string& label) {
  const Ptr<GameObject> widget = Instantiate(Strategy, &parent);
  const std::string id = std::to_string(node.ID);
  widget->SetName(id);
  StrategyGenUtil::SetSprite(&widget->transform(), "Img", "IconBless_" + id);
  StrategyGenUtil::SetText(&widget->transform(), "Name", label + id);
  node.SetObject(widget);
  return widget;
}

void GenStrategyTree::StrategyTreeGen() {
  // All columns are emptied before the first widget is added, because nodes of one layer share a
  // column.
  for (const Ptr<GameObject>& column : LayerList) StrategyGenUtil::ClearChildren(column->transform());
  for (const auto& node : Nodes)
    AddWidget(*node, LayerList[static_cast<size_t>(LayerToIndex(node->Layer))]->transform(), "");
}

void GenStrategyTree::StrategyTreeGenCircle() {
  StrategyGenUtil::ClearChildren(*RootCircle);
  OrderedMap<int32_t, int32_t> placed;
  for (const auto& node : Nodes) {
    const auto layer = std::ranges::find(treeStore->MyLayerCount, node->Layer, &LayerCount::Layer);
    const int32_t count = layer != treeStore->MyLayerCount.end() ? layer->Count : 0;
    const BlessQualityConfRow quality = Xlsx::BlessQualityConf().Get(static_cast<uint32_t>(node->ID), 1);
    const std::string key = "TriggerName_" + std::to_string(quality ? quality.TriggerId() : 0);
    const Ptr<GameObject> widget = AddWidget(*node, *RootCircle, Localized(key));

    // Counts from 1 within the layer and includes nodes that already have an angle, so a new node
    // gets the slot of its rank in the list.
    const int32_t radius = RList[static_cast<size_t>(LayerToIndex(node->Layer))], number = ++placed[node->Layer];
    // An angle of exactly 0 marks a node without a place. Others keep their stored angle and Pos.
    const bool isNew = node->Angle == 0;
    if (isNew) {
      // Spreads the layer evenly between the free ends: with StartAngle 30 and 3 nodes the step is
      // 120 / 4 = 30, which gives 60, 90 and 120.
      node->Angle = StartAngle + (180 - 2 * StartAngle) / static_cast<float>(count + 1) * static_cast<float>(number);
      node->Pos = StrategyGenUtil::GetPosInCircle(static_cast<float>(radius), node->Angle);
    }
    widget->GetComponent<RectTransform>()->SetAnchoredPosition(node->Pos);
    if (const auto handle = widget->GetComponent<StrategyTreeNode>()) {
      // An angle passed to callBack goes straight to this node's SetAngle.
      handle->callBack = Delegate<void(float)>(node.Get(), &TreeRelative::SetAngle);
      if (!handle->node) handle->node = MakeRef<TreeNodeModel>();
      handle->node->SetNode(widget);
      handle->r = radius;
      handle->Angle = node->Angle;
      handle->SliderEnable = isNew;
    }
  }
}

void GenStrategyTree::Link() {
  for (const auto& node : Nodes) {
    if (const auto arrows = TransQuery::QueryTransform(&node->Obj->transform(), "ArrowList"))
      StrategyGenUtil::ClearChildren(*arrows);
    // ChildIndex holds positions in Nodes, not IDs. Arrows belong to the widget they start from,
    // so clearing the next node's list leaves these alone.
    for (const int32_t child : node->ChildIndex) AddArrow(*node, *Nodes[static_cast<size_t>(child)]);
  }
}

void GenStrategyTree::AddArrow(const TreeRelativeRuntime& from, const TreeRelativeRuntime& to) {
  // Widgets can have different parents, so both ends are brought into the space of Root before
  // they are compared.
  const auto placeOf = [this](const TreeRelativeRuntime& node) {
    return Root->InverseTransformPoint(node.Obj->transform().position()).XY();
  };
  const Vector2 start = placeOf(from), way = placeOf(to) - start, direction = way.Normalized();
  // The arc cosine covers just 0 to 180 degrees; the sign of y picks the half below. For (0, -1)
  // it gives 90, which is applied as -90.
  const float angle = std::acos(direction.x) * 180 / std::numbers::pi_v<float>;

  const Ptr<GameObject> made = Instantiate(arrow, Root);
  const auto rect = made->GetComponent<RectTransform>();
  rect->SetAnchoredPosition(start);
  // Stretches the arrow to the distance and keeps its height. The template has to point right and
  // have its pivot at the tail.
  rect->SetSizeDelta({way.Magnitude(), rect->sizeDelta().y});
  const Vector3 turn = rect->localEulerAngles();
  rect->SetLocalEulerAngles({turn.x, turn.y, direction.y < 0 ? -angle : angle});
  // Comes last, because the place and turn above are meant relative to Root. Under ArrowList the
  // next Link can find and remove the arrow.
  rect->SetParent(TransQuery::QueryTransform(&from.Obj->transform(), "ArrowList"));
}

}  // namespace zarn::StrategyTreeGen

#pragma once

#include "app/worldgen/strategy_tree/strategy_tree_store.h"
#include "engine/gfx/sprite.h"
#include "engine/ui/rect_transform.h"
#include "host/utility/trans_query.h"

namespace zarn::StrategyTreeGen {

struct StrategyGenUtil {
  static constexpr const char* RefPath = "UI/Atlas/IconBless/IconBless";  // the icons of blessings

  static void ClearChildren(Transform& parent);  // at once
  template <class T> HIDDEN static Ptr<T> GetComponent(Ptr<Transform> root, const std::string& key) {
    return TransQuery::Query<T>(root, key);
  }
  static void SetSprite(Ptr<Transform> root, const std::string& key, const std::string& spriteName);
  static void SetText(Ptr<Transform> root, const std::string& key, const std::string& text);
  static Ptr<Sprite> LoadSprite(const std::string& name);
  static Vector2 GetPosInCircle(float radius, float degrees);  // 0 is up, 90 to the right
};

class TreeNodeModel : public Object {
 public:
  int32_t ID = 0;
  Ptr<GameObject> Node;

  void SetId(int32_t id) { ID = id; }
  void SetNode(Ptr<GameObject> node) { Node = node; }
};

// On the widget of a node that is being placed: a slider moves it around its circle.
class StrategyTreeNode : public Component {
 public:
  Ref<TreeNodeModel> node;
  Delegate<void(float)> callBack;
  int32_t r = 0;
  float Angle = 0;  // degrees
  bool SliderEnable = true;
};

// Lays a blessing tree out, in columns or on half circles, and writes the places back.
class GenStrategyTree : public Component {
 public:
  Ptr<GameObject> Strategy, arrow;    // templates of a node's widget and of a link
  List<Ptr<GameObject>> LayerList;    // the columns of the layers 1, 2, 3, -1, 4
  Ptr<RectTransform> Root, RootCircle;  // what arrows stand in, and circles
  UNSAVED List<Ref<TreeRelativeRuntime>> Nodes;
  Ptr<StrategyTreeStore> treeStore;
  List<int32_t> RList;                // radii, in the order of LayerList
  float StartAngle = 0;               // degrees that stay free at both ends of a half circle

  void EditorToRuntime();
  void StrategyTreeGen();
  void StrategyTreeGenCircle();
  void Link();
  void RuntimeToEditor();
  static int32_t LayerToIndex(int32_t layer) { return layer == 4 ? 4 : layer == -1 ? 3 : layer - 1; }

 private:
  Ptr<GameObject> AddWidget(TreeRelativeRuntime& node, Transform& parent, const std::string& label);
  void AddArrow(const TreeRelativeRuntime& from, const TreeRelativeRuntime& to);
};

}  // namespace zarn::StrategyTreeGen

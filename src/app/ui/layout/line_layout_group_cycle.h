#pragma once

#include "app/ui/layout/recycling.h"
#include "engine/ui/layout/line_layout_group.h"

namespace zarn::Moxa::UI {

// A recycling row or column. Its items may differ in size: the owner tells how large each is, or else all are as large
// as the first child.
class HorizontalOrVerticalLayoutGroupCycle : public HorizontalOrVerticalLayoutGroup, public ILayoutGroupCycle {
 public:
  // Minimum, preferred and flexible size of an item on an axis, and its scale.
  using OnGetCellSize = Delegate<List<float>(int32_t index, int32_t axis, bool controlSize, bool childForceExpand)>;
  using CellSizeSimple = Delegate<float(int32_t index, int32_t axis)>;  // 0: no answer

  // Each value on both axes.
  struct CellInfo {
    Vector2 min, preferred, flexible, pos, size;
    Vector2 scale{1, 1};
  };

  Ptr<ScrollView> m_ScrollRect;  // by default the nearest one around it
  PROPERTY Ptr<ScrollView> scrollRect() const { return m_ScrollRect; }
  void SetScrollRect(Ptr<ScrollView> scroll) { m_ScrollRect = scroll; }
  SAVED PROPERTY uint32_t size() const { return m_Size; }
  void Setsize(uint32_t count) { Write(m_Size, count); }  // shows it with the next layout
  SAVED PROPERTY bool reversed() const { return m_Reversed; }  // the last item comes first
  void SetReversed(bool reversed) { Write(m_Reversed, reversed); }
  UNSAVED OnPopulateChild onPopulateChild;
  UNSAVED OnJumpItemEnd onJumpItemEnd;
  UNSAVED OnGetCellSize onGetCellSize;
  // These are asked before onGetCellSize; the last one's answer counts.
  void AddOnGetCellSizeSimple(CellSizeSimple handler) { OnGetCellSizeSimple.push_back(std::move(handler)); }
  void RemoveOnGetCellSizeSimple(const CellSizeSimple& handler) { OnGetCellSizeSimple.Remove(handler); }

  NAMED("SetSize") void SetSize(uint32_t count) override;
  void Populate() override;  // fills every child in view, before it returns
  std::optional<Rect> GetCellRect(int32_t index) const override;
  void JumpToItem(int32_t index);  // once the list is laid out; ArgumentError when it is empty
  void OnScrolling(Vector2 normalizedPosition);

  HIDDEN void Awake() override;
  HIDDEN void Start() override;
  HIDDEN void OnDestroy() override;
  HIDDEN void CalculateLayoutInputHorizontal() override;
  HIDDEN void CalculateLayoutInputVertical() override { CalcAlongAxisCycle(1); }
  HIDDEN void SetLayoutHorizontal() override;
  HIDDEN void SetLayoutVertical() override;

 protected:
  void CollectChildren() override;
  virtual bool IsVertical() const = 0;

 private:
  void LateUpdate() override;
  int Count() const { return static_cast<int>(m_Size); }
  int MainAxis() const { return IsVertical() ? 1 : 0; }
  bool ScalesChildren(int axis) const { return axis == 0 ? childScaleWidth() : childScaleHeight(); }

  Cell Measure(int item, int axis) const;
  void CalcAlongAxisCycle(int axis);
  void CalcCellAlongAxisCycle(int axis);
  void PlaceInLine(int axis);
  void PlaceAcross(int axis);
  CellInfo CellOf(int item) const;
  int FirstInView() const;
  void PlaceItem(RectTransform& child, int item, int axis) const;
  void SetChildrenCycle(bool cycling);
  float EndOf(int item) const;
  void BringIntoView(int32_t index);

  List<CellSizeSimple> OnGetCellSizeSimple;
  uint32_t m_Size = 0;
  bool m_Reversed = false;
  // One entry for each item, or a single one when nobody tells sizes: then all are alike, and a long list costs no more
  // than a short one.
  std::vector<CellInfo> m_CellInfoMap;
  bool areAlike = false;
  float step = 0;         // from one item to the next, where they are alike
  int measuredSize = -1;  // how many items the cells are for; the owner may change the list while it is measured
  int arrangedSize = -1;  // the same once they have their places
  RecycledViews views;
  Ref<RunningRoutine> m_jumpCoroutine;
};

class HorizontalLayoutGroupCycle : public HorizontalOrVerticalLayoutGroupCycle {
 protected:
  bool IsVertical() const override { return false; }
};

class VerticalLayoutGroupCycle : public HorizontalOrVerticalLayoutGroupCycle {
 protected:
  bool IsVertical() const override { return true; }
};

}  // namespace zarn::Moxa::UI

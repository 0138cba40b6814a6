#pragma once

#include "app/ui/layout/recycling.h"
#include "engine/ui/layout/grid_layout_group.h"

namespace zarn::Moxa::UI {

// A recycling grid. It stands on the content of a scroll view; the owner fills the children when they show other items.
class GridLayoutGroupCycle : public GridLayoutGroup, public ILayoutGroupCycle {
 public:
  using RectTransformDimensionsChange = Delegate<void(float width, float height)>;

  Ptr<ScrollView> m_ScrollRect;  // by default the nearest one around it
  PROPERTY Ptr<ScrollView> scrollRect() const { return m_ScrollRect; }
  void SetScrollRect(Ptr<ScrollView> scroll) { m_ScrollRect = scroll; }
  SAVED PROPERTY uint32_t size() const { return m_Size; }
  void Setsize(uint32_t count) { Write(m_Size, count); }  // shows it with the next layout
  UNSAVED OnPopulateChild onPopulateChild;
  UNSAVED OnJumpItemEnd onJumpItemEnd;
  UNSAVED RectTransformDimensionsChange onRectTransformDimensionsChange;

  NAMED("SetSize") void SetSize(uint32_t count) override;
  void Populate() override;  // fills every child in view, before it returns
  std::optional<Rect> GetCellRect(int32_t index) const override;
  void JumpToItem(int32_t index);  // once the list is laid out; ArgumentError when it is empty
  void OnScrolling(Vector2 normalizedPosition);

  HIDDEN void Awake() override;
  HIDDEN void OnDestroy() override;
  HIDDEN void OnSizeChanged() override;
  HIDDEN void CalculateLayoutInputHorizontal() override;
  HIDDEN void CalculateLayoutInputVertical() override;
  HIDDEN void SetLayoutVertical() override;

 protected:
  void CollectChildren() override;

 private:
  void LateUpdate() override;
  int Count() const { return static_cast<int>(m_Size); }
  // Where the list scrolls. A column that is filled first makes it scroll sideways.
  int ScrollAxis() const { return startAxis() == Axis::Vertical ? 0 : 1; }
  void ArrangeAllCells();
  void UpdateChildrenPositions(bool cycling);
  void BringIntoView(int32_t index);

  uint32_t m_Size = 0;
  Cells cells;
  int arrangedSize = -1;  // how many items `cells` is for; -1: not laid out yet
  RecycledViews views;
  bool m_layoutDirty = false;
  Ref<RunningRoutine> m_jumpCoroutine;
};

}  // namespace zarn::Moxa::UI

/*
 * Derives sizes, scales and positions from the rectangles around a component. The size fitter
 * marks itself for a layout rebuild and sets its size while the layout asks for its inputs. The
 * scale setter interpolates between designed resolutions, and the ratio setter places children,
 * both when enabled and on size changes. The keyboard component reacts to the status of its input
 * field and then corrects its target every frame while the keyboard is visible.
 */
#include "app/ui/layout/ui_size_fitter.h"

#include <algorithm>

#include "app/ui/window/ui_manager.h"
#include "engine/gfx/screen.h"
#include "engine/ui/controls/input_field.h"
#include "framework/native/native_interface.h"

namespace zarn::Moxa::UI {
namespace {

bool IsIgnoredByLayout(const RectTransform& child) {
  for (const Ptr<ILayoutIgnorer>& ignorer : child.GetComponents<ILayoutIgnorer>()) {
    if (ignorer->IgnoresLayout()) return true;
  }
  return false;
}

// The box around the children and the object's own origin.
Rect ChildrenBounds(const RectTransform& node) {
  Vector2 min, max;
  for (int i = 0; i < node.childCount(); ++i) {
    const Ptr<RectTransform> child = RectOf(*node.GetChild(i));
    if (!child || !child->gameObject().activeSelf() || IsIgnoredByLayout(*child)) continue;
    const Rect rect = child->rect();
    // Only position and rectangle count here; a child's own scale and rotation don't change the
    // box.
    const Vector2 place = child->localPosition().XY();
    min = {std::min(min.x, place.x + rect.min().x), std::min(min.y, place.y + rect.min().y)};
    max = {std::max(max.x, place.x + rect.max().x), std::max(max.y, place.y + rect.max().y)};
  }
  return {min, max - min};
}

}  // namespace

void UISizeFitter::SetDirty() {
  if (isActiveAndEnabled()) Layout::MarkForRebuild(*RectOf(*this));
}

// Marks directly, because the active test in SetDirty could suppress the rebuild while the
// component is being switched off.
void UISizeFitter::OnDisable() { Layout::MarkForRebuild(*RectOf(*this)); }

void UISizeFitter::Update() {
  if (UpdateEveryFrame) SetDirty();
}

void UISizeFitter::CalculateLayoutInputHorizontal() {
  if (m_fitHorizontal) m_preferredWidth = Fit(0, WidthCalc, WidthAdd, m_maxWidth, m_minWidth);
}

void UISizeFitter::CalculateLayoutInputVertical() {
  if (m_fitVertival) m_preferredHeight = Fit(1, HeightCalc, HeightAdd, m_maxHeight, m_minHeight);
}

// ChildrenExtends measures from the origin to the right or downwards, so what lies left of it or
// above it doesn't count. With bounds from x = -20 to 100 it gives 100, while ExtendBox with an
// addition of 10 gives 130.
float UISizeFitter::Fit(int axis, SizeCalcMethod method, float add, float most, float least) {
  const Ptr<RectTransform> rect = RectOf(*this);
  float size;
  if (method == SizeCalcMethod::PreferedSize) {
    size = Layout::Preferred(*rect, axis);
  } else {
    const Rect bounds = ChildrenBounds(*rect);
    if (method == SizeCalcMethod::ExtendBox) size = Along(bounds.size(), axis) + add;
    else size = axis == 0 ? bounds.max().x : -bounds.min().y;
  }
  if (most > 0) size = std::min(size, most);
  // Applied last, so the lower bound wins if the two conflict: at most 100 and at least 150 give
  // 150.
  if (least > 0) size = std::max(size, least);
  rect->SetSize(axis, size);
  return size;
}

void UISetScale::OnSizeChanged() {
  if (m_designScale.size() < 2) return;
  const auto sum = [](const ScaleInfo& info) { return static_cast<int64_t>(info.x) + info.y; };
  // Sorted once, on the first call with enough entries; entries changed later aren't sorted again.
  // The search below relies on ascending sums.
  if (!std::exchange(isSorted, true)) {
    std::stable_sort(m_designScale.begin(), m_designScale.end(), [&](auto& a, auto& b) { return sum(a) < sum(b); });
  }
  const Vector2 own = RectOf(*this)->rect().size();
  // Finds the first entry whose width plus height reaches that of this rectangle. Below the first
  // or above the last entry, low and high become the same one and its scale is used as it is.
  size_t upper = 0;
  while (upper < m_designScale.size() && static_cast<float>(sum(m_designScale[upper])) < own.x + own.y) ++upper;
  const size_t last = m_designScale.size() - 1;
  const ScaleInfo& low = m_designScale[upper > last ? last : std::max<size_t>(upper, 1) - 1];
  const ScaleInfo& high = m_designScale[std::min(upper, last)];
  const int axis = m_designScale[0].y == m_designScale[1].y ? 0 : 1;
  const auto along = [&](const ScaleInfo& info) { return static_cast<float>(axis == 0 ? info.x : info.y); };
  const float way = along(high) - along(low);
  // The sums choose the pair but one axis measures the way, hence the clamp. Between 1000 x 1000
  // and 2000 x 1000, a size of 1500 x 1000 gives 0.5, while 2200 x 300 would give 1.2 and is held
  // at 1.
  const float part = way != 0 ? std::max(0.0f, std::min((Along(own, axis) - along(low)) / way, 1.0f)) : 0;
  const Vector3 scale = low.scale + (high.scale - low.scale) * part;
  for (const Ptr<Transform>& node : m_applyToList) {
    if (node) node->SetLocalScale(scale);
  }
}

void UISetChildPositionByRatio::Refresh() {
  const Vector2 size = RectOf(*this)->rect().size();
  // Children or ratios beyond the shorter of both lists are left out.
  const int count = std::min(transform().childCount(), m_childrenPositionRatio.Count());
  for (int i = 0; i < count; ++i) transform().GetChild(i)->SetLocalPosition(Vector3(size * m_childrenPositionRatio[i], 0));
}

void UISetPositionByKeyboardHeight::Awake() {
  m_inputField = GetComponent<InputField>();
  if (m_inputField) m_inputField->onKeyboardStatusChanged.Add({this, &UISetPositionByKeyboardHeight::OnStatusChanged});
  if (m_target) m_targetLocalPosition = m_target->localPosition();
}

void UISetPositionByKeyboardHeight::OnDestroy() {
  if (m_inputField) m_inputField->onKeyboardStatusChanged.Remove({this, &UISetPositionByKeyboardHeight::OnStatusChanged});
}

void UISetPositionByKeyboardHeight::OnStatusChanged(KeyboardStatus status) {
  isKeyboardVisible = status == KeyboardStatus::Visible;
  if (isKeyboardVisible) LateUpdate();
  else if (m_target) m_target->SetLocalPosition(m_targetLocalPosition);
}

void UISetPositionByKeyboardHeight::LateUpdate() {
  const Ptr<UIManager> windows = UIManager::Instance();
  if (!isKeyboardVisible || !m_target || !windows || !windows->CanvasRoot() || Screen::height() <= 0) return;
  const Ptr<RectTransform> root = RectOf(*windows->CanvasRoot());
  const float rootHeight = root->rect().height;
  const float keyboard =
      Native::NativeInterface::External_GetKeyboardHeight() / static_cast<float>(Screen::height()) * rootHeight;
  // Back to the resting place first: if this object moves with the target, measuring it while
  // lifted would make the lift change from frame to frame.
  m_target->SetLocalPosition(m_targetLocalPosition);
  // Height above the root's lower edge, for a root whose origin is in its middle. With root height
  // 1200, y = -500 and offset 20 this is 80; a keyboard of 300 then lifts by 220.
  const float bottom = root->InverseTransformPoint(transform().position()).y - m_offset + rootHeight / 2;
  if (keyboard > bottom) m_target->SetLocalPosition(m_targetLocalPosition + Vector3(0, keyboard - bottom, 0));
}

}  // namespace zarn::Moxa::UI

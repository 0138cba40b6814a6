/*
 * Gives a background one scale on both axes, so that it keeps its shape and leaves no gap in its
 * parent. Enabling, a new parent, a new size, a layout pass and a new ratio all end in Apply,
 * which makes the checks itself. Update adds a poll that compares the parent's size with the
 * coveredSize that Apply stored.
 */
#include "app/ui/layout/background_ui_adapter.h"

#include <algorithm>

#include "engine/ui/canvas.h"

namespace zarn::Moxa::UI {

bool BackgroundUIAdapter::IsValid() const {
  const auto canvas = GetComponent<Canvas>();
  return !canvas || !canvas->isRootCanvas() || canvas->mode() == CanvasMode::World;
}

void BackgroundUIAdapter::SetAspectRatio(float ratio) {
  if (ratio == m_AspectRatio) return;
  m_AspectRatio = ratio;
  Apply();
}

void BackgroundUIAdapter::AutoAspectRatio() {
  const Ptr<RectTransform> rect = rectTransform();
  if (rect && rect->rect().height > 0) SetAspectRatio(rect->rect().width / rect->rect().height);
}

void BackgroundUIAdapter::OnParentChanged() {
  m_DoesParentExist = static_cast<bool>(transform().parent());
  Apply();
}

void BackgroundUIAdapter::Start() {
  if (IsValid()) return;
  SetEnabled(false);
  m_AspectRatio = std::clamp(m_AspectRatio, 0.001f, 1000.0f);
  m_DelayedSetDirty = true;
}

void BackgroundUIAdapter::OnDisable() {
  if (const Ptr<RectTransform> rect = rectTransform()) Layout::MarkForRebuild(*rect);
}

// Nobody tells it when only the parent gets another size.
void BackgroundUIAdapter::Update() {
  const Ptr<RectTransform> rect = rectTransform(), outer = rect ? rect->parentRect() : nullptr;
  const bool hasParentChanged = outer && outer->rect().size() != coveredSize;
  if (std::exchange(m_DelayedSetDirty, false) || hasParentChanged) Apply();
}

void BackgroundUIAdapter::Apply() {
  const Ptr<RectTransform> rect = rectTransform();
  if (!rect || !isActiveAndEnabled() || !m_DoesParentExist || !IsValid()) return;
  const Ptr<RectTransform> outer = rect->parentRect();
  const Vector2 room = outer ? outer->rect().size() : Vector2(), own = rect->rect().size();
  // Stored before the check below, so that Update doesn't call Apply again each frame while the
  // own size is empty.
  coveredSize = room;
  if (own.x <= 0 || own.y <= 0) return;
  // The side that needs the larger factor decides. With a parent of 1000 by 1000, a ratio of 2 and
  // an own size of 200 by 100, 1000 < 2000 picks 1000 / 100 = 10; the width would give 5 and cover
  // half the height.
  const float scale = room.x < room.y * m_AspectRatio ? room.y / own.y : room.x / own.x;
  rect->SetLocalScale({scale, scale, 1});
}

}  // namespace zarn::Moxa::UI

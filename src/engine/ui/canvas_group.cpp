/*
 * Passes the alpha and the hit setting of a group on to everything below it. Both travel with the
 * arranging of the canvas, so their setters only mark it. Permission to work goes another way:
 * controls are told at once, and IsInteractable asks the groups above.
 */
#include "engine/ui/canvas_group.h"

#include "engine/ui/canvas.h"
#include "engine/ui/role.h"

namespace zarn {

void CanvasGroup::SetAlpha(float alpha) {
  if (alpha == ownAlpha) return;
  ownAlpha = alpha;
  Canvas::MarkChanged(*this);
}
void CanvasGroup::SetInteractable(bool interactable) {
  if (interactable == isInteractable) return;
  isInteractable = interactable;
  TellControls();
}
void CanvasGroup::SetBlocksRaycasts(bool blocks) {
  takesHits = blocks;
  Canvas::MarkChanged(*this);
}

bool CanvasGroup::IsInteractable(const SceneItem& item) {
  bool isAllowed = true;
  item.VisitComponents(SearchIn::Parents, true, [&](Component& component) {
    auto* group = RoleOf<CanvasGroup>(component);
    // A disabled group forbids nothing. The walk ends at the first one that does.
    isAllowed = group == nullptr || !group->enabled() || group->isInteractable;
    return !isAllowed;
  });
  return isAllowed;
}

void CanvasGroup::Change(CanvasSetting& setting) {
  if (!enabled()) return;
  // Nested groups multiply: 0.5 within 0.5 gives 0.25.
  setting.alpha *= ownAlpha;
  setting.takesHits = setting.takesHits && takesHits;
}

void CanvasGroup::TellControls() const {
  for (const Ptr<IInteractableListener>& listener : GetComponentsInChildren<IInteractableListener>()) {
    if (listener) listener->OnInteractableChanged();
  }
}

void CanvasGroup::OnEnable() {
  Canvas::MarkChanged(*this);
  if (!isInteractable) TellControls();
}
void CanvasGroup::OnDisable() {
  Canvas::MarkChanged(*this);
  if (!isInteractable) TellControls();
}

}  // namespace zarn

/*
 * Turns the state of touch buttons into pictures: alpha for highlight, readiness and arrow, fill
 * and masks for progress, rotation for direction. The looks hold no state of their own beyond
 * their parts, and a part that is not set is skipped. Controllers pass a state to all their looks,
 * not just the current one, so a look chosen later is already up to date.
 */
#include "app/hud/touch/button_styles.h"

#include <algorithm>
#include <cmath>

#include "app/hud/touch/direction_controls.h"
#include "app/ui/binding/optional_parts.h"
#include "engine/ui/graphics/mask.h"
#include "framework/extension/rect_ui_extension.h"

namespace zarn {
namespace {

constexpr float dimmed = 0.3f;

void SetAlpha(const Ptr<Image>& image, float alpha) {
  if (image) Moxa::RectUIExtension::SetAlpha(*image, alpha);
}

}  // namespace

void VirtualButtonStyleBase::SetHighlight(bool on) { SetAlpha(highlight, on ? 1 : 0); }
void VirtualButtonStyleBase::UpdateIcon(bool isReady) { SetAlpha(icon, isReady ? 1 : dimmed); }
void VirtualButtonStyleBase::PlayReadyEffect() {
  if (effectReady) effectReady->PlayEffectOnce();
}

void VirtualButtonStyleBase::SetIcon(Ref<Sprite> sprite) {
  if (!icon || icon->sprite() == sprite) return;
  icon->SetSprite(sprite);
  // A null sprite clears the icon but has no size to take over.
  if (sprite) icon->SetNativeSize();
}

void VirtualButtonStyleBase::UpdateProgress(const List<float>& progress) {
  // An empty list has no part below 1 and returns early, so progress[0] is read only when it
  // exists.
  const bool isShown = std::ranges::any_of(progress, [](float part) { return part < 1; });
  Parts::Show(ProgressRoot, isShown);
  if (!isShown) return;
  const bool hasTwo = progress.Count() > 1;
  Parts::Show(ProgressMask1, true);
  Parts::Show(ProgressMask2, hasTwo);
  Parts::Fill(Progress1, progress[0]);
  if (hasTwo) Parts::Fill(Progress2, progress[1]);
  constexpr float halfGap = 2;
  const auto place = ProgressRoot ? ProgressRoot->GetComponent<RectTransform>() : nullptr;
  // With a root 100 wide, half is 52: each mask is cut by 52 from its own side, which leaves two
  // strips of 48 with a gap of 4 if the masks are as wide as the root. A single progress gets 0
  // and the whole width.
  const float half = hasTwo && place ? place->rect().width / 2 + halfGap : 0;
  if (ProgressMask1) ProgressMask1->insets = {0, 0, half, 0};
  if (ProgressMask2) ProgressMask2->insets = {half, 0, 0, 0};
}

void VirtualButtonStyleBase::ShowArrow(bool isReady) { SetAlpha(arrow, isReady ? 1 : 0.5f); }

void VirtualButtonStyleCircle::UpdateDirection(Vector2 direction, bool isReady) {
  if (!arrow) return;
  const bool hasDirection = direction != Vector2();
  Parts::Show(arrow, hasDirection);
  // The angle counts from the right and the arrow's from the top, so up (90) becomes 0 and right
  // (0) becomes -90.
  if (hasDirection) arrow->transform().SetLocalEulerAngles({0, 0, DegreesOf(direction) - 90});
  ShowArrow(isReady);
}

void VirtualButtonStyleHexagon::UpdateDirection(Vector2 direction, bool isReady) {
  if (!arrow || !arrowMask) return;
  const bool hasDirection = direction != Vector2();
  Parts::Show(arrowMask, hasDirection);
  if (hasDirection) {
    const int side = direction.x > 0 ? 1 : -1;
    float angle = direction.y > 0 ? 180 : 0;
    // Angles count from the bottom and take the sign of x: down is 0, down right 60, right 90, up
    // right 120, up left -120, up 180. The arrow gets the opposite angle, which keeps its picture
    // upright when it is nested in the mask.
    if (direction.x != 0) angle = static_cast<float>(side * (direction.y == 0 ? 90 : direction.y > 0 ? 120 : 60));
    arrowMask->SetLocalEulerAngles({0, 0, angle});
    arrow->transform().SetLocalEulerAngles({0, 0, -angle});
  }
  ShowArrow(isReady);
}

void CustomizeButtonStyle::SetHighlight(bool on) { SetAlpha(highlight, on ? 1 : 0); }
// Transform has no SetHighlight, so the inherited loop would do nothing; one highlight serves all
// looks instead.
void CustomizeDirectionStyleController::SetAllHighlight(bool on) { Parts::Show(highlight, on); }

void TouchButtonStyle::SetHighlight(bool on) { SetAlpha(highlight, on ? 1 : 0); }
void TouchButtonStyle::SetReady(bool isReady) { SetAlpha(icon, isReady ? 1 : dimmed); }
void TouchButtonStyleController::SetAllReady(bool isReady) {
  for (const auto& style : styles) {
    if (style) style->SetReady(isReady);
  }
}

}  // namespace zarn

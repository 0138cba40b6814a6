/*
 * Asks for a new layout whenever a setting of these components changes, and lets the fitter write
 * the preferred size into its object's rectangle. Objects without a rectangle are passed over in
 * silence.
 */
#include "engine/ui/layout/layout_element.h"

#include "engine/scene/game_object.h"

namespace zarn {
namespace {

void Mark(const Component& component) {
  if (const Ptr<RectTransform> rect = RectOf(component)) Layout::MarkForRebuild(*rect);
}

}  // namespace

void LayoutElement::MarkChanged() const { Mark(*this); }

void ContentSizeFitter::SetHorizontalFit(bool fit) {
  fitsWidth = fit;
  Mark(*this);
}
void ContentSizeFitter::SetVerticalFit(bool fit) {
  fitsHeight = fit;
  Mark(*this);
}
void ContentSizeFitter::OnEnable() { Mark(*this); }

void ContentSizeFitter::Fit(int axis, bool isOn) {
  const Ptr<RectTransform> rect = RectOf(*this);
  if (!isOn || !rect) return;
  const float before = Along(rect->rect().size(), axis);
  const float wanted = Layout::Preferred(*rect, axis);
  // Ends the cycle: Mark below asks for another rebuild, and that one finds the size fitting and
  // stops here.
  if (wanted == before) return;
  rect->SetSize(axis, wanted);
  // A group above has placed the object already, by its former size.
  Mark(*this);
}

}  // namespace zarn

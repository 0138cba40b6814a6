/*
 * Writes the witnesses' notes into the bench. Each notes first and reacts afterwards, so whatever
 * a reaction sets off is noted behind its cause.
 */
#include "engine/ui/witnesses.h"

#include "engine/bench.h"

namespace zarn {

void EventWitness::Met(std::string_view event) {
  Bench::Note(name() + "." + std::string(event));
  if (reaction) reaction(event);
}

void DragWitness::Met(std::string_view event) {
  Bench::Note(name() + "." + std::string(event));
  if (reaction) reaction(event);
}

void SizeWitness::OnSizeChanged() {
  const Vector2 size = RectOf(*this)->rect().size();
  // The casts cut fractions off, so 99.9 is noted as 99.
  Bench::Note(name() + ":" + std::to_string(static_cast<int>(size.x)) + "x" + std::to_string(static_cast<int>(size.y)));
  if (reaction) reaction();
}

// Growing by one each time makes every round find a new width.
void Restless::CalculateLayoutInputHorizontal() {
  ++turns;
  RectTransform& rect = *RectOf(*this);
  rect.SetSize(0, rect.rect().width + 1);
  Layout::MarkForRebuild(rect);
}

}  // namespace zarn

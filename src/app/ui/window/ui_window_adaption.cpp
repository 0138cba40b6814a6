/*
 * Picks the adaption entry for a window by name, or the default one, and turns it into free room
 * above and below on canvases that are too tall.
 */
#include "app/ui/window/ui_window_adaption.h"

#include <algorithm>

namespace zarn::Moxa::UI {

const AdaptionEntry& UIWindowAdaption::GetWindowAdaption(const std::string& name) const {
  for (const AdaptionEntry& entry : _windowAdaption) {
    if (entry.Name == name) return entry;
  }
  return _default;
}

Margin FindWindowMargin(const AdaptionEntry& entry, Vector2 canvas) {
  const float start = entry.BottomMarginStartRatio, stop = entry.BottomMarginStopRatio;
  // An entry left at its zero ratios yields no margin, as no ratio lies below 0.
  if (!(canvas.x > 0) || !(canvas.y > 0) || !(canvas.x / canvas.y < start)) return {};
  const float ratio = canvas.x / canvas.y;
  Margin margin;
  // The height beyond what the start ratio needs. With start 0.5 and stop 0.4, a canvas of 450 by
  // 1000 leaves 1000 - 900 = 100. At 400 by 1250 the stop ratio caps it at 200.
  margin.bottom = (1 / std::max(ratio, stop) - 1 / start) * canvas.x;
  if (ratio <= stop && ratio < entry.TopMarginStartRatio)
    margin.top = (1 / ratio - 1 / entry.TopMarginStartRatio) * canvas.x;
  return margin;
}

}  // namespace zarn::Moxa::UI

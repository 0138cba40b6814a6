/*
 * Derives the scale factor of a canvas from its picture and the reference size.
 */
#include "engine/ui/canvas_scaler.h"

#include <algorithm>

#include "engine/ui/canvas.h"

namespace zarn {

void CanvasScaler::SetReferenceResolution(Vector2 resolution) {
  reference = resolution;
  Fit();
}

void CanvasScaler::OnEnable() { Fit(); }

void CanvasScaler::Fit() {
  const Ptr<Canvas> canvas = isActiveAndEnabled() ? GetComponent<Canvas>() : nullptr;
  if (!canvas || !(reference.x > 0) || !(reference.y > 0)) return;
  const Vector2 size = canvas->pixelSize();
  // The smaller ratio wins: 960 x 1080 pixels for 1920 x 1080 give 0.5, a canvas of 1920 x 2160
  // units.
  const float factor = std::min(size.x / reference.x, size.y / reference.y);
  if (factor > 0 && factor != canvas->scaleFactor()) canvas->SetScaleFactor(factor);
}

}  // namespace zarn

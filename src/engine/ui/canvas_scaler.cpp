#include "engine/ui/canvas_scaler.h"

#include "engine/ui/canvas.h"

namespace zarn {

void CanvasScaler::SetReferenceResolution(Vector2 resolution) {
  reference = resolution;
  Fit();
}

void CanvasScaler::OnEnable() { Fit(); }

void CanvasScaler::Fit() {
  const Ptr<Canvas> canvas = isActiveAndEnabled() ? GetComponent<Canvas>() : nullptr;
  if (!canvas || !(reference.x > 0)) return;
  const float factor = canvas->pixelSize().x / reference.x;
  if (factor > 0 && factor != canvas->scaleFactor()) canvas->SetScaleFactor(factor);
}

}  // namespace zarn

#pragma once

#include <cstdint>
#include <vector>

namespace zarn {

class Canvas;
class CanvasItem;
class RectMask;

// What an object of a canvas gets from everything above it.
struct CanvasSetting {
  Canvas* root = nullptr;    // the topmost one
  Canvas* canvas = nullptr;  // the nearest one
  bool isShown = true;       // every canvas above is enabled
  int32_t sortingLayerID = 0;
  int32_t sortingOrder = 0;
  float alpha = 1;
  bool takesHits = true;
  RectMask* mask = nullptr;  // the nearest one
};

// A component that changes the setting for its object and everything below it, or takes it over.
class CanvasPart {
 public:
  // Whoever would do this differently from now on calls Canvas::MarkChanged.
  virtual void Change(CanvasSetting& /*setting*/) {}
  // After all components of the object have changed it. `items` collects what is drawn and hit.
  virtual void Take(const CanvasSetting& /*setting*/, std::vector<CanvasItem*>& /*items*/) {}

 protected:
  ~CanvasPart() = default;
};

}  // namespace zarn

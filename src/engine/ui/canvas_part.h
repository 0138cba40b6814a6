#pragma once

#include <cstdint>
#include <vector>

namespace zarn {

class Canvas;
class CanvasItem;

// What an object of a canvas gets from everything above it.
struct CanvasSetting {
  Canvas* root = nullptr;    // the topmost one
  Canvas* canvas = nullptr;  // the nearest one
  bool isShown = true;       // every canvas above is enabled
  int32_t sortingLayerID = 0;
  int32_t sortingOrder = 0;
  float alpha = 1;
  bool isInteractable = true;
  bool takesHits = true;
};

// A component that changes the setting for its object and those below it, or takes it over. It calls
// Canvas::MarkChanged whenever it would do so differently.
class CanvasPart {
 public:
  // The components of an object are asked in their order; `items` collects what is drawn and hit.
  virtual void Arrange(CanvasSetting& setting, std::vector<CanvasItem*>& items) = 0;

 protected:
  ~CanvasPart() = default;
};

}  // namespace zarn

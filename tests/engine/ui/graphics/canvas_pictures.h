#pragma once

#include "engine/picture.h"
#include "engine/ui/canvas.h"
#include "engine/ui/ui_frame.h"

namespace zarn {

// Pictures of what stands on a canvas of 480 × 270 units.
class CanvasPictures : public PictureBench {
 public:
  CanvasPictures() {
    canvas = Make(R"({name: "Canvas", transform: {$type: "RectTransform"}, components: [{$type: "Canvas"}]})");
  }

  // An object with its components as templates describe them, its lower left corner at a point of the canvas.
  Ptr<GameObject> Add(std::string_view components, const Rect& place, Ptr<GameObject> parent = nullptr) {
    const std::string text =
        R"({name: "Item", transform: {$type: "RectTransform"}, components: [)" + std::string(components) + "]}";
    Ptr<GameObject> object = Make(text, &(parent ? parent : canvas)->transform());
    const Ptr<RectTransform> rect = RectOf(*object);
    rect->SetPlace({0, 0}, {0, 0}, place.center(), place.size());
    return object;
  }

  Ptr<GameObject> canvas;

 private:
  UIFrame ui;
};

}  // namespace zarn

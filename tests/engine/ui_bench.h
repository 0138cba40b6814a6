#pragma once

#include "engine/bench.h"
#include "engine/gfx/screen.h"
#include "engine/ui/canvas.h"
#include "engine/ui/ui_frame.h"

namespace zarn {

// A Bench with a user interface: a screen of any size, one canvas that fills it, and scripted pointers.
//
//   UIBench bench;
//   auto button = bench.MakeUI(R"({transform: {$type: "RectTransform", anchoredPosition: [40, 0]},
//                                  components: [{$type: "CanvasItem"}, {$type: "Button"}]})");
//   bench.Tap(button);
//
// Points are pixels from the lower left. Reports of pointers reach the objects with the next step.
class UIBench : public Bench {
 public:
  explicit UIBench(int width = 1280, int height = 720) {
    SetScreen(width, height);
    canvas = Make(R"({name: "Canvas", transform: {$type: "RectTransform"}, components: [{$type: "Canvas"}]})");
  }
  ~UIBench() { Screen::SetDisplay({}); }

  static void SetScreen(int width, int height, float dpi = 96) {
    Screen::Display display;
    display.width = width;
    display.height = height;
    display.dpi = dpi;
    Screen::SetDisplay(display);
  }

  // An object as templates describe it, on the canvas or below `parent`.
  Ptr<GameObject> MakeUI(std::string_view text, Ptr<GameObject> parent = nullptr) {
    return Make(text, parent ? &parent->transform() : &canvas->transform());
  }

  EventSystem& Events() { return *EventSystem::Current(); }

  // The middle of an object that is seen without a camera.
  static Vector2 MiddleOf(const Ptr<GameObject>& object) {
    return object->transform().TransformPoint(RectOf(*object)->rect().center()).XY();
  }

  void Press(Vector2 point, int finger = 0) { Events().PressPointer(finger, point); }
  void Move(Vector2 point, int finger = 0) { Events().MovePointer(finger, point); }
  void Release(Vector2 point, int finger = 0) { Events().ReleasePointer(finger, point); }
  void Tap(Vector2 point, int finger = 0) {
    Press(point, finger);
    Release(point, finger);
    Step();
  }
  void Tap(const Ptr<GameObject>& object) { Tap(MiddleOf(object)); }
  // One frame for each step of the way; the finger stays down.
  void Drag(Vector2 from, Vector2 to, int steps = 4, int finger = 0) {
    Press(from, finger);
    for (int i = 1; i <= steps; ++i) {
      Move(from + (to - from) * (static_cast<float>(i) / static_cast<float>(steps)), finger);
      Step();
    }
  }

  Ptr<GameObject> canvas;

 private:
  UIFrame ui;
};

}  // namespace zarn

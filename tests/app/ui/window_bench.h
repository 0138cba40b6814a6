/*
 * Sets up a window manager on a fake screen, with windows that write down what happens to them. A
 * test first writes templates with Add, then calls Open, which builds the manager from a template
 * and hands it to NotingWindow, and then acquires windows. Their notes are read and cleared
 * through Bench::TakeNotes, so a test can check the exact order of setup, opening, focus and
 * closing. Screen, sorting layers and NotingWindow::windows are shared between tests.
 */
#pragma once

#include "app/ui/window/ui_manager.h"
#include "engine/anim/clip/animator.h"
#include "engine/gfx/screen.h"
#include "engine/gfx/sorting_layer.h"
#include "engine/ui/ui_frame.h"
#include "framework/asset/assets.h"
#include "framework/input/input_manager.h"

namespace zarn {

// Notes what happens to it, and does what its template tells it.
class NotingWindow : public Moxa::UI::UIWindowBase {
 public:
  bool isSlow = false;    // it takes a second to close
  std::string whenOpened; // "close" or "fail"
  // Set by Open. A window made from a template has no other way here to reach its manager, which
  // it needs for closing itself.
  static inline Ptr<Moxa::UI::UIManager> windows;

  void OnSetup() override {
    // The animator with its "Close" state is added before the base class sets up, so it is already
    // there when the base looks over the window.
    if (isSlow) {
      const auto controller = MakeRef<AnimatorController>();
      controller->states = {{.name = "Idle"}, {.name = "Close"}};
      gameObject().AddComponent<Animator>()->SetController(controller);
    }
    UIWindowBase::OnSetup();
    // "+" stands for setup, which happens once for each window made. A window taken from the cache
    // notes ":open" without it.
    Bench::Note(name() + "+");
  }
  void Focus(bool on) override { Bench::Note(name() + (on ? ":focus" : ":blur")); }
  void Back() override { Bench::Note(name() + ":back"); }

 protected:
  void OnInit() override {
    // Noted first, so the opening shows even if the window then closes itself or throws.
    Bench::Note(name() + ":open");
    if (whenOpened == "close") windows->RecycleWindow(&gameObject(), true);
    if (whenOpened == "fail") throw InvalidOperationError("out of order");
  }
  void OnUninit() override { Bench::Note(name() + ":close"); }
};

// A window manager with windows of the test's own, on a screen of 1600 × 1000.
class Windows : public Moxa::Asset::Assets {
 protected:
  using LockFlag = Moxa::Input::LockFlag;

  Windows() {
    SetScreen(1600, 1000);
    std::vector<SortingLayer> layers{{"Default", 0}};
    // Twenty layers above "Default". The tests read a layer's place in this list, 1 to 20, and not
    // the ids from 100 on.
    for (int32_t i = 0; i < 20; ++i) layers.push_back({"CanvasLayer_" + std::to_string(i), 100 + i});
    SortingLayer::Define(layers);
    GameObject::Create("Input")->AddComponent<Moxa::Input::InputManager>()->Init();
  }
  // Layers and display are global and outlive the fixture, so both go back to their defaults.
  ~Windows() override {
    SortingLayer::Define({{"Default", 0}});
    Screen::SetDisplay({});
  }

  static void SetScreen(int width, int height) {
    Screen::Display display;
    display.width = width;
    display.height = height;
    Screen::SetDisplay(display);
  }

  // Members of the configuration, then those of the window.
  void Add(const std::string& name, const std::string& config = "", const std::string& window = "",
           const std::string& children = "", const std::string& file = "") {
    std::string path = "ui/prefab/window/" + name + "/" + (file.empty() ? name : file);
    for (char& letter : path) letter = static_cast<char>(std::tolower(letter));
    Write(path, "Template",
          R"({"transform": {"$type": "RectTransform"}, "components": [{"$type": "Canvas"}, {"$type": "NotingWindow",
          "m_config": {)" +
              config + "}" + window + R"(}], "children": [)" + children + "]}");
  }

  void Open() {
    Start();
    // The tree is made inactive and switched on only when it is complete, so the manager doesn't
    // wake before its references to Root, Normal and the others are set.
    const auto made = Bench::Make(R"({
      name: "Windows", active: false,
      components: [{$type: "UIManager", m_canvasRoot: "@Root", m_windowNormal: "@Normal", m_windowOverlay: "@Overlay",
                    m_windowCache: "@Cache", m_pdaSidePrompt: "@Prompt"}],
      children: [{name: "Root", transform: {$type: "RectTransform"}, components: [{$type: "Canvas"}, {$type: "CanvasScaler"}, {$type: "InputGroupRoot"}], children: [
        {name: "Normal", transform: {$type: "RectTransform", anchorMin: [0, 0], anchorMax: [1, 1], sizeDelta: [0, 0]}},
        {name: "Overlay", transform: {$type: "RectTransform", anchorMin: [0, 0], anchorMax: [1, 1], sizeDelta: [0, 0]}},
        {name: "Cache", transform: {$type: "RectTransform"}},
        {name: "Prompt", transform: {$type: "RectTransform"}, components: [{$type: "Canvas"}]}
      ]}]})");
    windows = made->GetComponent<Moxa::UI::UIManager>();
    made->SetActive(true);
    windows->Init();
    NotingWindow::windows = windows;
    // Drops whatever was noted during the setup, so a test starts with an empty list.
    Bench::TakeNotes();
  }

  Ptr<Moxa::UI::UIWindowBase> Acquire(const std::string& name) { return windows->AcquireWindow(name); }
  static LockFlag Locks() { return Moxa::Input::InputManager::Instance()->LockFlags(); }
  // The names of open windows that are seen, the lowest first.
  std::string Seen() {
    std::string seen;
    for (const auto& window : windows->ActiveWindows()) {
      // A hidden window stays in ActiveWindows with its canvas disabled, so the canvas decides
      // whether its name is listed.
      if (window->GetComponent<Canvas>()->enabled()) (seen += seen.empty() ? "" : " ") += window->name();
    }
    return seen;
  }
  static void Pass(double seconds) {
    // Runs at least the given time. Rounding in `left` can add one more step, so tests should
    // leave some slack around their limits.
    for (double left = seconds; left > 0; left -= 0.1) MainLoop::Step(0.1);
  }

  UIFrame interface;
  Ptr<Moxa::UI::UIManager> windows;
};

}  // namespace zarn

#pragma once

#include <vector>

#include "engine/core/main_loop.h"

namespace zarn {

class Component;

// The scenes' part in the main loop: they run as long as there is one of these, and end with it.
class SceneFrame {
 public:
  SceneFrame();
  ~SceneFrame();
  SceneFrame(const SceneFrame&) = delete;
  SceneFrame& operator=(const SceneFrame&) = delete;

 private:
  friend class Component;
  struct Lists;
  static Lists lists;

  static void Enter(Component& component);  // it is enabled on an active object
  static void Leave(Component& component);
  static void Start();
  static void FixedUpdate();
  static void Update();
  static void LateUpdate();
  static void Gui();

  std::vector<MainLoop::Hook> hooks;
};

}  // namespace zarn

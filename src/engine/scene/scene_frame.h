#pragma once

namespace zarn {

class Component;

// What scenes do in a frame. The main loop calls these, in this order.
class SceneFrame {
 public:
  static void FixedUpdate();  // as often as the frame has fixed steps
  static void Update();       // Start of what is new, then Update
  static void LateUpdate();
  static void End();          // ends what was given to Destroy

 private:
  friend class Component;
  struct Lists;
  static Lists lists;

  static void Enter(Component& component);  // it is enabled on an active object
  static void Leave(Component& component);
  static void Start();
};

}  // namespace zarn

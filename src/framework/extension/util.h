#pragma once

#include <cstdint>
#include <string>

#include "engine/core/type.h"
#include "engine/scene/component.h"

namespace zarn::Moxa {

struct Util {
  // The key of the player's files. It comes from the device on which they began.
  PROPERTY static uint32_t Salt();

  static void Destroy(Ptr<NamedObject> object) { NamedObject::Destroy(object); }
  static void DestroyGameObject(Ptr<Component> component);
  PROPERTY static bool IsEditorMode() { return false; }
  // Goes round from one end to the other. Both ends can occur.
  static float LoopNumberClamp(float num, float max, float min = 0);
  static int32_t Random(int32_t seed, int32_t min, int32_t max);  // the same for the same seed; below `max`
  // The first one in the scene, also on what is switched off; null when there is none.
  static Ptr<Component> FindInScene(const std::string& nodeName, const Type* type);
  static Ptr<Component> FindInScene(const Type* type);
};

}  // namespace zarn::Moxa

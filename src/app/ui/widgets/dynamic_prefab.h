#pragma once

#include <string>

#include "engine/gfx/color.h"
#include "engine/scene/component.h"

namespace zarn::Moxa::UI {

// Puts a template below its object while that is switched on.
class DynamicPrefab : public Component {
 public:
  std::string m_prefabPath;  // with a slash in front
  Ptr<GameObject> m_prefab;  // goes before the path
  bool ShadowTransform = true;  // it fills the object
  bool DestroyWhenDisabled = true;

  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  Ptr<GameObject> m_instance;
};

// The colour in which editors outline what takes pointers.
class UIDrawRaycastGizmosBox : public Component {
 public:
  Color GizmosColor{0, 1, 1, 1};
};

}  // namespace zarn::Moxa::UI

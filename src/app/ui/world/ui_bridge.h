#pragma once

#include <string>

#include "engine/gfx/camera.h"
#include "engine/ui/rect_transform.h"

namespace zarn::Moxa::UI {

// Shows a template in an open window, where this object of the world is seen. Disabled, it hides it.
class UIBridge : public Component {
 public:
  std::string m_targetWindowName;
  Ptr<GameObject> m_prefab;
  UNSAVED float m_offHeight = 0;  // above the object

  void InitInstance(const std::string& priority = "");  // once; a layer of the window, by name
  Ptr<GameObject> GetInstance() const;
  Ptr<Component> GetInstanceComponent(const Type* type) const;
  void ChangePriority(const std::string& priority);
  void ChangeTargetWindow(const std::string& window, const std::string& root, bool fixedPosition);
  void SetManualUpdate(Ptr<Transform> followed, float offHeight);
  void ManualUpdate();

  PROPERTY Ptr<Camera> CameraWorld() const { return m_cam; }
  void SetCameraWorld(Ptr<Camera> camera) { m_cam = camera; }
  PROPERTY Ptr<Camera> CameraUI() const { return m_camUI; }
  void SetCameraUI(Ptr<Camera> camera) { m_camUI = camera; }

 private:
  Ptr<Camera> m_cam, m_camUI;
};

}  // namespace zarn::Moxa::UI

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
  void InitInstanceInEditor();
  Ptr<GameObject> GetInstance() const;
  Ptr<Component> GetInstanceComponent(const Type* type) const;
  void ChangePriority(const std::string& priority);
  void ChangeTargetWindow(const std::string& window, const std::string& root, bool fixedPosition);
  void SetManualUpdate(Ptr<Transform> followed, float offHeight);  // from now on only ManualUpdate moves it
  void ManualUpdate();
  HIDDEN bool IsManual() const { return m_manualUpdate; }

  PROPERTY Ptr<Camera> CameraWorld() const { return m_cam ? m_cam : Camera::main(); }
  void SetCameraWorld(Ptr<Camera> camera) { m_cam = camera; }
  PROPERTY Ptr<Camera> CameraUI() const { return m_camUI; }
  void SetCameraUI(Ptr<Camera> camera) { m_camUI = camera; }

  HIDDEN void OnEnable() override { Show(true); }
  HIDDEN void OnDisable() override { Show(false); }
  HIDDEN void OnDestroy() override;

 private:
  void LateUpdate() override;
  void Show(bool on) const;
  void Create(Ptr<Transform> parent);
  void PlaceUnlessManual();
  void RaiseMask() const;  // what covers the window stays above

  Ptr<Camera> m_cam, m_camUI;
  Ptr<RectTransform> m_targetWindowTransform, m_instance;
  Ptr<Transform> m_cachedTransform;
  bool fixedPosition = false, m_manualUpdate = false;
};

}  // namespace zarn::Moxa::UI

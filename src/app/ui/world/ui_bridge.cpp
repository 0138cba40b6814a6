/*
 * Creates an instance of a template inside an open window and keeps it over a point of the world.
 * InitInstance() finds the window and the layer, Create() makes the instance, and LateUpdate()
 * then projects the position each frame unless the owner has taken that over. Most methods do
 * nothing until there is an instance. The instance is a child of the window, so its visibility and
 * its end are passed on from here.
 */
#include "app/ui/world/ui_bridge.h"

#include "app/ui/binding/ui_utility.h"
#include "app/ui/window/ui_manager.h"
#include "engine/core/type.h"

namespace zarn::Moxa::UI {
namespace {

Ptr<Transform> ChildOrSelf(const Ptr<Transform>& node, const std::string& path) {
  // An empty path or a missing child yields the node itself, so an unknown layer name falls back
  // to the parent. A null node stays null.
  const Ptr<Transform> child = node && !path.empty() ? node->Find(path) : nullptr;
  return child ? child : node;
}

Ptr<UIWindowBase> OpenWindow(const std::string& name) {
  const auto windows = UIManager::Instance();
  return windows ? windows->FindWindow(name) : nullptr;
}

}  // namespace

void UIBridge::InitInstance(const std::string& priority) {
  // If the window isn't open, nothing is made, and a later call can try again.
  if (m_instance) return;
  if (const auto window = OpenWindow(m_targetWindowName)) {
    m_targetWindowTransform = Cast<RectTransform>(ChildOrSelf(&window->transform(), "UIBridges"));
    Create(ChildOrSelf(m_targetWindowTransform, priority));
  }
  RaiseMask();
}

void UIBridge::InitInstanceInEditor() {
  const auto window = m_instance ? nullptr : GameObject::Find("FloatingUI");
  if (!window) return;
  m_targetWindowTransform = RectOf(*window);
  Create(m_targetWindowTransform);
}

void UIBridge::Create(Ptr<Transform> parent) {
  if (!m_prefab || !parent) return;
  const Ptr<GameObject> made = NamedObject::Instantiate(m_prefab, parent);
  m_instance = made ? RectOf(*made) : nullptr;
  // OnEnable() and OnDisable() had no instance to act on before, so the present state is caught up
  // on here.
  Show(isActiveAndEnabled());
  PlaceUnlessManual();
}

Ptr<GameObject> UIBridge::GetInstance() const { return m_instance ? &m_instance->gameObject() : nullptr; }

Ptr<Component> UIBridge::GetInstanceComponent(const Type* type) const {
  return m_instance ? m_instance->GetComponent(type) : nullptr;
}

void UIBridge::ChangePriority(const std::string& priority) {
  if (!m_instance || !m_targetWindowTransform) return;
  m_instance->SetParent(ChildOrSelf(m_targetWindowTransform, priority));
}

void UIBridge::ChangeTargetWindow(const std::string& windowName, const std::string& root, bool keepsPosition) {
  const auto window = m_instance ? OpenWindow(windowName) : nullptr;
  // Without an instance or an open window nothing changes, not even the stored window name.
  if (!window) return;
  m_targetWindowName = windowName;
  m_targetWindowTransform = Cast<RectTransform>(ChildOrSelf(&window->transform(), root));
  if (m_targetWindowTransform) m_instance->SetParent(m_targetWindowTransform);
  if (!keepsPosition) {
    const Vector2 middle(0.5f, 0.5f);
    m_instance->SetPivot(middle);
    // Pivot and anchors go to the middle while the size is kept, so the instance doesn't stretch
    // with its new parent.
    m_instance->SetPlace(middle, middle, {}, m_instance->rect().size());
  }
  // Also stops ManualUpdate() from moving the instance, until another change of window allows it
  // again.
  fixedPosition = keepsPosition;
  PlaceUnlessManual();
  RaiseMask();
}

void UIBridge::SetManualUpdate(Ptr<Transform> followed, float offHeight) {
  m_cachedTransform = followed;
  m_offHeight = offHeight;
  // Nothing in this class takes this back.
  m_manualUpdate = true;
}

void UIBridge::ManualUpdate() {
  if (!m_instance || !m_targetWindowTransform || fixedPosition) return;
  const Ptr<Camera> camera = CameraWorld();
  if (!camera) return;
  // The height is added in the world, before the projection. Without a followed transform the
  // bridge's own position counts.
  const Vector3 place =
      (m_cachedTransform ? m_cachedTransform->position() : transform().position()) + Vector3(0, m_offHeight);
  m_instance->SetAnchoredPosition(m_camUI ? UIUtility::WorldToUIPos(camera, m_camUI, place, m_targetWindowTransform)
                                          : UIUtility::WorldToUIPos(camera, place, m_targetWindowTransform));
}

void UIBridge::PlaceUnlessManual() {
  if (!m_manualUpdate) ManualUpdate();
}

// When the battle has moved everybody.
void UIBridge::LateUpdate() { PlaceUnlessManual(); }

void UIBridge::RaiseMask() const {
  // With fewer than two children there is nothing that the mask could lie beneath.
  if (!m_targetWindowTransform || m_targetWindowTransform->childCount() < 2) return;
  // A newly attached instance comes after the mask among the children and would be drawn over it.
  if (const Ptr<Transform> mask = m_targetWindowTransform->Find("UIAreaMask")) mask->SetAsLastSibling();
}

void UIBridge::Show(bool on) const {
  if (m_instance) m_instance->gameObject().SetActive(on);
}

void UIBridge::OnDestroy() {
  // It hangs under the window and not under this object, so it would otherwise stay behind.
  if (m_instance) NamedObject::DestroyImmediate(&m_instance->gameObject());
}

}  // namespace zarn::Moxa::UI

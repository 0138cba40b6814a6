#include "app/ui/binding/ui_extensions.h"

#include "engine/ui/canvas.h"

namespace zarn::Moxa::UI {

void UIExtensions::TextAuto(Ptr<MeshText> text, std::string content, bool instant) {
  if (!text) return;
  for (const Ref<ITextResolver>& resolver : TextResolvers) content = resolver->Resolve(text, content, instant);
  text->SetText(content);
  if (instant) text->ForceMeshUpdate();
}

int32_t UIExtensions::GetCharCount(Ptr<MeshText> text) { return text ? text->textInfo().characterCount : 0; }
int32_t UIExtensions::GetWordCount(Ptr<MeshText> text) { return text ? text->textInfo().wordCount : 0; }

Ptr<Transform> UIExtensions::QueryTransform(Ptr<Transform> node, const std::string& path) {
  return TransQuery::QueryTransform(node, path);
}

Ptr<GameObject> UIExtensions::QueryGameObject(Ptr<Transform> node, const std::string& path) {
  const Ptr<Transform> found = QueryTransform(node, path);
  return found ? &found->gameObject() : nullptr;
}

// ---- Showing

bool UIExtensions::ToggleCanvasRendering(Ptr<Transform> node, bool on) {
  if (!node) return false;
  for (const Ptr<Canvas>& canvas : node->GetComponentsInChildren<Canvas>()) {
    if (canvas->enabled() != on) canvas->SetEnabled(on);
  }
  return static_cast<bool>(node->GetComponent<Canvas>());
}

void UIExtensions::ToggleRendering(Ptr<Transform> node, bool on) {
  if (!node || ToggleCanvasRendering(node, on)) return;
  GameObject& object = node->gameObject();
  if (object.activeSelf() != on) object.SetActive(on);
}

bool UIExtensions::IsRendering(Ptr<Transform> node) {
  if (!node || !node->gameObject().activeInHierarchy()) return false;
  const Ptr<Canvas> nearest = node->GetComponentInParent<Canvas>(true);
  return nearest && nearest->enabled();
}

// ---- Not there yet: nothing happens

void UIExtensions::BindButtonEvent(Ptr<Transform>, Delegate<void()>) {}
void UIExtensions::BindButtonHoldEvent(Ptr<Transform>, Delegate<void()>) {}
void UIExtensions::BindPressEvent(Ptr<Transform>, EventCallback) {}
void UIExtensions::BindReleaseEvent(Ptr<Transform>, EventCallback) {}
void UIExtensions::BindClickEvent(Ptr<Transform>, EventCallback) {}
void UIExtensions::BindSubmitEvent(Ptr<Transform>, EventCallback) {}
void UIExtensions::BindBeginDragEvent(Ptr<Transform>, EventCallback) {}
void UIExtensions::BindDragEvent(Ptr<Transform>, EventCallback) {}
void UIExtensions::BindEndDragEvent(Ptr<Transform>, EventCallback) {}
void UIExtensions::BindSelectEvent(Ptr<Transform>, EventCallback) {}
void UIExtensions::BindDeselectEvent(Ptr<Transform>, EventCallback) {}
void UIExtensions::BindPointerEnterEvent(Ptr<Transform>, EventCallback) {}
void UIExtensions::BindPointerExitEvent(Ptr<Transform>, EventCallback) {}
void UIExtensions::BindAxisEvent(Ptr<Transform>, Delegate<void(float)>) {}
void UIExtensions::BindAxis2DEvent(Ptr<Transform>, Delegate<void(Vector2)>) {}
void UIExtensions::BindSwitchEvent(Ptr<Transform>, Delegate<void(int32_t)>) {}
void UIExtensions::BindToggleEvent(Ptr<Transform>, Delegate<void(bool)>) {}
void UIExtensions::BindStepSelectEvent(Ptr<Transform>, Delegate<void(int32_t)>) {}
void UIExtensions::BindInputFieldChangeEvent(Ptr<Transform>, Delegate<void(std::string)>) {}
void UIExtensions::BindKeyEvent(Ptr<Transform>, Delegate<void()>) { throw NotImplementedError("BindKeyEvent"); }

void UIExtensions::ReserveChildren(Ptr<Transform>, Ptr<GameObject>, int32_t, const Delegate<void(Ptr<Transform>, int32_t)>&) {}
void UIExtensions::TraverseChildren(Ptr<Transform>, const Delegate<void(Ptr<Transform>, int32_t)>&) {}
std::string UIExtensions::GetRoute(Ptr<Transform>, const std::string&) { return ""; }
void UIExtensions::SetGraphicRaycastTarget(Ptr<Transform>, bool) {}
Ref<Material> UIExtensions::GetInstanceMaterial(Ptr<Graphic> graphic) { return graphic ? graphic->sharedMaterial() : nullptr; }
std::vector<Ptr<Toggle>> UIExtensions::GetActiveToggles(Ptr<ToggleGroup>) { return {}; }
Ptr<Toggle> UIExtensions::FirstActiveToggle(Ptr<ToggleGroup>) { return nullptr; }
void UIExtensions::SetNav(Ptr<Selectable>, MoveDirection, Ptr<Selectable>) {}
void UIExtensions::ClickButton(Ptr<Transform>) {}
void UIExtensions::PointerDown(Ptr<Transform>) {}
void UIExtensions::PointerUp(Ptr<Transform>) {}
bool UIExtensions::RectOverlaps(Ptr<RectTransform>, Ptr<RectTransform>) { return false; }
float UIExtensions::GetCurrentAnimationDuration(Ptr<Animator>, int32_t) { return 0; }
void UIExtensions::SampleEnd(Ptr<Animation>) {}
AnimationCurve UIExtensions::GetInverseCurve(const AnimationCurve& curve) { return curve; }

}  // namespace zarn::Moxa::UI

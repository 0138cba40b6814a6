#pragma once

#include <concepts>
#include <string>
#include <vector>

#include "app/ui/events/event_handler.h"
#include "app/ui/text/text_resolver.h"
#include "engine/anim/curve/animation_curve.h"
#include "engine/ui/controls/toggle.h"
#include "engine/ui/graphics/mesh_text.h"
#include "host/utility/trans_query.h"

namespace zarn {
class Animation;
class Animator;
class InputGroup;
}

namespace zarn::Moxa::UI {

// What scripts and widgets do with objects of the interface. Where an object is missing, nothing happens.
struct UIExtensions {
  using EventCallback = Delegate<void(Ptr<UIEvent>)>;

  // Each takes the place of what was bound to the same event before, but for what the template wires.
  EXTENSION static void BindButtonEvent(Ptr<Transform> node, Delegate<void()> callback);
  EXTENSION static void BindButtonHoldEvent(Ptr<Transform> node, Delegate<void()> callback);
  EXTENSION static void BindPressEvent(Ptr<Transform> node, EventCallback callback);
  EXTENSION static void BindReleaseEvent(Ptr<Transform> node, EventCallback callback);
  EXTENSION static void BindClickEvent(Ptr<Transform> node, EventCallback callback);
  EXTENSION static void BindSubmitEvent(Ptr<Transform> node, EventCallback callback);
  EXTENSION static void BindBeginDragEvent(Ptr<Transform> node, EventCallback callback);
  EXTENSION static void BindDragEvent(Ptr<Transform> node, EventCallback callback);
  EXTENSION static void BindEndDragEvent(Ptr<Transform> node, EventCallback callback);
  EXTENSION static void BindSelectEvent(Ptr<Transform> node, EventCallback callback);
  EXTENSION static void BindDeselectEvent(Ptr<Transform> node, EventCallback callback);
  EXTENSION static void BindPointerEnterEvent(Ptr<Transform> node, EventCallback callback);
  EXTENSION static void BindPointerExitEvent(Ptr<Transform> node, EventCallback callback);
  EXTENSION static void BindAxisEvent(Ptr<Transform> node, Delegate<void(float)> callback);
  EXTENSION static void BindAxis2DEvent(Ptr<Transform> node, Delegate<void(Vector2)> callback);
  EXTENSION static void BindSwitchEvent(Ptr<Transform> node, Delegate<void(int32_t)> callback);
  EXTENSION static void BindToggleEvent(Ptr<Transform> node, Delegate<void(bool)> callback);
  EXTENSION static void BindStepSelectEvent(Ptr<Transform> node, Delegate<void(int32_t)> callback);
  EXTENSION static void BindInputFieldChangeEvent(Ptr<Transform> node, Delegate<void(std::string)> callback);
  // By a handler of this kind; only on what pointers can hit.
  template <std::derived_from<EventHandler> T>
  HIDDEN static void BindEventHandler(Ptr<Transform> node, EventCallback callback) {
    const Ptr<Graphic> graphic = node ? node->GetComponent<Graphic>() : nullptr;
    if (!graphic) return;
    node->gameObject().GetOrAddComponent<T>()->Callback = std::move(callback);
    graphic->raycastTarget = true;
  }
  EXTENSION static void BindKeyEvent(Ptr<Transform> node, Delegate<void()> callback);  // not supported: always an error

  // Texts
  PROPERTY static List<Ref<ITextResolver>>& TextResolvers();
  // Every text of the interface goes through the resolvers. `instant`: its layout is there when this returns.
  EXTENSION static void TextAuto(Ptr<MeshText> text, std::string content, bool instant = false);
  EXTENSION static int32_t GetCharCount(Ptr<MeshText> text);
  EXTENSION static int32_t GetWordCount(Ptr<MeshText> text);

  // Shows so many children, and makes those that are missing from the template, or else from the first one.
  EXTENSION static void ReserveChildren(Ptr<Transform> node, Ptr<GameObject> child, int32_t count,
                                        const Delegate<void(Ptr<Transform>, int32_t)>& callback = nullptr);
  EXTENSION static void TraverseChildren(Ptr<Transform> node, const Delegate<void(Ptr<Transform>, int32_t)>& callback);

  // Finding
  template <class T> HIDDEN static Ptr<T> GetHandler(Ptr<SceneItem> target) {
    return target ? target->GetComponentInChildren<T>() : nullptr;
  }
  template <class T> HIDDEN static Ptr<T> Query(Ptr<Transform> node, const std::string& path) {
    return TransQuery::Query<T>(node, path);
  }
  EXTENSION static Ptr<Transform> QueryTransform(Ptr<Transform> node, const std::string& path);
  EXTENSION static Ptr<GameObject> QueryGameObject(Ptr<Transform> node, const std::string& path);
  EXTENSION static std::string GetRoute(Ptr<Transform> node, const std::string& separator = "/");  // names, from the root on

  // Showing. What has a canvas is hidden by that, and goes on working.
  EXTENSION static bool ToggleCanvasRendering(Ptr<Transform> node, bool on);  // whether the node itself has a canvas
  EXTENSION static void ToggleRendering(Ptr<Transform> node, bool on);
  EXTENSION static bool IsRendering(Ptr<Transform> node);
  EXTENSION static void SetGraphicRaycastTarget(Ptr<Transform> node, bool value);
  template <class T> HIDDEN static void SetEnabled(Ptr<Transform> node, bool value) {
    if (const Ptr<T> component = node ? node->GetComponent<T>() : nullptr) component->SetEnabled(value);
  }
  template <class T> HIDDEN static void SetInteractable(Ptr<Transform> node, bool value) {
    if (const Ptr<T> control = node ? node->GetComponent<T>() : nullptr) control->SetInteractable(value);
  }
  EXTENSION static Ref<Material> GetInstanceMaterial(Ptr<Graphic> graphic);  // a copy of its own, made once

  EXTENSION static std::vector<Ptr<Toggle>> GetActiveToggles(Ptr<ToggleGroup> group);
  EXTENSION static Ptr<Toggle> FirstActiveToggle(Ptr<ToggleGroup> group);
  EXTENSION static void SetNav(Ptr<Selectable> selectable, MoveDirection direction, Ptr<Selectable> target);

  // As if a player did it
  EXTENSION static void ClickButton(Ptr<Transform> node);
  EXTENSION static void PointerDown(Ptr<Transform> node);
  EXTENSION static void PointerUp(Ptr<Transform> node);

  EXTENSION static bool RectOverlaps(Ptr<RectTransform> one, Ptr<RectTransform> other);  // touching edges don't
  static bool Similar(Vector3 a, Vector3 b, float distance) { return (a - b).Magnitude() < distance; }
  EXTENSION static float GetCurrentAnimationDuration(Ptr<Animator> animator, int32_t layer = 0);
  EXTENSION static void SampleEnd(Ptr<Animation> animation);
  EXTENSION static AnimationCurve GetInverseCurve(const AnimationCurve& curve);
};

}  // namespace zarn::Moxa::UI

/*
 * Ties callbacks to interface nodes and lets code send pointer events of its own. Component events
 * go through BindActions or BindEvent, which look for the matching component on the node; pointer
 * events go through BindPointer or BindEventHandler, which need a Graphic there. Press, release,
 * click and submit are bound along both routes, and a route whose component is missing is skipped
 * without harming the other. Send goes the opposite way and hands a newly made event to the
 * EventSystem.
 */
#include "app/audio/sonavox_audio_assist.h"
#include "app/ui/binding/ui_extensions.h"
#include "app/ui/binding/ui_utility.h"
#include "app/ui/groups/input_group.h"
#include "app/ui/groups/selection_helpers.h"
#include "app/ui/widgets/switchers.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/controls/input_field.h"
#include "engine/ui/events/event_system.h"

// How callbacks are bound to what an object has.
namespace zarn::Moxa::UI {

namespace {

using Sonavox::SonavoxAudioAssist;

// Node and sounds are looked up when the sound is due, not when the callback is bound, so a sound
// component added later still counts and a missing one means silence.
void PlaySoundOf(const Ptr<Transform>& node, const std::string& logicName) {
  if (const auto sounds = node ? node->GetComponent<SonavoxAudioAssist>() : nullptr) sounds->PlaySound(logicName);
}
void StopSoundOf(const Ptr<Transform>& node, const std::string& logicName) {
  if (const auto sounds = node ? node->GetComponent<SonavoxAudioAssist>() : nullptr) sounds->StopSound(logicName);
}

// The sound comes before the callback, so it has been started even if the callback goes on to hide
// or remove the node.
Delegate<void()> WithClick(const Ptr<Transform>& node, Delegate<void()> callback) {
  return [node, callback = std::move(callback)] {
    PlaySoundOf(node, "Click");
    callback();
  };
}

// Actions know nothing of pointers.
Delegate<void()> WithEvent(UIExtensions::EventCallback callback) {
  // The callback still gets an event object, newly made for each call, but nothing about a pointer
  // has been filled in.
  return [callback = std::move(callback)] { callback(MakeRef<PointerEvent>()); };
}

// The event comes as a pointer to member, so one body serves OnClick, OnPress, OnRelease and
// OnHold. ButtonAny is converted to a ButtonAction pointer to fit the same list; whichever of the
// two is missing is passed over.
void BindActions(const Ptr<Transform>& node, Event<> ButtonAction::*event, const Delegate<void()>& callback) {
  if (!node) return;
  for (const Ptr<ButtonAction>& action :
       {node->GetComponent<ButtonAction>(), Ptr<ButtonAction>(node->GetComponent<ButtonAny>())}) {
    if (action) UIUtility::SetEventHandler((*action).*event, callback);
  }
}

// T and A are deduced from the member pointer, so naming an event of Toggle also picks Toggle as
// the component to look for. The callback's arguments must match the event's, or the call doesn't
// compile.
template <class T, class... A>
void BindEvent(const Ptr<Transform>& node, Event<A...> T::*event, Delegate<void(A...)> callback) {
  if (const Ptr<T> component = node ? node->GetComponent<T>() : nullptr) {
    UIUtility::SetEventHandler((*component).*event, std::move(callback));
  }
}

void BindPointer(const Ptr<Transform>& node, const Delegate<void()>& callback) {
  const Ptr<Graphic> graphic = node ? node->GetComponent<Graphic>() : nullptr;
  if (!graphic) return;
  // A graphic that is no raycast target lets pointers pass, and the Button would get no clicks.
  graphic->raycastTarget = true;
  const Ptr<Button> button = node->gameObject().GetOrAddComponent<Button>();
  // Selecting on press is for nodes that take part in navigation: those with a NavigationConfig,
  // or whose Button has a mode other than None.
  if (node->GetComponent<NavigationConfig>() || button->navigation.mode != Navigation::Mode::None) {
    node->gameObject().GetOrAddComponent<SelectOnPress>();
  }
  UIUtility::SetEventHandler(button->onClick, callback);
}

}  // namespace

void UIExtensions::BindButtonEvent(Ptr<Transform> node, Delegate<void()> callback) {
  // Both routes share this one delegate, so a click sounds the same whether it comes from an
  // action or a pointer.
  const Delegate<void()> click = WithClick(node, std::move(callback));
  BindActions(node, &ButtonAction::OnClick, click);
  BindPointer(node, click);
}

void UIExtensions::BindButtonHoldEvent(Ptr<Transform> node, Delegate<void()> callback) {
  BindActions(node, &ButtonAction::OnPress, [node] { PlaySoundOf(node, "HoldStart"); });
  BindActions(node, &ButtonAction::OnRelease, [node] { StopSoundOf(node, "HoldStart"); });
  BindActions(node, &ButtonAction::OnHold, [node, callback = std::move(callback)] {
    // The button is still down at this point, and OnRelease would stop the starting sound too
    // late, after HoldEnd has begun.
    StopSoundOf(node, "HoldStart");
    PlaySoundOf(node, "HoldEnd");
    callback();
  });
}

void UIExtensions::BindPressEvent(Ptr<Transform> node, EventCallback callback) {
  // This passes a copy; the move into the pointer handler has to come second, or the action would
  // be given an emptied callback.
  BindActions(node, &ButtonAction::OnPress, WithEvent(callback));
  BindEventHandler<PointerDownHandler>(node, std::move(callback));
}
void UIExtensions::BindReleaseEvent(Ptr<Transform> node, EventCallback callback) {
  BindActions(node, &ButtonAction::OnRelease, WithEvent(callback));
  BindEventHandler<PointerUpHandler>(node, std::move(callback));
}
void UIExtensions::BindClickEvent(Ptr<Transform> node, EventCallback callback) {
  BindActions(node, &ButtonAction::OnClick, WithEvent(callback));
  BindEventHandler<PointerClickHandler>(node, std::move(callback));
}
void UIExtensions::BindSubmitEvent(Ptr<Transform> node, EventCallback callback) {
  // The action side uses OnClick, as BindClickEvent and BindButtonEvent do, so on one node the
  // last of them to be bound holds that event. The pointer sides have separate handlers.
  BindActions(node, &ButtonAction::OnClick, WithEvent(callback));
  BindEventHandler<PointerSubmitHandler>(node, std::move(callback));
}

// From here to BindPointerExitEvent there is no action route: a node without a Graphic gets no
// binding.
void UIExtensions::BindBeginDragEvent(Ptr<Transform> node, EventCallback callback) {
  BindEventHandler<BeginDragHandler>(node, std::move(callback));
}
void UIExtensions::BindDragEvent(Ptr<Transform> node, EventCallback callback) {
  BindEventHandler<DragHandler>(node, std::move(callback));
}
void UIExtensions::BindEndDragEvent(Ptr<Transform> node, EventCallback callback) {
  BindEventHandler<EndDragHandler>(node, std::move(callback));
}
void UIExtensions::BindSelectEvent(Ptr<Transform> node, EventCallback callback) {
  BindEventHandler<SelectHandler>(node, std::move(callback));
}
void UIExtensions::BindDeselectEvent(Ptr<Transform> node, EventCallback callback) {
  BindEventHandler<DeselectHandler>(node, std::move(callback));
}
void UIExtensions::BindPointerEnterEvent(Ptr<Transform> node, EventCallback callback) {
  BindEventHandler<PointerEnterHandler>(node, std::move(callback));
}
void UIExtensions::BindPointerExitEvent(Ptr<Transform> node, EventCallback callback) {
  BindEventHandler<PointerExitHandler>(node, std::move(callback));
}

// These value events need no Graphic, just the component that owns the event.
void UIExtensions::BindAxisEvent(Ptr<Transform> node, Delegate<void(float)> callback) {
  BindEvent(node, &AxisAction::OnChange, std::move(callback));
}
void UIExtensions::BindAxis2DEvent(Ptr<Transform> node, Delegate<void(Vector2)> callback) {
  BindEvent(node, &Axis2DAction::OnChange, std::move(callback));
}
void UIExtensions::BindToggleEvent(Ptr<Transform> node, Delegate<void(bool)> callback) {
  BindEvent(node, &Toggle::onValueChanged, std::move(callback));
}
void UIExtensions::BindInputFieldChangeEvent(Ptr<Transform> node, Delegate<void(std::string)> callback) {
  BindEvent(node, &InputField::onValueChanged, std::move(callback));
}
void UIExtensions::BindSwitchEvent(Ptr<Transform> node, Delegate<void(int32_t)> callback) {
  BindEvent(node, &SwitchControl::onValueChanged, std::move(callback));
}
// The same event as in BindSwitchEvent, so the two replace each other on a node.
void UIExtensions::BindStepSelectEvent(Ptr<Transform> node, Delegate<void(int32_t)> callback) {
  BindSwitchEvent(node, std::move(callback));
}

void UIExtensions::BindKeyEvent(Ptr<Transform>, Delegate<void()>) { throw NotImplementedError("BindKeyEvent"); }

// ---- As if a player did it

namespace {

// The event goes straight to the node's object by its kind, without a raycast to find what lies
// under a pointer.
void Send(const Ptr<Transform>& node, UIEventKind kind) {
  if (node) EventSystem::Execute(&node->gameObject(), kind, *MakeRef<PointerEvent>());
}

}  // namespace

// A click is sent as Submit, not as Down followed by Up; whoever needs a full press has to send
// both halves in that order.
void UIExtensions::ClickButton(Ptr<Transform> node) { Send(node, UIEventKind::Submit); }
void UIExtensions::PointerDown(Ptr<Transform> node) { Send(node, UIEventKind::Down); }
void UIExtensions::PointerUp(Ptr<Transform> node) { Send(node, UIEventKind::Up); }

}  // namespace zarn::Moxa::UI

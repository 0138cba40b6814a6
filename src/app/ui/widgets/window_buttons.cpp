/*
 * Connects buttons to closing the window around them or to showing its help, and hands pointer
 * events on to parts of an area. The closing buttons look up their window at the moment of the
 * click and do nothing outside of one. PartitionButton remembers the pressed part between events,
 * so that a release or a drag reaches it wherever the pointer is by then.
 */
#include "app/ui/widgets/window_buttons.h"

#include "app/audio/sonavox_audio_assist.h"
#include "app/ui/binding/ui_extensions.h"
#include "app/ui/groups/input_action.h"
#include "app/ui/window/ui_manager.h"
#include "engine/physics2d/collider2d.h"
#include "engine/ui/controls/button.h"
#include "host/script/js_injector.h"

namespace zarn {
namespace {

using Moxa::UI::UIExtensions;
using Moxa::UI::UIManager;

void CloseWindowAround(const Component& component) {
  const auto window = component.GetComponentInParent<Moxa::UI::UIWindowBase>();
  const auto windows = UIManager::Instance();
  if (window && windows) windows->RecycleWindow(Ptr<GameObject>(&window->gameObject()));
}

void ClickAndClose(const Component& component) {
  // The sound is started first, while the window that holds this component is still open.
  if (const auto audio = component.GetComponent<Moxa::Sonavox::SonavoxAudioAssist>()) audio->PlaySound("Click");
  CloseWindowAround(component);
}

}  // namespace

void OmniBack::Start() { UIExtensions::BindButtonEvent(&transform(), {this, &OmniBack::OnButtonClick}); }
void OmniBack::OnButtonClick() { CloseWindowAround(*this); }

void UniversalBack::Start() {
  // Hold is read just once, here; changing it later does not move the listener.
  if (const auto button = GetComponent<ButtonAction>())
    (Hold ? button->OnHold : button->OnClick).Add({this, &UniversalBack::OnAction});
}
void UniversalBack::OnAction() { ClickAndClose(*this); }

void WindowClose::Awake() {
  if (GetComponent<Button>()) UIExtensions::BindButtonEvent(&transform(), {this, &WindowClose::OnButtonClick});
}
void WindowClose::OnButtonClick() { ClickAndClose(*this); }

void GameHelp::Start() {
  const auto parent = GetComponentInParent<JsInjector>();
  if (!parent) return;
  const std::string& path = parent->m_jsPath;
  // "A/B" gives "B". Without a slash rfind returns npos, and adding 1 wraps to 0, so the whole
  // path is taken.
  window = path.substr(path.rfind('/') + 1);
  if (const auto button = GetComponent<ButtonAction>()) button->OnClick.Add({this, &GameHelp::ShowHelp});
}
void GameHelp::ShowHelp() {
  if (const auto windows = UIManager::Instance()) windows->ShowHelp(window);
}

// ---- Parts

Ptr<GameObject> PartitionButton::GetTarget(const PointerEvent& event) const {
  const Ptr<RectTransform> own = RectOf(*this);
  const std::optional<Vector3> point = own ? own->ScreenToWorld(event.position, event.pressCamera()) : std::nullopt;
  if (!point) return {};
  for (const Binding& binding : m_bindings) {
    // A part whose target is switched off is passed over, so one that lies beneath it can get the
    // event.
    const bool isReached = binding.Target && binding.Target->activeInHierarchy() && binding.Collider;
    if (isReached && binding.Collider->OverlapPoint(point->XY())) return binding.Target;
  }
  return {};
}

void PartitionButton::OnPointerDown(PointerEvent& event) {
  m_pressTarget = GetTarget(event);
  if (const auto handler = GetHandler<IPointerDownHandler>(m_pressTarget)) handler->OnPointerDown(event);
}

void PartitionButton::OnPointerUp(PointerEvent& event) {
  // Goes to the part that was pressed, even if the pointer has left it.
  if (const auto handler = GetHandler<IPointerUpHandler>(m_pressTarget)) handler->OnPointerUp(event);
  m_pressTarget = nullptr;
}

// The part that was pressed is dragged, also beyond its edge.
void PartitionButton::OnBeginDrag(PointerEvent& event) {
  m_dragTarget = GetTarget(event);
  if (!m_pressTarget) return;
  if (const auto handler = GetHandler<IBeginDragHandler>(m_pressTarget)) handler->OnBeginDrag(event);
  // Looked up once for the whole drag and kept apart from m_pressTarget, which OnPointerUp clears.
  m_dragHandler = GetHandler<IDragHandler>(m_pressTarget);
}

void PartitionButton::OnDrag(PointerEvent& event) {
  if (m_dragHandler) m_dragHandler->OnDrag(event);
}

void PartitionButton::OnEndDrag(PointerEvent& event) {
  if (const auto handler = GetHandler<IEndDragHandler>(m_dragTarget)) handler->OnEndDrag(event);
  m_dragTarget = nullptr;
  // OnBeginDrag returns early when nothing is pressed, and would otherwise leave the handler of
  // the former drag in use.
  m_dragHandler = nullptr;
}

}  // namespace zarn

/*
 * Sets up the shared parts of the interface, finds windows by name or predicate, and offers small
 * services such as widgets and the cursor effect. InitSingleton subscribes to input locks and
 * UninitSingleton undoes that. Searches by name go through FindBelow, layer by layer. In the
 * normal layer the order of the children is the stack, with the top window last.
 */
#include "app/ui/window/ui_manager.h"

#include "app/input/game_input_manager.h"
#include "app/ui/binding/ui_extensions.h"
#include "app/ui/widgets/cursor_effect.h"
#include "app/ui/window/ui_style_sheet.h"
#include "app/ui/window/window_specialization.h"
#include "engine/gfx/sorting_layer.h"
#include "engine/text/text_style.h"
#include "engine/ui/canvas_scaler.h"
#include "engine/ui/events/event_system.h"
#include "framework/asset/asset_manager.h"
#include "host/script/js_manager.h"
#include "host/script/js_util.h"

namespace zarn::Moxa::UI {

using Asset::AssetManagerBase;

void UIManager::Awake() {
  SingletonBehaviour::Awake();
  m_canvasScaler = m_canvasRoot->GetComponent<CanvasScaler>();
  m_canvasRootRectTransform = m_canvasRoot->GetComponent<RectTransform>();
  RenderManager::UICamera = m_camera;
  ResetResolution();
}

void UIManager::InitSingleton() {
  if (m_defaultMaterial) {
    // The shared material is changed in place instead of being replaced, so whatever already holds
    // it takes on the new look.
    Graphic::DefaultMaterial()->shader = m_defaultMaterial->shader;
    Graphic::DefaultMaterial()->CopyPropertiesFrom(*m_defaultMaterial);
  }
  for (int32_t i = 0; i < MAX_CANVAS_LAYERS; ++i) {
    // The names run from CanvasLayer_0 to CanvasLayer_19. Both the ID and the place in the list
    // are kept, since they are different numbers.
    const int32_t id = SortingLayer::NameToID("CanvasLayer_" + std::to_string(i));
    m_canvasLayerContexts[static_cast<size_t>(i)] = {id, SortingLayer::GetLayerValueFromID(id)};
  }
  MakeTouchEffects();
  if (JsManager::Instance()) Js::JsUtil::AddJsBehaviourWithScript(&gameObject(), "Manager/TsUIManager");
  const Ref<TextSettings> texts(AssetManagerBase::Instance()->LoadAsset<TextSettings>("UI/Font/RuntimeSetting", this));
  if (texts) TextSettings::SetCurrent(texts);
  if (uiStyleSheet) uiStyleSheet->Init();
  if (const auto input = GameInputManager::Instance()) {
    input->OnUILockFlagChange.Add({this, &UIManager::OnInputLocked});
    // The event tells only of later changes, so the locks that are already set are applied by
    // hand.
    OnInputLocked(input->UIActionFlag());
  }
}

void UIManager::UninitSingleton() {
  if (gameObject().activeInHierarchy()) DestroyAllWindows(true);  // otherwise they are being destroyed with it
  // Built from the same object and method as the one that was added, which is how Remove
  // recognizes it.
  const Delegate<void(LockFlag)> listener(this, &UIManager::OnInputLocked);
  if (const auto input = GameInputManager::Instance()) input->OnUILockFlagChange.Remove(listener);
  if (const auto events = EventSystem::Current()) events->Pressed.Remove({this, &UIManager::ShowTouch});
  // Opens the event system again, as a lock that is still set could no longer be lifted from here.
  OnInputLocked(LockFlag::None);
}

// Pointers reach nothing while something is loading. Other locks are for keys and sticks only.
void UIManager::OnInputLocked(LockFlag flags) {
  const LockFlag loading = LockFlag::AsyncLoading | LockFlag::NetworkLoading | LockFlag::GameLoading;
  // AsyncLoading alone closes the event system; a flag outside these three leaves it open.
  if (const auto events = EventSystem::Current()) events->isOpen = (flags & loading) == LockFlag::None;
}

void UIManager::Update() {
  UpdateWindowMargin(false);
  // A window that was switched off, or destroyed by somebody else, never reaches the end of its animation.
  for (size_t i = closing.size(); i-- > 0;) {
    const Ptr<UIWindowBase> window = closing[i];
    if (!window) closing.erase(closing.begin() + static_cast<std::ptrdiff_t>(i));
    else if (!window->gameObject().activeInHierarchy()) RecycleWindowImpl(window);
  }
}

// ---- Finding

std::string UIManager::GetSpecializedName(const std::string& name) {
  const Ptr<UIManager> self = Instance();
  // Without a manager or a specialization the name stays as it is.
  return self && self->windowSpecialization ? self->windowSpecialization->GetWindowSpecializedName(name) : name;
}

Ptr<UIWindowBase> UIManager::FindBelow(const Ptr<Transform>& parent, const std::string& name) {
  if (!parent || name.empty()) return nullptr;
  // The specialized name goes first and the plain one is only a fallback. If the object found has
  // no UIWindowBase, the result is null.
  Ptr<Transform> found = parent->Find(GetSpecializedName(name));
  if (!found) found = parent->Find(name);
  return found ? found->GetComponent<UIWindowBase>() : nullptr;
}

bool UIManager::IsCalled(const UIWindowBase& window, const std::string& name) {
  return window.name() == name || window.name() == GetSpecializedName(name);
}

Ptr<UIWindowBase> UIManager::FindWindow(const std::string& name, bool includeCache) const {
  // The stack is searched before the overlay and the cache comes last, so an open window wins over
  // a kept one of the same name.
  for (const Ptr<Transform>& parent : {m_windowNormal, m_windowOverlay}) {
    if (const Ptr<UIWindowBase> found = FindBelow(parent, name)) return found;
  }
  return includeCache ? FindWindowFromCache(name) : nullptr;
}

Ptr<UIWindowBase> UIManager::FindWindowFromCache(const std::string& name) const { return FindBelow(m_windowCache, name); }

Ptr<UIWindowBase> UIManager::FindWindowIf(const DelegateFindWindow& predicate, bool includeCache) const {
  if (!predicate) return nullptr;
  const auto search = [&](const Transform& parent, bool includeInactive) -> Ptr<UIWindowBase> {
    for (const Ptr<UIWindowBase>& window : parent.GetComponentsInChildren<UIWindowBase>(includeInactive)) {
      if (window && predicate(window)) return window;
    }
    return nullptr;
  };
  // In the two open layers only active objects count, while the cache is searched with its
  // inactive ones.
  Ptr<UIWindowBase> found = search(*m_windowNormal, false);
  if (!found) found = search(*m_windowOverlay, false);
  return found || !includeCache ? found : search(*m_windowCache, true);
}

Ptr<UIWindowBase> UIManager::TopWindow() const {
  const int count = m_windowNormal->childCount();
  // Also null if the last child is no window.
  return count == 0 ? nullptr : m_windowNormal->GetChild(count - 1)->GetComponent<UIWindowBase>();
}

bool UIManager::IsTopWindow(const std::string& name, bool ignoreTouchInput) const {
  const Ptr<UIWindowBase> top = TopWindow();
  // With no top window this returns false, otherwise the name has matched.
  if (!top || top->BaseName() == name) return static_cast<bool>(top);
  // The index of the second window from the top. With Shop below TouchInput it is 0, so asking for
  // Shop while ignoring touch input gives true; with TouchInput alone it is -1 and the answer is
  // false.
  const int below = m_windowNormal->childCount() - 2;
  if (!ignoreTouchInput || top->BaseName() != "TouchInput" || below < 0) return false;
  const Ptr<UIWindowBase> second = m_windowNormal->GetChild(below)->GetComponent<UIWindowBase>();
  return second && second->BaseName() == name;
}

List<Ptr<GameObject>> UIManager::GetAllWindows() const {
  List<Ptr<GameObject>> all;
  // The stack comes before the overlay, each from its first child on; ActiveWindows relies on this
  // for its order.
  for (const Ptr<Transform>& parent : {m_windowNormal, m_windowOverlay}) {
    for (int i = 0; i < parent->childCount(); ++i) all.push_back(&parent->GetChild(i)->gameObject());
  }
  return all;
}

std::vector<Ptr<UIWindowBase>> UIManager::ActiveWindows() const {
  std::vector<Ptr<UIWindowBase>> windows;
  for (const Ptr<GameObject>& object : GetAllWindows()) {
    // Drops objects without a window component, but does not ask whether the rest are switched on.
    if (const Ptr<UIWindowBase> window = object->GetComponent<UIWindowBase>()) windows.push_back(window);
  }
  return windows;
}

int32_t UIManager::CachedWindowCount() const { return m_windowCache->childCount(); }

// ---- Other services

Ptr<GameObject> UIManager::CreateWidget(const std::string& path) { return InstantiateFirst("UI/Prefab/Widget/", path); }

Task<Ptr<GameObject>> UIManager::CreateWidgetAsync(std::string path, Delegate<void(Ptr<GameObject>)> callback) {
  // The path and the callback are moved into the task, which may finish long after the caller has
  // returned.
  return InstantiateFirstAsync(Ref<UIManager>(this), "UI/Prefab/Widget/", std::move(path), std::move(callback));
}

void UIManager::SetOrthographic(bool orthographic) {
  if (m_camera) m_camera->orthographic = orthographic;
}

void UIManager::StartCursorEffect(float time, bool fightCamera, float delayShow) {
  if (m_cursorEffect) m_cursorEffect->Play(time, fightCamera, delayShow);
}

void UIManager::StopCursorEffect() {
  if (m_cursorEffect) m_cursorEffect->Stop();
}

}  // namespace zarn::Moxa::UI

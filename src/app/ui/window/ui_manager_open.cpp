/*
 * Brings windows onto the stage, at once or through a coroutine. Both ways first look for the
 * window on top, then in the cache, and only then instantiate a prefab, which OnWindowCreated sets
 * up in its layer. ShowWindow then runs InitWindow and reports the new top window. While
 * asynchronous requests run, LoadingLock keeps input locked and m_pendingAsyncWindows keeps a name
 * from being loaded twice at a time.
 */
#include "app/ui/binding/ui_extensions.h"
#include "app/ui/window/ui_manager.h"
#include "framework/asset/asset_adapters.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"
#include "framework/input/input_manager.h"
#include "framework/native/criteria.h"
#include "framework/utility/runtime_utility.h"

// How windows come.
namespace zarn::Moxa::UI {

using Asset::AssetManagerBase;
using Debug::LogTool;

namespace {

std::string FolderOf(const std::string& window) { return "UI/Prefab/Window/" + window + "/"; }

void Tell(const UIManager::AcquireWindowCallback& callback, const Ptr<UIWindowBase>& window) {
  // An error in the callback is logged and goes no further, so the window stays open and the
  // caller still receives it.
  try {
    callback(window);
  } catch (...) {
    LogTool::LogError("UI", DescribeCurrentError());
  }
}

}  // namespace

// Input for the interface is locked as long as there is one of these: it ends with its load, however that ends.
class UIManager::LoadingLock {
 public:
  explicit LoadingLock(Ptr<UIManager> manager) : manager(manager) { manager->LockWhileLoading(1); }
  LoadingLock(const LoadingLock&) = delete;
  LoadingLock& operator=(const LoadingLock&) = delete;
  ~LoadingLock() { Release(); }

  void Release() {
    // The exchange leaves manager empty, so the destructor does nothing after an explicit Release
    // and the count drops once per lock.
    if (const Ptr<UIManager> held = std::exchange(manager, nullptr)) held->LockWhileLoading(-1);
  }

 private:
  Ptr<UIManager> manager;
};

void UIManager::LockWhileLoading(int32_t change) {
  // Loads can overlap, hence a count and not a flag: with two running, the end of the first leaves
  // 1 and input stays locked until the second ends.
  loadsRunning += change;
  if (const auto input = Input::InputManager::Instance())
    input->SetLockFlag(Input::LockFlag::AsyncLoading, loadsRunning > 0);
}

Ptr<UIWindowBase> UIManager::AcquireWindow(const std::string& name, bool silence, AcquireWindowCallback callback) {
  if (name.empty()) return nullptr;
  if (const Ptr<UIWindowBase> top = FindOnTop(name)) return top;
  Ptr<UIWindowBase> window = TakeFromCache(name);
  if (!window) window = OnWindowCreated(InstantiateFirst(FolderOf(name), name), name);
  if (!window) return nullptr;
  ShowWindow(window, silence);
  Tell(callback, window);
  return window;
}

Task<Ptr<UIWindowBase>> UIManager::AcquireWindowAsync(std::string name, AcquireWindowCallback callback) {
  // The manager may be destroyed while the coroutine waits, so self is tested after the await. The
  // name is passed by value because it has to outlive the caller's string.
  const Ref<UIManager> self(this);
  if (name.empty()) co_return nullptr;
  if (const Ptr<UIWindowBase> top = self->FindOnTop(name)) {
    Tell(callback, top);
    co_return top;
  }
  LoadingLock lock(self);
  Ptr<UIWindowBase> window = self->TakeFromCache(name);
  if (!window) {
    // A second request for a name that is still loading gets null and a logged error instead of a
    // second copy.
    if (!self->m_pendingAsyncWindows.insert(name).second) {
      LogTool::LogError("UI", "Try to acquire window [" + name + "] which is loading asynchronously.");
      co_return nullptr;
    }
    // The pointer is null, but a shared_ptr built with a deleter runs it all the same. The name is
    // thus taken off the list however this block is left, by return or by exception.
    const std::shared_ptr<void> pending(nullptr, [self, name](void*) {
      if (self) self->m_pendingAsyncWindows.erase(name);
    });
    const Ptr<GameObject> made = co_await InstantiateFirstAsync(self, FolderOf(name), name, nullptr);
    if (!self) {
      // With the manager gone there is no layer to put the object in, so it is destroyed here.
      Destroy(made);
      co_return nullptr;
    }
    window = self->OnWindowCreated(made, name);
  }
  if (!window) co_return nullptr;
  self->ShowWindow(window, false);
  // Given up before the callback, so this load no longer holds the input lock while the callback
  // runs.
  lock.Release();
  Tell(callback, window);
  co_return window;
}

Ptr<UIWindowBase> UIManager::PreloadWindow(const std::string& name) {
  if (const Ptr<UIWindowBase> cached = FindWindowFromCache(name)) return cached;
  if (name.empty() || FindWindow(name)) return nullptr;
  const Ptr<UIWindowBase> window = OnWindowCreated(InstantiateFirst(FolderOf(name), name), name);
  if (!window) return nullptr;
  // Opens the window once without its music and recycles it below, so that its setup and a first
  // Init are done. It reaches the cache when its Close animation ends, which may be after this
  // returns.
  ShowWindow(window, true);
  if (!window) return nullptr;
  for (const auto& adapter : window->GetComponentsInChildren<AssetImporters::AssetAdapterBase>()) adapter->Start();
  RecycleWindow(&window->gameObject());
  return window;
}

// One that is still closing is closed at once, and opened anew.
Ptr<UIWindowBase> UIManager::FindOnTop(const std::string& name) {
  FinishClosing(name);
  const Ptr<UIWindowBase> top = TopWindow();
  // Only the topmost window counts. One of the same name further down isn't found here, so
  // acquiring it opens another, and the stack can hold several with one name.
  return top && !top->Recycling() && IsCalled(*top, name) ? top : nullptr;
}

Ptr<UIWindowBase> UIManager::TakeFromCache(const std::string& name) {
  const Ptr<UIWindowBase> window = FindWindowFromCache(name);
  if (!window) return nullptr;
  window->gameObject().SetActive(true);
  Utility::RuntimeUtilitly::SetParent(&window->transform(), LayerOf(*window));
  SortWindow(window);
  return window;
}

// A template for this platform, or else the plain one.
Ptr<GameObject> UIManager::InstantiateFirst(const std::string& folder, const std::string& name) {
  const auto assets = AssetManagerBase::Instance();
  const std::string special = GetSpecializedName(name);
  for (const std::string& one : {special, name}) {
    if (const Ptr<GameObject> made = assets->InstantiatePrefab(folder + one)) {
      made->SetName(one);
      return made;
    }
    // Without a template of its own for the platform both names are the same, and a second try
    // would only repeat the first.
    if (special == name) break;
  }
  return nullptr;
}

Task<Ptr<GameObject>> UIManager::InstantiateFirstAsync(Ref<UIManager> self, std::string folder, std::string name,
                                                       Delegate<void(Ptr<GameObject>)> callback) {
  const auto assets = AssetManagerBase::Instance();
  std::string found = GetSpecializedName(name);
  Ptr<GameObject> made = co_await assets->InstantiatePrefabAsync(folder + found, self, callback);
  if (!made && self && found != name)
    made = co_await assets->InstantiatePrefabAsync(folder + (found = name), self, callback);
  if (made) made->SetName(found);
  co_return made;
}

Ptr<Transform> UIManager::LayerOf(const UIWindowBase& window) const {
  return window.Config().SortingOrder == 0 ? m_windowNormal : m_windowOverlay;
}

Ptr<UIWindowBase> UIManager::OnWindowCreated(Ptr<GameObject> made, const std::string& baseName) {
  if (!made) {
    // Unless the game ended while it was loading.
    if (AssetManagerBase::Instance()) LogTool::LogError("UI", "There is no window " + baseName);
    return nullptr;
  }
  const Ptr<UIWindowBase> window = made->GetComponent<UIWindowBase>();
  if (!window) {
    LogTool::LogError("UI", made->name() + " is no window");
    DestroyImmediate(made);
    return nullptr;
  }
  try {
    window->SetBaseName(baseName);
    Utility::RuntimeUtilitly::SetParent(&window->transform(), LayerOf(*window));
    if (const Ptr<RectTransform> rect = RectOf(*window)) rect->SetPlace({0, 0}, {1, 1}, {0, 0}, {0, 0});
    SortWindow(window);
    window->OnSetup();
    AddBlackEdge(*window);
  } catch (...) {
    // The object is already in its layer by now; left there, a half-made window would be counted
    // among the open ones.
    DestroyImmediate(made);
    throw;
  }
  return window;
}

void UIManager::AddBlackEdge(const UIWindowBase& window) {
  if (WindowBlackEdge && !window.Config().AllowOverResolution && Criteria::UseMobileUI) {
    Instantiate(WindowBlackEdge, &window.transform());
  }
}

void UIManager::SortWindow(const Ptr<UIWindowBase>& window) {
  const int32_t order = window->Config().SortingOrder;
  // Keeps the overlay in rising order. If a window of order 20 is added last to 10, 20, 30, it
  // moves in front of 30 and so lies above the older 20. Windows of order 0 keep the place they
  // were given.
  for (int i = 0; order != 0 && i < m_windowOverlay->childCount(); ++i) {
    const Ptr<UIWindowBase> other = m_windowOverlay->GetChild(i)->GetComponent<UIWindowBase>();
    if (!other || other->Config().SortingOrder <= order) continue;
    window->transform().SetSiblingIndex(i);
    break;
  }
  UpdateCanvasSortingLayer();
}

void UIManager::ShowWindow(const Ptr<UIWindowBase>& window, bool silence) {
  try {
    InitWindow(window);
  } catch (...) {
    // Only a window that never became inited is destroyed. If the error came later, from Focus or
    // a listener, it stays open; the error goes on to the caller either way.
    if (window && !window->Inited()) DestroyWindow(&window->gameObject(), true);
    throw;
  }
  if (!window || !window->Inited()) return;  // it has closed itself
  if (window->Config().SortingOrder == 0) OnTopWindowChange.Raise(window);
  if (!silence && window) window->PlayWindowBgm();
}

void UIManager::InitWindow(const Ptr<UIWindowBase>& window) {
  TakeSidePrompt(*window);
  UpdateWindowRendering(*window, true);
  // A cached window may have been recycled while another covered it, with its rendering still off,
  // so it is switched on again here.
  UIExtensions::ToggleRendering(&window->transform(), true);
  window->PlayAnimation("Open");
  UIWindowBase::PlaySound(window->Config().OpenSE);
  window->Init();
  // Init may close or destroy the window, and then it gets neither focus nor the event.
  if (!window || !window->Inited()) return;
  window->Focus(true);
  OnWindowInited.Raise(window);
  ApplyMargin(window);
}

}  // namespace zarn::Moxa::UI

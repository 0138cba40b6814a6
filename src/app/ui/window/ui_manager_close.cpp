/*
 * Takes windows off the stage, either into the cache for later use or out of existence.
 * RecycleWindow marks a window as recycling, brings back what it covered and then either finishes
 * at once or keeps it in closing until its animation ends. RecycleWindowImpl is the step both ways
 * share: it uninits the window and moves it under m_windowCache. DestroyWindow sends an inited
 * window down the same path before it destroys the object. Windows may vanish during callbacks and
 * events, so pointers are tested again after them and loops allow for lists that shrink.
 */
#include "app/ui/binding/ui_extensions.h"
#include "app/ui/window/ui_manager.h"
#include "framework/debug/log_tool.h"

// How windows go, and what that means for those below them.
namespace zarn::Moxa::UI {

using Debug::LogTool;

void UIManager::RecycleWindow(Ptr<GameObject> object, bool immediate, bool changeLevel) {
  if (!gameObject().activeInHierarchy()) return;  // they are being destroyed with it
  const Ptr<UIWindowBase> window = object ? object->GetComponent<UIWindowBase>() : nullptr;
  // A window that is already recycling or cached is left alone, so a second request neither calls
  // OnRecycle again nor queues it in closing twice.
  if (!window || window->Recycling() || window->transform().parent() == m_windowCache) return;
  window->SetRecycling(true);
  window->OnRecycle(changeLevel);
  // This goes by the window's place among its siblings, so it has to run before RecycleWindowImpl
  // moves the window to the cache.
  UpdateWindowRendering(*window, false);
  if (immediate) return RecycleWindowImpl(window);
  closing.push_back(window);
  window->PlayAnimation("Close", [self = Ptr<UIManager>(this), window] {
    // FinishClosing or CloseNow may have finished the window before its animation ends; being in
    // closing is what shows that the work is still to be done.
    if (self && window && self->closing.Contains(window)) self->RecycleWindowImpl(window);
  });
  if (window) UIWindowBase::PlaySound(window->Config().CloseSE);
}

void UIManager::RecycleWindow(const std::string& name, bool immediate) {
  if (name.empty()) return;
  if (const Ptr<UIWindowBase> window = FindWindow(name)) RecycleWindow(&window->gameObject(), immediate);
  else LogTool::LogError("UI", "Failed to recycle window [" + name + "] since it's not on stage.");
}

void UIManager::RecycleWindowImpl(const Ptr<UIWindowBase>& shown) {
  const Ptr<UIWindowBase> window = shown;  // which may stand in the very list
  // It leaves the list before UninitWindow, so a FinishClosing called from a callback there
  // doesn't take it a second time.
  std::erase(closing, window);
  UninitWindow(window);
  if (!window) return;
  window->SetRecycling(false);
  window->gameObject().SetActive(false);
  window->transform().SetParent(m_windowCache, false);
  if (window->Config().SortingOrder == 0) OnTopWindowChange.Raise(TopWindow());
}

void UIManager::UninitWindow(const Ptr<UIWindowBase>& window) {
  // Focus goes first, then Uninit, then the event and the side prompt. If the window is destroyed
  // on the way, the remaining steps are left out.
  window->Guarded([&] { window->Focus(false); });
  if (window) window->Uninit();
  if (!window) return;
  OnWindowUninited.Raise(window);
  if (window) ReturnSidePrompt(*window);
}

void UIManager::FinishClosing(const std::string& name) {
  // Each RecycleWindowImpl removes an entry and its callbacks may remove more, hence the walk from
  // the end and the renewed check of i against the size.
  for (size_t i = closing.size(); i-- > 0;) {
    if (i < closing.size() && closing[i] && IsCalled(*closing[i], name)) RecycleWindowImpl(closing[i]);
  }
}

void UIManager::CloseNow(const Ptr<UIWindowBase>& window) {
  if (!window) return;
  RecycleWindow(&window->gameObject(), true);
  // For a window whose closing animation is running, the call above returns early because
  // Recycling is set. It still stands in closing and is finished here.
  if (closing.Contains(window)) RecycleWindowImpl(window);
}

void UIManager::DestroyWindow(Ptr<GameObject> object, bool immediate, bool changeLevel) {
  if (!object) return;
  if (const Ptr<UIWindowBase> window = object->GetComponent<UIWindowBase>()) {
    if (window->Inited()) {
      RecycleWindow(object, immediate, changeLevel);
      if (closing.Contains(window)) RecycleWindowImpl(window);  // it can't wait for the end of its animation
    } else if (window->transform().parent() != m_windowCache) {  // its opening has failed
      // InitWindow may already have hidden the windows below and taken the side prompt. Both are
      // undone here, without Uninit, as Init never completed.
      UpdateWindowRendering(*window, false);
      ReturnSidePrompt(*window);
    }
  }
  if (!object) return;
  m_pendingAsyncWindows.erase(object->name());
  object->transform().SetParent(nullptr, false);
  DestroyImmediate(object);
}

void UIManager::DestroyWindow(const std::string& name, bool immediate) {
  if (const Ptr<UIWindowBase> window = FindWindow(name, true)) DestroyWindow(&window->gameObject(), immediate);
}

bool UIManager::DestroyCachedWindows() {
  bool isAnyGone = false;
  for (int i = m_windowCache->childCount(); i-- > 0;) {
    // Destroying one window may take others with it. If index 2 of three goes together with index
    // 1, one child is left, so i = 1 is skipped and the loop goes on at 0.
    if (i >= m_windowCache->childCount()) continue;
    const Ptr<GameObject> object = &m_windowCache->GetChild(i)->gameObject();
    const Ptr<UIWindowBase> window = object->GetComponent<UIWindowBase>();
    if (window && window->Config().DontDestory) continue;
    DestroyWindow(object, true);
    isAnyGone = true;
  }
  OnDestroyCachedWindows.Raise();
  return isAnyGone;
}

void UIManager::DestroyAllWindows(bool force) {
  OnTopWindowChange.Raise(nullptr);
  // The objects are collected first because destroying them changes the child lists. After the
  // cached ones come the overlay and then the normal layer, each from the top down.
  std::vector<Ptr<GameObject>> all;
  for (int i = 0; i < m_windowCache->childCount(); ++i) all.push_back(&m_windowCache->GetChild(i)->gameObject());
  for (const Ptr<Transform>& parent : {m_windowOverlay, m_windowNormal}) {
    for (int i = parent->childCount(); i-- > 0;) all.push_back(&parent->GetChild(i)->gameObject());
  }
  for (const Ptr<GameObject>& object : all) {
    const Ptr<UIWindowBase> window = object ? object->GetComponent<UIWindowBase>() : nullptr;
    if (force || !window || !window->Config().DontDestory) DestroyWindow(object, true, true);
  }
  OnDestroyCachedWindows.Raise();
}

// ---- Navigation

std::vector<Ptr<UIWindowBase>> UIManager::WindowsAbove(const Transform& window) const {
  std::vector<Ptr<UIWindowBase>> above;
  // Runs from the topmost child to the one just above the window: with five children and index 2
  // it visits 4 and 3. The window must be a child of m_windowNormal for its index to mean anything
  // here.
  for (int i = m_windowNormal->childCount(); --i > window.siblingIndex();) {
    if (const auto one = m_windowNormal->GetChild(i)->GetComponent<UIWindowBase>()) above.push_back(one);
  }
  return above;
}

void UIManager::OnNavigation(const std::string& target) {
  const Ptr<UIWindowBase> top = TopWindow();
  if (!top) return LogTool::LogError("UI", "Window stack is empty while trying to navigate.");
  // An empty target means one step back: the top window gets Back and is then recycled with its
  // animation, unless Back has destroyed it.
  if (target.empty()) {
    if (top->Recycling()) return;
    top->Back();
    if (top) RecycleWindow(&top->gameObject());
    return;
  }
  const Ptr<UIWindowBase> found = FindWindow(target);
  if (!found) return LogTool::LogError("UI", "Can not navigate to window [" + target + "] since it's not on stage.");
  if (found->transform().parent() != m_windowNormal) return;  // it lies above them all
  for (const Ptr<UIWindowBase>& window : WindowsAbove(found->transform())) {
    // Windows already on their way out get no Back, but CloseNow still ends their animation early.
    // The target itself stays open.
    if (window && !window->Recycling()) window->Back();
    CloseNow(window);
  }
}

// Of several with that name, to the highest.
bool UIManager::BackToWindow(const std::string& name) {
  const Ptr<UIWindowBase> lowest = FindBelow(m_windowNormal, name);
  if (!lowest) return false;
  // The object's own name is compared rather than the one asked for, since InstantiateFirst may
  // have named it after the platform's template. With A, B, A, C from the bottom up, only C is
  // closed and the upper A stays.
  const std::string wanted = lowest->name();
  for (const Ptr<UIWindowBase>& window : WindowsAbove(lowest->transform())) {
    if (window && !window->Recycling() && window->name() == wanted) break;
    CloseNow(window);
  }
  return true;
}

// ---- What is seen

// A window that fills the screen hides those below it, down to the next such one. Those that are closing count as gone.
void UIManager::UpdateWindowRendering(const UIWindowBase& window, bool visible) {
  if (window.Config().SortingOrder != 0 || !window.Config().FullScreen) return;
  // If a full-screen window further up stays open, it hides everything below anyway, so nothing
  // changes.
  for (const Ptr<UIWindowBase>& above : WindowsAbove(window.transform())) {
    if (above->Config().FullScreen && !above->Recycling()) return;
  }
  for (int i = window.transform().siblingIndex(); i-- > 0;) {
    const Ptr<UIWindowBase> below = m_windowNormal->GetChild(i)->GetComponent<UIWindowBase>();
    if (!below || below->Recycling()) continue;
    // Read before Focus, which may destroy the window. With A full, B small and C full from the
    // bottom up, closing C shows B and A and stops there, so what A covers stays hidden.
    const bool isLast = below->Config().FullScreen;
    UIExtensions::ToggleRendering(&below->transform(), !visible);
    below->Focus(!visible);
    if (isLast) return;
  }
}

void UIManager::ToggleWindowNormal(bool visible) {
  for (int i = 0; i < m_windowNormal->childCount(); ++i) {
    const Ptr<Transform> window = m_windowNormal->GetChild(i);
    if (window->name() != "FloatingUI") UIExtensions::ToggleRendering(window, visible);
  }
}

void UIManager::SetWindowVisibleByCanvas(const std::string& name, bool visible) {
  if (const Ptr<UIWindowBase> window = FindWindow(name)) UIExtensions::ToggleCanvasRendering(&window->transform(), visible);
}

}  // namespace zarn::Moxa::UI

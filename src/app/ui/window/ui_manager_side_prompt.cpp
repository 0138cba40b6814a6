/*
 * Moves the single side prompt panel from window to window and keeps its former parents in a
 * stack. TakeSidePrompt runs when a window opens and ReturnSidePrompt when it goes, and the two
 * must stay paired. Each move also renews the panel's sorting layer and registers its buttons with
 * the input group around it.
 */
#include "app/ui/groups/input_group.h"
#include "app/ui/layout/screen_fitters.h"
#include "app/ui/window/ui_manager.h"
#include "engine/core/log.h"
#include "host/script/js_manager.h"

// The side prompt is one panel, which always stands in the window that was opened last.
namespace zarn::Moxa::UI {

void UIManager::TakeSidePrompt(const UIWindowBase& window) {
  if (!m_pdaSidePrompt) return;
  if (window.Config().BlockSidePrompt) return JsManager::Broadcast("PDASidePromptBlocked");
  // If A and then B open, the stack holds the first parent and A. Closing B puts the panel back
  // into A.
  m_pdaSidePromptRootStack.push_back(m_pdaSidePrompt->parent());
  PdaSidePromptSetParent(&window.transform());
  JsManager::Broadcast("PDASidePromptUnblocked");
}

void UIManager::ReturnSidePrompt(const UIWindowBase& window) {
  if (!m_pdaSidePrompt) return;
  // A blocking window never took the panel, so there is nothing to give back and only the message
  // is reversed.
  if (window.Config().BlockSidePrompt) return JsManager::Broadcast("PDASidePromptUnblocked");
  std::vector<Ptr<Transform>>& roots = m_pdaSidePromptRootStack;
  std::erase_if(roots, [](const Ptr<Transform>& root) { return !root; });
  if (m_pdaSidePrompt->parent() != &window.transform()) {
    // A window that closes beneath the panel's current one only leaves the stack, or the panel
    // would later be put into a window that has gone.
    if (const auto own = std::ranges::find(roots, &window.transform()); own != roots.end()) roots.erase(own);
    return;
  }
  // With no former parent left alive, the panel falls back to the canvas root.
  Ptr<Transform> root = &m_canvasRoot->transform();
  if (!roots.empty()) {
    root = roots.back();
    roots.erase(std::ranges::find(roots, root));
  }
  PdaSidePromptSetParent(root);
}

void UIManager::PdaSidePromptSetParent(Ptr<Transform> node) {
  if (!m_pdaSidePrompt || !node) return;
  Log(LogLevel::Info, "UI", "Setting PDA SIDE PROMPT PARENT to : " + node->name());
  if (const auto window = node->GetComponentInParent<UIWindowBase>(true)) node = &window->transform();
  m_pdaSidePrompt->SetParent(node);
  m_pdaSidePrompt->SetLocalScale({1, 1, 1});
  if (const auto fitter = m_pdaSidePrompt->GetComponent<UISafeAreaFitter>()) {
    fitter->SetEnabled(false);
    fitter->SetEnabled(true);
  }
  ReregisterInputGroupForPdaPanel();
}

void UIManager::ReregisterInputGroupForPdaPanel() {
  if (!m_pdaSidePrompt) return;
  const Ptr<Transform> parent = m_pdaSidePrompt->parent();
  const Ptr<Canvas> below = parent ? parent->GetComponent<Canvas>() : nullptr;
  const Ptr<Canvas> own = m_pdaSidePrompt->GetComponent<Canvas>();
  // The panel takes over the layer of its new parent's canvas, as the one it has may belong to its
  // former place.
  if (below && own) own->SetSortingLayerID(below->sortingLayerID());
  const Ptr<InputGroup> group = m_pdaSidePrompt->GetComponentInParent<InputGroup>(true);
  if (!group) return;
  m_cachedPdaSidePromptButtonActions = m_pdaSidePrompt->GetComponentsInChildren<ButtonAction>();
  for (const Ptr<ButtonAction>& action : m_cachedPdaSidePromptButtonActions) group->AddInputAction(action);
  group->SetActionDirty();
}

}  // namespace zarn::Moxa::UI

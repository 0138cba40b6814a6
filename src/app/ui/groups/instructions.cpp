/*
 * Fills the bar of control hints from the input group it is given. `UpdateInputGroup` lets go of
 * all widgets, empties the action lists, places the bar, sorts the group's actions into lists with
 * `Collect` and then shows each list under its root. Widgets are pooled in `made`: `Take` hands
 * out an inactive one or copies a template. Hence the old widgets must be hidden before new ones
 * are asked for.
 */
#include "app/ui/groups/instructions.h"

#include <algorithm>

#include "app/input/game_input_manager.h"
#include "app/ui/groups/input_group.h"
#include "app/ui/window/scene_ui.h"
#include "engine/ui/canvas_group.h"

namespace zarn::Moxa::UI {

namespace {

// Works through alpha and not `SetActive`, so it does not disturb the active state that `Show`
// gives the rows. A null object is skipped.
void SetAlpha(const Ptr<GameObject>& object, float alpha) {
  if (object) object->GetOrAddComponent<CanvasGroup>()->SetAlpha(alpha);
}

// A list set up with fewer roots than rows gives null here, and the callers treat that as a row
// that does not exist.
Ptr<GameObject> RootOf(const List<Ptr<GameObject>>& roots, size_t row) { return row < roots.size() ? roots[row] : nullptr; }

}  // namespace

void Instructions::OnSetup() {
  JsUIWindow::OnSetup();
  // Everything starts hidden; a root is switched on when `UpdateInputGroup` finds actions for it.
  for (const auto* roots : {&fixedInputRoots, &buttonHoldRoots}) {
    for (const Ptr<GameObject>& root : *roots) root->SetActive(false);
  }
  if (floatInputRoot) floatInputRoot->SetActive(false);
  if (const auto input = GameInputManager::Instance()) input->RegisterInstructionWindow({this, this});
}

// With null, or a group that is not an `InputGroup`, the lists stay empty and all roots are
// hidden.
void Instructions::UpdateInputGroup(Ptr<IInputGroup> current) {
  for (const Made& one : made) {
    if (!one.visualizer) continue;
    // Let go first, so that a pooled widget does not keep reacting to an action it no longer
    // shows.
    one.visualizer->Forget();
    one.visualizer->gameObject().SetActive(false);
  }
  floatInputActionList.clear();
  for (size_t row = 0; row < rowCount; ++row) {
    fixedInputActions[row].clear();
    buttonHoldActions[row].clear();
  }
  if (const auto* group = dynamic_cast<const InputGroup*>(current.Get())) {
    TakePosition(*group);
    for (const Ptr<InputAction>& action : group->InputActionList()) {
      if (action) Collect(action);
    }
  }
  // The row index doubles as the player source, so the order of the roots must match the enum.
  for (size_t row = 0; row < rowCount; ++row)
    Show(RootOf(fixedInputRoots, row), fixedInputActions[row], static_cast<PlayerSource>(row));
  Show(floatInputRoot, floatInputActionList, std::nullopt);
  for (size_t row = 0; row < rowCount; ++row) ShowHoldButtons(RootOf(buttonHoldRoots, row), buttonHoldActions[row]);
}

// A surrounding window decides before a surrounding scene. With neither, the bar stays where it
// was last put.
void Instructions::TakePosition(const InputGroup& group) {
  const auto place = [this](Vector2 dock, Vector2 offset) {
    SetFixedInputPosition(dock.x, dock.y, offset.x, offset.y);
    // The players' rows take over only the offset; their anchors and pivots stay as they are.
    for (const PlayerSource source : {PlayerSource::Player1, PlayerSource::Player2})
      SetPlayerFixedInputOffset(source, offset.x, offset.y);
  };
  if (const auto window = group.GetComponentInParent<UIWindowBase>(true)) {
    const UIWindowConfig& config = window->Config();
    place({config.InstructionDockX, config.InstructionDockY},
          {static_cast<float>(config.InstructionOffsetX), static_cast<float>(config.InstructionOffsetY)});
  } else if (const auto scene = group.GetComponentInParent<SceneUI>(true)) {
    place(scene->m_instructionDock, scene->m_instructionOffset);
  }
}

// One action can land in several lists. In dual mode an `AnyPlayer` action is added to both
// players' rows, while a `Player1` action goes to the first only. Outside dual mode it goes to the
// row of its own source.
void Instructions::Collect(const Ptr<InputAction>& action) {
  if (!action->isActiveAndEnabled() || !action->m_visualize) return;
  const auto input = GameInputManager::Instance();
  const bool isDual = input && input->DualMode();
  const auto row = static_cast<size_t>(action->PlayerSource());  // the system has none
  // An anchor keeps the action out of the fixed rows, but not out of the hold list below.
  if (action->WorldAnchor || action->UIAnchor) {
    floatInputActionList.push_back(action);
  } else if (isDual) {
    for (const PlayerSource player : {PlayerSource::Player1, PlayerSource::Player2}) {
      if (action->PlayerSource() == player || action->PlayerSource() == PlayerSource::AnyPlayer) {
        fixedInputActions[static_cast<size_t>(player)].push_back(action);
      }
    }
  } else if (row < rowCount) {
    fixedInputActions[row].push_back(action);
  }
  const auto* button = dynamic_cast<const ButtonAction*>(action.Get());
  // Outside dual mode all hold buttons share the `AnyPlayer` row. In dual mode each goes to its
  // own source's row, so an `AnyPlayer` one appears once here, not twice as above.
  const size_t holdRow = isDual ? row : static_cast<size_t>(PlayerSource::AnyPlayer);
  if (button && button->HoldTime() > 0 && button->ShowHoldProgress() && holdRow < rowCount)
    buttonHoldActions[holdRow].push_back(action);
}

// Null for other kinds of action, which `Take` passes on and `Show` then skips.
Ptr<GameObject> Instructions::TemplateFor(const InputAction& action) const {
  if (dynamic_cast<const ButtonAction*>(&action)) return buttonVisualizerTemplate;
  if (dynamic_cast<const AxisAction*>(&action)) return axisVisualizerTemplate;
  if (dynamic_cast<const Axis2DAction*>(&action)) return axis2DVisualizerTemplate;
  return nullptr;
}

Ptr<InputVisualizer> Instructions::Take(const Ptr<GameObject>& root, const Ptr<GameObject>& original) {
  if (!original) return nullptr;
  // Widgets may have been destroyed since the last call, and the loop below dereferences each
  // entry.
  std::erase_if(made, [](const Made& one) { return !one.visualizer; });
  for (const Made& one : made) {
    // A widget is only reused under the root it was made for, so it never has to change parents.
    const bool isFree =
        !one.visualizer->gameObject().activeSelf() && one.visualizer->transform().parent() == &root->transform();
    if (one.original != original || !isFree) continue;
    // A reused widget still has its old place among its siblings. Moving it last makes the order
    // on screen follow the order of the calls.
    one.visualizer->transform().SetAsLastSibling();
    one.visualizer->gameObject().SetActive(true);
    return one.visualizer;
  }
  const auto visualizer = Instantiate(original, &root->transform())->GetComponent<InputVisualizer>();
  if (!visualizer) return nullptr;
  visualizer->gameObject().SetActive(true);
  made.push_back({original, visualizer});
  return visualizer;
}

void Instructions::Show(const Ptr<GameObject>& root, Actions& actions, std::optional<PlayerSource> source) {
  if (!root) return;
  root->SetActive(!actions.empty());
  // Stable, so actions with equal order stay as the group lists them: orders 2, 1, 1 become the
  // two 1s in their old sequence, then the 2.
  std::ranges::stable_sort(actions, {}, [](const Ptr<InputAction>& action) { return action->SortOrder(); });
  for (const Ptr<InputAction>& action : actions) {
    if (const auto visualizer = Take(root, TemplateFor(*action))) visualizer->SetAction(action, source);
  }
}

// Hidden until they have progress to show.
void Instructions::ShowHoldButtons(const Ptr<GameObject>& root, Actions& actions) {
  if (!root) return;
  root->SetActive(!actions.empty());
  std::ranges::stable_sort(actions, {}, [](const Ptr<InputAction>& action) { return action->SortOrder(); });
  // Hiding has to wait until all are taken. A widget hidden within the loop would count as free,
  // and `Take` would return the same one for the next action.
  List<Ptr<InputVisualizer>> shown;
  for (const Ptr<InputAction>& action : actions) {
    const auto visualizer = Take(root, buttonHoldVisualizerTemplate);
    if (!visualizer) continue;
    visualizer->SetAction(action);
    shown.push_back(visualizer);
  }
  for (const auto& visualizer : shown) visualizer->gameObject().SetActive(false);
}

// The object stays active, so its content is kept up to date while it is transparent and lets
// clicks through.
void Instructions::SetVisible(bool isVisible) {
  const auto group = gameObject().GetOrAddComponent<CanvasGroup>();
  group->SetAlpha(isVisible ? 1 : 0);
  group->SetBlocksRaycasts(isVisible);
}

void Instructions::SetPlayersVisible(bool first, bool second) {
  for (const auto* roots : {&fixedInputRoots, &buttonHoldRoots}) {
    SetAlpha(RootOf(*roots, 0), first ? 1 : 0);
    SetAlpha(RootOf(*roots, 1), second ? 1 : 0);
  }
}
// An id other than 0 or 1 hides both players' rows; the shared row is not touched.
void Instructions::SetExclusivePlayer(int32_t playerId) { SetPlayersVisible(playerId == 0, playerId == 1); }
void Instructions::ResetExclusivePlayer() { SetPlayersVisible(true, true); }

void Instructions::SetFixedInputPosition(float anchorX, float anchorY, float offsetX, float offsetY) {
  const auto root = RootOf(fixedInputRoots, static_cast<size_t>(PlayerSource::AnyPlayer));
  const auto rect = root ? root->GetComponent<RectTransform>() : nullptr;
  if (!rect) return;
  // Both anchors and the pivot get the same point, so the offset is measured from that point of
  // the parent to the same point of the row. Anchor (1, 0) with offset (-20, 10) puts the bottom
  // right corner 20 left of and 10 above the parent's.
  rect->SetAnchorMin({anchorX, anchorY});
  rect->SetAnchorMax({anchorX, anchorY});
  rect->SetPivot({anchorX, anchorY});
  rect->SetAnchoredPosition({offsetX, offsetY});
}

void Instructions::SetPlayerFixedInputOffset(PlayerSource source, float offsetX, float offsetY) {
  const auto root = RootOf(fixedInputRoots, static_cast<size_t>(source));
  if (const auto rect = root ? root->GetComponent<RectTransform>() : nullptr) rect->SetAnchoredPosition({offsetX, offsetY});
}

}  // namespace zarn::Moxa::UI

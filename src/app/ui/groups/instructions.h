#pragma once

#include <array>

#include "app/input/input_parts.h"
#include "app/ui/groups/input_visualizer.h"
#include "app/ui/window/js_ui_window.h"

namespace zarn::Moxa::UI {

// The bar that tells what the controls do just now: a row for each player, and one for actions of both. Actions with an
// anchor are shown there.
class Instructions : public JsUIWindow, public IInstructions {
 public:
  static constexpr size_t rowCount = 3;  // by `PlayerSource`

  Ptr<GameObject> buttonVisualizerTemplate, buttonHoldVisualizerTemplate, axisVisualizerTemplate, axis2DVisualizerTemplate;
  Ptr<GameObject> floatInputRoot;
  List<Ptr<GameObject>> fixedInputRoots, buttonHoldRoots;

  void OnSetup() override;
  HIDDEN void UpdateInputGroup(Ptr<IInputGroup> group) override;
  void SetVisible(bool isVisible) override;
  void SetExclusivePlayer(int32_t playerId) override;
  void ResetExclusivePlayer() override;
  void SetFixedInputPosition(float anchorX, float anchorY, float offsetX, float offsetY);
  void SetPlayerFixedInputOffset(PlayerSource source, float offsetX, float offsetY);

 private:
  using Actions = List<Ptr<InputAction>>;
  struct Made {
    Ptr<GameObject> original;
    Ptr<InputVisualizer> visualizer;
  };

  void TakePosition(const InputGroup& group);
  void Collect(const Ptr<InputAction>& action);
  void Show(const Ptr<GameObject>& root, Actions& actions, std::optional<PlayerSource> source);
  void ShowHoldButtons(const Ptr<GameObject>& root, Actions& actions);
  Ptr<InputVisualizer> Take(const Ptr<GameObject>& root, const Ptr<GameObject>& original);
  Ptr<GameObject> TemplateFor(const InputAction& action) const;
  void SetPlayersVisible(bool first, bool second);

  Actions floatInputActionList;
  std::array<Actions, rowCount> fixedInputActions, buttonHoldActions;
  List<Made> made;  // kept, and used again
};

}  // namespace zarn::Moxa::UI

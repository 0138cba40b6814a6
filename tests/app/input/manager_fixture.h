/*
 * Builds an input manager from a text of components and turns its events into short notes that
 * tests can compare. A test changes a device, runs frames and reads the notes; nothing reaches the
 * actors by way of a device until a frame has run. A key or button stays down until the test
 * releases it, also across several calls.
 */
#pragma once

#include "app/input/game_input_manager.h"
#include "app/input/plexin_consts.h"
#include "engine/bench.h"
#include "engine/core/format.h"
#include "engine/input/standard_elements.h"
#include "framework/native/criteria.h"

namespace zarn {

using Action = PlexinConsts::Action;
using Plexin::KeyCode;

inline std::string Place(Fp2 direction) {
  return Format("({0},{1})", static_cast<int>(direction.x), static_cast<int>(direction.y));
}

// The input manager with two players, a keyboard, a mouse, and as many pads as a test plugs in. What reaches
// actors stands in the notes: "Attack+ Move(1,0)".
class InputManagers : public testing::Test {
 protected:
  // The numbers tie the parts together: assistActionId 61 is Assist, and the entries 2 and 4 are
  // Attack and Jump. Pads have two layouts. In layout 0, for combo mode, X is bound to both Attack
  // and Jump; in layout 1 Attack is on B and Jump has no button.
  static constexpr const char* setup = R"({components: [
    {$type: 'Plexin.InputManager', config: {$type: 'Plexin.InputConfig',
      actions: [{id: 0, name: 'MoveX', type: 'Axis'}, {id: 1, name: 'MoveY', type: 'Axis'}, {id: 2, name: 'Attack'}, {id: 3, name: 'Dash'},
                {id: 4, name: 'Jump'}, {id: 9, name: 'Confirm'}, {id: 61, name: 'Assist'}, {id: 77, name: 'Dynamic'}, {id: 90, name: 'Ultra'}],
      players: [{id: 0, name: 'P1', isPlaying: true}, {id: 1, name: 'P2'}],
      ruleSets: [{tag: 'Combo', rules: [{layoutId: 0}]}, {tag: 'Dynamic', rules: [{layoutId: 1}]}],
      maps: [
        {controllerType: 'Keyboard', bindings: [
          {action: 'MoveX', element: 'D'}, {action: 'MoveX', element: 'A', contribution: 'Negative'}, {action: 'MoveY', element: 'W'},
          {action: 'Attack', element: 'J'}, {action: 'Jump', element: 'K'}, {action: 'Confirm', element: 'Return'},
          {action: 'Dynamic', element: 'L'}, {action: 'Ultra', element: 'U'}]},
        {controllerType: 'Mouse', bindings: [{action: 'Attack', element: 'Left Mouse Button'}]},
        {controllerType: 'Joystick', bindings: [
          {action: 'MoveX', element: 'Left Stick X'}, {action: 'MoveY', element: 'Left Stick Y'},
          {action: 'Attack', element: 'X'}, {action: 'Jump', element: 'X'}, {action: 'Assist', element: 'Left Shoulder'}]},
        {controllerType: 'Joystick', layoutId: 1, bindings: [
          {action: 'MoveX', element: 'Left Stick X'}, {action: 'MoveY', element: 'Left Stick Y'}, {action: 'Attack', element: 'B'}]}]}},
    {$type: 'ControllerExtensionStore', configs: [{$type: 'ControllerExtensionConfig', controllerType: 'Joystick', assistActionId: 61,
      actionExtensionEntryList: [{actionId: 2}, {actionId: 4, combined: true}]}]},
    {$type: 'GameInputManager'}]})";

  InputManagers() {
    // The store is handed over before Init, and the events are followed only after it, so the
    // notes begin with an initialized manager.
    manager->ControllerExtensionStore = manager->GetComponent<ControllerExtensionStore>();
    package = Ref(Plexin::Package::Instance());
    manager->Init();
    manager->EventActorCmdChanged.Add([](int32_t player, InputCmd command, bool pressed, Fp2 direction) {
      // A direction of zero is left out here, whereas a change of direction below always shows it,
      // as in "Move(0,0)".
      Bench::Note((player == 0 ? "" : "2:") + EnumName(command) + (pressed ? "+" : "-") +
                  (direction == Fp2() ? "" : Place(direction)));
    });
    manager->EventActorDirChanged.Add([](int32_t player, InputCmd command, Fp2 direction) {
      Bench::Note((player == 0 ? "" : "2:") + EnumName(command) + Place(direction));
    });
  }

  Ref<Plexin::Controller> PlugIn() {
    const auto pad = MakeRef<Plexin::Controller>();
    // The pad needs its identity, type and elements before it is connected, since maps are found
    // by them. All pads get the same name.
    pad->name = pad->hardwareName = pad->identity.hardwareIdentifier = "Pad";
    pad->identity.controllerType = Plexin::ControllerType::Joystick;
    pad->elements = Plexin::GamepadElements();
    package->Connect(pad);
    return pad;
  }
  static void Set(const Ref<Plexin::Controller>& pad, const std::string& button, bool isDown) {
    pad->SetButton(pad->FindElement(button)->id, isDown);
  }
  void Press(KeyCode key, bool isDown = true) { package->keyboard()->SetButton(static_cast<int>(key), isDown); }
  // What a frame, or several, bring to the actors.
  static std::string Frame(int count = 1) {
    // The notes of all the frames come back as one text, together with those made since the last
    // reading.
    Bench::Step(count);
    return Bench::TakeNotes();
  }
  std::string Push(KeyCode key, bool isDown = true) {
    Press(key, isDown);
    return Frame();
  }

  // The order of these members matters: the bench must exist before the manager is made, and it
  // goes last.
  Bench bench;
  const Ptr<GameInputManager> manager = Bench::Make(setup)->GetComponent<GameInputManager>();
  Ref<Plexin::Package> package;
};

}  // namespace zarn

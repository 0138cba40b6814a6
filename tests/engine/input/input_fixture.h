/*
 * Builds a whole input world for each test: a JSON text becomes an InputConfig, the config a
 * Package, and the package hands out two players. Tests write raw states to a keyboard, mouse or
 * pad, step the bench, and then ask a player for its actions. What a device reports reaches those
 * actions with the step, not before.
 */
#pragma once

#include "engine/bench.h"
#include "engine/input/mapper.h"
#include "engine/input/package.h"
#include "engine/input/standard_elements.h"

namespace zarn::Plexin {

// The values are the action ids of the setup text and have to stay equal to them.
enum Action : int { MoveX, MoveY, Attack, Jump, LookX, Confirm = 9 };

// Two players and the system, with keyboard, mouse, and as many pads as a test plugs in.
class Inputs : public testing::Test {
 protected:
  // Tests count on this order: in the first pad map, bindings[2] is Attack and bindings[3] is
  // Jump.
  static constexpr const char* setup = R"({
    actions: [{id: 0, name: 'MoveX', type: 'Axis'}, {id: 1, name: 'MoveY', type: 'Axis'}, {id: 2, name: 'Attack'},
              {id: 3, name: 'Jump'}, {id: 4, name: 'LookX', type: 'Axis'}, {id: 9, name: 'Confirm'}],
    players: [{id: 0, name: 'P1', isPlaying: true}, {id: 1, name: 'P2'}],
    ruleSets: [{tag: 'Combo', rules: [{layoutId: 0}]}, {tag: 'Dynamic', rules: [{layoutId: 1}]}],
    maps: [
      {controllerType: 'Keyboard', bindings: [
        {action: 'MoveX', element: 'D'}, {action: 'MoveX', element: 'A', contribution: 'Negative'},
        {action: 'Attack', element: 'J'}, {action: 'Jump', element: 'Space'}, {action: 'Confirm', element: 'C', modifiers: 1}]},
      {controllerType: 'Mouse', bindings: [{action: 'LookX', element: 'Mouse Horizontal'}, {action: 'Attack', element: 'Left Mouse Button'}]},
      {controllerType: 'Joystick', bindings: [
        {action: 'MoveX', element: 'Left Stick X'}, {action: 'MoveY', element: 'Left Stick Y'},
        {action: 'Attack', element: 'X'}, {action: 'Jump', element: 'Right Trigger', range: 'Positive'}]},
      {controllerType: 'Joystick', layoutId: 1, bindings: [{action: 'MoveX', element: 'Left Stick X'}, {action: 'Attack', element: 'B'}]},
      {controllerType: 'Joystick', categoryId: 1, bindings: [{action: 'Confirm', element: 'A'}]},
      {controllerType: 'Custom', bindings: [{action: 'Attack', element: 'Punch'}]}]})";

  static Ref<InputConfig> Configure() {
    DataReader reader("input");
    Ref<InputConfig> config = reader.Create<InputConfig>(Json::Parse(setup, Json::Mode::Lenient));
    reader.ThrowProblems();
    config->OnLoaded();
    return config;
  }

  // Type, elements and sticks are filled in before Connect(), because connecting already gives the
  // first player the pad and its map.
  Ref<Controller> PlugIn(const std::string& name = "Pad") {
    const auto pad = MakeRef<Controller>();
    pad->name = pad->hardwareName = pad->identity.hardwareIdentifier = name;
    pad->identity.controllerType = ControllerType::Joystick;
    pad->elements = GamepadElements();
    pad->sticks = GamepadSticks();
    package->Connect(pad);
    return pad;
  }
  void Press(KeyCode key, bool isDown = true) { package->keyboard()->SetButton(static_cast<int>(key), isDown); }
  static int Button(const Ref<Controller>& pad, const char* name) { return pad->FindElement(std::string(name))->id; }

  // Built from top to bottom: the players are fetched from a finished package, which lives within
  // the bench.
  Bench bench;
  Ref<Package> package = MakeRef<Package>(Configure());
  Ref<Player> player = package->players()[0], other = package->players()[1];
};

}  // namespace zarn::Plexin

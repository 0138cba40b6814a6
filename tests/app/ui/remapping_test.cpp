/*
 * Tests the lists where players change keys and pad buttons, and the window where two players take
 * controllers, by building both from JSON text and feeding them presses. In the list tests, a
 * raised click makes a slot wait for input, a press gives it a binding, and the slot's text is
 * read back. The lists and the running game work on the same bindings, so a change shows both in
 * the rows and in the actions that a later press reports. Frames are run between these steps to
 * give the lists time to act.
 */
#include "app/input/manager_fixture.h"
#include "app/input/vibration/joystick_vibration_runner.h"
#include "app/ui/groups/input_group.h"
#include "app/ui/remapping/controller_binding.h"
#include "app/ui/remapping/controller_visualizers.h"
#include "app/ui/remapping/device_mappers.h"
#include "engine/ui/ui_frame.h"

namespace zarn::GamePlay::Controller {
namespace {

// A list of controls with a row for each action that has bindings.
class Remapping : public InputManagers {
 protected:
  // T and type have to name the same component: type goes into the JSON, and T is what
  // GetComponent looks for. A value with "@" points to a child by its path, as '@One/Name' does.
  // actionDisplayOrder fixes the row numbers that the tests use: row 0 is action 2, row 1 is
  // action 4, row 2 is action 9, rows 3 and 4 are the two ways of action 0, and rows 5 and 6 those
  // of action 1.
  template <class T> Ptr<T> Open(const char* type) {
    const auto made = Bench::Make(std::string(R"({name: 'List', components: [{$type: 'GamePlay.Controller.)") + type +
                                  R"(', actionRowList: '@Rows',
        controllerModal: '@Modal', disabledActionList: [3, 61, 77, 90], mutuallyExclusiveActions: [9],
        actionDisplayOrder: [{actionId: 2}, {actionId: 4}, {actionId: 9}, {actionId: 0}, {actionId: 0, axisRange: 'Negative'}, {actionId: 1},
                             {actionId: 1, axisRange: 'Negative'}]}],
      children: [{name: 'Modal', components: [{$type: 'GamePlay.Controller.ControllerModal'}]}, {name: 'Rows', children: [{name: 'Row',
        components: [{$type: 'GamePlay.Controller.ActionElementRemapRow', actionLabel: '@Action',
          elementSlots: [{button: '@One', label: '@One/Name', warning: '@One/Warning'}, {button: '@Two', label: '@Two/Name', warning: '@Two/Warning'}]}],
        children: [{name: 'Action', transform: {$type: 'RectTransform'}, components: [{$type: 'Text'}]},)" +
                                  Slot("One") + Slot("Two") + "]}]}]}");
    // Each call replaces rows, so Shown and Click reach the list that was opened last.
    rows = made->transform().Find("Rows");
    return made->GetComponent<T>();
  }
  // The text ends in a comma so that slots can be joined with "+"; the one after the last slot
  // stays in, and Bench::Make has to accept it.
  static std::string Slot(const std::string& name) {
    return "{name: '" + name + R"(', transform: {$type: 'RectTransform'}, components: [{$type: 'Button'}], children: [
      {name: 'Name', transform: {$type: 'RectTransform'}, components: [{$type: 'Text'}]}, {name: 'Warning'}]},)";
  }
  Ptr<Transform> SlotOf(int row, const char* slot) const { return rows->GetChild(row)->Find(slot); }
  // What a place shows; "!" where others have the same.
  std::string Shown(int row, const char* slot = "One") const {
    const Ptr<Transform> name = SlotOf(row, slot)->Find("Name");
    const bool isWarned = SlotOf(row, slot)->Find("Warning")->gameObject().activeSelf();
    // A hidden name gives "-", which keeps a slot without a binding apart from one whose text is
    // merely empty.
    return (name->gameObject().activeSelf() ? name->GetComponent<Label>()->text() : "-") + (isWarned ? "!" : "");
  }
  void Click(int row, const char* slot = "One") {
    SlotOf(row, slot)->GetComponent<Button>()->onClick.Raise();
    // These frames let the list begin to listen before a test presses the new key.
    Frame(10);
  }

  UIFrame interface;
  Ptr<Transform> rows;
};

TEST_F(Remapping, GivesActionsOtherKeys) {
  const auto list = Open<MouseKeyboardMapper>("MouseKeyboardMapper");
  Frame(2);
  EXPECT_EQ(Shown(0) + Shown(1) + Shown(2), "JKReturn");
  EXPECT_EQ(Shown(3) + Shown(4) + Shown(5) + Shown(6), "DAW-") << "two ways of an axis, and one that nothing does";
  Press(KeyCode::P);  // held already
  Click(0);
  EXPECT_EQ(Push(KeyCode::K, false), "");
  Frame(10);
  EXPECT_EQ(Shown(0), "J") << "what was held before doesn't count";
  // While a slot waits, the press goes to the list alone, so no action is reported. The same key
  // fires two actions further down, once it has been let go and forty frames have passed.
  EXPECT_EQ(Push(KeyCode::K), "") << "nor does the hero jump";
  EXPECT_EQ(Shown(0) + Shown(1), "K!K!") << "a key used twice is told of";
  Push(KeyCode::K, false);
  Frame(40);
  EXPECT_EQ(Push(KeyCode::K), "Attack+ Jump+");
  Push(KeyCode::K, false);

  Push(KeyCode::P, false);
  // Attack has K in its first slot already, so its second slot refuses K and stays empty. Jump
  // having K as well would only have caused a warning.
  Click(0, "Two");
  Push(KeyCode::K);
  EXPECT_EQ(Shown(0, "Two"), "-") << "the action has this key, whoever else has it";
  Push(KeyCode::K, false);
  Push(KeyCode::I);
  Push(KeyCode::I, false);
  Frame(40);

  // Escape ends the wait without becoming a binding. Jump keeps K, and its warning too, because
  // Attack still has the same key.
  Click(1);
  Push(KeyCode::Escape);
  Push(KeyCode::Escape, false);
  Frame(40);
  EXPECT_EQ(Shown(1), "K!") << "nothing was pressed";
  Click(2, "Two");
  Push(KeyCode::O);
  Push(KeyCode::O, false);
  EXPECT_EQ(Shown(2) + Shown(2, "Two"), "ReturnO");
  Frame(40);

  // Attack returns to J, which also takes the warning off Jump's K, and the O that was added to
  // the third row is gone.
  list->RestoreDefault();
  EXPECT_EQ(Shown(0) + Shown(1) + Shown(2, "Two"), "JK-");
  const Ref<Plexin::Player> player = manager->PlayerList[0];
  // The player now has a newly made keyboard map, so the list has to change the map that is in use
  // at the moment of the click, not one it found when it was opened.
  player->AddMap(package->MakeDefaultMap(*package->keyboard(), 0, 0));  // as if they were loaded again
  Frame();
  Click(0);
  Push(KeyCode::O);
  Push(KeyCode::O, false);
  EXPECT_EQ(Shown(0), "O");
  Frame(40);
  list->RestoreDefault();
  // Closing the list must leave the restored keys working in the game.
  list->gameObject().SetActive(false);
  EXPECT_EQ(Push(KeyCode::J), "Attack+");
}

TEST_F(Remapping, OutlivesAPadThatIsPulledOut) {
  const auto pad = PlugIn();
  Open<JoystickMapper>("JoystickMapper");
  Frame(2);
  EXPECT_EQ(Shown(0), "B");
  // Both rows are bound to one stick, in opposite directions, so sharing it must not bring up the
  // "!" of a doubled button.
  EXPECT_EQ(Shown(3) + ", " + Shown(4), "Left Stick Right, Left Stick Left") << "that is no button used twice";
  Click(3);
  Set(pad, "D-Pad Right", true);
  Frame();
  Set(pad, "D-Pad Right", false);
  Frame(40);
  EXPECT_EQ(Shown(3) + ", " + Shown(4), "D-Pad Right, Left Stick Left") << "the other way stays on the stick";
  // The pad vanishes while this slot is still waiting for a button. The wait has to end by itself,
  // or the keyboard press below would be kept from the game.
  Click(0);
  package->Disconnect(pad);
  Frame(60);
  EXPECT_EQ(Push(KeyCode::J), "Attack+") << "everything else works again";
}

TEST_F(Remapping, LetsPlayersChooseAmongPadsAndWhatShakesThem) {
  manager->JoystickVibrationRunner = manager->gameObject().AddComponent<JoystickVibrationRunner>();
  PlugIn();
  const auto second = PlugIn();
  const auto list = Open<JoystickMapper>("JoystickMapper");
  const auto settings =
      Bench::Make(R"({name: 'Settings', children: [{name: 'Which', components: [{$type: 'Moxa.UI.Switcher'}]},
      {name: 'Channels', children: [{name: 'Channel', components: [{$type: 'Moxa.UI.Switcher'}],
        children: [{name: 'Name', transform: {$type: 'RectTransform'}, components: [{$type: 'Text'}]}]}]}]})");
  const auto which = settings->transform().Find("Which")->GetComponent<Moxa::UI::Switcher>();
  const auto channels = settings->transform().Find("Channels");
  // The list is off while its switchers are attached, and turning it on again makes it fill them
  // in.
  list->gameObject().SetActive(false);
  list->joystickSwitcher = which;
  which->onValueChanged.Add({&*list, &JoystickMapper::OnJoystickSwitched});
  list->vibrationSwitcherList = channels;
  list->sliderVibrationStrength = GameObject::Create("Strength")->AddComponent<Slider>();
  // A press on the second pad makes it the active one. Both pads have the same name, so its option
  // is that of the first pad with "ControllerActive " in front.
  Set(second, "A", true);
  Frame();
  Set(second, "A", false);
  list->gameObject().SetActive(true);
  EXPECT_EQ(which->Options()[1], "ControllerActive " + which->Options()[0]);
  // The switcher calls OnJoystickSwitched, which changes the controller of the list. The choice
  // must survive any refresh that follows, hence the check of the value afterwards.
  which->SetValue(1);
  EXPECT_EQ(list->GetController(), second);
  EXPECT_EQ(which->Value(), 1);

  ASSERT_EQ(channels->childCount(), 5);
  EXPECT_EQ(channels->GetChild(1)->GetComponentInChildren<Label>()->text(), "VibrationChannel_Attack");
  // The channels are bits of one number. This switcher is the second child but stands for bit 4,
  // so a child's index is not its bit number. Flipping it must change that bit alone: 5 would
  // become 1, and 1 would become 5.
  const auto attack = channels->GetChild(1)->GetComponent<Moxa::UI::Switcher>();
  const int32_t before = list->VibrationSettings()->channels;
  EXPECT_EQ(attack->Value(), (before & 4) != 0);
  attack->SetValue(1 - attack->Value());
  EXPECT_EQ(list->VibrationSettings()->channels, before ^ 4);
}

TEST_F(Remapping, ShowsTheListOfWhatAPlayerHas) {
  const auto keys = Open<MouseKeyboardMapper>("MouseKeyboardMapper");
  const auto pads = Open<JoystickMapper>("JoystickMapper");
  const auto page =
      Bench::Make("{name: 'Page', active: false, components: [{$type: 'GamePlay.Controller.ControllerMapperWrapper'}]}");
  const auto place = page->GetComponent<ControllerMapperWrapper>();
  place->controllerPool = &GameObject::Create("Pool")->transform();
  place->mouseKeyboardMapper = keys;
  place->joystickMapper = pads;
  // The target is set while the page is off, because turning it on is what picks the list. At most
  // one child may be there afterwards, so the list shown before has to leave the page first.
  const auto shown = [&](EControllerTarget target) -> Ptr<Component> {
    page->SetActive(false);
    place->Target = target;
    page->SetActive(true);
    EXPECT_LE(page->transform().childCount(), 1);
    return page->GetComponentInChildren<ControllerMapper>();
  };
  EXPECT_EQ(shown(EControllerTarget::Joystick), pads);
  EXPECT_EQ(shown(EControllerTarget::MouseKeyboard), keys);
  EXPECT_EQ(shown(EControllerTarget::Player1), keys);
  EXPECT_FALSE(shown(EControllerTarget::Player2)) << "has nothing";
  package->Assign(package->GetPlayer(1), PlugIn());
  // The second player had nothing to show until a pad was assigned, and the pad list must then
  // also know whose bindings it edits.
  EXPECT_EQ(shown(EControllerTarget::Player2), pads);
  EXPECT_EQ(pads->playerSource, PlayerSource::Player2);
}

// Open() hides the template of the same name in Remapping, so tests of this class get the window
// and not a list.
class TwoPlayers : public Remapping {
 protected:
  // The window as it is opened each time.
  void Open() {
    if (!window) {
      window =
          Bench::Make(
              R"({name: 'Binding', components: [{$type: 'GamePlay.Controller.ControllerBinding', bindingSlots: ['@First', '@Second'],
          buttonSettings1P: '@Settings'}], children: [{name: 'Settings'},
        {name: 'First', components: [{$type: 'GamePlay.Controller.WidgetControllerBindingSlot', playerId: 0, nodeBound: '@Bound'}], children: [{name: 'Bound'}]},
        {name: 'Second', components: [{$type: 'GamePlay.Controller.WidgetControllerBindingSlot', playerId: 1}]}]})")
              ->GetComponent<ControllerBinding>();
    }
    window->Init();
  }
  // Gives each player's id and the first letters of the controllers held, so "0:KM 1:P " means
  // keyboard and mouse for player 0 and a pad for player 1.
  std::string Holders() const {
    std::string held;
    for (const auto& player : package->players()) {
      held += std::to_string(player->id) + ":";
      for (const auto& controller : player->controllers()) held += controller->name.substr(0, 1);
      held += " ";
    }
    return held;
  }
  void GiveAllBack() {
    // The loop runs over a copy, so that assigning controllers can't disturb the list it walks
    // through.
    for (const auto& controller : List<Ref<Plexin::Controller>>(package->controllers()))
      package->Assign(package->system(), controller);
    package->system()->AddMap(package->MakeDefaultMap(*package->keyboard(), 0, 0));
  }

  Ptr<ControllerBinding> window;
};

TEST_F(TwoPlayers, TakeTheirControllers) {
  const auto pad = PlugIn();
  GiveAllBack();
  Open();
  Set(pad, "A", true);
  Frame();
  Set(pad, "A", false);
  EXPECT_EQ(window->bindingSlots[0]->CandidateController(), pad);
  // The pad is the candidate at this point, so the first Return only puts the keyboard in its
  // place, and the second one binds it.
  Push(KeyCode::Return);
  EXPECT_EQ(Holders(), "0: 1: ") << "the keyboard is no candidate yet";
  Push(KeyCode::Return, false);
  Push(KeyCode::Return);
  EXPECT_EQ(Holders(), "0:KM 1: ") << "the mouse comes with it";
  EXPECT_TRUE(window->transform().Find("First/Bound")->gameObject().activeSelf());
  EXPECT_FALSE(window->transform().Find("Settings")->gameObject().activeSelf());
  window->bindingSlots[1]->SetCandidate(pad);
  EXPECT_TRUE(window->bindingSlots[1]->Bind(pad));
  window->Uninit();
  // Everything is taken from the players between closing and opening, so the holders seen next can
  // only come from what Init restored.
  GiveAllBack();
  Open();
  EXPECT_EQ(Holders(), "0:KM 1:P ") << "as it was the last time";
  package->Disconnect(pad);
  EXPECT_EQ(Holders(), "0:KM 1: ");
  window->OnCancelBinding();
  EXPECT_EQ(Holders(), "0: 1: ");
  window->Uninit();
}

TEST_F(Remapping, DrawsWhatJoysticksDo) {
  const auto pad = PlugIn();
  // Doubled braces come out of Format as single ones, and {0} becomes the name of the element.
  const auto label = [](const char* name) {
    return Format(
        "{{name: '{0}', components: [{{$type: 'GamePlay.Controller.JoystickElementGraph', actions: '@{0}Text'}}], children: "
        "[{{name: '{0}Text', "
        "transform: {{$type: 'RectTransform'}}, components: [{{$type: 'Text'}}]}}]}},",
        name);
  };
  const auto graph = Bench::Make(
                         "{name: 'Graph', components: [{$type: 'GamePlay.Controller.JoystickGraph', elementGraphEntryList: "
                         "[{elementIdentifierId: " +
                         std::to_string(pad->FindElement("X")->id) +
                         ", elementGraph: '@X'}, {elementIdentifierId: " + std::to_string(pad->FindElement("B")->id) +
                         ", elementGraph: '@B'}]}], children: [" + label("X") + label("B") + "]}")
                         ->GetComponent<JoystickGraph>();
  List<Ref<ActionData>> rows;
  for (const auto& action : package->config->actions) {
    for (const auto& row : ActionData::List(action, nullptr)) rows.push_back(row);
  }
  const auto shown = [&](const char* element) {
    const auto node = graph->transform().Find(element);
    return node->gameObject().activeSelf() ? node->GetComponentInChildren<Label>()->text() : "-";
  };
  // In this map X serves two actions, which share one label on separate lines, while B serves none
  // and is hidden.
  graph->UpdateElementActions(package->MakeDefaultMap(*pad, 0, 0), rows);
  EXPECT_EQ(shown("X") + "," + shown("B"), "Attack\nJump,-");
  // The second map has nothing on X, so the update must also hide what the first one had filled
  // in.
  graph->UpdateElementActions(package->MakeDefaultMap(*pad, 0, 1), rows);
  EXPECT_EQ(shown("X"), "-");
}

}  // namespace
}  // namespace zarn::GamePlay::Controller

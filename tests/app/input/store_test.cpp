/*
 * Checks that changed bindings, settings of pads and the owners of devices survive from one run of
 * the game to the next, using real files in a temporary folder. Begin builds the input objects,
 * Restart destroys them and builds new ones, and the files are what carries over between the two.
 * The account picks the folder, so tests can change players by changing it. Since Restart doesn't
 * call Save, a test calls it first where it wants the state written at that point.
 */
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <regex>

#include "app/input/controller_extension_store.h"
#include "app/input/user_data_store_json.h"
#include "engine/bench.h"
#include "engine/input/input_manager.h"
#include "engine/input/standard_elements.h"
#include "framework/asset/asset_hooks.h"
#include "framework/asset/asset_manager.h"
#include "framework/native/host_files.h"

namespace zarn::Plexin::Data {
namespace {

namespace fs = std::filesystem;
enum Action { Attack = 2, Jump = 4, Dance = 5 };

// What players have changed, over several runs of the game.
class StoredInput : public testing::Test {
 protected:
  StoredInput() {
    Moxa::Native::HostFolders::writable = folder;
    Moxa::Asset::getAccountId = [this] { return account; };
    GameObject::Create("Assets")->AddComponent<Moxa::Asset::AssetManager>();
    Begin();
  }
  ~StoredInput() override {
    // The hook refers to this fixture and must not outlive it.
    Moxa::Asset::getAccountId = nullptr;
    fs::remove_all(folder);
  }

  // The new action is a piece of text with a leading comma, put at the end of the list of actions.
  // If there is one, Dance also gets the key L and, in layout 1 of a pad, the button Y. The
  // version goes to the store, which compares it with the saved one. Layout 1 is the active one at
  // the start.
  void Begin(const std::string& newAction = "", int version = 1) {
    input = Bench::Make(R"({name: 'Input', components: [
      {$type: 'Plexin.InputManager', config: {$type: 'Plexin.InputConfig',
        actions: [{id: 2, name: 'Attack'}, {id: 4, name: 'Jump'})" +
                        newAction + R"(],
        players: [{id: 0, name: 'P1', isPlaying: true}, {id: 1, name: 'P2', isPlaying: )" +
                        (areTwo ? "true" : "false") + R"(}],
        ruleSets: [{tag: 'Combo', rules: [{layoutId: 0}]}, {tag: 'Dynamic', enabled: true, rules: [{layoutId: 1}]}],
        layouts: [{controllerType: 'Joystick', id: 0}, {controllerType: 'Joystick', id: 1}],
        maps: [{controllerType: 'Keyboard', bindings: [{action: 'Attack', element: 'J'}, {action: 'Jump', element: 'K'})" +
                        (newAction.empty() ? "" : ", {action: 'Dance', element: 'L'}") + R"(]},
          {controllerType: 'Joystick', bindings: [{action: 'Attack', element: 'X'}]},
          {controllerType: 'Joystick', layoutId: 1, bindings: [{action: 'Attack', element: 'B'})" +
                        (newAction.empty() ? "" : ", {action: 'Dance', element: 'Y'}") + R"(]}]}},
      {$type: 'ControllerExtensionStore', configs: [{$type: 'ControllerExtensionConfig', controllerType: 'Joystick', assistActionId: 4}]},
      {$type: 'Plexin.Data.UserDataStore_Json', version: )" +
                        std::to_string(version) + ", controllerExtensionStore: '@Input'}]}");
    package = input->GetComponent<InputManager>()->package();
    store = input->GetComponent<UserDataStore_Json>();
  }
  void Restart(const std::string& newAction = "", int version = 1) {
    package = nullptr;
    // Destroyed at once, so that the old store is gone before the new one reads the files.
    NamedObject::DestroyImmediate(input);
    Begin(newAction, version);
  }
  Ref<Controller> PlugIn() {
    const auto pad = MakeRef<Controller>();
    pad->name = pad->hardwareName = pad->identity.hardwareIdentifier = "Pad";
    pad->identity.controllerType = ControllerType::Joystick;
    pad->elements = GamepadElements();
    package->Connect(pad);
    return pad;
  }
  Ref<Player> First() const { return package->players()[0]; }
  void Choose(const std::string& layout) const {
    for (LayoutRuleSet& set : First()->ruleSets) set.enabled = set.tag == layout;
    First()->ApplyLayouts();
  }
  Ref<ControllerMap> Keys() const { return First()->GetMap(package->keyboard(), 0, 0); }
  // The elements that do something, and which action.
  static std::string Bindings(const Ref<ControllerMap>& map) {
    std::string all;
    for (const Binding& binding : map->bindings) all += binding.elementName + ":" + std::to_string(binding.actionId) + " ";
    return all;
  }
  // Name and number of the element must be changed together, or they would speak of different
  // keys.
  static void Rebind(const Ref<ControllerMap>& map, size_t index, const Ref<Controller>& controller,
                     const std::string& element) {
    map->bindings[index].elementName = element;
    map->bindings[index].elementId = controller->FindElement(element)->id;
  }

  Bench bench;
  const fs::path folder = fs::temp_directory_path() / ("stored_input_" + std::to_string(getpid()));
  std::string account = "7";
  bool areTwo = false;  // that play from the start
  Ptr<GameObject> input;
  Ref<Package> package;
  Ptr<UserDataStore_Json> store;
};

TEST_F(StoredInput, SurvivesARestart) {
  Rebind(Keys(), 0, package->keyboard(), "P");
  Keys()->Erase(Keys()->bindings[1].id);
  store->Save();
  Restart();
  EXPECT_EQ(Bindings(Keys()), "P:2 ");
  Restart(", {id: 5, name: 'Dance'}");
  // Jump was known when the settings were saved, so its missing key means that the player removed
  // it. Dance wasn't, so its default key L is added to P.
  EXPECT_EQ(Bindings(Keys()), "P:2 L:5 ") << "new actions come with their keys, a removed one stays removed";

  account = "8";
  Restart();
  EXPECT_EQ(Bindings(Keys()), "J:2 K:4 ") << "somebody else plays";
  account = "7";
  // The store still holds the bindings of account 8 here. Saving notices that the account has
  // changed and loads those of 7 in place of writing over them.
  store->Save();
  EXPECT_EQ(Bindings(Keys()), "P:2 ") << "the first one is back: what he had isn't written over";
}

// They wrote which actions there were under other names.
TEST_F(StoredInput, GivesNewActionsToWhoComesFromTheFirstVersion) {
  PlugIn();
  bench.Step(2);
  store->Save();
  const auto saved = MakeRef<PlexinSettings>();
  ASSERT_TRUE(saved->Load());
  PlexinSettings::Texts known;
  // Turns the present keys into the older form: the leading kv and the closing duplicate part go,
  // and the hardware identifier moves before the guid. The store must find the known actions under
  // these too, or it couldn't tell that Dance is new.
  const std::regex latest(R"(\|kv=2(.*)(\|hardwareGuid=[^|]*)(\|hardwareIdentifier=[^|]*)\|duplicate=.*)");
  for (const auto& [key, actions] : saved->knownActionIdsDict) known[std::regex_replace(key, latest, "$1$3$2")] = actions;
  saved->knownActionIdsDict = known;
  saved->Save();
  Restart(", {id: 5, name: 'Dance'}");
  const auto pad = PlugIn();
  bench.Step(2);
  EXPECT_EQ(Bindings(First()->GetMap(pad, 0, 1)), "B:2 Y:5 ");
}

TEST_F(StoredInput, OutlastsDamage) {
  Rebind(Keys(), 0, package->keyboard(), "P");
  store->Save();
  const fs::path file = folder / "7/Settings/PlexinSettings";
  ASSERT_TRUE(fs::exists(file));
  // Each file beside the settings is cut off in the middle of a list, so no intact copy is left to
  // load.
  for (const auto& one : fs::directory_iterator(file.parent_path()))
    std::ofstream(one.path()) << "{\"version\": 1, \"controllerMapDict\": [";
  Restart();
  EXPECT_EQ(Bindings(Keys()), "J:2 K:4 ");
  bench.TakeErrors();
  Rebind(Keys(), 0, package->keyboard(), "P");
  store->Save();
  Restart();
  EXPECT_EQ(Bindings(Keys()), "P:2 K:4 ") << "it can be written again";

  Restart("", 2);
  EXPECT_TRUE(store->AreSettingsIncompatible());
  EXPECT_EQ(Bindings(Keys()), "J:2 K:4 ");
  // Settings of another version aren't used, but they aren't lost either: saving puts them aside
  // as ".old" and writes new ones, after which the versions agree again.
  store->Save();
  EXPECT_FALSE(store->AreSettingsIncompatible());
  EXPECT_TRUE(fs::exists(file.string() + ".old"));
  Restart("", 2);
  EXPECT_FALSE(store->AreSettingsIncompatible());
}

TEST_F(StoredInput, KeepsBothLayoutsOfAPad) {
  auto pad = PlugIn();
  bench.Step(2);
  Rebind(First()->GetMap(pad, 0, 1), 0, pad, "Y");
  Choose("Combo");
  EXPECT_EQ(Bindings(First()->GetMap(pad, 0, 0)), "X:2 ");
  EXPECT_FALSE(First()->GetMap(pad, 0, 1)) << "both at once would bind everything twice";
  Choose("Dynamic");
  // The changed map was kept while layout 0 was in use, and comes back as it was.
  EXPECT_EQ(Bindings(First()->GetMap(pad, 0, 1)), "Y:2 ");

  const auto extensions = input->GetComponent<ControllerExtensionStore>();
  extensions->GetControllerExtension(0, pad->identity, true)->comboMode = true;
  package->Disconnect(pad);  // in the middle of the game, which then ends without another word
  // Save was never called here: disconnecting the pad has to be enough to keep both its bindings
  // and its combo mode.
  Restart();
  pad = PlugIn();
  bench.Step(2);
  EXPECT_EQ(Bindings(First()->GetMap(pad, 0, 1)), "Y:2 ");
  EXPECT_TRUE(input->GetComponent<ControllerExtensionStore>()->GetControllerExtension(0, pad->identity)->comboMode);
}

TEST_F(StoredInput, RestoresTheOtherLayoutToo) {
  const auto pad = PlugIn();
  bench.Step(2);
  Rebind(First()->GetMap(pad, 0, 1), 0, pad, "Y");
  Choose("Combo");
  // Layout 1 isn't loaded at this moment. The reset must reach its stored changes too, or Y would
  // return with the next change of layout.
  First()->LoadDefaultMaps(ControllerType::Joystick);
  Choose("Dynamic");
  EXPECT_EQ(Bindings(First()->GetMap(pad, 0, 1)), "B:2 ");
}

TEST_F(StoredInput, GivesPadsBackToTheirPlayers) {
  const auto one = PlugIn(), two = PlugIn();
  bench.Step(2);
  const Ref<Player> other = package->players()[1];
  package->Assign(other, two);
  package->Assign(other, package->keyboard());
  Rebind(other->GetMap(two, 0, 1), 0, two, "Y");
  store->Save();
  areTwo = true;
  Restart();
  EXPECT_FALSE(First()->hasKeyboard());
  EXPECT_TRUE(First()->hasMouse() && package->players()[1]->hasKeyboard());
  // The pads look alike, so they are told apart by the order in which they appear: the second one
  // belongs to the second player again and brings his Y.
  const auto three = PlugIn(), four = PlugIn();
  bench.Step(2);
  EXPECT_TRUE(First()->Holds(three) && !First()->Holds(four));
  ASSERT_TRUE(package->players()[1]->Holds(four));
  EXPECT_EQ(Bindings(package->players()[1]->GetMap(four, 0, 1)), "Y:2 ");
}

TEST_F(StoredInput, LeavesAllToWhoPlaysAlone) {
  const auto pad = PlugIn();
  bench.Step(2);
  Rebind(Keys(), 0, package->keyboard(), "P");
  const auto extensions = input->GetComponent<ControllerExtensionStore>();
  extensions->GetControllerExtension(1, pad->identity, true)->comboMode = true;
  store->Save();
  // Drops the guest's setting in memory only. Giving him the pad afterwards has to read the saved
  // one again.
  extensions->LoadDefaultControllerExtension(1, pad->identity);
  const Ref<Player> guest = package->players()[1];
  for (const Ref<Controller>& controller : {pad, package->keyboard(), package->mouse()}) package->Assign(guest, controller);
  EXPECT_EQ(Bindings(guest->GetMap(package->keyboard(), 0, 0)), "J:2 K:4 ");
  EXPECT_TRUE(extensions->GetControllerExtension(1, pad->identity)->comboMode) << "as he had it";
  store->Save();
  package->Assign(First(), package->keyboard());
  EXPECT_EQ(Bindings(Keys()), "P:2 K:4 ") << "his own keys come back with the keyboard";

  Restart();
  // The files name the guest as the owner of the pad and the mouse, but he isn't playing in this
  // run, so everything falls to the first player.
  EXPECT_TRUE(First()->hasKeyboard() && First()->hasMouse()) << "the guest has gone";
  auto again = PlugIn();
  bench.Step(2);
  EXPECT_TRUE(First()->Holds(again));

  Restart();
  again = PlugIn();
  package->Assign(package->system(), again);
  // These frames give the store the chance to hand the pad to its former owner. It must not do so
  // once somebody has given the pad to the system player.
  bench.Step(2);
  EXPECT_TRUE(package->system()->Holds(again)) << "a window gives it to whoever wants to join";
}

}  // namespace
}  // namespace zarn::Plexin::Data

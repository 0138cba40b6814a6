/*
 * Moves what players have changed between the live objects of the input package and the text
 * dictionaries of PlexinSettings, and those dictionaries to and from a file. The Store methods
 * fill the dictionaries and the public save methods mostly end in WriteFile; the load methods take
 * from the dictionaries, and the file itself is read by Load, or by WriteFile when its path has
 * changed. Both directions build their keys with the same functions, so a change to a key makes
 * earlier data unreachable. Awake registers the store, after which the package's notifications
 * start loading and saving.
 */
#include "app/input/user_data_store_json.h"

#include <algorithm>
#include <filesystem>
#include <set>

#include "app/input/plexin_extensions.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/core/number.h"
#include "engine/core/text.h"
#include "engine/core/type.h"
#include "engine/input/data_text.h"

namespace zarn::Plexin::Data {
namespace {

constexpr int latestKeys = 2;  // earlier versions of the keys are read for the known actions only

void Warn(const std::string& message) { Log(LogLevel::Warning, "Input", "Plexin: " + message); }

// Data hangs on the player's name and not on the id, so a renamed player no longer finds what was
// saved.
std::string KeyOf(const Player& player) { return "playerName=" + player.name; }

std::string MapTypeName(ControllerType type) {
  switch (type) {
    case ControllerType::Keyboard: return "KeyboardMap";
    case ControllerType::Mouse: return "MouseMap";
    case ControllerType::Joystick: return "JoystickMap";
    case ControllerType::Custom: return "CustomControllerMap";
  }
  Warn("Unknown ControllerType " + EnumName(type));
  return "";
}

// Joysticks with a type GUID are the same kind if the GUIDs match, even when their hardware
// identifiers differ. Everything else has to match in both.
bool IsSameKind(const ControllerId& a, const ControllerId& b) {
  if (a.controllerType != b.controllerType) return false;
  const bool hasModel = a.controllerType == ControllerType::Joystick && !a.hardwareTypeGuid.IsEmpty();
  return hasModel ? a.hardwareTypeGuid == b.hardwareTypeGuid
                  : a.hardwareTypeGuid == b.hardwareTypeGuid && a.hardwareIdentifier == b.hardwareIdentifier;
}

// How many of the same kind the player holds before this one.
int DuplicateIndex(const Player& player, const ControllerId& identity) {
  if (!Package::Instance()->FindController(identity)) return 0;
  int index = 0;
  for (const Ref<Controller>& other : player.controllers()) {
    // Stopping at the controller itself makes the index its place among its equals: of two pads of
    // one model, the first gets 0 and the second 1. It follows the order in which the player holds
    // them, so two equal pads that change places also change their saved maps.
    if (other->identity == identity) break;
    if (IsSameKind(identity, other->identity)) ++index;
  }
  return index;
}

// Empty for a type that has no maps.
std::string MapKey(const Player& player, const ControllerId& identity, int category, int layout, int version = latestKeys) {
  const std::string type = MapTypeName(identity.controllerType);
  if (type.empty()) return "";
  const bool isJoystick = identity.controllerType == ControllerType::Joystick;
  const std::string place = Format("|controllerMapType={0}|categoryId={1}|layoutId={2}", type, category, layout);
  const std::string guid = "|hardwareGuid=" + identity.hardwareTypeGuid.ToString();
  const std::string hardware = "|hardwareIdentifier=" + identity.hardwareIdentifier;
  const std::string duplicate = isJoystick ? Format("|duplicate={0}", DuplicateIndex(player, identity)) : "";
  // The hardware identifier goes into the key when there is no GUID to tell the model.
  if (version == latestKeys) {
    return KeyOf(player) + "|kv=2" + place + guid + (identity.hardwareTypeGuid.IsEmpty() ? hardware : "") + duplicate;
  }
  // Version 1 has the duplicate index and version 0 doesn't. These strings have to stay exactly as
  // they are, or the lists stored under them are no longer found.
  return KeyOf(player) + place + hardware + (isJoystick ? guid : "") + (version == 1 ? duplicate : "");
}

std::string BehaviorKey(const Player& player, int id) { return Format("{0}|id={1}", KeyOf(player), id); }

// A kind of controller: all of one model have the same.
std::string KindKey(const ControllerId& identity) {
  return Format("controllerType={0}|hardwareIdentifier={1}|hardwareGuid={2}", EnumName(identity.controllerType),
                identity.hardwareIdentifier, identity.hardwareTypeGuid.ToString());
}
std::string ExtensionKey(const Player& player, const ControllerId& identity) {
  return KeyOf(player) + "|" + KindKey(identity);
}

// A missing text and an empty one look the same to callers. The result may point into the
// dictionary, so it mustn't be kept beyond a change to it.
const std::string& TextOf(const PlexinSettings::Texts& texts, const std::string& key) {
  static const std::string none;
  const std::string* text = texts.Find(key);
  return text == nullptr ? none : *text;
}

// A map whose category isn't in the configuration counts as not assignable, and is left out of
// both bulk saving and loading.
bool IsAssignable(const ControllerMap& map) {
  const auto& categories = Package::Instance()->config->categories;
  const auto found = std::ranges::find(categories, map.categoryId, &MapCategory::id);
  return found != categories.end() && found->userAssignable;
}

}  // namespace

void UserDataStore_Json::Awake() {
  if (const auto package = Inputs()) package->SetStore({this, this});
}

void UserDataStore_Json::OnDestroy() {
  const auto package = Inputs();
  // Another store may have taken the place since Awake, and that one has to stay registered.
  if (package && package->GetStore().Get() == this) package->SetStore(nullptr);
}

bool UserDataStore_Json::CanSave() const {
  if (!isEnabled) Warn("UserDataStore_JsonJson is disabled and will not save any data.");
  return isEnabled;
}
bool UserDataStore_Json::CanLoad() const {
  if (!isEnabled) Warn("UserDataStore_JsonJson is disabled and will not load any data.");
  return isEnabled;
}

bool UserDataStore_Json::ReadFile() {
  // The path is noted before reading, even if there is no file yet, because WriteFile compares
  // against it to notice that the place has changed.
  path = settings->FilePath();
  // Reading into a new object leaves the current settings whole if loading throws halfway.
  const auto read = MakeRef<PlexinSettings>();
  bool isRead = false;
  try {
    isRead = read->Load();
  } catch (const Error& error) {
    Warn(std::string("The stored settings can't be read: ") + error.what());
  }
  // A missing file and an unreadable one end alike: the settings in memory stay and are marked
  // with the current version.
  if (!isRead) {
    settings->version = version;
    return false;
  }
  settings = read;
  if (read->version == version) return true;
  Warn(Format("Plexin settings version mismatch. Expected {0}, got {1}.", version, read->version));
  // Stays set until Save has run; the saves of single items don't clear it.
  SettingsIncompatible = true;
  read->version = version;  // the next save keeps the other one's beside it
  read->controllerAssignments.reset();
  for (PlexinSettings::Texts* texts : {&read->knownActionIdsDict, &read->calibrationMapDict, &read->controllerMapDict,
                                       &read->inputBehaviorDict, &read->controllerExtensionDict})
    *texts = {};
  // This counts as read although everything was emptied, so the defaults in the live objects meet
  // empty dictionaries.
  return true;
}

void UserDataStore_Json::WriteFile() {
  // Somebody else has signed in meanwhile: what he has stored goes before what was changed without him. Who signs in for the
  // first time only gets another name for his folder.
  const bool isRenamed = path && !std::filesystem::exists(std::filesystem::path(*path).parent_path());
  // Taking over the new path makes the comparison below come out equal, so the settings in memory
  // are saved and not replaced.
  if (isRenamed) path = settings->FilePath();
  // If something is stored at the new place, it is loaded into the live objects and nothing is
  // written. If not, ReadFile has left the settings alone, and they are saved there.
  if (settings->FilePath() != path && ReadFile()) return LoadAll();
  settings->Save();
}

const std::string& UserDataStore_Json::ActionIds() {
  // The list is made once and kept, so actions added to the configuration later in the run
  // wouldn't appear in it.
  if (!actionIds.empty()) return actionIds;
  std::vector<std::string> ids;
  for (const InputAction& action : Inputs()->config->actions) ids.push_back(std::to_string(action.id));
  return actionIds = Join(ids, ",");
}

// Saving

void UserDataStore_Json::StoreMap(const Player& player, const ControllerMap& map) {
  const std::string key = MapKey(player, map.controller, map.categoryId, map.layoutId);
  if (key.empty()) return;
  settings->controllerMapDict[key] = map.ToText();
  // Has to go under the same key as the map. Without it, loading couldn't tell an action that is
  // new from one whose binding the player removed.
  settings->knownActionIdsDict[key] = ActionIds();
}

void UserDataStore_Json::StoreMaps(const Player& player, const Controller& controller) {
  for (const Ref<ControllerMap>& map : player.maps) {
    // A player can have maps for several controllers, and this call is about one of them.
    if (map->controller == controller.identity && IsAssignable(*map)) StoreMap(player, *map);
  }
  if (!controllerExtensionStore) return;
  if (const auto extension = controllerExtensionStore->GetControllerExtension(player.id, controller.identity))
    StoreExtension(player, *extension);
}

void UserDataStore_Json::StoreExtension(const Player& player, const Extensions::ControllerExtension& extension) {
  // The extension carries the controller's number in this run, which may differ in the next. The
  // key needs the lasting identity, so a controller that can't be found has its extension left
  // out.
  const auto controller = Inputs()->GetController(extension.controllerType, extension.controllerId);
  if (controller) settings->controllerExtensionDict[ExtensionKey(player, controller->identity)] = WriteText(extension);
}

void UserDataStore_Json::StoreCalibration(const Controller& controller) {
  // Calibration belongs to the kind and not to a player: with two pads of one kind connected, the
  // one stored last decides for both.
  settings->calibrationMapDict[KindKey(controller.identity)] = controller.calibration.ToText();
}

void UserDataStore_Json::StorePlayer(const Player& player) {
  for (const InputBehavior& behavior : player.behaviors)
    settings->inputBehaviorDict[BehaviorKey(player, behavior.id)] = behavior.ToText();
  for (const Ref<ControllerMap>& map : player.maps) {
    if (IsAssignable(*map)) StoreMap(player, *map);
  }
  if (!controllerExtensionStore) return;
  const auto extensions = controllerExtensionStore->GetAllControllerExtensions(player.id);
  if (!extensions) return;
  for (const auto& extension : *extensions) {
    if (extension) StoreExtension(player, *extension);
  }
}

void UserDataStore_Json::Save() {
  if (!CanSave()) return;
  for (const Ref<Player>& player : Inputs()->AllPlayers()) StorePlayer(*player);
  for (const Ref<Controller>& joystick : PlexinExtensions::ValidJoysticks(Inputs()->controllers()))
    StoreCalibration(*joystick);
  if (KeepsAssignments()) SaveControllerAssignments();
  // Comes after all the stores, so that one write takes in everything gathered above.
  WriteFile();
  SettingsIncompatible = false;
}

void UserDataStore_Json::SaveControllerData(int playerId, ControllerType controllerType, int controllerId) {
  if (!CanSave()) return;
  const auto player = Inputs()->GetPlayer(playerId);
  const auto controller = Inputs()->GetController(controllerType, controllerId);
  if (player && controller && player->Holds(controller)) StoreMaps(*player, *controller);
  // The shorter overload adds the calibration and writes the file, so the maps have to be in the
  // dictionaries before it is called.
  SaveControllerData(controllerType, controllerId);
}

void UserDataStore_Json::SaveControllerData(ControllerType controllerType, int controllerId) {
  if (!CanSave()) return;
  const auto controller = Inputs()->GetController(controllerType, controllerId);
  if (controller && controllerType == ControllerType::Joystick) StoreCalibration(*controller);
  WriteFile();
}

void UserDataStore_Json::SavePlayerData(int playerId) {
  if (!CanSave()) return;
  if (const auto player = Inputs()->GetPlayer(playerId)) StorePlayer(*player);
  WriteFile();
}

void UserDataStore_Json::SaveInputBehavior(int playerId, int behaviorId) {
  if (!CanSave()) return;
  const auto player = Inputs()->GetPlayer(playerId);
  if (!player) return;
  const auto found = std::ranges::find(player->behaviors, behaviorId, &InputBehavior::id);
  // An unknown behaviour ends here without touching the file.
  if (found == player->behaviors.end()) return;
  settings->inputBehaviorDict[BehaviorKey(*player, behaviorId)] = found->ToText();
  WriteFile();
}

void UserDataStore_Json::SaveControllerMap(int playerId, const Ref<ControllerMap>& map) {
  const auto player = Inputs()->GetPlayer(playerId);
  // Changes the dictionaries in memory and leaves the file alone; the next WriteFile that saves
  // takes the map along.
  if (player && map) StoreMap(*player, *map);
}

// Loading

Ref<ControllerMap> UserDataStore_Json::LoadControllerMap(int playerId, const ControllerId& controller, int categoryId,
                                                         int layoutId) {
  const auto player = Inputs()->GetPlayer(playerId);
  if (!player) return nullptr;
  const std::string key = MapKey(*player, controller, categoryId, layoutId);
  const std::string& text = TextOf(settings->controllerMapDict, key);
  const auto map = text.empty() ? nullptr : ControllerMap::FromText(controller.controllerType, text);
  if (!map) return nullptr;
  // What the caller asked for replaces whatever identity and ids the text brought, so the map fits
  // the controller of this run.
  map->controller = controller;
  map->categoryId = categoryId;
  map->layoutId = layoutId;
  // Tries the key versions 2, 1 and 0 and stops at the first list found, since the newest one
  // tells best what the player had. With no list at all, the map stays as it was saved.
  for (int keys = latestKeys; keys >= 0; --keys) {
    const std::string* known = settings->knownActionIdsDict.Find(MapKey(*player, controller, categoryId, layoutId, keys));
    if (known == nullptr) continue;
    AddNewActions(*map, *known);
    break;
  }
  return map;
}

// Actions that came into the game since the map was saved get their default bindings. A binding that the player has
// removed stays removed.
void UserDataStore_Json::AddNewActions(ControllerMap& map, const std::string& known) {
  std::set<int32_t> knownIds;
  for (const std::string_view piece : Split(known, ",")) {
    if (const auto id = ParseInt(piece)) knownIds.insert(*id);
  }
  const auto controller = Inputs()->FindController(map.controller);
  // An empty list would make every action look new and add all defaults on top of the player's own
  // bindings.
  if (knownIds.empty() || !controller) return;
  const auto defaults = Inputs()->MakeDefaultMap(*controller, map.categoryId, map.layoutId);
  if (!defaults) return;
  for (const Binding& binding : defaults->bindings) {
    // With "0,1,2" known, a default binding for action 77 is added, while one for action 2 isn't,
    // even if the saved map lacks it.
    if (!knownIds.contains(binding.actionId)) map.Create(binding);
  }
}

// Only maps of the layouts in force: another one's would bind everything twice. It is loaded when it takes its turn.
void UserDataStore_Json::LoadController(Player& player, const Controller& controller) {
  // Works on a copy because AddMap may change player.maps during the loop.
  for (const Ref<ControllerMap>& present : List<Ref<ControllerMap>>(player.maps)) {
    if (!(present->controller == controller.identity) || !IsAssignable(*present)) continue;
    // Without a saved map, the present one stays in place.
    if (const auto map = LoadControllerMap(player.id, controller.identity, present->categoryId, present->layoutId))
      player.AddMap(map);
  }
  const std::string& text = TextOf(settings->controllerExtensionDict, ExtensionKey(player, controller.identity));
  const auto extension = MakeRef<Extensions::ControllerExtension>();
  if (text.empty() || !controllerExtensionStore || !ReadText(text, *extension)) return;
  extension->controllerId = controller.id();  // which it has in this run
  controllerExtensionStore->SetControllerExtension(player.id, controller.identity, extension);
}

void UserDataStore_Json::LoadCalibration(Controller& controller) const {
  // An absent calibration reaches ImportText as an empty text, whereas LoadBehavior skips the
  // import in that case.
  controller.calibration.ImportText(TextOf(settings->calibrationMapDict, KindKey(controller.identity)));
}

void UserDataStore_Json::LoadBehavior(const Player& player, InputBehavior& behavior) const {
  const std::string& text = TextOf(settings->inputBehaviorDict, BehaviorKey(player, behavior.id));
  if (!text.empty()) behavior.ImportText(text);
}

void UserDataStore_Json::LoadPlayer(Player& player) {
  for (InputBehavior& behavior : player.behaviors) LoadBehavior(player, behavior);
  // Keyboard and mouse are loaded whether or not the player holds them now, unlike the joysticks
  // below.
  for (const ControllerType type : {ControllerType::Keyboard, ControllerType::Mouse}) {
    if (const auto controller = Inputs()->GetController(type, 0)) LoadController(player, *controller);
  }
  for (const Ref<Controller>& joystick : PlexinExtensions::ValidJoysticks(player.controllers()))
    LoadController(player, *joystick);
  // Comes last, so that the layouts are applied to the loaded maps and not to those they replace.
  player.ApplyLayouts();
}

void UserDataStore_Json::LoadAll() {
  // Has to come first: LoadPlayer goes through the joysticks that a player holds, and their
  // duplicate indexes depend on who holds which.
  if (KeepsAssignments()) LoadControllerAssignmentsNow();
  for (const Ref<Player>& player : Inputs()->AllPlayers()) LoadPlayer(*player);
  for (const Ref<Controller>& joystick : PlexinExtensions::ValidJoysticks(Inputs()->controllers()))
    LoadCalibration(*joystick);
}

void UserDataStore_Json::Load() {
  if (!CanLoad()) return;
  // The result doesn't matter here: without a file, LoadAll works from the settings in memory.
  ReadFile();
  LoadAll();
}

void UserDataStore_Json::LoadControllerData(int playerId, ControllerType controllerType, int controllerId) {
  if (!CanLoad()) return;
  const auto player = Inputs()->GetPlayer(playerId);
  const auto controller = Inputs()->GetController(controllerType, controllerId);
  // Saving asks that the player holds the controller, but loading doesn't. The texts come from
  // memory, without reading the file again.
  if (player && controller) {
    LoadController(*player, *controller);
    player->ApplyLayouts();
  }
  LoadControllerData(controllerType, controllerId);
}

void UserDataStore_Json::LoadControllerData(ControllerType controllerType, int controllerId) {
  if (!CanLoad()) return;
  const auto controller = Inputs()->GetController(controllerType, controllerId);
  if (controller && controllerType == ControllerType::Joystick) LoadCalibration(*controller);
}

void UserDataStore_Json::LoadPlayerData(int playerId) {
  if (!CanLoad()) return;
  if (const auto player = Inputs()->GetPlayer(playerId)) LoadPlayer(*player);
}

void UserDataStore_Json::LoadInputBehavior(int playerId, int behaviorId) {
  if (!CanLoad()) return;
  const auto player = Inputs()->GetPlayer(playerId);
  if (!player) return;
  const auto found = std::ranges::find(player->behaviors, behaviorId, &InputBehavior::id);
  if (found != player->behaviors.end()) LoadBehavior(*player, *found);
}

// What the package tells

void UserDataStore_Json::OnInitialize() {
  if (loadDataOnStart) Load();
  // With no joystick present, saving now would replace the stored joystick assignments with none.
  // They are left for the first joystick that connects.
  if (!KeepsAssignments() || PlexinExtensions::ValidJoystickCount(Inputs()->controllers()) == 0) return;
  // Keeps OnControllerConnected from starting the deferred load later in the run.
  wasJoystickEverDetected = true;
  SaveControllerAssignments();
}

void UserDataStore_Json::OnControllerConnected(const ControllerArgs& args) {
  if (!isEnabled || args.controllerType != ControllerType::Joystick) return;
  const auto joystick = Inputs()->GetController(args.controllerType, args.controllerId);
  if (!joystick) return;
  for (const Ref<Player>& player : Inputs()->AllPlayers()) {
    if (!player->Holds(joystick)) continue;
    LoadController(*player, *joystick);
    player->ApplyLayouts();
  }
  LoadCalibration(*joystick);
  // The first joystick of a run that began without any: the assignments loaded at the start had no
  // joystick to apply to.
  if (loadDataOnStart && loadJoystickAssignments && !wasJoystickEverDetected)
    StartCoroutine(LoadJoystickAssignmentsDeferred());
  // While a deferred load is pending, saving would overwrite the assignments that it is about to
  // read.
  if (loadJoystickAssignments && !deferredJoystickAssignmentLoadPending) SaveControllerAssignments();
  wasJoystickEverDetected = true;
}

void UserDataStore_Json::OnControllerPreDisconnect(const ControllerArgs& args) {
  if (!isEnabled || args.controllerType != ControllerType::Joystick) return;
  const auto joystick = Inputs()->GetController(args.controllerType, args.controllerId);
  if (!joystick) return;
  for (const Ref<Player>& player : Inputs()->AllPlayers()) {
    // Has to happen before the disconnect, while the package still finds the joystick and the
    // player still holds it. The maps stay in memory, from where OnControllerConnected loads them
    // if it comes back.
    if (player->Holds(joystick)) StoreMaps(*player, *joystick);
  }
  StoreCalibration(*joystick);
}

void UserDataStore_Json::OnControllerDisconnected(const ControllerArgs&) {
  // By now the joystick is gone, so what is saved is who holds the remaining controllers.
  if (isEnabled && KeepsAssignments()) SaveControllerAssignments();
}

}  // namespace zarn::Plexin::Data

/*
 * Owns the players and the connected controllers, and drives the input of a frame. Update reads
 * the controllers first, then lets the players work out their actions, and only after that raises
 * events and runs the mappers. Assign and Unassign move controllers between players, with the
 * system player as the holder of what is left over. Connect and Disconnect keep a fixed order
 * between the lists, the store and the listeners, so that each of these finds a known state.
 */
#include "engine/input/package.h"

#include <algorithm>

#include "engine/core/frame_time.h"
#include "engine/core/log.h"
#include "engine/core/type.h"
#include "engine/input/mapper.h"
#include "engine/input/standard_elements.h"

namespace zarn::Plexin {
namespace {

Ptr<Package>& Current() {
  static Ptr<Package> current;
  return current;
}

ControllerArgs ArgsOf(const Controller& controller) { return {controller.name, controller.id(), controller.type()}; }

}  // namespace

// The players have to exist before the fixed devices, which are assigned at once. The keyboard
// goes before the mouse because keyboard() and mouse() take the entries 0 and 1 of the connected
// list.
Package::Package(Ref<InputConfig> configuration) : config(std::move(configuration)) {
  for (const PlayerSetup& setup : config->players) gamePlayers.push_back(Ref<Player>(new Player(setup, *this)));
  systemPlayer = Ref<Player>(new Player(config->system, *this));
  AddFixed(ControllerType::Keyboard, "Keyboard", KeyboardElements());
  AddFixed(ControllerType::Mouse, "Mouse", MouseElements());
  // Unscaled time keeps input and the mappers' time-outs running when the game's clock is slowed
  // or halted.
  hook = MainLoop::AddHook(FramePhase::Input, 100, [this] { Update(FrameTime::unscaledTime); });
  Current() = this;
}

Package::~Package() = default;

Ptr<Package> Package::Instance() { return Current(); }

// Unlike Connect, this draws no id from nextId and tells neither the store nor listeners. The
// first player gets the device whatever autoAssignJoysticks says.
Ref<Controller> Package::AddFixed(ControllerType type, std::string name, List<Element> elements) {
  const auto controller = MakeRef<Controller>();
  controller->identity.controllerType = type;
  controller->identity.hardwareIdentifier = controller->hardwareName = controller->name = std::move(name);
  controller->elements = std::move(elements);
  controller->isConnected = true;
  connected.push_back(controller);
  Assign(gamePlayers.empty() ? systemPlayer : gamePlayers[0], controller);
  return controller;
}

List<Ref<Player>> Package::AllPlayers() const {
  List<Ref<Player>> all = gamePlayers;
  all.push_back(systemPlayer);
  return all;
}

// Game players are searched first, then the system player, which has an id of its own from the
// configuration.
Ref<Player> Package::GetPlayer(int id) const {
  const auto found = std::ranges::find(gamePlayers, id, [](const Ref<Player>& player) { return player->id; });
  if (found != gamePlayers.end()) return *found;
  return systemPlayer->id == id ? systemPlayer : nullptr;
}

Ref<Controller> Package::GetController(ControllerType type, int id) const {
  for (const Ref<Controller>& controller : connected) {
    if (controller->type() == type && controller->id() == id) return controller;
  }
  return nullptr;
}

Ref<Controller> Package::FindController(const ControllerId& identity) const {
  const Ref<Controller> found = GetController(identity.controllerType, identity.controllerId);
  // Type and id find the candidate, but the whole identity has to match, or the result is null.
  return found && found->identity == identity ? found : nullptr;
}

// The system player gives the controller up in either case, as it holds what nobody else does.
// With takeFromOthers off, the other game players keep it and share it.
void Package::Assign(const Ref<Player>& player, const Ref<Controller>& controller, bool takeFromOthers) {
  if (!player || !controller) return;
  for (const Ref<Player>& other : AllPlayers()) {
    if (!(other == player) && (takeFromOthers || other == systemPlayer)) other->Drop(controller);
  }
  // Taking it twice would list it twice and load its default maps over the present ones.
  if (!player->Holds(controller)) player->Take(controller);
}

// Does nothing if the player didn't hold the controller. One that nobody holds afterwards falls to
// the system player, unless it is disconnected. Taken from the system player itself, it comes
// straight back with its maps loaded anew.
void Package::Unassign(const Ref<Player>& player, const Ref<Controller>& controller) {
  if (!player || !player->Drop(controller)) return;
  const List<Ref<Player>> all = AllPlayers();
  const bool isHeld = std::ranges::any_of(all, [&](const Ref<Player>& other) { return other->Holds(controller); });
  if (!isHeld && controller->isConnected) systemPlayer->Take(controller);
}

void Package::AssignFreeJoysticks() {
  if (gamePlayers.empty()) return;
  // Walks over a copy, because Assign removes the controller from the system player's own list.
  for (const Ref<Controller>& controller : List<Ref<Controller>>(systemPlayer->controllers())) {
    if (controller->type() == ControllerType::Joystick) Assign(gamePlayers[0], controller);
  }
}

void Package::Connect(const Ref<Controller>& controller) {
  // Ids count up from 1 and aren't given out again, so a device that comes back gets a new one.
  controller->identity.controllerId = nextId++;
  controller->isConnected = true;
  connected.push_back(controller);
  const bool isFree = !config->autoAssignJoysticks || gamePlayers.empty();
  // The player loads its maps here, so the store and the listeners below find them in place.
  Assign(isFree ? systemPlayer : gamePlayers[0], controller);
  const ControllerArgs args = ArgsOf(*controller);
  if (store) store->OnControllerConnected(args);
  ControllerConnected.Raise(args);
}

void Package::Disconnect(const Ref<Controller>& controller) {
  // A second call for the same controller ends here and raises nothing.
  if (!connected.Contains(controller)) return;
  const ControllerArgs args = ArgsOf(*controller);
  // The controller still has its holders and maps during this call and the event after it.
  // Dropping it below removes the maps, so whatever needs them has to act now.
  if (store) store->OnControllerPreDisconnect(args);
  ControllerPreDisconnect.Raise(args);
  controller->vibrate = nullptr;
  controller->isConnected = false;
  connected.Remove(controller);
  for (const Ref<Player>& player : AllPlayers()) player->Drop(controller);
  if (lastActive == controller) lastActive = nullptr;
  if (store) store->OnControllerDisconnected(args);
  ControllerDisconnected.Raise(args);
}

Ref<Controller> Package::CreateCustomController(const std::string& name, const List<Element>& elements) {
  const auto controller = MakeRef<Controller>();
  controller->identity.controllerType = ControllerType::Custom;
  controller->identity.hardwareIdentifier = controller->hardwareName = controller->name = name;
  controller->elements = elements;
  Connect(controller);
  return controller;
}

void Package::SetStore(Ptr<IUserDataStore> newStore) {
  store = newStore;
  // The store is set before it is initialized, so calls it makes back into the package already
  // find it.
  if (store) store->OnInitialize();
}

void Package::ReleaseAll() {
  for (const Ref<Controller>& controller : connected) controller->ReleaseAll();
}

// Builds a fresh map from the configuration and assigns it to nobody; the caller does that.
Ref<ControllerMap> Package::MakeDefaultMap(const Controller& controller, int category, int layout) const {
  const DefaultMap* wanted = config->FindDefaultMap(controller.identity, category, layout);
  if (wanted == nullptr) return nullptr;
  const auto map = MakeRef<ControllerMap>();
  map->controller = controller.identity;
  map->controllerType = controller.type();
  map->categoryId = category;
  map->layoutId = layout;
  for (const DefaultMap::Entry& entry : wanted->bindings) {
    const Element* element = controller.FindElement(entry.element);
    if (element == nullptr && controller.type() == ControllerType::Keyboard) {
      // A keyboard's entries may also use the enumerator: LeftShift parses to 304, which is the id
      // of the element.
      const auto key = ParseEnum<KeyCode>(entry.element);
      if (key) element = controller.FindElement(static_cast<int>(*key));
    }
    if (element == nullptr) {
      Log(LogLevel::Warning, "Plexin", controller.name + " has no element " + entry.element);
      // An unknown element costs its own binding; the rest of the map is still built.
      continue;
    }
    Binding binding;
    binding.actionId = config->FindAction(entry.action)->id;
    binding.elementId = element->id;
    binding.elementName = element->NameOf(entry.range);
    binding.elementType = element->type;
    binding.axisRange = entry.range;
    binding.axisContribution = entry.contribution;
    binding.modifierKeys = entry.modifiers;
    binding.invert = entry.invert;
    if (controller.type() == ControllerType::Keyboard) binding.keyCode = static_cast<KeyCode>(element->id);
    map->Create(std::move(binding));
  }
  return map;
}

void Package::Update(double seconds) {
  now = seconds;
  for (const Ref<Controller>& controller : connected) {
    controller->Update(now);
    // The first controller in the list that is active in this frame wins. With keyboard and mouse
    // both active it is the keyboard, since the mouse then finds a last active one with the
    // current time.
    if (controller->lastActive == now && !(lastActive && lastActive->lastActive == now)) lastActive = controller;
  }
  const List<Ref<Player>> all = AllPlayers();
  for (const Ref<Player>& player : all) player->Update();
  // Everything is in place before anybody hears of it.
  for (const Ref<Player>& player : all) player->UpdateLastActive(now);
  // Handlers run after all players are updated, so one that asks another player gets this frame's
  // values.
  for (const Ref<Player>& player : all) player->RaiseButtons();
  // A copy, because a mapper that stops erases itself from the list during its Update.
  for (const Ptr<Mapper>& mapper : std::vector(mappers)) {
    if (mapper) mapper->Update(now);
  }
}

}  // namespace zarn::Plexin

#pragma once

#include "engine/core/main_loop.h"
#include "engine/input/player.h"

namespace zarn::Plexin {

class Mapper;

// The input of the game: players, controllers and what they do. It reads what the devices have reported once in a frame,
// before everything else; until the next one nothing changes.
class Package : public Object {
 public:
  explicit Package(Ref<InputConfig> config);
  ~Package() override;
  static Ptr<Package> Instance();

  const Ref<InputConfig> config;
  PROPERTY double time() const { return now; }  // in seconds, whatever the game's clock does

  // All but the system, which holds what nobody else does.
  PROPERTY const List<Ref<Player>>& players() const { return gamePlayers; }
  PROPERTY Ref<Player> system() const { return systemPlayer; }
  List<Ref<Player>> AllPlayers() const;  // the system last
  Ref<Player> GetPlayer(int id) const;   // null when there is none

  // Those that are connected: keyboard and mouse first.
  PROPERTY const List<Ref<Controller>>& controllers() const { return connected; }
  PROPERTY Ref<Controller> keyboard() const { return connected[0]; }
  PROPERTY Ref<Controller> mouse() const { return connected[1]; }
  Ref<Controller> GetController(ControllerType type, int id) const;
  Ref<Controller> FindController(const ControllerId& identity) const;
  PROPERTY Ref<Controller> lastActiveController() const { return lastActive; }  // over all players

  // Without `takeFromOthers` several players share it.
  void Assign(const Ref<Player>& player, const Ref<Controller>& controller, bool takeFromOthers = true);
  void Unassign(const Ref<Player>& player, const Ref<Controller>& controller);
  void AssignFreeJoysticks();

  // A new device gets an id and goes to the first player. Listeners and the store come after that.
  HIDDEN void Connect(const Ref<Controller>& controller);
  // It is whole until PreDisconnect is over; then nobody holds it any more.
  HIDDEN void Disconnect(const Ref<Controller>& controller);
  // A device of buttons and axes that somebody else moves: a touch screen's.
  Ref<Controller> CreateCustomController(const std::string& name, const List<Element>& elements);

  Event<ControllerArgs> ControllerConnected, ControllerPreDisconnect, ControllerDisconnected;

  // What players have changed is kept there.
  void SetStore(Ptr<IUserDataStore> newStore);
  HIDDEN Ptr<IUserDataStore> GetStore() const { return store; }

  // The program isn't in front any more: nothing is held.
  void ReleaseAll();

  Ref<ControllerMap> MakeDefaultMap(const Controller& controller, int category, int layout) const;  // null: there is none
  HIDDEN void Update(double seconds);

 private:
  friend Player;
  friend Mapper;

  Ref<Controller> AddFixed(ControllerType type, std::string name, List<Element> elements);

  List<Ref<Player>> gamePlayers;
  Ref<Player> systemPlayer;
  List<Ref<Controller>> connected;
  Ref<Controller> lastActive;
  int nextId = 1;
  double now = 0;
  Ptr<IUserDataStore> store;
  std::vector<Ptr<Mapper>> mappers;  // that listen
  MainLoop::Hook hook;
};

}  // namespace zarn::Plexin

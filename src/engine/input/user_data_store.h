/*
 * Declares the calls for saving and loading what players have set, for everything at once or for
 * one player, controller, behavior or map. The calls for a map hand the data over; the other saves
 * and loads pass ids at most, so an implementation has to find the data itself.
 */
#pragma once

#include "engine/input/binding.h"

namespace zarn::Plexin {

// Plain values rather than a reference to the controller, so they remain usable after it has gone.
struct ControllerArgs {
  std::string name;
  int controllerId = 0;
  ControllerType controllerType = ControllerType::Joystick;
};

// Keeps what players have changed. The package calls it, and whoever changes something.
struct IUserDataStore {
  virtual void Save() = 0;
  virtual void SaveControllerData(int playerId, ControllerType controllerType, int controllerId) = 0;
  virtual void SaveControllerData(ControllerType controllerType, int controllerId) = 0;
  virtual void SavePlayerData(int playerId) = 0;
  virtual void SaveInputBehavior(int playerId, int behaviorId) = 0;
  virtual void Load() = 0;
  virtual void LoadControllerData(int playerId, ControllerType controllerType, int controllerId) = 0;
  virtual void LoadControllerData(ControllerType controllerType, int controllerId) = 0;
  virtual void LoadPlayerData(int playerId) = 0;
  virtual void LoadInputBehavior(int playerId, int behaviorId) = 0;
  virtual void SaveControllerMap(int playerId, const Ref<ControllerMap>& map) = 0;
  virtual Ref<ControllerMap> LoadControllerMap(int playerId, const ControllerId& controller, int categoryId,
                                               int layoutId) = 0;

  virtual bool AreSettingsIncompatible() const { return false; }  // what was kept is of another version, and lost

  virtual void OnInitialize() = 0;
  virtual void OnControllerConnected(const ControllerArgs& args) = 0;
  virtual void OnControllerPreDisconnect(const ControllerArgs& args) = 0;
  virtual void OnControllerDisconnected(const ControllerArgs& args) = 0;

 protected:
  // Protected, so outside code can't delete a store through this interface; its owner does so by
  // its own type.
  virtual ~IUserDataStore() = default;
};

}  // namespace zarn::Plexin

#pragma once

#include "app/input/controller_extension.h"
#include "engine/assets/basic_assets.h"
#include "engine/core/ordered_map.h"

namespace zarn {

struct ActionExtensionEntry {
  int32_t actionId = 0;
  bool combined = false;
};

// What a kind of controller, or one model of joysticks, begins with.
class ControllerExtensionConfig : public DataAsset {
 public:
  Plexin::ControllerType controllerType = Plexin::ControllerType::Keyboard;
  Plexin::Guid joystickMap;  // the model; empty: all others
  int32_t assistActionId = -1;
  List<ActionExtensionEntry> actionExtensionEntryList;

  PROPERTY Plexin::ControllerType ControllerType() const { return controllerType; }
  PROPERTY const Plexin::Guid& Guid() const { return joystickMap; }
  PROPERTY int32_t AssistActionId() const { return assistActionId; }
  PROPERTY const List<ActionExtensionEntry>& ActionExtensionEntryList() const { return actionExtensionEntryList; }
};

// The extensions of all players, and those that they begin with.
class ControllerExtensionStore : public Component, public Plexin::Data::IControllerExtensionStore {
 public:
  using ControllerExtension = Plexin::Extensions::ControllerExtension;

  List<Ref<ControllerExtensionConfig>> configs;

  HIDDEN void Awake() override;
  Ref<ControllerExtension> GetControllerExtension(int32_t playerId, const Plexin::ControllerId& controller,
                                                  bool createIfNotFound = false) override;
  void SetControllerExtension(int32_t playerId, const Plexin::ControllerId& controller,
                              Ref<ControllerExtension> extension) override;
  std::optional<List<Ref<ControllerExtension>>> GetAllControllerExtensions(int32_t playerId) const override;
  Ref<ControllerExtension> GetDefaultControllerExtension(const Plexin::ControllerId& controller) const;  // null: none
  void LoadDefaultControllerExtension(int32_t playerId, const Plexin::ControllerId& controller);

 private:
  List<Ref<ControllerExtension>> defaults;  // of each kind, and of each model of joysticks
  OrderedMap<int32_t, OrderedMap<Plexin::ControllerId, Ref<ControllerExtension>>> playerControllerExtensionMap;
};

}  // namespace zarn

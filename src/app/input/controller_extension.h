#pragma once

#include <optional>

#include "engine/core/pointers.h"
#include "engine/input/element.h"

namespace zarn::Plexin::Extensions {

struct ActionExtension {
  int32_t actionId = 0;
  bool combined = false;
};

// What the game adds to a player's controller. In combo mode some actions stand on the same button: the
// combined one counts while the assist button is held, the other one while it isn't.
class ControllerExtension : public Object {
 public:
  ControllerType controllerType = ControllerType::Keyboard;
  int32_t controllerId = 0;
  Guid hardwareTypeGuid;
  bool comboMode = false;
  List<ActionExtension> actionExtensionList;
  int32_t assistActionId = 0;  // -1: none

  bool IsCombinable(int32_t actionId) const;
  bool GetCombined(int32_t actionId) const;
  void SetCombined(int32_t actionId, bool combined);  // only of those that are combinable
};

}  // namespace zarn::Plexin::Extensions

namespace zarn::Plexin::Data {

class IControllerExtensionStore {
 public:
  virtual ~IControllerExtensionStore() = default;

  // Without `createIfNotFound` it may be one that many share: only to be read. Null when there is none.
  virtual Ref<Extensions::ControllerExtension> GetControllerExtension(int32_t playerId, const ControllerId& controller,
                                                                      bool createIfNotFound = false) = 0;
  virtual void SetControllerExtension(int32_t playerId, const ControllerId& controller,
                                      Ref<Extensions::ControllerExtension> extension) = 0;
  // Nothing for a player that was never asked for.
  virtual std::optional<List<Ref<Extensions::ControllerExtension>>> GetAllControllerExtensions(int32_t playerId) const = 0;
};

}  // namespace zarn::Plexin::Data

/*
 * Finds the extension for a player's controller: the player's own if one is stored, else a default
 * shared by all players. The defaults are built from the configs in Awake, so before that there is
 * nothing to fall back on. A player's own extension starts as a copy of the default, which keeps
 * later changes to it out of the shared one.
 */
#include "app/input/controller_extension_store.h"

namespace zarn {

using Plexin::ControllerId;
using Plexin::Extensions::ControllerExtension;

void ControllerExtensionStore::Awake() {
  for (const Ref<ControllerExtensionConfig>& config : configs) {
    const auto extension = MakeRef<ControllerExtension>();
    extension->controllerType = config->controllerType;
    extension->hardwareTypeGuid = config->joystickMap;
    extension->assistActionId = config->assistActionId;
    for (const ActionExtensionEntry& entry : config->actionExtensionEntryList) {
      extension->actionExtensionList.push_back({entry.actionId, entry.combined});
    }
    defaults.push_back(extension);
  }
}

Ref<ControllerExtension> ControllerExtensionStore::GetDefaultControllerExtension(const ControllerId& controller) const {
  Ref<ControllerExtension> general;
  for (const Ref<ControllerExtension>& one : defaults) {
    if (one->controllerType != controller.controllerType) continue;
    // An exact model wins wherever it stands in the list. An entry with an empty guid is only
    // remembered, as a better match may still follow.
    if (one->hardwareTypeGuid == controller.hardwareTypeGuid) return one;
    if (one->hardwareTypeGuid.IsEmpty()) general = one;
  }
  return general;
}

Ref<ControllerExtension> ControllerExtensionStore::GetControllerExtension(int32_t playerId, const ControllerId& controller,
                                                                          bool createIfNotFound) {
  // This adds an empty map for a new player even when the call only reads, so
  // GetAllControllerExtensions then gives an empty list for that player, not nullopt.
  auto& extensions = playerControllerExtensionMap[playerId];
  if (const Ref<ControllerExtension>* own = extensions.Find(controller)) return *own;
  const Ref<ControllerExtension> shared = GetDefaultControllerExtension(controller);
  if (!createIfNotFound || !shared) return shared;
  const auto made = MakeRef<ControllerExtension>(*shared);
  made->controllerType = controller.controllerType;
  made->controllerId = controller.controllerId;
  made->hardwareTypeGuid = controller.hardwareTypeGuid;
  extensions[controller] = made;
  return made;
}

void ControllerExtensionStore::SetControllerExtension(int32_t playerId, const ControllerId& controller,
                                                      Ref<ControllerExtension> extension) {
  playerControllerExtensionMap[playerId][controller] = std::move(extension);
}

std::optional<List<Ref<ControllerExtension>>> ControllerExtensionStore::GetAllControllerExtensions(int32_t playerId) const {
  const auto* extensions = playerControllerExtensionMap.Find(playerId);
  if (extensions == nullptr) return std::nullopt;
  List<Ref<ControllerExtension>> all;
  for (const auto& [controller, extension] : *extensions) all.push_back(extension);
  return all;
}

void ControllerExtensionStore::LoadDefaultControllerExtension(int32_t playerId, const ControllerId& controller) {
  auto* extensions = playerControllerExtensionMap.Find(playerId);
  if (extensions == nullptr) return;
  // The player's own has to go first, or the call below would find it and return it unchanged.
  // Without a fitting default the player is left with none.
  extensions->erase(controller);
  GetControllerExtension(playerId, controller, true);
}

}  // namespace zarn

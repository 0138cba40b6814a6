/*
 * Declares the stored form of the players' input changes and the component that keeps it up to
 * date. The component is registered with the input package as its store, and from then on reacts
 * to initialization and to joysticks coming and going. All saving and loading passes through one
 * PlexinSettings object in memory, with the path of its file kept beside it. Several calls change
 * that object alone, so memory can be ahead of the file.
 */
#pragma once

#include "app/input/controller_extension.h"
#include "engine/core/ordered_map.h"
#include "engine/core/routine.h"
#include "engine/input/package.h"
#include "engine/scene/component.h"
#include "host/settings/settings_base.h"

namespace zarn::Plexin::Data {

// What players have changed, by names that tell what each text belongs to. The package makes the texts.
class PlexinSettings : public SettingsPersistence {
 public:
  using Texts = OrderedMap<std::string, std::string>;

  uint32_t version = 0;
  // None means that no assignments have been stored, or that they were dropped because of another
  // version.
  std::optional<std::string> controllerAssignments;
  // Shares its keys with controllerMapDict, so the two have to be written together.
  Texts knownActionIdsDict;  // all actions that there were when a map was saved
  // Keyed by the kind of controller without a player, unlike the other dictionaries.
  Texts calibrationMapDict;
  Texts controllerMapDict;
  Texts inputBehaviorDict;
  Texts controllerExtensionDict;
};

// Keeps what players have changed from one run to the next: maps, calibrations, behaviours, extensions, and who holds
// which controller.
class UserDataStore_Json : public Component, public IUserDataStore {
 public:
  // Who held what.
  struct ControllerAssignmentSaveInfo {
    struct JoystickInfo {
      // Tells apart two joysticks of one model, which hardwareIdentifier may not.
      Guid instanceGuid;
      std::string hardwareIdentifier;
      int32_t id = 0;  // of its controller then
    };
    struct PlayerInfo {
      int32_t id = 0;
      bool hasKeyboard = false, hasMouse = false;
      List<JoystickInfo> joysticks;
    };
    List<PlayerInfo> players;

    HIDDEN const PlayerInfo* Find(int32_t playerId) const;  // null: nothing is known of that one
  };

  uint32_t version = 1;  // what was stored by another one isn't read
  bool isEnabled = true;
  // Also decides whether the first joystick to connect later brings its stored assignments back.
  bool loadDataOnStart = true;
  // Any one of these being on makes assignments as a whole be saved and loaded at the start.
  bool loadJoystickAssignments = true, loadKeyboardAssignments = true, loadMouseAssignments = true;
  // Optional: while it is null, extensions are neither collected nor handed back, and those
  // already in the settings stay there.
  Ptr<IControllerExtensionStore> controllerExtensionStore;
  // ReadFile sets it after emptying settings of another version, and Save clears it.
  UNSAVED bool SettingsIncompatible = false;

  PROPERTY bool IsEnabled() const { return isEnabled; }
  void SetIsEnabled(bool isOn) { isEnabled = isOn; }
  PROPERTY bool LoadDataOnStart() const { return loadDataOnStart; }
  void SetLoadDataOnStart(bool isOn) { loadDataOnStart = isOn; }
  PROPERTY bool LoadJoystickAssignments() const { return loadJoystickAssignments; }
  void SetLoadJoystickAssignments(bool isOn) { loadJoystickAssignments = isOn; }
  PROPERTY bool LoadKeyboardAssignments() const { return loadKeyboardAssignments; }
  void SetLoadKeyboardAssignments(bool isOn) { loadKeyboardAssignments = isOn; }
  PROPERTY bool LoadMouseAssignments() const { return loadMouseAssignments; }
  void SetLoadMouseAssignments(bool isOn) { loadMouseAssignments = isOn; }

  void Save() override;
  void SaveControllerData(int playerId, ControllerType controllerType, int controllerId) override;
  void SaveControllerData(ControllerType controllerType, int controllerId) override;
  void SavePlayerData(int playerId) override;
  void SaveInputBehavior(int playerId, int behaviorId) override;
  void Load() override;
  void LoadControllerData(int playerId, ControllerType controllerType, int controllerId) override;
  void LoadControllerData(ControllerType controllerType, int controllerId) override;
  void LoadPlayerData(int playerId) override;
  void LoadInputBehavior(int playerId, int behaviorId) override;
  // Works in memory without writing the file, and doesn't ask whether the store is enabled.
  HIDDEN void SaveControllerMap(int playerId, const Ref<ControllerMap>& map) override;
  HIDDEN Ref<ControllerMap> LoadControllerMap(int playerId, const ControllerId& controller, int categoryId,
                                              int layoutId) override;
  bool AreSettingsIncompatible() const override { return SettingsIncompatible; }

  // Who holds what
  bool SaveControllerAssignments();
  bool LoadControllerAssignmentsNow();
  bool ControllerAssignmentSaveDataExists() const;

  HIDDEN void OnInitialize() override;
  HIDDEN void OnControllerConnected(const ControllerArgs& args) override;
  HIDDEN void OnControllerPreDisconnect(const ControllerArgs& args) override;
  HIDDEN void OnControllerDisconnected(const ControllerArgs& args) override;

  HIDDEN void Awake() override;
  HIDDEN void OnDestroy() override;

 private:
  using Assignments = ControllerAssignmentSaveInfo;

  // Awake and OnDestroy allow for null here; the other methods count on the package being there.
  static Ptr<Package> Inputs() { return Package::Instance(); }
  bool CanSave() const;
  bool CanLoad() const;
  bool KeepsAssignments() const { return loadKeyboardAssignments || loadMouseAssignments || loadJoystickAssignments; }
  bool ReadFile();  // false when there is nothing
  // May load instead of writing, when the settings' path has changed and something is stored
  // there.
  void WriteFile();
  void LoadAll();
  const std::string& ActionIds();

  void StorePlayer(const Player& player);
  void StoreMap(const Player& player, const ControllerMap& map);
  void StoreMaps(const Player& player, const Controller& controller);
  void StoreExtension(const Player& player, const Extensions::ControllerExtension& extension);
  void StoreCalibration(const Controller& controller);

  void LoadPlayer(Player& player);
  void LoadBehavior(const Player& player, InputBehavior& behavior) const;
  void LoadController(Player& player, const Controller& controller);
  void LoadCalibration(Controller& controller) const;
  void AddNewActions(ControllerMap& map, const std::string& known);

  std::optional<Assignments> LoadControllerAssignmentData() const;
  void LoadKeyboardAndMouseAssignmentsNow(const Assignments& assignments);
  void LoadJoystickAssignmentsNow(const Assignments& assignments);
  // Started by OnControllerConnected for the first joystick of a run that had none at the start.
  Routine LoadJoystickAssignmentsDeferred();

  // ReadFile puts a new object here, so references to its texts don't outlive a call that may
  // read.
  Ref<PlexinSettings> settings = MakeRef<PlexinSettings>();
  std::optional<std::string> path;  // of the file that they come from; none: nobody has signed in yet
  // Made by ActionIds at its first use.
  std::string actionIds;
  // While true, connecting a joystick doesn't save the assignments.
  bool deferredJoystickAssignmentLoadPending = false;
  // Once true, connecting a joystick no longer starts the deferred load.
  bool wasJoystickEverDetected = false;
};

}  // namespace zarn::Plexin::Data

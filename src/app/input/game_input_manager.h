/*
 * Declares the one object that turns devices into commands for actors and input for the interface.
 * Per player it keeps a cache of input, and beside these the lock flags, the input groups, the
 * source in use and the state of the cursor. Changes go out through the events, which other code
 * subscribes to instead of asking each frame. InitSingleton must have run before anything that
 * needs PlayerList or a cache, because both are filled there.
 */
#pragma once

#include "app/input/controller_extension_store.h"
#include "app/input/input_parts.h"
#include "app/input/player_input_cache.h"
#include "app/input/vibration/joystick_vibration_runner.h"
#include "engine/input/input_manager.h"
#include "framework/input/input_manager.h"
#include "host/settings/settings_sections.h"
#include "math/support/pvp_define.h"

namespace zarn {

// Names are enough for the Ptr and Ref members below; code that looks inside these classes needs
// their own headers.
class ActorVirtualButtonConfig;
class ControllerGlyphStore;

using Moxa::Input::LockFlag;

// Makes commands for actors, and input for the interface, of what players do on their devices. Each frame it
// reads the devices, and tells what has changed.
class GameInputManager : public Moxa::Core::SingletonBehaviour<GameInputManager> {
 public:
  // The same numbers as those of controllers.
  enum class EInputSource : int32_t { Keyboard = 0, Mouse = 1, Joystick = 2, TouchScreen = 3, Custom = 20, Default = 99 };

  // Authored
  Ptr<Plexin::InputManager> PlexinInputManager;
  float m_doubleMoveToDashInterval = 0.3f;  // scaled seconds between two pushes of the stick that make a dash
  // Seconds without a change of the mouse until it counts as idle. With 10, a mouse last moved at
  // 50 is idle from 60 on.
  float m_autoHideCursorTime = 10;
  float xAxisDeadZone = 0.5f, yAxisDeadZone = 0.5f;
  Ptr<GameObject> virtualPointerPrefab;
  Ptr<Transform> virtualPointerRoot;
  // Exists from construction, because InitSingleton passes it to the game settings and
  // UpdateCursorVisibility reads it without a null check. The type is written with zarn:: since
  // the plain name means the member inside this class.
  Ref<zarn::InputSettings> InputSettings = MakeRef<zarn::InputSettings>();
  Ptr<zarn::JoystickVibrationRunner> JoystickVibrationRunner;
  Ptr<IVibrationRunner> MobileVibrationRunner;  // of the device that shows the game; that of joysticks where it has no motor
  Ptr<zarn::ControllerExtensionStore> ControllerExtensionStore;
  Ptr<zarn::ControllerGlyphStore> ControllerGlyphStore;
  Ref<zarn::ActorVirtualButtonConfig> ActorVirtualButtonConfig;

  // Commands of the local battle: player, command, whether it is pressed, direction
  Event<int32_t, InputCmd, bool, Fp2> EventActorCmdChanged;
  Event<int32_t, InputCmd, Fp2> EventActorDirChanged;

  // Order matters: index 0 is the player who gets unclaimed devices, index 1 the one that DualMode
  // looks at.
  UNSAVED List<Ref<Plexin::Player>> PlayerList;
  PROPERTY Ptr<ITouchInput> TouchInput() const { return touchInput; }
  PROPERTY Ptr<IVibrationRunner> VibrationRunner() const { return MobileVibrationRunner; }
  // Caches exist only for the players found by InitSingleton, so call this after it and with one
  // of their ids.
  HIDDEN const PlayerInputCache& CacheOf(int32_t playerId) const { return m_playerInputCacheMap.at(playerId); }

  // Commands
  void ProcessInput();
  void ResolveActorButton(int32_t playerId, InputCmd cmd, bool pressed, Vector2 dir, bool ignoreLock);
  void ResolveActorAxis(int32_t playerId, Vector2 dir, bool ignoreLock);
  void TryDoubleMoveToDash(int32_t playerId, Vector2 oldDir, Vector2 newDir);
  void NotifyCmdChange(int32_t playerId, InputCmd cmd, bool pressed, Fp2 dir);
  void NotifyDirChange(int32_t playerId, InputCmd cmd, Fp2 dir);
  void ResetActorInput();  // releases everything, also while it is locked
  float GetCommandHoldTime(InputCmd cmd) const;  // of the first player
  // Chooses what the Dynamic action does for a hero with these potentials.
  void UpdateDynamicCmdBinding(int32_t playerId, uint32_t actorId, uint32_t style, const List<uint32_t>& potentials);
  void ResetDynamicBinding(int32_t playerId);
  HIDDEN bool IsInComboMode(int32_t playerId, const Plexin::ControllerId& controller) const;

  // Groups of the interface. Only the last one takes input.
  void RegisterInputGroup(Ptr<IInputGroup> group);
  void UnregisterInputGroup(Ptr<IInputGroup> group);
  void OnInputGroupRootChanged();
  void OnInputGroupChanged();
  PROPERTY Ptr<IInputGroup> CurInputGroup() const;
  void ProcessNavigation();
  void ResolveUIButton(int32_t playerId, int32_t actionId, bool pressed);
  void ResolveUIAxis(const OrderedMap<int32_t, float>& player1, const OrderedMap<int32_t, float>& player2);
  void RegisterInstructionWindow(Ptr<IInstructions> bar);
  void SetInstructionsVisible(bool isVisible);
  PROPERTY Ptr<IVirtualPointer> VirtualPointer();  // made when somebody first asks; null without a template

  // Locks
  Event<LockFlag> OnUILockFlagChange, OnActorLockFlagChange;  // with all that is set now
  void SetActorActionLock(LockFlag flag, bool on);
  void SetUIActionLock(LockFlag flag, bool on);
  void SetAllActionLock(LockFlag flag, bool on);
  void CleanLock(bool actorInput, bool uiInput, bool baseInput);
  // True only if every asked flag is set, not just one of them. With 1 set, asking for 3 leaves 2
  // over and gives false. Asking for None gives true.
  bool GetActorActionLockFlag(LockFlag flag) const { return (flag & ~ActorActionFlag()) == LockFlag::None; }
  bool GetUIActionLockFlag(LockFlag flag) const { return (flag & ~UIActionFlag()) == LockFlag::None; }
  bool GetAllActionLockFlag(LockFlag flag) const { return GetActorActionLockFlag(flag) && GetUIActionLockFlag(flag); }
  // The framework's flags are joined in on reading and not stored in the set of either side.
  // Switching a flag off for the interface therefore does not unlock it while the framework still
  // holds that flag.
  PROPERTY LockFlag UIActionFlag() const { return m_baseInputFlag | m_uiActionFlag; }
  PROPERTY LockFlag ActorActionFlag() const { return m_actorActionFlag | m_baseInputFlag; }
  PROPERTY bool UIActionLock() const { return UIActionFlag() != LockFlag::None; }
  PROPERTY bool ActorActionLock() const { return ActorActionFlag() != LockFlag::None; }

  // What players use
  Event<EInputSource> OnInputSourceChanged;
  Event<int32_t, EInputSource> OnPlayerInputSourceChanged;
  // Not raised between keyboard and mouse, but ForceActiveControllerChange raises it without any
  // change.
  Event<Ptr<Plexin::Player>, Ptr<Plexin::Controller>> OnActiveControllerChanged;
  Event<Ptr<Plexin::Player>> OnLastActivePlayerChanged;
  Event<bool> OnDualModeChanged;
  // One source for the whole game. Outside the mobile interface a mouse shows up here as Keyboard,
  // while GetPlayerInputSource can still answer Mouse.
  PROPERTY EInputSource InputSource() const { return m_inputSource; }
  EInputSource GetPlayerInputSource(int32_t playerId) const;
  void SetPlayerInputSource(int32_t playerId, EInputSource source);
  PROPERTY Ref<Plexin::Player> LastActivePlayer() const { return m_lastActivePlayer; }
  void ForceActiveControllerChange(Ref<Plexin::Player> player);
  Plexin::ControllerType GetLastActiveControllerType() const;
  // The count is checked first, so a list with a single player gives false and index 1 is not
  // touched.
  PROPERTY bool DualMode() const { return PlayerList.Count() > 1 && PlayerList[1]->isPlaying; }

  // The cursor
  Event<bool> OnCursorVisibleChange;
  PROPERTY bool CursorVisible() const { return m_cursorVisible; }
  void HideCursorOnce();  // until the mouse moves
  PROPERTY bool AutoHideCursor() const { return m_autoHideCursor; }
  // Takes effect when UpdateCursorVisibility next runs; nothing is shown or hidden here.
  void SetAutoHideCursor(bool isOn) { m_autoHideCursor = isOn; }
  PROPERTY bool IsInBattle() const { return m_isInBattle; }
  void SetIsInBattle(bool isIn) { m_isInBattle = isIn; }

  // Controllers
  Event<Plexin::ControllerType> OnControllerConnectedEvent, OnControllerDisconnectedEvent;
  void InitControllerBinding();  // gives all to the first player
  void UpdateLayout(Ref<Plexin::Player> player, Ref<Plexin::Controller> controller);
  void UpdateLayoutForSystemPlayer(Ref<Plexin::Controller> controller);
  void RestoreAllControllerSettings();
  bool IsSettingsIncompatible() const;
  void SetupTouchInput();
  void SetExclusivePlayer(int32_t playerId);
  void ResetExclusivePlayer();

  HIDDEN int Order() const override { return -1000; }  // everybody else sees this frame's input
  // Runs when focus is lost and when it returns. A key let go while another window has the focus
  // may go unreported, and its command would otherwise stay pressed.
  HIDDEN void OnApplicationFocus(bool) override { ResetActorInput(); }

 protected:
  void InitSingleton() override;
  void UninitSingleton() override;

 private:
  void Update() override;
  static Ptr<Plexin::Package> Package();

  static bool SendOnline(InputCmd cmd, bool pressed, Fp2 dir);
  void ForgetHeld(PlayerInputCache& cache);
  bool ReadAxes(const Plexin::Player& player, PlayerInputCache& cache);
  void ReadTouch(PlayerInputCache& cache, Vector2 stick, bool isStickUsed);
  void ReadButtons(const Ref<Plexin::Player>& player, PlayerInputCache& cache);
  void ResolveButton(PlayerInputCache& cache, int32_t actionId, bool pressed);
  void SetDynamicCommands(PlayerInputCache& cache, List<InputCmd> commands);

  void SortInputGroups();
  void RepeatEarlyPresses();
  void OnBaseInputLockChanged(LockFlag flags);

  void OnLastActiveControllerChanged(Ptr<Plexin::Player> player, Ptr<Plexin::Controller> controller);
  void UpdateMouseStatus();
  void UpdateCursorVisibility();
  void SetCursorVisible(bool isVisible);
  void UpdateLastActivePlayer();
  void SetLastActivePlayer(Ref<Plexin::Player> player);
  void UpdateInputSource();
  void SetInputSource(EInputSource source);
  bool IsPointerWanted() const;

  void OnControllerConnected(Plexin::ControllerArgs args);
  // Only passes the type on. Who holds which controller is not changed here.
  void OnControllerDisconnected(Plexin::ControllerArgs args) { OnControllerDisconnectedEvent.Raise(args.controllerType); }

  OrderedMap<int32_t, PlayerInputCache> m_playerInputCacheMap;
  // Ids in the order of the configuration, filled once in InitSingleton before the caches are
  // built.
  List<int32_t> m_axisActionIds, m_buttonActionIds;
  List<Ptr<IInputGroup>> m_inputGroupList;
  std::vector<std::pair<int32_t, int32_t>> m_earlyPresses;  // player and action, while no group took input yet
  Ptr<IInstructions> m_instruction;
  Ptr<IVirtualPointer> virtualPointer;
  // Null until SetupTouchInput finds the window, and it stays null without the mobile interface.
  Ptr<ITouchInput> touchInput;

  // The last of the three mirrors the framework and is replaced as a whole by
  // OnBaseInputLockChanged, so a flag put there by other means would be lost at the next change.
  LockFlag m_uiActionFlag = LockFlag::None, m_actorActionFlag = LockFlag::None, m_baseInputFlag = LockFlag::None;

  // Default stands until a first device or touch is seen, so that first one counts as a change.
  EInputSource m_inputSource = EInputSource::Default;
  // Indexed by player id, with room for ids 0 and 1. Any other id reads as Default, and setting it
  // is ignored.
  List<EInputSource> m_playerInputSources{EInputSource::Default, EInputSource::Default};
  Ref<Plexin::Controller> m_lastActiveController;
  // Empty at first, so the call in InitSingleton raises OnLastActivePlayerChanged.
  Ref<Plexin::Player> m_lastActivePlayer;
  // The first is the mouse's own time of last change, kept to notice a new one. The second is the
  // package's time at the latest touch, which a controller must exceed to take over.
  double m_mouseLastActiveTime = 0, m_touchLastActiveTime = 0;
  // m_mouseIdle is both result and input of UpdateMouseStatus: once true, it holds until the mouse
  // changes.
  bool m_mouseIdle = false, m_autoHideCursor = true, m_cursorVisible = true, m_isInBattle = false;
};

}  // namespace zarn

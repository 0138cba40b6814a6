/*
 * Declares the sections of the settings file as objects whose fields carry the defaults. An owner
 * makes a section and supplies it to `GameSettings`, which lays the saved values over it and calls
 * its `Init`. Setters change memory only; the file is written when `GameSettings` saves and finds
 * that the JSON differs. Some setters also raise an event, and those that don't leave it to the
 * caller to tell others.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/ordered_map.h"
#include "engine/scene/vectors.h"
#include "host/settings/settings_base.h"

// What the settings file holds of each area. The names of the fields are those in the file.
namespace zarn {

// An incomplete class is enough to declare a return type; whoever calls the method needs the full
// definition.
class LanguageSettingsRow;

// A zoom of the battle camera that players of phones can choose.
struct CameraLevelMobile {
  // For screens with an aspect of 1.78 or more; the other level is for those below.
  int32_t levelStandard = 0;
  int32_t levelNarrowScreen = 0;
};

// Breed fights keep a level for most devices and, for phones, an index into a list, so neither
// choice overwrites the other.
class CameraSettings : public SettingsBase {
 public:
  int32_t shakeLevel = 0;  // 0 to 10
  int32_t MaxZLevel = 9;
  int32_t breedFightZLevel = 0;
  // Index into `breedZLevelMobileAvailables`. Outside its range, `BreedFightZLevel` returns
  // `breedFightZLevel` instead.
  int32_t breedFightZLevelMobileIdx = 0;
  int32_t pvpFightZLevel = 0;
  int32_t pvpFightZLevelMobile = 0;
  // Must be filled before `BreedFightZLevel` can give a phone its level, because the file doesn't
  // hold it.
  UNSAVED std::vector<CameraLevelMobile> breedZLevelMobileAvailables;
  HIDDEN static inline float battleCameraAspect = -1;  // the battle's camera writes it; negative without one

  PROPERTY int32_t ShakeLevel() const { return shakeLevel; }
  void SetShakeLevel(int32_t level) { shakeLevel = level; }
  // Level 7 gives about 0.7; `SetShakeStrength` turns that back into 7.
  PROPERTY float ShakeStrength() const { return static_cast<float>(shakeLevel) * 0.1f; }
  void SetShakeStrength(float strength);
  PROPERTY int32_t BreedFightZLevel() const;
  void SetBreedFightZLevel(int32_t level);
  PROPERTY int32_t BreedFightZLevelMobile() const { return breedFightZLevelMobileIdx; }
  void SetBreedFightZLevelMobile(int32_t index) { breedFightZLevelMobileIdx = index; }
  PROPERTY int32_t PvpFightZLevel() const { return pvpFightZLevelMobile; }
  void SetPvpFightZLevel(int32_t level) { pvpFightZLevelMobile = level; }
};

enum class ActionDisplayType : int32_t { Button = 0, Text = 1 };

// `SettingsManager` makes this section and supplies it when it starts, so its fields have the
// saved values from then on. Some choices exist twice, once for phones and once for other devices.
class MiscSettings : public SettingsBase {
 public:
  // May be empty as a default; `Init` then looks for one that suits the device.
  std::string language;
  bool battleUIOpen = true;
  float deviceLayoutMarginPortionX = 0;
  OrderedMap<std::string, int32_t> styleSettings;  // chosen tier by style
  zarn::ActionDisplayType actionDisplayType = zarn::ActionDisplayType::Button;
  std::string lastServerId;
  // Switches by number, 1 for on and 0 for off. A missing key reads as off, but a map without any
  // keys makes `Init` set its defaults.
  OrderedMap<int32_t, int32_t> autoSummon;
  bool hideDamageNum = false;
  bool hideDamageNumMobile = false;
  bool hideDamageNumTeammate = false;
  bool allowNoFesInBattleMobile = false;
  bool allowNoFesInBattlePc = true;
  bool disableSlotMotion = false;
  bool refuseStrangerTeamup = false;
  bool trainingAutoRecover = true;

  // `SetActionDisplayType` raises this only for a different value, whereas `SetStyleTier` raises
  // the other event at each call. `Init` raises neither.
  Event<zarn::ActionDisplayType> OnActionDisplayTypeChanged;
  Event<> OnStyleSettingsChanged;

  PROPERTY const std::string& Language() const { return language; }
  // Stores the code and loads no texts; `LocaleInitializer` reads it when it next runs.
  void SetLanguage(const std::string& code) { language = code; }
  PROPERTY bool BattleUIOpen() const { return battleUIOpen; }
  void SetBattleUIOpen(bool isOpen) { battleUIOpen = isOpen; }
  PROPERTY float DeviceLayoutMarginPortionX() const { return deviceLayoutMarginPortionX; }
  void SetDeviceLayoutMarginPortionX(float portion) { deviceLayoutMarginPortionX = portion; }
  PROPERTY const OrderedMap<std::string, int32_t>& StyleSettings() const { return styleSettings; }
  // Replaces all tiers without raising `OnStyleSettingsChanged`, unlike `SetStyleTier`.
  void SetStyleSettings(const OrderedMap<std::string, int32_t>& tiers) { styleSettings = tiers; }
  PROPERTY const std::string& LastServerId() const { return lastServerId; }  // NetworkSettings has the current one
  void SetLastServerId(const std::string& id) { lastServerId = id; }
  // The file uses the name of the field, not that of the property, so renaming the field would
  // lose the saved choice.
  PROPERTY bool DisableSlowMotion() const { return disableSlotMotion; }
  void SetDisableSlowMotion(bool isOff) { disableSlotMotion = isOff; }
  PROPERTY bool RefuseStrangerTeamup() const { return refuseStrangerTeamup; }
  void SetRefuseStrangerTeamup(bool refuses) { refuseStrangerTeamup = refuses; }
  PROPERTY bool TrainingAutoRecover() const { return trainingAutoRecover; }
  void SetTrainingAutoRecover(bool recovers) { trainingAutoRecover = recovers; }
  PROPERTY bool AllowNoFesInBattleMobile() const { return allowNoFesInBattleMobile; }
  void SetAllowNoFesInBattleMobile(bool isAllowed) { allowNoFesInBattleMobile = isAllowed; }
  PROPERTY bool AllowNoFesInBattlePc() const { return allowNoFesInBattlePc; }
  void SetAllowNoFesInBattlePc(bool isAllowed) { allowNoFesInBattlePc = isAllowed; }
  PROPERTY bool HideDamageNumTeamMate() const { return hideDamageNumTeammate; }
  void SetHideDamageNumTeamMate(bool isHidden) { hideDamageNumTeammate = isHidden; }
  PROPERTY zarn::ActionDisplayType ActionDisplayType() const { return actionDisplayType; }
  void SetActionDisplayType(zarn::ActionDisplayType type);
  PROPERTY bool HideDamageNum() const;
  void SetHideDamageNum(bool isHidden);
  PROPERTY bool AutoSummonTentacle() const { return IsOn(tentacleKey); }
  void SetAutoSummonTentacle(bool isOn) { Switch(tentacleKey, isOn); }
  PROPERTY bool AutoSummonLight() const { return IsOn(lightKey); }
  void SetAutoSummonLight(bool isOn) { Switch(lightKey, isOn); }
  PROPERTY bool RcDisableAutoJumpDrop() const { return IsOn(jumpDropKey); }
  void SetRcDisableAutoJumpDrop(bool isOn) { Switch(jumpDropKey, isOn); }
  void SetStyleTier(const std::string& name, int32_t index);

  HIDDEN static LanguageSettingsRow CurrentLanguageSettingConfig();  // for the device's language; empty when there is none
  PROPERTY static std::string DefaultLanguage();
  // The last resort, which needs neither assets nor configuration.
  PROPERTY static std::string FallbackLanguage() { return "enu"; }
  void Init() override;

 private:
  // These are keys in the saved map; with another number, a player's earlier choice would no
  // longer be found.
  static constexpr int32_t tentacleKey = 3403, lightKey = 3526, jumpDropKey = 100401;

  bool IsOn(int32_t key) const;
  // Off is written as 0 instead of removing the key. An emptied map would look like one never
  // filled, and `Init` would switch the defaults on again.
  void Switch(int32_t key, bool isOn) { autoSummon[key] = isOn ? 1 : 0; }
};

class NetworkSettings : public SettingsBase {
 public:
  bool connectByDefault = false;
  // When empty, `Init` takes the id that `MiscSettings` has, if the manager exists by then.
  std::string lastServerId;

  PROPERTY bool ConnectByDefault() const { return true; }  // phones always do
  void SetConnectByDefault(bool connects) { connectByDefault = connects; }
  PROPERTY const std::string& LastServerId() const { return lastServerId; }
  void SetLastServerId(const std::string& id) { lastServerId = id; }
  void Init() override;
};

// A plain pair for the file that converts to and from the engine's vectors without a cast. The
// third coordinate is lost on the way: (1, 2, 3) comes back as (1, 2, 0).
struct JsonVector2 {
  float x = 0, y = 0;

  JsonVector2() = default;
  JsonVector2(float x, float y) : x(x), y(y) {}
  JsonVector2(Vector2 vector) : x(vector.x), y(vector.y) {}
  JsonVector2(Vector3 vector) : x(vector.x), y(vector.y) {}
  operator Vector2() const { return {x, y}; }
  operator Vector3() const { return {x, y, 0}; }
};

// How the player wants one control on the touch screen.
struct ControlConfig {
  float alpha = 1;
  float scale = 1;
  int32_t style = 0;
  JsonVector2 position;
};

// Looked up by a text key; a control without an entry has no wish of the player stored here.
struct ControlGroup {
  OrderedMap<std::string, ControlConfig> controlConfigDict;
};

// The setters raise nothing, so that several changes can be made in a row and announced by one
// `NotifyChanged`.
class TouchSettings : public SettingsBase {
 public:
  bool fixedStick = true;
  JsonVector2 stickDeadZone;
  // Unlike the stick's zone, which starts at zero, this one has a default that is not empty.
  JsonVector2 dPadDeadZone = {0.625f, 0.625f};
  ControlGroup defaultControlGroup;
  OrderedMap<int32_t, ControlGroup> controlGroupDict;

  Event<> OnSettingsChanged;

  PROPERTY bool FixedStick() const { return fixedStick; }
  void SetFixedStick(bool isFixed) { fixedStick = isFixed; }
  PROPERTY JsonVector2 StickDeadZone() const { return stickDeadZone; }
  void SetStickDeadZone(JsonVector2 zone) { stickDeadZone = zone; }
  PROPERTY JsonVector2 DPadDeadZone() const { return dPadDeadZone; }
  void SetDPadDeadZone(JsonVector2 zone) { dPadDeadZone = zone; }
  PROPERTY const ControlGroup& DefaultControlGroup() const { return defaultControlGroup; }
  // Gives out the map itself, not a copy, so a caller who keeps the reference sees later changes
  // and mustn't outlive the section.
  PROPERTY const OrderedMap<int32_t, ControlGroup>& ControlGroupDict() const { return controlGroupDict; }
  void NotifyChanged() { OnSettingsChanged.Raise(); }
};

// Three of the switches have an event, for code that must follow them at once; the others are only
// stored, to be read when needed.
class InputSettings : public SettingsBase {
 public:
  bool showHealthFlask = false;
  bool doubleMoveToDash = false;
  bool crouchByStick = true;
  bool mouseLockInWindow = false;
  bool hideCursorWhenFight = false;
  bool showTouchWithController = false;
  bool actorSpecializedDeadZone = false;

  // Also raised when a value is set that was there already.
  Event<bool> OnShowHealthFlaskChanged, OnShowTouchWithControllerChanged, OnActorSpecializedDeadZoneChanged;

  PROPERTY bool ShowHealthFlask() const { return showHealthFlask; }
  // The assignment is done before the event is raised, so listeners who read the property already
  // get the new value. The other two setters with events work alike.
  void SetShowHealthFlask(bool isOn) { OnShowHealthFlaskChanged.Raise(showHealthFlask = isOn); }
  PROPERTY bool DoubleMoveToDash() const { return doubleMoveToDash; }
  void SetDoubleMoveToDash(bool isOn) { doubleMoveToDash = isOn; }
  PROPERTY bool CrouchByStick() const { return crouchByStick; }
  void SetCrouchByStick(bool isOn) { crouchByStick = isOn; }
  PROPERTY bool MouseLockInWindow() const { return mouseLockInWindow; }
  void SetMouseLockInWindow(bool isOn) { mouseLockInWindow = isOn; }
  PROPERTY bool HideCursorWhenFight() const { return hideCursorWhenFight; }
  void SetHideCursorWhenFight(bool isOn) { hideCursorWhenFight = isOn; }
  PROPERTY bool ShowTouchWithController() const { return showTouchWithController; }
  void SetShowTouchWithController(bool isOn) { OnShowTouchWithControllerChanged.Raise(showTouchWithController = isOn); }
  PROPERTY bool ActorSpecializedDeadZone() const { return actorSpecializedDeadZone; }
  void SetActorSpecializedDeadZone(bool isOn) { OnActorSpecializedDeadZoneChanged.Raise(actorSpecializedDeadZone = isOn); }

  // Raises all three events, since loading writes the fields without the setters.
  void Init() override;
  void UpdateCursorLockState() {}
};

namespace Moxa::Sonavox {

// Volumes and languages have the entries that were authored; those of selectors are added when they are chosen.
class AudioSettings : public SettingsBase {
 public:
  struct VolumeEntry {
    // The key for lookups; if two entries share it, only the first is found.
    std::string Category;
    // From 0 to 1; `SetVolume` clamps to this range.
    float Volume = 1;
  };
  struct VoiceEntry {
    // The language is a short code such as "chs", "jpn" or "enu", or "none" for no voice.
    std::string Category, Language;
  };
  struct SelectorEntry {
    std::string Selector, Label;
  };
  std::vector<VolumeEntry> VolumeList;
  // Where a category also stands in `VolumeList`, detecting the language sets that volume to 1.
  std::vector<VoiceEntry> VoiceList;
  std::vector<SelectorEntry> SelectorList;
  bool NeedAutoDetect = false;  // voices then take the language of the game, once

  Event<> OnReplaced;  // by the defaults, or by those of another player

  void SetVolume(const std::string& category, float value);
  // The 0 can't be told from a volume that was turned down to nothing.
  float GetVolume(const std::string& category) const;  // 0 without an entry
  // Does nothing for a category that has no entry, while `SetSelectorLabel` adds one.
  void SetVoice(const std::string& category, const std::string& language);
  std::string GetVoice(const std::string& category) const;
  void SetSelectorLabel(const std::string& selector, const std::string& label);
  // Empty while nothing was chosen for the selector.
  std::string GetSelectorLabel(const std::string& selector) const;

  void Init() override;
  void tryLimitChs() {}
  void tryFixMobileSettings();  // all voices follow those of the system
};

}  // namespace Moxa::Sonavox

namespace Plexin::Extensions {

// Each channel is one bit, so they can be combined: `Hit` and `Attack` together are 2 + 4 = 6. The
// numbers are saved, so they have to keep their meaning.
enum class VibrationChannel : int32_t {
  None = 0,
  Default = 1,
  Hit = 2,
  Attack = 4,
  BeHit = 8,
  Interact = 32,
  Cinema = 64,
};

class VibrationSettings : public SettingsBase {
 public:
  int32_t level = 100;  // in percent
  // Stored as a plain number because a combination needn't be one of the named values.
  int32_t channels = static_cast<int32_t>(VibrationChannel::Default);  // those that may vibrate

  PROPERTY int32_t Level() const { return level; }
  void SetLevel(int32_t percent) { level = percent; }
  // Level 50 gives a strength of about 0.5, and `SetStrength` rounds back to whole percents.
  PROPERTY float Strength() const { return static_cast<float>(level) * 0.01f; }
  void SetStrength(float strength);
  // Test single channels by their bit; comparing with one name fails as soon as two are set.
  PROPERTY VibrationChannel Channels() const { return static_cast<VibrationChannel>(channels); }
  void SetChannels(VibrationChannel all) { channels = static_cast<int32_t>(all); }
};

}  // namespace Plexin::Extensions
}  // namespace zarn

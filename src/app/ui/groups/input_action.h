/*
 * Declares the actions that an input group holds: buttons with click and hold, single axes and
 * sticks. The base class carries what they share, such as the player they listen to, their
 * channel, and the texts and anchors for showing them. An action joins its group in Start and
 * leaves it in OnDestroy; enabling and disabling only reset its state. Derived classes supply that
 * state through IsActuated and ResetStatus, and the group uses IsActuated to decide which channels
 * are blocked while something is held.
 */
#pragma once

#include <string>

#include "engine/core/event.h"
#include "engine/scene/component.h"
#include "engine/scene/transform.h"

// What a piece of the interface does with buttons and sticks. Its input group passes it what the players do.
namespace zarn {

class InputGroup;

// The numbers matter: they are cast and compared with player ids. AnyPlayer has to be tested for
// before such a cast, since its 2 is no id there.
enum class PlayerSource : int32_t { Player1 = 0, Player2 = 1, AnyPlayer = 2, System = 9999999 };

// Actions of lower channels answer first.
enum class Channel : int32_t {
  // Each channel is a single bit, so that it can be tested against ChannelFlags with &. The values
  // must stay equal to those below, and growing, as the group sorts by them.
  Channel0 = 1,
  Channel1 = 2,
  Channel2 = 4,
  Channel3 = 8,
  Channel4 = 16,
  Channel5 = 32,
  Channel6 = 64,
  Channel7 = 128,
  Channel8 = 256,
  Channel9 = 512,
  Channel10 = 1024,
};
// A mask of channels: Channel0 and Channel5 together are 1 | 32 = 33.
enum class ChannelFlags : int32_t {
  None = 0,
  Channel0 = 1,
  Channel1 = 2,
  Channel2 = 4,
  Channel3 = 8,
  Channel4 = 16,
  Channel5 = 32,
  Channel6 = 64,
  Channel7 = 128,
  Channel8 = 256,
  Channel9 = 512,
  Channel10 = 1024,
};

class InputAction : public Component {
 public:
  zarn::PlayerSource m_playerSource = zarn::PlayerSource::AnyPlayer;
  bool m_interactable = true;
  bool m_visualize = true;    // in the bar of instructions
  std::string m_inputTag;     // the key of its name there
  int32_t m_sortOrder = 0;    // there
  zarn::Channel m_channel = zarn::Channel::Channel5;
  // With both defaults, actions of Channel5 work side by side, while one of Channel6 has to wait:
  // 32 & 64 is 0.
  ChannelFlags m_allowChannels = ChannelFlags::Channel5;  // those that work while this one is held
  Ptr<Transform> UIAnchor;    // where it is shown
  bool m_HighLight = false;
  UNSAVED Ptr<Transform> WorldAnchor;

  PROPERTY zarn::PlayerSource PlayerSource() const { return m_playerSource; }
  // Tells the group nothing and needn't: the group reads the source anew with each input.
  void SetPlayerSource(zarn::PlayerSource source) { m_playerSource = source; }
  PROPERTY zarn::Channel Channel() const { return m_channel; }
  PROPERTY ChannelFlags AllowChannels() const { return m_allowChannels; }
  PROPERTY bool Interactable() const { return m_interactable; }
  void SetInteractable(bool interactable);
  PROPERTY bool Visualize() const { return m_visualize; }
  void SetVisualize(bool visualize);
  PROPERTY const std::string& InputTag() const { return m_inputTag; }
  void SetInputTag(const std::string& tag);
  PROPERTY const std::string& InputName() const { return m_inputName; }  // goes before the tag
  void SetInputName(const std::string& name);
  PROPERTY int32_t SortOrder() const { return m_sortOrder; }
  void SetSortOrder(int32_t order);
  PROPERTY bool HighLight() const { return m_HighLight; }
  void SetHighLight(bool highLight);
  PROPERTY Ptr<zarn::InputGroup> InputGroup();

  void NotifyDirty();
  void AddToGroup();
  // Whether the action itself can work, regardless of the others; IsAllowed asks about those.
  virtual bool IsAvailable() const;
  bool IsAllowed();
  void OnToggle();
  // The overrides here raise no events, so listeners don't learn of a reset.
  virtual void ResetStatus() = 0;
  // While true, the action blocks the channels missing from its AllowChannels, and IsAllowed lets
  // it through without asking the group.
  virtual bool IsActuated() const = 0;

  HIDDEN void OnEnable() override { OnToggle(); }
  // Done once, not with each enabling: a disabled action stays in the group's list, and
  // IsAvailable makes it refuse input.
  HIDDEN void Start() override { AddToGroup(); }
  HIDDEN void OnDisable() override { OnToggle(); }
  HIDDEN void OnDestroy() override;

 protected:
  // Called after m_interactable has its new value and before the group is told.
  virtual void OnInteractableChange() {}

 private:
  template <class T> void Change(T& field, const T& value);

  std::string m_inputName;
  // Filled by InputGroup() at the first successful search.
  Ptr<zarn::InputGroup> m_inputGroup;
};

class ButtonAction : public InputAction {
 public:
  int32_t m_actionId = 0;
  float m_maxClickDelay = 0;       // seconds that a click may last; 0: any
  float m_holdTime = 0;            // seconds after which it counts as held; below 0: never
  bool m_showHoldProgress = true;
  // Seconds from the press during which no progress is raised. With 0.5 and a hold time of 2, the
  // first progress is about 0.25.
  float m_progressDelay = 0;
  std::string m_holdInputTag;
  UNSAVED float m_HoldProgress = 0;  // 0 to 1

  Event<> OnPress, OnRelease, OnClick, OnHold;
  Event<float> OnHoldProgress;

  PROPERTY int32_t ActionId() const { return m_actionId; }
  void SetActionId(int32_t id) { m_actionId = id; }
  PROPERTY float HoldTime() const { return m_holdTime; }
  void SetHoldTime(float seconds) { m_holdTime = seconds; }
  PROPERTY bool ShowHoldProgress() const { return m_showHoldProgress; }
  void SetShowHoldProgress(bool show) { m_showHoldProgress = show; }
  PROPERTY float HoldProgress() const { return m_HoldProgress; }
  void SetHoldProgress(float progress) { m_HoldProgress = progress; }
  PROPERTY const std::string& HoldInputTag() const { return m_holdInputTag; }
  void SetHoldInputTag(const std::string& tag);
  void SetMaxClickDelay(float seconds) { m_maxClickDelay = seconds; }

  void OnButton(bool isPressed, bool updateStatusOnly);
  // Decides whether the group passes on a button; an override can answer to several ids.
  virtual bool CheckActionMatch(int32_t actionId) const { return actionId == m_actionId; }
  void ResetStatus() override;
  bool IsActuated() const override { return m_isPressed; }

 protected:
  // Runs when the button is switched on as well as off, so a press never lasts across the change.
  void OnInteractableChange() override { ResetStatus(); }

 private:
  void Update() override;

  // m_holdTriggered stays set from the hold until release or reset, so OnHold comes once for a
  // press.
  bool m_isPressed = false, m_holdTriggered = false;
  // In unscaled time, so clicks and holds don't depend on the time scale of the game.
  double m_lastPressTime = 0;
};

// Answers every button.
class ButtonAny : public ButtonAction {
 public:
  PROPERTY bool Visualize() const { return false; }
  void SetVisualize(bool) {}
  bool CheckActionMatch(int32_t) const override { return true; }
};

class AxisAction : public InputAction {
 public:
  int32_t m_actionId = 0;
  bool m_digital = false;  // -1, 0 or 1

  Event<float> OnChange;

  PROPERTY int32_t ActionId() const { return m_actionId; }
  void SetActionId(int32_t id) { m_actionId = id; }
  PROPERTY bool Digitize() const { return m_digital; }
  void SetDigitize(bool digital) { m_digital = digital; }

  void OnAxis(float value, bool updateStatusOnly);
  // A stick still pushed after this counts as a new change: the next OnAxis differs from 0 and
  // raises OnChange again.
  void ResetStatus() override { m_value = 0; }
  bool IsActuated() const override { return m_value != 0; }

 private:
  float m_value = 0;
};

class Axis2DAction : public InputAction {
 public:
  int32_t m_xAxisActionId = 0, m_yAxisActionId = 0;
  bool m_digital = false;
  bool m_forceOneDir = false;  // only the stronger of both

  Event<Vector2> OnChange;
  Event<Vector2> OnChangeInputGroup;  // also while the interface is locked

  PROPERTY int32_t XAxisActionId() const { return m_xAxisActionId; }
  void SetXAxisActionId(int32_t id) { m_xAxisActionId = id; }
  PROPERTY int32_t YAxisActionId() const { return m_yAxisActionId; }
  void SetYAxisActionId(int32_t id) { m_yAxisActionId = id; }
  PROPERTY bool Digitize() const { return m_digital; }
  void SetDigitize(bool digital) { m_digital = digital; }

  void OnAxis2D(Vector2 value, bool updateStatusOnly);
  void ResetStatus() override { m_value = {}; }
  bool IsActuated() const override { return m_value != Vector2(); }

 private:
  // The value after digitizing and after dropping the weaker direction; new input is compared with
  // it in that form.
  Vector2 m_value;
};

}  // namespace zarn

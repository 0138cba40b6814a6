#pragma once

#include <string>

#include "engine/scene/component.h"

namespace zarn {

class JoystickVibrationConfig;
class Label;
namespace Moxa::UI {
class UIChildrenSwitcher;
}

// A clock of the battle, in minutes and seconds.
class BattleUITime : public Component {
 public:
  enum class TimeSource : int32_t { StageTime = 0, TotalPhaseTime = 2, TotalPhaseTimeCountDown = 3 };

  Ptr<Label> TextTime;
  std::string Format = "{0}";  // of the clock's text
  TimeSource Source = TimeSource::TotalPhaseTimeCountDown;

  static float TimeBySource(TimeSource source);  // 0 without a battle

  HIDDEN void OnEnable() override;

 private:
  void Update() override;
  void ShowSeconds(int32_t seconds);

  int32_t m_lastSec = -1;
};

// The last seconds, large.
class BattleUITimeCountDown : public Component {
 public:
  Ptr<GameObject> Panel;
  Ptr<Label> TextTime;
  Ptr<Transform> EffectParent;  // of a halo around each new second
  BattleUITime::TimeSource TimeSource = BattleUITime::TimeSource::TotalPhaseTimeCountDown;
  int32_t CountDownStart = 10;

  HIDDEN void OnEnable() override;

 private:
  void Update() override;
  void ShowSeconds(int32_t seconds);

  int32_t m_lastSec = -1;
};

// Counts down for a script, as fast as the battle runs.
class BattleUISpecialTimeCountDown : public Component {
 public:
  Ptr<Label> TextTime;
  Ptr<Moxa::UI::UIChildrenSwitcher> StateSwitch;  // usual, soon over, over
  Ptr<Transform> EffectParent;
  float CountDownTotal = 999, CountDownRemain = 999, CountDownWarningTime = 10;

  void StartCountDown(float seconds);

  HIDDEN void OnEnable() override;

 private:
  void Update() override;
  void ShowSeconds(int32_t seconds);

  int32_t m_lastSec = -1;
};

// Shakes the player's device when it appears, and then again and again: less the further away it is.
class JoystickVibrationComponent : public Component {
 public:
  Ref<JoystickVibrationConfig> VibrateOnEnable;
  bool EnableUpdate = false;
  Ref<JoystickVibrationConfig> VibrateUpdate;
  float UpdateInterval = 1;  // seconds

  HIDDEN void OnEnable() override;

 private:
  void Update() override;
  void Vibrate(const Ref<JoystickVibrationConfig>& config) const;

  float m_lastUpdateEllaps = 0;
};

}  // namespace zarn

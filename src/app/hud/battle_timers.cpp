/*
 * Shows battle time as a clock, as large last seconds and as a countdown started by scripts, and
 * vibrates the device at intervals. The three time displays work alike: Update rounds to whole
 * seconds and touches the text only when the result differs from m_lastSec. Two of them read the
 * battle through TimeBySource, while the script's countdown keeps its own remaining time.
 */
#include "app/hud/battle_timers.h"

#include <algorithm>

#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/input/vibration/patterns.h"
#include "app/ui/binding/optional_parts.h"
#include "app/ui/widgets/ui_children_switcher.h"
#include "app/vfx/vfx_manager.h"
#include "engine/core/format.h"
#include "engine/core/frame_time.h"
#include "engine/core/number.h"

namespace zarn {
namespace {

bool IsBattleRunning() { return BattleBase::Cur && BattleBase::Cur->BattleState == BattleState::Run; }

void PlayHalo(const Ptr<Transform>& target) {
  const auto effects = target ? Moxa::VFX::VFXManager::Instance() : nullptr;
  if (!effects) return;
  EffectPlayParamEx halo;
  halo.name = "UI/Common/UI_Halo";
  halo.target = target;
  halo.localScale = {0.2f, 0.2f, 0.2f};
  halo.bind = true;
  halo.sortingLayer = LayerHelper::ESortingLayer::NearEffectFront;
  effects->PlayEffect(halo);
}

}  // namespace

// ---- The clock

float BattleUITime::TimeBySource(TimeSource source) {
  const Ptr<BattleBase> battle = BattleBase::Cur;
  if (!battle) return 0;
  switch (source) {
    case TimeSource::TotalPhaseTime: return static_cast<float>(battle->AccumulatedFightTime());
    case TimeSource::TotalPhaseTimeCountDown: return static_cast<float>(battle->TimeCountDown());
    case TimeSource::StageTime: break;
  }
  return battle->FightTime();
}

// Writes without comparing, so an old text does not linger until the next second.
void BattleUITime::OnEnable() { ShowSeconds(RoundHalfEven(TimeBySource(Source))); }

void BattleUITime::Update() {
  const int32_t seconds = RoundHalfEven(TimeBySource(Source));
  if (seconds != m_lastSec) ShowSeconds(seconds);
}

void BattleUITime::ShowSeconds(int32_t seconds) {
  m_lastSec = seconds;
  // Formatted twice: 125 seconds become "02:05", which then fills the {0} of Format.
  Parts::Write(TextTime, zarn::Format(Format, zarn::Format("{0:D2}:{1:D2}", seconds / 60, seconds % 60)));
}

// ---- The last seconds

void BattleUITimeCountDown::OnEnable() {
  // Takes the current second as already seen, so the panel stays hidden until the next one.
  m_lastSec = RoundHalfEven(BattleUITime::TimeBySource(TimeSource));
  Parts::Show(Panel, false);
}

void BattleUITimeCountDown::Update() {
  if (!IsBattleRunning()) return Parts::Show(Panel, false);
  const int32_t seconds = RoundHalfEven(BattleUITime::TimeBySource(TimeSource));
  // std::exchange stores the new second and returns the old one for the comparison.
  if (seconds != std::exchange(m_lastSec, seconds)) ShowSeconds(seconds);
}

void BattleUITimeCountDown::ShowSeconds(int32_t seconds) {
  // With CountDownStart at 10, the panel shows 10 down to 1 and disappears at 0.
  const bool isShown = seconds >= 1 && seconds <= CountDownStart;
  Parts::Show(Panel, isShown);
  if (!isShown) return;
  Parts::Write(TextTime, std::to_string(seconds));
  PlayHalo(EffectParent);
}

// ---- For scripts

void BattleUISpecialTimeCountDown::OnEnable() { m_lastSec = RoundHalfEven(CountDownRemain); }

void BattleUISpecialTimeCountDown::StartCountDown(float seconds) {
  CountDownTotal = CountDownRemain = seconds;
  // Storing the second here keeps the next Update from writing it again.
  ShowSeconds(m_lastSec = RoundHalfEven(seconds));
}

void BattleUISpecialTimeCountDown::Update() {
  if (!IsBattleRunning()) return;
  // At time scale 0.5, a frame of 0.02 s takes off 0.01 s. The value may run below 0; ShowSeconds
  // clamps what is seen.
  CountDownRemain -= BattleBase::Cur->TimeScale() * FrameTime::deltaTime;
  const int32_t seconds = RoundHalfEven(CountDownRemain);
  if (seconds != std::exchange(m_lastSec, seconds)) ShowSeconds(seconds);
}

void BattleUISpecialTimeCountDown::ShowSeconds(int32_t seconds) {
  const int32_t shown = std::clamp(seconds, 0, 9999);
  Parts::Write(TextTime, std::to_string(shown));
  // With a warning time of 10: 11 gives state 0, 10 to 1 give state 1, and 0 gives state 2.
  if (StateSwitch) StateSwitch->SetState(static_cast<float>(shown) > CountDownWarningTime ? 0 : shown < 1 ? 2 : 1);
}

// ---- Vibration

void JoystickVibrationComponent::OnEnable() { Vibrate(VibrateOnEnable); }

void JoystickVibrationComponent::Update() {
  if (!EnableUpdate) return;
  m_lastUpdateEllaps += FrameTime::deltaTime * (BattleBase::Cur ? BattleBase::Cur->TimeScale() : 1);
  if (m_lastUpdateEllaps < UpdateInterval) return;
  // Starts again from 0 and drops the excess, so a long frame causes one vibration, not several.
  m_lastUpdateEllaps = 0;
  Vibrate(VibrateUpdate);
}

void JoystickVibrationComponent::Vibrate(const Ref<JoystickVibrationConfig>& config) const {
  if (config) BattleUtils::Vibrate(0, config, transform().position().XY());
}

}  // namespace zarn

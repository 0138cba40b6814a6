/*
 * Rolls a text from StartNumber to EndNumber. Play shows the first number, settles the duration
 * and sets m_passTime to 0; Update then writes a new text each time ChangeInterval has gathered,
 * until the duration is over. A negative m_passTime means idle, and both Stop and the end of the
 * roll set it.
 */
#include "app/ui/text/text_number_change.h"

#include <algorithm>
#include <cmath>

#include "engine/core/format.h"
#include "engine/core/nearly_equal.h"
#include "framework/time/clocks.h"

namespace zarn::Moxa::UI {

void TextNumberChange::Play(float start, float finish, float duration) {
  StartNumber = start;
  EndNumber = finish;
  // A duration given here also stays in force for later calls of Play without arguments.
  if (duration >= 0) {
    IsFixDuration = true;
    Duration = duration;
  }
  Play();
}

void TextNumberChange::Play() {
  if (!TextComponent) return;
  if (AreNearlyEqual(StartNumber, EndNumber)) return Stop(true);
  Show(StartNumber);
  m_curDuration = FindDuration();
  m_passTime = m_lastChangeTime = 0;
}

void TextNumberChange::Stop(bool setEndNumber) {
  m_passTime = -1;
  if (setEndNumber && TextComponent) Show(EndNumber);
}

float TextNumberChange::FindDuration() const {
  if (IsFixDuration) return Duration;
  const float range = MaxDurationChangeValue - MinDurationChangeValue;
  const float distance = std::abs(StartNumber - EndNumber) - MinDurationChangeValue;
  // With change values of 100 and 1100, a distance of 600 gives (600 - 100) / 1000 = 0.5, and a
  // linear curve then picks the middle between MinDuration and MaxDuration. Equal change values
  // would divide by zero, so they act as a threshold.
  const float share = range != 0 ? std::clamp(distance / range, 0.0f, 1.0f) : distance > 0 ? 1.0f : 0.0f;
  return MinDuration + (MaxDuration - MinDuration) * std::clamp(CurveDuration.Evaluate(share), 0.0f, 1.0f);
}

void TextNumberChange::Update() {
  if (m_passTime < 0 || !TextComponent) return;
  m_passTime += GameTime::deltaTime();
  m_lastChangeTime += GameTime::deltaTime();
  if (m_lastChangeTime < ChangeInterval) return;
  m_lastChangeTime -= ChangeInterval;
  const float share = m_curDuration > 0 ? std::min(1.0f, m_passTime / m_curDuration) : 1;
  Show(StartNumber + (EndNumber - StartNumber) * std::clamp(CurveNumberChange.Evaluate(share), 0.0f, 1.0f));
  // Tested after Show, so the last text is written with a share of 1 before the roll stops.
  if (m_passTime > m_curDuration) m_passTime = -1;
}

void TextNumberChange::Show(float number) {
  // Cuts downwards and doesn't round: with one decimal place 12.37 becomes 12.3, and with none
  // -0.5 becomes -1.
  const float scale = std::pow(10.0f, static_cast<float>(KeepDecimalPlaces));
  TextComponent->SetText(Format("{0}", std::floor(number * scale) / scale));
}

}  // namespace zarn::Moxa::UI

/*
 * Counts a number in the text of an object. OnEnter settles the range, the text and the width,
 * OnUpdate turns the time into a fraction of the clip, and Write rounds, pads and shows the
 * result. A text that held no number on entry is left alone.
 */
#include "app/cutscene/number_clip.h"

#include <algorithm>
#include <cmath>

#include "engine/core/format.h"
#include "engine/core/number.h"
#include "engine/ui/graphics/mesh_text.h"

namespace zarn::Vantor::ActionClips {

double NumberChangeRunetext::Rounded(double number) const {
  // With two decimals the scale is 100, so 1.256 becomes 126 and then 1.26; a negative KeepDecimal
  // counts as 0.
  const double scale = std::pow(10, std::max(KeepDecimal, 0));
  return std::nearbyint(number * scale) / scale;
}

std::string NumberChangeRunetext::ToText(float number) const {
  return Format("{0:F" + std::to_string(std::max(KeepDecimal, 0)) + "}", Rounded(static_cast<double>(number)));
}

float NumberChangeRunetext::TargetNumber() const {
  return m_isNum ? static_cast<float>(Rounded(ParseDouble(m_target->text()).value_or(0))) : 0;
}

void NumberChangeRunetext::OnEnter() {
  const Ptr<GameObject> object = actor();
  if (!object) return;
  const auto limits = object->GetComponent<NumberTextController>();
  if (limits && limits->isActiveAndEnabled()) {
    Number.From = limits->StartNumber;
    Number.To = limits->EndNumber;
    Number.Init();
  }
  m_target = object->GetOrAddComponent<MeshText>();
  m_isNum = ParseDouble(m_target->text()).has_value();
  // The original is read from the text only on a fresh start, not when the clip is entered again
  // without an exit.
  if (!m_startPlay) {
    Number.SetOriginal(TargetNumber());
    Number.TrySetOri2From();
    Number.InitCur();
  }
  // Has to come before Write, which pads to this width.
  m_maxNumLength = std::max(ToText(Number.From).size(), ToText(Number.To).size());
  Write();
  Number.Init();
  m_startPlay = true;
}

void NumberChangeRunetext::OnUpdate(float time) {
  if (!m_startPlay || !m_target) return;
  // A clip without length stays at fraction 0 instead of dividing by zero.
  Number.UpdateCur(length() == 0 ? 0 : time / length());
  Write();
}

void NumberChangeRunetext::Write() const {
  if (!m_isNum) return;
  std::string text = ToText(Number.MergeVal(TargetNumber()));
  const size_t width = !FillLeftZero  ? 0
                       : FixedFigures ? static_cast<size_t>(std::max(FixedStringLength, 0))
                                      : m_maxNumLength;
  // With a width of 3, "7" becomes "007"; a longer text is not cut.
  if (text.size() < width) text.insert(0, width - text.size(), '0');
  if (text != m_target->text()) m_target->SetText(text);
}

}  // namespace zarn::Vantor::ActionClips

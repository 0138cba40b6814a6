/*
 * Turns a reference value into one from 0 to 1, or DefVal, and offers it to its targets in each
 * Update. The reference comes from the listeners of GetRefValue or, without an answer, from the
 * distance to the listener, scaled by the first range that lies in its direction. NaN stands for
 * no distance and leads to DefVal. Targets are bound late, when the value changes, and keep the
 * last value so that tiny changes are not passed on.
 */
#include "app/audio/sonavox_aisac_control.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "app/audio/movie/sonavox_movie_assist.h"
#include "app/audio/sonavox_audio_assist.h"
#include "app/audio/sonavox_audio_manager.h"

namespace zarn::Moxa::Sonavox {

Ptr<SonavoxAudioAssist> FindAudioAssist(const Ptr<GameObject>& object) {
  return object ? object->GetComponentInChildren<SonavoxAudioAssist>(true) : nullptr;
}

// ---- Targets

bool SonavoxAisacControl::ControlTarget::IsBound() const {
  return Audio ||
         std::ranges::any_of(AudioAssists, [](const Ptr<SonavoxAudioAssist>& assist) { return static_cast<bool>(assist); });
}

void SonavoxAisacControl::ControlTarget::tryAddToAudioAssistList(Ptr<GameObject> object) {
  if (const Ptr<SonavoxAudioAssist> assist = FindAudioAssist(object)) AudioAssists.push_back(assist);
}

void SonavoxAisacControl::ControlTarget::tryFindTarget() {
  if (IsBound()) return;
  AudioAssists.clear();
  m_effectAisacValue = -1;
  const auto manager = SonavoxAudioManager::Instance();
  if (Type == SpecialTargetType::BGMSource) {
    if (manager && manager->BgmControl) Audio = manager->BgmControl->Source;
  } else if (Type == SpecialTargetType::Custom) {
    if (Target) tryAddToAudioAssistList(&Target->gameObject());
  } else if (GameUtility::IsSpecialTargetMoreThanOne(Type)) {
    const auto targets = GameUtility::GetSpecialTargets(Type, "");
    for (const Ptr<GameObject>& object : *targets) tryAddToAudioAssistList(object);
  } else {
    tryAddToAudioAssistList(GameUtility::GetSpecialTarget(Type, BindName));
  }
}

void SonavoxAisacControl::ControlTarget::SetAisac(const std::string& aisac, float value) {
  constexpr float leastChange = 0.001f;
  // It compares with the last value taken over, so slow drift adds up: from 0.5, 0.5004 is no
  // change, but 0.5011 is.
  const bool hasChanged = std::abs(m_effectAisacValue - value) >= leastChange;
  if (hasChanged) {
    tryFindTarget();
    m_effectAisacValue = value;
  }
  const auto manager = SonavoxAudioManager::Instance();
  if (!manager) return;
  const auto set = [&](const Ptr<SoundSource>& source) {  // a component borrows another one after each pause
    if (source && (hasChanged || !source->HasControl(aisac))) manager->SetAisacControl(source, aisac, m_effectAisacValue);
  };
  set(Audio);
  for (const Ptr<SonavoxAudioAssist>& assist : AudioAssists) {
    if (!assist) continue;
    set(assist->ThreeDSource);
    set(assist->TwoDSource);
  }
}

// ---- Its life

void SonavoxAisacControl::Awake() {
  std::erase_if(Targets, [](const ControlTarget& target) { return target.Type == SpecialTargetType::None; });
  // A range of 4 gives 0.25; 0 stays 0, which takes the axis out of the distance and avoids
  // dividing by zero.
  const auto invert = [](float range) { return range == 0 ? 0 : 1 / range; };
  m_listRangeParams.clear();
  for (const Vector3 range : ListRange) m_listRangeParams.push_back({invert(range.x), invert(range.y), invert(range.z)});
}

void SonavoxAisacControl::Update() {
  m_refValue = getReferenceVal();
  m_aisacValue = getAisacVal(m_refValue);
  for (ControlTarget& target : Targets) target.SetAisac(Aisac, m_aisacValue);
}

void SonavoxAisacControl::OnDestroy() {
  // The targets may live on, so they get DefVal instead of keeping the last value.
  for (ControlTarget& target : Targets) target.SetAisac(Aisac, DefVal);
}

// ---- Its value

Ptr<Transform> SonavoxAisacControl::listener() {
  const auto manager = SonavoxAudioManager::Instance();
  if (!m_listener && manager && manager->DefaultListener) m_listener = &manager->DefaultListener->transform();
  return m_listener;
}

void RefValueEvent::remove(const Delegate<float()>& listener) {
  const auto last = std::find(listeners.rbegin(), listeners.rend(), listener);
  // A reverse iterator's base is one element further on, so the base of the next one is the
  // element found. Of equal listeners the latest added goes.
  if (last != listeners.rend()) listeners.erase(std::next(last).base());
}

std::optional<float> RefValueEvent::Ask() const {
  std::optional<float> answer;
  // It goes through a copy, since a listener may add or remove others while it answers.
  for (const Delegate<float()>& listener : List<Delegate<float()>>(listeners)) {
    if (listener) answer = listener();
  }
  return answer;
}

float SonavoxAisacControl::getReferenceVal() {
  const std::optional<float> value = GetRefValue.Ask();
  return value ? *value : getDistanceVal();
}

float SonavoxAisacControl::getAisacVal(float refVal) const {
  // NaN fails both comparisons, so it needs a test of its own.
  if (std::isnan(refVal) || refVal < std::min(ZeroRefVal, OneRefVal) || refVal > std::max(ZeroRefVal, OneRefVal))
    return DefVal;
  // The two may stand in either order: with zero at 10 and one at 2, a value of 4 gives -6 / -8 =
  // 0.75. Equal ones would divide by zero.
  return ZeroRefVal == OneRefVal ? 0 : std::clamp((refVal - ZeroRefVal) / (OneRefVal - ZeroRefVal), 0.f, 1.f);
}

float SonavoxAisacControl::getDistanceVal() {
  constexpr float none = std::numeric_limits<float>::quiet_NaN();
  if (!listener() || (InvalidateMovie && InvalidateMovie->Audio)) return none;
  const Vector3 way = listener()->position() - transform().position();
  const int32_t range = posInValidRangeRough(way.x, way.y, way.z);
  if (range < 0) return none;
  const Vector3 unit = m_listRangeParams[static_cast<size_t>(range)];
  // With a range of (5, 0, -5) and a way of (3, 9, -4) this is (0.6, 0, 0.8), whose length is 1:
  // the edge of the range.
  const Vector3 scaled{way.x * unit.x, way.y * unit.y, way.z * unit.z};
  return std::sqrt(scaled.Dot(scaled));
}

// Zero agrees only with zero, not with either sign.
bool SonavoxAisacControl::samePlusMinus(float a, float b) { return (a > 0) == (b > 0) && (a < 0) == (b < 0); }

int32_t SonavoxAisacControl::posInValidRangeRough(float x, float y, float z) const {
  const auto admits = [](float range, float way) { return range == 0 || samePlusMinus(range, way); };
  for (size_t i = 0; i < ListRange.size(); ++i) {
    const Vector3 range = ListRange[i];
    if (admits(range.x, x) && admits(range.y, y) && admits(range.z, z)) return static_cast<int32_t>(i);
  }
  return -1;
}

}  // namespace zarn::Moxa::Sonavox

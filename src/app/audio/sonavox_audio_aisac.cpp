/*
 * Each frame the listener's distance from this object is scaled to a value between 0 and 1 and
 * written to a named control of the bound sounds. UpdateAisac first binds targets that have no
 * sound yet, then chooses between the scaled distance and DefaultVal, and SetAisacValue hands the
 * result to the manager. Awake must have found a listener; without one, updates do nothing.
 */
#include "app/audio/sonavox_audio_aisac.h"

#include <algorithm>
#include <cmath>

#include "app/audio/movie/sonavox_movie_assist.h"
#include "app/audio/sonavox_audio_assist.h"
#include "app/audio/sonavox_audio_manager.h"

namespace zarn::Moxa::Sonavox {

void SonavoxAudioAisac::Awake() {
  const auto manager = SonavoxAudioManager::Instance();
  if (manager && manager->DefaultListener) m_listener = &manager->DefaultListener->transform();
  std::erase_if(Targets, [](const ControlTarget& target) { return target.Type == SpecialTargetType::None; });
}

// ---- Whose sounds

void SonavoxAudioAisac::AutoBind(bool force) {
  for (ControlTarget& target : Targets) {
    // An unforced pass takes only targets with neither kind of sound, so one whose object appears
    // later is tried again at each update.
    if (force || (!target.Audio && !target.AudioAssist)) AddAudioPlayer(target);
  }
}

void SonavoxAudioAisac::AddAudioPlayer(ControlTarget& target) {
  if (target.Type == SpecialTargetType::None) return;
  if (target.Type == SpecialTargetType::BGMSource) {
    const auto manager = SonavoxAudioManager::Instance();
    if (manager && manager->BgmControl) target.Audio = manager->BgmControl->Source;
    return;
  }
  // A Custom target keeps the Target it was given. For other types a failed search leaves the
  // former one in place.
  if (target.Type != SpecialTargetType::Custom) {
    const Ptr<GameObject> found = GameUtility::GetSpecialTarget(target.Type, target.BindName, false);
    if (found) target.Target = &found->transform();
  }
  if (target.Target) target.AudioAssist = FindAudioAssist(&target.Target->gameObject());
}

// ---- Its value

void SonavoxAudioAisac::UpdateAisac() {
  if (!m_listener) return;
  AutoBind(false);
  const auto isBound = [](const ControlTarget& target) { return target.Audio || target.AudioAssist; };
  if (std::ranges::none_of(Targets, isBound)) return;
  const Vector3 way = m_listener->position() - transform().position();
  const float distance = std::hypot(way.x, way.y);
  const bool isNear = distance >= std::min(ZeroVal, OneVal) && distance <= std::max(ZeroVal, OneVal);
  if (CheckConditionNotEffect() || !CheckRegion() || !isNear) return SetAisacValue(DefaultVal);
  // ZeroVal may be the larger bound, which turns the scale round: with ZeroVal 10 and OneVal 2, a
  // distance of 4 gives (4 - 10) / (2 - 10) = 0.75. Equal bounds give 0 instead of a division by
  // zero.
  SetAisacValue(ZeroVal == OneVal ? 0 : std::clamp((distance - ZeroVal) / (OneVal - ZeroVal), 0.f, 1.f));
}

void SonavoxAudioAisac::SetAisacValue(float value) {
  const auto manager = SonavoxAudioManager::Instance();
  if (!manager) return;
  AisacVal = value;
  for (const ControlTarget& target : Targets) {
    // The manager takes a null source to mean the music, so empty sources have to be skipped here.
    if (target.Audio) manager->SetAisacControl(target.Audio, Aisac, value);
    if (!target.AudioAssist) continue;
    if (target.AudioAssist->ThreeDSource) manager->SetAisacControl(target.AudioAssist->ThreeDSource, Aisac, value);
    if (target.AudioAssist->TwoDSource) manager->SetAisacControl(target.AudioAssist->TwoDSource, Aisac, value);
  }
}

bool SonavoxAudioAisac::CheckRegion() const {
  if (!m_listener) return false;
  const Vector3 way = m_listener->position() - transform().position();
  // The axes belong to the quarters on both sides: an offset of (0, 2) fits LeftTop and RightTop.
  // With no Regions nothing fits, and DefaultVal is set.
  return std::ranges::any_of(Regions, [&](RegionType region) {
    const bool isLeft = region == RegionType::LeftTop || region == RegionType::LeftBottom;
    const bool isTop = region == RegionType::LeftTop || region == RegionType::RightTop;
    return (isLeft ? way.x <= 0 : way.x >= 0) && (isTop ? way.y >= 0 : way.y <= 0);
  });
}

bool SonavoxAudioAisac::CheckConditionNotEffect() const {
  return std::ranges::any_of(Conditions, [](const Condition& condition) {
    return condition.MovieAssist && CheckSonavoxMovieAssistNoAudio(condition.MovieAssist);
  });
}

bool SonavoxAudioAisac::CheckSonavoxMovieAssistNoAudio(Ptr<SonavoxMovieAssist> movie) { return !movie || !movie->AudioOn(); }

}  // namespace zarn::Moxa::Sonavox

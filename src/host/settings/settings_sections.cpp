/*
 * Holds the parts of the sections that do more than store a value: turning strengths into whole
 * levels, choosing between the values for phones and for other devices, finding a language, and
 * raising events. The `Init` methods run after a section was replaced as a whole; they fill in
 * what is still empty and tell listeners, since the saved values were written to the fields
 * without any setter. Entries of the sound settings are found by name in short lists.
 */
#include "host/settings/settings_sections.h"

#include <algorithm>

#include "config/xlsx/i18n.h"
#include "config/xlsx/language_settings.h"
#include "engine/core/number.h"
#include "framework/asset/asset_manager.h"
#include "framework/native/criteria.h"
#include "framework/native/host_info.h"
#include "host/settings/settings_manager.h"

namespace zarn {

using Moxa::Criteria;
using XlsxReader::ErrType;

namespace {

// The first language for this device that the game has texts in; empty when there is none.
std::string DeviceLanguage() {
  const LanguageSettingsRow row = MiscSettings::CurrentLanguageSettingConfig();
  if (!row) return "";
  for (const std::string& language : row.Lans()) {
    // The lookup is silent because a language without texts is an expected case here; the next one
    // is tried.
    if (Xlsx::i18n().Get(language, ErrType::Silent)) return language;
  }
  return "";
}

}  // namespace

// Halves go to the even level: 0.25 gives 2.5 and thus 2, while 0.75 gives 7.5 and thus 8.
void CameraSettings::SetShakeStrength(float strength) { shakeLevel = RoundHalfEven(strength * 10); }

int32_t CameraSettings::BreedFightZLevel() const {
  const auto choice = static_cast<size_t>(breedFightZLevelMobileIdx);
  // The list isn't saved but the index is, so the index may lie past the end; the general level
  // then serves.
  if (!Criteria::UseMobileUI || breedFightZLevelMobileIdx < 0 || choice >= breedZLevelMobileAvailables.size()) {
    return breedFightZLevel;
  }
  constexpr float narrowAspect = 1.78f;
  const CameraLevelMobile& levels = breedZLevelMobileAvailables[choice];
  // A screen of 16:9 has about 1.778 and counts as narrow, one of 20:9 doesn't. Without a camera
  // the aspect is -1, which also gives the narrow level.
  return battleCameraAspect < narrowAspect ? levels.levelNarrowScreen : levels.levelStandard;
}

void CameraSettings::SetBreedFightZLevel(int32_t level) {
  // Ignored on phones, where `SetBreedFightZLevelMobile` makes the choice.
  if (!Criteria::UseMobileUI) breedFightZLevel = level;
}

void MiscSettings::SetActionDisplayType(zarn::ActionDisplayType type) {
  if (type == actionDisplayType) return;
  // Stored before the event, so that listeners who ask the property get the new value.
  actionDisplayType = type;
  OnActionDisplayTypeChanged.Raise(type);
}

// Phones and other devices have separate choices, and the setter picks the field by the same test.
bool MiscSettings::HideDamageNum() const { return Criteria::UseMobileUI ? hideDamageNumMobile : hideDamageNum; }
void MiscSettings::SetHideDamageNum(bool isHidden) {
  (Criteria::UseMobileUI ? hideDamageNumMobile : hideDamageNum) = isHidden;
}

bool MiscSettings::IsOn(int32_t key) const {
  const int32_t* value = autoSummon.Find(key);
  // A key that was never set counts as off.
  return value != nullptr && *value > 0;
}

void MiscSettings::SetStyleTier(const std::string& name, int32_t index) {
  styleSettings[name] = index;
  OnStyleSettingsChanged.Raise();
}

LanguageSettingsRow MiscSettings::CurrentLanguageSettingConfig() {
  return Xlsx::LanguageSettings().Get(Moxa::Native::HostInfo::systemLanguage, ErrType::Silent);
}

std::string MiscSettings::DefaultLanguage() {
  const std::string language = DeviceLanguage();
  if (!language.empty()) return language;
  const auto assets = Moxa::Asset::AssetManagerBase::Instance();
  // The configured fallback needs the asset manager; before that exists, the fixed one is used.
  return assets ? assets->ConstConfig.FallbackLanguage : FallbackLanguage();
}

void MiscSettings::Init() {
  // Only an empty language is replaced, so a saved choice survives each `Init`.
  if (language.empty()) language = DeviceLanguage();
  if (language.empty()) language = FallbackLanguage();
  // Switches that are off stay in the map as 0, so it is empty only when nothing was ever chosen,
  // and these defaults can't undo a choice.
  if (autoSummon.empty()) {
    SetAutoSummonLight(true);
    SetAutoSummonTentacle(true);
    SetRcDisableAutoJumpDrop(false);
  }
}

void Plexin::Extensions::VibrationSettings::SetStrength(float strength) { level = RoundHalfEven(strength * 100); }

// ---- Sound

namespace Moxa::Sonavox {

namespace {

// Gives the first entry of that name or null. The pointer leads into the vector and is void once
// an entry is added.
template <class T> auto FindEntry(T& entries, std::string std::ranges::range_value_t<T>::*key, const std::string& name) {
  const auto found = std::ranges::find(entries, name, key);
  return found == entries.end() ? nullptr : &*found;
}

std::string DetectVoice() {
  const LanguageSettingsRow row = MiscSettings::CurrentLanguageSettingConfig();
  const std::string language = row ? row.Language() : "";
  // Part of the name is enough. A missing row leaves the name empty and ends at "enu".
  if (language.find("Chinese") != std::string::npos) return "chs";
  return language.find("Japanese") != std::string::npos ? "jpn" : "enu";
}

}  // namespace

void AudioSettings::SetVolume(const std::string& category, float value) {
  // An unknown category is ignored, and 1.5 is stored as 1.
  if (VolumeEntry* entry = FindEntry(VolumeList, &VolumeEntry::Category, category))
    entry->Volume = std::clamp(value, 0.f, 1.f);
}
float AudioSettings::GetVolume(const std::string& category) const {
  const VolumeEntry* entry = FindEntry(VolumeList, &VolumeEntry::Category, category);
  return entry != nullptr ? entry->Volume : 0;
}

void AudioSettings::SetVoice(const std::string& category, const std::string& language) {
  if (VoiceEntry* entry = FindEntry(VoiceList, &VoiceEntry::Category, category)) entry->Language = language;
}
std::string AudioSettings::GetVoice(const std::string& category) const {
  const VoiceEntry* entry = FindEntry(VoiceList, &VoiceEntry::Category, category);
  return entry != nullptr ? entry->Language : "";
}

void AudioSettings::SetSelectorLabel(const std::string& selector, const std::string& label) {
  if (SelectorEntry* entry = FindEntry(SelectorList, &SelectorEntry::Selector, selector)) entry->Label = label;
  else SelectorList.push_back({selector, label});
}
std::string AudioSettings::GetSelectorLabel(const std::string& selector) const {
  const SelectorEntry* entry = FindEntry(SelectorList, &SelectorEntry::Selector, selector);
  return entry != nullptr ? entry->Label : "";
}

void AudioSettings::Init() {
  // The flag is cleared as it is read and saved that way, so detection doesn't repeat at the next
  // start. The defaults were recorded before this, so `Restore` brings an authored flag back.
  if (std::exchange(NeedAutoDetect, false)) {
    const std::string language = DetectVoice();
    for (VoiceEntry& voice : VoiceList) {
      voice.Language = language;
      // Has an effect only where the volumes have an entry of the same category.
      SetVolume(voice.Category, 1);
    }
  }
  OnReplaced.Raise();
}

void AudioSettings::tryFixMobileSettings() {
  if (!FindEntry(VoiceList, &VoiceEntry::Category, "SYS_VOICE")) return;
  const std::string language = GetVoice("SYS_VOICE");
  for (VoiceEntry& voice : VoiceList) voice.Language = language;
  // With "none" as the language, the battle voices are muted through their volume.
  SetVolume("BATTLE_VOICE", language == "none" ? 0 : 1);
  SetSelectorLabel("voice_type", language == "chs" ? "off" : "on");
}

}  // namespace Moxa::Sonavox

// ---- Input and network

void InputSettings::Init() {
  // Raised even for unchanged values, since `Init` can't tell which of them the replacement
  // touched.
  OnShowHealthFlaskChanged.Raise(showHealthFlask);
  OnShowTouchWithControllerChanged.Raise(showTouchWithController);
  OnActorSpecializedDeadZoneChanged.Raise(actorSpecializedDeadZone);
}

void NetworkSettings::Init() {
  const auto manager = SettingsManager::Instance();
  // An id of its own wins; the one in `MiscSettings` only fills the gap.
  if (lastServerId.empty() && manager) lastServerId = manager->MiscSettings->lastServerId;
}

}  // namespace zarn

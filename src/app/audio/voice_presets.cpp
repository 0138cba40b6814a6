// What the player has chosen of sound, and presets: tables that set much of it at once.
#include <algorithm>
#include <cmath>

#include "app/audio/sonavox_audio_manager.h"
#include "host/utility/trans_query.h"
#include "host/values/simple_config.h"

namespace zarn::Moxa::Sonavox {

namespace {

// Names of the tables in a preset. Each is optional, and its columns after the first are named
// after the controls they set.
constexpr const char* volumes = "VolumeControl";
constexpr const char* voices = "VoiceControl";
constexpr const char* selectors = "SelectorControl";

// Its first column holds the IDs again.
std::vector<std::string> ControlsOf(const SimpleConfig& config, const std::string& table) {
  if (!config.HasDataSet(table)) return {};
  std::vector<std::string> names = config.GetColNames(table);
  // Columns "ID", "A" and "B" give "A" and "B".
  if (!names.empty()) names.erase(names.begin());
  return names;
}

}  // namespace

// ---- Volumes and labels

void SonavoxAudioManager::ApplyAudioSettings() {
  // A copy, because SetVolume writes to the same settings while the loop runs.
  const auto volumeList = AudioSettings->VolumeList;
  for (const auto& entry : volumeList) SetVolume(entry.Category, entry.Volume);
  const auto selectorList = AudioSettings->SelectorList;
  // These labels come from the settings, so they needn't be saved again.
  for (const auto& entry : selectorList) SetSelectorLabel(entry.Label, true, false);
}

void SonavoxAudioManager::RestoreAudioSettings() { AudioSettings->Restore(); }

void SonavoxAudioManager::SetVolume(const std::string& category, float value) {
  // Stored even when there is no engine, so that ApplyAudioSettings can hand the value on later.
  AudioSettings->SetVolume(category, value);
  if (const auto engine = AudioEngine::Instance()) engine->SetCategoryVolume(category, value);
}

float SonavoxAudioManager::GetVolume(const std::string& category) {
  constexpr float drift = 0.01f;
  const float volume = AudioSettings->GetVolume(category);
  const auto engine = AudioEngine::Instance();
  // One that the player can't set is none of ours: asking for it must not silence it.
  const bool isOurs =
      std::ranges::any_of(AudioSettings->VolumeList, [&](const auto& entry) { return entry.Category == category; });
  // Reading also repairs: with 80 stored, an engine at 50 is set back to 80, while 79.995 is
  // within the drift and stays.
  if (isOurs && engine && std::abs(engine->CategoryVolume(category) - volume) > drift)
    engine->SetCategoryVolume(category, volume);
  return volume;
}

std::string SonavoxAudioManager::GetCategoryLanguage(const std::string& category) const {
  return AudioSettings->GetVoice(category);
}

void SonavoxAudioManager::SetSelectorLabel(const std::string& label, bool isDefault, bool save) {
  // The selector is looked up from the label, so an empty or unknown label changes nothing.
  const std::string selector = label.empty() ? "" : GetSelector(label);
  if (selector.empty()) return;
  if (const auto engine = AudioEngine::Instance()) engine->SetGlobalLabel(selector, label, isDefault);
  if (save) AudioSettings->SetSelectorLabel(selector, label);
}

std::string SonavoxAudioManager::GetDefaultSelectorLabel(const std::string& selector) const {
  const auto engine = AudioEngine::Instance();
  return engine ? engine->DefaultLabel(selector) : "";
}

// ---- Presets

Ptr<SimpleConfig> SonavoxAudioManager::FindPreset(const std::string& settingName) const {
  return TransQuery::Query<SimpleConfig>(&transform(), settingName);
}

// Cells that are empty or negative leave their control alone, and so does a row that doesn't exist.
void SonavoxAudioManager::ApplyPreset(const SimpleConfig& config, int32_t row) {
  // The setters used here also store the values, so a preset outlasts the call and GetVoiceSetting
  // can recognise it later.
  for (const std::string& category : ControlsOf(config, volumes)) {
    const int32_t volume = config.GetCellInt(volumes, row, category);
    if (volume >= 0) SetVolume(category, static_cast<float>(volume));
  }
  for (const std::string& category : ControlsOf(config, voices)) {
    const std::string language = config.GetCellStr(voices, row, category);
    if (!language.empty()) SetCategoryLanguage(category, language);
  }
  for (const std::string& selector : ControlsOf(config, selectors)) {
    // Empty cells need no check here, as SetSelectorLabel ignores an empty label. It is set as the
    // default because GetVoiceSetting compares with the default label.
    SetSelectorLabel(config.GetCellStr(selectors, row, selector), true, true);
  }
}

void SonavoxAudioManager::SetVoiceSetting(const std::string& settingName, const std::string& option) {
  const Ptr<SimpleConfig> config = FindPreset(settingName);
  if (config) ApplyPreset(*config, config->GetRowIndex("ID", option));
}
void SonavoxAudioManager::SetVoiceSetting(const std::string& settingName, int32_t option) {
  if (const Ptr<SimpleConfig> config = FindPreset(settingName)) ApplyPreset(*config, option);
}

// Works by elimination: all rows are candidates at first, and each column drops those that
// contradict the present state. Say volume cells are 100, 50 and 50 and the volume is 50: row 0
// goes. If the voice cells of rows 1 and 2 are "A" and "B" and "B" is set, row 1 goes and the
// answer is 2.
int32_t SonavoxAudioManager::GetVoiceSetting(const std::string& settingName) {
  const Ptr<SimpleConfig> config = FindPreset(settingName);
  if (!config) return 0;
  List<int32_t> rows;
  for (int32_t row = 0; row < config->RowCount(); ++row) rows.push_back(row);

  // True once a single row is left. The walk may end before all columns were looked at.
  const auto narrow = [&](const char* table, auto&& fits) {
    for (const std::string& column : ControlsOf(*config, table)) {
      // The present value is fetched once for the column; the function returned then tests each
      // row against it.
      const auto fitsNow = fits(column);
      // Backwards, so that removing a row doesn't shift those still to be tested.
      for (size_t i = rows.size(); i-- > 0;) {
        if (!fitsNow(rows[i])) rows.RemoveAt(i);
        if (rows.size() == 1) return true;
      }
    }
    return false;
  };
  const auto sameText = [&](const char* table, const std::string& column, const std::string& current) {
    // Column and value are captured by copy, because the test outlives the call that makes it.
    return [&config, table, column, current](int32_t row) {
      const std::string cell = config->GetCellStr(table, row, column);
      return cell.empty() || cell == current;
    };
  };
  const bool isFound =
      narrow(volumes,
             [&](const std::string& column) {
               return [&config, column, current = GetVolume(column)](int32_t row) {
                 constexpr float tolerance = 0.2f;
                 const int32_t cell = config->GetCellInt(volumes, row, column);
                 // A negative cell fits any volume, since ApplyPreset would leave that control
                 // alone. Cells are whole numbers and volumes aren't: 50 fits 49.9 but not 49.7.
                 return cell < 0 || std::abs(static_cast<float>(cell) - current) <= tolerance;
               };
             }) ||
      narrow(voices, [&](const std::string& column) { return sameText(voices, column, GetCategoryLanguage(column)); }) ||
      narrow(selectors,
             [&](const std::string& column) { return sameText(selectors, column, GetDefaultSelectorLabel(column)); });
  // No row left, or several that can't be told apart, both give 0. Later tables are consulted only
  // while the earlier ones haven't settled it.
  return isFound ? rows[0] : 0;
}

std::string SonavoxAudioManager::GetVoiceSettingStr(const std::string& settingName) {
  const Ptr<SimpleConfig> config = FindPreset(settingName);
  if (!config) return "";
  for (const char* table : {volumes, voices}) {
    // The first table present supplies the ID, volumes before voices. When no row was singled out,
    // this is the ID of row 0.
    if (config->HasDataSet(table)) return config->GetCellStr(table, GetVoiceSetting(settingName), "ID");
  }
  return "";
}

}  // namespace zarn::Moxa::Sonavox

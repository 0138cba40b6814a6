// When cue sheets are loaded, and when they go again. What still sounds is never cut off: its sheet waits.
#include <algorithm>

#include "app/audio/sonavox_audio_manager.h"

namespace zarn::Moxa::Sonavox {

// A true answer also restarts the count from 0, so asking twice in one frame would give false the
// second time.
bool CueSheetLifeCheck::NeedCheck() {
  if (LastCheckPassTime <= Interval) return false;
  LastCheckPassTime = 0;
  return true;
}

// True means that the sheet may be unloaded: no code holds it, it is not a default one, and the
// music does not use it.
bool SonavoxAudioManager::IsCueSheetNoLimit(const std::string& name) const {
  const CueSheetState* state = m_cueSheet2State.Find(name);
  const bool isHeld = state != nullptr && state->CodeForceHold;
  return !isHeld && !DefaultCueSheets.Contains(name) && !(BgmControl && BgmControl->IsCueSheetInUse(name));
}

// A sheet the engine doesn't know, or any sheet when there is no engine, counts as idle, so its
// entry here can still be removed.
bool SonavoxAudioManager::IsCueSheetIdle(const std::string& cueSheetName) const {
  const auto engine = AudioEngine::Instance();
  return !engine || !engine->HasSheet(cueSheetName) || engine->ReadyToRelease(cueSheetName);
}

// The sheet's name is handed back even when the answer is false. Sheets that wait to be unloaded
// or switched still count as alive.
bool SonavoxAudioManager::IsCueSheetAlive(const std::string& cue, std::string& cueSheet) const {
  cueSheet = GetCueSheet(cue);
  const CueSheetState* state = cueSheet.empty() ? nullptr : m_cueSheet2State.Find(cueSheet);
  return state != nullptr && state->Status != CueSheetStatus::None;
}

// A name without an entry is ignored, so a hold can't be set ahead of loading.
void SonavoxAudioManager::SetCueSheetHold(const std::string& cueSheetName, bool hold) {
  if (CueSheetState* state = m_cueSheet2State.Find(cueSheetName)) state->CodeForceHold = hold;
}

// ---- Loading

bool SonavoxAudioManager::LoadCueSheet(const std::string& cueSheetName) {
  if (cueSheetName.empty()) return false;
  CueSheetState* state = m_cueSheet2State.Find(cueSheetName);
  switch (state != nullptr ? state->Status : CueSheetStatus::None) {
    case CueSheetStatus::None: AddCueSheet(cueSheetName); return true;
    case CueSheetStatus::Loaded: return true;
    // The sheet is still registered, so calling off the unload is enough.
    case CueSheetStatus::WaitUnload: state->Status = CueSheetStatus::Loaded; return true;
    // This gives false while the sheet still sounds; otherwise it comes back in the new language.
    case CueSheetStatus::WaitSwitchLanguage: return TrySwitchCueSheetLanguage(cueSheetName, true);
  }
  return false;
}

void SonavoxAudioManager::AddCueSheet(const std::string& name) {
  const CueSheetVariant* variant = m_audioCollection ? m_audioCollection->FindVariant(name) : nullptr;
  if (variant == nullptr) return;
  if (const auto engine = AudioEngine::Instance()) engine->RegisterSheet(name, variant->SheetFile, variant->WaveFile);
  CueSheetState& state = m_cueSheet2State[name] = {};
  state.Status = CueSheetStatus::Loaded;
  if (static_cast<int32_t>(m_cueSheet2State.size()) == CSLifeCheck.MaxLoadedCount) ReleaseIdleCueSheets(name);
}

// The longest idle go first. The newcomer, whose cue is about to play, stays.
void SonavoxAudioManager::ReleaseIdleCueSheets(const std::string& newcomer) {
  // The names are copied out first because UnloadCueSheet erases entries, which must not happen
  // while the map is being walked.
  std::vector<std::pair<float, std::string>> names;
  for (const auto& [name, state] : m_cueSheet2State) {
    if (name != newcomer) names.emplace_back(state.IdleTime, name);
  }
  std::ranges::stable_sort(names, std::greater(), &std::pair<float, std::string>::first);
  int32_t released = 0;
  for (const auto& [idleTime, name] : names) {
    if (released == CSLifeCheck.ReachMaxReleaseCount) return;
    // Only sheets that are really gone count towards the limit, 10 by default. One that still
    // sounds is marked to go later, and the loop moves on to the next.
    if (UnloadCueSheet(name)) ++released;
  }
}

// ---- Unloading

bool SonavoxAudioManager::UnloadCueSheet(const std::string& cueSheetName) {
  // True means that the sheet has no entry any more, which includes a name that had none to begin
  // with. False means that it is protected or still sounds.
  CueSheetState* state = m_cueSheet2State.Find(cueSheetName);
  if (state == nullptr) return true;
  // This comes before any change of status, so a protected sheet is not marked as waiting.
  if (!IsCueSheetNoLimit(cueSheetName)) return false;
  // The pending language is still recorded in the collection, but the sheet is not loaded again.
  if (state->Status == CueSheetStatus::WaitSwitchLanguage) return TrySwitchCueSheetLanguage(cueSheetName, false);
  if (state->Status == CueSheetStatus::None) {
    m_cueSheet2State.erase(cueSheetName);
    return true;
  }
  if (!IsCueSheetIdle(cueSheetName)) {
    // UpdateCueSheetState tries again in each frame, unless LoadCueSheet takes the sheet back
    // first.
    state->Status = CueSheetStatus::WaitUnload;
    return false;
  }
  RemoveCueSheet(cueSheetName);
  return true;
}

void SonavoxAudioManager::RemoveCueSheet(const std::string& name) {
  if (const auto engine = AudioEngine::Instance()) engine->UnregisterSheet(name);
  m_cueSheet2State.erase(name);
}

void SonavoxAudioManager::UnloadAllCueSheet() {
  // A copy again, since each unload may erase from the map.
  List<std::string> names;
  for (const auto& [name, state] : m_cueSheet2State) names.push_back(name);
  for (const std::string& name : names) UnloadCueSheet(name);
}

// ---- Languages

bool SonavoxAudioManager::TrySwitchCueSheetLanguage(const std::string& name, bool needReload) {
  const CueSheetState* state = m_cueSheet2State.Find(name);
  if (state == nullptr || !IsCueSheetIdle(name)) return false;
  // This must be a copy, as RemoveCueSheet erases the state it comes from. The sheet is
  // unregistered under its old language, and the new one is set before AddCueSheet looks up the
  // files.
  const std::string language = state->SwitchLanguage;
  RemoveCueSheet(name);
  m_audioCollection->SetCueSheetLanguage(name, language);
  if (needReload) AddCueSheet(name);
  return true;
}

// Sheets with a live entry are marked and switched at once if they are idle; those still sounding
// stay marked for later. For the others it is enough to note the language, which their next load
// will use. A further change while a sheet waits simply replaces the language it waits for.
void SonavoxAudioManager::SetCategoryLanguage(const std::string& category, const std::string& language) {
  AudioSettings->SetVoice(category, language);
  if (!m_audioCollection) return;
  for (const std::string& name : m_audioCollection->SetCategoryLanguage(category, language)) {
    CueSheetState* state = m_cueSheet2State.Find(name);
    if (state != nullptr && state->Status != CueSheetStatus::None) {
      state->SwitchLanguage = language;
      state->Status = CueSheetStatus::WaitSwitchLanguage;
      TrySwitchCueSheetLanguage(name, true);
    } else {
      m_audioCollection->SetCueSheetLanguage(name, language);
    }
  }
}

// ---- Each frame

void SonavoxAudioManager::UpdateCueSheetState(float delta) {
  CSLifeCheck.LastCheckPassTime += delta;
  const bool isCheckDue = CSLifeCheck.NeedCheck();
  m_tempCueSheets.clear();
  for (auto& [name, state] : m_cueSheet2State) {
    state.IdleTime += delta;
    const bool isWaiting = state.Status == CueSheetStatus::WaitUnload || state.Status == CueSheetStatus::WaitSwitchLanguage;
    // Waiting sheets are tried in each frame, but idle ones only when a check is due, by default
    // after more than 5 seconds, and only once they have been idle for over 180. Protected sheets
    // may be gathered too; UnloadCueSheet refuses them.
    if (isWaiting || (isCheckDue && state.IdleTime > CSLifeCheck.MaxIdleTime)) m_tempCueSheets.push_back(name);
  }
  for (const std::string& name : m_tempCueSheets) {
    const CueSheetState* state = m_cueSheet2State.Find(name);
    // Nobody has asked for the sheet at this point, so it goes without a reload. The next
    // LoadCueSheet brings it back in the new language.
    if (state != nullptr && state->Status == CueSheetStatus::WaitSwitchLanguage) TrySwitchCueSheetLanguage(name, false);
    else UnloadCueSheet(name);
  }
}

}  // namespace zarn::Moxa::Sonavox

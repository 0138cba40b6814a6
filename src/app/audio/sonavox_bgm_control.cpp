/*
 * Keeps one piece of music playing and remembers the one before it. Play and Stop act on the
 * manager first and then call Note, which moves the present piece to the previous one, where
 * Revert finds it. The old cue sheet is given back only after that. UpdateInfo has to be called
 * regularly, as it starts pieces with an end again.
 */
#include "app/audio/sonavox_bgm_control.h"

#include <algorithm>

#include "app/audio/sonavox_audio_manager.h"

namespace zarn::Moxa::Sonavox {

namespace {

constexpr const char* noMusic = "NoBgm";
constexpr const char* sameMusic = "ContinueBgm";

}  // namespace

// ---- What plays

void CueBlock::Reset() {
  Cue.clear();
  Block.clear();
  Playback = invalidPlayback;
}
// The call is qualified so that it stays in the base. A virtual one would run InitData of
// CueBlockEx, which its own CopyInfo runs afterwards anyway.
void CueBlock::CopyInfo(const CueBlock& other) { CueBlock::Update(other.Cue, other.Block); }
void CueBlock::Update(const std::string& cue, const std::string& block) {
  Cue = cue;
  Block = block;
}

// Sheet and duration are derived from the cue, so this has to follow every change of it.
void SonavoxBgmControl::CueBlockEx::InitData() {
  const auto manager = SonavoxAudioManager::Instance();
  CueSheet = manager ? manager->GetCueSheet(Cue) : "";
  Duration = manager ? manager->GetCueDuration(Cue) : -1;
  // 90.5 seconds become 90500; a negative duration keeps its meaning and isn't scaled.
  if (Duration > 0) Duration *= 1000;
}
void SonavoxBgmControl::CueBlockEx::Reset() {
  CueBlock::Reset();
  InitData();
}
void SonavoxBgmControl::CueBlockEx::CopyInfo(const CueBlock& other) {
  CueBlock::CopyInfo(other);
  InitData();
}
void SonavoxBgmControl::CueBlockEx::Update(const std::string& cue, const std::string& block) {
  CueBlock::Update(cue, block);
  InitData();
}

// ---- Playing

void SonavoxBgmControl::Init() {
  m_bgmCur = CueBlockEx("", "");
  m_bgmPre = CueBlock("", "");
}

void SonavoxBgmControl::Note(const std::string& cue, const std::string& block) {
  // The present piece must be copied before it is overwritten. Its playback isn't touched, so Play
  // may set it before calling this.
  m_bgmPre.CopyInfo(m_bgmCur);
  m_bgmCur.Update(cue, block);
}

PlaybackId SonavoxBgmControl::Play(const std::string& cue, const std::string& block) {
  if (cue == noMusic) {
    Stop();
    return invalidPlayback;
  }
  if (cue == sameMusic) return m_bgmCur.Playback;
  const auto manager = SonavoxAudioManager::Instance();
  std::string newSheet;
  if (!manager || !manager->CheckPlayValid(cue, newSheet)) return invalidPlayback;
  // Asking for what is already current neither restarts it nor changes what Revert goes back to.
  if (m_bgmCur.Cue == cue && m_bgmCur.Block == block) return m_bgmCur.Playback;

  // A copy, because Note replaces the sheet of the present piece.
  const std::string oldSheet = m_bgmCur.CueSheet;
  if (m_bgmCur.Cue == cue) {
    const CueInfo* info = manager->FindCue(cue);
    const auto engine = AudioEngine::Instance();
    // Without a block name, index 0 is taken.
    const int index = block.empty() || info == nullptr || !engine ? 0 : engine->BlockIndex(newSheet, info->Id, block);
    if (engine) engine->SetNextBlock(m_bgmCur.Playback, index);
  } else {
    manager->StopSound(m_bgmCur.Playback);
    m_bgmCur.Playback = manager->PlaySoundImpl(Source, newSheet, cue);
  }
  Note(cue, block);
  // After Note, IsCueSheetInUse no longer answers true for the old sheet. Two cues of one sheet
  // keep it loaded.
  if (oldSheet != newSheet) manager->UnloadCueSheet(oldSheet);
  return m_bgmCur.Playback;
}

void SonavoxBgmControl::Stop() {
  const auto manager = SonavoxAudioManager::Instance();
  if (!manager) return;
  manager->StopSound(m_bgmCur.Playback);
  const std::string oldSheet = m_bgmCur.CueSheet;
  // The silence counts as a piece too: after playing A and stopping, Revert plays A again.
  Note(noMusic, "");
  manager->UnloadCueSheet(oldSheet);
}

PlaybackId SonavoxBgmControl::Revert() {
  const CueBlock previous = m_bgmPre;  // playing changes it
  return Play(previous.Cue, previous.Block);
}

// The cue itself has silenced the music.
void SonavoxBgmControl::HandleFuncCue(const std::string& cueName) {
  const auto manager = SonavoxAudioManager::Instance();
  if (manager && manager->AudioCollection() && manager->AudioCollection()->StopsBgm(cueName)) Note(noMusic, "");
}

void SonavoxBgmControl::UpdateInfo(float) {
  // A piece of 90500 ms is left alone at 90499 and started again from 90500 on. Durations of 0 or
  // less never get that far.
  if (m_bgmCur.Duration <= 0 || m_bgmCur.Cue.empty() || !Source || m_bgmCur.Duration > static_cast<float>(Source->TimeMs()))
    return;
  const auto manager = SonavoxAudioManager::Instance();
  manager->StopSound(m_bgmCur.Playback);
  // Note isn't called, so the repeat leaves the previous piece as it was.
  m_bgmCur.Playback = manager->PlaySoundImpl(Source, m_bgmCur.CueSheet, m_bgmCur.Cue);
}

// ---- Questions

bool SonavoxBgmControl::IsBgmSource(Ptr<SoundSource> source) const { return source && Source.Get() == source.Get(); }

float SonavoxBgmControl::GetCurBgmPassTime() const {
  if (m_bgmCur.Cue.empty() || m_bgmCur.Playback == invalidPlayback || !Source) return 0;
  return static_cast<float>(Source->TimeMs()) / 1000;
}

}  // namespace zarn::Moxa::Sonavox

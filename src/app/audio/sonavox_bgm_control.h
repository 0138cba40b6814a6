#pragma once

#include <array>
#include <string>

#include "engine/audio/sound_source.h"

namespace zarn::Moxa::Sonavox {

// A piece of music, and the part of it that is wanted.
struct CueBlock {
  std::string Cue, Block;
  PlaybackId Playback = 0;

  CueBlock() = default;
  CueBlock(std::string cue, std::string block) : Cue(std::move(cue)), Block(std::move(block)) {}
  virtual ~CueBlock() = default;

  virtual void Reset();
  virtual void CopyInfo(const CueBlock& other);                           // without the playback
  virtual void Update(const std::string& cue, const std::string& block);  // the same
};

// Plays the music. Two cue names are commands: "NoBgm" ends it, "ContinueBgm" leaves it as it is.
class SonavoxBgmControl : public Component {
 public:
  struct CueBlockEx : CueBlock {
    float Duration = 0;    // in milliseconds; negative: without end
    std::string CueSheet;

    CueBlockEx() { InitData(); }
    CueBlockEx(std::string cue, std::string block) : CueBlock(std::move(cue), std::move(block)) { InitData(); }

    PROPERTY bool ResLoop() const { return Duration < 0; }
    void Reset() override;
    void CopyInfo(const CueBlock& other) override;
    void Update(const std::string& cue, const std::string& block) override;

   private:
    void InitData();
  };

  Ptr<SoundSource> Source;

  void Init();
  // Another block of the present cue follows the present one; another cue begins with its first block.
  PlaybackId Play(const std::string& cue, const std::string& block);
  void Stop();
  PlaybackId Revert();  // to what played before
  void HandleFuncCue(const std::string& cueName);
  bool IsCueSheetInUse(const std::string& cueSheet) const { return m_bgmCur.CueSheet == cueSheet; }
  bool IsBgmSource(Ptr<SoundSource> source) const;
  float GetCurBgmPassTime() const;                       // in seconds
  std::array<std::string, 2> GetCurBgmInfo() const { return {m_bgmCur.Cue, m_bgmCur.Block}; }
  void UpdateInfo(float delta);                          // pieces with an end begin again

 private:
  void Note(const std::string& cue, const std::string& block);

  CueBlockEx m_bgmCur;
  CueBlock m_bgmPre;
};

}  // namespace zarn::Moxa::Sonavox

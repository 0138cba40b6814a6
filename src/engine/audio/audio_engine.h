#pragma once

#include <functional>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/cue_sheet.h"
#include "engine/core/main_loop.h"
#include "engine/core/ordered_map.h"

namespace zarn {

class Mixer;
class OutputTap;
class SoundSource;
class Speakers;
class WaveBank;
class WaveReader;

// A sound that was started. 0 and this one are never given.
using PlaybackId = uint32_t;
inline constexpr PlaybackId invalidPlayback = ~0u;

enum class PlaybackStatus : int32_t {
  Preparing = 1,
  Playing = 2,
  Removed = 3,  // it has ended, or never was
};

enum class AudioOutput {
  Speakers,  // or Clock, where there are none
  Clock,     // nothing sounds, but everything takes its time
  Manual,    // whoever calls Render gets the sound
  Recorder,  // like Clock, but `record` gets the sound of each frame
};

// Plays cues of sheets through sources. There is one at a time. Of its own accord it changes nothing but between
// frames: a sound that has ended counts as playing until the next one.
class AudioEngine : public Object {
 public:
  explicit AudioEngine(AudioOutput output);
  ~AudioEngine() override;
  static Ptr<AudioEngine> Instance();  // null without sound

  // Turns the path of a sheet, bank of waves or movie into that of a file.
  HIDDEN static inline std::function<std::string(std::string_view path)> findFile = [](std::string_view path) {
    return std::string(path);
  };

  HIDDEN static inline std::function<void(std::span<const float> stereo)> record;  // empty: nobody listens

  // In so many milliseconds a cue that ends by itself begins only once, whoever plays it: where it is loudest.
  int apart = 0;

  // False, with an error in the log, when a file can't be read.
  bool RegisterSheet(const std::string& name, const std::string& sheetFile, const std::string& waveFile);
  void UnregisterSheet(const std::string& name);  // what still plays of it ends at once
  bool HasSheet(const std::string& name) const { return sheets.contains(name); }
  bool ReadyToRelease(const std::string& name) const;       // nobody plays anything of it
  int BlockIndex(const std::string& sheet, int cueId, const std::string& block) const;  // -1: there is none

  PlaybackStatus StatusOf(PlaybackId id) const;
  void Stop(PlaybackId id, bool release = true);  // fades as long as the cue wants, or ends at once
  void Pause(PlaybackId id, bool pause);
  bool IsPaused(PlaybackId id) const;
  int64_t TimeMs(PlaybackId id) const;            // how far it has come; a loop goes on counting
  void SetNextBlock(PlaybackId id, int block);    // after the present one

  // The volumes of a sound's categories multiply, with that of MASTER_OUT over all.
  void SetCategoryVolume(const std::string& category, float volume) { categories[category] = volume; }
  float CategoryVolume(const std::string& category) const;
  // Takes a category back for a while, whatever volume it has: to a share of it, and without what is higher than so many
  // hertz; 0: nothing is.
  void Subdue(const std::string& category, float share, float highest = 0);
  bool IsHeard(const std::string& category) const;  // something of it plays
  // A label for all sources that have none of their own for the selector. The default counts where no other is set.
  void SetGlobalLabel(const std::string& selector, const std::string& label, bool isDefault);
  std::string DefaultLabel(const std::string& selector) const;

  // While nobody listens everything stands still.
  void SetSuspended(bool suspended);

  HIDDEN void Render(float* stereo, int frames);
  HIDDEN int64_t FramesLimited() const;  // in which the sum of all would have been too loud
  HIDDEN int PlayingCount() const { return static_cast<int>(playbacks.size()); }

  // What plays, in the order in which it began.
  struct Sound {
    PlaybackId id;
    std::string cue;
    Ptr<SoundSource> source;  // null when it is gone
    float left, right;        // volumes
    int64_t milliseconds;     // since it began
  };
  HIDDEN std::vector<Sound> Sounds() const;

 private:
  friend SoundSource;
  friend class OutputAnalyser;

  struct Sheet {
    Ref<CueSheet> cues;
    std::unique_ptr<WaveBank> waves;
    std::map<int, size_t> turns;  // how often each cue was played
  };
  struct Playback {
    std::string sheet;
    Cue cue;
    Ptr<SoundSource> source;
    std::string wave;
    float share = 1;  // of its volume, in a crowd
    int64_t frames = 0, skipped = 0;
    bool isPaused = false;
    bool isStopping = false;
  };
  struct Sides {
    float left, right;
  };
  struct Subdued {
    float share = 1, highest = 0;
  };

  PlaybackId Play(SoundSource& source, const std::string& sheet, int cueId, int firstBlock, int64_t startMs);
  List<std::string> WavesOf(const Cue& cue, const SoundSource& source) const;  // one of them sounds
  std::string ChooseWave(const Cue& cue, const SoundSource& source, size_t turn) const;
  std::unique_ptr<WaveReader> OpenWave(Sheet& sheet, const Cue& cue, const std::string& name) const;
  const Cue::Variant* VariantOf(const Cue& cue, const SoundSource& source) const;
  void MakeRoom(const SoundSource& source);
  bool IsDrownedOut(const Playback& newcomer);
  float ShareInCrowd(const Cue& cue) const;
  void StopCategories(const List<std::string>& categories);
  Sides VolumeOf(const Playback& playback) const;
  float HighestOf(const Cue& cue) const;
  void UpdateLabels(PlaybackId id, Playback& playback);
  std::vector<PlaybackId> PlaybacksOf(const SoundSource& source) const;
  bool IsPlaying(const SoundSource& source) const;
  void Update();
  void PassTime();
  void Remove(PlaybackId id);

  const std::unique_ptr<Mixer> mixer;
  std::unique_ptr<Speakers> speakers;
  AudioOutput output;
  bool isSuspended = false;
  double unspentFrames = 0;  // of the clock
  std::vector<float> recorded;
  MainLoop::Hook hook;

  std::map<std::string, Sheet> sheets;
  std::map<PlaybackId, Playback> playbacks;
  PlaybackId lastId = 0;
  std::map<std::string, float> categories;
  std::map<std::string, Subdued> subdued;  // by category
  std::map<std::string, std::string> labels, defaultLabels;  // by selector
};

}  // namespace zarn

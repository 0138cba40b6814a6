#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <span>
#include <vector>

#include "engine/audio/low_pass.h"
#include "engine/audio/peak_limiter.h"
#include "engine/audio/wave.h"

namespace zarn {

// Keeps the latest of what some voices have played, for whoever shows it.
class OutputTap {
 public:
  static constexpr int kept = 4096;  // frames

  // Voices that play in the same round of the mixer are added up.
  void Add(Channels added, int frames, uint64_t round);
  void Read(int channel, std::span<float> latest, uint64_t round) const;

 private:
  std::array<float, size_t{2} * kept> values{};
  int64_t written = 0;
  uint64_t lastRound = 0;
};

// Sounds that play at the same time. Speakers pull from another thread, so everything is done in calls that lock.
// The mixer knows nothing of cues: a voice goes through stretches of a wave.
class Mixer {
 public:
  struct Stretch {
    int64_t from, to;
    bool loop;
    int64_t bar = 0, tail = 0;  // as of a Block and its Cue, in frames
    int64_t song = 0;           // a number for each
    int64_t verse = 0;          // it begins so many frames later, and then repeats as a whole
  };
  struct Start {
    std::unique_ptr<WaveReader> wave;
    std::vector<Stretch> stretches;
    size_t first = 0;
    int64_t skip = 0;  // so many frames lie behind it already
    float left = 1, right = 1;
    float highest = 0;  // hertz that pass; 0: all
    std::shared_ptr<OutputTap> tap;
  };
  struct State {
    bool hasEnded = true;
    int64_t frames = 0;  // played, with what was skipped
  };

  void Play(uint32_t id, Start start);
  void SetVolume(uint32_t id, float left, float right, float highest = 0);
  void SetPaused(uint32_t id, bool paused);
  void SetNextStretch(uint32_t id, size_t next);  // after the present one, or its bar
  // Another wave goes on at the same place.
  void SetWave(uint32_t id, std::unique_ptr<WaveReader> wave, std::vector<Stretch> stretches);
  void SetTap(uint32_t id, std::shared_ptr<OutputTap> tap);
  void Stop(uint32_t id, int64_t fade);  // in frames
  void Forget(uint32_t id);
  State StateOf(uint32_t id) const;
  void ReadTap(const OutputTap& tap, int channel, std::span<float> latest) const;
  int64_t FramesLimited() const;  // in which it would have been too loud

  // The next frames, as pairs of left and right, never louder than speakers can play. Without a buffer time passes, and
  // nothing is decoded.
  void Render(float* stereo, int frames);

 private:
  struct Voice : Start {
    size_t current = 0;
    int64_t next = -1;      // the stretch that somebody wants to come next
    int64_t place = 0;      // in the wave
    int64_t played = 0;
    int64_t fadeLeft = -1;  // until it ends; -1: it isn't fading
    int64_t fadeLength = 0;
    float leftNow = 0, rightNow = 0;
    ChannelBuffer seamBuffer;
    Channels seam;           // what the stretch before would have gone on with
    int seamLeft = 0;        // frames of it
    int joinedLeft = 0;      // of those that have the first frames of the new one, too
    LowPass lowPass;
    bool isPaused = false;
    bool isSilent = false;  // it was paused, and that has been heard
    bool hasEnded = false;
  };

  template <class F> void Change(uint32_t id, F&& change);
  void RenderVoice(Voice& voice, Channels sum, int frames);
  void AddApart(Voice& voice, Channels sum, int frames);
  static void Advance(Voice& voice, Channels sum, int frames, Gains gains);
  static void EnterNext(Voice& voice, bool isHeard);
  static int64_t EndOf(const Voice& voice);
  static void Sew(Voice& voice, int64_t end, int64_t tail);
  static void AddSeam(const Voice& voice, Channels sum, int frames, Gains gains);

  mutable std::mutex mutex;
  std::map<uint32_t, Voice> voices;
  ChannelBuffer all, apart;
  uint64_t round = 0;
  PeakLimiter limiter;
};

}  // namespace zarn

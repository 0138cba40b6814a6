#pragma once

#include <map>
#include <span>

#include "engine/audio/audio_engine.h"
#include "engine/scene/component.h"

namespace zarn {

// The ear of everything that sounds in space.
class Listener : public Component {
 public:
  float halfWidth = 8;  // of the picture: what is heard from its edge is half as loud on the other side
};

enum class SourceStatus : int32_t {
  Stopped,
  Preparing,
  Playing,  // paused ones too
  Ended,
  Error,
};

// Plays any number of sounds, with a volume, labels and controls for all of them. They go on when it is disabled, and
// end with it.
class SoundSource : public Component {
 public:
  float volume = 1;
  bool is3D = false;        // heard from where the object stands, if there is a listener
  Ptr<Listener> listener;
  int voiceLimit = 0;       // when so many play, a new one ends the oldest; 0: no limit

  // The invalid one when sheet or cue are missing.
  PlaybackId Play(const std::string& sheet, int cueId, int firstBlock = 0);
  // Where the next sound starts, and only that one.
  void SetStartTime(int64_t milliseconds) { startTime = milliseconds; }
  void Stop();
  void Pause(bool pause);

  PROPERTY SourceStatus status() const;
  int64_t TimeMs() const;  // of the latest sound, also when it has ended

  // Labels count from the next sound on, or at once with UpdateAll; controls at once.
  void SetLabel(const std::string& selector, const std::string& label) { labels[selector] = label; }
  void UnsetLabel(const std::string& selector) { labels.erase(selector); }
  void ClearLabels() { labels.clear(); }
  void SetControl(const std::string& name, float value) { controls[name] = value; }
  bool HasControl(const std::string& name) const { return controls.contains(name); }
  void ClearControls() { controls.clear(); }
  void UpdateAll();

 protected:
  void OnDestroy() override;

 private:
  friend AudioEngine;
  friend class OutputAnalyser;

  std::map<std::string, std::string> labels;  // by selector
  std::map<std::string, float> controls;
  int64_t startTime = 0;
  PlaybackId latest = invalidPlayback;
  int64_t endedTime = 0;
  bool hasEnded = false;  // the latest one, by itself
  std::shared_ptr<OutputTap> tap;
};

// Listens to what a source plays.
class OutputAnalyser : public Object {
 public:
  ~OutputAnalyser() override { Detach(); }

  bool Attach(SoundSource& source);  // false without sound
  void Detach();
  // The latest samples of a channel; silence when nothing plays.
  HIDDEN void ReadPcm(int channel, std::span<float> samples) const;

 private:
  Ptr<SoundSource> source;
  std::shared_ptr<OutputTap> tap;
};

}  // namespace zarn

#pragma once

#include <string>

#include "engine/core/delegate.h"
#include "engine/core/event.h"
#include "engine/scene/component.h"

namespace zarn::Vantor {

// Plays a small timeline of groups, tracks and clips: animations of buttons, bubbles and name plates.
class Cutscene : public Component {
 public:
  enum class UpdateMode : int32_t { Normal = 0, AnimatePhysics = 1, UnscaledTime = 2, Manual = 3 };
  enum class WrapMode : int32_t { Once = 0, Loop = 1, PingPong = 2 };
  enum class StopMode : int32_t { Skip = 0, Rewind = 1, Hold = 2, SkipRewindNoUndo = 3 };
  enum class PlayingDirection : int32_t { Forwards = 0, Backwards = 1 };

  static inline Event<Ptr<Cutscene>> OnCutsceneStarted, OnCutsceneStopped;

  bool GroupControl = false;  // a play group may take it
  UNSAVED Delegate<void()> OnStop;  // once
  UpdateMode _updateMode = UpdateMode::Normal;
  WrapMode _defaultWrapMode = WrapMode::Once;
  StopMode _defaultStopMode = StopMode::Skip;
  float _playbackSpeed = 1;
  bool _playOnStart = false;
  float _length = 20;

  void Play(Delegate<void()> callback = nullptr) { Play(0, length(), _defaultWrapMode, std::move(callback), PlayingDirection::Forwards); }
  void Play(float startTime, float endTime, WrapMode wrapMode, Delegate<void()> callback, PlayingDirection direction);
  virtual void ForcePlay();  // from its start, also while it plays
  void PlayReverse() { Play(0, length(), WrapMode::Once, nullptr, PlayingDirection::Backwards); }
  void Pause();
  void Resume();
  void Stop() { Stop(_defaultStopMode); }
  void Stop(StopMode mode);
  void SkipAll();
  void Rewind();
  void RewindNoUndo();
  void BreakCutsceneLoop();
  void Sample(float time);

  PROPERTY float length() const { return _length; }
  PROPERTY float currentTime() const { return _currentTime; }
  PROPERTY bool isActive() const { return _isActive; }
  PROPERTY bool isPaused() const { return _isPaused; }

 protected:
  float _currentTime = 0;
  bool _isActive = false, _isPaused = false;
};

}  // namespace zarn::Vantor

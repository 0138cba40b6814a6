#pragma once

#include "engine/anim/curve/animation_curve.h"
#include "engine/anim/tween/ease.h"
#include "engine/core/delegate.h"

namespace zarn {

enum class LoopType : uint8_t { Restart, Yoyo };  // Yoyo: every second cycle runs backwards
enum class TweenUpdate : uint8_t { Normal, Manual };  // Manual: only Tweens::AdvanceManual moves it

// A change over time, made by Tweens. It plays from the next frame on and ends its life when it is complete, so
// a pointer to it then reads as null.
//
//   Ref<Tween> fade = Tweens::AnimateFloat(getAlpha, setAlpha, 0, 0.3f);
//   fade->delay = 1;
//   fade->onComplete = [=] { window->Close(); };
class Tween : public Object {
 public:
  // Settings, for the time before it begins. Times are in seconds.
  float delay = 0;   // only before the first cycle
  int loops = 1;     // cycles; 0 counts as 1, and below 0 it never ends
  LoopType loopType = LoopType::Restart;
  Ease ease = defaultEase;
  // In place of the ease: the part that is done, from the time within the cycle and its duration.
  Delegate<float(float time, float duration)> easeFunction;
  void SetEaseCurve(AnimationCurve curve);  // over a time from 0 to 1

  float timeScale = 1;
  bool ignoresTimeScale = false;  // of the game
  TweenUpdate update = TweenUpdate::Normal;
  bool isRelative = false;        // its end is added to where it begins
  bool isKept = false;            // lives on when it is complete, to be played again
  Delegate<void()> onUpdate;
  Delegate<void()> onComplete;    // not when it is killed

  // Whose end kills it.
  PROPERTY Ptr<Object> target() const { return owner; }
  void SetTarget(Ptr<Object> target);

  static inline Ease defaultEase = Ease::OutQuad;

  void Play();  // from where it stands; what is complete needs Restart
  void Pause() { isRunning = false; }
  void TogglePause();
  void Restart();  // from the beginning, with its delay
  void Rewind();   // to the beginning, where it waits
  void Complete();  // to the end; nothing when it has none
  // To a time behind the delay. It waits there, unless it is told to go on.
  void Goto(float time, bool andPlay = false);
  // Without going anywhere.
  virtual void Kill();

  PROPERTY bool isPlaying() const { return isRunning && !isDone; }
  PROPERTY bool isComplete() const { return isDone; }
  PROPERTY float duration() const { return static_cast<float>(CycleLength()); }  // of one cycle
  PROPERTY float elapsed() const { return static_cast<float>(position); }        // in all cycles

 protected:
  // A moment of a cycle. The time runs backwards in those that do.
  struct Moment {
    int64_t cycle = 0;
    double time = 0;
    bool isBackwards = false;
  };
  virtual double CycleLength() const = 0;
  virtual void Begin() {}  // when the delay is over for the first time
  virtual void Show(const Moment& moment) = 0;

 private:
  friend class Tweens;
  friend class TweenSequence;

  void Advance(double seconds);
  void MoveTo(double newPosition);
  void PlaceAt(double time);  // of the sequence that it belongs to, from its start there
  double TotalLength() const;  // without the delay; infinite when it never ends
  Moment MomentAt(double place) const;

  Ptr<Object> owner;
  bool hasOwner = false;
  bool isPart = false;  // of a sequence
  bool isRunning = true;
  bool hasBegun = false;
  bool isDone = false;
  double waited = 0;
  double position = 0;
};

}  // namespace zarn

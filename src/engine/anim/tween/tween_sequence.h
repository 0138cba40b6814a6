#pragma once

#include "engine/anim/tween/tween.h"

namespace zarn {

// Tweens that play as one. What is put into it plays by its time only; its delay, cycles and listeners count.
class TweenSequence : public Tween {
 public:
  void Insert(float time, Ref<Tween> tween);
  void Append(Ref<Tween> tween) { Insert(duration(), std::move(tween)); }
  void AppendInterval(float seconds) { length += static_cast<double>(seconds); }
  void PrependInterval(float seconds);  // everything in it begins later

  void Kill() override;

 protected:
  double CycleLength() const override { return length; }
  void Show(const Moment& moment) override;

 private:
  struct Part {
    double start;
    Ref<Tween> tween;
  };
  void PlaceParts(double time);

  std::vector<Part> parts;  // by start
  double length = 0;
  Moment shown;
};

}  // namespace zarn

#pragma once

#include <memory>
#include <vector>

#include "app/cutscene/directable.h"

namespace zarn::Vantor {

// A moment of a timeline that does something when the play head passes it.
class HIDDEN IDirectableTimePointer {
 public:
  explicit IDirectableTimePointer(Ref<IDirectable> target) : target(std::move(target)) {}
  virtual ~IDirectableTimePointer() = default;

  virtual float time() const = 0;
  virtual void TriggerForward(float currentTime, float previousTime) = 0;
  virtual void TriggerBackward(float currentTime, float previousTime) = 0;
  virtual void Update(float /*currentTime*/, float /*previousTime*/) {}

  const Ref<IDirectable> target;

 protected:
  bool triggered = false;
};

class HIDDEN StartTimePointer final : public IDirectableTimePointer {
 public:
  explicit StartTimePointer(Ref<IDirectable> directable)
      : IDirectableTimePointer(std::move(directable)), lastTargetStartTime(target->startTime()) {}

  float time() const override { return target->startTime(); }
  void TriggerForward(float currentTime, float previousTime) override;
  void TriggerBackward(float currentTime, float previousTime) override;
  void Update(float currentTime, float previousTime) override;

 private:
  float lastTargetStartTime;  // authors move clips while they play
};

class HIDDEN EndTimePointer final : public IDirectableTimePointer {
 public:
  using IDirectableTimePointer::IDirectableTimePointer;

  float time() const override { return target->endTime(); }
  void TriggerForward(float currentTime, float previousTime) override;
  void TriggerBackward(float currentTime, float previousTime) override;
};

// All of a cutscene.
struct HIDDEN TimePointers {
  explicit TimePointers(const List<Ref<IDirectable>>& groups);

  // Takes the play head from one time to another.
  void Pass(float currentTime, float previousTime) const;

  std::vector<std::unique_ptr<IDirectableTimePointer>> inOrder;    // by time
  std::vector<std::unique_ptr<IDirectableTimePointer>> forUpdates;  // children before their parents

 private:
  void Add(const Ref<IDirectable>& directable);
};

}  // namespace zarn::Vantor

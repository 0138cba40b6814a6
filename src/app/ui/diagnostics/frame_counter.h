#pragma once

#include "app/ui/diagnostics/averages.h"
#include "app/ui/diagnostics/stopwatch.h"
#include "engine/scene/component.h"
#include "host/analysis/mutable_string.h"

namespace zarn {
class MeshText;
}

namespace zarn::Analysis {

// Shows how long the parts of a frame take. All of them share one clock, which each part reads and sets back.
class FrameCounter : public Component {
 public:
  static constexpr int32_t MAX_STRING_SIZE = 512;
  static inline bool Active = true;

  Ptr<MeshText> output;
  int32_t RefreshInterval = 60;  // frames

  static int64_t TakeMeasurement();  // ticks since the last one

  HIDDEN int Order() const override { return INT32_MIN; }
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;

 private:
  friend class FrameCounterHelper2;
  struct Parts {
    MovingAverage fixedUpdate{11}, update{11}, yield{11}, lateUpdate{11}, render{11}, onGui{11}, frame{11};
  };

  void FixedUpdate() override { clock.Start(); }
  void Update() override;
  void LateUpdate() override;
  void OnGUI() override { EndRendering(); }
  static void EndRendering();
  Routine EnableCapture();
  void Show();

  static inline Stopwatch clock;
  static inline bool isRendered = false;  // in this frame
  static Parts& Averages();

  MutableString fString{MAX_STRING_SIZE, true};
  Ref<RunningRoutine> currentCoroutine;
};

// Comes after all others.
class FrameCounterHelper2 : public Component {
 public:
  HIDDEN int Order() const override { return INT32_MAX; }

 private:
  void LateUpdate() override;
};

}  // namespace zarn::Analysis

#pragma once

#include <string_view>

#include "engine/core/marks.h"
#include "engine/core/pointers.h"

// Animations of single properties: a colour of a material, the size of a text, the place of an object. Their
// settings stand in effects and other authored data; a runner (interpolator_runner.h) or a whole set of them
// (interpolator_set.h) plays them on a target.
//
//   {$type: "MaterialFloatInterpolator", propName: "_AlphaScale", fromSource: true, endValue: 0, duration: 0.5,
//    easeType: "Curve", curve: {keys: [[0, 0], [1, 1]]}, restore: true}

namespace zarn::Moxa::VFXInterpolator {

class InterpolatorContextBase;

enum class InterpolatorLoopType : int32_t { Restart = 0, Yoyo = 1 };  // Yoyo: every second cycle runs backwards
// Const: the end value from the first moment on.
enum class InterpolatorEaseType : int32_t { Const = 0, Curve = 1 };
enum class InterpolatorTargetType : int32_t {
  None = 0,
  Camera = 1,
  Canvas = 2,
  CanvasGroup = 3,
  Material = 4,
  Reflection = 5,
  Runetext = 6,
  Transform = 7,
  VolumeComponent = 8
};

class IInterpolatorAssist {
 public:
  virtual ~IInterpolatorAssist() = default;
  // Whether something begins where the property stood before any animation touched it.
  virtual bool AnyFromSource() const = 0;
};

// What all kinds have in common.
class InterpolatorBase : public Object {
 public:
  int32_t priority = 0;  // among those that hold such lists
  int32_t loops = 1;     // cycles; 0 counts as 1, and below 0 it never ends
  InterpolatorLoopType loopType = InterpolatorLoopType::Restart;
  float duration = 0;    // of one cycle, in seconds
  float delay = 0;       // before the first one
  bool m_enabled = true;
  bool restore = false;  // in the end the property gets back what it held before any animation touched it
  bool ignoreTimeScale = false;

  static constexpr InterpolatorTargetType TargetType = InterpolatorTargetType::None;

  virtual Ref<InterpolatorBase> Clone() const = 0;
  PROPERTY virtual bool enabled() const { return m_enabled; }  // whether it takes part in runs of its list
  virtual void SetEnabled(bool enabled) { m_enabled = enabled; }
  virtual InterpolatorTargetType GetTargetType() const { return TargetType; }
  HIDDEN virtual Ref<InterpolatorContextBase> CreateContext() = 0;

  // With its delay; 0 when it never ends.
  float GetDuration() const;
  float GetTotalTime() const { return GetDuration(); }

  static void Warning(std::string_view message);
  static void Error(std::string_view message);
};

}  // namespace zarn::Moxa::VFXInterpolator

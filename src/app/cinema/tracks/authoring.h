#pragma once

#include <string>

#include "engine/core/list.h"

// What tools for the authors of films ask.
namespace zarn::CustomTimeline {

// A property of a kind of component, whose values a tool may keep from an animation.
struct AnimatedProperty {
  std::string Component, Property;
};
struct AnimateDataCacher {
  static inline const List<AnimatedProperty> IncludedPath{
      {"RectTransform", "localPosition"},
      {"RectTransform", "localEulerAngles"},
      {"RectTransform", "localScale"},
      {"Transform", "localPosition"},
      {"Transform", "localEulerAngles"},
      {"Transform", "localScale"},
      {"Image", "color"},
      {"RawImage", "color"},
      {"CanvasGroup", "alpha"},
      {"LayoutGroup", "spacing"},
  };
};
struct IAnimationDataCache {
  virtual ~IAnimationDataCache() = default;
  virtual void SaveAnimationData() {}
};

// How a time of a clip is edited.
enum class UseEditMode : int32_t { None = 0, ApplyEditMode = 1 };
struct CustomTimeFieldAttribute {
  UseEditMode useEditMode = UseEditMode::None;
};

}  // namespace zarn::CustomTimeline

#pragma once

#include <cstdint>

namespace zarn {

// How a change is spread over its time. In begins slowly, Out ends slowly.
enum class Ease : uint8_t {
  Linear,
  InSine,
  OutSine,
  InOutSine,
  InQuad,
  OutQuad,
  InOutQuad,
  InCubic,
  OutCubic,
  InOutCubic,
  InQuart,
  OutQuart,
  InOutQuart,
  InQuint,
  OutQuint,
  InOutQuint,
  InExpo,
  OutExpo,
  InOutExpo,
  InCirc,
  OutCirc,
  InOutCirc,
  InBack,
  OutBack,
  InOutBack,           // goes a little beyond
  InElastic,
  OutElastic,
  InOutElastic,
  InBounce,
  OutBounce,
  InOutBounce,
  Custom,                               // by a curve or function; without one it is linear
};

// How much of the change is done after this part of the time, both from 0 to 1.
float ApplyEase(Ease ease, float part);

}  // namespace zarn

#pragma once

#include <cstdint>

#include "engine/core/marks.h"
#include "engine/core/pointers.h"

namespace zarn::Moxa::VFX {
class VFXEffectHub;
}

namespace zarn {

// An effect that somebody has started, and may want to move or to end. Instances are pooled: once this one plays for
// somebody else, it reads as null.
class HIDDEN PlayingEffect {
 public:
  using Hub = Ptr<Moxa::VFX::VFXEffectHub>;

  PlayingEffect() = default;
  PlayingEffect(std::nullptr_t) {}
  PlayingEffect(const Hub& started);

  operator Hub() const;
  explicit operator bool() const { return static_cast<bool>(Hub(*this)); }
  Hub operator->() const { return *this; }

 private:
  Hub hub;
  uint32_t use = 0;
};

}  // namespace zarn

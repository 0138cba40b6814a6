#pragma once

#include "engine/audio/sound_source.h"
#include "engine/scene/transform.h"

namespace zarn::Moxa::Sonavox {

// Where a sound comes from.
enum class AudioSourceType : int32_t {
  UI = 0,
  Bgm = 1,
  ThreeD = 2,
  TwoD = 3,
  Raw = 4,
  Func = 5,
  None = 6,
};

enum class SonatomSourceStatus : int32_t {
  Free = 0,
  Busy = 1,     // lent to somebody
  WaitEnd = 2,  // given back, but it still sounds
};

// A source of the pool.
class SonatomSourceEx : public SoundSource {
 public:
  static constexpr int32_t selfLimit = 8;  // sounds at a time; a new one ends the oldest

  UNSAVED Ptr<Transform> Target;  // of whoever borrowed it
  UNSAVED bool IsRawPlayer = false;

  void Init(Ptr<Listener> ear, bool isRawPlayer);
  void Follow();  // to where its target is
};

}  // namespace zarn::Moxa::Sonavox

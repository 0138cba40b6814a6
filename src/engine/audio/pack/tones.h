#pragma once

#include <string>

#include "engine/audio/wave.h"
#include "engine/core/list.h"
#include "engine/core/marks.h"

namespace zarn {

// A wave that is described instead of recorded:
//
//   {"ms": 300, "tones": [{"shape": "Sine", "pitch": 880, "pitchEnd": 440, "ms": 300, "release": 250}]}
struct ToneWave {
  enum class Shape { Sine, Square, Triangle, Saw, Noise };

  struct Tone {
    Shape shape = Shape::Sine;
    float pitch = 440;      // in Hertz
    float pitchEnd = 0;     // it slides there; 0: it doesn't
    int at = 0;             // all times are milliseconds
    int ms = 100;
    int attack = 5;
    int release = 20;       // at its end
    float volume = 0.5f;
    float side = 0;         // -1 left, 1 right
    float cut = 0;          // in Hertz: what is higher gets quieter; 0: nothing does
    int repeat = 1;
    int every = 0;          // from one repetition to the next
  };

  int ms = 0;               // 0: until the last tone ends
  List<Tone> tones;

  HIDDEN Samples Render() const;  // stereo when a tone stands to one side
};

}  // namespace zarn

#pragma once

#include <string>

#include "engine/audio/wave.h"
#include "engine/core/list.h"
#include "engine/core/marks.h"

namespace zarn {

class Instruments;

// A wave that is described instead of recorded:
//
//   {"room": 0.2, "tones": [{"shape": "Sine", "pitch": 880, "pitchEnd": 440, "ms": 300, "fade": 250}]}
struct ToneWave {
  enum class Shape { Sine, Square, Triangle, Saw, Noise, Pluck };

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

    int fade = 0;           // it loses 60 dB in this time; 0: it stays as loud
    int glide = 0;          // how long pitch and cut slide; 0: all the time
    float cutEnd = 0;       // as pitchEnd
    float ring = 0;         // stresses what is at the cut: from 1 on it sounds like something hollow
    float above = 0;        // in Hertz: what is lower gets quieter
    float ratio = 0;        // a second sine, so many times as high, bends the first: bells, glass and metal
    float bend = 0;         // how far at first, in radians; it fades with the tone
    float detune = 0;       // in cents, between two tones that sound instead of one, to the left and the right
    float vibrato = 0;      // in cents
    float drive = 0;        // how hard it is pressed against its limit: rough and thick

    // A line of music in place of one pitch: "D4 a4:2 - F4+A4:0.5". Each note has its beats, and its release after them.
    // Those with small letters are softer.
    std::string notes;
    int beat = 400;
    float grow = 1;  // so many times as loud is its end
    std::string instrument;  // of those that are recorded, in place of a shape
    int skip = 0;  // of the beginning of its notes, for those that start slowly
  };

  // What plays again and again: whatever sounds beyond its end is heard at its beginning.
  struct Round {
    int ms = 0;
    float loudness = 0;  // on average, in LUFS
    int again = 0;  // so much of its beginning follows it in the wave, for a smooth cut to whatever comes next
  };

  int ms = 0;  // 0: until the last tone ends
  float loudness = 0;  // of the loudest 0.4 seconds, in LUFS; 0: as its tones are
  float room = 0;  // how much comes back from the walls
  int echo = 900;  // how long they ring
  List<Tone> tones;
  List<Round> rounds;  // one after the other, for music and air

  HIDDEN Samples Render(const Instruments* instruments = nullptr) const;  // stereo when a tone stands to one side
};

}  // namespace zarn

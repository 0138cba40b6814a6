#pragma once

#include <string>

#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"
#include "engine/scene/vectors.h"

namespace zarn {

// What sounds when somebody plays it.
struct Cue {
  // A stretch of the wave. After it comes the next one, or the same again.
  struct Block {
    std::string name;
    int from = 0, to = 0;  // in milliseconds; to 0: the end of the wave
    bool loop = false;
    int bar = 0;  // milliseconds; another block that is wanted begins with the next bar, not only after this one
    std::string song;  // blocks of one song go on where the other was left; all others begin anew
    List<int> verses;  // where it can begin, in milliseconds; each play of the cue takes another one
  };
  // How the cue sounds while a selector stands at this label. With several for one label they take turns.
  struct Variant {
    std::string selector, label;
    std::string wave;  // empty: the cue's own
    float volume = 1;
  };
  // A value from outside, mostly between 0 and 1, that sets the volume: lines between these points.
  struct Control {
    std::string name;
    List<Vector2> points;
  };

  int id = 0;
  int num = 0;              // for scripts
  std::string name;
  List<std::string> waves;  // one of them at each play, in turn
  bool loop = false;
  List<Block> blocks;
  int tail = 0;  // so long one still hears a block when another has begun
  List<std::string> categories;
  List<Variant> variants;
  List<Control> controls;
  float volume = 1;
  int release = 20;         // how long it fades when it is stopped, in milliseconds
  float nearest = 5;        // in space it is at full volume up to here
  float farthest = 30;      // and silent from there on; 0: music, which is everywhere
  int priority = -1;
  bool PreFirst = false;
  List<std::string> stops;  // categories that fall silent when it starts
  int lasts = 0;            // so many milliseconds it takes at least, for whoever waits until it is over
  std::string crowd;        // whose cues, when they begin together, are softer one after another
};

// The cues of one file.
class CueSheet : public DataAsset {
 public:
  List<Cue> cues;

  HIDDEN const Cue* Find(int id) const;
};

}  // namespace zarn

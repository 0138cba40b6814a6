/*
 * Searches the cues of a sheet; the first match wins.
 */
#include "engine/audio/cue_sheet.h"

namespace zarn {

const Cue* CueSheet::Find(int id) const {
  for (const Cue& cue : cues) {
    if (cue.id == id) return &cue;
  }
  return nullptr;
}

}  // namespace zarn

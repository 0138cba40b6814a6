#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "engine/core/json.h"

namespace zarn {

// What becomes of a folder of sounds:
//
//   ui.cues.json           a sheet: {"cues": [{"id": 1, "num": 1001, "name": "sfx_ui_07", "waves": ["ui_07"]}],
//                          "tones": {"ui_07": {"tones": [{"pitch": 880}]}}}
//   voice.jpn.cues.json    the same sheet in another language
//   waves/ui_08.wav        a wave of that name, for all sheets; Ogg Vorbis of 48 kHz too
//   instruments/harp/C3.ogg    a note that tones can play
//   project.json           what no sheet tells: VirtualCues, Categories, Selectors, Aisacs
struct PackedSounds {
  std::map<std::string, std::string> files;  // sheets and banks of waves, by path below the folder
  Json collection;                           // an AudioCollection
  std::vector<std::string> errors;           // "Audio/ui.cues.json:3: …"
};

// `place` is the path that the folder's files will have for the game. With a key the waves are encrypted. What takes long
// to make is kept in a folder for the next time, if there is one.
PackedSounds PackSounds(const std::filesystem::path& folder, const std::string& place, const std::string& key = "",
                        const std::filesystem::path& kept = {});

}  // namespace zarn

#pragma once

#include <string>
#include <vector>

namespace zarn::Plot {

// A line of a story while it is laid out. Times are in milliseconds.
struct SimpleSubInfo {
  SimpleSubInfo(float start, float duration, std::string key, std::string voice);

  float start = 0, dur = 0;
  std::string localeKey;  // its text
  std::string voice;      // the cue that says it
  float weight = 0;       // how much time it deserves among others
};

// What is said in a story, and when: as long as the voice speaks, in which one language, as far as there is a text in
// the other. A column that a row lacks counts as 0.
std::vector<SimpleSubInfo> SubtitleLines(uint32_t plotId, int voiceColumn, int textColumn);

}  // namespace zarn::Plot

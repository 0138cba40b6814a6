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

// A line of the table, in the languages of voice and text: when each is cut, and how many rows are said in one breath.
struct SubtitleTimes {
  std::string localeKey, voice;
  uint32_t start = 0, end = 0, textStart = 0, textEnd = 0;
  uint32_t together = 0;
};

// Those of a story. A column that a row lacks counts as 0.
std::vector<SubtitleTimes> ReadSubtitles(uint32_t plotId, int voiceColumn, int textColumn);
// What is said, and when: as long as the voice speaks, as far as there is a text.
std::vector<SimpleSubInfo> LayOut(const std::vector<SubtitleTimes>& rows);

}  // namespace zarn::Plot

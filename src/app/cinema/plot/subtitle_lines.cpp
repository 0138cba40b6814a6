/*
 * Turns the subtitle rows of a story into timed lines. ReadSubtitles gathers them in table order
 * with the times of voice and text, and LayOut walks through them in groups said in one breath. A
 * group keeps the times of the voice, or shares its whole time among the lines by their weights.
 */
#include "app/cinema/plot/subtitle_lines.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "config/xlsx/plot_subtitle.h"
#include "engine/core/text.h"
#include "framework/locale/localization_manager.h"

namespace zarn::Plot {

namespace {

size_t TextLength(const std::string& key) {
  const auto texts = Localization::LocalizationManager::Instance();
  return texts ? Utf16Length(texts->GetString(key)) : 0;
}

uint32_t At(const XlsxReader::RowList<uint32_t>& times, int column) {
  return column >= 0 && column < times.Count() ? times[column] : 0;
}

// Rows that are said in one breath.
class Group {
 public:
  void Add(const SubtitleTimes& row) {
    // One row with an end for only one of voice and text spreads the entire group. This comes
    // before the return below, as a row without text still counts with its times.
    mustSpread |= (row.end == 0) != (row.textEnd == 0);
    if (row.start != 0) first = std::min(first, row.start);
    last = std::max(last, row.end);
    if (row.textStart >= row.textEnd) return;
    const auto start = static_cast<float>(row.start);
    lines.emplace_back(start, static_cast<float>(row.end) - start, row.localeKey, row.voice);
    weight += lines.back().weight;
  }

  // Where voice and text are cut differently, the lines share the whole time by their lengths.
  std::vector<SimpleSubInfo> Lines() {
    if (weight <= 0) return {};
    if (!mustSpread) return lines;
    // If no row gave a start, first is still the maximum, and min makes whole 0 instead of
    // negative. From 1000 to 6000 with weights 2 and 3, the lines start at 1000 and 3000 and last
    // 2000 and 3000.
    const float begin = static_cast<float>(std::min(first, last)), whole = static_cast<float>(last) - begin;
    float before = 0;
    for (SimpleSubInfo& line : lines) {
      line.start = begin + before * whole / weight;
      line.dur = line.weight * whole / weight;
      before += line.weight;
    }
    return lines;
  }

 private:
  std::vector<SimpleSubInfo> lines;
  uint32_t first = std::numeric_limits<uint32_t>::max(), last = 0;
  float weight = 0;
  bool mustSpread = false;
};

}  // namespace

// The weight reads the member localeKey, set before it, because the parameter key has been moved
// from. The logarithm keeps long texts from taking nearly all the time, and an empty text weighs
// 0.
SimpleSubInfo::SimpleSubInfo(float start, float duration, std::string key, std::string voice)
    : start(start),
      dur(duration),
      localeKey(std::move(key)),
      voice(std::move(voice)),
      weight(std::log(static_cast<float>(TextLength(localeKey)) + 1)) {}

std::vector<SubtitleTimes> ReadSubtitles(uint32_t plotId, int voiceColumn, int textColumn) {
  std::vector<SubtitleTimes> rows;
  for (const PlotSubtitleRow& row : Xlsx::PlotSubtitle()) {
    if (row.Id() != plotId) continue;
    rows.push_back({row.LocalizationKey(), row.Voice(), At(row.Start(), voiceColumn), At(row.End(), voiceColumn),
                    At(row.Start(), textColumn), At(row.End(), textColumn), row.CombineCnt()});
  }
  return rows;
}

std::vector<SimpleSubInfo> LayOut(const std::vector<SubtitleTimes>& rows) {
  std::vector<SimpleSubInfo> all;
  for (size_t i = 0; i < rows.size();) {
    // A count of 0 means one row, and a count beyond the end is cut: 4 at index 3 of 5 rows gives
    // 2.
    const size_t count = std::min<size_t>(std::max(rows[i].together, 1u), rows.size() - i);
    Group group;
    for (size_t k = i; k < i + count; ++k) group.Add(rows[k]);
    const std::vector<SimpleSubInfo> lines = group.Lines();
    all.insert(all.end(), lines.begin(), lines.end());
    // Without lines only the first row is passed over, so the next one opens a group by its own
    // count.
    i += lines.empty() ? 1 : count;
  }
  return all;
}

}  // namespace zarn::Plot

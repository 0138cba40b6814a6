/*
 * Checks how Plot::LayOut turns rows of subtitle times into lines with a start and a duration. The
 * fixture installs a small locale first, because the length of a text decides its share of a
 * voice, and takes it away afterwards. Told flattens the lines into one string to compare.
 */
#include <gtest/gtest.h>

#include "app/cinema/plot/subtitle_lines.h"
#include "engine/core/format.h"
#include "framework/locale/localization_manager.h"

namespace zarn {
namespace {

using Localization::LocalizationManager;

// A text for each of its keys
struct Texts : Localization::ILocaleSettings {
  // Each record is the hash of the key, the length of the text and then its bytes without a
  // closing zero, so "short" takes 4 + 4 + 2 = 10 bytes.
  std::optional<std::string> RawData() const override {
    std::string table;
    for (const auto& [key, text] : {std::pair<const char*, const char*>{"short", "ab"}, {"long", "abcdefgh"}}) {
      const uint32_t hash = LocalizationManager::CalculateTagHash(key);
      const auto length = static_cast<uint32_t>(std::string(text).size());
      table.append(reinterpret_cast<const char*>(&hash), 4).append(reinterpret_cast<const char*>(&length), 4).append(text);
    }
    return table;
  }
  std::optional<std::string> BudouDatabase() const override { return std::nullopt; }
  std::string Language() const override { return "enu"; }
};

class StoryLines : public testing::Test {
 protected:
  StoryLines() { LocalizationManager::Initialize(MakeRef<Texts>()); }
  ~StoryLines() override { LocalizationManager::SetSettings(nullptr); }

  static std::string Told(const std::vector<Plot::SubtitleTimes>& rows) {
    std::string told;
    for (const Plot::SimpleSubInfo& line : Plot::LayOut(rows))
      told += Format("{0}:{1:0}+{2:0} ", line.localeKey, line.start, line.dur);
    return told;
  }
};

TEST_F(StoryLines, LastAsLongAsTheirVoice) {
  EXPECT_EQ(Told({{"short", "", 1000, 3000, 1, 2, 2}, {"long", "", 3000, 6000, 1, 2}}), "short:1000+2000 long:3000+3000 ");
  EXPECT_EQ(Told({{"short", "", 1000, 3000, 5, 5}, {"long", "", 3000, 6000, 1, 2}}), "long:3000+3000 ")
      << "no text, no line";
}

// ln 3 to ln 9, which is one to two
TEST_F(StoryLines, ShareTheTimeOfAVoiceThatIsCutDifferently) {
  // The second row has no time of its own, so both share 1000 to 4000. Texts of 2 and 8 letters
  // weigh ln(2 + 1) and ln(8 + 1), which splits 3000 into 1000 and 2000.
  EXPECT_EQ(Told({{"short", "", 1000, 4000, 1, 2, 2}, {"long", "", 0, 0, 3, 4}}), "short:1000+1000 long:2000+2000 ");
}

}  // namespace
}  // namespace zarn

#include "app/cinema/plot/subtitle_lines.h"
#include "config/table_files.h"
#include "engine/core/format.h"
#include "framework/locale/localization_manager.h"
#include "xlsx.pb.h"

namespace zarn {
namespace {

using Localization::LocalizationManager;

// A text for each of its keys
struct Texts : Localization::ILocaleSettings {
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

// A line with its voice in column 0 and its text in column 1.
::PlotSubtitle Line(const char* key, uint32_t start, uint32_t end, uint32_t textStart, uint32_t textEnd, uint32_t together = 0) {
  ::PlotSubtitle line;
  line.set_id(7);
  line.set_localizationkey(key);
  line.set_combine_cnt(together);
  for (const uint32_t time : {start, textStart}) line.add_start(time);
  for (const uint32_t time : {end, textEnd}) line.add_end(time);
  return line;
}

class StoryLines : public TableTest {
 protected:
  StoryLines() { LocalizationManager::Initialize(MakeRef<Texts>()); }
  ~StoryLines() override { LocalizationManager::SetSettings(nullptr); }

  template <class... Lines> std::string Told(const Lines&... lines) {
    XlsxReader::XlsxLoaderCenter::ForgetTables();
    tables->files["PlotSubtitle"] = TableOf(lines...);
    std::string told;
    for (const Plot::SimpleSubInfo& line : Plot::SubtitleLines(7, 0, 1)) told += Format("{0}:{1:0}+{2:0} ", line.localeKey, line.start, line.dur);
    return told;
  }
};

TEST_F(StoryLines, LastAsLongAsTheirVoice) {
  EXPECT_EQ(Told(Line("short", 1000, 3000, 1, 2, 2), Line("long", 3000, 6000, 1, 2)), "short:1000+2000 long:3000+3000 ");
  EXPECT_EQ(Told(Line("short", 1000, 3000, 5, 5), Line("long", 3000, 6000, 1, 2)), "long:3000+3000 ") << "no text, no line";
}

// ln 3 to ln 9, which is one to two
TEST_F(StoryLines, ShareTheTimeOfAVoiceThatIsCutDifferently) {
  EXPECT_EQ(Told(Line("short", 1000, 4000, 1, 2, 2), Line("long", 0, 0, 3, 4)), "short:1000+1000 long:2000+2000 ");
}

}  // namespace
}  // namespace zarn

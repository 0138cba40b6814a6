/*
 * Checks what is reported about foes and oils whose data in tables, scripts, texts and pictures is
 * incomplete. Each test writes one entry that has everything and one that lacks something, so it
 * also shows that the complete one draws no complaint. The line numbers are those of the table
 * that lists the foes or oils, and the order of the mistakes is part of what is expected.
 */
#include "pack/book_checks.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <fstream>

namespace zarn {
namespace {

namespace fs = std::filesystem;

class BookChecks : public testing::Test {
 protected:
  // Runs after each test, failed or not. Both tests may share one process and so one folder, and
  // files of the first must not reach the second.
  ~BookChecks() override { fs::remove_all(content); }
  void Write(const char* name, const char* text) const {
    fs::create_directories((content / name).parent_path());
    std::ofstream(content / name) << text;
  }
  static std::vector<std::string> Texts(const std::vector<ContentPacker::Mistake>& mistakes) {
    std::vector<std::string> texts;
    for (const ContentPacker::Mistake& mistake : mistakes)
      texts.push_back(std::to_string(mistake.line) + ": " + mistake.text);
    return texts;
  }

  const fs::path content = fs::temp_directory_path() / ("book_checks_" + std::to_string(getpid()));
};

// Foe 6 does stand in Book.js, but in another list than creatures, which is not enough.
TEST_F(BookChecks, TellWhatAFoeLacks) {
  Write("Data/Xlsx/MonsterInExploreConfig.json", "[{\"monster_id\": 5},\n{\"monster_id\": 6}]");
  Write("Data/Js/UI/Book.js", "const creatures = [5], others = [6];");
  Write("Data/Localization/localization_enu.strings.json", R"({"book.5": "", "book.5.text": "", "book.6": ""})");
  EXPECT_THAT(Texts(FindFoeMistakes(content)),
              testing::ElementsAre("2: foe 6 has no page among the creatures of Data/Js/UI/Book.js",
                                   "2: foe 6 has no text book.6.text"));
}

// Oil 2 stops at quality 2, hence the missing level 3. Its trigger there is 8 at level 1, named
// smoke, and the atlas holds only flame, the name of trigger 7.
TEST_F(BookChecks, TellWhatAnOilLacks) {
  Write("Data/Xlsx/BlessConf.json", R"([{"id": 1},
  {"id": 2}])");
  Write("Data/Xlsx/BlessQualityConf.json", R"([
  {"id": 1, "quality": 1, "trigger_id": 7, "trigger_lv": 1}, {"id": 2, "quality": 1, "trigger_id": 7, "trigger_lv": 1},
  {"id": 1, "quality": 2, "trigger_id": 7, "trigger_lv": 1}, {"id": 2, "quality": 2, "trigger_id": 8, "trigger_lv": 1},
  {"id": 1, "quality": 3, "trigger_id": 7, "trigger_lv": 1}])");
  Write("Data/Xlsx/PlayerBattleTriggerDetail.json",
        R"([{"idx": 7, "lvl": 1, "name": "flame"}, {"idx": 8, "lvl": 1, "name": "smoke"}])");
  Write("Data/Localization/localization_enu.strings.json",
        R"({"oils.1": "", "oils.1.text": "", "book.1.text": "", "oils.2": "", "book.2.text": ""})");
  Write("GamePlay/Map/StrategyTree/StrategyTree_1.json", R"({"Nodes": [{"ID": 1}]})");
  Write("UI/Atlas/IconBless_M/IconBless_M.json", R"({"sprites": {"flame": {}}})");
  EXPECT_THAT(Texts(FindOilMistakes(content)),
              testing::ElementsAre("2: oil 2 has no text oils.2.text",
                                   "2: oil 2 has no place in GamePlay/Map/StrategyTree/StrategyTree_1",
                                   "2: oil 2 has no picture smoke; tools/art/hud.py draws them",
                                   "2: oil 2 has no level 3 in BlessQualityConf"));
}

}  // namespace
}  // namespace zarn

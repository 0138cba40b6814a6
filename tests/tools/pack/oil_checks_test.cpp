/*
 * Builds a small content tree with two oils and checks what FindOilMistakes says of the second,
 * which lacks a text, a place in the tree, a picture and its third quality.
 */
#include "pack/oil_checks.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <fstream>

namespace zarn {
namespace {

namespace fs = std::filesystem;

TEST(OilChecks, TellWhatAnOilLacks) {
  const fs::path content = fs::temp_directory_path() / ("oil_checks_" + std::to_string(getpid()));
  const auto write = [&](const char* name, const char* text) {
    fs::create_directories((content / name).parent_path());
    std::ofstream(content / name) << text;
  };
  write("Data/Xlsx/BlessConf.json", R"([{"id": 1},
  {"id": 2}])");
  // Oil 1 has the qualities 1 to 3, oil 2 stops at 2. Its second row leads to trigger 8, level 1,
  // whose name is smoke, and the atlas below has a picture for flame alone.
  write("Data/Xlsx/BlessQualityConf.json", R"([
  {"id": 1, "quality": 1, "trigger_id": 7, "trigger_lv": 1}, {"id": 2, "quality": 1, "trigger_id": 7, "trigger_lv": 1},
  {"id": 1, "quality": 2, "trigger_id": 7, "trigger_lv": 1}, {"id": 2, "quality": 2, "trigger_id": 8, "trigger_lv": 1},
  {"id": 1, "quality": 3, "trigger_id": 7, "trigger_lv": 1}])");
  write("Data/Xlsx/PlayerBattleTriggerDetail.json",
        R"([{"idx": 7, "lvl": 1, "name": "flame"}, {"idx": 8, "lvl": 1, "name": "smoke"}])");
  // An empty text counts as there; it is the missing key that is told.
  write("Data/Localization/localization_enu.strings.json",
        R"({"oils.1": "", "oils.1.text": "", "book.1.text": "", "oils.2": "", "book.2.text": ""})");
  write("GamePlay/Map/StrategyTree/StrategyTree_1.json", R"({"Nodes": [{"ID": 1}]})");
  write("UI/Atlas/IconBless_M/IconBless_M.json", R"({"sprites": {"flame": {}}})");
  std::vector<std::string> texts;
  for (const ContentPacker::Mistake& mistake : FindOilMistakes(content))
    texts.push_back(std::to_string(mistake.line) + ": " + mistake.text);
  fs::remove_all(content);
  EXPECT_THAT(texts, testing::ElementsAre("2: oil 2 has no text oils.2.text",
                                          "2: oil 2 has no place in GamePlay/Map/StrategyTree/StrategyTree_1",
                                          "2: oil 2 has no picture smoke; tools/art/hud.py draws them",
                                          "2: oil 2 has no level 3 in BlessQualityConf"));
}

}  // namespace
}  // namespace zarn

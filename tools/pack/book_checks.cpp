/*
 * Checks that content which belongs together is complete, by reading JSON and script files
 * straight from the content folder. Both checks go through the rows of one table, look up each id
 * in other files and return a mistake for what is lacking, with the path of that table and the
 * line of the row. Nothing in the content is changed.
 */
#include "pack/book_checks.h"

#include <algorithm>

#include "pack/content_files.h"

namespace zarn {
namespace {

namespace fs = std::filesystem;

constexpr const char* table = "Data/Xlsx/BlessConf.json";
constexpr const char* textsFile = "Data/Localization/localization_enu.strings.json";
constexpr int levels = 3;

// Gives the first row whose fields have the wanted values, compared as text so that a level from
// std::to_string can be matched. Without such a row it gives a static null, which callers test
// with IsNull. The result refers into `rows`, which must outlive it.
const Json& FindRow(const Json& rows, std::initializer_list<std::pair<const char*, std::string>> key) {
  static const Json none;
  const auto fits = [&](const Json& row) {
    return std::ranges::all_of(key, [&](const auto& part) { return row[part.first].ToText() == part.second; });
  };
  const auto found = std::ranges::find_if(rows.Items(), fits);
  return found == rows.Items().end() ? none : *found;
}

}  // namespace

std::vector<ContentPacker::Mistake> FindOilMistakes(const fs::path& content) {
  const fs::path tables = content / "Data/Xlsx";
  const Json oils = JsonOf(content / table), qualities = JsonOf(tables / "BlessQualityConf.json");
  const Json triggers = JsonOf(tables / "PlayerBattleTriggerDetail.json");
  const Json texts = JsonOf(content / textsFile);
  const Json tree = JsonOf(content / "GamePlay/Map/StrategyTree/StrategyTree_1.json");
  const Json pictures = JsonOf(content / "UI/Atlas/IconBless_M/IconBless_M.json");

  std::vector<ContentPacker::Mistake> mistakes;
  for (const Json& oil : oils.Items()) {
    const std::string id = oil["id"].ToText();
    const auto miss = [&](const std::string& what) {
      mistakes.push_back({table, static_cast<int>(oil.Position().line), "oil " + id + " has no " + what});
    };
    for (const std::string& key : {"oils." + id, "oils." + id + ".text", "book." + id + ".text"}) {
      if (!texts.Has(key)) miss("text " + key);
    }
    if (FindRow(tree["Nodes"], {{"ID", id}}).IsNull()) miss("place in GamePlay/Map/StrategyTree/StrategyTree_1");
    for (int level = 1; level <= levels; ++level) {
      const Json& quality = FindRow(qualities, {{"id", id}, {"quality", std::to_string(level)}});
      // A level leads through two tables: id and level give a row with trigger_id and trigger_lv,
      // and these give the trigger, whose name is also that of the picture.
      const Json& trigger =
          FindRow(triggers, {{"idx", quality["trigger_id"].ToText()}, {"lvl", quality["trigger_lv"].ToText()}});
      const std::string picture = trigger["name"].ToText();
      // Only the first gap in this chain is told, since what comes after it can't be found either.
      if (quality.IsNull()) miss("level " + std::to_string(level) + " in BlessQualityConf");
      else if (trigger.IsNull()) miss("trigger for its level " + std::to_string(level) + " in PlayerBattleTriggerDetail");
      else if (!pictures["sprites"].Has(picture)) miss("picture " + picture + "; tools/art/hud.py draws them");
    }
  }
  return mistakes;
}

std::vector<ContentPacker::Mistake> FindFoeMistakes(const fs::path& content) {
  constexpr const char *pools = "Data/Xlsx/MonsterInExploreConfig.json", *book = "Data/Js/UI/Book.js";
  const std::string script = TextOf(content / book);
  const size_t begin = script.find("creatures = [");
  // Without the list there is nothing to compare with, so no foe is reported.
  if (begin == script.npos) return {};
  // Cut at the first closing bracket, so that an id further down in the script doesn't count as a
  // page.
  const std::string pages = script.substr(begin, script.find(']', begin) - begin);
  const Json texts = JsonOf(content / textsFile), foes = JsonOf(content / pools);

  std::vector<ContentPacker::Mistake> mistakes;
  for (const Json& foe : foes.Items()) {
    const std::string id = foe["monster_id"].ToText();
    const auto miss = [&](const std::string& what) {
      mistakes.push_back({pools, static_cast<int>(foe.Position().line), "foe " + id + " has no " + what});
    };
    if (pages.find(id) == pages.npos) miss("page among the creatures of " + std::string(book));
    for (const std::string& key : {"book." + id, "book." + id + ".text"}) {
      if (!texts.Has(key)) miss("text " + key);
    }
  }
  return mistakes;
}

}  // namespace zarn

/*
 * Follows each row of the oil table through the other authored files and tells what it lacks
 * there. An oil needs its texts, a node in the strategy tree, and for each level a quality row,
 * which leads to a trigger row, whose name leads to a picture. Read loads the files and FindRow
 * makes the steps from table to table, both answering with a null value where nothing is found.
 * Every mistake points at the oil's own row, whichever file lacks something.
 */
#include "pack/oil_checks.h"

#include <algorithm>
#include <fstream>
#include <iterator>

#include "engine/core/json.h"

namespace zarn {
namespace {

namespace fs = std::filesystem;

constexpr const char* table = "Data/Xlsx/BlessConf.json";
constexpr int levels = 3;

// Null without the file, or when it can't be read: that is told where it is packed.
Json Read(const fs::path& file) {
  std::ifstream stream(file, std::ios::binary);
  try {
    return stream ? Json::Parse(std::string(std::istreambuf_iterator<char>(stream), {})) : Json();
  } catch (const JsonError&) {
    return {};
  }
}

// Gives the first row in which all the named columns match. Values are compared as text, so
// numbers are passed in as strings. The result refers into rows, which must outlive it.
const Json& FindRow(const Json& rows, std::initializer_list<std::pair<const char*, std::string>> key) {
  // Static, so that a reference to it stays valid after the return.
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
  const Json oils = Read(content / table), qualities = Read(tables / "BlessQualityConf.json");
  const Json triggers = Read(tables / "PlayerBattleTriggerDetail.json");
  const Json texts = Read(content / "Data/Localization/localization_enu.strings.json");
  const Json tree = Read(content / "GamePlay/Map/StrategyTree/StrategyTree_1.json");
  const Json pictures = Read(content / "UI/Atlas/IconBless_M/IconBless_M.json");

  std::vector<ContentPacker::Mistake> mistakes;
  for (const Json& oil : oils.Items()) {
    const std::string id = oil["id"].ToText();
    const auto miss = [&](const std::string& what) {
      mistakes.push_back({table, static_cast<int>(oil.Position().line), "oil " + id + " has no " + what});
    };
    // Oil 12 needs "oils.12", "oils.12.text" and "book.12.text".
    for (const std::string& key : {"oils." + id, "oils." + id + ".text", "book." + id + ".text"}) {
      if (!texts.Has(key)) miss("text " + key);
    }
    if (FindRow(tree["Nodes"], {{"ID", id}}).IsNull()) miss("place in GamePlay/Map/StrategyTree/StrategyTree_1");
    for (int level = 1; level <= levels; ++level) {
      const Json& quality = FindRow(qualities, {{"id", id}, {"quality", std::to_string(level)}});
      // The quality row holds the key of the trigger: its trigger_id is sought as idx, its
      // trigger_lv as lvl. It is used before it is tested for null below.
      const Json& trigger =
          FindRow(triggers, {{"idx", quality["trigger_id"].ToText()}, {"lvl", quality["trigger_lv"].ToText()}});
      const std::string picture = trigger["name"].ToText();
      // Each link is found through the one before, so only the first that is lacking is told for a
      // level.
      if (quality.IsNull()) miss("level " + std::to_string(level) + " in BlessQualityConf");
      else if (trigger.IsNull()) miss("trigger for its level " + std::to_string(level) + " in PlayerBattleTriggerDetail");
      else if (!pictures["sprites"].Has(picture)) miss("picture " + picture + "; tools/art/hud.py draws them");
    }
  }
  return mistakes;
}

}  // namespace zarn

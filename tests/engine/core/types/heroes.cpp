/*
 * Defines the methods that heroes.h leaves out of line, among them the text form of Size, where
 * ReadJson and WriteJson must agree on "3x4".
 */
#include "engine/core/types/heroes.h"

#include <algorithm>

namespace zarn::Moxa::Battle {

bool Hero::TryGet(const std::string& key, int& value, std::string& text) const {
  value = level;
  text = key + "!";
  return key == "level";
}

int Hero::CountItems(const std::vector<Ptr<Item>>& items) const {
  return static_cast<int>(std::count_if(items.begin(), items.end(), [](const Ptr<Item>& item) { return bool(item); }));
}

void Size::ReadJson(const Json& data) {
  const std::string text = data.ToText();
  const size_t cross = text.find('x');
  if (cross == text.npos) data.Fail("a size like 3x4 is missing");
  // stoi stops at the first character that is no digit, so the whole "3x4" gives 3.
  width = std::stoi(text);
  height = std::stoi(text.substr(cross + 1));
}
Json Size::WriteJson() const { return std::to_string(width) + "x" + std::to_string(height); }

void Hero::Meet(Unknown&) {}
void Hero::Lend(Own<Item> item) { weapon = std::move(item); }

}  // namespace zarn::Moxa::Battle

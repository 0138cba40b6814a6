#include "engine/core/types/heroes.h"

namespace zarn::Moxa::Battle {

bool Hero::TryGet(const std::string& key, int& value, std::string& text) const {
  value = level;
  text = key + "!";
  return key == "level";
}

int Hero::CountItems(const std::vector<Ptr<Item>>& items) const {
  return static_cast<int>(std::count_if(items.begin(), items.end(), [](const Ptr<Item>& item) { return bool(item); }));
}

void Hero::Meet(Unknown&) {}
void Hero::Lend(Own<Item> item) { weapon = std::move(item); }

}  // namespace zarn::Moxa::Battle

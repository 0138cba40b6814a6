/*
 * Turns tag names into bits of a 64-bit mask and back. A group keeps its names in a list, whose
 * index gives the bit, and in a map for the way back; both must change together. The group of all
 * buffs is built from the asset on first request and kept until ClearCache.
 */
#include "app/battle/buff/buff_tags.h"

#include "app/battle/data_assets.h"
#include "engine/core/text.h"

namespace zarn {
namespace {

List<std::string> SplitNames(const std::string& names) {
  List<std::string> list;
  for (const std::string_view name : Split(names, ",", EmptyPieces::Drop)) list.emplace_back(name);
  return list;
}

}  // namespace

void GameTagNameGroup::Clear() {
  TagNames.clear();
  TagNameToIndex.clear();
}

void GameTagNameGroup::InitTagNames(const List<std::string>& names) {
  Clear();
  TagNames = names;
  // For "a,b,a" the list keeps three names, and the map gives 2 for "a".
  for (int32_t i = 0; i < TagNames.Count(); ++i) TagNameToIndex[TagNames[static_cast<size_t>(i)]] = i;
}

int32_t GameTagNameGroup::TagIndexByTagName(const std::string& name) const {
  const auto found = TagNameToIndex.find(name);
  return found == TagNameToIndex.end() ? -1 : found->second;
}

uint64_t GameTagNameGroup::TagMaskByTagName(const std::string& names) const { return TagMaskByTagName(SplitNames(names)); }

uint64_t GameTagNameGroup::TagMaskByTagName(const List<std::string>& names) const {
  uint64_t mask = 0;
  for (const std::string& name : names) {
    const int32_t index = TagIndexByTagName(name);
    // Without this check an unknown name, at -1, would set bit 63.
    if (index >= 0) mask |= TagMaskByIndex(index);
  }
  return mask;
}

bool GameTagNameGroup::AppendTagName(const std::string& name) {
  if (HasTagName(name)) return false;
  // The last name that can be appended gets index 62.
  if (Count() >= MaxAppended) {
    Moxa::Debug::LogTool::LogError("GamePlay", "GameTagNameGroup: Maximum tag names reached: when trying adding " + name);
    return false;
  }
  TagNameToIndex[name] = Count();
  TagNames.push_back(name);
  return true;
}

List<std::string> GameTagNameGroup::TagNamesByTagMask(uint64_t mask) const {
  List<std::string> names;
  for (int32_t i = 0; i < Count(); ++i) {
    // Names 64 apart share a bit, so one bit can bring back several names.
    if ((mask & TagMaskByIndex(i)) != 0) names.push_back(TagNames[static_cast<size_t>(i)]);
  }
  return names;
}

Ptr<BuffTagAsset> BuffTagAsset::GetAsset() { return LoadBattleData<BuffTagAsset>("Actor/Buff/_Tags"); }

Ptr<GameTagNameGroup> BuffTagAsset::GetTagGroup() {
  if (!s_TagCat) {
    const Ptr<BuffTagAsset> asset = GetAsset();
    // An empty group is kept as well, so a missing asset isn't looked for on every request.
    SetTagGroup(asset ? SplitNames(asset->TagList) : List<std::string>());
  }
  return s_TagCat;
}

void BuffTagAsset::ClearCache() { s_TagCat = nullptr; }

void BuffTagAsset::SetTagGroup(const List<std::string>& names) {
  s_TagCat = MakeRef<GameTagNameGroup>();
  s_TagCat->InitTagNames(names);
}

}  // namespace zarn

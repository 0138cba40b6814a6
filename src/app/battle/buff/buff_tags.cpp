#include "app/battle/buff/buff_tags.h"

#include "app/battle/not_built.h"

namespace zarn {

void GameTagNameGroup::Clear() { NOT_BUILT("GameTagNameGroup.Clear"); }
void GameTagNameGroup::InitTagNames(const List<std::string>&) { NOT_BUILT("GameTagNameGroup.InitTagNames"); }
int32_t GameTagNameGroup::TagIndexByTagName(const std::string&) const {
  NOT_BUILT("GameTagNameGroup.TagIndexByTagName");
  return {};
}
uint64_t GameTagNameGroup::TagMaskByTagName(const std::string&) const {
  NOT_BUILT("GameTagNameGroup.TagMaskByTagName");
  return {};
}
uint64_t GameTagNameGroup::TagMaskByTagName(const List<std::string>&) const {
  NOT_BUILT("GameTagNameGroup.TagMaskByTagName");
  return {};
}
bool GameTagNameGroup::AppendTagName(const std::string&) {
  NOT_BUILT("GameTagNameGroup.AppendTagName");
  return {};
}
List<std::string> GameTagNameGroup::TagNamesByTagMask(uint64_t) const {
  NOT_BUILT("GameTagNameGroup.TagNamesByTagMask");
  return {};
}
Ptr<BuffTagAsset> BuffTagAsset::GetAsset() {
  NOT_BUILT("BuffTagAsset.GetAsset");
  return {};
}
Ptr<GameTagNameGroup> BuffTagAsset::GetTagGroup() {
  NOT_BUILT("BuffTagAsset.GetTagGroup");
  return {};
}
void BuffTagAsset::ClearCache() { NOT_BUILT("BuffTagAsset.ClearCache"); }
void BuffTagAsset::SetTagGroup(const List<std::string>&) { NOT_BUILT("BuffTagAsset.SetTagGroup"); }

}  // namespace zarn

#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>

#include "app/battle/fwd.h"
#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"

namespace zarn {

// Names as bits of a mask: the name at index i is bit i, counted modulo 64.
class GameTagNameGroup : public Object {
 public:
  static constexpr int32_t MaxAppended = 63;

  List<std::string> TagNames;
  HIDDEN std::unordered_map<std::string, int32_t> TagNameToIndex;

  PROPERTY int32_t Count() const { return TagNames.Count(); }
  void Clear();
  void InitTagNames(const List<std::string>& names);  // a repeated name counts with its last index
  int32_t TagIndexByTagName(const std::string& name) const;  // -1 when there is none
  static uint64_t TagMaskByIndex(int32_t index) { return uint64_t{1} << (index & 63); }
  uint64_t TagMaskByTagName(const std::string& names) const;  // several with commas; unknown ones have no bit
  HIDDEN uint64_t TagMaskByTagName(const List<std::string>& names) const;
  bool HasTagName(const std::string& name) const { return TagNameToIndex.contains(name); }
  bool AppendTagName(const std::string& name);
  List<std::string> TagNamesByTagMask(uint64_t mask) const;
};

class BuffTagAsset : public DataAsset {
 public:
  std::string TagList;  // names with commas

  static Ptr<BuffTagAsset> GetAsset();
  // Of all buffs. Without the asset it is empty, and looked for again with the configurations.
  static Ptr<GameTagNameGroup> GetTagGroup();
  static void ClearCache();
  HIDDEN static void SetTagGroup(const List<std::string>& names);

 private:
  static inline Ref<GameTagNameGroup> s_TagCat;
};

}  // namespace zarn

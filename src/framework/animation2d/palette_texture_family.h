#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/task.h"
#include "framework/asset/asset_reference.h"

namespace zarn::Moxa::Animation2DEditor {

// Textures by number, loaded when they are first needed. A stretch of them can have a name.
class PaletteTextureFamily : public DataAsset {
 public:
  struct GroupRange {
    std::string Name;
    int16_t From = INT16_MAX, To = INT16_MIN;  // both belong to it

    GroupRange() = default;  // empty
    explicit GroupRange(std::string name) : Name(std::move(name)) {}
    GroupRange(std::string name, int16_t idx) : Name(std::move(name)), From(idx), To(idx) {}

    bool IsValide() const { return To >= 0; }
    void Encapsulate(int16_t idx);
  };

  List<Asset::Texture2DRef> textureRefs;
  List<GroupRange> Name2Range;

  Ref<Texture> operator[](uint16_t index);  // black where there is none
  GroupRange FindGroup(const std::string& groupName) const;  // an empty one when there is none
  void WarmUpTextureGroup(const GroupRange& range);
  void WarmUpTextureGroup(const std::string& groupName) { WarmUpTextureGroup(FindGroup(groupName)); }
  Task<> WarmUpAllAsync();
  void ReleaseAllTextureRef();
  void UnloadTextureGroup(const std::string&) {}

 private:
  void TryInit();

  std::vector<Ptr<Texture>> _textures;  // as far as they were needed
};

}  // namespace zarn::Moxa::Animation2DEditor

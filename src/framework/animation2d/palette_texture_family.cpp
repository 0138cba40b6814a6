#include "framework/animation2d/palette_texture_family.h"

#include <algorithm>

namespace zarn::Moxa::Animation2DEditor {

void PaletteTextureFamily::GroupRange::Encapsulate(int16_t idx) {
  From = std::min(From, idx);
  To = std::max(To, idx);
}

Ref<Texture> PaletteTextureFamily::operator[](uint16_t index) {
  const Ptr<Texture2D> texture = index < textureRefs.size() ? textureRefs[index].Load() : nullptr;
  return texture ? Ref<Texture>(texture) : Ref<Texture>(Texture2D::BlackTexture());
}

PaletteTextureFamily::GroupRange PaletteTextureFamily::FindGroup(const std::string& groupName) const {
  const auto found = std::find_if(Name2Range.begin(), Name2Range.end(), [&](const GroupRange& r) { return r.Name == groupName; });
  return found == Name2Range.end() ? GroupRange() : *found;
}

void PaletteTextureFamily::WarmUpTextureGroup(const GroupRange& range) {
  for (int32_t i = range.From; i <= range.To; ++i) (*this)[static_cast<uint16_t>(i)];
}

Task<> PaletteTextureFamily::WarmUpAllAsync() {
  const Ref<PaletteTextureFamily> self(this);
  for (size_t i = 0; i < self->textureRefs.size(); ++i) co_await self->textureRefs[i].LoadAsync();
}

void PaletteTextureFamily::ReleaseAllTextureRef() {
  for (Asset::Texture2DRef& reference : textureRefs) reference.ReleaseRef();
}

}  // namespace zarn::Moxa::Animation2DEditor

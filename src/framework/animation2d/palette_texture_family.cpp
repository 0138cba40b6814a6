/*
 * Loads textures by number when they are first asked for and keeps them beside their references
 * until all are released. The warm-ups fill the same list ahead of time.
 */
#include "framework/animation2d/palette_texture_family.h"

#include <algorithm>

namespace zarn::Moxa::Animation2DEditor {

void PaletteTextureFamily::GroupRange::Encapsulate(int16_t idx) {
  // On an empty range the first index sets both ends: 5 gives 5 to 5.
  From = std::min(From, idx);
  To = std::max(To, idx);
}

void PaletteTextureFamily::TryInit() {
  // A changed number of references drops everything that was kept.
  if (_textures.size() != textureRefs.size()) _textures.assign(textureRefs.size(), nullptr);
}

Ref<Texture> PaletteTextureFamily::operator[](uint16_t index) {
  TryInit();
  if (index >= _textures.size()) return Ref<Texture>(Texture2D::BlackTexture());
  Ptr<Texture>& texture = _textures[index];
  if (!texture) texture = textureRefs[index].Load();
  // The black one is kept as well, so the operator doesn't repeat a failed load until the list is
  // emptied.
  if (!texture) texture = Texture2D::BlackTexture();
  return Ref<Texture>(texture);
}

PaletteTextureFamily::GroupRange PaletteTextureFamily::FindGroup(const std::string& groupName) const {
  const auto found =
      std::find_if(Name2Range.begin(), Name2Range.end(), [&](const GroupRange& r) { return r.Name == groupName; });
  return found == Name2Range.end() ? GroupRange() : *found;
}

void PaletteTextureFamily::WarmUpTextureGroup(const GroupRange& range) {
  // An empty range has From above To and loads nothing. The counter is wider than To, which may be
  // INT16_MAX.
  for (int32_t i = range.From; i <= range.To; ++i) (*this)[static_cast<uint16_t>(i)];
}

Task<> PaletteTextureFamily::WarmUpAllAsync() {
  const Ref<PaletteTextureFamily> self(this);
  self->TryInit();
  for (size_t i = 0; i < self->textureRefs.size(); ++i) {
    const Ptr<Texture> texture = co_await self->textureRefs[i].LoadAsync();
    self->_textures.at(i) = texture;
  }
}

void PaletteTextureFamily::ReleaseAllTextureRef() {
  for (Asset::Texture2DRef& reference : textureRefs) reference.ReleaseRef();
  std::ranges::fill(_textures, nullptr);  // some may still be on their way
}

}  // namespace zarn::Moxa::Animation2DEditor

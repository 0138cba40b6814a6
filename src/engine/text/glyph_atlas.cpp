/*
 * Packs pictures into rows of one texture, from the bottom up. Add looks for a row of fitting
 * height, opens a new one or doubles the texture. Once that fails, everything more is refused
 * until StartFrame clears the atlas and raises the generation, which tells fonts to draw their
 * glyphs again.
 */
#include "engine/text/glyph_atlas.h"

#include <algorithm>

#include "engine/gfx/shader.h"

namespace zarn {

namespace {

constexpr int width = 2048;
constexpr int firstHeight = 512;
constexpr int mostHeight = 4096;
constexpr int rowStep = 8;  // similar heights share a row

}  // namespace

GlyphAtlas& GlyphAtlas::Get() {
  static auto* atlas = new GlyphAtlas;
  return *atlas;
}

GlyphAtlas::GlyphAtlas() { Clear(); }

void GlyphAtlas::Clear() {
  rows.clear();
  ++generation;
  isFull = false;
  texture = MakeRef<Texture2D>(width, firstHeight, TextureFormat::R8);
  texture->SetName("Glyphs");
  Shader::Globals().SetTexture("_GlyphAtlas", texture);
  // Has to be the first picture after the rows are gone, so that it lies at 0, 0 and SolidPoint
  // hits its middle. Add would refuse it if isFull were still set.
  Add({4, 4, std::vector<uint8_t>(16, 255)});  // the solid point
}

void GlyphAtlas::StartFrame() {
  if (isFull) Clear();
}

bool GlyphAtlas::Grow() {
  if (texture->height() >= mostHeight) return false;
  Ref<Texture2D> larger = MakeRef<Texture2D>(width, texture->height() * 2, TextureFormat::R8);
  larger->SetName(texture->name());
  // Both textures have the same width, so a plain copy leaves each picture at its place.
  std::copy(texture->Data().begin(), texture->Data().end(), larger->Data().begin());
  larger->MarkChanged();
  texture = larger;
  Shader::Globals().SetTexture("_GlyphAtlas", texture);
  return true;
}

GlyphAtlas::Row* GlyphAtlas::FindRow(int wantedWidth, int wantedHeight) {
  // Rounded up to a step: 41 becomes 48, and only rows of exactly 48 are tried.
  const int height = (wantedHeight + rowStep - 1) / rowStep * rowStep;
  for (Row& row : rows) {
    if (row.height == height && row.right + wantedWidth <= width) return &row;
  }
  const int bottom = rows.empty() ? 0 : rows.back().bottom + rows.back().height;
  while (bottom + height > texture->height()) {
    if (!Grow()) return nullptr;
  }
  rows.push_back({bottom, height});
  return &rows.back();
}

Rect GlyphAtlas::Add(const GrayPicture& picture) {
  Row* row = picture.width <= width && !isFull ? FindRow(picture.width, picture.height) : nullptr;
  if (row == nullptr) {
    isFull = true;
    return {};
  }
  const int left = row->right;
  row->right += picture.width;
  for (int y = 0; y < picture.height; ++y) {
    const auto from = picture.pixels.begin() + y * picture.width;
    std::copy(from, from + picture.width, texture->Data().begin() + (row->bottom + y) * width + left);
  }
  texture->MarkChanged(left, row->bottom, picture.width, picture.height);
  return {static_cast<float>(left), static_cast<float>(row->bottom), static_cast<float>(picture.width),
          static_cast<float>(picture.height)};
}

}  // namespace zarn

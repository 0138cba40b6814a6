/*
 * Keeps the pixels of textures in memory: it decodes picture files, reads and writes single
 * pixels, and gathers the changed area until a device takes it. A texture from DecodeToDraw also
 * keeps its file, so ForgetPixels can drop the pixels and the const Data() decodes them again on
 * demand. Writers go through the other Data(), which drops the file, and then report their area
 * through MarkChanged. TakeChanged hands that area over and empties it.
 */
#include "engine/gfx/texture.h"

#include <algorithm>
#include <cstring>

#include "engine/core/format.h"
#include "engine/gfx/picture_file.h"

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STBI_ONLY_GIF
#define STBI_NO_STDIO
#include <stb/stb_image.h>

namespace zarn {

int BytesPerPixel(TextureFormat format) {
  switch (format) {
    case TextureFormat::R8: return 1;
    case TextureFormat::RG16:
    case TextureFormat::RGB565:
    case TextureFormat::RHalf: return 2;
    case TextureFormat::RGBAHalf: return 8;
    // RGBA32, RGB10A2 and RG11B10Float all pack a pixel into 32 bits.
    default: return 4;
  }
}

Texture::Texture(int width, int height, TextureFormat format) : pixelFormat(format) { Resize(width, height); }

void Texture::Resize(int width, int height) {
  constexpr int largest = 16384;
  if (width < 1 || height < 1 || width > largest || height > largest) {
    throw ArgumentError(Format("A texture can't have {0} × {1} pixels.", width, height));
  }
  pixelWidth = width;
  pixelHeight = height;
}

// The base constructor checks the size first, so a negative width throws before it could turn into
// a huge size_t here.
Texture2D::Texture2D(int width, int height, TextureFormat format)
    : Texture(width, height, format),
      data(static_cast<size_t>(width) * static_cast<size_t>(height) * static_cast<size_t>(BytesPerPixel(format))) {}

// Reads only the file's header, so a caller can learn the size without decoding. An unknown or
// oversized file gives 0, and the 64-bit product holds sizes such as 100000 × 100000, which would
// overflow an int.
int64_t CountPixels(std::string_view file) {
  int width = 0, height = 0, channels = 0;
  const auto* bytes = reinterpret_cast<const stbi_uc*>(file.data());
  const bool isKnown = file.size() <= INT32_MAX &&
                       stbi_info_from_memory(bytes, static_cast<int>(file.size()), &width, &height, &channels) != 0;
  return isKnown ? int64_t{width} * height : 0;
}

Own<Texture2D> Texture2D::Decode(std::string_view file) {
  int width = 0, height = 0, channels = 0;
  const auto* bytes = reinterpret_cast<const stbi_uc*>(file.data());
  // The deleter frees stb's buffer even when the constructor below throws because the picture is
  // too large. The 4 asks for RGBA whatever channels the file has.
  std::unique_ptr<stbi_uc, decltype(&stbi_image_free)> pixels(
      file.size() > INT32_MAX ? nullptr
                              : stbi_load_from_memory(bytes, static_cast<int>(file.size()), &width, &height, &channels, 4),
      &stbi_image_free);
  if (!pixels) throw FormatError(Format("This is no picture: {0}.", stbi_failure_reason()));
  auto texture = MakeOwn<Texture2D>(width, height);
  const size_t row = static_cast<size_t>(width) * 4;
  // stb puts the top row first, textures the lowest. With a height of 3, row 0 of the file goes to
  // row 2.
  for (size_t y = 0; y < static_cast<size_t>(height); ++y) {
    std::memcpy(&texture->data[(static_cast<size_t>(height) - 1 - y) * row], &pixels.get()[y * row], row);
  }
  return texture;
}

Own<Texture2D> Texture2D::DecodeToDraw(std::string_view file) {
  Own<Texture2D> texture = Decode(file);
  texture->file = file;
  return texture;
}

std::span<const uint8_t> Texture2D::Data() const {
  // A texture has at least one pixel, so empty data can only mean that ForgetPixels dropped it.
  // Spans handed out earlier dangle after such a drop.
  if (data.empty()) data = std::move(Decode(file)->data);
  return data;
}

std::span<uint8_t> Texture2D::Data() {
  // Pixels must be decoded before the file is cleared, or nothing would be left to decode them
  // from.
  std::as_const(*this).Data();
  file.clear();  // they will differ
  return data;
}

void Texture2D::ForgetPixels() const {
  // Without a file these pixels are the only copy, so they stay.
  if (!file.empty()) std::vector<uint8_t>().swap(data);  // = {} would keep the memory
}

namespace {

Ref<Texture2D> MakePixel(const char* name, Color color) {
  Ref<Texture2D> texture = MakeRef<Texture2D>(1, 1);
  texture->SetName(name);
  texture->SetPixel(0, 0, color);
  return texture;
}

}  // namespace

Ref<Texture2D> Texture2D::WhiteTexture() {
  static auto* texture = new Ref<Texture2D>(MakePixel("white", Color::White()));  // outlives every user
  return *texture;
}

Ref<Texture2D> Texture2D::BlackTexture() {
  static auto* texture = new Ref<Texture2D>(MakePixel("black", Color::Black()));
  return *texture;
}

Color Texture2D::GetPixel(int x, int y) const {
  x = std::clamp(x, 0, width() - 1);
  y = std::clamp(y, 0, height() - 1);
  // In a texture 4 wide, pixel (1, 2) has index 9, so its RGBA32 bytes are 36 to 39.
  const size_t index = static_cast<size_t>(y) * static_cast<size_t>(width()) + static_cast<size_t>(x);
  const std::span<const uint8_t> pixels = Data();
  switch (format()) {
    case TextureFormat::RGBA32:
      return Color32(pixels[index * 4], pixels[index * 4 + 1], pixels[index * 4 + 2], pixels[index * 4 + 3]);
    case TextureFormat::RG16: return Color32(pixels[index * 2], pixels[index * 2 + 1], 0);
    case TextureFormat::R8: return Color32(pixels[index], 0, 0);
    default: throw InvalidOperationError("Single pixels can be read only in formats of 8 bits.");
  }
}

void Texture2D::SetPixel(int x, int y, Color color) {
  // Writing outside does nothing, whereas GetPixel clamps to the edge.
  if (x < 0 || y < 0 || x >= width() || y >= height()) return;
  const size_t index = static_cast<size_t>(y) * static_cast<size_t>(width()) + static_cast<size_t>(x);
  const Color32 pixel = color;
  const uint8_t channels[] = {pixel.r, pixel.g, pixel.b, pixel.a};
  if (format() != TextureFormat::RGBA32 && format() != TextureFormat::RG16 && format() != TextureFormat::R8) {
    throw InvalidOperationError("Single pixels can be written only in formats of 8 bits.");
  }
  const auto size = static_cast<size_t>(BytesPerPixel(format()));
  // Copies as many channels as the format has, from red on: one for R8, two for RG16.
  std::copy_n(channels, size, &Data()[index * size]);
  MarkChanged(x, y, 1, 1);
}

void Texture2D::LoadRawTextureData(const Bytes& pixels) {
  // This method isn't const, so Data() is the one for writing: it also clears the file, and the
  // old picture can't come back after the pixels are replaced.
  if (pixels.size() != Data().size()) {
    throw ArgumentError(Format("{0} needs {1} bytes, not {2}.", name(), Data().size(), pixels.size()));
  }
  data = pixels;
  MarkChanged();
}

void Texture2D::MarkChanged(int x, int y, int width, int height) {
  const Area area{std::max(x, 0), std::max(y, 0), std::min(x + width, this->width()), std::min(y + height, this->height())};
  if (area.IsEmpty()) return;
  if (changed.IsEmpty()) {
    changed = area;
    return;
  }
  // Keeps one box around all changes, with right and top exclusive. Single pixels at (0, 0) and
  // (9, 9) give 0, 0, 10, 10, so the device may take unchanged pixels too.
  changed = {std::min(changed.left, area.left), std::min(changed.bottom, area.bottom), std::max(changed.right, area.right),
             std::max(changed.top, area.top)};
}

Texture2D::Area Texture2D::TakeChanged() const { return std::exchange(changed, {}); }

}  // namespace zarn

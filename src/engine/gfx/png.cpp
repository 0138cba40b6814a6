/*
 * Encodes pixels as a PNG in memory, with stb passing its output to a callback that appends it to
 * the string.
 */
#include "engine/gfx/png.h"

#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#define STBI_WRITE_NO_STDIO
#include <stb/stb_image_write.h>

namespace zarn {

std::string EncodePng(std::span<const Color32> pixels, int width) {
  std::string file;
  if (width <= 0 || pixels.empty()) return file;
  const int height = static_cast<int>(pixels.size()) / width;
  const int stride = width * 4;
  // With 12 pixels and width 4, height is 3, writing starts at pixel 8, and a stride of -16 bytes
  // steps down.
  stbi_write_png_to_func(
      [](void* target, void* bytes, int size) {
        static_cast<std::string*>(target)->append(static_cast<const char*>(bytes), static_cast<size_t>(size));
      },
      &file, width, height, 4, &pixels[static_cast<size_t>((height - 1) * width)], -stride);  // from the highest row down
  return file;
}

}  // namespace zarn

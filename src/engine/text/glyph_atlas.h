#pragma once

#include "engine/gfx/texture.h"
#include "engine/text/distance_field.h"

namespace zarn {

// One texture with the distance fields of all glyphs that are in use, whatever font and size. Every material
// finds it as the global texture "_GlyphAtlas"; places in it are measured in texels, so that it can grow.
class GlyphAtlas {
 public:
  static constexpr int emTexels = 40;  // the height of a line of text without its spacing
  static constexpr int range = 6;      // see MakeDistanceField

  static GlyphAtlas& Get();

  // Where the picture stands from now on. Without a size: there is no room before the next frame.
  Rect Add(const GrayPicture& picture);
  Vector2 SolidPoint() const { return {2, 2}; }  // inside of a shape, for lines and areas

  // Another number whenever everything in it has lost its place.
  uint32_t Generation() const { return generation; }
  // Before the frame's first text is made: starts anew when it was full.
  void StartFrame();

 private:
  struct Row {
    int bottom, height;
    int right = 0;  // what is taken
  };

  GlyphAtlas();
  void Clear();
  Row* FindRow(int width, int height);
  bool Grow();

  Ref<Texture2D> texture;
  std::vector<Row> rows;
  uint32_t generation = 0;
  bool isFull = false;
};

}  // namespace zarn

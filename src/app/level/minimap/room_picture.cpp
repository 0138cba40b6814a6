/*
 * Paints a room's walls into a small texture by sampling the wall grid at pixel corners, then
 * colouring each pixel by whether its corners agree. Platforms are painted over the finished
 * picture as thin bars, clipped to its size.
 */
#include "app/level/minimap/room_picture.h"

#include <algorithm>

#include "engine/core/number.h"

namespace zarn {
namespace {

constexpr int32_t scale = RoomPicture::PixelPerSize;

// Whether there is a wall at each corner of the pixels: 1 more than pixels in both directions.
class WallCorners {
 public:
  WallCorners(const StageInfoModelBrief& brief, int32_t width, int32_t height)
      : columns(width + 1), walls(static_cast<size_t>(columns * (height + 1))) {
    // Pixels per wall cell: a cell size of 1 gives 2, so pixels 0 and 1 both read cell 0.
    const float cell = brief.WallCellSize * scale;
    for (int32_t y = 0; y <= height; ++y) {
      for (int32_t x = 0; x <= width; ++x) {
        // The last column and row repeat those before them: no rim runs along the picture's end.
        const int32_t column = Floor(static_cast<float>(std::min(x, width - 1)) / cell);
        const int32_t row = Floor(static_cast<float>(std::min(y, height - 1)) / cell);
        walls[static_cast<size_t>(x + y * columns)] = brief.GetWall(column, row) == 2;
      }
    }
  }
  bool At(int32_t x, int32_t y) const { return walls[static_cast<size_t>(x + y * columns)]; }

 private:
  // Must be declared before the walls, whose size is computed from it during construction.
  int32_t columns;
  std::vector<bool> walls;
};

}  // namespace

Ref<Texture2D> RoomPicture::Draw(const StageInfoModelBrief& brief, const Colors& colors) {
  const int32_t width = std::max(1, RoundHalfEven(scale * brief.WallSize().x)),
                height = std::max(1, RoundHalfEven(scale * brief.WallSize().y));
  const auto picture = MakeRef<Texture2D>(width, height);
  picture->filterMode = FilterMode::Point;
  const WallCorners walls(brief, width, height);
  for (int32_t y = 0; y < height; ++y) {
    for (int32_t x = 0; x < width; ++x) {
      const bool corner = walls.At(x, y);
      // Compares the two diagonal pairs. If pixels 0 and 1 are wall and 2 is open, only pixel 1
      // has differing corners, so the rim is one pixel wide.
      const bool isEdge = corner != walls.At(x + 1, y + 1) || walls.At(x + 1, y) != walls.At(x, y + 1);
      picture->SetPixel(x, y, isEdge ? colors.edge : corner ? colors.wall : colors.open);
    }
  }
  return picture;
}

void RoomPicture::AddPlatforms(Texture2D& picture, const StageInfoModelBrief& brief, Color color) {
  for (const MapObjectData& platform : brief.GetMapObjsByType(MapObjectType::Platform)) {
    // The last pixel is included, hence half a unit less: width 4 around x = 10 fills pixels 16 to
    // 23, which is 8. Height 0 leaves one row.
    Fill(picture, {platform.x - platform.witdh / 2, platform.y - platform.height / 2, platform.witdh - 0.5f, 0}, color);
  }
}

void RoomPicture::Fill(Texture2D& picture, Rect area, Color color) {
  const auto first = [](float start) { return std::max(0, RoundHalfEven(start * scale)); };
  const auto last = [](float end, int32_t size) { return std::min(std::max(0, Floor(end * scale)), size - 1); };
  const int32_t left = first(area.x), right = last(area.xMax(), picture.width());
  const int32_t bottom = first(area.y),
                top = last(std::max(area.yMax(), static_cast<float>(bottom) / scale), picture.height());
  for (int32_t y = bottom; y <= top; ++y) {
    for (int32_t x = left; x <= right; ++x) picture.SetPixel(x, y, color);
  }
}

}  // namespace zarn

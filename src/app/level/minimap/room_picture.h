#pragma once

#include <string>

#include "app/worldgen/stage/stage_info_store.h"
#include "engine/core/list.h"
#include "engine/gfx/texture.h"

namespace zarn {

// A room as the minimap shows it, with two pixels to a world unit.
struct HIDDEN RoomPicture {
  static constexpr int32_t PixelPerSize = 2;

  struct Colors {
    Color edge, open, wall{0, 0, 0, 0};
  };

  // Open space with a rim of one pixel along its walls.
  static Ref<Texture2D> Draw(const StageInfoModelBrief& brief, const Colors& colors);
  static void AddPlatforms(Texture2D& picture, const StageInfoModelBrief& brief, Color color);
  // `area` in units of the room; its upper row stays out.
  static void Fill(Texture2D& picture, Rect area, Color color);
};

}  // namespace zarn

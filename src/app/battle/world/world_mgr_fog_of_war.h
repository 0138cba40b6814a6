#pragma once

#include <cstdint>

#include "app/worldgen/world_gen_define.h"
#include "engine/core/list.h"
#include "engine/gfx/texture.h"

namespace zarn {

// How far each place of a world is explored: a byte for each pixel, 0 for what nobody has seen.
class WorldMgrFogOfWar : public Object {
 public:
  Vector2Int Offset;      // of the world's origin
  Vector2Int Resolution;
  List<uint8_t> ColorBuffer;  // row by row from below
  Ref<Texture2D> MaskTex;
  int32_t EraseRadius = 5;

  explicit WorldMgrFogOfWar(Vector2Int maskExtent);  // from the origin to each side

  void EraseRound(float x, float y);
  void Load(const List<uint32_t>& mask);  // of a saved run, as far as it goes
  uint8_t GetMaskXY(int32_t x, int32_t y) const;  // 0 outside
  void SetMaskXY(int32_t x, int32_t y, uint8_t value);
  void updateTex();

 private:
  bool IsInside(int32_t x, int32_t y) const { return x >= 0 && y >= 0 && x < Resolution.x && y < Resolution.y; }
  size_t IndexOf(int32_t x, int32_t y) const {
    return static_cast<size_t>(x) + static_cast<size_t>(y) * static_cast<size_t>(Resolution.x);
  }
};

}  // namespace zarn

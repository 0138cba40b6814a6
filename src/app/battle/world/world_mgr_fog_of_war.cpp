/*
 * Keeps one byte of visibility for each pixel in ColorBuffer and uploads the whole buffer to an R8
 * texture. EraseRound takes world coordinates and adds Offset, which puts the world's origin in
 * the middle of the mask; GetMaskXY and SetMaskXY take pixels as they are. EraseRound and Load end
 * with an upload, but SetMaskXY changes only the buffer, so the texture shows its changes after
 * the next updateTex.
 */
#include "app/battle/world/world_mgr_fog_of_war.h"

#include <algorithm>

#include "engine/core/number.h"

namespace zarn {

WorldMgrFogOfWar::WorldMgrFogOfWar(Vector2Int maskExtent)
    : Offset(maskExtent),
      Resolution(maskExtent + maskExtent),
      ColorBuffer(static_cast<size_t>(Resolution.x) * static_cast<size_t>(Resolution.y)),
      MaskTex(MakeRef<Texture2D>(Resolution.x, Resolution.y, TextureFormat::R8)) {
  updateTex();
}

void WorldMgrFogOfWar::EraseRound(float x, float y) {
  const int32_t middleX = Offset.x + Floor(x), middleY = Offset.y + Floor(y), r = EraseRadius;
  for (int32_t py = std::max(0, middleY - r); py <= std::min(Resolution.y - 1, middleY + r); ++py) {
    for (int32_t px = std::max(0, middleX - r); px <= std::min(Resolution.x - 1, middleX + r); ++px) {
      const int32_t square = (middleX - px) * (middleX - px) + (middleY - py) * (middleY - py);
      // Falls with the squared distance: for r = 5, a pixel 3 away gets (1 - 9/25) * 255 = 163,
      // and the corners go negative and are clamped to 0.
      const float seen = (1 - static_cast<float>(square) / static_cast<float>(r * r)) * 255;
      uint8_t& pixel = ColorBuffer[IndexOf(px, py)];
      pixel = std::max(pixel, static_cast<uint8_t>(std::clamp(seen, 0.0f, 255.0f)));
    }
  }
  updateTex();
}

void WorldMgrFogOfWar::Load(const List<uint32_t>& mask) {
  const size_t count = std::min(mask.size(), ColorBuffer.size());
  std::transform(mask.begin(), mask.begin() + static_cast<ptrdiff_t>(count), ColorBuffer.begin(),
                 [](uint32_t value) { return static_cast<uint8_t>(value); });
  updateTex();
}

uint8_t WorldMgrFogOfWar::GetMaskXY(int32_t x, int32_t y) const {
  return IsInside(x, y) ? ColorBuffer[IndexOf(x, y)] : uint8_t{0};
}

void WorldMgrFogOfWar::SetMaskXY(int32_t x, int32_t y, uint8_t value) {
  if (IsInside(x, y)) ColorBuffer[IndexOf(x, y)] = value;
}

void WorldMgrFogOfWar::updateTex() {
  if (MaskTex) MaskTex->LoadRawTextureData(Bytes(ColorBuffer.begin(), ColorBuffer.end()));
}

}  // namespace zarn

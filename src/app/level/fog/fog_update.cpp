/*
 * Keeps the fog as the alpha of the map's path pixels: 0 is unseen, the picture's own alpha is
 * fully seen, and values between are half seen. Awake moves the picture's alpha into _originAlpha,
 * which from then on tells path from wall, and FixedUpdate reveals pixels around the player.
 * Saving copies the pixels and packs them on a worker; loading reverses that. Both number the path
 * pixels in the same scan order, so the stored data fits only a map with matching paths.
 */
#include "app/level/fog/fog_update.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstring>

#include "app/battle/core/battle_base.h"
#include "app/battle/map/stage_map_model.h"
#include "app/battle/player/player_obj.h"
#include "app/level/fog/map_explore_arrays.h"
#include "engine/core/lz4.h"
#include "engine/core/main_loop.h"
#include "engine/core/number.h"
#include "framework/time/clocks.h"

namespace zarn::GamePlay::Map {
namespace {

constexpr size_t headSize = sizeof(int32_t);
constexpr int compressionLevel = 3;

void Append(Bytes& all, const uint8_t* from, size_t count) { all.insert(all.end(), from, from + count); }

// The size of the bits, the bits, and what the half explored pixels have.
Bytes Pack(const List<Color32>& pixels, const Bytes& whole, int32_t pathCount) {
  MapExploreBitArray bits(pathCount);
  MapExploreAlphaArray alphas(pathCount);
  int32_t path = 0, half = 0;
  // Walls take no place in the data. Original alphas 0, 200, 180 with current ones 0, 200, 96 give
  // path 0 as full and path 1 as half, with 96 as the first stored alpha.
  for (size_t i = 0; i < whole.size(); ++i) {
    if (whole[i] == 0) continue;
    const uint8_t alpha = pixels[i].a;
    if (alpha == whole[i]) {
      bits.Set(path, ExploreBitType::FullExplore);
    } else if (alpha != 0) {
      bits.Set(path, ExploreBitType::HalfExplore);
      alphas.Set(half++, alpha);
    }
    ++path;
  }
  const Bytes first = bits.ToByteArray();
  // Restore reads this back with memcpy, so both sides must use the same byte order.
  const auto size = std::bit_cast<std::array<uint8_t, headSize>>(static_cast<int32_t>(first.size()));
  Bytes all(size.begin(), size.end());
  Append(all, first.data(), first.size());
  // Only the used part of the alphas is kept. The temporary array lives until the call ends, so
  // its pointer holds that long.
  Append(all, alphas.ToByteArray().data(), static_cast<size_t>(half) / 2 + 1);
  return all;
}

Bytes Compress(const Bytes& plain) {
  const std::string packed = CompressLz4({reinterpret_cast<const char*>(plain.data()), plain.size()}, compressionLevel);
  return {packed.begin(), packed.end()};
}

// On a worker, from copies: the fog goes on changing.
Task<> PackAndTell(List<Color32> pixels, Bytes whole, int32_t pathCount, Delegate<void(Bytes)> callback) {
  const Bytes packed = co_await MainLoop::RunOnWorker([=] { return Compress(Pack(pixels, whole, pathCount)); });
  if (callback) callback(packed);
}

// A limit below 0 counts too, where a window is larger than the map.
int32_t Limit(int32_t value, int32_t most) { return value < 0 ? 0 : std::min(value, most); }

}  // namespace

void FogUpdate::Awake() {
  const Texture2D& picture = *originMapTexture;
  pixelDensity = static_cast<float>(picture.width()) / static_cast<float>(baseMapAttr->width);
  const size_t count = static_cast<size_t>(picture.width()) * static_cast<size_t>(picture.height());
  PathPixels.resize(count);
  std::memcpy(PathPixels.data(), picture.Data().data(), std::min(picture.Data().size(), count * sizeof(Color32)));
  _originAlpha.assign(count, 0);
  exploreBitCount = 0;
  for (size_t i = 0; i < count; ++i) {
    // Takes the alpha out and leaves 0, so the whole map starts covered.
    _originAlpha[i] = std::exchange(PathPixels[i].a, uint8_t{0});
    if (_originAlpha[i] != 0) ++exploreBitCount;
  }
}

bool FogUpdate::IsCurrent(const BaseMapAttr& map) {
  const Ptr<StageMapModel> stage = BattleBase::Cur ? BattleBase::Cur->CurStageModel() : nullptr;
  return stage && stage->Name.find(map.mapName) != std::string::npos;
}

// ---- Looking around

void FogUpdate::FixedUpdate() {
  const Ptr<PlayerObj> player = BattleBase::Cur ? BattleBase::Cur->PlayerSelf : nullptr;
  if (!player || !IsCurrent()) return;
  if (_updateTimer < updateCooldown) {
    // The step that fills the timer doesn't look yet. With a cooldown of 0.1 and steps of 0.04,
    // three steps bring it to 0.12 and the fourth looks.
    _updateTimer += Moxa::GameTime::deltaTime();
    return;
  }
  _updateTimer = 0;
  const Vector2 place = player->Position();
  // Measured from the last place where it looked, so slow walking adds up until it passes 0.1.
  if (!_isFirstUpdate && (place - _previousPlayerPosition).Magnitude() <= 0.1f) return;
  ExploreUpdate(place);
  _previousPlayerPosition = place;
  _isFirstUpdate = false;
}

void FogUpdate::ExploreUpdate(Vector2 world) {
  const int32_t width = originMapTexture->width(), height = originMapTexture->height();
  // A radius of 6 at 2 pixels per unit gives a window of 24 and a radius of 12 pixels.
  const int32_t size = Ceil(fogRadius * pixelDensity * 2), radius = size / 2;
  const Vector2 eye = WorldToMapPosition(world);
  // Rounding may land outside the picture; the clamp keeps the start of each sight line within it.
  const int32_t eyeX = std::clamp(RoundHalfEven(eye.x), 0, width - 1),
                eyeY = std::clamp(RoundHalfEven(eye.y), 0, height - 1);
  // In a map 20 wide, a window of 24 has a limit of -4, so left can be negative. The bounds test
  // in the loop is what keeps such pixels from being read.
  const int32_t left = Limit(Floor(eye.x - static_cast<float>(radius)), width - size);
  const int32_t bottom = Limit(Floor(eye.y - static_cast<float>(radius)), height - size);
  const auto farthest = static_cast<float>(radius * radius);
  for (int32_t row = 0; row < size; ++row) {
    for (int32_t column = 0; column < size; ++column) {
      const int32_t x = left + column, y = bottom + row;
      const auto away = static_cast<float>((row - radius) * (row - radius) + (column - radius) * (column - radius));
      if (away > farthest || x < 0 || y < 0 || x >= width || y >= height) continue;
      const size_t pixel = static_cast<size_t>(x) + static_cast<size_t>(y) * static_cast<size_t>(width);
      // The cheap wall test comes first and spares walking a line to pixels that can't be
      // revealed.
      if (_originAlpha[pixel] == 0 || !IsLineOfSightClear(eyeX, eyeY, x, y, width, height)) continue;
      // A radius of 0 would divide by zero; its single pixel counts as closest.
      Reveal(pixel, farthest > 0 ? 1 - away / farthest : 1);
    }
  }
}

// Pixels within about 54% of the radius reach their full alpha at once, as closeness is there
// above 0.707. Further out the gain adds up over several looks: at closeness 0.5 an original alpha
// of 200 goes from 0 to 96, 192 and 200.
void FogUpdate::Reveal(size_t pixel, float closeness) {
  const float square = closeness * closeness, share = square < 0.5f ? 2 * square : 1;
  const int32_t whole = _originAlpha[pixel], more = TruncToInt32(share * static_cast<float>(whole));
  const int32_t alpha = std::min(PathPixels[pixel].a + more, whole);
  // Partial values keep only their upper four bits. Rounding down also means a partial value never
  // equals the full one, which Pack relies on to tell them apart.
  PathPixels[pixel].a = static_cast<uint8_t>(alpha == whole ? alpha : alpha & 0xF0);
}

bool FogUpdate::IsLineOfSightClear(int32_t sx, int32_t sy, int32_t ex, int32_t ey, int32_t width, int32_t height) const {
  if (sx == ex && sy == ey) return true;
  const int32_t dx = std::abs(ex - sx), dy = std::abs(ey - sy), stepX = sx < ex ? 1 : -1, stepY = sy < ey ? 1 : -1;
  // Walks the line in whole pixels, with error deciding which axis steps. From (0,0) to (2,1) it
  // tests (0,0) and (1,0), then arrives. The end itself isn't tested, so the caller must know it
  // is a path; a start on a wall blocks everything but itself.
  for (int32_t x = sx, y = sy, error = dx - dy; x != ex || y != ey;) {
    if (x < 0 || y < 0 || x >= width || y >= height) return false;
    if (_originAlpha[static_cast<size_t>(x) + static_cast<size_t>(y) * static_cast<size_t>(width)] == 0) return false;
    const int32_t twice = 2 * error;
    if (twice > -dy) {
      error -= dy;
      x += stepX;
    }
    if (twice < dx) {
      error += dx;
      y += stepY;
    }
  }
  return true;
}

// ---- What was explored

void FogUpdate::ClearFog() {
  for (size_t i = 0; i < _originAlpha.size(); ++i) {
    if (_originAlpha[i] != 0) PathPixels[i].a = _originAlpha[i];
  }
}

void FogUpdate::OriginFog() {
  for (size_t i = 0; i < _originAlpha.size(); ++i) {
    if (_originAlpha[i] != 0) PathPixels[i].a = 0;
  }
}

void FogUpdate::SerializeFogData(Delegate<void(Bytes)> callback) const {
  PackAndTell(PathPixels, _originAlpha, exploreBitCount, callback).Forget();
}

// A saved run can't make it take more memory than the map is worth.
size_t FogUpdate::LargestBlob() const {
  const auto paths = static_cast<size_t>(exploreBitCount);
  // Two bits for each path pixel, rounded up to bytes, then half a byte each for the alphas and
  // one more. With 10 paths that is 4 + 3 + 6 = 13. Without the tolerance check the map says
  // nothing about the size, so a flat 16 MiB applies.
  return enableMapTolerance ? headSize + (2 * paths + 7) / 8 + paths / 2 + 1 : size_t{16} << 20;
}

void FogUpdate::DeserializeFogData(const Bytes& compressed) {
  try {
    Restore(DecompressLz4({reinterpret_cast<const char*>(compressed.data()), compressed.size()}, LargestBlob()));
  } catch (const FormatError&) {
    // It is damaged, and all stays as it was.
  }
}

void FogUpdate::Restore(std::string_view plain) {
  int32_t bitBytes = 0;
  // All checks come before the first pixel is written, so data refused here changes nothing.
  if (plain.size() < headSize) return;
  std::memcpy(&bitBytes, plain.data(), headSize);
  plain.remove_prefix(headSize);
  if (bitBytes < 1 || static_cast<size_t>(bitBytes) > plain.size()) return;
  const std::string_view first = plain.substr(0, static_cast<size_t>(bitBytes)), rest = plain.substr(first.size());
  const MapExploreBitArray bits(Bytes(first.begin(), first.end()));
  const MapExploreAlphaArray alphas(Bytes(rest.begin(), rest.end()));
  // Four entries share a byte, so the count read back may exceed the real one by up to 3: 10 paths
  // take 3 bytes, which hold 12.
  if (enableMapTolerance && (bits.Count() < exploreBitCount || bits.Count() > exploreBitCount + 3)) return;
  int32_t path = 0, half = 0;
  for (size_t i = 0; i < _originAlpha.size(); ++i) {
    if (_originAlpha[i] == 0) continue;
    // path moves on for each path pixel, half only for half explored ones, just as Pack counted
    // them. Unexplored entries leave the pixel as it is.
    const ExploreBitType type = bits.Get(path++);
    if (type == ExploreBitType::FullExplore) PathPixels[i].a = _originAlpha[i];
    if (type == ExploreBitType::HalfExplore) PathPixels[i].a = alphas.Get(half++);
  }
}

}  // namespace zarn::GamePlay::Map

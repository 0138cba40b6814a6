#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "app/worldgen/world_gen_define.h"
#include "engine/core/error.h"
#include "engine/core/list.h"

namespace zarn {

// A grid of cells in one array: x grows to the right, y upwards.
template <class T> class Field2D {
 public:
  using PixelOP = std::function<void(int32_t x, int32_t y, const T& cell)>;
  using PixelModifyOP = std::function<T(int32_t x, int32_t y, const T& cell)>;

  std::optional<List<T>> Content;  // cell (x, y) stands at x + y * Width; none before the first Allocate
  int32_t Width = 0, Height = 0;   // writing them doesn't change the content

  // Only for places inside.
  HIDDEN T& At(int32_t x, int32_t y) { return (*Content)[static_cast<size_t>(x + y * Width)]; }
  HIDDEN const T& At(int32_t x, int32_t y) const { return (*Content)[static_cast<size_t>(x + y * Width)]; }

  // Cells keep their place in the array, not in the grid.
  void Allocate(int32_t width, int32_t height) {
    const int64_t count = int64_t{width} * height;
    if (width < 1 || height < 1 || count > INT32_MAX) throw ArgumentError("size is equal or less than 0");
    Width = width;
    Height = height;
    if (!Content) Content.emplace();
    Content->resize(static_cast<size_t>(count));
  }
  void Clear(const T& v) {
    if (Content) std::fill(Content->begin(), Content->end(), v);
  }
  HIDDEN void CopyFrom(const Field2D& other) {
    Allocate(other.Width, other.Height);
    for (int32_t y = 0; y < Height; ++y) {
      for (int32_t x = 0; x < Width; ++x) At(x, y) = other.At(x, y);
    }
  }

  // The lowest one, and in its row the leftmost; (-1, -1) when there is none.
  void FindValue(const T& value, int32_t& x, int32_t& y) const {
    for (y = 0; Content && y < Height; ++y) {
      for (x = 0; x < Width; ++x) {
        if (At(x, y) == value) return;
      }
    }
    x = y = -1;
  }

  bool IsInside(int32_t x, int32_t y) const { return x >= 0 && x < Width && y >= 0 && y < Height; }
  bool IsInside(Vector2Int pos) const { return IsInside(pos.x, pos.y); }
  T Get(int32_t x, int32_t y, const T& outsideReturn) const { return IsInside(x, y) ? At(x, y) : outsideReturn; }
  T Get(Vector2Int pos, const T& outsideReturn) const { return Get(pos.x, pos.y, outsideReturn); }
  void Set(int32_t x, int32_t y, const T& v) {
    if (IsInside(x, y)) At(x, y) = v;
  }
  void Set(Vector2Int pos, const T& v) { Set(pos.x, pos.y, v); }

  // Row by row from below. What a modifying visitor returns is there for the next cell to see.
  HIDDEN void ForeachPixel(const PixelOP& op) const { ForeachPixelInArea(0, 0, Width - 1, Height - 1, op); }
  HIDDEN void ForeachPixelModify(const PixelModifyOP& op) { ForeachPixelInAreaModify(0, 0, Width - 1, Height - 1, op); }
  // Both ends belong to an area; what lies outside the grid is left out.
  HIDDEN void ForeachPixelInArea(int32_t xmin, int32_t ymin, int32_t xmax, int32_t ymax, const PixelOP& op) const {
    Walk(xmin, ymin, xmax, ymax, [&](int32_t x, int32_t y) { op(x, y, At(x, y)); });
  }
  HIDDEN void ForeachPixelInAreaModify(int32_t xmin, int32_t ymin, int32_t xmax, int32_t ymax, const PixelModifyOP& op) {
    Walk(xmin, ymin, xmax, ymax, [&](int32_t x, int32_t y) { At(x, y) = op(x, y, At(x, y)); });
  }

 private:
  template <class F> void Walk(int32_t xmin, int32_t ymin, int32_t xmax, int32_t ymax, F&& visit) const {
    if (!Content) return;
    for (int32_t y = std::max(ymin, 0); y <= std::min(ymax, Height - 1); ++y) {
      for (int32_t x = std::max(xmin, 0); x <= std::min(xmax, Width - 1); ++x) visit(x, y);
    }
  }
};

}  // namespace zarn

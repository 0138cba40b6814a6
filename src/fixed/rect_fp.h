/*
 * Stores a fixed-point rectangle as a corner and a size, and derives edges, center and tests from
 * them. The far edges are computed on each read, so moving the corner carries them along, while
 * the edge setters adjust the size. The tests take the rectangle as it stands unless the caller
 * asks for inverse ones to be put in order first. Conversion from Rect goes through an optional
 * hook.
 */
#pragma once

#include <string>

#include "fixed/fixed_hooks.h"
#include "fixed/fp_vector.h"

namespace zarn {

// An upright rectangle. Its lower and left edges belong to it, the others don't. Sizes may be negative;
// only `OrderMinMax` mends that.
struct RectFp {
  Fp m_XMin, m_YMin, m_Width, m_Height;

  constexpr RectFp() = default;
  constexpr RectFp(Fp x, Fp y, Fp width, Fp height) : m_XMin(x), m_YMin(y), m_Width(width), m_Height(height) {}
  constexpr RectFp(Fp2 position, Fp2 size) : RectFp(position.x, position.y, size.x, size.y) {}
  static const RectFp zero;
  // Swapped bounds stay swapped: xmin 5 and xmax 2 give a width of -3.
  static constexpr RectFp MinMaxRect(Fp xmin, Fp ymin, Fp xmax, Fp ymax) { return {xmin, ymin, xmax - xmin, ymax - ymin}; }
  // Without a hook the result is a default rectangle, whatever the input.
  static RectFp ToRectFp(const Rect& rect) { return fixedHooks.toRectFp ? fixedHooks.toRectFp(rect) : RectFp(); }
  constexpr void Set(Fp x, Fp y, Fp width, Fp height) { *this = {x, y, width, height}; }

  PROPERTY constexpr Fp x() const { return m_XMin; }
  PROPERTY constexpr Fp y() const { return m_YMin; }
  PROPERTY constexpr Fp width() const { return m_Width; }
  PROPERTY constexpr Fp height() const { return m_Height; }
  // Moves the whole rectangle, since the right edge follows; SetXMin resizes it instead.
  constexpr void SetX(Fp x) { m_XMin = x; }
  constexpr void SetY(Fp y) { m_YMin = y; }
  constexpr void SetWidth(Fp width) { m_Width = width; }
  constexpr void SetHeight(Fp height) { m_Height = height; }

  PROPERTY constexpr Fp2 position() const { return {m_XMin, m_YMin}; }
  constexpr void SetPosition(Fp2 p) { m_XMin = p.x, m_YMin = p.y; }
  PROPERTY constexpr Fp2 size() const { return {m_Width, m_Height}; }
  constexpr void SetSize(Fp2 s) { m_Width = s.x, m_Height = s.y; }
  PROPERTY constexpr Fp2 center() const { return {m_XMin + m_Width * Fp::Point5, m_YMin + m_Height * Fp::Point5}; }
  constexpr void SetCenter(Fp2 c) { SetPosition({c.x - m_Width * Fp::Point5, c.y - m_Height * Fp::Point5}); }

  // Writing an edge leaves the opposite one where it is.
  PROPERTY constexpr Fp xMin() const { return m_XMin; }
  // The width must come first, as xMax() depends on the old m_XMin: from x 2 and width 3,
  // SetXMin(4) gives width 1. In the other order the width would stay 3.
  constexpr void SetXMin(Fp x) { m_Width = xMax() - x, m_XMin = x; }
  PROPERTY constexpr Fp yMin() const { return m_YMin; }
  constexpr void SetYMin(Fp y) { m_Height = yMax() - y, m_YMin = y; }
  PROPERTY constexpr Fp xMax() const { return m_Width + m_XMin; }
  constexpr void SetXMax(Fp x) { m_Width = x - m_XMin; }
  PROPERTY constexpr Fp yMax() const { return m_Height + m_YMin; }
  constexpr void SetYMax(Fp y) { m_Height = y - m_YMin; }
  PROPERTY constexpr Fp2 min() const { return position(); }
  constexpr void SetMin(Fp2 p) { SetXMin(p.x), SetYMin(p.y); }
  PROPERTY constexpr Fp2 max() const { return {xMax(), yMax()}; }
  constexpr void SetMax(Fp2 p) { SetXMax(p.x), SetYMax(p.y); }

  // With a width or height of zero or less no point passes, since none can be at or past xMin and
  // still below xMax.
  constexpr bool Contains(Fp2 p) const { return p.x >= xMin() && p.x < xMax() && p.y >= yMin() && p.y < yMax(); }
  // The comparisons are strict, so rectangles that merely share an edge don't overlap.
  constexpr bool Overlaps(const RectFp& o) const {
    return o.xMax() > xMin() && o.xMin() < xMax() && o.yMax() > yMin() && o.yMin() < yMax();
  }
  constexpr bool Overlaps(const RectFp& other, bool allowInverse) const {
    return allowInverse ? OrderMinMax(*this).Overlaps(OrderMinMax(other)) : Overlaps(other);
  }
  static constexpr RectFp OrderMinMax(RectFp r) {
    if (r.xMin() > r.xMax()) {
      // Both edges are read before either is written. For x 5 and width -3, left is 2 and right is
      // 5; SetXMin(2) makes the width 0, then SetXMax(5) makes it 3.
      const Fp left = r.xMax(), right = r.xMin();
      r.SetXMin(left);
      r.SetXMax(right);
    }
    if (r.yMin() > r.yMax()) {
      const Fp bottom = r.yMax(), top = r.yMin();
      r.SetYMin(bottom);
      r.SetYMax(top);
    }
    return r;
  }

  // n isn't clamped: 1.5 lands half a width past the far edge.
  static constexpr Fp2 NormalizedToPoint(const RectFp& r, Fp2 n) {
    return {r.xMin() + n.x * (r.xMax() - r.xMin()), r.yMin() + n.y * (r.yMax() - r.yMin())};
  }
  static constexpr Fp2 PointToNormalized(const RectFp& r, Fp2 p) {
    // A zero size can't be divided by, so that component becomes 0. Points outside give values
    // below 0 or above 1.
    return {r.m_Width == Fp::Zero ? Fp::Zero : (p.x - r.xMin()) / r.m_Width,
            r.m_Height == Fp::Zero ? Fp::Zero : (p.y - r.yMin()) / r.m_Height};
  }

  // Compares the stored fields, so x 5 with width -3 differs from x 2 with width 3, though both
  // span 2 to 5.
  constexpr bool operator==(const RectFp&) const = default;
  constexpr bool Equals(const RectFp& other) const { return *this == other; }
  constexpr int32_t GetHashCode() const {
    // Shifts bind tighter than ^. Without them four equal fields would cancel out to 0.
    return m_XMin.GetHashCode() ^ m_Width.GetHashCode() << 2 ^ m_YMin.GetHashCode() >> 2 ^ m_Height.GetHashCode() >> 1;
  }
  std::string ToString(std::string_view code = {}) const {
    if (code.empty()) code = "F2";
    return "(x:" + m_XMin.ToString(code) + ", y:" + m_YMin.ToString(code) + ", width:" + m_Width.ToString(code) +
           ", height:" + m_Height.ToString(code) + ")";
  }
};
inline constexpr RectFp RectFp::zero{};

}  // namespace zarn

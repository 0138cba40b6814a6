/*
 * Builds the meshes of images: a plain quad, a sliced or tiled grid of patches, or a part that is
 * filled by an amount. Patches come from dividing each axis into border, middle and border and
 * combining the columns with the rows. Fills are outlined in a unit square, which is then mapped
 * to both the rectangle and the sprite's texture area, so the picture is uncovered and not
 * squeezed. Setters compare first and mark only what their change makes old.
 */
#include "engine/ui/graphics/image.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace zarn {

namespace {

// Where an image starts to be filled, from (0, 0) at the lower left to (1, 1).
Vector2 PointOf(Alignment place) {
  // Places count row by row from the upper left: 0 gives (0, 1), 5 gives (1, 0.5) and 8 gives (1,
  // 0).
  const int index = static_cast<int>(place);
  return {static_cast<float>(index % 3) / 2, 1 - static_cast<float>(index / 3) / 2};
}

// A point between 0 and 1 within a rectangle.
Vector2 Within(const Rect& rect, Vector2 point) { return rect.min() + rect.size() * point; }

// Where a ray from a point of the unit square leaves it.
Vector2 LeaveSquare(Vector2 from, float angle) {
  const Vector2 way(std::cos(angle), std::sin(angle));
  // Longer than the diagonal of the square, so one of the edges always shortens it.
  float length = 2;
  for (int axis : {0, 1}) {
    const float speed = Along(way, axis), start = Along(from, axis);
    // The nearer edge wins. An axis with almost no speed is left out: the cosine of a quarter turn
    // is a tiny number instead of 0, and from a corner it could end the ray at length 0.
    if (std::abs(speed) > 1e-6f) length = std::min(length, ((speed > 0 ? 1.0f : 0.0f) - start) / speed);
  }
  return from + way * std::max(length, 0.0f);
}

// The part of the unit square that a hand sweeps over, as points around its centre `hub`, which comes first.
std::vector<Vector2> Sweep(Vector2 hub, float start, float sweep) {
  std::vector<Vector2> points{hub, LeaveSquare(hub, start)};
  constexpr float fullTurn = 2 * std::numbers::pi_v<float>;
  std::vector<float> corners;  // how far the hand has turned when it passes them
  for (const Vector2 corner : {Vector2(0, 0), Vector2(0, 1), Vector2(1, 1), Vector2(1, 0)}) {
    // The hub has no direction to itself.
    if (corner == hub) continue;
    const float turn = std::atan2(corner.y - hub.y, corner.x - hub.x) - start;
    // How far the hand turns, in its own direction, until it meets the corner; the added turns
    // keep the value positive for fmod.
    const float passed = std::fmod((sweep < 0 ? -turn : turn) + 2 * fullTurn, fullTurn);
    // Corners at the very start or end are there already as the first or last point. A whole
    // quarter around (0, 0), clockwise from the top, gives the hub, (0, 1), the corner (1, 1) and
    // (1, 0).
    if (passed > 1e-5f && passed < std::abs(sweep) - 1e-5f) corners.push_back(passed);
  }
  std::sort(corners.begin(), corners.end());
  for (float passed : corners) points.push_back(LeaveSquare(hub, start + (sweep < 0 ? -passed : passed)));
  points.push_back(LeaveSquare(hub, start + sweep));
  return points;
}

struct Span {
  float start, end, uvStart, uvEnd;
};

// The parts of one axis of a sliced or tiled image: border, middle, border.
struct AxisParts {
  Span low, high;
  std::vector<Span> middle;
};

struct AxisShape {
  float start, size;         // of the rectangle
  float uvStart, uvSize;     // of the sprite
  float pixels;              // of the sprite
  float lowBorder, highBorder;
  float pixelsPerUnit;
};

constexpr int mostTiles = 200;  // on one axis: what is smaller can't be seen anyway

// A sprite of 30 pixels with borders of 10, at one pixel per unit on a length of 100, gives 0 to
// 10, 10 to 90 and 90 to 100. Repeated, the middle becomes 8 tiles of 10.
AxisParts Divide(const AxisShape& axis, bool repeats) {
  float low = axis.lowBorder / axis.pixelsPerUnit, high = axis.highBorder / axis.pixelsPerUnit;
  if (low + high > axis.size) {  // there is no room for whole borders
    // Borders of 10 and 10 on a length of 15 shrink to 7.5 each. Their texture coordinates stay
    // whole, so they are squeezed and not cut.
    const float scale = std::max(axis.size, 0.0f) / (low + high);
    low *= scale;
    high *= scale;
  }
  const float uvLow = axis.uvStart + axis.uvSize * axis.lowBorder / axis.pixels;
  const float end = axis.start + axis.size, uvEnd = axis.uvStart + axis.uvSize;
  const float uvHigh = uvEnd - axis.uvSize * axis.highBorder / axis.pixels;
  AxisParts parts{{axis.start, axis.start + low, axis.uvStart, uvLow}, {end - high, end, uvHigh, uvEnd}, {}};
  const float from = axis.start + low, room = axis.size - low - high;
  const float tile = (axis.pixels - axis.lowBorder - axis.highBorder) / axis.pixelsPerUnit;
  if (room <= 0) return parts;
  // A sprite without a middle has no tile to repeat, and too many tiles would swell the mesh; both
  // are stretched as one piece.
  if (!repeats || !(tile > 0) || room / tile > mostTiles) {
    parts.middle.push_back({from, end - high, uvLow, uvHigh});
    return parts;
  }
  // The small margin keeps rounding from adding a sliver of a tile at the end.
  for (int i = 0; static_cast<float>(i) * tile < room - 1e-4f; ++i) {
    const float start = static_cast<float>(i) * tile, size = std::min(tile, room - start);
    // The last tile is cut: with room for 75 and tiles of 10, the eighth is 5 wide and shows half
    // of the middle.
    parts.middle.push_back({from + start, from + start + size, uvLow, uvLow + (uvHigh - uvLow) * size / tile});
  }
  return parts;
}

std::vector<Span> InOrder(const AxisParts& parts) {
  std::vector<Span> all{parts.low};
  all.insert(all.end(), parts.middle.begin(), parts.middle.end());
  all.push_back(parts.high);
  return all;
}

}  // namespace

void Image::SetSprite(Ref<Sprite> sprite) {
  if (sprite == ownSprite) return;
  ownSprite = std::move(sprite);
  SetAllDirty();
  // The preferred size depends on the sprite as well.
  MarkLayout();
}

void Image::SetFillAmount(float fill) {
  // Written so that NaN becomes 0 too.
  fill = fill > 0 ? std::min(fill, 1.0f) : 0.0f;
  if (fill == amount) return;
  amount = fill;
  SetVerticesDirty();
}

void Image::MarkLayout() const {
  if (const Ptr<RectTransform> rect = RectOf(*this)) Layout::MarkForRebuild(*rect);
}

Ref<Texture> Image::mainTexture() const { return ownSprite ? Ref<Texture>(ownSprite->texture) : nullptr; }

// Needs a sprite; callers check that first. With 200 pixels per unit against a reference of 100
// this is 2, so 64 pixels take up 32 units.
float Image::PixelsPerUnit() const {
  const Ptr<Canvas> seenOn = canvas();
  const float reference = seenOn ? seenOn->referencePixelsPerUnit : 100;
  const float pixels = ownSprite->pixelsPerUnit / reference;
  return pixels > 0 ? pixels : 1;
}

Vector2 Image::NativeSize() const {
  if (!ownSprite) return {};
  return ownSprite->PixelRect().size() / PixelsPerUnit();
}

void Image::SetNativeSize() {
  if (!ownSprite) return;
  rectTransform().SetAnchorMax(rectTransform().anchorMin());
  rectTransform().SetSizeDelta(NativeSize());
}

float Image::PreferredSize(int axis) const {
  if (!ownSprite) return 0;
  if (ownType != Type::Sliced && ownType != Type::Tiled) return Along(NativeSize(), axis);
  const Vector4& border = ownSprite->border;
  // Only the borders need room, since the middle can take any length.
  return (axis == 0 ? border.x + border.z : border.y + border.w) / (PixelsPerUnit() * density);
}

Rect Image::Place() const {
  const Rect rect = pixelAdjustedRect();
  const Vector2 size = NativeSize();
  if (!keepsAspect || size.x <= 0 || size.y <= 0) return rect;
  const Vector2 fitting = size * std::min(rect.width / size.x, rect.height / size.y);
  // A picture of 200 by 100 in a square of 100 becomes 100 by 50. The pivot shares out the 50 left
  // over: at 0.5, 25 of them lie below.
  return {rect.min() + (rect.size() - fitting) * rectTransform().pivot(), fitting};
}

void Image::PopulateMesh(MeshBuilder& mesh) {
  if (ownType == Type::Filled) AddFilled(mesh);
  else if (ownSprite && (ownType == Type::Sliced || ownType == Type::Tiled)) AddPatches(mesh);
  else mesh.AddQuad(Place(), ownSprite ? ownSprite->uvRect() : Rect(0, 0, 1, 1), color());
}

void Image::AddPatches(MeshBuilder& mesh) const {
  const Rect rect = pixelAdjustedRect(), uv = ownSprite->uvRect();
  const Vector2 pixels = ownSprite->PixelRect().size();
  if (rect.width <= 0 || rect.height <= 0 || pixels.x <= 0 || pixels.y <= 0) return;
  const Vector4& border = ownSprite->border;
  const float pixelsPerUnit = PixelsPerUnit() * (density > 0 ? density : 1);
  const bool repeats = ownType == Type::Tiled;
  const std::vector<Span> columns =
      InOrder(Divide({rect.x, rect.width, uv.x, uv.width, pixels.x, border.x, border.z, pixelsPerUnit}, repeats));
  const std::vector<Span> rows =
      InOrder(Divide({rect.y, rect.height, uv.y, uv.height, pixels.y, border.y, border.w, pixelsPerUnit}, repeats));
  for (size_t row = 0; row < rows.size(); ++row) {
    for (size_t column = 0; column < columns.size(); ++column) {
      // Relies on InOrder putting the borders first and last. Without a center every tile of the
      // middle is left out.
      const bool isInside = row > 0 && row + 1 < rows.size() && column > 0 && column + 1 < columns.size();
      const Span &x = columns[column], &y = rows[row];
      if ((isInside && !hasCenter) || x.end <= x.start || y.end <= y.start) continue;
      mesh.AddQuad({x.start, y.start, x.end - x.start, y.end - y.start},
                   {x.uvStart, y.uvStart, x.uvEnd - x.uvStart, y.uvEnd - y.uvStart}, color());
    }
  }
}

void Image::AddFilled(MeshBuilder& mesh) const {
  if (amount <= 0) return;
  const Rect place = Place(), uv = ownSprite ? ownSprite->uvRect() : Rect(0, 0, 1, 1);
  const Vector2 from = PointOf(origin);
  std::vector<Vector2> points;  // of the unit square
  if (method == FillMethod::Horizontal || method == FillMethod::Vertical) {
    const int axis = method == FillMethod::Horizontal ? 0 : 1;
    Vector2 low, high(1, 1);
    // Starting at the right with 0.25 leaves the part from 0.75 to 1. Any other origin fills from
    // the low end.
    if (Along(from, axis) == 1) Along(low, axis) = 1 - amount;
    else Along(high, axis) = amount;
    points = {low, {low.x, high.y}, high, {high.x, low.y}};
  } else {
    constexpr float halfTurn = std::numbers::pi_v<float>;
    const Vector2 center(0.5f, 0.5f);
    const bool isRound = method == FillMethod::Radial360;
    const Vector2 hub = isRound ? center : from;
    // The direction the fill is laid around. A centered origin gives none, so it points down.
    const Vector2 way = from == center ? Vector2(0, -1) : isRound ? from - center : center - from;
    const float range = isRound ? 2 * halfTurn : method == FillMethod::Radial180 ? halfTurn : halfTurn / 2;
    const float turn = isClockwise ? -1 : 1;
    // A full circle starts at its origin; the others start half their range to the side, so that a
    // whole fill lies evenly about the way to the center. Clockwise means falling angles.
    const float start = std::atan2(way.y, way.x) - (isRound ? 0 : turn * range / 2);
    points = Sweep(hub, start, turn * range * amount);
  }
  for (const Vector2 point : points) {
    const Vector2 uvPoint = Within(uv, point);
    mesh.AddVert(Within(place, point), color(), {uvPoint.x, uvPoint.y, 0, 0});
  }
  // A fan around the first point, which is the hub for radial fills; the four points of a straight
  // fill give two triangles.
  for (int i = 2; i < static_cast<int>(points.size()); ++i) mesh.AddTriangle(0, i - 1, i);
}

void RawImage::SetTexture(Ref<Texture> texture) {
  if (texture == ownTexture) return;
  ownTexture = std::move(texture);
  // The mesh doesn't depend on the texture, so it can stay.
  SetMaterialDirty();
}

void RawImage::SetUvRect(const Rect& uv) {
  if (uv == part) return;
  part = uv;
  SetVerticesDirty();
}

void RawImage::SetNativeSize() {
  if (!ownTexture) return;
  rectTransform().SetAnchorMax(rectTransform().anchorMin());
  const Vector2 pixels(static_cast<float>(ownTexture->width()), static_cast<float>(ownTexture->height()));
  // Half the width of a texture of 256 by 128 gives 128 by 128.
  rectTransform().SetSizeDelta(pixels * part.size());
}

void RawImage::PopulateMesh(MeshBuilder& mesh) { mesh.AddQuad(pixelAdjustedRect(), part, color()); }

}  // namespace zarn

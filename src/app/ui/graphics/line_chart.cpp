/*
 * Builds the meshes of a chart from lists of values and tracks a pointer over its columns.
 * LineChartController turns its series into bands and gives each one an area and a line, which
 * LineChart keeps as a lower and an upper row of points until PopulateMesh joins them.
 * LocationLine turns pointer positions into column numbers, draws a bar there and raises events,
 * to which the controller adds its callers' callbacks.
 */
#include "app/ui/graphics/line_chart.h"

#include <algorithm>
#include <cmath>

#include "app/ui/binding/ui_extensions.h"
#include "app/ui/graphics/textured_graphic.h"
#include "config/xlsx/bless_misc.h"
#include "config/xlsx/misc.h"
#include "engine/core/number.h"
#include "framework/asset/asset_manager.h"

namespace zarn::Moxa::UI {
namespace {

// A straight line that runs above a part of a curve, at a distance from it.
struct OffsetLine {
  float slope, start;

  // The distance is measured at right angles to the line, so the line rises by more than that when
  // it is steep: with a slope of 0.75 and a distance of 4 it rises by 4 * 1.25 = 5. Both points
  // must differ in x, as the slope divides by that difference.
  OffsetLine(Vector3 from, Vector3 to, float distance)
      : slope((to.y - from.y) / (to.x - from.x)),
        start((from.y + to.y) / 2 - slope * (from.x + to.x) / 2 + distance * std::sqrt(1 + slope * slope)) {}
  Vector3 At(float x) const { return {x, slope * x + start}; }
};

// The upper edge of a line as thick as that.
List<Vector3> EdgeAbove(const List<Vector3>& curve, float thickness) {
  // The x values of a curve are evenly spaced, so the first two show whether they grow at all. In
  // a rectangle without width they don't, and the slopes would divide by zero. An empty edge makes
  // PopulateMesh draw nothing.
  if (curve.Count() < 3 || curve[1].x <= curve[0].x) return {};
  List<Vector3> edge;
  OffsetLine before(curve[0], curve[1], thickness);
  edge.push_back(before.At(curve[0].x));
  for (int k = 1; k + 1 < curve.Count(); ++k) {
    const OffsetLine next(curve[k], curve[k + 1], thickness);
    // Where the curve bends downwards, the edge turns where the two raised lines cross, which
    // keeps the thickness on both sides. Slopes 1 and -1 with starts 0 and 4 cross at x = 4 / 2 =
    // 2. At other bends the point stays above that of the curve, and the threshold keeps nearly
    // equal slopes out of the division.
    const bool isPeak = before.slope - next.slope > 0.01f;
    edge.push_back(before.At(isPeak ? (next.start - before.start) / (before.slope - next.slope) : curve[k].x));
    before = next;
  }
  edge.push_back(before.At(curve.back().x));
  return edge;
}

Ref<Texture> TextureOfSprite(const Ref<Sprite>& sprite, const Graphic& graphic) {
  return sprite && sprite->texture ? Ref<Texture>(sprite->texture) : TexturedGraphic::TextureOf(graphic);
}

}  // namespace

Ref<Sprite> LineChart::sprite() const {
  // Loaded at the first use, from a const getter, which is why mSprite is mutable. While loading
  // yields nothing, each call tries again.
  if (!mSprite && !SpritePath.empty()) {
    mSprite = Ref<Sprite>(Asset::AssetHelper::LoadSubAsset<Sprite>(SpritePath, SpriteName, const_cast<LineChart*>(this)));
  }
  return mSprite;
}

void LineChart::SetSprite(Ref<Sprite> sprite) {
  if (sprite == mSprite) return;
  mSprite = std::move(sprite);
  SetAllDirty();
}

Ref<Texture> LineChart::mainTexture() const { return TextureOfSprite(sprite(), *this); }

List<Vector3> LineChart::PointsOf(const List<float>& values) const {
  const Rect rect = rectTransform().rect();
  List<Vector3> points;
  for (int i = 0; i < values.Count(); ++i) {
    // The width is divided by the number of values, not of gaps, so the last point stays one step
    // short of the right edge: four values on a width of 200 lie at 0, 50, 100 and 150.
    points.push_back({rect.width * static_cast<float>(i) / static_cast<float>(values.Count()), rect.height * values[i]});
  }
  return points;
}

void LineChart::SetPolygonVertexPos(const List<float>& upper, const List<float>& lower) {
  isline = false;
  upPointPos = PointsOf(upper);
  downPointPos = PointsOf(lower);
  SetVerticesDirty();
}

void LineChart::SetLineVertexPos(const List<float>& values, float thickness) {
  isline = true;
  width = thickness;
  downPointPos = PointsOf(values);
  // The edge is derived from downPointPos and the markers from the edge, so this order matters.
  upPointPos = EdgeAbove(downPointPos, thickness);
  PlaceMarkers();
  SetVerticesDirty();
}

void LineChart::PlaceMarkers() const {
  // Children beyond the points stay where they are, and points beyond the children get no marker.
  const int count = std::min(transform().childCount(), upPointPos.Count());
  for (int k = 0; k < count; ++k) {
    const Ptr<RectTransform> marker = RectOf(*transform().GetChild(k));
    if (marker) marker->SetAnchoredPosition(upPointPos[k].XY() - Vector2(0.5f, 0.5f));
  }
}

void LineChart::PopulateMesh(MeshBuilder& mesh) {
  const int count = std::min(upPointPos.Count(), downPointPos.Count());
  const float height = rectTransform().rect().height;
  if (count < 2 || height <= 0) return;
  const Rect uv = sprite() ? sprite()->uvRect() : Rect(0, 0, 1, 1);
  const auto add = [&](Vector3 point, int k, bool isUpper) {
    // An area takes its texture by place, as if the sprite filled the whole rectangle, so u
    // follows the same k / count as PointsOf. A line stretches the sprite over its own length and
    // thickness instead.
    const float along = static_cast<float>(k) / static_cast<float>(isline ? count - 1 : count);
    const float up = isline ? (isUpper ? 1.0f : 0.0f) : point.y / height;
    mesh.AddVert(point, color(), {uv.x + uv.width * along, uv.y + uv.height * up, 0, 0});
  };
  for (int k = 0; k < count; ++k) {
    add(downPointPos[k], k, false);
    add(upPointPos[k], k, true);
  }
  // Lower and upper vertices alternate, so any three in a row form a triangle: three pairs give
  // 0-1-2, 1-2-3, 2-3-4 and 3-4-5.
  for (int k = 0; k + 2 < 2 * count; ++k) mesh.AddTriangle(k, k + 1, k + 2);
}

// ---- The column under the pointer

void LocationLine::SetTexture(Ref<Sprite> sprite) {
  if (sprite == m_sprite) return;
  m_sprite = std::move(sprite);
  SetAllDirty();
}

Ref<Texture> LocationLine::mainTexture() const { return TextureOfSprite(m_sprite, *this); }

void LocationLine::Start() {
  UIExtensions::BindPressEvent(&transform(), {this, &LocationLine::Press});
  UIExtensions::BindDragEvent(&transform(), {this, &LocationLine::Drag});
  UIExtensions::BindReleaseEvent(&transform(), {this, &LocationLine::Release});
  // Without a controller above it, the bar keeps its own dragOffset and width.
  if (const auto chart = GetComponentInParent<LineChartController>()) {
    dragOffset = chart->detailOffset;
    width = chart->locationLineWidth;
  }
  if (transform().childCount() > 0) _dragDetail = RectOf(*transform().GetChild(0));
  if (_dragDetail) _dragDetail->gameObject().SetActive(false);
  // Until dw is set here it is 0, and Press and Drag ignore the pointer. The lower bound of 1
  // keeps a count of zero out of the division.
  const uint32_t columns = Xlsx::Misc().First().BlessMisc().MaxBlessSeriesCount();
  dw = rectTransform().rect().width / static_cast<float>(std::max(columns, 1u));
}

void LocationLine::MovePanel(Vector2 point) const {
  if (!_dragDetail) return;
  _dragDetail->gameObject().SetActive(true);
  // The point counts x from the left edge, while the panel's position counts from the middle,
  // hence the half width.
  _dragDetail->SetAnchoredPosition({dragOffset + point.x - rectTransform().rect().width / 2, point.y - dragOffset / 2});
}

void LocationLine::MoveBar(int32_t column) {
  draw = true;
  step = column;
  // The middle of the column: with dw = 40, column 2 has its bar at 80 + 20 = 100.
  lineX = dw * static_cast<float>(column) + dw / 2;
  SetVerticesDirty();
}

void LocationLine::Press(Ptr<UIEvent> event) {
  const auto pointer = Cast<PointerEvent>(event);
  const auto point = pointer ? rectTransform().ScreenToLocal(pointer->position, pointer->pressCamera()) : std::nullopt;
  if (!point || dw <= 0) return;
  MovePanel(*point);
  MoveBar(Floor(point->x / dw));
  OnPress.Raise(step);
}

void LocationLine::Drag(Ptr<UIEvent> event) {
  const auto pointer = Cast<PointerEvent>(event);
  const auto point = pointer ? rectTransform().ScreenToLocal(pointer->position, pointer->pressCamera()) : std::nullopt;
  const Rect rect = rectTransform().rect();
  // Outside the rectangle the bar and the panel stay at their last place. Here y counts from the
  // middle of the height.
  if (!point || dw <= 0 || point->x <= 0 || point->x >= rect.width || std::abs(point->y) >= rect.height / 2) return;
  MovePanel(*point);
  const int32_t column = Floor(point->x / dw);
  // The panel follows each move, but listeners hear only of a new column.
  if (column == step) return;
  MoveBar(column);
  OnDrag.Raise(step);
}

void LocationLine::Release(Ptr<UIEvent>) {
  // Listeners get the last column, as step outlives the release.
  OnRelease.Raise(step);
  draw = false;
  if (_dragDetail) _dragDetail->gameObject().SetActive(false);
  SetVerticesDirty();
}

void LocationLine::PopulateMesh(MeshBuilder& mesh) {
  if (!draw) return;
  const float height = rectTransform().rect().height;
  const Vector2 uv = (m_sprite ? m_sprite->uvRect() : Rect(0, 0, 1, 1)).center();
  // The uv area has no size, so the whole bar takes its colour from the middle of the sprite.
  mesh.AddQuad({lineX - width / 2, 3 - height / 2, width, height}, {uv, {}}, color());
}

// ---- Series

Ptr<LocationLine> LineChartController::locationLine() {
  if (!_locationLine) _locationLine = GetComponentInChildren<LocationLine>(true);
  return _locationLine;
}

void LineChartController::OnPress(Delegate<void(int32_t)> callback) {
  if (const auto line = locationLine()) line->OnPress.Add(std::move(callback));
}
void LineChartController::OnDrag(Delegate<void(int32_t)> callback) {
  if (const auto line = locationLine()) line->OnDrag.Add(std::move(callback));
}
void LineChartController::OnRelease(Delegate<void(int32_t)> callback) {
  if (const auto line = locationLine()) line->OnRelease.Add(std::move(callback));
}

void LineChartController::SetData(const List<float>& first, const List<float>& second) {
  const List<float> ground(first.size(), 0.0f);
  // The ground of zeros comes first, so two series make three lists and two bands. Without a
  // second series its band lies flat on the ground.
  datas = {ground, first, second.empty() ? ground : second};
  gameObject().SetActive(false);
  DrawLineChart();
  gameObject().SetActive(true);
}

void LineChartController::DrawLineChart() {
  const Ptr<Transform> areas = transform().Find("BgList"), lines = transform().Find("LineList");
  if (!areas || !lines || areas->childCount() == 0 || lines->childCount() == 0) return;
  const int bands = datas.Count() - 1;
  // The first child serves as the template, which is why both lists need one. Children from
  // earlier calls are used again, so repeated calls add no more.
  for (const Ptr<Transform>& list : {areas, lines}) {
    while (list->childCount() < bands) NamedObject::Instantiate(&list->GetChild(0)->gameObject(), list);
  }
  const auto chartOf = [](const Ptr<Transform>& list, int band, const List<Ref<Sprite>>& sprites) {
    const auto chart = list->GetChild(band)->GetComponent<LineChart>();
    if (chart && !sprites.empty()) chart->SetSprite(sprites[band % sprites.Count()]);
    return chart;
  };
  for (int band = 0; band < bands; ++band) {
    if (const auto area = chartOf(areas, band, bgImg)) area->SetPolygonVertexPos(datas[band], datas[band + 1]);
    if (const auto line = chartOf(lines, band, lineImg)) line->SetLineVertexPos(datas[band + 1], width);
  }
}

}  // namespace zarn::Moxa::UI

/*
 * Breaks fixed-point shapes down into line segments and posts them to the scene's drawer in the
 * engine's colour type. Polygons, circles, boxes and axes all pass through Post, while points go
 * to the drawer directly; without a drawer both are dropped silently. The conversions of MathUtils
 * stand at the end, and the shape methods take their colours from there.
 */
#include "math/physics/debug_drawer.h"

#include "math/support/pvp_define.h"

namespace zarn::CorvexPhysics::Hybrid {
namespace {

using Lines = List<EngineDrawer::Line>;

Fp3 Flat(Fp2 v) { return {v.x, v.y, Fp()}; }
EngineDrawer::Line LineOf(Fp2 from, Fp2 to) { return {Flat(from), Flat(to)}; }

void Post(const Ptr<EngineDrawer>& drawer, const Lines& lines, zarn::Color color) {
  if (drawer) drawer->PostLines(lines, color);
}

}  // namespace

void DebugDrawer::DrawPolygon(const List<Fp2>& vertices, int32_t count, Tint color) {
  Lines lines;
  // The remainder closes the outline: with a count of 4, edge 3 runs from vertex 3 back to vertex
  // 0. The list must hold at least `count` vertices.
  for (int32_t i = 0; i < count; ++i) lines.push_back(LineOf(vertices[i], vertices[(i + 1) % count]));
  Post(Drawer, lines, MathUtils::ToEngineColor(color));
}

void DebugDrawer::DrawCircle(Fp2 center, Fp radius, Tint color) {
  constexpr int32_t chords = 100;
  const auto at = [&](int32_t i) {
    // Chord 25 of the 100 begins a quarter turn round, straight above the center.
    const Fp angle = Fp::PiTimes2 * Fp(i) / chords;
    return center + Fp2(Fp::Cos(angle), Fp::Sin(angle)) * Fp2(radius);
  };
  Lines lines;
  for (int32_t i = 0; i < chords; ++i) lines.push_back(LineOf(at(i), at(i + 1)));
  Post(Drawer, lines, MathUtils::ToEngineColor(color));
}

void DebugDrawer::DrawSolidCircle(Fp2 center, Fp radius, Fp2 axis, Tint color) {
  DrawCircle(center, radius, color);
  DrawSegment(center, center + axis * Fp2(radius), color);
}

void DebugDrawer::DrawSegment(Fp2 p1, Fp2 p2, Tint color) {
  Post(Drawer, {LineOf(p1, p2)}, MathUtils::ToEngineColor(color));
}

void DebugDrawer::DrawB2Transform(const Corvex::B2Transform& transform) {
  const Fp2 length(Fp::Point4), from = transform.Position;
  Post(Drawer, {LineOf(from, from + transform.Rotation.GetXAxis() * length)}, {1, 0, 0, 1});
  Post(Drawer, {LineOf(from, from + transform.Rotation.GetYAxis() * length)}, {0, 1, 0, 1});
}

void DebugDrawer::DrawPoint(Fp2 p, Fp size, Tint color) {
  // The drawer takes half a side, so a size of 10 gives 0.1 and a square about 0.2 wide.
  if (Drawer) Drawer->PostPoint(Flat(p), size / 100, MathUtils::ToEngineColor(color));
}

void DebugDrawer::DrawAABB(const Corvex::AABB& box, Tint color) {
  const Fp2 low = box.LowerBound, high = box.UpperBound;
  // The corners go round the box, because DrawPolygon joins neighbours; swapping two of them would
  // draw diagonals.
  DrawPolygon({low, {high.x, low.y}, high, {low.x, high.y}}, 4, color);
}

Vector2 MathUtils::ToEngineVector2(Fp2 v) { return PvpDefine::GetVec2Safe(v); }
Vector3 MathUtils::ToEngineVector3(const Fp3& v) { return PvpDefine::GetVector3(v); }

Bounds MathUtils::ToEngineBounds(const Corvex::AABB& box) {
  // A box from (1, 2) to (5, 4) gets the center (3, 3) and the full size (4, 2).
  return {ToEngineVector3((box.LowerBound + box.UpperBound) / Fp2(2)), ToEngineVector3(box.UpperBound - box.LowerBound)};
}

zarn::Color MathUtils::ToEngineColor(Corvex::Common::Color color) {
  const auto part = [](uint8_t byte) { return static_cast<float>(byte) / 255; };
  return {part(color.R()), part(color.G()), part(color.B()), part(color.A())};
}

}  // namespace zarn::CorvexPhysics::Hybrid

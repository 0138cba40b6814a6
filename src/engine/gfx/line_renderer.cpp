/*
 * Builds a flat band of triangles along a list of points. Describe makes the mesh anew at each
 * call, so changed points, widths or colours need no notice. Each point gets a pair of vertices,
 * one on either side, and each pair is joined to the one before it.
 */
#include "engine/gfx/line_renderer.h"

#include "engine/gfx/sprite_renderer.h"
#include "engine/scene/game_object.h"

namespace zarn {

LineRenderer::LineRenderer() { sharedMaterials = {SpriteRenderer::DefaultMaterial()}; }

void LineRenderer::SetPositionCount(int count) { points.resize(static_cast<size_t>(std::max(count, 0))); }

// Averages the left-hand normals of the segments before and after the point, without regard to z.
// At an open end the missing neighbour is the point itself, and the other segment decides. There
// must be at least one point, or size() - 1 wraps around.
Vector3 LineRenderer::SideAt(size_t index) const {
  const size_t last = points.size() - 1;
  const size_t before = index > 0 ? index - 1 : loop ? last : 0;
  const size_t after = index < last ? index + 1 : loop ? 0 : last;
  const auto left = [](Vector3 along) { return Vector2(-along.y, along.x).Normalized(); };
  const Vector2 first = left(points[index] - points[before]), second = left(points[after] - points[index]);
  // At a right angle the dot product below is about 0.707, so the side grows from 0.5 to 0.707 and
  // the band keeps its width. The floor of 0.25 limits the side to 2.
  const Vector2 middle = (first + second).Normalized();
  if (middle.SqrMagnitude() == 0) return first * 0.5f;  // it turns back, or stands still
  // A corner is as wide as the line, up to a limit for sharp ones.
  return middle * (0.5f / std::max(middle.Dot(first.SqrMagnitude() > 0 ? first : second), 0.25f));
}

void LineRenderer::Build() const {
  mesh->Clear();
  if (points.size() < 2) return;
  // A closed line visits its first point twice, since the second pair needs the end's width,
  // colour and uv.
  const size_t count = points.size() + (loop ? 1 : 0);
  std::vector<uint32_t>& triangles = mesh->Triangles();
  for (size_t i = 0; i < count; ++i) {
    const size_t index = i % points.size();
    const float along = static_cast<float>(i) / static_cast<float>(count - 1);
    const Vector3 side = SideAt(index) * ((startWidth + (endWidth - startWidth) * along) * widthMultiplier);
    const Color32 color = Color::Lerp(startColor, endColor, along);
    mesh->Vertices().push_back({.position = points[index] - side, .color = color, .uv = {along, 0, 0, 0}});
    mesh->Vertices().push_back({.position = points[index] + side, .color = color, .uv = {along, 1, 0, 0}});
    if (i == 0) continue;
    // For i = 1 this is 2, and the triangles are 0, 1, 3 and 3, 2, 0.
    const auto corner = static_cast<uint32_t>(i * 2);
    for (uint32_t c : {corner - 2, corner - 1, corner + 1, corner + 1, corner, corner - 2}) triangles.push_back(c);
  }
  mesh->MarkChanged();
}

Renderer::Shape LineRenderer::Describe() const {
  Build();
  return {mesh.Get(), useWorldSpace ? Matrix4x4() : transform().localToWorldMatrix()};
}

Bounds LineRenderer::LocalBounds() const {
  if (points.empty()) return {};
  // The box is in the object's own space, so world points are taken back into it. Starting at the
  // first point keeps the origin out.
  Bounds box(useWorldSpace ? transform().InverseTransformPoint(points[0]) : points[0], {});
  for (const Vector3 point : points) box.Encapsulate(useWorldSpace ? transform().InverseTransformPoint(point) : point);
  const float width = std::max(startWidth, endWidth) * widthMultiplier;
  box.extents += Vector3(width, width, 0);
  return box;
}

}  // namespace zarn

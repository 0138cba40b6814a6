/*
 * Builds the meshes of lights: regular polygons, free paths, sprite outlines and fans. The first
 * two collect Corner entries, let SpreadOut move them by falloff and offset, and then let Fill
 * write the vertices, so texture coordinates come from the final places. A free path is filled by
 * Tessellator and gets a ring of falloff quads along the directions from GetFalloffShape. Sprites
 * and fans write straight into the mesh. Prepare empties and reuses a given mesh, so those who
 * hold it see the new shape.
 */
#include "app/render/light/light_shapes.h"

#include <GL/glu.h>

#include <array>
#include <deque>
#include <memory>
#include <numbers>

#include "engine/core/error.h"

namespace zarn {

namespace {

constexpr float pi = std::numbers::pi_v<float>;
constexpr float toRadians = pi / 180;
constexpr float nearlyNothing = 0.001f;

// A vertex on its way: it moves by the falloff along its direction, and with the offset as far as `shift` says.
struct Corner {
  Vector2 place;
  Vector2 direction;
  float shift = 0;
  float alpha = 1;
};

Mesh& Prepare(Ref<Mesh>& mesh) {
  if (!mesh) mesh = MakeRef<Mesh>("Light");
  mesh->Clear();
  return *mesh;
}

// Moves the outer corners out; the result is the box around all of them.
Bounds SpreadOut(std::vector<Corner>& corners, float falloff, Vector2 offset) {
  if (corners.empty()) return {};
  // The box starts at the first corner's final place; started at the origin, it would include that
  // point for every shape.
  Bounds box(corners.front().place + offset * corners.front().shift + corners.front().direction * falloff, Vector3());
  for (Corner& corner : corners) {
    // Changes the corners themselves, so it may run just once on them. With falloff 2 and offset
    // (0, 1), a corner at (1, 0) with direction (1, 0) and shift 1 ends at (3, 1).
    corner.place += offset * corner.shift + corner.direction * falloff;
    box.Encapsulate(corner.place);
  }
  return box;
}

// UV gives the texture coordinate of a place.
template <class F> void Fill(Mesh& mesh, const std::vector<Corner>& corners, F toUv) {
  mesh.Vertices().reserve(corners.size());
  for (const Corner& corner : corners) {
    const Vector2 uv = toUv(corner.place);
    mesh.Vertices().push_back({.position = corner.place, .uv = {uv.x, uv.y, corner.alpha, 0}});
  }
  mesh.MarkChanged();
}

// Triangles for a closed path that may cross itself: what is enclosed an odd number of times belongs to it.
class Tessellator {
 public:
  Tessellator() : tess(gluNewTess(), &gluDeleteTess) {
    using Callback = void (*)();
    // The DATA variants pass on the pointer given to gluTessBeginPolygon, which is how the static
    // callbacks get back to this object.
    gluTessCallback(tess.get(), GLU_TESS_VERTEX_DATA, reinterpret_cast<Callback>(&OnVertex));
    gluTessCallback(tess.get(), GLU_TESS_COMBINE_DATA, reinterpret_cast<Callback>(&OnCombine));
    gluTessCallback(tess.get(), GLU_TESS_EDGE_FLAG_DATA, reinterpret_cast<Callback>(&OnEdge));  // plain triangles only
    gluTessProperty(tess.get(), GLU_TESS_WINDING_RULE, GLU_TESS_WINDING_ODD);
    gluTessNormal(tess.get(), 0, 0, 1);
  }

  // Results are appended and nothing is cleared, so each path takes a new Tessellator.
  void Run(const List<Vector2>& path) {
    gluTessBeginPolygon(tess.get(), this);
    gluTessBeginContour(tess.get());
    for (const Vector2& point : path) {
      Place& place = AddPlace({static_cast<double>(point.x), static_cast<double>(point.y), 0});
      gluTessVertex(tess.get(), place.point.data(), &place);
    }
    gluTessEndContour(tess.get());
    gluTessEndPolygon(tess.get());
  }

  std::vector<Vector2> vertices;
  std::vector<uint32_t> triangles;

 private:
  struct Place {
    std::array<double, 3> point;
    int index = -1;  // among the vertices, once it is used
  };

  Place& AddPlace(std::array<double, 3> point) { return places.emplace_back(Place{point}); }

  static void OnVertex(void* data, void* polygon) {
    auto& self = *static_cast<Tessellator*>(polygon);
    Place& place = *static_cast<Place*>(data);
    // A place gets its number at first use, so triangles that share it share one vertex, and
    // unused places leave none.
    if (place.index < 0) {
      place.index = static_cast<int>(self.vertices.size());
      self.vertices.push_back({static_cast<float>(place.point[0]), static_cast<float>(place.point[1])});
    }
    self.triangles.push_back(static_cast<uint32_t>(place.index));
  }
  // Called where edges cross or points coincide; the new place has to outlive the call, as the
  // library hands it to OnVertex later.
  static void OnCombine(GLdouble point[3], void* [4], GLfloat[4], void** result, void* polygon) {
    *result = &static_cast<Tessellator*>(polygon)->AddPlace({point[0], point[1], point[2]});
  }
  static void OnEdge(GLboolean, void*) {}

  std::unique_ptr<GLUtesselator, void (*)(GLUtesselator*)> tess;
  // Adding at the end of a deque leaves the earlier elements where they are; a vector would move
  // them when it grows.
  std::deque<Place> places;  // the library keeps their addresses
};

Vector2 LeftOf(Vector2 edge) { return Vector2(-edge.y, edge.x) / edge.Magnitude(); }

// For a point between two others, all different; nothing where both ways are equally good.
Vector2 AlongMiddle(Vector2 before, Vector2 point, Vector2 after) {
  // The sum of both unit normals points along the middle, and its negative leads out of a
  // counterclockwise path: from (0, 0) over (1, 0) to (1, 1) the result is about (0.71, -0.71).
  const Vector2 normals = LeftOf(point - before) + LeftOf(after - point);
  return normals.Magnitude() > 1e-5f ? -normals / normals.Magnitude() : Vector2();
}
// The length is one over the sine of half the angle, so that both edges move by 1: from (0, 0)
// over (1, 0) to (1, 1) the result is (1, -1). Angles below about 23 degrees would give more than
// 5 and are cut to that.
Vector2 AsMitre(Vector2 before, Vector2 point, Vector2 after) {
  constexpr float longest = 5;
  const Vector2 a = (before - point) / (before - point).Magnitude();
  const Vector2 b = (after - point) / (after - point).Magnitude();
  // Rounding can push the difference slightly below zero, and the root would then be NaN.
  const float sine = std::sqrt(std::max(0.0f, 1 - a.Dot(b) * a.Dot(b)));
  // The edges lie on one line and the division below would fail, so the normal of the edge before
  // is taken.
  if (sine <= nearlyNothing) return {-a.y, a.x};
  const Vector2 mitre = (a + b) * ((a.x * b.y - a.y * b.x >= 0 ? 1 : -1) / sine);
  return mitre.Magnitude() > longest ? mitre * (longest / mitre.Magnitude()) : mitre;
}

}  // namespace

Bounds LightUtility::GenerateParametricMesh(Ref<Mesh>& mesh, float radius, float falloff, Vector2 falloffOffset, float angle,
                                            int sides) {
  const bool isSquare = sides < 3;
  const auto n = static_cast<uint32_t>(isSquare ? 4 : sides);
  // Makes radius the side length of the square: with radius 1 and angle 0 each corner lies half a
  // unit from both axes.
  if (isSquare) radius *= 0.70710677f;
  const float base = angle * toRadians + (isSquare || sides == 4 ? pi / 4 : pi / 2);
  const float middle = std::cos(pi / static_cast<float>(n));  // of a side, from the centre

  Mesh& target = Prepare(mesh);
  std::vector<Corner> corners(2 * n);
  std::vector<uint32_t>& triangles = target.Triangles();
  for (uint32_t k = 0; k < n; ++k) {
    const float turn = base + 2 * pi * static_cast<float>(k + 1) / static_cast<float>(n);
    const Vector2 way(std::cos(turn), std::sin(turn));
    // Even places hold outer corners and odd ones inner corners; the last step wraps round to 0
    // and 1, which closes the ring.
    const uint32_t outer = (2 * k + 2) % (2 * n), inner = outer + 1;
    // Dividing by middle lets the sides, not the corners, move out by the falloff: in a square a
    // corner goes about 1.41 times as far.
    corners[outer] = {way * radius, way / middle, 1, 0};
    corners[inner] = {way * radius, {}, 0, 1};
    // A fan around corner 1 fills the inside. The first and last steps are skipped, as corner 1
    // would occur twice in their triangles.
    if (k >= 1 && outer != 0) triangles.insert(triangles.end(), {inner, 2 * k + 1, 1});
    triangles.insert(triangles.end(), {outer, 2 * k, 2 * k + 1, inner, outer, 2 * k + 1});
  }
  const Bounds box = SpreadOut(corners, falloff, falloffOffset);
  // Puts the centre at (0.5, 0.5) and a distance of radius plus falloff at 0.5 from it; that sum
  // must not be 0.
  const float scale = 1 / (2 * (radius + falloff));
  Fill(target, corners, [&](Vector2 place) { return place * scale + Vector2(0.5f, 0.5f); });
  return box;
}

Bounds LightUtility::GenerateShapeMesh(Ref<Mesh>& mesh, const List<Vector2>& path, float falloff, Vector2 falloffOffset,
                                       ExtrusionType extrusion) {
  Mesh& target = Prepare(mesh);
  Tessellator inside;
  inside.Run(path);
  std::vector<Corner> corners;
  // These corners come first, so the tessellator's indices stay valid as they are.
  for (const Vector2& place : inside.vertices) corners.push_back({place, {}});
  std::vector<uint32_t>& triangles = target.Triangles();
  triangles = std::move(inside.triangles);

  const List<Vector2> directions = GetFalloffShape(path, extrusion);
  const auto first = static_cast<uint32_t>(corners.size()), ring = static_cast<uint32_t>(2 * path.size());
  for (uint32_t i = 0; i < ring; i += 2) {
    const Vector2 point = path[i / 2];
    // The ring has inner corners of its own, since the tessellator may leave out points of the
    // path or add crossings, and its vertices don't follow the path's order.
    corners.push_back({point, {}});
    corners.push_back({point, directions[i / 2], 1, 0});
    const uint32_t inner = first + i, next = first + (i + 2) % ring;
    triangles.insert(triangles.end(), {inner, inner + 1, next + 1, next + 1, next, inner});
  }
  const Bounds box = SpreadOut(corners, falloff, falloffOffset);
  // A box without width or height would divide by zero, so that coordinate is 0. Otherwise place 3
  // in a box from 2 with size 4 gives 0.25.
  const auto part = [](float place, float from, float size) { return size > 0 ? (place - from) / size : 0; };
  Fill(target, corners, [&](Vector2 place) {
    return Vector2(part(place.x, box.min().x, box.size().x), part(place.y, box.min().y, box.size().y));
  });
  target.SetBounds(box);
  return box;
}

Bounds LightUtility::GenerateSpriteMesh(Ref<Mesh>& mesh, Ref<Sprite> sprite, float scale) {
  // Without a sprite the given mesh stays as it was.
  if (!sprite) return {};
  Mesh& target = Prepare(mesh);
  const Vector3 center = sprite->bounds().center * scale;
  const Mesh& outline = *sprite->GetMesh();
  for (Vertex vertex : outline.Vertices()) {
    vertex.position = Vector3(vertex.position.x - center.x, vertex.position.y - center.y, -center.z) * scale;
    target.Vertices().push_back(vertex);
  }
  target.Triangles() = outline.Triangles();
  target.MarkChanged();
  return target.bounds();
}

Bounds LightUtility::GenerateFanMesh(Ref<Mesh>& mesh, float radius, float angle) {
  std::vector<Vector2> shape;  // in a square of size 1; it opens upwards
  if (angle >= 354) {
    shape = {{0.5f, 0.5f}, {0.5f, -0.5f}, {-0.5f, -0.5f}, {-0.5f, 0.5f}};
  } else if (angle > 180) {
    const float half = (angle - 180) / 2 * toRadians;
    const float x = 0.5f * std::cos(half), y = -0.5f * std::sin(half);
    // The arms end on a circle of radius 0.5, and the tangent there meets the square's side at
    // this height: at 270 degrees the left arm ends at about (-0.35, -0.35) and side is about
    // -0.21.
    const float side = -0.5f * (1 / std::cos(half) - 1) / std::tan(half);
    shape = {{}, {-x, y}, {-0.5f, side}, {-0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, side}, {x, y}};
  } else {
    // The lower limit keeps the tangent of half away from 0, where top would become 0 / 0.
    const float half = std::max(angle, 0.01f) / 2 * toRadians;
    const float x = 0.5f * std::sin(half), y = 0.5f * std::cos(half);
    const float top = (1 / std::cos(half) - 1) * 0.5f / std::tan(half);
    shape = {{}, {-x, y}, {-top, 0.5f}, {top, 0.5f}, {x, y}};
  }
  Mesh& target = Prepare(mesh);
  for (const Vector2& point : shape) {
    target.Vertices().push_back({.position = point * (2 * radius), .uv = {point.x + 0.5f, point.y + 0.5f, 0, 0}});
  }
  for (uint32_t i = 1; i + 1 < shape.size(); ++i) {
    target.Triangles().insert(target.Triangles().end(), {0, i, i + 1});
  }
  target.MarkChanged();
  return target.bounds();
}

List<Vector2> LightUtility::GetFalloffShape(const List<Vector2>& path, ExtrusionType extrusion) {
  const size_t count = path.size();
  // The nearest point that stands elsewhere; the point itself when there is none.
  const auto neighbour = [&](size_t i, size_t step) {
    size_t other = i;
    // A step of count - 1 walks backwards: from 0 in a path of 4 it visits 3, 2 and 1 and gives up
    // on reaching 0 again.
    do other = (other + step) % count;
    while (other != i && (path[other] - path[i]).Magnitude() < nearlyNothing);
    return path[other];
  };
  List<Vector2> directions;
  for (size_t i = 0; i < count; ++i) {
    const Vector2 before = neighbour(i, count - 1), after = neighbour(i, 1);
    Vector2 direction;
    // If the point before stands elsewhere, the search forwards finds one too, so this check
    // guards the divisions by edge length in both helpers. When all points coincide, the direction
    // stays zero.
    if ((before - path[i]).Magnitude() >= nearlyNothing) {
      direction = extrusion == ExtrusionType::B ? AsMitre(before, path[i], after) : AlongMiddle(before, path[i], after);
      if (direction.Magnitude() < nearlyNothing) direction = -LeftOf(path[i] - before);
    }
    // Added even when zero, because GenerateShapeMesh reads the directions by the index of the
    // path's point.
    directions.push_back(direction);
  }
  return directions;
}

}  // namespace zarn

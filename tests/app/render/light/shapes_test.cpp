/*
 * Checks the geometry of lights, lines and trails by numbers instead of pictures. The shape tests
 * fill a mesh and look at its counts, its area or its box, also for paths that cross themselves or
 * have no length. The last two tests work on components, one updated by hand and one by the steps
 * of a bench.
 */
#include <gtest/gtest.h>

#include "app/render/light/light_shapes.h"
#include "app/render/line/line_renderer2d_ex.h"
#include "app/render/line/trail_follow.h"
#include "app/render/material/vtx_buffer.h"
#include "engine/bench.h"
#include "engine/core/format.h"

namespace zarn {
namespace {

void ExpectNear(Vector2 a, Vector2 b) {
  // Written with a less-than so that NaN fails as well.
  EXPECT_TRUE((a - b).Magnitude() < 1e-3f) << Format("{0} {1}, not {2} {3}", a.x, a.y, b.x, b.y);
}

float AreaOf(const Mesh& mesh) {
  float area = 0;
  const std::vector<uint32_t>& corners = mesh.Triangles();
  for (size_t i = 0; i < corners.size(); i += 3) {
    const Vector3 a = mesh.Vertices()[corners[i]].position, b = mesh.Vertices()[corners[i + 1]].position,
                  c = mesh.Vertices()[corners[i + 2]].position;
    // The absolute value makes the winding irrelevant. Triangles that overlap are both counted, so
    // a shape filled twice shows as too large an area.
    area += std::abs((b - a).Cross(c - a).z) / 2;
  }
  return area;
}

TEST(LightShapes, ArePolygonsWithARing) {
  for (const int sides : {2, 3, 4, 5, 12}) {
    Ref<Mesh> mesh;
    const Bounds box = LightUtility::GenerateParametricMesh(mesh, 2, 0.5f, {}, 0, sides);
    const int corners = std::max(sides, 3) == sides ? sides : 4;
    EXPECT_EQ(mesh->vertexCount(), 2 * corners);
    // The inner polygon takes corners - 2 triangles and the ring two for each corner, so 3 *
    // (corners - 2) + 6 * corners indices, which is 21 for a triangle. Two sides stand for a
    // square.
    EXPECT_EQ(mesh->Triangles().size(), static_cast<size_t>(9 * corners - 6));
    for (const Vertex& vertex : mesh->Vertices()) {
      EXPECT_NEAR(vertex.uv.x, 0.5f, 0.62f) << sides;  // corners stand out a little
      EXPECT_LE(std::abs(vertex.position.x - box.center.x), box.extents.x + 1e-3f);
    }
  }
  Ref<Mesh> mesh;
  LightUtility::GenerateParametricMesh(mesh, 1, 0, {}, 0, 3);
  const float first = (90 + 120) * 3.14159265f / 180;
  ExpectNear(mesh->Vertices()[2].position.XY(), {std::cos(first), std::sin(first)});
  // The radius of 1 becomes the side of this square. With its corners at distance 1 the area would
  // be 2.
  LightUtility::GenerateParametricMesh(mesh, 1, 0, {}, 0, 2);
  EXPECT_NEAR(AreaOf(*mesh), 1, 1e-3f);  // a square
}

TEST(LightShapes, FollowAnyPath) {
  const List<Vector2> square{{0, 0}, {4, 0}, {4, 4}, {0, 4}};
  const List<Vector2> doubled{{0, 0}, {4, 0}, {4, 0}, {4, 4}, {2, 4}, {4, 4}, {0, 4}};  // a point twice, and a way back
  const List<Vector2> crossed{{0, 0}, {4, 4}, {4, 0}, {0, 4}};
  for (const ExtrusionType type : {ExtrusionType::A, ExtrusionType::B}) {
    Ref<Mesh> mesh;
    LightUtility::GenerateShapeMesh(mesh, square, 0, {}, type);
    EXPECT_NEAR(AreaOf(*mesh), 16, 1e-3f);
    const Bounds box = LightUtility::GenerateShapeMesh(mesh, square, 1, {}, type);
    // B moves a corner by the falloff along both axes, 4 + 2 = 6. A moves it by 1 along the
    // diagonal, about 0.707 on either side.
    EXPECT_NEAR(box.size().x, type == ExtrusionType::B ? 6 : 4 + std::sqrt(2.0f), 1e-3f);
    for (const List<Vector2>& path : {doubled, crossed, {{1, 1}, {1, 1}, {1, 1}}, {{0, 0}, {1, 0}}, {}}) {
      EXPECT_EQ(LightUtility::GetFalloffShape(path, type).size(), path.size());
      LightUtility::GenerateShapeMesh(mesh, path, 1, {}, type);
      for (const Vertex& vertex : mesh->Vertices()) {
        EXPECT_TRUE(std::isfinite(vertex.position.x + vertex.position.y + vertex.uv.x + vertex.uv.y));
      }
    }
  }
  Ref<Mesh> mesh;
  LightUtility::GenerateShapeMesh(mesh, crossed, 0, {}, ExtrusionType::A);
  EXPECT_NEAR(AreaOf(*mesh), 8, 1e-3f);  // two triangles that meet where it crosses itself
}

TEST(LightShapes, OpenLikeFans) {
  // The angles stand close to the limits: 4 corners from 354 on, seven just below that and at 181,
  // five at 180 and at 0.
  for (const auto& [angle, corners] :
       {std::pair(360.0f, 4), {354.0f, 4}, {353.9f, 7}, {181.0f, 7}, {180.0f, 5}, {0.0f, 5}}) {
    Ref<Mesh> mesh;
    const Bounds box = LightUtility::GenerateFanMesh(mesh, 3, angle);
    EXPECT_EQ(mesh->vertexCount(), corners) << angle;
    EXPECT_LE(box.size().x, 6.001f) << angle;
    EXPECT_NEAR(box.max().y, 3, 1e-3f) << angle;
  }
}

TEST(VtxBuffer, UsesCornersAgain) {
  VtxBuffer buffer;
  buffer.AddTriangleByPos({0, 0}, {1, 0}, {0, 1});
  buffer.AddTriangleByPos({1, 0.0005f}, {1, 1}, {0, 1});
  EXPECT_EQ(buffer.vertices.size(), 4u);
  // Corner (1, 0.0005) is near enough to (1, 0) to become index 1, and (0, 1) is found again as 2,
  // so just (1, 1) is added.
  EXPECT_EQ(buffer.indexs, (List<int32_t>{0, 1, 2, 1, 3, 2}));
  VtxBuffer pixels;
  pixels.AddSimpleQuad({0, 0, 101, 51});
  pixels.RemapPositionAndGenerateUV({0, 0, 101, 51}, {1, 2}, 100);
  // Positions count from the middle: (101 - 50.5) / 100 = 0.505 and (51 - 25.5) / 100 * 2 = 0.51.
  // The uvs count from the corner and are twice that.
  ExpectNear(pixels.vertices[2].XY(), {0.505f, 0.51f});
  ExpectNear(pixels.uvs[2], {1.01f, 1.02f});
  EXPECT_EQ(pixels.ToMesh()->vertexCount(), 4);
}

TEST(LineRenderer2DEx, SplitsItsLine) {
  const Bench bench;
  LineRenderer2DEx& line = *GameObject::Create("Line")->AddComponent<LineRenderer2DEx>();
  const auto points = [&](float length, float segment) {
    line.Positions = {{0, 0}, {length, 0}};
    line.SegmentLength = segment;
    line.UpdateMesh();
    return line.GetMesh()->vertexCount() / 2;
  };
  EXPECT_EQ(points(2.5f, 1), 3);  // halves go to the even number
  EXPECT_EQ(points(3.5f, 1), 5);
  // A segment length of 0 leaves the line in one piece, and that is the shape which the refused
  // lengths below must keep.
  EXPECT_EQ(points(3.5f, 0), 2);
  EXPECT_EQ(line.GetMesh()->Triangles().size(), 6u);
  ExpectNear(line.GetMesh()->Vertices()[0].position.XY(), {0, 0.5f});
  // Too many pieces, or none: it keeps the shape that it has.
  EXPECT_EQ(points(2000, 1), 2);
  EXPECT_EQ(points(2000, 1e-6f), 2);
  line.Positions = {{0, 0}};
  line.UpdateMesh();
  EXPECT_EQ(line.GetMesh()->vertexCount(), 4);
}

TEST(TrailFollow, HangsBehindItsFirstPoint) {
  Bench bench;
  const Ptr<GameObject> leader = GameObject::Create("Leader");
  const Ptr<GameObject> rope = GameObject::Create("Rope");
  LineRenderer& line = *rope->AddComponent<LineRenderer>();
  line.SetPositionCount(4);
  TrailFollow& trail = *rope->AddComponent<TrailFollow>();
  trail.FollowFirstPoint = &leader->transform();
  trail.speed = 0.5f;
  bench.Step();
  leader->transform().SetPosition({2, 0, 0});
  bench.Step(2);
  EXPECT_EQ(line.GetPosition(0), Vector3(2, 0, 0));
  for (int i = 1; i < 4; ++i) EXPECT_LT(line.GetPosition(i).x, line.GetPosition(i - 1).x);
  // A jump of 48 is too far to trail behind, so the last point arrives in the same step.
  leader->transform().SetPosition({50, 0, 0});
  bench.Step();
  EXPECT_EQ(line.GetPosition(3), Vector3(50, 0, 0));
}

}  // namespace
}  // namespace zarn

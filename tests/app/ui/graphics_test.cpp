/*
 * Checks custom graphics by the geometry they produce: a graphic is made from JSON, given values,
 * and its mesh is filled directly and written out as text. Corners and MakeGraphic serve most of
 * the tests; the default rectangle of 200 by 100 is what the expected coordinates are worked out
 * from. Since vertices are compared in the order they were added, a change of that order fails a
 * test even if the shape is the same. The cursor, liquid and trail also need frames to pass before
 * their state can be read.
 */
#include "app/ui/graphics/line_chart.h"
#include "app/ui/graphics/liquid_progress_bar.h"
#include "app/ui/graphics/polygon_raw_image.h"
#include "app/ui/graphics/radar_chart.h"
#include "app/ui/graphics/text_spacing.h"
#include "app/ui/graphics/trail_graphic.h"
#include "config/table_files.h"
#include "engine/anim/animation_frame.h"
#include "engine/core/format.h"
#include "engine/core/number.h"
#include "engine/ui/graphics/label.h"
#include "engine/ui_bench.h"

namespace zarn {
namespace {

using namespace Moxa::UI;

// Where the corners of a graphic's mesh are, rounded.
std::string Corners(Graphic& graphic) {
  Mesh mesh;
  MeshBuilder builder(mesh);
  graphic.PopulateMesh(builder);
  std::string corners;
  for (const Vertex& vertex : mesh.Vertices()) {
    corners +=
        Format("{0}{1},{2}", corners.empty() ? "" : " ", RoundHalfEven(vertex.position.x), RoundHalfEven(vertex.position.y));
  }
  return corners;
}

// The members are pasted between the braces of one component, so a caller may close the brace and
// open another to add a second component, as the letter test does.
template <class T>
Ptr<T> MakeGraphic(UIBench& bench, const std::string& members, const std::string& rect = "sizeDelta: [200, 100]") {
  return bench.MakeUI("{transform: {$type: 'RectTransform', " + rect + "}, components: [{" + members + "}]}")
      ->GetComponent<T>();
}

TEST(Graphics, PolygonsShowTheirPartOfATexture) {
  UIBench bench;
  const auto image = MakeGraphic<PolygonRawImage>(bench, "$type: 'PolygonRawImage'");
  EXPECT_EQ(image->GetUVPosition({-50, -50}), Vector2(0, 0));
  // The texture spans 100 units around the middle although the rectangle is 200 wide: u is (0 +
  // 50) / 100 = 0.5, and with an offset of 25 it is (0 + 50 - 25) / 100 = 0.25.
  EXPECT_EQ(image->GetUVPosition({0, 50}), Vector2(0.5f, 1));
  image->SetOffset(25, 0);
  EXPECT_EQ(image->GetUVPosition({0, 50}), Vector2(0.25f, 1)) << "the texture moves to the right";
}

TEST(Graphics, RadarChartsPointIntoEachDirection) {
  UIBench bench;
  const auto chart = MakeGraphic<RadarChart>(bench, "$type: 'RadarChart'");
  EXPECT_EQ(Corners(*chart), "");
  chart->SetVertexPos({1, 0.5f, 1, 1});
  // The radius is half the shorter side, 50. The first value points up and the rest follow
  // counterclockwise, so 0.5 gives -25,0.
  EXPECT_EQ(Corners(*chart), "0,50 -25,0 0,-50 50,0");
  chart->SetVertexPos({1, 1});
  // Two values make no area, so the four points from before stay.
  EXPECT_EQ(chart->PointPos.Count(), 4);
}

TEST(Graphics, LineChartsFillBandsAndDrawLines) {
  UIBench bench;
  const auto chart = MakeGraphic<LineChart>(bench, "$type: 'LineChart'");
  chart->SetPolygonVertexPos({1, 0.5f}, {0, 0});
  // Each value takes an equal share of the width, 200 / 2 = 100, and gives a lower and an upper
  // corner; 0.5 of the height is 50.
  EXPECT_EQ(Corners(*chart), "0,0 0,100 100,0 100,50");
  chart->SetLineVertexPos({0, 0}, 5);
  EXPECT_EQ(Corners(*chart), "") << "two points are no line";
  chart->SetLineVertexPos({0.1f, 0.1f, 0.1f, 0.1f}, 5);
  // Four points stand 200 / 4 = 50 apart, so the last is at 150. The line runs from 0.1 * 100 = 10
  // up to 15, its thickness of 5 lying above the value.
  EXPECT_EQ(Corners(*chart), "0,10 0,15 50,10 50,15 100,10 100,15 150,10 150,15");
}

TEST(Graphics, ACursorTellsTheColumnUnderThePointer) {
  using XlsxReader::XlsxLoaderCenter;
  // The loader is shared by the whole program, so the end of the test forgets the tables and takes
  // the loader away again.
  XlsxLoaderCenter::Initialize(MakeOwn<TableFiles>());
  UIBench bench;
  const auto line =
      MakeGraphic<LocationLine>(bench, "$type: 'LocationLine', width: 4", "sizeDelta: [200, 100], pivot: [0, 0.5]");
  bench.Step();
  EXPECT_NE(bench.TakeErrors(), "") << "there are no tables";
  // Columns are 50 wide here. The pivot lies on the left edge, so the pointer at 60, 110 and 160
  // is in columns 1, 2 and 3.
  line->dw = 50;
  line->OnPress.Add([](int32_t column) { Bench::Note("press" + std::to_string(column)); });
  line->OnDrag.Add([](int32_t column) { Bench::Note("drag" + std::to_string(column)); });
  line->OnRelease.Add([](int32_t column) { Bench::Note("release" + std::to_string(column)); });
  const Vector2 left = line->transform().position().XY();
  bench.Drag(left + Vector2(60, 0), left + Vector2(160, 0), 2);
  bench.Release(left + Vector2(160, 0));
  bench.Step();
  EXPECT_EQ(Bench::TakeNotes(), "press1 drag2 drag3 release3");
  EXPECT_EQ(Corners(*line), "");
  XlsxLoaderCenter::ForgetTables();
  XlsxLoaderCenter::Initialize(nullptr);
}

TEST(Graphics, LiquidsStandAsHighAsTheirLevel) {
  UIBench bench;
  const AnimationFrame animations;
  const auto bar = MakeGraphic<LiquidProgressBar>(
      bench, "$type: 'LiquidProgressBar', waveHeight: 0, flowTime: 0.1, SubdivisionSurface: {X: 1, Y: 1}");
  for (const auto& [level, surface] : {std::pair(0.0f, "-50"), {0.5f, "0"}, {1.0f, "50"}}) {
    bar->SetHeight(level);
    // Asking for the same level again must not disturb the flow that is under way.
    bar->SetHeight(level);
    for (int i = 0; i < 8; ++i) bench.Step();
    EXPECT_NEAR(bar->Range, level, 1e-4f);
    // With no waves the surface is flat, and the last vertex is its right end at -50 + 100 *
    // level.
    EXPECT_TRUE(Corners(*bar).ends_with("100," + std::string(surface))) << Corners(*bar);
  }
}

TEST(Graphics, TrailsFollowAndFade) {
  UIBench bench;
  const auto trail = MakeGraphic<TrailGraphic>(bench, "$type: 'TrailGraphic', m_Width: 20, m_Duration: 0.1");
  trail->AddNode({0, 0});
  EXPECT_EQ(Corners(*trail), "");
  bench.Step(3);
  trail->AddNode({50, 0});
  // One node draws nothing; two span a strip of half the width, 10, to either side.
  EXPECT_EQ(Corners(*trail), "50,-10 0,-10 0,10 50,10");
  bench.Step(3);
  // The first node is six steps old and gone, the second only three; four steps later that one has
  // run out too.
  EXPECT_EQ(trail->m_Nodes.Count(), 1);
  bench.Step(4);
  EXPECT_EQ(trail->m_Nodes.Count(), 0);
}

TEST(Graphics, LettersMoveApart) {
  UIBench bench;
  for (const auto& [alignment, moves] : {std::pair(Alignment::UpperLeft, "0 2 4 0 0 2"),
                                         {Alignment::UpperCenter, "-2 0 2 0 -1 1"},
                                         {Alignment::UpperRight, "-4 -2 0 0 -2 0"}}) {
    // The closing brace within the members ends the Text and starts a TextSpacing beside it.
    const auto text = MakeGraphic<Text>(bench, "$type: 'Text', text: 'abc\\nde'}, {$type: 'TextSpacing', Spacing: 2");
    text->SetAlignment(alignment);
    Mesh mesh;
    MeshBuilder builder(mesh);
    // One quad for each character, the line break included. All start at x = 0, so the x found
    // later is the shift itself. With a spacing of 2, "abc" grows by 4 and "de" by 2, and the
    // alignment decides which end stays in place.
    for (int i = 0; i < 6; ++i) builder.AddQuad({0, 0, 1, 1}, {}, Color32());
    text->GetComponent<TextSpacing>()->ModifyMesh(builder);
    std::string found;
    for (size_t i = 0; i < 24; i += 4) found += (i == 0 ? "" : " ") + Format("{0:0.#}", mesh.Vertices()[i].position.x);
    EXPECT_EQ(found, moves);
  }
}

}  // namespace
}  // namespace zarn

/*
 * Checks the making of stages from small parts up to whole components: grid snapping, gates,
 * fields of cells, stripes, meshes, airwalls, stored briefs and spawn points. The earlier tests
 * work on plain values. Those that create objects keep a Bench alive for as long as the objects
 * are used, and step it before colliders are searched. A stage cell is 2 units wide and becomes
 * two by two cells of the boundary field.
 */
#include "app/worldgen/stage/stage_boundary_gen_utils.h"
#include "app/worldgen/stage/stage_info_store.h"
#include "engine/bench.h"
#include "engine/physics2d/collider2d.h"
#include "math/physics/layer_helper.h"
#include "typedef.pb.h"

namespace zarn {
namespace {

using enum WorldGenAxisDirection;

TEST(WorldCells, SnapToTheGrid) {
  // Lines lie at multiples of 2, and a place halfway goes to the even multiple: 1 / 2 is 0.5 and
  // becomes 0, 3 / 2 is 1.5 and becomes 2, giving 4, and 5 / 2 is 2.5 and also becomes 2. So 3 and
  // 5 share the line at 4.
  const std::pair<float, float> lines[] = {{1, 0}, {3, 4}, {-1, 0}, {-1.1f, -2}, {5, 4}};
  for (const auto& [place, line] : lines) EXPECT_EQ(WorldGenDefine::SnapToWorldCell(place), line) << place;
  EXPECT_EQ(WorldGenDefine::SnapToWorldCell(3), 4);
  // The centre is the snapped line plus 1, not the nearest centre. 1.1 snaps to 2 and gives 3,
  // though 1 would be nearer.
  EXPECT_EQ(WorldGenDefine::SnapToWorldCellCenter(1.1f), 3);
  EXPECT_EQ(WorldGenDefine::SnapToWorldCellCenter(0.9f), 1);
}

TEST(WorldCells, GatesStandAtTheirWall) {
  struct Case {
    WorldGenAxisDirection exit;
    Vector2Int start, end, along;
  };
  // A value outside the enumerators, to reach what the functions do with a direction they don't
  // know.
  const auto unknown = static_cast<WorldGenAxisDirection>(7);
  // On 12 by 10 cells a gate starts in the outermost cell of its wall and ends CellDepth cells
  // further in. For Up that is 10 - 1 = 9 and 9 - 2 = 7.
  const Case cases[] = {{Up, {3, 9}, {3, 7}, {1, 0}},
                        {Down, {3, 0}, {3, 2}, {1, 0}},
                        {Left, {0, 3}, {2, 3}, {0, 1}},
                        {Right, {11, 3}, {9, 3}, {0, 1}},
                        {unknown, {0, 0}, {0, 0}, {1, 0}}};
  for (const Case& c : cases) {
    const WorldGenRoomPathGate gate{.CellPosAlongWall = 3, .CellDepth = 2, .ExitDirection = c.exit};
    Vector2Int start, end;
    gate.GetCellPos(12, 10, start, end);
    EXPECT_EQ(start, c.start);
    EXPECT_EQ(end, c.end);
    EXPECT_EQ(gate.ExtendVector(), c.along);
  }
  EXPECT_EQ(WorldGenDefine::AxisDirNegative(unknown), Left);
  EXPECT_EQ(WorldGenDefine::AxisDirRotateCW(unknown), Left);
}

TEST(Fields, KeepTheirCellsInTheArray) {
  Field2D<int32_t> field;
  // Each side has to be checked by itself, since -2 times -3 is a positive 6. The last pair
  // multiplies to 2^40, which doesn't fit into 32 bits.
  for (const auto& [width, height] : {std::pair(0, 5), {-2, -3}, {1 << 20, 1 << 20}}) {
    EXPECT_THROW(field.Allocate(width, height), ArgumentError);
  }
  field.Clear(3);
  field.Allocate(4, 3);
  field.ForeachPixelModify([](int32_t x, int32_t y, int32_t) { return 10 * y + x; });
  // Both shapes have 12 cells, so the values stay where they were in the array and only their
  // coordinates change. Cell (0, 1) is now index 3, which held (3, 0) and the value 3.
  field.Allocate(3, 4);
  EXPECT_EQ(field.Get(0, 1, -1), 3);
  EXPECT_EQ(field.Get(-1, 0, 8), 8);
  int32_t x = 0, y = 0, visited = 0;
  field.FindValue(99, x, y);
  EXPECT_EQ(Vector2Int(x, y), Vector2Int(-1, -1));
  // The arguments are two corners, both included, and are cut to the field: x from 0 to 2 and y
  // from 0 to 1 make 6 cells.
  field.ForeachPixelInArea(-5, -5, 100, 1, [&](int32_t, int32_t, int32_t) { ++visited; });
  EXPECT_EQ(visited, 6);
}

TEST(StageCells, BecomeFourOfTheBoundary) {
  StageGenerateSession session;
  session.StageField.Allocate(3, 2);
  session.StageField.Set(2, 1, {.CellType = StageCellType::FixWall});
  StageBoundaryGen::GenerateBoundaryField(session);
  EXPECT_EQ(session.BoundaryCollisionField.Width, 6);
  // Stage cell (2, 1) covers boundary cells (4, 2) to (5, 3). Cell (3, 3) belongs to its neighbour
  // (1, 1) and stays empty.
  EXPECT_EQ(session.BoundaryCollisionField.Get(5, 3, -1), 2);
  EXPECT_EQ(session.BoundaryCollisionField.Get(3, 3, -1), 0);
}

// How a stripe bends at a wall. Opposite directions make a line, whatever the wall.
TEST(StageCells, StripesKnowTheirCorners) {
  using enum DecorateStripeSegmentType;
  const auto typeOf = [](auto in, auto out, auto normal) {
    return DecorateStripeSegment{.FlowIn = in, .FlowOut = out, .SurfaceNormal = normal}.SegType();
  };
  for (const auto normal : {Up, Down, Left, Right}) {
    EXPECT_EQ(typeOf(Right, Left, normal), Line);
    EXPECT_EQ(typeOf(Down, Up, normal), Line);
  }
  // In these four, a corner is an inner one where one of the flows points along the normal, and an
  // outer one where neither does. The vertical flow tells ground from ceiling, the opposite way
  // for outer corners: Up gives ground inside and ceiling outside.
  EXPECT_EQ(typeOf(Left, Up, Up), CornerInGround);
  EXPECT_EQ(typeOf(Left, Down, Left), CornerInCeiling);
  EXPECT_EQ(typeOf(Right, Down, Left), CornerOutGround);
  EXPECT_EQ(typeOf(Left, Up, Right), CornerOutCeiling);
}

TEST(StageCells, OnlyAShorterWayCounts) {
  ArrivabilityField field;
  field.Allocate(2, 1);
  field.Set(1, 0, ArrivabilityCell(ArrivableCellType::Blocker));
  field.At(0, 0).PathfindDistance = 5;
  ArrivabilityCell cell;
  int32_t cost = 0;
  // Outside the field the answer is false. A blocker inside gives true but also a cost of -1, so a
  // caller has to look at the cost as well.
  EXPECT_FALSE(field.GetCellAndMoveCost({-1, 0}, cell, cost));
  EXPECT_EQ(cost, -1);
  EXPECT_TRUE(field.GetCellAndMoveCost({1, 0}, cell, cost));
  EXPECT_EQ(cost, -1);
  bool success = true;
  // An equal distance is refused, which also sets the flag back to false. Only a strictly smaller
  // one is stored, together with the cell it came from.
  field.TryUpdateCellSmallerDistance({0, 0}, 5, {1, 0}, success);
  EXPECT_FALSE(success);
  field.TryUpdateCellSmallerDistance({0, 0}, 4, {1, 0}, success);
  EXPECT_TRUE(success);
  EXPECT_EQ(field.At(0, 0).PathfindFrom, Vector2Int(1, 0));
}

TEST(Decorations, AreOneMeshOfAKind) {
  EXPECT_FALSE(StageBoundaryGenUtils::GenerateStripesMesh({}));
  DecorateStripe stripe;
  stripe.Segs.push_back({.CellPos = {3, 4}, .FlowIn = Left, .FlowOut = Right, .SurfaceNormal = Down});
  stripe.Segs.push_back({.CellPos = {4, 4}, .FlowIn = Left, .FlowOut = Right, .SurfaceNormal = Up});
  const Ref<Mesh> stripes = StageBoundaryGenUtils::GenerateStripesMesh({stripe, stripe});
  // Two stripes of two segments are four quads, each with 4 vertices and 6 indices.
  EXPECT_EQ(stripes->vertexCount(), 16);
  EXPECT_EQ(stripes->GetTriangles().size(), 24u);
  // The first segment faces Down, so its quad is turned about the cell's centre (3.5, 4.5) and
  // corner (3, 4) lands on (4, 5). The second faces Up and begins at its own corner.
  EXPECT_EQ(stripes->vertices()[0].position, Vector3(4, 5)) << "turned by half a turn";
  EXPECT_EQ(stripes->vertices()[4].position, Vector3(4, 4));

  const Ref<Mesh> glow =
      StageBoundaryGenUtils::GenerateGroundGlowMesh({{.LeftX = 2, .RightX = 6, .Y = 1}, {.LeftX = 3, .RightX = 3}});
  EXPECT_EQ(glow->vertexCount(), 12);
  // A centre and a size: x runs from 1 to 7, one unit past each end of the first strip, and y from
  // 0.2 to 5.
  EXPECT_EQ(glow->bounds(), Bounds(Vector3(4, 2.6f), Vector3(6, 4.8f)));

  const Ref<Mesh> fill = StageBoundaryGenUtils::GenerateWallFillMesh({{0, 0, 2, 1}});
  // The fill reaches 0.05 beyond its rectangle, while the texture coordinate keeps the plain width
  // of 2.
  EXPECT_EQ(fill->vertices()[2].position, Vector3(2.05f, 1.05f));
  EXPECT_EQ(fill->vertices()[2].uv.x, 2);
}

TEST(StageBoundary, MakesWhatTheLastRunHasLeft) {
  Bench bench;
  const auto stage = GameObject::Create("Stage");
  stage->transform().SetPosition({3, -1});
  const auto part = stage->AddComponent<StageBoundaryGenComp>();
  EXPECT_EQ(stage->transform().childCount(), 3) << "decorations need an object each, even without a template";
  // The position (3, -1) snaps to (4, 0), and 12 by 10 cells of 2 units give the size.
  EXPECT_EQ(part->GetGlobalRect(), Rect(4, 0, 24, 20));

  part->GenParams.Gates = {{.CellPosAlongWall = 9}, {.CellPosAlongWall = 0, .ExitDirection = Down}};
  part->validatePosAndGates();
  // A wall of ten cells allows places from 1 to 7. With two rows no such range is left, and the
  // lower bound wins.
  EXPECT_EQ(part->GenParams.Gates[0].CellPosAlongWall, 7);
  EXPECT_EQ(part->GenParams.Gates[1].CellPosAlongWall, 1);
  part->GenParams.CellCountY = 2;
  part->validatePosAndGates();
  EXPECT_EQ(part->GenParams.Gates[0].CellPosAlongWall, 1) << "a stage too small for a gate away from its corners";

  part->m_GenSessionTemp = MakeRef<StageGenerateSession>();
  part->m_GenSessionTemp->AirwallColliderForBoundary = {{0, 0, 2, 1}, {2, 0, 2, 1}};
  part->m_GenSessionTemp->AirwallColliderForInner = {{1, 2, 2, 4}};
  part->instantiateAirwalls(*GameObject::Create("Walls"));
  EXPECT_TRUE(GameObject::Find("Walls/Airwall1"));
  const auto inner = GameObject::Find("Walls/AirwallFill0");
  // The rectangle's centre is (2, 4), and the stage's snapped corner (4, 0) is added to it.
  EXPECT_EQ(inner->transform().position(), Vector3(6, 4));
  EXPECT_EQ(inner->GetComponent<BoxCollider2D>()->size(), Vector2(2, 4));

  // Only what belongs to the stage's own walls is one.
  Bench::Step();
  StageGenerateSession session;
  // Four cells each way make a field of 8 by 8.
  session.Input.emplace().CellCountX = 4;
  session.Input->CellCountY = 4;
  StageBoundaryGenComp::generateBoundaryCollisionFieldByExistingColliders(session, &GameObject::Find("Walls")->transform());
  // The inner airwall covers x from 5 to 7 and y from 2 to 6, and so this cell.
  EXPECT_EQ(session.BoundaryCollisionField.Get(5, 3, -1), static_cast<int32_t>(StageCellType::Wall));
  EXPECT_EQ(session.BoundaryCollisionField.Get(0, 5, -1), static_cast<int32_t>(StageCellType::Space));
  // "Walls" isn't a child of the stage, so from this root the same collider is ignored.
  StageBoundaryGenComp::generateBoundaryCollisionFieldByExistingColliders(session, &stage->transform());
  EXPECT_EQ(session.BoundaryCollisionField.Get(5, 3, -1), static_cast<int32_t>(StageCellType::Space));
}

TEST(StageInfos, HoldOneBriefForEachStage) {
  Bench bench;
  const auto stage = GameObject::Create("Stage");
  const auto bounds = stage->AddComponent<StageBoundaryGenComp>();
  const auto cells = stage->AddComponent<MapCellData>();
  cells->CellX = 2, cells->CellY = 2;
  // Four cells but only three entries: (1, 1) has none and counts as 0. Cell (2, 0) has to be
  // refused by its x, since its index 2 would read the entry of (0, 1).
  cells->Walls = List<int32_t>{0, 2, 2};
  cells->Objs = {{.Tp = MapObjectType::TransPoint, .x = 5}, {.Tp = MapObjectType::None}};

  StageInfoStore store;
  store.Save("A", *cells, *bounds);
  store.Save("B", *cells, *bounds);
  bounds->GenParams.CellCountX = 5;
  // Saving "A" again replaces its brief in place, so there are still two and the first one has the
  // new width.
  store.Save("A", *cells, *bounds);
  ASSERT_EQ(store.stageInfos.size(), 2u);
  const StageInfoModelBrief& brief = *store.stageInfos[0];
  EXPECT_EQ(brief.BigCellW, 5);
  const std::tuple<int32_t, int32_t, int32_t> walls[] = {{1, 0, 2}, {0, 1, 2}, {1, 1, 0}, {2, 0, 0}, {-1, 0, 0}};
  for (const auto& [x, y, wall] : walls) EXPECT_EQ(brief.GetWall(x, y), wall) << x << ' ' << y;
  EXPECT_EQ(StageInfoModelBrief().GetWall(0, 0), 0);
  EXPECT_EQ(brief.GetMapObjsByType(MapObjectType::TransPoint).size(), 1u);
}

// A floor from -10 to 4 at height 0, a wall at 10, a platform at -10 to -6 in the height of 3.
TEST(SpawnPoints, AreToldByWhatIsAroundThem) {
  Bench bench;
  const auto box = [](Vector2 place, Vector2 size, LayerHelper::ObjectLayer layer) {
    const auto object = GameObject::Create();
    object->layer = static_cast<int>(layer);
    object->transform().SetPosition(place);
    object->AddComponent<BoxCollider2D>()->SetSize(size);
  };
  box({-3, -0.5f}, {14, 1}, LayerHelper::ObjectLayer::Solid);
  box({10, 5}, {1, 10}, LayerHelper::ObjectLayer::Solid);
  box({-8, 2.5f}, {4, 1}, LayerHelper::ObjectLayer::Passable);
  Bench::Step();

  const SpawnPointsGenParams params;
  const Fp height = Fp::Point05;
  List<StageGenSpawnPointData> row;
  // Thirteen points around -4, one interval apart, so that the run reaches equally far to both
  // sides.
  for (int i = -6; i <= 6; ++i) row.push_back({Fp2(Fp(-4) + params.PointInterval() * i, height)});
  const auto analyse = [&](Fp x, Fp y, const List<StageGenSpawnPointData>& others) {
    StageGenSpawnPointData point{Fp2(x, y), StageGenSpawnPointFlags::NoTrap};
    StageSpawnPointsGenUtils::analyseSpawnPoint(params, others, point);
    return point.Flags;
  };
  using enum StageGenSpawnPointFlags;
  EXPECT_EQ(analyse(-4, height, row), NoTrap | Ground | LongRun);
  EXPECT_EQ(analyse(-4, height, {}), NoTrap | Ground | ShortRun);
  EXPECT_EQ(analyse(3, height, {}), NoTrap | Ground | ShortRun | Spot);
  EXPECT_EQ(analyse(-8, Fp(3) + height, {}), NoTrap | Platform | ShortRun);
  // The wall's face is at 9.5, so this point is 3.5 away from it and counts as a corner. At 5.8
  // the distance is 3.7, which is too far.
  EXPECT_EQ(analyse(6, 9, {}), NoTrap | Platform | PlatformHigh | ShortRun | Spot | Corner);
  EXPECT_EQ(analyse(Fp(6) - Fp::Point2, 9, {}), NoTrap | Platform | PlatformHigh | ShortRun | Spot);
  // Index 6 is the point at -4 itself, so this takes out the second one to its right.
  row.RemoveAt(8);
  EXPECT_EQ(analyse(-4, height, row), NoTrap | Ground | ShortRun) << "a gap ends the run";
}

}  // namespace
}  // namespace zarn

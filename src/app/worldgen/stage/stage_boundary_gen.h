/*
 * Holds the data that describes a generated stage, and the functions that work on it.
 * GenerateParams goes in as a session's Input, and the session gathers the results: cell fields,
 * model placements, airwalls, stripes and spawn points. GenerateBoundaryField turns the session's
 * StageField into its BoundaryCollisionField, so StageField must be filled before. The functions
 * are static and share nothing but the session they are given and the constant neighbour tables.
 */
#pragma once

#include <optional>
#include <random>
#include <string>
#include <utility>

#include "app/worldgen/stage/spawn_points.h"
#include "app/worldgen/stage/stage_cells.h"
#include "config/xlsx/stage_gen_bounds_model_conf.h"
#include "engine/gfx/color.h"

namespace zarn {

class MapCellData;
class MapLogicalRoot;
class StageBoundaryGenModelConfigPoolGroup;
// Incomplete here, which is enough to declare generateObjsData. Its body needs the full type and
// therefore stands in the source file.
struct MapObjectData;

struct BoundaryInnerRegion {
  Vector2Int Size;
};

struct DecorateGenParams {
  float DefaultRampWidth = 1, RampWidthForCorner = 1.8f;
};

// What a stage is generated from.
struct GenerateParams {
  std::string ResGroup = "1";
  int32_t CellCountX = 12, CellCountY = 10;  // in world cells
  List<WorldGenRoomPathGate> Gates;
  List<BoundaryInnerRegion> MajorRegions;
  float MajorRegionContentsMarginX = -1, MajorRegionContentsMarginY = -0.5f;
  std::string MajorRegionContentPoolId = "1";
  zarn::SpawnPointsGenParams SpawnPointsParams;
  float PreferCoverage = 0.5f;
  std::string StripesPrefabPath = "GamePlay/Map/Element/StageGenResources/LightLine";
  std::string GroundGlowPrefabPath = "GamePlay/Map/Element/StageGenResources/GroundGlow";
  std::string WallFillPrefabPath = "GamePlay/Map/Element/StageGenResources/InnerWallFill";
  // The type is qualified because the member bears the same name; unqualified, the name would
  // change its meaning within the struct.
  zarn::DecorateGenParams DecorateGenParams;

  // Computed from the cell count at each call, so it can't fall out of step when the count is
  // changed.
  PROPERTY float WorldSizeX() const { return static_cast<float>(CellCountX) * WorldGenDefine::WorldCellSize; }
  PROPERTY float WorldSizeY() const { return static_cast<float>(CellCountY) * WorldGenDefine::WorldCellSize; }
};

// ---- What a generated stage consists of. Boundary cells are half as large as world cells.

enum class StageWaypointType : int32_t { Gate = 0, Hall = 1 };

struct StageWayPoint {
  StageWaypointType WpType = StageWaypointType::Gate;
  Vector2Int Pos;
};

struct StageHalls {
  Vector2Int Min, Max;
};

struct BoundaryModelPlacement {
  // Counted from the lower left corner of the stage. The model is put at the middle of the cell,
  // half a unit further on both axes.
  Vector2Int CellPos;  // a boundary cell
  HIDDEN StageGenBoundsModelConfRow ModelConfig;
  // Turns the model about the z axis; the flips below become a scale of -1 on their axis.
  float RotateZ = 0;  // degrees
  bool FlipX = false, FlipY = false;
};

struct StageLiftRegions {
  int32_t PosX = 0, PosYMin = 0, PosYMax = 0;
};

enum class DecorateStripeSegmentType : int32_t {
  Line = 0,
  CornerOutGround = 1,
  CornerInGround = 2,
  CornerOutCeiling = 3,
  CornerInCeiling = 4,
};

struct DecorateStripeSegment {
  Vector2Int CellPos;  // a boundary cell
  // FlowIn and FlowOut are the sides of the cell where the stripe enters and leaves, not
  // directions of travel: a straight piece has opposite ones. SurfaceNormal decides whether a
  // corner is an inner one, which it is when one of the flows equals it.
  WorldGenAxisDirection FlowIn{}, FlowOut{}, SurfaceNormal{};

  // Derived from the three directions at each call, so changing one of them is enough to change
  // the shape.
  PROPERTY DecorateStripeSegmentType SegType() const;
  std::string ToString() const { return CellPos.ToString(); }
};

struct DecorateStripe {
  List<DecorateStripeSegment> Segs;
};

struct DecorateGroundGlow {
  float RampLWidth = 1, LeftX = 0, RightX = 0, RampRWidth = 1, Y = 0;
};

// All data of one run of the generator.
class StageGenerateSession : public Object {
 public:
  // Empty until it is set. Building the collision field from colliders needs the cell counts in it
  // and does nothing without them.
  std::optional<GenerateParams> Input;
  int32_t RandSeed = 0;
  StageCellField StageField;
  // Both lists are instantiated alike, the upper one after the other.
  List<BoundaryModelPlacement> ModelPlacements, ModelPlacementsUpper;
  List<StageLiftRegions> LiftRegions;
  List<StageGenSpawnPointData> SpawnPoints;
  // Relative to the lower left corner of the stage, which is added when the colliders are made.
  List<Rect> AirwallColliderForBoundary, AirwallColliderForInner;
  List<DecorateStripe> DecorateStripes;
  List<DecorateGroundGlow> DecorateGroundGlows;
  // Separate from RandSeed: setting the seed doesn't create or reset this generator.
  HIDDEN std::optional<std::minstd_rand> RandGen;
  List<StageWayPoint> WayPoints;
  List<StageHalls> Halls;
  // Has twice as many cells as the stage along each axis. It is filled either from StageField or
  // from colliders that already stand in the scene, and either way replaces what was there.
  Field2D<int32_t> BoundaryCollisionField;  // codes of StageCellType
  BoundaryModelField BoundaryField;
  ArrivabilityField ArrivField;
  Field2D<ModelFillStatus> StripeCellField;
};

// Makes the layout of a stage. Layouts are drawn by hand so far: the steps that would make one do nothing. What
// stands here is the form of their results, and what other steps and the boundary component need of it.
struct StageBoundaryGen {
  using Session = StageGenerateSession;

  // Goes in pairs with s_neighborDir: the same index means the same neighbour, so both must keep
  // one order. Index 2 is (0, 1) and Up, because y grows upwards.
  static inline const List<Vector2Int> s_neighborOffset{{-1, 0}, {1, 0}, {0, 1}, {0, -1}};
  static inline const List<WorldGenAxisDirection> s_neighborDir{WorldGenAxisDirection::Left, WorldGenAxisDirection::Right,
                                                                WorldGenAxisDirection::Up, WorldGenAxisDirection::Down};
  static constexpr int32_t HallGenTryCount = 20;
  static constexpr bool StripesInCeiling = false;

  static int32_t cellTypeToConnectCost(StageCellType type);  // -1: no way through
  // Not the opposite of IsWall: an undefined cell is neither open nor wall, so one test can't
  // stand in for the other.
  static bool IsOpenSpace(StageCellType type) { return type == StageCellType::GatePath || type == StageCellType::Space; }
  static bool IsWall(StageCellType type) { return type == StageCellType::Wall || type == StageCellType::FixWall; }
  static Color CellTypeToColor(StageCellType type);
  static void logicalCellToBoundaryCollisionField(const StageCellField& srcField, Field2D<int32_t>& boundaryColField);
  // Needs a StageField with cells; with a size of 0 the allocation throws. A field of 12 x 10
  // gives one of 24 x 20.
  static void GenerateBoundaryField(Session& session) {
    logicalCellToBoundaryCollisionField(session.StageField, session.BoundaryCollisionField);
  }
  // Sets all three outputs whatever the type and direction are, so callers needn't initialise
  // them.
  static void GetModelInstanceRotationAndScale_Default(::StageGenBoundsModelType, WorldGenAxisDirection, float& rotation,
                                                       bool& flipX, bool& flipY) {
    rotation = 0;
    flipX = flipY = false;
  }

  // The empty steps leave the session as it is, so data that was filled in by hand survives a call
  // to them.
  static void GenerateField(Session&) {}
  static void generateOutwallOnField(StageCellField&) {}
  static void generateGatePathAndWall(Session&, const List<WorldGenRoomPathGate>&) {}
  HIDDEN static void generateHalls(Session&, const List<BoundaryInnerRegion>&, std::minstd_rand&) {}
  HIDDEN static void generateConnectKeyPoints(Session&, std::minstd_rand&) {}
  static void generateConnectByStartEnd(StageCellField&, Vector2Int, Vector2Int) {}
  HIDDEN static void generateFillUndefinedCells(Session&, std::minstd_rand&) {}
  static void fixHolesAndIslands(Session&) {}
  HIDDEN static void generateLiftCellRegions(Session&, std::minstd_rand&) {}
  static void markArrivabilityField(Session&) {}
  HIDDEN static void pathfindInFieldAndLiftCalc(Session&, std::minstd_rand&) {}
  // The result must be checked before the place is used: (0, 0) is written along with false, and
  // that is also a valid cell.
  static bool pathfindInFieldForFirstStandableCell(Session&, Vector2Int& standablePos) {
    standablePos = {};
    return false;
  }
  static List<std::pair<Vector2Int, int32_t>> pathfindInFieldForFirstStandableCell_GetAdvancePoses(ArrivabilityField&,
                                                                                                   Vector2Int) {
    return {};
  }
  static void fillLiftCells(Session&, Vector2Int, Vector2Int) {}
  static void generateLiftRegionsFromArrivField(Session&) {}
  static void finalAdjustHalls(Session&) {}
  static void finalAdjustOneHall(Session&, const StageHalls&) {}
  static void GenerateBoundaryCollider(Session&) {}
  static void fillBoundaryBlockerWithAirwall(Session&) {}
  static void fillInnerBoundaryBlockerWithAirwall(Session&) {}
  HIDDEN static void BoundaryCollisionFieldToBoundaryModelField(const Field2D<int32_t>&, BoundaryModelField&) {}
  static void GenerateDecorationStripes(Session&) {}
  // An empty optional means no stripe, which differs from a stripe without segments.
  static std::optional<DecorateStripe> generateOneStripeByStartPos(Session&, Vector2Int) { return {}; }
  static std::optional<DecorateStripeSegment> boundaryCellToSegment(Session&, Vector2Int) { return {}; }
  static bool stripeTryGrowStepFromBegin(Session&, DecorateStripe&) { return false; }
  static bool stripeTryGrowStepFromEnd(Session&, DecorateStripe&) { return false; }
  static void GenerateDecorationGroundGlows(Session&) {}
  static void CalcBoundaryModelsInstantiatePlaces(Session&) {}
  static void calcBoundaryModelsInstantiatePlaces_BaseLayer(Session&) {}
  static void calcBoundaryModelsInstantiatePlaces_UpperLayer(Session&) {}
  static void calcBoundaryModelsInstantiatePlaces_UpperLayer_PikeTipAndBar(Session&) {}
  static void calcBoundaryModelsInstantiatePlaces_UpperLayer_PikeBarOnly(Session&) {}
  static void calcBoundaryModel_addPikeTipOrBar(Session&, Vector2Int) {}
  static void calcBoundaryModel_addPikeBase(Session&, Vector2Int, WorldGenAxisDirection) {}
  HIDDEN static StageGenBoundsModelConfRow tryFillBaseModelInOneBoundaryCell(BoundaryModelField&,
                                                                             const StageBoundaryGenModelConfigPoolGroup&,
                                                                             Vector2Int, std::minstd_rand&) {
    return {};
  }
  static void GenerateMapCellData(int32_t, int32_t, Ptr<MapLogicalRoot>) {}
  static List<MapObjectData> generateObjsData(Ptr<MapCellData>, Ptr<MapLogicalRoot>);
};

}  // namespace zarn

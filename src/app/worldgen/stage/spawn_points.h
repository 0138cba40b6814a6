#pragma once

#include <cstdint>

#include "app/worldgen/world_gen_define.h"
#include "engine/core/flags.h"
#include "engine/core/list.h"
#include "engine/scene/component.h"
#include "fixed/rect_fp.h"

namespace zarn {

class StageSpawnPointsMask;

enum class StageGenSpawnPointFlags : int32_t {
  None = 0,
  Ground = 1,
  Platform = 2,
  PlatformHigh = 4,
  ShortRun = 8,
  LongRun = 16,  // how far one can walk
  Spot = 32,                   // the floor ends near it
  Corner = 64,                 // a wall is near
  NoTrap = 128,
  NoStuff = 256,
};
FLAGS(StageGenSpawnPointFlags)

// Where a monster may stand, and what that place is like.
struct StageGenSpawnPointData {
  Fp2 Pos;
  StageGenSpawnPointFlags Flags = StageGenSpawnPointFlags::None;
};

struct StageGenStripeCell {
  Vector2 Pos;
  StageGenSpawnPointFlags Flags = StageGenSpawnPointFlags::None;
};

// The places of a stage, with its logic.
class StageSpawnPointsCache : public Component {
 public:
  List<StageGenSpawnPointData> SpawnPoints;  // in the world
  StageGenSpawnPointFlags DebugDrawSpawnPointFlags = StageGenSpawnPointFlags::None;

  void GenSpawnPoints(Ptr<GameObject>, Ptr<GameObject>) {}
};

struct SpawnPointsGenParams {
  Fp LongRunDistance = 7, PlatformHighDistance = 5;
  Fp CornerDistance = Fp(3) + Fp::Point1 + Fp::Point5;
  Fp SpotPointOffsetX = Fp(1) + Fp::Point1 + Fp::Point5, SpotPointCheckDepth = 1;

  PROPERTY Fp PointInterval() const { return WorldGenDefine::WorldCellSizeFp / 3; }
};

// How far actors stand above the ground, and what height they step up.
struct SpawnPointSteps {
  Fp GroundMargin = Fp::Point05, StepUpHeight = Fp::Point3;
};

struct StageSpawnPointsGenUtils {
  static constexpr Fp SPAWNPOINT_BASIC_WIDTH = 1;
  static constexpr Fp SPAWNPOINT_BASIC_YMIN = Fp::FastAdd(Fp::Point5, Fp::Point4);
  static constexpr Fp SPAWNPOINT_BASIC_YMAX = Fp::FastAdd(Fp::FastAdd(1, Fp::Point4), Fp::Point4);

  // Adds what the colliders of the stage and the other points say about this one.
  static void analyseSpawnPoint(const SpawnPointsGenParams& genParams, const List<StageGenSpawnPointData>& existingPts,
                                StageGenSpawnPointData& spawnPt, const SpawnPointSteps& steps = {});
  static List<StageGenSpawnPointData> GenerateSpawnPoints(const RectFp&, const SpawnPointsGenParams&,
                                                          const List<Ptr<StageSpawnPointsMask>>&) {
    return {};
  }
};

}  // namespace zarn

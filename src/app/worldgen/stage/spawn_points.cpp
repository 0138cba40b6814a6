/*
 * Raycasts against the stage's colliders, and the points around a place, decide which flags a
 * spawn point gets. analyseSpawnPoint asks Hits what lies below and beside the place, RunLength
 * how far the points go on to the left and right, and IsBesideEdge where the floor ends. Flags are
 * added with | and none is cleared, so earlier ones stay. The list of points must be complete
 * beforehand, as the run is measured on it.
 */
#include "app/worldgen/stage/spawn_points.h"

#include <algorithm>

#include "math/physics/physics_utility.h"

namespace zarn {
namespace {

using Points = List<StageGenSpawnPointData>;
using enum StageGenSpawnPointFlags;

constexpr int32_t solid = 1 << static_cast<int>(LayerHelper::ObjectLayer::Solid);
constexpr int32_t passable = 1 << static_cast<int>(LayerHelper::ObjectLayer::Passable);
const Fp2 down(0, -1), left(-1, 0), right(1, 0);

bool Hits(Fp2 origin, Fp2 direction, Fp distance, int32_t layers) {
  return static_cast<bool>(PhysicsUtility::Raycast(origin, direction, distance, layers));
}

// How far the neighbours on one side follow each other without a gap. The nearest is the point itself.
Fp RunLength(const Points& points, const RectFp& region, Fp from, int side, Fp interval, Fp tolerance) {
  std::vector<Fp> distances;
  for (const StageGenSpawnPointData& point : points) {
    if (region.Contains(point.Pos)) distances.push_back((point.Pos.x - from) * side);
  }
  std::ranges::sort(distances);
  Fp run = 0;
  // Index 0 is skipped as the point itself, so that must be in the list. Neighbour i may lie at
  // most i intervals away, plus the tolerance: with interval 1 and tolerance 0.1, distances 0, 1,
  // 2, 4 give a run of 2, since 4 is more than 3.1.
  for (size_t i = 1; i < distances.size(); ++i) {
    const Fp expected = interval * static_cast<int>(i);
    if (distances[i] > expected + tolerance) break;
    run = expected;
  }
  return run;
}

// Whether the floor ends on this side, and no wall stands in front of that.
bool IsBesideEdge(Fp2 place, Fp2 side, const SpawnPointsGenParams& params) {
  // The wall is tested first: the place beside would lie in or behind it, and a missing floor
  // there is no edge one can reach.
  if (Hits(place, side, params.SpotPointOffsetX, solid)) return false;
  const Fp2 beside(place.x + side.x * params.SpotPointOffsetX, place.y);
  return !Hits(beside, down, params.SpotPointCheckDepth, solid | passable);
}

}  // namespace

void StageSpawnPointsGenUtils::analyseSpawnPoint(const SpawnPointsGenParams& genParams, const Points& existingPts,
                                                 StageGenSpawnPointData& spawnPt, const SpawnPointSteps& steps) {
  const Fp2 place = spawnPt.Pos;
  const Fp tolerance = steps.GroundMargin * 2, reach = genParams.LongRunDistance, interval = genParams.PointInterval();
  // With the default margin of 0.05 the floor must be within 0.1. Without solid there the place
  // counts as a platform.
  if (Hits(place, down, tolerance, solid)) {
    spawnPt.Flags |= Ground;
  } else {
    spawnPt.Flags |= Platform;
    if (!Hits(place, down, genParams.PlatformHighDistance, solid)) spawnPt.Flags |= PlatformHigh;
  }

  // The extra 0.2 carries the left strip past the place, so that the point itself is found in both
  // strips.
  const Fp2 size(reach + Fp::Point2, steps.StepUpHeight * 2);
  const Fp bottom = place.y - steps.StepUpHeight;
  // Both sides count together, so neither has to reach the long distance alone.
  const Fp run = RunLength(existingPts, RectFp({place.x - reach, bottom}, size), place.x, -1, interval, tolerance) +
                 RunLength(existingPts, RectFp({place.x, bottom}, size), place.x, 1, interval, tolerance);
  spawnPt.Flags |= run >= reach ? LongRun : ShortRun;

  const bool wallLeft = Hits(place, left, genParams.CornerDistance, solid);
  const bool wallRight = Hits(place, right, genParams.CornerDistance, solid);
  if (wallLeft || wallRight) spawnPt.Flags |= Corner;
  if (IsBesideEdge(place, left, genParams) || IsBesideEdge(place, right, genParams)) spawnPt.Flags |= Spot;
}

}  // namespace zarn

/*
 * Describes what space a fragment occupies and where it can join others, along with helpers to
 * make instances and judge surfaces. Places are stored relative to the fragment, with a direction
 * that yields the normal and tangent of the surface. RectToGlobal brings a local rectangle, such
 * as that of a core region, into the world.
 */
#pragma once

#include <cstdint>

#include "app/worldgen/world_gen_define.h"
#include "engine/core/flags.h"
#include "engine/core/list.h"
#include "engine/gfx/color.h"
#include "engine/scene/game_object.h"
#include "math/physics/raycast_hit2d_warp.h"

namespace zarn {

// Stages can be put together from fragments: templates that tell where they may stand, and what may grow on them.
struct StageSectorGenDefine {
  static constexpr const char* FragmentDir = "GamePlay/Map/Element/Prefab/StageGenFragment";
  static constexpr float CellSize = 0.5f;
  static constexpr int32_t RandFragmentTryCount = 5, RandPosTryCount = 20;
  PROPERTY static float HalfCellSize() { return CellSize / 2; }
};

enum class StageGenFragmentGrowDirection : int32_t { Ground = 0, Space = 1, Wall = 2, Ceiling = 3 };

// Single bits, so that one surface can have several of these at once.
enum class GrowSurfaceFlag : int32_t { None = 0, Platform = 1, Solid = 2, Ground = 4 };
FLAGS(GrowSurfaceFlag)

class StageSectorGenFragment : public Component {
 public:
  struct CoreRegion {  // what it occupies
    Vector2 CoreOffset, CoreExtent{1, 1};
    bool CanPlaceOutside = false;
    List<int32_t> Layers;

    // CoreExtent is half the size: offset (0, 0) with extent (1, 1) gives a square from -1 to 1.
    PROPERTY Rect LocalRect() const { return {CoreOffset - CoreExtent, CoreExtent * 2}; }
  };
  struct GrowPlace {
    Vector2 Offset;
    WorldGenAxisDirection GrowDir = WorldGenAxisDirection::Up;
    float AttachSurfaceExtent = 1;

    PROPERTY Vector2 Normal() const { return WorldGenDefine::AxisDir2Vector(GrowDir); }
    // The normal turned clockwise by a quarter: for (0, 1) this is (1, 0).
    PROPERTY Vector2 Tangent() const { return {Normal().y, -Normal().x}; }
    PROPERTY int32_t AttachSurfaceExtentInCells() const;
  };
  struct SelfGrowStanding : GrowPlace {  // where standing pieces grow
    GrowSurfaceFlag Flags = GrowSurfaceFlag::Platform | GrowSurfaceFlag::Solid | GrowSurfaceFlag::Ground;
    Vector2 RandomOffsetExtent;
  };
  struct GrowSoil : GrowPlace {  // where others attach themselves
    GrowSurfaceFlag Flags = GrowSurfaceFlag::Platform;
  };
  struct StickyPoint {
    Vector2 Offset;
    WorldGenAxisDirection Dir = WorldGenAxisDirection::Up;
  };

  List<CoreRegion> CoreRegions;
  List<SelfGrowStanding> SelfGrowRegions;
  List<GrowSoil> GrowSoils;

  // Shifts by the position alone, so a rotation or scale of the fragment has no effect on the
  // result.
  Rect RectToGlobal(Rect local) const { return {local.min() + transform().position().XY(), local.size()}; }
};

struct StageSectorGenUtil {
  static Ptr<GameObject> InstantiateFromFragPrefab(Ptr<GameObject> prefab, Ptr<Transform> parent);
  // Not from inside a wall, and not of a fragment.
  static bool isValidWallOrGroundHit(const RaycastHit2DWarp& hit);
  static Color SurfaceFlagToColor(GrowSurfaceFlag flag);
};

}  // namespace zarn

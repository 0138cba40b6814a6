#pragma once

#include <span>
#include <string>

#include "engine/core/list.h"
#include "engine/core/ordered_map.h"
#include "engine/physics2d/physics2d.h"
#include "fixed/delta_time_and_scale.h"
#include "fixed/rect_fp.h"
#include "math/curves/collider_animator_fp.h"
#include "math/grid/stage_collide_grid_runtime_world.h"
#include "math/physics/b2_collider2d.h"
#include "math/physics/layer_helper.h"
#include "math/physics/physics_hooks.h"
#include "math/physics/raycast_hit2d_warp.h"

namespace zarn {

// Which parts of a stage are online trigger regions.
enum class PVPTRType : int32_t { NONE = 0, GRASS = 1, CS = 2, TS = 3, MAX = 4 };

// The invisible walls that keep players inside the playable area.
class AirWall : public Component {
 public:
  Ptr<BoxCollider2D> Left, Right;
  bool SelfPlayerCollisionVFXEnable = false;
  bool WallVFXLeftEnable = false, WallVFXRightEnable = false;
  Fp WallVFX2WallDistance = Fp(3) / 2;
};

// All questions of battle code about what stands where. Which physics answers is the scene's matter:
//
//   type  stage                               attacks and what they hit    scenes
//   0     the engine's, in floats             the engine's                 offline battles, and all others
//   1     fixed-point world; box casts as 0   fixed-point world            none
//   2     fixed-point world                   fixed-point world            co-operative online battles
//   3     a grid of cells                     fixed-point world            the online arena
//
// Angles are in degrees and directions have length 1. A layer mask has the bit of each layer to look at. Queries
// into a span take as many as fit and return how many that are.
class PhysicsUtility {
 public:
  static inline int32_t PhysicsType = 0;
  HIDDEN static inline CorvexPhysics::B2Physics2D B2Physics2D;
  PROPERTY static CorvexPhysics::ScriptPhysics& ScriptWorld() NAMED("B2Physics2D");  // the same, for scripts
  static inline Ref<StageCollideGridRuntimeWorld> CollideGridWorld;  // of type 3
  static inline bool DrawDebugBox = false;

  // `defaultPhysics` asks the engine in any scene.
  static RaycastHit2DWarp Raycast(Fp2 origin, Fp2 direction, Fp distance, int32_t layerMask, bool defaultPhysics = false);
  static RaycastHit2DWarp BoxCast(Fp2 origin, Fp2 size, Fp angle, Fp2 direction, Fp distance, int32_t layerMask,
                                  bool defaultPhysics = false);
  // Scripts pass a list, and get it back filled behind the number.
  HIDDEN static int32_t RaycastNonAlloc(Fp2 origin, Fp2 direction, std::span<RaycastHit2DWarp> results, Fp distance,
                                        int32_t layerMask);
  HIDDEN static int32_t BoxCastNonAlloc(Fp2 origin, Fp2 size, Fp angle, Fp2 direction, std::span<RaycastHit2DWarp> results,
                                        Fp distance, int32_t layerMask);
  static int32_t RaycastNonAlloc(Fp2 origin, Fp2 direction, List<RaycastHit2DWarp>& results, Fp distance,
                                 int32_t layerMask) {
    return RaycastNonAlloc(origin, direction, std::span(results), distance, layerMask);
  }
  static int32_t BoxCastNonAlloc(Fp2 origin, Fp2 size, Fp angle, Fp2 direction, List<RaycastHit2DWarp>& results, Fp distance,
                                 int32_t layerMask) {
    return BoxCastNonAlloc(origin, size, angle, direction, std::span(results), distance, layerMask);
  }
  // For boxes of actors, which no grid holds.
  HIDDEN static int32_t RaycastBehitBox(Fp2 origin, Fp2 direction, std::span<RaycastHit2DWarp> results, Fp distance,
                                        int32_t layerMask);
  static int32_t RaycastBehitBox(Fp2 origin, Fp2 direction, List<RaycastHit2DWarp>& results, Fp distance,
                                 int32_t layerMask) {
    return RaycastBehitBox(origin, direction, std::span(results), distance, layerMask);
  }

  static Ptr<Component> OverlapPoint(Fp2 point, int32_t layerMask);
  static bool OverlapBox(Fp2 point, Fp2 size, Fp angle, int32_t layerMask);
  HIDDEN static int32_t OverlapBoxNonAlloc(Fp2 point, Fp2 size, Fp angle, std::span<Ptr<Component>> results,
                                           int32_t layerMask);
  static int32_t OverlapBoxNonAlloc(Fp2 point, Fp2 size, Fp angle, List<Ptr<Component>>& results, int32_t layerMask) {
    return OverlapBoxNonAlloc(point, size, angle, std::span(results), layerMask);
  }
  // Whether the box stands in something that it can be pushed out of, and where it would stand then.
  static bool OverlapBoxAndResolve(Fp2 point, Fp2 size, Fp angle, int32_t layerMask, BoxOverlapResolve& resolve);

  // These always ask the engine.
  HIDDEN static int32_t OverlapCircleNonAlloc(Fp2 point, Fp radius, std::span<Ptr<Collider2D>> results, int32_t layerMask);
  HIDDEN static int32_t OverlapPointNonAlloc(Fp2 point, std::span<Ptr<Collider2D>> results, int32_t layerMask);
  static int32_t OverlapCircleNonAlloc(Fp2 point, Fp radius, List<Ptr<Collider2D>>& results, int32_t layerMask) {
    return OverlapCircleNonAlloc(point, radius, std::span(results), layerMask);
  }
  static int32_t OverlapPointNonAlloc(Fp2 point, List<Ptr<Collider2D>>& results, int32_t layerMask) {
    return OverlapPointNonAlloc(point, std::span(results), layerMask);
  }
  HIDDEN static int32_t Raycast(Vector2 origin, Vector2 direction, const ContactFilter2D& filter,
                                std::span<RaycastHit2DWarp> results, float distance);
  static int32_t Raycast(Vector2 origin, Vector2 direction, const ContactFilter2D& filter, List<RaycastHit2DWarp>& results,
                         float distance) {
    return Raycast(origin, direction, filter, std::span(results), distance);
  }
  static RaycastHit2DWarp Raycast(Vector2 origin, Vector2 direction, float distance, int32_t layerMask);
  static RaycastHit2D BoxCastForCamera(Vector2 origin, Vector2 size, float angle, Vector2 direction, float distance,
                                       int32_t layerMask);

  // Answers of each physics as the common one. They are null for null, and for a component that was destroyed.
  static RaycastHit2DWarp GetRaycastHit2DWarp(const RaycastHit2D& hit);
  HIDDEN static RaycastHit2DWarp GetRaycastHit2DWarp(const CorvexPhysics::B2RaycastHit2D& hit);
  static RaycastHit2DWarp GetRaycastHit2DWarp(const CollideGridRaycastHit2D& hit);
  static Ptr<Component> GetEngineCollider2D(uint32_t worldIdentify);

  // Numbers at the border to the engine: what has the wanted form already stays as it is.
  static float GetPhysicsFloatVal(float value) { return value; }
  static float GetPhysicsFloatVal(Fp value);
  static Vector2 GetPhysicsFloatVal(Fp2 value);
  static Fp GetPhysicsFpVal(float value) { return Fp(value); }
  static Fp2 GetPhysicsFpVal(float x, float y) { return {Fp(x), Fp(y)}; }
  static Fp GetPhysicsFpVal(Fp value) { return value; }
  static Fp2 GetPhysicsFpVal(Fp2 value) { return value; }

  // The random draws of online battles.
  static Fp RandomRangeForLog(Fp min, Fp max);
  static int32_t RandomRangeIntForLog(int32_t min, int32_t max);

  // ---- The collision world of a scene, which is built from the objects of its stages

  // Each scene begins with the one, and ends with the other.
  static void InitPhysics(int32_t type);
  static void UninitPhysics();

  // Place what stands below the two objects of a stage, or of a room at `root`.
  static void InitPhysicsWorldByModel(const GameObject& model, Fp2 root);
  static void InitPhysicsWorldByLogic(const GameObject& logic, Fp2 root);
  static void ClearPhysicsWorld();  // takes it all out again

  // Once in each battle frame: first moves what is animated; then, when all have moved, finds what touches.
  static void UpdatePhysicsWorld(DeltaTimeAndScale time);
  static void Simulate(Fp step);

  static void InitPhysicsAirWall(Ptr<AirWall> airWall);
  static void SetPhysicsAirWallActive(bool active);
  static void RefreshPhysicsAirWall(RectFp rect);

  static inline OrderedMap<std::string, PVPTRType> triggerConfigMap;  // by a part of the region's name
  static bool IsInTriggerConfigMap(const std::string& name);
  static void ActiveSceneObject(GameObject& object);  // and all that it stands below
  HIDDEN static void AddStageCollider(CorvexPhysics::Hybrid::B2Collider2D& collider, Fp2 position, Fp2 size, Fp angle,
                                      LayerHelper::ObjectLayer layer);

  // For authors: what in the objects of a stage is not as it should be goes into the log.
  static void CheckScenePvpMap(const GameObject& model);
  static void CheckScenePveMap(const GameObject& model);
  static void CheckLogicPvpMap(const GameObject& logic);
  static void CheckLogicPveMap(const GameObject& logic);

 private:
  static int32_t RaycastActors(Fp2 origin, Fp2 direction, std::span<RaycastHit2DWarp> results, Fp distance,
                               int32_t layerMask);
};

}  // namespace zarn

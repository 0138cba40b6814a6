/*
 * Builds the collision world of a stage, moves its animated parts and takes it down again.
 * InitPhysics comes first, because later calls branch on the PhysicsType it stores: type 0 leaves
 * collisions to the engine, types 1 and 2 place colliders in B2Physics2D, and type 3 copies cells
 * into a grid. What a stage places is listed in `placed`, which UpdatePhysicsWorld walks to follow
 * the animators and ClearPhysicsWorld empties. The model of a stage goes in before its logic,
 * whose call adds all colliders anew and runs the first simulation.
 */
#include <cmath>
#include <vector>

#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/scene/game_object.h"
#include "fixed/fp_math.h"
#include "math/physics/merged_wall_colliders.h"
#include "math/physics/physics_utility.h"
#include "math/physics/stage_markers.h"
#include "math/physics/transform_fixed.h"

// The collision world from the start of a scene to its end.
namespace zarn {

using CorvexPhysics::Hybrid::B2BoxCollider2D;
using ObjectLayer = LayerHelper::ObjectLayer;

namespace {

constexpr int actorCollide = 6;  // the layer that stage colliders meet
constexpr std::string_view wallCollidersName = "WallColliders";
constexpr Fp2 airWallSize{20, 200};
constexpr Fp airWallHeight = 5;  // of its centre

// What was placed for a stage: a collider or a trigger region, and what animates it, if anything.
struct SyncPhysicsData {
  Ptr<B2BoxCollider2D> collider;
  Ptr<Component> region;
  Ptr<ColliderAnimatorFpComponent> animator;
  ColliderTransformChanges pose;  // the last one that it took over
  Fp angle;                       // that it was placed with
};
std::vector<SyncPhysicsData> placed;
Ptr<B2BoxCollider2D> airWallLeft, airWallRight;

void Warn(const std::string& message) { Log(LogLevel::Warning, "Physics", message); }

ObjectLayer LayerOf(const Component& component) { return static_cast<ObjectLayer>(component.gameObject().layer); }

// Runs before anything is placed, because PlaceCollider switches off what is inactive at that
// moment. Inactive colliders without an animator are only reported.
void WakeAnimated(const GameObject& stage) {
  for (const Ptr<BoxCollider2D>& collider : stage.GetComponentsInChildren<BoxCollider2D>(true)) {
    if (collider->isActiveAndEnabled()) continue;
    const bool isAnimated = static_cast<bool>(collider->GetComponent<ColliderAnimatorFpComponent>());
    Warn((isAnimated ? "可能会导致不一致" : "") + std::string("------------节点未激活---------------") + collider->name());
    if (isAnimated) PhysicsUtility::ActiveSceneObject(collider->gameObject());
  }
}

// Whether a merged wall stands for it.
bool IsMerged(const BoxCollider2D& collider, const Ptr<MergedWallColliders>& walls) {
  // Without merged walls the single boxes must be placed themselves; with them, placing both would
  // put two colliders in one spot.
  if (!walls) return false;
  const Ptr<Transform> parent = collider.transform().parent();
  return (parent && parent->name() == wallCollidersName) || &collider.gameObject() == &walls->gameObject();
}

// A mirrored object has a negative scale: a box 2 wide scaled by -1.5 gives -3, which goes into
// the world as 3.
Fp Positive(Fp size, const std::string& name) {
  if (size >= Fp()) return size;
  Warn(name + " 负数? " + size.ToString());
  return MathFp::abs(size);
}

// Takes over what the animation has changed. The rest may have been changed by others: what a level has hidden stays so.
void FollowAnimation(SyncPhysicsData& data) {
  // Storing the new pose while fetching the old one makes each difference count once.
  const ColliderTransformChanges pose = data.animator->CurTransformChanges(), last = std::exchange(data.pose, pose);
  const bool isSwitched = pose.isActive != last.isActive;
  const bool isMoved = pose.translation != last.translation || pose.rotationDegree != last.rotationDegree;
  if (data.collider) {
    if (isSwitched) data.collider->SetEnabled(pose.isActive);
    // The offset turns about the pivot only by what has been added since placing: placed at 30
    // degrees and now at 120, it turns by 90, so (2, 0) becomes (0, 2). The collider itself gets
    // the full 120.
    const Corvex::Rotation turn((pose.rotationDegree - data.angle) * Fp::PiOver180);
    if (isMoved) data.collider->SetB2Transform(pose.translation + turn * data.collider->offset(), pose.rotationDegree);
  } else if (data.region) {
    if (isSwitched) Cast<IAnimatedRegion>(data.region)->LogicActive() = pose.isActive;
    if (!isMoved) return;
    if (const auto place = data.region->GetComponent<TransformFixed>())
      place->globalPos = {pose.translation, place->globalPos.z};
    else Warn("run here?");
  }
}

// It was placed as `data.pose` tells, which the animation may want otherwise from the start.
void StartAnimation(const SyncPhysicsData& data) {
  // The entry goes into the list first, so that FollowAnimation records the pose there and not in
  // the caller's copy.
  placed.push_back(data);
  data.animator->ManualStart();
  FollowAnimation(placed.back());
}

void PlaceCollider(const BoxCollider2D& collider, Fp2 root) {
  const auto place = collider.GetComponent<TransformFixed>();
  const auto box = collider.GetComponent<B2BoxCollider2D>();
  if (!place || !box) return Warn("No Fp Component " + collider.name());
  const Fp2 size = box->size() * place->globalScale.xy();
  PhysicsUtility::AddStageCollider(*box, root + place->globalPos.xy(),
                                   {Positive(size.x, collider.name()), Positive(size.y, collider.name())},
                                   place->globalRot.z, LayerOf(collider));
  // An inactive collider joins the world all the same and is then switched off, so an animator can
  // enable it later.
  if (!collider.isActiveAndEnabled()) box->SetEnabled(false);
  const auto animator = collider.GetComponent<ColliderAnimatorFpComponent>();
  const Fp angle = place->globalRot.z;
  // The enabled state is read after any switching off, so a first pose that differs from it counts
  // as a switch.
  if (animator) StartAnimation({box, nullptr, animator, {place->globalPos.xy(), angle, box->GetEnabled()}, angle});
  else placed.push_back({.collider = box});
}

void PlaceRegion(Component& region) {
  if (LayerOf(region) != ObjectLayer::Default && LayerOf(region) != ObjectLayer::SceneTriggerZone) {
    return Warn(Format("unknown trigger layer : {0}", region.gameObject().layer));
  }
  const auto animator = region.GetComponent<ColliderAnimatorFpComponent>();
  if (!animator) return;
  const auto place = region.GetComponent<TransformFixed>();
  const bool isActive = Cast<IAnimatedRegion>(&region)->LogicActive();
  StartAnimation({nullptr, &region, animator, {place ? place->globalPos.xy() : Fp2(), {}, isActive}, {}});
}

// Places come in the order of the objects: it gives the colliders their identities, on which ties hang.
void PlaceStage(const GameObject& stage, Fp2 root) {
  FSP_TRACK(773, root);
  WakeAnimated(stage);
  const auto walls = stage.GetComponentInChildren<MergedWallColliders>(true);
  // Merged walls enter the list ahead of the single boxes, and ClearPhysicsWorld can then remove
  // them like the rest.
  if (walls) {
    walls->Initialize(root.x, root.y);
    for (const auto& wall : walls->b2Colliders) placed.push_back({.collider = wall});
  } else if (!stage.GetComponent<MapVisualRoot>() && !stage.GetComponent<MapLogicalRoot>()) {
    Warn(stage.name());
  }
  for (const Ptr<BoxCollider2D>& collider : stage.GetComponentsInChildren<BoxCollider2D>(true)) {
    if (IsMerged(*collider, walls)) continue;
    switch (LayerOf(*collider)) {
      case ObjectLayer::Solid:
      case ObjectLayer::Passable: PlaceCollider(*collider, root); break;
      case ObjectLayer::VirtualGroundPlane: break;
      default: Warn(Format("unknown collider layer : {0}", collider->gameObject().layer));
    }
  }
  for (const Ptr<IAnimatedRegion>& region : stage.GetComponentsInChildren<IAnimatedRegion>(true)) {
    PlaceRegion(*Cast<Component>(region));
  }
}

// Type 3 doesn't count: its stage is made of cells, so nothing is placed or animated for it.
bool HasPhysicsWorld() { return PhysicsUtility::PhysicsType == 1 || PhysicsUtility::PhysicsType == 2; }

// Placed at the origin for now; RefreshPhysicsAirWall moves it to the edge of the area. It stays
// out of `placed`, so ClearPhysicsWorld doesn't remove it.
void PlaceAirWall(Ptr<B2BoxCollider2D>& wall, const Ptr<BoxCollider2D>& collider) {
  wall = collider->gameObject().GetOrAddComponent<B2BoxCollider2D>();
  wall->SetSize(airWallSize);
  PhysicsUtility::AddStageCollider(*wall, {}, airWallSize, 0, ObjectLayer::AirWall);
}

}  // namespace

void PhysicsUtility::AddStageCollider(CorvexPhysics::Hybrid::B2Collider2D& collider, Fp2 position, Fp2 size, Fp angle,
                                      ObjectLayer layer) {
  // Layers are numbers, filters are bits: layer 6 becomes 1 << 6 = 64. A stage collider thus
  // belongs to the bit of its own layer and collides with bit 64 alone.
  collider.AddToWorld(B2Physics2D, position, size, angle, Corvex::Dynamics::BodyType::StaticBody,
                      1u << static_cast<int>(layer), 1u << actorCollide);
}

void PhysicsUtility::InitPhysics(int32_t type) {
  FSP_TRACK(759, type);
  PhysicsType = type;
  if (type == 0) return;
  Warn(Format("InitPhysics type = {0}", type));
  B2Physics2D.Initialize();
  placed.clear();
  airWallLeft = airWallRight = nullptr;
  if (physicsHooks.restartIds) physicsHooks.restartIds();
  triggerConfigMap = {{"EnterGrass", PVPTRType::GRASS}, {"CS", PVPTRType::CS}, {"TS", PVPTRType::TS}};
  if (type == 3) CollideGridWorld = MakeRef<StageCollideGridRuntimeWorld>();
}

void PhysicsUtility::UninitPhysics() {
  FSP_TRACK(760);
  Warn("UninitPhysics");
  placed.clear();
  airWallLeft = airWallRight = nullptr;
  if (physicsHooks.returnBoxes) physicsHooks.returnBoxes();
  B2Physics2D.Dispose();
}

void PhysicsUtility::InitPhysicsWorldByModel(const GameObject& model, Fp2 root) {
  FSP_TRACK(763, root);
  if (HasPhysicsWorld()) PlaceStage(model, root);
}

void PhysicsUtility::InitPhysicsWorldByLogic(const GameObject& logic, Fp2 root) {
  FSP_TRACK(764, root);
  if (PhysicsType == 0) return;
  if (HasPhysicsWorld()) {
    PlaceStage(logic, root);
    B2Physics2D.AddAllAnew();  // as on a device that has entered no other stage before
  } else if (const auto data = logic.GetComponent<StageCollideGridData>()) {
    // Rounding comes before the cast, so a root 2.9 cells along lands on cell 3, not 2.
    const auto cellAt = [](Fp pos) { return static_cast<int32_t>(MathFp::round(StageCollideGridDef::GridsPerUnit * pos)); };
    CollideGridWorld->BlitContent(cellAt(root.x), cellAt(root.y), data->m_Content);
  }
  Simulate(0);  // finds what touches from the start
}

void PhysicsUtility::ClearPhysicsWorld() {
  FSP_TRACK(765);
  if (PhysicsType == 0) return;
  Warn("ClearPhysicsWorld");
  // The list is emptied before the loop, and the world itself stays initialised, ready for another
  // stage. Regions have no collider to remove.
  for (const SyncPhysicsData& data : std::exchange(placed, {})) {
    if (data.collider) data.collider->RemoveFromWorld();
  }
}

void PhysicsUtility::UpdatePhysicsWorld(DeltaTimeAndScale time) {
  FSP_TRACK(766);
  if (!HasPhysicsWorld()) return;
  // By reference, because FollowAnimation writes the pose back; with a copy each update would
  // compare against the starting pose.
  for (SyncPhysicsData& data : placed) {
    if (!data.animator) continue;
    data.animator->ManualUpdate(time);
    FollowAnimation(data);
  }
}

void PhysicsUtility::Simulate(Fp step) {
  FSP_TRACK(777, step);
  if (PhysicsType == 0) Physics2D::Simulate(static_cast<float>(step));
  else B2Physics2D.Simulate(step);
}

void PhysicsUtility::InitPhysicsAirWall(Ptr<AirWall> airWall) {
  FSP_TRACK(774, airWall && airWall->SelfPlayerCollisionVFXEnable, airWall && airWall->WallVFXLeftEnable,
            airWall && airWall->WallVFXRightEnable, airWall ? airWall->WallVFX2WallDistance : Fp());
  if (PhysicsType == 0) return;
  // From here on `airWall` must not be null; the trace above and type 0 tolerate it.
  PlaceAirWall(airWallLeft, airWall->Left);
  PlaceAirWall(airWallRight, airWall->Right);
  SetPhysicsAirWallActive(false);
}

void PhysicsUtility::SetPhysicsAirWallActive(bool active) {
  FSP_TRACK(776, active);
  if (PhysicsType == 0 || !airWallLeft || !airWallRight) return;
  airWallLeft->SetEnabled(active);
  airWallRight->SetEnabled(active);
}

void PhysicsUtility::RefreshPhysicsAirWall(RectFp rect) {
  FSP_TRACK(775);
  if (PhysicsType == 0 || !airWallLeft || !airWallRight) return;
  SetPhysicsAirWallActive(true);
  // Half the thickness keeps the inner faces on the edges of the area: with xMin -8 and width 16
  // the centres go to -18 and 18, so the walls end at -8 and 8.
  const Fp half = airWallSize.x / 2;
  airWallLeft->SetB2Transform({rect.xMin() - half, airWallHeight}, 0);
  airWallRight->SetB2Transform({rect.xMin() + rect.width() + half, airWallHeight}, 0);
}

bool PhysicsUtility::IsInTriggerConfigMap(const std::string& name) {
  FSP_TRACK(767);
  for (const auto& [part, type] : triggerConfigMap) {
    // A part anywhere in the name is enough, in the same case: "EnterGrass_2" matches,
    // "entergrass" doesn't.
    if (name.find(part) != std::string::npos) return true;
  }
  return false;
}

void PhysicsUtility::ActiveSceneObject(GameObject& object) {
  FSP_TRACK(769);
  object.SetActive(true);
  // Climbs to the root, because an object under an inactive parent stays inactive in the scene.
  if (const Ptr<Transform> parent = object.transform().parent()) ActiveSceneObject(parent->gameObject());
}

}  // namespace zarn

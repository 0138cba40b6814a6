/*
 * Gives the objects of a stage fixed-point twins of their float components, so that online battles
 * can calculate with them. AddFixedTwins walks the stage by kind of component, and the helpers
 * copy the values, mostly rounded to thousandths. Places come before poses and ways, since those
 * read the TransformFixed that AddPlace creates. Helpers that add a component skip an object that
 * already has it. The twins are snapshots: later changes to the float side do not reach them.
 */
#include "app/battle/map/fixed_twins.h"

#include <cmath>

#include "app/battle/map/battle_time_animation.h"
#include "app/battle/map/fixed_mirrors.h"
#include "app/battle/map/follow.h"
#include "app/battle/map/map_element.h"
#include "app/battle/map/scene_carry_platform.h"
#include "app/battle/map/stage_places.h"
#include "app/battle/player/scene/scene_destructable_actor.h"
#include "app/battle/spawn/spawn_regions.h"
#include "engine/physics2d/collider2d.h"
#include "math/curves/collider_animator_fp.h"
#include "math/physics/b2_collider2d.h"

namespace zarn {

namespace {

// Rounds to the nearest thousandth, so 1.2346 becomes 1235 / 1000 = 1.235. Going through a whole
// number makes floats that differ only slightly end, as a rule, in the same fixed value. The
// int32_t limits x to about two million either way.
Fp CutToThousandths(float x) { return Fp(static_cast<int32_t>(std::lround(x * 1000.0f))) / Fp(1000); }
Fp2 CutToThousandths(Vector2 v) { return {CutToThousandths(v.x), CutToThousandths(v.y)}; }
Fp3 CutToThousandths(Vector3 v) { return {CutToThousandths(v.x), CutToThousandths(v.y), CutToThousandths(v.z)}; }

void AddPlace(const Component& element) {
  // A place that is already there is kept, not refreshed.
  if (element.GetComponent<TransformFixed>()) return;
  const Transform& transform = element.transform();
  const auto place = element.gameObject().AddComponent<TransformFixed>();
  place->localPos = CutToThousandths(transform.localPosition());
  place->localRot = CutToThousandths(transform.localEulerAngles());
  place->localScale = CutToThousandths(transform.localScale());
  place->globalPos = CutToThousandths(transform.position());
  place->globalRot = CutToThousandths(transform.eulerAngles());
  place->globalScale = CutToThousandths(transform.lossyScale());
}

void AddCollider(const BoxCollider2D& collider) {
  using CorvexPhysics::Hybrid::B2BoxCollider2D;
  // An object gets one twin, so of several box colliders on it only the first counts.
  if (collider.GetComponent<B2BoxCollider2D>()) return;
  const auto twin = collider.gameObject().AddComponent<B2BoxCollider2D>();
  twin->SetSize(CutToThousandths(collider.size()));
  // The world adds it as it is, where the engine scales and turns it.
  twin->SetOffset(CutToThousandths(collider.transform().TransformVector(collider.offset())).xy());
}

// Where an animated piece is until its first clip.
void AddPose(ColliderAnimatorFpComponent& animator, const Transform& stage) {
  const auto place = animator.GetComponent<TransformFixed>();
  if (!place) return;
  // Climbs from the piece towards the stage and halts at the first inactive object. Arriving at
  // the stage therefore means that everything below it is active, which becomes the last value of
  // the pose. The piece must lie at or below the stage, or the climb would run past the root.
  const Transform* part = &animator.transform();
  while (part != &stage && part->gameObject().activeSelf()) part = part->parent().Get();
  animator.cachedTransformChanges = {place->globalPos.xy(), place->globalRot.z,
                                     part == &stage};  // the stage itself may still be off
}

// Null when the element has one already.
template <class Twin> Ptr<Twin> AddSized(const MapElement& element) {
  // The twins of spawn regions derive from MapElementFixed, so this check finds them too. Callers
  // that get null stop there and do not fill a twin's lists twice.
  if (element.GetComponent<MapElementFixed>()) return {};
  const auto twin = element.gameObject().AddComponent<Twin>();
  twin->Width = CutToThousandths(element.Width());
  twin->Height = CutToThousandths(element.Height());
  return twin;
}

// The buffs keep their order; the whole-number fields are copied and only duration and strength
// are converted.
Ref<SpawnRegionMonsterItemFixed> TwinOf(const SpawnRegionMonsterItem& monster) {
  const auto twin = MakeRef<SpawnRegionMonsterItemFixed>();
  for (const BuffAddConfig& buff : monster.Buffs) {
    twin->Buffs.push_back({.Idx = buff.Idx,
                           .Duration = CutToThousandths(buff.Duration),
                           .Strength = CutToThousandths(buff.Strength),
                           .Stack = buff.Stack,
                           .ParamSet = buff.ParamSet});
  }
  return twin;
}

void AddSpawns(const SpawnRegion& region) {
  const auto twin = AddSized<SpawnRegionFixed>(region);
  if (!twin) return;
  twin->RandomWeight = CutToThousandths(region.RandomWeight);
  twin->PosOffset = CutToThousandths(region.PosOffset);
  // Every monster gets a twin, even without buffs, so the same index means the same monster in
  // both lists.
  for (const Ref<SpawnRegionMonsterItem>& monster : region.FixedSpawnList) twin->FixedSpawnList.push_back(TwinOf(*monster));
}

void AddScores(const SpawnRegionByPoolAndScore& region) {
  const auto twin = AddSized<SpawnRegionByPoolAndScoreFixed>(region);
  if (!twin) return;
  twin->ScoreRatioMin = CutToThousandths(region.ScoreRatioMin);
  twin->ScoreRatioMax = CutToThousandths(region.ScoreRatioMax);
}

void AddBreakable(const SceneDestructableActorPlacement& thing) {
  if (thing.GetComponent<SceneDestructableActorPlacementFixed>()) return;
  const auto twin = thing.gameObject().AddComponent<SceneDestructableActorPlacementFixed>();
  twin->HP = CutToThousandths(thing.HP);
  twin->ColliderSize = CutToThousandths(thing.ColliderSize);
  twin->ColliderOffset = CutToThousandths(thing.ColliderOffset);
  twin->EffectCD = CutToThousandths(thing.EffectCD);
  // The phases are paired by index as well, one twin for each.
  for (const Ref<SceneDestructableActorPhase>& phase : thing.PhaseList) {
    twin->PhaseList.push_back(MakeRef<SceneDestructableActorPhaseFixed>());
    twin->PhaseList.back()->Hp = CutToThousandths(phase->Hp);
  }
}

void AddFollower(const Follow& follower) {
  if (follower.GetComponent<FollowFixed>()) return;
  const auto twin = follower.gameObject().AddComponent<FollowFixed>();
  twin->PosOffset = CutToThousandths(follower.PosOffset);
  twin->RotOffset = CutToThousandths(follower.RotOffset);
  twin->SizeAdd = CutToThousandths(follower.SizeAdd);
}

// From places beside a part of the stage to places in the world.
Fp4x4 ToWorld(const Ptr<Transform>& parent) {
  // Without a parent, local places are world places already.
  if (!parent) return Fp4x4::identity;
  const auto column = [](Vector3 v, Fp w) {
    const Fp3 exact = CutToThousandths(v);
    return Fp4(exact.x, exact.y, exact.z, w);
  };
  // The first three columns are the parent's axes in the world, with its turn and scale; their 0
  // keeps the translation out of directions. The last is its position. For an unturned parent at x
  // 5 with scale 2, local x 1 becomes 1 * 2 + 5 = 7.
  Fp4x4 matrix;
  matrix.c0 = column(parent->TransformVector({1, 0, 0}), 0);
  matrix.c1 = column(parent->TransformVector({0, 1, 0}), 0);
  matrix.c2 = column(parent->TransformVector({0, 0, 1}), 0);
  matrix.c3 = column(parent->position(), 1);
  return matrix;
}

// Key values go straight into Fp here, without rounding to thousandths. Tangents, weights and wrap
// modes are taken along because they shape the curve between and beyond the keys.
AnimationCurveFp TwinOf(const AnimationCurve& curve) {
  AnimationCurveFp::KeyList keys;
  for (const Keyframe& key : curve.keys) {
    keys.emplace_back(Fp(key.time), Fp(key.value), Fp(key.inTangent), Fp(key.outTangent), Fp(key.inWeight),
                      Fp(key.outWeight));
    keys.back().m_WeightedMode = static_cast<int32_t>(key.weightedMode);
  }
  AnimationCurveFp twin(std::move(keys));
  twin.preWrapMode = curve.preWrapMode;
  twin.postWrapMode = curve.postWrapMode;
  return twin;
}

// What hangs on a moving part goes along.
void AddWay(TweenByBattleTime& tween) {
  // A duration other than zero marks a tween as done. Running through again would append every
  // child to childKeyMatrixMap a second time.
  if (tween.NewDefaultDurationFp != Fp::Zero) return;
  tween.NewDefaultDurationFp = CutToThousandths(tween.DefaultDuration);
  tween.Curve01Fp = TwinOf(tween.Curve01);
  for (TweenByBattleTime::NameAndPosition& place : tween.Positions) place.LocalPosFp = CutToThousandths(place.LocalPos);
  // Positions are relative to the tween's parent, so the parent's matrix is the one that leads to
  // the world.
  tween.localToGlobalMatrix = ToWorld(tween.transform().parent());
  // Only parts that have a TransformFixed by now are carried along, so the steps that run earlier
  // in AddFixedTwins decide which ones.
  for (const Ptr<TransformFixed>& place : tween.GetComponentsInChildren<TransformFixed>(true)) {
    const Ptr<Transform> part = &place->transform();
    // PlaceFixed moves the tween's own object separately.
    if (part == &tween.transform()) continue;
    Fp4x4 matrix = tween.localToGlobalMatrix;
    // The distance in the world is taken once and added to the translation, so the child keeps it
    // during the whole move. With no parent, a tween at (3, 0) and a child at (4, 1), the distance
    // is (1, 1); when the tween reaches (6, 0), the child is put at (7, 1).
    const Fp3 away = CutToThousandths(part->position() - tween.transform().position());
    matrix.c3 = matrix.c3 + Fp4(away.x, away.y, away.z, 0);
    tween.childKeyMatrixMap.push_back({part, matrix});
  }
}

}  // namespace

// Covers inactive objects too, so parts that are switched on later have their twins already.
void AddFixedTwins(const GameObject& stage) {
  for (const Ptr<BoxCollider2D>& collider : stage.GetComponentsInChildren<BoxCollider2D>(true)) {
    AddPlace(*collider);
    AddCollider(*collider);
  }
  for (const auto& marker : stage.GetComponentsInChildren<BornPosition>(true)) AddPlace(*marker);
  for (const auto& marker : stage.GetComponentsInChildren<ExitPosition>(true)) AddPlace(*marker);
  for (const Ptr<MapElement>& element : stage.GetComponentsInChildren<MapElement>(true)) {
    AddPlace(*element);
    // The special kinds are tried before the plain one. A plain MapElementFixed added first would
    // make AddSized refuse the richer twin.
    if (const auto region = Cast<SpawnRegion>(element)) AddSpawns(*region);
    else if (const auto pool = Cast<SpawnRegionByPoolAndScore>(element)) AddScores(*pool);
    else AddSized<MapElementFixed>(*element);
  }
  for (const auto& thing : stage.GetComponentsInChildren<SceneDestructableActorPlacement>(true)) {
    AddPlace(*thing);
    AddBreakable(*thing);
  }
  for (const auto& follower : stage.GetComponentsInChildren<Follow>(true)) {
    AddPlace(*follower);
    AddFollower(*follower);
  }
  // Runs after the places above, because AddPose skips a piece without a TransformFixed.
  for (const auto& animator : stage.GetComponentsInChildren<ColliderAnimatorFpComponent>(true))
    AddPose(*animator, stage.transform());
  for (const auto& tween : stage.GetComponentsInChildren<TweenByBattleTime>(true)) {
    // The tween's own place has to exist before it moves: PlaceFp reads the start from it and
    // would take zero instead.
    AddPlace(*tween);
    AddWay(*tween);
  }
  for (const auto& platform : stage.GetComponentsInChildren<SceneCarryPlatform>(true)) {
    AddPlace(*platform);
    platform->ResetMoveDeltaCalc();  // it measures by its twin from now on
  }
}

}  // namespace zarn

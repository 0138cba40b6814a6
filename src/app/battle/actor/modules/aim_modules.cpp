/*
 * Shows where a throw or a bouncing shot will go before it is fired. Start fills the effect data,
 * stops the previous warning, shows the new one and draws its path as points on the line below the
 * effect. The throw samples a real motion step by step, and CreateBulletAndAddMotion later gives
 * the bullet the same motion data, so Start has to come before it. The bouncing shot is traced
 * with rays that are mirrored at each hit.
 */
#include "app/battle/actor/modules/aim_modules.h"

#include "app/battle/action/items/effect_items.h"
#include "app/battle/action/items/motion_items.h"
#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/actor/modules/module_effects.h"
#include "app/battle/actor/motion/actor_motion.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "engine/gfx/line_renderer.h"
#include "fixed/fp_math.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

constexpr auto warningLayer = LayerHelper::ESortingLayer::MidEffectFront;

// Sets what both aims share. CheckExistingByName and Layer are left to the callers, because the
// two aims choose them differently.
void FillWarning(EffectObjectData& data, const std::string& effect, Fp2 position) {
  data.Binding = data.HideEffectWhenNoVisible = true;
  data.KillMode = EffectKillMode::OnActionChange;
  data.NameEx.Set(effect);
  data.OnGround = data.RandomPlay = false;
  data.Position = position;
  data.Scale = {1, 1};
}

Ptr<VFXEffectHub> Show(ActorBase& actor, const Ref<EffectObjectData>& data) {
  return actor.EffectMgr() ? actor.EffectMgr()->StartActionEffect(data) : nullptr;
}

// The points of a line that stands below an effect
void Draw(const Transform& curve, const List<Fp2>& points, List<Vector3>& kept) {
  kept.clear();
  // The points come in world space but are stored relative to the curve's transform, which is what
  // the line is given.
  for (const Fp2 point : points) kept.push_back(curve.InverseTransformPoint(InScene(point)));
  if (const Ptr<LineRenderer> line = curve.gameObject().GetComponent<LineRenderer>()) line->SetPositions(kept);
}

}  // namespace

// ---- A throw. What is shown is the very motion that the bullet will have.

ActorBattleModule_ParabAim::ActorBattleModule_ParabAim()
    : m_warningFXData(MakeRef<EffectObjectData>()), m_AddMotionData(MakeRef<AddMotionData>()) {}

void ActorBattleModule_ParabAim::Start(Fp2 start, Fp2 delta, Fp2 midOffset) {
  FSP_TRACK(1413, start, delta, midOffset);
  m_layerMaskUp = ActorDefine::CollisionFilterToLayerMask(CollisionFilterUp);
  m_layerMaskDown = ActorDefine::CollisionFilterToLayerMask(CollisionFilterDown);
  m_GlobalStart = start;
  // Both the preview and the bullet read this data, so it must be complete before moveFXSubPoses
  // runs.
  AddMotionData& motion = *m_AddMotionData;
  motion.MotionType = AddMotionType::ParabFix;
  motion.DeltaX = delta.x;
  motion.DeltaY = delta.y;
  motion.IsGlobalDelta = motion.CanInterrupt = motion.InheriteRemainingSpeedWhenMotionEnds = motion.IsActiveAction = true;
  motion.DurationEx = ParabFlyTime;
  motion.MidOffsetX = midOffset.x;
  motion.MidOffsetY = midOffset.y;
  Stop();
  FillWarning(*m_warningFXData, WarningFXRes, start);
  m_warningFXData->CheckExistingByName = true;
  m_warningFXData->Layer = warningLayer;
  m_VFXWarn = Show(*Actor(), m_warningFXData);
  if (m_VFXWarn) moveFXSubPoses();
}

void ActorBattleModule_ParabAim::moveFXSubPoses() {
  FSP_TRACK(1414);
  const Ptr<Transform> effect = TransformOf(m_VFXWarn);
  if (!effect) return;
  if (const Ptr<Transform> target = effect->Find("target")) {
    const Fp2 delta{m_AddMotionData->DeltaX.Evaluate(), m_AddMotionData->DeltaY.Evaluate()};
    // The target mark ignores obstacles on the way: it is start plus delta, so (2, 3) and (5, 0)
    // give (7, 3), which is then snapped to the ground.
    target->SetPosition(InScene(BattleUtils::SnapToGroundSimple(m_GlobalStart + delta, Fp::Zero, true)));
  }
  // Taken from the factory and given back at the end, so nothing in between may return early.
  const Ref<ActorMotion> motion = ActorMotionFactory::CreateMotion(m_AddMotionData, Actor()->MotionMgr);
  if (const Ptr<Transform> curve = effect->Find("curve")) {
    List<Fp2> points;
    const bool isLine = SampleCount >= 2;
    if (isLine) points.push_back(m_GlobalStart);
    // The start is itself a point, so there is one step fewer than there are samples: a flight of
    // 1 with 11 samples makes 10 steps of 0.1. Fewer than two samples give no line, which also
    // keeps the divisor from being zero.
    const Fp step = isLine ? ParabFlyTime / (SampleCount - 1) : Fp::Zero;
    while (isLine && points.Count() < SampleCount) {
      Fp2 move;
      motion->TickFrame(step, move);
      const Fp2 from = points.back();
      // Rising and falling moves can be stopped by different layers; a level move counts as
      // falling.
      const int32_t layers = move.y > Fp::Zero ? m_layerMaskUp : m_layerMaskDown;
      const Fp length = MathFp::length(move);
      // A move of zero length has no direction, and the division below would be by zero.
      const bool isCast = layers != 0 && length > Fp::Zero;
      const auto hit =
          isCast ? BattleUtils::RayCastGround(from, move / Fp2(length), length, layers, true) : RaycastHit2DWarp();
      const bool isBlocked = static_cast<bool>(hit);
      // The curve ends at the obstacle, so it may have fewer points than SampleCount.
      points.push_back(isBlocked ? hit.point : from + move);
      if (isBlocked) break;
    }
    Draw(*curve, points, m_SamplePos);
  }
  ActorMotionFactory::ReleaseMotion(motion);
}

void ActorBattleModule_ParabAim::Stop() {
  FSP_TRACK(1415);
  StopAndForget(m_VFXWarn, false);
}

Ptr<BulletObj> ActorBattleModule_ParabAim::CreateBulletAndAddMotion() {
  FSP_TRACK(1416);
  const Ptr<ActorBase> actor = Actor();
  // Starts from the point kept by the last Start, but in the direction the actor faces now.
  const Ptr<BulletObj> bullet = BattleBase::Cur->BulletMgr->CreateBulletByParams(
      actor, BulletId, m_GlobalStart, {actor->DirFp(), 0}, DamageScale, StartAction, nullptr, nullptr);
  if (bullet) bullet->MotionMgr->CreateMotion(m_AddMotionData);
  return bullet;
}

// Lets go of the effect without stopping it, unlike Stop.
void ActorBattleModule_ParabAim::Release() {
  FSP_TRACK(1417);
  m_VFXWarn = nullptr;
}

// ---- A shot that bounces

ActorBattleModule_ReflectAim::ActorBattleModule_ReflectAim() : m_warningFXData(MakeRef<EffectObjectData>()) {}

void ActorBattleModule_ReflectAim::Start(Fp2 start, Fp angle, bool checkExisting) {
  FSP_TRACK(1418, start, angle, checkExisting);
  m_layerMaskUp = ActorDefine::CollisionFilterToLayerMask(CollisionFilterUp);
  m_layerMaskDown = ActorDefine::CollisionFilterToLayerMask(CollisionFilterDown);
  // Must come before Show, since m_VFXWarn is overwritten there and the old effect could no longer
  // be stopped.
  Stop();
  FillWarning(*m_warningFXData, WarningFXRes, start);
  m_warningFXData->CheckExistingByName = checkExisting;
  m_warningFXData->Layer = static_cast<LayerHelper::ESortingLayer>(VfxLayer);
  m_VFXWarn = Show(*Actor(), m_warningFXData);
  if (m_VFXWarn) aimFX(start, angle);
}

void ActorBattleModule_ReflectAim::aimFX(Fp2 start, Fp angle) {
  FSP_TRACK(1419, start, angle);
  const Ptr<Transform> effect = TransformOf(m_VFXWarn), curve = effect ? effect->Find("curve") : nullptr;
  if (!curve) return;
  m_hitList = {start};
  Fp2 way = ActorUtil::Angle2DeltaPos(angle);
  Fp remaining = MaxDistance;
  // The list already holds the start, so a MaxSegment of 3 allows four points, which is three
  // segments.
  while (m_hitList.Count() <= MaxSegment) {
    // Chosen anew for each segment, because a bounce can turn a falling shot into a rising one.
    const int32_t layers = way.y > Fp::Zero ? m_layerMaskUp : m_layerMaskDown;
    const RaycastHit2DWarp hit = BattleUtils::RayCastGround(start, way, remaining, layers, true);
    if (!hit) {
      // Nothing in the way: the last segment uses up the remaining distance.
      m_hitList.push_back(start + way * Fp2(remaining));
      break;
    }
    m_hitList.push_back(hit.point);
    // Mirrors the direction at the surface: (0.6, -0.8) on a floor with normal (0, 1) becomes
    // (0.6, 0.8).
    way = MathFp::reflect(way, hit.normal);
    // Starts the next ray a little off the surface, so that it does not hit the same spot again at
    // once.
    start = hit.point + way * Fp2(Fp::Point1);
    // MaxDistance covers the whole path: of 10, a first hit after 4 leaves 6 for the segments that
    // follow.
    remaining -= hit.distance;
  }
  Draw(*curve, m_hitList, m_CurvePoses);
}

void ActorBattleModule_ReflectAim::Stop() {
  FSP_TRACK(1420);
  StopAndForget(m_VFXWarn, false);
}

void ActorBattleModule_ReflectAim::Release() {
  FSP_TRACK(1421);
  m_VFXWarn = nullptr;
}

}  // namespace zarn

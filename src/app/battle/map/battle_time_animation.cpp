/*
 * Advances animations and moving stage parts by the battle's time steps. Each component joins the
 * battle clock when enabled and, offline, leaves it when disabled; ManualUpdate then receives the
 * steps. The two tweens need TweenMoveByName first, which fixes start, goal and duration and
 * enables them, and they switch themselves off on arrival. Online, TweenByBattleTime moves its
 * fixed-point place in ManualUpdate and its visible transform in RenderUpdate, each with a time of
 * its own.
 */
#include "app/battle/map/battle_time_animation.h"

#include <algorithm>

#include "app/battle/core/battle_base.h"
#include "app/battle/map/fixed_mirrors.h"
#include "app/battle/map/map_element.h"
#include "engine/anim/clip/animation.h"
#include "engine/anim/clip/animator.h"
#include "engine/core/log.h"
#include "engine/physics2d/collider2d.h"
#include "fixed/fp_math.h"
#include "math/physics/b2_collider2d.h"
#include "math/physics/transform_fixed.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

using CorvexPhysics::Hybrid::B2BoxCollider2D;

// The fourth component is 1 so that the matrix's translation column takes effect.
Fp3 Transformed(const Fp4x4& matrix, Fp3 point) {
  const Fp4 moved = MathFp::mul(matrix, Fp4(point.x, point.y, point.z, 1));
  return {moved.x, moved.y, moved.z};
}

// It stays turned as it was placed. Its own angle would change a little at each step.
void PutTo(B2BoxCollider2D& collider, Fp2 place) {
  const auto fixed = collider.GetComponent<TransformFixed>();
  collider.SetB2Transform(place + collider.offset(), fixed ? fixed->globalRot.z : Fp());
}

BattleManualUpdateTimeMgr* Clock() { return BattleBase::Cur ? BattleBase::Cur->ManualUpdateMgr.Get() : nullptr; }

// Online nothing leaves the clock by itself. A new stage empties it, and parts of a stage that comes again join again.
void Join(IUpdateByBattleTime& item, bool& isRegistered) {
  if (!Clock()) return;
  // Leave does not clear this flag, so OnEnable can tell a later enabling from the first one.
  isRegistered = true;
  Clock()->Register(&item);
}
void Leave(IUpdateByBattleTime& item) {
  if (Clock() && !PvpDefine::IsOnlineMode()) Clock()->UnRegister(&item);
}

}  // namespace

// ---- Animations

void AnimationUpdateByBattleTime::Awake() {
  for (const auto& animation : GetComponentsInChildren<Animation>(true)) m_animations.push_back(animation);
  for (const auto& animator : GetComponentsInChildren<Animator>(true)) m_animators.push_back(animator);
  if (PvpDefine::IsOnlineMode()) return;
  // A disabled animator is not advanced by the engine, so the battle's step in ManualUpdate is the
  // only one it gets. Online they stay enabled, and ManualUpdate returns early.
  for (const Ptr<Animator>& animator : m_animators) animator->SetEnabled(false);
}

void AnimationUpdateByBattleTime::OnEnable() { Join(*this, register_); }
void AnimationUpdateByBattleTime::OnDisable() { Leave(*this); }

void AnimationUpdateByBattleTime::ManualUpdate(DeltaTimeAndScale time) {
  FSP_TRACK(429, time.m_DeltaTime);
  if (PvpDefine::IsOnlineMode()) return;
  const auto seconds = static_cast<float>(time.m_DeltaTime);
  for (const Ptr<Animation>& animation : m_animations) {
    if (!animation) continue;
    for (const Ref<AnimationState>& state : animation->states()) {
      if (!state->enabled) continue;
      // With speed 0 the engine adds no time of its own, and the line below moves the state by
      // exactly the battle's step.
      state->speed = 0;
      state->time += seconds;
    }
  }
  for (const Ptr<Animator>& animator : m_animators) {
    if (animator) animator->Advance(seconds);
  }
}

// ---- Ways from place to place

void TweenByBattleTime::Awake() {
  // A part with a collider can affect the fight, so Category puts it among the logical animations
  // instead of the visual ones.
  m_IsLogicalAnimation = static_cast<bool>(GetComponent<Collider2D>());
  SetEnabled(false);
}

void TweenByBattleTime::OnEnable() {
  // Read before Join, which sets the flag. Online, a later enabling keeps the times and duration
  // it had instead of starting over.
  const bool isKnown = register_;
  Join(*this, register_);
  if (PvpDefine::IsOnlineMode() && isKnown) return;
  Time = 0;
  TimeFp = 0;
  SingleMoveDurationFp = UsualDuration("pvp TweenByBattleTime data error");
}

void TweenByBattleTime::OnDisable() { Leave(*this); }

Fp3 TweenByBattleTime::PlaceFp() const {
  const auto fixed = GetComponent<TransformFixed>();
  return fixed ? fixed->localPos : Fp3();
}

// Null for an unknown name; with duplicates the first entry wins.
const TweenByBattleTime::NameAndPosition* TweenByBattleTime::Find(const std::string& name) const {
  const auto found = std::find_if(Positions.begin(), Positions.end(), [&](const auto& place) { return place.Name == name; });
  return found == Positions.end() ? nullptr : &*found;
}

Fp TweenByBattleTime::UsualDuration(const char* warning) const {
  // Zero stands for not set. The float duration is then converted instead, with a warning when
  // online.
  if (NewDefaultDurationFp != Fp::Zero) return NewDefaultDurationFp;
  if (PvpDefine::IsOnlineMode()) Log(LogLevel::Warning, "GamePlay", warning);
  return Fp(DefaultDuration);
}

void TweenByBattleTime::TweenMoveByName(const std::string& name, Fp duration) {
  FSP_TRACK(430, duration);
  const NameAndPosition* place = Find(name);
  // An unknown name leaves a move under way, or a pause, untouched.
  if (place == nullptr) return;
  IsPaused = false;
  // Enabling can run OnEnable, which resets the times and puts in the usual duration. The values
  // of this move are therefore written afterwards.
  SetEnabled(true);
  SingleMoveDurationFp = duration > Fp::Zero ? duration : UsualDuration("pvp TweenMoveByName error");
  Time = 0;
  TimeFp = 0;
  // The start is wherever the part is now, so a new order in the middle of a move bends its way
  // without a jump.
  m_startMovePosition = transform().localPosition();
  m_startMovePositionFp = PlaceFp();
  m_destPosition = place->LocalPos;
  m_destPositionFp = place->LocalPosFp;
}

void TweenByBattleTime::ManualUpdate(DeltaTimeAndScale time) {
  FSP_TRACK(431, time.m_DeltaTime);
  if (!enabled() || IsPaused) return;
  TimeFp += time.m_DeltaTime;
  // A replay drops the time left over: with duration 2, a step of 0.3 at 1.9 gives 0, not 0.2.
  // Otherwise the time stops at 2 and the tween turns itself off, but the placing below still runs
  // once, so the last step reaches the end of the curve.
  if (TimeFp >= SingleMoveDurationFp) {
    TimeFp = AutoReplay ? Fp::Zero : SingleMoveDurationFp;
    if (!AutoReplay) SetEnabled(false);
  }
  const bool isOnline = PvpDefine::IsOnlineMode();
  if (isOnline) PlaceFixed();
  // Online this happens only in the step that ends the move. RenderUpdate stops as soon as the
  // tween is off, and could otherwise leave the picture short of the goal.
  if (!isOnline || !enabled()) Place(static_cast<float>(TimeFp));  // online pictures take it there, as far as there are any
}

void TweenByBattleTime::RenderUpdate(float deltaTime) {
  if (!enabled() || IsPaused || !PvpDefine::IsOnlineMode()) return;
  const auto duration = static_cast<float>(SingleMoveDurationFp);
  Time += deltaTime;
  // Reaching the end here only holds the picture there; ManualUpdate decides when the move is
  // over.
  if (Time >= duration) Time = AutoReplay ? 0 : duration;
  Place(Time);
}

void TweenByBattleTime::Place(float time) {
  const auto duration = static_cast<float>(SingleMoveDurationFp);
  // Without a duration the part goes straight to the curve's value at 1, which avoids dividing by
  // zero. From x 2 to x 6, a curve value of 0.5 gives 4.
  transform().SetLocalPosition(m_startMovePosition + (m_destPosition - m_startMovePosition) *
                                                         Curve01.Evaluate(duration > 0 ? time / duration : 1));
}

// Moves the fixed-point side only: the own collider, the TransformFixed and the children in
// childKeyMatrixMap. The visible transform is left alone.
void TweenByBattleTime::PlaceFixed() {
  const auto ownCollider = GetComponent<B2BoxCollider2D>();
  if (!ownCollider && childKeyMatrixMap.empty()) return;
  const Fp passed = SingleMoveDurationFp > Fp::Zero ? TimeFp / SingleMoveDurationFp : Fp::One;
  const Fp part = Curve01Fp.dataTransformed ? Curve01Fp.Evaluate(passed) : Fp::Zero;
  const Fp3 local = m_startMovePositionFp + (m_destPositionFp - m_startMovePositionFp) * part,
            global = LocalToGlobalPosition(local);
  const auto element = GetComponentInParent<MapElement>(true);
  // This offset goes to the colliders alone; the places kept in TransformFixed are stored without
  // it.
  const Fp2 room = element ? element->m_pvpRootPos : Fp2();
  if (ownCollider) PutTo(*ownCollider, room + global.xy());
  if (const auto fixed = GetComponent<TransformFixed>()) {
    fixed->localPos.x = local.x;
    fixed->localPos.y = local.y;
    fixed->globalPos.x = global.x;
    fixed->globalPos.y = global.y;
  } else {
    WarnOfMissing(*this);
  }
  for (const ChildAndMatrix& entry : childKeyMatrixMap) {
    if (!entry.Child) continue;
    // Each child's matrix already contains its distance from the moving part, so the same local
    // place leads to the child's own world place. Its local place does not change.
    const Fp3 place = Transformed(entry.Matrix, local);
    if (const auto collider = entry.Child->GetComponent<B2BoxCollider2D>()) PutTo(*collider, room + place.xy());
    if (const auto fixed = entry.Child->GetComponent<TransformFixed>()) {
      fixed->globalPos.x = place.x;
      fixed->globalPos.y = place.y;
    }
  }
}

Fp3 TweenByBattleTime::LocalToGlobalPosition(Fp3 local) const { return Transformed(localToGlobalMatrix, local); }

// A replaying tween has no end, so whoever waits for it gets the largest value.
Fp TweenByBattleTime::GetTotalDuration() const { return AutoReplay ? Fp::MaxValue : SingleMoveDurationFp; }

// The straight distance from the present place, not from the start of the move; 0 for an unknown
// name.
Fp TweenByBattleTime::EstimateMoveDistance(const std::string& destPos) const {
  const NameAndPosition* place = Find(destPos);
  if (place == nullptr) return 0;
  if (PvpDefine::IsOnlineMode()) return MathFp::length(place->LocalPosFp - PlaceFp());
  return Fp((place->LocalPos - transform().localPosition()).Magnitude());
}

// ---- Lifts

Fp2 DMElevatorTween::Place() const { return PvpDefine::GetFp2Safe(transform().localPosition().XY()); }

void DMElevatorTween::Awake() {
  // Start and goal are the same until the first order, so a step before it would not move the
  // lift.
  m_startMovePosition = m_destPosition = Place();
  SetEnabled(false);
}

void DMElevatorTween::OnEnable() {
  // Online the lift never joins the clock, so it gets no steps from it.
  if (PvpDefine::IsOnlineMode()) {
    Log(LogLevel::Error, "GamePlay", "cant use ElevatorTween");
    return;
  }
  Join(*this, register_);
  Time = 0;
}

void DMElevatorTween::OnDisable() { Leave(*this); }

void DMElevatorTween::TweenMoveByName(const std::string& name, Fp duration) {
  FSP_TRACK(551, duration);
  IsPaused = false;
  // Enabled before the time and places are set, because OnEnable resets Time as well.
  SetEnabled(true);
  SingleMoveDuration = duration > Fp::Zero ? duration : DefaultDuration;
  Time = 0;
  m_startMovePosition = Place();
  m_destPosition = GetDestPosByName(name);
}

void DMElevatorTween::ManualUpdate(DeltaTimeAndScale time) {
  FSP_TRACK(552, time.m_DeltaTime);
  if (!enabled() || IsPaused) return;
  Time += time.m_DeltaTime;
  // Time is cut to the duration and the placing below still runs, so the final step ends at the
  // curve's value at 1.
  if (Time >= SingleMoveDuration) {
    SetEnabled(false);
    Time = SingleMoveDuration;
  }
  const float part = SingleMoveDuration > Fp::Zero ? static_cast<float>(Time / SingleMoveDuration) : 1;
  const Vector2 start = PvpDefine::GetVec2Safe(m_startMovePosition), way = PvpDefine::GetVec2Safe(m_destPosition) - start;
  transform().SetLocalPosition(start + way * Curve01.Evaluate(part));
}

Fp DMElevatorTween::EstimateMoveDistance(const std::string& name) const {
  return Fp((PvpDefine::GetVec2Safe(GetDestPosByName(name)) - transform().localPosition().XY()).Magnitude());
}

}  // namespace zarn

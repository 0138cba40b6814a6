/*
 * Gives a stage element its place and size, and drives whatever moves in it: clips, animator
 * states, tweens and lifts. Online, place and size come from fixed-point components on the same
 * object and from the room's root position; offline they come from the float transform.
 * PlayAnimation records the request in m_RefillData, and FastForwardAnimationTo reads it later to
 * find the right point in a state. Colliders with their own fixed-point animation are started
 * along with the clip or state, so that both show the same movement.
 */
#include "app/battle/map/map_element.h"

#include "app/battle/core/battle_base.h"
#include "app/battle/map/battle_time_animation.h"
#include "app/battle/map/fixed_mirrors.h"
#include "app/battle/map/scene_carry_platform.h"
#include "engine/anim/clip/animation.h"
#include "engine/anim/clip/animator.h"
#include "fixed/fp_math.h"
#include "math/curves/collider_animator_fp.h"
#include "math/physics/b2_collider2d.h"
#include "math/physics/transform_fixed.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

constexpr Fp forever = 99999;  // seconds, for whatever moves

// Also one that pauses.
template <class Tween> void FastForward(Tween& tween, Fp seconds) {
  // The pause is lifted for this one step and then put back, so a paused tween still arrives at
  // the wanted time.
  DeltaTimeAndScale time;
  time.SetRealTimeAndScale(seconds, 1);
  const bool isPaused = std::exchange(tween.IsPaused, false);
  tween.ManualUpdate(time);
  tween.IsPaused = isPaused;
}

// How long it takes; nothing when it arrives at once.
template <class Tween> Fp StartMove(Tween& tween, const std::string& name, MapElementAnimationMode mode, Fp duration) {
  tween.TweenMoveByName(name, duration);
  if (mode != MapElementAnimationMode::Immediate) return tween.GetTotalDuration();
  // The move is started as usual and then run far past its end, so that it stands at its last
  // position at once.
  FastForward(tween, forever);
  return 0;
}

}  // namespace

const std::string& MapElement::GameObjectName() {
  if (m_GameObjectNameCached.empty()) m_GameObjectNameCached = name();
  return m_GameObjectNameCached;
}

void MapElement::ResizeCollider() {
  if (!m_BoxColliderCached) m_BoxColliderCached = GetComponent<BoxCollider2D>();
  // An element without a box collider just keeps the numbers; the search is repeated at the next
  // change of size.
  if (m_BoxColliderCached) m_BoxColliderCached->SetSize({m_width, m_height});
}

void MapElement::SetRootPos(Fp2 pos) {
  FSP_TRACK(355, pos);
  m_pvpRootPos = pos;
  // Stored as of this call. It does not follow later moves, while GetGlobalRectFp reckons anew
  // each time.
  m_RectFp = GetGlobalRectFp();
}

Fp2 MapElement::GetGlobalPosFp() const {
  FSP_TRACK(356);
  if (!PvpDefine::IsOnlineMode()) {
    const Vector3 position = transform().position();
    return {Fp(position.x), Fp(position.y)};
  }
  const auto fixed = GetComponent<TransformFixed>();
  // The fixed position is relative to the room, so the root is added: root (100, 0) and fixed (5,
  // 2) give (105, 2).
  if (fixed) return m_pvpRootPos + Fp2(fixed->globalPos.x, fixed->globalPos.y);
  WarnOfMissing(*this);
  return m_pvpRootPos;
}

RectFp MapElement::GetGlobalRectFp() const {
  FSP_TRACK(357);
  const Fp2 center = GetGlobalPosFp();
  Fp2 size{Fp(m_width), Fp(m_height)};
  // Online the size of the fixed component replaces the float one; without that component the
  // float size stays, with a warning.
  if (PvpDefine::IsOnlineMode()) {
    if (const auto fixed = GetComponent<MapElementFixed>()) size = {fixed->Width, fixed->Height};
    else WarnOfMissing(*this);
  }
  // The rectangle starts at its low corner: center (10, 4) and size (6, 2) give (7, 3, 6, 2).
  return RectFp(center.x - size.x * Fp::Point5, center.y - size.y * Fp::Point5, size.x, size.y);
}

Rect MapElement::GetGlobalRect() const {
  const Vector3 center = transform().position();
  return {center.x - m_width / 2, center.y - m_height / 2, m_width, m_height};
}

void MapElement::SyncPhysicsActive(bool active) {
  FSP_TRACK(358, active);
  if (const auto box = GetComponent<CorvexPhysics::Hybrid::B2BoxCollider2D>()) box->SetEnabled(active);
  // Set even when the element has no physics box.
  LogicActiveState = active;
}

// ---- What moves. Of the parts that an element has, the last one tells how long it takes.

Fp MapElement::PlayAnimation(const std::string& anm, MapElementAnimationMode mode, Fp tweenDuration) {
  FSP_TRACK(432, static_cast<int32_t>(mode), tweenDuration);
  m_RefillData.Clear();
  m_RefillData.Animation = anm;
  m_RefillData.Mode = mode;
  m_RefillData.TweenDuration = tweenDuration;
  // Parts that know their length overwrite this below. A plain Animation does not, so an element
  // with nothing else returns 0.
  m_RefillData.EstimatedDuration = 0;
  if (BattleBase::Cur) m_AnimationStartTime = BattleBase::Cur->FightTime();
  if (const auto animation = GetComponentInChildren<Animation>()) PlayClip(*animation, anm);
  if (const auto animator = GetComponentInChildren<Animator>()) PlayState(*animator, anm, mode);
  if (const auto tween = GetComponentInChildren<TweenByBattleTime>()) {
    // A tween replaces the length that an animator gave, and a lift replaces both: a state of 2
    // seconds with a lift of 3 returns 3.
    m_RefillData.EstimatedDuration = StartMove(*tween, anm, mode, tweenDuration);
  }
  if (const auto lift = GetComponentInChildren<DMElevatorTween>()) {
    m_RefillData.EstimatedDuration = StartMove(*lift, anm, mode, tweenDuration);
    if (mode == MapElementAnimationMode::Immediate) {
      // The jump to the end is no movement to carry anybody along, so the platforms start their
      // reckoning anew, inactive ones too.
      for (const auto& platform : GetComponentsInChildren<SceneCarryPlatform>(true)) platform->ResetMoveDeltaCalc();
    }
  }
  return m_RefillData.EstimatedDuration;
}

void MapElement::PlayClip(Animation& animation, const std::string& anm) {
  animation.Play(anm);
  for (const auto& collider : GetComponentsInChildren<ColliderAnimatorFpComponent>(true)) {
    // Without a clip name the colliders play their default, as the animation does.
    if (anm.empty()) collider->Play(animation.name());
    else collider->Play(animation.name(), anm);
  }
}

void MapElement::PlayState(Animator& animator, const std::string& anm, MapElementAnimationMode mode) {
  const bool isImmediate = mode == MapElementAnimationMode::Immediate;
  // Normal leaves a state alone that is already playing. ForceReplay starts it again at 0, and
  // Immediate enters it at 1, its end.
  if (mode != MapElementAnimationMode::Normal || animator.stateName() != anm) animator.Play(anm, isImmediate ? 1 : 0);
  // A step of zero time makes the new state current, so that stateLength below is not that of the
  // state before.
  animator.Advance(0);
  if (!isImmediate) m_RefillData.EstimatedDuration = Fp(animator.stateLength());
  for (const auto& collider : GetComponentsInChildren<ColliderAnimatorFpComponent>(true)) {
    if (mode == MapElementAnimationMode::Normal) collider->Play(animator.name(), anm);
    else collider->Play(animator.name(), anm, isImmediate ? 1 : 0, false);
    const bool isTimed = !isImmediate && PvpDefine::IsOnlineMode();  // offline it plays nothing
    // The length of the collider's clip replaces the one of the float animator. With several
    // colliders the last one counts.
    if (isTimed) m_RefillData.EstimatedDuration = collider->GetObjKeyCurAnimClipDuration(animator.name());
  }
}

void MapElement::SetAnimationPause(bool pause) {
  FSP_TRACK(433, pause);
  m_RefillData.Pause = pause;
  // Clips and states are frozen by a speed of 0; tweens and lifts have a flag of their own for it.
  const float speed = pause ? 0 : 1;
  if (const auto animation = GetComponentInChildren<Animation>()) {
    const Ref<AnimationState> state = animation->clip ? animation->GetState(animation->clip->name()) : nullptr;
    if (state) state->speed = speed;
  } else if (const auto animator = GetComponentInChildren<Animator>()) {
    animator->speed = speed;
  }
  if (const auto tween = GetComponentInChildren<TweenByBattleTime>()) tween->IsPaused = pause;
  if (const auto lift = GetComponentInChildren<DMElevatorTween>()) lift->IsPaused = pause;
}

// The time counts from the start of the animation; it is not a step to add.
void MapElement::FastForwardAnimationTo(Fp anmTime) {
  FSP_TRACK(434, anmTime);
  if (const auto animation = GetComponentInChildren<Animation>()) {
    for (const Ref<AnimationState>& state : animation->states()) state->time = static_cast<float>(anmTime);
    animation->Sample();
  }
  const auto animator = GetComponentInChildren<Animator>();
  const bool isRunning = m_RefillData.Mode != MapElementAnimationMode::Immediate;
  // An Immediate state already stands at its end, and a length of 0 must not become a divisor.
  if (animator && isRunning && m_RefillData.EstimatedDuration > Fp::Zero) {
    // Play wants a share of the state, not seconds: 1.5 of 3 seconds gives 0.5.
    animator->Play(m_RefillData.Animation, static_cast<float>(anmTime / m_RefillData.EstimatedDuration));
    animator->Advance(0);
  }
  // Tweens take a step, so the time they have passed is subtracted: to reach 5 from 2 they advance
  // by 3.
  if (const auto tween = GetComponentInChildren<TweenByBattleTime>()) FastForward(*tween, anmTime - tween->TimeFp);
  if (const auto lift = GetComponentInChildren<DMElevatorTween>()) FastForward(*lift, anmTime - lift->Time);
}

Fp MapElement::EstimateAnimationMoveDistance(const std::string& anm) const {
  FSP_TRACK(435);
  Fp distance;
  if (const auto tween = GetComponentInChildren<TweenByBattleTime>()) distance = tween->EstimateMoveDistance(anm);
  const auto lift = GetComponentInChildren<DMElevatorTween>();
  // With both a tween and a lift the longer way counts, not the sum.
  return lift ? MathFp::max(distance, lift->EstimateMoveDistance(anm)) : distance;
}

}  // namespace zarn

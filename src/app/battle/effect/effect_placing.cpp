/*
 * Places, shortens or stops effects late in the frame, depending on where they or their targets
 * are. Each class lets the base LateUpdate run first and then works on the transforms. Where there
 * is a Restart, it resets what was remembered from an earlier use. The camera class takes a point,
 * tests it against the view, clamps it if needed, and then shows one of two lists of effects to
 * match.
 */
#include "app/battle/effect/effect_placing.h"

#include <algorithm>
#include <limits>

#include "app/battle/actor/actor_util.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/render/pipeline/render_manager.h"
#include "engine/anim/curve/smooth_damp.h"
#include "engine/anim/particles/particle_system.h"
#include "engine/anim/particles/trail_renderer.h"
#include "engine/gfx/camera.h"
#include "framework/time/clocks.h"
#include "math/support/pvp_define.h"

namespace zarn {

using Moxa::VFX::IEffectContext;
using Moxa::VFX::VFXEffectBase;

void VFXLimitTrailLengthBySpeed::Awake() {
  m_trail = GetComponent<TrailRenderer>();
  m_ps = GetComponent<ParticleSystem>();
  // The authored times are kept because LateUpdate scales from them. Scaling the current value
  // instead would shrink it further with each fast frame.
  if (m_trail) m_oriTimeTr = m_trail->time;
  if (m_ps) m_oriTimePs = m_ps->startLifetime.multiplier();
}

// Otherwise a reused effect would count the jump from its old place as speed.
void VFXLimitTrailLengthBySpeed::Restart(Ptr<IEffectContext>) { m_lastPos = transform().position().XY(); }

void VFXLimitTrailLengthBySpeed::LateUpdate() {
  VFXEffectBase::LateUpdate();
  const Vector2 place = transform().position().XY();
  const float moved = (place - m_lastPos).Magnitude(), most = SpeedRef * Moxa::GameTime::deltaTime();
  // With SpeedRef 10 and a frame of 0.1 seconds, most is 1, so an effect that moved 4 gets a
  // quarter of its time. One that stands still gets 1, without a division by zero.
  const float share = most < moved ? most / moved : 1;
  if (m_trail) m_trail->time = m_oriTimeTr * share;
  if (m_ps) m_ps->startLifetime.SetMultiplier(m_oriTimePs * share);
  m_lastPos = place;
}

void VFXLookAtTransform::LateUpdate() {
  VFXEffectBase::LateUpdate();
  if (Target) transform().LookAt(Target->position());
}

void VFXSmoothPosRelativeParent::LateUpdate() {
  VFXEffectBase::LateUpdate();
  constexpr float unlimited = std::numeric_limits<float>::infinity();
  const Ptr<Transform> parent = transform().parent();
  // Without a parent, Offset itself is the global goal.
  const Vector2 goal = parent ? parent->TransformPoint(Offset).XY() : Offset;
  // Goes on from the last smoothed place and not from the transform, which the parent may have
  // carried along since. m_SmoothV keeps the speed between frames.
  m_lastGPos = zarn::SmoothDamp(m_lastGPos, goal, m_SmoothV, SmoothDamp, unlimited, Moxa::GameTime::deltaTime());
  transform().SetPosition(m_lastGPos);
}

void VFXFixToGround::LateUpdate() {
  VFXEffectBase::LateUpdate();
  const Fp2 place = PvpDefine::GetFp2Safe(transform().position().XY());
  const Fp2 ground = BattleUtils::SnapToGroundSimple(place, PvpDefine::GetFpSafe(GroundHeight), true);
  transform().SetPosition(PvpDefine::GetVec2Safe(ground));
}

void VFXLerpPosition::LateUpdate() {
  VFXEffectBase::LateUpdate();
  if (!FromTransform || !ToTransform) return;
  const Vector3 from = FromTransform->localPosition(), way = ToTransform->localPosition() - from;
  // Mixes local positions, so the three transforms are expected to share a parent. A LerpValue of
  // 1.5 counts as 1.
  transform().SetLocalPosition(from + way * std::clamp(LerpValue, 0.0f, 1.0f));
}

void VFXShowOnlyOnGround::Restart(Ptr<IEffectContext>) { m_stopped = false; }

void VFXShowOnlyOnGround::LateUpdate() {
  VFXEffectBase::LateUpdate();
  if (!Target || m_stopped) return;
  const Fp2 place = PvpDefine::GetFp2Safe(Target->transform().position().XY());
  if (PvpDefine::GetFloatSafe(BattleUtils::GroundHeight(place, 100, true)) <= MaxHeight) return;
  // Holds until the next Restart, so coming back to the ground doesn't start the target again.
  m_stopped = true;
  Target->Stop();
}

// ---- Inside the view

void VFXClampInsideCameraBounds::Restart(Ptr<IEffectContext>) {
  m_StartPosition = transform().position().XY();
  m_enableFollow = true;
  if (PvpDefine::IsPVPGameMode() && RotateToScreenCenter) RotateToScreenCenter->gameObject().SetActive(false);
  // Places the effect at once rather than a frame later. While the delay still runs, this only
  // counts it down.
  LateUpdate();
}

void VFXClampInsideCameraBounds::Stop() { m_enableFollow = false; }

void VFXClampInsideCameraBounds::LateUpdate() {
  VFXEffectBase::LateUpdate();
  if (m_delay > 0) {
    m_delay -= Moxa::GameTime::deltaTime();
    return;
  }
  const Ptr<CameraDirector> camera = BattleBase::Cur ? BattleBase::Cur->CameraDirector() : nullptr;
  if (!m_enableFollow || !camera) return;
  // The own transform stays put when a child is moved, so its current place can be read each time.
  // Otherwise the point from Restart is kept, because reading the transform would return the place
  // that was already clamped.
  if (PositionTargetType == PositionControlTarget::Child) m_StartPosition = transform().position().XY();
  const bool isInside = Clamp(camera->GetCurrentViewportRange());
  const auto show = [](const List<Ptr<VFXEffectHub>>& effects, bool areShown) {
    for (const Ptr<VFXEffectHub>& effect : effects) {
      // Skips effects in the right state, so EnableVisualElements runs only when one is switched
      // on.
      if (!effect || effect->gameObject().activeSelf() == areShown) continue;
      effect->gameObject().SetActive(areShown);
      if (areShown) effect->EnableVisualElements();
    }
  };
  show(InScreenVisible, isInside);
  show(OutScreenVisible, !isInside);
}

bool VFXClampInsideCameraBounds::Clamp(Rect view) {
  // The bare view decides, without the margin. A point close to the edge therefore counts as
  // inside and, unless KeepOnEdge applies, is used unchanged.
  const bool isInside = view.Contains(m_StartPosition);
  // A view that is smaller than its margins has only its middle.
  const auto within = [this](float value, float from, float size) {
    // A view from 0 to 10 with margin 1 allows 1 to 9. With size 1 the margin drops to 0.5, so
    // that the lower bound of the clamp can't pass the upper one.
    const float margin = std::min(CameraBoundeMargin, size / 2);
    return std::clamp(value, from + margin, from + size - margin);
  };
  if (Tp == ClampType::RayToScreenCenter) ClampTowardsCenter(view, isInside);
  else if (isInside) Place(m_StartPosition);
  else if (Tp == ClampType::MatchY) Place({within(m_StartPosition.x, view.x, view.width), m_StartPosition.y});
  else Place({m_StartPosition.x, within(m_StartPosition.y, view.y, view.height)});
  return isInside;
}

void VFXClampInsideCameraBounds::ClampTowardsCenter(Rect view, bool isInside) {
  if (isInside && !KeepOnEdge) return Place(m_StartPosition);
  const Vector2 center = view.center();
  Vector2 end = m_StartPosition;
  if (isInside) {
    // Pushed off the screen, to find the edge on its way.
    const Vector2 way = (end - center) * Vector2{1 / view.width, 1 / view.height};
    // Measured in shares of the view, the edges lie 0.5 from the center, while a way of length 1
    // has a component of at least 0.7, so the end falls outside. In a view 20 wide, a point 5 to
    // the right of the center is pushed to 20, past the edge at 10.
    end = center + way.Normalized() * view.size();
  }
  const auto [crosses, edge] = BattleUtils::InScreenRayIntersectCameraRegion(center, end, CameraBoundeMargin);
  // Without a crossing the effect stays where it is, and the arrow takes its angle from the end
  // instead.
  if (crosses) Place(edge);
  const Vector2 back = center - (crosses ? edge : end);
  if (RotateToScreenCenter) RotateToScreenCenter->SetLocalEulerAngles({0, 0, ActorUtil::DeltaPos2Angle(back.x, back.y)});
}

void VFXClampInsideCameraBounds::Place(Vector2 place) {
  const bool movesChild = PositionTargetType == PositionControlTarget::Child;
  const Ptr<Transform> moved = movesChild ? PositionTargetTransform : Ptr<Transform>(&transform());
  // Nothing moves in child mode if no child is set.
  if (moved) moved->SetPosition(place);
}

}  // namespace zarn

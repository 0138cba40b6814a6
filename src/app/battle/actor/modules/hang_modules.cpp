/*
 * Holds an actor in the air, swings it on a rope, or draws a chain between it and its caster.
 * Hovering and the rope work on the velocity and moves of the actor's ActorPosition in fixed
 * point, and both do so only while Enable is set. The chain is a row of points from caster to
 * owner, whose ends are pinned at each update while the points between them are dragged, added,
 * given a sagging goal, moved and drawn, in that order. Each of these steps relies on the states
 * and indices left by the one before.
 */
#include "app/battle/actor/modules/hang_modules.h"

#include <algorithm>

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/modules/module_effects.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_define.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/i_input.h"
#include "app/render/line/line_renderer2d_ex.h"
#include "app/vfx/vfx_effect_hub.h"
#include "engine/core/number.h"
#include "fixed/fp_math.h"
#include "math/physics/physics_utility.h"
#include "math/support/pvp_define.h"

namespace zarn {

// ---- In the air

void ActorBattleModule_HoverAtHeight::Start() {
  FSP_TRACK(1390);
  Enable = true;
  // Both settings go back to their defaults, so other values must be set after Start.
  HoverHeight = 3;
  UseGroundHeight = true;
}

void ActorBattleModule_HoverAtHeight::Stop() {
  FSP_TRACK(1394);
  Enable = false;
}

void ActorBattleModule_HoverAtHeight::NotifyFinishStage() {
  FSP_TRACK(1395);
  Enable = false;
}

void ActorBattleModule_HoverAtHeight::Update(Fp dt) {
  FSP_TRACK(1391, dt);
  if (Enable) updateDynamics(dt);
}

void ActorBattleModule_HoverAtHeight::updateDynamics(Fp dt) {
  FSP_TRACK(1392, dt);
  const Ptr<ActorBase> actor = Actor();
  ActorPosition& position = *actor->ActorPosition;
  // A buff with this tag holds the actor still: its velocity is cleared and no hovering is done in
  // that frame.
  if (actor->BuffMgr && actor->BuffMgr->FindByTagMask(Buff::TagMaskByTagName("chongdong"))) {
    return position.ForceSetCurrentPhysicsVelocity({});
  }
  const Fp ground = BattleUtils::SnapToGroundSimple(actor->PositionFp()).y;
  const Fp height = UseGroundHeight ? actor->PositionFp().y - ground : actor->PositionFp().y;
  // The least height that is allowed. Without UseGroundHeight, heights are plain y values, so the
  // ground's y is added to keep both in the same measure.
  const Fp floor = Fp::Point2 + position.StepDownHeight + (UseGroundHeight ? Fp::Zero : ground);
  const Fp2 velocity = position.m_gravitySpeed;
  // Above the wanted height it just falls; the approach below only lifts.
  if (height > HoverHeight) {
    return position.ForceSetCurrentPhysicsVelocity({velocity.x, velocity.y + dt * BattleDefine::GRAVITY});
  }
  if (height < floor) position.AddMove({0, floor - height});
  const Fp part = timeToApproachFactor(dt, Fp::Point1);
  position.AddMove({0, part * (HoverHeight - height)});
  // The same share that closes the gap is taken off the vertical speed, so an earlier fall or rise
  // dies away as the height is reached.
  position.AddVelocity({0, -part * velocity.y});
}

// Each hundredth of a second closes a part of what remains.
Fp ActorBattleModule_HoverAtHeight::timeToApproachFactor(Fp dt, Fp part) {
  FSP_TRACK(1393, dt, part);
  Fp closed;
  // With dt 0.025 and part 0.1, two whole steps give 0.1 and 0.19, and the remaining half step
  // adds 0.05 * 0.81, which makes 0.2305. After nine steps the rest of dt is dropped, so with this
  // part no frame closes more than about 0.61.
  for (int step = 0; step < 9; ++step) {
    if (dt < Fp::Point01) return closed + (dt * 100 * part) * (Fp::One - closed);
    closed += part * (Fp::One - closed);
    dt -= Fp::Point01;
  }
  return closed;
}

// ---- On a rope

void ActorBattleModule_RopeHingeAndDynamicMove::Start(Ptr<ActorBase> anchor, Fp length) {
  FSP_TRACK(1422, anchor, length);
  BindTarget = anchor;
  BindLength = length;
  Enable = true;
}

void ActorBattleModule_RopeHingeAndDynamicMove::Stop() {
  FSP_TRACK(1426);
  BindTarget = nullptr;
  Enable = false;
}

void ActorBattleModule_RopeHingeAndDynamicMove::Release() {
  FSP_TRACK(1427);
  // Enough to end the swinging, since Update needs an anchor as well as Enable.
  BindTarget = nullptr;
}

void ActorBattleModule_RopeHingeAndDynamicMove::Update(Fp dt) {
  FSP_TRACK(1423, dt);
  if (!Enable || !BindTarget) return;
  if (BindTarget->ActiveState != ActorActivity::Active) return Stop();
  updateDynamics(dt);
  updateSleep(dt);
}

void ActorBattleModule_RopeHingeAndDynamicMove::updateDynamics(Fp dt) {
  FSP_TRACK(1424, dt);
  const Ptr<ActorBase> actor = Actor();
  ActorPosition& position = *actor->ActorPosition;
  const Fp2 way = BindTarget->PositionFp() - actor->GetGlobalPosByBindPosType(ActorBindPos::Center);
  const Fp length = MathFp::length(way);
  // Points from the actor to the anchor. The zero vector makes each term along the rope vanish and
  // avoids dividing by zero.
  const Fp2 up = length > Fp::Zero ? way / Fp2(length) : Fp2();  // on the anchor itself no way leads along the rope

  const Fp2 input = actor->Input ? actor->Input->GetMoveDirSimple() : Fp2();
  const bool hasInput = input != Fp2::zero;
  if (hasInput) {
    m_lastInpDir = input;
    m_lastReleaseDirEllaps = 0;
  } else {
    m_lastReleaseDirEllaps += dt;
  }
  const Fp along = MathFp::dot(input, up);
  // Positive towards the anchor, which shortens the rope; negative lengthens it. Full input
  // towards the anchor for 0.1 seconds at a rate of 3 takes a length of 2 to 1.7, and the result
  // is kept between MinBindLen and MaxBindLen.
  if (along != Fp::Zero) {
    BindLength = MathFp::max(MathFp::min(BindLength - along * InputControlLenR * dt, MaxBindLen), MinBindLen);
  }
  // Only the input across the rope adds speed; the part along it has already gone into the length.
  Fp2 velocity = position.m_gravitySpeed + (input - up * Fp2(along)) * Fp2(InputControlSpeedR) * Fp2(dt);
  // A slack rope does nothing. At a distance of 2.5 on a length of 2, the actor is drawn in by 0.5
  // and loses its speed along the rope, so that only the swing across it remains.
  if (const Fp stretch = length - BindLength; stretch > Fp::Zero) {
    position.AddMove(up * Fp2(stretch));
    velocity -= up * Fp2(MathFp::dot(velocity, up));
  }
  const Fp pull = length - EllasticLenBias;
  // The spring acts for just 0.1 seconds after letting go of an input that led away from the
  // anchor. It grows with the distance beyond EllasticLenBias: at a distance of 3, with the
  // defaults, pull is 2 and the gain is 20 per second.
  const bool isReleased = !hasInput && m_lastReleaseDirEllaps < Fp::Point1 && MathFp::dot(m_lastInpDir, up) < Fp::Zero;
  if (isReleased && pull > Fp::Zero) velocity += up * Fp2(Ellastic) * Fp2(dt) * Fp2(pull);
  velocity.y += ManualGravity * dt;
  position.ForceSetCurrentPhysicsVelocity(velocity);
  // Right below the anchor the sign of x could change from frame to frame, so the facing stays
  // within 0.1.
  if (MathFp::abs(way.x) > Fp::Point1) actor->SetDirFp(MathFp::sign(way.x));
}

void ActorBattleModule_RopeHingeAndDynamicMove::updateSleep(Fp dt) {
  FSP_TRACK(1425, dt);
  // Without an action to change to, no idle time is counted.
  if (BreakChangeAction.empty()) return;
  const Ptr<ActorBase> actor = Actor();
  const bool isIdle = (!actor->Input || actor->Input->GetMoveDirSimple() == Fp2::zero) &&
                      MathFp::maxabscomponent(actor->ActorPosition->m_gravitySpeed) <= LowSpeedBreak;
  // Input or a speed above LowSpeedBreak on either axis starts the count again.
  m_sleepTime = isIdle ? m_sleepTime + dt : Fp::Zero;
  if (m_sleepTime > NoInputBreakTime) actor->ActionMgr->ChangeAction(BreakChangeAction);
}

// ---- On a chain. Only its look: it reckons with floats and changes nothing else.

Vector2 ActorBattleModule_DynamicChainToCaster::OwnerEnd() const {
  return Actor()->ActorModel->transform().TransformPoint({OwnerBindLocal.x, OwnerBindLocal.y, 0}).XY();
}

Vector2 ActorBattleModule_DynamicChainToCaster::CasterEnd() const {
  const auto curve = [this](const char* name, float otherwise) {
    // A curve of the caster's current action can move its end of the chain; the offset given to
    // Start is the fallback.
    return PvpDefine::GetFloatSafe(Caster->ActionMgr->GetCurveValue(name, PvpDefine::GetFpSafe(otherwise)));
  };
  const float x = curve("chaindx", CasterBindGlobal.x) * Caster->Dir(), y = curve("chaindy", CasterBindGlobal.y);
  return Caster->ActorModel->transform().TransformPoint({x, y, 0}).XY();
}

void ActorBattleModule_DynamicChainToCaster::Start(Ptr<ActorBase> caster, const std::string& effect, float ownerX,
                                                   float ownerY, float casterX, float casterY) {
  FSP_TRACK(1379, caster, ownerX, ownerY, casterX, casterY);
  Caster = caster;
  CasterBindGlobal = {casterX, casterY};
  OwnerBindLocal = {ownerX, ownerY};
  const Ptr<ActorBase> actor = Actor();
  if (!caster->ActorModel || !actor->ActorModel) return;
  const Vector2 casterEnd = caster->ActorModel->transform().TransformPoint({casterX, casterY, 0}).XY();
  // Just the two ends. Update adds the points between them once the distance asks for more links.
  Segs = {{.Pos = casterEnd}, {.Pos = OwnerEnd()}};
  const Ptr<BattleBase> battle = BattleBase::Cur;
  if (battle && battle->BattleScene) Vfx = battle->BattleScene->StartSceneEffectSimple(effect, actor->PositionFp());
  const Ptr<Transform> place = TransformOf(Vfx);
  // Stays null when there is no effect or no line in it, and Update then does nothing.
  VfxLine = place ? place->gameObject().GetComponentInChildren<LineRenderer2DEx>() : nullptr;
}

void ActorBattleModule_DynamicChainToCaster::ReStretch() {
  FSP_TRACK(1382);
  // Drops all points between the ends, so the next Update builds the chain afresh from a straight
  // line.
  if (Caster && Caster->ActorModel && Actor()->ActorModel) Segs = {{.Pos = CasterEnd()}, {.Pos = OwnerEnd()}};
}

void ActorBattleModule_DynamicChainToCaster::Update(Fp dt) {
  FSP_TRACK(1380, dt);
  const Ptr<ActorBase> actor = Actor();
  // At least two points are needed, as the steps below count back from the last index without a
  // check of their own.
  if (!Caster || !actor || !VfxLine || Segs.size() < 2) return;
  updateCasterAndChainDrag();
  updateOwnerDragAndEnlongByLastHangRegion();
  updateSeperateHangRegionsAndDestPos();
  updateHang(PvpDefine::GetFloatSafe(dt));
  updateVfxLine();
}

void ActorBattleModule_DynamicChainToCaster::tryDragOneNodeTowards(SegNode& node, Vector2 towards) {
  FSP_TRACK(1383);
  // A link may stretch by a tenth before it drags, 1.32 for a length of 1.2. The point is put at
  // exactly that distance, on the line it was already on, and leaves the ground.
  const float longest = ChainNodeLen * 1.1f;
  node.Pos = towards + (node.Pos - towards).Normalized() * longest;
  node.Vel = {};
  node.NodeSt = SegNodeSt::Air;
}

void ActorBattleModule_DynamicChainToCaster::updateCasterAndChainDrag() {
  FSP_TRACK(1384);
  const auto fix = [](SegNode& node, Vector2 position) {
    node.Pos = position;
    node.Vel = {};
    node.NodeSt = SegNodeSt::Fixed;
  };
  fix(Segs.front(), CasterEnd());
  fix(Segs.back(), OwnerEnd());
  // Runs from the caster outwards, so a pull passes down the whole chain in one go. The link to
  // the owner's end isn't checked here; the next step fills that gap with new points.
  for (size_t i = 1; i + 1 < Segs.size(); ++i) {
    SegNode& before = Segs[i - 1];
    if ((Segs[i].Pos - before.Pos).Magnitude() <= ChainNodeLen * 1.1f) continue;
    tryDragOneNodeTowards(Segs[i], before.Pos);
    // A neighbour that lay on the ground is freed along with the dragged point, so that it can
    // hang and be moved too.
    if (before.NodeSt != SegNodeSt::Ground) continue;
    before.NodeSt = SegNodeSt::Air;
    before.Vel = {};
  }
}

void ActorBattleModule_DynamicChainToCaster::updateOwnerDragAndEnlongByLastHangRegion() {
  FSP_TRACK(1385);
  const size_t end = Segs.size() - 1;
  // Looks from the owner's end for the nearest point that isn't in the air. The caster's end was
  // just fixed, so the search stops there at the latest.
  size_t carried = end - 1;
  while (carried > 0 && Segs[carried].NodeSt == SegNodeSt::Air) --carried;
  // A distance of 6 with links of 1.2 needs 5. If 2 are there, 3 points are added at the owner's
  // end, just before its own point. Surplus points stay until Start or ReStretch sets the row
  // anew.
  const int32_t links = RoundHalfEven((Segs[end].Pos - Segs[carried].Pos).Magnitude() / ChainNodeLen);
  const SegNode added{.Pos = Segs[end].Pos, .NodeSt = SegNodeSt::Air};
  for (auto present = static_cast<int32_t>(end - carried); present < links; ++present) Segs.insert(Segs.end() - 1, added);
}

void ActorBattleModule_DynamicChainToCaster::updateSeperateHangRegionsAndDestPos() {
  FSP_TRACK(1386);
  const int32_t last = Segs.Count() - 1;
  const auto isInAir = [&](int32_t i) { return i < last && Segs[static_cast<size_t>(i)].NodeSt == SegNodeSt::Air; };
  // Each unbroken run of points in the air hangs between the points just before and after it. The
  // goals refer to indices, so this must come after the points were added.
  for (int32_t begin = 1; begin < last; ++begin) {
    if (!isInAir(begin)) continue;
    int32_t end = begin;
    while (isInAir(end)) ++end;
    const Vector2 from = Segs[static_cast<size_t>(begin - 1)].Pos, to = Segs[static_cast<size_t>(end)].Pos;
    const int32_t span = end - (begin - 1);
    for (int32_t i = begin; i < end; ++i) {
      SegNode& node = Segs[static_cast<size_t>(i)];
      node.HangStart = begin - 1;
      node.HangEnd = end;
      const int32_t fromStart = i - node.HangStart, nearest = std::min(fromStart, end - i);
      const float part = std::clamp(static_cast<float>(fromStart) / static_cast<float>(span), 0.0f, 1.0f);
      node.DestPosByHang = from + (to - from) * part;
      // The sag grows towards the middle: with a span of 4 the three points get 2, 3 and 2 times
      // the offset, so -0.2, -0.3 and -0.2. Rounding the span down to an even number keeps the
      // product even, so halving it loses nothing.
      node.DestPosByHang.y += HangOffsetOffsetParam * static_cast<float>((span / 2 * 2 - nearest + 1) * nearest / 2);
    }
    begin = end;
  }
}

void ActorBattleModule_DynamicChainToCaster::updateHang(float dt) {
  FSP_TRACK(1387, dt);
  using Mask = LayerHelper::LayerMaskEx;
  for (size_t i = 1; i + 1 < Segs.size(); ++i) {
    SegNode& node = Segs[i];
    if (node.NodeSt != SegNodeSt::Air) continue;
    const Vector2 pull = (node.DestPosByHang - node.Pos) * Ellasticity;
    const Vector2 velocity = (node.Vel + pull + Vector2(0, Gravity * dt)) * (1 - VDamp * dt), step = velocity * dt;
    const float length = step.Magnitude();
    // A step of no length has no direction to cast in, so it counts as no hit.
    const auto hit = length > 0
                         ? PhysicsUtility::Raycast(node.Pos, step * (1 / length), length, Mask::Solid | Mask::Passable)
                         : RaycastHit2DWarp();
    if (hit) {
      // Kept 0.1 off the surface, along its normal. On the ground the point is no longer moved by
      // this loop and carries its neighbours until a drag frees it.
      node.Pos = PvpDefine::GetVec2Safe(hit.point) + PvpDefine::GetVec2Safe(hit.normal) * 0.1f;
      node.Vel = {};
      node.NodeSt = SegNodeSt::Ground;
    } else {
      node.Pos += step;
      node.Vel = velocity;
    }
  }
}

void ActorBattleModule_DynamicChainToCaster::updateVfxLine() {
  FSP_TRACK(1388);
  VfxLine->Positions.clear();
  // The renderer wants points in its own space, while the chain is kept in world space.
  for (const SegNode& node : Segs) VfxLine->Positions.push_back(VfxLine->transform().InverseTransformPoint(node.Pos).XY());
  VfxLine->UpdateMesh();
}

void ActorBattleModule_DynamicChainToCaster::Release() {
  FSP_TRACK(1381);
  // Ends the look only. Without VfxLine, Update returns early, though the points and the caster
  // are still kept.
  if (Vfx) Vfx->Stop();
  Vfx = nullptr;
  VfxLine = nullptr;
}

void ActorBattleModule_DynamicChainToCaster::DebugDraw() { FSP_TRACK(1389); }

}  // namespace zarn

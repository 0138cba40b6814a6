/*
 * Gathers what a scene contributes to the camera and turns it into a position to follow and a
 * rectangle to stay in. Update refreshes the dirty blend points, then the regions, the merged
 * parameters and the choice of bounds if the target has moved or the regions are dirty, and last
 * moves Bounds towards that choice. Setters of bounds only mark them dirty and leave the work to
 * the next Update. GetFollowTargetPos is called separately and mixes the previous target into the
 * current one.
 */
#include "app/battle/camera/camera_param_mgr.h"

#include <limits>

#include "app/battle/camera/camera_director.h"
#include "app/battle/camera/camera_follow.h"
#include "app/battle/camera/camera_follow_multi.h"
#include "app/root/root_hooks.h"
#include "engine/anim/curve/smooth_damp.h"
#include "engine/core/log.h"

namespace zarn {
namespace {

constexpr float samePlace = 9.9999994e-11f;  // squared

Own<CameraParamMgr>& Held() {
  static Own<CameraParamMgr> instance;
  return instance;
}

[[maybe_unused]] const bool isLinked = [] {
  rootHooks.setCameraParameters = [](bool exists) { exists ? CameraParamMgr::Init() : CameraParamMgr::Uninit(); };
  return true;
}();

}  // namespace

void CameraExParam::Update(Ptr<CameraExParam> other) {
  if (!other) return;
  YOffsetSolid.Update(other->YOffsetSolid);
  YOffsetFalling.Update(other->YOffsetFalling);
  ZAbsolute.Update(other->ZAbsolute);
  ShadowLerpWhenFall.Update(other->ShadowLerpWhenFall);
  ShadowLerpWhenSolid.Update(other->ShadowLerpWhenSolid);
}

void CameraParamMgr::Init() {
  if (Held()) Log(LogLevel::Warning, "GamePlay", "CameraParamMgr Still Exist");
  Uninit();
  Held() = MakeOwn<CameraParamMgr>();
}
void CameraParamMgr::Uninit() { Held() = nullptr; }
void CameraParamMgr::Clean() { Held() = nullptr; }
Ptr<CameraParamMgr> CameraParamMgr::Instance() { return Held(); }

// ---- Each frame

void CameraParamMgr::Update(float dt) {
  if (BlendCamPointMgr.Dirty()) BlendCamPointMgr.Update();
  if (BlendFocusPointMgr.Dirty()) BlendFocusPointMgr.Update();
  bool hasMoved = false;
  if (CurFollowTarget) {
    const Vector3 place = CurFollowTarget->TargetPos(), way = place - m_lastFollowTargetPos;
    hasMoved = way.Dot(way) >= samePlace;
    m_lastFollowTargetPos = place;
  }
  // What a region contributes depends on where the target stands, so movement alone is enough to
  // start again. The regions go first, because the two calls after them read their parameters and
  // bounds.
  if (hasMoved || RegionParamMgr.Dirty()) {
    RegionParamMgr.Update();
    updateParam();
    ChooseBounds();
  } else if (m_boundsDirty) {
    ChooseBounds();
  }
  if (dt > 0) smoothBounds(dt);
}

void CameraParamMgr::ForceUpdate() {
  for (BlendPointMgr* points : {&BlendCamPointMgr, &BlendFocusPointMgr}) {
    for (const Ptr<CameraBlendPoint>& point : points->List) {
      if (point) point->ForceUpdate();
    }
  }
  Update(0);
}

void CameraParamMgr::updateParam() {
  // Each source is laid over those before it, and with equal priorities the later one wins. If the
  // director sets ZAbsolute to -10, the map to -12 and the region leaves it disabled, the result
  // is -12. Without the reset, values of a region already left would stay.
  Params->Reset();
  if (CameraDirector::Cur) Params->Update(CameraDirector::Cur->Param);
  Params->Update(m_mapParams);
  Params->Update(RegionParamMgr.Params);
}

void CameraParamMgr::SetMapParam(int32_t instanceId, Ref<CameraExParam> param) {
  m_mapParams = param;
  m_mapInstanceId = instanceId;
  updateParam();
}

void CameraParamMgr::UnsetMapParam(int32_t instanceId, Ref<CameraExParam>) {
  // When another map has set its parameters in the meantime, the one that leaves late must not
  // remove them.
  if (instanceId != m_mapInstanceId) return;
  m_mapParams = nullptr;
  updateParam();
}

void CameraParamMgr::SetDirty(bool bounds, bool param, bool blendFocus, bool blendCam) {
  m_boundsDirty |= bounds;
  RegionParamMgr.m_dirty |= bounds || param;
  BlendFocusPointMgr.m_dirty |= blendFocus;
  BlendCamPointMgr.m_dirty |= blendCam;
}

void CameraParamMgr::RegBlendPoint(Ptr<CameraBlendPoint> point) {
  // UnregBlendPoint asks BlendFocus again to find the manager, so a point has to give the same
  // answer from registration to removal.
  if (point) (point->BlendFocus() ? BlendFocusPointMgr : BlendCamPointMgr).Register(point);
}

void CameraParamMgr::UnregBlendPoint(Ptr<CameraBlendPoint> point) {
  if (point) (point->BlendFocus() ? BlendFocusPointMgr : BlendCamPointMgr).Unregister(point);
}

// ---- Whom it follows

void CameraParamMgr::RegFollowTarget(Ptr<CameraFollowTarget> target) {
  if (!target || ListFollowTarget.Contains(target)) return;
  ListFollowTarget.push_back(target);
  calcCurFollowTarget();
}

void CameraParamMgr::UnregFollowTarget(Ptr<CameraFollowTarget> target) {
  if (!ListFollowTarget.Remove(target)) return;
  if (target == CurFollowTarget) LastPos = target->GetLookPos();
  calcCurFollowTarget();
}

void CameraParamMgr::calcCurFollowTarget() {
  if (ListFollowTarget.empty()) return;
  Ptr<CameraFollowTarget> best;
  for (const Ptr<CameraFollowTarget>& target : ListFollowTarget) {
    // Only a strictly higher priority replaces the best so far, so among equals the one registered
    // first is kept: of 1, 3 and 3 the second is chosen.
    if (target && target->enabled() && (!best || target->Priority > best->Priority)) best = target;
  }
  if (!best) {
    LastFollowTarget = CurFollowTarget = nullptr;
  } else if (!CurFollowTarget) {
    CurFollowTarget = best;
    best->EffectImmediate();
  } else if (best != CurFollowTarget) {
    LastFollowTarget = std::exchange(CurFollowTarget, best);
    LastFollowTarget->EffectStop();
    best->EffectStart();
  }
}

Vector3 CameraParamMgr::GetFollowTargetPos(float dt) {
  const Ptr<CameraFollowTarget> target = CurFollowTarget;
  if (!target) return LastPos;
  target->CalculateLookPos(dt);
  LastPos = target->GetLookPos();
  const float weight = target->UpdateBlendWeight(dt);
  if (!LastFollowTarget) return LastPos;
  const float before = LastFollowTarget->UpdateBlendWeight(dt);
  // A target with an ease-in time is mixed in by its own weight; otherwise it gets what the weight
  // of the previous one leaves. With a share of 0.25, a new x of 8 and an old x of 0 give 8 * 0.25
  // + 0 * 0.75 = 2.
  const float share = target->EaseInTime > 0 ? weight : 1 - before;
  LastPos = LastPos * share + LastFollowTarget->GetLookPos() * (1 - share);
  if (share == 0) LastFollowTarget = nullptr;
  return LastPos;
}

// ---- Where it may go

void CameraParamMgr::SetLogicBounds(Rect rect, Ptr<Transform> bind, bool ignorePlayerPos, float alignX, float alignY) {
  if (!bind) return;
  // The two records take turns: the bounds before stay in the cache as a fallback, and the older
  // ones are overwritten. After A, B and C the current record holds C and the cache B.
  std::swap(LogicBoundsCur, LogicBoundsCache);
  LogicBoundsCur->Rect = rect;
  LogicBoundsCur->AlignRule = {alignX, alignY};
  LogicBoundsCur->BindTrans = bind;
  LogicBoundsCur->IgnorePlayerPos = ignorePlayerPos;
  LogicBoundsCur->Active = true;
  ScriptBounds->Active = false;
  m_boundsDirty = true;
}

void CameraParamMgr::ForceSetBounds(Rect rect) {
  ScriptBounds->Rect = rect;
  ScriptBounds->Active = true;
  LogicBoundsCur->Active = LogicBoundsCache->Active = false;
  m_boundsDirty = true;
}

void CameraParamMgr::UnforceSetBounds() {
  ScriptBounds->Active = false;
  LogicBoundsCur->Active = LogicBoundsCache->Active = true;
  m_boundsDirty = true;
}

Ref<CameraBoundsBase> CameraParamMgr::tryFindBounds() {
  m_boundsDirty = false;
  // The order of these checks is the ranking: script, region, current logic bounds, those before,
  // default. Logic bounds are tested against the target's position, so without a target they are
  // passed over.
  if (ScriptBounds->Enabled()) return ScriptBounds;
  if (RegionParamMgr.Dirty()) RegionParamMgr.Update();
  if (RegionParamMgr.Bounds) return RegionParamMgr.Bounds;
  if (!CurFollowTarget) return m_defBounds;
  const Vector3 target = CurFollowTarget->TargetPos();
  if (LogicBoundsCur->AppliesTo(target)) return LogicBoundsCur;
  return LogicBoundsCache->AppliesTo(target) ? Ref<CameraBoundsBase>(LogicBoundsCache) : m_defBounds;
}

void CameraParamMgr::ChooseBounds() {
  const Ref<CameraBoundsBase> found = tryFindBounds();
  if (CameraBoundsBase::AreEqual(found, m_tgtBounds)) return;
  // Null as long as there were no bounds to move away from; smoothBounds then takes the first
  // choice over at once instead of gliding to it.
  m_preBounds = Bounds;
  // A copy: logic bounds are written anew when the next ones are set.
  m_tgtBounds = MakeRef<CameraBoundsBase>(found->Rect, found->AlignRule);
}

void CameraParamMgr::smoothBounds(float dt) {
  if (CameraBoundsBase::AreEqual(Bounds, m_tgtBounds)) {
    m_bSmoothV4 = {};
    m_bSmoothV2 = {};
  } else if (!m_preBounds) {
    FinishSmoothBounds();
  } else {
    Bounds->Rect = SmoothRect(Bounds->Rect, m_tgtBounds->Rect, m_bSmoothV4, DefSmoothTime, dt);
    const auto damp = [dt](float from, float to, float& velocity) {
      return SmoothDamp(from, to, velocity, DefSmoothTime, std::numeric_limits<float>::infinity(), dt);
    };
    Bounds->AlignRule.x = damp(Bounds->AlignRule.x, m_tgtBounds->AlignRule.x, m_bSmoothV2.x);
    Bounds->AlignRule.y = damp(Bounds->AlignRule.y, m_tgtBounds->AlignRule.y, m_bSmoothV2.y);
  }
}

void CameraParamMgr::FinishSmoothBounds() {
  m_bSmoothV4 = {};
  m_bSmoothV2 = {};
  if (!m_tgtBounds) {
    Bounds = nullptr;
    return;
  }
  if (!Bounds) Bounds = CameraBoundsBase::Zero();
  // The values are copied and the object isn't shared, as smoothBounds writes into Bounds and
  // would otherwise change its own goal.
  Bounds->Copy(*m_tgtBounds);
}

Rect CameraUtil::GetCameraBounds() {
  const Ptr<CameraParamMgr> parameters = CameraParamMgr::Instance();
  return parameters && parameters->Bounds ? parameters->Bounds->Rect : Rect();
}

void CameraUtil::SetCameraFollowMultiPlayers(Ptr<CameraFollowMultiPlayer> follower, bool reset, Ptr<PlayerObj> player1,
                                             Ptr<PlayerObj> player2, Ptr<PlayerObj> player3, Ptr<PlayerObj> player4) {
  List<Ptr<PlayerObj>> players;
  for (const Ptr<PlayerObj>& player : {player1, player2, player3, player4}) {
    // Empty places are dropped here, since the list version appends what it gets without checking.
    if (player) players.push_back(player);
  }
  SetCameraFollowMultiPlayersByList(follower, reset, players);
}

void CameraUtil::SetCameraFollowMultiPlayersByList(Ptr<CameraFollowMultiPlayer> follower, bool reset,
                                                   const List<Ptr<PlayerObj>>& players) {
  if (!follower) return;
  if (reset) follower->PlayerFollowing.clear();
  for (const Ptr<PlayerObj>& player : players) follower->PlayerFollowing.push_back(player);
}

}  // namespace zarn

/*
 * Runs the scripted movements of an actor and recycles the objects behind them. A manager asks the
 * factory for a motion of the wanted type, which comes from a pool or is made new, is initialised
 * from its data and joins the manager's list. Update then ticks the listed motions, adds up the
 * moves they ask for, hands the sums to the actor's position and returns ended motions to their
 * pool. The pools are shared by the managers of all actors. Presets give motion data by name from
 * a loaded asset.
 */
#include "app/battle/actor/motion/actor_motion.h"

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/motion/curve_motions.h"
#include "app/battle/actor/motion/simple_motions.h"
#include "app/battle/actor/motion/target_motions.h"
#include "app/battle/actor/motion/trace_motion.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/data_assets.h"
#include "app/battle/player/actor_target_mgr.h"
#include "fixed/fp_math.h"

namespace zarn {
namespace {

// A kind of motion, with those of it that are idle
struct MotionKind {
  AddMotionType type;
  Ref<ActorMotion> (*make)();
  List<Ref<ActorMotion>> pool = {};
};

// Gives the kinds one common signature, so that a plain function pointer in the table can make any
// of them.
template <class M> Ref<ActorMotion> Make() { return MakeRef<M>(); }

// A type without a row here cannot be created: CreateMotion then returns null.
MotionKind kinds[] = {
    {AddMotionType::Immediate, &Make<ActorMotion_Immediate>},
    {AddMotionType::SetPos, &Make<ActorMotion_SetPos>},
    {AddMotionType::Linear, &Make<ActorMotion_Linear>},
    {AddMotionType::Ease, &Make<ActorMotion_Ease>},
    {AddMotionType::Shake, &Make<ActorMotion_Shake>},
    {AddMotionType::ParabFix, &Make<ActorMotion_ParabFix>},
    {AddMotionType::ParabFree, &Make<ActorMotion_ParabFree>},
    {AddMotionType::ParabTarget, &Make<ActorMotion_ParabTarget>},
    {AddMotionType::TeleportToTarget, &Make<ActorMotion_TeleportToTarget>},
    {AddMotionType::FollowTarget, &Make<ActorMotion_FollowTarget>},
    {AddMotionType::FollowTargetSimple, &Make<ActorMotion_FollowTargetSimple>},
    {AddMotionType::TrackTarget, &Make<ActorMotion_TrackTarget>},
    {AddMotionType::TrackWithMomentum, &Make<ActorMotion_TrackWithMomentum>},
    {AddMotionType::Curve, &Make<ActorMotion_Curve>},
    {AddMotionType::CircleCurve, &Make<ActorMotion_CircleCurve>},
    {AddMotionType::CircleCurveWithChangingRiadius, &Make<ActorMotion_CircleCurveWithChangingRadius>},
    {AddMotionType::Crawl, &Make<ActorMotion_Crawl>},
};

// Returns null for a type that has no row, such as None, so callers have to check.
MotionKind* FindKind(AddMotionType type) {
  for (MotionKind& kind : kinds) {
    if (kind.type == type) return &kind;
  }
  return nullptr;
}

}  // namespace

// ---- One motion

void ActorMotion::InitWithParams(Ptr<ActorMotionMgr> owner, Ptr<AddMotionData> motionData) {
  FSP_TRACK(2736, owner, motionData);
  Owner = owner;
  CanInterrupt = motionData->CanInterrupt;
  InheriteRemainingSpeedWhenMotionEnds = motionData->InheriteRemainingSpeedWhenMotionEnds;
  IsActiveAction = motionData->IsActiveAction;
  Tag = motionData->Tag;
  // A pooled motion still carries the clock and the end flag of its last run. Without this reset
  // it would end at once when used again.
  Time = 0;
  Ended = false;
}

// Leaves the move as the caller passed it, which is zero in Update.
void ActorMotion::TickFrame(Fp deltaTime, Fp2&) { FSP_TRACK(2737, deltaTime); }

// From here until the next InitWithParams the motion has no actor, so Actor() must not be called.
void ActorMotion::OnRecycle() {
  FSP_TRACK(2738);
  Owner = nullptr;
}

ActorBase& ActorMotion::Actor() const { return *Owner->Owner; }

// With duration 1, Time 0.9 and a step of 0.2, Time is capped at 1 and the motion ends. With
// duration -1, Time becomes -1 on each tick and the result is true, but Ended stays false. A false
// result therefore also tells the caller that the duration is above zero and can be divided by.
bool ActorMotion::RunTo(Fp duration, Fp deltaTime) {
  Time = MathFp::min(Time + deltaTime, duration);
  if (Time < duration) return false;
  Ended = duration >= Fp::Zero;
  return true;
}

// An offset as the actor sees its target goes before one in the target's own frame.
Fp2 ActorMotion::GetTargetPosByOffset(Ptr<ActorBase> targ, ActorBindPos bindPos, Fp2 offsetByCasterDir,
                                      Fp2 offsetByTargetDir) {
  FSP_TRACK(2739, targ, static_cast<int32_t>(bindPos), offsetByCasterDir, offsetByTargetDir);
  Moxa::Debug::LogTool::Assert(static_cast<bool>(targ), "targ is null");
  const Fp2 point = targ->GetGlobalPosByBindPosType(bindPos);
  if (offsetByCasterDir != Fp2::zero) {
    // A positive x leads past the target and a negative one stops short of it: with the actor at 4
    // and the target at 10, 2 gives 12 and -2 gives 8.
    const Fp away = MathFp::sign(point.x - Actor().PositionFp().x);
    return {point.x + offsetByCasterDir.x * away, point.y + offsetByCasterDir.y};
  }
  return offsetByTargetDir != Fp2::zero ? point + targ->TransformDirToGlobal(offsetByTargetDir) : point;
}

void ActorMotion::refreshOriginPos(MotionCurveOrigin origin, ActorBindPos bindPos, Fp2& refOriginPos) {
  FSP_TRACK(2740, static_cast<int32_t>(origin), static_cast<int32_t>(bindPos));
  Ptr<ActorBase> followed;
  if (origin == MotionCurveOrigin::FollowTarget) followed = Actor().TargetMgr->GetDefaultTarget();
  if (origin == MotionCurveOrigin::FollowCaster) followed = Actor().Caster();
  // If there is nobody to follow, the last known point stays in use. StartPosition likewise leaves
  // it untouched.
  if (followed) refOriginPos = followed->GetGlobalPosByBindPosType(bindPos);
  if (origin == MotionCurveOrigin::GlobalOrigin) refOriginPos = {};
}

// Needs Owner, so the base InitWithParams has to run first. The facing is taken once, and a later
// turn of the actor does not mirror the path.
void PlacedMotion::Read(AddMotionData& data) {
  m_durationSec = data.DurationEx.Evaluate();
  m_origin = data.CurveOrigin;
  m_curveDir = data.CurveDir;
  m_TargetBindPos = data.TrackTargetBindPos;
  m_originPosCached = Actor().PositionFp();
  m_face = Actor().DirFp();
}

Fp2 PlacedMotion::PlaceAt(Fp2 offset) const {
  // With m_face at -1, an offset of (3, 1) from (10, 0) leads to (7, 1).
  if (m_curveDir == MotionCurveDirection::FaceDir) offset.x *= m_face;
  return m_originPosCached + offset;
}

// ---- Those of an actor

ActorMotionMgr::ActorMotionMgr(Ptr<ActorBase> owner) : Owner(owner) { FSP_TRACK(2741, owner); }

// They only ask for moves. The actor's position makes them later in the frame, so all see it where it began.
ActorMotionMgr::FrameUpdateResult ActorMotionMgr::Update(Fp startTime, Fp endTime) {
  FSP_TRACK(2742, startTime, endTime);
  FrameUpdateResult& result = m_FrameUpdateRes;
  result.Clear();
  const Fp deltaTime = endTime - startTime;
  if (deltaTime <= Fp::Zero || MotionList.empty()) return result;
  result.MotionCount = MotionList.Count();
  // Counting down keeps a removal at i from shifting the motions that are still to be visited.
  for (int32_t i = MotionList.Count(); i-- > 0;) {
    if (i >= MotionList.Count()) continue;  // a script that a motion calls may stop others
    // Holds its own reference, because the tick may lead to the motion being dropped from the
    // list.
    const Ref<ActorMotion> motion = MotionList[i];
    Fp2 move;
    motion->TickFrame(deltaTime, move);
    (motion->IsActiveAction ? result.DeltaMoveActive : result.DeltaMovePassive) += move;
    if (!motion->Ended) continue;
    // The move of the last frame becomes a speed: 0.1 within 0.02 gives 5.
    if (motion->InheriteRemainingSpeedWhenMotionEnds) result.InheritVelocity += move / Fp2(deltaTime);
    // Remove fails if the motion was already dropped during its tick. Releasing it again would put
    // it into the pool twice, and two users could then get the same object.
    if (MotionList.Remove(motion)) ActorMotionFactory::ReleaseMotion(motion);
    ++result.JustEndedCount;
  }
  result.MotionRemainCount = MotionList.Count();
  if (result.DeltaMovePassive != Fp2::zero) Owner->ActorPosition->AddMove(result.DeltaMovePassive);
  if (result.DeltaMoveActive != Fp2::zero) {
    // The scale applies only to what the position receives. With a ratio of 0.5, a wanted move of
    // 0.2 is passed on as 0.1, while the result still reports 0.2.
    const Fp2 scale = Owner->BuffMgr ? Owner->BuffMgr->BuffAttr.ActiveDeltaMoveRatio : Fp2::one;
    Owner->ActorPosition->AddMove(result.DeltaMoveActive * scale);
  }
  return result;
}

// Returns null if the actor resists being moved or if the type is unknown. The resistance is
// tested only here, so motions already in the list run on.
Ptr<ActorMotion> ActorMotionMgr::CreateMotion(Ptr<AddMotionData> motionData) {
  FSP_TRACK(2743, motionData);
  if (Owner->Attr->GetResistance(ActorAttrResistance::FixPosition)) return {};
  const Ref<ActorMotion> motion = ActorMotionFactory::CreateMotion(motionData, this);
  if (motion) MotionList.push_back(motion);
  return motion;
}

template <class F> void ActorMotionMgr::Drop(F&& isMeant) {
  for (size_t i = MotionList.size(); i-- > 0;) {
    // This reference keeps the motion alive between leaving the list and entering the pool.
    const Ref<ActorMotion> motion = MotionList[i];
    if (!isMeant(*motion)) continue;
    MotionList.RemoveAt(i);
    ActorMotionFactory::ReleaseMotion(motion);
  }
}

void ActorMotionMgr::OnActionChanged() {
  FSP_TRACK(2744);
  Drop([](const ActorMotion& motion) { return motion.CanInterrupt; });
}

// Releases all motions, also those that a change of action would leave running.
void ActorMotionMgr::Clear() {
  for (const Ref<ActorMotion>& motion : MotionList) ActorMotionFactory::ReleaseMotion(motion);
  MotionList.clear();
}

void ActorMotionMgr::StopByTag(const std::string& tag) {
  FSP_TRACK(2745);
  // Motions without a tag have an empty one, so an empty argument would otherwise stop all of
  // them.
  if (!tag.empty()) Drop([&](const ActorMotion& motion) { return motion.Tag == tag; });
}

const List<Ptr<ActorMotion>>& ActorMotionMgr::FindByTag(const std::string& tag) {
  FSP_TRACK(2746);
  s_ListReturnCache.clear();
  for (const Ref<ActorMotion>& motion : MotionList) {
    if (!tag.empty() && motion->Tag == tag) s_ListReturnCache.push_back(motion);
  }
  return s_ListReturnCache;
}

// Measures the speed by a last small step.
bool ActorMotionMgr::StopMotionAndConvertToPhysicalVelocity(Ptr<ActorMotion> motion, Fp2& remainVel) {
  FSP_TRACK(2747, motion);
  remainVel = {};
  const Ref<ActorMotion> held(motion);
  if (!held || !MotionList.Contains(held)) return false;
  Fp2 move;
  // The step lasts 0.01, hence the factor of 100: a move of 0.03 means a speed of 3. The move
  // itself is not passed to the actor's position.
  held->TickFrame(Fp::Point01, move);
  remainVel = move * Fp2(100);
  if (MotionList.Remove(held)) ActorMotionFactory::ReleaseMotion(held);
  return true;
}

bool ActorMotionMgr::IsAllMotionEnded() const {
  FSP_TRACK(2748);
  return std::any_of(MotionList.begin(), MotionList.end(), [](const Ref<ActorMotion>& motion) { return motion->Ended; });
}

void ActorMotionMgr::DebugDump(std::string&) { FSP_TRACK(2749); }

// ---- Their pools

Ref<ActorMotion> ActorMotionFactory::CreateMotion(Ptr<AddMotionData> motionData, Ptr<ActorMotionMgr> owner) {
  FSP_TRACK(2750, owner, motionData);
  MotionKind* kind = FindKind(motionData->MotionType);
  if (kind == nullptr) return {};
  Ref<ActorMotion> motion;
  if (kind->pool.empty()) {
    motion = kind->make();
    // Set only on creation, since a motion goes back to the pool of its own kind and never changes
    // it.
    motion->Kind = kind->type;
  } else {
    motion = kind->pool.back();
    kind->pool.pop_back();
  }
  motion->InitWithParams(owner, motionData);
  return motion;
}

// The caller must also take the motion off its list, or the next CreateMotion could hand out an
// object that is still being ticked there.
void ActorMotionFactory::ReleaseMotion(Ref<ActorMotion> motion) {
  FSP_TRACK(2751, Ptr<ActorMotion>(motion));
  if (!motion) return;
  motion->OnRecycle();
  if (MotionKind* kind = FindKind(motion->Kind)) kind->pool.push_back(motion);
}

// Drops only idle motions. Those still running enter the emptied pools when they are released.
void ActorMotionFactory::ClearPools() {
  FSP_TRACK(2752);
  for (MotionKind& kind : kinds) kind.pool.clear();
}

// ---- Motions by name

Ptr<MotionDataPresetAsset> MotionDataPresetAsset::GetAsset() {
  FSP_TRACK(2753);
  return LoadBattleData<MotionDataPresetAsset>("Actor/MotionDataPreset");
}

void MotionDataPresetAsset::OnValidate() {
  FSP_TRACK(2754);
  for (const Ref<AddMotionDataWithId>& preset : MotionList) preset->Data->ConvertCurves();
}

// Loads on first use. If the asset is missing, the empty instance stays, and loading is not tried
// again until ClearCache or ReloadConf is called.
Ptr<MotionDataPresetConfig> MotionDataPresetConfig::Instance() {
  FSP_TRACK(2755);
  if (!s_Instance) {
    s_Instance = MakeRef<MotionDataPresetConfig>();
    s_Instance->ReloadConf();
  }
  return s_Instance;
}

void MotionDataPresetConfig::ClearCache() {
  FSP_TRACK(2756);
  s_Instance = nullptr;
}

// Of each id the first.
void MotionDataPresetConfig::ReloadConf() {
  FSP_TRACK(2757);
  const Ref<MotionDataPresetAsset> asset(MotionDataPresetAsset::GetAsset());
  // Comes before the check of the asset, so a failed reload leaves no presets rather than old
  // ones.
  m_map.clear();
  if (!asset) return;
  asset->OnValidate();
  m_AssetList.push_back(asset);
  for (const Ref<AddMotionDataWithId>& preset : asset->MotionList) m_map.try_emplace(preset->Id, preset->Data);
}

// Returns null for an unknown id. The data is shared with the asset, so a change made to it
// affects later motions of that name too.
Ptr<AddMotionData> MotionDataPresetConfig::Find(const std::string& idx) const {
  FSP_TRACK(2758);
  const Ref<AddMotionData>* data = m_map.Find(idx);
  return data ? Ptr<AddMotionData>(*data) : nullptr;
}

}  // namespace zarn

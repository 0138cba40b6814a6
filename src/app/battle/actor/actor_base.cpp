/*
 * Runs the part of an actor that its kinds share: what it takes from its settings, how it turns,
 * moves, sounds and is hit, and how a frame passes. Direction and place are held in fixed point;
 * the setters store them first and then copy them as floats to the model, if there is one.
 * UpdateAll runs the logic and then the picture, and the logic settles the timing before actions
 * and other components use it. Most components come from InitPubComponents, so that has to run
 * before the first frame.
 */
#include "app/battle/actor/actor_base.h"

#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/value_holders.h"
#include "app/battle/actor/actor_action_collider.h"
#include "app/battle/actor/actor_attack_box_manager.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_delay_actions.h"
#include "app/battle/actor/actor_dir.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/actor_timing.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/actor/modules/battle_module.h"
#include "app/battle/actor/motion/actor_motion.h"
#include "app/battle/actor/trace_action.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/actor/view/visual_manager.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_statistic.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_replace_mgr.h"
#include "engine/core/format.h"
#include "framework/debug/log_tool.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

std::string NameOf(const Ptr<GameActionLogic>& action) { return action ? action->Name : std::string(); }

}  // namespace

// Direction and tags exist from here on, before InitPubComponents makes the rest. The types need
// zarn:: because members of the same name hide them.
ActorBase::ActorBase()
    : ActorSettings(MakeOwn<zarn::ActorSettings>()), ActorDir(MakeOwn<zarn::ActorDir>()), TagMgr(MakeOwn<ActorTagMgr>()) {}

ActorBase::~ActorBase() = default;

std::string ActorBase::ToString() const {
  FSP_TRACK(146);
  return ActorSettings ? ActorSettings->Description : std::string();
}

// What it was made from

std::string ActorBase::ActionGroupID() const {
  return ActorSettings && !ActorSettings->ActionGroupName.empty() ? ActorSettings->ActionGroupName : m_actionGroupID;
}

std::string ActorBase::ActionScriptName() const {
  // Falls back to m_actionGroupID itself, not to ActionGroupID(). With ActionGroupName "a", an
  // empty ScriptName and m_actionGroupID "b", the group is "a" and the script "b".
  return ActorSettings && !ActorSettings->ScriptName.empty() ? ActorSettings->ScriptName : m_actionGroupID;
}

std::string ActorBase::ActorName() const { return ActorSettings ? ActorSettings->Name : std::string(); }

int32_t ActorBase::BaseID() const { return ActorSettings ? ActorSettings->BaseID : 0; }

Fp2 ActorBase::BornPosition() const { return ActorSettings ? ActorSettings->Position : m_logicPosition; }

// Takes over the root of the new caster, so a chain keeps its first link: if the first actor casts
// the second and the second the third, the third gets the first as root. The root is copied now
// and does not follow later changes. A null caster clears the direct link but leaves the root.
void ActorBase::SetCaster(Ptr<ActorBase> caster) {
  m_Caster = caster;
  if (caster) m_rootCaster = caster->RootCaster();
}

Ptr<ActorBase> ActorBase::RootCaster() const { return m_rootCaster ? m_rootCaster : const_cast<ActorBase*>(this); }

// Forgets the caster but not the root, so RootCaster answers as before. The argument serves the
// trace alone.
void ActorBase::NotifyCasterDie(Ptr<ActorBase> caster) {
  FSP_TRACK(167, caster);
  SetCaster(nullptr);
}

void ActorBase::ChangeFaction(int32_t fac) {
  FSP_TRACK(162, fac);
  Faction = fac;
}

// What is seen and heard of it

Ptr<ActorEffectMgr> ActorBase::EffectMgr() const {
  return ActorModel ? Ptr<ActorEffectMgr>(ActorModel->EffectMgr) : nullptr;
}

Ptr<ActorVisualBase> ActorBase::Renderer() const { return ActorModel ? ActorModel->Renderer : nullptr; }

Ptr<SonavoxAudioAssist> ActorBase::AudioAssist() const {
  return ActorModel && m_AudioActiveState ? ActorModel->AudioAssist : nullptr;
}

Ptr<GameObject> ActorBase::gameObject() const { return ActorModel ? &ActorModel->gameObject() : nullptr; }

void ActorBase::UpdateVisual(DeltaTimeAndScale delta) {
  if (!CinemaControl && ActorModel) ActorModel->UpdateModel(delta);
}

int32_t ActorBase::PlayAudio(const std::string& audioCue) {
  FSP_TRACK(147);
  // Two mutes work here: the audio state, switched by SetAudioActive, and the NoAudio resistance,
  // which needs Attr to exist.
  const bool isMute = !m_AudioActiveState || (Attr && Attr->GetResistance(ActorAttrResistance::NoAudio));
  if (audioCue.empty() || !ActorModel || isMute) return InvalidPlayback;
  // A copy, because the replacement is written into the string and the caller's cue is const.
  std::string cue = audioCue;
  if (ReplaceMgr) ReplaceMgr->AudioReplace.TryReplace(cue);
  return ActorModel->PlayAudio(cue);
}

// A cue given by number goes straight to the model, without the replacements and the NoAudio test
// that a named cue goes through.
int32_t ActorBase::TsPlayAudio(int32_t cueId) {
  FSP_TRACK(148, cueId);
  return ActorModel && m_AudioActiveState ? ActorModel->TsPlayAudio(cueId) : InvalidPlayback;
}

void ActorBase::SetRendererRotation(Fp rot) {
  FSP_TRACK(181, rot);
  m_RendererRotation = rot;
  if (const auto renderer = Renderer()) {
    renderer->transform().SetLocalEulerAngles({0, 0, PvpDefine::GetFloatSafe(rot)});
  }
}

bool ActorBase::EffectBaseReplace(std::string& effName) {
  return ReplaceMgr && !effName.empty() && ReplaceMgr->EffReplace.TryReplace(effName);
}

// True says that the actor wears a skin, not that the name has changed. ActorSettings must be set.
bool ActorBase::EffectSkinReplace(std::string& effName) {
  const SkinReplaceInfo& skin = ActorSettings->SkinReplaceInfo;
  if (skin.SkinName.empty()) return false;
  effName = skin.EffectSkinReplace(effName);
  return true;
}

void ActorBase::SyncTransform() {
  const auto smoothing = SmoothObject ? VisualManager::Instance() : nullptr;
  if (!smoothing) return;
  const Fp3 place(m_logicPosition.x, m_logicPosition.y, 0);
  smoothing->AddVisualInfo(SmoothObject, place, {}, place, QuaternionFp(DirFp(), 0, 0, 0), false,
                           ActionMgr->CurrentActionName());
}

// Its direction: always left or right, whatever the way it flies

Fp ActorBase::DirFp() const {
  // Before the first turn ActorDir may hold zero. Others multiply by this value, as
  // TransformPointToLocal does, and zero would wipe out x, so it counts as facing the positive
  // side.
  const Fp dir = ActorDir->Dir();
  return dir == Fp::Zero ? Fp::One : dir;
}

void ActorBase::SetDirFp(Fp dir) {
  if (dir == Fp::Zero || (Attr && Attr->GetResistance(ActorAttrResistance::FixFace))) return;
  const Fp before = ActorDir->Dir();
  const bool isChanged = ActorDir->ChangeDir(dir);
  // The model may have been turned ahead of the logic. Now that a real direction has arrived, the
  // model is set right even if the logic direction stays the same, a case in which OnDirChanged
  // does not run.
  if (PreDir) {
    PreDir = false;
    refreshVisualTransformScale();
  }
  if (!isChanged) return;
  const Fp after = ActorDir->Dir();
  OnDirChanged(before, after);
  if (Logger) Logger->Log({}, Format("dir {0}-> {1}", static_cast<int32_t>(before), static_cast<int32_t>(after)));
}

float ActorBase::Dir() const { return PvpDefine::GetFloatSafe(DirFp()); }

void ActorBase::SetDir(float dir) { SetDirFp(PvpDefine::GetFpUnknown(dir)); }

void ActorBase::FixPreDir() {
  if (!PreDir) return;
  PreDir = false;
  refreshVisualTransformScale();
}

void ActorBase::FixPreAnim() { PreRunAnim = false; }

void ActorBase::OnDirChanged(Fp oldDir, Fp newDir) {
  FSP_TRACK(173, oldDir, newDir);
  refreshVisualTransformScale();
}

void ActorBase::refreshVisualTransformScale() {
  FSP_TRACK(174);
  setVisualTransformScale(Dir());
}

void ActorBase::setVisualTransformScale(float dir) {
  FSP_TRACK(175, dir);
  if (!ActorModel || !ActorModel->VisualTransform) return;
  Vector3 scale = ActorModel->VisualTransform->localScale();
  // Thanks to the absolute value, repeated calls give the same result: x of -1.5 becomes 1.5 with
  // dir 1 and stays -1.5 with dir -1. The size survives as long as dir is 1 or -1.
  scale.x = std::abs(scale.x) * dir;
  ActorModel->VisualTransform->SetLocalScale(scale);
}

// Its place

void ActorBase::SetPositionFp(Fp2 position) {
  m_logicPosition = position;
  const Ptr<GameObject> object = gameObject();
  if (!object) return;
  const Vector2 seen = PvpDefine::GetVec2Safe(position);
  object->transform().SetPosition({seen.x, seen.y, 0});
}

Vector2 ActorBase::Position() const { return PvpDefine::GetVec2Safe(m_logicPosition); }

void ActorBase::SetPosition(Vector2 position) { SetPositionFp(PvpDefine::GetFp2Unknown(position)); }

// Unlike SetPositionFp, which puts z to 0, this keeps the given z on the object. The actor must
// have a model.
void ActorBase::SetPostionVector3(Vector3 pos) {
  FSP_TRACK(189, pos.x, pos.y, pos.z);
  m_logicPosition = PvpDefine::GetFp2Safe({pos.x, pos.y});
  gameObject()->transform().SetPosition(pos);
}

void ActorBase::SetPositionTeleport(Vector2 pos) {
  FSP_TRACK(193, pos.x, pos.y);
  SetPosition(pos);
  Renderer()->OnTeleport();
}

void ActorBase::SetScale(Fp scale) {
  m_currentScale = scale;
  if (!ActorModel || !ActorModel->VisualTransform) return;
  const float size = PvpDefine::GetFloatSafe(scale);
  // The sign of x carries the direction: size 2 with Dir at -1 gives -2, 2, 2. Later turns keep
  // this size.
  ActorModel->VisualTransform->SetLocalScale({size * Dir(), size, size});
}

void ActorBase::ChangeSceneCollideSize(Fp2 size) {
  FSP_TRACK(144, size);
  SceneCollideSize = size;
}

void ActorBase::ChangeSceneColliderSize(Fp2 size) {
  FSP_TRACK(165, size);
  SceneCollideSize = size;
}

void ActorBase::ChangeDefaultSceneCollideSize(Fp2 size) {
  FSP_TRACK(145, size);
  DefaultSceneCollideSize = size;
}

RectFp ActorBase::GlobalSceneColliderRect() const {
  // The position is the middle of the lower edge. At 10, 2 with a size of 4 by 6 the corner is 8,
  // 2, and the box reaches 12 and 8.
  return {m_logicPosition.x - SceneCollideSize.x * Fp::Point5, m_logicPosition.y, SceneCollideSize.x, SceneCollideSize.y};
}

Fp2 ActorBase::TransformDirToGlobal(Fp2 localDir, ActorGetDirectionType dirType) {
  return ActorDir->TransformDirToGlobal(localDir, dirType);
}

Fp2 ActorBase::TransformDirToLocal(Fp2 localDir, ActorGetDirectionType dirType) {
  FSP_TRACK(180, localDir, static_cast<int32_t>(dirType));
  return ActorDir->TransformDirToLocal(localDir, dirType);
}

Fp2 ActorBase::TransformPointToGlobal(Fp2 localPos, ActorGetDirectionType dirType) {
  return m_logicPosition + TransformDirToGlobal(localPos, dirType);
}

Fp2 ActorBase::TransformPointToLocal(Fp2 globalPos) {
  FSP_TRACK(179, globalPos);
  // With a direction of 1 or -1, multiplying undoes the mirroring. An actor at 10, 0 facing -1
  // gets 3, 1 for the global point 7, 1, which is in front of it.
  return {(globalPos.x - m_logicPosition.x) * DirFp(), globalPos.y - m_logicPosition.y};
}

Fp2 ActorBase::GetGlobalPosByBindPosType(ActorBindPos bindPos) {
  if (bindPos == ActorBindPos::Center) {
    // The offset grows with the scale, while SceneCollideSize is used as it is. Offset 0.5, 0 with
    // scale 2 and height 4 gives the local point 1, 2, which is then turned to the actor's
    // direction.
    const Fp2 offset = ActorSettings->CenterOffset * m_currentScale;
    return TransformPointToGlobal({offset.x, offset.y + SceneCollideSize.y * Fp::Point5});
  }
  if (bindPos == ActorBindPos::Top) return {m_logicPosition.x, m_logicPosition.y + SceneCollideSize.y};
  const bool isTop = bindPos == ActorBindPos::BehitBoxTop, isBottom = bindPos == ActorBindPos::BehitBoxBottom;
  const bool isOfBody = isTop || isBottom || bindPos == ActorBindPos::BehitBoxCenter;
  const Ptr<BehitBox> body = isOfBody ? BehitBoxMgr->GetFirstBehitBox() : nullptr;
  // An actor without a behit box, and a bind position not named above, both fall back to the feet.
  if (!body) return m_logicPosition;
  Fp2 center, size;
  body->GetCenterAndSize(center, size);
  if (isTop) center.y += size.y * Fp::Point5;
  if (isBottom) center.y -= size.y * Fp::Point5;
  return center;
}

void ActorBase::AutoSetCollisionLayerMaskByActorResistance() {
  FSP_TRACK(152);
  using Mask = LayerHelper::LayerMaskEx;
  // NoSolidCollision leaves both masks empty and so overrules the other two. Platforms enter the
  // ground mask alone: with none of the three set, solid holds Solid and AirWall, and ground holds
  // Passable as well. The masks are stored, so this has to run again after one of these
  // resistances changes.
  int32_t solid = 0, ground = 0;
  if (!Attr->GetResistance(ActorAttrResistance::NoSolidCollision)) {
    solid = ground = Mask::Solid;
    if (!Attr->GetResistance(ActorAttrResistance::NoPlatformCollision)) ground |= Mask::Passable;
    if (!Attr->GetResistance(ActorAttrResistance::NoAirWallCollision)) {
      solid |= Mask::AirWall;
      ground |= Mask::AirWall;
    }
  }
  ActorPosition->SceneSolidLayerMask = solid;
  ActorPosition->SceneSolidAndPassableLayerMask = ground;
}

bool ActorBase::IsAirMove() const {
  FSP_TRACK(160);
  const Ptr<GameActionLogic> action = ActionMgr->CurrentAction;
  return ActorPosition->IsOffGround && action && action->Flyin == FlyinType::None;
}

// Its frame

void ActorBase::UpdateAll(DeltaTimeAndScale dt) {
  FSP_TRACK(153, dt.m_DeltaTime);
  UpdateLogic(dt);
  UpdateVisual(dt);
}

void ActorBase::UpdateLogic(DeltaTimeAndScale dt) {
  FSP_TRACK(154, dt.m_DeltaTime);
  if (CinemaControl) return;
  // Has to come first: the countdown below reads the action time worked out here and would
  // otherwise get the last frame's.
  updateTiming(dt);
  Time += dt.m_DeltaTime;
  const ActionContextScope context(this);
  ActionMgr->Update(dt);
  if (ColliderBoxMgr) ColliderBoxMgr->UpdateBoxs(dt.m_DeltaTime);
  if (TargetMgr) TargetMgr->DoUpdate(dt.m_DeltaTime);
  if (BattleModuleManager) BattleModuleManager->Update(dt);
  // The countdown follows the action's own time and slows down or speeds up with it. The hit
  // history and the delayed functions take the plain frame time.
  ActionCountDown->DoUpdate(ActorTimingCtrl->Output.ActionTime.m_DeltaTime);
  ActorBehitHistory->DoUpdate(dt.m_DeltaTime);
  ActorDelayActions->UpdateDelayedFunction(dt.m_DeltaTime);
}

void ActorBase::updateTiming(DeltaTimeAndScale dt) {
  FSP_TRACK(185, dt.m_DeltaTime);
  ++TickCount;
  Fp actionScale = Fp::One;
  if (ActionMgr && ActionMgr->CurrentAction) {
    // ActionMgr is updated after this, so its time is the one reached in the last frame. Where no
    // range covers it, the scale stays 1.
    if (const auto range = ActionMgr->CurrentAction->GetTimeScaleByTime(ActionMgr->Time)) actionScale = range->TimeScale;
  }
  static const PlayerBuffAttr none;
  const PlayerBuffAttr& buffs = BuffMgr ? BuffMgr->BuffAttr : none;
  ActorTimingCtrl->UpdateTiming(dt, actionScale, buffs.ActiveActTimeRatioModify, buffs.ActiveMotionTimeRatioModify,
                                buffs.PassiveActTimeRatioModify, buffs.PassiveMotionTimeRatioModify);
}

bool ActorBase::IsSkipPhysical() const {
  FSP_TRACK(186);
  // A delay of 0 or 1 skips nothing, and testing that first keeps 0 out of the division.
  return PhysicalDelay >= 2 && TickCount % PhysicalDelay == 0;
}

// Hits

bool ActorBase::IsLockableTargetBy(Ptr<ActorBase> srcActor) {
  FSP_TRACK(161, srcActor);
  const bool isArena = PvpDefine::IsPVPGameMode();
  // Comes before the other tests, so in an arena a source with ExitID can lock on even to an actor
  // without hit points.
  if (isArena && srcActor->BaseID() == PvpDefine::ExitID) return true;
  if (Attr->IsHPZero()) return false;
  // A source with CanScanTargetIgnore sees through both resistances. EnemyTargetIgnore hides the
  // actor from other factions but not from its own.
  if (!srcActor->Attr->GetResistance(ActorAttrResistance::CanScanTargetIgnore)) {
    if (Attr->GetResistance(ActorAttrResistance::TargetIgnore)) return false;
    if (Attr->GetResistance(ActorAttrResistance::EnemyTargetIgnore) && Faction != srcActor->Faction) return false;
  }
  if (!isArena || srcActor->Faction != static_cast<int32_t>(ActorFaction::Monster)) return true;
  // Grass hides from arena monsters alone. A target in grass 3 is found by a monster in grass 3
  // but not by one in grass 0; a target with 0 stands in the open.
  return GrassID == 0 || GrassID == srcActor->GrassID;
}

Fp ActorBase::DealDamage(ActorHpLoss hpLoss) {
  FSP_TRACK(163, hpLoss.Attacker, hpLoss.HPDelta);
  return {};
}

Fp ActorBase::DealDamageSimple(Ptr<ActorBase> Attacker, Fp HPDelta, EAttrElementType Element) {
  FSP_TRACK(164, Attacker, HPDelta, static_cast<int32_t>(Element));
  const ActorHpLoss loss{Attacker, PlayerHPChangeReason::Hit, HPDelta, Element};
  // Recorded before DealDamage runs, so the statistics get the delta asked for, not what an
  // override makes of it. Actors that are no players are entered with a null player.
  BattleBase::Cur->Statistics->OnActorDamage(AsPlayer(), loss);
  return DealDamage(loss);
}

void ActorBase::NotifyInteract(Ptr<ActorHitResult> hitResult) {
  FSP_TRACK(166);
  if (OnInteract) OnInteract(hitResult);
}

Fp ActorBase::GetArmorType() {
  FSP_TRACK(176);
  return {};
}

bool ActorBase::IsAttackable() {
  FSP_TRACK(177);
  return true;
}

int32_t ActorBase::GetInvincipalLevel() {
  FSP_TRACK(178);
  return 0;
}

bool ActorBase::OnBattleDamageBeHitCalcStage(Ptr<ActorHitResult>, PlayerHitResultCalcStage calcStage) {
  FSP_TRACK(184, static_cast<int32_t>(calcStage));
  return false;
}

void ActorBase::OnBuffUpdate(Ptr<Buff>) { FSP_TRACK(182); }

void ActorBase::OnBuffRemove(const std::string&) { FSP_TRACK(183); }

// Its actions

void ActorBase::OnActionChangeEmpty(Ptr<GameActionLogic> actionLogic) {
  FSP_TRACK(168, actionLogic);
  ActionMgr->ChangeAction(ActionMgr->DefaultStandAction);
}

void ActorBase::OnActionChangeToDestroy() {
  FSP_TRACK(169);
  if (Logger) Logger->Log({}, "ActionChangeToDestroy");
}

void ActorBase::OnActionExit(Ptr<GameActionLogic> actionOld) {
  FSP_TRACK(170, actionOld);
  if (ActorBehitHistory) ActorBehitHistory->HitCountInAction = 0;
}

void ActorBase::OnActionChanged(Ptr<GameActionLogic> actionOld, Ptr<GameActionLogic> actionCur) {
  FSP_TRACK(171, actionCur);
  if (Logger) Logger->Log("ActionChanged", NameOf(actionOld) + " -> " + NameOf(actionCur));
  // Attack boxes of the old action must not go on hitting in the new one.
  AttackBoxMgr->Clear();
  MotionMgr->OnActionChanged();
}

void ActorBase::OnNewActionStartUpdate(Ptr<GameActionLogic> actionLast, Ptr<GameActionLogic> actionCur) {
  FSP_TRACK(172, actionCur);
  if (EffectMgr()) EffectMgr()->OnNewActionUpdated(NameOf(actionLast), NameOf(actionCur));
}

}  // namespace zarn

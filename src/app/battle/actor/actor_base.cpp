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
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/not_built.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_replace_mgr.h"
#include "engine/core/format.h"
#include "framework/debug/log_tool.h"
#include "math/support/pvp_define.h"

namespace zarn {

ActorBase::ActorBase()
    : ActorSettings(MakeOwn<zarn::ActorSettings>()), ActorDir(MakeOwn<zarn::ActorDir>()),
      TagMgr(MakeOwn<ActorTagMgr>()) {}

ActorBase::~ActorBase() = default;

std::string ActorBase::ToString() const { return ActorSettings->Description; }

// What it was made from

std::string ActorBase::ActionGroupID() const {
  return ActorSettings && !ActorSettings->ActionGroupName.empty() ? ActorSettings->ActionGroupName : m_actionGroupID;
}

std::string ActorBase::ActionScriptName() const {
  return ActorSettings && !ActorSettings->ScriptName.empty() ? ActorSettings->ScriptName : m_actionGroupID;
}

std::string ActorBase::ActorName() const { return ActorSettings ? ActorSettings->Name : std::string(); }

int32_t ActorBase::BaseID() const { return ActorSettings ? ActorSettings->BaseID : 0; }

Fp2 ActorBase::BornPosition() const { return ActorSettings ? ActorSettings->Position : m_logicPosition; }

void ActorBase::SetCaster(Ptr<ActorBase> caster) {
  m_Caster = caster;
  if (caster) m_rootCaster = caster->RootCaster();
}

Ptr<ActorBase> ActorBase::RootCaster() const { return m_rootCaster ? m_rootCaster : const_cast<ActorBase*>(this); }

void ActorBase::NotifyCasterDie(Ptr<ActorBase>) { SetCaster(nullptr); }

void ActorBase::ChangeFaction(int32_t fac) { Faction = fac; }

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
  const bool isMute = !m_AudioActiveState || (Attr && Attr->GetResistance(ActorAttrResistance::NoAudio));
  if (audioCue.empty() || !ActorModel || isMute) return InvalidPlayback;
  std::string cue = audioCue;
  if (ReplaceMgr) ReplaceMgr->AudioReplace.TryReplace(cue);
  return ActorModel->PlayAudio(cue);
}

int32_t ActorBase::TsPlayAudio(int32_t cueId) {
  return ActorModel && m_AudioActiveState ? ActorModel->TsPlayAudio(cueId) : InvalidPlayback;
}

void ActorBase::SetRendererRotation(Fp rot) {
  m_RendererRotation = rot;
  if (const auto renderer = Renderer()) {
    renderer->transform().SetLocalEulerAngles({0, 0, PvpDefine::GetFloatSafe(rot)});
  }
}

bool ActorBase::EffectBaseReplace(std::string& effName) {
  return ReplaceMgr && !effName.empty() && ReplaceMgr->EffReplace.TryReplace(effName);
}

bool ActorBase::EffectSkinReplace(std::string& effName) {
  const SkinReplaceInfo& skin = ActorSettings->SkinReplaceInfo;
  if (skin.SkinName.empty()) return false;
  effName = skin.EffectSkinReplace(effName);
  return true;
}

void ActorBase::SyncTransform() {
  if (SmoothObject) NOT_BUILT("VisualManager.AddVisualInfo");
}

// Its direction: always left or right, whatever the way it flies

Fp ActorBase::DirFp() const {
  const Fp dir = ActorDir->Dir();
  return dir == Fp::Zero ? Fp::One : dir;
}

void ActorBase::SetDirFp(Fp dir) {
  if (dir == Fp::Zero || (Attr && Attr->GetResistance(ActorAttrResistance::FixFace))) return;
  const Fp before = ActorDir->Dir();
  const bool isChanged = ActorDir->ChangeDir(dir);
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

void ActorBase::OnDirChanged(Fp, Fp) { refreshVisualTransformScale(); }

void ActorBase::refreshVisualTransformScale() { setVisualTransformScale(Dir()); }

void ActorBase::setVisualTransformScale(float dir) {
  if (!ActorModel || !ActorModel->VisualTransform) return;
  Vector3 scale = ActorModel->VisualTransform->localScale();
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

void ActorBase::SetPostionVector3(Vector3 pos) {
  m_logicPosition = PvpDefine::GetFp2Safe({pos.x, pos.y});
  gameObject()->transform().SetPosition(pos);
}

void ActorBase::SetPositionTeleport(Vector2 pos) {
  SetPosition(pos);
  Renderer()->OnTeleport();
}

void ActorBase::SetScale(Fp scale) {
  m_currentScale = scale;
  if (!ActorModel || !ActorModel->VisualTransform) return;
  const float size = PvpDefine::GetFloatSafe(scale);
  ActorModel->VisualTransform->SetLocalScale({size * Dir(), size, size});
}

void ActorBase::ChangeSceneCollideSize(Fp2 size) { SceneCollideSize = size; }

void ActorBase::ChangeSceneColliderSize(Fp2 size) { SceneCollideSize = size; }

void ActorBase::ChangeDefaultSceneCollideSize(Fp2 size) { DefaultSceneCollideSize = size; }

RectFp ActorBase::GlobalSceneColliderRect() const {
  return {m_logicPosition.x - SceneCollideSize.x * Fp::Point5, m_logicPosition.y, SceneCollideSize.x,
          SceneCollideSize.y};
}

Fp2 ActorBase::TransformDirToGlobal(Fp2 localDir, ActorGetDirectionType dirType) {
  return ActorDir->TransformDirToGlobal(localDir, dirType);
}

Fp2 ActorBase::TransformDirToLocal(Fp2 localDir, ActorGetDirectionType dirType) {
  return ActorDir->TransformDirToLocal(localDir, dirType);
}

Fp2 ActorBase::TransformPointToGlobal(Fp2 localPos, ActorGetDirectionType dirType) {
  return m_logicPosition + TransformDirToGlobal(localPos, dirType);
}

Fp2 ActorBase::TransformPointToLocal(Fp2 globalPos) {
  return {(globalPos.x - m_logicPosition.x) * DirFp(), globalPos.y - m_logicPosition.y};
}

Fp2 ActorBase::GetGlobalPosByBindPosType(ActorBindPos bindPos) {
  if (bindPos == ActorBindPos::Center) {
    const Fp2 offset = ActorSettings->CenterOffset * m_currentScale;
    return TransformPointToGlobal({offset.x, offset.y + SceneCollideSize.y * Fp::Point5});
  }
  if (bindPos == ActorBindPos::Top) return {m_logicPosition.x, m_logicPosition.y + SceneCollideSize.y};
  if (bindPos == ActorBindPos::Origin) return m_logicPosition;

  const Ptr<BehitBox> body = BehitBoxMgr->GetFirstBehitBox();
  if (!body) return m_logicPosition;
  Fp2 center, size;
  body->GetCenterAndSize(center, size);
  if (bindPos == ActorBindPos::BehitBoxTop) center.y += size.y * Fp::Point5;
  if (bindPos == ActorBindPos::BehitBoxBottom) center.y -= size.y * Fp::Point5;
  return center;
}

void ActorBase::AutoSetCollisionLayerMaskByActorResistance() {
  using Mask = LayerHelper::LayerMaskEx;
  int32_t solid = 0, ground = 0;
  if (!Attr->GetResistance(ActorAttrResistance::NoSolidCollision)) {
    solid = ground = Mask::Solid;
    if (!Attr->GetResistance(ActorAttrResistance::NoPlatformCollision)) ground |= Mask::Passable;
    if (!Attr->GetResistance(ActorAttrResistance::NoAirWallCollision)) solid |= Mask::AirWall, ground |= Mask::AirWall;
  }
  ActorPosition->SceneSolidLayerMask = solid;
  ActorPosition->SceneSolidAndPassableLayerMask = ground;
}

bool ActorBase::IsAirMove() const {
  const Ptr<GameActionLogic> action = ActionMgr->CurrentAction;
  return ActorPosition->IsOffGround && action && action->Flyin == FlyinType::None;
}

// Its life

// Components stay with a reused actor: they are made in its first life and cleared in the others.
void ActorBase::InitPubComponents() {
  static_cast<ActorLifeState&>(*this) = {};
  DropAccumulated.clear();
  refreshVisualTransformScale();
  if (!Attr) Attr = MakeOwn<ActorAttrMgr>(this);
  Attr->SetHPToMax();
  if (!BehitBoxMgr) BehitBoxMgr = MakeOwn<ActorBehitBoxMgr>(this);
  if (!ColliderBoxMgr) ColliderBoxMgr = MakeOwn<ActorActionColliderMgr>(this);
  if (!AttackBoxMgr) AttackBoxMgr = MakeOwn<ActorAttackBoxManager>(this);
  AttackBoxMgr->Clear();

  const auto renew = [](auto& component, auto clear, auto make) {
    if (component) clear(*component);
    else component = make();
  };
  renew(ActorPosition, [](auto& c) { c.ClearAll(); }, [this] { return MakeOwn<zarn::ActorPosition>(this); });
  renew(ActorBlackList, [](auto& c) { c.ClearAll(); }, [] { return MakeOwn<zarn::ActorBlackList>(); });
  renew(MotionMgr, [](auto& c) { c.Clear(); }, [this] { return MakeOwn<ActorMotionMgr>(this); });
  renew(ActorTimingCtrl, [](auto& c) { c.Reset(); }, [this] { return MakeOwn<ActorTiming>(this); });
  renew(ActorDelayActions, [](auto& c) { c.Reset(); }, [this] { return MakeOwn<zarn::ActorDelayActions>(this); });
  renew(TargetMgr, [](auto& c) { c.ClearAll(); }, [this] { return MakeOwn<ActorTargetMgr>(this); });
  renew(ReplaceMgr, [](auto& c) { c.Clear(); }, [] { return MakeOwn<PlayerReplaceMgr>(); });
  renew(ActionCountDown, [](auto& c) { c.Clear(); }, [this] { return MakeOwn<ActorCountDown>(this); });
  renew(ActorBehitHistory, [](auto& c) { c.Clear(); }, [] { return MakeOwn<zarn::ActorBehitHistory>(); });
  renew(BattleModuleManager, [](auto& c) { c.Clear(); }, [this] { return MakeOwn<ActorBattleModuleManager>(this); });
  renew(FpValueHolder, [](auto& c) { c.Clear(); }, [] { return MakeOwn<ActionFpValueHolder>(); });
  TagMgr->Clear();
  if (ExtParams) ExtParams->Clear();
  else ExtParams = MakeRef<ParamSet>();
  if (!ActorModel) return;
  if (ActorModel->EffectMgr) ActorModel->EffectMgr->StopAll(true);
  else ActorModel->EffectMgr = MakeOwn<ActorEffectMgr>(this);
}

void ActorBase::initScript() {
  if (ScriptMgr) ScriptMgr->Clear();
  else ScriptMgr = MakeOwn<ActorScriptMgr>();
  ScriptMgr->Init(this);
}

void ActorBase::DeactivateOnDeadEnd() {
  if (ActiveState == ActorActivity::WaitDestroy) return;
  ActiveState = ActorActivity::WaitDestroy;
  ReleaseOnRecycle();
}

void ActorBase::DeactivateOnDeadEndOnForce() { DeactivateOnDeadEnd(); }

// One step that fails must not leave the rest of a dead actor in the battle.
void ActorBase::ReleaseOnRecycle() {
  const auto guarded = [](auto&& step) {
    try {
      step();
    } catch (...) {
      Moxa::Debug::LogTool::LogException("Battle", std::current_exception());
    }
  };
  if (BuffMgr) guarded([&] { BuffMgr->RemoveAllQuiet(); });
  if (ScriptMgr) guarded([&] { ScriptMgr->Release(); });
  if (EffectMgr()) guarded([&] { EffectMgr()->StopAll(false); });
  if (AttackBoxMgr) guarded([&] { AttackBoxMgr->Clear(); });
  if (FpValueHolder) FpValueHolder->Clear();
  if (BehitBoxMgr) guarded([&] { BehitBoxMgr->DisableAll(); });
  if (ColliderBoxMgr) guarded([&] { ColliderBoxMgr->DisableAll(); });
  if (BattleModuleManager) guarded([&] { BattleModuleManager->Clear(); });
  if (!ActorModel) return;
  guarded([&] { ActorModel->ReleaseAudio(); });
  ActorModel->gameObject().SetActive(false);
}

void ActorBase::ReleaseFinal() {
  ReleaseOnRecycle();
  if (BuffMgr) BuffMgr->ReleaseFinal();
  BuffMgr = nullptr;
}

void ActorBase::SetLogicActive(bool active, bool stand) {
  if (active == m_LogicActiveState) return;
  if (active && stand && !Attr->IsHPZero()) ActionMgr->ChangeAction(ActionMgr->DefaultStandAction);
  m_LogicActiveState = active;
}

bool ActorBase::SetRenderActive(bool active) {
  if (active == m_RenderActiveState) return false;
  m_RenderActiveState = active;
  if (!ActorModel || !ActorModel->VisualTransform) return true;
  GameObject& visual = ActorModel->VisualTransform->gameObject();
  if (visual.activeSelf() == active) return true;
  if (!active && EffectMgr()) EffectMgr()->StopAll(true);
  visual.SetActive(active);
  return true;
}

bool ActorBase::SetAudioActive(bool active) { return std::exchange(m_AudioActiveState, active) != active; }

// Its frame

void ActorBase::UpdateAll(DeltaTimeAndScale dt) {
  UpdateLogic(dt);
  UpdateVisual(dt);
}

void ActorBase::UpdateLogic(DeltaTimeAndScale dt) {
  if (CinemaControl) return;
  updateTiming(dt);
  Time += dt.DeltaTime();
  const ActionContextScope context(this);
  if (ActionMgr) ActionMgr->Update(dt);
  ColliderBoxMgr->UpdateBoxs(dt.DeltaTime());
  TargetMgr->DoUpdate(dt.DeltaTime());
  BattleModuleManager->Update(dt);
  ActionCountDown->DoUpdate(ActorTimingCtrl->Output.ActionTime.DeltaTime());
  ActorBehitHistory->DoUpdate(dt.DeltaTime());
  ActorDelayActions->UpdateDelayedFunction(dt.DeltaTime());
}

void ActorBase::updateTiming(DeltaTimeAndScale dt) {
  ++TickCount;
  Fp actionScale = Fp::One;
  if (ActionMgr && ActionMgr->CurrentAction) {
    if (const auto range = ActionMgr->CurrentAction->GetTimeScaleByTime(ActionMgr->Time))
      actionScale = range->TimeScale;
  }
  static const PlayerBuffAttr none;
  const PlayerBuffAttr& buffs = BuffMgr ? BuffMgr->BuffAttr : none;
  ActorTimingCtrl->UpdateTiming(dt, actionScale, buffs.ActiveActTimeRatioModify, buffs.ActiveMotionTimeRatioModify,
                                buffs.PassiveActTimeRatioModify, buffs.PassiveMotionTimeRatioModify);
}

bool ActorBase::IsSkipPhysical() const { return PhysicalDelay >= 2 && TickCount % PhysicalDelay == 0; }

// Hits

bool ActorBase::IsLockableTargetBy(Ptr<ActorBase> srcActor) {
  const bool isArena = PvpDefine::IsPVPGameMode();
  if (isArena && srcActor->BaseID() == PvpDefine::ExitID) return true;
  if (Attr->IsHPZero()) return false;
  if (!srcActor->Attr->GetResistance(ActorAttrResistance::CanScanTargetIgnore)) {
    if (Attr->GetResistance(ActorAttrResistance::TargetIgnore)) return false;
    if (Attr->GetResistance(ActorAttrResistance::EnemyTargetIgnore) && Faction != srcActor->Faction) return false;
  }
  if (!isArena || srcActor->Faction != static_cast<int32_t>(ActorFaction::Monster)) return true;
  return GrassID == 0 || GrassID == srcActor->GrassID;
}

Fp ActorBase::DealDamage(ActorHpLoss) { return {}; }

Fp ActorBase::DealDamageSimple(Ptr<ActorBase> Attacker, Fp HPDelta, EAttrElementType Element) {
  NOT_BUILT("BattleStatistic.OnActorDamage");
  return DealDamage({Attacker, PlayerHPChangeReason::Hit, HPDelta, Element});
}

void ActorBase::NotifyInteract(Ptr<ActorHitResult> hitResult) {
  if (OnInteract) OnInteract(hitResult);
}

// Its actions

void ActorBase::OnActionChangeEmpty(Ptr<GameActionLogic>) { ActionMgr->ChangeAction(ActionMgr->DefaultStandAction); }

void ActorBase::OnActionChangeToDestroy() {
  if (Logger) Logger->Log({}, "ActionChangeToDestroy");
}

void ActorBase::OnActionExit(Ptr<GameActionLogic>) {
  if (ActorBehitHistory) ActorBehitHistory->HitCountInAction = 0;
}

void ActorBase::OnActionChanged(Ptr<GameActionLogic> actionOld, Ptr<GameActionLogic> actionCur) {
  const auto name = [](Ptr<GameActionLogic> action) { return action ? action->Name : std::string(); };
  if (Logger) Logger->Log("ActionChanged", name(actionOld) + " -> " + name(actionCur));
  AttackBoxMgr->Clear();
  MotionMgr->OnActionChanged();
}

void ActorBase::OnNewActionStartUpdate(Ptr<GameActionLogic> actionLast, Ptr<GameActionLogic> actionCur) {
  if (EffectMgr()) EffectMgr()->OnNewActionUpdated(actionLast ? actionLast->Name : std::string(), actionCur->Name);
}

// Near death in an arena

void ActorBase::SetNearDeath(bool) { ThrowNotBuilt("ActorBase.SetNearDeath"); }

void ActorBase::UpdateNearDeath(Fp) {
  if (nearDeath) NOT_BUILT("ActorBase.UpdateNearDeath");
}

float ActorBase::GetReviveInteractTime(Fp time) const {
  return PvpDefine::GetFloatSafe(time) * (1 - ReviveInteractRate);
}

float ActorBase::GetOpenInteractTime(float time) const { return (1 - OpenInteractRate) * time; }

}  // namespace zarn

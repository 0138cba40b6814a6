/*
 * Runs a single bullet from its setup to its end. Init prepares a new or reused object, and
 * StartBullet, which needs Init first, aims it, picks a target, starts the first action and makes
 * a first step. After that UpdateLogic advances the actions, buffs, target and boxes, and
 * UpdateVisual the effects. The bullet ends when its actions do or when its HP are gone; hits that
 * it lands are passed on to its casters.
 */
#include "app/battle/actor/bullet_obj.h"

#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_action_collider.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_delay_actions.h"
#include "app/battle/actor/actor_dir.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/actor_timing.h"
#include "app/battle/actor/modules/battle_module.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/actor/view/visual_manager.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_define.h"
#include "app/battle/core/battle_parse_result_cache.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_obj.h"
#include "config/xlsx_fixed_point/bullet_config.h"
#include "config/xlsx_fixed_point/skill_activate.h"
#include "fixed/fp_math.h"
#include "framework/debug/log_tool.h"
#include "framework/native/criteria.h"

namespace zarn {
namespace {

constexpr Fp LeastX = Fp::Point0001;  // a bullet always faces one side, also when it flies straight up

const List<std::string>& SplitTags(const std::string& tags) { return BattleParseResultCache::StringSplit(tags, ',', true); }

// An empty text means the default of 0.05.
Fp StepHeight(const std::string& text) { return text.empty() ? Fp::Point05 : Fp::Convert(text); }

ActorPositionSkipFunctions SkippedFunctions(const BulletConfigFixedPointWrap& conf) {
  using enum ActorPositionSkipFunctions;
  ActorPositionSkipFunctions skipped = None;
  if (conf.PerformanceSkipOverlapCheck()) skipped |= SkipOverlapCheck;
  if (conf.PerformanceSkipStayOnGround()) skipped |= SkipStayOnGround;
  if (conf.PerformanceSkipGrounCheck()) skipped |= SkipGrounCheck;
  return skipped;
}

// The field is cleared before the result is recycled, so it doesn't point to a result that is
// already free for others.
void Forget(Ref<ActorHitResult>& hit) {
  if (const Ref<ActorHitResult> old = std::exchange(hit, nullptr)) old->Recycle();
}

}  // namespace

// ---- Its life

void BulletObj::Init(Ptr<ActorBase> caster, Ptr<ActionLogicGroup> actionGroup, Ptr<zarn::ActorSettings> settings,
                     Ref<BulletConfigFixedPointWrap> conf) {
  FSP_TRACK(2598, actionGroup->AutoRestoreToDefaultPose, actionGroup->CurSkeletonIndex);
  ActorSettings->CopyFrom(*settings);
  BulletConf = conf;
  SetCaster(caster);
  SetRootCaster(caster ? caster->RootCaster() : nullptr);
  if (ActorModel) ActorModel->gameObject().SetName(settings->Description);
  SetScale(settings->Scale);
  SetActionGroupID(actionGroup->ActionLogicGroupName());
  SetDirFp(settings->Dir);
  Faction = settings->Faction;
  // Sizes come without scale from the settings and are multiplied by m_currentScale, which is why
  // SetScale runs earlier. A width of 2 at a scale of 1.5 becomes 3.
  DefaultBehitBoxSize = settings->HitboxSizeNoScale * Fp2(m_currentScale);
  SceneCollideSize = DefaultSceneCollideSize = settings->SceneColliderSizeNoScale * Fp2(m_currentScale);
  InitPubComponents();
  if (EffectMgr()) EffectMgr()->SetRotation(DirFp(), Fp::Zero);
  Logger = ActorLog::New(this);
  // Left over from an earlier life, this flag would make OnHPZero return at once and the bullet
  // couldn't die.
  m_AlreadyNotifiedPlayerDie = false;
  Ssss.SetZero();
  ActorPosition->StepUpHeightDefault = ActorPosition->StepUpHeightWhenDrop = StepHeight(conf->StepUpHeightOverride());
  ActorPosition->StepDownHeight = StepHeight(conf->StepDownHeightOverride());

  // A reused bullet keeps its BuffMgr and just loses the old buffs; a new one gets its manager
  // here. ActionMgr is handled the same way below.
  if (BuffMgr) BuffMgr->RemoveAllQuiet();
  else BuffMgr = MakeOwn<zarn::BuffMgr>(this);
  if (!settings->Tag.empty()) TagMgr->SetTags(SplitTags(settings->Tag));
  // Gets the bullet's own copy of the settings: the one passed in is a local variable of
  // CreateBulletByParams and is gone soon after.
  Attr->InitAttr(&ActorSettings->Attr);
  Attr->InitResistance(&ActorSettings->Attr);
  // Goes by the resistance, so it has to follow InitResistance.
  AutoSetCollisionLayerMaskByActorResistance();
  SetPositionFp(settings->Position);
  if (settings->ParamSet) ExtParams->MergeFrom(settings->ParamSet);
  if (!conf->ExtParams().empty()) ExtParams->MergeFrom(BattleParseResultCache::ParseParamSet(conf->ExtParams()));
  // Read after both merges, so a tag counts whether it came from the creator's parameters or from
  // the config. These are added to the tags set above.
  for (const std::string& tag : SplitTags(ExtParams->GetS("Tag"))) TagMgr->AppendTag(tag);
  // Bullets can be hit just when their config gives them HP of their own, the same two values from
  // which the manager sets MaxHp. The hit boxes are switched by this further down.
  CanBeHit = conf->FixedHp() > Fp::Zero || conf->CasterHpRatio() > Fp::Zero;

  if (ActionMgr) ActionMgr->ResetOnInit();
  else ActionMgr = MakeOwn<zarn::ActionMgr>(this);
  ActionMgr->InitActionGroup(actionGroup);
  BehitBoxMgr->Init();
  BehitBoxMgr->SetEnableBoxs(CanBeHit);
  ActorPosition->SkipFuncs = SkippedFunctions(*conf);
  if (ActorModel) ActorModel->Init(this);
  if (Renderer()) Renderer()->SetCastShadow(false);
  if (EffectMgr()) {
    EffectMgr()->DisableOutboundsFx = Moxa::Criteria::MobileOptimize && ExtParams->GetS("DisableOutboundsFx") == "1";
  }
  initScript();
}

void BulletObj::StartBullet(Ref<SkillActivateFixedPointWrap> skillActivate, const std::string& startAction, Fp2 dir) {
  FSP_TRACK(2597, dir);
  // A player as caster gives a new state for the skill, and a bullet passes on its own. With any
  // other caster, or none, the zero state from Init remains.
  if (const Ptr<PlayerObj> player = m_Caster ? m_Caster->AsPlayer() : nullptr) {
    Ssss = SkillStartSrcState::CreateFromPlayer(player, skillActivate);
  } else if (const Ptr<BulletObj> bullet = m_Caster ? m_Caster->AsBullet() : nullptr) {
    Ssss = bullet->Ssss;
  }
  // Comes before normalizing. A shot straight up, (0, 1), becomes (0.0001, 1) and so faces right.
  if (MathFp::abs(dir.x) < LeastX) dir.x = LeastX;
  ChangeDir2(MathFp::normalizesafe(dir, {1, 0}));  // without any way its boxes would shrink into its place
  LimitAudioEvent = RootCaster()->Faction == static_cast<int32_t>(ActorFaction::Player);

  const Any given = ActorSettings->ParamSet ? ActorSettings->ParamSet->Get("target") : Any();
  // A target given in the parameters goes first. If none is given or it isn't a PlayerObj, the
  // caster's default target is taken over below, provided the bullet has none.
  if (given.GetKind() == Any::Kind::Object) TargetMgr->SetTarget(Cast<PlayerObj>(given.ToObject()));
  if (!TargetMgr->GetDefaultTarget() && m_Caster && m_Caster->TargetMgr) {
    if (const Ptr<ActorBase> target = m_Caster->TargetMgr->GetDefaultTarget()) TargetMgr->SetTarget(target);
  }
  // Set before OnBorn and ChangeAction: if one of them ends the bullet, that state isn't
  // overwritten with Active.
  ActiveState = ActorActivity::Active;
  if (ActorModel) ActorModel->gameObject().SetActive(true);
  ScriptMgr->OnBorn();
  ActionMgr->ChangeAction(startAction);
  if (const auto smoothing = SmoothObject ? VisualManager::Instance() : nullptr) {
    // The transform is synced before the update with zero time, so the smoothed object starts from
    // the place of birth.
    smoothing->SetVisualObjectActive(SmoothObject, true);
    SyncTransform();
    smoothing->UpdateVisualObject(SmoothObject, 0);
  }

  // It moves and is seen in the frame that makes it.
  DeltaTimeAndScale firstStep;
  // A step of 0.01 at normal speed, independent of the length of the frame.
  firstStep.SetRealTimeAndScale(Fp::Point01, 1);
  UpdateLogic(firstStep);
  UpdateVisual(firstStep);
}

void BulletObj::ReleaseOnRecycle() {
  FSP_TRACK(2802);
  ActorBase::ReleaseOnRecycle();
  Forget(LastHitResultInCurAction);
}

void BulletObj::DebugDump(std::string&) { FSP_TRACK(2803); }

// ---- Its frame

void BulletObj::ChangeDir2(Fp2 dir) {
  FSP_TRACK(2596, dir);
  const Fp before = DirFp();
  ActorDir->ChangeDir2(dir);
  // Told just when the side changes: going from (1, 0) to (0.6, 0.8) still faces right and isn't
  // reported.
  if (DirFp() != before) OnDirChanged(before, DirFp());
}

Fp2 BulletObj::GetDir2() const { return ActorDir->m_Dir; }

void BulletObj::UpdateLogic(DeltaTimeAndScale dt) {
  FSP_TRACK(2595);
  // Under full manual control nothing moves on, the bullet's own Time included.
  if (BattleBase::Cur && BattleBase::Cur->HoldLogic == BattleHoldLogicLevel::FullManualControlled) return;
  // One whose first action is missing would never end. Whoever made it may still finish with it.
  if (!ActionMgr->CurrentAction && Time > Fp::Zero) return DeactivateOnDeadEnd();
  // Has to run before the countdown below, which reads the action time from ActorTimingCtrl.
  updateTiming(dt);
  Time += dt.m_DeltaTime;
  {
    const ActionContextScope context(this);
    ActionMgr->Update(dt);
    if (BuffMgr) BuffMgr->Update(dt);
    TargetMgr->DoUpdate(dt.m_DeltaTime);
    // Counts in the time of the action rather than in dt, so it slows down and speeds up with the
    // action.
    ActionCountDown->DoUpdate(ActorTimingCtrl->Output.ActionTime.m_DeltaTime);
    ColliderBoxMgr->UpdateBoxs(dt.m_DeltaTime);
    ActorBehitHistory->DoUpdate(dt.m_DeltaTime);
    BattleModuleManager->Update(dt);
    ActorDelayActions->UpdateDelayedFunction(dt.m_DeltaTime);
  }
  if (ActiveState == ActorActivity::WaitDestroy) return;  // its boxes are gone
  // Turns before the boxes are refreshed, so that these are set for the new direction in the same
  // step.
  TurnToMovement();
  BehitBoxMgr->RefreshHitBoxs();
}

void BulletObj::TurnToMovement() {
  const Fp2 velocity = ActorPosition->RealVelocityByDeltaPos();
  const Ptr<GameActionLogic> action = ActionMgr->CurrentAction;
  // The larger component decides, so (3, -4) counts as 4. A slower bullet keeps its direction, as
  // its movement says too little about where it is heading.
  if (!action || MathFp::maxabscomponent(velocity) <= BattleDefine::ValidMinSpeedToChangeDir) return;
  if (action->SyncMovementToDirType == ActionActorChangeFaceToMoveDirMode::ChangeDir) {
    // Takes over just the side: a velocity of (3, -4) gives (1, 0).
    ChangeDir2({MathFp::sign(velocity.x), Fp::Zero});
  } else if (action->SyncMovementToDirType == ActionActorChangeFaceToMoveDirMode::Rotate360) {
    const Fp2 way = MathFp::normalizesafe(velocity);
    // When the way is almost vertical the side is taken from the present one. A bullet that faces
    // left and flies straight up gets about (-0.0001, 1) and doesn't flip to the right.
    ChangeDir2(MathFp::abs(way.x) < LeastX ? MathFp::normalizesafe({DirFp() * LeastX, way.y}) : way);
  }
}

void BulletObj::UpdateVisual(DeltaTimeAndScale delta) {
  FSP_TRACK(2594);
  ActorBase::UpdateVisual(delta);
  ActionMgr->EffectRotateUpdate();
  if (!EffectMgr()) return;
  DeltaTimeAndScale time;
  // Effects follow both the action's speed and that of the frame: 0.5 and 0.8 give 0.4, applied to
  // the real time passed.
  time.SetRealTimeAndScale(delta.m_RealDeltaTime, ActorTimingCtrl->Output.ActionTime.m_TimeScale * delta.m_TimeScale);
  EffectMgr()->DoUpdate(time);
}

// ---- Its actions. It ends with the last one.

void BulletObj::OnActionChangeEmpty(Ptr<GameActionLogic>) {
  FSP_TRACK(2593);
  DeactivateOnDeadEnd();
}

void BulletObj::OnActionChangeToDestroy() {
  FSP_TRACK(2592);
  ActorBase::OnActionChangeToDestroy();
  DeactivateOnDeadEnd();
}

void BulletObj::OnActionExit(Ptr<GameActionLogic> actionOld) {
  FSP_TRACK(2591);
  ActorBase::OnActionExit(actionOld);
  ActorTimingCtrl->Reset();
  const Fp2 velocity = ActorPosition->RealVelocityByDeltaPos();
  const bool keepsWay = actionOld->BulletNextActionInheritDirType == ActionBulletInheritMotionDirType::MotionDir;
  // The next action then starts along the way the bullet really moved, not the way it was facing.
  // Below the least speed the old direction stays.
  if (keepsWay && MathFp::maxabscomponent(velocity) > BattleDefine::ValidMinSpeedToChangeDir) {
    ChangeDir2(MathFp::normalizesafe(velocity));
  }
}

void BulletObj::OnActionChanged(Ptr<GameActionLogic> actionOld, Ptr<GameActionLogic> actionCur) {
  FSP_TRACK(2590);
  ActorBase::OnActionChanged(actionOld, actionCur);
  // The remembered hit belongs to the action that has just ended, so the new one starts without
  // any.
  Forget(LastHitResultInCurAction);
}

void BulletObj::OnHPZero(bool triggerDieLogic, bool triggerDieScript, Ptr<ActorBase>) {
  FSP_TRACK(2589, triggerDieLogic, triggerDieScript);
  // Lets the end happen once per life, even if more hits arrive while the dead action plays; Init
  // resets it.
  if (std::exchange(m_AlreadyNotifiedPlayerDie, true)) return;
  if (ActionMgr->CurrentActionType() != ActionType::Dead) {
    const std::string deadAction = ActionMgr->CurrentAction ? ActionMgr->CurrentAction->DeadAction : std::string();
    // Without a dead action the bullet ends right here. With one it lives on until that action is
    // over. A bullet that is already in an action of type Dead isn't sent there again.
    if (deadAction.empty()) OnActionChangeEmpty(ActionMgr->CurrentAction);
    else ActionMgr->ChangeAction(deadAction);
  }
  ScriptMgr->OnHPZero();
}

// ---- Hits that it lands. Whoever sent it hears of them as well.

void BulletObj::NotifyHitOther(Ptr<ActorHitResult> hitResult, int32_t callDepth) {
  FSP_TRACK(2588, callDepth);
  constexpr int32_t longestChain = 10;
  // Each caster passes the hit on with a depth one higher. Depths 0 to 10 are handled, and 11 is
  // logged and dropped, which stops casters that refer to each other in a circle.
  if (callDepth > longestChain) {
    Moxa::Debug::LogTool::LogError("GamePlay", "NotifyHitOther call depth exceeds limit");
    return;
  }
  TargetMgr->SetLastHit(hitResult->Target);
  if (m_Caster && hitResult->Target && hitResult->Target->TargetMgr) {
    hitResult->Target->TargetMgr->SetLastAttacker(m_Caster);
  }
  // Hits of bullets that this one has made also come through here, but just its own are
  // remembered. It keeps a copy, as the result belongs to whoever passed it in.
  if (hitResult->Attacker == this) {
    if (!LastHitResultInCurAction) LastHitResultInCurAction = ActorHitResult::New();
    LastHitResultInCurAction->CopyFrom(*hitResult);
  }
  // Read before the calls, since these may change the fields.
  const Ptr<ActorBase> caster = m_Caster, rootCaster = m_rootCaster;
  if (caster) caster->NotifyHitOther(hitResult, callDepth + 1);
  // Skipped when the root caster is this bullet or the direct caster, who has just been told.
  if (rootCaster && rootCaster != this && rootCaster != caster) rootCaster->NotifyHitOther(hitResult, callDepth + 1);
}

void BulletObj::OnBattleDamageHitCalcStage(Ptr<ActorHitResult> hitRes, PlayerHitResultCalcStage calcStage) {
  FSP_TRACK(2587, static_cast<int32_t>(calcStage));
  if (hitRes->NotifyBuffHitEvents && BuffMgr) BuffMgr->NotifyHitCalcStage(hitRes, calcStage);
}

// ---- Hits that it takes

int32_t BulletObj::GetInvincipalLevel() {
  FSP_TRACK(2586);
  constexpr int32_t untouchable = 9;
  // A bullet without HP, or one that can't be hit at all, reports the highest level used here;
  // otherwise the running action decides.
  return !CanBeHit || Attr->IsHPZero() ? untouchable : ActionMgr->Attr.Invincipal;
}

bool BulletObj::IsAttackable() {
  FSP_TRACK(2585);
  return !Attr->IsHPZero();
}

Fp BulletObj::DealDamage(ActorHpLoss hpLoss) {
  FSP_TRACK(2584, hpLoss.HPDelta);
  if (Attr->IsHPZero()) return {};
  const Fp before = Attr->HP();
  // With ForceOneDamage set to 1 a hit takes 1 HP whatever its strength: with 3 HP left and a loss
  // of -50, 2 remain and -1 is returned. The caller learns what really changed, which can differ
  // from HPDelta.
  Attr->ChangeHPBy(BulletConf->ForceOneDamage() == 1 ? Fp(-1) : hpLoss.HPDelta);
  return Attr->HP() - before;
}

void BulletObj::NotifyBeHit(Ptr<ActorHitResult> hitResult) {
  FSP_TRACK(2583);
  // DealDamage just lowers the HP. Dying begins here, when the bullet is told of the hit.
  if (Attr->IsHPZero()) OnHPZero(true, true, hitResult->Attacker);
}

bool BulletObj::OnBattleDamageBeHitCalcStage(Ptr<ActorHitResult> hitRes, PlayerHitResultCalcStage calcStage) {
  FSP_TRACK(2582, static_cast<int32_t>(calcStage));
  const bool isHandled = hitRes->NotifyActionHitEvents && ActionMgr->OnBattleDamageHitCalcStage(hitRes, calcStage);
  // Buffs are told even if the action has handled the hit, but they don't affect the answer.
  if (hitRes->NotifyBuffHitEvents && BuffMgr) BuffMgr->NotifyBehitCalcStage(hitRes, calcStage);
  return isHandled;
}

}  // namespace zarn

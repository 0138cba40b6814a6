#include "app/battle/actor/bullet_obj.h"

#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_action_collider.h"
#include "app/battle/actor/actor_attack_box_manager.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_delay_actions.h"
#include "app/battle/actor/actor_dir.h"
#include "app/battle/actor/actor_timing.h"
#include "app/battle/actor/modules/battle_module.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/player/actor_target_mgr.h"
#include "config/xlsx_fixed_point/bullet_config.h"
#include "config/xlsx_fixed_point/skill_activate.h"

namespace zarn {

void BulletObj::Init(Ptr<ActorBase> caster, Ptr<ActionLogicGroup> actionGroup, Ptr<zarn::ActorSettings> settings,
                     Ref<BulletConfigFixedPointWrap> conf) {
  BulletConf = conf;
  ActorSettings->CopyFrom(*settings);
  ActiveState = ActorActivity::Active;
  LastHitResultInCurAction = nullptr;
  m_AlreadyNotifiedPlayerDie = false;
  Ssss.SetZero();
  SetCaster(caster);
  Faction = settings->Faction;
  m_currentScale = settings->Scale;
  DefaultBehitBoxSize = settings->HitboxSizeNoScale * Fp2(m_currentScale);
  SceneCollideSize = DefaultSceneCollideSize = settings->SceneColliderSizeNoScale * Fp2(m_currentScale);

  InitPubComponents();
  if (ActorModel) {
    ActorModel->gameObject().SetActive(true);
    ActorModel->Init(this);
  }
  if (!ActionMgr) ActionMgr = MakeOwn<zarn::ActionMgr>(this);
  ActionMgr->ResetOnInit();
  ActionMgr->InitActionGroup(actionGroup);
  if (!BuffMgr) BuffMgr = MakeOwn<zarn::BuffMgr>(this);
  Attr->InitAttr(&ActorSettings->Attr);
  Attr->InitResistance(&ActorSettings->Attr);
  SetPositionFp(settings->Position);
  CanBeHit = Attr->MaxHp() > Fp::Zero;
  if (CanBeHit) BehitBoxMgr->Init();
}

void BulletObj::StartBullet(Ref<SkillActivateFixedPointWrap> skillActivate, const std::string& startAction, Fp2 dir) {
  if (const Ptr<PlayerObj> player = RootCaster()->AsPlayer()) {
    Ssss = SkillStartSrcState::CreateFromPlayer(player, skillActivate);
  }
  ChangeDir2(dir);
  ActionMgr->ChangeAction(startAction);
}

void BulletObj::ChangeDir2(Fp2 dir) {
  const Fp before = ActorDir->Dir();
  ActorDir->ChangeDir2(dir);
  if (ActorDir->Dir() != before) OnDirChanged(before, ActorDir->Dir());
}

Fp2 BulletObj::GetDir2() const { return ActorDir->DirV(); }

void BulletObj::UpdateLogic(DeltaTimeAndScale dt) {
  if (CinemaControl || ActiveState != ActorActivity::Active) return;
  ActorBase::UpdateLogic(dt);
  // Its action may have ended it.
  if (ActiveState != ActorActivity::Active) return;
  BuffMgr->Update(dt);
  if (CanBeHit) BehitBoxMgr->RefreshHitBoxs();
}

void BulletObj::UpdateVisual(DeltaTimeAndScale delta) { ActorBase::UpdateVisual(delta); }

void BulletObj::ReleaseOnRecycle() {
  ActorBase::ReleaseOnRecycle();
  LastHitResultInCurAction = nullptr;
  Ssss.SetZero();
}

Fp BulletObj::DealDamage(ActorHpLoss hpLoss) {
  if (!CanBeHit || Attr->IsHPZero()) return {};
  const Fp before = Attr->HP();
  Attr->ChangeHPBy(hpLoss.HPDelta);
  if (Attr->IsHPZero()) OnHPZero(true, true, hpLoss.Attacker);
  return Attr->HP() - before;
}

void BulletObj::NotifyBeHit(Ptr<ActorHitResult>) {}

// Whoever sent it is told as well: combos and targets are theirs.
void BulletObj::NotifyHitOther(Ptr<ActorHitResult> hitResult, int32_t callDepth) {
  LastHitResultInCurAction = Ref<ActorHitResult>(hitResult);
  const Ptr<ActorBase> caster = Caster();
  constexpr int32_t longestChain = 8;  // bullets that send bullets
  if (caster && callDepth < longestChain) caster->NotifyHitOther(hitResult, callDepth + 1);
}

void BulletObj::OnActionChangeEmpty(Ptr<GameActionLogic>) { DeactivateOnDeadEnd(); }

void BulletObj::OnActionChangeToDestroy() {
  ActorBase::OnActionChangeToDestroy();
  DeactivateOnDeadEnd();
}

void BulletObj::OnActionExit(Ptr<GameActionLogic> actionOld) {
  ActorBase::OnActionExit(actionOld);
  LastHitResultInCurAction = nullptr;
}

void BulletObj::OnActionChanged(Ptr<GameActionLogic> actionOld, Ptr<GameActionLogic> actionCur) {
  ActorBase::OnActionChanged(actionOld, actionCur);
  BuffMgr->OnActionChanged(actionOld, actionCur);
}

bool BulletObj::IsAttackable() { return CanBeHit && !Attr->IsHPZero(); }

int32_t BulletObj::GetInvincipalLevel() { return ActionMgr->Attr.Invincipal + BuffMgr->BuffAttr.Invincipal; }

void BulletObj::OnHPZero(bool, bool, Ptr<ActorBase>) {
  if (m_AlreadyNotifiedPlayerDie) return;
  m_AlreadyNotifiedPlayerDie = true;
  BattleModuleManager->OnHPZero();
  BuffMgr->OnHPZero();
  const std::string deadAction = ActionMgr->CurrentDeadAction();
  if (deadAction.empty() || !ActionMgr->ChangeAction(deadAction)) DeactivateOnDeadEnd();
}

bool BulletObj::OnBattleDamageBeHitCalcStage(Ptr<ActorHitResult> hitRes, PlayerHitResultCalcStage calcStage) {
  BuffMgr->NotifyBehitCalcStage(hitRes, calcStage);
  return false;
}

void BulletObj::OnBattleDamageHitCalcStage(Ptr<ActorHitResult> hitRes, PlayerHitResultCalcStage calcStage) {
  BuffMgr->NotifyHitCalcStage(hitRes, calcStage);
  ActionMgr->OnBattleDamageHitCalcStage(hitRes, calcStage);
}

void BulletObj::DebugDump(std::string&) {}

}  // namespace zarn

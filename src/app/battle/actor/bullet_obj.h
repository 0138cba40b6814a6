/*
 * Declares the actor that another actor sends out. It derives from ActorBase, so code that works
 * on actors in general drives its ticks, hits, damage and action changes through the overridden
 * virtual methods. Setup comes in two parts: Init takes the caster, action group, settings and
 * configuration, while StartBullet takes the skill, the first action and the direction.
 */
#pragma once

#include <string>

#include "app/battle/actor/actor_base.h"

namespace zarn {

// Whatever an actor sends out: projectiles, areas, things it puts down.
class BulletObj : public ActorBase {
 public:
  Ref<BulletConfigFixedPointWrap> BulletConf;
  SkillStartSrcState Ssss;
  Ref<ActorHitResult> LastHitResultInCurAction;
  Fp DamageScale = 1;
  bool IsSkelda = false;  // for as long as the object exists
  bool CanBeHit = false;
  bool m_AlreadyNotifiedPlayerDie = false;

  // Gives code that holds a plain ActorBase the bullet itself through a virtual call, so no cast
  // is needed.
  HIDDEN Ptr<BulletObj> AsBullet() override { return this; }

  void Init(Ptr<ActorBase> caster, Ptr<ActionLogicGroup> actionGroup, Ptr<zarn::ActorSettings> settings,
            Ref<BulletConfigFixedPointWrap> conf);
  void StartBullet(Ref<SkillActivateFixedPointWrap> skillActivate, const std::string& startAction, Fp2 dir);
  void ChangeDir2(Fp2 dir);
  Fp2 GetDir2() const;

  void UpdateLogic(DeltaTimeAndScale dt) override;
  void UpdateVisual(DeltaTimeAndScale delta) override;
  void ReleaseOnRecycle() override;
  Fp DealDamage(ActorHpLoss hpLoss) override;
  void NotifyBeHit(Ptr<ActorHitResult> hitResult) override;
  void NotifyHitOther(Ptr<ActorHitResult> hitResult, int32_t callDepth) override;
  void OnActionChangeEmpty(Ptr<GameActionLogic> actionLogic) override;
  void OnActionChangeToDestroy() override;
  void OnActionExit(Ptr<GameActionLogic> actionOld) override;
  void OnActionChanged(Ptr<GameActionLogic> actionOld, Ptr<GameActionLogic> actionCur) override;
  bool IsAttackable() override;
  int32_t GetInvincipalLevel() override;
  void OnHPZero(bool triggerDieLogic, bool triggerDieScript, Ptr<ActorBase> killer) override;
  bool OnBattleDamageBeHitCalcStage(Ptr<ActorHitResult> hitRes, PlayerHitResultCalcStage calcStage) override;
  void OnBattleDamageHitCalcStage(Ptr<ActorHitResult> hitRes, PlayerHitResultCalcStage calcStage) override;
  void DebugDump(std::string& sb) override;

 private:
  void TurnToMovement();  // as its action wants
};

}  // namespace zarn

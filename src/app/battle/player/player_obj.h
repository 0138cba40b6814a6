/*
 * Declares the actor that battles are played with: it joins the parts that do the work, such as
 * triggers, skills, combos and MP records, and keeps the state of hits, falls and death that they
 * share. Blows arrive through the calc stages, NotifyBeHit and NotifyHitOther, losses through
 * DealDamage, and they leave copies and time stamps in the Last fields for later readers. Commands
 * are queued for the relay or carried out at once. PlayerObjForGUI owns one such actor for use
 * without a battle.
 */
#pragma once

#include <memory>
#include <string>

#include "app/battle/actor/actor_base.h"
#include "engine/core/event.h"

namespace orvane::zarnpvp::gs {
// A forward declaration is enough, since a shared_ptr member may point to an incomplete type.
class OneHashCheckInfo;
}

namespace zarn {

class MonsterConfigFixedPointWrap;
class PlayerArmorFX;
class PlayerMpFX;

// Every hero, monster and summoned clone of a battle. Pooled: its components stay and are cleared.
class PlayerObj : public ActorBase {
 public:
  // Not owned, unlike the managers below, and it may be null: NotifyBeHit tests it first.
  Ptr<PlayerAIBase> AI;
  Own<PlayerTriggerMgr> TriggerMgr;
  Own<PlayerSkillMgr> SkillMgr;
  Own<BattlePlayerStatistics> Statistics;
  int32_t GroupID = 0;   // of a monster's spawn
  int32_t AttrType = 0;  // of a monster
  ActorDieEffectAndPrior DieEffectDefault, DieEffectBeHit;
  PlayerUIInfoBoardSettings InfoBoardSettings;
  Ptr<PlayerUIInfoBoard> UIInfoBoard;
  // Written by NotifyHitWallOrGround just before the attacker's trigger is called. Softer impacts
  // leave it alone, so it can still be the rate of an earlier fall.
  Fp LastFallGroundDamageRate;  // negative for a ceiling
  // A copy of its own, created on the first blow and refilled by each NotifyBeHit, even when the
  // blow didn't land.
  Ref<ActorHitResult> LastBehitResult;
  Fp LastBehitTimeStamp;
  // Takes only hits that this actor made with the action that is still current; one that lands
  // after the action has changed doesn't get in.
  Ref<ActorHitResult> LastHitResultInCurAction;
  Fp LastHitResultInCurActionTimeStamp;
  std::shared_ptr<::orvane::zarnpvp::gs::OneHashCheckInfo> HashCheckInfo;  // filled by the lockstep driver
  // The loss as it was passed in, before clamp and shield. A loss that the shield takes whole
  // isn't kept here.
  ActorHpLoss LastHpLoss;
  Own<PlayerCombo> Combo;
  Own<PlayerComboKill> ComboKill;  // only of the local player
  // The member has the name of its type, so inside the class the type has to be written with
  // zarn:: in front.
  zarn::PlayerObjType PlayerObjType = zarn::PlayerObjType::None;
  bool m_AlreadyNotifiedPlayerDie = false, m_FinishedBornAction = false;
  // They allow one wall and one ground impact for each blow: an impact sets its flag, and the next
  // NotifyBeHit clears both.
  bool m_PassiveHitWallAlready = false, m_PassiveHitGroundAlready = false;
  std::string m_DefaultAIName, m_AISurfixByBuff;
  Own<PlayerArmorFX> ArmorFx;
  Own<PlayerMpFX> MpFx;
  bool CurrentDieEffect = false;
  Ptr<DieEffectConfig> CurrentDieEffectConf;
  Fp CurrentDieEffectTime;  // left until the dead actor goes
  Own<PlayerGrab> Grab;
  // Filled through OnMpChanged, which passes over it while it is null.
  Own<PlayerMpRevert> MpRevert;
  Own<PlayerInstructionMatch> InstructionMatch;
  BattleSkillBtnListAutoSwitchMethod SkillButtonSwitch = BattleSkillBtnListAutoSwitchMethod::None;
  Fp m_LastUpdateHP;
  int32_t MonsterScore = 0, PvpCapacity = 0;  // of scripts
  // The cast that AddMPOnHit handled last; a hit with a higher session id counts as a new cast.
  SkillStartSrcState m_lastHitSsss;
  Event<Ptr<GameActionLogic>, Ptr<GameActionLogic>> ActionChangeEvent;  // old, new
  // Battle time of the last use of healable HP. ProcHealableHpOnHit waits 0.1 from here before the
  // next.
  Fp m_HealableHpLastTriggerStamp;

  PlayerObj();
  ~PlayerObj() override;
  // Lets code that holds an ActorBase reach the player without a cast.
  HIDDEN Ptr<PlayerObj> AsPlayer() override { return this; }

  PROPERTY bool IsMonster() const { return Has(PlayerObjType, zarn::PlayerObjType::Monster); }
  PROPERTY Ptr<PlayerSkill> LastSkill() const;
  PROPERTY int32_t BattlePlayerObjTypeForSpecialMode() const;

  // Life
  void Init(Ptr<ActionLogicGroup> actionGroup, Ptr<zarn::ActorSettings> actorSettings);
  void InitPlayerObjComponents();
  void InitAsHero();
  void InitAsSelfPlayer();
  void InitAsReplicaPlayer(bool autonomous);
  void InitAsMonsterPlayer(const Ref<MonsterConfigFixedPointWrap>& conf);
  void InitMonsterInput();
  Ptr<PlayerUIInfoBoard> InitInfoBoardOnBorn();
  void FullReset();
  void OnEnterStage();
  std::string ToString() const override;
  void DeactivateOnDeadEnd() override;
  void ReleaseOnRecycle() override;
  void ReleaseFinal() override;
  void DebugDump(std::string&) override {}

  // Frame
  void UpdateLogic(DeltaTimeAndScale dt) override;
  void UpdateVisual(DeltaTimeAndScale dt) override;
  void OnActionExit(Ptr<GameActionLogic> actionOld) override;
  void OnActionChanged(Ptr<GameActionLogic> actionOld, Ptr<GameActionLogic> actionCur) override;
  Ptr<PlayerUIInfoBoard> RecheckInfoBoard(bool forceRefresh);
  void BuffChangedPostRefresh() override;
  void SetVisibleGrass(bool visible) override;
  void SetVisibleHide(bool visible) override;
  bool SetRenderActive(bool active) override;
  // False for treasure boxes, which have a PVPTreasureBox other than 0.
  bool NecessarilyUpdate() const { return PVPTreasureBox == 0; }

  // Hits, damage and death
  Fp DealDamage(ActorHpLoss hpLoss) override;
  // True when the action cancels the hit. Triggers and buffs are told as well, but have no say in
  // the result.
  bool OnBattleDamageBeHitCalcStage(Ptr<ActorHitResult> hitRes, PlayerHitResultCalcStage calcStage) override;
  void OnBattleDamageHitCalcStage(Ptr<ActorHitResult> hitRes, PlayerHitResultCalcStage calcStage) override;
  void NotifyBeHit(Ptr<ActorHitResult> hitResult) override;
  void NotifyHitOther(Ptr<ActorHitResult> hitResult, int32_t callDepth) override;
  void AddMPOnHit(Ptr<ActorHitResult> hitResult);
  void ProcHealableHpOnHit(Ptr<ActorHitResult> hitResult);
  void NotifyKillOther(Ptr<PlayerObj> other);
  void NotifyShieldBreak();
  void OnHPZero(bool triggerDieLogic, bool triggerDieScript, Ptr<ActorBase> killer) override;
  void StartDieEffect(const std::string& dieEffect, Fp prior);
  void ForcePlayDieEffect();
  void NotifyHitWallOrGround(RaycastHit2DWarp rcHit, Fp2 velocity) override;
  Fp GetArmorType() override;
  int32_t GetInvincipalLevel() override;
  bool IsAttackable() override;
  void Revive(Fp2 position);
  // Has to hear of each change with its slot, or Revert can't take that change back.
  void OnMpChanged(Fp change, int32_t slot) override;

  // Commands. Online they go round through the relay and come back in the same frame for all.
  void UseHealthFlask(bool air);
  // Starts the action at once; UseHealthFlask is the entry that goes through the relay when
  // online.
  void ChangeAddHpAction(bool air);
  void AddChatCommandPVP(int32_t x);
  void AddExitCommandPVP(int32_t x);
  void AddOpenBoxCommandPVP(int32_t x);
  void AddPotentialCommandPVP(int32_t x, int32_t y);
  void AddBlessCommandPVP(int32_t x, int32_t y);
  void AddPotentialRemoveCommandPVP(int32_t x);
  void AddDropItemCommandPVP(int32_t x);
  void AddWormHoleCommandPVP(int32_t x, int32_t y, int32_t z);
  int32_t AddPotentialAddCommandPVP(int32_t x);
  void AddBlessPVP(int32_t blessId, int32_t quality);
  void AddPotentialPVP(int32_t id);
  int32_t AddPotentialBoxPVP(int32_t uid);
  void RemovePotentialBoxPVP(int32_t) {}
  void AddDropToAccumulated(int32_t, int32_t, int32_t, int32_t) {}
  void CreateDropItem(int32_t uid);
  void PlayerWormHoleMove(Fp2 from, Fp2 to, Fp speed, bool startFromCenter, const std::string& buffId);
  // Picking runs from EnterPickState through UpdatePickState, which sends one command when the
  // time is up. The state stays on until ClearPickState.
  void EnterPickState(Ptr<ActorBase> actor, int32_t pickType);
  void ClearPickState(bool success);
  void UpdatePickState(Fp deltaTime);
  void UpdatePickBox();
  void WaitRoomForceState(bool state);
  void CalcPotentialTotalAttr();
  void DestroyInteractableObj();
  void UpdatgeVisualScale(float scale);
  void PlayBornAction(Fp2 position);
  // Gives -1 without a battle or for anybody but a main hero, 1 for the second hero in local coop,
  // otherwise 0.
  int32_t GetMainHeroIndexInBattle() const;
  int32_t GetStageClearDelayTimeMs() const;

  // AI
  void StartAI(const std::string& aiName, bool checkSurfix, bool isDefaultAI, Ptr<ParamSet> param = {});
  void StopAI(bool release);
  void StartDefaultAI();
  void SetAISurfixByBuff(const std::string& surfix) { m_AISurfixByBuff = surfix; }

  HIDDEN static List<std::string> SplitTags(const std::string& tags);  // at commas

 private:
  void ResetLife();
  void ResetFlags();
  void ResetTags();
  void BeBornAgain();
  void ForgetMonster();
  void TakeExtParams(const std::string& text);
  void LeaveTeamFight();
  void ReleaseOwnParts();

  void UpdateParts(DeltaTimeAndScale dt, Fp actionTime);
  void FaceMovement();
  void UpdateCombo(Fp frameTime);
  void NotifyHpChange();
  void UpdateDieEffect(Fp frameTime);
  void UpdateRendererVisibility();
  Ptr<PlayerUIInfoBoard> ShowInfoBoard();
  void PlaceInfoBoard();
  void SetVisible(bool& flag, bool visible);

  // Credits the root caster of the attacker, not the attacker itself.
  void NotifyDownBy(Ptr<ActorBase> attacker);
  // Slots 2 and 3 are paid as balls that start at the actor from, the others directly.
  void GainMp(Fp amount, int32_t slot, Ptr<ActorBase> from);
  void PlayDieEffect(const ActorDieEffectAndPrior& ofBuffs);
  void ShowDieEffect(DieEffectConfig& conf);
};

// A hero outside any battle, for windows that show skills.
class PlayerObjForGUI : public Component {
 public:
  UNSAVED Own<zarn::PlayerObj> PlayerObj;

  PlayerObjForGUI();
  void MinimunInit();
};

}  // namespace zarn

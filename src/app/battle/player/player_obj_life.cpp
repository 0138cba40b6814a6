// How a player begins, and how it ends.
#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/value_holders.h"
#include "app/battle/actor/actor_action_collider.h"
#include "app/battle/actor/actor_attack_box_manager.h"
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
#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/actor/modules/battle_module.h"
#include "app/battle/actor/motion/actor_motion.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_player_statistics.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/monster_input.h"
#include "app/battle/player/player_ai.h"
#include "app/battle/player/player_combo.h"
#include "app/battle/player/player_grab.h"
#include "app/battle/player/player_input.h"
#include "app/battle/player/player_instruction_match.h"
#include "app/battle/player/player_mp_revert.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_replace_mgr.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/battle/scripts/actor_js_base.h"
#include "engine/core/format.h"
#include "framework/debug/log_tool.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"
#include "pvp_api.pb.h"

namespace zarn {
namespace {

using Moxa::Debug::LogTool;

// Builds a player for a new life, resets it in place and takes it apart. Init copies the settings,
// wipes the last life, makes or clears the components and runs a first frame, so a reused player
// takes the same path as a new one. FullReset brings a player that has been through Init back to
// its start, with a fresh script from BeBornAgain. At the end DeactivateOnDeadEnd keeps a team's
// hero waiting or leaves the work to the base. State that belongs to one life has to be cleared in
// both Init and FullReset.
constexpr int32_t firstMpSlot = 2;
constexpr Fp plentyOfMp = 999;

// Makes a component, or clears the one that is there.
template <class T, class Clear, class... A> void Renew(Own<T>& component, const Clear& clear, A... arguments) {
  // The arguments count only when the component is made. One that is kept stays bound as it was,
  // so clear has to bring it back to the state of a new one.
  if (component) clear(*component);
  else component = MakeOwn<T>(arguments...);
}

}  // namespace

PlayerObj::PlayerObj() : HashCheckInfo(std::make_shared<::orvane::zarnpvp::gs::OneHashCheckInfo>()) {}
PlayerObj::~PlayerObj() = default;

Ptr<PlayerSkill> PlayerObj::LastSkill() const { return SkillMgr ? Ptr<PlayerSkill>(SkillMgr->LastSkill) : nullptr; }

int32_t PlayerObj::BattlePlayerObjTypeForSpecialMode() const {
  return ExtParams ? ExtParams->GetI("TypeForSpecialMode") : 0;
}

std::string PlayerObj::ToString() const {
  return GroupID == 0 ? ActorName() : ActorName() + Format("    [Group={0}]", GroupID);
}

// ---- Birth

void PlayerObj::Init(Ptr<ActionLogicGroup> actionGroup, Ptr<zarn::ActorSettings> actorSettings) {
  ActorSettings->CopyFrom(*actorSettings);
  // From here on Init reads the player's own settings, not those of the caller. ResetTags and
  // BeBornAgain read them again later, so they must last as long as the player is used.
  const zarn::ActorSettings& settings = *ActorSettings;
  // This has to come before ResetLife, which uses Attr, BehitBoxMgr and ActorPosition without a
  // check.
  InitPubComponents();
  m_actionGroupID = actionGroup ? actionGroup->ActionLogicGroupName() : std::string();
  SetDirFp(settings.Dir);
  ResetLife();
  Faction = settings.Faction;
  SetScale(settings.Scale);

  ResetTags();
  Attr->InitAttr(&ActorSettings->Attr);
  Attr->InitResistance(&ActorSettings->Attr);
  // The starting HP is taken as already reported; otherwise the first NotifyHpChange would
  // announce it as a gain.
  m_LastUpdateHP = Attr->HP();
  AutoSetCollisionLayerMaskByActorResistance();
  SetPositionFp(settings.Position);
  // The settings hold sizes without scale: 0.5 by 1.8 at scale 2 becomes 1 by 3.6. The default is
  // kept beside the current size, and both start out equal.
  SceneCollideSize = DefaultSceneCollideSize = settings.SceneColliderSizeNoScale * settings.Scale;
  DefaultBehitBoxSize = settings.HitboxSizeNoScale * settings.Scale;

  Renew(
      ActionMgr, [](auto& mgr) { mgr.ResetOnInit(); }, Ptr<ActorBase>(this));
  ActionMgr->InitActionGroup(actionGroup);
  BehitBoxMgr->Init();
  if (ActorModel) ActorModel->Init(this);
  if (Input) Input->ClearSafe();
  if (const auto input = Cast<PlayerInput>(Input)) input->ClearSpecialKeyReplaces();
  initScript();
  // The managers must exist before the born action starts, because OnActionChanged uses SkillMgr,
  // BuffMgr and TriggerMgr without a check.
  InitPlayerObjComponents();
  if (settings.ParamSet) ExtParams->MergeFrom(settings.ParamSet);
  if (!settings.SkipSkillInit) SkillMgr->InitSkills();
  // If the born action can't be entered, the player begins with its default stand action instead.
  if (!ActionMgr->ChangeAction(settings.BornAction)) ActionMgr->ChangeAction(ActionMgr->DefaultStandAction);

  const Ptr<PlayerObj> self = this;
  Renew(
      Grab, [](auto& grab) { grab.Clear(); }, self);
  Renew(
      MpRevert, [](auto& revert) { revert.Clear(); }, self);
  Renew(
      InstructionMatch, [](auto& match) { match.Clear(); }, self);

  // One step of 0.01 at scale 1 brings logic and view up to date before Init returns. Without a
  // current battle, the logic half returns at once.
  DeltaTimeAndScale firstFrame;
  firstFrame.SetRealTimeAndScale(Fp::Point01, Fp::One);
  UpdateLogic(firstFrame);
  UpdateVisual(firstFrame);
}

// What the last life has left.
void PlayerObj::ResetLife() {
  const Ptr<PlayerObj> self = this;
  ActiveState = ActorActivity::Active;
  GroupID = MonsterScore = PvpCapacity = 0;
  m_Caster = m_rootCaster = nullptr;
  m_lastHitSsss.SetZero();
  CurrentDieEffect = false;
  Attr->m_MPs = {};
  if (!ArmorFx) ArmorFx = MakeOwn<PlayerArmorFX>(self);
  ArmorFx->EnableUpdate = true;
  if (!MpFx) MpFx = MakeOwn<PlayerMpFX>(self);
  Renew(
      Combo, [](auto& combo) { combo.ResetOnInit(); }, self);
  ComboKill = nullptr;
  ResetFlags();
  LastBehitTimeStamp = {};
  Logger = ActorLog::New(this);
  Renew(
      Statistics, [](auto& statistics) { statistics.Clear(); }, self);
  ForgetMonster();
}

// Heroes and their copies may get the body of one.
void PlayerObj::ForgetMonster() {
  AttrType = 0;
  // PlayDieEffect starts its choice from this value, so one left by an earlier user of the body
  // would show at the death of the next.
  DieEffectDefault = {};
  BehitBoxMgr->SetEnableBoxs(true);
  ActorPosition->StepUpHeightDefault = ActorDefine::ActorStepUpHeight;
  ActorPosition->StepUpHeightWhenDrop = ActorDefine::ActorStepUpHeightWhenDrop;
  ActorPosition->StepDownHeight = ActorDefine::ActorStepDownHeight;
}

void PlayerObj::ResetTags() {
  if (const std::string& tags = ActorSettings->Tag; tags.empty()) TagMgr->Clear();
  else TagMgr->SetTags(SplitTags(tags));
}

void PlayerObj::ResetFlags() {
  // With both flags down, OnHPZero can report a death again and the next idle action counts as the
  // end of birth.
  m_AlreadyNotifiedPlayerDie = m_FinishedBornAction = false;
  m_PassiveHitWallAlready = m_PassiveHitGroundAlready = false;
  m_AISurfixByBuff.clear();
  m_HealableHpLastTriggerStamp = {};
  DieEffectBeHit = {};
}

void PlayerObj::InitPlayerObjComponents() {
  const Ptr<PlayerObj> self = this;
  // MinimunInit calls this too, without Init, so nothing here may count on settings, a script or
  // an action.
  Renew(
      BuffMgr, [](auto& mgr) { mgr.RemoveAllQuiet(); }, Ptr<ActorBase>(this));
  Renew(
      TriggerMgr, [](auto& mgr) { mgr.ClearTriggerList(); }, self);
  Renew(
      SkillMgr, [](auto& mgr) { mgr.Clear(); }, self);
}

void PlayerObj::InitAsHero() {
  // DeactivateOnDeadEnd looks for this type when it decides whether a hero stays with its team.
  PlayerObjType = zarn::PlayerObjType::MainHero;
  InfoBoardSettings.SetModesForSelfPlayer();
  InitInfoBoardOnBorn();
  Attr->ChangeMPBy(plentyOfMp, firstMpSlot);
}

void PlayerObj::InitMonsterInput() {
  // An input of the right kind is cleared and kept; another kind, or none, gives way to a new one.
  if (Cast<MonsterInput>(Input)) Input->ClearSafe();
  else Input = MakeOwn<MonsterInput>();
}

// ---- The team begins anew

void PlayerObj::FullReset() {
  FSP_TRACK(414, UniqueId);
  Time = {};
  TickCount = 0;
  ReplaceMgr->Clear();
  ActionCountDown->Clear();
  ActionMgr->ChangeAction("stand");
  // The change to stand leaves traces of its own, so the memory of past actions and the counter
  // are cleared after it, not before.
  ActionMgr->LastAction = nullptr;
  ActionMgr->FromAction.clear();
  ActionMgr->ActionChangeAutoId = 0;
  BuffMgr->RemoveAllQuiet();
  if (EffectMgr()) EffectMgr()->StopAll(true);  // those of the buffs have nobody left to end them
  // The sums of the buffs are zeroed before Attr is refreshed from them; the other way round,
  // bonuses of buffs already removed would flow back in.
  BuffMgr->BuffAttr.SetZero();
  Attr->FullReset();
  Attr->RefreshWithBuffAttr(&BuffMgr->BuffAttr);
  if (Input) Input->ClearSafe();
  TriggerMgr->ClearTriggerList();
  SkillMgr->Clear();
  ColliderBoxMgr->DisableAll();
  ActorPosition->ClearAll();
  MotionMgr->Clear();
  ActorTimingCtrl->Reset();
  ActorDelayActions->Reset();
  TargetMgr->ClearAll();
  ActorBlackList->ClearAll();
  ActorBehitHistory->Clear();
  FpValueHolder->Clear();
  BattleModuleManager->Clear();
  ResetTags();
  Statistics->Clear();
  AttackBoxMgr->Clear();

  LastBehitResult = LastHitResultInCurAction = nullptr;
  LastBehitTimeStamp = LastHitResultInCurActionTimeStamp = {};
  LastHpLoss.Reset();
  Combo->Reset(false);
  Combo->LastComboBeforeReset = 0;
  if (ComboKill) ComboKill->Reset();
  // Grab, InstructionMatch and MpRevert are used without a check here, so FullReset must not be
  // called before the first Init.
  Grab->Clear();
  InstructionMatch->Release();
  MpRevert->Clear();
  m_lastHitSsss.SetZero();
  // This comes after the change to stand, so the next change to an idle action tells the battle
  // once more that the player is born.
  ResetFlags();
  m_DefaultAIName.clear();
  BeBornAgain();
}

// Who joins the battle again knows nothing of what scripts kept: so nobody may.
void PlayerObj::BeBornAgain() {
  // The old script is unbound before its OnDestroy runs, so nothing called from there reaches it
  // through ScriptMgr, and initScript begins without a binding.
  if (const Ref<ActorJs_base> script = std::exchange(ScriptMgr->m_bindingObjectCs, nullptr)) script->OnDestroy();
  // Merging alone would keep keys that the settings don't have, such as those a script has added,
  // so the set is emptied first.
  ExtParams->Clear();
  if (ActorSettings->ParamSet) ExtParams->MergeFrom(ActorSettings->ParamSet);
  initScript();
  Attr->ChangeMPBy(plentyOfMp, firstMpSlot);
  ScriptMgr->OnBorn();
  ScriptMgr->OnCreatedByBattleOK();
}

void PlayerObj::OnEnterStage() { Statistics->Clear(); }

// ---- The end

void PlayerObj::DeactivateOnDeadEnd() {
  // LeaveTeamFight has already dealt with a player in this state, so a second call changes
  // nothing.
  if (ActiveState == ActorActivity::WaitDestroy) return;
  const Ptr<BattleBase> battle = BattleBase::Cur;
  // A hero whose root caster is someone else does not count as the team's own and ends through the
  // base, as does any player outside the team modes.
  const bool isOwnHero = PlayerObjType == zarn::PlayerObjType::MainHero && RootCaster() == this;
  const bool isTeam = PvpDefine::IsOnlineBreedMode() || PvpDefine::IsOnlineBossMode() || (battle && battle->IsLocalCoopMode);
  if (!isOwnHero || !isTeam) return ActorBase::DeactivateOnDeadEnd();

  // Heroes of a team stay: they may come back.
  LogTool::LogWarning("GamePlay", "---------------net player dead----------------");
  LeaveTeamFight();
  SetRenderActive(false);
}

void PlayerObj::LeaveTeamFight() {
  // Set before the cleanup, so that if a step below leads back to DeactivateOnDeadEnd, it returns
  // at once. Revive sets the state to Active again.
  ActiveState = ActorActivity::WaitDestroy;
  BuffMgr->RemoveAllQuiet();
  if (EffectMgr()) EffectMgr()->StopAll(true);
  AttackBoxMgr->Clear();
  if (!BattleBase::Cur || !BattleBase::Cur->BulletMgr) return;
  // The loop walks its own list, so the manager may drop a bullet from its records while that
  // bullet is being ended.
  const auto bullets = BattleBase::Cur->BulletMgr->GetBulletsByCasterAndActionGroupAndTag(this, {}, {});
  for (const Ptr<BulletObj>& bullet : bullets) bullet->DeactivateOnDeadEnd();
}

void PlayerObj::ReleaseOnRecycle() {
  FSP_TRACK(415, UniqueId);
  ActorBase::ReleaseOnRecycle();
  ActionChangeEvent.Clear();
  // An exception in the player's own parts is logged and goes no further, but the steps of
  // ReleaseOwnParts after the one that threw are skipped. The base and the listeners are done by
  // then.
  try {
    ReleaseOwnParts();
  } catch (const std::exception& error) {
    LogTool::LogError("GamePlay", std::string("ReleaseOnRecycle: ") + error.what());
  }
}

void PlayerObj::ReleaseOwnParts() {
  for (Ref<ActorHitResult>* record : {&LastBehitResult, &LastHitResultInCurAction}) {
    // Each field is emptied before its record is recycled, so the player never points to a record
    // that has been given back.
    if (const Ref<ActorHitResult> hit = std::exchange(*record, nullptr)) hit->Recycle();
  }
  if (AI) AI->Release();
  AI = nullptr;
  const Ptr<GameObject> body = gameObject();
  if (const auto runner = body ? body->GetComponent<PlayerAI_Treelet>() : nullptr) runner->ForgetLife();
  m_DefaultAIName.clear();
  // Input, Grab and InstructionMatch are released but kept, and the next Init clears them for use.
  // The AI above is dropped for good.
  if (Input) Input->Release();
  if (Grab) Grab->Release();
  if (InstructionMatch) InstructionMatch->Release();
  LastHpLoss.Reset();
}

void PlayerObj::ReleaseFinal() {
  // The recycling runs while the buff, skill and action managers still exist; they are taken down
  // after it. The checks cover a player whose managers were never made.
  ReleaseOnRecycle();
  if (BuffMgr) BuffMgr->ReleaseFinal();
  BuffMgr = nullptr;
  if (SkillMgr) SkillMgr->Release();
  SkillMgr = nullptr;
  if (ActionMgr) ActionMgr->Release();
}

// ---- Outside any battle

PlayerObjForGUI::PlayerObjForGUI() : PlayerObj(MakeOwn<zarn::PlayerObj>()) {}

// Prepares a player for display only: there is no action group, script or first frame, and it
// stays inactive. InitSkills has to follow InitPlayerObjComponents, which makes the SkillMgr it is
// called on.
void PlayerObjForGUI::MinimunInit() {
  PlayerObj->InitPubComponents();
  PlayerObj->ActiveState = ActorActivity::Inactive;
  PlayerObj->SetScale(1);
  PlayerObj->m_Caster = PlayerObj->m_rootCaster = nullptr;
  PlayerObj->InitPlayerObjComponents();
  PlayerObj->SkillMgr->InitSkills();
}

}  // namespace zarn

// Kills, deaths and returns.
#include "app/audio/sonavox_audio_assist.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/items/effect_items.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/die_effect.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/visual_manager.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_player_statistics.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/core/online_mode.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_replace_mgr.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "framework/debug/log_tool.h"
#include "math/support/online_hooks.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

using Moxa::Debug::LogTool;
using TriggerType = PlayerBattleTriggerType;

// Carries a player through its death and back. OnHPZero runs once per life behind
// m_AlreadyNotifiedPlayerDie: it settles the player's own parts first, then tells the killer
// through NotifyKillOther, the online mode and the battle. PlayDieEffect picks how the death
// looks, and StartDieEffect leaves a time in CurrentDieEffectTime that the frame update counts
// down before it deactivates the body. Revive undoes this state and opens the latch again, so the
// next death is reported anew.
void PlayerObj::NotifyKillOther(Ptr<PlayerObj> other) {
  if (Logger) Logger->Log("Battle", "Kill: " + other->ToString());
  TriggerMgr->NotifyKill(other);
  BuffMgr->NotifyKill(other);
  if (ScriptMgr) ScriptMgr->OnKill(other);
  Statistics->NotifyKillOther(other);
}

void PlayerObj::NotifyShieldBreak() {
  if (Logger) Logger->Log("Battle", "ShieldBreak");
  BuffMgr->NotifyShieldBreak();
  // There may be no last attacker, or one that is no player; then other is null and the player's
  // own triggers still hear of the break. The attacker's triggers hear of it only while it has HP
  // left.
  const Ptr<ActorBase> attacker = TargetMgr->GetLastAttacker();
  const Ptr<PlayerObj> other = attacker ? attacker->AsPlayer() : nullptr;
  TriggerMgr->NotifyEvent(TriggerType::ShieldBreakBehit, {}, {}, other);
  if (other && !other->Attr->IsHPZero() && other->TriggerMgr) {
    other->TriggerMgr->NotifyEvent(TriggerType::ShieldBreakHit, {}, {}, this);
  }
}

// Once in a life.
void PlayerObj::OnHPZero(bool triggerDieLogic, bool triggerDieScript, Ptr<ActorBase> killer) {
  FSP_TRACK(410, UniqueId, triggerDieLogic, triggerDieScript);
  // The latch closes before anything else runs, so a callback below that ends up here again
  // returns at once. It closes even when both flags are false: a later call with true in the same
  // life does nothing.
  if (std::exchange(m_AlreadyNotifiedPlayerDie, true)) return;
  const ActorDieEffectAndPrior ofBuffs = BuffMgr->GetDieEffect();  // buffs may end with their actor
  if (triggerDieLogic) {
    if (const Ptr<SonavoxAudioAssist> sounds = AudioAssist()) sounds->StopSoundAll(false);
    BuffMgr->OnHPZero();
    ReplaceMgr->Clear();
    PlayDieEffect(ofBuffs);
    TriggerMgr->NotifySelfDie();
  }
  if (triggerDieScript && ScriptMgr) ScriptMgr->OnHPZero();
  // The kill goes to the root caster of the killer, not to the killer itself. Without a killer, or
  // with a root that is no player, by is null: no kill is counted, but the battle still hears of
  // the death.
  const Ptr<ActorBase> root = killer ? killer->RootCaster() : nullptr;
  const Ptr<PlayerObj> by = root ? root->AsPlayer() : nullptr;
  if (triggerDieLogic && by) by->NotifyKillOther(this);
  if (triggerDieLogic && PvpDefine::IsOnlineMode() && OnlineMode::Current) OnlineMode::Current->OnDeath(by, *this);
  if (BattleBase::Cur) BattleBase::Cur->NotifyPlayerDie(this, by, triggerDieScript);
}

// ---- How it looks

void PlayerObj::ForcePlayDieEffect() { PlayDieEffect(BuffMgr->GetDieEffect()); }

// The highest priority wins, of equal ones the first: its own, that of the hit, that of a buff.
void PlayerObj::PlayDieEffect(const ActorDieEffectAndPrior& ofBuffs) {
  if (Attr->GetResistance(ActorAttrResistance::NoDieEffect)) return;
  ActorDieEffectAndPrior chosen = DieEffectDefault;
  // The comparison is strict, so with priorities 2 for its own, 5 for the hit and 5 for the buff,
  // that of the hit is chosen. An invalid candidate is passed over whatever its priority.
  for (const ActorDieEffectAndPrior& other : {DieEffectBeHit, ofBuffs}) {
    if (other.IsValid() && other.Prior > chosen.Prior) chosen = other;
  }
  if (chosen.IsValid()) StartDieEffect(chosen.Name, chosen.Prior);
}

void PlayerObj::StartDieEffect(const std::string& dieEffect, Fp) {
  const Ptr<DieEffectConfig> conf = dieEffect.empty() ? nullptr : DieEffectConfigMgr::Instance()->Find(dieEffect);
  // An unknown name ends here before any state is touched, so an effect already counting down
  // keeps its time.
  if (!conf) return;
  if (Logger) Logger->Log("Battle", "StartDieEffect:" + dieEffect);
  CurrentDieEffectConf = conf;
  CurrentDieEffect = true;  // also unseen: the end of this time ends the actor
  CurrentDieEffectTime = conf->DeleteTimeAfterEffect;
  if (conf->Effect) ShowDieEffect(*conf);
  if (conf->Cue.empty()) return;
  if (conf->CueDelay > Fp::Zero) LogTool::LogWarning("GamePlay", "run here? " + conf->CueDelay.ToString());
  else PlayAudio(conf->Cue);
}

void PlayerObj::ShowDieEffect(DieEffectConfig& conf) {
  const ActionContextScope context(this);
  std::string name = conf.Effect->NameEx.Evaluate();  // also unseen: an expression may draw chances
  if (!ActorModel || !ActorModel->isActiveAndEnabled()) return;
  if (const Ptr<ActorBase> root = RootCaster()) root->EffectBaseReplace(name);
  if (name.empty() || !BattleBase::Cur || !BattleBase::Cur->BattleScene) return;
  // Without a hit result or a push, the effect points away from the facing: a player facing 1 gets
  // (-1, 0).
  Fp2 dir = LastBehitResult ? LastBehitResult->TargetBePushSpeed : Fp2();
  if (MathFp::maxabscomponent(dir) <= Fp::Zero) dir.x = -DirFp();
  const bool turns = conf.Effect->BindDirType == ActorEffectDirType::None;
  const Fp rotation = turns ? ActorUtil::DeltaPos2Angle(dir.x, dir.y) : Fp();
  const Fp2 position = GetGlobalPosByBindPosType(conf.BindPos) + TransformDirToGlobal(conf.Effect->Position);
  BattleBase::Cur->BattleScene->StartSceneEffect(name, position, Fp2::one, rotation);
}

// ---- Back again

void PlayerObj::Revive(Fp2 position) {
  FSP_TRACK(411, UniqueId, position);
  // Only a player without HP can be revived; for a living one nothing changes, not even its
  // position.
  if (!Attr->IsHPZero()) return;
  SetPositionFp(position);
  SetDirFp(1);
  if (SmoothObject) SmoothObject->Forget();
  ReplaceMgr->Clear();
  SyncTransform();
  if (const auto smoothing = VisualManager::Instance()) smoothing->UpdateVisualObject(SmoothObject, 0);
  SetRenderActive(true);
  // A countdown still running must stop here, or UpdateDieEffect would deactivate the revived
  // player when it ran out.
  CurrentDieEffect = m_AlreadyNotifiedPlayerDie = false;
  DieEffectBeHit = {};  // of the blow that killed it
  ActiveState = ActorActivity::Active;
  // A rate of 0.5 and a base maximum of 1000 give 500 HP. It is set before the born action, the
  // buff and the triggers, so that they meet a living player.
  Attr->SetHP(Attr->RebornHpRate() * Attr->MaxHpBaseOri());
  ActionMgr->ChangeAction("born");
  constexpr const char* backOnFeet = "2208";  // nothing hurts it for a while
  BuffMgr->AddBuff(backOnFeet, 4, 9, 1, this);
  for (const TriggerType type : {TriggerType::Start, TriggerType::StartStage, TriggerType::EnterStageOK}) {
    TriggerMgr->NotifyEvent(type, {}, {}, {});
  }
  if (ScriptMgr) ScriptMgr->OnCreatedByBattleOK();
}

}  // namespace zarn

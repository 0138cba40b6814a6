/*
 * Makes or clears an actor's components, drives near death, and shuts the actor down when it goes
 * back for reuse. InitPubComponents has to run first, since the other methods use what it makes.
 * At the end of a life DeactivateOnDeadEnd marks the actor and calls ReleaseOnRecycle;
 * ReleaseFinal does the same cleaning and then drops the buff manager. In between, SetNearDeath
 * opens and closes the state in which UpdateNearDeath drains the dead hit points.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/trace_actor.h"
#include "app/battle/action/value_holders.h"
#include "app/battle/actor/actor_action_collider.h"
#include "app/battle/actor/actor_attack_box_manager.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_behit_box_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_delay_actions.h"
#include "app/battle/actor/actor_dir.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/actor_timing.h"
#include "app/battle/actor/modules/battle_module.h"
#include "app/battle/actor/motion/actor_motion.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/online_mode.h"
#include "app/battle/map/interactable_obj.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/player_replace_mgr.h"
#include "engine/core/format.h"
#include "framework/debug/log_tool.h"
#include "math/support/pvp_define.h"

// An actor's life: from the pool, into near death in arenas, and back into the pool.

namespace zarn {

using Moxa::Debug::LogTool;

// Components stay with a reused actor: they are made in its first life and cleared in the others.
void ActorBase::InitPubComponents() {
  FSP_TRACK(150);
  refreshVisualTransformScale();
  if (!Attr) Attr = MakeOwn<ActorAttrMgr>(this);
  Attr->ActorResistance = {};  // of the last life: it would keep this one from turning
  Attr->SetHPToMax();
  // Neither this manager nor ColliderBoxMgr is cleared here when it exists; ReleaseOnRecycle
  // disables the boxes of both.
  if (!BehitBoxMgr) BehitBoxMgr = MakeOwn<ActorBehitBoxMgr>(this);
  if (!ColliderBoxMgr) ColliderBoxMgr = MakeOwn<ActorActionColliderMgr>(this);
  if (!AttackBoxMgr) AttackBoxMgr = MakeOwn<ActorAttackBoxManager>(this);
  AttackBoxMgr->Clear();

  // Takes the component by reference, so a new one lands in the member itself. An existing one is
  // cleared in place and stays the same object.
  const auto renew = [](auto& component, auto clear, auto make) {
    if (component) clear(*component);
    else component = make();
  };
  renew(
      ActorPosition, [](auto& c) { c.ClearAll(); }, [this] { return MakeOwn<zarn::ActorPosition>(this); });
  renew(
      ActorBlackList, [](auto& c) { c.ClearAll(); }, [] { return MakeOwn<zarn::ActorBlackList>(); });
  renew(
      MotionMgr, [](auto& c) { c.Clear(); }, [this] { return MakeOwn<ActorMotionMgr>(this); });
  if (ActorModel) {
    renew(
        ActorModel->EffectMgr, [](auto& c) { c.StopAll(true); }, [this] { return MakeOwn<ActorEffectMgr>(this); });
  }
  renew(
      ActorTimingCtrl, [](auto& c) { c.Reset(); }, [this] { return MakeOwn<ActorTiming>(this); });
  renew(
      ActorDelayActions, [](auto& c) { c.Reset(); }, [this] { return MakeOwn<zarn::ActorDelayActions>(this); });
  renew(
      TargetMgr, [](auto& c) { c.ClearAll(); }, [this] { return MakeOwn<ActorTargetMgr>(this); });
  renew(
      ActionCountDown, [](auto& c) { c.Clear(); }, [this] { return MakeOwn<ActorCountDown>(this); });
  renew(
      ActorBehitHistory, [](auto& c) { c.Clear(); }, [] { return MakeOwn<zarn::ActorBehitHistory>(); });
  renew(
      BattleModuleManager, [](auto& c) { c.Clear(); }, [this] { return MakeOwn<ActorBattleModuleManager>(this); });
  renew(
      ReplaceMgr, [](auto& c) { c.Clear(); }, [] { return MakeOwn<PlayerReplaceMgr>(); });
  TagMgr->Clear();
  renew(
      FpValueHolder, [](auto& c) { c.Clear(); }, [] { return MakeOwn<ActionFpValueHolder>(); });
  renew(
      ExtParams, [](auto& c) { c.Clear(); }, [] { return MakeRef<ParamSet>(); });
  // Resets just the base part, giving each of its fields the initial value from the header.
  // Faction, casters, position and ActiveState belong to ActorBase and stay, so they have to be
  // set elsewhere for the new life.
  static_cast<ActorLifeState&>(*this) = {};
  DropAccumulated.clear();
}

void ActorBase::initScript() {
  FSP_TRACK(151);
  if (ScriptMgr) ScriptMgr->Clear();
  else ScriptMgr = MakeOwn<ActorScriptMgr>();
  ScriptMgr->Init(this);
}

void ActorBase::DeactivateOnDeadEnd() {
  FSP_TRACK(155);
  if (ActiveState == ActorActivity::WaitDestroy) return;
  // Marked before the release, so a second call, or one made from within the release, finds
  // WaitDestroy and goes no further.
  ActiveState = ActorActivity::WaitDestroy;
  ReleaseOnRecycle();
}

void ActorBase::DeactivateOnDeadEndOnForce() {
  FSP_TRACK(156);
  if (ActiveState == ActorActivity::WaitDestroy) return;
  ActiveState = ActorActivity::WaitDestroy;
  ReleaseOnRecycle();
}

// One step that fails must not leave the rest of a dead actor in the battle.
void ActorBase::ReleaseOnRecycle() {
  FSP_TRACK(158);
  CinemaControl = false;
  // A null component is passed over. A std::exception is logged and the next step still runs;
  // exceptions of other types are not caught.
  const auto guarded = [](const auto& component, auto&& release) {
    if (!component) return;
    try {
      release(*component);
    } catch (const std::exception& error) {
      LogTool::LogError("GamePlay", std::string("ReleaseOnRecycle: ") + error.what());
    }
  };
  guarded(BuffMgr, [](auto& c) { c.RemoveAllQuiet(); });
  guarded(ScriptMgr, [](auto& c) { c.Release(); });
  guarded(EffectMgr(), [](auto& c) { c.StopAll(false); });
  guarded(AttackBoxMgr, [](auto& c) { c.Clear(); });
  guarded(FpValueHolder, [](auto& c) { c.Clear(); });
  guarded(BehitBoxMgr, [](auto& c) { c.DisableAll(); });
  guarded(ColliderBoxMgr, [](auto& c) { c.DisableAll(); });
  guarded(BattleModuleManager, [](auto& c) { c.Clear(); });
  guarded(ActionMgr, [](auto& c) { c.ExternalStopAudioAndEffect(false); });
  guarded(ActorModel, [](auto& c) { c.ReleaseAudio(); });
  // The objects are switched off last, after the steps that work on effects and sound. The visual
  // transform has its own game object, which is switched off separately.
  if (!ActorModel) return;
  ActorModel->gameObject().SetActive(false);
  if (ActorModel->VisualTransform) ActorModel->VisualTransform->gameObject().SetActive(false);
}

void ActorBase::ReleaseFinal() {
  FSP_TRACK(159);
  // Also runs for an actor that has been recycled already, so the steps in there must bear being
  // repeated.
  ReleaseOnRecycle();
  if (BuffMgr) BuffMgr->ReleaseFinal();
  BuffMgr = nullptr;
}

void ActorBase::SetLogicActive(bool active, bool stand) {
  if (active == m_LogicActiveState) return;
  // An actor without hit points is not stood up again. The flag changes afterwards, so code run by
  // ChangeAction still sees the actor as inactive.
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

void ActorBase::SetRenderActiveLock(bool locked) {
  FSP_TRACK(187, locked);
  // Merely noted: SetRenderActive does not ask for it, so a caller has to respect the lock itself.
  m_RenderActiveStateLocked = locked;
}

void ActorBase::SetLogicAlpha(float val) {
  FSP_TRACK(188, val);
  LogicAlpha = val;
}

void ActorBase::BindGameObjectForServer(Ptr<GameObject>) { FSP_TRACK(191); }

void ActorBase::DoDrawGizmos() { FSP_TRACK(192); }

// ---- Near death. Whoever lies there loses a part of the dead hit points each second, unless a mate revives them.

void ActorBase::SetNearDeath(bool val) {
  FSP_TRACK(190, val);
  // Setting the same state again does nothing, so it cannot refill the dead hit points or restart
  // the timer.
  if (realDead || nearDeath == val) return;
  nearDeath = val;
  if (!val) {
    // With hit points again the actor gets up; without them it keeps its action.
    if (!Attr->IsHPZero()) ActionMgr->ChangeAction("knockdown_stand");
    if (interactDeadObj) NamedObject::Destroy(&interactDeadObj->gameObject());
    interactDeadObj = nullptr;
    return;
  }
  if (ActorDefine::IsIdleState(ActionMgr->CurrentActionType())) ActionMgr->ChangeAction("knockdown");
  Attr->SetDeadHP(Attr->MaxDeadHP());
  nearDeathTime = 0;
  bePickTime = PvpDefine::ReviveTime;

  const Ptr<PlayerObj> self = BattleBase::Cur ? BattleBase::Cur->PlayerSelf : nullptr;
  if (!self || self->Faction != Faction) return;
  // The local player sees the offer for others on its side, but for itself only with
  // SelfReviveCount above 0.
  const bool offersRevive = self != this || self->SelfReviveCount > 0;
  LogTool::LogWarning("GamePlay", Format("{0} SelfReviveCount = {1}", offersRevive, SelfReviveCount));
  if (!offersRevive) return;
  if (interactDeadObj) return LogTool::LogWarning("GamePlay", "run here? interactDeadObj");
  interactDeadObj = BattleUtils::AddInteractObjOnActorBase(this, "_ReviveActor", "PvpFunciton_HelpTeammateHold");
  interactDeadObj->ParamSet->Set("Owner", AsPlayer());
  interactDeadObj->ParamSet->Set("PickType", 3);
  interactDeadObj->Order = 20;
  // The helper's rate counts, not that of the actor on the ground: with 0.25 the hold takes three
  // quarters of ReviveTime.
  interactDeadObj->HoldTime = self->GetReviveInteractTime(PvpDefine::ReviveTime);
}

void ActorBase::UpdateNearDeath(Fp dt) {
  if (!nearDeath) return;
  nearDeathTime += dt;
  if (nearDeathTime < Fp::One) return;
  // What runs over a second is dropped: in steps of 0.4 the loss comes after 1.2.
  nearDeathTime = 0;
  const Ptr<OnlineMode> mode = OnlineMode::Current;
  const List<Ptr<PlayerObj>> fighters = mode ? mode->Actors() : List<Ptr<PlayerObj>>();
  const bool hasMate = std::any_of(fighters.begin(), fighters.end(), [this](const Ptr<PlayerObj>& other) {
    // The actor does not count as its own mate, because it is near death itself.
    return other && !other->Attr->IsHPZero() && !other->PVPExit && !other->nearDeath && other->Faction == Faction;
  });
  // With 100 dead hit points this asks for 2 at a time while a mate or a self-revival is left, and
  // otherwise for 40, which uses them up at the third loss.
  const Fp part = hasMate || SelfReviveCount > 0 ? Fp::Point02 : Fp::Point4;
  // The last attacker is named while the hit is no more than 5 old; after that the loss has no
  // author.
  const Ptr<ActorBase> killer = TargetMgr->GetLastBeHitEllaps() <= 5 ? TargetMgr->GetLastAttacker() : nullptr;
  BuffMgr->BuffChangeHPForPvP(-Attr->MaxDeadHP() * part, EAttrElementType::None, killer);
}

float ActorBase::GetReviveInteractTime(Fp time) const { return PvpDefine::GetFloatSafe(time) * (1 - ReviveInteractRate); }

// A rate of 0.5 halves the time, and 1 brings it to 0.
float ActorBase::GetOpenInteractTime(float time) const { return (1 - OpenInteractRate) * time; }

}  // namespace zarn

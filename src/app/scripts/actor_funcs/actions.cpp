/*
 * Registers the script functions that change an actor's action, on conditions, by the stick, on
 * landing or after a delay, and those that put actions on countdown. Each reads its parameters
 * from the call and acts on its actor, while passives are mostly looked up on the root. Where a
 * function returns a bool, true means that no change took place, and false that one was made or,
 * in some, merely asked for.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_timing.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/buff/player_buff_attr.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/i_input.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/timing.h"
#include "app/scripts/runtime/triggers.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

// With the skill that caused it, where there is one.
void SetPause(const Ptr<ActorBase>& actor, const std::string& action, Fp time) {
  const Ptr<PlayerObj> player = AsPlayer(actor);
  if (player) player->ActionCountDown->SetCountDownWithLastSkill(action, time, player, player->LastSkill());
  else actor->ActionCountDown->SetCountDown(action, time);
}

void EnterAt(const Ptr<ActorBase>& actor, const std::string& action, Fp time) {
  ActionChangeParams params;
  params.Name = action;
  params.StartingTime = time;
  actor->ActionMgr->ChangeActionByParams(params);
}

Fp2 Stick(const ActorCall& c) { return c.actor->Input->GetMoveDirSimple(); }
bool IsHeldSideways(const ActorCall& c) { return Stick(c).x != Fp::Zero; }

// ---- The general one, under many conditions

struct Gate {
  int trigger, trigger2;
  std::string buff, casterBuff, tag;
  std::optional<Fp> dropSpeed;
  Fp cd;  // a passive brings its own
};

// A passive that is found overwrites the gate's `cd`, which the caller uses afterwards for the
// countdown; with two, the second one's value stays. Empty or zero conditions count as met.
bool Passes(const ActorCall& c, Gate& gate) {
  bool isOpen = true;
  for (const int id : {gate.trigger, gate.trigger2}) {
    if (id == 0) continue;
    // The division drops the last digit: 11741 looks up passive 1174.
    const TriggerRef passive = Trigger(c.root, id / 10);
    if (passive) gate.cd = passive.v(0);
    else isOpen = false;
  }
  // Falling speeds are negative, so a `dropspeed` of -5 lets -6 through but not -4.
  const Fp falling = c.actor->ActorPosition->m_LastFlyingVelocity.y;
  return isOpen && (gate.buff.empty() || FindBuff(c.actor, gate.buff)) &&
         (gate.casterBuff.empty() || FindBuff(RootOf(c.actor), gate.casterBuff)) &&
         (gate.tag.empty() || HasBuffTag(c.actor, gate.tag)) && (!gate.dropSpeed || falling < *gate.dropSpeed);
}

bool ChangeIfOpen(ActorCall& c) {
  const std::string action = c.p.GetS("action");
  Gate gate{c.p.GetI("trigger"), c.p.GetI("trigger2"), c.p.GetS("buff"), c.p.GetS("buff_caster"), c.p.GetS("tag"), {},
            c.p.GetFp("cd")};
  if (c.p.Has("dropspeed")) gate.dropSpeed = c.p.GetFp("dropspeed");
  const Fp chance = c.p.GetFp("prob", 1), start = c.p.GetFp("actiontime"), pause = c.p.GetFp("scriptcd");
  if (!c.root) return true;
  // The buff is set before the conditions are looked at, so a try that fails them also has to wait
  // out the pause.
  if (pause > Fp::Zero && c.actor->BuffMgr) {
    if (FindBuff(c.actor, "scriptcd")) return true;
    AddBuff(c.actor, {"scriptcd", pause, 1, c.actor});
  }
  // The chance comes last, so it is tried only with an open gate. Swapping the two would change
  // how many random numbers are used.
  if (!Passes(c, gate) || !ChanceOrEqual(chance)) return true;
  if (c.actor->ActionCountDown->GetCountDown(action) > Fp::Zero || !c.actor->ActionMgr->ChangeAction(action)) return true;
  // The action has just been entered from its beginning; this enters it again at the wanted time.
  if (start > Fp::Zero) EnterAt(c.actor, action, start);
  SetPause(c.actor, action, gate.cd);
  return false;
}

// ---- By the stick

bool JumpAgain(ActorCall& c) {
  // A stick held well down means no jump: at -0.8 this leaves, at -0.6 it goes on.
  if (!c.player || Stick(c).y < -(Fp::Point2 + Fp::Point5)) return true;
  ActionMgr& actions = *c.actor->ActionMgr;
  const std::string& from = actions.FromAction;
  const bool wasRunning = from == "run" || from == "runStart" || from == "runBrake" || from == "drop_link" || from == "roll";
  // For 0.15 after running off an edge the first jump is still granted. If it is refused then, the
  // second is not tried.
  if (wasRunning && actions.Time <= Fp::Point1 + Fp::Point05) return !actions.ChangeAction("jump");
  if (c.actor->ActionCountDown->GetCountDown("jump2") <= Fp::Zero) return !actions.ChangeAction("jump2");
  // Reached only while "jump2" is still on countdown, and open only to players with this passive.
  return !Trigger(c.player, 1174) || !actions.ChangeAction("jump3");
}

bool StandUpQuickly(ActorCall& c) {
  if (FindBuff(c.actor, "grab_target") || c.actor->Attr->HP() <= Fp::Zero || c.actor->BuffMgr->BuffAttr.Stun) return true;
  const Fp x = Stick(c).x;
  if (x == Fp::Zero) return true;
  // The stick is not at zero here, so the sign is 1 or -1 and the actor turns to the side it is
  // held to.
  c.actor->SetDirFp(MathFp::sign(x));
  c.actor->ActionMgr->ChangeAction("quickStand");
  return false;
}

// ---- Others

void LandHard(ActorCall& c) {
  const Fp least = c.p.GetFp("minspeed"), weakest = c.p.GetFp("hpmin"), strongest = c.p.GetFp("hpmax");
  const std::string action = c.p.GetS("act");
  // Downward speed is negative: with `minspeed` at -20, a landing at -25 goes on, while -20 and
  // -15 leave here.
  if (c.actor->ActorPosition->m_LastFlyingVelocity.y >= least) return;
  c.actor->ActionMgr->ChangeAction(action);
  if (!c.root) return;
  if (weakest > Fp::Zero) {
    const Fp draw = BattleUtils::Random01();
    // Draws evenly between the two bounds: for 10 and 30, a draw of 0.5 gives 20. With `hpmin` at
    // zero nothing is drawn.
    AddBuff(c.root, {"1101", Fp::Point1, draw * (strongest - weakest) + weakest, c.root});
  }
  AddBuff(c.root, {"2103", Fp::Point5 + Fp::Point3, 1, c.root});
}

void ChangeSomeTimeLater(ActorCall& c) {
  const std::string action = c.p.GetS("action");
  const Fp least = c.p.GetFp("minDelay"), most = c.p.GetFp("maxDelay", 1);
  const bool isDeadly = c.p.GetB("isDeadChangeHp");
  if (action.empty()) return;
  const Fp delay = BattleUtils::RandomRange(least, most);
  // The action is not changed here; the buff carries its name for the delay. AddBuff may return
  // none, hence the test before the parameter is set.
  const Ptr<Buff> buff = AddBuff(c.actor, {"ChangeAction", delay, 1, c.actor, 1, MakeParams({{"action", action}})});
  if (buff && isDeadly) buff->ParamSet->Set("isDeadChangeHp", 1);
}

void SetPauses(ActorCall& c) {
  const std::string action = c.p.GetS("action"), action2 = c.p.GetS("action2");
  const Fp cd = c.p.GetFp("cd"), cd2 = c.p.GetFp("cd2");
  const int needed = c.p.GetI("trigger"), refused = c.p.GetI("notrigger");
  const bool isCaster = c.p.GetB("isCaster"), isTarget = c.p.GetB("isTarget");
  if (!c.root || (needed != 0 && !Trigger(c.root, needed / 10)) || (refused != 0 && Trigger(c.root, refused / 10))) return;
  if (!isCaster && isTarget && !c.hit) return;
  // The caster wins over the target. A call for the target with a hit but no foe falls back to the
  // actor, and then takes the plain countdown without the last skill.
  const Ptr<ActorBase> holder = isCaster ? c.root : isTarget && c.foe ? c.foe : c.actor;
  const bool isPlain = !isCaster && isTarget && !c.foe;
  const auto set = [&](const std::string& name, Fp time) {
    if (isPlain) holder->ActionCountDown->SetCountDown(name, time);
    else SetPause(holder, name, time);
  };
  set(action, cd);
  // Asks whether the parameter is there, so a call with one action does not set a countdown under
  // an empty name.
  if (c.p.Has("action2")) set(action2, cd2);
}

}  // namespace

void AddActions(ActorFuncs& f) {
  f("ChangeAction", "buff scriptcd") = ChangeIfOpen;
  f["ChangeActionAsCaster"] = [](ActorCall& c) {
    const std::string action = c.actor->ActionMgr->CurrentActionName();
    const Fp time = c.root->ActionMgr->Time;
    if (!c.actor->ActionMgr->ChangeAction(action)) return true;
    if (time > Fp::Zero) EnterAt(c.actor, action, time);
    return false;
  };
  f["ChangeActionIfUiDown"] = [](ActorCall& c) {
    const std::string action = c.p.GetS("action");
    return action.empty() || !IsHeldSideways(c) || !c.actor->ActionMgr->ChangeAction(action);
  };
  f["MoveToChangeAction"] = [](ActorCall& c) {
    const std::string action = c.p.GetS("act");
    // The comma drops the result: with the stick held sideways this answers false even if the
    // change is refused, unlike the function above.
    return !IsHeldSideways(c) || (c.actor->ActionMgr->ChangeAction(action), false);
  };
  f["RollEndToRun"] = [](ActorCall& c) { return !IsHeldSideways(c) || (c.actor->ActionMgr->ChangeAction("run"), false); };
  f["FreezeAndChangeAction"] = [](ActorCall& c) {
    const std::string action = c.p.GetS("action");
    // The change is put off by the time this hit freezes the attacker.
    if (c.player && c.hit) Later(c.actor, c.hit->HitFreeze->FreezeAttacker, "ChangeAction", {{"action", action}});
  };
  f["PassiveToQuickStand"] = StandUpQuickly;
  f["DropToJump"] = JumpAgain;
  f["attackAirToJump2"] = [](ActorCall& c) {
    const int trigger = c.p.GetI("trigger");
    // Blocks the second jump for 5 by the same countdown that JumpAgain reads, unless the player
    // has the passive.
    if (c.player && trigger != 0 && !Trigger(c.player, trigger / 10)) c.actor->ActionCountDown->SetCountDown("jump2", 5);
  };
  f("ChangeActionWhenHighSpeedDrop", "buff 2103") = LandHard;
  f["RandomDelayChangeAction"] = ChangeSomeTimeLater;
  f["ChangeCurActionTime"] = [](ActorCall& c) {
    const Fp time = c.p.GetFp("actiontime");
    if (time <= Fp::Zero) return;
    c.actor->ActorTimingCtrl->SetFastForwardTimeNextFrame(time);
    c.actor->ActionMgr->Attr.SetForceModelFrame(PvpDefine::GetFloatSafe(time), 0.03f);
  };
  f["SetActionCD"] = SetPauses;
}

}  // namespace zarn

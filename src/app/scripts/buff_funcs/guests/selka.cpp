/*
 * Gives the buffs of the guest selka their behaviour: follow-up actions, shields and executions.
 * An execution runs through several buffs: the start of selka_excution stores the target's HP and
 * a threshold, CountDamage sums the damage until it reaches that threshold, and selka_excution_ok
 * then holds the victim and pays a reward when it ends. The sum and the threshold live in the
 * parameters of the target, so the functions must agree on the keys, and the start must come
 * before the count.
 */
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/overhead/damage_num_ui.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/scripts/actors/guests.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "framework/debug/log_tool.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

// An attack or a skill right after some actions becomes a special one.
void FollowUp(BuffCall& c) {
  // The cast fails for other heroes, whose script isn't ActorJs_selka, and they are left alone.
  const Ref<ActorJs_base> script = c.player ? c.actor->ScriptMgr->BindingObjectCs() : nullptr;
  const Ptr<ActorJs_selka> selka = Cast<ActorJs_selka>(script);
  if (!selka || !c.actor->Input) return;
  const std::string last = c.own->GetS("lastActionName");
  List<InputCmdHistory>& events = selka->MInputCmdHistories;
  // The script's own list is filled, and the count returned says how many of its entries to read.
  const int count = c.actor->Input->GetCmdHistory(Fp::Point1, events);
  for (int i = 0; i < count; ++i) {
    const InputCmdHistory& event = events[i];
    const bool isSkill = event.Cmd == InputCmd::Skill;
    if (!event.Pressing || (!isSkill && event.Cmd != InputCmd::Attack)) continue;
    // The button picks the table and the stored action is the key. A press without an entry is
    // passed over, and the search goes on with the next command.
    const std::string* next = (isSkill ? ActorJs_selka::offsetInputI : ActorJs_selka::offsetInputJ).Find(last);
    if (!next) continue;
    c.player->SkillMgr->ChangeSkillByActionName(*next, isSkill ? 2 : 1, 0);
    // With the parameters cleared, another call before the buff ends can't read the old action
    // name.
    c.own->Clear();
    EndSoon(c.buff);
    return;
  }
}

// ---- Shields

void HitShield(BuffCall& c) {
  const Fp damage = c.hit->DamageTotal(), x = c.p.GetFp("offsetx"), y = c.p.GetFp("offsety");
  if (!CountsForCombo(c.hit) || damage <= Fp::Zero || !c.root) return;
  // An offsetx of zero chooses the centre, whatever offsety says.
  ShowShieldHit(c, x == Fp::Zero ? Center(c.actor) : c.actor->TransformPointToGlobal({x, y}));
  if (Trigger(c.root, 6524) && Chance(.2_fp)) AddBuff(c.attacker, {"selka_excution_ok", 5, 1, c.root});
  // Smaller damage passes unscaled. From one upwards the hit is scaled to 0, and the damage read
  // at the top is compared with the strength: against 100, a hit of 150 ends the shield, while one
  // of 40 gives selka_shield to the root.
  if (damage < Fp::One) return;
  ScaleDamage(c.hit, 0);
  if (damage > c.Str()) EndSoon(c.buff);
  else AddBuff(c.root, {"selka_shield", 999, 1, c.root});
}

// Swallows one hit and then removes the shield by name. A hit that doesn't hurt returns first and
// leaves it in place.
void AbsorbOnce(BuffCall& c) {
  if (!Hurts(c.hit)) return;
  ScaleDamage(c.hit, 0);
  if (const auto numbers = DamageNumUIRoot::Cur(); numbers && numbers->Normal) {
    const Vector2 place = PvpDefine::GetVec2Safe(Center(c.actor) + Fp2{0, Fp::Point5});
    numbers->Normal->ShowNumberSimple(0, place.x, place.y);
  }
  AddBuff(c.actor, {"2206", Fp::Point5, 1, c.actor});
  RemoveBuff(c.actor, "selka_shield_once");
}

// ---- Executions: who has lost enough to the hero is at her mercy for a while

void CountDamage(BuffCall& c) {
  if (!c.player) return;
  ParamSet& enemy = ParamsOf(c.actor);
  Fp damage = enemy.GetFp("selkaDamage");
  if (!c.hit) {
    damage += c.actor->Attr->HP() - enemy.GetFp("hpFirstAttack");
  } else if (const int id = c.attacker->BaseID(); id == 103701 || id == 10370101) {
    // Attackers with other ids add nothing to the sum. With the bonus a hit of 40 counts as 60.
    const bool isMarked = AsPlayer(c.attacker) && FindBuff(c.attacker, "selka_excution_enemy");
    damage += c.hit->DamageTotal() * (isMarked && HasAll(c.root, {6511, 6528}) ? 1.5_fp : Fp::One);
  }
  // Stored before the test, so that the next hit goes on from this sum.
  enemy.Set("selkaDamage", damage);
  if (damage < enemy.GetFp("canExcutionHp")) return;
  AddBuff(c.actor, {"selka_excution_ok", 5, 1, c.root});
  EndSoon(c.buff, Fp::Point1);
}

// A Monster is held for as long as this buff lasts, a Boss keeps the buff without the holds, and
// for others it is ended at once.
void HoldVictim(BuffCall& c) {
  if (!c.player) return;
  const bool isMonster = HasTag(c.actor, "Monster");
  if (isMonster) {
    const Fp dur = c.Dur();
    for (const char* hold : {"2100", "2107_selka"}) AddBuff(c.actor, {hold, dur, 1, c.root});
  }
  if (!isMonster && !HasTag(c.actor, "Boss")) EndSoon(c.buff);
}

// Lifts the holds however the buff ended. The reward also needs endBySelka in the buff's own
// parameters.
void RewardExecution(BuffCall& c) {
  if (c.player && HasTag(c.actor, "Monster")) RemoveBuff(c.actor, "2100", "2107_selka");
  if (!c.own || c.own->GetI("endBySelka") == 0) return;
  const Fp2 place = c.player ? Center(c.actor) : c.root->PositionFp();
  if (Trigger(c.root, 6528)) HpBall(c.root, place, .05_fp);
  const bool more = static_cast<bool>(Trigger(c.root, 6529)), some = static_cast<bool>(Trigger(c.root, 6522));
  // Gives 0.1 alone, 0.2 with 6529, 0.15 with 6522 and 0.3 with both, since the pair adds another
  // 0.05. The start of selka_mpadd multiplies it by 100, so 0.3 becomes 30 MP.
  const Fp mp = .1_fp + (more ? .1_fp : Fp::Zero) + (some ? .05_fp : Fp::Zero) + (more && some ? .05_fp : Fp::Zero);
  if (Trigger(c.root, 6506)) ActorFuncUtils::CreateSPBall(c.root, place, .05_fp);
  AddBuff(c.root, {"selka_mpadd", .2_fp, mp, c.root});
}

}  // namespace

void AddGuestsSelka(BuffFuncs& f) {
  f["Start_selka_offset"] = [](BuffCall& c) {
    if (c.player && c.actor->ActionMgr) c.own->Set("lastActionName", c.actor->ActionMgr->FromAction);
  };
  f["Repeat_selka_offset"] = FollowUp;
  f("Behit_selka_shield", "buff selka_excution_ok, buff selka_shield, effect $effect") = HitShield;
  f["Behit_selka_shield_once"] = AbsorbOnce;
  f("Hit_selka_excution", "buff selka_excution_enemy") = [](BuffCall& c) {
    if (Hurts(c.hit) && c.foe && !FindBuff(c.foe, "selka_excution_ok"))
      AddBuff(c.foe, {"selka_excution_enemy", 6, 1, c.actor});
  };
  f["Start_selka_excution"] = [](BuffCall& c) {
    if (!c.player) return;
    ParamsOf(c.actor).Set("hpFirstAttack", c.actor->Attr->HP());
    // With 1000 max HP a Boss needs 70 damage and others need 500.
    ParamsOf(c.actor).Set("canExcutionHp", c.actor->Attr->MaxHp() * (HasTag(c.actor, "Boss") ? .07_fp : .5_fp));
  };
  f("Behit_selka_excution", "buff selka_excution_ok") = CountDamage;
  // The start doesn't touch the sum, so it must be cleared here or the next count would begin with
  // the old damage.
  f["End_selka_excution"] = [](BuffCall& c) {
    if (c.player) ParamsOf(c.actor).Set("selkaDamage", 0);
  };
  f("Start_selka_excution_ok", "buff 2100, buff 2107_selka") = HoldVictim;
  f("End_selka_excution_ok",
    "buff 11221, bullet 1006, effect Common/buff_641, effect Common/buff_641_1, effect Common/buff_641_2, effect "
    "Common/buff_643, effect Common/buff_643_1, effect Common/buff_643_2, effect Common/buff_657, effect Common/buff_657_1, "
    "effect Common/buff_657_2") = RewardExecution;
  f["End_selka_excution_ok_pre"] = [](BuffCall& c) { AddBuff(c.actor, {"selka_excution_ok", 3, 1, c.root}); };
  f["Start_selka_mpadd"] = [](BuffCall& c) {
    if (!c.player) return;
    const Fp mp = c.Str() * 100 + c.actor->Attr->GetMP(2);
    Moxa::Debug::LogTool::LogDebug("Battle", "finalMp:" + mp.ToString());
    c.actor->Attr->SetMP(mp, 2);
  };
}

}  // namespace zarn

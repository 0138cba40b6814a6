/*
 * Holds carriers, shortens the hold when they struggle, and sends lightning, stones and knocks at
 * them. Struggle and IsStruggling work through the shared lastTurn: the first writes it while the
 * buff repeats, the second reads it when 2105 ends. StrikeForward keeps its step in the buff's own
 * parameters, so successive calls advance. End_21501 adds 21501_delay and End2_21501 adds 21501,
 * both only with passive 2150.
 */
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_mp_revert.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

void Shake(const Ptr<ActorBase>& actor, float width) {
  if (actor->ActorModel) actor->ActorModel->ShakeBody(width, 0, 0.2f);
}

// Whoever turns round, or presses something, is free sooner.
void Struggle(BuffCall& c) {
  if (PvpDefine::IsOnlineMode() || !c.actor->Input) return;
  const InputCmd pressed = c.actor->Input->GetLastestCmdHistory(true, .1_fp).Cmd;
  const Fp dir = c.actor->Input->GetMoveDirSimple().x;
  // A turn counts once: whoever keeps to the same side afterwards needs a command from the last
  // 0.1. The time left is noted before the cut below, and IsStruggling accepts the turn if that
  // was under 0.5.
  if (dir != Fp::Zero && dir != lastTurn->dir) *lastTurn = {dir, c.Left()};
  else if (pressed == InputCmd::None) return;
  // Moving the elapsed time forward ends the buff sooner without changing its duration. A call
  // that gets here takes off 0.2, so five of them take off 1.
  c.buff->TimeEllapsed += .2_fp;
  Shake(c.actor, 0.06f);
}

void BindByFullStack(BuffCall& c) {
  if (c.Stack() < 10000 || !c.root) return;
  // The full stack gives way to two buffs of equal length, so 2105_stack_mianyi is given for as
  // long as 2105 itself.
  RemoveBuff(c.actor, c.buff->Idx());
  AddBuff(c.actor, {"2105", 3, 1, c.root});
  AddBuff(c.actor, {"2105_stack_mianyi", 3, 1, c.root});
  if (!HasTag(c.root, "Boss")) c.root->DeactivateOnDeadEnd();
}

// From behind the carrier to its front, one step at a time.
void StrikeForward(BuffCall& c) {
  if (!c.player) return;
  const int times = c.own->GetI("times");
  // At times 0, 1 and 2 the middle lies at -3, 0 and 3 along the carrier's facing, with a random
  // shift of up to half a unit either way.
  const Fp offset = Fp(3 * times - 3) + BattleUtils::Random01() - .5_fp;
  ActorFuncUtils::CreateLuolei(c.player, OnGround(Ahead(c.actor, {offset, 0})), c.Str(), {}, 21271);
  c.own->Set("times", times + 1);
}

void StrikeBack(BuffCall& c) {
  const TriggerRef passive = Trigger(c.root, 2150);
  // Only a carrier in the middle of an attack is struck; otherwise 21501_delay is not given
  // either.
  if (!passive || !ActorDefine::IsAttackState(c.actor->ActionMgr->CurrentActionType())) return;
  ActorFuncUtils::CreateLuolei(c.root, c.actor->PositionFp(), passive.v(1), {}, 21501, false, true);
  AddBuff(c.actor, {"21501_delay", .5_fp, c.Str(), c.root});
}

void DropStone(BuffCall& c) {
  if (!c.root) return;
  BattleUtilsJs::SummonMonsterParams stone;
  stone.id = 901701;
  stone.y = 8;
  stone.isLocal = true;
  stone.dir = static_cast<int32_t>(c.root->DirFp());
  stone.group = 9;
  stone.bornAct = "warning";
  const Fp2 offset{c.p.GetFp("dx"), c.p.GetFp("dy")};
  const Ptr<PlayerObj> summoned = BattleUtilsJs::SummonMonster(c.root, stone);
  // The final place is set only now and is counted from the carrier, whereas the facing came from
  // the caster.
  if (summoned) summoned->SetPositionFp(c.actor->PositionFp() + offset);
}

void AttackOnceMore(BuffCall& c) {
  const TriggerRef passive = Trigger(c.root, 3003);
  if (!passive) return;
  const int count = ParamsOf(c.root).GetI("ShootBulletAttackTimes"), each = passive.n(0);
  // With each at 3, the counts 1, 4 and 7 pass. At 0 the remainder would divide by zero, so the
  // bare count is compared and only 1 passes.
  if ((each != 0 ? count % each : count) != 1) return;
  const auto& functions = BuffFuncsJs::AllFuncs();
  const auto attack = functions.find("Start_30011_attack");
  if (attack != functions.end()) attack->second(c.actor, c.buff, &c.p, c.obj);
}

bool IsPushedBack(const Ptr<ActorBase>& actor) {
  const int id = actor->BaseID();
  return id == 352601 || id == 503401 || (id == 353201 && Height(actor) > .2_fp);
}

void KnockBackOrUp(BuffCall& c) {
  if (!IsPushedBack(c.actor)) {
    c.actor->ActionMgr->ChangeAction("behit_up");
    return;
  }
  c.actor->ActionMgr->ChangeAction("push_back");
  const Ptr<ActorHitResult> hit = c.player ? c.player->LastBehitResult : nullptr;
  if (!hit || !hit->HitData || !hit->HitData->Victim) return;
  const Fp2 speed = hit->HitData->Victim->Speed;
  // AttackFace turns the sideways speed: {4, 2} with a face of -1 becomes {-4, 2}. Without a
  // player or hit data the action has changed, but no speed is added.
  c.actor->ActorPosition->AddVelocity({speed.x * hit->AttackFace, speed.y});
}

}  // namespace

void AddElementsBindings(BuffFuncs& f) {
  f["Repeat_KeyCheck2105"] = Struggle;
  f["Repeat_2107"] = [](BuffCall& c) {
    if (c.Left() > .5_fp) return;
    // Taller bodies shake less: at 1.51 high the width is 0.06, at 3.02 it is 0.03.
    Shake(c.actor, 0.06f / (PvpDefine::GetFloatSafe(ActorUtil::BodyHeight(*c.actor)) / 1.51f));
  };
  f("End_2105", "effect Monster/Bigtree/bigtree_hit_04") = [](BuffCall& c) {
    if (!IsStruggling(c.actor)) return;
    PlayEffect(c.actor, "Monster/Bigtree/bigtree_hit_04", {.at = Center(c.actor)});
    c.actor->PlayAudio("sfx_bigtree_breakfree");
  };
  f("Repeat_2105_stack", "buff 2105, buff 2105_stack_mianyi") = BindByFullStack;
  f("Reapet_2127", "buff 21401, bullet 800002") = StrikeForward;
  f("End_21271_Target", "buff 21401, bullet 800002") = [](BuffCall& c) {
    if (!c.root || MathFp::abs(c.actor->PositionFp().x - c.root->PositionFp().x) >= 4.5_fp) return;
    ActorFuncUtils::CreateLuolei(c.root, c.actor->PositionFp(), c.Str(), {}, 21271);
  };
  f("End_21501", "buff 21401, bullet 800002") = StrikeBack;
  f("End2_21501", "buff 21501") = [](BuffCall& c) {
    if (const TriggerRef passive = Trigger(c.root, 2150)) AddBuff(c.actor, {"21501", passive.v(0), 1, c.root});
  };
  f("End_25081", "buff 1124") = [](BuffCall& c) {
    const TriggerRef passive = Trigger(c.root, 2508);
    if (passive) ActorFuncUtils::AddBuffDark(c.root, c.player, passive.v(0), c.Str());
  };
  f("SummonStoneDrop", "buff 2206, monster 901701") = DropStone;
  f["Start_30011_attack_extra"] = AttackOnceMore;
  f["EffectReEnable"] = [](BuffCall&) {};
  f["StopEffect"] = [](BuffCall& c) { StopEffect(c.actor, c.p.GetS("FX"), c.p.GetI("immediate") != 0); };
  f["StopArmorEffect"] = [](BuffCall& c) {
    if (!c.player) return;
    StopEffect(c.player, "Common/superArmor_03");
    if (c.player->ArmorFx) c.player->ArmorFx->EnableUpdate = false;
  };
  f["Start_2100"] = [](BuffCall& c) {
    const bool suffers = ActorDefine::IsPassiveState(c.actor->ActionMgr->CurrentActionType());
    if (!suffers) c.actor->ActionMgr->ChangeAction("behit_up");
  };
  f["Start_2100_weak"] = KnockBackOrUp;
  f["Repeat_2100_weak"] = [](BuffCall& c) {
    const bool stands = ActorDefine::IsStandState(c.actor->ActionMgr->CurrentActionType());
    if (stands && c.actor->BaseID() == 353201) c.actor->ActionMgr->ChangeAction("weak_start");
  };
}

}  // namespace zarn

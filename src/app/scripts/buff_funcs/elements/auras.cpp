/*
 * Spreads poison around a carrier and leaves balls, bursts and circles behind for elemental
 * passives. AddElementsAuras registers the functions by name; a call takes its numbers from a
 * passive or from the buff's own strength and hands them to ActorFuncUtils or Shoot. The repeating
 * poisons share ForEachNearby, while the two functions that make circles at a buff's end also
 * start the cooldown of their passive.
 */
#include "app/battle/actor/attr_util.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_skill.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {
namespace {

// Scans around c.player, so the callers leave first when the player or its passive is missing.
// Whatever AsPlayer does not accept is skipped.
template <class Act> void ForEachNearby(const BuffCall& c, const Act& act) {
  for (const auto& enemy : ScanAll(c.player, {.range = Box(2, 2), .filter = FilterOf(c)})) {
    if (const Ptr<PlayerObj> player = AsPlayer(enemy)) act(player);
  }
}

void MakeManaBall(BuffCall& c) {
  if (!c.player || IsIn(c.actor, "skill1", "skill1Air", "skillU1", "skillU1Air")) return;
  const Ref<PlayerSkill> skill = c.player->SkillMgr->FindSkillByActionName(ActionOf(c.actor));
  // A Skill1 action outside the four names above makes no ball but still clears 11631_cancel.
  // Without passive 1163 the function leaves before that, and the buff stays.
  if (!skill || skill->SkillType() != static_cast<int>(PlayerSkillGroup::Skill1)) {
    const TriggerRef passive = Trigger(c.player, 1163);
    if (!passive) return;
    MpBall(c.player, Center(c.actor), passive.v(2));
  }
  RemoveBuff(c.actor, "11631_cancel");
}

void ReleaseThunderBalls(BuffCall& c) {
  if (!c.player) return;
  const TriggerRef passive = Trigger(c.player, 2138);
  for (const auto& ball : OwnBullets(c.player, "thunderbullet", "dianqiu")) {
    if (!passive) {
      ball->OnActionChangeToDestroy();
      continue;
    }
    const Fp before = Trigger(c.player, 2131).v(1);
    ball->ActionMgr->ChangeAction("genzongdianqiu");
    // Swaps the strength of 2131 for that of 2138: a ball at scale 1, with 20 before and 50 now,
    // goes to 2.5.
    ball->DamageScale *= passive.v(0) / before;
    ball->TagMgr->RemoveTag("dianqiu");
    ActorUtilJs::BackToPos(ball, Center(c.actor), true);
  }
}

void BurstCircle(BuffCall& c) {
  const Ptr<PlayerObj> caster = AsPlayer(c.by);
  const TriggerRef passive = Trigger(caster, 3319);
  if (!passive) return;
  const Fp damage = passive.v(0) * (Fp::One + Bonus(caster, 3318)), scale = Fp::One + Bonus(caster, 3318, 1);
  const Ptr<BulletObj> burst = Shoot(caster, {800005, "poisonCircleBoom", Center(caster), {}, damage});
  if (!burst) return;
  burst->SetScale(scale);
  burst->TargetMgr->SetTarget(caster);
}

void MakeCircle(BuffCall& c) {
  const TriggerRef passive = Trigger(c.player, 3317);
  if (!passive || c.Stack() <= 0) return;
  // The first stack adds nothing. With most at 3, stacks of 1, 3 and 4 give 0, 2 and 3, and higher
  // ones stay at 3. At v(2) = 4 and v(5) = 0.25, 3 stacks last 4 * 1.5 = 6.
  const int most = passive.n(4), more = c.Stack() > most ? most : c.Stack() - 1;
  const Fp damage = passive.v(1), dur = passive.v(2) * (Fp::One + passive.v(5) * more), cd = passive.v(3);
  ActorFuncUtils::CreateDuHuan(c.player, Center(c.actor), damage, dur);
  passive->SetCD(dur, cd);
}

void ThrowPoisonBall(BuffCall& c) {
  const Ptr<PlayerObj> caster = AsPlayer(c.by);
  if (!caster) return;
  const bool isAhead = static_cast<bool>(caster->TriggerMgr->FindTriggerByIdxRange(33241, 33251, true, false));
  const Fp offset = isAhead ? (caster->DirFp() > Fp::Zero ? .5_fp : -.5_fp) : Fp::Zero;
  const TriggerRef larger = Trigger(caster, 3323);
  const Fp scale = larger ? Fp::One + larger.v(1) : .1_fp;
  const Ptr<BulletObj> ball = Shoot(caster, {800005, "poisonball", caster->PositionFp() + Fp2{offset, 0}, {}, c.Str()});
  if (ball) ball->SetScale(scale);
}

}  // namespace

void AddElementsAuras(BuffFuncs& f) {
  for (const auto& [name, family] : {std::pair{"Repeat_11471", 1147}, {"Repeat_23031", 2303}}) {
    // The family is copied into the function, which outlives the loop.
    f[name] = [family](BuffCall& c) {
      const TriggerRef passive = Trigger(c.player, family);
      if (!passive) return;
      const Fp dur = passive.v(0), str = passive.v(1), other = passive.v(2);
      ForEachNearby(c, [&](const auto& enemy) { ActorFuncUtils::AddBuffPoison(c.player, enemy, dur, str, other, 1); });
    };
  }
  f("Repeat_23091", "buff 1119, buff 1123") = [](BuffCall& c) {
    if (!c.player) return;
    ForEachNearby(c, [&](const auto& enemy) { ActorFuncUtils::AddBuffPoison(c.player, enemy, 10, c.Str(), 0, 1); });
  };
  f("Repeat_33171", "buff 1126, buff 33401") = [](BuffCall& c) {
    if (!c.player) return;
    const TriggerRef passive = Trigger(c.player, 3317);
    const Fp dur = passive ? passive.v(0) : Fp(2);
    ForEachNearby(c, [&](const auto& enemy) { ActorFuncUtils::AddBuffDelayPoison(c.player, enemy, dur, c.Str()); });
  };
  f["Repeat_11631"] = MakeManaBall;
  f("Behit_12911_target", "buff $id") = [](BuffCall& c) {
    // The parameters multiply what the buff has, and count as 1 when absent: strength 0.5 on 40
    // gives 20, and stack 2 on 3 gives 6.
    const Fp dur = c.p.GetFp("duration"), str = c.p.GetFp("strength", 1) * c.Str();
    const int stack = c.p.GetI("stack", 1) * c.Stack();
    if (AsPlayer(c.attacker)) AddBuff(c.foe, {c.p.GetS("id"), dur, str, c.attacker, stack});
  };
  f["End_21311"] = ReleaseThunderBalls;
  f("End_33171_end", "bullet 800005") = BurstCircle;
  f("End_33171", "bullet 800005") = MakeCircle;
  f("End_33561", "buff 32431, buff 33171_end, bullet 800005") = [](BuffCall& c) {
    const TriggerRef passive = Trigger(c.player, 3356);
    if (!passive || c.Stack() <= 0) return;
    const Fp dur = passive.v(1), cd = passive.v(3);
    ActorFuncUtils::CreateDuHuanNew(c.player, Center(c.actor), passive.v(0), passive.v(2), dur);
    passive->SetCD(dur, cd);
  };
  f("Delay_33241", "bullet 800005") = ThrowPoisonBall;
  // The loop above registers by name alone, so its two functions get their lists here.
  f.Spawn("Repeat_11471", "buff 1119, buff 1123");
  f.Spawn("Repeat_23031", "buff 1119, buff 1123");
}

}  // namespace zarn

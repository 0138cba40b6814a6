/*
 * Rewards a player whose timed buff ends early. The time left becomes the strength of a lent
 * skill, whose next fitting hit spends it on an extra strike, while a set of passives each add
 * their own buff, strike or cooldown. One of these passives opens a timed window in which kills
 * are counted toward a challenge. The last handlers show a closing effect to the local player
 * only.
 */
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {
namespace {

// The stronger, the nearer, and from behind.
void StrikeWithLentSkill(BuffCall& c) {
  if (!c.player || !c.hit->Ssss.SkillActivate) return;
  const Fp power = MathFp::min(c.Str() / 3, 1);
  const Fp distance = MathFp::abs(c.actor->PositionFp().x - c.target->PositionFp().x);
  // Strength 1.5 gives power 0.5 and so 0.15. Facing the same way adds 0.2, and a distance of 2
  // adds 0.4, so the strike does 1.75 times and is 1.5 times as large. Nearness counts fully from
  // 1.5 on, and the sum can't pass 1.
  Fp more = power * .3_fp;
  if (c.actor->DirFp() == c.target->DirFp()) more += .2_fp;
  if (distance < 4) more += .2_fp * MathFp::min(Fp(4) - distance, 2.5_fp);
  const Ptr<BulletObj> strike = Shoot(c.actor, {100029, "b3", HitCenter(c.target), {1, 0}, Fp::One + more});
  if (strike) strike->SetScale(Fp::One + power);
  RemoveBuff(c.actor, c.buff->Idx());
}

void StrikeSomebody(const BuffCall& c, Fp damage) {
  const Ptr<ActorBase> enemy = ScanOne(c.actor, {Box(20, 20), ActorTargetSort::Random});
  if (enemy) Shoot(c.actor, {800002, "lei6", OnGround(enemy->PositionFp()), {1, 0}, damage});
}

void RewardEarlyEnd(BuffCall& c) {
  if (!c.player || !c.Early()) return;
  AddBuff(c.actor, {"11781", 5, 1, c.actor});
  const auto give = [&](int family, const char* buff, const Ptr<ActorBase>& by) {
    // Each passive is looked up by itself, so several can pay out at the same end; v(0) is the
    // duration and v(1) the strength.
    if (const TriggerRef passive = Trigger(c.player, family)) AddBuff(c.actor, {buff, passive.v(0), passive.v(1), by});
  };
  give(1141, "11411", c.actor);
  give(1142, "11421", c.actor);
  give(1143, "11431", nullptr);
  if (const TriggerRef passive = Trigger(c.player, 2801)) passive->SetCD(0, passive.v(1));
  if (const TriggerRef passive = Trigger(c.player, 2802)) {
    AddBuff(c.actor, {"28021_PhysicalDamAddPt", 5, passive.v(0), c.actor});
  }
  give(5021, "50211", c.actor);
  if (const TriggerRef passive = Trigger(c.player, 2804)) StrikeSomebody(c, passive.v(0));
  if (const TriggerRef challenge = Trigger(c.player, 1030)) {
    AddBuff(c.actor, {"2203_times", challenge->ParamSet->GetFp("TimeLimit")});
  }
}

bool IsLocalPlayer(const BuffCall& c) { return c.player && c.player == BattleBase::Cur->PlayerSelf; }

}  // namespace

void AddTalentsTimedRewards(BuffFuncs& f) {
  f("End_2203", "buff teacherSkill_hb") = [](BuffCall& c) {
    if (c.player && c.Early()) AddBuff(c.actor, {"teacherSkill_hb", 5, c.Left(), c.actor});
  };
  f("Hit_teacherSkill_hb", "bullet 100029") = StrikeWithLentSkill;
  // End2203 and End_2203 differ only by the underscore but are separate names with separate
  // handlers.
  f("End2203", "buff 11781, buff 2203_times, bullet 800002") = RewardEarlyEnd;
  f["OnKill2203_times"] = [](BuffCall& c) {
    if (const TriggerRef challenge = Trigger(c.player, 1030)) ++challenge->TriggerSuccTimes;
  };
  f["Repeat_2203_pvp"] = [](BuffCall& c) {
    const std::string effect = c.p.GetS("Effect");
    const Fp scale = c.p.GetFp("scale");
    // The effect starts once less than 3 is left, and later repeats skip it while it runs.
    if (!IsLocalPlayer(c) || c.Left() >= 3 || EffectRuns(c.actor, effect)) return;
    PlayEffect(c.actor, effect, {.scale = {scale, scale}});
  };
  f["End_2203_pvp"] = [](BuffCall& c) {
    if (IsLocalPlayer(c)) StopEffect(c.actor, c.p.GetS("Effect"), true);
  };
  f["Start_2203_pvp_counter"] = [](BuffCall& c) { RemoveBuff(c.player, "2203_pvp"); };
}

}  // namespace zarn

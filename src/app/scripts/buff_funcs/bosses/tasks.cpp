/*
 * Checks hits, heights and deaths against the conditions of kill tasks and reports the met ones to
 * the level scripts. Two of the marks are lost again when the hero comes down too low, so a later
 * kill no longer counts. CheckFire and a one-hit kill in CheckBossKill report directly, without
 * waiting for a kill handler. A report is made only for PlayerSelf, so another hero's hit can use
 * up a monster's buff without one.
 */
#include "app/battle/level_script/bll_script_manager.h"
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {
namespace {

// Tasks that ask for a kill under some condition. The monster's buff marks the hero who meets it, and the mark counts
// the kill.

constexpr Fp jumpHeight = Fp::FastAdd(.2_fp, .05_fp);

Ptr<PlayerObj> HeroOf(const BuffCall& c) {
  const Ptr<PlayerObj> hero = AsPlayer(RootOf(c.attacker));
  return hero && hero->PlayerObjType == PlayerObjType::MainHero ? hero : nullptr;
}

bool IsSelf(const Ptr<ActorBase>& actor) { return actor && actor == BattleBase::Cur->PlayerSelf; }

void Report(const std::string& task) { BLLScriptManager::Call({}, "CheckTaskArchievement", task); }

void RemoveItself(const BuffCall& c) { RemoveBuff(c.actor, c.buff->Idx()); }

void CheckFire(BuffCall& c) {
  const Ptr<PlayerObj> hero = HeroOf(c);
  if (!hero || Height(c.actor) < Fp::One) return;
  // The target has to be at height one or more, and either weak or down to less than one hit
  // point.
  if (!FindBuff(c.actor, "weak_boss") && c.actor->Attr->HP() >= Fp::One) return;
  const int32_t id = hero->BaseID();
  RemoveItself(c);
  if (IsSelf(hero)) Report("145, 1, " + std::to_string(id));
}

void CheckBossKill(BuffCall& c) {
  const Fp damage = c.hit->DamageTotal();
  // A hit of one or less leaves the buff for the next hit. A greater one uses it up, whoever
  // struck.
  if (damage <= Fp::One) return;
  if (const Ptr<PlayerObj> hero = HeroOf(c)) {
    AddBuff(hero, {"BossBeKillTask_Player", 1, 1, c.actor});
    const bool isOneHit = damage > c.actor->Attr->MaxHp() && !HasBuffTag(c.actor, "lockhp");
    if (isOneHit && IsSelf(hero)) Report("154, 1, 3053");
  }
  RemoveItself(c);
}

}  // namespace

void AddBossesTasks(BuffFuncs& f) {
  f["Behit_nan_fire_task"] = CheckFire;
  f["Repeat_nan_fire_task"] = [](BuffCall& c) {
    if (c.player && Height(c.actor) < Fp::One) RemoveItself(c);
  };
  for (const auto& [name, mark] :
       {std::pair{"Behit_BigTreeTask", "BigTreeTask_Player"}, {"Behit_BigEyeTask", "BigEyeTask_Player"}}) {
    f[name] = [mark](BuffCall& c) {
      const Ptr<PlayerObj> hero = HeroOf(c);
      if (hero && Height(hero) > jumpHeight) AddBuff(hero, {mark, 999, 1, c.actor});
      // Removed whether or not a mark was given, so the first hit alone decides.
      RemoveItself(c);
    };
  }
  f["Repeat_BigTreeTask_Player"] = [](BuffCall& c) {
    // The height is measured against c.by here, while the other mark uses the hero's own Height.
    // Exactly 0.25 above still keeps the mark.
    if (c.actor->PositionFp().y - c.by->PositionFp().y < jumpHeight) RemoveItself(c);
  };
  f["Repeat_BigEyeTask_Player"] = [](BuffCall& c) {
    if (c.player && Height(c.actor) < jumpHeight) RemoveItself(c);
  };
  f["Kill_BigTreeTask_Player"] = [](BuffCall& c) {
    if (c.dead && c.dead->ActorName() == "bigtree" && IsSelf(c.actor)) Report("147, 1, 353001");
  };
  f["Kill_BigEyeTask_Player"] = [](BuffCall& c) {
    if (c.dead && c.dead->ActorName() == "arboss2" && IsSelf(c.actor)) Report("147, 1, 351601");
  };
  f("Behit_BossBeKillTask", "buff BossBeKillTask_Player") = CheckBossKill;
  f["Kill_BossBeKillTask_Player"] = [](BuffCall& c) {
    if (c.dead && c.dead == c.by && IsSelf(c.actor)) Report("154, 1, 3053");
  };
  // The loop above takes the marks from a variable, and here they are named in full.
  f.Spawn("Behit_BigEyeTask", "buff BigEyeTask_Player");
  f.Spawn("Behit_BigTreeTask", "buff BigTreeTask_Player");
}

}  // namespace zarn

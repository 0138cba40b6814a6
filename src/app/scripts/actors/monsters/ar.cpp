/*
 * Registers the rows of several bosses, their companions, bullets and a running monster. Bosses
 * summon helpers or hand over to another boss, companions gain or lose buff "2210" by watching
 * their caster's action, and bullets move beside the root caster or replace themselves. The actors
 * coordinate through action names, buffs and caster links and share no variables here, so an
 * action renamed in the data has to be renamed in these functions as well.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"

namespace zarn {
namespace {

void PickTarget(const Ptr<PlayerObj>& monster) {
  monster->TargetMgr->ScanTarget(0, 0, 999, 999, true, ActorTargetSort::Default);
}

void SummonHelper(ActorCall& c, bool onGround) {
  BattleUtilsJs::SummonMonsterParams params;
  // The call's own JSON describes the monster, so the data and not this code chooses what is
  // summoned.
  params.ParseJsonObj(c.p.json);
  const Ptr<PlayerObj> monster = BattleUtilsJs::SummonMonster(c.actor, params);
  if (!monster) return;
  // Starts from the position the summon gave, so it can't be done earlier. This step is the sole
  // difference between "attack1" and "attack2".
  if (onGround) monster->SetPositionFp(OnGround(monster->PositionFp()));
  AddBuff(monster, {"10311", 99999, Fp::Point5});
  PickTarget(monster);
}

// Goes for good, and leaves its place to the boss of the next phase.
void BecomeNextBoss(ActorCall& c) {
  if (!c.player) return;
  BattleUtilsJs::SummonMonsterParams params;
  params.id = 351701;
  params.isLocal = true;
  params.dir = 1;
  // The next boss joins the group of the one it replaces.
  params.group = c.player->GroupID;
  params.bornAct = "boom1";
  if (const auto boss = BattleUtilsJs::SummonMonster(c.actor, params)) PickTarget(boss);
  // Comes after the summon, which uses this actor as the summoner, and happens even when the
  // summon returned nothing.
  c.actor->DeactivateOnDeadEnd();
}

// What a companion does when the boss comes down.
void FollowBoss(ActorCall& c, const char* down, bool alsoComesDown) {
  const Ptr<ActorBase> boss = c.actor->Caster();
  if (!boss) return;
  const std::string action = boss->ActionMgr->CurrentActionName();
  // The caller names the action to watch for: "downhold0_new" for "arbosscs", "downhold0" for
  // "arbosscsg".
  if (action == down) {
    RemoveBuff(c.actor, "2210");
    // A companion that is in another action than "up" keeps it and merely loses the buff.
    if (alsoComesDown && c.actor->ActionMgr->CurrentActionName() == "up") c.actor->ActionMgr->ChangeAction("down");
  }
  // While the boss is in an action other than the one passed in, "up2" or "dead", the buff is left
  // as it was.
  if (action == "up2") AddBuff(c.actor, {"2210", 999, 9, boss});
  if (action == "dead") RemoveBuff(c.actor, "2210");
}

bool JumpNearBoss(ActorCall& c) {
  const Fp x1 = c.p.GetFp("x1"), x2 = c.p.GetFp("x2"), y1 = c.p.GetFp("y1"), y2 = c.p.GetFp("y2");
  const Ptr<ActorBase> boss = c.actor->RootCaster();
  if (!boss) return false;
  // A linear pick between the two ends: x1 -2, x2 2 and a roll of 0.25 give -1.
  const Fp x = x1 + BattleUtils::Random01() * (x2 - x1);
  const Fp y = y1 + BattleUtils::Random01() * (y2 - y1);
  // The offset is in the boss's own space and not in the world's. Without a root caster the
  // function has already returned false, and the bullet stays where it is.
  c.actor->SetPositionFp(boss->TransformPointToGlobal({x, y}));
  return true;
}

bool BecomeNewBullet(ActorCall& c) {
  const int id = c.p.GetI("bullet_id");
  const std::string action = c.p.GetS("bullet_action");
  const Ptr<BulletObj> old = c.actor->AsBullet();
  if (!old) return true;
  // The root caster shoots the new bullet, so it doesn't depend on the old one as its caster.
  // Position, direction and damage scale carry over from the old bullet.
  Shoot(old->RootCaster(), {id, action, old->PositionFp(), old->TransformDirToGlobal({1, 0}), old->DamageScale});
  if (const auto effects = old->EffectMgr()) effects->StopAll(true);
  // False tells that a new bullet has taken over; true is returned when the actor wasn't a bullet
  // and nothing was replaced.
  return false;
}

void JoinRunner(ActorCall& c) {
  const Scan near{Box(1.5_fp, 1.5_fp), ActorTargetSort::Default, ActorTargetFactionFilter::ally};
  for (const auto& ally : ScanAll(c.actor, near)) {
    // Once paired, both are in "lrune2", so a later call doesn't pick this ally again.
    if (ally->ActionMgr->CurrentActionName() != "lrunfast") continue;
    c.actor->ActionMgr->ChangeAction("lrune2");
    ally->ActionMgr->ChangeAction("lrune2");
    // The hint appears halfway between the two: for x 2 and x 3 at 2.5.
    const Fp2 middle = (c.actor->PositionFp() + ally->PositionFp()) * Fp2(Fp::Point5);
    SceneEffect("Role/Arboss/arboss_hint_01", middle, {.25_fp, .25_fp});
    // Stops at the first match, so one call joins one pair.
    return;
  }
}

}  // namespace

void AddMonstersAr(ScriptKinds& k) {
  ScriptKind& boss = k["arboss2"];
  // This assignment replaces the whole row, so the functions have to be added after it.
  boss = {.trace = {.map = 3001, .dead = 3000}, .dead = {ClearBullets, KillSummons}};
  boss.functions["attack1"] = [](ActorCall& c) { SummonHelper(c, false); };
  boss.functions["attack2"] = [](ActorCall& c) { SummonHelper(c, true); };
  boss.functions("ToBoss3", "monster $id") = BecomeNextBoss;
  k["arbossg"] = Twin(k["arboss2"], {.map = 3011, .dead = 3010});
  // Overrides the death steps of the row above: bullets are cleared, but KillSummons isn't among
  // them.
  k["arbossg"].dead = {ClearBullets};

  k["arboss21"] = {.trace = {.map = 3004, .dead = 3002, .gone = 3003}, .dead = {KillSummons}, .gone = {ClearToKept}};
  k["arboss3"] = {.trace = {.map = 3005}};
  k["arboss3"].functions["groupAttack"] = [](ActorCall& c) {
    const Scan around{Box(50, 50), ActorTargetSort::Default, ActorTargetFactionFilter::ally};
    for (const auto& ball : ScanBullets(c.actor, around)) {
      const std::string action = ball->ActionMgr->CurrentActionName();
      // Balls in other actions are left alone, so one that already flies back isn't started again.
      if (action == "ballfly" || action == "ballfly2") ball->ActionMgr->ChangeAction("flyback");
    }
  };

  k["arbosscs"] = {.trace = {.map = 3007, .dead = 3006}, .dead = {ClearBullets}};
  k["arbosscs"].functions("ScanCasterAndChangeBuff", "buff 2210") = [](ActorCall& c) {
    FollowBoss(c, "downhold0_new", true);
  };
  k["arbosscsg"] = {.trace = {.map = 3009, .dead = 3008}, .dead = {ClearBullets}};
  k["arbosscsg"].functions("ScanCasterAndChangeBuff", "buff 2210") = [](ActorCall& c) { FollowBoss(c, "downhold0", false); };

  k["arbullet"] = {.trace = {.map = 3012}};
  k["arbullet2"] = {.trace = {.map = 3013}};
  k["arbullet2"].functions["TeleportAboveCaster"] = JumpNearBoss;
  k["arbullet201"] = {.trace = {.map = 3014}};
  k["arbullet201"].functions("BehitNewBullet", "bullet $bullet_id") = BecomeNewBullet;
  k["armonster"] = {.trace = {.map = 3018, .born = 3015, .dead = 3016}};
  k["armonster"].functions("ScanBulletAndAction", "effect Role/Arboss/arboss_hint_01") = JoinRunner;
  k["armonster"].functions["DamageCaster"] = [](ActorCall&) {};  // data still calls it
}

}  // namespace zarn

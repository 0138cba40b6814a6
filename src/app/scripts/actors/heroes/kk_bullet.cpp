/*
 * Gives the hero's bullets their own behavior: bursting on the ground above, changing action under
 * a trigger and a cooldown, and firing a laser. The laser is made at the first start, kept in the
 * script of the bullet and used again by later starts, so settings made for one action last until
 * another replaces them. Stopping goes through the same list and does nothing while it is empty.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/core/battle_utils.h"
#include "app/scripts/actors/heroes/hero_tools.h"
#include "app/scripts/actors/heroes/kk.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/bullets.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {
namespace {

// On the ground above it; a ceiling may be in between.
void BurstAbove(ActorCall& c) {
  Fp2 above = c.actor->PositionFp() + Fp2{0, 3};
  // A ground height of practically zero means that the point is inside the ground. A bullet at
  // height 1 tries 4 and then 7, and if both are buried no burst is shot.
  const auto isInGround = [&] { return BattleUtils::GroundHeight(above, 5) < Fp::Point001; };
  if (isInGround()) above.y += 3;
  if (isInGround()) return;
  Shoot(RootOf(c.actor), {10250101, Trigger(c.root, 5800) ? "a3upboomplus" : "a3upboom", OnGround(above), Fp2{1, 0}, 1,
                          c.actor->AsBullet()->Ssss.SkillActivate});
}

bool ChangeWithTrigger(ActorCall& c) {
  const std::string action = c.p.GetS("action");
  const int trigger = static_cast<int32_t>(c.p.GetFp("trigger") / 10);
  const Fp cd = c.p.GetFp("cd");
  // Without the parameter no trigger is needed; with 58000 the family asked for is 5800.
  if (c.p.Has("trigger") && !Trigger(c.root, trigger)) return true;
  // The cooldown is kept by action name and is looked at first, so the change isn't even tried
  // while it runs. It starts only after a change that succeeded.
  if (c.actor->ActionCountDown->GetCountDown(action) > Fp::Zero || !c.actor->ActionMgr->ChangeAction(action)) {
    return true;
  }
  c.actor->ActionCountDown->SetCountDown(action, cd);
  return false;
}

Ref<ActorBattleModule_Laser> MakeLaser() {
  const Ref<ActorBattleModule_Laser> laser = MakeRef<ActorBattleModule_Laser>();
  laser->RotateUpdateInterval = .02_fp;
  laser->FireStartOffset = {0, .7_fp};
  laser->EffLineWarn = "Role/Kk/kk_laser_04";
  laser->EffLineAttack = "Role/Kk/kk_laser_03";
  laser->EffLineRefLen = 10;
  laser->MaxLen = 20;
  laser->EffLineDissapear = "Role/Kk/kk_laser_05";
  laser->HitDataId = "laserkk";
  laser->HitSolid = laser->HitPlatform = laser->HitAirwall = false;  // no wall stops it
  laser->HideDissapearFXOnRelease = false;
  return laser;
}

void StartLaser(ActorCall& c) {
  struct Muzzle {
    std::string action;
    Spot offset;  // left out: as it was
  };
  static const Muzzle muzzles[] = {
      {"laser_eq", {}}, {"laser_eqdown", {0, -.7_fp}}, {"laser_eqF", {.48_fp, 0}}, {"laser_eq_canliu", {0, .1_fp}}};
  auto& lasers = c.As<ActorJs_kkbullet>()->lasers;
  // The module is registered with the actor only once, when it is made.
  if (lasers.empty()) {
    lasers.push_back(MakeLaser());
    c.actor->BattleModuleManager->RefModule(lasers.front());
  }
  ActorBattleModule_Laser& laser = *lasers.front();
  const std::string action = c.actor->ActionMgr->CurrentActionName();
  // An action that isn't in the table changes nothing, and the laser starts with the values of
  // MakeLaser or of an earlier row.
  for (const Muzzle& muzzle : muzzles) {
    if (muzzle.action != action) continue;
    laser.EffLineAttack = Skinned(RootOf(c.actor), "Role/Kk/kk_laser_1");
    laser.EffLineDissapear = Skinned(RootOf(c.actor), "Role/Kk/kk_laser_1_end");
    laser.HitDataId = "kk_laser_1";
    laser.HitboxInterval = .1_fp;
    laser.HitboxWidth = .6_fp;
    // The row of "laser_eq" has no offset, so it keeps {0, .7} on a new laser.
    if (muzzle.offset) laser.FireStartOffset = *muzzle.offset;
  }
  laser.Start();
}

}  // namespace

void AddHeroesKkBullet(ScriptKinds& k) {
  k["kkbullet"] = {.next = "kk", .unknown = false};
  ActorFuncs& f = k["kkbullet"].functions;
  f["a3upCollide"] = BurstAbove;
  f["ChangeActionCheckTrigger"] = ChangeWithTrigger;
  f["LaserStart"] = StartLaser;
  f["LaserStop"] = [](ActorCall& c) {
    for (const auto& laser : c.As<ActorJs_kkbullet>()->lasers) laser->Stop();
  };
  f["S1CheckCollide"] = [](ActorCall& c) {
    const Ptr<ActorBase> hero = RootOf(c.actor);
    // The difference has a sign, so a bullet below the hero passes as well: heights of 2 and 6
    // give -4.
    if (hero && c.actor->PositionFp().y - hero->PositionFp().y < 3) RemoveBuff(c.actor, "3003");
  };
}

}  // namespace zarn

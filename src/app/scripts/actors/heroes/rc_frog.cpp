/*
 * Registers script functions for two kinds of actor: one fires a bullet whose look, size and
 * damage follow its root's triggers and lent skill, the other reuses a summon from the "rc" kind.
 * That reuse is a lookup made during registration, so "rc" must have its functions filled in
 * beforehand.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/player/player_skill.h"
#include "app/scripts/actors/heroes/hero_tools.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/bullets.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {
namespace {

void ShootAsFrog(ActorCall& c) {
  const bool isStrong = static_cast<bool>(Trigger(c.root, 6432));
  // Trigger 6430 gates the growth: 6432 alone changes the action but leaves the scale at 1, 6430
  // alone gives 1.2, both give 1.5.
  const Fp scale = !Trigger(c.root, 6430) ? Fp::One : isStrong ? 1.5_fp : 1.2_fp;
  BulletSpawn bullet{10040101, isStrong ? "frog_attackEX" : "frog_attack"};
  bullet.params = MakeParams({{"Scale", scale}});
  if (const Ptr<PlayerSkill> lent = LentSkill(c.root, 1004011)) bullet.damage = lent->AttrTeacherDamageMul();
  else bullet.skill = SkillOf(c.root, "attack1");
  Shoot(c.actor, bullet);
}

}  // namespace

void AddHeroesRcFrog(ScriptKinds& k) {
  k["rc_frog"] = {.trace = {.map = 3240}};
  k["rc_frog"].functions["FrogBullet"] = ShootAsFrog;

  k["teacher_rcbullet"] = {.trace = {.map = 3285}, .unknown = true};
  ActorFuncs& f = k["teacher_rcbullet"].functions;
  f.map.Add("Summon_frog", k["rc"].functions.map.at("Summon_frog"));
  f["StopTeacherCD"] = [](ActorCall& c) { StopLentPause(c, "addlooptime"); };
  f["DestroyWhenCasterEnd"] = [](ActorCall& c) {
    const std::string action = RootOf(c.actor)->ActionMgr->CurrentActionName();
    if (action != "teacherskill" && action != "teacherskillAir") c.actor->OnActionChangeToDestroy();
  };
}

}  // namespace zarn

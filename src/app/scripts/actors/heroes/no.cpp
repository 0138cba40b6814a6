/*
 * Registers a hero's ray shot, its MP payback and its finishing move, and a lent missile for
 * others. The ray shot picks a foe or a wall before the bullet exists and then hands the foe to
 * the bullet as its target. Payback and finish share the cooldown of one passive: the payback
 * starts it and the finish reads it, so having just been paid leads to the plain finish. The
 * missile works on its own, through the caster's last skill.
 */
#include "app/scripts/actors/heroes/no.h"

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/core/battle_define.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_replace_mgr.h"
#include "app/scripts/actors/heroes/hero_tools.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/timing.h"
#include "app/scripts/runtime/triggers.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

// Goes on if either condition holds, mobile effects or an online match, and then registers
// replacements for the shell effects 01 to 07. The base class must have run first.
void ActorJs_no::OnCreate() {
  FSP_TRACK(3214);
  ActorJs_kind::OnCreate();
  if (!BattleDefine::MOBILE_VFX() && !PvpDefine::IsOnlineMode()) return;
  for (int i = 1; i <= 7; ++i) Actor->ReplaceMgr->EffReplace.AddItem("Role/No/no_shell_0" + std::to_string(i), "");
}

namespace {

// At the first enemy on a line, or at the wall behind.
void ShootAlongRay(ActorCall& c) {
  const Fp2 from = c.player->TransformPointToGlobal({c.p.GetFp("x"), c.p.GetFp("y")});
  Fp2 way = c.player->TransformDirToGlobal({c.p.GetFp("dirx"), c.p.GetFp("diry")});
  const Fp length = c.p.GetFp("dist");
  const int id = c.p.GetI("bulletId");
  std::string action = c.p.GetS("bulletAction");
  // Without an action of its own for walls, the bullet uses the same one as for a foe.
  const std::string atWall = c.p.GetS("hitwallAction", action);
  const RaycastHit2DWarp wall = Probe(from, way, length, CollisionFilter::Solid | CollisionFilter::Platform);
  // The wall's distance limits this second ray, so a foe behind the wall can't be hit through it.
  const RaycastHit2DWarp body = BattleUtils::RaycastBehitBox(from, way, wall ? wall.distance : length, c.player, 0);
  const Ptr<BehitBox> box = body ? body.collider->GetComponent<BehitBox>() : nullptr;
  const Ptr<ActorBase> target = box ? box->Owner : nullptr;
  if (!target && !wall) return;
  // A little beyond the point of contact, in the hero's facing, which places the bullet inside the
  // body rather than on its edge.
  Fp2 at = body.point + Fp2{.3_fp * c.player->DirFp(), 0};
  if (!target) {
    at = wall.point;
    action = atWall;
    // The bullet then points straight out of the wall instead of along the shot.
    if (c.p.Has("hitwallTurnToNormal")) way = wall.normal;
  }
  const Ptr<BulletObj> bullet = Shoot(c.player, {id, action, at, way, 1, LastSkill(c.player)});
  if (bullet && target) bullet->TargetMgr->SetTarget(target);
}

constexpr int readyShot = 5512;  // a passive: it pays with MP, or makes the finish stronger

bool IsReady(const TriggerRef& passive) { return passive && passive->CDRemain <= Fp::Zero; }

void PayWithMp(ActorCall& c) {
  constexpr int slot = static_cast<int>(PlayerSkillGroup::Skill1);
  const TriggerRef ready = Trigger(c.player, readyShot), shorter = Trigger(c.player, 5514);
  // With full MP nothing is spent: the passive stays ready for a later call or for the stronger
  // finish.
  if (!IsReady(ready) || c.player->Attr->GetMP(slot) >= c.player->Attr->GetMPMax(slot)) return;
  // Passive 5514 replaces the cooldown with its own value; it doesn't subtract from it.
  const Fp cd = shorter ? shorter.v(1) : ready.v(2);
  AddBuff(c.player, {"1112", .1_fp, ready.v(1), c.player});
  PlayEffect(c.player, "Role/No/no_dend_02");
  ready->SetCD(0, cd);
}

// Three outcomes. Ready with nobody marked by no_target2 in the box: DendEX at once. Ready with
// somebody marked: DEXboom02 after .2. Not ready: DEXboom01 after .2, whether or not anybody is
// marked now, since the delayed scan asks for the mark itself.
void Finish(ActorCall& c) {
  Scan marked{Box(20, 10)};
  marked.filter.ReqBuff = "no_target2";
  const bool isReady = IsReady(Trigger(c.player, readyShot));
  if (isReady && !ScanOne(c.player, marked)) return Later(c.player, 0, "ChangeSkill", {{"action", "DendEX"}});
  const char* finish = isReady ? "DEXboom02" : "DEXboom01";
  Later(c.player, .2_fp, "ScanTargetAndChangeAction",
        {{"x", 20}, {"y", 10}, {"act", finish}, {"buff", "no_target2"}, {"isskill", true}});
}

// ---- Its lent skill: at a boss, else an archer, else who is furthest away

Ptr<ActorBase> FindForMissile(const ActorCall& c) {
  // One scan object serves all three searches. A boss ends the search at once, and archers are
  // looked for only when there is none.
  Scan scan{.range = HalfBox(c.p), .filter = Vulnerable()};
  for (const char* tag : {"Boss", "Archer"}) {
    scan.filter.ReqPlTag = tag;
    if (const Ptr<ActorBase> found = ScanOne(c.actor, scan)) return found;
  }
  // The last tag, "Archer", would otherwise still restrict the search for the furthest foe.
  scan.filter.ReqPlTag.clear();
  scan.sort = ActorTargetSort::Farest;
  return ScanOne(c.actor, scan);
}

void SendMissile(ActorCall& c) {
  const Ptr<PlayerObj> hero = AsPlayer(c.actor->Caster());
  if (!hero) return;
  const Ptr<ActorBase> foe = FindForMissile(c);
  const Ptr<PlayerSkill> skill = hero->LastSkill();
  if (!skill) return;
  // With no foe the missile is still sent, 4 ahead of the hero.
  const Fp2 at = foe ? HitCenter(foe) : Ahead(hero, {4, 0});
  const Ptr<BulletObj> missile = Shoot(c.actor, {100003, "missile", at, Fp2{hero->DirFp(), 0}, 1, LastSkill(hero)});
  // The size comes from value v0 of the caster's last skill, which is why a caster without one
  // sends nothing.
  if (missile) missile->SetScale(SkillValue(skill, "v0"));
}

}  // namespace

void AddHeroesNo(ScriptKinds& k) {
  k["no"] = {.trace = {.map = 3218, .born = 3215, .ready = 3217, .gone = 3216},
             .born = {HeroBirth},
             .ready = {SpecialKeys},
             .gone = {ClearToKept}};
  ActorFuncs& f = k["no"].functions;
  f["RaycastCreateBullet"] = ShootAlongRay;
  f("AddMPIfTriggerCD", "effect Role/No/no_dend_02") = PayWithMp;
  f["ChangeActIfTrigger"] = [](ActorCall& c) {
    Finish(c);
    return false;
  };

  k["teacher_nobullet"] = {.trace = {.map = 3283}};
  k["teacher_nobullet"].functions("ScanArcherTargetAndCreateBullet", "bullet 100003") = SendMissile;
}

}  // namespace zarn

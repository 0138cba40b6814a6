/*
 * Registers script functions for ice thorns, fire spirits, mines, poison and lightning, and holds
 * the longer ones as named handlers. A handler reads its script parameters from c.p, then asks
 * Trigger or Bonus which passives c.root holds, and these change the damage, size, action or
 * number of what it spawns. Shots come from Shoot, whose result is checked before tags, buffs or
 * targets are put on it. Mines run on two paths: CheckMine decides when the calling mine goes off,
 * while SetOffMine picks one out of all the hero's mines.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/buff/buff.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/timing.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {
namespace {

using Utils = ActorFuncUtils;

// Callers check that the shot succeeded before they pass the bullet in.
void OutliveStage(const Ptr<BulletObj>& bullet) { ParamsOf(bullet).Set("NoStageClear", 1); }

// ---- Ice thorns

struct Thorn {
  std::string action;
  Fp damage;
};

// Works out action and damage for both thorn handlers, which make sure of c.root first. With a
// base of 100, a factor of 1 and bonuses of 0.2 and 0.1, the damage is 130.
Thorn ThornOf(const ActorCall& c, const std::string& form, Fp factor = 1) {
  Thorn thorn{c.p.GetS("act", form), c.p.GetFp("damage", 1)};
  // A held passive replaces the script's damage instead of adding to it, and 2225 wins over 2215
  // because it comes later.
  for (const int family : {2215, 2225}) {
    if (const TriggerRef passive = Trigger(c.root, family)) thorn.damage = passive.v(1);
  }
  // This overrides even an action given by the script, so "bingci" becomes "bingci_s".
  if (Trigger(c.root, 2221)) thorn.action = form + "_s";
  // Bonuses are summed before they multiply: 0.2 and 0.3 give 1.5, not 1.56.
  Fp bonus = Fp::One;
  for (const int family : {2221, 2232, 2240, 2249}) bonus += Bonus(c.root, family);
  thorn.damage = thorn.damage * factor * bonus;
  return thorn;
}

void GrowThorn(ActorCall& c) {
  // Stays empty when the script gives no num, and the passive's DisplayCount is then blanked
  // below.
  const std::string shown = c.p.Has("num") ? c.p.GetFp("num").ToString() : "";
  if (!c.player || !c.root) return;
  const Thorn thorn = ThornOf(c, "bingci");
  const Fp2 above = c.actor->PositionFp() + Fp2{0, 2.5_fp};
  const Ptr<BulletObj> bullet = Shoot(c.actor, {800003, thorn.action, above, {c.root->DirFp(), 0}, thorn.damage});
  // Done before the bullet check, so the count changes even when no thorn was spawned.
  if (const TriggerRef passive = Trigger(c.root, 2225)) passive->DisplayCount = shown;
  if (!bullet) return;
  if (const TriggerRef passive = Trigger(c.root, 2233)) AddBuff(bullet, {"1204", 30, passive.v(0), c.root});
  if (const TriggerRef passive = Trigger(c.root, 2240)) AddBuff(bullet, {"1204", 30, passive.v(1), c.root});
  bullet->TargetMgr->SetTarget(c.root);
  AddTag(bullet, "bingci");
  // Turns the thorn's target from the hero to the calling actor. The tag tells the two kinds of
  // copy thorn apart, and a call that meets both conditions below gets both tags.
  const auto follow = [&](const char* tag) {
    bullet->TargetMgr->SetTarget(c.actor);
    AddTag(bullet, tag);
    AddBuff(bullet, {"22571_end", Fp::Point5, 1, c.root});
  };
  // A player that is not the root is treated as a copy; the hero's own thorns keep c.root as their
  // target.
  const bool isCopy = c.player != c.root;
  if (isCopy && HasTag(c.actor, "fenshen")) follow("fenshenbingci");
  if (isCopy && Trigger(c.root, 2257)) follow("yingzibingci");
  OutliveStage(bullet);
}

void LaunchThorn(ActorCall& c) {
  if (!c.root) return;
  const TriggerRef launch = Trigger(c.root, 2252);
  // Passive 2252 scales the launched thorn by its v(1); without it the factor is 1 and the damage
  // stays as ThornOf finds it.
  const Thorn thorn = ThornOf(c, "bingcifashe", launch ? launch.v(1) : Fp::One);
  const Ptr<BulletObj> bullet =
      Shoot(c.root, {800003, thorn.action, c.actor->PositionFp(), {c.root->DirFp(), 0}, thorn.damage});
  if (!bullet) return;
  if (const TriggerRef passive = Trigger(c.root, 2240)) AddBuff(bullet, {"1204", 30, passive.v(1), c.root});
  AddTag(bullet, "bingci");
  OutliveStage(bullet);
}

// ---- Fire: its spirit, and mines

void CallFireSpirit(ActorCall& c) {
  const Fp given = c.p.GetFp("dam"), time = c.p.GetFp("lifetime");
  // Both coordinates are needed. With just one, the spirit appears 1.5 above the calling actor
  // instead.
  const bool isPlaced = c.p.Has("pos_x") && c.p.Has("pos_y"), isFree = c.p.GetFp("notarget") == Fp::One;
  const Fp2 place{c.p.GetFp("pos_x"), c.p.GetFp("pos_y")};
  if (!c.player) return;
  const TriggerRef rage = Trigger(c.root, 2459), brood = Trigger(c.root, 2465);
  const Fp bonus = Bonus(c.root, 2456) + (rage ? rage.v(3) : Fp::Zero), cut = rage ? rage.v(1) : Fp::Zero;
  // The bonus and the cut multiply separately: 100 with a bonus of 0.5 and a cut of 0.2 gives 100
  // * 1.5 * 0.8 = 120.
  const Fp damage = given * (Fp::One + bonus) * (Fp::One - cut);
  const Fp2 above = c.actor->PositionFp() + Fp2{0, 1.5_fp};
  const Ptr<BulletObj> spirit = Shoot(c.player, {800001, "huojingling", isPlaced ? place : above, {}, damage});
  if (!spirit) return;
  OutliveStage(spirit);
  if (!isFree) spirit->TargetMgr->SetTarget(c.player);
  AddTag(spirit, "huojingling");
  // A spirit called without a lifetime parameter gets no lifetime buff here.
  if (c.p.Has("lifetime")) AddBuff(spirit, {"24551_lifetime", time, 1, c.player});
  if (!brood) return;
  // Dividing by the given damage leaves just the multiplier, so a v(1) of 10 with damage raised
  // from 100 to 120 gives 12. A given damage of zero is swapped for 1 to avoid dividing by zero,
  // and the share is then zero.
  const Fp share = brood.v(1) * damage / (given == Fp::Zero ? Fp::One : given);
  AddBuff(spirit, {"24651", 99, share, c.player, brood.n(0)});
}

// Beside mines, poison balls grow too: all but the oldest, each of them once.
void GrowPoisonBalls(const Ptr<PlayerObj>& hero) {
  const List<Ptr<BulletObj>> balls = OwnBullets(hero, "poisonbullet", "poisonball");
  for (size_t i = 1; i < balls.size(); ++i) {
    if (HasTag(balls[i], "grown")) continue;
    // Mines call this again and again, and without the tag a ball would go from 1.5 to 2.25 times
    // its size and beyond.
    AddTag(balls[i], "grown");
    balls[i]->SetScale(balls[i]->Scale() * 1.5_fp);
  }
}

// Looks for an enemy first and falls back to bullets tagged Monster, so an enemy wins when both
// are in range. Returns null when neither scan gives a target.
Ptr<ActorBase> FindWhoStepsOn(const Ptr<ActorBase>& mine, const BattleTargetScanRange& range) {
  Scan scan{.range = range, .filter = Vulnerable()};
  scan.filter.TargetAreaCheck = ActorTargetAreaCheck::HitboxFull;
  if (const Ptr<ActorBase> enemy = ScanOne(mine, scan)) return enemy;
  // Starts from a fresh filter, which also drops the HitboxFull check of the first scan.
  scan.filter = Vulnerable();
  scan.filter.ReqPlTag = "Monster";  // some are bullets
  const List<Ptr<BulletObj>> bullets = ScanBullets(mine, scan);
  // Just the first bullet is looked at, and it counts only with at least 1 HP left.
  return !bullets.empty() && bullets[0]->Attr->HP() >= Fp::One ? bullets[0] : nullptr;
}

void CheckMine(ActorCall& c) {
  if (!c.root) return;
  const TriggerRef wide = Trigger(c.root, 2447), charged = Trigger(c.root, 2443);
  if (Trigger(c.root, 3349)) GrowPoisonBalls(c.root);
  const Ptr<Buff> charge = FindBuff(c.actor, "24431_charge");
  // With a v(2) of 0.5, three charge stacks and a v(5) of 0.1, this is 0.8 and the blast is drawn
  // at scale 1.8. Stacks add nothing unless passive 2443 is held too.
  const Fp grow = (wide ? wide.v(2) : Fp::Zero) + (charged && charge ? charge->Stack() * charged.v(5) : Fp::Zero);
  const Ptr<ActorBase> found = FindWhoStepsOn(c.actor, Box(Fp::Point5 + (wide ? wide.v(1) : Fp::Zero), 1));
  // A target tagged both Trap and Stuff does not set the mine off by stepping on it; one of the
  // two tags alone makes no difference.
  const bool isTrodOn = found && !(HasTag(found, "Trap") && HasTag(found, "Stuff"));
  // Once its Time passes 24 the mine goes off by itself, unless the scan found a player object
  // that does not count as stepping on it.
  if (!isTrodOn && (AsPlayer(found) || c.actor->Time <= 24)) return;
  c.actor->ActionMgr->ChangeAction("dilei_boom");
  c.actor->SetScale(Fp::One + grow);
}

void SetOffMine(ActorCall& c) {
  const List<Ptr<BulletObj>> mines = OwnBullets(c.root, "firebullet", "dilei");
  // The countdown sits on the calling actor and lets it set off one mine per 0.1 at most.
  if (mines.empty() || c.actor->ActionCountDown->GetCountDown("dilei_boom") > Fp::Zero) return;
  // Searches from the back for a mine with a greater Time than the first, and keeps the first if
  // there is none. Times of 5, 9 and 7 pick the 7.
  const auto older =
      std::find_if(mines.rbegin(), mines.rend(), [&](const auto& mine) { return mine->Time > mines[0]->Time; });
  (older == mines.rend() ? mines[0] : *older)->ActionMgr->ChangeAction("dilei_boom");
  c.actor->ActionCountDown->SetCountDown("dilei_boom", Fp::Point1);
}

// ---- Poison

void SpreadInZone(ActorCall& c) {
  const TriggerRef wide = Trigger(c.root, 2308);
  // The script gives full sizes but the scan wants radii, hence the half: a size of 6 with a v(1)
  // of 0.5 gives 6 * 0.75 = 4.5.
  const Fp factor = (wide ? Fp::One + wide.v(1) : Fp::One) * Fp::Point5;
  BattleTargetScanRange zone;
  zone.SetCenterRadius(c.p.GetFp("centerx"), c.p.GetFp("centery"), c.p.GetFp("sizex") * factor, c.p.GetFp("sizey") * factor);
  const Scan scan{zone, c.p.GetEnum("Mode", ActorTargetSort::Nearest),
                  c.p.GetEnum("TargetFilter", ActorTargetFactionFilter::enemy)};
  const int layers = c.p.GetI("stack", 1);
  if (!c.root) return;
  // The last digit of the stored trigger number is dropped to get the passive's family, as in
  // 23071 / 10 = 2307.
  const TriggerRef own = Trigger(c.root, ParamsOf(c.actor).GetI("trigger") / 10);
  if (!own) return;
  const Fp dur = own.v(0), strength = own.v(1);
  for (const auto& found : ScanAll(c.actor, scan)) {
    if (!AsPlayer(found)) continue;
    AddBuff(found, {"23071", dur, strength, c.root, layers});
    const Ptr<Buff> poison = FindBuff(found, "1119");
    const TriggerRef quick = Trigger(c.root, 2312);
    // The rest needs both poison 1119 on the target and passive 2312 on the hero; the 23071 buff
    // is given regardless.
    if (!poison || !quick) continue;
    const Fp by = quick.v(0);
    AddBuff(found, {"23121_tag", dur, by, c.root});
    const Ptr<Buff> more = FindBuff(found, "29041_tag");
    // A 29041_tag on the target adds its strength to the speed-up, so 0.2 and 0.1 make 0.3.
    QuickenPoison(poison, more ? by + more->Strength() : by);
  }
}

}  // namespace

// The second string in a registration names buffs and bullets tied to the handler, so keep it in
// step when a handler changes what it spawns.
void AddElements(ActorFuncs& f) {
  f("CreateBingci", "buff 1204, bullet 800003") = GrowThorn;
  f("CreateBingciFaShe", "buff 1204, bullet 800003") = LaunchThorn;
  f("CreateHuoJingLing", "buff 24551_lifetime, buff 24651, bullet 800001") = CallFireSpirit;
  f["ChangeActionDiLeiBoom"] = CheckMine;
  f["DiLeiBoom"] = SetOffMine;
  f("MorePoisonBall", "buff 33221, bullet 800005") = [](ActorCall& c) {
    const TriggerRef passive = Trigger(c.root, 3324);
    if (!passive || ParamsOf(c.actor).GetFp("isDouble") == Fp::One) return;
    const Fp damage = passive.v(0);
    const Fp2 place = c.actor->PositionFp();
    // Two balls leave the same spot with opposite speeds.
    for (const Fp speed : {5, -5}) Utils::CreateDuDan(c.root, place, damage, speed, 2, 1);
  };
  f["changeAction_poisonball"] = [](ActorCall& c) {
    if (c.actor->ActionMgr) c.actor->ActionMgr->ChangeAction("poisonball_boom");
  };
  f("DudanDuye", "buff 24771, buff 33251, buff 33361, bullet 800005") = [](ActorCall& c) {
    const TriggerRef passive = Trigger(c.root, 3325);
    if (!passive) return;
    const Fp damage = passive.v(2), time = passive.v(3);
    const Fp2 place = OnGround(Center(c.actor));
    if (ChanceOrEqual(passive.v(4))) Utils::CreateDuYe(c.root, place, damage, time);
  };
  f("PoisonZoneReapetAddBuff", "buff 23121_tag") = SpreadInZone;
  f("LightningShock", "bullet 800002") = [](ActorCall& c) {
    const auto& enemies = ScanAll(c.actor, {Box(10, 10)});
    // Without Num every enemy found is struck. Entries that are not players still use up a place
    // in the count.
    const Fp most = c.p.GetFp("Num", enemies.Count());
    for (int i = 0; i < enemies.Count() && Fp(i) < most; ++i) {
      const Ptr<PlayerObj> enemy = AsPlayer(enemies[static_cast<size_t>(i)]);
      if (enemy) Shoot(c.actor, {800002, "lei6", enemy->PositionFp(), {1, 0}});
    }
  };
  f("TestDianQiu", "bullet 800002") = [](ActorCall& c) {
    const Fp count = c.p.GetFp("n");
    // Spreads the orbs evenly over the circle: n = 4 starts them at 0, 0.25, 0.5 and 0.75. With n
    // = 0 the loop does not run, so nothing is divided by zero.
    for (int i = 0; Fp(i) < count; ++i) StartCircle(Shoot(c.actor, {800002, "dianqiu"}), 1, Fp(i) / count);
  };
  f("GroundFire", "bullet 800001") = [](ActorCall& c) {
    Shoot(c.actor, {800001, "fire", Ahead(c.actor, {2.5_fp, 0}), {}, c.p.GetFp("Dam", 1)});
  };
}

}  // namespace zarn

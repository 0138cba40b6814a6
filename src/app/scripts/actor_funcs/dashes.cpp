/*
 * Moves an actor towards an enemy or towards a mark it has thrown. The first three moves scan for
 * an enemy, work out a way and a time from positions and parameters, and hand both to StartMotion.
 * The throw and dash work through the buff "2710_pvp": without it ThrowMarkOrDash shoots a mark,
 * and with it the player dashes to that mark. ReadyTheDash grants this buff, called while the mark
 * stays or, through MarkHits, when it strikes.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"

namespace zarn {
namespace {

// Forwards until a weapon reaches the next enemy.
void CloseIn(ActorCall& c) {
  const Fp width = c.p.GetFp("ScanX"), height = c.p.GetFp("ScanY", 1);
  const Fp2 offset{c.p.GetFp("ScanCenterOffsetX"), c.p.GetFp("ScanCenterOffsetY")};
  const Fp without = c.p.GetFp("NoTargetDist"), weapon = c.p.GetFp("WeaponDis"), rise = c.p.GetFp("DisY");
  const Fp most = c.p.GetFp("MaxDistance", 2), speed = c.p.GetFp("Speed");
  const bool canInterrupt = c.p.GetFp("NotInterrupt") != Fp::One;
  Fp dur = c.p.GetFp("Duration");
  Scan scan{.sort = ActorTargetSort::Nearest};
  // The centre is moved ahead by half the width so that the box starts at the actor: a width of 4
  // without an offset covers 0 to 4 in front of it.
  scan.range.SetCenterSize2(width * Fp::Point5 + offset.x, offset.y, width, height);
  const Ptr<ActorBase> enemy = ScanOne(c.actor, scan);
  Fp2 way{without, 0};
  if (enemy) {
    const Fp2 away = enemy->PositionFp() - c.actor->PositionFp();
    c.actor->SetDirFp(away.x > Fp::Zero ? 1 : -1);
    // The gap is what lies between the two bodies minus the reach of the weapon. At 5 apart, with
    // bodies 1 wide and a reach of 1.5, it is 5 - 0.5 - 0.5 - 1.5 = 2.5, which "MaxDistance" then
    // cuts to 2 by default.
    const Fp gap =
        MathFp::abs(away.x) - c.actor->SceneCollideSize.x * Fp::Point5 - enemy->SceneCollideSize.x * Fp::Point5 - weapon;
    // The enemy is already in reach. The actor has turned to it by now but doesn't move.
    if (gap <= Fp::Zero) return;
    // A positive "DisY" is a height above the enemy's position. Zero or a negative value is used
    // as the rise itself, whatever the enemy's height.
    way = {MathFp::min(gap, most), rise > Fp::Zero ? away.y + rise : rise};
    // "Duration" goes before "Speed". Without it a way of 2 at a speed of 10 takes 0.2, and the
    // test of the speed also keeps the division from zero.
    if (dur <= Fp::Zero) {
      if (speed <= Fp::Zero) return;
      dur = way.x / speed;
    }
  }
  StartMotion(c.actor, {AddMotionType::Ease, way, dur, false, canInterrupt});
}

void BlinkToEnemy(ActorCall& c) {
  const Fp x = c.p.GetFp("x"), y = c.p.GetFp("y");
  const std::string where = c.p.GetS("type", "default");
  const Ptr<ActorBase> enemy = ScanOne(c.actor, {Box(30, 30), ActorTargetSort::Nearest});
  if (!enemy) return;
  // The actor is first put right on the enemy, and the short motion below then moves it out to the
  // chosen side.
  c.actor->SetPositionFp(enemy->PositionFp());
  const Fp own = c.actor->DirFp(), face = enemy->DirFp();
  Fp slide;
  if (where == "random") slide = BattleUtils::Random01() > Fp::Point5 ? x : -x;
  else if (where == "back") slide = -x * face * own;
  else if (where == "front") slide = x * face * own;
  else if (where == "default") slide = x * own;
  StartMotion(c.actor, {AddMotionType::Linear, {slide, y}, Fp::Point05});
}

void SlideToEnemy(ActorCall& c) {
  const Fp2 own = c.actor->PositionFp(), offset{c.p.GetFp("offset_x"), c.p.GetFp("offset_y")};
  const bool onlyForwards = c.p.GetB("MustAdd");
  const std::string point = c.p.GetS("postype"), removed = c.p.GetS("RemoveBuff");
  const AddMotionType type = MotionTypeOf(c);
  const Fp dur = c.p.GetFp("Duration");
  const Ptr<ActorBase> enemy =
      ScanOne(c.actor, {HalfBox(c.p), ActorTargetSort::Default, ActorTargetFactionFilter::enemy, Need(c.p)});
  if (!enemy) return;
  // No "postype" means the origin. An unknown name comes back as -1 and ends in an error, though
  // not before an enemy has been found.
  const auto bind = Named(point.empty() ? "Origin" : point, static_cast<ActorBindPos>(-1));
  if (static_cast<int32_t>(bind) < 0) throw ArgumentError("postype");
  const Fp dir = c.actor->DirFp();
  const Fp2 aim = At(enemy, bind) - own;
  // The x is turned into a distance along the actor's facing. For an actor facing left with an
  // enemy 3 to its left and an offset of 1, (-3 + 1) * -1 = 2, so it stops 1 short.
  Fp x = (aim.x - offset.x * dir) * dir;
  // With "MustAdd" an enemy behind, or nearer than the offset, gives 0 instead of a step
  // backwards.
  if (onlyForwards) x = MathFp::max(x, 0);
  StartMotion(c.actor, {type, {x, aim.y - offset.y}, dur});
  if (!removed.empty()) RemoveBuff(enemy, removed);
}

// ---- A mark is thrown, and the next use dashes to it.

void ThrowMarkOrDash(ActorCall& c) {
  const BulletSpawn thrown{c.p.GetI("bullet_id", 2000), c.p.GetS("bullet_action", "fly"), {}, {}, c.p.GetFp("damage", 1)};
  const std::string group = c.p.GetS("bullet_logic", "pvpsummonbullet");
  const Fp x = c.p.GetFp("dir_x", 1), y = c.p.GetFp("dir_y"), speed = c.p.GetFp("speed", 20);
  if (!c.player) return;
  if (!FindBuff(c.player, "2710_pvp")) {
    BulletSpawn mark = thrown;
    mark.pos = Center(c.player);
    mark.dir = {x * c.player->DirFp(), y};
    Shoot(c.player, mark);
    return;
  }
  const List<Ptr<BulletObj>> marks = OwnBullets(c.player, group);
  if (marks.empty() || speed <= Fp::Zero) return;
  const Fp2 way = Center(marks[0]) - Center(c.player);
  // The time follows from the way so that the speed is the same at any range: a way of (6, 8) is
  // 10 long and takes 0.5 at a speed of 20.
  const Fp time = MathFp::length(way) / speed;
  c.player->ActionMgr->ChangeAction("stand");
  StartMotion(c.player, {AddMotionType::Linear, way, time, true, false});
  c.player->ActorPosition->ForceSetCurrentPhysicsVelocity({});
  AddBuff(c.player, {"chongdong_pvp", time, 1, c.player});
  AddBuff(c.player, {"2710_pvp_used", 999, 1, c.player});
  // The dash buff is granted again with the time of the dash, next to a "used" buff of 999.
  AddBuff(c.player, {"2710_pvp", time, 1, c.player});
}

void ReadyTheDash(const Ptr<PlayerObj>& player, Fp dur) {
  AddBuff(player, {"1112_pvp_chain9", Fp::Point1});
  AddBuff(player, {"2710_pvp", dur});
}

bool MarkHits(ActorCall& c) {
  const Fp dur = c.p.GetFp("dur");
  const Ptr<ActorBase> struck = c.actor->TargetMgr->GetLastHit();
  // True leaves the hit without any change here. False is returned once the mark has switched to
  // "fly_hit", marked its victim and readied the dash.
  if (!c.root || !struck || HasTag(struck, "Stuff")) return true;
  c.actor->ActionMgr->ChangeAction("fly_hit");
  AddBuff(struck, {"2710_pvp_target", 3});
  ReadyTheDash(c.root, dur);
  return false;
}

}  // namespace

void AddDashes(ActorFuncs& f) {
  f["ScanNewTargetAndPush"] = CloseIn;
  f["FlashMove"] = BlinkToEnemy;
  f["ScanTargetAndAddMotion"] = SlideToEnemy;
  f("FlyingThunderGod", "buff 2710_pvp, buff 2710_pvp_used, buff chongdong_pvp, bullet $bullet_id") = ThrowMarkOrDash;
  f["FlyingThunderGodActiveStay"] = [](ActorCall& c) { ReadyTheDash(c.root, c.p.GetFp("dur")); };
  f["FlyingThunderGodActiveHit"] = MarkHits;
}

}  // namespace zarn

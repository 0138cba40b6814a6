/*
 * Handles the bullets of "nan" that split, turn at walls, drop in a row or aim at a target. A
 * split or a turn shoots a new bullet with its own direction and leaves the old one to its action.
 * The number of bounces left travels in the value holder under "Bounces": SplitInTwo sets it, and
 * TurnAtWall reads it and hands on one less.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/value_holders.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/timing.h"

namespace zarn {
namespace {

// For ways along an axis; others stay as they are.
Fp2 QuarterTurn(Fp2 way, bool isClockwise) {
  // The way has to be of length 1. Anything within about 25 degrees of an axis counts as along it
  // and comes out exactly straight: (1, 0) becomes (0, 1), or (0, -1) clockwise.
  const Fp straight = Fp::Point5 + Fp::Point4;
  const int side = isClockwise ? -1 : 1;
  if (way.x > straight) return {0, side};
  if (way.x < -straight) return {0, -side};
  if (way.y > straight) return {-side, 0};
  if (way.y < -straight) return {side, 0};
  return way;
}

void SendTurned(const Ptr<BulletObj>& from, Fp2 way, const std::string& action, Fp2 offset, int bounces) {
  const Ptr<BulletObj> bullet = Shoot(from, {35660101, action, from->PositionFp() + offset, way});
  bullet->FpValueHolder->Set("Bounces", bounces);
}

void SplitInTwo(ActorCall& c) {
  const int bounces = c.p.GetI("Bounces", -1);
  const std::string up = c.p.GetS("Aup"), down = c.p.GetS("Adown");
  const Ptr<BulletObj> bullet = c.actor->AsBullet();
  if (!bullet) return;
  const Fp2 way = bullet->GetDir2();
  // Aup belongs to the counter-clockwise turn, which leads up only for a bullet that flies right;
  // for one that flies left it leads down.
  SendTurned(bullet, QuarterTurn(way, false), up, {}, bounces);
  SendTurned(bullet, QuarterTurn(way, true), down, {}, bounces);
}

void TurnAtWall(ActorCall& c, bool isClockwise) {
  const Ptr<BulletObj> bullet = c.actor->AsBullet();
  if (!bullet) return;
  const int bounces = static_cast<int>(bullet->FpValueHolder->Get("Bounces"));
  // With 3 bounces the first wall sends on a bullet with 2, the second one with 1, and the third
  // wall ends in a3send. The default of -1 from SplitInTwo ends there at the first wall.
  if (bounces <= 1) {
    bullet->ActionMgr->ChangeAction("a3send");
    return;
  }
  const Fp2 way = QuarterTurn(bullet->GetDir2(), isClockwise);
  // Keeps the current action and starts 0.3 along the new way.
  SendTurned(bullet, way, bullet->ActionMgr->CurrentActionName(), way * Fp2(Fp::Point3), bounces - 1);
}

void DropNextInRow(ActorCall& c) {
  const int bullet = c.p.GetI("bullet_id"), count = c.p.GetI("count", -1);
  const std::string action = c.p.GetS("bullet_action");
  const Fp offset = c.p.GetFp("offsetx"), space = c.p.GetFp("spacex");
  const RectFp bounds = BattleBase::Cur->CurBounds;
  // One bullet per repetition: a count of 4 and a space of 2 give -4, -2, 0 and 2 from the shifted
  // middle. The default count of -1 starts half a space to the right and goes on from there.
  const Fp x = offset + Middle(bounds).x + (Fp(FiringIndex(c)) - Fp::Point5 * count) * space;
  Shoot(c.actor, {bullet, action, {x, bounds.m_YMin}, {1, 0}});
}

// At the target of its boss, or somewhere near a player.
void LookAtTarget(ActorCall& c) {
  // The target belongs to the root caster, as the boss does the choosing and not its bullet.
  const Ptr<ActorBase> target = c.actor->RootCaster()->TargetMgr->GetDefaultTarget();
  const Ptr<ActorBase> aimed = target ? target : Ptr<ActorBase>(BattleBase::Cur->GetFirstNetMainPlayer());
  // With neither a target nor a player the bullet keeps its direction.
  if (!aimed) return;
  Fp2 aim = Center(aimed);
  // Random01 less a half, times 5, shifts the aim by up to 2.5 to either side; a real target is
  // aimed at exactly.
  if (!target) aim.x += (BattleUtils::Random01() - Fp::Point5) * 5;
  c.actor->AsBullet()->ChangeDir2(MathFp::normalizesafe(aim - c.actor->PositionFp()));
}

}  // namespace

void AddMonstersNanBullets(ScriptKinds& k) {
  ScriptKind& bullet = k["nanbullet"];
  bullet = {.trace = {.map = 3212}};
  bullet.functions["Split2"] = SplitInTwo;
  bullet.functions["AUpCollide"] = [](ActorCall& c) { TurnAtWall(c, false); };
  bullet.functions["ADownCollide"] = [](ActorCall& c) { TurnAtWall(c, true); };
  bullet.functions("BottomBulletByCenterRepeat", "bullet $bullet_id") = DropNextInRow;
  k["nan_newbullet"] = {.trace = {.map = 3213}};
  k["nan_newbullet"].functions["LookAtTarget"] = LookAtTarget;
}

}  // namespace zarn

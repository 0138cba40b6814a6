/*
 * Puts bullets on the ground near an enemy or beside the actor. FixTargetPos stores an enemy's
 * position in the actor's own parameters, and a later SummonBullets of Volley reads it there, so
 * the bullet comes up where the enemy stood. ThornVolley stores nothing and looks for the enemy at
 * the moment of the call.
 */
#include "app/battle/core/battle_utils.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/kind_families.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"

namespace zarn {
namespace {

constexpr Fp deepest = 6;  // further down there is no ground for them

// Lowers the place by its height above the ground: y 5 at height 2 gives 3. A height of 6 or more
// gives none.
Spot FloorUnder(Fp2 place) {
  const Fp height = BattleUtils::GroundHeight(place);
  return height < deepest ? Spot(place.x, place.y - height) : Spot();
}

// As far as the ground stays about level.
void ThornRow(const ActorCall& c, Fp2 from, int way, int count) {
  const Fp2 above = from + Fp2(0, 1);
  for (int i = 1; i <= count; ++i) {
    const Fp2 next = above + Fp2(1.5_fp * way * i, 0);
    const Fp height = BattleUtils::GroundHeight(next);
    // Measured from 1 above the start, so level ground gives 1 and the limits allow just under .7
    // up or down. Each place is compared with the start, not with the thorn before it, and the
    // first that fails ends the row.
    if (height <= .3_fp || height >= 1.7_fp) return;
    Shoot(c.actor, {3509, "GroundThorn", {next.x, next.y - height}, {way, 0}, 1, LastSkill(c.player)});
  }
}

void ThornsToBothSides(const ActorCall& c, Fp2 from, int count) {
  for (const int way : {1, -1}) ThornRow(c, from, way, count);
}

}  // namespace

ScriptKind RememberPlace(Fp reach) {
  ScriptKind part;
  part.functions["FixTargetPos"] = [reach](ActorCall& c) {
    const Ptr<ActorBase> enemy = ScanOne(c.actor, {Box(reach, reach)});
    if (!enemy) return;
    ParamsOf(c.actor).Set("pos_x", enemy->PositionFp().x);
    ParamsOf(c.actor).Set("pos_y", enemy->PositionFp().y);
  };
  return part;
}

Spot RememberedPlace(const ActorCall& c) {
  const Fp further = c.p.GetFp("dx");
  // The scan only decides whether there is a place at all; its enemy may be another than the one
  // remembered.
  if (!ScanOne(c.actor, {Box(20, 20)})) return {};
  ParamSet& kept = ParamsOf(c.actor);
  const Fp x = kept.GetFp("pos_x");
  // Further means away from the actor: with the actor at 10, a kept x of 4 and a dx of 2 give 2.
  return Fp2(x + further * MathFp::sign(x - c.actor->PositionFp().x), kept.GetFp("pos_y"));
}

Spot UnderEnemy(const ActorCall& c, Fp reach) {
  const Ptr<ActorBase> enemy = ScanOne(c.actor, {Box(reach, reach)});
  return enemy ? FloorUnder(enemy->PositionFp()) : Spot();
}

ScriptKind Volley(int bullet, const std::string& action) {
  ScriptKind part = RememberPlace(20);
  part.functions["SummonBullets"] = [=](ActorCall& c) {
    const Spot place = RememberedPlace(c);
    if (const Spot floor = place ? FloorUnder(*place) : Spot()) {
      Shoot(c.actor, {bullet, action, floor, {}, 1, LastSkill(c.player)});
    }
  };
  return part += ThornRows();
}

ScriptKind ThornRows() {
  ScriptKind part;
  part.functions["SummonBulletsFix"] = [](ActorCall& c) { ThornsToBothSides(c, c.actor->PositionFp(), 5); };
  return part;
}

ScriptKind ThornVolley() {
  ScriptKind part;
  part.functions["SummonBullets"] = [](ActorCall& c) {
    const int count = static_cast<int>(c.p.GetFp("num") / 2);
    const Spot floor = UnderEnemy(c, 10);
    if (!floor) return;
    Shoot(c.actor, {3509, "GroundThorn", floor, {}, 1, LastSkill(c.player)});
    ThornsToBothSides(c, *floor, count);
  };
  return part += ThornRows();
}

}  // namespace zarn

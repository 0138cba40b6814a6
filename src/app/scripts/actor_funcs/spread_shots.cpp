/*
 * Sends out many bullets from one script, spread along a line or over a grid, and drives the
 * bullets that circle around a hero. The random layout is made at the first call and kept in the
 * DataMap of the script through LaidOut, so later calls use the same places. RainInLine takes one
 * place per call and starts over at the end, while ShootGrid fires at all points in one call. The
 * circling bullets are handed on to the classes of their actors, after a check of the hit where
 * there is one.
 */
#include <optional>
#include <utility>

#include "app/battle/core/battle_utils.h"
#include "app/battle/player/action_virtual_point_list.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/actors/guests.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/hits.h"
#include "app/scripts/runtime/places.h"

namespace zarn {
namespace {

// What a script lays out once and uses for the rest of its life. Bullets may end it.
template <class T, class Make> Ref<T> LaidOut(const ActorCall& c, const std::string& key, const Make& make) {
  if (const Any* known = c.script.DataMap.Find(key)) {
    if (const Ptr<T> value = ObjectIn<T>(*known)) return Ref<T>(value);
  }
  const Ref<T> value = make();
  c.script.DataMap[key] = Any(value);
  return value;
}

// ---- One after the other, in a line

struct Steps : Object {
  List<Fp> values;
  int next = 0;
};

// Evenly from 0 to 1, each three times, in any order; the same one doesn't come back soon.
Ref<Steps> ShuffleSteps(int count) {
  const Ref<Steps> steps = MakeRef<Steps>();
  List<Fp>& values = steps->values;
  for (int i = 0; i < count * 3; ++i) values.push_back(count > 1 ? Fp(i % count) / (count - 1) : Fp::Zero);
  for (Fp& value : values) {
    const Fp other = BattleUtils::Random01() * values.Count();
    std::swap(value, values[static_cast<size_t>(static_cast<int32_t>(other))]);
  }
  // Drops a value that equals one of the next two: 0, 1, 0, 1/3 becomes 1, 0, 1/3. Going from back
  // to front keeps the places still to be visited where they are, and two values remain behind i
  // after an erase.
  for (int i = values.Count() - 3; i >= 0; --i) {
    const auto at = values.begin() + i;
    if (at[0] == at[1] || at[0] == at[2]) values.erase(at);
  }
  return steps;
}

void RainInLine(ActorCall& c) {
  const Ptr<BulletObj> bullet = c.actor->AsBullet();
  const Fp from = c.p.GetFp("xmin"), width = c.p.GetFp("xmax") - from, space = c.p.GetFp("spacex");
  const Fp height = c.p.GetFp("y");
  // The spacing is a divisor below, so it must be above 0.
  if (!bullet || space <= Fp::Zero) return;
  const auto steps = LaidOut<Steps>(c, "RandPos", [&] { return ShuffleSteps(static_cast<int32_t>(width / space)); });
  if (steps->values.empty() || !c.root) return;
  // After the last step the same order begins again, without a new shuffle.
  if (steps->next >= steps->values.Count()) steps->next = 0;
  // With xmin -3, xmax 3 and a step of 1/3 this is 1/3 * 6 - 3 = -1. The bullet's direction
  // mirrors it below.
  const Fp x = steps->values[static_cast<size_t>(steps->next++)] * width + from;
  const Fp2 ground = BattleUtils::SnapToGroundSimple(bullet->PositionFp(), height);
  AddTag(Shoot(RootOf(bullet), {c.p.GetI("bullet_id"),
                                c.p.GetS("bullet_action"),
                                {ground.x + bullet->DirFp() * x, ground.y},
                                bullet->GetDir2(),
                                1,
                                SkillOf(c.root, "attack1")}),
         "noDestroy");
}

// ---- All at once, in a grid

struct Area {
  Fp xmin, xmax, ymin, ymax;
};

// The area counts at the first call of a script only. Both kinds of grid share the key RandPoints,
// so within one script they would share the points too.
Ref<ActionVirtualPointList> GridOf(const ActorCall& c, const Area& area) {
  return LaidOut<ActionVirtualPointList>(c, "RandPoints", [&] {
    const int columns = c.p.GetI("countx"), rows = c.p.GetI("county");
    const Fp space = c.p.GetFp("space");
    const Ref<ActionVirtualPointList> points = MakeRef<ActionVirtualPointList>();
    points->Allocate(columns * rows);
    points->PosGrid(area.xmin, area.xmax, area.ymin, area.ymax, columns, rows);
    points->PosNoiseAdd(space * Fp::Point5, space * Fp::Point5);
    points->PosRelax(space, Fp::Point5, 2);
    return points;
  });
}

// A bullet for each point, from the origin on or back.
void ShootGrid(const ActorCall& c, const Ref<ActionVirtualPointList>& points, Fp2 origin, int sign,
               const Ref<SkillActivateFixedPointWrap>& skill = {}) {
  const Ptr<BulletObj> bullet = c.actor->AsBullet();
  const std::string tag = c.p.GetS("tag");
  const BulletSpawn spawn{c.p.GetI("bullet_id"), c.p.GetS("bullet_action"), {}, bullet->GetDir2(), 1, skill};
  // The points may come from an earlier call with other counts, so the loop stops at whichever is
  // smaller.
  const int count = std::min(c.p.GetI("countx") * c.p.GetI("county"), points->Count());
  for (int i = 0; i < count; ++i) {
    BulletSpawn one = spawn;
    one.pos = origin + points->GetPos(i) * sign;
    const Ptr<BulletObj> sent = Shoot(RootOf(bullet), one);
    if (!tag.empty()) AddTag(sent, tag);
  }
}

void RainAround(ActorCall& c) {
  const Area area{c.p.GetFp("xmin"), c.p.GetFp("xmax"), c.p.GetFp("ymin"), c.p.GetFp("ymax")};
  if (c.actor->AsBullet()) ShootGrid(c, GridOf(c, area), c.actor->PositionFp(), -1);
}

void RainInView(ActorCall& c) {
  if (!c.actor->AsBullet()) return;
  const RectFp view = View(c.actor), bounds = MoveBounds();
  // Left and right are first cut to the bounds of movement, and the offsets come after that, so
  // they can reach beyond the bounds. Top and bottom follow the view alone. These are places in
  // the world, hence the origin of 0 and the sign of 1 below.
  const Area area{MathFp::max(view.xMin(), bounds.xMin()) + c.p.GetFp("offset_l"),
                  MathFp::min(view.xMax(), bounds.xMax()) + c.p.GetFp("offset_r"), view.yMin() + c.p.GetFp("offset_d"),
                  view.yMax() + c.p.GetFp("offset_u")};
  const std::string skill = c.p.GetS("skillname");
  ShootGrid(c, GridOf(c, area), {}, 1, skill.empty() ? nullptr : SkillOf(c.root, skill));
}

// ---- Bullets that circle around their caster

Fp2 WayBetween(const Ptr<ActorBase>& from, const Ptr<ActorBase>& to) {
  return MathFp::normalizesafe(Center(to) - Center(from));
}

bool IsRealHit(const ActorCall& c) { return c.root && c.target && !HasTag(c.target, "Stuff") && Hurts(c.hit); }

bool LaunchDrone(ActorCall& c) {
  const int most = c.p.GetI("maxCount", 15);
  const Fp2 offset{c.p.GetFp("offsetX"), c.p.GetFp("offsetY")}, way{c.p.GetFp("dirX", 1), c.p.GetFp("dirY", 1)};
  if (!c.player) return false;
  // Mirrors x by the way the player faces and leaves y alone: an offset of (2, 1) becomes (-2, 1)
  // when facing is -1.
  const Fp2 side{c.player->DirFp(), 1};
  ActorJs_drillboss_morve3::GenerateCircleFollowBullet(c.player, Center(c.player) + offset * side,
                                                       MathFp::normalizesafe(way * side), "morve3_fly_drop", most);
  return true;
}

}  // namespace

void AddSpreadShots(ActorFuncs& f) {
  f("skillAirRepeatBullet", "bullet $bullet_id") = RainInLine;
  f("randomBulletInRange", "bullet $bullet_id") = RainAround;
  f("randomBulletInCameraBounds", "bullet $bullet_id") = RainInView;
  f["GenerateCircleFollowBullet"] = [](ActorCall& c) {
    const int most = c.p.GetI("maxCount", 15);
    if (!IsRealHit(c)) return;
    // The way points from the target back to the hero, so the new bullet sets off towards its
    // owner.
    ActorJs_morve::GenerateCircleFollowBullet(c.root, Center(c.target), WayBetween(c.target, c.root), "CircleFollow", most);
  };
  f["FireCircleFollowBullet"] = [](ActorCall& c) {
    const Fp pause = c.p.GetFp("timeOffset", Fp::OneOver4);
    if (IsRealHit(c)) ActorJs_morve::SendCircleFollowBulletToTarget(c.root, c.target, "CircleActivated", pause);
  };
  f["GenerateCircleFollowBullet_Morve3"] = LaunchDrone;
}

}  // namespace zarn

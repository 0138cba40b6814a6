/*
 * Shoots rows of missiles across a room or down from its top. ChooseSide stores the side in the
 * actor's parameters as "fromLeft" and MissileRow reads it there, so the side must be chosen
 * before GenerateMissile. In a measured room InitRoom has to come first too, since the boss keeps
 * the centre and half width that a row starts from. Generate builds the row, advances it if asked,
 * and fires it. The indexes live on the boss and carry over from one call to the next.
 */
#include "app/battle/actor/actor_util.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/scripts/actors/guests/drill_tools.h"
#include "app/scripts/runtime/held.h"

namespace zarn {

// The margin is taken off the bounds and walls, but not off the limit of 16. For somebody at 0 in
// bounds from -20 to 20 with a margin of 1, right is 16, or 9 if there is a wall at 10.
Span::Span(const Ptr<ActorBase>& actor, Fp margin) {
  const Fp2 center = Center(actor);
  const Fp x = actor->PositionFp().x, furthest = 16;
  const RectFp bounds = MoveBounds();
  const auto walls = CollisionFilter::Solid | CollisionFilter::AirWall;
  right = MathFp::min(bounds.xMax() - margin, x + furthest);
  if (const RaycastHit2DWarp wall = Probe(center, {1, 0}, bounds.width(), walls))
    right = MathFp::min(right, wall.point.x - margin);
  left = MathFp::max(bounds.xMin() + margin, x - furthest);
  if (const RaycastHit2DWarp wall = Probe(center, {-1, 0}, bounds.width(), walls))
    left = MathFp::max(left, wall.point.x + margin);
}

namespace {

// All clients must choose the same one.
Ptr<PlayerObj> Victim() { return BattleBase::Cur->GetFirstNetMainPlayer(); }

bool ChooseSide(ActorCall& c) {
  const int given = c.p.GetI("manualDir");
  const bool isRandom = c.p.GetB("randomDir"), isOwn = c.p.GetB("selfDir") || c.p.GetB("checkSelfLeftRight");
  const Ptr<PlayerObj> victim = Victim();
  if (!c.player || !victim) return false;
  // Later rules override earlier ones: the actor's own direction beats chance, chance beats
  // "manualDir", and that beats the victim's place. A victim at x above 0 is shot at from the
  // left.
  bool isLeft = given != 0 ? given > 0 : victim->PositionFp().x > Fp::Zero;
  if (isRandom) isLeft = BattleUtils::Random01() > Fp::Point5;
  if (isOwn) isLeft = c.actor->DirFp() > Fp::Zero;
  ParamsOf(c.actor).Set("fromLeft", isLeft ? 1 : 0);
  return true;
}

struct Room {
  Fp center, half;  // across
  Fp floor, top;    // where missiles begin
};

// Centred treats a number outside these as None.
enum class Pivot { None = 0, Boss = 1, Victim = 2 };

class MissileRow {
 public:
  MissileRow(const ActorCall& c, const Room& room, bool canAim)
      : c(c),
        room(room),
        isFromLeft(ParamsOf(c.actor).GetI("fromLeft") == 1),
        isHorizontal(c.p.GetB("horizontal")),
        isRandom(c.p.GetB("random")),
        step(c.p.GetFp("offset", 1)),
        stride(c.p.GetFp("offsetAmount", 1)),
        count(c.p.GetFp("multipleAtOnce")),
        missile{c.p.GetI("bulletId", 3552), c.p.GetS("bulletAction")} {
    if (!canAim) return;
    angle = c.p.GetFp("angleDelta");
    angleStep = c.p.GetFp("angleOffset");
    pivot = static_cast<Pivot>(c.p.GetI("centerAroundWho"));
  }

  void Advance(MissileBoss& boss) {
    auto& index = isHorizontal ? boss.m_horizontalMissileIndex : boss.m_verticalMissileIndex;
    // With an offset of 1, the calls after a reset use steps 1, 2 and 3. Rows across and rows from
    // above are counted apart.
    step += index;
    ++index;
  }

  void Fire() {
    const Fp2 way = Way();
    const Fp2 from = Centred(Start(), way);
    missile.dir = way;
    // A count of 0 still shoots one. Start and direction are worked out once, so a random row also
    // keeps even gaps.
    for (int i = 0; i == 0 || i < count; ++i) {
      missile.pos = from + (isHorizontal ? Fp2{0, stride * i} : Fp2{stride * i * Side(), 0});
      Shoot(c.actor, missile);
    }
  }

 private:
  Fp Side() const { return isFromLeft ? 1 : -1; }
  bool IsAngled() const { return angle != Fp::Zero || angleStep != Fp::Zero; }

  Fp2 Start() const {
    if (isHorizontal) {
      const Fp x = room.center - room.half * Side();
      return {x, isRandom ? BattleUtils::RandomRange(room.floor, 9) : room.floor + step * stride};
    }
    if (isRandom) return {room.center + BattleUtils::RandomRange(-room.half, room.half), room.top};
    // In the fixed room with step and stride 1, x is 1 + 1 - 12 = -10 from the left, and 10 from
    // the right.
    return {room.center + (step * stride + 1 - room.half) * Side(), room.top};
  }

  Fp2 Way() const {
    if (!IsAngled()) return isHorizontal ? Fp2{Side(), 0} : Fp2{0, -1};
    // The angle is mirrored by side. Across the room with a delta of 10, an offset of 5 and step
    // 2, it is 20 from the left and 180 - 20 = 160 from the right.
    const Fp straight = !isHorizontal ? 90 : isFromLeft ? 0 : 180;
    return ActorUtil::Angle2DeltaPos(straight + (angle + angleStep * step) * Side());
  }

  // Angled ones fly at the pivot, the others are only moved along.
  Fp2 Centred(Fp2 from, Fp2 way) const {
    if (pivot != Pivot::Boss && pivot != Pivot::Victim) return from;
    const Ptr<PlayerObj> victim = pivot == Pivot::Victim ? Victim() : nullptr;
    const Fp distance = room.top - room.floor;
    // Starts the height of the room back from the pivot, so that the path leads through it.
    // Without a victim the actor's own player is the pivot.
    if (IsAngled()) return Center(victim ? victim : Ptr<PlayerObj>(c.player)) - way * Fp2{distance, distance};
    return victim ? Fp2{from.x - c.actor->PositionFp().x + victim->PositionFp().x, from.y} : from;
  }

  const ActorCall& c;
  Room room;
  bool isFromLeft, isHorizontal, isRandom;
  Fp step, stride, count, angle, angleStep;
  Pivot pivot = Pivot::None;
  BulletSpawn missile;
};

auto Generate(bool isFixedRoom) {
  return [isFixedRoom](ActorCall& c) {
    const Ptr<MissileBoss> boss = c.As<MissileBoss>();
    const bool isNext = c.p.GetB("useMissileIndex");
    const Fp above = c.p.GetFp("overrideHeight"), floor = c.actor->PositionFp().y + Fp::Point5;
    const Room room = isFixedRoom
                          ? Room{0, 12, Fp::Point5, 12}
                          : Room{boss->m_roomCenterX, boss->m_roomHalfSizeX, floor, floor + (above > Fp::Zero ? above : 9)};
    MissileRow row(c, room, !isFixedRoom);
    if (isNext) row.Advance(*boss);
    row.Fire();
  };
}

}  // namespace

ScriptKind Missiles(bool isFixedRoom) {
  ScriptKind part;
  ActorFuncs& f = part.functions;
  if (!isFixedRoom) {
    f["InitRoom"] = [](ActorCall& c) {
      const Ptr<MissileBoss> boss = c.As<MissileBoss>();
      const Span span(c.actor);
      boss->m_roomCenterX = (span.right + span.left) * Fp::Point5;
      boss->m_roomHalfSizeX = MathFp::abs(span.right - span.left) * Fp::Point5;
    };
  }
  f["DetermineMissileLeftOrRight"] = ChooseSide;
  f["ResetMissileIndex"] = [](ActorCall& c) {
    const Ptr<MissileBoss> boss = c.As<MissileBoss>();
    boss->m_verticalMissileIndex = boss->m_horizontalMissileIndex = 0;
  };
  f["GenerateMissile"] = Generate(isFixedRoom);
  return part;
}

void AddGuestsDrillMissiles(ScriptKinds& k) {
  ScriptKind& first = k["drillboss_morve1"];
  first = {.trace = {.map = 3068, .gone = 3067}, .gone = {ClearToKept}};
  first += Missiles();
  first.functions["ClearSelfBullets"] = [](ActorCall& c) {
    for (const auto& bullet : OwnBullets(c.actor)) bullet->DeactivateOnDeadEnd();
  };
}

}  // namespace zarn

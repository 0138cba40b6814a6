/*
 * Moves the "nan" boss to places on the stage, shoots from the bottom edge, and runs its square
 * attack. AimSquare lays out a closed way of corners in squarePos on its first repetition and
 * shows one leg per repetition; AttackSquare then shoots along the same legs, one per repetition.
 * The attack needs the aim before it, since an empty squarePos gives it nothing to do, and Renew
 * empties the list.
 */
#include "app/scripts/actors/monsters/nan.h"

#include "app/battle/actor/actor_util.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/level_script/get_var_util.h"
#include "app/battle/map/map_element.h"
#include "app/battle/map/stage_map_model.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/kind_families.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/timing.h"
#include "app/vfx/vfx_effect_hub.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

List<Fp2> StandPoints() {
  List<Fp2> points;
  for (const auto& stand : BLLInstruction_GetVarUtil::GetMapElementsByNameParam("stand", {})) {
    points.push_back(stand->GetGlobalPosFp());
  }
  return points;
}

// The current stage must have an element of this name.
RectFp StageRect(const char* element) {
  return BattleBase::Cur->CurStageModel()->FindMapElementByName(element)->GetGlobalRectFp();
}

// The stand nearest to the middle, of those above or below it.
void TakeMiddle(ActorCall& c) {
  const Fp2 middle = Middle(BattleBase::Cur->CurBounds);
  Spot best;
  Fp nearest = 9999;
  for (const Fp2 point : StandPoints()) {
    const Fp2 away = MathFp::abs(point - middle);
    // Only stands within 3 of the middle sideways count, and among them the smallest vertical
    // distance wins. On a tie the first one found stays.
    if (away.x > 3 || away.y >= nearest) continue;
    nearest = away.y;
    best = point;
  }
  // Without a fitting stand the boss stays where it is.
  if (best) c.actor->SetPositionFp(*best);
}

void TakeAnyStand(ActorCall& c) {
  const RectFp view = View(c.actor);
  List<Fp2> points = StandPoints();
  // Drops stands outside the view or less than 2 from its top or bottom, and those less than 5
  // from the actor, so that it really changes its place. Sideways the view is not checked.
  std::erase_if(points, [&](Fp2 point) {
    return point.y < view.m_YMin + 2 || point.y > view.m_YMin + view.m_Height - 2 ||
           MathFp::distance(point, c.actor->PositionFp()) < 5;
  });
  if (points.empty()) return;
  // Cutting off the fraction gives the index: 0.7 with 3 points is 2.1, so index 2, the last one.
  c.actor->SetPositionFp(points.at(static_cast<size_t>(int(BattleUtils::Random01() * points.Count()))));
}

void TakeBottom(ActorCall& c) {
  // x comes from the stage and y from the view, 2 above its bottom; OnGround then settles the
  // place.
  c.actor->SetPositionFp(OnGround({Middle(StageRect("BoundsUp")).x, View(c.actor).m_YMin + 2}));
}

void ShootFromBelow(ActorCall& c) {
  const int bullet = c.p.GetI("bullet_id");
  const std::string action = c.p.GetS("bullet_action");
  if (PvpDefine::IsOnlineMode()) return;  // each player sees another part of the stage
  const RectFp view = View(c.actor);
  Shoot(c.actor, {bullet, action, {Middle(view).x, view.m_YMin}, {1, 0}});
}

void ShootRowFromBelow(ActorCall& c) {
  const int bullet = c.p.GetI("bullet_id");
  const std::string action = c.p.GetS("bullet_action");
  const Fp offset = c.p.GetFp("offsetx"), space = c.p.GetFp("spacex"), count = c.p.GetFp("count");
  // The row hangs on the current bounds and not on the actor's view, unlike the single shot of
  // ShootFromBelow.
  const RectFp bounds = BattleBase::Cur->CurBounds;
  const Fp2 middle{offset + Middle(bounds).x, bounds.m_YMin};
  for (int i = 0; Fp(i) < count; ++i) {
    // Centres the row: a count of 4 and a space of 2 give -3, -1, 1 and 3 from the middle.
    Shoot(c.actor, {bullet, action, middle + Fp2((Fp(i) - (count - 1) * Fp::Point5) * space, 0), {1, 0}});
  }
}

// Up in a zigzag from wall to wall, and down the same way mirrored.
List<Fp2> LayOutSquare(const Ptr<ActorBase>& actor, Fp layers) {
  // Corners lie in the middle of their layers: from y 0 to a top of 9 with two layers, base is 1
  // and step 4, so they are at 3 and 7. Facing right, the way is start, left 3, right 7, top
  // middle, left 7, right 3, start; facing left, the walls are swapped.
  const RectFp view = View(actor), bounds = StageRect("BoundsTemp");
  const Fp2 start = actor->PositionFp();
  const Fp top = view.m_YMin + view.m_Height, base = start.y + 1, step = (top - base) / layers;
  const Fp left = bounds.m_XMin, right = left + bounds.m_Width;
  const bool isRight = actor->DirFp() > 0;
  const auto corner = [&](Fp k, bool isLeft) { return Fp2(isLeft ? left : right, base + step * (k + Fp::Point5)); };
  // On the way down k has a fraction if layers has one. It is then neither even nor odd, and the
  // corner falls on the right wall.
  const auto isEven = [](Fp k) { return k == int(k) && int(k) % 2 == 0; };
  const auto isOdd = [](Fp k) { return k == int(k) && int(k) % 2 != 0; };

  List<Fp2> points{start};
  for (int k = 0; Fp(k) < layers; ++k) points.push_back(corner(k, isEven(k) == isRight));
  points.push_back({(left + right) * Fp::Point5, top});
  for (Fp k = layers - 1; k >= 0; k -= 1) points.push_back(corner(k, isRight ? isOdd(k) : isEven(k)));
  // Closes the way: a whole number n of layers makes 2n + 3 points and so 2n + 2 legs.
  points.push_back(start);
  return points;
}

struct Leg {
  Fp2 from, way;
};

// The one that this repetition of the call has reached.
std::optional<Leg> CurrentLeg(ActorCall& c, int index) {
  const List<Fp2>& points = c.As<ActorJs_nan>()->squarePos;
  // A leg needs its end point too, so the last point starts none: 7 points give legs for index 0
  // to 5. An empty list gives none.
  if (index + 1 >= points.Count()) return {};
  const auto at = static_cast<size_t>(index);
  return Leg{points[at], points[at + 1] - points[at]};
}

void ShowLeg(const Leg& leg, const std::string& effect) {
  const Ptr<VFXEffectHub> line = SceneEffect(effect, leg.from, {1, 1}, ActorUtil::DeltaPos2Angle(leg.way.x, leg.way.y));
  // The length of the leg over 10 is the stretch along the line, so a leg of 15 gets 1.5.
  if (line) line->transform().SetLocalScale({static_cast<float>(MathFp::length(leg.way) / 10), 1, 1});
}

void AimSquare(ActorCall& c) {
  const Fp layers = c.p.GetFp("layers", 1);
  const int index = FiringIndex(c);
  // Laid out only once, so that the legs stay put when the boss moves or turns between
  // repetitions.
  if (index == 0) c.As<ActorJs_nan>()->squarePos = LayOutSquare(c.actor, layers);
  if (const auto leg = CurrentLeg(c, index)) ShowLeg(*leg, "Monster/Nan/nan_1r_02");
}

void AttackSquare(ActorCall& c) {
  const auto leg = CurrentLeg(c, FiringIndex(c));
  if (!leg) return;
  ShowLeg(*leg, "Monster/Nan/nan_1r_03");
  // Starts at the stored corner and not at the boss, so the shot follows the line that was shown.
  // The way is normalized, so that a long leg does not give a longer direction than a short one.
  Shoot(c.actor, {35660101, "1r", leg->from, MathFp::normalizesafe(leg->way)});
}

}  // namespace

void ActorJs_nan::Renew() {
  ActorJs_aiming::Renew();
  squarePos.clear();
}

void AddMonstersNan(ScriptKinds& k) {
  constexpr CollisionFilter walls = CollisionFilter::Solid | CollisionFilter::AirWall;
  ScriptKind& boss = k["nan"];
  boss = {.trace = {.map = 3210, .born = 3208, .dead = 3209}, .dead = {ClearBullets}};
  // Adds to the kind assigned just above, so it has to come after it.
  boss += AimLine({0, 1.2_fp}, {.up = walls, .down = walls, .segments = 10, .length = 200});
  boss.functions["TeleportCenter"] = TakeMiddle;
  boss.functions["TeleportCenter3"] = TakeAnyStand;
  boss.functions("BottomBullet", "bullet $bullet_id") = ShootFromBelow;
  boss.functions("BottomBulletByCenter", "bullet $bullet_id") = ShootRowFromBelow;
  boss.functions["TeleportBottomCenter"] = TakeBottom;
  boss.functions("SquareAim", "effect Monster/Nan/nan_1r_02") = AimSquare;
  boss.functions("SquareAttack", "bullet 35660101, effect Monster/Nan/nan_1r_03") = AttackSquare;
  // Copied last, so that "nang" gets every function above; what is added to "nan" afterwards does
  // not reach it.
  k["nang"] = k["nan"];
}

}  // namespace zarn

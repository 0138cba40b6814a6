/*
 * Registers the attacks of "bigtree" and the way it revives allies. One call creates a ring of
 * twelve circling stones and a later one sends them outward; an index stored on each stone links
 * the two. Falling stones are spread over several firings of one action: the first firing draws a
 * list of x places into the script's bulletPoss, and the following ones take their places from it
 * in turn.
 */
#include "app/scripts/actors/monsters/bigtree.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/action/items/effect_items.h"
#include "app/battle/core/battle_utils.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/timing.h"

namespace zarn {
namespace {

constexpr int stoneIndexes = 24;  // of a full turn; every other one has a stone

void ReviveAllies(ActorCall& c) {
  Scan scan{Box(20, 20), ActorTargetSort::Default, ActorTargetFactionFilter::ally};
  scan.filter.ReqBuff = "3018";
  for (const auto& ally : ScanAll(c.actor, scan)) {
    // The buff alone isn't enough: an ally that has it but isn't lying in this action is neither
    // revived nor freed of the buff.
    if (ally->ActionMgr->CurrentActionName() != "deadfakeloop") continue;
    ally->ActionMgr->ChangeAction("fuhuo");
    AddBuff(ally, {"1102", 1, 1, c.actor});
    RemoveBuff(ally, "3018");
  }
}

void RollStone(const Ptr<BulletObj>& stone, int index) {
  AddMotionData ring;
  ring.MotionType = AddMotionType::CircleCurveWithChangingRiadius;
  if (const Ptr<GameActionLogic> action = stone->ActionMgr->CurrentAction) {
    // The curve comes from the action the stone is in now, so the stone must already be in one
    // that has a "Radius" curve; otherwise the ring keeps its default curves.
    const auto radius = std::ranges::find(action->ValueCurve, "Radius", [](const auto& curve) { return curve->Key; });
    if (radius != action->ValueCurve.end()) {
      ring.CurveX = (*radius)->Curve;
      ring.CurveXFp = (*radius)->CurveFp;
    }
  }
  ring.DeltaX = ring.DeltaY = 2;
  ring.DurationEx = 99;
  // The stones are all shot from the same middle, so circling around the start position gives them
  // a common centre.
  ring.CurveOrigin = MotionCurveOrigin::StartPosition;
  ring.CurveDir = MotionCurveDirection::FaceDir;
  ring.TimePerLoopEx = 2;
  // Turns the index into a share of the loop time of 2: index 6 of 24 starts 0.5 in, a quarter of
  // a turn ahead of index 0.
  ring.StartTimeOffsetEx = Fp(2 * index) / stoneIndexes;
  ring.MaxDistEx = Fp::Point4;
  ring.MinDistEx = 0;
  StartMotion(stone, ring);
}

void MakeStoneRing(ActorCall& c) {
  const Fp2 middle = c.actor->TransformPointToGlobal({c.p.GetFp("x"), c.p.GetFp("y")});
  const Fp2 way{c.actor->DirFp(), 0};
  // Runs through 0, 2, up to 22: twelve stones, 30 degrees apart.
  for (int i = 0; i < stoneIndexes; i += 2) {
    const Ptr<BulletObj> stone = Shoot(c.actor, {3530, "stoneroll", middle, way});
    // SendStonesOut reads this index again to find the stone's direction.
    ParamsOf(stone).Set("index", i);
    AddTag(stone, "StoneRoll1");
    RollStone(stone, i);
  }
}

void SendStonesOut(ActorCall& c) {
  // The tag comes from the call; for the ring above it has to be "StoneRoll1".
  for (const auto& stone : OwnBullets(c.actor, {}, c.p.GetS("tag"))) {
    // Index 6 gives 6 / 24 * 2 pi, a quarter turn, so that stone flies along (0, 1).
    const Fp angle = ParamsOf(stone).GetFp("index") / stoneIndexes * 2 * Fp::Pi;
    stone->ChangeDir2({MathFp::cos(angle), MathFp::sin(angle)});
    stone->ActionMgr->ChangeAction("stonerollfly");
  }
}

// Places on both sides with room between them; one that finds none after ten attempts is left out.
List<Fp> StrewPlaces(const ActorCall& c, Fp least, Fp most, Fp count, Fp space) {
  const RectFp bounds = MoveBounds();
  List<Fp> places;
  // A fractional count is rounded up: 2.5 lets n be 0, 1 and 2.
  for (int n = 0; Fp(n) < count; ++n) {
    for (int attempt = 0; attempt < 10; ++attempt) {
      const bool isLeft = BattleUtils::Random01() < Fp::Point5;
      const Fp distance = least + BattleUtils::Random01() * (most - least);
      const Fp wanted = c.actor->PositionFp().x + (isLeft ? -distance : distance);
      // Clamping comes before the distance check because it can make places equal. With an edge at
      // 10, wanted places 12 and 15 both become 10, and the second is refused if any space is
      // asked for.
      const Fp place = MathFp::clamp(wanted, bounds.m_XMin, bounds.m_XMin + bounds.m_Width);
      if (std::ranges::any_of(places, [&](Fp other) { return MathFp::abs(other - place) < space; })) continue;
      places.push_back(place);
      break;
    }
  }
  return places;
}

void DropStone(ActorCall& c) {
  const int bullet = ParseInt(c.p.GetS("bullet")).value_or(0);
  const std::string action = c.p.GetS("action");
  const Fp least = c.p.GetFp("minx"), most = c.p.GetFp("maxx"), count = c.p.GetFp("count"), space = c.p.GetFp("space");
  const int index = FiringIndex(c);
  List<Fp>& places = c.As<ActorJs_bigtree>()->bulletPoss;
  // Drawn anew at index 0 only; later firings rely on the list kept in the script.
  if (index == 0) places = StrewPlaces(c, least, most, count, space);
  // An empty list would make the remainder below divide by zero.
  if (places.empty()) return;
  // Wraps around when there are more firings than places: with three places, index 4 takes place
  // 1.
  const Fp x = places[static_cast<size_t>(index) % places.size()];
  Shoot(c.actor, {bullet, action, {x, c.actor->PositionFp().y}});
}

}  // namespace

void AddMonstersBigtree(ScriptKinds& k) {
  ScriptKind& tree = k["bigtree"];
  tree = {.trace = {.map = 3033, .dead = 3032}, .dead = {KillSummons}};
  tree.functions("Fuhuo", "buff 1102") = ReviveAllies;
  tree.functions("BulletStoneRoll", "bullet 3530") = MakeStoneRing;
  tree.functions["BulletStoneRollFly"] = SendStonesOut;
  tree.functions["RandomStoneStand"] = DropStone;
}

}  // namespace zarn

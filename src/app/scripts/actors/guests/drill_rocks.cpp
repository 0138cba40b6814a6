/*
 * Gives the second phase its rocks, bombs and flight sound, all shot as the same bullet object and
 * told apart by the action they start with. Rocks rise in a row around a point ahead or, while the
 * actor has the tag "FullScreenRock", from there out to both walls. The flight sound is found
 * again by its action name, which keeps it single and lets it be deleted.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actors/guests/drill_tools.h"

namespace zarn {
namespace {

constexpr const char* flightSound = "morve2_fly_sound";

// Rises after a while, where there is a floor.
void RaiseRock(const ActorCall& c, Fp x, Fp y, Fp delay) {
  const RaycastHit2DWarp floor = Probe({x, y + 1}, {0, -1}, 10, CollisionFilter::Solid | CollisionFilter::Platform);
  // The probe starts 1 above y, so ground more than 1 below y gets no rock.
  if (!floor || floor.distance > 2) return;
  const Ptr<BulletObj> rock = Shoot(c.actor, {drillObject, "morve2_rock_prep", {x, floor.point.y}, {c.actor->DirFp(), 0}});
  AddBuff(rock, {"ChangeAction", delay, 1, c.actor, 1, MakeParams({{"action", std::string("morve2_rock")}})});
}

void RaiseRocks(ActorCall& c) {
  const Fp space = c.p.GetFp("offsetX", 2), ahead = c.p.GetFp("allOffset", 1);
  const Fp wait = c.p.GetFp("waitTimeOffset", Fp::Point2 + Fp::Point05);
  const int count = static_cast<int32_t>(MathFp::floor(c.p.GetFp("count", 5)));
  const Fp2 middle = Ahead(c.actor, {ahead, 0});
  if (!HasTag(c.actor, "FullScreenRock")) {
    // Five rocks with a space of 2 stand at -4, -2, 0, 2 and 4 from the middle and wait 0.5, 0.25,
    // 0, 0.25 and 0.5.
    for (int i = 0; i < count; ++i) {
      RaiseRock(c, middle.x - space * (count - 1) / 2 + space * i, middle.y, wait * std::abs(i - (count - 1) / 2));
    }
    return;
  }
  const Fp2 from = c.actor->PositionFp() + Fp2{0, 1};
  const RaycastHit2DWarp left = BattleUtils::RayCastGround(from, {-1, 0}, 20, 0, false);
  const RaycastHit2DWarp right = BattleUtils::RayCastGround(from, {1, 0}, 20, 0, false);
  // With a space of zero or less the loops below would not end. The second one starts at 1 because
  // the first has already raised the middle rock.
  if (left && right && space > Fp::Zero) {
    for (int i = 0; middle.x - space * i > left.point.x; ++i) RaiseRock(c, middle.x - space * i, middle.y, wait * i / 2);
    for (int i = 1; middle.x + space * i < right.point.x; ++i) RaiseRock(c, middle.x + space * i, middle.y, wait * i / 2);
  }
  // The tag is used up even when no walls were found, so the next call raises a plain row.
  c.actor->TagMgr->RemoveTag("FullScreenRock");
}

void DropBomb(ActorCall& c) {
  const Span span(c.actor, c.p.GetFp("edgeOffset", 1));
  const Fp x = BattleUtils::RandomRange(span.left, span.right);
  Shoot(c.actor, {drillObject, "morve2_missile", {x, c.actor->PositionFp().y + 12}, {c.actor->DirFp(), 0}});
}

bool IsFlightSound(const Ptr<BulletObj>& bullet) { return bullet->ActionMgr->CurrentActionName() == flightSound; }

}  // namespace

void AddGuestsDrillRocks(ScriptKinds& k) {
  ActorFuncs& f = k["drillboss_morve2"].functions;
  f("SummonDropdownBomb", "bullet 3554") = DropBomb;
  f("GenerateRock", "bullet 3554") = RaiseRocks;
  f("CreateFlyLoopSoundBullet", "bullet 3554") = [](ActorCall& c) {
    if (std::ranges::any_of(OwnBullets(c.actor), IsFlightSound)) return;
    const Ptr<BulletObj> sound = Shoot(c.actor, {drillObject, flightSound, Center(c.actor), {c.actor->DirFp(), 0}});
    if (sound) sound->TargetMgr->SetTarget(c.actor);
  };
  f["DeleteFlyLoopSoundBullet"] = [](ActorCall& c) {
    for (const auto& bullet : OwnBullets(c.actor)) {
      if (IsFlightSound(bullet)) bullet->DeactivateOnDeadEnd();
    }
  };
}

}  // namespace zarn

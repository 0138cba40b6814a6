/*
 * Registers script functions that give the actor a target, plus some that count or mark nearby
 * players or place the actor away from its target. What a scan finds is stored in the actor's
 * TargetMgr, from which later calls read it back. The targeting functions differ in whether they
 * respect a target that is already there and in what they do when nobody is found.
 */
#include "app/scripts/runtime/scans.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/places.h"

namespace zarn {
namespace {

// Used for both sizes of the box in the two player scans, which take no size from the script.
constexpr int32_t wide = 20;

// Whom the actor finds becomes its target; without anybody it keeps the one that it has.
void AimAtFound(const ActorCall& c, const Scan& scan) {
  if (const Ptr<ActorBase> found = ScanOne(c.actor, scan)) c.actor->TargetMgr->SetTarget(found);
}

Scan WantedBy(const ActorCall& c, ActorTargetSort sort) {
  return {HalfBox(c.p), sort, c.p.GetEnum("faction", ActorTargetFactionFilter::enemy), Need(c.p)};
}

void FindMissingTarget(ActorCall& c) {
  const std::string key = c.p.GetS("targetKey");
  Scan scan{HalfBox(c.p)};
  scan.filter.ReqPlTag = c.p.GetS("tag");
  if (c.p.GetB("checkCollision")) scan.filter.CollisionCheck = CollisionFilter::Solid;
  ActorTargetMgr& targets = *c.actor->TargetMgr;
  // An empty key stands for the default target. One that exists ends the call, so it is never
  // replaced here.
  if (key.empty() ? targets.GetDefaultTarget() : targets.GetTarget(key)) return;
  const Ptr<ActorBase> found = ScanOne(c.actor, scan);
  // Unlike AimAtFound, this also stores an empty result; the slot had no target anyway, or the
  // line above would have returned.
  if (key.empty()) targets.SetTarget(found);
  else targets.SetTargetWithKey(key, found);
}

bool LookOutNearOwner(ActorCall& c) {
  const Scan scan{.range = HalfBox(c.p), .filter = Vulnerable()};
  const Fp dist = c.p.GetFp("dist");
  // Compares the larger of the two axis distances: an offset of (3, -5) counts as 5, so "dist" 4
  // stops here and 5 goes on. Beyond this test the answer is true even when the scan finds nobody.
  if (dist < MathFp::maxabscomponent(c.actor->PositionFp() - c.root->PositionFp())) return false;
  AimAtFound(c, scan);
  return true;
}

// To the side of the target where there is more room, on the ground, with the face towards it.
bool StandAway(ActorCall& c) {
  const Fp distance = c.p.GetFp("x");
  const Ptr<PlayerObj> target = AsPlayer(c.actor->TargetMgr->GetDefaultTarget());
  if (!target) return false;
  const RectFp bounds = MoveBounds();
  const Fp x = target->PositionFp().x;
  // The value is both the facing and the opposite of the side taken. In bounds from 0 to 20 with
  // the target at 4, it is -1, so a distance of 3 puts the actor at 7, looking left.
  const Fp dir = MathFp::abs(x - bounds.xMin()) < MathFp::abs(x - bounds.xMax()) ? -1 : 1;
  // The height is that of the ground under the actor's old place, not under the target.
  c.actor->SetPositionFp({x - dir * distance, c.actor->PositionFp().y - Height(c.actor)});
  c.actor->SetDirFp(dir);
  return true;
}

}  // namespace

void AddScans(ActorFuncs& f) {
  f["NoTargetSwitch"] = [](ActorCall& c) {
    const std::string action = c.p.GetS("act");
    if (!ScanOne(c.actor, {CornerBox(c.p), ActorTargetSort::Nearest})) c.actor->ActionMgr->ChangeAction(action);
  };
  f["ScanNewTargetIfNoTarget"] = [](ActorCall& c) {
    // The scan runs only without a default target, while "ScanTargetAndSetTarget" scans regardless
    // and may replace the present one.
    if (!c.actor->TargetMgr->GetDefaultTarget()) AimAtFound(c, WantedBy(c, ActorTargetSort::Nearest));
  };
  f["ScanTargetAndSetTarget"] = [](ActorCall& c) {
    AimAtFound(c, WantedBy(c, c.p.GetEnum("scan_type", ActorTargetSort::Nearest)));
  };
  f["ScanTargetIfNoTarget"] = FindMissingTarget;
  f["ScanTargetIfBeLook"] = LookOutNearOwner;
  f["ScanPlayersAndReturn"] = [](ActorCall& c) {
    Scan scan{.range = Box(wide, wide), .faction = ActorTargetFactionFilter::ally};
    scan.filter.ReqBuff = c.p.GetS("buff");
    const Fp n = c.p.GetFp("n");
    // Strictly more than "n": 2 needs three players. Without the argument the answer is false.
    return c.p.Has("n") && ScanAll(c.actor, scan).Count() > n;
  };
  f["ScanPlayersAndSetCD"] = [](ActorCall& c) {
    const std::string id = c.p.GetS("id");
    const Fp cd = c.p.GetFp("cd");
    const auto& found = ScanAll(c.actor, {.range = Box(wide, wide), .faction = ActorTargetFactionFilter::allyAndSelf});
    // Everybody found gets the same countdown, the scanning actor included, as the faction filter
    // covers it too.
    for (const auto& actor : found) actor->ActionCountDown->SetCountDown(id, cd);
    return !found.empty();
  };
  f["FarAwayFromPlayer"] = StandAway;
  f["TestCast"] = [](ActorCall&) {};
}

}  // namespace zarn

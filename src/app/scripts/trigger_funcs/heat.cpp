/*
 * Registers handlers for poison, dark, heat, speed and combo effects in the trigger table. Most
 * handlers follow one path: test a tag or a stack on the dead, the target or the player, leave if
 * it isn't there, then give a buff or create a zone with numbers from c.v. Handlers that use up a
 * dead body call ClearBody last, after everything that reads the body.
 */
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/trigger_funcs/themes.h"
#include "app/scripts/trigger_funcs/trigger_tools.h"

namespace zarn {

void AddHeat(TriggerFuncs& f) {
  f("tr2301", "buff 1119, buff 1123") = [](TriggerCall& c) {
    // The poison needs c.foe, while the result depends on c.target alone; tr2501 splits the two in
    // the same way.
    if (c.foe) ActorFuncUtils::AddBuffPoison(c.player, c.foe, c.v(0), c.v(1), c.v(2), 1);
    return static_cast<bool>(c.target);
  };
  f("tr2501", "buff 1124") = [](TriggerCall& c) {
    if (c.foe) ActorFuncUtils::AddBuffDark(c.player, c.foe, c.v(0), c.v(1));
    return static_cast<bool>(c.target);
  };
  f("tr2307", "bullet 800005, effect Common/buff_651") = [](TriggerCall& c) {
    if (!HasBuffTag(c.dead, "poison")) return false;
    ActorFuncUtils::CreatePoisonZone(c.player, c.dead, c.v(3), c.node->Id());
    return ClearBody(c.dead);
  };
  f("tr2313", "bullet 800005, effect Common/buff_651") = [](TriggerCall& c) {
    if (!HasBuffTag(c.dead, "poison")) return false;
    ActorFuncUtils::CreatePoisonFogLowerResist(c.player, c.dead, c.v(3), c.node->Id());
    return ClearBody(c.dead);
  };
  f("tr2508",
    "buff 25081, bullet 800004, effect Benediction/virus/benediction_virus_007, effect "
    "Benediction/virus/benediction_virus_008") = [](TriggerCall& c) {
    if (!HasBuffTag(c.dead, "dark")) return false;
    // The tag is read before ClearBody, while the body can still be asked. The result is true for
    // a boss and false for other bodies.
    const bool isBoss = HasTag(c.dead, "Boss");
    ActorFuncUtils::DarkAgain(c.player, Center(c.dead), c.v(0), c.v(1), c.v(2));
    ClearBody(c.dead);
    return isBoss;
  };
  f("tr2601", "buff 26011, buff 26011_debuff, buff 26021_bati") = [](TriggerCall& c) {
    // Stacks of buff 10111 are a threshold here and aren't spent: with n(0) = 5, a player at 4
    // gets nothing.
    if (!FindBuff(c.player, "10111") || BuffStack(c.player, "10111") < c.n(0)) return false;
    ActorFuncUtils::AddBuffHot(c.player, c.v(2), c.v(3), c.v(4));
    return true;
  };
  struct Row {
    const char *name, *status, *buff;
  };
  for (const Row& row : {Row{"tr2604", "fire", "26041"}, {"tr2605", "slow", "26051"}}) {
    // The row is captured by copy because the list it comes from ends with the loop, long before
    // the handler runs.
    f[row.name] = [row](TriggerCall& c) {
      return HasBuffTag(c.target, row.status) && HasBuffTag(c.player, "hot") &&
             Give(c.target, {row.buff, Fp::Point05, c.v(0)});
    };
  }
  f["tr2306"] = [](TriggerCall& c) {
    Scan scan{Box(10, 10)};
    scan.filter.ReqBuffTag = "poison";
    const int count = ScanAll(c.player, scan).Count();
    // Strength grows with the number of poisoned bodies in the box: v(0) = 0.02 and 5 of them give
    // 0.1. With none, no buff is given and the result is false.
    return count > 0 && Give(c.player, {"23061", 1, c.v(0) * count, c.player});
  };
  f("tr2702", "bullet 800004") = [](TriggerCall& c) { Shoot(c.player, {800004, "shockwave", {}, {}, c.v(0)}); };
  f("tr2704",
    "buff 25081, bullet 800004, effect Benediction/virus/benediction_virus_007, effect "
    "Benediction/virus/benediction_virus_008") = [](TriggerCall& c) {
    ActorFuncUtils::DarkAgain(c.player, Center(c.player), c.v(0), c.v(1), c.v(2));
  };
  f("tr2801", "buff 2203") = [](TriggerCall& c) { return !Hurts(c.hit) || Give(c.player, {"2203", c.v(0), 1, c.player}); };
  f("tr2803", "bullet 800005, effect Common/buff_651") = [](TriggerCall& c) {
    if (FindBuff(c.player, "11781")) ActorFuncUtils::CreatePoisonFogLowerResist(c.player, c.foe, c.v(3), c.node->Id());
  };
  f("tr2901", "buff 1202") = [](TriggerCall& c) {
    if (c.hit->ComboNum < c.n(0)) return false;
    ActorFuncUtils::AddBuffMoveSpeed(c.player, c.v(1), c.v(2));
    return true;
  };
  f["tr2902"] = [](TriggerCall& c) {
    // A player without the fast tag gets true at once. A fast one must strike from behind, and the
    // buff must be given, for the same result.
    return !HasBuffTag(c.player, "fast") ||
           (StrikesFromBehind(c) && Give(c.target, {"29021", Fp::Point05, c.v(0), c.player}));
  };
}

}  // namespace zarn

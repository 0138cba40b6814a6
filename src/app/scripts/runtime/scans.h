#pragma once

#include "app/battle/player/target_scan.h"
#include "app/scripts/runtime/bullets.h"

namespace zarn {

// Whom to look for: ScanAll(c.actor, {HalfBox(c.p), .filter = Need(c.p)}).
struct Scan {
  BattleTargetScanRange range;
  ActorTargetSort sort = ActorTargetSort::Default;
  ActorTargetFactionFilter faction = ActorTargetFactionFilter::enemy;
  TargetScanParamRarelyUsed filter = {};
  bool local = true;  // the range lies around the scanner and turns with it
};

// All of them need a scanner.
Ptr<ActorBase> ScanOne(const Ptr<ActorBase>& scanner, const Scan& scan);
const List<Ptr<ActorBase>>& ScanAll(const Ptr<ActorBase>& scanner, const Scan& scan);  // valid until the tick ends
List<Ptr<BulletObj>> ScanBullets(const Ptr<ActorBase>& scanner, const Scan& scan);     // but those that end now

// By half sizes
BattleTargetScanRange Box(Fp x, Fp y);
BattleTargetScanRange Ellipse(Fp x, Fp y);
// By parameters
struct Corners {
  Fp x1, x2, y1, y2;
};
BattleTargetScanRange CornerBox(const ScriptArgs& p, Corners missing = {});  // "x1", "x2", "y1", "y2"
BattleTargetScanRange HalfBox(const ScriptArgs& p);                          // "x", "y"
BattleTargetScanRange CentredBox(const ScriptArgs& p);                       // "centerx", "centery", "sizex", "sizey"

TargetScanParamRarelyUsed Vulnerable();             // nobody who is invincible
TargetScanParamRarelyUsed Need(const ScriptArgs& p);  // the same, with the buffs of "buff" and "bufftag"

}  // namespace zarn

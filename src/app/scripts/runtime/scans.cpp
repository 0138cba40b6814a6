/*
 * Turns a Scan into the arguments of the target scanner, and builds the ranges and filters that go
 * into one. The scan functions differ in what they hand back: ScanOne a single actor, ScanAll a
 * reference to a list it doesn't own, ScanBullets a list made for the caller.
 */
#include "app/scripts/runtime/scans.h"

namespace zarn {

Ptr<ActorBase> ScanOne(const Ptr<ActorBase>& scanner, const Scan& scan) {
  TargetScanParamRarelyUsed filter = scan.filter;
  return BattleTargetScanUtil::ScanOnePlayer(scanner, scan.range, scan.local, scan.faction, scan.sort, &filter);
}

const List<Ptr<ActorBase>>& ScanAll(const Ptr<ActorBase>& scanner, const Scan& scan) {
  TargetScanParamRarelyUsed filter = scan.filter;
  return BattleTargetScanUtil::ScanPlayers(scanner, scan.range, scan.local, scan.faction, scan.sort, &filter);
}

List<Ptr<BulletObj>> ScanBullets(const Ptr<ActorBase>& scanner, const Scan& scan) {
  TargetScanParamRarelyUsed filter = scan.filter;
  List<Ptr<BulletObj>> bullets;
  for (const Ptr<ActorBase>& found :
       BattleTargetScanUtil::ScanBullets(scanner, scan.range, scan.local, scan.faction, scan.sort, &filter)) {
    // Entries may be empty or already waiting to be destroyed; neither kind reaches the caller.
    if (found && found->ActiveState != ActorActivity::WaitDestroy) bullets.push_back(found->AsBullet());
  }
  return bullets;
}

BattleTargetScanRange Box(Fp x, Fp y) { return {BattleTargetScanShape::Rect, 0, 0, x, y}; }
BattleTargetScanRange Ellipse(Fp x, Fp y) { return {BattleTargetScanShape::Ellipse, 0, 0, x, y}; }

BattleTargetScanRange CornerBox(const ScriptArgs& p, Corners missing) {
  BattleTargetScanRange range;
  const Fp x1 = p.GetFp("x1", missing.x1), x2 = p.GetFp("x2", missing.x2);
  const Fp y1 = p.GetFp("y1", missing.y1), y2 = p.GetFp("y2", missing.y2);
  // Corners lists both x before both y, while SetMinMax takes x and y in turn. Each missing corner
  // is filled by itself: with {2, -2, 6, 4} and only x1 -3 and x2 3 given, y still runs from 6 to
  // 4 and the box stays empty.
  range.SetMinMax(x1, y1, x2, y2);
  return range;
}

BattleTargetScanRange HalfBox(const ScriptArgs& p) { return Box(p.GetFp("x"), p.GetFp("y")); }

BattleTargetScanRange CentredBox(const ScriptArgs& p) {
  BattleTargetScanRange range;
  range.SetCenterSize2(p.GetFp("centerx"), p.GetFp("centery"), p.GetFp("sizex"), p.GetFp("sizey"));
  return range;
}

TargetScanParamRarelyUsed Vulnerable() {
  TargetScanParamRarelyUsed filter;
  filter.InvincipalMax = 0;
  return filter;
}

TargetScanParamRarelyUsed Need(const ScriptArgs& p) {
  // Starts from Vulnerable, so asking for a buff doesn't let invincible ones in.
  TargetScanParamRarelyUsed filter = Vulnerable();
  filter.ReqBuff = p.GetS("buff");
  filter.ReqBuffTag = p.GetS("bufftag");
  return filter;
}

}  // namespace zarn

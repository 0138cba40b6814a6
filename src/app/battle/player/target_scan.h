#pragma once

#include <limits>
#include <string>

#include "app/battle/values.h"
#include "engine/core/list.h"
#include "math/support/param_set.h"

namespace zarn {

// What few scans ask for. Empty texts ask for nothing.
class TargetScanParamRarelyUsed : public Object {
 public:
  CollisionFilter CollisionCheck = CollisionFilter::None;  // must not stand in between
  ActorTargetAreaCheck TargetAreaCheck = ActorTargetAreaCheck::Origin;
  std::string ReqBuff, NoBuff, ReqBuffTag, NoBuffTag, ReqPlTag, NoPlTag;
  int32_t InvincipalMax = 999;
  bool OnlyCheckHitbox0 = false;

  void SetZero() { *this = {}; }
  void CopyFrom(const TargetScanParamRarelyUsed& other) { *this = other; }
  void MergeFromParamSet(Ptr<ParamSet> param);  // takes what is there
  HIDDEN void MergeFromParamSet(const GamePlay::ParamSetForSerialize& param);
};

class TargetScanParam : public Object {
 public:
  Ptr<ActorBase> Scanner;
  ActorTargetFactionFilter FactionFilter = ActorTargetFactionFilter::enemy;
  ActorTargetSort Sort = ActorTargetSort::Default;
  BattleTargetScanRange ScanRange;  // in the world
  int32_t InvincipalBreak = std::numeric_limits<int32_t>::max();
  TargetScanParamRarelyUsed OtherParams;

  void SetZero();  // all but the range
};

// Who is within reach and may be aimed at.
struct BattleTargetScanUtil {
  static Ptr<ActorBase> ScanOnePlayer(Ptr<ActorBase> scanner, BattleTargetScanRange range, bool local,
                                      ActorTargetFactionFilter faction, ActorTargetSort sort,
                                      Ptr<TargetScanParamRarelyUsed> other = {});
  static List<Ptr<ActorBase>> ScanPlayers(Ptr<ActorBase> scanner, BattleTargetScanRange range, bool local,
                                          ActorTargetFactionFilter faction, ActorTargetSort sort,
                                          Ptr<TargetScanParamRarelyUsed> other = {});
  static Ptr<ActorBase> ScanOneBullet(Ptr<ActorBase> scanner, BattleTargetScanRange range, bool local,
                                      ActorTargetFactionFilter faction, ActorTargetSort sort,
                                      Ptr<TargetScanParamRarelyUsed> other = {});
  static List<Ptr<ActorBase>> ScanBullets(Ptr<ActorBase> scanner, BattleTargetScanRange range, bool local,
                                          ActorTargetFactionFilter faction, ActorTargetSort sort,
                                          Ptr<TargetScanParamRarelyUsed> other = {});
  static Ptr<ActorBase> ScanOneTarget(const TargetScanParam& param, const List<Ptr<ActorBase>>& candidates);
  static List<Ptr<ActorBase>> ScanTargetList(const TargetScanParam& param, const List<Ptr<ActorBase>>& candidates);
  static void TransformScanRangeToGlobal(Ptr<ActorBase> actor, BattleTargetScanRange& range);
};

}  // namespace zarn

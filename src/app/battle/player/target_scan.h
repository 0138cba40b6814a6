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
  static Ptr<TargetScanParam> GetScanParamCached();  // one for all, for who needs it no longer than a call
};

// Who is within reach and may be aimed at. Lists are the battle's and valid until the end of its tick.
struct BattleTargetScanUtil {
  using Actors = List<Ptr<ActorBase>>;

  static Ptr<ActorBase> ScanOnePlayer(Ptr<ActorBase> scanner, BattleTargetScanRange range, bool local,
                                      ActorTargetFactionFilter faction, ActorTargetSort sort,
                                      Ptr<TargetScanParamRarelyUsed> other = {});
  static Actors& ScanPlayers(Ptr<ActorBase> scanner, BattleTargetScanRange range, bool local,
                             ActorTargetFactionFilter faction, ActorTargetSort sort,
                             Ptr<TargetScanParamRarelyUsed> other = {});
  static Ptr<ActorBase> ScanOneBullet(Ptr<ActorBase> scanner, BattleTargetScanRange range, bool local,
                                      ActorTargetFactionFilter faction, ActorTargetSort sort,
                                      Ptr<TargetScanParamRarelyUsed> other = {});
  static Actors& ScanBullets(Ptr<ActorBase> scanner, BattleTargetScanRange range, bool local,
                             ActorTargetFactionFilter faction, ActorTargetSort sort,
                             Ptr<TargetScanParamRarelyUsed> other = {});
  static Ptr<ActorBase> ScanOneTarget(const TargetScanParam& param, const Actors& candidates);
  static Actors& ScanTargetList(const TargetScanParam& param, const Actors& candidates);
  HIDDEN static Ptr<ActorBase> ScanOneTarget(const TargetScanParam& param, const List<Ref<ActorBase>>& candidates);
  HIDDEN static Actors& ScanTargetList(const TargetScanParam& param, const List<Ref<ActorBase>>& candidates);
  static void TransformScanRangeToGlobal(Ptr<ActorBase> actor, BattleTargetScanRange& range);
};

}  // namespace zarn

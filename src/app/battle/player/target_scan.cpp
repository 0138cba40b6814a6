#include "app/battle/player/target_scan.h"

#include "app/battle/not_built.h"

namespace zarn {

void TargetScanParamRarelyUsed::MergeFromParamSet(Ptr<ParamSet>) {
  NOT_BUILT("TargetScanParamRarelyUsed.MergeFromParamSet");
}
void TargetScanParamRarelyUsed::MergeFromParamSet(const GamePlay::ParamSetForSerialize&) {
  NOT_BUILT("TargetScanParamRarelyUsed.MergeFromParamSet");
}
void TargetScanParam::SetZero() { NOT_BUILT("TargetScanParam.SetZero"); }
Ptr<ActorBase> BattleTargetScanUtil::ScanOnePlayer(Ptr<ActorBase>, BattleTargetScanRange, bool,
    ActorTargetFactionFilter, ActorTargetSort, Ptr<TargetScanParamRarelyUsed>) {
  NOT_BUILT("BattleTargetScanUtil.ScanOnePlayer");
  return {};
}
List<Ptr<ActorBase>> BattleTargetScanUtil::ScanPlayers(Ptr<ActorBase>, BattleTargetScanRange, bool,
    ActorTargetFactionFilter, ActorTargetSort, Ptr<TargetScanParamRarelyUsed>) {
  NOT_BUILT("BattleTargetScanUtil.ScanPlayers");
  return {};
}
Ptr<ActorBase> BattleTargetScanUtil::ScanOneBullet(Ptr<ActorBase>, BattleTargetScanRange, bool,
    ActorTargetFactionFilter, ActorTargetSort, Ptr<TargetScanParamRarelyUsed>) {
  NOT_BUILT("BattleTargetScanUtil.ScanOneBullet");
  return {};
}
List<Ptr<ActorBase>> BattleTargetScanUtil::ScanBullets(Ptr<ActorBase>, BattleTargetScanRange, bool,
    ActorTargetFactionFilter, ActorTargetSort, Ptr<TargetScanParamRarelyUsed>) {
  NOT_BUILT("BattleTargetScanUtil.ScanBullets");
  return {};
}
Ptr<ActorBase> BattleTargetScanUtil::ScanOneTarget(const TargetScanParam&, const List<Ptr<ActorBase>>&) {
  NOT_BUILT("BattleTargetScanUtil.ScanOneTarget");
  return {};
}
List<Ptr<ActorBase>> BattleTargetScanUtil::ScanTargetList(const TargetScanParam&, const List<Ptr<ActorBase>>&) {
  NOT_BUILT("BattleTargetScanUtil.ScanTargetList");
  return {};
}
void BattleTargetScanUtil::TransformScanRangeToGlobal(Ptr<ActorBase>, BattleTargetScanRange&) {
  NOT_BUILT("BattleTargetScanUtil.TransformScanRangeToGlobal");
}

}  // namespace zarn

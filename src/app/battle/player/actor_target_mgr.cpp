#include "app/battle/player/actor_target_mgr.h"

#include "app/battle/not_built.h"

namespace zarn {

bool ActorTargetMgr::IsSelectableTarget(Ptr<ActorBase>) const {
  NOT_BUILT("ActorTargetMgr.IsSelectableTarget");
  return {};
}
void ActorTargetMgr::SetTarget(Ptr<ActorBase>) { NOT_BUILT("ActorTargetMgr.SetTarget"); }
void ActorTargetMgr::SetLastHit(Ptr<ActorBase>) { NOT_BUILT("ActorTargetMgr.SetLastHit"); }
Ptr<ActorBase> ActorTargetMgr::GetLastHit() const {
  NOT_BUILT("ActorTargetMgr.GetLastHit");
  return {};
}
Fp ActorTargetMgr::GetLastHitEllaps() const {
  NOT_BUILT("ActorTargetMgr.GetLastHitEllaps");
  return {};
}
void ActorTargetMgr::SetLastAttacker(Ptr<ActorBase>) { NOT_BUILT("ActorTargetMgr.SetLastAttacker"); }
Fp ActorTargetMgr::GetLastBeHitEllaps() const {
  NOT_BUILT("ActorTargetMgr.GetLastBeHitEllaps");
  return {};
}
Ptr<ActorBase> ActorTargetMgr::GetTarget(const std::string&) const {
  NOT_BUILT("ActorTargetMgr.GetTarget");
  return {};
}
void ActorTargetMgr::SetTargetWithKey(const std::string&, Ptr<ActorBase>) {
  NOT_BUILT("ActorTargetMgr.SetTargetWithKey");
}
Ptr<ActorBase> ActorTargetMgr::ScanTarget(Fp, Fp, Fp, Fp, bool, ActorTargetSort, Ptr<TargetScanParamRarelyUsed>) {
  NOT_BUILT("ActorTargetMgr.ScanTarget");
  return {};
}
Ptr<ActorBase> ActorTargetMgr::ScanTarget(BattleTargetScanRange, bool, ActorTargetSort,
    Ptr<TargetScanParamRarelyUsed>) {
  NOT_BUILT("ActorTargetMgr.ScanTarget");
  return {};
}
void ActorTargetMgr::ValidateTarget() { NOT_BUILT("ActorTargetMgr.ValidateTarget"); }
void ActorTargetMgr::ClearAll() { NOT_BUILT("ActorTargetMgr.ClearAll"); }

}  // namespace zarn

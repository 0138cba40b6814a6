#include "app/battle/actor/actor_behit_box_mgr.h"

#include "app/battle/not_built.h"

namespace zarn {

void ActorBehitBoxMgr::Init() { ThrowNotBuilt("ActorBehitBoxMgr.Init"); }
void ActorBehitBoxMgr::RefreshHitBoxs() { NOT_BUILT("ActorBehitBoxMgr.RefreshHitBoxs"); }
void ActorBehitBoxMgr::SetEnableBoxs(bool) { ThrowNotBuilt("ActorBehitBoxMgr.SetEnableBoxs"); }
void ActorBehitBoxMgr::DisableAll() { ThrowNotBuilt("ActorBehitBoxMgr.DisableAll"); }
Ptr<BehitBox> ActorBehitBoxMgr::GetFirstBehitBox() const {
  NOT_BUILT("ActorBehitBoxMgr.GetFirstBehitBox");
  return {};
}
void ActorBehitBoxMgr::AddBehitCollision(Ptr<HitBox>, Ptr<BehitBox>) {
  ThrowNotBuilt("ActorBehitBoxMgr.AddBehitCollision");
}
void ActorBehitBoxMgr::ProcBehitCollisionInFrame(Fp) { ThrowNotBuilt("ActorBehitBoxMgr.ProcBehitCollisionInFrame"); }
void ActorBehitBoxMgr::OnDrawGizmos() { NOT_BUILT("ActorBehitBoxMgr.OnDrawGizmos"); }

bool ActorBehitHistory::CheckCanHit(Ptr<ActorBase>, const std::string&, const std::string&) const {
  NOT_BUILT("ActorBehitHistory.CheckCanHit");
  return {};
}
void ActorBehitHistory::AddBehitIdRec(Ptr<ActorBase>, const std::string&, const std::string&, Fp, int32_t) {
  ThrowNotBuilt("ActorBehitHistory.AddBehitIdRec");
}
void ActorBehitHistory::DoUpdate(Fp) { NOT_BUILT("ActorBehitHistory.DoUpdate"); }
bool ActorBehitHistory::DeleteById(const std::string&) { ThrowNotBuilt("ActorBehitHistory.DeleteById"); }
void ActorBehitHistory::Clear() { NOT_BUILT("ActorBehitHistory.Clear"); }

}  // namespace zarn

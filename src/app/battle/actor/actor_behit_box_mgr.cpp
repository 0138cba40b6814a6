#include "app/battle/actor/actor_behit_box_mgr.h"

#include "app/battle/not_built.h"
#include "math/trace/fsp_debuger.h"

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

bool ActorBehitHistory::CheckCanHit(Ptr<ActorBase> attacker, const std::string& attackerAction,
                                    const std::string& id) const {
  FSP_TRACK(211);
  for (const BehitRecWTime& rec : m_list) {
    const bool isAction = attackerAction.empty() || rec.AttackerAction.empty() || rec.AttackerAction == attackerAction;
    if (rec.Attacker == attacker && rec.Id == id && isAction) return rec.BehitTimes < rec.MaxBehitTimes;
  }
  return true;
}

void ActorBehitHistory::AddBehitIdRec(Ptr<ActorBase> attacker, const std::string& attackerAction,
                                      const std::string& id, Fp time, int32_t maxTimes) {
  FSP_TRACK(209, time, maxTimes);
  for (BehitRecWTime& rec : m_list) {
    if (rec.Id != id || rec.AttackerAction != attackerAction) continue;
    ++rec.BehitTimes;
    return;
  }
  m_list.push_back({attacker, attackerAction, id, time, 1, maxTimes});
}

void ActorBehitHistory::DoUpdate(Fp dt) {
  FSP_TRACK(208, dt);
  for (BehitRecWTime& rec : m_list) {
    if (rec.Time >= Fp::Zero) rec.Time -= dt;
  }
  std::erase_if(m_list, [](const BehitRecWTime& rec) { return rec.Time <= Fp::Zero; });
}

bool ActorBehitHistory::DeleteById(const std::string& id) {
  FSP_TRACK(210);
  return std::erase_if(m_list, [&](const BehitRecWTime& rec) { return rec.Id == id; }) > 0;
}

void ActorBehitHistory::Clear() {
  FSP_TRACK(207);
  m_list.clear();
  HitCountInAction = 0;
}

}  // namespace zarn

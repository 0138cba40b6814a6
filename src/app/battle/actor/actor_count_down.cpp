#include "app/battle/actor/actor_count_down.h"

#include "app/battle/not_built.h"

namespace zarn {

void ActorCountDown::SetCountDown(const std::string&, Fp) { ThrowNotBuilt("ActorCountDown.SetCountDown"); }
void ActorCountDown::SetCountDownWithLastSkill(const std::string&, Fp, Ptr<PlayerObj>, Ptr<PlayerSkill>) {
  ThrowNotBuilt("ActorCountDown.SetCountDownWithLastSkill");
}
Fp ActorCountDown::GetCountDown(const std::string&) const {
  NOT_BUILT("ActorCountDown.GetCountDown");
  return {};
}
void ActorCountDown::DoUpdate(Fp) { NOT_BUILT("ActorCountDown.DoUpdate"); }
void ActorCountDown::Clear() { NOT_BUILT("ActorCountDown.Clear"); }
void ActorCountDown::DebugDump(std::string&) { NOT_BUILT("ActorCountDown.DebugDump"); }

}  // namespace zarn

#include "app/battle/actor/actor_log.h"

#include "app/battle/not_built.h"

namespace zarn {

void ActorLog::Log(const std::string&, const std::string&) { ThrowNotBuilt("ActorLog.Log"); }
void ActorLog::LogMove(const std::string&) { ThrowNotBuilt("ActorLog.LogMove"); }
std::string ActorLog::DumpToString(const List<int32_t>&) const {
  NOT_BUILT("ActorLog.DumpToString");
  return {};
}

}  // namespace zarn

#pragma once

// What the sources of BuffMgr share.
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_config.h"
#include "app/battle/buff/buff_mgr.h"
#include "engine/core/format.h"

namespace zarn {

// From the last buff to the first. Whatever ends with one may take others out of the list.
template <class Ends> void BuffMgr::RemoveWhere(const Ends& ends) {
  for (size_t i = m_BuffList.size(); i-- > 0;) {
    if (i >= m_BuffList.size()) continue;
    const Ref<Buff> buff = m_BuffList[i];
    if (buff->Config && ends(*buff)) removeBuffImpl(buff);
  }
}

// In a line of the log: made only when somebody reads it.
struct HIDDEN NameOf {
  const Ptr<ActorBase>& actor;
  std::string ToString() const { return actor ? actor->ToString() : std::string(); }
};

template <class... A> void BuffMgr::LogFormat(std::string_view pattern, const A&... values) const {
  if (ActorLog* log = ActorLog::Of(Owner)) log->Log("Buff", Format(pattern, values...));
}

}  // namespace zarn

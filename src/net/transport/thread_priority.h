#pragma once

#include <sys/resource.h>
#include <unistd.h>

namespace zarn::NetModule {

// Messages should not wait behind other work. Most systems refuse this to plain users; then it stays as it is.
inline void RaisePriority() { setpriority(PRIO_PROCESS, static_cast<id_t>(gettid()), -5); }

}  // namespace zarn::NetModule

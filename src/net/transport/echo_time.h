#pragma once

#include <cstdint>
#include <string>

#include "engine/core/error.h"
#include "engine/core/task.h"

namespace zarn::NetModule {

ZARN_ERROR(UnknownHostError, IoError);

bool IsAddress(const std::string& host);  // and no name
// How long datagrams take to an echo and back, in ms: the best of three, -1 when none comes back within a second.
Task<int32_t> MeasureEcho(std::string host, uint16_t port);

}  // namespace zarn::NetModule

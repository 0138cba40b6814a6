#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace zarn::NetModule {

// The body of a heartbeat: the sender's time, which the server sends back unchanged.
std::vector<uint8_t> EncodeHeartbeat(int64_t timestamp);
int64_t DecodeHeartbeat(std::span<const uint8_t> body);

}  // namespace zarn::NetModule

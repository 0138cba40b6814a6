#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/marks.h"
#include "net/transport/socket.h"

namespace zarn {

// All that a friend needs to find a room, short enough to be read out: "K7MQ-42XA-…".
struct JoinCode {
  static constexpr uint64_t keys = uint64_t{1} << 34;

  HIDDEN NetModule::EndPoint relay;
  uint64_t key = 0;  // of the room, below `keys`

  // Another program may have taken the port while the host's was closed. Then the room is behind one of the next.
  HIDDEN std::vector<NetModule::EndPoint> Places() const;
  std::string ToText() const;
  // However it was typed. Nothing when a sign is wrong, or two have changed places.
  static std::optional<JoinCode> FromText(std::string_view text);
};

}  // namespace zarn

#pragma once

#include <cstdint>
#include <string>

#include "engine/core/pointers.h"
#include "framework/time/clocks.h"

namespace zarn::Moxa::Network {

// Who the player is to a service. All requests to the service share it, so a renewed token reaches them.
class Identity : public Object {
 public:
  std::string AccountId, AccessToken;
  int64_t TokenExpire = 0;  // UTC seconds; 0: never, as far as is known
  std::string OAuthProvider, OAuthUserId;

  PROPERTY bool IsTokenValid() const { return !AccessToken.empty(); }
  bool IsTokenExpireInTime(int64_t seconds) const { return TokenExpire >= 1 && TokenExpire - GameTime::utc() <= seconds; }
};

// Where a service is found; whoever loads the list of services writes it.
class ServiceInfo : public Object {
 public:
  std::string Name, Url;
  Ref<Network::Identity> Identity;
};

}  // namespace zarn::Moxa::Network

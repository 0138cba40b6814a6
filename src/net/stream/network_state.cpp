/*
 * Asks the system's list of interfaces whether one besides loopback is up and has an IPv4 or IPv6
 * address.
 */
#include "net/stream/network_state.h"

#include <ifaddrs.h>
#include <net/if.h>
#include <netinet/in.h>

#include <memory>

#include "net/rest/url.h"

namespace zarn::Moxa::Network {

bool HasNetwork() {
  ifaddrs* first = nullptr;
  if (getifaddrs(&first) != 0) return true;  // as far as is known
  const std::unique_ptr<ifaddrs, void (*)(ifaddrs*)> all(first, &freeifaddrs);
  for (const ifaddrs* card = first; card != nullptr; card = card->ifa_next) {
    const bool isUp = (card->ifa_flags & IFF_UP) != 0 && (card->ifa_flags & IFF_LOOPBACK) == 0;
    // An entry may come without an address, and then counts as neither family.
    const int family = card->ifa_addr != nullptr ? card->ifa_addr->sa_family : AF_UNSPEC;
    if (isUp && (family == AF_INET || family == AF_INET6)) return true;
  }
  return false;
}

// Goes through the replaceable hasNetwork, not HasNetwork directly.
bool IsReachable(const std::string& host) { return IsThisMachine(host) || hasNetwork(); }

}  // namespace zarn::Moxa::Network

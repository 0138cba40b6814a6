#pragma once

#include <functional>
#include <string>
#include <vector>

namespace orvane::zarn::world {
class EnterFightNotify;
}

// What the accounts need of the system that the game runs on, and of the rooms above.
namespace zarn {

struct AccountHooks {
  // Calls a static method of the system's own code, where the programs of stores are found. A phone's build fills it.
  std::function<std::string(const std::string& className, const std::string& method,
                            const std::vector<std::string>& arguments)>
      callPlatform;
  // The player is to enter a fight. The last argument is a server's TCP address, empty for those of the services. Online
  // play fills it.
  std::function<void(const ::orvane::zarn::world::EnterFightNotify& notice, const std::string& tcpAddr)> enterFight;
};
inline AccountHooks accountHooks;

}  // namespace zarn

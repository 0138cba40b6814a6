#pragma once

#include <functional>
#include <string>
#include <vector>

// What the accounts need of the system that the game runs on.
namespace zarn {

struct AccountHooks {
  // Calls a static method of the system's own code, where the programs of stores are found. A phone's build fills it.
  std::function<std::string(const std::string& className, const std::string& method,
                            const std::vector<std::string>& arguments)>
      callPlatform;
};
inline AccountHooks accountHooks;

}  // namespace zarn

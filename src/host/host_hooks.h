#pragma once

#include <cstdint>
#include <functional>
#include <string>

// What scripts and settings need of the application above them. Unfilled, these do nothing.
namespace zarn {

struct HostHooks {
  // A component named like this got a script object, or let go of one that was made at the given time.
  std::function<void(const std::string& name, bool isNew, int64_t creationTime)> countScriptObject;
  std::function<float()> battleCameraAspect;       // negative without a battle camera
};
inline HostHooks hostHooks;

}  // namespace zarn

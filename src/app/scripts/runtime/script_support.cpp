/*
 * Looks up components by query, and lets a task wait for a condition that is checked at intervals
 * until a timeout.
 */
#include "app/scripts/runtime/script_support.h"

#include <chrono>

#include "engine/core/wait.h"
#include "host/utility/trans_query.h"

namespace zarn {
namespace {

// Everything comes by value, because the coroutine goes on after its caller's arguments are gone.
Task<> Poll(Delegate<bool()> condition, bool wanted, int32_t frequency, int32_t timeout) {
  using Clock = std::chrono::steady_clock;
  const auto end = Clock::now() + std::chrono::milliseconds(timeout);
  while (condition() != wanted) {
    // The condition is asked first, so a timeout of 0 still allows one check; a negative one waits
    // without limit. With a frequency of 60 and a timeout of 100 the error comes at about 120.
    if (timeout >= 0 && Clock::now() >= end) throw InvalidOperationError("The operation has timed out.");
    co_await WaitRealSeconds(frequency / 1000.0);
  }
}

}  // namespace

Ptr<Component> TransUtil::Query(Ptr<Transform> root, const std::string& query, const Type* type) {
  const Ptr<Component> found = TransQuery::Query(root, query, type);
  return found && (type == nullptr || TypeOf(*found)->Is(*type)) ? found : nullptr;
}

Task<> AsyncUtils::WaitWhile(Delegate<bool()> condition, int32_t frequency, int32_t timeout) {
  return Poll(std::move(condition), false, frequency, timeout);
}
Task<> AsyncUtils::WaitUntil(Delegate<bool()> condition, int32_t frequency, int32_t timeout) {
  return Poll(std::move(condition), true, frequency, timeout);
}

}  // namespace zarn

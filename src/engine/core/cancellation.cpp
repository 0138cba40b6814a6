/*
 * Runs cancellation over state shared by a source and its tokens: Cancel sets the flag, then
 * drains the callbacks.
 */
#include "engine/core/cancellation.h"

#include <utility>

#include "engine/core/error.h"

namespace zarn {

bool IsCancellation(const std::exception_ptr& error) {
  if (!error) return false;
  try {
    std::rethrow_exception(error);
  } catch (const CancelledError&) {
    return true;
  } catch (...) {
    return false;
  }
}

void CancellationToken::ThrowIfCancelled() const {
  if (IsCancelled()) throw CancelledError();
}

uint64_t CancellationToken::OnCancel(std::function<void()> callback) const {
  if (!state) return 0;
  // Counting up first makes 1 the smallest id, so 0 stays free for "not registered".
  state->callbacks.emplace(++state->lastId, std::move(callback));
  return state->lastId;
}

void CancellationToken::Forget(uint64_t callback) const {
  if (state) state->callbacks.erase(callback);
}

void CancellationSource::Cancel() {
  const auto keep = state;  // a callback may drop the source
  // Only the first Cancel gets past this.
  if (keep->isCancelled.exchange(true)) return;
  while (!keep->callbacks.empty()) {
    // Removed before it runs, so a callback may forget or add others while the loop goes on.
    const auto callback = std::move(keep->callbacks.begin()->second);
    keep->callbacks.erase(keep->callbacks.begin());
    callback();
  }
}

}  // namespace zarn

#include "engine/core/cancellation.h"

#include <utility>

#include "engine/core/error.h"

namespace zarn {

void CancellationToken::ThrowIfCancelled() const {
  if (IsCancelled()) throw CancelledError();
}

uint64_t CancellationToken::OnCancel(std::function<void()> callback) const {
  if (!state) return 0;
  state->callbacks.emplace(++state->lastId, std::move(callback));
  return state->lastId;
}

void CancellationToken::Forget(uint64_t callback) const {
  if (state) state->callbacks.erase(callback);
}

void CancellationSource::Cancel() {
  const auto keep = state;  // a callback may drop the source
  if (std::exchange(keep->isCancelled, true)) return;
  while (!keep->callbacks.empty()) {
    const auto callback = std::move(keep->callbacks.begin()->second);
    keep->callbacks.erase(keep->callbacks.begin());
    callback();
  }
}

}  // namespace zarn

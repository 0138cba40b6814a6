#pragma once

#include <atomic>
#include <cstdint>
#include <exception>
#include <functional>
#include <map>
#include <memory>

namespace zarn {

// Whether it is the error that a cancelled wait throws.
bool IsCancellation(const std::exception_ptr& error);

// Tells work that nobody wants its result any more. Waits that were given a cancelled token end with
// CancelledError. A default one is never cancelled. Worker threads may ask whether it is, nothing else.
class CancellationToken {
 public:
  CancellationToken() = default;

  bool IsCancelled() const { return state && state->isCancelled; }
  void ThrowIfCancelled() const;

  // Calls `callback` inside `Cancel`, unless it is forgotten before. 0 when the token can't be cancelled.
  uint64_t OnCancel(std::function<void()> callback) const;
  void Forget(uint64_t callback) const;

 private:
  friend class CancellationSource;
  struct State {
    std::atomic<bool> isCancelled = false;
    uint64_t lastId = 0;
    std::map<uint64_t, std::function<void()>> callbacks;
  };
  explicit CancellationToken(std::shared_ptr<State> state) : state(std::move(state)) {}

  std::shared_ptr<State> state;
};

class CancellationSource {
 public:
  CancellationToken Token() const { return CancellationToken(state); }
  bool IsCancelled() const { return state->isCancelled; }
  void Cancel();

 private:
  std::shared_ptr<CancellationToken::State> state = std::make_shared<CancellationToken::State>();
};

}  // namespace zarn

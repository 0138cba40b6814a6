#pragma once

#include <chrono>
#include <condition_variable>
#include <cstdint>
#include <deque>
#include <mutex>
#include <string>

#include "engine/core/error.h"
#include "net/transport/game_net_pack.h"
#include "net/transport/log_helper.h"

namespace zarn::NetModule {

// What a wait in a queue throws after `Interrupt`.
ZARN_ERROR(ThreadInterruptedError, Error);

// A first-in first-out queue between threads, bounded by the sum of what its entries call their size. One that is larger
// by itself fits when it is alone. Once disposed, every use throws.
template <class T = GameNetPack> class NetQueue {
 public:
  NetQueue(int32_t maxSize, std::string name) : maxSize(maxSize), name(std::move(name)) {}

  bool TryPush(T entry) {
    std::lock_guard lock(mutex);
    RequireUsable();
    return PushLocked(entry);
  }
  void Push(T entry) {  // waits until it fits
    std::unique_lock lock(mutex);
    for (RequireUsable(); !PushLocked(entry); RequireUsable()) Wait(lock);
  }
  bool TryPop(T& entry) {
    std::lock_guard lock(mutex);
    RequireUsable();
    return PopLocked(entry);
  }
  T Pop() {  // waits until there is one
    T entry;
    std::unique_lock lock(mutex);
    for (RequireUsable(); !PopLocked(entry); RequireUsable()) Wait(lock);
    return entry;
  }
  // Returns early when there is an entry, or when the queue was interrupted.
  void WaitForEntry(std::chrono::microseconds longest) {
    std::unique_lock lock(mutex);
    changed.wait_for(lock, longest, [this] { return !entries.empty() || interrupted || disposed; });
  }

  int32_t MaxSize() const { return maxSize; }
  int32_t ByteSize() const {
    std::lock_guard lock(mutex);
    RequireUsable();
    return size;
  }
  void Interrupt() {
    std::lock_guard lock(mutex);
    interrupted = true;
    changed.notify_all();
  }
  void Dispose() {
    std::lock_guard lock(mutex);
    disposed = true;
    entries.clear();
    changed.notify_all();
  }

 private:
  void RequireUsable() const {
    if (disposed) throw DisposedError("NetQueue");
  }

  bool PushLocked(T& entry) {
    const int32_t added = entry.GetByteSize();
    if (size + added > maxSize && !entries.empty()) {
      if (name == "recv") {
        Log::LogHelper::WarnF("recv queue, after size:{0}, over max size:{1}, _size:{2}, nodeSize:{3}", size + added,
                              maxSize, size, added);
      }
      return false;
    }
    entries.push_back(std::move(entry));
    size += added;
    changed.notify_all();
    return true;
  }

  bool PopLocked(T& entry) {
    if (entries.empty()) return false;
    entry = std::move(entries.front());
    entries.pop_front();
    size -= entry.GetByteSize();
    changed.notify_all();
    return true;
  }

  // An interruption also counts for whoever comes to wait only afterwards.
  void Wait(std::unique_lock<std::mutex>& lock) {
    if (!interrupted) changed.wait(lock);
    if (interrupted) throw ThreadInterruptedError("The queue was interrupted.");
  }

  mutable std::mutex mutex;
  std::condition_variable changed;
  std::deque<T> entries;
  int32_t size = 0;
  const int32_t maxSize;
  const std::string name;
  bool interrupted = false;
  bool disposed = false;
};

}  // namespace zarn::NetModule

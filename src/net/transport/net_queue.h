#pragma once

#include <condition_variable>
#include <cstdint>
#include <deque>
#include <mutex>
#include <string>

#include "engine/core/error.h"
#include "net/transport/game_net_pack.h"

namespace zarn::NetModule {

// What a wait in a queue throws after `Interrupt`.
ZARN_ERROR(ThreadInterruptedError, Error);

// A first-in first-out queue between two threads, bounded in bytes. Once disposed, every use throws.
class NetQueue {
 public:
  NetQueue(int32_t maxSize, std::string name) : maxSize(maxSize), name(std::move(name)) {}

  bool TryPush(GameNetPack pack);
  void Push(GameNetPack pack);  // waits until the message fits
  bool TryPop(GameNetPack& pack);
  GameNetPack Pop();            // waits until there is one
  int32_t ByteSize() const;
  void Interrupt();
  void Dispose();

 private:
  void RequireUsable() const;
  bool PushLocked(GameNetPack& pack);
  bool PopLocked(GameNetPack& pack);
  void Wait(std::unique_lock<std::mutex>& lock);

  mutable std::mutex mutex;
  std::condition_variable changed;
  std::deque<GameNetPack> packs;
  int32_t size = 0;
  const int32_t maxSize;
  const std::string name;
  bool interrupted = false;
  bool disposed = false;
};

}  // namespace zarn::NetModule

/*
 * Passes packs between threads under one mutex, with a limit on the sum of their sizes. Push and
 * Pop retry the locked helpers after each wake-up, while TryPush and TryPop ask once.
 */
#include "net/transport/net_queue.h"

#include "net/transport/log_helper.h"

namespace zarn::NetModule {

void NetQueue::RequireUsable() const {
  if (disposed) throw DisposedError("NetQueue");
}

// The pack is moved from only on success, so Push can offer the same one again after waiting.
bool NetQueue::PushLocked(GameNetPack& pack) {
  const int32_t added = pack.GetByteSize();
  if (size + added > maxSize) {
    if (name == "recv") {
      Log::LogHelper::WarnF("recv queue, after size:{0}, over max size:{1}, _size:{2}, nodeSize:{3}", size + added,
                            maxSize, size, added);
    }
    return false;
  }
  packs.push_back(std::move(pack));
  size += added;
  changed.notify_all();
  return true;
}

bool NetQueue::PopLocked(GameNetPack& pack) {
  if (packs.empty()) return false;
  pack = std::move(packs.front());
  packs.pop_front();
  size -= pack.GetByteSize();
  // Pushers and poppers wait on the same condition, so waking just one might pick the wrong kind.
  changed.notify_all();
  return true;
}

// An interruption also counts for whoever comes to wait only afterwards.
void NetQueue::Wait(std::unique_lock<std::mutex>& lock) {
  if (!interrupted) changed.wait(lock);
  if (interrupted) throw ThreadInterruptedError("The queue was interrupted.");
}

bool NetQueue::TryPush(GameNetPack pack) {
  std::lock_guard lock(mutex);
  RequireUsable();
  return PushLocked(pack);
}

void NetQueue::Push(GameNetPack pack) {
  std::unique_lock lock(mutex);
  // The check runs again after each wait, so Dispose makes a waiting thread throw.
  for (RequireUsable(); !PushLocked(pack); RequireUsable()) Wait(lock);
}

bool NetQueue::TryPop(GameNetPack& pack) {
  std::lock_guard lock(mutex);
  RequireUsable();
  return PopLocked(pack);
}

GameNetPack NetQueue::Pop() {
  GameNetPack pack;
  std::unique_lock lock(mutex);
  for (RequireUsable(); !PopLocked(pack); RequireUsable()) Wait(lock);
  return pack;
}

int32_t NetQueue::ByteSize() const {
  std::lock_guard lock(mutex);
  RequireUsable();
  return size;
}

void NetQueue::Interrupt() {
  std::lock_guard lock(mutex);
  // Stays set: later calls still work as long as they needn't wait.
  interrupted = true;
  changed.notify_all();
}

void NetQueue::Dispose() {
  std::lock_guard lock(mutex);
  disposed = true;
  packs.clear();
  changed.notify_all();
}

}  // namespace zarn::NetModule

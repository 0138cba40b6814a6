/*
 * Runs libcurl's multi interface on a thread of its own or on the owner's. Add and Remove queue
 * orders; Pass takes them, lets libcurl work and moves finished transfers to ended, from where
 * TakeEnded hands them out. Two locks split the work: the thread and Help hold turn around a pass,
 * while mutex guards the queues for short moments. Where both are needed, turn is taken first.
 */
#include "net/rest/curl/curl_pump.h"

#include <utility>

#include "engine/core/error.h"
#include "engine/core/workers.h"

namespace zarn::CurlBind {

namespace {

using Clock = std::chrono::steady_clock;

constexpr std::chrono::milliseconds shortFrame(1);   // nobody waits between such frames
constexpr std::chrono::milliseconds ownersTurn(10);  // how long the thread stays away after one
constexpr int32_t usualFrame = 16;  // ms; a game that runs ahead of the clock would give up before anybody can answer

}  // namespace

CurlPump::CurlPump() : multi(curl_multi_init()), share(curl_share_init()) {
  if (multi == nullptr || share == nullptr) throw Error("libcurl gives no handle");
  curl_multi_setopt(multi, CURLMOPT_PIPELINING, CURLPIPE_MULTIPLEX);
  curl_multi_setopt(multi, CURLMOPT_MAXCONNECTS, 32L);  // else it keeps fewer when there is a lull
  // Without locks, since one thread at a time uses it.
  curl_share_setopt(share, CURLSHOPT_SHARE, CURL_LOCK_DATA_SSL_SESSION);
}

CurlPump::~CurlPump() {
  {
    // Set under the mutex, so the thread can't check isEnding and then fall asleep just after the
    // notification.
    std::lock_guard lock(mutex);
    isEnding = true;
  }
  wake.notify_all();
  // The thread may instead be inside curl_multi_poll, which a condition variable can't wake.
  curl_multi_wakeup(multi);
  if (thread.joinable()) thread.join();
  while (!running.empty()) Drop(running.begin()->first);
  orders.clear();
  ended.clear();
  for (CURL* handle : spareHandles) curl_easy_cleanup(handle);
  curl_multi_cleanup(multi);
  // The share goes last, since libcurl won't free one that handles still use.
  curl_share_cleanup(share);
}

void CurlPump::Start(int32_t busyInterval, int32_t idleInterval) {
  if (!thread.joinable()) thread = std::thread([=, this] { Run(busyInterval, idleInterval); });
}

void CurlPump::SetPaused(bool paused) {
  {
    std::lock_guard lock(mutex);
    isPaused = paused;
  }
  wake.notify_all();
}

void CurlPump::Run(int32_t busyInterval, int32_t idleInterval) {
  std::unique_lock lock(mutex);
  while (!isEnding) {
    if (isPaused) {
      wake.wait(lock);
    } else if (isHelped.exchange(false)) {
      wake.wait_for(lock, ownersTurn);
    } else if (!isBusy && orders.empty()) {
      isWaiting = true;
      wake.wait_for(lock, std::chrono::milliseconds(idleInterval));
    } else {
      // Pass locks the mutex itself, which isn't recursive, so it must be free here.
      lock.unlock();
      {
        const std::lock_guard ours(turn);
        Pass(busyInterval);
      }
      lock.lock();
    }
  }
}

void CurlPump::Help() {
  const Clock::time_point now = Clock::now();
  const bool isShort = now - std::exchange(lastFrame, now) < shortFrame;
  if ((Workers::areUsed && !isShort) || !thread.joinable()) return;
  isHelped = true;
  // If the thread is in a pass, the owner skips its own and doesn't wait.
  const std::unique_lock lock(turn, std::try_to_lock);
  if (lock && !isPaused) Pass(Workers::areUsed || !isBusy ? 0 : usualFrame);
}

void CurlPump::Give(Order order) {
  bool mustWake;
  {
    std::lock_guard lock(mutex);
    orders.push_back(std::move(order));
    // One wake is enough for a batch: of three orders given in a row, the second and third find
    // isWaiting false, unless the thread has begun to wait again.
    mustWake = std::exchange(isWaiting, false);
  }
  if (!mustWake) return;
  wake.notify_all();
  curl_multi_wakeup(multi);
}

void CurlPump::Add(uint64_t id, CurlOrder order, std::shared_ptr<CurlCounts> counts) {
  if (spareHandles.empty()) spareHandles.push_back(curl_easy_init());
  auto transfer = std::make_unique<CurlTransfer>(id, std::move(order), std::move(counts), spareHandles.back());
  spareHandles.pop_back();
  transfer->Prepare();
  Give({.added = std::move(transfer)});
}
void CurlPump::Remove(uint64_t id) { Give({.added = nullptr, .removed = id}); }

std::vector<std::unique_ptr<CurlTransfer>> CurlPump::TakeEnded() {
  // The plain read comes first, so a frame in which nothing ended doesn't write to the shared
  // cache line.
  if (!hasEnded || !hasEnded.exchange(false)) return {};
  std::vector<std::unique_ptr<CurlTransfer>> taken;
  {
    std::lock_guard lock(mutex);
    taken.swap(ended);
  }
  for (const auto& transfer : taken) spareHandles.push_back(transfer->TakeHandle());
  return taken;
}

int32_t CurlPump::Pass(int32_t patience) {
  if (patience > 0) {
    std::lock_guard lock(mutex);
    // Checked under the mutex: an order given after this sees isWaiting and wakes the poll, even
    // if that hasn't begun yet.
    isWaiting = orders.empty();
    if (!isWaiting) patience = 0;
  }
  if (patience > 0) curl_multi_poll(multi, nullptr, 0, patience, nullptr);
  TakeOrders();
  int active = 0, left = 0;
  if (!running.empty()) curl_multi_perform(multi, &active);
  while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
    if (message->msg == CURLMSG_DONE) EndAttempt(message->easy_handle, message->data.result);
  }
  std::lock_guard lock(mutex);
  isBusy = !running.empty() || !orders.empty();
  return static_cast<int32_t>(running.size());
}

void CurlPump::TakeOrders() {
  std::vector<Order> taken;
  {
    std::lock_guard lock(mutex);
    taken.swap(orders);
    isBusy = isBusy || !taken.empty();
  }
  for (Order& order : taken) {
    if (order.added) {
      CurlTransfer& transfer = *order.added;
      running[transfer.id] = std::move(order.added);
      Begin(transfer);
    } else {
      Drop(order.removed);
    }
  }
}

void CurlPump::Begin(CurlTransfer& transfer) {
  curl_easy_setopt(transfer.Handle(), CURLOPT_SHARE, share);
  curl_multi_add_handle(multi, transfer.Handle());
}

void CurlPump::TakeOff(CurlTransfer& transfer) {
  curl_multi_remove_handle(multi, transfer.Handle());
  curl_easy_setopt(transfer.Handle(), CURLOPT_SHARE, nullptr);
}

void CurlPump::Drop(uint64_t id) {
  const auto found = running.find(id);
  // The transfer may have ended before the order to remove it was taken. Then it isn't in running,
  // and CurlMulti skips it on delivery.
  if (found == running.end()) return;
  TakeOff(*found->second);
  running.erase(found);
}

void CurlPump::EndAttempt(CURL* handle, CURLcode result) {
  CurlTransfer* transfer = nullptr;
  curl_easy_getinfo(handle, CURLINFO_PRIVATE, &transfer);
  const bool isAgain = transfer->EndAttempt(result);
  TakeOff(*transfer);
  if (isAgain) {
    // A retry keeps its entry in running and its handle; reset clears the options, so Prepare has
    // to set them again before Begin.
    curl_easy_reset(handle);
    transfer->Prepare();
    Begin(*transfer);
    return;
  }
  auto found = running.extract(transfer->id);
  {
    std::lock_guard lock(mutex);
    ended.push_back(std::move(found.mapped()));
  }
  // Set after the push: the other way round, TakeEnded could clear the flag, find nothing, and
  // leave the transfer lying until another one ends.
  hasEnded = true;
}

}  // namespace zarn::CurlBind

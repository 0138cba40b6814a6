#include "net/rest/curl/curl_pump.h"

#include <utility>

#include "engine/core/error.h"

namespace zarn::CurlBind {

CurlPump::CurlPump() : multi(curl_multi_init()), share(curl_share_init()) {
  if (multi == nullptr || share == nullptr) throw Error("libcurl gives no handle");
  curl_multi_setopt(multi, CURLMOPT_PIPELINING, CURLPIPE_MULTIPLEX);
  // Without locks, since one thread at a time uses it.
  curl_share_setopt(share, CURLSHOPT_SHARE, CURL_LOCK_DATA_SSL_SESSION);
}

CurlPump::~CurlPump() {
  {
    std::lock_guard lock(mutex);
    isEnding = true;
  }
  wake.notify_all();
  curl_multi_wakeup(multi);
  if (thread.joinable()) thread.join();
  while (!running.empty()) Drop(running.begin()->first);
  orders.clear();
  curl_multi_cleanup(multi);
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
  for (;;) {
    {
      std::unique_lock lock(mutex);
      wake.wait(lock, [this] { return !isPaused || isEnding; });
      if (isEnding) return;
    }
    const bool isBusy = Pass() > 0;
    curl_multi_poll(multi, nullptr, 0, isBusy ? busyInterval : idleInterval, nullptr);
  }
}

void CurlPump::Give(Order order) {
  bool isFirst;
  {
    std::lock_guard lock(mutex);
    isFirst = orders.empty();
    orders.push_back(std::move(order));
  }
  if (isFirst) curl_multi_wakeup(multi);
}
void CurlPump::Add(std::unique_ptr<CurlTransfer> transfer) { Give({.added = std::move(transfer)}); }
void CurlPump::Remove(uint64_t id) { Give({.added = nullptr, .removed = id}); }

std::vector<CurlPump::Outcome> CurlPump::TakeOutcomes() {
  std::lock_guard lock(mutex);
  return std::exchange(outcomes, {});
}

int32_t CurlPump::Pass() {
  TakeOrders();
  if (running.empty()) return 0;
  int active = 0, left = 0;
  curl_multi_perform(multi, &active);
  while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
    if (message->msg == CURLMSG_DONE) EndAttempt(message->easy_handle, message->data.result);
  }
  return static_cast<int32_t>(running.size());
}

void CurlPump::TakeOrders() {
  std::vector<Order> taken;
  {
    std::lock_guard lock(mutex);
    taken.swap(orders);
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
  transfer.Prepare(share);
  curl_easy_setopt(transfer.Handle(), CURLOPT_PRIVATE, &transfer);
  curl_multi_add_handle(multi, transfer.Handle());
}

void CurlPump::Drop(uint64_t id) {
  const auto found = running.find(id);
  if (found == running.end()) return;
  curl_multi_remove_handle(multi, found->second->Handle());
  running.erase(found);
}

void CurlPump::EndAttempt(CURL* handle, CURLcode result) {
  CurlTransfer* transfer = nullptr;
  curl_easy_getinfo(handle, CURLINFO_PRIVATE, &transfer);
  const bool isAgain = transfer->EndAttempt(result);
  curl_multi_remove_handle(multi, handle);
  if (isAgain) {
    Begin(*transfer);
    return;
  }
  Outcome outcome{transfer->id, std::move(transfer->reply)};
  running.erase(outcome.id);
  std::lock_guard lock(mutex);
  outcomes.push_back(std::move(outcome));
}

}  // namespace zarn::CurlBind

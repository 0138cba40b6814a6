#pragma once

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <cstdint>
#include <memory>
#include <mutex>
#include <thread>
#include <unordered_map>
#include <vector>

#include "net/rest/curl/curl_transfer.h"

namespace zarn::CurlBind {

// Drives the transfers of one multi handle. Its owner hands orders in and takes those that have ended out; only whoever
// runs `Pass`, its own thread or the owner, ever touches libcurl.
class CurlPump {
 public:
  CurlPump();
  ~CurlPump();  // ends the thread and drops what still runs
  CurlPump(const CurlPump&) = delete;

  void Start(int32_t busyInterval, int32_t idleInterval);  // a thread of its own
  void SetPaused(bool paused);
  // Once in each frame. While frames follow each other without a pause, as in tests, the owner hardly leaves the
  // thread a processor on a busy machine, so it does the work itself; and without workers it waits for it.
  void Help();
  // Does what there is to do, or waits so many ms for it. Returns how many transfers still run.
  int32_t Pass(int32_t patience);

  void Add(uint64_t id, CurlOrder order, std::shared_ptr<CurlCounts> counts);
  void Remove(uint64_t id);
  std::vector<std::unique_ptr<CurlTransfer>> TakeEnded();

 private:
  // Adds a transfer, or removes the one of that id.
  struct Order {
    std::unique_ptr<CurlTransfer> added;
    uint64_t removed = 0;
  };

  void Run(int32_t busyInterval, int32_t idleInterval);
  void Give(Order order);
  void TakeOrders();
  void Begin(CurlTransfer& transfer);
  void TakeOff(CurlTransfer& transfer);
  void Drop(uint64_t id);
  void EndAttempt(CURL* handle, CURLcode result);

  CURLM* const multi;
  CURLSH* const share;  // lets the transfers continue each other's TLS sessions
  std::unordered_map<uint64_t, std::unique_ptr<CurlTransfer>> running;
  std::vector<CURL*> spareHandles;  // the owner's; making one takes long beside a small transfer

  std::mutex turn;  // of whoever runs a pass
  std::chrono::steady_clock::time_point lastFrame;
  std::atomic<bool> isHelped = false;

  std::mutex mutex;
  std::condition_variable wake;
  std::vector<Order> orders;
  std::vector<std::unique_ptr<CurlTransfer>> ended;
  std::atomic<bool> isPaused = false;
  bool isEnding = false;
  std::atomic<bool> isBusy = false;  // transfers run
  bool isWaiting = false;  // the thread may sleep, and must be woken for an order
  std::thread thread;

  // Asked in every frame, so it has no lock, and a cache line of its own.
  alignas(64) std::atomic<bool> hasEnded = false;
};

}  // namespace zarn::CurlBind

/*
 * Holds the running transfers on the main side and exchanges them with the pump by id. AddEasy
 * stores a reference and gives the pump an order; Deliver, hooked into the start of each frame,
 * collects the ended ones, fills in their replies and calls back. After Abort the pump is null:
 * AddEasy then throws, while Start, Pause, Perform and Deliver do nothing.
 */
#include "net/rest/curl/curl_multi.h"

#include "engine/core/error.h"
#include "engine/core/log.h"
#include "net/rest/curl/curl_easy.h"
#include "net/rest/curl/curl_log.h"
#include "net/rest/curl/curl_pump.h"

namespace zarn::CurlBind {

void CurlMulti::Initialize() {
  static const CURLcode result = curl_global_init(CURL_GLOBAL_ALL);
  if (result != CURLE_OK) throw Error("libcurl can't start");
}

CurlMulti::CurlMulti() {
  Initialize();
  pump = std::make_unique<CurlPump>();
  delivery = MainLoop::AddHook(FramePhase::Input, 0, [this] { Deliver(); });
}

CurlMulti::~CurlMulti() = default;

void CurlMulti::Start(int32_t busyInterval, int32_t idleInterval) {
  if (pump) pump->Start(busyInterval, idleInterval);
}
void CurlMulti::Pause(bool paused) {
  if (pump) pump->SetPaused(paused);
}
int32_t CurlMulti::Perform() { return pump ? pump->Pass(0) : 0; }

void CurlMulti::AddEasy(CurlEasy& easy) {
  if (!pump) throw DisposedError("These transfers have ended.");
  static uint64_t lastId = 0;
  // Ids start at 1 and are never reused, so an order to remove an old transfer can't hit a newer
  // one.
  easy.id = ++lastId;
  pump->Add(easy.id, easy.MakeOrder(), easy.counts);
  workingEasies.emplace(easy.id, Ref(&easy));
}

void CurlMulti::RemoveEasy(CurlEasy& easy) {
  if (pump) pump->Remove(easy.id);
  workingEasies.erase(easy.id);
}

void CurlMulti::Abort() {
  // Each Abort erases from workingEasies through RemoveEasy, so the loop runs over a copy.
  for (const auto& [id, easy] : std::map(workingEasies)) easy->Abort();
  pump = nullptr;
}

// Whoever is told may abort transfers, begin others, or drop all of this.
void CurlMulti::Deliver() {
  if (!pump) return;
  // Help may run a pass right here, and what ends in it is then delivered in the same frame.
  pump->Help();
  if (workingEasies.empty()) return;
  const Ref<CurlMulti> self(this);
  for (const auto& transfer : pump->TakeEnded()) {
    const auto found = workingEasies.find(transfer->id);
    if (found == workingEasies.end()) continue;  // aborted meanwhile
    const Ref<CurlEasy> easy = found->second;
    workingEasies.erase(found);
    const int32_t result = transfer->reply.result;
    easy->TakeReply(std::move(transfer->reply));
    easy->Complete(result);
  }
  // Callbacks may add or remove transfers, which would upset a loop over the map, so they are
  // gathered first.
  std::vector<Ref<CurlEasy>> watched;
  for (const auto& [id, easy] : workingEasies) {
    if (easy->progressCallback) watched.push_back(easy);
  }
  for (const Ref<CurlEasy>& easy : watched) {
    try {
      easy->TellProgress();
    } catch (...) {
      CurlLog::LogError("Unexpected exception: " + DescribeCurrentError());
    }
  }
}

}  // namespace zarn::CurlBind

/*
 * Ties requests and downloads to the component that started them. HoldRequest registers an
 * AutoReleaseHttp with the component and makes it the request's holder, through which the running
 * transfer is attached and detached. Release aborts a transfer that is still attached. Downloads
 * use RemoteFetcher components instead, which are reused once idle.
 */
#include "net/rest/http_handles.h"

#include "engine/core/hash.h"
#include "engine/scene/game_object.h"

namespace zarn::Moxa::Network {

// The member is emptied before Abort, so a second call finds nothing to end.
void AutoReleaseHttp::Release(Core::DelegatedBehaviour&) {
  if (const Ref<CurlBind::CurlEasy> running = std::exchange(curl, nullptr)) running->Abort();
}

int32_t AutoReleaseHttp::GetHashCodeEx() const {
  return static_cast<int32_t>(MixHash(reinterpret_cast<size_t>(this)));  // never leaves this run
}

void AutoReleaseHttp::DetachRequest(Ref<CurlBind::CurlEasy> easy) {
  if (curl && curl != easy) return;  // the request was sent again meanwhile
  // Unregistering may drop the last other reference to this object, which must last until the call
  // returns.
  const Ref<AutoReleaseHttp> self(this);
  curl = nullptr;
  if (bev) bev->UnrgisterAutoReleasable(self);
}

namespace {

Ref<Rest::RestRequest> HoldRequest(Core::DelegatedBehaviour& bev, const Ref<Rest::RestRequest>& request) {
  const auto holder = MakeRef<AutoReleaseHttp>(&bev);
  bev.RegisterAutoReleasable(holder);
  return request->SetHolder(holder);
}

}  // namespace

Ref<Rest::RestRequest> DelegatedBehaviourHttpEx::Request(Core::DelegatedBehaviour& bev, const std::string& serviceName,
                                                         const std::string& resourceName, bool bearer) {
  const auto manager = Rest::RestManager::Instance();  // none while the game starts anew
  const Ref<Rest::RestRequest> request = manager ? manager->ResourceAt(serviceName, resourceName, bearer) : nullptr;
  return request ? HoldRequest(bev, request) : nullptr;
}

Ref<Rest::RestRequest> DelegatedBehaviourHttpEx::RequestUrl(Core::DelegatedBehaviour& bev, const std::string& url) {
  return HoldRequest(bev, MakeRef<Rest::RestRequest>(url, nullptr, nullptr));
}

// A fetcher counts as free until it works, so start the one you got before acquiring another, or
// both calls may return the same one.
Ptr<RemoteFetcher> DelegatedBehaviourHttpEx::AcquireRemoteFetcher(Core::DelegatedBehaviour& bev) {
  for (const Ptr<RemoteFetcher>& fetcher : bev.GetComponents<RemoteFetcher>()) {
    if (fetcher->IsWorking()) continue;
    fetcher->Reset();
    return fetcher;
  }
  return bev.gameObject().AddComponent<RemoteFetcher>();
}

void DelegatedBehaviourHttpEx::StopAllFetches(Core::DelegatedBehaviour& bev) {
  for (const Ptr<RemoteFetcher>& fetcher : bev.GetComponents<RemoteFetcher>()) {
    // Cancelled first, so that Reset doesn't meet a running request.
    if (fetcher->IsWorking()) fetcher->CancelRequest();
    fetcher->Reset();
  }
}

}  // namespace zarn::Moxa::Network

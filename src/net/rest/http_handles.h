#pragma once

#include <string>

#include "engine/core/task.h"
#include "framework/core/delegated_behaviour.h"
#include "net/rest/remote_fetcher.h"
#include "net/rest/rest_request.h"

namespace zarn {
class Texture2D;
}

namespace zarn::Moxa::Network {

// Ends a request when the component that made it is destroyed.
class AutoReleaseHttp : public Core::AutoReleasable, public Rest::IRequestHolder {
 public:
  explicit AutoReleaseHttp(Ptr<Core::DelegatedBehaviour> owner) : bev(owner) {}

  void Release(Core::DelegatedBehaviour& owner) override;
  int32_t GetHashCodeEx() const override;
  bool Equals(const Core::AutoReleasable& other) const override { return this == &other; }
  void AttachRequest(Ref<CurlBind::CurlEasy> easy) override { curl = std::move(easy); }
  void DetachRequest(Ref<CurlBind::CurlEasy> easy) override;

 private:
  Ptr<Core::DelegatedBehaviour> bev;
  Ref<CurlBind::CurlEasy> curl;
};

// Requests and downloads of a component, which end with it.
class DelegatedBehaviourHttpEx {
 public:
  // Null for a service whose address isn't known.
  EXTENSION static Ref<Rest::RestRequest> Request(Core::DelegatedBehaviour& bev, const std::string& serviceName,
                                                  const std::string& resourceName, bool bearer = false);
  // Of an address that belongs to no service.
  HIDDEN static Ref<Rest::RestRequest> RequestUrl(Core::DelegatedBehaviour& bev, const std::string& url);
  // One that doesn't work, with its settings as at first.
  EXTENSION static Ptr<RemoteFetcher> AcquireRemoteFetcher(Core::DelegatedBehaviour& bev);
  EXTENSION static void StopAllFetches(Core::DelegatedBehaviour& bev);
  // A picture from a web address or a "file:" one. Null, for the callback too, when there is none.
  EXTENSION static Task<Ref<Texture2D>> LoadExternalTexture(Core::DelegatedBehaviour& bev, std::string url,
                                                            Delegate<void(Ref<Texture2D>)> callback = nullptr);
};

}  // namespace zarn::Moxa::Network

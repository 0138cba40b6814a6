#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/event.h"
#include "engine/core/ordered_map.h"
#include "framework/core/singleton_behaviour.h"
#include "net/rest/identity.h"
#include "net/rest/rest_error.h"

namespace zarn::Moxa::Network::Rest {

class RestRequest;

enum class EContentType : int32_t { Json = 0, Wireformat = 1, Text = 2 };

// Knows the services that the client calls, makes requests to them, and tells whether the player waits.
class RestManager : public Core::SingletonBehaviour<RestManager> {
 public:
  float m_cd = 20;            // seconds of a cool-down
  float m_hangTimeout = 1;    // seconds after which a request counts as hanging
  int32_t m_compressionThreshold = 1024;
  EContentType m_contentType = EContentType::Wireformat;
  EContentType m_accept = EContentType::Wireformat;
  Ptr<IErrorHandler> ErrorHandler;
  Event<bool> OnRestLoading, OnRestHanging;

  Ref<ServiceInfo> GetService(const std::string& serviceName);  // made when it is missing
  // Null for a service whose address isn't known.
  Ref<RestRequest> ResourceAt(const std::string& serviceName, const std::string& resourceName, bool bearer = false);
  HIDDEN bool IsServiceAddress(std::string_view url) const;  // on the host of a known service

  void RegisterRequest(Ref<RestRequest> request);
  void UnregisterRequest(Ref<RestRequest> request);
  void CoolDown();  // no transfer goes on for a while
  // While the game isn't seen, transfers rest, unless somebody holds one of these.
  [[nodiscard]] HIDDEN std::shared_ptr<void> StayAwake();

  PROPERTY int32_t CompressionThreshold() const { return m_compressionThreshold; }
  PROPERTY EContentType ContentType() const { return m_contentType; }
  PROPERTY EContentType Accept() const { return m_accept; }

  HIDDEN void OnApplicationPause(bool paused) override;

 protected:
  void InitSingleton() override;
  void UninitSingleton() override;

 private:
  void Update() override;
  void ApplyPause() const;
  void Publish(bool& state, bool now, const Event<bool>& event);

  float m_cdLeft = 0;
  std::weak_ptr<void> awake;
  bool m_applicationPaused = false, m_loading = false, m_hanging = false;
  OrderedMap<std::string, Ref<ServiceInfo>> m_serviceMap;
  std::vector<Ref<RestRequest>> m_requests;
};

}  // namespace zarn::Moxa::Network::Rest

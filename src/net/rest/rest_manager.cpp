#include "net/rest/rest_manager.h"

#include <algorithm>

#include "engine/core/frame_rate.h"
#include "engine/core/text.h"
#include "engine/scene/game_object.h"
#include "framework/input/input_manager.h"
#include "net/rest/curl/curl_multi_updater.h"
#include "net/rest/rest_request.h"
#include "net/rest/url.h"

namespace zarn::Moxa::Network::Rest {

void RestManager::InitSingleton() {
  m_serviceMap.clear();
  if (const auto handler = gameObject().GetComponent<RestErrorHandler>()) ErrorHandler = handler;
}

void RestManager::UninitSingleton() { m_requests.clear(); }

Ref<ServiceInfo> RestManager::GetService(const std::string& serviceName) {
  Ref<ServiceInfo>& service = m_serviceMap[serviceName];
  if (!service) {
    service = MakeRef<ServiceInfo>();
    service->Name = serviceName;
  }
  return service;
}

Ref<RestRequest> RestManager::ResourceAt(const std::string& serviceName, const std::string& resourceName, bool bearer) {
  const Ref<ServiceInfo>* service = m_serviceMap.Find(serviceName);
  if (service == nullptr || (*service)->Url.empty()) return nullptr;
  std::string url(Trim((*service)->Url, "/"));
  ((url += "/") += Trim(resourceName, "/")) += "/";
  const auto request = MakeRef<RestRequest>(url, (*service)->Identity, ErrorHandler);
  request->SetContentType(m_contentType)->SetAccept(m_accept);
  if (bearer) request->WithBearerAuth();
  return request;
}

bool RestManager::IsServiceAddress(std::string_view url) const {
  const std::string host = Origin::Of(url).host;
  return !host.empty() &&
         std::ranges::any_of(m_serviceMap, [&](const auto& entry) { return Origin::Of(entry.second->Url).host == host; });
}

void RestManager::RegisterRequest(Ref<RestRequest> request) {
  if (std::ranges::find(m_requests, request) == m_requests.end()) m_requests.push_back(std::move(request));
}
void RestManager::UnregisterRequest(Ref<RestRequest> request) { std::erase(m_requests, request); }

void RestManager::CoolDown() {
  m_cdLeft = m_cd;
  ApplyPause();
}

void RestManager::OnApplicationPause(bool paused) {
  if (std::exchange(m_applicationPaused, paused) != paused) ApplyPause();
}

std::shared_ptr<void> RestManager::StayAwake() {
  std::shared_ptr<void> hold = awake.lock();
  if (hold) return hold;
  hold.reset(this, [self = Ptr<RestManager>(this)](void*) {
    if (self) self->ApplyPause();
  });
  awake = hold;
  ApplyPause();
  return hold;
}

void RestManager::ApplyPause() const {
  const bool isAsleep = m_applicationPaused && awake.expired();
  if (const auto updater = CurlBind::CurlMultiUpdater::Instance()) updater->Pause(m_cdLeft > 0 || isAsleep);
}

void RestManager::Update() {
  if (!awake.expired()) FrameRate::GoOnUnseen();
  if (m_cdLeft > 0) {
    m_cdLeft -= GameTime::unscaledDeltaTime();
    if (m_cdLeft <= 0) ApplyPause();
  }
  const float now = GameTime::unscaledTime();
  bool isLoading = false, isHanging = false;
  for (const Ref<RestRequest>& request : m_requests) {
    if (request->IsBackground()) continue;
    isLoading = true;
    isHanging = isHanging || now - request->StartTime() > m_hangTimeout;
  }
  const auto input = Input::InputManager::Instance();
  if (input && isLoading != m_loading) input->OnRestLoading(isLoading);
  Publish(m_loading, isLoading, OnRestLoading);
  Publish(m_hanging, isHanging, OnRestHanging);
}

void RestManager::Publish(bool& state, bool now, const Event<bool>& event) {
  if (std::exchange(state, now) != now) event.Raise(now);
}

}  // namespace zarn::Moxa::Network::Rest

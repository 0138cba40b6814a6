#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/delegate.h"
#include "engine/core/ordered_map.h"
#include "engine/core/task.h"
#include "framework/core/singleton_behaviour.h"
#include "net/rest/header_map.h"
#include "net/rest/url.h"

namespace zarn::Moxa::Network {

class HttpRequest : public Object {
 public:
  std::string Method, LocalPath;  // without the query, unescaped
  QueryTable Query;
  HIDDEN CurlBind::HeaderMap Headers;  // for scripts: GetHeader
  std::vector<uint8_t> Body;

  std::string GetHeader(const std::string& name) const;  // empty when there is none
};

class HttpResponse : public Object {
 public:
  int32_t Status = 200;
  OrderedMap<std::string, std::string> Headers;
  std::vector<uint8_t> Body;
};

// The handler writes into the response, which is sent when its task has ended.
using RouterFunc = Delegate<Task<>(Ref<HttpRequest>, Ref<HttpResponse>)>;

// Answers requests of other programs of this device, one after the other, on the main thread. It listens from
// the first route on.
class HttpServer : public Core::SingletonBehaviour<HttpServer> {
 public:
  HttpServer();
  ~HttpServer() override;

  int32_t m_port = 8888;
  bool m_localonly = true;

  void RegisterRouter(const std::string& localPath, RouterFunc handler);
  void UnregisterRouter(const std::string& localPath) { m_routes.erase(localPath); }
  std::string BuildUrl(const std::string& localPath, const QueryTable& queries = {}) const;

  HIDDEN void OnDestroy() override;

 protected:
  void UninitSingleton() override;

 private:
  class Listener;

  void StartServer();
  void Update() override;
  Task<> Answer(Ref<HttpRequest> request, Ref<HttpResponse> response);

  std::shared_ptr<Listener> m_httpListener;
  OrderedMap<std::string, RouterFunc> m_routes;
  Limiter turn{1};
};

}  // namespace zarn::Moxa::Network

#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

struct MHD_Daemon;

namespace zarn::FightServer {

// Answers requests of other programs of this device by a table of paths. Each answer is JSON, and an empty one where the
// path has no handler, or the handler nothing to say.
class HttpSvr {
 public:
  using RouterFunc = std::function<std::string(const std::string& body)>;  // called by a thread of the server

  ~HttpSvr() { StopHttpServer(); }

  void RegisterRouter(const std::string& localPath, RouterFunc func) { m_routes[localPath] = std::move(func); }
  // The address is the beginning of a URL, "http://127.0.0.1": whoever reaches it may use it, so it must be this device's
  // own. An empty one is no server, and no failure.
  bool StartHttpServer(const std::string& addr);
  void StopHttpServer();
  const std::string& GetHttpListenAddr() const { return RealUseHttpAddr; }

 private:
  struct Exchange;
  static constexpr uint16_t httpPort = 7777;

  std::string Answer(const Exchange& exchange) const;

  MHD_Daemon* m_httpListener = nullptr;
  std::map<std::string, RouterFunc> m_routes;
  std::string RealUseHttpAddr;
};

}  // namespace zarn::FightServer

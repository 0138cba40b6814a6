/*
 * Serves small HTTP requests from loopback on one libmicrohttpd thread, handing each body to the
 * handler that its path finds in m_routes. The library calls onRequest several times for one
 * request, and an Exchange kept in its state pointer carries path and body between the calls until
 * onEnd frees it. That thread reads the routes without a lock, so they have to be registered
 * before StartHttpServer.
 */
#include "net/fight_server/http_svr.h"

#include <arpa/inet.h>
#include <microhttpd.h>

#include <system_error>
#include <utility>

#include "engine/core/error.h"
#include "net/fight_server/server_log.h"

namespace zarn::FightServer {

namespace {
constexpr size_t largestRequest = 1 << 20;
}

struct HttpSvr::Exchange {
  std::string path, body;
};

std::string HttpSvr::Answer(const Exchange& exchange) const {
  const auto route = m_routes.find(exchange.path);
  if (route == m_routes.end()) return "";
  // An exception mustn't leave through the C library that called, so whatever a handler throws
  // becomes a log line and an empty answer.
  try {
    return route->second(exchange.body);
  } catch (...) {
    SvrErr("Error when handle {0}: {1}", exchange.path, DescribeCurrentError());
    return "";
  }
}

bool HttpSvr::StartHttpServer(const std::string& addr) {
  if (addr.empty()) return true;
  const std::string prefix = Format("{0}:{1}/", addr, httpPort);
  if (addr != "http://127.0.0.1" && addr != "http://localhost") {
    SvrErr("HttpServer failed to listen on {0}, err:{1}", prefix, "It is not this device's own address.");
    return false;
  }
  // Called when the headers have come, for each piece of the body, and at its end.
  const auto onRequest = [](void* self, MHD_Connection* connection, const char* path, const char*, const char*,
                            const char* data, size_t* size, void** state) -> MHD_Result {
    if (*state == nullptr) {
      *state = new Exchange{path, {}};
      return MHD_YES;
    }
    auto& exchange = *static_cast<Exchange*>(*state);
    // Setting the size to 0 tells the library that the piece is used up. With 1,048,000 bytes
    // gathered, a piece of 1,000 would pass the 1,048,576 allowed, and MHD_NO drops the
    // connection.
    if (*size > 0) {
      if (exchange.body.size() + *size > largestRequest) return MHD_NO;
      exchange.body.append(data, std::exchange(*size, 0));
      return MHD_YES;
    }
    std::string answer = static_cast<HttpSvr*>(self)->Answer(exchange);
    MHD_Response* response = MHD_create_response_from_buffer(answer.size(), answer.data(), MHD_RESPMEM_MUST_COPY);
    MHD_add_response_header(response, MHD_HTTP_HEADER_CONTENT_TYPE, "application/json");
    const MHD_Result result = MHD_queue_response(connection, MHD_HTTP_OK, response);
    MHD_destroy_response(response);
    return result;
  };
  // Runs for broken-off requests too, where the state may still be null, which delete accepts.
  const auto onEnd = [](void*, MHD_Connection*, void** state, MHD_RequestTerminationCode) {
    delete static_cast<Exchange*>(*state);
  };
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(httpPort);
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  m_httpListener = MHD_start_daemon(MHD_USE_INTERNAL_POLLING_THREAD, 0, nullptr, nullptr, +onRequest, this,
                                    MHD_OPTION_SOCK_ADDR, &address, MHD_OPTION_NOTIFY_COMPLETED, +onEnd, nullptr,
                                    MHD_OPTION_CONNECTION_LIMIT, 16u, MHD_OPTION_CONNECTION_TIMEOUT, 30u, MHD_OPTION_END);
  if (m_httpListener == nullptr) {
    SvrErr("HttpServer failed to listen on {0}, err:{1}", prefix, std::generic_category().message(errno));
    return false;
  }
  SvrInfo("HttpServer listen on {0}", prefix);
  RealUseHttpAddr = prefix;
  return true;
}

void HttpSvr::StopHttpServer() {
  if (m_httpListener == nullptr) return;
  // Waits for the server's thread to end, so a handler must not call this.
  MHD_stop_daemon(std::exchange(m_httpListener, nullptr));
  RealUseHttpAddr.clear();
  SvrInfo("http server exit");
}

}  // namespace zarn::FightServer

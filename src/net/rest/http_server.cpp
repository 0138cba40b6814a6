/*
 * Runs a small HTTP server on libmicrohttpd without a thread of its own: Update drives the sockets
 * through Listener::Run. Continue collects a request in an Exchange, suspends the connection and
 * starts Answer, which waits for its turn and calls the route's handler. When that task ends, the
 * connection is resumed, and the library calls Continue again to send the response. The Exchange
 * is shared between the library and the waiting task, so either may end first.
 */
#include "net/rest/http_server.h"

#include <arpa/inet.h>
#include <microhttpd.h>

#include <algorithm>

#include "engine/core/text.h"
#include "framework/debug/log_tool.h"

namespace zarn::Moxa::Network {

namespace {

constexpr size_t largestBody = size_t{16} << 20;

// The library gives a null value for a query key without "=", as in "?a"; it is stored as an empty
// text.
MHD_Result AddTo(void* map, MHD_ValueKind, const char* key, const char* value) {
  auto& headers = *static_cast<CurlBind::HeaderMap*>(map);
  headers.insert_or_assign(std::string(key), std::string(value == nullptr ? "" : value));
  return MHD_YES;
}

}  // namespace

// The server's sockets. Nothing happens but inside `Run`, where handlers are started.
class HttpServer::Listener {
 public:
  explicit Listener(HttpServer& owner) : server(&owner) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<uint16_t>(owner.m_port));
    address.sin_addr.s_addr = htonl(owner.m_localonly ? INADDR_LOOPBACK : INADDR_ANY);
    // No flag asks for a thread, so work is done only when MHD_run is called. Suspending must be
    // allowed here for Continue to use it. The result is null when the port can't be had, for
    // example because it is taken.
    daemon = MHD_start_daemon(MHD_USE_EPOLL | MHD_ALLOW_SUSPEND_RESUME, 0, nullptr, nullptr, &OnRequest, this,
                              MHD_OPTION_SOCK_ADDR, &address, MHD_OPTION_NOTIFY_COMPLETED, &OnCompleted, this,
                              MHD_OPTION_CONNECTION_LIMIT, 64u, MHD_OPTION_CONNECTION_TIMEOUT, 30u, MHD_OPTION_END);
  }
  ~Listener() {
    if (daemon == nullptr) return;
    // The library must not be stopped while connections are suspended. With `server` null,
    // Continue turns down whatever is still called during the stop, and OnCompleted frees the
    // exchanges.
    for (Exchange* exchange : open) {
      if (exchange->state == State::Answering) MHD_resume_connection(exchange->connection);
    }
    server = nullptr;
    MHD_stop_daemon(daemon);
  }
  Listener(const Listener&) = delete;

  bool IsListening() const { return daemon != nullptr; }
  void Run() { MHD_run(daemon); }

 private:
  enum class State { Reading, Answering, Answered };
  struct Exchange {
    MHD_Connection* connection;
    Ref<HttpRequest> request = MakeRef<HttpRequest>();
    Ref<HttpResponse> response = MakeRef<HttpResponse>();
    State state = State::Reading;
    bool isClosed = false;
  };

  static MHD_Result OnRequest(void* self, MHD_Connection* connection, const char* path, const char* method, const char*,
                              const char* data, size_t* size, void** state) {
    return static_cast<Listener*>(self)->Continue(connection, path, method, data, *size, *state);
  }
  // Drops the library's share only. A handler that is still at work keeps its own, and isClosed
  // tells it not to touch the connection any more. The state is null if the request ended before
  // Continue had made an exchange.
  static void OnCompleted(void* self, MHD_Connection*, void** state, MHD_RequestTerminationCode) {
    auto* shared = static_cast<std::shared_ptr<Exchange>*>(*state);
    if (shared == nullptr) return;
    (*shared)->isClosed = true;
    std::erase(static_cast<Listener*>(self)->open, shared->get());
    delete shared;
  }

  // Called when the headers have come, for each piece of the body, at its end, and after the answer was made.
  MHD_Result Continue(MHD_Connection* connection, const char* path, const char* method, const char* data, size_t& size,
                      void*& state) {
    if (!server) return MHD_NO;
    // The first call for a request brings the headers alone. The state set here comes back with
    // each later call and is deleted in OnCompleted.
    if (state == nullptr) {
      auto exchange = std::make_shared<Exchange>(connection);
      HttpRequest& request = *exchange->request;
      request.Method = method;
      request.LocalPath = path;
      MHD_get_connection_values(connection, MHD_HEADER_KIND, &AddTo, &request.Headers);
      CurlBind::HeaderMap query;
      MHD_get_connection_values(connection, MHD_GET_ARGUMENT_KIND, &AddTo, &query);
      for (const auto& [key, value] : query) request.Query.insert_or_assign(key, value);
      open.push_back(exchange.get());
      state = new std::shared_ptr<Exchange>(std::move(exchange));
      return MHD_YES;
    }
    const auto exchange = *static_cast<std::shared_ptr<Exchange>*>(state);
    if (size > 0) {
      auto& body = exchange->request->Body;
      // MHD_NO closes the connection without a reply.
      if (body.size() + size > largestBody) return MHD_NO;
      body.insert(body.end(), data, data + size);
      // Tells the library that the whole piece was taken; what is left over it would offer again.
      size = 0;
      return MHD_YES;
    }
    if (exchange->state == State::Answered) return Send(*exchange);
    // State and suspension come before Answer, since the task may end at once. Set afterwards, the
    // state would overwrite Answered, and the connection would be suspended with nobody left to
    // resume it.
    exchange->state = State::Answering;
    MHD_suspend_connection(connection);
    server->Answer(exchange->request, exchange->response).Then([exchange](const Task<>&) {
      if (exchange->isClosed) return;
      exchange->state = State::Answered;
      MHD_resume_connection(exchange->connection);
    });
    return MHD_YES;
  }

  static MHD_Result Send(const Exchange& exchange) {
    const HttpResponse& response = *exchange.response;
    // Copied, because the library may still be sending when the exchange is gone.
    MHD_Response* sent = MHD_create_response_from_buffer(response.Body.size(), const_cast<uint8_t*>(response.Body.data()),
                                                         MHD_RESPMEM_MUST_COPY);
    for (const auto& [name, value] : response.Headers) MHD_add_response_header(sent, name.c_str(), value.c_str());
    const MHD_Result result = MHD_queue_response(exchange.connection, static_cast<unsigned>(response.Status), sent);
    // Gives up our reference only; a queued response is held by the library until it is sent.
    MHD_destroy_response(sent);
    return result;
  }

  Ptr<HttpServer> server;
  MHD_Daemon* daemon;
  std::vector<Exchange*> open;
};

HttpServer::HttpServer() = default;
HttpServer::~HttpServer() = default;

std::string HttpRequest::GetHeader(const std::string& name) const {
  const std::string* value = Headers.Find(name);
  return value == nullptr ? "" : *value;
}

// A second handler for the same path replaces the first. If listening failed before, the next
// registration tries again.
void HttpServer::RegisterRouter(const std::string& localPath, RouterFunc handler) {
  m_routes.insert_or_assign(localPath, std::move(handler));
  if (!m_httpListener) StartServer();
}

std::string HttpServer::BuildUrl(const std::string& localPath, const QueryTable& queries) const {
  // The loopback address, also when the server listens on all interfaces.
  const std::string url = "http://127.0.0.1:" + std::to_string(m_port) + localPath;
  return queries.empty() ? url : url + "?" + ToQuery(queries);
}

void HttpServer::StartServer() {
  m_httpListener = std::make_shared<Listener>(*this);
  if (!m_httpListener->IsListening()) m_httpListener = nullptr;
}

void HttpServer::Update() {
  // The copy keeps the listener alive until Run returns, even if m_httpListener is cleared
  // meanwhile.
  const auto listener = m_httpListener;  // a handler may end the server
  if (listener) listener->Run();
}

// A request without a route gets an empty answer.
Task<> HttpServer::Answer(Ref<HttpRequest> request, Ref<HttpResponse> response) {
  // Keeps the server alive while this task waits.
  const Ref<HttpServer> self(this);
  // Held until the task ends, so a slow handler keeps later requests waiting. The route is looked
  // up after the wait and may have been added or removed by then.
  const Limiter::Place place = co_await turn.Enter();
  const RouterFunc* found = self->m_routes.Find(request->LocalPath);
  // The response goes out as it was made, with status 200 and no body.
  if (found == nullptr) co_return;
  const RouterFunc handler = *found;  // the route may end while it answers
  try {
    const Task<> answer = handler(request, response);
    if (answer) co_await answer;  // a script that answers at once gives none
  } catch (...) {
    // The exception ends here, so the task still completes and the connection is resumed. What the
    // handler had written by then is sent.
    Debug::LogTool::LogException("HttpServer", std::current_exception());
  }
}

void HttpServer::UninitSingleton() { m_httpListener = nullptr; }
void HttpServer::OnDestroy() {
  m_httpListener = nullptr;
  SingletonBehaviour::OnDestroy();
}

}  // namespace zarn::Moxa::Network

/*
 * Sends a thousand small POST calls, at most 32 at once, through the REST layer and then through
 * bare libcurl, and compares the times. Both talk to a small HTTP server in the same process that
 * answers each call with the same short body. Each side keeps its own count of calls started and
 * ended, tops up the open ones and drives its transfers until all have ended. A run with a failed
 * call ends the program.
 */
#include <arpa/inet.h>
#include <curl/curl.h>
#include <microhttpd.h>

#include <cstdlib>
#include <vector>

#include "engine/core/main_loop.h"
#include "engine/core/text.h"
#include "engine/scene/game_object.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_frame.h"
#include "net/rest/curl/curl_log.h"
#include "net/rest/curl/curl_multi_updater.h"
#include "net/rest/rest_request.h"
#include "net_bench.h"
#include "ratio.h"

// Calls of a service beside libcurl alone, both against a server in this process.
namespace zarn::Moxa::Network {
namespace {

constexpr int total = 1000, atATime = 32;
constexpr std::string_view body = "{\"name\": \"hero\"}";

class Server {
 public:
  // Port 0 lets the system choose a free one, which Url reads back from the daemon.
  Server()
      : daemon(MHD_start_daemon(MHD_USE_EPOLL_INTERNAL_THREAD, 0, nullptr, nullptr, &Answer, nullptr,
                                MHD_OPTION_THREAD_POOL_SIZE, 2u, MHD_OPTION_END)) {
    if (daemon == nullptr) std::abort();
  }
  ~Server() { MHD_stop_daemon(daemon); }
  std::string Url() const {
    return "http://127.0.0.1:" + std::to_string(MHD_get_daemon_info(daemon, MHD_DAEMON_INFO_BIND_PORT)->port);
  }

 private:
  static MHD_Result Answer(void*, MHD_Connection* connection, const char*, const char*, const char*, const char*,
                           size_t* size, void** state) {
    // libmicrohttpd calls this several times for a request. The first call only marks the state as
    // begun, calls with data set the size to 0 to say that it was taken, and the one without data
    // answers.
    if (*state == nullptr) return *state = connection, MHD_YES;
    if (*size > 0) return *size = 0, MHD_YES;
    MHD_Response* response =
        MHD_create_response_from_buffer(body.size(), const_cast<char*>(body.data()), MHD_RESPMEM_PERSISTENT);
    const MHD_Result result = MHD_queue_response(connection, 200, response);
    // Only gives up this function's hold; the queued response stays until it is sent.
    MHD_destroy_response(response);
    return result;
  }
  MHD_Daemon* daemon;
};

void Check(int succeeded) {
  if (succeeded != total) std::printf("only %d calls succeeded\n", succeeded), std::exit(1);
}

void RunOurs(Rest::RestManager& rest) {
  int started = 0, ended = 0, succeeded = 0;
  // The callbacks hold references to these counters. The loop ends only when all calls have ended,
  // and failures count as ended too.
  while (ended < total) {
    for (; started < total && started - ended < atATime; ++started) {
      rest.ResourceAt("bench", "call")
          ->Perform(
              "POST", {body.begin(), body.end()}, [&](auto) { ++ended, ++succeeded; }, [&](auto) { return ++ended, true; });
    }
    MainLoop::Step(0);
  }
  Check(succeeded);
}

size_t Append(char* data, size_t size, size_t count, void* text) {
  static_cast<std::string*>(text)->append(data, size * count);
  // libcurl takes any other number than what it handed over as a failed write and stops the
  // transfer.
  return size * count;
}

// One transfer with all it needs. libcurl keeps the addresses of head, reply and the object
// itself, so a call must stay in place until it has ended.
struct Call {
  CURL* easy = curl_easy_init();
  curl_slist* headers = nullptr;
  std::string head, reply;

  explicit Call(const std::string& url) {
    // A name with nothing after the colon removes a header, so libcurl doesn't send Expect by
    // itself.
    for (const char* line : {"Expect:", "Content-Type:application/wireformat", "Accept:application/wireformat",
                             "Accept-Encoding:lz4", "msgseq:1"}) {
      headers = curl_slist_append(headers, line);
    }
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(easy, CURLOPT_URL, url.c_str());
    curl_easy_setopt(easy, CURLOPT_HTTP_VERSION, CURL_HTTP_VERSION_2TLS);
    // libcurl doesn't copy these bytes; they are a constant that outlives all transfers.
    curl_easy_setopt(easy, CURLOPT_POSTFIELDS, body.data());
    curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE, static_cast<long>(body.size()));
    curl_easy_setopt(easy, CURLOPT_HTTPHEADER, headers);
    curl_easy_setopt(easy, CURLOPT_HEADERFUNCTION, &Append);
    curl_easy_setopt(easy, CURLOPT_HEADERDATA, &head);
    curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, &Append);
    curl_easy_setopt(easy, CURLOPT_WRITEDATA, &reply);
    curl_easy_setopt(easy, CURLOPT_LOW_SPEED_LIMIT, 100L);
    curl_easy_setopt(easy, CURLOPT_LOW_SPEED_TIME, 10L);
    curl_easy_setopt(easy, CURLOPT_TIMEOUT, 5L);
    curl_easy_setopt(easy, CURLOPT_CONNECTTIMEOUT, 4L);
    curl_easy_setopt(easy, CURLOPT_PRIVATE, this);
  }
  ~Call() {
    // The handle goes first, as it still refers to the list of headers.
    curl_easy_cleanup(easy);
    curl_slist_free_all(headers);
  }
};

// The multi handle comes from outside and serves all runs, so its open connections can be used
// again.
void RunBare(CURLM* multi, const std::string& url) {
  int started = 0, ended = 0, succeeded = 0;
  while (ended < total) {
    for (; started < total && started - ended < atATime; ++started) curl_multi_add_handle(multi, (new Call(url))->easy);
    int running = 0, left = 0;
    curl_multi_perform(multi, &running);
    while (const CURLMsg* message = curl_multi_info_read(multi, &left)) {
      Call* call = nullptr;
      CURL* easy = message->easy_handle;
      // The result and the handle are read first, because the message is no longer valid once the
      // handle is removed.
      succeeded += message->data.result == CURLE_OK;
      curl_easy_getinfo(easy, CURLINFO_PRIVATE, &call);
      curl_multi_remove_handle(multi, easy);
      delete call;
      ++ended;
    }
    // Sleeps up to 1 ms until a socket is ready, and only while transfers are still open.
    if (running > 0) curl_multi_poll(multi, nullptr, 0, 1, nullptr);
  }
  Check(succeeded);
}

void Run() {
  // Declared first, so that it stops last.
  const Server server;
  const SceneFrame frame;
  const auto updater = GameObject::Create()->AddComponent<CurlBind::CurlMultiUpdater>();
  const auto rest = GameObject::Create()->AddComponent<Rest::RestManager>();
  using CurlBind::CurlLog;
  // Both kinds of log output are thrown away, so that printing isn't timed.
  CurlLog::LogDebugFunction = CurlLog::LogFunction = CurlLog::LogWarningFunction = CurlLog::Discard;
  updater->ManualStart();
  rest->Init();
  rest->GetService("bench")->Url = server.Url();
  CURLM* multi = curl_multi_init();
  CompareRuns(
      "1000 small calls, 32 at a time, beside libcurl", [&] { RunOurs(*rest); },
      [&] { RunBare(multi, server.Url() + "/call/"); }, 1.3);
  curl_multi_cleanup(multi);
  Scene::Clear();
}

}  // namespace
}  // namespace zarn::Moxa::Network

void zarn::CompareCalls() { Moxa::Network::Run(); }

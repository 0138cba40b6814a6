/*
 * Turns asynchronous requests into plain calls for the tests built on it. The constructor collects
 * the log in a string and starts the updater before the manager; after that, time passes in the
 * main loop only when a test steps it. Wait does so until a task is complete, and Echo uses Wait
 * to return what the peer reports of a request.
 */
#pragma once

#include <chrono>
#include <thread>

#include "engine/bench.h"
#include "engine/core/text.h"
#include "net/rest/curl/curl_easy.h"
#include "net/rest/curl/curl_log.h"
#include "net/rest/curl/curl_multi_updater.h"
#include "net/rest/rest_manager.h"
#include "net/rest/rest_request.h"
#include "net/web_peer.h"

namespace zarn::Moxa::Network {

using CurlBind::CurlEasy;
using CurlBind::CurlLog;
using CurlBind::CurlMultiUpdater;
using Rest::RestManager;

inline std::vector<uint8_t> ToBytes(std::string_view text) { return {text.begin(), text.end()}; }

// A world with the managers of the network, and the service "test" at the peer.
class RestTest : public testing::Test {
 protected:
  Bench bench;
  WebPeer& peer = WebPeer::Get();
  std::string log;
  Ptr<CurlMultiUpdater> updater = GameObject::Create("Curl")->AddComponent<CurlMultiUpdater>();
  Ptr<RestManager> rest = GameObject::Create("Rest")->AddComponent<RestManager>();

  RestTest() {
    CurlLog::LogDebugFunction = CurlLog::LogFunction =
        CurlLog::LogWarningFunction = [this](const std::string& text) { log += text + "\n"; };
    CurlEasy::s_capath = peer.certificate;
    updater->idleInterval = 10'000;  // nothing may depend on looking again now and then
    updater->ManualStart();
    rest->Init();
    rest->GetService("test")->Url = peer.Url("/echo/");
  }
  // The log functions are static and hold this fixture's address, so they must go before its
  // string does.
  ~RestTest() override { CurlLog::LogDebugFunction = CurlLog::LogFunction = CurlLog::LogWarningFunction = nullptr; }

  template <class Condition> bool StepUntil(Condition&& condition, double seconds = 20) {
    const auto start = std::chrono::steady_clock::now();
    while (!condition()) {
      const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - start;
      if (passed.count() > seconds) return false;
      // Game time and real time run apart here: a step counts as 1 ms, the limit is measured on
      // the real clock.
      MainLoop::Step(0.001);
      std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    return true;
  }
  template <class T> T Wait(const Task<T>& task) {
    // A timeout is recorded as a failure but doesn't stop the test, so the result is asked for
    // even then.
    EXPECT_TRUE(StepUntil([&] { return task.IsCompleted(); }));
    return task.Result();
  }
  Json Echo(const Ref<Rest::RestRequest>& request, const std::string& method = "GET", std::string_view body = "") {
    const Rest::RestAsyncResult result = Wait(request->PerformAsync(method, ToBytes(body)));
    return result.Response ? Json::Parse(AsText(result.Response->Easy->inData)) : Json();
  }
};

}  // namespace zarn::Moxa::Network

#include <gmock/gmock.h>

#include "net/rest/curl/curl_result.h"
#include "net/rest/rest_bench.h"
#include "net/rest/url.h"

namespace zarn::Moxa::Network {
namespace {

class Transfers : public RestTest {
 protected:
  // Whoever gives up waiting leaves transfers that end after the test.
  const std::shared_ptr<std::vector<std::string>> ends = std::make_shared<std::vector<std::string>>();

  Ref<CurlEasy> Start(const std::string& path, int32_t retries = 0, CurlEasy::ProgressCallback onProgress = nullptr) {
    const auto easy = MakeRef<CurlEasy>();
    easy->uri = peer.Url(path);
    easy->maxRetryCount = retries;
    easy->timeout = 60;  // busy machines are slow
    easy->performCallback = [ends = ends](int32_t result, const Ref<CurlEasy>& ended) {
      EXPECT_TRUE(ended->running());
      ends->push_back(CurlBind::ResultName(result) + " " + std::to_string(ended->status));
    };
    easy->progressCallback = std::move(onProgress);
    easy->MultiPerform(updater->DefaultMulti());
    return easy;
  }
  std::string End(const Ref<CurlEasy>& easy) {
    if (!StepUntil([&] { return !easy->running(); }, easy->timeout)) throw std::runtime_error("Waited in vain.");
    return ends->back();
  }
};

TEST_F(Transfers, CountRedirectsAsAttempts) {
  const std::string path = "/redirect?to=/bytes/7";
  EXPECT_EQ(End(Start(path, 0)), "OK 302");
  EXPECT_EQ(End(Start(path, 1)), "OK 200");
  EXPECT_EQ(End(Start("/redirect?to=ftp://localhost/", 3)), "OK 302") << "no other protocol";
  EXPECT_EQ(End(Start("/echo?status=500", 5)), "OK 500");
  EXPECT_EQ(ends->size(), 4u);
}

// 307 wants the body sent again, to whatever server it names.
TEST_F(Transfers, GiveTheirBodyToTheirOwnServerOnly) {
  const auto post = [&](const std::string& target) {
    const auto easy = MakeRef<CurlEasy>();
    easy->uri = peer.Url("/redirect?status=307&to=" + target);
    easy->method = "POST";
    easy->outData = {1, 2, 3};
    easy->performCallback = [ends = ends](int32_t, const Ref<CurlEasy>& ended) {
      ends->push_back(std::to_string(ended->status));
    };
    easy->MultiPerform(updater->DefaultMulti());
    return End(easy);
  };
  EXPECT_EQ(post("/echo/x"), "200");
  EXPECT_EQ(post("http://localhost:" + std::to_string(peer.port) + "/echo/x"), "307");
}

// 303: what was ordered is done, and the other address only tells what came of it.
TEST_F(Transfers, OrderNothingTwice) {
  const auto order = [&](const char* method, std::vector<uint8_t> body) {
    const auto easy = MakeRef<CurlEasy>();
    easy->uri = peer.Url("/redirect?status=303&to=/echo/x");
    easy->method = method;
    easy->outData = std::move(body);
    easy->contentEncoding = "lz4";
    easy->performCallback = [ends = ends](int32_t, auto) { ends->emplace_back(); };
    easy->MultiPerform(updater->DefaultMulti());
    End(easy);
    return easy->inData.empty() ? "" : Json::Parse(AsText(easy->inData))["method"].ToText();
  };
  EXPECT_EQ(order("POST", {1, 2, 3}), "GET");
  EXPECT_EQ(order("DELETE", {}), "GET");
  EXPECT_EQ(order("HEAD", {}), "");
}

TEST_F(Transfers, ThatArePrivateStayOnPrivateWays) {
  const auto ask = [&](const std::string& uri) {
    const auto easy = MakeRef<CurlEasy>();
    easy->uri = uri;
    easy->secureOnly = true;
    easy->performCallback = [ends = ends](int32_t result, const Ref<CurlEasy>& ended) {
      ends->push_back(CurlBind::ResultName(result) + " " + std::to_string(ended->status));
    };
    easy->MultiPerform(updater->DefaultMulti());
    return End(easy);
  };
  const std::string here = "http://localhost:" + std::to_string(peer.port);
  EXPECT_EQ(ask(here + "/bytes/1"), "OK 200");
  EXPECT_EQ(ask(here + "/redirect?to=" + peer.Url("/bytes/1")), "OK 200");
  EXPECT_EQ(bench.TakeErrors(), "");
  EXPECT_EQ(ask(here + "/redirect?to=http://192.0.2.1/"), "OK 302");
  EXPECT_EQ(bench.TakeErrors(), "http://192.0.2.1/ isn't asked: its address must begin with https.\n");
  EXPECT_EQ(ask("http://192.0.2.1/"), "UNSUPPORTED_PROTOCOL 0");
  bench.TakeErrors();
}

TEST_F(Transfers, ReadTheHeadOfARepliesAsItIsMeant) {
  const auto easy =
      Start("/raw?reply=" + EscapeQueryPart("HTTP/1.1 103 Early Hints\r\nx-a: early\r\n\r\n"
                                            "HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\nx-b: head\r\n\r\n"
                                            "1\r\nx\r\n0\r\nx-b: trailer\r\n\r\n"));
  EXPECT_EQ(End(easy), "OK 200");
  EXPECT_EQ(easy->GetResponseHeader("X-B"), "head");
  EXPECT_EQ(easy->GetResponseHeader("X-A"), std::nullopt);
}

TEST_F(Transfers, TakeRepliesOfABoundedSizeIntoMemory) {
  EXPECT_EQ(End(Start("/bytes/60000000")), "OK 200");
  EXPECT_EQ(End(Start("/bytes/70000000")), "WRITE_ERROR 200");
}

TEST_F(Transfers, TellHowFarTheyAre) {
  int64_t last = -1;
  const auto easy = Start("/bytes/3000000", 0, [&](int64_t total, int64_t downloaded, int64_t, int64_t, auto) {
    EXPECT_GT(downloaded + (last < 0), last) << "only what is new";
    EXPECT_TRUE(total == 0 || total == 3'000'000);
    last = downloaded;
  });
  EXPECT_EQ(End(easy), "OK 200");
  EXPECT_GE(last, 0);
  EXPECT_EQ(easy->recievedDataLength(), 3'000'000);
  EXPECT_EQ(easy->inDataLength, 3'000'000);
}

// Frames without a pause let the owner do the work; the thread must notice when they end.
TEST_F(Transfers, BeginAtOnceWhateverTheFramesDo) {
  using std::chrono::milliseconds, std::chrono::steady_clock;
  for (const bool isHurried : {false, true, false, true}) {
    for (int i = 0; isHurried && i < 1000; ++i) MainLoop::Step(0);
    const auto start = steady_clock::now();
    for (const auto easy = Start("/bytes/1"); easy->running(); MainLoop::Step(0))
      std::this_thread::sleep_for(milliseconds(20));
    EXPECT_LT(steady_clock::now() - start, milliseconds(updater->idleInterval) / 2) << "it was only found by looking again";
  }
}

TEST_F(Transfers, RunOneAtATimeAndAgain) {
  const auto easy = Start("/bytes/1?wait=20");
  easy->MultiPerform(updater->DefaultMulti());
  EXPECT_EQ(std::exchange(log, ""), "[GET] " + peer.Url("/bytes/1?wait=20") + "()\n\n") << "only the first began";
  EXPECT_EQ(bench.TakeErrors(), "Can't preform a running handle again!\n");
  EXPECT_EQ(End(easy), "OK 200");
  easy->MultiPerform(updater->DefaultMulti());
  easy->Abort();
  EXPECT_TRUE(easy->running());
  MainLoop::Step(0);
  EXPECT_FALSE(easy->running());
  EXPECT_EQ(ends->size(), 1u) << "a callback serves once";
}

TEST_F(Transfers, AllEndWithThePumpEvenWhenItIsPaused) {
  for (int i = 0; i < 20; ++i) Start("/bytes/1?wait=1000");
  MainLoop::Step(0);
  updater->Pause(true);
  Start("/bytes/1");
  updater->Shutdown();
  EXPECT_TRUE(ends->empty());
  MainLoop::Step(0);
  EXPECT_EQ(*ends, std::vector<std::string>(21, "ABORTED_BY_CALLBACK 0"));
}

TEST_F(Transfers, GoWithoutAThreadWhenTold) {
  NamedObject::DestroyImmediate(Ptr<GameObject>(&updater->gameObject()));
  const auto object = GameObject::Create();
  object->SetActive(false);
  updater = object->AddComponent<CurlMultiUpdater>();
  updater->multiThread = false;
  object->SetActive(true);
  EXPECT_EQ(End(Start("/bytes/1")), "OK 200");
  GameObject::Create()->AddComponent<CurlMultiUpdater>();
  EXPECT_EQ(bench.TakeErrors(), "Only one CurlMultiUpdater instance is allowed\n");
  EXPECT_EQ(End(Start("/bytes/1")), "OK 200");
}

}  // namespace
}  // namespace zarn::Moxa::Network

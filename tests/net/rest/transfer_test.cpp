#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "framework/native/host_files.h"
#include "net/rest/curl/curl_result.h"
#include "net/rest/rest_bench.h"

namespace zarn::Moxa::Network {
namespace {

namespace fs = std::filesystem;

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

TEST_F(Transfers, TrustTheCertificatesOfTheGame) {
  const std::string folder = fs::temp_directory_path() / ("transfer_test_" + std::to_string(getpid()));
  Native::HostFolders::writable = folder;
  const auto manager = GameObject::Create()->AddComponent<CurlManager>();
  manager->m_curlMultiUpdater = updater;
  const std::string url = peer.SecureUrl("/bytes/1");
  const auto Ask = [&] {
    const auto easy = MakeRef<CurlEasy>();
    easy->uri = url;
    easy->maxRetryCount = 0;
    easy->performCallback = [ends = ends](int32_t result, auto) { ends->push_back(CurlBind::ResultName(result)); };
    easy->MultiPerform(updater->DefaultMulti());
    return End(easy);
  };
  manager->Init();
  EXPECT_EQ(Ask(), "PEER_FAILED_VERIFICATION");
  fs::copy(peer.certificate, folder + "/cacert");
  manager->Init();
  EXPECT_EQ(Ask(), "OK");
  fs::remove_all(folder);
}

}  // namespace
}  // namespace zarn::Moxa::Network

/*
 * Fetches texts, files and pictures over real connections to a local peer, and runs the game's own
 * HTTP server. The fixture points the writable folder at a directory named after the process and
 * takes a fetcher for one owner component. Fetch steps the main loop until the task is complete,
 * and the tests then read the result from that same fetcher. Logged errors gather until TakeErrors
 * hands them over, so the order of those calls matters.
 */
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/core/wait.h"
#include "engine/gfx/texture.h"
#include "framework/native/host_files.h"
#include "net/rest/http_handles.h"
#include "net/rest/http_server.h"
#include "net/rest/rest_bench.h"

namespace zarn::Moxa::Network {
namespace {

namespace fs = std::filesystem;

class Gallery : public Core::DelegatedBehaviour {};

class Fetches : public RestTest {
 protected:
  const std::string folder = fs::temp_directory_path() / ("fetch_test_" + std::to_string(getpid()));
  Ptr<Gallery> owner = GameObject::Create()->AddComponent<Gallery>();
  Ptr<RemoteFetcher> fetcher = DelegatedBehaviourHttpEx::AcquireRemoteFetcher(*owner);

  Fetches() { Native::HostFolders::writable = folder; }
  ~Fetches() override { fs::remove_all(folder); }
  FetchResult Fetch(std::vector<std::string> urls, RemoteFetcher::Parameters query = {}, std::string method = "GET") {
    return Wait(fetcher->StartFetch(std::move(urls), std::move(query), method, {}));
  }
};

TEST_F(Fetches, TryOneAddressAfterTheOther) {
  const std::vector<std::string> urls = {peer.Url("/files/none"), "http://127.0.0.1:1/x", peer.Url("/bytes/3")};
  // The missing file is passed over silently, the refused connection is logged, and the third
  // address delivers its three bytes.
  EXPECT_EQ(Fetch(urls), FetchResult::Succeed);
  EXPECT_EQ(fetcher->Text(), "xxx");
  EXPECT_EQ(bench.TakeErrors(), "Remote fetch failed: http://127.0.0.1:1/x\n");
  fetcher->m_continueWhenNotFound = false;
  EXPECT_EQ(Fetch(urls), FetchResult::NotFound);
  EXPECT_EQ(fetcher->Text(), std::nullopt);
  // The comma makes the fetch finish before its text is read. An & within a value becomes %26,
  // while an empty value keeps its equals sign.
  EXPECT_EQ(Json::Parse((Fetch({peer.Url("/echo")}, {{"a", "1&2"}, {"b", ""}}), *fetcher->Text()))["path"].ToText(),
            "/echo?a=1%262&b=");
  EXPECT_EQ(Json::Parse((Fetch({peer.Url("/echo")}, {{"a", 1}}, "POST"), *fetcher->Text()))["headers"]["a"].ToText(), "1");
}

TEST_F(Fetches, ReplaceFilesWithWholeOnesOnly) {
  const std::string file = folder + "/deep/file";
  fetcher->m_outputPath = file;
  EXPECT_EQ(Fetch({peer.Url("/bytes/100000")}), FetchResult::Succeed);
  EXPECT_TRUE(fetcher->Data().empty());
  EXPECT_EQ(fetcher->DownloadedBytes(), 100'000);
  for (const char* bad : {"/echo?status=500", "/drop/99", "/files/none"}) {
    EXPECT_NE(Fetch({peer.Url(bad)}), FetchResult::Succeed);
    // The 500 comes with a body of its own, which must not replace the file stored before.
    EXPECT_EQ(fs::file_size(file), 100'000u) << bad;
  }
  // A leftover of a failed attempt would be a second entry beside the file.
  EXPECT_EQ(std::distance(fs::directory_iterator(folder + "/deep"), {}), 1);
  bench.TakeErrors();
}

TEST_F(Fetches, StayInTheFoldersOfTheGame) {
  // The path begins with the permitted folder and leaves it through the two dots, so comparing
  // beginnings wouldn't be enough.
  fetcher->m_outputPath = folder + "/../outside";
  EXPECT_NE(Fetch({peer.Url("/bytes/1")}), FetchResult::Succeed);
  EXPECT_THAT(bench.TakeErrors(), testing::HasSubstr("'" + fetcher->m_outputPath + "' lies outside"));
  EXPECT_FALSE(fs::exists(fetcher->m_outputPath));
}

TEST_F(Fetches, StoreNoMoreThanTheyMay) {
  fetcher->m_outputPath = folder + "/file";
  fetcher->m_maxRetryCount = 0;
  fetcher->m_largestBody = 100'000;
  // One byte above the limit fails, and without retries at the first attempt; exactly 100000 bytes
  // still pass below.
  EXPECT_EQ(Fetch({peer.Url("/bytes/100001")}), FetchResult::Error);
  EXPECT_TRUE(fs::is_empty(folder));
  bench.TakeErrors();
  EXPECT_EQ(Fetch({peer.Url("/bytes/100000")}), FetchResult::Succeed);
}

// Some stores have a packed form only, whatever they are asked for.
TEST_F(Fetches, BringContentAsItIs) {
  EXPECT_EQ(Json::Parse((Fetch({peer.Url("/echo")}), *fetcher->Text()))["headers"]["Accept-Encoding"].ToText(), "identity");
  const std::vector<uint8_t> packed = *FromBase64("H4sIAAAAAAACA8tIzcnJBwCGphA2BQAAAA==");
  const auto fetch = [&](const std::string& coding) {
    return Wait(fetcher->StartFetch(peer.Url("/mirror?_Content-Encoding=" + coding), {}, "POST", packed));
  };
  // The posted bytes are the same both times and only the declared coding differs: gzip is
  // unpacked, while an unknown name is an error.
  EXPECT_EQ(fetch("gzip"), FetchResult::Succeed);
  EXPECT_EQ(fetcher->Text(), "hello");
  EXPECT_EQ(fetch("made-up"), FetchResult::Error);
  bench.TakeErrors();
}

TEST_F(Fetches, CanBeCancelled) {
  const auto first = fetcher->StartFetch(peer.Url("/bytes/1?wait=5000"), {}, "GET", {});
  const auto other = DelegatedBehaviourHttpEx::AcquireRemoteFetcher(*owner);
  EXPECT_NE(other, fetcher);
  const auto second = other->StartFetch(peer.Url("/bytes/1?wait=5000"), {}, "GET", {});
  MainLoop::Step(0);
  fetcher->CancelRequest();
  EXPECT_EQ(Wait(first), FetchResult::Cancelled);
  const auto replaced = fetcher->StartFetch(peer.Url("/bytes/1?wait=5000"), {}, "GET", {});
  // Starting again on a busy fetcher cancels the request before it. The end of that one must not
  // mark the fetcher idle, as the new one is still running.
  const auto replacing = fetcher->StartFetch(peer.Url("/bytes/1"), {}, "GET", {});
  EXPECT_EQ(Wait(replaced), FetchResult::Cancelled);
  EXPECT_TRUE(fetcher->IsWorking());
  EXPECT_EQ(Wait(replacing), FetchResult::Succeed);
  EXPECT_EQ(DelegatedBehaviourHttpEx::AcquireRemoteFetcher(*owner), fetcher);
  // Destroying the owner's object has to complete the open task as cancelled, or the wait would
  // run into its time limit.
  NamedObject::DestroyImmediate(Ptr<GameObject>(&owner->gameObject()));
  EXPECT_EQ(Wait(second), FetchResult::Cancelled);
}

TEST_F(Fetches, BringPictures) {
  // One red pixel.
  const auto gif = FromBase64("R0lGODlhAQABAIABAP8AAP///yH5BAAAAAAALAAAAAABAAEAAAICRAEAOw==");
  fs::create_directories(folder);
  const std::string file = folder + "/red dot.gif";
  std::ofstream(file, std::ios::binary) << AsText(*gif);
  // One success and three failures make 4: the callback runs for failures too.
  int calls = 0;
  const auto Load = [&](const std::string& url) {
    return Wait(DelegatedBehaviourHttpEx::LoadExternalTexture(*owner, url, [&](const Ref<Texture2D>&) { ++calls; }));
  };
  const Ref<Texture2D> texture = Load("file://" + Replace(file, " ", "%20"));
  ASSERT_TRUE(texture);
  EXPECT_EQ(texture->GetPixel(0, 0), Color(1, 0, 0, 1));
  EXPECT_FALSE(Load(peer.Url("/bytes/10")));
  EXPECT_FALSE(Load("ftp://a/b"));
  EXPECT_FALSE(Load("no address"));
  EXPECT_EQ(calls, 4);
  EXPECT_EQ(bench.TakeErrors(), "parse url no address failed: it is no absolute address\n");

  auto huge = *gif;
  // GIF keeps width and height at offsets 6 to 9, low byte first, so 0x40 in a high byte counts 64
  // × 256. The file stays tiny; the size it claims must be enough to refuse it.
  huge[7] = huge[9] = 0x40;  // 16384 × 16384, it says
  std::ofstream(file, std::ios::binary) << AsText(huge);
  EXPECT_FALSE(Load("file://" + Replace(file, " ", "%20")));
  EXPECT_EQ(bench.TakeErrors(), "The picture is too large.\n");
}

// Both references are taken by value, so the objects survive the waiting. The server has to hold
// its reply until the task ends, three frames later.
Task<> AnswerLater(Ref<HttpRequest> request, Ref<HttpResponse> response) {
  for (int i = 0; i < 3; ++i) co_await WaitNextFrame();
  response->Status = 201;
  response->Headers["x-path"] = request->LocalPath;
  response->Body = request->Body;
}

TEST_F(Fetches, AskTheGamesOwnServer) {
  const auto server = GameObject::Create()->AddComponent<HttpServer>();
  server->m_port = 20'000 + getpid() % 10'000;  // below those that connections of other programs take
  EXPECT_EQ(server->BuildUrl("/x", {{"a", "1"}, {"b", "2"}}),
            "http://127.0.0.1:" + std::to_string(server->m_port) + "/x?a=1&b=2");
  server->RegisterRouter("/a b", &AnswerLater);
  server->RegisterRouter("/at once", [](auto, auto response) {
    response->Status = 203;
    return Task<>();
  });
  // Without co_await this lambda is a plain function, so the error leaves the call itself and not
  // a task.
  server->RegisterRouter("/broken", [](auto, auto) -> Task<> { throw Error("broken route"); });
  server->RegisterRouter("/end", [&](auto, auto) {
    NamedObject::DestroyImmediate(Ptr<GameObject>(&server->gameObject()));
    return FinishedTask();
  });
  const auto Ask = [&](const std::string& path) {
    // Ending in ?x= pushes whatever is appended for the resource into the query, so the path stays
    // exactly as asked.
    rest->GetService("own")->Url = server->BuildUrl(path) + "?x=";
    return Wait(rest->ResourceAt("own", "")->MaxRetry(0)->PerformAsync("POST", ToBytes("body"), true)).Response;
  };
  const auto response = Ask("/a%20b");
  EXPECT_EQ(response->Status, 201);
  EXPECT_EQ(response->Easy->GetResponseHeader("X-Path"), "/a b");
  EXPECT_EQ(AsText(response->Easy->inData), "body");
  // Routes heed upper and lower case: this one finds none and gets 200.
  EXPECT_EQ(Ask("/A%20b")->Status, 200);
  EXPECT_EQ(Ask("/at%20once")->Status, 203);
  EXPECT_EQ(Ask("/broken")->Status, 200);
  EXPECT_EQ(bench.TakeErrors(), "Error: broken route\n");
  EXPECT_FALSE(Ask("/end"));
  bench.TakeErrors();
}

}  // namespace
}  // namespace zarn::Moxa::Network

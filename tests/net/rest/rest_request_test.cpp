/*
 * Sends REST requests to the local peer and checks both ends: what arrives there, and what comes
 * back as response, error, log or callback. Most tests configure a service by name, build a
 * request on it with chained calls, and either read the peer's echo or wait for the result. Where
 * the peer must behave in a special way, the service address itself carries the query that says
 * so. The later tests step the main loop by hand, because the moment at which a callback or signal
 * comes is what they check.
 */
#include "net/rest/rest_request.h"

#include <gmock/gmock.h>
#include <lz4frame.h>

#include "engine/core/lz4.h"
#include "net/rest/http_handles.h"
#include "net/rest/rest_bench.h"

namespace zarn::Moxa::Network {
namespace {

using namespace Rest;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

class RestRequests : public RestTest {
 protected:
  // The identity belongs to the service, and requests created with true as the third argument of
  // ResourceAt make use of it.
  Ref<Identity> Login(const std::string& token) {
    const auto identity = MakeRef<Identity>();
    identity->AccessToken = token;
    return rest->GetService("test")->Identity = identity;
  }
};

TEST_F(RestRequests, JoinServiceAndResource) {
  rest->GetService("slashes")->Url = peer.Url("/echo//");
  rest->GetService("empty");
  // A service without an address gives no request, just like a name never set up.
  EXPECT_FALSE(rest->ResourceAt("empty", "a"));
  EXPECT_FALSE(rest->ResourceAt("unheard", "a"));
  EXPECT_EQ(Echo(rest->ResourceAt("slashes", "//b/"))["path"].ToText(), "/echo/b/");
  // Slashes are merged between service and resource only: One drops the slash at the end of its
  // argument but keeps the leading one, hence the two in the middle.
  EXPECT_EQ(Echo(rest->ResourceAt("test", "b")->One("/7/"))["path"].ToText(), "/echo/b//7");
}

// As scripts hand them over.
class Literal : public Object, public ForeignValue {
 public:
  // The result is a reference, so both possible answers are members and outlive the call.
  const Any& As(Any::Kind kind) const override { return kind == Any::Kind::Json ? json : none; }

 private:
  const Any none, json = Json::Parse("[1, 2]");
};

TEST_F(RestRequests, EscapeWhatTheyAskFor) {
  const Json all = Echo(rest->ResourceAt("test", "b")
                            ->Page(2, 10)
                            ->Filter("name", "a&b=\"c\"")
                            ->Filter("level", 3)
                            ->Filter("ids", MakeRef<Literal>())
                            ->Query("q", "x#y&z= é"));
  // The three filters share one parameter, a JSON object in the order of the calls, in which the
  // number stays a number and the foreign value becomes an array. Page and Query make parameters
  // of their own.
  EXPECT_EQ(
      all["query"].Write(),
      R"({"page":"2","perPage":"10","filter":"{\"name\":\"a&b=\\\"c\\\"\",\"level\":3,\"ids\":[1,2]}","q":"x#y&z= é"})");
  EXPECT_EQ(Echo(rest->ResourceAt("test", "b")->SetPageSize(10))["path"].ToText(), "/echo/b/?perPage=10");
}

TEST_F(RestRequests, SendTheirHeadersInOrder) {
  Login("secret1");
  const auto request = rest->ResourceAt("test", "b", true)->AddHeader("extra", "1");
  // 1023 bytes are one too few for packing, so they arrive in full length; the 1024 below are sent
  // as LZ4 and shrink to less than 100.
  const Json first = Echo(request, "POST", std::string(1023, 'a'));
  EXPECT_EQ(first["size"].ToInt(), 1023);
  std::vector<std::string> names;
  for (const Json& name : first["names"].Items()) names.push_back(name.ToText());
  EXPECT_THAT(names, ElementsAre("Host", "Content-Type", "Accept", "Accept-Encoding", "Authorization", "msgseq", "extra",
                                 "Content-Length"));
  EXPECT_EQ(first["headers"]["Authorization"].ToText(), "Bearer secret1");

  const Json packed = Echo(rest->ResourceAt("test", "b"), "PUT", std::string(1024, 'a'));
  EXPECT_EQ(packed["headers"]["Content-Encoding"].ToText(), "lz4");
  EXPECT_LT(packed["size"].ToInt(), 100);
  // The number goes up by one from request to request. It belongs to the request and not to the
  // sending, so the repetition below carries the old one.
  EXPECT_EQ(packed["headers"]["msgseq"].ToInt(), first["headers"]["msgseq"].ToInt() + 1);
  EXPECT_EQ(packed["method"].ToText(), "PUT");
  EXPECT_EQ(Echo(request, "DELETE")["headers"]["msgseq"], first["headers"]["msgseq"]) << "the same request, sent again";
}

TEST_F(RestRequests, FailByTheirStatus) {
  std::vector<std::string> unclaimed;
  const auto handler = GameObject::Create()->AddComponent<RestErrorHandler>();
  handler->EventRestFailed.Add([&](const Ref<RestError>& error) { unclaimed.emplace_back(error->Kind()); });
  rest->ErrorHandler = handler;
  const auto Call = [&](int status, bool mute) {
    const auto request = rest->ResourceAt("test", "b")->Query("status", status)->WithTag("tag");
    return Wait(request->PerformAsync("GET", {}, mute)).Error;
  };
  const Ref<RestError> error = Call(404, false);
  // The address is shown without its query, although the request was sent with a status parameter.
  EXPECT_THAT(error->ToString(),
              HasSubstr("[NotFoundError] uri: " + peer.Url("/echo/b/") + ", tag: tag, status: 404, response: {"));
  EXPECT_EQ(Call(500, true)->Kind(), "RestError");
  EXPECT_EQ(Call(401, false)->Kind(), "UnauthorizedError");
  // The muted 500 is missing here: its caller still gets the error, but the handler isn't told.
  EXPECT_THAT(unclaimed, ElementsAre("NotFoundError", "UnauthorizedError"));
  EXPECT_EQ(RestErrorFactory::Create(-1, "text", std::nullopt, "u", false)->ToString(),
            "[ServerNotAvailableError] uri: u, tag: <EMPTY>, status: -1, response: <EMPTY>");

  rest->GetService("nobody")->Url = "http://127.0.0.1:1";
  const auto refused = Wait(rest->ResourceAt("nobody", "a")->MaxRetry(2)->PerformAsync("GET", {}));
  EXPECT_EQ(refused.Error->Status, -1);
  EXPECT_EQ(unclaimed.back(), "ServerNotAvailableError");
  EXPECT_EQ(bench.TakeErrors(), "Curl failed with result: COULDNT_CONNECT\n");
  size_t attempts = 0;
  // Moving one character past each hit lets the search find the next. MaxRetry(2) means two
  // attempts after the first, so 3 in the log, yet the bench got a single error.
  for (size_t at = 0; (at = log.find("Failed to request", at)) != std::string::npos; ++at) ++attempts;
  EXPECT_EQ(attempts, 3u);
}

TEST_F(RestRequests, NeedTheTokenThatTheyPromise) {
  Login("");
  int failures = 0;
  rest->ResourceAt("test", "b", true)
      ->Perform(
          "GET", {}, [](auto) { ADD_FAILURE(); },
          [&](const Ref<RestError>& error) {
            ++failures;
            EXPECT_EQ(error->Status, 401);
            EXPECT_EQ(error->Response, "UNAUTHORIZED");
            return false;
          });
  // No step of the main loop lies in between, so the failure must be reported within Perform
  // itself.
  EXPECT_EQ(failures, 1);
}

TEST_F(RestRequests, KeepSecretsFromOthers) {
  Login("secret1");
  // This is the same peer on the same port; the name localhost alone has to make it another
  // server.
  const std::string elsewhere = "http://localhost:" + std::to_string(peer.port) + "/echo/x?code=secret2&page=1";
  rest->GetService("test")->Url = peer.Url("");
  const auto Follow = [&](const std::string& target) {
    return Echo(rest->ResourceAt("test", "redirect", true)->Query("to", target)->AddHeader("x-token", "secret3"), "POST",
                R"({"name": "hero", "login": [{"password": "secret4"}]})");
  };
  // The address ends in an open parameter, so the resource name appended to it lands in "ignored"
  // and the target before it stays intact.
  rest->GetService("test")->Url = peer.Url("/redirect?to=" + EscapeQueryPart(elsewhere) + "&ignored=");
  const Json there = Follow(elsewhere);
  EXPECT_EQ(there["query"]["page"].ToText(), "1");
  EXPECT_FALSE(there["headers"].Has("Authorization"));
  EXPECT_FALSE(there["headers"].Has("x-token"));
  EXPECT_TRUE(there["headers"].Has("msgseq"));
  EXPECT_EQ(there["size"].ToInt(), 0) << "what was sent was meant for the first server";
  EXPECT_THAT(log, HasSubstr(R"({"name":"hero","login":[{"password":"***"}]})"));
  // What stands before the @ counts as user information, so the host is localhost, though the text
  // starts with the peer's own address. Comparing beginnings would take it for the first server
  // and send the secrets along.
  const std::string disguised = peer.Url("\\@localhost:" + std::to_string(peer.port) + "/echo/x");
  rest->GetService("test")->Url = peer.Url("/redirect?to=" + EscapeQueryPart(disguised) + "&ignored=");
  const Json behind = Follow("");
  EXPECT_EQ(behind["headers"]["Host"].ToText(), "localhost:" + std::to_string(peer.port));
  EXPECT_FALSE(behind["headers"].Has("Authorization"));
  EXPECT_FALSE(behind["headers"].Has("x-token")) << "what looks like the first server is a name for the other";
  EXPECT_THAT(log, HasSubstr("code=***&page=1"));
  // The token, the code, the header and the password all start with "secret", so one search covers
  // the four.
  EXPECT_THAT(log, Not(HasSubstr("secret")));

  rest->GetService("test")->Url = peer.Url("/redirect?to=" + EscapeQueryPart(peer.Url("/echo/home")) + "&ignored=");
  EXPECT_EQ(Follow("")["headers"]["Authorization"].ToText(), "Bearer secret1") << "the same server may know";
}

// Two gigabytes of nothing take 8 MB.
std::vector<uint8_t> MakeBomb() {
  LZ4F_cctx* context = nullptr;
  LZ4F_createCompressionContext(&context, LZ4F_VERSION);
  LZ4F_preferences_t preferences{};
  preferences.frameInfo.blockSizeID = LZ4F_max4MB;
  const std::vector<uint8_t> nothing(4 << 20);
  // 512 rounds of 4 MB make the two gigabytes. LZ4F_compressUpdate wants room for the worst case
  // of a round each time, so the buffer must still have that much free after 8 MB are written.
  std::vector<uint8_t> bomb(LZ4F_compressBound(nothing.size(), &preferences) * 4);
  size_t size = LZ4F_compressBegin(context, bomb.data(), bomb.size(), &preferences);
  for (int i = 0; i < 512; ++i) {
    uint8_t* end = bomb.data() + size;
    size += LZ4F_compressUpdate(context, end, bomb.size() - size, nothing.data(), nothing.size(), nullptr);
  }
  size += LZ4F_compressEnd(context, bomb.data() + size, bomb.size() - size, nullptr);
  LZ4F_freeCompressionContext(context);
  bomb.resize(size);
  return bomb;
}

TEST_F(RestRequests, UnpackRepliesOfAnHonestSize) {
  rest->GetService("mirror")->Url = peer.Url("/mirror?_Content-Encoding=lz4&status=");
  const auto Call = [&](const std::string& status, std::vector<uint8_t> body) {
    rest->GetService("mirror")->Url = peer.Url("/mirror?_content-encoding=lz4&status=" + status + "&x=");
    // Packing is switched off because the body is packed already; one of this size would otherwise
    // be packed a second time.
    return Wait(rest->ResourceAt("mirror", "")->SetAllowCompress(false)->PerformAsync("POST", std::move(body)));
  };
  const std::vector<uint8_t> packed = ToBytes(CompressLz4("it is gone"));
  // An error brings its text unpacked, whereas after a success the caller unpacks the body. For
  // the bomb and for damaged data both ways must end in no text at all, not in a part of it.
  EXPECT_EQ(Call("404", packed).Error->Response, "it is gone");
  EXPECT_EQ(UnpackBody(*Call("200", packed).Response->Easy), "it is gone");
  const std::vector<uint8_t> bomb = MakeBomb();
  EXPECT_EQ(Call("404", bomb).Error->Response, std::nullopt);
  EXPECT_EQ(UnpackBody(*Call("200", bomb).Response->Easy), std::nullopt);
  EXPECT_EQ(Call("500", ToBytes("damaged")).Error->Response, std::nullopt);
}

TEST_F(RestRequests, TellWhetherThePlayerWaits) {
  rest->OnRestLoading.Add([](bool on) { Bench::Note(on ? "loading" : "loaded"); });
  rest->OnRestHanging.Add([](bool on) { Bench::Note(on ? "hanging" : "moving"); });
  rest->CoolDown();
  // With the updater paused no reply can interfere while the steps let game time pass.
  updater->Pause(true);
  rest->GetService("slow")->Url = peer.Url("/bytes/10?wait=300&x=");  // no answer comes too early
  const auto background = rest->ResourceAt("slow", "b")->SetBackground(true)->PerformAsync("GET", {});
  MainLoop::Step(2);
  EXPECT_EQ(Bench::TakeNotes(), "");
  const auto foreground = rest->ResourceAt("slow", "b")->PerformAsync("GET", {});
  // After 0.8 s the player is told of loading, and by 2.8 s, five steps later, of hanging. The
  // background request stayed silent even after 2 s.
  for (int i = 0; i < 2; ++i) MainLoop::Step(0.4);
  EXPECT_EQ(Bench::TakeNotes(), "loading");
  for (int i = 0; i < 5; ++i) MainLoop::Step(0.4);
  EXPECT_EQ(Bench::TakeNotes(), "hanging");
  rest->OnApplicationPause(true);
  updater->Pause(false);
  // 20 s of game time outlast the cool-down in hardly any real time; the sleep that follows gives
  // the peer the real time that its delayed reply needs.
  for (int i = 0; i < 50; ++i) MainLoop::Step(0.4);
  std::this_thread::sleep_for(std::chrono::milliseconds(400));
  MainLoop::Step(0);
  EXPECT_FALSE(background.IsCompleted()) << "the game is in the background, though the cool-down is over";
  rest->OnApplicationPause(false);
  Wait(foreground);
  MainLoop::Step(0);
  EXPECT_EQ(Bench::TakeNotes(), "loaded moving");
}

class Screen : public Core::DelegatedBehaviour {};

TEST_F(RestRequests, EndWithTheirOwner) {
  const auto screen = GameObject::Create()->AddComponent<Screen>();
  rest->GetService("slow")->Url = peer.Url("/bytes/10?wait=5000&x=");
  std::string failure;
  DelegatedBehaviourHttpEx::Request(*screen, "slow", "")
      ->Perform(
          "GET", {}, [](auto) { ADD_FAILURE(); },
          [&](const Ref<RestError>& error) {
            failure = error->Kind();
            return true;
          });
  // This request is finished before its owner goes, so it must not add a second abort to the
  // errors.
  const auto done = DelegatedBehaviourHttpEx::Request(*screen, "test", "");
  Wait(done->PerformAsync("GET", {}));
  NamedObject::DestroyImmediate(Ptr<GameObject>(&screen->gameObject()));
  // The callback must not run inside DestroyImmediate; it comes with the next step.
  EXPECT_EQ(failure, "");
  MainLoop::Step(0);
  EXPECT_EQ(failure, "ServerNotAvailableError");
  EXPECT_EQ(bench.TakeErrors(), "Curl failed with result: ABORTED_BY_CALLBACK\n");
}

TEST_F(RestRequests, MayEndEverythingInTheirCallback) {
  const auto Call = [&](const char* name) {
    rest->ResourceAt("test", "b")
        ->Perform(
            "GET", {},
            [this, name](auto) {
              Bench::Note(name);
              // This destroys the updater while it is delivering the reply, so the code that
              // called back must not rely on it afterwards.
              NamedObject::DestroyImmediate(Ptr<GameObject>(&updater->gameObject()));
            },
            [](const Ref<RestError>& error) {
              Bench::Note(error->Kind());
              return true;
            });
  };
  Call("done");
  EXPECT_TRUE(StepUntil([&] { return !updater; }));
  EXPECT_EQ(Bench::TakeNotes(), "done");
  const auto late = rest->ResourceAt("test", "b");
  // The manager sits on an object of its own and still creates requests; it is the sending that
  // needs the updater.
  EXPECT_THROW(late->PerformAsync("GET", {}).Forget(), NullReferenceError);
}

}  // namespace
}  // namespace zarn::Moxa::Network

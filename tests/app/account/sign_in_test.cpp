/*
 * Puts the way online under strain: the client is stopped in each of its requests, started and
 * stopped at random, given failing, slow and silent services, and made to use kept or forgotten
 * tokens. Many tests begin as a guest with what was found dropped, so that the requests are made
 * again, and several end by checking for one single session. Two clocks matter here: steps of the
 * main loop are game time, while slow answers take real time, for which some waits sleep between
 * frames. The last test searches logs, files and caches for what must not be written there.
 */
#include <gmock/gmock.h>

#include <fstream>
#include <random>
#include <sstream>

#include "app/account/account_play.h"
#include "app/account/account_request.h"
#include "config/messages.h"
#include "engine/core/log.h"
#include "framework/debug/log_tool.h"
#include "net/rest/curl/curl_log.h"
#include "orvane/orvservice/account/account.pb.h"

namespace zarn {
namespace {

using GamePlay::Account::AccountCache;
using ::orvane::orvservice::account::ApiAuthSMSResponse;
using testing::HasSubstr;
using testing::Not;

// What a player goes through on the way online.
class SignIn : public Accounts {
 protected:
  struct Step {
    const char *path, *call;
  };
  static constexpr Step steps[] = {{"/locale", "GET /locale"},
                                   {"/list/world/", "GET /list/world/"},
                                   {"/account/guest/", "POST /account/guest/"},
                                   {"/world/Auth/", "GET /world/Auth/"},
                                   {"/world/UserCanceled/", "POST /world/UserCanceled/"},
                                   {"/connect", "GET /connect"}};

  // The game looks for the services by itself, too.
  SignIn() {
    play.Reach("SceneLogin");
    // Otherwise that search might still run when a test begins to count calls or to stop the
    // client.
    play.Until([] { return Manager()->ServiceLoader()->World != nullptr; });
  }

  static bool IsAsked() { return Play::IsOpen("AccountAuthUI"); }

  // Frames as long as those of a player, where a time-out matters.
  static void Live(const std::function<bool()>& condition) {
    // Gives up quietly after a minute, so the caller has to check the condition itself.
    const auto patience = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (!condition() && std::chrono::steady_clock::now() < patience) {
      MainLoop::Step(1.0 / 60);
      // Each step of 16.7 ms of game time takes at least 15 ms of real time, so the two run nearly
      // alike.
      usleep(15'000);
    }
  }

  // The player is online, by one connection, and nothing stands in the way.
  void ExpectOneSession() {
    Live([] { return IsOnline() && EventSystem::Current()->isOpen; });  // a busy machine's services answer late
    // Leaves time for a second connection, or a window, to turn up.
    Wait(1);
    EXPECT_TRUE(IsOnline());
    EXPECT_EQ(Report()["online"].Items().size(), 1u);
    EXPECT_EQ(Play::TopWindow(), "Login");
  }
};

TEST_F(SignIn, CanBeLeftInEachWait) {
  for (const Step& step : steps) {
    SCOPED_TRACE(step.path);
    Manager()->StopCommunication();
    BeginAsGuest();
    const int before = CountCalls(step.call);
    // Holds back one answer for 0.3 s. The count tells when the request has arrived, so the stop
    // falls into that wait.
    Tell(std::string(R"({"rule": {"times": 1, "wait": 0.3, "path": ")") + step.path + "\"}}");
    Manager()->StartCommunicationAsync();
    play.Until([&] { return CountCalls(step.call) > before; });
    Manager()->StopCommunication();
    EXPECT_EQ(Manager()->ConnectionStatus(), ConnectionStatus::Offline);
    // Started again at once, while the held answer may still be on its way; it must not lead to a
    // second session.
    Manager()->StartCommunicationAsync();
    ExpectOneSession();
  }
}

TEST_F(SignIn, TakesItsWindowAlong) {
  for (int i = 0; i < 3; ++i) {
    const Task<bool> isOnline = Manager()->JsStartCommunicationAsync();
    play.Until([] { return Play::IsOpen("AccountAuthUI"); });
    // The stop closes the window and completes the task, which is why its result can be read
    // without waiting.
    Manager()->StopCommunication();
    EXPECT_EQ(Play::TopWindow(), "Login");
    EXPECT_FALSE(isOnline.Result());
  }
  SignInByPhone("13812345678");
}

TEST_F(SignIn, SurvivesAThousandStopsAndStarts) {
  std::mt19937 random(1);
  BeginAsGuest();
  const auto isHardlyReached = [&](const Step& step) { return CountCalls(step.call) <= 10; };
  // At least 1000 rounds, and up to 5000 while a request has been seen 10 times or less, since how
  // far a start gets depends on the machine.
  for (int i = 0; i < 1000 || (i < 5000 && std::ranges::any_of(steps, isHardlyReached)); ++i) {
    if (random() % 20 == 0) BeginAsGuest();
    if (random() % 2 == 0) Manager()->StartCommunicationAsync();
    else Manager()->StopCommunication();
    // Each eighth round lasts up to 79 frames, the others up to 11, so some starts get far and
    // many are cut short.
    const uint32_t most = i % 8 == 0 ? 80 : 12;
    for (uint32_t frames = random() % most; frames-- > 0;) MainLoop::Step(1.0 / 60);
  }
  for (const Step& step : steps) EXPECT_FALSE(isHardlyReached(step)) << step.call;
  Manager()->StopCommunication();
  // Who hears that it ended may start again at once.
  Manager()->OnConnectionStatusChanged.Add([hasRestarted = false](ConnectionStatus status) mutable {
    // The flag allows one restart from inside the notification; without it the handler would start
    // again on each later stop.
    if (status == ConnectionStatus::Offline && !std::exchange(hasRestarted, true)) Manager()->StartCommunicationAsync();
  });
  Manager()->StartCommunicationAsync();
  Manager()->StopCommunication();
  ExpectOneSession();
}

// Whatever a service does, the player is told, can go on without it, and gets in once it is well again.
TEST_F(SignIn, FailsWithAMessageAndAWayOn) {
  play.Script("CS.SettingsManager.Instance.MiscSettings.Language = 'chs', CS.Moxa.Locale.LocaleInitializer.Instance.Init()");
  // Six failures in each of six requests make 36 rounds. A rule without "times" holds until the
  // service is told to be honest.
  for (const char* failure : {R"("status": 500)", R"("status": 401)", R"("error": "ERROR_DB")", R"("hang_up": 1)",
                              R"("half": 1)", R"("body": "\u00ff\u0001")"}) {
    for (const Step& step : steps) {
      SCOPED_TRACE(std::string(step.path) + ": " + failure);
      Manager()->StopCommunication();
      BeginAsGuest();
      Tell(std::string(R"({"rule": {"path": ")") + step.path + "\", " + failure + "}}");
      Tap("Login", "Start");
      // Any hint but the one for connecting means that the attempt has ended.
      play.Until([&] { return TextOf("Login", "Hint") != Translate("login.connecting"); });
      EXPECT_EQ(TextOf("Login", "Hint"), "服务器没有响应，请检查网络");
      EXPECT_TRUE(
          play.Script<bool>("CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Offline').gameObject.activeSelf"));
      Tell(R"({"honest": 1})");
      Manager()->StartCommunicationAsync();
      ExpectOneSession();
    }
  }
  play.TakeErrors();
}

// Otherwise they would be taken out of a fight once the services answer.
TEST_F(SignIn, IsOverForWhoPlaysOffline) {
  Tell(R"({"rule": {"path": "/world/Auth/", "status": 500, "times": 1}})");
  Tap("Login", "Start");
  Tap("AccountAuthUI", "Panel/Guest");
  play.Until([&] { return TextOf("Login", "Hint") == Translate("services.silent"); });
  // The slow answer keeps the second attempt open while Offline is tapped. It must not bring the
  // player online later on.
  Tell(R"({"rule": {"path": "/world/Auth/", "wait": 1}})");
  Tap("Login", "Start");
  Tap("Login", "Offline");
  play.Reach("SceneLobby");
  EXPECT_EQ(Manager()->ConnectionStatus(), ConnectionStatus::Offline);
  play.TakeErrors();
}

TEST_F(SignIn, IsNotAskedForWithoutANetwork) {
  Tell(R"({"rule": {"path": "/locale", "hang_up": 1}})");
  Restart();
  Tap("Message", "Panel/Yes");  // to try again
  play.Reach("SceneLogin");
  Tap("Message", "Panel/No");
  play.Reach("SceneLobby");
  Wait(5);
  EXPECT_FALSE(Play::IsOpen("Message"));
  play.TakeErrors();
}

// What came of a call; empty when all is well.
template <class T> std::string ErrorOf(Play& play, const Task<T>& call) {
  play.Until([&] { return call.IsCompleted(); });
  try {
    call.Result();
    return "";
  } catch (const Error& error) {
    return error.what();
  }
}

TEST_F(SignIn, EachCallEndsWhateverItIsAnswered) {
  using GamePlay::Account::AccountRequest;
  BeginAsGuest();
  Manager()->StartCommunicationAsync();
  // Signed in first, so that calls which need a session fail by what is done to them below and not
  // for lack of one.
  ExpectOneSession();
  const Ref owner(GameObject::Create("Owner")->AddComponent<Moxa::Core::DelegatedBehaviour>());
  const std::string phone = "13812345678", id = "110101199001011234";
  // Kept as functions, because each call is made anew for each of the six failures: 48 calls in
  // all, each of which has to end with an error.
  const std::pair<const char*, std::function<std::string()>> calls[] = {
      {"exist", [&] { return ErrorOf(play, AccountRequest::CheckAccountExistAsync(owner, "phone", phone, {})); }},
      {"send/sms", [&] { return ErrorOf(play, AccountRequest::SendSmsAsync(owner, phone, {})); }},
      {"auth/sms", [&] { return ErrorOf(play, AccountRequest::AuthSmsAsync(owner, phone, "0000", {})); }},
      {"profile", [&] { return ErrorOf(play, AccountRequest::GetAccountProfileAsync(owner, "token", {})); }},
      {"bind", [&] { return ErrorOf(play, AccountRequest::BindAccountAsync(owner, "phone", phone, "token", {})); }},
      {"apply", [&] { return ErrorOf(play, AccountRequest::ApplyTransfer(owner, phone, "张三", id, {})); }},
      {"transfer sms",
       [&] { return ErrorOf(play, AccountRequest::SendTransferSmsAsync(owner, phone, "张三", id, "1", {})); }},
      {"transfer", [&] { return ErrorOf(play, AccountRequest::Transfer(owner, "1", "0000", {})); }}};
  for (const char* failure : {R"("status": 401)", R"("status": 500)", R"("error": "ERROR_DB")", R"("hang_up": 1)",
                              R"("half": 1)", R"("body": "\u00ff\u0001")"}) {
    Tell(std::string(R"({"rule": {"path": "/", )") + failure + "}}");
    for (const auto& [name, call] : calls) EXPECT_NE(call(), "") << name << ": " << failure;
  }
  Tell(R"({"honest": 1})");
  std::string* const urls[] = {&Moxa::Network::Rest::RestManager::Instance()->GetService("account")->Url,
                               &Moxa::Network::Rest::RestManager::Instance()->GetService("world")->Url};
  const std::string open[] = {*urls[0], *urls[1]};
  *urls[0] = *urls[1] = "https://127.0.0.1:1/";  // where nobody listens
  for (const auto& [name, call] : calls) EXPECT_NE(call(), "") << name;
  *urls[0] = open[0], *urls[1] = open[1];
  // With the addresses back two calls succeed, so the failures above came from the services and
  // not from the calls.
  EXPECT_EQ(calls[0].second(), "");
  EXPECT_EQ(calls[1].second(), "");
  play.TakeErrors();
}

TEST_F(SignIn, WaitsForSlowServices) {
  BeginAsGuest();
  Tell(R"({"rule": {"path": "/", "wait": 0.7}})");
  Manager()->StartCommunicationAsync();
  // Every answer takes 0.7 s of real time, for which steps alone would run too fast.
  Live([] { return IsOnline(); });
  ExpectOneSession();
}

TEST_F(SignIn, EndsWhenAServiceIsSilent) {
  BeginAsGuest();
  Tell(R"({"rule": {"path": "/world/Auth/", "silent": 1}})");
  const Task<bool> isOnline = Manager()->JsStartCommunicationAsync();
  Live([&] { return isOnline.IsCompleted(); });
  EXPECT_FALSE(isOnline.Result());
  play.TakeErrors();
}

// ---- What is kept

TEST_F(SignIn, UsesWhatItKeptForADay) {
  constexpr int64_t day = 86400;
  BeginAsGuest();
  Manager()->StartCommunicationAsync();
  play.Until([] { return IsOnline(); });
  const std::filesystem::path file = play.folder / "data/AccountData";
  // Writes a token with this end and reads it back, so it tells whether such a token is still
  // used.
  const auto restore = [&](int64_t expire) {
    ApiAuthSMSResponse reply;
    reply.set_token("t");
    reply.set_expire(expire);
    AccountCache::SignIn(reply);
    return AccountCache::Restore<ApiAuthSMSResponse>();
  };
  // Stops the clock, so that now stays exact to the second; it has to be put back before the test
  // ends.
  const auto stopwatch = std::exchange(MachineClock::stopwatch, [] { return int64_t{0}; });
  const int64_t now = Moxa::GameTime::utc();
  // Exactly 86400 s left is enough, 86399 is not, and 0 means no end. A token refused for its age
  // is deleted too, so the last call writes the file again for the checks below.
  EXPECT_TRUE(restore(now + day));
  EXPECT_TRUE(restore(0)) << "it never ends";
  EXPECT_FALSE(restore(now + day - 1));
  EXPECT_FALSE(std::filesystem::exists(file));
  EXPECT_TRUE(restore(now + 2 * day));
  MachineClock::stopwatch = stopwatch;

  auto& address = Moxa::Network::Rest::RestManager::Instance()->GetService("account")->Url;
  const std::string own = std::exchange(address, "https://elsewhere");
  // Refused for another address, but kept: the file must not be deleted as in the case above.
  EXPECT_FALSE(AccountCache::Restore<ApiAuthSMSResponse>());
  address = own;
  EXPECT_TRUE(AccountCache::Restore<ApiAuthSMSResponse>()) << "it was kept for its own service";
  std::filesystem::resize_file(file, std::filesystem::file_size(file) / 2);
  EXPECT_FALSE(AccountCache::Restore<ApiAuthSMSResponse>());
}

TEST_F(SignIn, HappensAnewOnceTheServicesHaveForgottenThePlayer) {
  BeginAsGuest();
  Manager()->StartCommunicationAsync();
  play.Until([] { return IsOnline(); });
  const std::string id = Report()["online"].Items()[0].ToText();
  Tell(R"({"forget_tokens": 1})");
  Restart();
  play.Reach("SceneLogin");
  SdkManager::Instance()->SetSelectAuthChannel("guest");
  Manager()->StartCommunicationAsync();
  ExpectOneSession();
  // The same id: the guest is recognised without the forgotten token.
  EXPECT_EQ(Report()["online"].Items()[0].ToText(), id);

  const auto call = [&] {
    play.Script(
        "answer = '', require('lib/services').post('GetTeam').then(() => answer = 'well', error => answer = error.message)");
    // Ends in one of two ways: an answer, or the window that asks for a sign-in, which leaves the
    // answer empty.
    play.Until([&] { return IsAsked() || !play.Script<std::string>("answer").empty(); });
    return play.Script<std::string>("answer");
  };
  Tell(R"({"forget_tokens": 1})");
  EXPECT_EQ(call(), "well") << "guests need no window";

  Manager()->StopCommunication();
  EXPECT_NE(SdkManager::Instance()->GetAccountName(), "");
  SdkManager::ClearAccountEntry();
  EXPECT_EQ(SdkManager::Instance()->GetAccountName(), "");
  const auto reason = [&] { return TextOf("AccountAuthUI", "Panel/Tip"); };
  Tap("Login", "Start");
  play.Until([&] { return IsAsked(); });
  EXPECT_EQ(reason(), "");
  EnterCode("13812345678");
  play.Reach("SceneLobby");
  Tell(R"({"forget_tokens": 1})");
  EXPECT_EQ(call(), "") << "the player is asked to sign in";
  EXPECT_EQ(reason(), Translate("account.ended"));
  EnterCode("13812345678");
  // The call made before the window opened is answered now, so it was held back and not lost.
  play.Until([&] { return play.Script<std::string>("answer") == "well"; });
}

TEST_F(SignIn, ComesBackToServicesThatHaveForgottenThePlayer) {
  BeginAsGuest();
  Tap("Login", "Start");
  play.Until([] { return Play::TopWindow() == "Lobby"; });
  // One retry, so that the socket gives up soon and the client has to sign in again.
  Manager()->ConnectService()->Messenger()->ConnectionStrategy()->MaxRetryCount = 1;
  Tell(R"({"forget_tokens": 1, "break_sockets": null})");
  play.Until([] { return !IsOnline(); });
  play.Until([] { return IsOnline(); });
  play.TakeErrors();
}

// ---- Secrets

std::string ReadAll(const std::filesystem::path& folder) {
  std::ostringstream all;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    if (entry.is_regular_file()) all << std::ifstream(entry.path()).rdbuf();
  }
  return all.str();
}

TEST_F(SignIn, KeepsSecrets) {
  using namespace CurlBind;
  Tell(R"({"set": {"switches": {"guest": true, "nppa": true}}})");
  // All that developers can see
  const CurlLog::Sink quiet = CurlLog::LogFunction;
  CurlLog::LogFunction = CurlLog::LogDebugFunction = CurlLog::LogWarningFunction = nullptr;
  CurlPackCache::s_Enable = true;
  // Joins the log, the error cache, each file of the player and the cached requests, and returns
  // the secrets named by the service that occur in it.
  const auto found = [&] {
    std::string shown = play.log + Moxa::Debug::LogTool::DumpErrorCache() + ReadAll(play.folder);
    for (const auto& [key, text] : CurlPackCache::ContentCache) shown += text;
    std::vector<std::string> secrets;
    const Json report = Report();
    for (const Json& secret : report["secrets"].Items()) {
      if (shown.find(secret.ToText()) != std::string::npos) secrets.push_back(secret.ToText());
    }
    return secrets;
  };

  const auto expectOwnersOnly = [&](const char* name) {
    using std::filesystem::perms;
    EXPECT_EQ(std::filesystem::status(play.folder / "data" / name).permissions(), perms::owner_read | perms::owner_write)
        << name;
  };

  BeginAsGuest();
  Manager()->StartCommunicationAsync();
  play.Until([] { return IsOnline(); });
  expectOwnersOnly("GuestData");
  expectOwnersOnly("GuestID");
  Manager()->StopCommunication();
  SdkManager::ClearAccountEntry();

  EnterPhone("13812345678");
  play.Until([] { return Play::IsOpen("Identification"); });
  play.Script(
      "window = CS.Moxa.UI.UIManager.Instance.TopWindow; window.inputName.text = '张三';"
      "window.inputIdNumber.text = '110101199001011234'");
  // The first attempt to identify fails, so the way an error is reported is searched too, with
  // name and number in the request.
  Tell(R"({"rule": {"path": "/world/NppaVerifyIdcard/", "status": 500, "times": 1}})");
  Tap("Identification", "Panel/Identify");
  Wait(1);
  Tap("Identification", "Panel/Identify");
  play.Reach("SceneLobby");
  expectOwnersOnly("AccountData");
  Tell(R"({"forget_tokens": 1})");
  play.Script("require('lib/services').post('GetTeam').catch(() => {})");
  Wait(1);
  // Two guards against a search of nothing: the log must hold requests, and the service must have
  // named at least seven secrets.
  EXPECT_THAT(play.log, HasSubstr("/account/auth/sms/")) << "nothing is looked at";
  EXPECT_GE(Report()["secrets"].Items().size(), 7u);
  EXPECT_THAT(found(), testing::IsEmpty());

  const Json report = Report();
  // Writes one secret to the log on purpose. The search has to find exactly this one, which shows
  // that its empty result above means something.
  Log(LogLevel::Info, "Test", "planted: " + report["secrets"].Items()[1].ToText());
  EXPECT_THAT(found(), testing::SizeIs(1));

  CurlPackCache::s_Enable = false;
  CurlLog::LogFunction = CurlLog::LogDebugFunction = CurlLog::LogWarningFunction = quiet;
  play.TakeErrors();
}

}  // namespace
}  // namespace zarn

/*
 * Runs the client against a test service and taps through signing in, signing out, guest play,
 * uploads and broken connections. Services points the client at the test service before Play
 * starts it; Tell then changes how the service behaves and Report tells what it saw. Tests act
 * through windows where a player would, and wait with play.Until or play.Reach because answers
 * take frames to arrive.
 */
#include <gmock/gmock.h>
#include <sys/stat.h>

#include <fstream>

#include "app/account/communication_manager.h"
#include "app/account/sdk_manager.h"
#include "app/account/windows/account_auth_ui.h"
#include "engine/ui/events/event_system.h"
#include "framework/native/host_info.h"
#include "net/rest/rest_manager.h"
#include "play.h"
#include "service/service.h"

namespace zarn {
namespace {

using testing::HasSubstr;
using testing::Not;
using Window = GamePlay::Account::AccountAuthUI;

// The whole client beside all services.
class Accounts : public testing::Test {
 protected:
  struct Services {
    TestService& service = TestService::Get();
    // The service is shared by the tests, so it is reset before each one; otherwise calls counted
    // here could stem from an earlier test.
    Services() {
      service.Control(R"({"reset": 1})");
      Moxa::Native::HostInfo::arguments = {"services=" + service.Url("/locale")};
    }
    ~Services() { Moxa::Native::HostInfo::arguments.clear(); }
  };

  // Members are built in this order and destroyed in reverse. The address of the services has to
  // stand in the arguments before Play exists, and stays there until Play is gone.
  Services services;
  Play play;

  void Tell(const std::string& order) { services.service.Control(order); }
  Json Report() const { return services.service.Report(); }
  // An entry counts only if its whole text equals the call, method and path included.
  int CountCalls(const std::string& call) const {
    int count = 0;
    const Json report = Report();
    for (const Json& entry : report["calls"].Items()) count += entry.ToText() == call ? 1 : 0;
    return count;
  }

  // Windows don't react while the game waits for an answer.
  void Tap(const std::string& window, const std::string& button) {
    play.Until([&] { return Play::IsOpen(window) && EventSystem::Current()->isOpen; });
    play.Tap(window, button);
  }
  static Ptr<Window> SignInWindow() { return Cast<Window>(Moxa::UI::UIManager::Instance()->FindWindow("AccountAuthUI")); }
  static bool IsOnline() {
    // There may be no manager, for which the answer is simply false.
    const auto manager = CommunicationManager::Instance();
    return manager && manager->ConnectionStatus() == ConnectionStatus::Online;
  }

  // Needs a client that shows the login window and has no sign-in stored, for otherwise
  // AccountAuthUI would not open. The code is not typed here: after GetCode the test waits until
  // the field has been filled, and only then signs in.
  void SignInByPhone(const std::string& phone) {
    Tap("Login", "Start");
    play.Until([] { return Play::TopWindow() == "AccountAuthUI"; });
    SignInWindow()->inputPhoneNumber->SetText(phone);
    Tap("AccountAuthUI", "Panel/Code/GetCode");
    play.Until([] { return !SignInWindow()->inputAuthCode->text().empty(); });
    Tap("AccountAuthUI", "Panel/Agreements");
    Tap("AccountAuthUI", "Panel/SignIn");
    play.Reach("SceneLobby");
  }
  // The services run on and the folder of the player stays, so what the next start knows comes
  // from disk or from the service.
  void Restart() {
    play.Stop();
    play.Start();
  }
};

TEST_F(Accounts, PlayersSignInOnceByPhone) {
  SignInByPhone("13812345678");
  EXPECT_TRUE(IsOnline());
  const uint64_t id = SdkManager::Instance()->GetCurrentAccountID();
  EXPECT_TRUE(std::filesystem::exists(play.folder / "data" / std::to_string(id)));
  EXPECT_EQ(SdkManager::Instance()->GetAccountName(), "138****5678");

  // The next start needs no window, and nobody else may read what it needs.
  struct stat status;
  ASSERT_EQ(stat((play.folder / "data/AccountData").c_str(), &status), 0);
  EXPECT_EQ(status.st_mode & 0777, 0600u);
  Restart();
  Tap("Login", "Start");
  play.Reach("SceneLobby");
  EXPECT_TRUE(IsOnline());
  // Still one after two starts: the second sign-in used what the first had stored and asked for no
  // new code by phone.
  EXPECT_EQ(CountCalls("POST /account/auth/sms/"), 1);

  // The service lists what must not appear in the log. The lower bound matters, since the loop
  // would pass on an empty list without checking anything.
  const Json secrets = Report()["secrets"];
  EXPECT_GE(secrets.Items().size(), 3u);
  for (const Json& secret : secrets.Items()) EXPECT_THAT(play.log, Not(HasSubstr(secret.ToText())));
}

TEST_F(Accounts, GuestsTakeTheirProgressAlong) {
  Restart();
  play.Reach("SceneLogin");
  // Written before anybody has signed in; the guest must find this 7 in his save afterwards.
  play.Script("require('lib/saves').choose(1).set('gold', 7)");
  Tap("Login", "Start");
  Tap("AccountAuthUI", "Panel/Guest");
  play.Reach("SceneLobby");
  EXPECT_TRUE(SdkManager::Instance()->IsGuest);
  EXPECT_EQ(play.Script<int>("require('lib/saves').active().get('gold')"), 7);

  // After signing out a new player begins, who may be somebody else.
  Tap("Lobby", "Account");
  Tap("Account", "Panel/SignOut");
  play.Reach("SceneLogin");
  EXPECT_EQ(SdkManager::Instance()->GetCurrentAccountID(), 0u);
  // String() makes the text "undefined" of a missing value, so that it can be compared like any
  // other answer.
  EXPECT_EQ(play.Script<std::string>("String(require('lib/saves').active().get('gold'))"), "undefined");
  SignInByPhone("13912345678");
  EXPECT_EQ(play.Script<std::string>("String(require('lib/saves').active().get('gold'))"), "undefined");
}

TEST_F(Accounts, ASecondDeviceSignsThePlayerOut) {
  SignInByPhone("13812345678");
  // The service pushes this on its own, without a request from the client.
  Tell(R"({"push": {"type": "orvservice.connect.KickoutNotify", "message": {"reason": 1}}})");
  Tap("Message", "Panel/Yes");
  play.Reach("SceneLogin");
  EXPECT_EQ(CommunicationManager::Instance()->ConnectionStatus(), ConnectionStatus::Offline);
  // No phone number is needed here: being signed out by another device leaves the stored sign-in
  // usable.
  Tap("Login", "Start");
  play.Reach("SceneLobby");
  EXPECT_TRUE(IsOnline());
}

TEST_F(Accounts, WhoCantSignInPlaysAlone) {
  Tell(R"({"rule": {"path": "/account/guest/", "status": 500}})");
  Tap("Login", "Start");
  Tap("AccountAuthUI", "Panel/Guest");
  // Going back before the call has reached the service would test a cancelled sign-in instead of a
  // refused one.
  play.Until([&] { return CountCalls("POST /account/guest/") > 0; });
  Tap("AccountAuthUI", "Panel/Back");
  Tap("Login", "Offline");
  play.Reach("SceneLobby");
  EXPECT_FALSE(IsOnline());
  play.TakeErrors();
}

TEST_F(Accounts, SavesGoOnAtTheServices) {
  SignInByPhone("13812345678");
  const auto gold = [&] { return play.Script<int>("require('lib/saves').active().get('gold')"); };
  play.Script("require('lib/saves').choose(1).set('gold', 7)");
  Tap("Lobby", "Account");
  Tap("Account", "Panel/Upload");
  // The upload has to arrive before gold becomes 9, or the service might keep the 9 and the
  // download could no longer be told from the local save.
  play.Until([&] { return CountCalls("POST /world/UploadClientSaveFile/") == 1; });
  play.Script("require('lib/saves').active().set('gold', 9)");
  Tap("Account", "Panel/Download");
  Tap("Message", "Panel/No");  // what was played since stays
  EXPECT_EQ(gold(), 9);
  Tap("Account", "Panel/Download");
  Tap("Message", "Panel/Yes");
  // 7 was uploaded and 9 was played since. "No" left the 9, "Yes" replaces it with the 7.
  play.Until([&] { return gold() == 7; });
}

// One session at most, however often and whenever it is stopped.
TEST_F(Accounts, TheWayOnlineCanBeLeftAnywhere) {
  play.Reach("SceneLogin");
  const auto manager = CommunicationManager::Instance();
  SdkManager::Instance()->SetSelectAuthChannel("guest");
  // Each round stops one frame later than the last, from 0 to 59 frames, so that the stop meets
  // the connection at different stages. The second start in a row must not open another session.
  for (int frames = 0; frames < 60; ++frames) {
    manager->StartCommunicationAsync();
    manager->StartCommunicationAsync();
    for (int frame = 0; frame < frames; ++frame) MainLoop::Step(1.0 / 60);
    manager->StopCommunication();
    EXPECT_EQ(manager->ConnectionStatus(), ConnectionStatus::Offline);
  }
  // Who hears that it ended may start again at once.
  bool hasRestarted = false;
  manager->OnConnectionStatusChanged.Add([&](ConnectionStatus status) {
    // exchange returns the old value, so only the first Offline starts again. The status is tested
    // first, or another status would use up this one chance.
    if (status == ConnectionStatus::Offline && !std::exchange(hasRestarted, true)) manager->StartCommunicationAsync();
  });
  manager->StartCommunicationAsync();
  manager->StopCommunication();
  play.Until([] { return IsOnline(); });
  EXPECT_EQ(Play::TopWindow(), "Login");
  // After the 120 starts of the loop, the one that was stopped and the one from the listener, the
  // service must see a single session.
  EXPECT_EQ(Report()["online"].Items().size(), 1u);
}

}  // namespace
}  // namespace zarn

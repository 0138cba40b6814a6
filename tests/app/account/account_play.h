/*
 * Runs a whole game client against a test service, so that tests can act like a player: tap
 * buttons, fill in fields through scripts and step the main loop until something shows. Orders to
 * the service and its report of calls are the other way in, for failures and for counting. The
 * service is reset once per test, before the client is built, and keeps its state when the client
 * alone is restarted.
 */
#pragma once

#include "app/account/account_cache.h"
#include "app/account/communication_manager.h"
#include "app/account/sdk_manager.h"
#include "app/account/windows/account_auth_ui.h"
#include "app/client/play.h"
#include "engine/ui/events/event_system.h"
#include "framework/native/host_info.h"
#include "net/rest/rest_manager.h"
#include "service/service.h"

namespace zarn {

// The whole client beside all services.
class Accounts : public testing::Test {
 protected:
  struct Services {
    TestService& service = TestService::Get();
    Services() {
      service.Control(R"({"reset": 1})");
      Moxa::Native::HostInfo::arguments = {"services=" + service.Url("/locale")};
    }
    ~Services() { Moxa::Native::HostInfo::arguments.clear(); }
  };

  // Must stay above play: members are built in order, so the service is reset and its address set
  // before the client exists, and the arguments are cleared only after the client is gone.
  Services services;
  Play play;

  Accounts() { Workers::areUsed = true; }

  void Tell(const std::string& order) { services.service.Control(order); }
  Json Report() const { return services.service.Report(); }
  int CountCalls(const std::string& call) const {
    int count = 0;
    const Json report = Report();
    for (const Json& entry : report["calls"].Items()) count += entry.ToText() == call ? 1 : 0;
    return count;
  }

  void Wait(double seconds) {
    // Game time, not real time: 1 second is about 60 frames, run as fast as the machine can.
    for (double passed = 0; passed < seconds; passed += 1.0 / 60) MainLoop::Step(1.0 / 60);
  }
  // Windows don't react while the game waits for an answer.
  void Tap(const std::string& window, const std::string& button) {
    play.Until([&] { return Play::IsOpen(window) && EventSystem::Current()->isOpen; });
    play.Tap(window, button);
  }
  std::string TextOf(const std::string& window, const std::string& path) {
    // The arguments go into the script as they are, so a single quote in one would break it.
    return play.Script<std::string>("CS.Moxa.UI.UIManager.Instance.FindWindow('" + window + "').transform.Find('" + path +
                                    "').GetComponent(CS.Label).text");
  }
  std::string Translate(const std::string& key) {
    return play.Script<std::string>("require('lib/window').translate('" + key + "')");
  }

  static Ptr<GamePlay::Account::AccountAuthUI> SignInWindow() {
    return Cast<GamePlay::Account::AccountAuthUI>(Moxa::UI::UIManager::Instance()->FindWindow("AccountAuthUI"));
  }
  static Ref<CommunicationManager> Manager() { return Ref(CommunicationManager::Instance()); }
  static bool IsOnline() {
    // No manager counts as offline, so this can be polled while the client restarts.
    const auto manager = CommunicationManager::Instance();
    return manager && manager->ConnectionStatus() == ConnectionStatus::Online;
  }

  // Until the sign-in is on its way.
  void EnterPhone(const std::string& phone) {
    Tap("Login", "Start");
    EnterCode(phone);
  }
  void EnterCode(const std::string& phone) {
    play.Until([] { return Play::IsOpen("AccountAuthUI"); });
    SignInWindow()->inputPhoneNumber->SetText(phone);
    Tap("AccountAuthUI", "Panel/Code/GetCode");
    // Nothing types the code here; the field is filled after GetCode, so the test waits until it
    // holds something.
    play.Until([] { return !SignInWindow()->inputAuthCode->text().empty(); });
    Tap("AccountAuthUI", "Panel/Agreements");
    Tap("AccountAuthUI", "Panel/SignIn");
  }
  void SignInByPhone(const std::string& phone) {
    EnterPhone(phone);
    play.Reach("SceneLobby");
  }
  void Identify(const std::string& number) {
    play.Until([] { return Play::IsOpen("Identification"); });
    play.Script(
        "window = CS.Moxa.UI.UIManager.Instance.TopWindow; window.inputName.text = '张三';"
        "window.inputIdNumber.text = '" +
        number + "'");
    Tap("Identification", "Panel/Identify");
    play.Reach("SceneLobby");
  }
  // What the game keeps of the player.
  void SetGold(int gold) { play.Script("require('lib/saves').choose(1).set('gold', " + std::to_string(gold) + ")"); }
  std::string Gold() { return play.Script<std::string>("String(require('lib/saves').active().get('gold'))"); }

  void Restart() {
    play.Stop();
    play.Start();
  }

  // Makes the same player sign in without windows, from the very beginning.
  static void BeginAsGuest() {
    GamePlay::Account::AccountCache::Forget();
    Moxa::Network::Rest::RestManager::Instance()->GetService("world")->Identity = nullptr;
    SdkManager::Instance()->SetSelectAuthChannel("guest");
    const auto manager = CommunicationManager::Instance();
    // With the entry and the world dropped, the next start has to look up the services again
    // instead of using what it found.
    manager->LocaleLoader()->Entry = nullptr;
    manager->ServiceLoader()->World = nullptr;
  }
};

}  // namespace zarn

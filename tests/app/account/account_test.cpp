/*
 * Plays the account side of the game through its windows: signing in by phone or as a guest,
 * signing out, changing the phone, being identified, kicked out or deleted, and storing saves at
 * the services. Tests arrange the service with orders, tap their way through and then check the
 * scene, the account id, the saved gold or the number of calls. The gold stands for a player's
 * progress, so it shows whose save is active. Where the account changes under a played save, the
 * game passes through ScenePatch and Start has to be tapped again.
 */
#include <gmock/gmock.h>

#include "app/account/account_play.h"
#include "host/settings/settings_manager.h"

namespace zarn {
namespace {

TEST_F(Accounts, SignInOnceByPhone) {
  SignInByPhone("13812345678");
  EXPECT_TRUE(IsOnline());
  const uint64_t id = SdkManager::Instance()->GetCurrentAccountID();
  EXPECT_TRUE(std::filesystem::exists(play.folder / "data" / std::to_string(id)));
  EXPECT_EQ(SdkManager::Instance()->GetAccountName(), "138****5678");

  Restart();
  Tap("Login", "Start");
  play.Reach("SceneLobby");
  EXPECT_TRUE(IsOnline());
  // Still one: the service keeps its count over the restart, and the second start got in with the
  // account kept from the first.
  EXPECT_EQ(CountCalls("POST /account/auth/sms/"), 1);
}

// Their folder gets another name then.
TEST_F(Accounts, KeepSettingsAndKeysWhenTheySignInForTheFirstTime) {
  // Looked up at each use, since the objects of the stopped client are of no use after Restart.
  const auto settings = [] { return SettingsManager::Instance()->GameSettings; };
  const auto binding = []() -> Plexin::Binding& {
    const auto package = Plexin::Package::Instance();
    return package->players()[0]->GetMap(package->keyboard(), 0, 0)->bindings[0];
  };
  play.Reach("SceneLogin");
  // Both files exist before the sign-in, so there is something to take along when the folder is
  // renamed.
  settings()->Save();
  Plexin::Package::Instance()->GetStore()->Save();
  SignInByPhone("13812345678");
  settings()->SetTouchSettings(MakeRef<TouchSettings>());  // of which the file knows nothing yet
  settings()->touchSettings->fixedStick = false;
  binding().elementName = "P";
  binding().elementId = Plexin::Package::Instance()->keyboard()->FindElement("P")->id;
  settings()->Save();
  Plexin::Package::Instance()->GetStore()->Save();
  // The first round checks the running client, the second what a new one reads from the files.
  for (const bool isNewStart : {false, true}) {
    if (isNewStart) {
      Restart();
      play.Reach("SceneLogin");
    }
    ASSERT_TRUE(settings()->touchSettings);
    EXPECT_FALSE(settings()->touchSettings->fixedStick);
    EXPECT_EQ(binding().elementName, "P");
  }
}

TEST_F(Accounts, TakeTheProgressOfGuestsAlong) {
  play.Reach("SceneLogin");
  SetGold(7);
  Tap("Login", "Start");
  Tap("AccountAuthUI", "Panel/Guest");
  play.Reach("SceneLobby");
  EXPECT_TRUE(SdkManager::Instance()->IsGuest);
  EXPECT_EQ(Gold(), "7");

  // After signing out a new player begins, who may be somebody else.
  Tap("Lobby", "Account");
  Tap("Account", "Panel/SignOut");
  play.Reach("SceneLogin");
  EXPECT_EQ(SdkManager::Instance()->GetCurrentAccountID(), 0u);
  // String() makes this of a value that was never set, so the new player has none of the guest's
  // gold.
  EXPECT_EQ(Gold(), "undefined");
  SignInByPhone("13912345678");
  EXPECT_FALSE(SdkManager::Instance()->IsGuest);
  EXPECT_EQ(Gold(), "undefined");

  // The guest comes back to what was theirs; the game starts anew for it.
  Tap("Lobby", "Account");
  Tap("Account", "Panel/SignOut");
  Tap("Login", "Start");
  Tap("AccountAuthUI", "Panel/Guest");
  play.Reach("ScenePatch");
  Tap("Login", "Start");
  play.Reach("SceneLobby");
  EXPECT_EQ(Gold(), "7");
}

TEST_F(Accounts, AreSignedOutByASecondDevice) {
  SignInByPhone("13812345678");
  Tell(R"({"push": {"type": "orvservice.connect.KickoutNotify", "message": {"reason": 1}}})");
  Tap("Message", "Panel/Yes");
  play.Reach("SceneLogin");
  EXPECT_EQ(CommunicationManager::Instance()->ConnectionStatus(), ConnectionStatus::Offline);
  // No phone is entered this time: the kick-out ended the connection but not the kept sign-in.
  Tap("Login", "Start");
  play.Reach("SceneLobby");
  EXPECT_TRUE(IsOnline());
}

TEST_F(Accounts, HaveTheirTokensRenewedWhileTheyPlay) {
  constexpr double day = 86400;
  Tell(R"({"set": {"token_life": 172800}})");
  SignInByPhone("13812345678");
  // Tokens live 172800 s, two days. After 86460 s only 86340 are left, less than the day that a
  // kept token must still have, and the client renews it.
  MainLoop::Step(day + 60);
  // The service's clock follows the game's leap, so both agree on how old a token is.
  Tell("{\"clock\": " + std::to_string(Moxa::GameTime::utc()) + "}");
  play.Until([&] { return CountCalls("GET /world/Auth/") == 2; });
  Wait(60);
  EXPECT_EQ(CountCalls("POST /account/renew/"), 1);
  EXPECT_EQ(CountCalls("GET /world/Auth/"), 2);
  EXPECT_EQ(CountCalls("GET /connect"), 1);
  EXPECT_TRUE(IsOnline());
}

TEST_F(Accounts, AreAskedOnceToSignInAgain) {
  SignInByPhone("13812345678");
  // Waits for the window before tapping, so it passes only if the player was asked.
  const auto decline = [&] {
    Tap("AccountAuthUI", "Back");
    play.Until([] { return !Play::IsOpen("AccountAuthUI"); });
    Wait(0.1);
  };
  GamePlay::Account::AccountCache::Forget();
  decline();
  Wait(25);
  EXPECT_FALSE(Play::IsOpen("AccountAuthUI"));
  EXPECT_TRUE(IsOnline());

  // Until the services want to know, or the player comes back to them.
  Tell(R"({"forget_tokens": 1})");
  // The call only has to make the services refuse the token, so its own outcome is swallowed.
  play.Script("require('lib/services').post('GetTeam').catch(() => {})");
  decline();
  Manager()->StopCommunication();
  Manager()->StartCommunicationAsync();
  EnterCode("13812345678");
  play.Until([] { return IsOnline(); });
  GamePlay::Account::AccountCache::Forget();
  decline();
}

TEST_F(Accounts, ComeBackAfterALostConnection) {
  SignInByPhone("13812345678");
  // The first UserCanceled call belongs to the sign-in. The rule spoils the second, on the way
  // back, and the third succeeds, which makes three.
  Tell(R"({"silence_sockets": true, "rule": {"path": "/world/UserCanceled/", "status": 500, "times": 1}})");
  // Offline has to be seen first, or the next wait would pass at once on the old connection.
  play.Until([] { return !IsOnline(); });
  play.Until([] { return IsOnline(); });
  EXPECT_EQ(CountCalls("POST /world/UserCanceled/"), 3) << "the second failed";
  play.TakeErrors();
}

TEST_F(Accounts, OfMinorsPlayAtCertainHours) {
  Tell(R"({"set": {"switches": {"guest": true, "nppa": true}}})");
  play.Reach("SceneLogin");
  SetGold(7);
  EnterPhone("13812345678");
  Tap("Identification", "Back");  // who doesn't tell stays outside, with what was played
  play.Reach("ScenePatch");
  play.Reach("SceneLogin");
  // Refusing to identify leaves no account behind, and the gold still belongs to the player
  // without one.
  EXPECT_EQ(SdkManager::Instance()->GetCurrentAccountID(), 0u);
  EXPECT_EQ(Gold(), "7");

  EnterPhone("13812345678");
  Identify("110101201501011234");
  play.Enter("Menu/Fight");
  Tell(R"({"player": {"remind": true}})");
  MainLoop::Step(60);  // then it asks again
  play.Until([] { return Play::IsOpen("Message"); });
  EXPECT_EQ(Play::TopWindow(), "Pause");
  EXPECT_EQ(TextOf("Message", "Panel/Text"), Translate("NppaTimeoutSoon"));
  // Changed before the reminder is closed, so the next question to the service finds the player
  // forbidden.
  Tell(R"({"player": {"remind": false, "forbid": true}})");
  Tap("Message", "Panel/Yes");
  play.Until([] { return Play::IsOpen("Message"); });
  EXPECT_EQ(TextOf("Message", "Panel/Text"), Translate("NppaForceOffline"));
  Tap("Message", "Panel/Yes");
  play.Reach("SceneLogin");
}

TEST_F(Accounts, OfAdultsPlayAtAnyHour) {
  Tell(R"({"set": {"switches": {"guest": true, "nppa": true}}})");
  EnterPhone("13812345678");
  Identify("110101199001011234");
  Tell(R"({"player": {"forbid": true}})");
  const auto countQuestions = [&] { return CountCalls("GET /world/NppaCheckStatus/"); };
  const int before = countQuestions();
  MainLoop::Step(60);
  // Without a new question to the service the missing message would prove nothing.
  play.Until([&] { return countQuestions() > before; });
  Wait(1);
  EXPECT_FALSE(Play::IsOpen("Message"));
}

TEST_F(Accounts, ThatWereDeletedAreForgotten) {
  SignInByPhone("13812345678");
  Tell(R"({"player": {"canceled": true}})");
  Restart();
  Tap("Login", "Start");
  play.Until([] { return Play::IsOpen("Message"); });
  EXPECT_EQ(TextOf("Message", "Panel/Text"), Translate("EErrorCode_DeleteAccount"));
  Tap("Message", "Panel/Yes");
  play.Reach("ScenePatch");
  play.Reach("SceneLogin");
  EXPECT_EQ(SdkManager::Instance()->GetCurrentAccountID(), 0u);
  // The deleted account isn't tried again; the player is asked who they are.
  Tap("Login", "Start");
  play.Until([] { return Play::IsOpen("AccountAuthUI"); });
}

TEST_F(Accounts, OfGuestsNeedNoWindowUntilTheyAreDeleted) {
  Tap("Login", "Start");
  Tap("AccountAuthUI", "Panel/Guest");
  play.Reach("SceneLobby");

  Restart();
  play.Reach("SceneLogin");
  // The client looks for the world by itself. Clearing it before that ends would let the late
  // answer fill it in again.
  play.Until([] { return Manager()->ServiceLoader()->World != nullptr; });
  Manager()->ServiceLoader()->World = nullptr;
  // Fails one lookup, so Start ends with a hint; the restart after it gets in without a window.
  Tell(R"({"rule": {"path": "/list/world/", "status": 500, "times": 1}})");
  Tap("Login", "Start");
  play.Until([&] { return TextOf("Login", "Hint") == Translate("services.silent"); });
  Restart();
  Tap("Login", "Start");
  play.Reach("SceneLobby");
  play.TakeErrors();

  Tell(R"({"player": {"canceled": true}})");
  Restart();
  Tap("Login", "Start");
  Tap("Message", "Panel/Yes");
  play.Reach("ScenePatch");
  Tap("Login", "Start");
  play.Until([] { return Play::IsOpen("AccountAuthUI"); });
}

TEST_F(Accounts, GoToAnotherOwnerWithAnotherPhone) {
  SignInByPhone("13812345678");
  const uint64_t id = SdkManager::Instance()->GetCurrentAccountID();
  Tap("Lobby", "Account");
  Tap("Account", "Panel/SignOut");
  Tap("Login", "Start");
  Tap("AccountAuthUI", "Panel/ChangePhone");
  // The owner picks the fields: "Old" fills inputOldName, inputOldIdNumber and
  // inputOldPhoneNumber. The script leaves the window in a global, which the later scripts read.
  const auto fill = [&](const std::string& owner, const char* name, const char* number, const char* phone) {
    play.Until([] { return Play::TopWindow() == "ChangeBindPhone" && EventSystem::Current()->isOpen; });
    play.Script("window = CS.Moxa.UI.UIManager.Instance.TopWindow; window.input" + owner + "Name.text = '" + name +
                "'; window.input" + owner + "IdNumber.text = '" + number + "'; window.input" + owner +
                "PhoneNumber.text = '" + phone + "'");
  };
  const auto isSecondPage = [&] { return play.Script<bool>("window.inputNewName.gameObject.activeSelf"); };
  fill("Old", "张三", "110101199001011234", "13812345678");
  Tap("ChangeBindPhone", "Panel/Confirm");
  play.Until(isSecondPage);
  Play::Press(Plexin::KeyCode::Escape);  // a step back
  play.Until([&] { return !isSecondPage(); });
  // Nothing is filled in again, so the first page must have kept its fields.
  Tap("ChangeBindPhone", "Panel/Confirm");
  play.Until(isSecondPage);
  fill("New", "李四", "110101199001011235", "13912345678");
  Tap("ChangeBindPhone", "Panel/Code/GetCode");
  play.Until([&] { return play.Script<bool>("window.inputAuthCode.text !== ''"); });
  Tap("ChangeBindPhone", "Panel/Confirm");
  Wait(5.5);
  Tap("ChangeBindPhone", "Question/Yes");
  EnterCode("13912345678");
  play.Reach("ScenePatch");  // they have played here
  Tap("Login", "Start");
  play.Reach("SceneLobby");
  // The new phone leads to the old account, which is the point of the change.
  EXPECT_EQ(SdkManager::Instance()->GetCurrentAccountID(), id);
}

// Somebody else signs in when the services don't know the player any more. They begin with what is theirs.
TEST_F(Accounts, ThatChangeWhileTheyPlayStartTheGameAnew) {
  SignInByPhone("13812345678");
  SetGold(7);
  GamePlay::Account::AccountCache::Forget();
  EnterCode("13912345678");
  play.Reach("ScenePatch");
  Tap("Login", "Start");
  play.Reach("SceneLobby");
  EXPECT_EQ(Gold(), "undefined");
  EXPECT_EQ(SdkManager::Instance()->GetAccountName(), "139****5678");
}

// A save that is older, or damaged, replaces no other unless the player says so.
TEST_F(Accounts, KeepTheirSavesAtTheServices) {
  SignInByPhone("13812345678");
  Tap("Lobby", "Account");
  // Both press and answer end here, so an action has shown its result before the next begins.
  const auto expect = [&](const char* result) {
    play.Until([&] { return TextOf("Account", "Panel/Tip") == Translate(result); });
    Wait(3.5);
  };
  const auto press = [&](const char* button, const char* result) {
    Tap("Account", button);
    expect(result);
  };
  const auto answer = [&](const char* button, const char* question, const char* yesOrNo, const char* result) {
    Tap("Account", button);
    play.Until([] { return Play::IsOpen("Message"); });
    EXPECT_EQ(TextOf("Message", "Panel/Text"), Translate(question));
    Tap("Message", yesOrNo);
    expect(result);
  };
  press("Panel/Download", "cloud.none");
  SetGold(7);
  press("Panel/Upload", "cloud.stored");
  SetGold(9);
  // Here 9 is held locally and 7 is stored, so the player is asked; No keeps the 9, Yes brings the
  // 7 back.
  answer("Panel/Download", "cloud.replaceLocal", "Panel/No", "cloud.kept");
  EXPECT_EQ(Gold(), "9");
  answer("Panel/Download", "cloud.replaceLocal", "Panel/Yes", "cloud.fetched");
  EXPECT_EQ(Gold(), "7");

  // The client's note of what it last exchanged no longer fits the stored save, so the upload asks
  // first.
  play.Script("require('lib/files').player().set('CloudSave1', {number: 0, md5: ''})");  // another device was here since
  answer("Panel/Upload", "cloud.replaceStored", "Panel/No", "cloud.kept");
  // Stored past the client's own upload, with an md5 that is no digest of the data; the download
  // has to notice.
  play.Script(
      "require('lib/services').post('UploadClientSaveFile', {slot: 1, clientSaveFile: {name: '1', data: 'e30='},"
      "clientSaveFileSummary: {slot: 1, md5: 'of another', data: 'eyJudW1iZXIiOjl9'}})");
  // One upload by the button and this one; the refused one sent nothing.
  play.Until([&] { return CountCalls("POST /world/UploadClientSaveFile/") == 2; });
  press("Panel/Download", "cloud.damaged");
  EXPECT_EQ(Gold(), "7");
}

}  // namespace
}  // namespace zarn

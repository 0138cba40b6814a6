/*
 * Drives store sign-ins with no store present and compares the tickets they give. The fixture
 * swaps the platform hook for a recorder, so a request only leaves a method name behind, and the
 * test itself then plays the store by raising the native event or callback that ends the pending
 * task. The order is always request first, answer second, since an answer completes tasks that
 * already wait. The last tests need no store: they put typed text through the account checks and
 * step a counter towards its maximum.
 */
#include <gmock/gmock.h>

#include "app/account/account_hooks.h"
#include "app/account/account_play.h"
#include "app/account/account_utility.h"
#include "app/account/publishers/bilibili_manager.h"
#include "app/account/publishers/store_helpers.h"
#include "app/account/stores/achievements.h"

namespace zarn {
namespace {

using GamePlay::Account::AccountUtility;
using Moxa::Native::NativeInterface;

// The programs of stores on a phone, of which the test is the only one.
class Stores : public Accounts {
 protected:
  // Names of the platform methods called so far, in order. A test that counts them clears the list
  // first.
  std::vector<std::string> calls;

  Stores() {
    // The lambda holds this fixture by pointer, so it must not outlive it. Every platform call is
    // answered with "1".
    accountHooks.callPlatform = [this](const std::string&, const std::string& method, const std::vector<std::string>&) {
      calls.push_back(method);
      return std::string("1");
    };
    play.Reach("SceneLogin");
  }
  // The hook lives outside the fixture. Left in place, it would push into a destroyed list on the
  // next platform call.
  ~Stores() override { accountHooks.callPlatform = nullptr; }

  static void Answer(const std::string& json) { NativeInterface::Instance()->BroadcastNativeEvent("taptap_login", json); }
};

TEST_F(Stores, GiveTickets) {
  const auto taptap = TapTapHelper::Instance();
  const Task<std::string> ticket = taptap->GetAuthTicketAsync({});
  Answer(R"({"result": "succeed", "kid": "k", "token_type": "mac", "mac_key": "m"})");
  // The ticket is Base64 over the exact text, so key order, line breaks and the two-space indent
  // all count. The answer held no mac_algorithm, yet the ticket carries it as null.
  EXPECT_EQ(ticket.Result(),
            ToBase64(AsBytes(
                "{\n  \"kid\": \"k\",\n  \"token_type\": \"mac\",\n  \"mac_key\": \"m\",\n  \"mac_algorithm\": null\n}")));
  // A cancelled login may arrive as a word, a number or a number in quotes. Each must end the task
  // as neither done nor failed, which leaves cancelled.
  for (const char* cancelled : {R"("LoginCancelled")", "2", R"("2")"}) {
    const Task<std::string> refused = taptap->GetAuthTicketAsync({});
    Answer(std::string(R"({"result": "failed", "error": )") + cancelled + "}");
    EXPECT_TRUE(refused.IsCompleted() && !refused.IsDone() && !refused.IsFailed()) << cancelled;
  }

  const auto google = GameObject::Create("Google")->AddComponent<GoogleSdkHelper>();
  calls.clear();
  // The second request joins the first one's login: there is one platform call, and one answer
  // completes both tasks, hence "t" twice.
  const Task<std::string> first = google->GetAuthTicketAsync({}), second = google->GetAuthTicketAsync({});
  EXPECT_EQ(calls.size(), 1u);
  // An answer that can't be parsed must leave both tasks waiting, or the good answer after it
  // would have nothing to complete.
  google->OnNativeEvent("Google/OnLoginSuccess", "no JSON");
  google->OnNativeEvent("Google/OnLoginSuccess", R"({"result": "t", "error": "0"})");
  EXPECT_EQ(first.Result() + second.Result(), "tt");

  const auto huawei = GameObject::Create("Huawei")->AddComponent<HuaweiSdkHelper>();
  // Until the "init" event reports success, a request throws at once instead of returning a failed
  // task, and the name stays "Guest".
  EXPECT_THROW((void)huawei->GetAuthTicketAsync({}), InvalidOperationError);
  EXPECT_EQ(huawei->AccountName(), "Guest");
  huawei->OnNativeEvent("init", R"({"result": "success", "error": "0"})");
  const Task<std::string> code = huawei->GetAuthTicketAsync({});
  // playerInfo is JSON inside a JSON string, so the code is unescaped twice, down to a"b, and
  // escaped once more in the compact ticket.
  huawei->OnNativeEvent(
      "login",
      R"({"result": "success", "error": "0", "playerInfo": "{\"authCode\": \"a\\\"b\", \"displayName\": \"Ada\"}"})");
  EXPECT_EQ(code.Result(), ToBase64(AsBytes(R"({"authorization_code":"a\"b","next":false})")));
  EXPECT_EQ(huawei->AccountName(), "Ada");
  play.TakeErrors();
}

TEST_F(Stores, SignInPlayersOfBilibili) {
  const auto bilibili = BilibiliManager::Instance();
  ASSERT_TRUE(bilibili);
  const Task<std::string> ticket = bilibili->GetAuthTicketAsync({});
  // Here too "data" is JSON within a string. Its access_token goes into the ticket as access_key,
  // and username is left out.
  bilibili->OnGSCSdkCallback(
      R"({"callbackType": "login", "code": 10010,
          "data": "{\"username\": \"Ada\", \"uid\": \"7\", \"access_token\": \"key\"}"})");
  EXPECT_EQ(ticket.Result(), ToBase64(AsBytes(R"({"uid":"7","access_key":"key"})")));
}

TEST_F(Stores, AreLinkedToAccounts) {
  // Binding is tried on an account that already exists and is online, so the guest login and the
  // connection come first.
  BeginAsGuest();
  Manager()->StartCommunicationAsync();
  play.Until([] { return IsOnline(); });
  const auto player = SdkManager::Instance();
  EXPECT_FALSE(player->BindProviderAsync("google").Result());
  // The request must start before the answer is broadcast. The ticket alone doesn't finish the
  // binding, so the play runs on until the task completes.
  const auto bind = [&] {
    const Task<bool> isBound = player->BindProviderAsync("taptap");
    Answer(R"({"result": "succeed", "kid": "k"})");
    play.Until([&] { return isBound.IsCompleted(); });
    return isBound.Result();
  };
  EXPECT_FALSE(player->IsProviderBound("taptap"));
  EXPECT_TRUE(bind());
  EXPECT_TRUE(player->IsProviderBound("taptap"));
  EXPECT_FALSE(bind()) << "it has an account already";
}

TEST_F(Stores, AreAskedWhatThePlayerTyped) {
  const auto field = GameObject::Create("Field")->AddComponent<InputField>();
  // Takes any of the three checks by pointer, as they share a signature. Only the verdict is
  // compared; the text read is dropped.
  const auto accepts = [&](bool (*read)(Ptr<InputField>, std::string&), const char* text) {
    std::string content;
    field->SetText(text);
    return read(field, content);
  };
  // Spaces around the number are ignored, but then it must be eleven digits: a second digit of 2,
  // ten digits or a country prefix are refused, and so is a blank field.
  for (const auto& [text, isRight] : std::vector<std::pair<const char*, bool>>{{" 13812345678 ", true},
                                                                               {"12812345678", false},
                                                                               {"1381234567", false},
                                                                               {"+8613812345678", false},
                                                                               {"  ", false}}) {
    EXPECT_EQ(accepts(&AccountUtility::TryGetPhoneNumber, text), isRight) << text;
  }
  // Eighteen characters pass, with a digit or a capital X at the end. A small x is refused, not
  // converted.
  for (const auto& [text, isRight] : std::vector<std::pair<const char*, bool>>{{"11010119900101123X", true},
                                                                               {"11010119900101123x", false},
                                                                               {"110101199001011234", true},
                                                                               {"1101011990", false}}) {
    EXPECT_EQ(accepts(&AccountUtility::TryGetIdNumber, text), isRight) << text;
  }
  // The wide space at the end is trimmed, while a space inside is refused. The middle dot may join
  // two parts but not begin a name, and Latin letters don't count.
  for (const auto& [text, isRight] : std::vector<std::pair<const char*, bool>>{
           {"张三　", true}, {"张 三", false}, {"张·三", true}, {"·三", false}, {"Ada", false}}) {
    EXPECT_EQ(accepts(&AccountUtility::TryGetName, text), isRight) << text;
  }
}

TEST(Achievements, AreReachedStepByStep) {
  IntStats steps;
  steps.MaxVal = 5;
  // Storing the value it already has leaves the counter clean; only the rise to 4 marks it dirty.
  steps.SetIntVal(0);
  EXPECT_FALSE(steps._dirty);
  steps.SetIfGreater(4);
  EXPECT_TRUE(steps._dirty);
  EXPECT_FALSE(steps.ReachMax());
  // A lower value is ignored, so 4 stays.
  steps.SetIfGreater(3);
  EXPECT_EQ(steps.IntVal(), 4);
  // Going past the maximum also counts as reaching it: 6 against 5.
  steps.SetIntVal(6);
  EXPECT_TRUE(steps.ReachMax());
}

}  // namespace
}  // namespace zarn

/*
 * Checks how a lounge seats friends, follows who is there and leads them into matches one after
 * the other. LoungeBench gives a Lounge a clock that stands still until a test moves it, and a
 * factory that keeps the field created last, so that a test can log clients in to it. A visit goes
 * in as a request and comes back as one line of text, which the expectations compare whole or by
 * its beginning. A test moves `now`, lets friends visit, and calls Update where the lounge has to
 * notice something by itself.
 */
#include "net/fight_server/lounge.h"

#include "net/fight_server/room_bench.h"

namespace zarn::FightServer {
namespace {

// Friends with a program each, whose time passes as the test wants.
struct LoungeBench {
  // Declared first and so destroyed last: the log stays silent while the destructor stops the
  // match and the lounge goes.
  const Quiet quiet;
  int64_t now = 1'000'000;
  std::shared_ptr<FightField> match;
  // The token "of 1" is the host's. Whoever shows it gets seat 1, even when others came before
  // him, and without him the first visitor gets seat 2.
  Lounge lounge{Usual(), "17", "of 1",
                [this](const Lounge::Request& request, std::vector<std::string> tokens) {
                  FieldSettings settings;
                  settings.now = [this] { return now; };
                  // A new match takes the place of the former one here, so a test must be done
                  // with the old field before the next one begins.
                  return match = std::make_shared<FightField>(request, std::move(tokens), std::move(settings));
                },
                [this] { return now; }};
  std::string heard;

  // Without a match that has begun there is nothing to stop. The field's clock reads `now` of this
  // bench, so the lockstep ends while the bench still exists.
  ~LoungeBench() {
    if (match) match->StopLockstep(fight::E_Normal, true);
  }

  static fight::ApiCreateFieldPostReq Usual() {
    // The request names no fighters, since they come from the seats. Its version is the one that
    // the visits below send too.
    auto request = RoomFor({});
    request.set_version("1");
    return request;
  }

  // What a visitor reads: his seat, what is played, in which match he has a part, and who is there.
  std::string Visit(const std::string& token, const std::string& program = "", fight::SeatReq request = {}) {
    request.set_token(token);
    request.set_version("1");
    // A friend keeps the same program from visit to visit unless a test names another, as if he
    // had started the game anew.
    request.set_program(program.empty() ? "program " + token : program);
    request.set_user_data(token);
    fight::SeatRsp answer;
    const int error = lounge.Visit(request, token, answer);
    // A refusal is the bare number of the error, without a colon, so it can't be taken for a seat.
    if (error != 0) return std::to_string(error);
    // The field id is empty for one who has no part in a match, which leaves a space before the
    // colon: "3 Arena :" against "1 Arena room_1:".
    std::string text = Format("{0} {1} {2}:", answer.fighter_id(), answer.ex_data(), answer.field_id());
    for (const fight::SeatInfo& seat : answer.seats()) {
      // The state of a seat is the index, so the words must stay in the order of the values 0, 1
      // and 2.
      const char* states[] = {"away", "here", "plays"};
      text += Format(" {0}-{1}", seat.user_data(), states[seat.state()]);
    }
    return text;
  }
  static fight::SeatReq Plan(const std::string& scene, bool begins = false) {
    fight::SeatReq request;
    request.set_ex_data(scene);
    request.set_begins(begins);
    return request;
  }
  ClientPtr Enter(const std::string& fighter, const std::string& token) {
    fight::LoginReq request;
    request.set_fighter_id(fighter);
    request.set_token(token);
    // The last character of the token becomes the client's number, so tokens that are to fight
    // together must end differently.
    const auto client = std::make_shared<FightClient>(static_cast<int32_t>(token.back()));
    // All clients of this bench write into the same text, unlike those of RoomBench, which have
    // one for each name.
    client->BindStream(std::make_shared<HeardStream>(heard));
    EXPECT_EQ(match->HandleLogin(request, client), 0);
    client->HeardAt = now;
    return client;
  }
};

// The host chooses and begins; the others read it, and keep their seats from match to match.
TEST(Lounges, LeadFriendsIntoOneMatchAfterTheOther) {
  LoungeBench bench;
  EXPECT_EQ(bench.Visit("of 1", "", LoungeBench::Plan("Boss")), "1 Boss : of 1-here");
  EXPECT_EQ(bench.Visit("of 2", "", LoungeBench::Plan("Mine", true)), "2 Boss : of 1-here of 2-here") << "only the host may";
  bench.Visit("of 3");
  // After 3500 ms "of 3" counts as away, while "of 2" comes again in time. So room_1 begins with
  // the seats 1 and 2 alone, though seat 3 stays in the list.
  bench.now += 3500;
  bench.Visit("of 2");
  EXPECT_EQ(bench.Visit("of 1", "", LoungeBench::Plan("Arena", true)), "1 Arena room_1: of 1-plays of 2-plays of 3-away");
  EXPECT_EQ(bench.Visit("of 2"), "2 Arena room_1: of 1-plays of 2-plays of 3-away");
  EXPECT_EQ(bench.Visit("of 3"), "3 Arena : of 1-plays of 2-plays of 3-here") << "he wasn't there when it began";
  const ClientPtr first = bench.Enter("1", "of 1"), second = bench.Enter("2", "of 2");
  bench.match->HandleQuit(second);
  EXPECT_EQ(bench.Visit("of 2"), "2 Arena : of 1-plays of 2-here of 3-here") << "he has seen the result";
  bench.match->HandleQuit(first);
  // Both have quit, so Update finds the match over. The next one is room_2, and "of 3" has a part
  // in it, as he has visited just now.
  bench.lounge.Update();
  EXPECT_EQ(bench.Visit("of 1", "", LoungeBench::Plan("Boss", true)), "1 Boss room_2: of 1-plays of 2-plays of 3-plays");
}

// The others learn for whom they wait, and don't so for long when he can't know of the match.
TEST(Lounges, BeginWithoutWhoWasLostAtThatMoment) {
  LoungeBench bench;
  for (const char* token : {"of 2", "of 3"}) bench.Visit(token);
  bench.Visit("of 1", "", LoungeBench::Plan("Boss", true));
  // This visit tells "of 2" of the match, while "of 3" doesn't ask again. That is the whole
  // difference between them when the time runs out below.
  bench.Visit("of 2");
  // Visits as the host and joins the numbers of the seats that are marked late: "23" means that
  // the seats 2 and 3 are still awaited.
  const auto late = [&] {
    fight::SeatReq request;
    request.set_token("of 1");
    request.set_version("1");
    request.set_program("program of 1");
    fight::SeatRsp answer;
    bench.lounge.Visit(request, "", answer);
    std::string seats;
    for (const fight::SeatInfo& seat : answer.seats()) seats += seat.is_late() ? seat.fighter_id() : "";
    return seats;
  };
  EXPECT_EQ(late(), "123");
  bench.Enter("1", "of 1");
  EXPECT_EQ(late(), "23");
  // The host has logged in and is no longer awaited. Seat 3 hasn't visited since the match began
  // and is given up after 7000 ms, seat 2 isn't.
  bench.now += 7000;
  bench.lounge.Update();
  EXPECT_EQ(late(), "2") << "who has learned of it may have a slow device";
  bench.Enter("2", "of 2");
  EXPECT_TRUE(bench.heard.ends_with("login")) << bench.heard;
}

// Each has his colour by his seat, also when the host has opened the lounge anew, and whoever comes first.
TEST(Lounges, GiveEachTheSeatThatHeHad) {
  LoungeBench bench;
  // Asks for a seat by its number, as one does who had it before, and returns the first character
  // of the answer, which is the seat he gets.
  const auto comeBack = [&](const char* token, const char* seat) {
    fight::SeatReq request;
    request.set_fighter_id(seat);
    return bench.Visit(token, "", request).substr(0, 1);
  };
  EXPECT_EQ(comeBack("a", "3"), "3");
  EXPECT_EQ(comeBack("b", "2"), "2");
  // The seats 2 and 3 are taken and 1 is kept for the host, who hasn't come, so 4 is the one left.
  EXPECT_EQ(comeBack("c", "1"), "4") << "that one is the host's";
}

// As long as one of them still fights, the others may come back.
TEST(Lounges, CloseAMatchThatAllHaveLeft) {
  LoungeBench bench;
  bench.Visit("of 2");
  bench.Visit("of 1", "", LoungeBench::Plan("Boss", true));
  bench.lounge.Update();
  const ClientPtr host = bench.Enter("1", "of 1"), guest = bench.Enter("2", "of 2");
  for (const ClientPtr& one : {host, guest}) bench.match->HandleLoading(one, 100);
  bench.match->DelayOffline(host, 20'000);
  host->Destroy();
  bench.lounge.Update();
  // Fourteen characters reach up to the colon, so this compares seat, scene and field id, and
  // leaves out how the others are doing.
  EXPECT_EQ(bench.Visit("of 1").substr(0, 14), "1 Boss room_1:");
  guest->Destroy();
  bench.now += 3500;
  bench.Visit("of 1");
  bench.lounge.Update();
  EXPECT_EQ(bench.Visit("of 1").substr(0, 14), "1 Boss room_1:") << "the other one may only be cut off";
  // Both connections are gone, but that doesn't end the match. It ends at the next Update once the
  // guest, like the host, has visited the lounge again.
  bench.Visit("of 2");
  bench.lounge.Update();
  EXPECT_EQ(bench.Visit("of 1").substr(0, 8), "1 Boss :");
}

// While he reads a result, or has gone to the kitchen.
TEST(Lounges, LetAnotherFriendBeginWhereTheHostStaysAway) {
  LoungeBench bench;
  // Lets time pass for the two friends while the host stays silent. They visit before Update, so
  // however long the step is, Update finds them there.
  const auto wait = [&](int64_t ms) {
    bench.now += ms;
    for (const char* token : {"of 2", "of 3"}) bench.Visit(token);
    bench.lounge.Update();
  };
  bench.Visit("of 1", "", LoungeBench::Plan("Mine"));
  wait(0);
  wait(10'000);
  EXPECT_EQ(bench.Visit("of 2", "", LoungeBench::Plan("Boss", true)).substr(0, 8), "2 Mine :");
  // Together with the wait before, the host has now been silent for 21 seconds. After 10 he still
  // led; now the lead is with "of 2", and "of 3" can't begin.
  wait(11'000);
  EXPECT_EQ(bench.Visit("of 3", "", LoungeBench::Plan("Arena", true)).substr(0, 8), "3 Mine :") << "only one of them leads";
  EXPECT_EQ(bench.Visit("of 2", "", LoungeBench::Plan("Boss", true)), "2 Boss room_1: of 1-away of 2-plays of 3-plays");
  const ClientPtr second = bench.Enter("2", "of 2"), third = bench.Enter("3", "of 3");
  for (const ClientPtr& one : {second, third}) bench.match->HandleQuit(one);
  // The host's last visit is as long ago as when "of 2" could begin, and still he can't do so now:
  // after a match the host is waited for again.
  bench.lounge.Update();
  EXPECT_EQ(bench.Visit("of 2", "", LoungeBench::Plan("Arena", true)).substr(0, 8), "2 Boss :")
      << "he may be back in a moment";
  wait(700'000);
  EXPECT_FALSE(bench.lounge.IsForsaken()) << "friends are still there";
}

TEST(Lounges, LoseWhomTheHostSendsAway) {
  LoungeBench bench;
  for (const char* token : {"of 1", "of 2", "of 3"}) bench.Visit(token);
  fight::SeatReq sends;
  sends.set_sends_away("3");
  EXPECT_EQ(bench.Visit("of 2", "", sends), "2  : of 1-here of 2-here of 3-here") << "only the host may";
  EXPECT_EQ(bench.Visit("of 1", "", sends), "1  : of 1-here of 2-here");
  const std::string refusal = std::to_string(fight::E_SentAway);
  EXPECT_EQ(bench.Visit("of 3"), refusal);
  // The refusal holds for the token with another program, and in the next line for the program
  // without a token, so neither change brings him back in.
  EXPECT_EQ(bench.Visit("of 3", "started anew"), refusal);
  EXPECT_EQ(bench.Visit("", "program of 3"), refusal) << "with the code alone";
  // The seat itself is free at once for somebody else.
  EXPECT_EQ(bench.Visit("of 4").substr(0, 1), "3");
  bench.Visit("of 1", "", LoungeBench::Plan("Boss", true));
  sends.set_sends_away("2");
  EXPECT_EQ(bench.Visit("of 1", "", sends), "1 Boss room_1: of 1-plays of 2-plays of 4-plays") << "until the match is over";
}

TEST(Lounges, KeepSeatsForWhoMayComeBack) {
  LoungeBench bench;
  for (const char* token : {"of 2", "of 3"}) bench.Visit(token);
  EXPECT_EQ(bench.Visit("", "program of 3").substr(0, 1), "3") << "the answer was lost, so he asks again without a token";
  // With seat 1 kept for the host, this takes the last of the four seats, so the next newcomer
  // finds none.
  bench.Visit("of 4");
  EXPECT_EQ(bench.Visit("late"), std::to_string(fight::E_NoFreeSeat));
  EXPECT_EQ(bench.Visit("of 3", "another program"), std::to_string(fight::E_SeatInUse));
  // A second program with the same token is refused while the first one has just visited. After 4
  // seconds of silence it takes the seat over.
  bench.now += 4000;
  EXPECT_EQ(bench.Visit("of 3", "another program").substr(0, 1), "3") << "the first one was killed";
  fight::SeatReq leaves;
  leaves.set_leaves(true);
  bench.Visit("of 3", "", leaves);
  EXPECT_EQ(bench.Visit("late"), std::to_string(fight::E_NoFreeSeat))
      << "a program that was followed by another can't leave";
  bench.Visit("of 4", "", leaves);
  EXPECT_EQ(bench.Visit("late").substr(0, 1), "4");
  fight::SeatReq reads;
  reads.set_is_away(true);
  // Visits 50 seconds apart keep the seat of "of 2" for 150 seconds, though they mark him as away.
  // "of 3" sends none in that time and is gone from the list below.
  for (int minute = 0; minute < 3; ++minute) {
    bench.now += 50'000;
    bench.Visit("of 2", "", reads);
  }
  // The first "-away" is the host's seat: nobody has come for it, so it has no user data.
  EXPECT_EQ(bench.Visit("late", "", LoungeBench::Plan("", true)), "4  : -away of 2-away late-here") << "he reads a result";
  // Without another visit 61 seconds are too long, and seat 2 goes to a newcomer.
  bench.now += 61'000;
  EXPECT_EQ(bench.Visit("later").substr(0, 1), "2");
  bench.now += 600'000;
  EXPECT_TRUE(bench.lounge.IsForsaken());
}

// Of a match that waits for them, each gets a seat as he comes, and his own again after a loss.
TEST(Lounges, LetFriendsIntoAMatchThatWaits) {
  LoungeBench bench;
  // The match begins before anybody has come. It has places for two, and one of them is the
  // host's, so the first guest gets a part and the second only a seat.
  ASSERT_TRUE(bench.lounge.Begin("Boss", 2));
  const std::string match = "room_1";
  EXPECT_EQ(bench.Visit("of 2").substr(0, 14), "2 Boss room_1:");
  EXPECT_EQ(bench.Visit("of 3").substr(0, 8), "3 Boss :") << "it waits for two only";
  // Nobody has logged in to the match yet, so the silent guest loses his seat after 70 seconds,
  // and "new" gets it together with the place in the match.
  bench.now += 70'000;
  EXPECT_EQ(bench.Visit("new").substr(0, 14), "2 Boss room_1:") << "somebody else takes the place";
  const ClientPtr host = bench.Enter("1", "of 1"), guest = bench.Enter("2", "new");
  for (const ClientPtr& one : {host, guest}) bench.match->HandleLoading(one, 100);
  bench.match->DelayOffline(guest, 20'000);
  EXPECT_NE(bench.heard.find("2:silent"), std::string::npos) << "the others learn it at once";
  // This is longer than the 70 seconds that cost the seat before, but "new" has been in the match
  // by now. So "late" gets seat 3 and not his.
  bench.now += 100'000;
  EXPECT_EQ(bench.Visit("late").substr(0, 8), "3 Boss :") << "in a match his seat stays his own";
  EXPECT_EQ(bench.Visit("new").substr(0, 14), "2 Boss room_1:");
}

}  // namespace
}  // namespace zarn::FightServer

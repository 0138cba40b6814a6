#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <fstream>
#include <iostream>
#include <list>
#include <sstream>
#include <thread>

#include "engine/core/log.h"
#include "gate.h"
#include "match.h"
#include "slow_line.h"

namespace zarn {
namespace {

constexpr const char* arena = "ScenePvp";
constexpr const char* modes[] = {"ScenePvpBoss", "ScenePvpBreed", arena};

double NumberIn(const std::string& path) {
  double number = 0;
  std::ifstream(path) >> number;
  return number;
}

// One match in each mode, all at the same time
using InEachMode = std::map<std::string, std::unique_ptr<Match>>;
InEachMode StartInEachMode(const Match::Room& room) {
  InEachMode matches;
  const char* only = std::getenv("MODE");
  for (const char* mode : modes) {
    if (!only || std::string_view(only) == mode) matches[mode] = std::make_unique<Match>(mode, room);
  }
  return matches;
}

class Matches : public testing::Test {
 protected:
  const LogSink before = SetLogSink([](LogLevel, std::string_view, std::string_view) {});
  ~Matches() override { SetLogSink(before); }
};

// Each has another local player. One speaks another language, sees and hears nothing, and has fewer pictures. A third gets
// the frames from a file when all is over.
TEST_F(Matches, AreEqualForAll) {
  const InEachMode matches = StartInEachMode({.steps = 1000, .intervalMs = 20});
  for (const auto& [mode, match] : matches) {
    match->Start("1");
    match->Start("2", {{"PICTURES", "15"}, {"LANGUAGE", "chs"}, {"UNSEEN", "1"}});
  }
  for (const auto& [mode, match] : matches) {
    match->Join();
    match->Start("3", {{"REPLAY", match->SaveReplay("1")}});
  }
  for (const auto& [mode, match] : matches) {
    SCOPED_TRACE(mode);
    match->Join();
    constexpr size_t most = 950;  // a client looks once for each picture, and not before the first
    match->ExpectEqual("1", "2", 0, most);
    match->ExpectEqual("1", "3", 0, most);
  }
}

// A device loses power in the middle. In the arena its new program runs all that it has missed; the others begin the stage
// anew for it.
TEST_F(Matches, LetPlayersComeBack) {
  constexpr uint32_t lost = 150;
  const InEachMode matches = StartInEachMode({});
  for (const auto& [mode, match] : matches) {
    for (const char* seat : {"1", "2"}) match->Start(seat, {{"WEAR", "100"}});
  }
  for (const auto& [mode, match] : matches) {
    match->WaitForStep("2", lost);
    match->Kill("2");
    match->Start("2", {{"WEAR", "100"}, {"BACK", "1"}});
  }
  for (const auto& [mode, match] : matches) {
    SCOPED_TRACE(mode);
    match->WaitForStep("2", 1);
    match->WaitForStep("2", match->LastStepOf("1") + 100);
    match->ExpectEqual("1", "2");
    EXPECT_EQ(match->StatesOf("2").rbegin()->second.find("\tdone 0 "), std::string::npos)
        << "nobody knows what they have done before";
  }
}

// The last one has won at once: nothing harms him any more, and all see the end in the same step, soon.
TEST_F(Matches, EndArenasWithTheLastOne) {
  constexpr uint32_t falls = 100, soon = 110;
  Match match(arena, {});
  for (const char* seat : {"1", "2"}) match.Start(seat, {{"FALL", std::to_string(falls)}, {"ENDS", "1"}});
  match.Join();
  match.ExpectEqual("1", "2");
  const auto states = match.StatesOf("1");
  EXPECT_LT(states.rbegin()->first, falls + soon);
  EXPECT_EQ(states.rbegin()->first, match.LastStepOf("2"));
  EXPECT_NE(states.at(falls + 2).find(".buff untouchable "), std::string::npos);
  EXPECT_EQ(ReadLines(match.FileOf("1", "told")), std::vector<std::string>{"Nobody else is left: you have won"});
  EXPECT_EQ(ReadLines(match.FileOf("2", "told")), std::vector<std::string>{"The poison has beaten you   First: Player 1"});
}

// What a level script has taken away is there again, since whoever comes back knows nothing of it.
TEST_F(Matches, BeginStagesAnewAsTheyWere) {
  Match match("ScenePvpBreed", {});
  for (const char* seat : {"1", "2"}) {
    match.Start(seat, {{"ASKED", "CS.GameObject.Find('Platform').AddComponent(CS.MapElement).SyncPhysicsActive(false)"}});
  }
  match.WaitForStep("2", 150);
  match.BringBack("2");
  match.WaitForStep("2", match.LastStepOf("1") + 100);
  match.ExpectEqual("1", "2");
  const auto states = match.StatesOf("1");
  const auto isOff = [](const auto& state) { return state.second.find(" Platform\t") != std::string::npos; };
  EXPECT_TRUE(std::ranges::any_of(states, isOff));
  EXPECT_FALSE(isOff(*states.rbegin()));
}

// One leaves while another one is away: for good, or by the pause, of which the relay knows nothing.
TEST_F(Matches, TellThoseWhoComeBackWhoHasLeft) {
  constexpr uint32_t left = 150;
  for (const char* way : {"LEAVE", "PAUSE"}) {
    SCOPED_TRACE(way);
    Match match("ScenePvpBreed", {.seats = 3});
    for (const char* seat : {"1", "2"}) match.Start(seat);
    match.Start("3", {{way, std::to_string(left)}});
    match.WaitForStep("2", left - 50);
    match.Kill("2");
    match.WaitForStep("3", left - 1);  // it may be slower than the others
    match.WaitForStep("1", left + 50);
    match.Start("2", {{"BACK", "1"}});
    match.WaitForStep("2", 1);
    match.WaitForStep("2", match.LastStepOf("1") + 200);  // until the first monsters have come
    match.ExpectEqual("1", "2");
    EXPECT_NE(match.StatesOf("2").rbegin()->second.find("\t1003.hp 0\t"), std::string::npos);
  }
}

std::string OilsIn(const std::string& state) {
  const size_t start = state.find("\toils ");
  return state.substr(start, state.find("\tgifts") - start);
}

// Lamps burn, and each has his oils, for whoever comes back as well. Until he knows them, he sees nothing.
TEST_F(Matches, LeadBackToWhatTheOthersHaveReached) {
  constexpr uint32_t lit = 100, lost = 400;
  Match match("ScenePvpBreed", {});
  for (const char* seat : {"1", "2"}) match.Start(seat, {{"LAMP", std::to_string(lit)}});
  for (const char* seat : {"1", "2"}) match.WaitForStep(seat, lost);
  std::string before = match.StatesOf("1").at(lost);
  for (uint32_t step = lost; OilsIn(before).find(':') == OilsIn(before).rfind(':') && step < 10 * lost; step += 50) {
    match.WaitForStep("1", step);  // what a slow device chooses comes late
    before = match.StatesOf("1").at(step);
  }
  const std::string oils = OilsIn(before);
  EXPECT_NE(before.find("\twave 1\t"), std::string::npos);
  EXPECT_THAT(oils, testing::MatchesRegex("\toils [0-9]+:1, [0-9]+:1"));
  match.BringBack("2");
  match.WaitForStep("2", match.LastStepOf("1") + 200);
  match.ExpectEqual("1", "2");
  const std::string after = match.StatesOf("2").rbegin()->second;
  EXPECT_NE(after.find("\twave 1" + oils), std::string::npos) << after;
  EXPECT_THAT(ReadLines(match.FileOf("2", "seen")),
              testing::AllOf(testing::Not(testing::IsEmpty()), testing::Each("nothing")));
}

// Who travels needn't wait for him.
TEST_F(Matches, LeaveWhoFightsWhereHeIs) {
  constexpr uint32_t travels = 140, arrived = travels + 60;
  Match match("ScenePvpBreed", {.steps = arrived});
  for (const char* seat : {"1", "2"}) match.Start(seat, {{"LAMP", "100"}, {"TRAVEL", std::to_string(travels)}});
  match.Join();
  match.ExpectEqual("1", "2");
  const auto states = match.StatesOf("1");
  const auto placeOf = [](const std::string& hero, const std::string& state) {
    const std::string name = "\t" + hero + ".place ";
    std::istringstream fields(state.substr(state.find(name) + name.size()));
    int64_t x = 0, y = 0;
    fields >> x >> y;
    return Fp2(Fp::RawFp(x), Fp::RawFp(y));
  };
  const auto wayOf = [&](const std::string& hero) {
    const Fp2 way = placeOf(hero, states.at(arrived)) - placeOf(hero, states.at(travels));
    return std::hypot(static_cast<float>(way.x), static_cast<float>(way.y));
  };
  EXPECT_GT(wayOf("1001"), 15);
  EXPECT_LT(wayOf("1002"), 15);
}

// The host goes on another day, with more friends: whoever is new has the oils of somebody else.
TEST_F(Matches, GoOnWithARunThatWasLeft) {
  Match first("ScenePvpBreed", {.steps = 400});
  for (const char* seat : {"1", "2"}) first.Start(seat, {{"LAMP", "100"}, {"KEEP", "1"}});
  first.Join();
  const std::string left = first.StatesOf("1").rbegin()->second, run = ReadLines(first.FileOf("1", "run"))[0];
  ASSERT_THAT(OilsIn(left), testing::MatchesRegex("\toils [0-9]+:1, [0-9]+:1"));
  EXPECT_NE(run.find("\"spring\":2"), std::string::npos) << "somebody has drunk from afar";
  Match second("ScenePvpBreed", {.steps = 200, .seats = 3, .run = run});
  for (const char* seat : {"1", "2", "3"}) second.Start(seat);
  second.Join();
  for (const char* seat : {"2", "3"}) second.ExpectEqual("1", seat);
  const std::string state = second.StatesOf("1").at(100), oils = OilsIn(left);
  const size_t start = oils.find(' ') + 1;
  EXPECT_NE(state.find("\twave 1\t"), std::string::npos);
  EXPECT_EQ(OilsIn(state), oils + ", " + oils.substr(start, oils.find(',') - start));
}

// Also when it has lit up just after the answer to whoever comes back.
TEST_F(Matches, KeepALampLitForWhoComesBack) {
  Match match("ScenePvpBreed", {});
  for (const char* seat : {"1", "2"}) {
    match.Start(seat, {{"ASKED",
                        "const usual = room => mode.battle.WorldMgr.GetRoomModelById(room).RoomDetailType === 0;"
                        "Promise.resolve().then(() => mode.lightIfFree([...mode.dark].findLast(usual)))"}});
  }
  match.WaitForStep("2", 150);
  match.BringBack("2");
  match.WaitForStep("2", match.LastStepOf("1") + 100);
  match.ExpectEqual("1", "2");
  EXPECT_NE(match.StatesOf("2").rbegin()->second.find("\twave 1\t"), std::string::npos);
}

// Nobody has to beat the first half of it again.
TEST_F(Matches, LeaveABossAsWoundedAsItWas) {
  constexpr uint32_t isThere = 300;
  Match match("ScenePvpBoss", {});
  for (const char* seat : {"1", "2"})
    match.Start(seat, {{"ASKED", "for (const {Attr} of mode.monsters) Attr.SetHP(CS.BattleUtils.GetFpForTS(77))"}});
  match.WaitForStep("2", isThere);
  match.BringBack("2");
  match.WaitForStep("2", match.LastStepOf("1") + isThere);
  match.ExpectEqual("1", "2");
  const std::string left = Format(".hp {0}\t", Fp(77).value);
  EXPECT_TRUE(
      std::ranges::any_of(match.StatesOf("2"), [&](const auto& one) { return one.second.find(left) != std::string::npos; }));
}

// Who comes back twice, the second time just when the first one of those who know the state has lost power.
TEST_F(Matches, BringBackOneWhileAnotherIsLost) {
  constexpr uint32_t lost = 150;
  Match match("ScenePvpBreed", {.seats = 3});
  for (const char* seat : {"1", "2", "3"}) match.Start(seat);
  match.WaitForStep("3", lost);
  for (const bool isAlsoLost : {false, true}) {
    match.Kill("2");
    if (isAlsoLost) match.Kill("1");
    match.Start("2", {{"BACK", "1"}});
    match.WaitForStep("2", 1);
  }
  match.WaitForStep("2", match.LastStepOf("3") + 100);
  match.ExpectEqual("3", "2");
}

// Whatever others say whom nobody has asked
TEST_F(Matches, BelieveTheHostHowTheFightStands) {
  Match match("ScenePvpBreed", {.seats = 3});
  for (const char* seat : {"1", "2"}) match.Start(seat);
  match.Start("3",
              {{"ASKED",
                "const codec = require('lib/codec'), [told, memory] = mode.describeState(), lie = codec.fromBytes(memory);"
                "for (const one of lie.run.team) one.health = 5;"
                "mode.tellState([told, codec.toBytes(lie)])"}});
  match.WaitForStep("2", 150);
  match.BringBack("2");
  match.WaitForStep("1", match.LastStepOf("2") + 100);
  match.ExpectEqual("1", "3");
  const std::string state = match.StatesOf("1").rbegin()->second;
  EXPECT_NE(state.find("\t1001.hp "), std::string::npos);
  EXPECT_EQ(state.find("\t1001.hp 5\t"), std::string::npos) << state;
}

// Who comes back may be told nonsense by the one who is asked. The others know better.
TEST_F(Matches, GoOnFromWhatEachKnowsHimself) {
  const std::string askThird = "mode.askWitness = () => mode.giveTurn(CS.PvpDefine.ls_info.playerList[2]);";
  Match match("ScenePvpBreed", {.seats = 3});
  match.Start("1", {{"ASKED", askThird}});
  match.Start("2");
  match.Start(
      "3", {{"ASKED", askThird +
                          "const codec = require('lib/codec'), {tellState} = mode;"
                          "mode.tellState = ([told, memory]) =>"
                          "  tellState.call(mode, [told, codec.toBytes({...codec.fromBytes(memory), run: {world: 5}})])"}});
  match.WaitForStep("2", 150);
  match.Kill("2");
  const uint32_t lost = match.LastStepOf("1");
  match.Start("2", {{"BACK", "1"}});
  match.WaitForStep("1", lost + 400);
  match.ExpectEqual("1", "3");
}

// Between the last blow and the result nobody may be left behind, alone in a fight that is over. Who comes back has a slow
// device: what the others answer and the end may come between two of its pictures.
TEST_F(Matches, DecideForAllWhetherSomebodyIsBackInTime) {
  struct Case {
    const char *asked, *told;
  };
  constexpr const char* tooLate = "The match has just ended. The same code leads to the next one";
  const std::map<std::string, Case> cases = {
      {"all have fallen", {"mode.end(false); mode.lastLook = 60000", nullptr}},  // a busy machine answers late
      {"the result is there before the answer", {"mode.end(false); mode.lastLook = -Infinity", tooLate}},
      {"all is won", {"mode.end(true)", tooLate}},
  };
  std::map<std::string, std::unique_ptr<Match>> matches;
  for (const auto& [name, one] : cases) {
    Match& match = *(matches[name] = std::make_unique<Match>("ScenePvpBreed", Match::Room{.seats = 3}));
    for (const char* seat : {"1", "2", "3"}) match.Start(seat, {{"ASKED", one.asked}});
  }
  for (const auto& [name, match] : matches) {
    match->WaitForStep("2", 150);
    match->Kill("2");
    match->Start("2", {{"BACK", "1"}, {"PICTURES", "10"}});
  }
  for (const auto& [name, one] : cases) {
    SCOPED_TRACE(name);
    Match& match = *matches[name];
    if (one.told != nullptr) {
      match.Join("2");
      EXPECT_EQ(ReadLines(match.FileOf("2", "told")), std::vector<std::string>{one.told});
    } else {
      match.WaitForStep("2", 1);
      match.WaitForStep("2", match.LastStepOf("1") + 100);
      match.ExpectEqual("1", "2");
    }
    match.ExpectEqual("1", "3");
  }
}

TEST_F(Matches, BringBackWhoHasFallen) {
  constexpr uint32_t falls = 300, back = falls + 105;  // once the first wave is there
  Match match("ScenePvpBreed", {.steps = 500});
  for (const char* seat : {"1", "2"}) match.Start(seat, {{"FALL", std::to_string(falls)}});
  match.Join();
  match.ExpectEqual("1", "2");
  const auto states = match.StatesOf("2");
  const auto isDown = [&](uint32_t step) { return states.at(step).find("\t1002.hp 0\t") != std::string::npos; };
  EXPECT_TRUE(isDown(falls + 50));
  EXPECT_FALSE(isDown(back));
  for (const char* seat : {"1", "2"}) EXPECT_EQ(NumberIn(match.FileOf(seat, "watched")), 1001);
}

TEST_F(Matches, KeepTheDarkFromWhoChooses) {
  constexpr uint32_t offered = 100, later = offered + 200;
  Match match("ScenePvpBreed", {.steps = later + 10});
  for (const char* seat : {"1", "2"}) match.Start(seat, {{"OFFER", std::to_string(offered)}});
  match.Join();
  match.ExpectEqual("1", "2");
  const auto states = match.StatesOf("1");
  const auto lost = [&](const std::string& hero) {
    const auto life = [&](uint32_t step) {
      const std::string& state = states.at(step);
      return std::stod(state.substr(state.find("\t" + hero + ".hp ") + hero.size() + 5));
    };
    return 1 - life(later) / life(offered);
  };
  EXPECT_GT(lost("1001"), 0.03);
  EXPECT_LT(lost("1002"), 0.015) << "the window hides the fight from him";
}

// The slower the machine, the later it is.
constexpr uint32_t stepsAnew = 60;
void ExpectEqualAnew(const Match& match) {
  match.ExpectEqual("1", "2", static_cast<uint32_t>(NumberIn(match.FileOf("1", "anew"))), stepsAnew - 10);
}

// What only one device has. The relay notices other hit points at its next comparison, and the fight begins anew; the traces
// name the first call, the states the first field.
TEST_F(Matches, NoticeWhatOnlyOneHas) {
  constexpr uint32_t changed = 95;
  const std::map<std::string, std::string> fields = {{"hp", "1002.hp"}, {"buff", "1002.buff 2102_cd"}, {"random", "random"}};
  std::map<std::string, std::unique_ptr<Match>> matches;
  for (const auto& [change, field] : fields) {
    const bool isNoticed = change == "hp";
    const Match::Room room{.steps = isNoticed ? stepsAnew : 200u};
    Match& match = *(matches[change] = std::make_unique<Match>("ScenePvpBoss", room));
    const std::string anew = isNoticed ? "1" : "";
    match.Start("1", {{"ANEW", anew}});
    match.Start("2", {{"ANEW", anew}, {"CHANGE", Format("{0} {1}", changed, change)}});
  }
  for (const auto& [change, field] : fields) {
    SCOPED_TRACE(change);
    Match& match = *matches[change];
    match.Join();
    const std::string difference = match.FirstFieldThatDiffers("2", "1");
    EXPECT_TRUE(difference.starts_with(Format("{0} {1}", changed + 1, field))) << difference;
  }
  const Match& match = *matches["hp"];
  for (const char* seat : {"1", "2"}) {
    const double noticed = NumberIn(match.FileOf(seat, "noticed"));
    EXPECT_GT(noticed, changed);
    EXPECT_LE(noticed, changed + 30);
  }
  const std::string call = match.FirstCallThatDiffers("1", "2");
  EXPECT_TRUE(call.starts_with(Format("{0}: ", changed + 1))) << call;
  ExpectEqualAnew(match);
}

// Nobody knows who is right. All go on from what the first one has.
TEST_F(Matches, AgreeOnOneStateWhereTheyDiffer) {
  Match match("ScenePvpBreed", {.steps = stepsAnew});
  match.Start("1", {{"ANEW", "1"}});
  match.Start("2", {{"ANEW", "1"}, {"CHANGE", "95 hp"}});
  match.Join();
  EXPECT_TRUE(match.FirstFieldThatDiffers("1", "2").starts_with("96 1002.hp "));
  ExpectEqualAnew(match);
}

// ---- At length: ./test matches

class LongMatches : public Matches {
 protected:
  static constexpr uint32_t steps = 10'000;
  static constexpr size_t most = steps - 200;  // changes of the stage are not written down
  static constexpr Match::Room room{.steps = steps, .seats = 4, .explores = true};
  static constexpr const char* seats[] = {"1", "2", "3", "4"};

  static void ExpectAllEqual(const Match& match) {
    for (const char* seat : {"2", "3", "4"}) match.ExpectEqual("1", seat, 0, most);
  }
};

// The last one is a release build; another compiler's sees it all again.
TEST_F(LongMatches, DISABLED_AreEqualForAll) {
  const InEachMode matches = StartInEachMode(room);
  const char *release = std::getenv("RELEASE_PROGRAM"), *newer = std::getenv("NEWER_PROGRAM");
  ASSERT_TRUE(release && newer);
  for (const auto& [mode, match] : matches) {
    match->Start("1");
    match->Start("2", {{"PICTURES", "15"}, {"LANGUAGE", "chs"}});
    match->Start("3", {{"UNSEEN", "1"}});
    match->Start("4", {{"PROGRAM", release}});
  }
  for (const auto& [mode, match] : matches) {
    match->Join();
    match->Start("5", {{"REPLAY", match->SaveReplay("1")}, {"PROGRAM", newer}});
  }
  for (const auto& [mode, match] : matches) {
    SCOPED_TRACE(mode);
    match->Join();
    ExpectAllEqual(*match);
    match->ExpectEqual("1", "5", 0, most);
  }
}

// The network loses 5 % of all datagrams, mixes them up, and needs 200 ms each way.
TEST_F(LongMatches, DISABLED_StayEqualOverBadNetworks) {
  constexpr double loss = 0.05;
  constexpr int delayMs = 200;
  const InEachMode matches = StartInEachMode(room);
  std::list<Gate<NetModule::RdpEcho>> rdp;
  std::list<Gate<NetModule::KcpEcho>> kcp;
  for (const auto& [mode, match] : matches) {
    const auto relay = static_cast<uint16_t>(match->server.GetTcpPort());
    for (const char* seat : {"1", "2"}) match->Start(seat, {{"RDP", rdp.emplace_back(relay, loss, delayMs).Address()}});
    for (const char* seat : {"3", "4"}) match->Start(seat, {{"KCP", kcp.emplace_back(relay, loss, delayMs).Address()}});
  }
  for (const auto& [mode, match] : matches) {
    SCOPED_TRACE(mode);
    match->Join();
    ExpectAllEqual(*match);
  }
}

// Lines that are never equally slow. One is cut twice, one player is lost, and the relay tells it while a third one's device
// sleeps.
TEST_F(LongMatches, DISABLED_StayEqualOverSlowLines) {
  constexpr uint32_t end = 3000, lost = 500, asleep = 700;
  const InEachMode matches = StartInEachMode({.steps = end, .seats = 4, .explores = true});
  std::list<SlowLine> lines;
  std::map<std::string, SlowLine*> cut;
  for (const auto& [mode, match] : matches) {
    for (const char* seat : seats) {
      cut.try_emplace(mode, &lines.emplace_back(static_cast<uint16_t>(match->server.GetTcpPort()), 30, 300));
      match->Start(seat, {{"TCP", lines.back().Address()}});
    }
  }
  const auto cutAt = [&](uint32_t step) {
    for (const auto& [mode, match] : matches) {
      match->WaitForStep("1", step);
      cut[mode]->Cut();
    }
  };
  cutAt(lost);
  for (const auto& [mode, match] : matches) match->Kill("4");
  cutAt(asleep);
  for (const auto& [mode, match] : matches) match->Hold("3");
  std::this_thread::sleep_for(std::chrono::seconds(20));
  for (const auto& [mode, match] : matches) match->Release("3");
  for (const auto& [mode, match] : matches) {
    SCOPED_TRACE(mode);
    match->Join();
    for (const char* seat : {"1", "3"}) match->ExpectEqual("2", seat, 0, end - 200);
  }
}

// One device sleeps for 10 s and goes on, one for a minute, so that the relay has given it up, and one loses power.
TEST_F(LongMatches, DISABLED_LetPlayersComeBack) {
  const InEachMode matches = StartInEachMode(room);
  const auto forEach = [&](const auto& call) {
    for (const auto& [mode, match] : matches) call(*match);
  };
  const auto sleep = [&](const char* seat, int seconds) {
    forEach([=](Match& match) { match.Hold(seat); });
    std::this_thread::sleep_for(std::chrono::seconds(seconds));
    forEach([=](Match& match) { match.Release(seat); });
  };
  const auto enterAnew = [&](const char* seat) {
    forEach([=](Match& match) {
      match.Kill(seat);
      match.Start(seat, {{"BACK", "1"}});
    });
  };
  forEach([](Match& match) {
    for (const char* seat : seats) match.Start(seat);
  });
  forEach([](Match& match) { match.WaitForStep("1", 1000); });
  sleep("3", 10);
  forEach([](Match& match) { match.WaitForStep("1", 2000); });
  sleep("4", 60);
  enterAnew("4");
  forEach([](Match& match) { match.WaitForStep("2", 6000); });
  enterAnew("2");
  for (const auto& [mode, match] : matches) {
    SCOPED_TRACE(mode);
    match->Join();
    const bool isArena = mode == arena;
    for (const char* seat : {"2", "3", "4"}) match->ExpectEqual("1", seat, 0, isArena ? most : 1900);
    if (!isArena) continue;
    const double speed = NumberIn(match->FileOf("2", "speed"));
    std::cout << "It caught up " << speed << " times as fast as play.\n";
    EXPECT_GE(speed, 20);
  }
}

}  // namespace
}  // namespace zarn

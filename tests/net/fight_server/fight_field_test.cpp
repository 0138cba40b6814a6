/*
 * Tests one room at a time through a bench that plays its clients and moves the clock by hand, so
 * that minutes pass at once. A test lets clients enter, hands their inputs, questions and losses
 * to the room, and lets time go by with Ticks or Pass. Heard then gives as text what has come to a
 * client since the last call, so some calls are there just to drop what came before. In this text
 * an input is the index of its fighter and its content, as in (1:x), and answers about past frames
 * list only those that hold something.
 */
#include <filesystem>
#include <fstream>

#include "net/fight_server/room_bench.h"

namespace zarn::FightServer {
namespace {

namespace fs = std::filesystem;

TEST(Rooms, StartWhenAllHaveLoadedAndSendEveryFrame) {
  RoomBench bench(RoomFor({"a", "b"}));
  const ClientPtr a = bench.Enter("a");
  // Input that comes before the start is dropped: frame 0 below is empty.
  bench.Input(a, 1, "early");
  EXPECT_EQ(bench.Sync(a, 0, 5), fight::E_FieldStop) << "nobody starts before the others";
  bench.Ticks(3);
  EXPECT_EQ(bench.Heard("a"), "login");
  const ClientPtr b = bench.Enter("b");
  EXPECT_EQ(bench.Heard("a"), "start:0,0");
  // 65 ms after the start no frame is due yet, so b has heard of nothing but its login and the
  // start.
  bench.now += 65;
  bench.room->Update();
  EXPECT_EQ(bench.Heard("b"), "login start:0,0");
  bench.Ticks(2);
  bench.Input(b, 1, "x");
  // A fighter's numbers must rise: after 7 neither a second 7 nor a 3 is taken. Number 0 stands
  // outside this order and passes.
  bench.Input(a, 7, "y");
  bench.Input(a, 7, "again");
  bench.Input(a, 3, "old");
  bench.Input(a, 0, "unnumbered");
  bench.Ticks(2);
  EXPECT_EQ(bench.Heard("a"), "frame:0 frame:1 frame:2(1:x)(0:y)(0:unnumbered) frame:3");
  bench.Heard("b");
  // The end is cut to the last frame there is, so 0 to 100 is answered as 0-3. A negative start,
  // or an end before the start, is refused and brings no answer.
  EXPECT_EQ(bench.Sync(b, 0, 100), 0);
  EXPECT_EQ(bench.Sync(b, 3, 3), 0);
  EXPECT_EQ(bench.Sync(b, -1, 3), fight::E_Args);
  EXPECT_EQ(bench.Sync(b, 3, 2), fight::E_Args);
  EXPECT_EQ(bench.Heard("b"), "sync:0-3,2(1:x)(0:y)(0:unnumbered) sync:3-3");
}

// Who brings something is answered when all can read what the others have brought.
TEST(Rooms, GatherWhatFightersBring) {
  auto request = RoomFor({"a", "b", "c"});
  request.set_fighters_bring_data(true);
  request.mutable_fighter_infos(1)->set_user_data("usual");
  RoomBench bench(request);
  bench.brings = "hero of a";
  const ClientPtr a = bench.Connect("a"), b = bench.Connect("b");
  EXPECT_EQ(bench.Login(a, "a"), 0);
  // Who brings nothing keeps the data the request held for him: b stays with "usual".
  bench.brings = "";
  EXPECT_EQ(bench.Login(b, "b"), 0);
  EXPECT_EQ(bench.Heard("a") + bench.Heard("b"), "");
  bench.brings = "hero of c";
  EXPECT_EQ(bench.Login(bench.Connect("c"), "c"), 0);
  for (const char* name : {"a", "b", "c"}) EXPECT_EQ(bench.Heard(name), "login:hero of a,usual,hero of c");
  // What is brought after the answer went out is ignored, as otherwise two players would begin
  // with different data.
  bench.brings = "another";
  EXPECT_EQ(bench.Login(bench.Connect("again"), "a", true), 0);
  EXPECT_EQ(bench.Heard("again"), "login:hero of a,usual,hero of c") << "all have read it";
}

// Whoever leaves before the match is awaited again, or somebody else in his place. After a while it begins without.
TEST(Rooms, GatherNoLongerThanTheyAreTold) {
  // The one who never comes stands first, so that leaving him out moves the indices of the others:
  // b goes from 2 to 1, as the last check shows.
  auto request = RoomFor({"c", "a", "b"});
  request.set_fighters_bring_data(true);
  request.set_gathering_ms(5000);
  RoomBench bench(request);
  const ClientPtr a = bench.Connect("a");
  EXPECT_EQ(bench.Login(a, "a"), 0);
  const ClientPtr b = bench.Connect("b");
  EXPECT_EQ(bench.Login(b, "b"), 0);
  EXPECT_FALSE(bench.room->Awaits("b"));
  bench.room->HandleQuit(b);
  EXPECT_TRUE(bench.room->Awaits("b"));
  // A new token for the seat makes the old one worthless, so the first owner can't take it back.
  bench.room->Admit("b", "another");
  EXPECT_EQ(bench.Login(bench.Connect("late"), "b", true, "token"), fight::E_NotLogin);
  const ClientPtr another = bench.Connect("b");
  EXPECT_EQ(bench.Login(another, "b", true, "another"), 0);
  // 4000 ms are within the 5000 of gathering, and 2000 more are beyond them. Only then is a's
  // login answered, and c has no part any more.
  bench.Pass(4000);
  EXPECT_EQ(bench.Heard("a"), "");
  bench.Pass(2000);
  EXPECT_EQ(bench.Heard("a"), "login");
  EXPECT_FALSE(bench.room->HasPart("c"));
  for (const ClientPtr& one : {a, another}) EXPECT_EQ(bench.room->HandleLoading(one, 100), 0);
  bench.Input(another, 1, "x");
  bench.Ticks();
  EXPECT_EQ(bench.Heard("a"), "start:0,0 frame:0(1:x)") << "the match was made for two";
}

// All others stand still meanwhile, and he may come back to the match.
TEST(Rooms, BeginSoonWithoutWhoWasLost) {
  auto request = RoomFor({"a", "b"});
  request.set_fighters_bring_data(true);
  request.set_gathering_ms(20'000);
  RoomBench bench(request);
  const ClientPtr a = bench.Connect("a"), b = bench.Connect("b");
  bench.Login(b, "b");
  // Both this delay and the gathering would last 20 seconds. While others are still gathered a
  // lost fighter is given up sooner, here within 6 seconds, but a, who hasn't come yet, is still
  // waited for.
  bench.room->DelayOffline(b, 20'000);
  EXPECT_TRUE(bench.room->WaitsFor("b"));
  bench.Pass(6000);
  EXPECT_FALSE(bench.room->WaitsFor("b"));
  EXPECT_TRUE(bench.room->WaitsFor("a"));
  bench.Login(a, "a");
  bench.room->HandleLoading(a, 100);
  EXPECT_EQ(bench.Heard("a").substr(0, 23), "login start:0,0 b:gone");
  EXPECT_EQ(bench.Login(bench.Connect("back"), "b", true), 0);
}

TEST(Rooms, RefuseWhoDoesNotBelong) {
  RoomBench bench(RoomFor({"a", "b"}));
  const ClientPtr a = bench.Enter("a");
  const ClientPtr stranger = bench.Connect("stranger");
  EXPECT_EQ(bench.Login(stranger, "b", false, ""), fight::E_NotLogin);
  EXPECT_EQ(bench.Login(stranger, "b", false, "guess"), fight::E_NotLogin);
  EXPECT_EQ(bench.Login(stranger, "c"), fight::E_NotLogin) << "the room is full";
  EXPECT_EQ(bench.Login(a, "b"), fight::E_NotLogin) << "one connection plays one fighter";
  // The name on a connection proves nothing: the room must know the connection itself.
  stranger->FighterId = "a";
  EXPECT_EQ(bench.room->HandleLoading(stranger, 100), fight::E_NotInThisField);
  bench.Enter("b");
  bench.Input(stranger, 1, "forged");
  // If this quit counted, a would be told that somebody is gone. It hears two empty frames
  // instead.
  bench.room->HandleQuit(stranger);
  EXPECT_EQ(bench.Loaded(stranger, "1"), fight::E_NotInThisField);
  EXPECT_EQ(bench.Sync(stranger, 0, 1), fight::E_NotInThisField);
  bench.Ticks(2);
  EXPECT_EQ(bench.Heard("a"), "login start:0,0 frame:0 frame:1");
  EXPECT_EQ(bench.Heard("stranger"), "");
}

// A second login for the same fighter takes the seat from the first connection, which hears
// "other" and has no more say in the room.
TEST(Rooms, TakeOnlyTheLastConnectionOfAFighter) {
  RoomBench bench(RoomFor({"a", "b"}));
  const ClientPtr a = bench.Enter("a");
  const ClientPtr b = bench.Enter("b");
  bench.Input(a, 5, "x");
  bench.Ticks();
  const ClientPtr again = bench.Connect("again");
  EXPECT_EQ(bench.Login(again, "a"), 0);
  // Number 6 from the old connection must not be used up, or the new one's own 6 would be dropped
  // as a repetition.
  bench.Input(a, 6, "from the old one");
  bench.room->HandleQuit(a);
  bench.room->HandleLoading(again, 100);
  // The start tells the next frame and the last input number accepted: frame 0 is over and 5 was
  // taken, hence 1,5.
  EXPECT_EQ(bench.Heard("again"), "login loading start:1,5") << "what was accepted isn't wanted again";
  bench.Input(again, 5, "twice");
  bench.Input(again, 6, "y");
  bench.Ticks();
  EXPECT_EQ(bench.Heard("again"), "frame:1(0:y)");
  EXPECT_EQ(bench.Heard("a"), "login start:0,0 frame:0(0:x) other");
}

TEST(Rooms, WaitForTheLost) {
  FieldSettings settings;
  settings.offlineDestroyFieldTimeoutMs = 15'000;
  RoomBench bench(RoomFor({"a", "b"}), settings);
  const ClientPtr a = bench.Enter("a"), b = bench.Enter("b");
  bench.Heard("b");
  // The fighter has 20 seconds to return before the others are told. He is back after 10, and this
  // must cancel the notice: 20 more seconds go by, and b still hears nothing of it.
  bench.room->DelayOffline(a, 20'000);
  bench.Pass(10'000);
  ClientPtr back = bench.Connect("back");
  EXPECT_EQ(bench.Login(back, "a"), 0) << "nobody has noticed";
  bench.room->HandleLoading(back, 100);
  bench.Pass(20'000);
  EXPECT_EQ(bench.Heard("b").find("gone"), std::string::npos);

  bench.room->DelayOffline(back, 20'000);
  bench.Pass(21'000);
  EXPECT_NE(bench.Heard("b").find("a:gone"), std::string::npos);
  back = bench.Connect("back");
  // Once the others know that he is gone, a plain login isn't enough. He must say that he
  // reconnects, which the third argument does.
  EXPECT_EQ(bench.Login(back, "a"), fight::E_CanNotReconnect);
  EXPECT_EQ(bench.Login(back, "a", true), 0);
  EXPECT_EQ(bench.Heard("b"), "a:back");
  // Takes both away without delay and stops at 14 seconds, just before the 15 after which an empty
  // room closes. It refers to the variable back, so the second call loses the newer connection.
  const auto loseBoth = [&] {
    bench.room->DelayOffline(back, 0);
    bench.room->DelayOffline(b, 0);
    bench.Pass(14'000);
  };
  loseBoth();
  back = bench.Connect("back");
  EXPECT_EQ(bench.Login(back, "a", true), 0);
  // A return must stop the count for the empty room, or it would close one second into these 20.
  bench.Pass(20'000);
  EXPECT_EQ(bench.room->CloseReason, fight::E_FCR_None) << "somebody is there again";
  loseBoth();
  EXPECT_EQ(bench.room->CloseReason, fight::E_FCR_None);
  // 14 and 2 seconds make 16, which is past the limit of 15.
  bench.Pass(2'000);
  EXPECT_EQ(bench.room->CloseReason, fight::E_AllFighterOffline);
}

TEST(Rooms, EndByThemselves) {
  // Plays a room, lets 50 minutes go by and tells why it closed. A lifetime of 0 doesn't mean for
  // ever: the room still ends within that time.
  const auto endOf = [](int32_t lifetimeSecs, auto&& play) {
    auto request = RoomFor({"a", "b"});
    request.set_max_lifetime_secs(lifetimeSecs);
    RoomBench bench(request);
    play(bench);
    bench.Pass(3'000'000);
    return bench.room->CloseReason;
  };
  const auto bothEnter = [](RoomBench& bench) { bench.Enter("a"), bench.Enter("b"); };
  EXPECT_EQ(endOf(0, bothEnter), fight::E_SvrLifeTimeEnd);
  EXPECT_EQ(endOf(100, bothEnter), fight::E_SvrLifeTimeEnd);
  // With one fighter missing the match never starts, and the room gives up on loading before its
  // 100 seconds of life are over.
  EXPECT_EQ(endOf(100, [](RoomBench& bench) { bench.Enter("a"); }), fight::E_LoadingTimeout);
  EXPECT_EQ(endOf(100,
                  [](RoomBench& bench) {
                    const ClientPtr a = bench.Enter("a"), b = bench.Enter("b");
                    // Leaving on purpose is final for a plain login, unlike a lost connection.
                    // When the last one has left too, the room ends normally.
                    bench.room->HandleQuit(a);
                    EXPECT_EQ(bench.Login(bench.Connect("again"), "a"), fight::E_NotLogin);
                    bench.room->HandleQuit(b);
                  }),
            fight::E_Normal);
}

// Who was there when the others loaded, and has left since, isn't waited for.
TEST(Rooms, StartWithoutWhoHasLeft) {
  RoomBench bench(RoomFor({"a", "b", "c"}));
  bench.Enter("a");
  const ClientPtr b = bench.Connect("b"), c = bench.Connect("c");
  bench.Login(b, "b");
  bench.Login(c, "c");
  bench.room->HandleQuit(b);
  // b's leaving alone doesn't start the match, since c may still return for a second. At 1100 ms
  // nobody is left to wait for.
  bench.room->DelayOffline(c, 1000);
  EXPECT_EQ(bench.Heard("a"), "login");
  bench.Pass(1100);
  EXPECT_EQ(bench.Heard("a").substr(0, 39), "start:0,0 b:gone c:gone frame:0(1:)(2:)");
}

// An empty input such as (1:) in a frame says that this fighter is gone. Being part of the frame,
// it reaches all players at the same point of the match, also those who read it later.
TEST(Rooms, TellInTheFramesWhoIsGone) {
  RoomBench bench(RoomFor({"a", "b", "c", "d"}));
  const ClientPtr a = bench.Enter("a"), b = bench.Enter("b"), c = bench.Enter("c"), d = bench.Enter("d");
  bench.room->DelayOffline(b, 0);
  bench.room->DelayOffline(c, 0);
  bench.Ticks();
  bench.room->HandleQuit(d);
  bench.Ticks();
  const ClientPtr back = bench.Connect("back");
  bench.Login(back, "b", true);
  bench.Ticks();
  // b counts as back only when it has loaded. The next frame, 3, then names all who are still
  // gone, 2 and 3, so that b's absence from this list tells everybody of the return.
  bench.room->HandleLoading(back, 100);
  bench.Ticks(2);
  EXPECT_EQ(bench.Heard("back"), "login loading start:3,0 frame:3(2:)(3:) frame:4");
  bench.Heard("a");
  bench.Sync(a, 0, 4);
  EXPECT_EQ(bench.Heard("a"), "sync:0-4,0(1:)(2:),1(3:),3(2:)(3:)");
}

// A step is finished when all fighters still present report it complete. c is gone and isn't
// counted, but b's 99 keeps step 4 open.
TEST(Rooms, FinishLoadingStepsTogether) {
  RoomBench bench(RoomFor({"a", "b", "c"}));
  const ClientPtr a = bench.Enter("a"), b = bench.Enter("b"), c = bench.Enter("c");
  bench.Heard("a");
  bench.room->DelayOffline(c, 0);
  bench.Ticks();
  EXPECT_EQ(bench.Loaded(a, "4"), 0);
  EXPECT_EQ(bench.Loaded(b, "4", 99), 0);
  EXPECT_EQ(bench.Heard("a"), "c:silent c:gone frame:0(2:)");
  EXPECT_EQ(bench.Loaded(b, "4"), 0);
  EXPECT_EQ(bench.Heard("a"), "loaded");
  // a opens a thousand steps and completes none. Step 5 must still find room afterwards.
  for (int i = 0; i < 1000; ++i) bench.Loaded(a, "flood" + std::to_string(i), 1);
  EXPECT_EQ(bench.Loaded(b, "5"), 0);
  bench.Heard("a");
  EXPECT_EQ(bench.Loaded(a, "5"), 0);
  EXPECT_EQ(bench.Heard("a"), "loaded") << "one who opens steps without end doesn't close those of others";
}

TEST(Rooms, TellOfStatesThatDiffer) {
  // Declared before the bench, so that it outlives the room whose callback writes to it.
  std::string first;
  FieldSettings settings;
  settings.hashErrStop = true;
  settings.onFinish = [&](const fight::FieldInfo& info, const fight::HashErrorNty* error) {
    first = info.id() + ":" + std::to_string(error == nullptr ? 0 : error->frame_seq());
  };
  RoomBench bench(RoomFor({"a", "b"}), settings);
  const ClientPtr a = bench.Enter("a"), b = bench.Enter("b");
  bench.Ticks(10);
  bench.Heard("a");
  bench.Hash(a, 3, "17");
  bench.Hash(b, 3, "17");
  // Only ten frames have been made, so hashes for frame 1,000,000 are ignored although they
  // differ.
  bench.Hash(a, 1'000'000, "17");
  bench.Hash(b, 1'000'000, "18");
  EXPECT_EQ(bench.Heard("a"), "") << "nobody can be so far";
  // Three frames differ, but a room for two fighters reports two of them. What is handed over at
  // the end is the first, frame 6.
  for (const uint32_t frame : {6u, 7u, 8u}) bench.Hash(b, frame, "1"), bench.Hash(a, frame, "2");
  EXPECT_EQ(bench.Heard("a"), "hash:6 hash:7") << "no more than the room was made for";
  EXPECT_EQ(bench.room->CloseReason, fight::E_HashError);
  bench.room->StopLockstep(bench.room->CloseReason, false);
  EXPECT_EQ(first, "room:6");
  EXPECT_EQ(bench.Login(bench.Connect("late"), "a"), fight::E_FieldStop);
}

// Nobody gets a pack that would end its connection.
TEST(Rooms, KeepFramesAndAnswersSmall) {
  RoomBench bench(RoomFor({"a", "b"}));
  const ClientPtr a = bench.Enter("a"), b = bench.Enter("b");
  const std::string large(60'000, 'x');
  // Two inputs of 60,000 bytes come for each frame, and b's small one after them must still find
  // its place.
  for (uint32_t i = 0; i < 60; ++i) {
    bench.Input(a, 2 * i + 1, large);
    bench.Input(a, 2 * i + 2, large);
    bench.Input(b, i + 1, "b");
    bench.Ticks();
  }
  bench.Heard("b");
  bench.Sync(b, 0, 59);
  const std::string answer = bench.Heard("b");
  EXPECT_LT(answer.size(), 2u << 20);
  // With one large input in each frame, 34 frames take about 2,040,000 bytes, and a 35th would
  // pass the 2,097,152 allowed. So the answer stops at 33, and the client has to ask again for the
  // rest.
  EXPECT_EQ(answer.substr(0, 9), "sync:0-33");
  EXPECT_NE(answer.find("(1:b),33("), std::string::npos) << "the other's input is in each";
}

// A new connection brings nobody more room: a frame could otherwise grow until all others can't read it.
TEST(Rooms, GiveAFighterNoMoreRoomForMoreConnections) {
  RoomBench bench(RoomFor({"a", "b"}));
  const ClientPtr a = bench.Enter("a"), b = bench.Enter("b");
  const std::string large(60'000, 'x');
  // The numbers go on over all connections, so that none of these inputs is dropped merely for
  // being old.
  uint32_t seq = 0;
  bench.Input(a, ++seq, large);
  for (int i = 0; i < 100; ++i) bench.Input(bench.Enter("a"), ++seq, large);
  bench.Heard("b");
  bench.Ticks();
  // 101 large inputs were sent for this frame by 101 connections, yet fewer than two fit in.
  EXPECT_LT(bench.Heard("b").size(), 2 * large.size());

  const ClientPtr last = bench.Enter("a");
  // Here each input has a frame to itself, so what runs out is the fighter's share for the whole
  // match. Frame 0 and these 1200 make the next one 1201, and it holds b's input alone.
  for (int i = 0; i < 1200; ++i) {
    bench.Input(last, ++seq, large);
    bench.Ticks();
  }
  bench.Heard("b");
  bench.Input(last, ++seq, large);
  bench.Input(b, 1, "b");
  bench.Ticks();
  EXPECT_EQ(bench.Heard("b"), "frame:1201(1:b)") << "all keep the frames for those who come later";
}

// The others would wait while it is answered.
TEST(Rooms, AnswerWhoNeverStopsAskingOnceAFrame) {
  RoomBench bench(RoomFor({"a", "b"}));
  const ClientPtr a = bench.Enter("a");
  ClientPtr b = bench.Enter("b");
  for (uint32_t i = 1; i <= 30; ++i) {
    bench.Input(a, i, std::string(60'000, 'x'));
    bench.Ticks();
  }
  bench.Heard("b");
  // One full answer is about 1.8 MB. A hundred would be 180 MB, but what b gets stays below 4 MB
  // or so.
  for (int i = 0; i < 100; ++i) {
    if (i % 10 == 9) b = bench.Enter("b");  // which brings no more answers
    EXPECT_EQ(bench.Sync(b, 0, 29), 0);
  }
  EXPECT_EQ(bench.Sync(b, 30, 40), 0);
  EXPECT_LT(bench.Heard("b").size(), 4u << 20);
  // A question put off is kept until the next frame, and a later one replaces it. The last was 30
  // to 40, and by then frame 30 exists.
  bench.Ticks();
  EXPECT_EQ(bench.Heard("b"), "frame:30 sync:30-30") << "the last question counts";
}

TEST(Rooms, MoveFramesIntoFilesInsideTheirFolder) {
  // The process number keeps test runs at the same time out of each other's folders.
  const fs::path top = fs::temp_directory_path() / ("zarn_rooms_" + std::to_string(getpid()));
  fs::create_directories(top / "frames");
  auto request = RoomFor({"a", "b"});
  // As a plain folder name this id would lead out of the frames folder, so its dots are written as
  // %2e.
  request.set_specify_fieldid("..");
  request.set_save_frame_per_file_count(3);
  FieldSettings settings;
  settings.saveFileDir = (top / "frames").string();
  {
    RoomBench bench(request, settings);
    const ClientPtr a = bench.Enter("a"), b = bench.Enter("b");
    uint32_t seq = 0;
    for (int frame = 0; frame <= 30; ++frame) {
      // Only frames with input are counted for a file: 5, 9 and 20 fill the first one, hence its
      // name 5-20. Frame 30 is still in memory, and the answer below joins both.
      if (frame == 5 || frame == 9 || frame == 20 || frame == 30) bench.Input(a, ++seq, "x");
      bench.Ticks();
    }
    EXPECT_TRUE(fs::exists(top / "frames" / "%2e%2e" / "5-20"));
    bench.Heard("b");
    bench.Sync(b, 0, 99);
    bench.Sync(b, 10, 15);
    EXPECT_EQ(bench.Heard("b"), "sync:0-30,5(0:x),9(0:x),20(0:x),30(0:x) sync:10-15");
    // The temporary stream is closed at the end of this statement, so the damage is on disk before
    // the next question.
    std::ofstream(top / "frames" / "%2e%2e" / "5-20") << "damaged";
    EXPECT_EQ(bench.Sync(b, 0, 99), fight::E_CanNotReconnect) << "empty frames would part the players";
    EXPECT_EQ(bench.Heard("b"), "");
    // These use up what may be answered within one frame, so the question after them is put off.
    // When it fails later there is no return value left to tell it, and the client gets an error
    // message instead.
    for (int i = 0; i < 20; ++i) bench.Sync(b, 25, 30);
    bench.Sync(b, 0, 99);
    bench.Heard("b");
    bench.Ticks();
    EXPECT_EQ(bench.Heard("b"), "frame:31 " + std::to_string(fight::MSG_OnError))
        << "it asks no more while it waits for an answer";
  }
  EXPECT_TRUE(fs::exists(top / "frames")) << "only its own are deleted";
  // The bench ended with its block, and the room's folder must have gone with it.
  EXPECT_TRUE(fs::is_empty(top / "frames"));
  fs::remove_all(top);
}

}  // namespace
}  // namespace zarn::FightServer

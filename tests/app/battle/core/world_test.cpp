/*
 * Checks how a world is made and played: rooms are generated from a seed, laid out, turned into
 * models and woken as the player comes near, while a score decides how many monsters a room may
 * spend. The layout tests read RoomsStList, where rooms and the ways between them are linked by
 * parent ids. Generation and spawning draw from the shared battle generator, so a test that needs
 * repeatable results seeds it right before. The last tests cover the fog mask and the background
 * around rooms by themselves.
 */
#include <map>
#include <set>

#include "app/battle/bench.h"
#include "app/battle/world/world_mgr_background_fill.h"
#include "app/battle/world/world_mgr_random_room_gen.h"
#include "app/battle/world/world_room_model_logic.h"
#include "config/messages.h"
#include "engine/core/format.h"
#include "explore_dungeon.pb.h"

namespace zarn {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

using RoomStatus = WorldMgr::RoomStatus;

// Seeds the generator directly before generating, so the same seed gives the same rooms whatever
// was drawn earlier.
Ref<WorldMgrRandomRoomGen> MakeFens(BattleBench& bench, int32_t seed) {
  BattleUtils::InitBattleRandom(seed);
  return WorldMgrRandomRoomGen::CreateWorldFromPaintedWorld("Fens", MakeRef<WorldGenInputParams>(), bench.battle, "fens");
}

// Gives null when no room has the id, as for the parent of the first room, so callers check the
// result or must know that the room exists.
RoomStatus FindRoom(const List<RoomStatus>& rooms, int32_t id) {
  const auto found = std::ranges::find(rooms, id, [](const RoomStatus& room) { return room->roomid(); });
  return found != rooms.end() ? *found : nullptr;
}

// Whether one gets from each room to the first, where none lies over another.
void CheckPlaces(const List<RoomStatus>& rooms) {
  for (size_t i = 0; i < rooms.size(); ++i) {
    const Rect place = WorldMgrUtils::RoomStatusGlobalRect(*rooms[i]);
    // Neighbours share an edge, so the room is shrunk by 0.1 on every side before the overlap is
    // tested: one from 0 to 10 is tested from 0.1 to 9.9. Otherwise rounding at a common edge
    // could pass for an overlap.
    const Rect inside(place.x + 0.1f, place.y + 0.1f, place.width - 0.2f, place.height - 0.2f);
    for (size_t other = 0; other < i; ++other)
      ASSERT_FALSE(inside.Overlaps(WorldMgrUtils::RoomStatusGlobalRect(*rooms[other])));
    // The first room has no parent in the list. The others must have an edge on the same line as
    // one of their parent's, compared exactly.
    if (i == 0) continue;
    const RoomStatus parent = FindRoom(rooms, rooms[i]->parentroomid());
    ASSERT_TRUE(parent) << rooms[i]->modelres();
    const Rect next = WorldMgrUtils::RoomStatusGlobalRect(*parent);
    ASSERT_TRUE(next.x == place.xMax() || next.xMax() == place.x || next.y == place.yMax() || next.yMax() == place.y);
  }
}

// Cuts the letters U, D, L and R from the end of the model's name, so "Fens/StartLR" and
// "Fens/StartU" both become "Fens/Start". A name made of nothing else becomes empty.
std::string ShapeOf(const RoomStatus& room) {
  return room->modelres().substr(0, room->modelres().find_last_not_of("UDLR") + 1);
}

TEST(WorldRooms, AreOtherOnesForEachSeedAndCanAllBeWon) {
  BattleBench bench;
  std::set<std::string> layouts;
  constexpr int32_t seeds = 1000;
  for (int32_t seed = 1; seed <= seeds; ++seed) {
    const auto rooms = MakeFens(bench, seed)->RoomsStList;
    ASSERT_NO_FATAL_FAILURE(CheckPlaces(rooms)) << "seed " << seed;
    std::map<int32_t, int> kinds;
    std::string layout;
    for (const RoomStatus& room : rooms) {
      ++kinds[room->roomdetailtype()];
      layout += Format("{0} {1} {2}, ", room->modelres(), room->positionx(), room->positiony());
      const RoomStatus way = FindRoom(rooms, room->parentroomid());
      // A room's parent is a way, and the parent of that way is the room before it. Those two
      // rooms must differ in shape. Ways are passed over, and so is the first room, which has no
      // way to it.
      if (room->roomdetailtype() == ::EExploreDungeonRoomDetailType_Path || !way) continue;
      ASSERT_NE(ShapeOf(room), ShapeOf(FindRoom(rooms, way->parentroomid()))) << "seed " << seed;
    }
    layouts.insert(layout);
    for (const auto& [kind, count] :
         std::map<::EExploreDungeonRoomDetailType, int>{{::EExploreDungeonRoomDetailType_Start, 1},
                                                        {::EExploreDungeonRoomDetailType_BigBossJump, 1},
                                                        {::EExploreDungeonRoomDetailType_RestJump, 1},
                                                        {::EExploreDungeonRoomDetailType_GambleJump, 1},
                                                        {::EExploreDungeonRoomDetailType_ShopJump, 1},
                                                        {::EExploreDungeonRoomDetailType_EliteJump, 2}}) {
      // Looking up a kind that never came up adds it with 0, so a missing room fails here with its
      // kind and seed.
      ASSERT_EQ(kinds[kind], count) << "kind " << kind << " of seed " << seed;
    }
    // With n rooms there are n - 1 ways, so halving 2n - 1 and rounding down leaves n - 1: a list
    // of 17 gives 8 and one of 21 gives 10.
    const int lamps = rooms.Count() / 2;  // each room but the first has a way to it
    ASSERT_TRUE(lamps >= 8 && lamps <= 10) << lamps << " lamps of seed " << seed;
    // Every hundredth seed is generated a second time and compared byte by byte, to show that
    // nothing but the seed decides the result.
    if (seed % 100 != 0) continue;
    const auto again = MakeFens(bench, seed)->RoomsStList;
    ASSERT_EQ(again.size(), rooms.size());
    for (size_t i = 0; i < rooms.size(); ++i) ASSERT_EQ(again[i]->SerializeAsString(), rooms[i]->SerializeAsString());
  }
  // More than 990 of the 1000 layouts have to be different, so a few may coincide.
  EXPECT_GT(layouts.size(), seeds * 0.99);
}

TEST(WorldRooms, MayLeadToOthersOutside) {
  BattleBench bench;
  const auto made = MakeFens(bench, 1);
  // Takes the function from the rooms between the first and the last, so that no shop is left
  // among them. CreateWorld then builds the list anew from these changed rooms and adds the two
  // that are missing.
  for (const auto& room : made->WorldGenRes->Rooms) {
    if (room->FuncType != ::EWorldRoomFuncType_Start && room->FuncType != ::EWorldRoomFuncType_BigBoss)
      room->FuncType = ::EWorldRoomFuncType_None;
  }
  const size_t before = made->RoomsStList.size();
  made->CreateWorld();
  EXPECT_EQ(made->RoomsStList.size(), before + 2) << "a shop, and the last room";
  EXPECT_EQ(bench.TakeErrors(), "no roompool found for BigBossSpawn,fens\n");
}

TEST(WorldRooms, OfALayoutThatIsStoredMayBeAlike) {
  BattleBench bench;
  const auto made = MakeRef<WorldMgrRandomRoomGen>();
  made->WorldGenRes = MakeRef<WorldGenResult>();
  made->WorldGenRes->Theme = "fens";
  made->WorldGenRes->InputParams = MakeRef<WorldGenInputParams>();
  for (const int32_t id : {1, 2, 3}) {  // side by side
    const auto room = made->WorldGenRes->Rooms.emplace_back(MakeRef<WorldGenResultRoom>());
    room->Id = id;
    room->X = id;
    room->FuncType =
        id == 1 ? ::EWorldRoomFuncType_Start : ::EWorldRoomFuncType_Gamble;  // the stages of these have two shapes
    // The first room gets parent 0, an id that no room has, which marks it as the start of the
    // chain.
    room->ParentId = id - 1;
    if (id < 3) room->ChildrenId = {id + 1};
  }
  std::set<bool> areAlike;
  // Both outcomes must turn up within these seeds: unlike in generated worlds, neighbours here may
  // have the same shape. LayOutRooms has to replace the earlier list each time, or FindRoom would
  // keep finding the rooms of the first seed.
  for (int32_t seed = 1; seed <= 20; ++seed) {
    BattleUtils::InitBattleRandom(seed);
    made->LayOutRooms();
    areAlike.insert(ShapeOf(FindRoom(made->RoomsStList, 2)) == ShapeOf(FindRoom(made->RoomsStList, 3)));
  }
  EXPECT_THAT(areAlike, ElementsAre(false, true));
}

TEST(WorldRooms, WakeAroundThePlayer) {
  BattleBench bench;
  const auto context = MakeRef<BattleContextBase>();
  context->IsWorld = true;
  // The battle is left and entered again with a world context before any room model is made.
  bench.battle->Exit();
  bench.battle->Init(context);
  bench.battle->EnterStage(context, nullptr);
  const auto made = MakeFens(bench, 1);
  WorldMgr& world = *bench.battle->WorldMgr;
  // Set before the room wakes, because its budget is worked out from the score at that time.
  world.ScoreLogic->BaseScore = 50;  // the first room has its share of it
  world.InstantiateRoomModelsFromRoomStSave(made->RoomsStList);
  WorldMgrUtils::ResetWorldMoveBounds();
  const Ptr<PlayerObj> hero = bench.battle->CreatePlayerSelf(103501, 5, Fp(2) + Fp::Point05, "stand", "", nullptr, true, "");
  bench.battle->BattleStart();

  const Ptr<WorldRoomModelLogic> start = world.Stages()[0], last = world.Stages().back();
  const Any saved = GetMember(Any(start), "SaveData");  // as scripts see it
  EXPECT_EQ(GetMember(CallMember(saved, "RoomStatusGlobalRect", {}), "width").ToFloat(), start->GlobalRect().width);
  // A room goes from Sleep through Visible to Active. The first frame brings it only to Visible
  // and makes it the current room; the frames after that activate it and bring its monsters.
  EXPECT_EQ(start->Status, WorldRoomLogicStatus::Sleep);
  bench.Frame();
  EXPECT_EQ(start->Status, WorldRoomLogicStatus::Visible);
  EXPECT_EQ(world.CurrentRoom, start);
  bench.Frame(40);
  EXPECT_EQ(start->Status, WorldRoomLogicStatus::Active);
  EXPECT_EQ(last->Status, WorldRoomLogicStatus::Sleep);
  const int32_t budget = start->SaveData->monsterscorebudget();
  EXPECT_GE(budget, 10);
  EXPECT_GT(bench.battle->PlayerObjMgr->ActorList.Count(), 1) << "its monsters are there";

  // Nobody is killed before the player leaves: others come later, as the meter wants them then.
  const auto goTo = [&](Fp2 place) {
    hero->SetPositionFp(place);
    world.ForceRefreshRoomStatus();
    world.ForceRefreshRoomStatus();
  };
  // Leaving without a kill sets the budget back to 0, and it is worked out again on return. The
  // score hasn't changed in between, so the same budget comes out.
  goTo({500, 500});
  EXPECT_EQ(start->SaveData->monsterscorebudget(), 0);
  goTo({5, 2 + Fp::Point05});
  bench.Frame();
  EXPECT_EQ(start->SaveData->monsterscorebudget(), budget);

  // One is killed, then the player leaves: the others come back later, and no more.
  const auto& actors = bench.battle->PlayerObjMgr->ActorList;
  // The health is set by hand, so the death has to be reported by hand too. From then on the room
  // keeps what remains of its budget instead of starting afresh.
  actors[1]->Attr->SetHP(0);
  bench.battle->NotifyPlayerDie(actors[1]->AsPlayer(), hero, true);
  hero->SetPositionFp({500, 500});
  bench.Frame(120);
  EXPECT_EQ(start->Status, WorldRoomLogicStatus::Sleep);
  EXPECT_FALSE(start->Model->Active());
  const int32_t left = start->SaveData->monsterscoreremain();
  EXPECT_GT(left, 0);
  EXPECT_LT(left, budget);
  // One refresh for each place, so the room is only approached and left again. That must not use
  // up any of the remaining score.
  for (const Fp2 place : {Fp2(5, 2), Fp2(500, 500)}) {
    hero->SetPositionFp(place);
    world.ForceRefreshRoomStatus();
  }
  EXPECT_EQ(start->SaveData->monsterscoreremain(), left) << "also when he only comes near";
  EXPECT_EQ(start->SaveData->visited(), 1);

  // So little is left that nobody is worth it: then the cheapest of all comes, and the rest doesn't grow more than it must.
  const auto draw = [&](int32_t seed, int32_t remain) {
    goTo({500, 500});
    start->SaveData->set_monsterscorebudget(100);
    start->SaveData->set_monsterscoreremain(remain);
    BattleUtils::InitBattleRandom(seed);
    goTo({5, 2 + Fp::Point05});
    std::vector<Fp> scores;
    for (const SpawnMonsterAttemptItem& attempt : start->m_QueuedSpawnList) scores.push_back(attempt.MonsterScore);
    return scores;
  };
  // Looks for a seed whose first monster costs more than 10, so that the last check can't pass
  // merely because a cheap one was drawn first.
  int32_t seed = 1;
  while (draw(seed, 100).front() == 10 && seed < 50) ++seed;  // until an expensive one comes first
  EXPECT_THAT(draw(seed, 100), testing::Contains(Fp(10)));
  // A remainder of 5 is less than even the cheapest score of 10, and still exactly one such
  // monster comes.
  EXPECT_THAT(draw(seed, 5), testing::ElementsAre(Fp(10)));
}

TEST(WorldRooms, OfASaveThatBreaksOffAreNone) {
  const auto run = std::make_shared<::STExploreDungeon>();
  run->add_rooms()->set_modelres("Fens/Start");
  Bytes saved = WorldMgrUtils::SerializeSTExploreDungeon(run);
  EXPECT_EQ(WorldMgrUtils::ParseSTExploreDungeon(saved)->rooms(0).modelres(), "Fens/Start");
  // Without its last byte the save must throw as a whole rather than give a run with part of its
  // rooms.
  saved.pop_back();
  EXPECT_THROW(WorldMgrUtils::ParseSTExploreDungeon(saved), MessageError);
}

TEST(WorldScore, RisesWithKillsAndBecomesHardThenEasy) {
  WorldMgrScoreLogic score;
  const auto next = [&] {
    int32_t budget = 0, more = 0;
    score.GetNextRoomScoreSettings(budget, more);
    return std::pair(budget, more);
  };
  EXPECT_EQ(next(), std::pair(10, 0));
  // The budget grows with the kill score, here from 10 to 18. At 99 the next opening still leaves
  // the status at Normal; at 100 it tips over.
  score.CurStatusKillScores = 99;
  EXPECT_EQ(next(), std::pair(18, 0));
  BattleBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  score.OnRoomOpening(bench.battle, {});
  EXPECT_EQ(score.CurStatus, WorldMgrScoreLogic::Status::Normal);
  score.CurStatusKillScores = 100;
  std::vector<int32_t> budgets;
  for (int room = 0; room < 5; ++room) {
    score.OnRoomOpening(bench.battle, {});
    budgets.push_back(next().first);
  }
  // Two hard rooms at 22, two easy ones at 8, then back to the 10 of the beginning, so the kill
  // score is used up by then.
  EXPECT_THAT(budgets, ElementsAre(22, 22, 8, 8, 10));
  // 10 * 1.25 is 12.5, which is cut to 12.
  score.MultiplyScore = 1.25f;
  EXPECT_EQ(next().first, 12);

  // Lost health counts towards the score as well: half of it gives 50.
  hero->Attr->SetHP(hero->Attr->MaxHp() * Fp::Point5);
  score.OnRoomOpening(bench.battle, {});
  EXPECT_EQ(score.CurStatusKillScores, 50);
}

TEST(WorldScore, CountsWhatFallenPartnersHaveLost) {
  BattleBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  bench.battle->PlayerSelf = nullptr;  // the next one becomes that
  bench.Hero(2);
  bench.battle->IsLocalCoopMode = true;
  WorldMgrScoreLogic score;
  // The loss is averaged over the party: one partner has lost everything and the other nothing, so
  // (100 + 0) / 2 = 50. When the fallen one is helped up to 0.3 the score neither rises nor falls.
  hero->Attr->SetHP(0);
  score.OnRoomOpening(bench.battle, {});
  EXPECT_EQ(score.CurStatusKillScores, 50);
  hero->Attr->SetHP(hero->Attr->MaxHp() * Fp::Point3);
  score.OnRoomOpening(bench.battle, {});
  EXPECT_EQ(score.CurStatusKillScores, 50) << "help costs nothing";
}

TEST(WorldFog, LiftsAroundAPlaceForGood) {
  WorldMgrFogOfWar fog({10, 8});
  // Erasing sets the mask to 255 near the middle and to less towards the rim, such as 214. Places
  // outside the mask read as 0.
  fog.EraseRound(0.5f, -7.5f);
  fog.EraseRound(100, 100);
  EXPECT_EQ(fog.GetMaskXY(10, 0), 255);
  EXPECT_EQ(fog.GetMaskXY(10, 5), 0);
  EXPECT_EQ(fog.GetMaskXY(12, 0), 214);
  EXPECT_EQ(fog.GetMaskXY(-1, 0), 0);
  fog.SetMaskXY(20, 0, 9);
  // Loaded values are cut to a byte, so 300 becomes 300 - 256 = 44. The list holds two values, and
  // places beyond them keep what they had.
  fog.Load({300, 7});
  EXPECT_EQ(fog.GetMaskXY(0, 0), 44);
  EXPECT_EQ(fog.GetMaskXY(10, 0), 255);
}

TEST(WorldFill, LeavesNoSliverBesideRooms) {
  const auto pieces = [](Rect total, const List<Rect>& holes) {
    return WorldMgrBackgroundFill::calcBGQuads(total, holes).size();
  };
  EXPECT_EQ(pieces({0, 0, 10, 10}, {{0, 0, 10, 10}}), 0u);
  EXPECT_EQ(pieces({0, 0, 20, 10}, {{0, 0, 10, 10}, {10, 0, 10, 10}}), 0u);
  // The lines through the edges of the hole cut the area into 3 by 3 pieces, and the hole itself
  // drops out, which leaves 8.
  EXPECT_EQ(pieces({-30, -30, 70, 70}, {{0, 0, 10, 10}}), 8u);
  // The hole reaches 0.005 beyond the area. That must not add a thin strip: only the left half
  // remains.
  EXPECT_EQ(pieces({0, 0, 10, 10}, {{5, 0, 5, 10.005f}}), 1u);
  EXPECT_EQ(pieces({0, 0, 10, 10}, {{20, 0, 5, 5}}), 1u);
}

}  // namespace
}  // namespace zarn

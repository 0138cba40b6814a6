/*
 * Checks where monsters appear and which ones are chosen. Regions turn their shape into places,
 * groups draw one of their members, and the random spawner spends a score on rows of a table at
 * free points. Two helpers build the input: AddRegion makes a region of 4 by 2, and Row makes a
 * table row with equal weight and a size of 1 by 1. The tests with random choices expect only what
 * holds for every possible draw.
 */
#include "app/battle/bench.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/spawn/battle_spawn_occupy_mgr.h"
#include "app/battle/spawn/random_spawn.h"
#include "config/xlsx_fixed_point/monster_in_explore_config.h"

namespace zarn {
namespace {

using testing::ElementsAre;
using Flags = StageGenSpawnPointFlags;

Ptr<SpawnRegion> AddRegion(const std::string& name, Ptr<Transform> parent = nullptr) {
  const auto region = GameObject::Create(name, parent)->AddComponent<SpawnRegion>();
  region->SetWidth(4);
  region->SetHeight(2);
  region->CollisionProcType = SceneSpawnRegionCollisionProcType::NoPush;
  return region;
}

// The rows differ just in kind, id, score and their weight on the ground. A weight of 0 there
// keeps a row away from ground points.
Ref<MonsterInExploreConfigFixedPointWrap> Row(const std::string& cate, int32_t id, int32_t score, Fp onGround) {
  const auto row = MonsterInExploreConfigFixedPointWrap::Create();
  const auto tags = MonsterInExploreConfigFixedPoint_MatchTagWeightFixedPointWrap::Create();
  tags->SetGround(onGround);
  row->SetCate(cate);
  row->SetMonsterId(id);
  row->SetMonsterScore(score);
  row->SetRandomWeight(1);
  row->SetMatchTag(tags);
  row->SetOccupyWidth(1);
  row->SetOccupyHeight(1);
  return row;
}

TEST(SpawnRegions, HavePlacesOfTheirKind) {
  BattleBench bench;
  const Ptr<SpawnRegion> region = AddRegion("Region");
  // Without a chosen type a region has one place, its centre.
  EXPECT_THAT(region->GetAllLocations(), ElementsAre(Fp2()));
  region->GenPosType = SceneSpawnRegionGenPosType::Grid;
  // A count of 0 columns is mended to 1. The three rows then spread over the height of 2, at -1, 0
  // and 1, with the single column in the middle.
  region->GridXCount = 0;
  region->GridYCount = 3;
  region->generateSpawnPosByIndex(0);  // mends the counts
  EXPECT_THAT(region->GetAllLocations(), ElementsAre(Fp2(0, -1), Fp2(0, 0), Fp2(0, 1)));
  region->GenPosType = SceneSpawnRegionGenPosType::Ring;
  // The ring begins at the right edge, half of the width of 4 away from the centre.
  EXPECT_EQ(region->GetAllLocations()[0], Fp2(2, 0));
  EXPECT_EQ(region->GetLocationCount(), 4);

  // A wall keeps monsters one unit away.
  const Ptr<GameObject> wall = GameObject::Create("Wall");
  wall->layer = 10;
  wall->transform().SetPosition({12, 5, 0});
  wall->AddComponent<BoxCollider2D>()->SetSize({2, 4});
  region->transform().SetPosition({8, 5, 0});
  // The wall reaches from x = 11 to 13. The point at 14 lies behind it as seen from the region at
  // 8, so it is moved back to 10, one unit before the wall. The point at 9 is far enough away and
  // stays.
  EXPECT_EQ(region->GetPosOutsideWall({14, 5}), Fp2(10, 5));
  EXPECT_EQ(region->GetPosOutsideWall({9, 5}), Fp2(9, 5));
}

TEST(SpawnRegions, OfAGroupAreDrawnOnce) {
  BattleBench bench;
  const Ptr<GameObject> root = GameObject::Create("Group");
  // The group is inactive while its members are added, so it wakes up with all three of them in
  // place.
  root->SetActive(false);
  const auto group = root->AddComponent<SpawnRegionRandomGroup>();
  for (int32_t id : {1, 2, 3}) {
    const auto monster = MakeRef<SpawnRegionMonsterItem>();
    monster->MonsterID = id;
    AddRegion("Member", &root->transform())->FixedSpawnList = {monster};
  }
  root->SetActive(true);
  // The group takes over its members by setting their type to None, which keeps them from being
  // treated as spawn regions of their own.
  EXPECT_EQ(group->m_subCached[0]->Type(), MapElementType::None);
  EXPECT_EQ(group->GetAllPossibleMonsters().size(), 3);
  const auto first = group->GetMonstersToSpawn();
  // The draw is made once and remembered. Drawing anew could give another monster on a later call.
  for (int i = 0; i < 5; ++i) EXPECT_EQ(group->GetMonstersToSpawn()[0].Data, first[0].Data);
}

TEST(RandomSpawns, FillTheirBudgetWhereThereIsRoom) {
  BattleBench bench;
  RandomNpcSpawnGeneratingData data;
  // Only the "small" rows can be chosen: "big" costs 50, far more than there is to spend, and
  // "flying" has no weight on the ground.
  data.Possible = {Row("small", 1, 2, 1), Row("small", 2, 2, 1), Row("big", 3, 50, 1), Row("flying", 4, 2, 0)};
  const BattleRandomSpawnUtils::Points points{{{0, 0}, Flags::Ground}, {{5, 0}, Flags::Ground}, {{10, 0}, Flags::Ground}};
  // The occupied square reaches from 4 to 6 and covers the middle point. The points at 0 and 10
  // remain, and the sum of their positions is 10 in whichever order they are picked.
  bench.battle->SpawnOccupyMgr->AddSpawnOccupy(RectFp(4, -1, 2, 2), 1);
  const auto picks = BattleRandomSpawnUtils::GetAllRandomSpawnsFromPoints({"small", "big", "flying"}, 1, 4, 9, points, data);
  ASSERT_EQ(picks.size(), 2);  // of 2 each
  EXPECT_EQ(picks[0]->Config, picks[1]->Config);
  EXPECT_EQ(picks[0]->Point.Pos.x + picks[1]->Point.Pos.x, Fp(10));  // nobody comes where somebody is
  // The call changes the caller's data: one of the four rows is gone afterwards.
  EXPECT_EQ(data.Possible.size(), 3);
}

TEST(RandomSpawns, GiveMonstersTheBuffsOfTheirRow) {
  BattleBench bench;
  const auto monster = MakeRef<SpawnRegionMonsterItem>();
  monster->MonsterID = 900001;
  SpawnMonsterAttemptItem attempt{.Data = monster};
  // The second field of the text is the duration. An entry with too few fields must not keep the
  // good one from working.
  attempt.Buffs = BuffsFromBriefStrings(List<std::string>{"burn,9,2", "too,short"});
  const Ptr<PlayerObj> spawned = BattleUtils::SpawnMonsterBySpawnRegionOutputItem(attempt, 1, {});
  ASSERT_TRUE(spawned);
  const Ptr<Buff> buff = spawned->BuffMgr->Find("burn");
  ASSERT_TRUE(buff);
  EXPECT_EQ(buff->Duration(), Fp(9));
}

TEST(RandomSpawns, ShareTheScoreAmongKinds) {
  BattleBench bench;
  const Ptr<SpawnRegion> first = AddRegion("First"), second = AddRegion("Second");
  first->MonsterCates = {"X", "Y"};
  second->MonsterCates = {"Y"};
  second->RandomWeight = 3;
  const auto kinds = BattleSpawnMonsterInStageConfigUtil::CateWeightMapFromRegions({first, second}, 40);
  ASSERT_EQ(kinds.size(), 2);
  // The weights are 1 and 3, so the regions get 10 and 30 of the 40. The first splits its 10
  // evenly between X and Y, which makes 5 for X and 5 + 30 = 35 for Y.
  EXPECT_EQ(kinds[0]->Score, 5);
  EXPECT_EQ(kinds[1]->Score, 35);
}

}  // namespace
}  // namespace zarn

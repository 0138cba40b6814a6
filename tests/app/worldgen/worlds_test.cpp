/*
 * Tests how worlds are grown from painted grids, how a grown tree becomes a list of rooms, and how
 * the editor resizes and saves a grid. RandomGrid or literal rows go through Paint into a
 * WorldModel, WorldGen builds a tree from it, and CheckWorld converts that tree and holds it
 * against the grid. One seeded engine feeds both the random grids and the maker's own draws, so a
 * failing grid is reached again by running the loop from its start. One controller makes the whole
 * random series, so anything left over from an earlier world can show in a later one.
 */
#include <gmock/gmock.h>

#include <random>
#include <set>

#include "app/worldgen/worlds/painted_grid.h"
#include "app/worldgen/worlds/world_editor.h"
#include "app/worldgen/worlds/world_gen_controller.h"
#include "engine/bench.h"
#include "typedef.pb.h"

namespace zarn::WorldGen {
namespace {

using testing::ElementsAre;

Ref<WorldModel> Paint(const List<std::string>& rows, int32_t waypoints = 6) {
  return PaintedGrid{.waypoints = waypoints, .rows = rows}.ToModel();
}

// What must hold of any world, on whatever grid.
void CheckWorld(const WorldGenController& made) {
  WorldGenResult result;
  result.ConvertFromWorldTree(*made.start, made.mapW, made.mapH);
  std::set<std::pair<int32_t, int32_t>> cells;
  for (int32_t i = 0; i < result.Rooms.Count(); ++i) {
    const WorldGenResultRoom& room = *result.Rooms[static_cast<size_t>(i)];
    // Ids count from 1 in list order. Together with parent->Id < room.Id below, this puts a parent
    // before its children and rules out a ring of parents.
    ASSERT_EQ(room.Id, i + 1);
    ASSERT_TRUE(cells.emplace(room.X, room.Y).second) << "two rooms on one cell";
    // The model is indexed by X first and Y second, the other way round from the rows of text in
    // RandomGrid.
    const RoomModel& painted = *made.curWorldData->world[static_cast<size_t>(room.X)].row[static_cast<size_t>(room.Y)];
    ASSERT_NE(painted.roomType, RoomType::Stop);
    if (i == 0) continue;
    const auto parent = result.FindRoom(room.ParentId);
    ASSERT_TRUE(parent && parent->Id < room.Id && parent->ChildrenId.Contains(room.Id));
    ASSERT_EQ(std::abs(parent->X - room.X) + std::abs(parent->Y - room.Y), 1);
  }
  ASSERT_EQ(result.Rooms[0]->FuncType, ::EWorldRoomFuncType_Start);
  ASSERT_EQ(result.Rooms[0]->ChildrenId.size(), 1u);
  const auto lost = made.LostEnds();
  for (const auto& end : made.endList) {
    const bool isThere = cells.contains({end->posX, end->posY});
    // This holds in both directions: an end without a room has to be among the lost ones, and an
    // end with a room must not be.
    ASSERT_EQ(isThere, !lost.Contains(end));
    ASSERT_TRUE(end->children.empty());
  }
  ASSERT_EQ(made.endList.size(), made.endMap.size());
}

Ref<WorldModel> RandomGrid(std::mt19937& random) {
  const auto draw = [&](int below) { return static_cast<int>(random() % static_cast<unsigned>(below)); };
  // draw(n) gives 0 to n - 1, so the width is 3 to 11, the height 3 to 9, the blocked share 0 to
  // 34 percent and the groups 1 to 5.
  const int width = 3 + draw(9), height = 3 + draw(7), blocked = draw(35), groups = 1 + draw(5);
  List<std::string> rows(static_cast<size_t>(height), std::string(static_cast<size_t>(width), '.'));
  for (std::string& row : rows) {
    for (char& cell : row) {
      if (draw(100) < blocked) cell = '#';
      else if (draw(100) < 10) cell = ',';
    }
  }
  const auto put = [&](char cell) { rows[static_cast<size_t>(draw(height))][static_cast<size_t>(draw(width))] = cell; };
  for (int group = 0; group < groups; ++group) {
    // Three cells are drawn for a group, but later draws may hit the same cells, so a group can
    // end up with fewer candidates or none.
    for (int candidate = 0; candidate < 3; ++candidate) put(static_cast<char>('0' + group));
  }
  // The start is put last so that no candidate can overwrite it; the grid has exactly one.
  put('S');
  return Paint(rows, 1 + draw(8));
}

TEST(Worlds, HoldTheirRulesOnEveryKindOfGrid) {
  std::mt19937 random(1);
  WorldGenController maker;
  // max is exclusive: 2 and 5 give 2, 3 or 4. It must lie above min, since an equal pair would
  // divide by zero.
  maker.Range = [&](int32_t min, int32_t max) {
    return min + static_cast<int32_t>(random() % static_cast<unsigned>(max - min));
  };
  int made = 0, complete = 0;
  for (int i = 0; i < 10'000; ++i) {
    const Ref<WorldModel> grid = RandomGrid(random);
    if (!maker.WorldGen(grid)) continue;
    ++made;
    complete += maker.LostEnds().empty();
    CheckWorld(maker);
    // An ASSERT in CheckWorld leaves only that function, so the loop has to ask for the failure
    // itself to stop and name the grid.
    if (testing::Test::HasFatalFailure()) FAIL() << "grid " << i;
  }
  EXPECT_GT(complete, 4000);
  EXPECT_GE(made, complete);
}

TEST(Worlds, GridsWithoutRoomSaySo) {
  const List<List<std::string>> cramped{
      {"S"}, {"S1"}, {"..", "1S"}, {"S#.", "...", "..1"}, {"S..1", "####"}, {"....", "S..."}, {"..1", "..."}};
  for (const auto& rows : cramped) EXPECT_FALSE(WorldGenController().WorldGen(Paint(rows))) << rows[0];
  EXPECT_FALSE(WorldGenController().WorldGen(Paint({"S....", ".....", "....1"}, 0)));
}

TEST(Worlds, EndsBecomeTheirKindOfRoom) {
  const std::pair<BossType, ::EWorldRoomFuncType> cases[] = {
      {BossType::None, ::EWorldRoomFuncType_GenericEnd}, {BossType::LittleBoss, ::EWorldRoomFuncType_LittleBoss},
      {BossType::BigBoss, ::EWorldRoomFuncType_BigBoss}, {BossType::Shop, ::EWorldRoomFuncType_Shop},
      {BossType::Rest, ::EWorldRoomFuncType_Rest},       {BossType::RandomEvent, ::EWorldRoomFuncType_GenericEnd},
      {BossType::Gamble, ::EWorldRoomFuncType_Gamble},   {BossType::Elite, ::EWorldRoomFuncType_Elite}};
  for (const auto& [boss, room] : cases) EXPECT_EQ(WorldGenController::jumpTypeConvert(boss), room);
}

TEST(Worlds, ResultsAreCopiedWholeAndKnowTheirNeighbours) {
  const auto root = MakeRef<AStarNode>(0, 0), middle = MakeRef<AStarNode>(1, 0), up = MakeRef<AStarNode>(1, 1),
             right = MakeRef<AStarNode>(2, 0);
  root->children = {middle};
  middle->children = {up, right};
  WorldGenResult stored;
  stored.ConvertFromWorldTree(*root, 3, 2);
  // The second conversion has to replace the first, since the lists below name each room once.
  stored.ConvertFromWorldTree(*root, 3, 2);
  const auto near = [&](int32_t id, int32_t jumps) {
    std::vector<int32_t> ids;
    for (const auto& room : stored.GetNeighborRooms(stored.FindRoom(id), jumps)) ids.push_back(room->Id);
    return ids;
  };
  EXPECT_THAT(near(1, 0), ElementsAre(1));
  EXPECT_THAT(near(1, 1), ElementsAre(1, 2));
  // Rooms come by distance: room 3 itself, its parent 2 after one jump, then 1 and 4, which both
  // touch room 2.
  EXPECT_THAT(near(3, 2), ElementsAre(3, 2, 1, 4));

  const auto copy = stored.Clone();
  copy->Rooms[1]->Connectivity[0] = 1;
  copy->Rooms[1]->ChildrenId.clear();
  EXPECT_EQ(stored.Rooms[1]->Connectivity[0], 0);
  EXPECT_EQ(stored.Rooms[1]->ChildrenId.size(), 2u);
}

TEST(Worlds, APaintedGridIsResizedAndSaved) {
  Bench bench;
  const Own<GameObject> cell = Bench::ReadText("{name: 'Cell', components: [{$type: 'WorldGen.RoomEditorCell'}]}");
  const auto editor = GameObject::Create("Editor")->AddComponent<WorldEditorManager>();
  const auto store = MakeOwn<WorldStoreSeed>();
  const auto paint = [&](size_t x, size_t y, RoomType type, int32_t group) {
    editor->map[x][y]->roomType = type;
    // The group is set after OnRoomChanged, so it stands whatever that call does to the cell.
    editor->map[x][y]->OnRoomChanged();
    if (type == RoomType::End) editor->map[x][y]->endType = group;
  };
  editor->cellPrefab = cell;
  editor->SetWorldStore(store);
  editor->ChangeMap(1, 1, {});  // without a grid
  editor->SetMapDataByEditor(4, 4, 5);
  editor->CreateMap({});
  // At a width of 4 the shrink is refused. Near the end the same call is made at a width of 5 and
  // brings it to 4.
  editor->ChangeMap(-1, 1, {});
  EXPECT_EQ(editor->mapW, 4);
  paint(1, 2, RoomType::End, 3);
  paint(3, 0, RoomType::End, 0);
  paint(3, 1, RoomType::End, 3);
  paint(0, 0, RoomType::Start, -1);
  editor->ChangeMap(1, 1, {});
  EXPECT_EQ(editor->map.size(), 5u);
  EXPECT_EQ(editor->map[4][3]->roomType, RoomType::Normal);
  editor->Save();
  EXPECT_TRUE(store->worlds.empty()) << "a new grid belongs to no model of the store";

  const auto& groups = editor->newWorld->endRooms;
  ASSERT_EQ(groups.size(), 2u);
  // Group 3 comes before group 0, so the list is not sorted by ascending number; both cells of
  // group 3 share one entry although a cell of group 0 was painted between them.
  EXPECT_EQ(groups[0].row.size(), 2u);
  EXPECT_EQ(groups[0].row[0]->endType, 3);
  EXPECT_EQ(groups[1].row[0]->endType, 0);

  store->SaveNew(editor->newWorld);
  editor->Load(0, {});
  editor->ChangeMap(-1, 1, {});
  EXPECT_EQ(editor->map[3][1]->endType, 3);
  editor->Save();
  EXPECT_EQ(store->worlds[0]->mapW, 4);
  EXPECT_FALSE(store->Load(-1) || store->Load(1));
}

}  // namespace
}  // namespace zarn::WorldGen

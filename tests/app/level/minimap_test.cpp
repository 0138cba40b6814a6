/*
 * Checks the minimaps of the story and the arena from the outside: how room pictures are drawn,
 * how a map scrolls, and how a transfer point is chosen. Pictures are turned into text, so that a
 * whole drawing can be compared with one string. The `Minimaps` tests share a fixture that builds
 * a map from a JSON description and shows one room on it; each test then moves the map or its
 * choice and reads positions back. Movements are tweens, so a test has to advance `Tweens` before
 * it can see where one ends.
 */
#include "app/battle/bench.h"
#include "app/battle/world/world_room_model_logic.h"
#include "app/level/minimap/pvp_world_minimap.h"
#include "app/level/minimap/room_picture.h"
#include "app/level/minimap/world_minimap_transfer_sel_ui.h"
#include "engine/anim/tween/tweens.h"
#include "engine/bench.h"
#include "explore_dungeon.pb.h"

namespace zarn {
namespace {

// Rows from above: `w` edge, `o` open, `.` nothing.
std::string Show(const Texture2D& picture) {
  // Pixel row 0 is the lowest, so the loop runs downwards to put the top row first in the text.
  // Alpha is looked at before red, and anything seen whose red isn't exactly 1 becomes `o`; the
  // colours of a test have to be chosen to suit that.
  std::string text;
  for (int y = picture.height() - 1; y >= 0; --y) {
    for (int x = 0; x < picture.width(); ++x) {
      const Color color = picture.GetPixel(x, y);
      text += color.a == 0 ? '.' : color.r == 1 ? 'w' : 'o';
    }
    text += '\n';
  }
  return text;
}

StageInfoModelBrief Brief(int32_t width, int32_t height, List<int32_t> walls) {
  // Cells are one unit large, so positions in units and in cells are the same numbers in these
  // tests.
  StageInfoModelBrief brief;
  brief.WallCellSize = 1, brief.WallCellW = width, brief.WallCellH = height;
  brief.Walls = std::move(walls);
  return brief;
}

TEST(RoomPictures, RimTheirWalls) {
  const RoomPicture::Colors colors{.edge = {1, 1, 1, 1}, .open = {0, 1, 0, 1}};
  // Each cell takes two by two pixels. The wall in cell (1, 1) covers pixels 2 and 3 both ways;
  // the rim fills pixels 1 to 3 both ways and leaves just pixel (2, 2) empty.
  EXPECT_EQ(Show(*RoomPicture::Draw(Brief(3, 3, {0, 0, 0, 0, 2, 0, 0, 0, 0}), colors)),
            "oooooo\noooooo\nowwwoo\now.woo\nowwwoo\noooooo\n");
  // The open cell gives `ow`, its second pixel being rim, and the wall beside it gives two empty
  // pixels.
  EXPECT_EQ(Show(*RoomPicture::Draw(Brief(2, 1, {0, 2}), colors)), "ow..\now..\n") << "the picture's end has no rim";
}

TEST(RoomPictures, LeaveOutWhatLiesBeyondThem) {
  StageInfoModelBrief brief = Brief(2, 2, {});
  // The first platform has its middle at x = 1 and reaches from 0.25 to 1.75, so pixels 0 to 2 are
  // drawn in row 2, the second from above. The other two are at y = 9, above a picture two cells
  // high; the last one would span its full width if height weren't looked at.
  brief.Objs = {{.Tp = MapObjectType::Platform, .x = 1, .y = 1, .witdh = 1.5f},
                {.Tp = MapObjectType::Platform, .x = 9, .y = 9, .witdh = 4},
                {.Tp = MapObjectType::Platform, .x = -1, .y = 9, .witdh = 40}};
  // Open cells are transparent here, so that whatever the text shows comes from `AddPlatforms`.
  const Ref<Texture2D> picture = RoomPicture::Draw(brief, {.open = {0, 0, 0, 0}});
  RoomPicture::AddPlatforms(*picture, brief, {1, 1, 1, 1});
  EXPECT_EQ(Show(*picture), "....\nwww.\n....\n....\n");
}

// A map of one room at (10, 0), 8 by 4 units large, with transfer points where the tests put them.
class Minimaps : public testing::Test {
 protected:
  Minimaps() {
    Bench::Make(R"({name: "Map", active: false, transform: {$type: "RectTransform"}, children: [
      {name: "Mask", components: [{$type: "RawImage"}]}, {name: "Move", transform: {$type: "RectTransform"}, children: [{name: "Markers"}, {name: "Rooms"}]},
      {name: "Bg"}, {name: "Place", transform: {$type: "RectTransform"}}, {name: "Choice", components: [{$type: "WorldMinimapTransferSelUI"}]},
      {name: "Room", transform: {$type: "RectTransform"}, children: [{name: "Room", components: [{$type: "RawImage"}]}]}, {name: "Marker"}],
      components: [{$type: "WorldMinimap", Mask: "@Mask", MoveTrans: "@Move", RoomParent: "@Rooms", Bg: "@Bg", place: "@Place",
        centerPoint: "@Place", TransferSel: "@Choice", MarkerPrefab: "@Marker", RoomPrefab: "@Map/Room",
        RoomColors: [{roomType: "Normal", col: [0, 1, 0, 1]}]}]})");
    // The map is made inactive and switched on once its references are set, and the room is shown
    // after that.
    const Ptr<GameObject> object = GameObject::Find("Map");
    map = object->GetComponent<WorldMinimap>();
    object->SetActive(true);
    ShowRoom();
  }

  void ShowRoom() {
    // Can be called again for a second battle: it makes a new room and gives it to the same map.
    // The saved status has its transfer point both enabled and activated, which gives the map one
    // marker from the start.
    room = GameObject::Create("Room", nullptr)->AddComponent<WorldRoomModelLogic>();
    room->transform().SetLocalPosition({10, 0});
    room->ModelBrief = MakeRef<StageInfoModelBrief>(Brief(8, 4, {}));
    room->SaveData = std::make_shared<::STExploreDungeon_RoomStatus>();
    room->SaveData->set_transferpointenable(true);
    room->SaveData->set_transferpointactivate(true);
    room->SaveData->set_positionx(10);
    map->CreateMinimap({room}, {50, 20}, nullptr);
  }

  void AddTransfer(float x, float y) {
    // Takes a place on the map and turns it into one relative to the room. The map has 20 pixels
    // per unit and the room is at (10, 0), so (90, 0) becomes 4.5 - 10 = -5.5 units.
    map->AddMarker(map->m_MiniRooms[0], Vector2(x, y) / 20 - Vector2(10, 0), WorldMinimapMarkerType::Transfer);
  }

  Bench bench;
  Ptr<WorldMinimap> map;
  Ptr<WorldRoomModelLogic> room;
};

TEST_F(Minimaps, KeepTheirRoomsInView) {
  // The room at (10, 0), 8 by 4 units large, times 20.
  EXPECT_EQ(map->m_allRoomBounds, Rect(200, 0, 160, 80));
  EXPECT_EQ(map->m_maskImgSize, Vector2(2000, 800));
  // The map moves against the view, so its place stays between the negated ends of the rooms: x
  // from -360 to -200 and y from -80 to 0. Both 10s are too high and become -200 and 0; -900 is
  // too low and becomes -360, while -20 may stay.
  EXPECT_EQ(map->ClampMoveLocalPosition({10, 10}), Vector2(-200, 0));
  EXPECT_EQ(map->ClampMoveLocalPosition({-900, -20}), Vector2(-360, -20));
  map->place->SetSizeDelta({700, 14});
  map->OpenMiniMap(false);
  // The frame is wider than the 160 pixels of the room, which is therefore centred: halfway
  // between 200 and 360 is 280. Its 14 pixels of height are too few for the room's 80, so there
  // the player decides.
  EXPECT_EQ(map->MoveTrans->transform().localPosition(), Vector3(-280, -20)) << "all of its width, and the player's height";
  // At step 3 a further step up changes nothing.
  map->m_curMapScaleIndex = 3;
  map->changeMapScale(1);
  EXPECT_EQ(map->m_curMapScaleIndex, 3);
  ASSERT_EQ(map->Markers.size(), 1u);
  EXPECT_EQ(map->Markers[0]->transform().localPosition(), Vector3(200, 40));
}

TEST_F(Minimaps, StepToTheBestTransferPointInADirection) {
  // The fixture's own marker has to go, so that the indices below are those of the four points
  // added here.
  map->Markers.clear();
  const auto choice = map->TransferSel;
  AddTransfer(90, 0);      // too near
  AddTransfer(70.7f, 70.7f);
  AddTransfer(150, 0);
  AddTransfer(100, 150);   // too far to the side
  choice->SwitchTransferByMoveDir({1, 0});
  // The point at 45 degrees is about 100 away and thus nearer than 150, but the one straight ahead
  // wins.
  EXPECT_EQ(choice->SelectedMarker(), map->Markers[2]);
  EXPECT_EQ(choice->CurrentFocusedTransferPos(), Vector2(150, 0));
  choice->SwitchTransferByMoveDir({0, -1});
  EXPECT_EQ(choice->SelectedMarker(), map->Markers[2]) << "nothing there";
  // The markers belong to one room, so its flag decides for each of them.
  room->SaveData->set_transferpointactivate(false);
  EXPECT_FALSE(choice->ConfirmTransferInteracter());
  room->SaveData->set_transferpointactivate(true);
  // With no marker selected, confirming looks around the focused place: (95, 3) is less than 6
  // pixels from the first marker at (90, 0), which becomes the selected one.
  choice->SetSelectedMarker(nullptr);
  choice->SetCurrentFocusedTransferPos({95, 3});
  EXPECT_TRUE(choice->ConfirmTransferInteracter());
  EXPECT_EQ(choice->SelectedMarker(), map->Markers[0]);
}

TEST_F(Minimaps, ForgetTheBattleBefore) {
  // The map outlives its room. Markers left over from the first battle would make two here, and
  // could be chosen although their room is gone.
  GameObject::DestroyImmediate(&room->gameObject());
  ShowRoom();
  EXPECT_EQ(map->Markers.size(), 1u);
  map->TransferSel->SwitchTransferByMoveDir({1, 0});
  EXPECT_EQ(map->TransferSel->SelectedMarker(), map->Markers[0]);
}

TEST_F(Minimaps, StayWithThePlayerOnceTheyAreClosed) {
  map->OpenMiniMap(true);
  // Starts a movement that is still under way when the map closes. Closing has to end it, or the
  // second that passes below would carry the map away from where it was put.
  map->MoveViewByDirButton({-300, 0});
  map->TransferSel->SetSelectedMarker(map->Markers[0]);
  map->CloseMiniMap(false);
  map->MoveTrans->transform().SetLocalPosition({-250, -40});  // as after a jump
  Tweens::Advance(TweenUpdate::Normal, 1, 1);
  EXPECT_EQ(map->MoveTrans->transform().localPosition(), Vector3(-250, -40));
}

TEST_F(Minimaps, PanAsFarAsTheStickSays) {
  map->OpenMiniMap(false);
  map->MoveTrans->transform().SetLocalPosition({-200, 0});
  for (int frame = 0; frame < 60; ++frame) {
    // Each frame asks for 2 pixels while the tween of the frame before may still run, so the
    // distances have to add up from the target and not from where the map is. 60 times 2 from -200
    // gives -320, which is still within the range for this room.
    map->MoveViewByDirButton({-2, 0});
    Tweens::Advance(TweenUpdate::Normal, 1 / 60.0f, 1 / 60.0f);
  }
  Tweens::Advance(TweenUpdate::Normal, 1, 1);
  EXPECT_NEAR(map->MoveTrans->transform().localPosition().x, -320, 0.1f);
}

TEST(ArenaMap, KnowsItsRoomsAndPlaces) {
  Bench bench;
  const auto map = GameObject::Create("Map");
  // Inactive before the component is added, as none of its references are set here.
  map->SetActive(false);
  const auto arena = map->AddComponent<PvpWorldMinimap>();
  EXPECT_TRUE(arena->IsInSameRoom({-1, 0}, {1, 0}));
  // A border between rooms lies between x = 47 and x = 48.
  EXPECT_FALSE(arena->IsInSameRoom({47, 0}, {48, 0}));
  EXPECT_EQ(PvpWorldMinimap::UICameraPointToWorldPoint({500, 500, 0}), Vector2(120, 60));
}

// All of it fits into the frame, but not from near.
TEST(ArenaMap, GoesToThePlayerWhenItZoomsIn) {
  BattleBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  const auto map =
      Bench::Make(R"({name: "Arena", components: [{$type: "PvpWorldMinimap", Mask: "@Mask", ScaleTrans: "@Scale",
      MoveTrans: "@Move", place: "@Place"}], children: [{name: "Mask"}, {name: "Scale", children: [{name: "Move"}]},
      {name: "Place", transform: {$type: "RectTransform", sizeDelta: [1900, 1000]}}]})")
          ->GetComponent<PvpWorldMinimap>();
  map->m_allRoomBounds = {0, 0, 4800, 2400};
  map->IsOpenMap = true;
  const auto switchMode = [&] {
    // A switch starts a tween, and the second passes so that the position read is the final one.
    map->SwitchMapMode();
    Tweens::Advance(TweenUpdate::Normal, 1, 1);
    return map->MoveTrans->transform().localPosition().XY();
  };
  hero->SetPositionFp({30, 20});
  // Zoomed in, the map follows the player: 30 units times 20. Switching back centres the whole of
  // it, half of 4800 by 2400.
  EXPECT_EQ(switchMode().x, -600);
  EXPECT_EQ(switchMode(), Vector2(-2400, -1200));
}

// On the small one they would be a few pixels high.
TEST(ArenaMap, NamesPlacesOnlyWhenItIsLarge) {
  Bench bench;
  const auto map =
      Bench::Make(
          R"({active: false, components: [{$type: "PvpWorldMinimap", markerTemplate: "@Pin"}], children: [{name: "Pin",
      children: [{name: "name", transform: {$type: "RectTransform"}, components: [{$type: "Text"}]}]}]})")
          ->GetComponent<PvpWorldMinimap>();
  for (const bool isOpen : {false, true}) {
    map->IsOpenMap = isOpen;
    const auto door = map->RegisterNewMarkerPoint(PvpMiniMapMarkerType::ExitDoor, {1, 1}, "", "#FFFFFF", "Way out");
    // The marker is registered with its name both times; just the text shown depends on
    // `IsOpenMap` at that moment.
    EXPECT_EQ(door->GetComponentInChildren<Label>(true)->text(), isOpen ? "Way out" : "");
  }
}

}  // namespace
}  // namespace zarn

/*
 * Builds grids of cell objects in a scene, one to edit a world model on and one to show a
 * generated world. In the editor, data goes from a model or a default into a cell through AddCell,
 * and Save reads it back from the cells into a new model. Clear gives the map its size from mapW
 * and mapH, so these have to be set before it, and it has to run before cells are added. The
 * viewer paints the whole grid as blocked first and then colours the rooms over it.
 */
#include "app/worldgen/worlds/world_editor.h"

#include "framework/extension/extension.h"
#include "typedef.pb.h"

namespace zarn::WorldGen {
namespace {

template <class T> Ptr<T> MakeCell(Ptr<GameObject> prefab, Transform& parent, int32_t x, int32_t y) {
  const Ptr<GameObject> made = NamedObject::Instantiate(prefab);
  made->transform().SetPosition({static_cast<float>(2 * x), static_cast<float>(2 * y)});
  made->transform().SetRotation({});
  made->transform().SetParent(&parent);
  return made->GetComponent<T>();
}

}  // namespace

// Ends have no entry here, so a lookup with `at` has to leave them out, as SetRoomColor does.
const OrderedMap<RoomType, Color> WorldRandomUtil::roomTypeToColor{
    {RoomType::Normal, {1, 0, 1, 1}}, {RoomType::Stop, {1, 0, 0, 1}}, {RoomType::Start, {0, 0, 0, 1}}};
const OrderedMap<Dir, Dir> WorldRandomUtil::EnterToExit{
    {Dir::Up, Dir::Down}, {Dir::Right, Dir::Left}, {Dir::Down, Dir::Up}, {Dir::Left, Dir::Right}};

// Only stores the values. The colour and the waypoint marker follow when OnLoad runs.
void RoomEditorCell::SetInfo(int32_t x, int32_t y, RoomType type, int32_t end, bool isRandom, BossType boss,
                             List<Color> groupColors) {
  posX = x;
  posY = y;
  roomType = type;
  endType = end;
  isRandomPoint = isRandom;
  bossType = boss;
  colors = std::move(groupColors);
}

void RoomEditorCell::OnLoad() {
  SetRoomColor();
  OnEndChanged();
  OnRandomPointChange();
}

void RoomEditorCell::OnRoomChanged() {
  SetRoomColor();
  // A cell that becomes an end starts in group 0, and one that stops being an end loses its group.
  // This has to come before OnEndChanged, which picks the colour by the group.
  endType = roomType == RoomType::End ? 0 : -1;
  OnEndChanged();
}

void RoomEditorCell::OnEndChanged() {
  // A group without a colour leaves the sprite as it was: with three colours, groups 0 to 2 are
  // painted and group 3 isn't.
  if (SR && roomType == RoomType::End && endType >= 0 && endType < colors.Count()) {
    SR->color = colors[static_cast<size_t>(endType)].WithAlpha(1);
  }
}

void RoomEditorCell::OnRandomPointChange() {
  if (RandomPoint) RandomPoint->SetActive(isRandomPoint);
}

void RoomEditorCell::SetRoomColor() {
  if (SR && roomType != RoomType::End) SR->color = WorldRandomUtil::roomTypeToColor.at(roomType);
}

void WorldEditorManager::AddCell(int32_t x, int32_t y, const WorldEditorCacheCell& cell, const List<Color>& colors) {
  const Ptr<RoomEditorCell> view = MakeCell<RoomEditorCell>(cellPrefab, transform(), x, y);
  view->SetInfo(cell.PosX, cell.PosY, cell.roomType, cell.endType, cell.isRandomType, cell.bossType, colors);
  view->OnLoad();
  // Writes into a slot that must exist already, since nothing here makes the map larger.
  map[static_cast<size_t>(x)][static_cast<size_t>(y)] = view;
}

void WorldEditorManager::Clear() {
  if (mapW > 0 && mapH > 0) {
    map.assign(static_cast<size_t>(mapW), List<Ptr<RoomEditorCell>>(static_cast<size_t>(mapH)));
  }
  Moxa::Core::Extension::ClearChildren(gameObject(), true);
}

void WorldEditorManager::CreateMap(const List<Color>& colors) {
  // A new grid belongs to no stored model, so Save will leave the store alone until a model is
  // loaded.
  mapIndex = -1;
  Clear();
  for (int32_t x = 0; x < mapW; ++x) {
    for (int32_t y = 0; y < mapH; ++y) AddCell(x, y, {x, y, RoomType::Normal, -1, true, BossType::None}, colors);
  }
}

void WorldEditorManager::ChangeMap(int32_t x, int32_t flag, const List<Color>& colors) {
  const bool isSmallest = (flag > 0 && mapW == 4) || (flag < 0 && mapH == 4);
  if (map.empty() || (x < 0 && isSmallest)) return;
  // The cells are copied out first, because Clear replaces the map and clears the objects that
  // hold their values.
  cacha.clear();
  for (const auto& column : map) {
    cacha.emplace_back();
    for (const auto& cell : column) cacha.back().push_back(DataToCacha(*cell));
  }
  (flag > 0 ? mapW : mapH) += x;
  Clear();
  for (int32_t i = 0; i < mapW; ++i) {
    for (int32_t j = 0; j < mapH; ++j) {
      // The old size is read from the copy, as mapW and mapH are the new one by now. Growing from
      // 4 to 5 columns keeps columns 0 to 3 and fills column 4 with normal cells; shrinking drops
      // the highest columns or rows.
      const bool isKept = i < cacha.Count() && j < cacha[static_cast<size_t>(i)].Count();
      AddCell(i, j,
              isKept ? cacha[static_cast<size_t>(i)][static_cast<size_t>(j)]
                     : WorldEditorCacheCell(i, j, RoomType::Normal, -1, true, BossType::None),
              colors);
    }
  }
}

void WorldEditorManager::Load(int32_t index, const List<Color>& colors) {
  mapIndex = index;
  // Takes the previous grid away even when the store has no model at this index.
  Clear();
  const Ref<WorldModel> model = worldSeed->Load(index);
  if (!model) return;
  SetMapData(*model);
  // The size may have changed with the model, and AddCell needs a map of the new one.
  Clear();
  for (int32_t x = 0; x < mapW; ++x) {
    for (int32_t y = 0; y < mapH; ++y) {
      const RoomModel& cell = *model->world[static_cast<size_t>(x)].row[static_cast<size_t>(y)];
      AddCell(x, y, {cell.posX, cell.posY, cell.roomType, cell.endType, cell.isRandomPoint, cell.bossType}, colors);
    }
  }
}

void WorldEditorManager::Save() {
  List<RoomRow> world;
  for (const auto& column : map) {
    RoomRow& row = world.emplace_back();
    for (const auto& cell : column) row.row.push_back(EditorDataToStoreData(*cell));
  }
  // The model is built anew from the cells, so edits don't reach the loaded one before this. It
  // stays in newWorld even when it isn't stored.
  newWorld = WorldModel::FromCells(std::move(world));
  newWorld->SaveData(mapW, mapH, BasicParams.RandomCount);
  if (mapIndex != -1) worldSeed->SaveExist(newWorld, mapIndex);
}

WorldEditorCacheCell WorldEditorManager::DataToCacha(const RoomEditorCell& cell) {
  return {cell.posX, cell.posY, cell.roomType, cell.endType, cell.isRandomPoint, cell.bossType};
}

Ref<RoomModel> WorldEditorManager::EditorDataToStoreData(const RoomEditorCell& cell) {
  return MakeRef<RoomModel>(cell.posX, cell.posY, cell.roomType, cell.endType, cell.isRandomPoint, cell.bossType);
}

void WorldRandomManager::Clear() {
  world.clear();
  Moxa::Core::Extension::ClearChildren(gameObject(), true);
}

void WorldRandomManager::ShowGenerateResult(const WorldGenResult& result) {
  Clear();
  showRooms(result);
}

// Appends its columns to `world`, so that list must be empty for the indices below to match.
// ShowGenerateResult sees to this.
void WorldRandomManager::showRooms(const WorldGenResult& result) {
  for (int32_t x = 0; x < result.Width; ++x) {
    auto& column = world.emplace_back();
    for (int32_t y = 0; y < result.Height; ++y) {
      column.push_back(MakeCell<RoomRuntimeCell>(cellPrefab, transform(), x, y));
      // Cells that no room covers keep this colour.
      column.back()->SetStopColor();
    }
  }
  for (const Ref<WorldGenResultRoom>& room : result.Rooms) {
    RoomRuntimeCell& cell = *world[static_cast<size_t>(room->X)][static_cast<size_t>(room->Y)];
    switch (room->FuncType) {
      case ::EWorldRoomFuncType_LittleBoss:
      case ::EWorldRoomFuncType_BigBoss:
      case ::EWorldRoomFuncType_GenericEnd:
      case ::EWorldRoomFuncType_Shop: cell.SetEndColor(); break;
      case ::EWorldRoomFuncType_Start: cell.SetStartColor(); break;
      // Functions without a case above end up here, so a rest, gamble or elite room looks like a
      // part of the way even if it is an end.
      default: cell.SetPathColor();
    }
  }
}

}  // namespace zarn::WorldGen

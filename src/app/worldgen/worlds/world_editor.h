#pragma once

#include "app/worldgen/world_gen_define.h"
#include "app/worldgen/worlds/a_star_mgr.h"
#include "app/worldgen/worlds/world_gen_result.h"
#include "app/worldgen/worlds/world_model.h"
#include "engine/gfx/sprite_renderer.h"
#include "engine/scene/game_object.h"

namespace zarn::WorldGen {

// Grids of cells to paint a world on, and to look at what became of it. Only authors use them. Cell (x, y) stands at
// (2x, 2y).

struct WorldRandomUtil {
  static const OrderedMap<RoomType, Color> roomTypeToColor;  // ends have the colour of their group
  static const OrderedMap<Dir, Dir> EnterToExit;
};

class RoomEditorCell : public Component {
 public:
  RoomType roomType = RoomType::Normal;
  int32_t endType = -1;
  bool isRandomPoint = true;
  BossType bossType = BossType::None;
  int32_t posX = 0, posY = 0;
  Ptr<SpriteRenderer> SR;
  Ptr<GameObject> RandomPoint;  // shown where a waypoint may stand
  List<Color> colors;           // of the groups of ends

  void SetInfo(int32_t x, int32_t y, RoomType type, int32_t end, bool isRandom, BossType boss, List<Color> groupColors);
  void OnLoad();
  void OnRoomChanged();  // after another type was painted
  void OnEndChanged();
  void OnRandomPointChange();
  void SetRoomColor();
};

struct WorldEditorCacheCell {
  int32_t PosX = 0, PosY = 0;
  RoomType roomType = RoomType::Normal;
  int32_t endType = -1;
  bool isRandomType = true;
  BossType bossType = BossType::None;

  WorldEditorCacheCell() = default;
  WorldEditorCacheCell(int32_t x, int32_t y, RoomType roomType, int32_t endType, bool isRandomType, BossType bossType)
      : PosX(x), PosY(y), roomType(roomType), endType(endType), isRandomType(isRandomType), bossType(bossType) {}
};

class WorldEditorManager : public Component {
 public:
  static constexpr float EditorCellBeginX = 0, EditorCellBeginY = 0;
  static constexpr int32_t EditorCellOffsetX = 2, EditorCellOffsetY = 2;

  Ptr<WorldStoreSeed> worldSeed;
  Ptr<GameObject> cellPrefab;  // has a RoomEditorCell
  WorldBasicParams BasicParams;
  UNSAVED List<List<Ptr<RoomEditorCell>>> map;  // map[x][y]; none before there is a grid
  UNSAVED int32_t mapIndex = -1;                // of the loaded model
  UNSAVED Ref<WorldModel> newWorld;             // the last one saved
  UNSAVED List<List<WorldEditorCacheCell>> cacha;
  int32_t mapW = 0, mapH = 0;

  void SetWorldStore(Ptr<WorldStoreSeed> seed) { worldSeed = seed; }
  void SetMapDataByEditor(int32_t w, int32_t h, int32_t randomCount) {
    mapW = w;
    mapH = h;
    BasicParams.RandomCount = randomCount;
  }
  void SetMapData(const WorldModel& model) { SetMapDataByEditor(model.mapW, model.mapH, model.BasicParams.RandomCount); }
  void CreateMap(const List<Color>& colors);
  // Adds one column (flag 1) or row (flag -1), or takes some away. At 4 it gets no smaller.
  void ChangeMap(int32_t x, int32_t flag, const List<Color>& colors);
  void Load(int32_t index, const List<Color>& colors);
  void Save();  // into the store too, when the model comes from there
  void Clear();
  void ClearMap() { map.clear(); }

  static WorldEditorCacheCell DataToCacha(const RoomEditorCell& cell);
  static Ref<RoomModel> EditorDataToStoreData(const RoomEditorCell& cell);

 private:
  void AddCell(int32_t x, int32_t y, const WorldEditorCacheCell& cell, const List<Color>& colors);
};

class RoomRuntimeCell : public Component {
 public:
  int32_t posX = 0, posY = 0;
  RoomType roomType = RoomType::Normal;
  Ptr<SpriteRenderer> SR;

  void SetInfo(int32_t x, int32_t y, RoomType type) { posX = x, posY = y, roomType = type; }
  void SetPathColor() { Paint({1, 1, 1, 1}); }
  void SetStopColor() { Paint({1, 0, 0, 1}); }
  void SetStartColor() { Paint({0.5f, 0.5f, 0.5f, 1}); }
  void SetEndColor() { Paint({0, 1, 1, 1}); }

 private:
  void Paint(Color color) {
    if (SR) SR->color = color;
  }
};

// Shows a generated world.
class WorldRandomManager : public Component {
 public:
  Ptr<GameObject> cellPrefab;  // has a RoomRuntimeCell
  UNSAVED List<List<Ptr<RoomRuntimeCell>>> world;

  void ShowGenerateResult(const WorldGenResult& result);
  void Clear();
  void showRooms(const WorldGenResult& result);
};

// Marks an exit in the template of a room.
class WorldRoomPathGate : public Component {
 public:
  WorldGenAxisDirection ExitDirection = WorldGenAxisDirection::Right;
  float GateExtent = 2;

  PROPERTY Vector2 ExitVector() const { return WorldGenDefine::AxisDir2Vector(ExitDirection); }
};

}  // namespace zarn::WorldGen

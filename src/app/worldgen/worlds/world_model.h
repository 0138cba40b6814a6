#pragma once

#include <cstdint>

#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"

namespace zarn::WorldGen {

// What a designer has painted: on which cells of a grid the rooms of a world may stand.

enum class RoomType : int32_t { Normal = 0, Start = 1, Stop = 2, End = 3 };  // Stop: never a room
enum class BossType : int32_t {
  None = 0,
  LittleBoss = 1,
  BigBoss = 2,
  Shop = 3,
  Rest = 4,
  RandomEvent = 5,
  Gamble = 6,
  Elite = 7,
};

struct WorldBasicParams {
  int32_t RandomCount = 0;  // of waypoints
};

class RoomModel : public Object {
 public:
  RoomType roomType = RoomType::Normal;
  BossType bossType = BossType::None;  // what the room of an End cell is
  int32_t endType = -1;                // the group of an End cell: a world has one end of each
  int32_t posX = 0, posY = 0;
  bool isRandomPoint = true;           // a waypoint may stand here

  RoomModel() = default;
  RoomModel(int32_t posX, int32_t posY, RoomType roomType, int32_t endType, bool isRandomPoint, BossType bossType)
      : roomType(roomType), bossType(bossType), endType(endType), posX(posX), posY(posY), isRandomPoint(isRandomPoint) {}
};

struct RoomRow {
  List<Ref<RoomModel>> row;
};

class WorldModel : public Object {
 public:
  int32_t mapW = 0, mapH = 0;
  WorldBasicParams BasicParams{6};
  List<RoomRow> endRooms;  // a row for each group, none empty
  List<RoomRow> world;     // world[x].row[y]
  List<Ref<RoomModel>> startRooms;

  WorldModel() = default;
  WorldModel(List<RoomRow> world, List<Ref<RoomModel>> startRooms, List<RoomRow> endRooms)
      : endRooms(std::move(endRooms)), world(std::move(world)), startRooms(std::move(startRooms)) {}
  // Finds the starts and ends among the cells. Groups stand in the order in which columns, from below, meet them.
  HIDDEN static Ref<WorldModel> FromCells(List<RoomRow> world);

  void SaveData(int32_t w, int32_t h, int32_t randomCount) { mapW = w, mapH = h, BasicParams.RandomCount = randomCount; }
};

// The painted grids of a game.
class WorldStoreSeed : public DataAsset {
 public:
  List<Ref<WorldModel>> worlds;

  void SaveNew(Ref<WorldModel> model) { worlds.push_back(std::move(model)); }
  void SaveExist(Ref<WorldModel> model, int32_t index) { worlds[static_cast<size_t>(index)] = std::move(model); }
  Ref<WorldModel> Load(int32_t index) const;  // null when there is none
};

}  // namespace zarn::WorldGen

#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "app/worldgen/world_gen_define.h"
#include "engine/assets/basic_assets.h"
#include "engine/core/list.h"

enum EWorldRoomFuncType : int;

namespace zarn {

namespace WorldGen {
class AStarNode;
}

class WorldGenResultRoom : public Object {
 public:
  enum class PathFuncType : int32_t { None = 0, Transfer = 1 };  // whether a transfer point stands on the way to it

  int32_t Id = 0;
  int32_t X = 0, Y = 0;
  ::EWorldRoomFuncType FuncType{};
  int32_t ParentId = 0;  // 0: none
  List<int32_t> ChildrenId;
  // Whoever builds the world fills these.
  WorldGenAxisDirection EnterDir = WorldGenAxisDirection::Left;  // the side towards its parent
  std::array<int32_t, 4> Connectivity{};  // 1 where a room lies: up, right, down, left
  PathFuncType PathFunc = PathFuncType::None;
  bool RoomHasBonus = false, PathHasBonus = false;

  Ref<WorldGenResultRoom> Clone() const;
};

// How many rooms of each kind a run asks for.
class WorldGenInputParams : public Object {
 public:
  int32_t BigBossCount = 0, LittleBossCount = 0, ShopRoomCount = 0, RandomBonusCount = 0, RestRoomCount = 0,
          GambleRoomCount = 0, EliteRoomCount = 0;
  List<std::string> ExludeByHistory;  // stages that it must not offer again
};

// A generated world: a tree of rooms on a grid, parents before their children.
class WorldGenResult : public DataAsset {
 public:
  std::string Theme = "1";  // of the stages that its rooms become
  int32_t Width = 0, Height = 0;
  List<Ref<WorldGenResultRoom>> Rooms;
  UNSAVED Ref<WorldGenInputParams> InputParams;
  UNSAVED int32_t m_AutoId = 1;

  void ConvertFromWorldTree(const WorldGen::AStarNode& root, int32_t width, int32_t height);
  Ref<WorldGenResult> Clone() const;
  // Those that are at most so many links away, the nearest first, and the room itself.
  List<Ref<WorldGenResultRoom>> GetNeighborRooms(Ref<WorldGenResultRoom> from, int32_t maxJumps) const;
  HIDDEN Ref<WorldGenResultRoom> FindRoom(int32_t id) const;

  Ref<WorldGenResultRoom> pushTreeNode_Recursive(const WorldGen::AStarNode& node);
  static void CopyBasicInfoToGenRoom(const WorldGen::AStarNode& node, WorldGenResultRoom& room);
};

}  // namespace zarn

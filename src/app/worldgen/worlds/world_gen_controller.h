#pragma once

#include <functional>

#include "app/worldgen/worlds/a_star_mgr.h"
#include "app/worldgen/worlds/world_model.h"

namespace zarn::WorldGen {

// Makes a tree of rooms from a painted grid:
//
// 1. chooses a start, and an end of each group, and leaves each only one open side
// 2. scatters waypoints
// 3. leads ways from the start and the ends to their nearest waypoints, and joins these ways
// 4. grows a random tree over the cells of all ways, from the start
//
// Worlds are made while a game is made; the game itself loads them. Two runs on a grid give two worlds.
class WorldGenController : public Object {
 public:
  using Nodes = AStarMgr::Nodes;
  using Draws = std::function<int32_t(int32_t min, int32_t max)>;  // from `min` to below `max`

  int32_t mapW = 0, mapH = 0;
  WorldBasicParams BasicParams;
  List<Nodes> map;        // map[x][y]
  Nodes startList;
  List<Nodes> endMap;     // by group
  Ref<AStarNode> start;   // the root of the tree
  Nodes endList;          // the chosen ones
  Nodes selectRandomNode; // the waypoints
  Nodes alreadySelected;  // those that are used
  Nodes Path;             // the cells of all ways; some stand here twice
  Nodes startPath;
  List<Nodes> endPaths;
  Ref<WorldModel> curWorldData;
  List<List<int32_t>> tmpMap;  // 1: not in the tree yet

  HIDDEN Draws Range;

  WorldGenController();
  PROPERTY static WorldGenController& Instance();
  PROPERTY AStarMgr& ASMgr() const { return AStarMgr::Instance(); }

  // Whether there is a tree now: some grids leave no room for one, and are worth another try.
  bool WorldGen(Ref<WorldModel> worldModel);
  // The chosen ends that the tree doesn't reach. With a single end nobody tests before whether there is a way.
  HIDDEN Nodes LostEnds() const;

  void SetWorldData(const WorldModel& worldModel);
  void Clear();
  void LoadData();
  bool RandomPoint();
  bool FindPath();
  void CreatePath();
  void DFSStart() { DFS(start); }
  void DFS(Ref<AStarNode> root);
  void CheckDir(AStarNode& node) const;
  Nodes StemNear(const AStarNode& node);  // opens a random side only
  int32_t FindNearest(const AStarNode& node) const;  // a waypoint; -1: none
  Nodes FindNearestBetweenPath(const Nodes& a, const Nodes& b) const;
  static ::EWorldRoomFuncType jumpTypeConvert(BossType bossType);

 private:
  bool ChooseEnd(const Nodes& group);
  void PlaceWaypoints();
  bool MayHoldWaypoint(const Ref<AStarNode>& node) const;
  bool IsInTree(const AStarNode& node) const;
  void LabelRooms() const;
  Ref<AStarNode> Draw(const Nodes& nodes) const { return nodes[static_cast<size_t>(Range(0, nodes.Count()))]; }
};

}  // namespace zarn::WorldGen

#pragma once

#include <array>
#include <cstdint>

#include "engine/core/list.h"
#include "engine/core/marks.h"
#include "engine/core/ordered_map.h"
#include "engine/core/pointers.h"
#include "engine/scene/vectors.h"

enum EWorldRoomFuncType : int;

namespace zarn::WorldGen {

enum class NodeType : int32_t { Walk = 0, Stop = 1, FixedPoint = 2 };  // no waypoint stands on a FixedPoint
enum class Dir : int32_t { Up = 0, Right = 1, Down = 2, Left = 3 };

// A cell of the grid, and then a room of the tree.
class AStarNode : public Object {
 public:
  int32_t posX = 0, posY = 0;
  float f = 0, g = 0, h = 0;  // of the last search that came here
  Ptr<AStarNode> parent;
  List<Ref<AStarNode>> children;  // in the tree
  NodeType nodeType = NodeType::Walk;
  ::EWorldRoomFuncType FuncType{};
  std::array<int32_t, 4> connectivity{1, 1, 1, 1};  // by Dir: 1 while the tree may grow that way
  HIDDEN int32_t lastSearch = 0;                    // the last one that came here

  AStarNode(int32_t posX, int32_t posY, NodeType nodeType = NodeType::Walk) : posX(posX), posY(posY), nodeType(nodeType) {}
  int32_t DistanceTo(const AStarNode& other) const { return std::abs(posX - other.posX) + std::abs(posY - other.posY); }
};

// Finds ways over the grid.
class AStarMgr : public Object {
 public:
  using Nodes = List<Ref<AStarNode>>;

  List<Nodes> map;  // map[x][y]
  Nodes openList, closeList;
  OrderedMap<Dir, List<int32_t>> DirToCoordinate{
      {Dir::Up, {0, 1}}, {Dir::Right, {1, 0}}, {Dir::Down, {0, -1}}, {Dir::Left, {-1, 0}}};
  List<Dir> dirs{Dir::Up, Dir::Right, Dir::Down, Dir::Left};
  int32_t W = 0, H = 0;

  PROPERTY static AStarMgr& Instance();

  void InitRoomInfo(int32_t w, int32_t h);
  void InitRoomInfo(int32_t w, int32_t h, List<Nodes> grid) { W = w, H = h, map = std::move(grid); }

  // With both ends; empty when there is no way, and from a cell to itself.
  Nodes FindPath(const AStarNode& start, const AStarNode& end);
  Nodes FindPath(Vector2 startPos, Vector2 endPos);
  void FindNodeToOpenList(int32_t x, int32_t y, float stepCost, Ptr<AStarNode> from, const AStarNode& end);

  // Blocks all neighbours but the one in this direction, and returns them.
  Nodes StemNear(const AStarNode& node, Dir dir);
  bool IsNearExist(const AStarNode& node, Dir dir) const { return static_cast<bool>(Near(node, dir)); }
  HIDDEN Ref<AStarNode> Near(const AStarNode& node, Dir dir) const;  // null: outside or blocked

 private:
  int32_t searches = 0;

  bool IsInside(int32_t x, int32_t y) const { return x >= 0 && x < W && y >= 0 && y < H; }
  const Ref<AStarNode>& At(int32_t x, int32_t y) const { return map[static_cast<size_t>(x)][static_cast<size_t>(y)]; }
};

}  // namespace zarn::WorldGen

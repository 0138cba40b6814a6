/*
 * Finds paths between cells of a room, moving in four directions around cells marked Stop.
 * InitRoomInfo has to set up the grid first; FindPath then expands the open node with the least f
 * until it takes the end, and follows the parents back. Search data lives in the grid's nodes, and
 * a counter tells which of it belongs to the current search.
 */
#include "app/worldgen/worlds/a_star_mgr.h"

#include <algorithm>

#include "app/worldgen/world_gen_define.h"
#include "engine/core/number.h"

namespace zarn::WorldGen {

AStarMgr& AStarMgr::Instance() {
  // All callers share this one grid, so a new room or a blocked cell affects everyone's next
  // search.
  static AStarMgr instance;
  return instance;
}

void AStarMgr::InitRoomInfo(int32_t w, int32_t h) {
  List<Nodes> grid;
  for (int32_t x = 0; x < w; ++x) {
    // The outer list is x and the inner one y.
    grid.emplace_back();
    for (int32_t y = 0; y < h; ++y) grid.back().push_back(MakeRef<AStarNode>(x, y));
  }
  InitRoomInfo(w, h, std::move(grid));
}

Ref<AStarNode> AStarMgr::Near(const AStarNode& node, Dir dir) const {
  const List<int32_t>& step = DirToCoordinate.at(dir);
  const int32_t x = node.posX + step[0], y = node.posY + step[1];
  return IsInside(x, y) && At(x, y)->nodeType != NodeType::Stop ? At(x, y) : nullptr;
}

AStarMgr::Nodes AStarMgr::StemNear(const AStarNode& node, Dir dir) {
  Nodes blocked;
  // Needed because a node outside the grid can still have neighbours inside.
  if (!IsInside(node.posX, node.posY)) return blocked;
  for (const Dir side : dirs) {
    // Near gives null for cells already stopped, so the result holds just those that this call has
    // blocked.
    const Ref<AStarNode> neighbour = side == dir ? nullptr : Near(node, side);
    if (!neighbour) continue;
    neighbour->nodeType = NodeType::Stop;
    blocked.push_back(neighbour);
  }
  return blocked;
}

AStarMgr::Nodes AStarMgr::FindPath(const AStarNode& start, const AStarNode& end) {
  // Only the positions of the two nodes count; the search uses the nodes of its own grid at these
  // places.
  return FindPath(Vector2(static_cast<float>(start.posX), static_cast<float>(start.posY)),
                  Vector2(static_cast<float>(end.posX), static_cast<float>(end.posY)));
}

AStarMgr::Nodes AStarMgr::FindPath(Vector2 startPos, Vector2 endPos) {
  const auto find = [this](Vector2 place) -> Ref<AStarNode> {
    // Must come before truncation, which would turn -0.5 into 0 and so into a valid cell.
    if (place.x < 0 || place.y < 0) return {};
    const int32_t x = TruncToInt32(place.x), y = TruncToInt32(place.y);
    return IsInside(x, y) && At(x, y)->nodeType != NodeType::Stop ? At(x, y) : nullptr;
  };
  const Ref<AStarNode> start = find(startPos), end = find(endPos);
  if (!start || !end || start == end) return {};

  openList.clear();
  // A higher number makes the marks of earlier searches stale, so the grid needn't be reset.
  start->lastSearch = ++searches;
  // A parent left from an earlier search would lead the walk back past the start.
  start->parent = nullptr;
  start->f = start->g = start->h = 0;
  closeList = {start};
  Ref<AStarNode> current = start;
  while (current != end) {
    for (const Vector2Int step : {Vector2Int(0, 1), Vector2Int(-1, 0), Vector2Int(0, -1), Vector2Int(1, 0)}) {
      FindNodeToOpenList(current->posX + step.x, current->posY + step.y, 1, current, *end);
    }
    // Nothing is left to expand, so the end can't be reached.
    if (openList.empty()) return {};
    // Among equal values the node that was opened first is taken.
    const auto nearest = std::ranges::min_element(openList, {}, [](const Ref<AStarNode>& node) { return node->f; });
    current = *nearest;
    closeList.push_back(current);
    openList.erase(nearest);
  }

  Nodes path;
  for (Ptr<AStarNode> node = end; node; node = node->parent) path.push_back(Ref<AStarNode>(node));
  std::ranges::reverse(path);
  return path;
}

void AStarMgr::FindNodeToOpenList(int32_t x, int32_t y, float stepCost, Ptr<AStarNode> from, const AStarNode& end) {
  if (!IsInside(x, y)) return;
  const Ref<AStarNode>& node = At(x, y);
  // Each node is opened once per search and keeps its first parent and cost.
  if (node->nodeType == NodeType::Stop || node->lastSearch == searches) return;
  node->lastSearch = searches;
  node->parent = from;
  node->g = from->g + stepCost;
  node->h = static_cast<float>(end.DistanceTo(*node));
  node->f = node->g + node->h;
  openList.push_back(node);
}

}  // namespace zarn::WorldGen

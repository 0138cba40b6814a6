/*
 * Grows a random tree of rooms on a painted grid, in attempts that each begin with fresh nodes.
 * RandomPoint fixes the start, the ends and the waypoints, FindPath collects the cells of the ways
 * between them in Path, and CreatePath runs a depth-first walk over those cells that fills the
 * children of each node. The path finder is a shared instance working on the same nodes as `map`,
 * so cells blocked through it are blocked here too. LoadData must therefore run before a search,
 * and a controller that loads another grid takes the finder over.
 */
#include "app/worldgen/worlds/world_gen_controller.h"

#include <algorithm>
#include <random>

#include "engine/core/log.h"
#include "engine/core/random.h"
#include "typedef.pb.h"

namespace zarn::WorldGen {
namespace {

// The first bounds the tries for a whole world, the second the draws for waypoints within one try,
// so a cramped grid can't keep either loop going.
constexpr int generationAttempts = 25, waypointDraws = 500;

}  // namespace

// The distribution includes its upper bound, hence max - 1: Range(0, 3) gives 0, 1 or 2. `max`
// must be above `min`, so callers may not draw from an empty list.
WorldGenController::WorldGenController()
    : Range([](int32_t min, int32_t max) { return std::uniform_int_distribution<int32_t>(min, max - 1)(engineRandom); }) {}

WorldGenController& WorldGenController::Instance() {
  static WorldGenController instance;
  return instance;
}

bool WorldGenController::WorldGen(Ref<WorldModel> worldModel) {
  curWorldData = worldModel;
  SetWorldData(*worldModel);
  Clear();
  if (BasicParams.RandomCount == 0) {
    Log(LogLevel::Warning, "WorldGen", "随机点数为0");
    return false;
  }
  if (worldModel->startRooms.empty() || worldModel->endRooms.empty()) {
    Log(LogLevel::Warning, "WorldGen", "a world needs a start and an end");
    return false;
  }
  for (int attempt = 0; attempt < generationAttempts; ++attempt) {
    // Choosing a start and ends blocks cells around them, so a failed attempt can't be continued:
    // the nodes are made anew from the model.
    Clear();
    LoadData();
    if (!RandomPoint() || !FindPath()) continue;
    LabelRooms();
    CreatePath();
    return true;
  }
  return false;
}

// Reads tmpMap, which CreatePath fills, so the answer means something only after WorldGen returned
// true.
WorldGenController::Nodes WorldGenController::LostEnds() const {
  Nodes lost;
  std::ranges::copy_if(endList, std::back_inserter(lost), [this](const auto& end) { return !IsInTree(*end); });
  return lost;
}

void WorldGenController::SetWorldData(const WorldModel& worldModel) {
  mapW = worldModel.mapW;
  mapH = worldModel.mapH;
  BasicParams.RandomCount = worldModel.BasicParams.RandomCount;
}

void WorldGenController::Clear() {
  map.clear();
  startList.clear();
  endMap.clear();
  Path.clear();
  startPath.clear();
  endPaths.clear();
  selectRandomNode.clear();
  alreadySelected.clear();
}

void WorldGenController::LoadData() {
  if (!curWorldData) return;
  for (int32_t x = 0; x < mapW; ++x) {
    Nodes& column = map.emplace_back();
    for (int32_t y = 0; y < mapH; ++y) {
      const RoomModel& cell = *curWorldData->world[static_cast<size_t>(x)].row[static_cast<size_t>(y)];
      // Stop is tested first, so a blocked cell stays blocked whatever its waypoint flag says.
      const NodeType type = cell.roomType == RoomType::Stop ? NodeType::Stop
                            : cell.isRandomPoint            ? NodeType::Walk
                                                            : NodeType::FixedPoint;
      column.push_back(MakeRef<AStarNode>(x, y, type));
    }
  }
  // Looks the cells up in `map` instead of making nodes, so that a start or an end is the very
  // node that the searches and the tree use.
  const auto nodesOf = [this](const List<Ref<RoomModel>>& cells) {
    Nodes nodes;
    for (const Ref<RoomModel>& cell : cells)
      nodes.push_back(map[static_cast<size_t>(cell->posX)][static_cast<size_t>(cell->posY)]);
    return nodes;
  };
  startList = nodesOf(curWorldData->startRooms);
  for (const RoomRow& group : curWorldData->endRooms) {
    // RandomPoint draws from each group that is kept, and an empty one would leave it nothing to
    // draw.
    if (!group.row.empty()) endMap.push_back(nodesOf(group.row));
  }
  // The finder gets its own lists, but they hold the same nodes.
  ASMgr().InitRoomInfo(mapW, mapH, map);
}

bool WorldGenController::RandomPoint() {
  start = Draw(startList);
  // The start is left by its right side only. If that side is blocked or outside the grid, no way
  // leads out and the attempt fails in FindPath.
  ASMgr().StemNear(*start, Dir::Right);
  endList.clear();
  // Works on a copy, because MayHoldWaypoint still needs the full endMap afterwards. The groups
  // are taken in random order, since an end chosen early limits the later ones.
  for (List<Nodes> groups = endMap; !groups.empty();) {
    const auto next = static_cast<size_t>(Range(0, groups.Count()));
    if (endList.empty()) {
      // The first end is taken without a search. A way to the start is tested for it only when
      // ChooseEnd adds another end.
      endList.push_back(Draw(groups[next]));
      StemNear(*endList.front());
    } else if (!ChooseEnd(groups[next])) {
      return false;
    }
    groups.RemoveAt(next);
  }
  PlaceWaypoints();
  return true;
}

// One that leaves a way from the start to every end. Each cell is tried with each side that it can be open to.
bool WorldGenController::ChooseEnd(const Nodes& group) {
  // Holds pairs of a cell and a side: an end with three open neighbours gives three choices. Each
  // is removed when drawn, so the loop below ends after trying all of them at most once.
  List<std::pair<Ref<AStarNode>, Dir>> choices;
  for (const Ref<AStarNode>& end : group) {
    if (end == start || endList.Contains(end)) continue;
    for (const Dir side : ASMgr().dirs) {
      if (ASMgr().IsNearExist(*end, side)) choices.emplace_back(end, side);
    }
  }
  while (!choices.empty()) {
    const auto next = static_cast<size_t>(Range(0, choices.Count()));
    const auto [end, side] = choices[next];
    choices.RemoveAt(next);
    endList.push_back(end);
    const Nodes blocked = ASMgr().StemNear(*end, side);
    // A way that isn't there is found out soonest from the end that is new.
    const auto isReached = [this](const Ref<AStarNode>& other) { return !ASMgr().FindPath(*other, *start).empty(); };
    // The earlier ends are searched again too, because the cells just blocked may have cut their
    // ways. The new end is last in the list, so going backwards tests it first.
    if (std::all_of(endList.rbegin(), endList.rend(), isReached)) return true;
    endList.pop_back();
    for (const Ref<AStarNode>& node : blocked) node->nodeType = NodeType::Walk;
  }
  return false;
}

void WorldGenController::PlaceWaypoints() {
  selectRandomNode.clear();
  // Can stop with fewer waypoints than asked for. With none at all, FindNearest returns -1 and the
  // attempt fails.
  for (int draw = 0; draw < waypointDraws && selectRandomNode.Count() < BasicParams.RandomCount; ++draw) {
    const int32_t x = Range(0, mapW), y = Range(0, mapH);
    const Ref<AStarNode> node = map[static_cast<size_t>(x)][static_cast<size_t>(y)];
    if (MayHoldWaypoint(node)) selectRandomNode.push_back(node);
  }
}

bool WorldGenController::MayHoldWaypoint(const Ref<AStarNode>& node) const {
  // Below 2 means the same cell or one beside it. From (3, 3), the cell (3, 4) is too near at
  // distance 1, while the diagonal (4, 4) is at 2 and may be used.
  const auto isNear = [&](const Ref<AStarNode>& other) { return node->DistanceTo(*other) < 2; };
  // Every cell of every group is ruled out, also those that weren't chosen as ends.
  return node->nodeType == NodeType::Walk && !isNear(start) && std::ranges::none_of(endList, isNear) &&
         std::ranges::none_of(selectRandomNode, isNear) &&
         std::ranges::none_of(endMap, [&](const Nodes& group) { return group.Contains(node); });
}

WorldGenController::Nodes WorldGenController::StemNear(const AStarNode& node) {
  List<Dir> open;
  std::ranges::copy_if(ASMgr().dirs, std::back_inserter(open), [&](Dir dir) { return ASMgr().IsNearExist(node, dir); });
  return open.empty() ? Nodes() : ASMgr().StemNear(node, open[static_cast<size_t>(Range(0, open.Count()))]);
}

// Collects all waypoints at the least distance and draws one of them. For distances 5, 3 and 3,
// the first 3 clears the list and the second joins it, so index 1 or 2 is drawn. Distance ignores
// blocked cells, so the real way may be longer.
int32_t WorldGenController::FindNearest(const AStarNode& node) const {
  int32_t best = 999;
  List<int32_t> nearest;
  for (int32_t i = 0; i < selectRandomNode.Count(); ++i) {
    const int32_t distance = node.DistanceTo(*selectRandomNode[static_cast<size_t>(i)]);
    if (distance > best) continue;
    if (distance < best) nearest.clear();
    best = distance;
    nearest.push_back(i);
  }
  return nearest.empty() ? -1 : nearest[static_cast<size_t>(Range(0, nearest.Count()))];
}

// Neither way may be empty, or there would be no pair to draw. FindPath returns early on an empty
// way and so keeps to this. Ways that share a cell give a pair with that cell twice, at distance
// 0.
WorldGenController::Nodes WorldGenController::FindNearestBetweenPath(const Nodes& a, const Nodes& b) const {
  int32_t best = 9999;
  List<Nodes> nearest;
  for (const Ref<AStarNode>& from : a) {
    for (const Ref<AStarNode>& to : b) {
      const int32_t distance = from->DistanceTo(*to);
      if (distance > best) continue;
      if (distance < best) nearest.clear();
      best = distance;
      nearest.push_back({from, to});
    }
  }
  return nearest[static_cast<size_t>(Range(0, nearest.Count()))];
}

bool WorldGenController::FindPath() {
  Path.clear();
  alreadySelected.clear();
  startPath.clear();
  endPaths.clear();
  const auto wayToWaypoint = [this](const AStarNode& from) -> Nodes {
    const int32_t index = FindNearest(from);
    if (index < 0) return {};
    const Ref<AStarNode>& waypoint = selectRandomNode[static_cast<size_t>(index)];
    // The waypoint isn't taken out of the choice, so several ways may lead to the same one.
    alreadySelected.push_back(waypoint);
    return ASMgr().FindPath(from, *waypoint);
  };
  startPath = wayToWaypoint(*start);
  if (startPath.empty()) return false;
  for (const Ref<AStarNode>& end : endList) {
    endPaths.push_back(wayToWaypoint(*end));
    if (endPaths.back().empty()) return false;
  }

  Path = startPath;
  for (const Nodes& way : endPaths) {
    // Path grows with each round, so a way is joined to the nearest cell of everything collected
    // so far, not just of the start's way.
    const Nodes ends = FindNearestBetweenPath(Path, way);
    const Nodes connector = ASMgr().FindPath(*ends[0], *ends[1]);
    // A search that finds no way gives an empty connector as well. The end's way is still added,
    // but the tree can't grow to it, and LostEnds reports that end.
    if (connector.size() > 2) Path.insert(Path.end(), connector.begin(), connector.end());  // else they touch
    Path.insert(Path.end(), way.begin(), way.end());
  }
  return true;
}

void WorldGenController::CreatePath() {
  // Sets each cell to 1 again, so nothing of an earlier tree counts as visited.
  tmpMap.assign(static_cast<size_t>(mapW), List<int32_t>(static_cast<size_t>(mapH), 1));
  DFSStart();
}

// Without recursion: a tree may be one long branch.
void WorldGenController::DFS(Ref<AStarNode> root) {
  const auto enter = [this](const AStarNode& node) {
    tmpMap[static_cast<size_t>(node.posX)][static_cast<size_t>(node.posY)] = 0;
  };
  enter(*root);
  // The way from the root to the current node. A node stays on it while it has open sides, so it
  // can get more children after the walk comes back to it.
  Nodes branch{root};
  while (!branch.empty()) {
    const Ref<AStarNode> node = branch.back();
    // Has to be repeated on each visit: a neighbour that was free before may have joined the tree
    // through another branch.
    CheckDir(*node);
    List<size_t> open;
    for (size_t i = 0; i < node->connectivity.size(); ++i) {
      if (node->connectivity[i] == 1) open.push_back(i);
    }
    if (open.empty()) {
      branch.pop_back();
      continue;
    }
    const size_t side = open[static_cast<size_t>(Range(0, open.Count()))];
    // The index counts both in `connectivity` and in `dirs`, so the two must keep the same order.
    // There is a cell on this side, since CheckDir has closed those without one.
    const Ref<AStarNode> next = ASMgr().Near(*node, ASMgr().dirs[side]);
    node->connectivity[side] = 0;
    node->children.push_back(next);
    // Marking the cell at once keeps it from being reached a second time, which is what makes the
    // result a tree.
    enter(*next);
    branch.push_back(next);
  }
}

bool WorldGenController::IsInTree(const AStarNode& node) const {
  return tmpMap[static_cast<size_t>(node.posX)][static_cast<size_t>(node.posY)] == 0;
}

void WorldGenController::CheckDir(AStarNode& node) const {
  for (size_t i = 0; i < node.connectivity.size(); ++i) {
    const Ref<AStarNode> next = ASMgr().Near(node, ASMgr().dirs[i]);
    // Sides are only closed, never opened again. The side towards the parent closes here too,
    // since the parent is in the tree already.
    if (!next || !Path.Contains(next) || IsInTree(*next)) node.connectivity[i] = 0;
  }
}

void WorldGenController::LabelRooms() const {
  start->FuncType = ::EWorldRoomFuncType_Start;
  for (const Ref<AStarNode>& end : endList) {
    // The nodes don't carry the painted kind, so it is read from the model at the same position.
    const RoomRow& column = curWorldData->world[static_cast<size_t>(end->posX)];
    end->FuncType = jumpTypeConvert(column.row[static_cast<size_t>(end->posY)]->bossType);
  }
}

::EWorldRoomFuncType WorldGenController::jumpTypeConvert(BossType bossType) {
  switch (bossType) {
    case BossType::LittleBoss: return ::EWorldRoomFuncType_LittleBoss;
    case BossType::BigBoss: return ::EWorldRoomFuncType_BigBoss;
    case BossType::Shop: return ::EWorldRoomFuncType_Shop;
    case BossType::Rest: return ::EWorldRoomFuncType_Rest;
    case BossType::Gamble: return ::EWorldRoomFuncType_Gamble;
    case BossType::Elite: return ::EWorldRoomFuncType_Elite;
    // An end painted without a kind comes here, and PlaceKinds may still give such a room another
    // function.
    default: return ::EWorldRoomFuncType_GenericEnd;
  }
}

}  // namespace zarn::WorldGen

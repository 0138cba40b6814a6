/*
 * Turns a tree of search nodes into a flat list of rooms that refer to each other by Id, and
 * searches that list. The conversion goes depth first, so a room stands before all its
 * descendants. Later lookups, those of neighbours too, go through FindRoom, which scans the list.
 */
#include "app/worldgen/worlds/world_gen_result.h"

#include <algorithm>

#include "app/worldgen/worlds/a_star_mgr.h"

namespace zarn {

Ref<WorldGenResultRoom> WorldGenResultRoom::Clone() const { return MakeRef<WorldGenResultRoom>(*this); }

void WorldGenResult::ConvertFromWorldTree(const WorldGen::AStarNode& root, int32_t width, int32_t height) {
  // Numbers begin at 1, since a ParentId of 0 means none.
  m_AutoId = 1;
  Width = width;
  Height = height;
  Rooms.clear();
  pushTreeNode_Recursive(root);
}

Ref<WorldGenResultRoom> WorldGenResult::pushTreeNode_Recursive(const WorldGen::AStarNode& node) {
  const auto room = MakeRef<WorldGenResultRoom>();
  room->Id = m_AutoId++;
  CopyBasicInfoToGenRoom(node, *room);
  Rooms.push_back(room);
  for (const Ref<WorldGen::AStarNode>& next : node.children) {
    const Ref<WorldGenResultRoom> child = pushTreeNode_Recursive(*next);
    // The child's whole subtree is listed by now: a root with children A and B, where A has a
    // child C, gives root 1, A 2, C 3, B 4.
    child->ParentId = room->Id;
    room->ChildrenId.push_back(child->Id);
  }
  return room;
}

void WorldGenResult::CopyBasicInfoToGenRoom(const WorldGen::AStarNode& node, WorldGenResultRoom& room) {
  room.X = node.posX;
  room.Y = node.posY;
  room.FuncType = node.FuncType;
}

Ref<WorldGenResult> WorldGenResult::Clone() const {
  auto copy = MakeRef<WorldGenResult>(*this);
  // Copying the list copied only references; without this both worlds would share their rooms.
  for (Ref<WorldGenResultRoom>& room : copy->Rooms) room = room->Clone();
  return copy;
}

Ref<WorldGenResultRoom> WorldGenResult::FindRoom(int32_t id) const {
  const auto found = std::ranges::find(Rooms, id, [](const auto& room) { return room->Id; });
  return found != Rooms.end() ? *found : nullptr;
}

List<Ref<WorldGenResultRoom>> WorldGenResult::GetNeighborRooms(Ref<WorldGenResultRoom> from, int32_t maxJumps) const {
  List<Ref<WorldGenResultRoom>> near{from};
  const auto add = [&](int32_t id) {
    const Ref<WorldGenResultRoom> room = FindRoom(id);
    if (room && !near.Contains(room)) near.push_back(room);
  };
  for (int32_t jump = 0; jump < maxJumps; ++jump) {
    // Rooms added during this jump wait for the next one, which keeps the nearest first.
    const size_t known = near.size();
    for (size_t i = 0; i < known; ++i) {
      const Ref<WorldGenResultRoom> room = near[i];
      add(room->ParentId);
      for (const int32_t id : room->ChildrenId) add(id);
    }
    if (near.size() == known) break;
  }
  return near;
}

}  // namespace zarn

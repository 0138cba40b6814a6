/*
 * Finds map objects that overlap an area, in two ways: with a tree of halved rectangles and with a
 * grid of cells. In both, Init sets up the space, AddObject files an object in one place, and
 * FindObjectsInRange tests the rectangles of the candidates and collects them in m_tempList. The
 * tree sorts by an object's rectangle, the grid by its center. Neither follows an object that
 * moves, as its place is chosen when it is added.
 */
#include "app/level/dynamic_map/dm_indexers.h"

#include <algorithm>

#include "engine/core/number.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

bool NearlyHolds(const Rect& area, const Rect& object) {
  constexpr float more = DMBinSpaceIndexer::SPLIT_TOLERENCE;
  // A half from 0 to 16 counts as -2 to 18, so an object from -1.5 to 17 is still held.
  const Rect wide(area.x - more, area.y - more, area.width + 2 * more, area.height + 2 * more);
  return wide.Contains(object.min()) && wide.Contains(object.max());
}

}  // namespace

// ---- The tree

int32_t DMBinSpaceNode::TotalObjectCount() const {
  return ObjList.Count() + (Left ? Left->TotalObjectCount() : 0) + (Right ? Right->TotalObjectCount() : 0);
}

void DMBinSpaceNode::Clear() {
  ObjList.clear();
  if (Left) Left->Clear();
  if (Right) Right->Clear();
}

void DMBinSpaceIndexer::Init(int32_t startx, int32_t starty, int32_t width, int32_t height) {
  FSP_TRACK(614, startx, starty, width, height);
  MapStartX = static_cast<float>(startx);
  MapStartY = static_cast<float>(starty);
  MapWidth = static_cast<float>(width);
  MapHeight = static_cast<float>(height);
  Root = MakeOwn<DMBinSpaceNode>(Rect(MapStartX, MapStartY, MapWidth, MapHeight));
}

void DMBinSpaceIndexer::AddObject(Ptr<IDMObject> obj) {
  if (Root) addObjToNode(*Root, obj);
}

void DMBinSpaceIndexer::Clear() {
  if (Root) Root->Clear();
}

// Left is asked first, so an object near the cut that both halves hold goes there. What neither
// holds stays in this node, which isn't split again however many gather.
void DMBinSpaceIndexer::addObjToNode(DMBinSpaceNode& node, Ptr<IDMObject> obj) {
  const bool isLeaf = !node.Left || !node.Right;
  if (!isLeaf) {
    const Rect place = obj->GetRect();
    if (NearlyHolds(node.Left->Bounds, place)) return addObjToNode(*node.Left, obj);
    if (NearlyHolds(node.Right->Bounds, place)) return addObjToNode(*node.Right, obj);
  }
  node.ObjList.push_back(obj);
  if (isLeaf && node.ObjList.Count() >= BlockObjectCountThreshold) procSubNodeSeperation(node);
}

// With the default sizes, 40 by 20 is cut into two of 20 by 20. Equal sides are cut by height,
// giving 20 by 10, then 10 by 10, which stays whole, being at most 16 wide and 12 high.
void DMBinSpaceIndexer::procSubNodeSeperation(DMBinSpaceNode& node) {
  const Rect& all = node.Bounds;
  const bool isWide = all.width > static_cast<float>(2 * BlockWidth),
             isHigh = all.height > static_cast<float>(2 * BlockHeight);
  if (!isWide && !isHigh) return;
  Rect low = all, high = all;
  if (isWide && all.width > all.height) {
    low.width = all.width / 2;
    high.x += low.width;
    high.width -= low.width;
  } else {
    low.height = all.height / 2;
    high.y += low.height;
    high.height -= low.height;
  }
  node.Left = MakeOwn<DMBinSpaceNode>(low, &node);
  node.Right = MakeOwn<DMBinSpaceNode>(high, &node);
  // The halves are set by now, so the node no longer counts as a leaf. The list is emptied first
  // because addObjToNode puts back into it what fits neither half.
  const auto objects = std::exchange(node.ObjList, {});
  for (const Ptr<IDMObject>& object : objects) addObjToNode(node, object);
}

const List<Ptr<IDMObject>>& DMBinSpaceIndexer::FindObjectsInRange(Rect searchArea) {
  m_tempList.clear();
  if (Root) findObjsInNode(*Root, searchArea, m_tempList);
  return m_tempList;
}

void DMBinSpaceIndexer::findObjsInNode(const DMBinSpaceNode& node, const Rect& searchArea, List<Ptr<IDMObject>>& result) {
  if (node.Left && searchArea.Overlaps(node.Left->Bounds)) findObjsInNode(*node.Left, searchArea, result);
  if (node.Right && searchArea.Overlaps(node.Right->Bounds)) findObjsInNode(*node.Right, searchArea, result);
  for (const Ptr<IDMObject>& object : node.ObjList) {
    if (object && searchArea.Overlaps(object->GetRect())) result.push_back(object);
  }
}

// ---- The grid

void DMBlockedIndexer::Init(int32_t startx, int32_t starty, int32_t width, int32_t height, int32_t blockWidth,
                            int32_t blockHeight) {
  FSP_TRACK(615, startx, starty, width, height);
  MapStartX = startx;
  MapStartY = starty;
  MapWidth = width;
  MapHeight = height;
  BlockWidth = std::max(blockWidth, 0);
  BlockHeight = std::max(blockHeight, 0);
  m_blocks.clear();
  // Widened before multiplying, so the product can't overflow int32_t; a size of 0 gives no cells.
  m_blocks.resize(static_cast<size_t>(BlockWidth) * static_cast<size_t>(BlockHeight));
}

// The cells go too, so AddObject and searches do nothing until the next Init.
void DMBlockedIndexer::Clear() { m_blocks.clear(); }

Vector2Int DMBlockedIndexer::GetBlockIndex(float x, float y) const {
  const auto cell = [](float way, int32_t size) {
    // With a size of 10, a way of 25 gives cell 2, 130 gives 13 and is held at 9, and -4 gives -1
    // and is held at 0.
    return std::clamp(Floor(way / static_cast<float>(size)), 0, std::max(size - 1, 0));
  };
  return {cell(x - static_cast<float>(MapStartX), BlockWidth), cell(y - static_cast<float>(MapStartY), BlockHeight)};
}

DMBlockedIndexer::Block& DMBlockedIndexer::At(int32_t column, int32_t row) {
  return m_blocks[static_cast<size_t>(column) + static_cast<size_t>(row) * static_cast<size_t>(BlockWidth)];
}

void DMBlockedIndexer::AddObject(Ptr<IDMObject> obj) {
  // Without cells a size may be 0, by which GetBlockIndex would divide.
  if (m_blocks.empty()) return;
  const Vector3 center = obj->GetCenter();
  const Vector2Int cell = GetBlockIndex(center.x, center.y);
  At(cell.x, cell.y).ObjList.push_back(obj);
}

const List<Ptr<IDMObject>>& DMBlockedIndexer::FindObjectsInRange(Rect searchArea) {
  m_tempList.clear();
  if (m_blocks.empty()) return m_tempList;
  const Vector2Int first = GetBlockIndex(searchArea.x, searchArea.y),
                   last = GetBlockIndex(searchArea.xMax(), searchArea.yMax());
  for (int32_t column = first.x; column <= last.x; ++column) {
    for (int32_t row = first.y; row <= last.y; ++row) {
      for (const Ptr<IDMObject>& object : At(column, row).ObjList) {
        if (object && searchArea.Overlaps(object->GetRect())) m_tempList.push_back(object);
      }
    }
  }
  return m_tempList;
}

}  // namespace zarn

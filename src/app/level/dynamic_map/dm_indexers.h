#pragma once

#include "app/battle/map/dm_storage.h"
#include "app/worldgen/world_gen_define.h"

namespace zarn {

// A part of the map, which may have two halves. What fits into neither stands here.
class DMBinSpaceNode : public Object {
 public:
  List<Ptr<IDMObject>> ObjList;
  Rect Bounds;
  Ptr<DMBinSpaceNode> Parent;
  Own<DMBinSpaceNode> Left, Right;

  explicit DMBinSpaceNode(Rect bounds, Ptr<DMBinSpaceNode> parent = nullptr) : Bounds(bounds), Parent(parent) {}
  PROPERTY int32_t TotalObjectCount() const;
  void Clear();  // the halves stay
};

// Finds objects in a tree that halves the map where many stand together. The list that a search gives is valid until
// the next one.
class DMBinSpaceIndexer : public Object {
 public:
  static constexpr float SPLIT_TOLERENCE = 2;  // so far an object may stick out of the half that holds it

  float MapStartX = 0, MapStartY = 0, MapWidth = 0, MapHeight = 0;
  Own<DMBinSpaceNode> Root;
  int32_t BlockWidth = 8, BlockHeight = 6;  // parts up to twice this size stay whole
  int32_t BlockObjectCountThreshold = 5;

  void Init(int32_t startx, int32_t starty, int32_t width, int32_t height);
  void AddObject(Ptr<IDMObject> obj);
  void FinishAddObjects() {}
  const List<Ptr<IDMObject>>& FindObjectsInRange(Rect searchArea);
  void Clear();

 private:
  void addObjToNode(DMBinSpaceNode& node, Ptr<IDMObject> obj);
  void procSubNodeSeperation(DMBinSpaceNode& node);
  static void findObjsInNode(const DMBinSpaceNode& node, const Rect& searchArea, List<Ptr<IDMObject>>& result);

  List<Ptr<IDMObject>> m_tempList;
};

// Finds objects in a grid, by where their centers are: those beyond it belong to the cells at its edge. The list that a
// search gives is valid until the next one.
class DMBlockedIndexer : public Object {
 public:
  struct Block {
    List<Ptr<IDMObject>> ObjList;
  };

  int32_t MapStartX = 0, MapStartY = 0, MapWidth = 0, MapHeight = 0;
  int32_t BlockWidth = 0, BlockHeight = 0;  // of a cell; there are as many columns and rows

  void Init(int32_t startx, int32_t starty, int32_t width, int32_t height, int32_t blockWidth, int32_t blockHeight);
  Vector2Int GetBlockIndex(float x, float y) const;
  void AddObject(Ptr<IDMObject> obj);
  const List<Ptr<IDMObject>>& FindObjectsInRange(Rect searchArea);
  void Clear();

 private:
  Block& At(int32_t column, int32_t row);

  List<Block> m_blocks;  // row by row
  List<Ptr<IDMObject>> m_tempList;
};

}  // namespace zarn

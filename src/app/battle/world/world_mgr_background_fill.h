#pragma once

#include "app/render/material/vtx_buffer.h"
#include "engine/core/list.h"
#include "engine/scene/game_object.h"

namespace zarn {

// Covers what lies between the rooms of a world. Its object needs a MeshFilter.
class WorldMgrBackgroundFill : public Component {
 public:
  static constexpr const char* PrefabPath = "GamePlay/Map/Element/StageGenResources/OutRoomBGFill";
  static constexpr float CollisionMargin = 0.01f;  // rectangles that overlap by less only touch

  static Ptr<GameObject> GetPrefab();
  void GenerateOutRoomFill(Rect total, const List<Rect>& holes);

  static List<Rect> calcBGQuads(Rect total, const List<Rect>& holes);
  static List<Rect> digHole(const List<Rect>& rects, Rect hole);
  static List<Rect> splitRect(Rect rect, Rect hole);
  static Ref<Mesh> generateMesh(const List<Rect>& quads);
  static void addQuad(Rect quad, VtxBuffer& buffer);
};

}  // namespace zarn

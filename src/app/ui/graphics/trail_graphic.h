#pragma once

#include "app/ui/graphics/textured_graphic.h"

namespace zarn::Moxa::UI {

// A ribbon through the latest places of something that moves. Whoever moves it adds them; each lives for a while.
class TrailGraphic : public TexturedGraphic {
 public:
  struct Node {
    float m_SpawnTime = 0;
    float m_Length = 0;            // from the node before
    float m_AccumulateLength = 0;  // from the first one
    Vector2 m_Pos, m_LeftPos, m_RightPos;
  };
  float m_Width = 40;
  float m_Duration = 0.3f;  // seconds that a node lives
  UNSAVED List<Node> m_Nodes;  // the oldest first

  void AddNode(Vector2 position);  // around the pivot
  void Clear();

  HIDDEN void PopulateMesh(MeshBuilder& mesh) override;

 private:
  void Update() override;
  void SumLengths();
};

}  // namespace zarn::Moxa::UI

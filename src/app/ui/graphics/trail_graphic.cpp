/*
 * Keeps a list of recent places and draws a ribbon through them. AddNode works out the two edges
 * of each node from the way since the last one, Update drops nodes whose time is over, and both
 * sum the lengths anew, from which PopulateMesh spreads the texture.
 */
#include "app/ui/graphics/trail_graphic.h"

#include "engine/core/frame_time.h"

namespace zarn::Moxa::UI {

void TrailGraphic::AddNode(Vector2 position) {
  Node node{.m_SpawnTime = static_cast<float>(FrameTime::time), .m_Pos = position};
  if (!m_Nodes.empty()) {
    const Vector2 way = position - m_Nodes.back().m_Pos;
    node.m_Length = way.Magnitude();
    // At right angles to the way: a step of (3, 4) with a width of 40 gives (16, -12).
    const Vector2 side = Vector2(way.y, -way.x).Normalized() * (m_Width / 2);
    node.m_RightPos = position + side;
    node.m_LeftPos = position - side;
    if (m_Nodes.Count() == 1) {  // the first has no way of its own: it is as wide as the next
      m_Nodes.front().m_RightPos = node.m_RightPos - way;
      m_Nodes.front().m_LeftPos = node.m_LeftPos - way;
    }
  }
  m_Nodes.push_back(node);
  SumLengths();
  SetVerticesDirty();
}

void TrailGraphic::Clear() {
  m_Nodes.clear();
  SetVerticesDirty();
}

void TrailGraphic::Update() {
  const auto now = static_cast<float>(FrameTime::time);
  // Nodes are in order of age, so all before the first living one have expired.
  const auto living =
      std::find_if(m_Nodes.begin(), m_Nodes.end(), [&](const Node& node) { return node.m_SpawnTime + m_Duration >= now; });
  if (living == m_Nodes.begin()) return;
  m_Nodes.erase(m_Nodes.begin(), living);
  // Its length led from a node that is gone, and would keep the texture from starting at 0.
  if (!m_Nodes.empty()) m_Nodes.front().m_Length = 0;
  SumLengths();
  SetVerticesDirty();
}

void TrailGraphic::SumLengths() {
  float sum = 0;
  for (Node& node : m_Nodes) node.m_AccumulateLength = sum += node.m_Length;
}

void TrailGraphic::PopulateMesh(MeshBuilder& mesh) {
  if (m_Nodes.Count() < 2) return;
  const float length = m_Nodes.back().m_AccumulateLength;
  const auto add = [&](Vector2 edge, const Node& node, float v) {
    // The oldest node has u = 0 and the newest 1. If all lie on one spot, the length is 0 and must
    // not divide.
    mesh.AddVert(edge, color(), {length > 0 ? node.m_AccumulateLength / length : 0, v, 0, 0});
  };
  for (int i = m_Nodes.Count() - 1; i > 0; --i) {
    const Node &node = m_Nodes[i], &before = m_Nodes[i - 1];
    const int first = mesh.currentVertCount();
    add(node.m_RightPos, node, 1);
    add(before.m_RightPos, before, 1);
    add(before.m_LeftPos, before, 0);
    add(node.m_LeftPos, node, 0);
    mesh.AddTriangle(first, first + 1, first + 2);
    mesh.AddTriangle(first + 2, first + 3, first);
  }
}

}  // namespace zarn::Moxa::UI

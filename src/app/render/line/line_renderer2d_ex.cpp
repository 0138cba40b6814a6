/*
 * Builds a band mesh from a list of positions. UpdateLine cuts the way into pieces of about
 * SegmentLength and smooths the points, then LineToMesh sets two vertices at each point and joins
 * neighbours with two triangles. Both share m_line, so they must run in this order. If m_line is
 * empty or too long, the mesh stays as it was.
 */
#include "app/render/line/line_renderer2d_ex.h"

#include <cmath>

namespace zarn {

namespace {

constexpr size_t mostPoints = 1000;  // a longer line keeps the shape that it has

}  // namespace

void LineRenderer2DEx::Awake() {
  m_meshFilter = GetComponent<MeshFilter>();
  if (m_meshFilter) m_meshFilter->sharedMesh = m_mesh;
}

void LineRenderer2DEx::UpdateMesh() {
  UpdateLine();
  LineToMesh();
  if (!m_meshFilter) m_meshFilter = GetComponent<MeshFilter>();
  if (m_meshFilter) m_meshFilter->sharedMesh = m_mesh;
}

void LineRenderer2DEx::UpdateLine() {
  m_line.clear();
  if (Positions.size() < 2) return;
  for (size_t i = 0; i + 1 < Positions.size(); ++i) {
    const Vector2 way = Positions[i + 1] - Positions[i];
    const float length = way.Magnitude();
    const Vector2 tangent = length > 1e-5f ? way / length : Vector2();
    const float quotient = length / SegmentLength;
    // A length of 2.6 with a SegmentLength of 1 gives 3 pieces of about 0.87. A SegmentLength of 0
    // makes the quotient infinite or NaN, and the way stays one piece.
    const float wanted = std::isfinite(quotient) ? std::nearbyint(quotient) : 1;
    if (wanted > mostPoints) {  // too many to be shown, however many follow
      // One point more than allowed makes LineToMesh refuse the line, and returning here avoids
      // casting a huge float to int.
      m_line.resize(mostPoints + 1);
      return;
    }
    const int pieces = std::max(static_cast<int>(wanted), 1);
    const Vector2 step = way / static_cast<float>(pieces);
    Vector2 place = Positions[i];
    for (int k = 0; k < pieces; ++k, place += step) m_line.push_back({place, tangent});
    if (m_line.size() > mostPoints) return;
  }
  // Each piece added just its start, so the end is still missing. It takes the exact last position
  // and the direction of the piece before.
  m_line.push_back({Positions.back(), m_line.back().tangent});
  if (!(Smooth > 0.01f)) return;
  const float share = std::min(Smooth, 1.0f);
  // Works in place, so the point before is already smoothed. With neighbours at 2 and 4, a middle
  // of 0 and a share of 0.5, it moves to 1.5. The ends stay fixed.
  const auto smoothen = [&](Vector2 before, Vector2& middle, Vector2 after) {
    middle += ((before + after) / 2 - middle) * share;
  };
  for (size_t i = 1; i + 1 < m_line.size(); ++i) smoothen(m_line[i - 1].place, m_line[i].place, m_line[i + 1].place);
  for (size_t i = 1; i + 1 < m_line.size(); ++i) smoothen(m_line[i - 1].tangent, m_line[i].tangent, m_line[i + 1].tangent);
}

void LineRenderer2DEx::LineToMesh() {
  if (m_line.empty() || m_line.size() > mostPoints) return;
  m_mesh->Clear();
  std::vector<Vertex>& vertices = m_mesh->Vertices();
  std::vector<uint32_t>& triangles = m_mesh->Triangles();
  for (size_t i = 0; i < m_line.size(); ++i) {
    const auto& [place, tangent] = m_line[i];
    // The divisor isn't 0: a line that gets here has at least two points.
    const float part = static_cast<float>(i) / static_cast<float>(m_line.size() - 1);
    const Vector2 left(-tangent.y, tangent.x);
    const Vector2 half = left * (Width.Evaluate(part) / 2);
    const float along = UVType == EUVType::Stretch ? part : static_cast<float>(i);
    const Vector3 normal = NormalType == ENormalType::Z ? Vector3(0, 0, 1) : Vector3(-left);
    const Vector3 firstNormal = NormalType == ENormalType::Outwards ? Vector3(left) : normal;
    vertices.push_back({.position = place + half, .normal = firstNormal, .uv = {along, 0, 0, 0}});
    vertices.push_back({.position = place - half, .normal = normal, .uv = {along, 1, 0, 0}});
    if (i == 0) continue;
    // For i = 1 the corner is 2, which gives the triangles 0, 1, 2 and 1, 3, 2.
    const auto corner = static_cast<uint32_t>(2 * i);
    triangles.insert(triangles.end(), {corner - 2, corner - 1, corner, corner - 1, corner + 1, corner});
  }
  m_mesh->MarkChanged();
}

}  // namespace zarn

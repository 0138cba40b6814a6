/*
 * Keeps timed positions of the object and, in LateUpdate, drops those that are too old and
 * rebuilds the line from the rest, newest first.
 */
#include "engine/anim/particles/trail_renderer.h"

#include "engine/core/frame_time.h"
#include "engine/scene/transform.h"

namespace zarn {

void TrailRenderer::Clear() {
  places.clear();
  SetPositions({});
}

void TrailRenderer::LateUpdate() {
  const double oldest = FrameTime::time - static_cast<double>(time);
  std::erase_if(places, [oldest](const Place& place) { return place.since < oldest; });
  const Vector3 now = transform().position();
  const bool hasMoved = places.empty() || (now - places.back().position).Magnitude() >= minVertexDistance;
  if (emitting && hasMoved) places.push_back({now, FrameTime::time});

  List<Vector3> line;
  // The present position leads the line, so the band reaches the object even between stored
  // places.
  if (emitting && !places.empty()) line.push_back(now);
  for (size_t i = places.size(); i-- > 0;) line.push_back(places[i].position);
  SetPositions(std::move(line));
}

}  // namespace zarn

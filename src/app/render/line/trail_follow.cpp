/*
 * Moves the points of a line like a rope behind one transform, or between two. Update pins the
 * ends to their transforms in each frame, while FixedUpdate draws the other points after their
 * neighbours and adds a drift. LastPos carries the first transform's place from one fixed step to
 * the next, to detect jumps.
 */
#include "app/render/line/trail_follow.h"

#include "engine/scene/transform.h"

namespace zarn {

namespace {

constexpr float farJump = 3;  // behind which the rope doesn't follow, but begins anew

Vector3 Towards(Vector3 from, Vector3 to, float share) { return from + (to - from) * share; }

}  // namespace

void TrailFollow::MoveAll(Vector3 place) {
  for (int i = 0; i < line->positionCount(); ++i) line->SetPosition(i, place);
}

void TrailFollow::Start() {
  if (!FollowFirstPoint || !line) return;
  LastPos = FollowFirstPoint->position();
  MoveAll(LastPos);
}

void TrailFollow::Update() {
  if (!line || line->positionCount() == 0 || !FollowFirstPoint) return;
  const Vector3 first = FollowFirstPoint->position();
  if ((first - line->GetPosition(0)).Magnitude() >= 0.01f) line->SetPosition(0, first);
  if (!UseLast || !FollowLastPoint) return;
  line->SetPosition(line->positionCount() - 1, FollowLastPoint->position());
  // With a single point both ends are point 0, and the first one wins.
  line->SetPosition(0, first);
}

void TrailFollow::FixedUpdate() {
  if (!line || !FollowFirstPoint) return;
  const Vector3 first = FollowFirstPoint->position();
  if ((first - LastPos).Magnitude() > farJump) MoveAll(first);
  const int count = line->positionCount();
  const auto follow = [&](int i, int other, float share) {
    line->SetPosition(i, Towards(line->GetPosition(i), line->GetPosition(other), share));
  };
  if (UseLast) {
    constexpr float pull = 0.8f;
    // Each point follows a neighbour that has already moved, so a pull runs along the whole rope
    // in one step. The second pass does the same from the last end.
    for (int i = 1; i <= count - 2; ++i) follow(i, i - 1, pull);
    for (int i = count - 2; i >= 1; --i) follow(i, i + 1, pull);
  } else {
    for (int i = 1; i < count; ++i) {
      // The share grows with the gap, from speed at 0 to 0.85 at 1 and beyond. A speed of 0.25 and
      // a gap of 0.5 give 0.55.
      const float gap = std::min((line->GetPosition(i) - line->GetPosition(i - 1)).Magnitude(), 1.0f);
      follow(i, i - 1, speed + (0.85f - speed) * gap);
    }
  }
  // Leaves out both end points. A force of -0.98 moves a point by -0.1 in each fixed step.
  for (int i = count - 2; i >= 1; --i) line->SetPosition(i, line->GetPosition(i) + force / 9.8f);
  LastPos = first;
}

}  // namespace zarn

#pragma once

#include "engine/gfx/line_renderer.h"

namespace zarn {

// Draws the object's LineRenderer behind something like a rope.
class TrailFollow : public Component {
 public:
  Ptr<Transform> FollowFirstPoint;
  Ptr<Transform> FollowLastPoint;  // with UseLast
  float speed = 0;                 // the share of the way that near points catch up in a step
  bool UseLast = false;
  Vector3 force;                   // pulls on all points between
  UNSAVED Ptr<LineRenderer> line;
  UNSAVED Vector3 LastPos;         // of the first point, one step ago

  void SetUseLast(bool use) { UseLast = use; }
  void SetLastFollowPos(Ptr<Transform> follow) { FollowLastPoint = follow; }

  HIDDEN void Awake() override { line = GetComponent<LineRenderer>(); }
  HIDDEN void Start() override;

 private:
  void Update() override;
  void FixedUpdate() override;
  void MoveAll(Vector3 place);
};

}  // namespace zarn

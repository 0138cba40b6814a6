#pragma once

#include <span>

#include "engine/physics2d/collider2d.h"

namespace zarn {

struct RaycastHit2D {
  Ptr<Collider2D> collider;  // null when nothing was hit
  Vector2 point, normal;
  float distance = 0;
  float fraction = 0;  // of the whole way

  explicit operator bool() const { return static_cast<bool>(collider); }
};

// What a query looks at.
struct ContactFilter2D {
  int layerMask = -1;
  bool useTriggers = true;
};

// Questions about the colliders of all scenes, triggers included. Angles are in degrees; a layer mask has the
// bit of each layer to look at.
//
// Casts answer the nearest first, overlaps the oldest; age decides between equal distances too. What starts
// inside a collider hits it at distance 0, with a normal against the way. Arrays take what fits.
class Physics2D {
 public:
  static constexpr int AllLayers = -1;

  static RaycastHit2D Raycast(Vector2 origin, Vector2 direction, float distance, int layerMask = AllLayers);
  HIDDEN static int RaycastNonAlloc(Vector2 origin, Vector2 direction, std::span<RaycastHit2D> results, float distance,
                                    int layerMask = AllLayers);
  HIDDEN static int RaycastNonAlloc(Vector2 origin, Vector2 direction, const ContactFilter2D& filter,
                                    std::span<RaycastHit2D> results, float distance);
  static RaycastHit2D BoxCast(Vector2 origin, Vector2 size, float angle, Vector2 direction, float distance,
                              int layerMask = AllLayers);
  HIDDEN static int BoxCastNonAlloc(Vector2 origin, Vector2 size, float angle, Vector2 direction,
                                    std::span<RaycastHit2D> results, float distance, int layerMask = AllLayers);

  static Ptr<Collider2D> OverlapPoint(Vector2 point, int layerMask = AllLayers);
  static Ptr<Collider2D> OverlapBox(Vector2 point, Vector2 size, float angle, int layerMask = AllLayers);
  HIDDEN static int OverlapPointNonAlloc(Vector2 point, std::span<Ptr<Collider2D>> results, int layerMask = AllLayers);
  HIDDEN static int OverlapBoxNonAlloc(Vector2 point, Vector2 size, float angle, std::span<Ptr<Collider2D>> results,
                                       int layerMask = AllLayers);
  HIDDEN static int OverlapCircleNonAlloc(Vector2 point, float radius, std::span<Ptr<Collider2D>> results,
                                          int layerMask = AllLayers);

  // Calls OnTriggerEnter2D and OnTriggerExit2D for what has begun and ceased to overlap since the last call. A
  // box that was switched off and on enters anew. Of each pair one must be a trigger, and their layers must meet.
  static void Simulate(float step);
  // No two layers do at first.
  static void SetLayersMeet(int layer1, int layer2, bool meet = true);
};

}  // namespace zarn

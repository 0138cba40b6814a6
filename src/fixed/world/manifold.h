#pragma once

#include "fixed/world/polygon_shape.h"
#include "fixed/world/settings.h"

namespace zarn::Corvex {
namespace Collision::Collider {

enum class ManifoldType { Circles = 0, FaceA = 1, FaceB = 2 };  // whose edge the other's corners lie on

// Which features met, so that a point is known again in the next step.
struct ContactId {
  enum Type : uint8_t { Vertex = 0, Face = 1 };
  uint8_t IndexA = 0, IndexB = 0, TypeA = Vertex, TypeB = Vertex;

  friend bool operator==(const ContactId&, const ContactId&) = default;
};

struct ManifoldPoint {
  Fp2 LocalPoint;  // in the frame of the box whose corners these are
  Fp NormalImpulse, TangentImpulse;
  ContactId Id;
};

// Where two boxes that touch or overlap meet, in their own frames.
struct Manifold {
  ManifoldPoint Points[Settings::MaxManifoldPoints];
  Fp2 LocalNormal, LocalPoint;  // of the edge
  ManifoldType Type = ManifoldType::Circles;
  int PointCount = 0;  // 0 when they are apart
};

// The same in the world.
template <class Transform> struct BasicWorldManifold {
  Fp2 Normal;  // from A to B
  Fp2 Points[Settings::MaxManifoldPoints];
  Fp Separations[Settings::MaxManifoldPoints];

  void Initialize(const Manifold& manifold, const Transform& transformA, const Transform& transformB);
};

template <class Transform> struct BasicCollisionUtils {
  // A common edge gives points, a common corner gives none or two alike.
  static Manifold CollidePolygons(const PolygonShape& a, const Transform& transformA, const PolygonShape& b,
                                  const Transform& transformB);
  // Whether they have anything in common, or nearly so.
  static bool TestOverlap(const PolygonShape& a, const Transform& transformA, const PolygonShape& b,
                          const Transform& transformB);
};

using WorldManifold = BasicWorldManifold<B2Transform>;
using WorldManifoldNoRotation = BasicWorldManifold<B2TransformNoRotation>;
using CollisionUtils = BasicCollisionUtils<B2Transform>;
using CollisionUtilsNoRotation = BasicCollisionUtils<B2TransformNoRotation>;

}  // namespace Collision::Collider
using Collision::Collider::CollisionUtils;
using Collision::Collider::CollisionUtilsNoRotation;
using Collision::Collider::Manifold;
using Collision::Collider::WorldManifold;
using Collision::Collider::WorldManifoldNoRotation;
}  // namespace zarn::Corvex

#pragma once

#include "fixed/world/polygon_shape.h"

namespace zarn::Corvex {
namespace Collision {

// What the distance of two shapes is measured between. Only boxes collide, and they have no skin.
using DistanceProxy = PolygonShape;

// A corner of the difference of two shapes, and the corners that it came from.
struct SimplexVertex {
  Fp2 Wa, Wb, W;  // W = Wb - Wa
  Fp A;           // weight in the point closest to the origin
  int IndexA = 0, IndexB = 0;
};

// Where the last search ended. The next one for the same shapes starts there and is soon done.
struct SimplexCache {
  Fp Metric;
  uint16_t Count = 0;
  uint8_t IndexA[3] = {}, IndexB[3] = {};
};

struct DistanceOutput {
  Fp2 PointA, PointB;
  Fp Distance;
  int Iterations = 0;
};

struct ShapeCastOutput {
  Fp2 Point, Normal;  // on the surface of A, and away from it
  Fp Lambda = 1;      // the part of the way that is free
  int Iterations = 0;
};

// Results are equal in every bit on every machine, so the order of all operations counts.
template <class Transform> struct BasicDistanceAlgorithm {
  struct DistanceInput {
    const DistanceProxy &ProxyA, &ProxyB;
    Transform B2TransformA, B2TransformB;
  };
  struct ShapeCastInput {
    const DistanceProxy &ProxyA, &ProxyB;
    Transform B2TransformA, B2TransformB;
    Fp2 TranslationB;
  };
  enum Status : int { Hit = 0, TouchesAtStart = -1, TooFar = -3, MovesAway = -4 };

  static DistanceOutput Distance(SimplexCache& cache, const DistanceInput& input);
  // Moves B against A. It stops up to half a `LinearSlop` before the contact, or at once when A lies around the
  // start. The output counts with `Hit` only.
  static Status ShapeCast(ShapeCastOutput& output, const ShapeCastInput& input);
};

using DistanceAlgorithm = BasicDistanceAlgorithm<B2Transform>;
using DistanceAlgorithmNoRotation = BasicDistanceAlgorithm<B2TransformNoRotation>;

}  // namespace Collision
using Collision::DistanceAlgorithm;
using Collision::DistanceAlgorithmNoRotation;
using Collision::ShapeCastOutput;
}  // namespace zarn::Corvex

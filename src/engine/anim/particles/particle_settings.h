#pragma once

#include "engine/anim/particles/min_max.h"
#include "engine/gfx/mesh.h"
#include "engine/scene/vectors.h"

namespace zarn {

enum class ParticleSpace : uint8_t { Local, World, Custom };
// What makes particles larger: all scales above the system, only its own, or those above only for the shape.
enum class ParticleScaling : uint8_t { Hierarchy, Local, Shape };
enum class ParticleStop : uint8_t { StopEmitting, StopEmittingAndClear };

struct ParticleBurst {
  float time = 0;
  MinMaxCurve count{10};
  int cycleCount = 1;  // 0: until the end of the system's duration
  float repeatInterval = 0.01f;
};

struct ParticleEmission {
  bool enabled = true;
  MinMaxCurve rateOverTime{10};     // particles for each second
  MinMaxCurve rateOverDistance{0};  // and for each unit that the system moves
  List<ParticleBurst> bursts;
};

enum class ParticleShapeType : uint8_t { Cone, Circle, Sphere, Box, Mesh };

// Where particles begin, and which way they go.
struct ParticleShape {
  bool enabled = true;  // otherwise: at the system, along its Z axis
  ParticleShapeType shapeType = ParticleShapeType::Cone;
  float radius = 1;
  float angle = 25;         // to which a cone opens
  float length = 0;         // of a cone that they fill; else all begin at its base
  Vector3 scale{1, 1, 1};   // of a box its size
  Vector3 position;
  Vector3 rotation;         // in degrees
  Ref<Mesh> mesh;           // its vertices, each in the direction of its normal
};

// What particles do in the course of their lives. Curves and gradients run over the life, from 0 to 1.
struct ParticleVelocity {
  bool enabled = false;
  MinMaxCurve x, y, z;  // in the space of the particles

  Vector3 Evaluate(float age, float share) const {
    return {x.Evaluate(age, share), y.Evaluate(age, share), z.Evaluate(age, share)};
  }
};
struct ParticleColorOverLifetime {
  bool enabled = false;
  Gradient color;  // multiplied with the start colour
};
struct ParticleSizeOverLifetime {
  bool enabled = false;
  MinMaxCurve size{1};
};

// Particles bounce off the colliders of the scene, and tell the components of the system.
struct ParticleCollision {
  bool enabled = false;
  int collidesWith = -1;  // layers
  float bounce = 1;       // how much speed is left
  float lifetimeLoss = 0;  // of the whole life
};

// Bands behind the particles, drawn with the second material.
struct ParticleTrails {
  bool enabled = false;
  float lifetime = 0.2f;  // of the band in seconds
  float width = 1;        // of the particle's size
  float minVertexDistance = 0.1f;
};

}  // namespace zarn

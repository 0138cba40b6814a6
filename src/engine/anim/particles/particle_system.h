#pragma once

#include "engine/anim/clip/animated_component.h"
#include "engine/anim/particles/particle_settings.h"
#include "engine/core/list.h"

namespace zarn {

struct Particle {
  Vector3 position;  // in the system's simulation space
  Vector3 velocity;
  float remainingLifetime = 1;
  float startLifetime = 1;
  float startSize = 1;
  float rotation = 0;  // in degrees
  Color32 startColor{255, 255, 255};
  float share = 0;     // where it stands between the limits of values over its life
  UNSAVED List<Vector4> trail;  // places it has been at, with their age; the latest is the last

  PROPERTY float age() const { return startLifetime > 0 ? 1 - remainingLifetime / startLifetime : 1; }  // 0 to 1
};

// Emits particles, which live for a while. The object's ParticleSystemRenderer draws them.
//
//   {$type: "ParticleSystem", startLifetime: [1, 2], startSpeed: 3, emission: {rateOverTime: 20}}
class ParticleSystem : public AnimatedComponent {
 public:
  float duration = 5;  // of a cycle of emission, in seconds
  bool loop = true;
  bool playOnAwake = true;
  MinMaxCurve startDelay{0};
  MinMaxCurve startLifetime{5};
  MinMaxCurve startSpeed{5};
  MinMaxCurve startSize{1};
  MinMaxCurve startRotation{0};
  MinMaxColor startColor;
  MinMaxCurve gravityModifier{0};
  float simulationSpeed = 1;
  bool useUnscaledTime = false;  // goes on while the game is held
  ParticleSpace simulationSpace = ParticleSpace::Local;
  Ptr<Transform> customSimulationSpace;
  ParticleScaling scalingMode = ParticleScaling::Local;
  int maxParticles = 1000;
  uint32_t randomSeed = 0;  // unless 0, it looks the same each time it is played

  ParticleEmission emission;
  ParticleShape shape;
  ParticleVelocity velocityOverLifetime;
  ParticleColorOverLifetime colorOverLifetime;
  ParticleSizeOverLifetime sizeOverLifetime;
  ParticleCollision collision;
  ParticleTrails trails;

  // These reach the systems below it too, unless they are told not to.
  void Play(bool withChildren = true);
  void Pause(bool withChildren = true);
  void Stop(bool withChildren = true, ParticleStop behavior = ParticleStop::StopEmitting);
  void Clear(bool withChildren = true);
  bool IsAlive(bool withChildren = true) const;  // there are particles, or will be

  UNSAVED float time = 0;  // within the cycle
  PROPERTY bool isPlaying() const { return state == State::Playing; }  // emits, or still has particles
  PROPERTY bool isPaused() const { return state == State::Paused; }
  PROPERTY bool isStopped() const { return state == State::Stopped; }
  PROPERTY bool isEmitting() const { return isPlaying() && emits; }

  void Emit(int count);
  void EmitParticle(const Particle& particle);
  PROPERTY int particleCount() const { return particles.Count(); }
  List<Particle> GetParticles(int most = INT32_MAX) const;
  void SetParticles(List<Particle> living) { particles = std::move(living); }

  HIDDEN const List<Particle>& Living() const { return particles; }
  HIDDEN List<Particle>& Living() { return particles; }
  HIDDEN Matrix4x4 SpaceToWorld() const;  // of the particles
  HIDDEN float SizeOf(const Particle& particle) const;  // in the world
  HIDDEN bool IsMirrored() const;  // then the picture of each particle is too
  HIDDEN Color ColorOf(const Particle& particle) const;

  HIDDEN void Awake() override;
  HIDDEN void OnEnable() override;
  HIDDEN void OnDisable() override;
  HIDDEN int Order() const override { return 2; }  // where the animations have led it

 protected:
  void Animate() override;

 private:
  enum class State : uint8_t { Stopped, Playing, Paused };

  template <class F> void ForAll(bool withChildren, F&& call);
  void Begin();
  void Simulate(float seconds);
  void AdvanceEmission(float seconds);
  void EmitBetween(float from, float to);
  void AdvanceParticles(float seconds);
  Ptr<GameObject> Collide(Particle& particle, Vector3 before) const;  // what it has hit
  void Trace(Particle& particle, float seconds) const;

  Vector3 OwnScale() const;
  struct Start {
    Vector3 position, direction;  // in the system's own space
  };
  Start ChooseStart();
  float Draw();  // from 0 to below 1

  List<Particle> particles;
  State state = State::Stopped;
  bool emits = false;
  float delay = 0;
  float due = 0;  // parts of particles that are still to come
  Vector3 lastPosition;
  uint32_t randomState = static_cast<uint32_t>(InstanceId());
};

}  // namespace zarn

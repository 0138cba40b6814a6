/*
 * Starts, pauses and stops a particle system, and emits and moves its particles. Animate cuts the
 * frame's time into steps for Simulate, which moves the living particles, then emits new ones.
 * Emission collects fractions in `due` and hands whole counts to Emit, which picks a start within
 * the shape and takes it through world space into the space of the particles. `state` tells
 * whether time runs, `emits` whether new particles come by themselves; a system told to stop
 * emitting therefore plays on until its last particle is gone.
 */
#include "engine/anim/particles/particle_system.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/anim/particles/particle_system_renderer.h"
#include "engine/core/frame_time.h"
#include "engine/core/number.h"
#include "engine/core/short_list.h"
#include "engine/scene/game_object.h"

namespace zarn {

namespace {

constexpr float fullTurn = 2 * std::numbers::pi_v<float>;
constexpr float gravity = 9.81f;

// How often a burst goes off from one time until before another.
int CountBursts(const ParticleBurst& burst, float from, float to) {
  const float interval = std::max(burst.repeatInterval, 0.001f);
  // Counts the shots strictly before a time. With a burst at 0 every 0.5 seconds, the stretch from
  // 0 to 1 has 2, at 0 and 0.5; the one at 1 belongs to the next stretch, so none is counted
  // twice.
  const auto goneBefore = [&](float time) { return std::max(Ceil((time - burst.time) / interval), 0); };
  const int all = burst.cycleCount > 0 ? burst.cycleCount : INT32_MAX;
  return std::min(goneBefore(to), all) - std::min(goneBefore(from), all);
}

}  // namespace

template <class F> void ParticleSystem::ForAll(bool withChildren, F&& call) {
  if (!withChildren) {
    call(*this);
    return;
  }
  // Collected first and called afterwards, so that no call runs in the middle of the search.
  ShortList<Ptr<ParticleSystem>> systems;
  VisitComponents(SearchIn::Children, true, [&](Component& component) {
    if (auto* system = dynamic_cast<ParticleSystem*>(&component)) systems->push_back(system);
    return false;
  });
  for (const Ptr<ParticleSystem>& system : *systems) {
    if (system) call(*system);
  }
}

void ParticleSystem::Awake() { gameObject().GetOrAddComponent<ParticleSystemRenderer>(); }

void ParticleSystem::OnEnable() {
  AnimatedComponent::OnEnable();
  if (playOnAwake) Play(false);
}

void ParticleSystem::OnDisable() {
  AnimatedComponent::OnDisable();
  Stop(false, ParticleStop::StopEmittingAndClear);
}

void ParticleSystem::Begin() {
  // While it still emits, playing only resumes it: delay, time and random numbers stay as they
  // were.
  const bool isNew = !emits;
  state = State::Playing;
  if (!isNew) return;
  emits = true;
  // Going back to the seed at each new start repeats the same draws; with 0 the sequence just runs
  // on.
  if (randomSeed != 0) randomState = randomSeed;
  delay = startDelay.Evaluate(0, Draw());
  due = 0;
  // Otherwise the way moved before the start would count for the emission by distance.
  lastPosition = transform().position();
  // A run without loop ends with the time at `duration`, so it has to begin again at 0. An earlier
  // time is kept.
  if (time >= duration) time = 0;
}

void ParticleSystem::Play(bool withChildren) {
  ForAll(withChildren, [](ParticleSystem& system) { system.Begin(); });
}

void ParticleSystem::Pause(bool withChildren) {
  ForAll(withChildren, [](ParticleSystem& system) {
    if (system.isPlaying()) system.state = State::Paused;
  });
}

void ParticleSystem::Stop(bool withChildren, ParticleStop behavior) {
  ForAll(withChildren, [behavior](ParticleSystem& system) {
    if (behavior == ParticleStop::StopEmittingAndClear) system.particles.clear();
    system.emits = false;
    system.time = 0;
    // Living particles need the Playing state to move on and die, even if the system was paused;
    // Simulate sets Stopped after the last one.
    system.state = system.particles.empty() ? State::Stopped : State::Playing;
  });
}

void ParticleSystem::Clear(bool withChildren) {
  ForAll(withChildren, [](ParticleSystem& system) { system.particles.clear(); });
}

bool ParticleSystem::IsAlive(bool withChildren) const {
  if (emits || !particles.empty()) return true;
  return withChildren && std::ranges::any_of(GetComponentsInChildren<ParticleSystem>(true),
                                             [](const auto& system) { return system->IsAlive(false); });
}

List<Particle> ParticleSystem::GetParticles(int most) const {
  return {particles.begin(), particles.begin() + std::clamp(most, 0, particleCount())};
}

Vector3 ParticleSystem::OwnScale() const {
  switch (scalingMode) {
    case ParticleScaling::Hierarchy: return transform().lossyScale();
    case ParticleScaling::Local: return transform().localScale();
    case ParticleScaling::Shape: break;
  }
  // Here the shape's scale is left out; Emit applies it to the starting places alone.
  return {1, 1, 1};
}

Matrix4x4 ParticleSystem::SpaceToWorld() const {
  if (simulationSpace == ParticleSpace::World) return {};
  // Custom without a transform falls through to the local space.
  const bool hasCustom = simulationSpace == ParticleSpace::Custom && customSimulationSpace;
  if (hasCustom) return customSimulationSpace->localToWorldMatrix();
  return Matrix4x4::Trs(transform().position(), transform().rotation(), OwnScale());
}

float ParticleSystem::SizeOf(const Particle& particle) const {
  const float change = sizeOverLifetime.enabled ? sizeOverLifetime.size.Evaluate(particle.age(), particle.share) : 1;
  return particle.startSize * change * std::abs(OwnScale().x);
}

bool ParticleSystem::IsMirrored() const {
  const Vector3 scale = OwnScale();
  return scale.x * scale.y < 0;
}

Color ParticleSystem::ColorOf(const Particle& particle) const {
  const Color start = particle.startColor;
  return colorOverLifetime.enabled ? start * colorOverLifetime.color.Evaluate(particle.age()) : start;
}

float ParticleSystem::Draw() {
  randomState = randomState * 1664525 + 1013904223;
  // The upper 24 bits fit a float exactly, so the largest result is 16777215 / 16777216, still
  // below 1.
  return static_cast<float>(randomState >> 8) / (1 << 24);
}

ParticleSystem::Start ParticleSystem::ChooseStart() {
  if (!shape.enabled) return {{}, {0, 1, 0}};
  // The root spreads places evenly over a disc: a draw of 0.25 gives half the radius, which
  // encloses a quarter of the area.
  const float turn = Draw() * fullTurn, along = Draw(), out = std::sqrt(Draw());
  const Vector3 around(std::cos(turn), std::sin(turn));
  Start start;
  switch (shape.shapeType) {
    case ParticleShapeType::Circle: start = {around * (shape.radius * out), around}; break;
    case ParticleShapeType::Cone: {
      const Vector3 aside(around.x, 0, around.y);
      // In radians, and growing with the distance from the axis: at 25 degrees a particle halfway
      // out leans by 12.5, one in the middle not at all.
      const float opening = shape.angle / 360 * fullTurn * out;
      const Vector3 way = aside * std::sin(opening) + Vector3(0, std::cos(opening));
      start = {aside * (shape.radius * out) + way * (shape.length * along), way};
      break;
    }
    case ParticleShapeType::Sphere: {
      // An even z gives even directions over the sphere. The cube root below does the same for the
      // volume: a draw of 0.125 gives half the radius.
      const float z = along * 2 - 1;
      const Vector3 way = around * std::sqrt(1 - z * z) + Vector3(0, 0, z);
      start = {way * (shape.radius * std::cbrt(Draw())), way};
      break;
    }
    case ParticleShapeType::Box: start = {Vector3(Draw() - 0.5f, Draw() - 0.5f, along - 0.5f), {0, 1, 0}}; break;
    case ParticleShapeType::Mesh:
      if (shape.mesh && shape.mesh->vertexCount() > 0) {
        // `along` is below 1, so the index stays below the count.
        const auto index = static_cast<size_t>(along * static_cast<float>(shape.mesh->vertexCount()));
        const Vertex& vertex = shape.mesh->Vertices()[index];
        start = {vertex.position, vertex.normal};
      }
      break;
  }
  const Quaternion turned = Quaternion::Euler(shape.rotation);
  // Scaled, turned, then shifted; the direction is only turned.
  return {shape.position + turned * (start.position * shape.scale), turned * start.direction};
}

void ParticleSystem::Emit(int count) {
  const bool isLocal = scalingMode == ParticleScaling::Local;
  // Unlike OwnScale, this takes the whole scale in the Shape mode too.
  const Vector3 shapeScale = isLocal ? transform().localScale() : transform().lossyScale();
  const Matrix4x4 toWorld = Matrix4x4::Trs(transform().position(), transform().rotation(), shapeScale);
  const Matrix4x4 fromWorld = SpaceToWorld().Inverse();
  const float cycle = duration > 0 ? time / duration : 0;
  // What exceeds maxParticles is dropped. A negative room, after the limit was lowered, emits
  // none.
  for (int i = std::min(count, maxParticles - particleCount()); i > 0; --i) {
    const Start start = ChooseStart();
    // Normalized so that the shape's scale doesn't alter the speed, then scaled like the
    // particles' own space.
    const Vector3 way = toWorld.MultiplyVector(start.direction).Normalized() * std::abs(OwnScale().x);
    Particle particle;
    particle.position = fromWorld.MultiplyPoint(toWorld.MultiplyPoint(start.position));
    particle.velocity = fromWorld.MultiplyVector(way) * startSpeed.Evaluate(cycle, Draw());
    particle.startLifetime = particle.remainingLifetime = startLifetime.Evaluate(cycle, Draw());
    particle.startSize = startSize.Evaluate(cycle, Draw());
    particle.rotation = startRotation.Evaluate(cycle, Draw());
    particle.startColor = startColor.Evaluate(Draw());
    // Drawn once and kept, so that a particle holds its place between two curves all its life.
    particle.share = Draw();
    particles.push_back(std::move(particle));
  }
  // Lets particles emitted by hand move in a stopped system. `emits` stays as it is, so no others
  // follow by themselves.
  if (state == State::Stopped && !particles.empty()) state = State::Playing;
}

void ParticleSystem::EmitParticle(const Particle& particle) {
  if (particleCount() >= maxParticles) return;
  particles.push_back(particle);
  if (state == State::Stopped) state = State::Playing;
}

void ParticleSystem::Animate() {
  if (state != State::Playing) return;
  // Above 0, or the loop below would never end. With 0.03, a frame of 0.1 seconds becomes three
  // steps of 0.03 and one of 0.01.
  const float longest = std::max(FrameTime::maximumParticleDeltaTime, 0.001f);
  float left = (useUnscaledTime ? FrameTime::unscaledDeltaTime : FrameTime::deltaTime) * simulationSpeed;
  while (left > 0 && state == State::Playing) {
    const float step = std::min(left, longest);
    left -= step;
    Simulate(step);
  }
}

void ParticleSystem::Simulate(float seconds) {
  // Before the emission, so that new particles aren't moved in the step that creates them.
  AdvanceParticles(seconds);
  if (emits) AdvanceEmission(seconds);
  if (!emits && particles.empty()) state = State::Stopped;
}

void ParticleSystem::AdvanceEmission(float seconds) {
  const Vector3 position = transform().position();
  // Also kept up to date during the delay, so that moves made then emit nothing later.
  const float moved = (position - std::exchange(lastPosition, position)).Magnitude();
  if (delay > 0) {
    delay -= seconds;
    if (delay > 0) return;
    // What is left after the delay: 0.1 of delay in a step of 0.3 leaves 0.2 seconds to emit in.
    seconds = -std::exchange(delay, 0.0f);
  }
  if (emission.enabled) due += emission.rateOverDistance.Evaluate(0, Draw()) * moved;
  const float end = time + seconds;
  // A step over the end of a cycle is split there. With a duration of 5, a step of 0.3 from 4.9
  // emits from 4.9 to 5 and then from 0 to 0.2, so bursts at the beginning go off again.
  EmitBetween(time, std::min(end, duration));
  time = end;
  if (end < duration) return;
  emits = loop && duration > 0;
  time = emits ? std::fmod(end, duration) : duration;
  if (emits) EmitBetween(0, time);
}

void ParticleSystem::EmitBetween(float from, float to) {
  if (!emission.enabled) return;
  due += emission.rateOverTime.Evaluate(from / duration, Draw()) * std::max(to - from, 0.0f);
  // The fraction waits for later steps: at 10 per second, steps of 0.016 add 0.16 each, so the
  // seventh reaches 1.12, emits one and keeps 0.12.
  int count = Floor(static_cast<double>(due));
  due -= static_cast<float>(count);
  for (const ParticleBurst& burst : emission.bursts) {
    for (int i = CountBursts(burst, from, to); i > 0; --i) {
      count += RoundHalfEven(static_cast<double>(burst.count.Evaluate(0, Draw())));
    }
  }
  Emit(count);
}

void ParticleSystem::AdvanceParticles(float seconds) {
  if (particles.empty()) return;
  // Gravity pulls down in the world, so it is brought into the particles' space, already
  // multiplied with the step's time.
  const Vector3 down = SpaceToWorld().Inverse().MultiplyVector({0, -gravity * seconds, 0});
  std::vector<Ptr<GameObject>> hits;
  for (Particle& particle : particles) {
    particle.remainingLifetime -= seconds;
    if (particle.remainingLifetime <= 0) continue;
    const float age = particle.age();
    const Vector3 before = particle.position;
    particle.velocity += down * gravityModifier.Evaluate(age, particle.share);
    Vector3 velocity = particle.velocity;
    // Added to a copy, since in particle.velocity it would pile up from step to step.
    if (velocityOverLifetime.enabled) velocity += velocityOverLifetime.Evaluate(age, particle.share);
    particle.position += velocity * seconds;
    if (collision.enabled) {
      if (const Ptr<GameObject> hit = Collide(particle, before)) hits.push_back(hit);
    }
    if (trails.enabled) Trace(particle, seconds);
  }
  // Only after the loop, which holds references into the list. This also takes those that a
  // collision has cost their last time.
  std::erase_if(particles, [](const Particle& particle) { return particle.remainingLifetime <= 0; });
  // Told last, because a component that answers by emitting or clearing would change the list
  // during the loop.
  for (const Ptr<GameObject>& hit : hits) {
    if (hit) Notify(&Component::OnParticleCollision, *hit);
  }
}

void ParticleSystem::Trace(Particle& particle, float seconds) const {
  List<Vector4>& trail = particle.trail;
  for (Vector4& place : trail) place.w += seconds;
  std::erase_if(trail, [this](const Vector4& place) { return place.w > trails.lifetime; });
  const Vector3 now = particle.position;
  const Vector4 last = trail.empty() ? Vector4() : trail.back();
  const float way = (now - Vector3(last.x, last.y, last.z)).Magnitude();
  // The first place is kept at once, later ones only after enough way, which limits the length of
  // the list.
  if (trail.empty() || way >= trails.minVertexDistance) trail.push_back({now.x, now.y, now.z, 0});
}

}  // namespace zarn

/*
 * Sets up three kinds of searchlight: one that shoots volleys and two with lasers. The plain ray
 * also gets aim lines at birth, which ShowAim and StopAim pick by the index in their parameters,
 * while SetLaserOffset shifts its laser.
 */
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/kind_families.h"
#include "app/scripts/runtime/places.h"

namespace zarn {
namespace {

// Indexes 0 to 2 are therefore valid in ChosenAim; a larger number in the action data needs a
// larger count here.
constexpr int aimCount = 3;

bool MakeSearchlightAims(ActorJs_base& script) {
  const AimRow line{.up = CollisionFilter::Solid | CollisionFilter::Platform | CollisionFilter::AirWall,
                    .layer = LayerHelper::ESortingLayer::MidEffectBack};
  for (int i = 0; i < aimCount; ++i) AddAim(*Cast<ActorJs_aiming>(&script), line);
  return true;
}

// A number that can't be read counts as 0.
Ref<ActorBattleModule_ReflectAim> ChosenAim(const ActorCall& c) {
  return c.As<ActorJs_aiming>()->parabAims.at(static_cast<size_t>(ParseInt(c.p.GetS("index")).value_or(0)));
}

}  // namespace

void AddMonstersSearchlights(ScriptKinds& k) {
  k["searchlight_D_ice"] = {.trace = {.map = 3267, .dead = 3266}};
  k["searchlight_D_ice"] += ThornVolley();
  k["searchlight_D_ice"].functions.Spawn("SummonBullets", "bullet 3509");

  k["searchlight_ray_red"] = {.trace = {.map = 3271, .born = 3270}};
  k["searchlight_ray_red"] += Lasers({.text = "HitboxWidth=0.2f;RotateUpdateInterval=0.02"});

  ScriptKind& ray = k["searchlight_ray"];
  ray = {.trace = {.map = 3269, .born = 3268}};
  ray += Lasers({.text = "HitboxWidth=0.1f;RotateUpdateInterval=0.02;FireStart=-0.05,1.65"});
  // Appended instead of assigned, so that steps already in born stay.
  ray.born.push_back(MakeSearchlightAims);
  ray.functions["SetLaserOffset"] = [](ActorCall& c) {
    const Fp2 offset{c.p.GetFp("x"), c.p.GetFp("y")};
    const auto& lasers = c.As<ActorJs_aiming>()->lasers;
    // Moves the first laser only, and does nothing when there is none.
    if (!lasers.empty()) lasers.front()->FireStartOffset = offset;
  };
  ray.functions["ShowAim"] = [](ActorCall& c) {
    const Fp2 from{c.p.GetFp("startX", 1) * c.actor->DirFp(), c.p.GetFp("startY", 1)};
    const Fp degree = c.p.GetFp("degree");
    const auto aim = ChosenAim(c);
    aim->MaxDistance = 20;
    // Facing left mirrors the angle as well as the start: a degree of 30 becomes 150, and a startX
    // of 1 becomes -1.
    aim->Start(At(c.actor, ActorBindPos::Origin) + from, c.actor->DirFp() < 0 ? Fp(180) - degree : degree, false);
  };
  ray.functions["StopAim"] = [](ActorCall& c) { ChosenAim(c)->Stop(); };
}

}  // namespace zarn

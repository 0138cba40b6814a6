#pragma once

#include <initializer_list>
#include <string>

#include "app/scripts/actors/aiming.h"
#include "app/scripts/runtime/bullets.h"
#include "app/scripts/runtime/script_kind.h"

namespace zarn {

// What several classes of actors have in common, but for a few numbers. Rows add it to their own:
//
//   k["lotus_green"] += Volley(3564, "upraywarning");
//
// Beams and aims are for classes that derive from ActorJs_aiming.

// ---- Beams: "LaserStart", "LaserStop"
struct LaserRow {
  std::string text;           // settings, where those of the actor say nothing
  int count = 1;
  Fp step = {};               // degrees from one to the next
  bool isGlobal = false;      // they don't turn round with the actor
  bool isAimed = false;       // upright to how the actor's picture is turned
  bool takesSettings = true;  // of the actor
};
Ref<ActorBattleModule_Laser> AddLaser(ActorJs_aiming& script, const LaserRow& row);
Step MakeLasers(const LaserRow& row);  // when the actor is born
ScriptKind Lasers(const LaserRow& row);

// ---- Lines that warn of a shot, and bounce off walls: "ShowAim"
struct AimRow {
  CollisionFilter up = CollisionFilter::Solid | CollisionFilter::AirWall;  // what stops them on their way up
  CollisionFilter down = up | CollisionFilter::Platform;
  int segments = 1;
  Fp length = 20;
  LayerHelper::ESortingLayer layer = LayerHelper::ESortingLayer::MidEffectFront;
};
Ref<ActorBattleModule_ReflectAim> AddAim(ActorJs_aiming& script, const AimRow& row);
ScriptKind AimLine(Fp2 from, const AimRow& row, bool staysLevel = false);  // to the right, when no angle is given

// ---- Throws that show their arc first: a warning by each name, then "ParabBullet"
struct ArcRow {
  const char* warning;
  Fp2 from;
  Fp reach, height, time;
};
ScriptKind Arcs(int bullet, std::initializer_list<ArcRow> arcs);

// ---- Bullets that come out of the ground
ScriptKind RememberPlace(Fp reach);          // "FixTargetPos" keeps where an enemy stands
Spot RememberedPlace(const ActorCall& c);    // moved by "dx"; none without an enemy near
Spot UnderEnemy(const ActorCall& c, Fp reach);
ScriptKind Volley(int bullet, const std::string& action);  // "SummonBullets" at that place
ScriptKind ThornRows();                      // "SummonBulletsFix": to both sides of the actor
ScriptKind ThornVolley();                    // the same, and "SummonBullets" to both sides of an enemy

}  // namespace zarn

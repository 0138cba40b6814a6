/*
 * Hangs lasers on an actor at birth and switches them together. MakeLasers fills the script's list
 * through AddLaser, LaserStart and LaserStop walk that list, and Renew empties it when the script
 * object is created.
 */
#include "app/battle/actor/modules/battle_module.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/kind_families.h"

namespace zarn {

void ActorJs_aiming::Renew() {
  lasers.clear();
  parabAims.clear();
  parabAim = {};
  fireStart = {};
}

Ref<ActorBattleModule_Laser> AddLaser(ActorJs_aiming& script, const LaserRow& row) {
  ParamSet settings(row.text);
  if (row.takesSettings) settings.MergeFrom(&ParamsOf(script.Actor));
  const auto laser = MakeRef<ActorBattleModule_Laser>();
  laser->HitboxIndex = script.lasers.Count();
  // The lasers already in the list give the number, so this comes before push_back: with a step of
  // 120, three lasers get 0, 120 and 240 degrees.
  laser->RotateAdd = row.step * script.lasers.Count();
  laser->UseGlobalRotate = row.isGlobal;
  laser->ParseParamSet(&settings);  // before it has an owner, whose skin would change the effects
  script.Actor->BattleModuleManager->RefModule(laser);
  script.lasers.push_back(laser);
  return laser;
}

Step MakeLasers(const LaserRow& row) {
  return [row](ActorJs_base& script) {
    const Ptr<ActorJs_aiming> self = Cast<ActorJs_aiming>(&script);
    self->lasers.clear();
    for (int i = 0; i < row.count; ++i) AddLaser(*self, row);
    return true;
  };
}

ScriptKind Lasers(const LaserRow& row) {
  ScriptKind part;
  part.born = {MakeLasers(row)};
  part.functions["LaserStart"] = [isAimed = row.isAimed](ActorCall& c) {
    for (const auto& laser : c.As<ActorJs_aiming>()->lasers) {
      // Replaces the angle from step at each start, for all lasers alike: a picture turned by 30
      // gives 120.
      if (isAimed) laser->RotateAdd = c.actor->RendererRotation() + 90;
      laser->Start();
    }
  };
  part.functions["LaserStop"] = [](ActorCall& c) {
    for (const auto& laser : c.As<ActorJs_aiming>()->lasers) laser->Stop();
  };
  return part;
}

}  // namespace zarn

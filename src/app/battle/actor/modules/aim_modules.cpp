#include "app/battle/actor/modules/aim_modules.h"

#include "app/battle/not_built.h"

namespace zarn {

ActorBattleModule_ParabAim::ActorBattleModule_ParabAim() = default;
void ActorBattleModule_ParabAim::Start(Fp2, Fp2, Fp2) { ThrowNotBuilt("ActorBattleModule_ParabAim.Start"); }
void ActorBattleModule_ParabAim::Stop() { ThrowNotBuilt("ActorBattleModule_ParabAim.Stop"); }
Ptr<BulletObj> ActorBattleModule_ParabAim::CreateBulletAndAddMotion() {
  ThrowNotBuilt("ActorBattleModule_ParabAim.CreateBulletAndAddMotion");
}

ActorBattleModule_ReflectAim::ActorBattleModule_ReflectAim() = default;
void ActorBattleModule_ReflectAim::Start(Fp2, Fp, bool) { ThrowNotBuilt("ActorBattleModule_ReflectAim.Start"); }
void ActorBattleModule_ReflectAim::Stop() { ThrowNotBuilt("ActorBattleModule_ReflectAim.Stop"); }

}  // namespace zarn

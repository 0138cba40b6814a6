#include "app/battle/actor/modules/laser_module.h"

#include "app/battle/not_built.h"

namespace zarn {

void ActorBattleModule_Laser::ParseParamSet(Ptr<ParamSet>) { ThrowNotBuilt("ActorBattleModule_Laser.ParseParamSet"); }
void ActorBattleModule_Laser::UpdateEffect() { NOT_BUILT("ActorBattleModule_Laser.UpdateEffect"); }
void ActorBattleModule_Laser::Start() { ThrowNotBuilt("ActorBattleModule_Laser.Start"); }
void ActorBattleModule_Laser::Stop() { ThrowNotBuilt("ActorBattleModule_Laser.Stop"); }
void ActorBattleModule_Laser::FireOnce(Ptr<ActorBase>, Fp2, Fp2) {
  ThrowNotBuilt("ActorBattleModule_Laser.FireOnce");
}
void ActorBattleModule_Laser::Update(Fp) { NOT_BUILT("ActorBattleModule_Laser.Update"); }
void ActorBattleModule_Laser::Release() { NOT_BUILT("ActorBattleModule_Laser.Release"); }

}  // namespace zarn

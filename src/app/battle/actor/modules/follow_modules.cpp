#include "app/battle/actor/modules/follow_modules.h"

#include "app/battle/not_built.h"

namespace zarn {

void ActorBattleModule_BulletKeepSnapToModel::StartWithCurrentStatus(Ptr<PlayerObj>) {
  ThrowNotBuilt("ActorBattleModule_BulletKeepSnapToModel.StartWithCurrentStatus");
}
void ActorBattleModule_BulletKeepSnapToModel::Update(Fp) {
  NOT_BUILT("ActorBattleModule_BulletKeepSnapToModel.Update");
}

void ActorBattleModule_CircleFollow::Init(int32_t, Fp, Fp, Fp, Fp, Fp, Fp) {
  ThrowNotBuilt("ActorBattleModule_CircleFollow.Init");
}
void ActorBattleModule_CircleFollow::Update(Fp) { NOT_BUILT("ActorBattleModule_CircleFollow.Update"); }

void ActorBattleModule_SineWaveCircleFollow::Init(int32_t, Fp, Fp, Fp, Fp) {
  ThrowNotBuilt("ActorBattleModule_SineWaveCircleFollow.Init");
}
void ActorBattleModule_SineWaveCircleFollow::Update(Fp) {
  NOT_BUILT("ActorBattleModule_SineWaveCircleFollow.Update");
}

}  // namespace zarn

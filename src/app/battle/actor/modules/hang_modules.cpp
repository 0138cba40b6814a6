#include "app/battle/actor/modules/hang_modules.h"

#include "app/battle/not_built.h"

namespace zarn {

void ActorBattleModule_HoverAtHeight::Update(Fp) { NOT_BUILT("ActorBattleModule_HoverAtHeight.Update"); }

void ActorBattleModule_RopeHingeAndDynamicMove::Update(Fp) {
  NOT_BUILT("ActorBattleModule_RopeHingeAndDynamicMove.Update");
}

void ActorBattleModule_DynamicChainToCaster::Start(Ptr<ActorBase>, const std::string&, float, float, float, float) {
  ThrowNotBuilt("ActorBattleModule_DynamicChainToCaster.Start");
}
void ActorBattleModule_DynamicChainToCaster::ReStretch() {
  ThrowNotBuilt("ActorBattleModule_DynamicChainToCaster.ReStretch");
}
void ActorBattleModule_DynamicChainToCaster::Update(Fp) {
  NOT_BUILT("ActorBattleModule_DynamicChainToCaster.Update");
}
void ActorBattleModule_DynamicChainToCaster::Release() {
  NOT_BUILT("ActorBattleModule_DynamicChainToCaster.Release");
}

}  // namespace zarn

#include "app/battle/actor/view/actor_model.h"

#include "app/battle/not_built.h"

namespace zarn {

void ActorModel::Init(Ptr<ActorBase>) { ThrowNotBuilt("ActorModel.Init"); }
void ActorModel::InitAudio() { ThrowNotBuilt("ActorModel.InitAudio"); }
void ActorModel::SetPlayerCueSheetHold() { ThrowNotBuilt("ActorModel.SetPlayerCueSheetHold"); }
void ActorModel::ReleaseAudio() { NOT_BUILT("ActorModel.ReleaseAudio"); }
void ActorModel::InitRenderer(int32_t, const std::string&) { ThrowNotBuilt("ActorModel.InitRenderer"); }
int32_t ActorModel::PlayAudio(const std::string&) { ThrowNotBuilt("ActorModel.PlayAudio"); }
int32_t ActorModel::TsPlayAudio(int32_t) { ThrowNotBuilt("ActorModel.TsPlayAudio"); }
void ActorModel::ShakeBody(float, float, float) { ThrowNotBuilt("ActorModel.ShakeBody"); }
void ActorModel::UpdateModel(DeltaTimeAndScale) { NOT_BUILT("ActorModel.UpdateModel"); }
void ActorModel::SyncPositionToOwner() { NOT_BUILT("ActorModel.SyncPositionToOwner"); }

}  // namespace zarn

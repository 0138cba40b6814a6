#include "app/battle/actor/view/actor_visual_base.h"

#include "app/battle/not_built.h"

namespace zarn {

void ActorVisualBase::ClenUp() { ThrowNotBuilt("ActorVisualBase.ClenUp"); }
bool ActorVisualBase::CastShadow() const {
  NOT_BUILT("ActorVisualBase.CastShadow");
  return {};
}
void ActorVisualBase::SetCastShadow(bool) { ThrowNotBuilt("ActorVisualBase.SetCastShadow"); }
void ActorVisualBase::Init(Ptr<ActionLogicGroup>) { ThrowNotBuilt("ActorVisualBase.Init"); }
void ActorVisualBase::SetLitType(ActorLitType) { ThrowNotBuilt("ActorVisualBase.SetLitType"); }
void ActorVisualBase::PlaySkinPersistenceEffect(const SkinReplaceInfo&) {
  ThrowNotBuilt("ActorVisualBase.PlaySkinPersistenceEffect");
}
void ActorVisualBase::StopSkinPersistenceEffect() { ThrowNotBuilt("ActorVisualBase.StopSkinPersistenceEffect"); }
void ActorVisualBase::SetSkin(int32_t, const std::string&) { ThrowNotBuilt("ActorVisualBase.SetSkin"); }
bool ActorVisualBase::SetMaterialAlphaScale(Ptr<Material>, float) {
  ThrowNotBuilt("ActorVisualBase.SetMaterialAlphaScale");
}
void ActorVisualBase::SetLitTypeKeywords(Ptr<Material>, bool, bool) {
  ThrowNotBuilt("ActorVisualBase.SetLitTypeKeywords");
}

}  // namespace zarn

#include "app/battle/actor/actor_settings.h"

#include "app/battle/not_built.h"

namespace zarn {

SkinReplaceInfo::SkinReplaceInfo(const std::string&, int32_t, bool, int32_t) { NOT_BUILT("SkinReplaceInfo"); }
SkinReplaceInfo SkinReplaceInfo::ResolveFrom(const std::string&, int32_t, Ptr<ActorBase>) {
  ThrowNotBuilt("SkinReplaceInfo.ResolveFrom");
}
std::string SkinReplaceInfo::EffectSkinReplace(const std::string&) const {
  NOT_BUILT("SkinReplaceInfo.EffectSkinReplace");
  return {};
}

Ptr<ActorSettings> ActorSettings::CopyFrom(const ActorSettings&) { ThrowNotBuilt("ActorSettings.CopyFrom"); }
void ActorSettings::InitFromHeroConfig(int32_t) { ThrowNotBuilt("ActorSettings.InitFromHeroConfig"); }
void ActorSettings::SetSkinInfo(const std::string&, Ptr<ActorBase>) { ThrowNotBuilt("ActorSettings.SetSkinInfo"); }

}  // namespace zarn

#include "app/battle/actor/resource_retainer.h"

#include "app/battle/actor/actor_resource_manager.h"
#include "app/battle/not_built.h"
#include "framework/asset/asset_manager.h"

namespace zarn {

void ResourceRetainer::ReleaseAll() {
  ReleaseAllStage();
  BevTreeMap.clear();
  LoadedCueSheet.clear();
  ActionLogicGroupMap.clear();
  EffectAssets.clear();
  PaletteAnimationMap.clear();
  for (const auto& [key, family] : PaletteTextureFamilyMap) {
    if (family) family->ReleaseAllTextureRef();
  }
  PaletteTextureFamilyMap.clear();
  Released = true;
  if (const auto assets = Moxa::Asset::AssetManagerBase::Instance()) assets->ReleaseRetainer(this);
}
void ResourceRetainer::ReleaseAllStage() { StageDict.clear(); }
bool ResourceRetainer::LoadCueSheet(const std::string&) { ThrowNotBuilt("ResourceRetainer.LoadCueSheet"); }

// Until it is there, the fallback stands in.
Task<> ResourceRetainer::PreloadAnimation(std::string name) {
  const Ref<ResourceRetainer> self(this);
  if (name.empty() || PaletteAnimationMap.Find(name)) co_return;
  PaletteAnimationMap[name] = ActorResourceManager::Instance()->FallbackClip;
  const auto assets = Moxa::Asset::AssetManagerBase::Instance();
  const Ptr<PaletteAnimation> clip = co_await assets->LoadAssetAsync<PaletteAnimation>("Actor/Animation/Role/" + name, self);
  if (clip) self->PaletteAnimationMap[name] = clip;
}

Task<Ptr<BehaviourTree>> ResourceRetainer::LoadBevTreeAsync(std::string) {
  ThrowNotBuilt("ResourceRetainer.LoadBevTreeAsync");
}
Task<> ResourceRetainer::PreLoadEffect(std::string) { ThrowNotBuilt("ResourceRetainer.PreLoadEffect"); }

}  // namespace zarn

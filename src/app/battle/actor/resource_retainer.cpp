#include "app/battle/actor/resource_retainer.h"

#include "app/battle/not_built.h"
#include "framework/asset/asset_manager.h"

namespace zarn {

void ResourceRetainer::ReleaseAll() {
  ReleaseAllStage();
  BevTreeMap.clear();
  LoadedCueSheet.clear();
  ActionLogicGroupMap.clear();
  EffectAssets.clear();
  Released = true;
  if (const auto assets = Moxa::Asset::AssetManagerBase::Instance()) assets->ReleaseRetainer(this);
}
void ResourceRetainer::ReleaseAllStage() { StageDict.clear(); }
bool ResourceRetainer::LoadCueSheet(const std::string&) { ThrowNotBuilt("ResourceRetainer.LoadCueSheet"); }
Task<> ResourceRetainer::PreloadAnimation(std::string) { ThrowNotBuilt("ResourceRetainer.PreloadAnimation"); }
Task<Ptr<BehaviourTree>> ResourceRetainer::LoadBevTreeAsync(std::string) {
  ThrowNotBuilt("ResourceRetainer.LoadBevTreeAsync");
}
Task<> ResourceRetainer::PreLoadEffect(std::string) { ThrowNotBuilt("ResourceRetainer.PreLoadEffect"); }

}  // namespace zarn

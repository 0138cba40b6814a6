#include "app/battle/actor/resource_retainer.h"

#include "app/battle/not_built.h"

namespace zarn {

void ResourceRetainer::ReleaseAll() { NOT_BUILT("ResourceRetainer.ReleaseAll"); }
void ResourceRetainer::ReleaseAllStage() { NOT_BUILT("ResourceRetainer.ReleaseAllStage"); }
bool ResourceRetainer::LoadCueSheet(const std::string&) { ThrowNotBuilt("ResourceRetainer.LoadCueSheet"); }
Task<> ResourceRetainer::PreloadAnimation(std::string) { ThrowNotBuilt("ResourceRetainer.PreloadAnimation"); }
Task<Ptr<BehaviourTree>> ResourceRetainer::LoadBevTreeAsync(std::string) {
  ThrowNotBuilt("ResourceRetainer.LoadBevTreeAsync");
}
Task<> ResourceRetainer::PreLoadEffect(std::string) { ThrowNotBuilt("ResourceRetainer.PreLoadEffect"); }

}  // namespace zarn

#include "app/battle/actor/actor_resource_manager.h"

#include "app/battle/not_built.h"

namespace zarn {

bool ActorResourceManager::TryGetActionLogicGroup(const std::string&, Ptr<ActionLogicGroup>&) {
  NOT_BUILT("ActorResourceManager.TryGetActionLogicGroup");
  return {};
}
Ref<BehaviourTree> ActorResourceManager::RentBevTree(const std::string&) {
  ThrowNotBuilt("ActorResourceManager.RentBevTree");
}
void ActorResourceManager::RecycleBevTree(Ref<BehaviourTree>, const std::string&) {
  ThrowNotBuilt("ActorResourceManager.RecycleBevTree");
}
void ActorResourceManager::CleanUpBevTreeCache(const std::string&) {
  ThrowNotBuilt("ActorResourceManager.CleanUpBevTreeCache");
}
void ActorResourceManager::CleanAllBevTreeCache() { ThrowNotBuilt("ActorResourceManager.CleanAllBevTreeCache"); }
Ref<Material> ActorResourceManager::CreateSkeldaMaterial(Ptr<Material>) {
  ThrowNotBuilt("ActorResourceManager.CreateSkeldaMaterial");
}
void ActorResourceManager::ReleaseSkeldaMaterial(Ref<Material>) {
  NOT_BUILT("ActorResourceManager.ReleaseSkeldaMaterial");
}
void ActorResourceManager::ApplyTextureScale(Ptr<Material>, const std::string&) {
  ThrowNotBuilt("ActorResourceManager.ApplyTextureScale");
}
std::string ActorResourceManager::GetReplacedEffectName(const std::string&, const std::string&) {
  NOT_BUILT("ActorResourceManager.GetReplacedEffectName");
  return {};
}
void ActorResourceManager::LoadCueSheet(const std::string&) { ThrowNotBuilt("ActorResourceManager.LoadCueSheet"); }
Ptr<GameObject> ActorResourceManager::CreateActor(bool) { ThrowNotBuilt("ActorResourceManager.CreateActor"); }
Ptr<GameObject> ActorResourceManager::CreatePreview(bool) { ThrowNotBuilt("ActorResourceManager.CreatePreview"); }
Ptr<GameObject> ActorResourceManager::CreateBulletObj(bool) { ThrowNotBuilt("ActorResourceManager.CreateBulletObj"); }
Ptr<BehitBox> ActorResourceManager::CreateStandaloneBehitBox() {
  ThrowNotBuilt("ActorResourceManager.CreateStandaloneBehitBox");
}
bool ActorResourceManager::TryGetMaterialOverride(int32_t, const std::string&, bool, Ptr<MaterialColors>&) {
  NOT_BUILT("ActorResourceManager.TryGetMaterialOverride");
  return {};
}
Ptr<MaterialColors> ActorResourceManager::GetMaterialOverride(int32_t, const std::string&) {
  NOT_BUILT("ActorResourceManager.GetMaterialOverride");
  return {};
}
Ptr<AvatarSkinColors::General> ActorResourceManager::GetAvatarSkinColor(int32_t) {
  NOT_BUILT("ActorResourceManager.GetAvatarSkinColor");
  return {};
}
void ActorResourceManager::SetRetainer(Ref<ResourceRetainer>) { ThrowNotBuilt("ActorResourceManager.SetRetainer"); }
void ActorResourceManager::ClearPerStage() { NOT_BUILT("ActorResourceManager.ClearPerStage"); }
void ActorResourceManager::Awake() { ThrowNotBuilt("ActorResourceManager.Awake"); }
void ActorResourceManager::OnDestroy() { NOT_BUILT("ActorResourceManager.OnDestroy"); }

}  // namespace zarn

/*
 * Loads and holds the assets of an actor and lets go of them again. The loaders are coroutines
 * that hold a Ref to the retainer while they wait, so ReleaseAll can run in between; most look at
 * Released when they resume and then release what arrived late. The maps also serve as a record of
 * what was asked for, so that a name already noted is not loaded again. Stages are released apart,
 * by ReleaseAllStage.
 */
#include "app/battle/actor/resource_retainer.h"

#include "app/audio/sonavox_audio_manager.h"
#include "app/battle/action/action_logic_group.h"
#include "app/battle/actor/actor_resource_manager.h"
#include "app/battle/core/battle_define.h"
#include "app/battle/player/ai_change_ai.h"
#include "app/vfx/vfx_manager.h"
#include "engine/graph/behaviour_tree.h"
#include "framework/asset/asset_manager.h"

namespace zarn {

using Moxa::Asset::AssetHelper;

SerializedBevTree::SerializedBevTree(Ptr<BehaviourTree> tree) : OriginalTree(tree) {
  // References is filled along with the text, and CreateNew needs both to build the tree again.
  if (tree) JsonData = tree->Serialize(References);
}

// Builds a new tree at each call and gives it the name of the original. The result is empty if
// there was no tree to serialize.
Ref<BehaviourTree> SerializedBevTree::CreateNew() const {
  if (JsonData.empty() || !OriginalTree) return {};
  const Ref<BehaviourTree> tree(Cast<BehaviourTree>(Treelet::Graph::Deserialize(JsonData, References)));
  tree->SetName(OriginalTree->name());
  return tree;
}

// The trees and the stages are for others to release, and cue sheets stay loaded.
void ResourceRetainer::ReleaseAll() {
  // The flag is set before anything is released, so a second call does nothing and a loader that
  // resumes later sees it.
  if (std::exchange(Released, true)) return;
  for (const auto& [name, group] : ActionLogicGroupMap) {
    if (!group) continue;
    group->ClearCache();
    for (Moxa::Asset::SkeletonDataAssetRef& skeleton : group->SkeletonDataAssetRefList) skeleton.ReleaseRef();
  }
  PaletteAnimationMap.clear();
  ActionLogicGroupMap.clear();
  for (const auto& [key, family] : PaletteTextureFamilyMap) {
    // The texture references are given up through the families, so this has to come before the map
    // is cleared.
    if (family) family->ReleaseAllTextureRef();
  }
  PaletteTextureFamilyMap.clear();
  EffectAssets.clear();
  RibbonConfigs.clear();
  LoadedCueSheet.clear();
  AssetHelper::ReleaseRetainer(this);
}

void ResourceRetainer::ReleaseAllStage() {
  for (const auto& [name, objects] : StageDict) {
    AssetHelper::ReleaseAsset(objects.first, this);
    AssetHelper::ReleaseAsset(objects.second, this);
  }
  // Cleared so that a second call does not release the same assets again.
  StageDict.clear();
}

bool ResourceRetainer::LoadCueSheet(const std::string& name) {
  const auto audio = Moxa::Sonavox::SonavoxAudioManager::Instance();
  // Without audio the name is not noted, so a later call can still load it. True comes back only
  // for the call that starts the load.
  if (!audio || !LoadedCueSheet.insert(name).second) return false;
  audio->LoadCueSheet(name);
  return true;
}

// Until it is there, the fallback stands in.
Task<> ResourceRetainer::PreloadAnimation(std::string name) {
  const Ref<ResourceRetainer> self(this);
  if (name.empty() || PaletteAnimationMap.Find(name)) co_return;
  // The entry also marks the name as taken, so a second call returns at once. If the load fails,
  // the fallback stays.
  PaletteAnimationMap[name] = ActorResourceManager::Instance()->FallbackClip;
  const auto assets = Moxa::Asset::AssetManagerBase::Instance();
  const Ptr<PaletteAnimation> clip =
      co_await assets->LoadAssetAsync<PaletteAnimation>(BattleDefine::PaletteAnimPath + name, self);
  // Released may have changed during the wait, and a map that was cleared must not be filled
  // again.
  if (clip && !self->Released) self->PaletteAnimationMap[name] = clip;
  if (self->Released) AssetHelper::ReleaseRetainer(self);  // nobody else would let go of it
}

// Trees that change to each other are loaded once, since each is known before its nodes are looked at.
Task<Ptr<BehaviourTree>> ResourceRetainer::LoadBevTreeAsync(std::string aiName) {
  const Ref<ResourceRetainer> self(this);
  if (aiName.empty()) co_return nullptr;
  // An entry can hold a null tree, since a failed load is noted as well and is not tried again.
  if (const SerializedBevTree* known = BevTreeMap.Find(aiName)) co_return known->OriginalTree;
  const auto assets = Moxa::Asset::AssetManagerBase::Instance();
  const Ptr<BehaviourTree> tree =
      co_await assets->LoadAssetAsync<BehaviourTree>(ActorResourceManager::GetAIAssetRefPath(aiName), self);
  if (self->Released) {
    AssetHelper::ReleaseRetainer(self);
    co_return nullptr;
  }
  self->BevTreeMap[aiName] = SerializedBevTree(tree);
  if (!tree) co_return nullptr;
  // The loop waits inside its body, so it runs over a local list of Refs and not over the member
  // of the tree.
  const List<Ref<Treelet::Node>> nodes = tree->nodes;
  for (const Ref<Treelet::Node>& node : nodes) {
    const Ptr<GamePlay::AINodes::AIChangeAI> change = Cast<GamePlay::AINodes::AIChangeAI>(node);
    const std::string next = change ? change->newAIName.Get() : "";
    // An empty name and "0" both lead to no further tree.
    if (!next.empty() && next != "0") co_await self->LoadBevTreeAsync(next);
  }
  co_return tree;
}

Task<> ResourceRetainer::PreloadSkeldaConfigs(Ptr<SkeletonData> skeleton) {
  const Ref<ResourceRetainer> self(this);
  // The empty entry is made before the wait and marks the skeleton as taken. After a failed load
  // its config stays null.
  if (!skeleton || !RibbonConfigs.try_emplace(skeleton->name()).second) co_return;
  // Name and path are taken before the wait, so the skeleton is not needed after it.
  const std::string name = skeleton->name(), path = ActorResourceManager::GetSkeldaRibbonPath(skeleton);
  const auto assets = Moxa::Asset::AssetManagerBase::Instance();
  const Ptr<SkeletonRibbonConfig> config =
      co_await assets->LoadAssetAsync<SkeletonRibbonConfig>(path, self, nullptr, Moxa::Asset::AssetLogType::None);
  if (self->Released) AssetHelper::ReleaseRetainer(self);
  else self->RibbonConfigs[name] = config;
}

Task<> ResourceRetainer::PreLoadEffect(std::string name) {
  const Ref<ResourceRetainer> self(this);
  const auto effects = Moxa::VFX::VFXManager::Instance();
  if (!effects) co_return;
  co_await effects->PreloadEffectAsync(name, self->EffectAssets, self);
  // The preload was given EffectAssets to fill, so the lookup has to follow it. An effect that is
  // missing or null is not added to the group.
  const Ptr<GameObject>* loaded = self->EffectAssets.Find(name);
  if (loaded != nullptr && *loaded) effects->AppendGroup({{name, *loaded}});
}

}  // namespace zarn

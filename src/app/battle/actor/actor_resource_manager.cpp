#include "app/battle/actor/actor_resource_manager.h"

#include "app/battle/action/action_logic_group.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/not_built.h"
#include "engine/core/text.h"
#include "engine/graph/behaviour_tree.h"
#include "engine/gfx/material.h"
#include "framework/asset/asset_manager.h"
#include "framework/native/criteria.h"

namespace zarn {
namespace {

// Without a template, an actor that nobody sees.
Ptr<GameObject> MakeView(Ptr<GameObject> original, const char* name) {
  const Ptr<GameObject> object = original ? NamedObject::Instantiate(original) : GameObject::Create(name);
  const Ptr<ActorModel> model = object->GetOrAddComponent<ActorModel>();
  if (!model->VisualTransform) {
    model->VisualTransform = &GameObject::Create("Visual", &object->transform())->transform();
  }
  return object;
}

}  // namespace

// A missing one is remembered too.
bool ActorResourceManager::TryGetActionLogicGroup(const std::string& fileName, Ptr<ActionLogicGroup>& group) {
  const Ref<ResourceRetainer> retainer = Instance()->Retainer;
  if (Ptr<ActionLogicGroup>* known = retainer->ActionLogicGroupMap.Find(fileName)) {
    group = *known;
    return static_cast<bool>(group);
  }
  const auto assets = Moxa::Asset::AssetManagerBase::Instance();
  if (!assets || fileName.empty()) return false;
  group = assets->LoadAsset<ActionLogicGroup>("Actor/LogicData/" + fileName, retainer);
  retainer->ActionLogicGroupMap.try_emplace(fileName, group);
  return static_cast<bool>(group);
}

bool ActorResourceManager::TryGetAnimation(const std::string& name, Ptr<PaletteAnimation>& animation) {
  animation = nullptr;
  if (name.empty()) return false;
  const auto [place, isNew] = Retainer->PaletteAnimationMap.try_emplace(name);
  if (isNew) place->second = Moxa::Asset::AssetHelper::LoadAsset<PaletteAnimation>("Actor/Animation/Role/" + name, Retainer);
  animation = place->second;
  return static_cast<bool>(animation);
}

Ptr<PaletteAnimation> ActorResourceManager::GetAnimation(const std::string& name) {
  Ptr<PaletteAnimation> animation;
  return TryGetAnimation(name, animation) ? animation : FallbackClip;
}

Ptr<PaletteTextureFamily> ActorResourceManager::LoadTextureFamily(const std::string& roleName, const std::string& familyName) {
  if (roleName.empty()) return nullptr;
  const auto [place, isNew] = Retainer->PaletteTextureFamilyMap.try_emplace({roleName, familyName});
  if (isNew) {
    place->second = Moxa::Asset::AssetHelper::LoadAsset<PaletteTextureFamily>(
        "Actor/TextureFamily/" + roleName + "_" + familyName, Retainer, nullptr, Moxa::Asset::AssetLogType::None);
  }
  return place->second;
}

// Each monster has a tree of its own, since trees remember where they are.
Ref<BehaviourTree> ActorResourceManager::RentBevTree(const std::string& aiName) {
  List<Ref<BehaviourTree>>* idle = _sharedBevTrees.Find(ToLower(aiName));
  if (idle && !idle->empty()) {
    const Ref<BehaviourTree> tree = idle->back();
    idle->pop_back();
    return tree;
  }
  const auto assets = Moxa::Asset::AssetManagerBase::Instance();
  if (!assets || aiName.empty()) return {};
  const Ptr<BehaviourTree> original = assets->LoadAsset<BehaviourTree>(GetAIAssetRefPath(aiName), Retainer);
  return original ? original->CloneAs<BehaviourTree>() : Ref<BehaviourTree>();
}

void ActorResourceManager::RecycleBevTree(Ref<BehaviourTree> tree, const std::string& aiName) {
  if (!tree) return;
  List<Ref<BehaviourTree>>& idle = _sharedBevTrees.try_emplace(ToLower(aiName)).first->second;
  if (!idle.Contains(tree)) idle.push_back(tree);
}

void ActorResourceManager::CleanUpBevTreeCache(const std::string& aiName) {
  if (List<Ref<BehaviourTree>>* idle = _sharedBevTrees.Find(ToLower(aiName))) idle->clear();
}

void ActorResourceManager::CleanAllBevTreeCache() { _sharedBevTrees.clear(); }

Ref<Material> ActorResourceManager::CreateSkeldaMaterial(Ptr<Material>) {
  ThrowNotBuilt("ActorResourceManager.CreateSkeldaMaterial");
}
void ActorResourceManager::ReleaseSkeldaMaterial(Ref<Material>) {
  NOT_BUILT("ActorResourceManager.ReleaseSkeldaMaterial");
}
// Some roles are drawn larger than their pictures.
void ActorResourceManager::ApplyTextureScale(Ptr<Material> material, const std::string& roleName) {
  const TexScaleFactor* factor = _scaleFactorMap.Find(roleName);
  const TexScaleFactor scale = factor ? *factor : TexScaleFactor();
  material->SetFloat("_TexScale", Moxa::Criteria::UseMobileUI ? scale.mobile : scale.pc);
}
// "role/fox/slash" becomes "role/fox/autumn/slash" for a skin whose effects lie in "/autumn".
std::string ActorResourceManager::GetReplacedEffectName(const std::string& effectName, const std::string& subPath) {
  const size_t slash = effectName.rfind('/');
  return slash == effectName.npos ? effectName : effectName.substr(0, slash) + subPath + effectName.substr(slash);
}
void ActorResourceManager::LoadCueSheet(const std::string&) { ThrowNotBuilt("ActorResourceManager.LoadCueSheet"); }
Ptr<GameObject> ActorResourceManager::CreateActor(bool isSkelda) {
  return MakeView(isSkelda ? actorSkeldaTemplate : actorTemplate, "Actor");
}
Ptr<GameObject> ActorResourceManager::CreatePreview(bool isSkelda) {
  return MakeView(isSkelda ? previewSkeldaTemplate : previewTemplate, "Preview");
}
Ptr<GameObject> ActorResourceManager::CreateBulletObj(bool isSkelda) {
  return MakeView(isSkelda ? bulletSkeldaTemplate : bulletTemplate, "Bullet");
}
Ptr<BehitBox> ActorResourceManager::CreateStandaloneBehitBox() {
  const Ptr<GameObject> object = standaloneBehitBoxTemplate ? NamedObject::Instantiate(standaloneBehitBoxTemplate)
                                                            : GameObject::Create("BehitBox");
  object->GetOrAddComponent<BoxCollider2D>()->isTrigger = true;
  return object->GetOrAddComponent<BehitBox>();
}
bool ActorResourceManager::TryGetMaterialOverride(int32_t, const std::string&, bool, Ptr<MaterialColors>&) {
  if (Instance()->_materialOverride) NOT_BUILT("ActorResourceManager.TryGetMaterialOverride");
  return false;
}
Ptr<MaterialColors> ActorResourceManager::GetMaterialOverride(int32_t actorId, const std::string& skin) {
  Ptr<MaterialColors> colors;
  TryGetMaterialOverride(actorId, skin, false, colors);
  return colors;
}
Ptr<AvatarSkinColors::General> ActorResourceManager::GetAvatarSkinColor(int32_t) {
  NOT_BUILT("ActorResourceManager.GetAvatarSkinColor");
  return {};
}
void ActorResourceManager::SetRetainer(Ref<ResourceRetainer> retainer) {
  if (retainer) Retainer = retainer;
}
void ActorResourceManager::ClearPerStage() { NOT_BUILT("ActorResourceManager.ClearPerStage"); }
void ActorResourceManager::Awake() {}
void ActorResourceManager::OnDestroy() {
  Retainer->ReleaseAll();
  ShortTermSingleton::OnDestroy();
}

}  // namespace zarn

/*
 * Loads, caches and hands out what actors are built from. Named assets lie in maps of the current
 * retainer, which are searched before the asset system is asked, while idle behaviour trees and
 * used materials wait in lists of this object until someone borrows them again. The static loaders
 * reach the same retainer through Instance(), so the singleton has to exist before they are
 * called. Changing the retainer empties both kinds of store and then prepares one idle tree for
 * each tree name the new one brings.
 */
#include "app/battle/actor/actor_resource_manager.h"

#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/actor/view/actor_effect_context.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/core/battle_define.h"
#include "engine/core/format.h"
#include "engine/core/json.h"
#include "engine/core/text.h"
#include "engine/gfx/material.h"
#include "engine/graph/behaviour_tree.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"

namespace zarn {
namespace {

using Moxa::Asset::AssetHelper;
using Moxa::Asset::AssetLogType;
using Moxa::Debug::LogTool;

constexpr const char *scaleProperty = "_TexScale", *defaultScaleName = "_default";

// Without a template, an actor that nobody sees.
Ptr<GameObject> MakeView(Ptr<GameObject> original, const char* name) {
  const Ptr<GameObject> object = original ? NamedObject::Instantiate(original) : GameObject::Create(name);
  // Added only where the template lacks it, so a copied template and a bare object both leave with
  // a model, a visual transform and an effect context.
  const Ptr<ActorModel> model = object->GetOrAddComponent<ActorModel>();
  if (!model->VisualTransform) {
    model->VisualTransform = &GameObject::Create("Visual", &object->transform())->transform();
  }
  // Has to follow the step above: the new object is hung under VisualTransform, which a bare
  // object gets only there.
  if (!object->GetComponentInChildren<ActorEffectContext>(true)) {
    GameObject::Create("Effects", model->VisualTransform)->AddComponent<ActorEffectContext>();
  }
  return object;
}

}  // namespace

// ---- Assets. What is missing is remembered, except for action groups.

bool ActorResourceManager::TryGetActionLogicGroup(const std::string& fileName, Ptr<ActionLogicGroup>& group) {
  group = nullptr;
  if (fileName.empty()) return false;
  const Ref<ResourceRetainer> retainer = Instance()->Retainer;
  Ptr<ActionLogicGroup>* known = retainer->ActionLogicGroupMap.Find(fileName);
  // Both the entry and its pointer are tested, so a null entry leads to a new load and not to
  // success without a group.
  if (known && *known) {
    group = *known;
    return true;
  }
  group = AssetHelper::LoadAsset<ActionLogicGroup>("Actor/LogicData/" + fileName, retainer);
  if (group) retainer->ActionLogicGroupMap[fileName] = group;
  return static_cast<bool>(group);
}

bool ActorResourceManager::TryGetAnimation(const std::string& name, Ptr<PaletteAnimation>& animation) {
  animation = nullptr;
  if (name.empty()) return false;
  // try_emplace puts a null entry in place before the load. If the load fails, the null stays, and
  // the next call finds isNew false and returns false without asking the asset system again.
  const auto [place, isNew] = Retainer->PaletteAnimationMap.try_emplace(name);
  if (isNew) place->second = AssetHelper::LoadAsset<PaletteAnimation>(BattleDefine::PaletteAnimPath + name, Retainer);
  animation = place->second;
  return static_cast<bool>(animation);
}

// The result can still be null when no FallbackClip is set, so callers have to test it.
Ptr<PaletteAnimation> ActorResourceManager::GetAnimation(const std::string& name) {
  Ptr<PaletteAnimation> animation;
  return TryGetAnimation(name, animation) ? animation : FallbackClip;
}

// Of the first action that is drawn with a material
std::string ActorResourceManager::GetAnimationRoleName(Ptr<ActionLogicGroup> group) {
  for (const Ref<GameActionLogic>& action : group->Actions()) {
    // Disabled actions are passed over before their clip is loaded. A missing clip arrives here as
    // FallbackClip, whose role name is taken if it has a material.
    const Ptr<PaletteAnimation> clip = action->Enable ? GetAnimation(action->Animate) : nullptr;
    if (clip && clip->Context.material) return clip->Context.AnimationRoleName;
  }
  return {};
}

std::string ActorResourceManager::GetAnimationRoleName(const std::string& logicName) {
  Ptr<ActionLogicGroup> group;
  return TryGetActionLogicGroup(logicName, group) ? GetAnimationRoleName(group) : std::string();
}

Ptr<NamedObject> ActorResourceManager::LoadAsset(const Type* type, const std::string& path,
                                                 Moxa::Asset::AssetLogType logType) {
  const auto assets = Moxa::Asset::AssetManagerBase::Instance();
  return assets ? assets->LoadAsset(type, path, Retainer, nullptr, logType) : nullptr;
}

Ptr<PaletteTextureFamily> ActorResourceManager::LoadTextureFamily(const std::string& roleName, const std::string& familyName,
                                                                  Ptr<ResourceRetainer>, bool) {
  if (roleName.empty()) return nullptr;
  const Ref<ResourceRetainer> retainer = Instance()->Retainer;
  // The key is the pair of both names, so families of different roles stay apart. Role "fox" with
  // family "Extra" loads "Actor/TextureFamily/fox_Extra". A family that does not exist is an
  // expected case, since the warm-up below tries several, hence the silent load.
  const auto [place, isNew] = retainer->PaletteTextureFamilyMap.try_emplace({roleName, familyName});
  if (isNew) {
    place->second = AssetHelper::LoadAsset<PaletteTextureFamily>("Actor/TextureFamily/" + roleName + "_" + familyName,
                                                                 retainer, nullptr, AssetLogType::None);
  }
  return place->second;
}

// The range is looked up in the Extra family alone and then used for the others, so without Extra
// nothing is warmed up. For role "fox" and skin "autumn" the families are fox_Extra, fox_autumn
// and fox_Extra2_autumn, with fox_Extra2 in place of the last if that is missing.
void ActorResourceManager::WarmupPaletteTextureGroup(const std::string& logicName, const std::string& groupName,
                                                     Ptr<ResourceRetainer>, const std::string& skin) {
  const std::string roleName = Instance()->GetAnimationRoleName(logicName);
  const Ptr<PaletteTextureFamily> extra = LoadTextureFamily(roleName, "Extra");
  if (!extra) return;
  const PaletteTextureFamily::GroupRange range = extra->FindGroup(groupName);
  const Ptr<PaletteTextureFamily> ofSkin = LoadTextureFamily(roleName, "Extra2_" + skin);
  for (const auto& family :
       {extra, LoadTextureFamily(roleName, skin), ofSkin ? ofSkin : LoadTextureFamily(roleName, "Extra2")}) {
    if (family) family->WarmUpTextureGroup(range);
  }
}

// "role/fox/slash" becomes "role/fox/autumn/slash" for a skin whose effects lie in "/autumn".
std::string ActorResourceManager::GetReplacedEffectName(const std::string& effectName, const std::string& subPath) {
  // No separator is added here, so subPath must begin with its own slash, which the
  // SkinReplaceInfo constructor sees to. A name without any slash comes back unchanged.
  const size_t slash = effectName.rfind('/');
  return slash == effectName.npos ? effectName : effectName.substr(0, slash) + subPath + effectName.substr(slash);
}

void ActorResourceManager::LoadCueSheet(const std::string& name) { Retainer->LoadCueSheet(name); }

const OrderedMap<std::string, Ptr<PaletteAnimation>>& ActorResourceManager::PaletteAniamtionMap() const {
  return Retainer->PaletteAnimationMap;
}

const OrderedMap<std::string, Ptr<ActionLogicGroup>>& ActorResourceManager::ActionLogicGroupMap() const {
  return Retainer->ActionLogicGroupMap;
}

// ---- Behaviour trees

const SerializedBevTree& ActorResourceManager::LoadBevTree(const std::string& aiName) {
  const auto [place, isNew] = Retainer->BevTreeMap.try_emplace(aiName);
  if (isNew) place->second = SerializedBevTree(AssetHelper::LoadAsset<BehaviourTree>(GetAIAssetRefPath(aiName), Retainer));
  return place->second;
}

// Takes the tree that has been idle longest and removes it from the list, so no two actors hold
// the same one. With none idle, a new tree is made from the serialized one, which stays in the
// retainer for the next request.
Ref<BehaviourTree> ActorResourceManager::RentBevTree(const std::string& aiName) {
  List<Ref<BehaviourTree>>* idle = _sharedBevTrees.Find(ToLower(aiName));
  if (idle == nullptr || idle->empty()) return LoadBevTree(aiName).CreateNew();
  const Ref<BehaviourTree> tree = idle->front();
  idle->RemoveAt(0);
  return tree;
}

// The tree is detached before it is listed, so the next actor does not get it still tied to the
// last. The name must be the one it was rented under, or it will be handed out as a different AI.
void ActorResourceManager::RecycleBevTree(Ref<BehaviourTree> tree, const std::string& aiName) {
  if (!tree) return;
  tree->Detach();
  _sharedBevTrees[ToLower(aiName)].push_back(tree);
}

// Both stores have to go together: with idle trees left over, RentBevTree would keep giving out
// copies of the old asset. Trees still on loan are not touched and join a new idle list when they
// are recycled.
void ActorResourceManager::CleanUpBevTreeCache(const std::string& aiName) {
  Retainer->BevTreeMap.erase(aiName);
  _sharedBevTrees.erase(ToLower(aiName));
}

void ActorResourceManager::CleanAllBevTreeCache() {
  Retainer->BevTreeMap.clear();
  _sharedBevTrees.clear();
}

// ---- Views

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
  const Ptr<GameObject> object =
      standaloneBehitBoxTemplate ? NamedObject::Instantiate(standaloneBehitBoxTemplate) : GameObject::Create("BehitBox");
  object->GetOrAddComponent<BoxCollider2D>()->isTrigger = true;
  return object->GetOrAddComponent<BehitBox>();
}

bool ActorResourceManager::TryLoadRibbonConfig(Ptr<SkeletonData> skeleton, Ptr<SkeletonRibbonConfig>& config) {
  config = nullptr;
  if (!skeleton) return false;
  // Skeletons with the same name share one entry. One without ribbons leaves a null there, so it
  // costs a single quiet load.
  const auto [place, isNew] = Retainer->RibbonConfigs.try_emplace(skeleton->name());
  if (isNew) {
    place->second =
        AssetHelper::LoadAsset<SkeletonRibbonConfig>(GetSkeldaRibbonPath(skeleton), Retainer, nullptr, AssetLogType::None);
  }
  config = place->second;
  return static_cast<bool>(config);
}

// "Fox_SkeletonData" has its ribbons in "Actor/Skelda/Fox/Fox".
std::string ActorResourceManager::GetSkeldaRibbonPath(Ptr<SkeletonData> skeleton) {
  static constexpr std::string_view ending = "_skeletondata";
  std::string name = skeleton->name();
  // The search runs on a lower-case copy and the erasing on the original, so any spelling is found
  // and the rest keeps its case. For "Fox_SkeletonData" the match is at 3 and 13 characters go,
  // leaving "Fox". Each pass shortens the name, so the loop ends.
  for (size_t at; (at = ToLower(name).find(ending)) != name.npos;) name.erase(at, ending.size());
  return "Actor/Skelda/" + name + "/" + name;
}

// The source must not be null. A used material first gets the source's shader, then its
// properties, which replace those of the previous user; a new one is a copy already.
Ref<Material> ActorResourceManager::CreateSkeldaMaterial(Ptr<Material> source) {
  Ref<Material> material;
  if (_sharedMaterials.empty()) {
    material = MakeRef<Material>(*source);
  } else {
    material = _sharedMaterials.front();
    _sharedMaterials.RemoveAt(0);
    if (material->shader != source->shader) {
      const auto nameOf = [](const Ref<Shader>& shader) { return shader ? shader->name() : std::string(); };
      LogTool::LogWarning("GamePlay",
                          Format("Material's shader miss match. {0} {1}", nameOf(material->shader), nameOf(source->shader)));
      material->shader = source->shader;
    }
    material->CopyPropertiesFrom(*source);
  }
  // Comes last, because copying from the source could overwrite the value.
  material->SetFloat(scaleProperty, 0.5f);
  return material;
}

// The material must not be null or still in use, since CreateSkeldaMaterial will read its shader
// and overwrite its properties for another caller.
void ActorResourceManager::ReleaseSkeldaMaterial(Ref<Material> material) { _sharedMaterials.push_back(material); }

// Some roles are drawn larger than their pictures.
void ActorResourceManager::ApplyTextureScale(Ptr<Material> material, const std::string& roleName) {
  if (!material) return;
  // A role without an entry of its own gets the default, which stays 1 unless the table has a
  // "_default" entry.
  const TexScaleFactor* own = _scaleFactorMap.Find(roleName);
  material->SetFloat(scaleProperty, (own ? *own : _defaultScale).mobile);
}

bool ActorResourceManager::TryGetMaterialOverride(int32_t actorId, const std::string& skin, bool,
                                                  Ptr<MaterialColors>& colors) {
  const Ptr<ActorMaterialOverride> overrides = Instance()->_materialOverride;
  // Without an override table, colors keeps whatever the caller had put in it, so it counts only
  // when the result is true.
  return overrides && overrides->TryGetOverride(actorId, skin, colors);
}

Ptr<MaterialColors> ActorResourceManager::GetMaterialOverride(int32_t actorId, const std::string& skin) {
  Ptr<MaterialColors> colors;
  return TryGetMaterialOverride(actorId, skin, false, colors) ? colors : nullptr;
}

Ptr<AvatarSkinColors::General> ActorResourceManager::GetAvatarSkinColor(int32_t id) {
  // Made once, on the first call, and shared by every id that is not found, so callers must not
  // change the colour they receive.
  static const Ref<AvatarSkinColors::General> black = [] {
    auto general = MakeRef<AvatarSkinColors::General>();
    general->color = {0, 0, 0, 1};
    return general;
  }();
  const Ptr<AvatarSkinColors> colors = Instance()->_avatarSkinColors;
  Ptr<AvatarSkinColors::General> found;
  return colors && colors->TryGetOverride(id, found) ? found : Ptr<AvatarSkinColors::General>(black);
}

// ---- What holds the assets

void ActorResourceManager::SetRetainer(Ref<ResourceRetainer> retainer) {
  // Tested before anything is released, so a refused retainer leaves the present one and its
  // caches as they were.
  if (retainer && retainer->Released) {
    throw InvalidOperationError("the ResourceRetainer you are trying to set is already released");
  }
  // Setting the same retainer again must stop here, or ReleaseAll would release the very assets
  // that are to be kept.
  if (retainer == Retainer) return;
  // ReleaseAll works on the Retainer member, so it has to run before the new one is assigned. A
  // null argument becomes an empty retainer, because the other methods use the member without
  // testing it.
  ReleaseAll();
  Retainer = retainer ? retainer : MakeRef<ResourceRetainer>();
  for (const auto& [name, tree] : Retainer->BevTreeMap) {
    // The idle lists have just been emptied, so this test matters for names that differ only in
    // case: "Fox" and "fox" share a list and get one tree between them.
    if (_sharedBevTrees.Find(ToLower(name)) == nullptr) RecycleBevTree(tree.CreateNew(), name);
  }
}

void ActorResourceManager::ReleaseAll() {
  Retainer->ReleaseAll();
  Retainer->ReleaseAllStage();
  CleanAllBevTreeCache();
  _sharedMaterials.clear();
}

void ActorResourceManager::ClearPerStage() { Retainer->ReleaseAllStage(); }

void ActorResourceManager::Awake() {
  // The table is optional. Without it the role map stays empty and all factors remain 1.
  const std::string table = AssetHelper::GetBytes("Actor/ActorPlatformScale", AssetLogType::None).bytes.value_or("");
  if (table.empty()) return;
  for (const auto& [role, factors] : Json::Parse(table).Members()) {
    _scaleFactorMap[role] = {static_cast<float>(factors["pc"].ToDouble()), static_cast<float>(factors["mobile"].ToDouble())};
  }
  if (const TexScaleFactor* common = _scaleFactorMap.Find(defaultScaleName)) _defaultScale = *common;
}

void ActorResourceManager::OnDestroy() {
  ReleaseAll();
  ShortTermSingleton::OnDestroy();
}

}  // namespace zarn

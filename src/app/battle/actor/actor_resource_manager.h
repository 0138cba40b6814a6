#pragma once

#include <string>

#include "app/battle/actor/resource_retainer.h"
#include "app/battle/actor/view/material_override.h"
#include "engine/core/list.h"
#include "framework/core/singleton_behaviour.h"

namespace zarn {

// Loads and makes what actors consist of: action groups, views, behaviour trees, colours.
class ActorResourceManager : public Moxa::ShortTermSingleton<ActorResourceManager> {
 public:
  struct TexScaleFactor {
    float pc = 1, mobile = 1;
  };

  bool EnableSyncLoadWarning = false;
  // Templates of views, each for frames and for skeletons
  Ptr<GameObject> actorTemplate, actorSkeldaTemplate, previewTemplate, previewSkeldaTemplate;
  Ptr<GameObject> bulletTemplate, bulletSkeldaTemplate;
  Ptr<GameObject> standaloneBehitBoxTemplate;
  Ptr<ActorMaterialOverride> _materialOverride;
  Ptr<AvatarSkinColors> _avatarSkinColors;
  Ptr<PaletteAnimation> FallbackClip;  // in the place of missing ones
  UNSAVED Ref<ResourceRetainer> Retainer = MakeRef<ResourceRetainer>();

  // ---- Assets
  // Held by the retainer, as all that follow.
  Ptr<NamedObject> LoadAsset(const Type* type, const std::string& path,
                             Moxa::Asset::AssetLogType logType = Moxa::Asset::AssetLogType::Warning);
  static bool TryGetActionLogicGroup(const std::string& fileName, Ptr<ActionLogicGroup>& group);
  bool TryGetAnimation(const std::string& name, Ptr<PaletteAnimation>& animation);
  Ptr<PaletteAnimation> GetAnimation(const std::string& name);
  std::string GetAnimationRoleName(Ptr<ActionLogicGroup> group);
  HIDDEN std::string GetAnimationRoleName(const std::string& logicName);
  // Always for the present retainer, and silently, whatever is asked for.
  static Ptr<PaletteTextureFamily> LoadTextureFamily(const std::string& roleName, const std::string& familyName,
                                                     Ptr<ResourceRetainer> retainer = {}, bool log = false);
  static void WarmupPaletteTextureGroup(const std::string& logicName, const std::string& groupName,
                                        Ptr<ResourceRetainer> retainer, const std::string& skin);
  static std::string GetReplacedEffectName(const std::string& effectName, const std::string& subPath);
  static bool CheckEffectPreload(const std::string&) { return true; }
  void CheckAudio(const std::string&) {}
  void LoadCueSheet(const std::string& name);
  PROPERTY const OrderedMap<std::string, Ptr<PaletteAnimation>>& PaletteAniamtionMap() const;
  PROPERTY const OrderedMap<std::string, Ptr<ActionLogicGroup>>& ActionLogicGroupMap() const;

  // ---- Behaviour trees. Each actor borrows one, since trees remember where they are.
  HIDDEN const SerializedBevTree& LoadBevTree(const std::string& aiName);
  Ref<BehaviourTree> RentBevTree(const std::string& aiName);
  void RecycleBevTree(Ref<BehaviourTree> tree, const std::string& aiName);
  void CleanUpBevTreeCache(const std::string& aiName);
  void CleanAllBevTreeCache();
  static std::string GetAIAssetRefPath(const std::string& aiName) { return "Actor/AIBTree/" + aiName; }

  // ---- Views
  Ptr<GameObject> CreateActor(bool isSkelda);
  Ptr<GameObject> CreatePreview(bool isSkelda);
  Ptr<GameObject> CreateBulletObj(bool isSkelda);
  Ptr<BehitBox> CreateStandaloneBehitBox();
  bool TryLoadRibbonConfig(Ptr<SkeletonData> skeleton, Ptr<SkeletonRibbonConfig>& config);
  static std::string GetSkeldaRibbonPath(Ptr<SkeletonData> skeleton);
  Ref<Material> CreateSkeldaMaterial(Ptr<Material> source);
  void ReleaseSkeldaMaterial(Ref<Material> material);
  void ApplyTextureScale(Ptr<Material> material, const std::string& roleName);
  static bool TryGetMaterialOverride(int32_t actorId, const std::string& skin, bool isSkelda, Ptr<MaterialColors>& colors);
  static Ptr<MaterialColors> GetMaterialOverride(int32_t actorId, const std::string& skin);
  static Ptr<AvatarSkinColors::General> GetAvatarSkinColor(int32_t id);  // black for one that is missing

  void SetRetainer(Ref<ResourceRetainer> retainer);  // ends the one before
  void ClearPerStage();

  HIDDEN void Awake() override;
  HIDDEN void OnDestroy() override;

 private:
  void ReleaseAll();

  OrderedMap<std::string, List<Ref<BehaviourTree>>> _sharedBevTrees;  // idle ones, by names in lower case
  List<Ref<Material>> _sharedMaterials;
  OrderedMap<std::string, TexScaleFactor> _scaleFactorMap;
  TexScaleFactor _defaultScale;
};

}  // namespace zarn

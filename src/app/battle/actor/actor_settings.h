#pragma once

#include <string>

#include "app/battle/actor/actor_attr.h"
#include "math/physics/layer_helper.h"
#include "math/support/param_set.h"

namespace zarn {

// Which skin an actor shows, and where the effects for that skin lie.
struct SkinReplaceInfo {
  static constexpr const char* EffectCheckTagReplaced = "skin_";
  static constexpr const char* EffectCheckTagHit = "hit/";

  std::string EffectSubPath;
  bool EffectPathNeedReplace = false;
  Ptr<MaterialColors> MaterialOverride;
  std::string SkinName;
  int32_t ActorId = 0;
  std::string EffectCheckTagSelf;
  bool EnableSkinEffect = false;

  SkinReplaceInfo() = default;
  SkinReplaceInfo(const std::string& skinName, int32_t actorId, bool shouldCheckHeroConfig, int32_t heroId);
  static SkinReplaceInfo ResolveFrom(const std::string& skin, int32_t actorId, Ptr<ActorBase> actorBase);
  std::string EffectSkinReplace(const std::string& effName) const;
};

// What an actor is made from.
class ActorSettings : public Object {
 public:
  std::string Name, ScriptName, ActionGroupName;
  HIDDEN std::string LogicRes;  // the file of its actions, as a copy of the actor needs it
  int32_t BaseID = 0;
  int32_t Faction = 0;  // an ActorFaction
  Fp2 Position;
  Fp Dir = 1;
  ActorCreateAttr Attr;
  Fp2 HitboxSizeNoScale, SceneColliderSizeNoScale;
  Fp2 CenterOffset;  // from the feet, before scaling
  std::string Tag;   // several with commas
  zarn::SkinReplaceInfo SkinReplaceInfo;
  std::string Description;
  Fp Scale = 1;
  std::string BornAction = "born";
  bool SkipSkillInit = false;
  List<std::string> CueSheets;
  bool LightAudio = false;
  List<std::string> AudioLabels;
  ActorLitType LitType = ActorLitType::Role;
  bool SkeldaFlipX = true;
  int32_t RenderLayer = static_cast<int32_t>(LayerHelper::ESortingLayer::MidActor);
  int32_t RenderOrder = 0;
  std::string PreferLogicResSurfix;
  Ref<zarn::ParamSet> ParamSet;

  Ptr<ActorSettings> CopyFrom(const ActorSettings& other);
  void InitFromHeroConfig(int32_t heroId);
  void SetSkinInfo(const std::string& skin, Ptr<ActorBase> actorBase);
};

}  // namespace zarn

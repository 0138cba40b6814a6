#pragma once

#include <map>
#include <set>
#include <string>
#include <utility>

#include "app/battle/fwd.h"
#include "app/render/material/loaded_stages.h"
#include "app/render/ribbon/skeleton_ribbon_config.h"
#include "engine/anim/skeleton/skeleton_data.h"
#include "engine/core/ordered_map.h"
#include "engine/core/task.h"
#include "engine/scene/game_object.h"
#include "framework/animation2d/palette_animation.h"
#include "framework/animation2d/palette_texture_family.h"

namespace zarn {

namespace Treelet {
class BehaviourTree;
}
using Treelet::BehaviourTree;
using Moxa::Animation2DEditor::PaletteAnimation;
using Moxa::Animation2DEditor::PaletteTextureFamily;

// A behaviour tree as a text, of which each actor gets a tree of its own.
struct SerializedBevTree {
  Ptr<BehaviourTree> OriginalTree;  // none when it is missing
  List<Ref<NamedObject>> References;
  std::string JsonData;

  SerializedBevTree() = default;
  explicit SerializedBevTree(Ptr<BehaviourTree> tree);
  Ref<BehaviourTree> CreateNew() const;
};

// What a battle has loaded for its actors. It lets go of everything at once.
class ResourceRetainer : public LoadedStages {
 public:
  bool Released = false;
  OrderedMap<std::string, SerializedBevTree> BevTreeMap;
  std::set<std::string> LoadedCueSheet;
  OrderedMap<std::string, Ptr<ActionLogicGroup>> ActionLogicGroupMap;
  OrderedMap<std::string, Ptr<GameObject>> EffectAssets;
  OrderedMap<std::string, Ptr<PaletteAnimation>> PaletteAnimationMap;  // missing ones are kept as none
  std::map<std::pair<std::string, std::string>, Ptr<PaletteTextureFamily>> PaletteTextureFamilyMap;  // by role and name
  OrderedMap<std::string, Ptr<SkeletonRibbonConfig>> RibbonConfigs;  // by the name of the skeleton; missing ones too

  void ReleaseAll();
  void ReleaseAllStage();
  bool LoadCueSheet(const std::string& name);  // true when it is new
  Task<> PreloadAnimation(std::string name);
  Task<Ptr<BehaviourTree>> LoadBevTreeAsync(std::string aiName);  // with those that it changes to
  Task<> PreLoadEffect(std::string name);
  Task<> PreloadSkeldaConfigs(Ptr<SkeletonData> skeleton);
};

}  // namespace zarn

/*
 * Looks up the ribbon settings of a skeleton, whose name without its ending gives the folder and
 * file of the path.
 */
#include "app/battle/actor/actor_resource_manager.h"
#include "app/battle/bench.h"

namespace zarn {
namespace {

TEST(Ribbons, AreLookedForBesideTheSkeletonOnce) {
  const BattleBench bench;
  ActorResourceManager& manager = *ActorResourceManager::Instance();
  const auto skeleton = MakeRef<SkeletonData>();
  skeleton->SetName("Fox_SkeletonData");
  EXPECT_EQ(ActorResourceManager::GetSkeldaRibbonPath(skeleton), "Actor/Skelda/Fox/Fox");
  Ptr<SkeletonRibbonConfig> config;
  EXPECT_FALSE(manager.TryLoadRibbonConfig(nullptr, config));
  EXPECT_FALSE(manager.TryLoadRibbonConfig(skeleton, config));
  const auto known = MakeRef<SkeletonRibbonConfig>();
  // The whole name of the skeleton is the key here, unlike in the path, and an entry is found even
  // after an earlier search failed.
  manager.Retainer->RibbonConfigs["Fox_SkeletonData"] = known;
  EXPECT_TRUE(manager.TryLoadRibbonConfig(skeleton, config));
  EXPECT_EQ(config, known);
}

}  // namespace
}  // namespace zarn

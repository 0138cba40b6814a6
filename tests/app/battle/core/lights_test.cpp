/*
 * Checks what the battle view does with lights, stage colours, material transparency and shadows.
 * The light tests build a small rig by hand and look at the copy made for the second player. The
 * transparency test runs a fade over a material and changes the alpha scale meanwhile, and the
 * shadow test compares the number of registered casters. Several tests touch shared state, such as
 * the current render context and the list of casters.
 */
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/bench.h"
#include "app/battle/map/map_data.h"
#include "app/render/animation/interpolator_set.h"
#include "app/render/animation/material_interpolators.h"
#include "app/render/light/shadow_caster.h"
#include "app/render/light/zarn_light.h"
#include "engine/anim/tween/tweens.h"
#include "math/online_battle.h"

namespace zarn {
namespace {

// Whether each light of the second player's own rig is on: those of another hero, of this one, and what is no light.
std::vector<bool> SecondLights(BattleBench& bench, const std::string& name) {
  const Ptr<PlayerObj> player = bench.Hero(0);
  const Ptr<GameObject> holder = GameObject::Create(name), rig = GameObject::Create("Lights", &holder->transform());
  // The order of the children below decides the order of the results: the light of hero "1", the
  // light named after this player's id, and an object without a light.
  const Ptr<GameObject> lights = GameObject::Create("Lr", &rig->transform());
  GameObject::Create("1", &lights->transform())->AddComponent<ZarnLight>();
  GameObject::Create(std::to_string(player->BaseID()), &lights->transform())->AddComponent<ZarnLight>();
  GameObject::Create("Prop", &lights->transform());
  BattleUtils::FixDualModeSecondPlayerLightFollow(rig, player);
  // The copy is placed beside the original rig under the same holder, so it is child 1. The names
  // of its children are kept, which lets Find reach "Lr".
  const Ptr<Transform> copies = holder->transform().GetChild(1)->Find("Lr");
  std::vector<bool> areOn;
  for (int i = 0; i < copies->childCount(); ++i) areOn.push_back(copies->GetChild(i)->gameObject().activeSelf());
  return areOn;
}

TEST(StageLights, OfTheSecondPlayerFitToTheHero) {
  BattleBench bench;
  EXPECT_EQ(SecondLights(bench, "Offline"), (std::vector{false, true, false}));
  // Stays alive until the end of the test, so only the second call sees an online battle. There
  // the object that is no light stays on, too.
  const OnlineBattle online;
  EXPECT_EQ(SecondLights(bench, "Online"), (std::vector{false, true, true}));
}

TEST(StageLights, BeginWithTheColoursOfTheStage) {
  SceneFrame frame;
  const auto data = GameObject::Create("Stage")->AddComponent<MapData>();
  const Ref<ZarnRenderContext> shared = ZarnRenderContext::Current();
  EXPECT_EQ(shared->SceneClearColors, data->SceneClearColors);
  EXPECT_EQ(shared->RoleClearColors, data->RoleClearColors);
  // The context is shared by everything that follows, so the colours of this stage must not stay
  // in it.
  ZarnRenderContext::CleanUp();
}

TEST(Actors, KeepTheirTransparencyWhenAFadeEnds) {
  using namespace Moxa::VFXInterpolator;
  const Bench bench;
  const Ref<Material> material = MakeRef<Material>("Sprite");
  const auto fade = MakeRef<MaterialFloatInterpolator>();
  fade->propName = "_AlphaScale";
  fade->endValue = 0.1f;
  fade->duration = 1;
  fade->restore = true;
  ActorVisualBase::SetMaterialAlphaScale(material, 1);
  InterpolatorSet set(material, {fade}, nullptr, true);
  Tweens::AdvanceManual(0.5f, 0.5f);
  // The fade holds the property, so the new scale is only remembered and the material stays at
  // 0.1.
  ActorVisualBase::SetMaterialAlphaScale(material, 0.5f);
  EXPECT_EQ(material->GetFloat("_AlphaScale"), 0.1f);
  set.Stop();
  // Stopping brings back the latest scale of 0.5, not the 1 that was set before the fade began.
  EXPECT_EQ(material->GetFloat("_AlphaScale"), 0.5f);
  ActorVisualBase::SetMaterialAlphaScale(material, 0.7f);
  EXPECT_EQ(material->GetFloat("_AlphaScale"), 0.7f);
}

TEST(Actors, ThrowShadowsWhenToldTo) {
  BattleBench bench;
  ActorVisualBase& view = *bench.Monster(1)->ActorModel->Renderer;
  const auto count = [] { return ShadowCaster::AllRenderers().size(); };
  // Switched off before counting, so that the number of others leaves this view out whatever its
  // setting was at the start.
  view.SetCastShadow(false);
  const size_t others = count();
  EXPECT_FALSE(view.CastShadow());
  view.SetCastShadow(true);
  EXPECT_TRUE(view.CastShadow());
  EXPECT_EQ(count(), others + 1);
}

}  // namespace
}  // namespace zarn

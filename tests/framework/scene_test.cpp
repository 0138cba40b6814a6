#include <gtest/gtest.h>

#include "engine/bench.h"
#include "framework/scene/material_color_change.h"

namespace zarn::Moxa::Scene {
namespace {

TEST(Scenes, AreTintedByTheirObjects) {
  Bench bench;
  const Ptr<GameObject> lamp =
      Bench::Make("{components: [{$type: 'MeshRenderer'}, {$type: 'MaterialColorChange', targetColor: [1, 0, 0, 1]}]}");
  const Ptr<Renderer> renderer = lamp->GetComponent<Renderer>();
  EXPECT_EQ(renderer->Properties().GetColor("_TintColor"), Color(1, 0, 0, 1));
  lamp->GetComponent<MaterialColorChange>()->ChangeColor({0, 1, 0, 1});
  EXPECT_EQ(renderer->Properties().GetColor("_TintColor"), Color(0, 1, 0, 1));
  GameObject::Create()->AddComponent<MaterialColorChange>()->ChangeColor({});
  EXPECT_EQ(bench.TakeErrors(), "Renderer not found\nRenderer not found\n");
}

}  // namespace
}  // namespace zarn::Moxa::Scene

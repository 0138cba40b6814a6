/*
 * Steps through a group of named skins from different starting points and checks that the index
 * wraps at both ends.
 */
#include "app/battle/actor/view/ui_change_skin.h"

#include "engine/bench.h"

namespace zarn {
namespace {

TEST(ChangeSkin, GoesAroundEachGroup) {
  Bench bench;
  const auto skins = GameObject::Create("Skins")->AddComponent<Moxa::UI::UIChangeSkin>();
  skins->skinGroup = {{"None", "Hat", "Helmet", "Crown"}};
  // With four names, 0 - 1 and 2 - 3 both give -1, which wraps to 3, Crown; 0 + 5 wraps to 1, Hat.
  for (const auto& [from, step, name] : {std::tuple(0, -1, "Crown"), {2, -3, "Crown"}, {0, 5, "Hat"}, {1, 1, "Helmet"}}) {
    skins->skinIndex = {from};
    skins->ChangeSkin(0, step);
    EXPECT_EQ(skins->GetCurentSkinName(0), name) << from << " " << step;
  }
  skins->SetData("nobody");
  EXPECT_FALSE(skins->actorVisualSkelda);
}

}  // namespace
}  // namespace zarn

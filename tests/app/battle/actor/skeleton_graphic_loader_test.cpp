/*
 * Puts a hero's skeleton on a canvas through SkeletonGraphicLoader and checks its material and
 * animations. Init takes the skeleton and optional colors, makes a material from the one in the
 * atlas and registers it with the graphic. PlayAnimation and ChangeSkeldaTex then work on what
 * Init has set up. Errors expected along the way are taken at the end of a test.
 */
#include "app/battle/actor/view/skeleton_graphic_loader.h"

#include "app/battle/actor/view/material_override.h"
#include "app/battle/bench.h"
#include "engine/anim/skeleton/skeleton_graphic.h"

namespace zarn {
namespace {

class HeroOnCanvas : public testing::Test {
 protected:
  HeroOnCanvas() {
    data->bones = {{.name = "root"}};
    const auto motion = MakeRef<SkeletonMotion>();
    motion->name = "wave";
    motion->duration = 1;
    data->animations = {motion};
    source->SetMainTexture(MakeRef<Texture2D>(1, 1));
    data->atlases = {MakeRef<SkeletonAtlas>()};
    // The loader has to pass over the null entry and the one without a shader to find a material
    // it can copy.
    data->atlases[0]->materials = {nullptr, MakeRef<Material>(Ref<Shader>()), source};  // only the last has a texture
    loader = Bench::Make(R"({transform: {$type: 'RectTransform'}, components: [{$type: 'SkeletonGraphic'},
                             {$type: 'SkeletonGraphicLoader'}]})")
                 ->GetComponent<SkeletonGraphicLoader>();
  }

  BattleBench bench;
  const Ref<SkeletonData> data = MakeRef<SkeletonData>();
  const Ref<Material> source = MakeRef<Material>("Sprite");
  Ptr<SkeletonGraphicLoader> loader;
};

// The loader's material is a copy: the emission of 3 must not show up in the source, which others
// may share. The graphic finds the copy by the texture of the source.
TEST_F(HeroOnCanvas, HasAMaterialOfHisOwn) {
  const auto colors = MakeRef<MaterialColors>();
  colors->EmissionIntensity = 3;
  MaterialColors::TextureOverride scarf{"_Extra", {}};
  scarf.TexRef.ReadJson("Actor/Art/MosslingSheet");
  colors->TextureOverrides = {scarf};
  loader->Init(data, colors);
  ASSERT_TRUE(loader->material);
  EXPECT_NE(loader->material, source);
  EXPECT_EQ(loader->targetGraphic->GetCustomMaterial(source->mainTexture()), loader->material);
  EXPECT_EQ(loader->material->GetFloat("_EmissionIntensity"), 3);
  EXPECT_EQ(source->GetFloat("_EmissionIntensity"), 0);
  EXPECT_TRUE(loader->material->GetTexture("_Extra"));

  const auto extra = MakeRef<Texture2D>(2, 2);
  loader->ChangeSkeldaTex(nullptr, nullptr, extra, nullptr);
  EXPECT_EQ(loader->material->GetTexture("_Extra2"), extra);
  bench.TakeErrors();  // of shaders: there is no picture
}

TEST_F(HeroOnCanvas, MovesAsHeIsTold) {
  // Before Init there is nothing to play, and the call has to be harmless.
  loader->PlayAnimation("wave", false);  // without a skeleton
  loader->Init(data, nullptr);
  loader->PlayAnimation("wave", false);
  ASSERT_TRUE(loader->targetGraphic->tracks()->GetCurrent(0));
  loader->PlayAnimation("nobody knows it", true);
  // A name that isn't known leaves the running animation alone.
  EXPECT_EQ(loader->targetGraphic->tracks()->GetCurrent(0)->animation->name, "wave");
  bench.TakeErrors();
}

TEST_F(HeroOnCanvas, StaysAwayWithoutASkeleton) {
  loader->InitHero(7);  // neither he nor the hero for such cases is there
  // When the hero and its substitute both fail to load, no material is made.
  EXPECT_FALSE(loader->material);
  bench.TakeErrors();
}

}  // namespace
}  // namespace zarn

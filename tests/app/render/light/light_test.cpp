/*
 * Checks lights from the maps that they fill down to the materials that they share. Tests with a
 * LitPicture compare whole pictures, those on a TraceBench look at the draw commands or the lights
 * after some frames, and those on a plain Bench read components after a step. The usual pattern is
 * to change fields, let UpdateMat or a step pass them on, and then look at the material.
 */
#include "app/render/material/light_control.h"
#include "app/render/material/material_components.h"
#include "app/render/material/shader_parameter_controller.h"
#include "engine/ui/graphics/image.h"
#include "light_bench.h"

namespace zarn {
namespace {

// The order of the members matters: frames needs the camera of the bench, and they are destroyed
// from last to first, so the pipeline goes before the scene and the scene before the bench.
struct LitPicture {
  PictureBench bench;
  LightScene scene;
  LitFrames frames;

  explicit LitPicture(MRTType type) : frames(bench, type) { bench.Step(); }  // lights and shapes start
};

TEST(LightMaps, HoldOneKindOfLightEach) {
  LitPicture picture(MRTType::V1);
  for (const char* map : {"_LightMap", "_BrightMap", "_HighlightMap", "_AmbientMap", "_SLightMap", "_SBrightMap",
                          "_SHighlightMap", "_SAmbientMap"}) {
    picture.frames.Show(map);
    // Skips the underscore: _LightMap is compared as maps/LightMap.
    picture.bench.ExpectPicture("maps/" + std::string(map + 1));
  }
}

// One after the other they come out the same.
TEST(LightMaps, AreEqualHoweverTheyAreDrawn) {
  for (const MRTType type : {MRTType::None, MRTType::V2}) {
    // A new one for either type, as the type is set before the pipeline is built. The names are
    // those of the V1 test, so both types have to match the same pictures.
    LitPicture picture(type);
    for (const char* map : {"_LightMap", "_HighlightMap", "_SBrightMap", "_SAmbientMap"}) {
      picture.frames.Show(map);
      picture.bench.ExpectPicture("maps/" + std::string(map + 1));
    }
  }
}

TEST(LightMaps, LightFightersAndStage) {
  LitPicture picture(MRTType::V1);
  picture.bench.ExpectPicture("lit");
}

TEST(LightMaps, HaveEvenSides) {
  // The last number works as a percentage: half of 563 is 281.5, which goes down to the even 280.
  // Five percent would be 28.15, yet 32 is expected, so a small side isn't simply scaled.
  EXPECT_EQ(LightingBase::SizeOf(1000, 563, 50), (ResolutionSize{500, 280}));
  EXPECT_EQ(LightingBase::SizeOf(1000, 563, 5), (ResolutionSize{50, 32}));
}

TEST(Shadows, FallAwayFromTheLight) {
  LitPicture picture(MRTType::V1);
  picture.scene.lamp->Light.UseShadow = true;
  // A light without a shadow has no Source, so UseShadow is on and the mesh updated before the
  // reference below is taken.
  picture.scene.lampShape->UpdateMesh();
  LightSource& source = *picture.scene.lamp->Source;
  source.Fov = {80, 80};
  source._zOffset = 6;
  picture.scene.hero->gameObject().AddComponent<ShadowCaster>();
  picture.bench.ExpectPicture("shadow");

  // Gone with its caster.
  NamedObject::DestroyImmediate(&picture.scene.hero->gameObject());
  picture.bench.Step();
  EXPECT_TRUE(ShadowCaster::AllRenderers().empty());
  // UseShadow is still true here. The keyword goes because nobody casts a shadow any more.
  EXPECT_FALSE(picture.scene.lamp->Renderer()->sharedMaterial()->IsKeywordEnabled("USE_SHADOW"));
}

// What glows itself is a part of the scene, the light is not.
TEST(Lights, ShowOnlyTheirVolume) {
  TraceBench bench;
  LightScene scene;
  const LitFrames frames(bench, MRTType::V1);
  scene.window->Light.VolumeColor = Color(0.4f, 0.6f, 1, 0.3f);
  bench.Step();
  const std::string drawn = bench.Draw();
  // The pass is listed as [SRPUnlit] or at the end of [OutLine,SRPUnlit], so the search leaves out
  // the opening bracket. Its line is cut out below, because the lamp does appear elsewhere, among
  // the light maps.
  const size_t lights = drawn.find("[LightMap]"), scenery = drawn.find("SRPUnlit]");
  ASSERT_NE(lights, std::string::npos);
  ASSERT_NE(scenery, std::string::npos);
  const std::string seen = drawn.substr(scenery, drawn.find('\n', scenery) - scenery);
  EXPECT_NE(drawn.find("Lamp", lights), std::string::npos) << drawn;
  EXPECT_EQ(seen.find("Lamp"), std::string::npos) << seen;
  EXPECT_NE(drawn.find("Window", scenery), std::string::npos) << drawn;
  scene.window->Light.VolumeColor.a = 0;
  scene.window->UpdateMat();
  const std::string after = bench.Draw();
  EXPECT_EQ(after.find("Window", after.find("SRPUnlit]")), std::string::npos) << after;
}

TEST(Shadows, AreDrawnForFourLights) {
  TraceBench bench;
  LightScene scene;
  const LitFrames frames(bench, MRTType::V1);
  scene.hero->gameObject().AddComponent<ShadowCaster>();
  std::vector<Ptr<ZarnLight>> lights;
  for (int i = 0; i < 6; ++i) {
    const Ptr<GameObject> object = GameObject::Create("Light" + std::to_string(i));
    object->transform().SetPosition({-1, 0, 0});
    const Ptr<ZarnLight> light = object->AddComponent<ZarnLight>();
    light->Light.m_enable = light->Light.UseShadow = true;
    LightScene::ShapeOf(light);
    lights.push_back(light);
  }
  bench.Step(2);
  lights[0]->transform().SetPosition({300, 0, 0});  // it sees nobody, and isn't seen
  // This light stays in view and just its source moves away. It finds no caster and gives up its
  // shadow, which leaves lights 2 to 5, the four of the test's name.
  lights[1]->Source->transform().SetPosition({300, 0, 0});
  bench.Step(2);
  const auto isShadowed = [](const Ptr<ZarnLight>& light) {
    return light->Renderer()->sharedMaterial()->IsKeywordEnabled("USE_SHADOW");
  };
  EXPECT_FALSE(isShadowed(lights[1]));
  for (size_t i = 2; i < 6; ++i) EXPECT_TRUE(isShadowed(lights[i])) << i;
  // A static switch, turned on again below, or later tests would lose their shadows. Light 0 is
  // left out of the check, since it is out of sight and nothing is asked of its material.
  Shadow::Enable = false;
  bench.Step();
  for (const Ptr<ZarnLight>& light : lights) EXPECT_TRUE(light == lights[0] || !isShadowed(light));
  Shadow::Enable = true;
  // Without a shadow it needs no camera.
  lights[2]->Light.UseShadow = false;
  lights[2]->UpdateMat();
  bench.Step();
  EXPECT_FALSE(lights[2]->Source);
  // The source hangs as a child under its light, so the object has to be gone and not just the
  // reference.
  EXPECT_EQ(lights[2]->transform().childCount(), 0);
}

TEST(Shadows, AreNoMatterOfThePlainPipeline) {
  TraceBench bench;
  LightScene scene;
  scene.lamp->Light.UseShadow = true;
  // There is no LitFrames here, so the game's pipeline isn't installed. The lamp asks for a shadow
  // in three frames, and still nothing may gather in the list.
  bench.Step(3);
  EXPECT_TRUE(ZarnRenderContext::Current()->ShadowedLights.empty());
}

TEST(Lights, ShareMaterialsWhenTheyLookAlike) {
  TraceBench bench;
  LightScene scene;
  const auto add = [](uint32_t layer) {
    const Ptr<ZarnLight> light = GameObject::Create("Light")->AddComponent<ZarnLight>();
    light->Light.m_enable = true;
    light->Light.LightLayer = layer;
    return light;
  };
  const Ptr<ZarnLight> a = add(LightLayer::Role), b = add(LightLayer::Scene), off = add(LightLayer::Scene);
  off->Light.m_enable = false;
  b->SetSortingOrder(1000);
  bench.Step();
  // Layer and sorting order sit on the renderer, so lights that differ in these alone can share a
  // material. Bit 0 is added to both masks, and the order 1000 is held at 400.
  EXPECT_EQ(a->Renderer()->sharedMaterial(), b->Renderer()->sharedMaterial());
  EXPECT_EQ(a->Renderer()->renderingLayerMask, LightLayer::Role | 1);
  EXPECT_EQ(b->Renderer()->renderingLayerMask, LightLayer::Scene | 1);
  EXPECT_EQ(b->Renderer()->sortingOrder, 400);
  EXPECT_FALSE(off->Renderer()->enabled());
  // Whoever changes leaves the others alone.
  b->Light.BrightColor = Color(1, 0, 0);
  b->UpdateMat();
  EXPECT_NE(a->Renderer()->sharedMaterial(), b->Renderer()->sharedMaterial());
  EXPECT_EQ(a->Renderer()->sharedMaterial()->GetColor("_BrightColor"), Color::Black());
}

TEST(Decals, ShareMaterialsWhenTheyLookAlike) {
  TraceBench bench;
  LightScene scene;
  const Ptr<MapResourceManager> resources = MapResourceManager::Instance();
  const Ref<Texture> mask = Texture2D::WhiteTexture();
  Ref<Material> a = resources->GetSharedUnlitMat(mask, Color(1, 0, 0), MapResourceManager::Shape());
  const Ref<Material> b = resources->GetSharedUnlitMat(mask, Color(1, 0, 0), MapResourceManager::Shape());
  EXPECT_EQ(a, b);
  EXPECT_EQ(a->name(), "Unlit(0)");
  // Together with b this keeps the red material in use, so the change below has to give a another
  // one and leave the red as it was.
  const Ref<Material> before = a;
  MapResourceManager::ModifyUnlitMaterial(a, mask, Color(0, 1, 0), nullptr);
  EXPECT_EQ(a->name(), "Unlit(1)");
  EXPECT_EQ(before->GetColor("_TintColor"), Color(1, 0, 0));
  const Ref<Material> own = a;
  MapResourceManager::ModifyUnlitMaterial(a, mask, Color(0, 0, 1), nullptr);  // only this one uses it
  EXPECT_EQ(a, own);
  EXPECT_EQ(a->GetColor("_TintColor"), Color(0, 0, 1));
  // The material was changed in place, and it must now be found under its new colour.
  EXPECT_EQ(resources->GetSharedUnlitMat(mask, Color(0, 0, 1), MapResourceManager::Shape()), own);
}

TEST(LitObjects, HaveMaterialsOfTheirOwn) {
  const Bench bench;
  const Ref<Material> source = MakeRef<Material>("Sprite"), other = MakeRef<Material>("UI");
  const auto add = [&source] {
    const Ptr<ZarnLit> lit = GameObject::Create("Lit")->AddComponent<ZarnLit>();
    lit->m_originalMaterial = source;
    lit->BrightTex = Texture2D::WhiteTexture();
    return lit;
  };
  const Ptr<ZarnLit> a = add(), b = add();
  b->HighlightThickness = 3;
  bench.Step();
  const Ref<Material> first = a->m_renderer->sharedMaterial();
  EXPECT_EQ(first->GetTexture("_BrightTex"), Ref<Texture>(Texture2D::WhiteTexture()));
  EXPECT_EQ(first->GetFloat("_HighlightThickness"), 1);
  EXPECT_EQ(b->m_renderer->sharedMaterial()->GetFloat("_HighlightThickness"), 3);
  a->RefreshMaterial();
  EXPECT_EQ(a->m_renderer->sharedMaterial(), first);
  a->SetOriginalMaterial(other);
  EXPECT_EQ(a->m_renderer->sharedMaterial()->shader, other->shader);
  // The object takes a copy of the new original, with the same shader. A null original takes the
  // material away.
  EXPECT_NE(a->m_renderer->sharedMaterial(), other);
  a->SetOriginalMaterial(nullptr);
  EXPECT_FALSE(a->m_renderer->sharedMaterial());
}

TEST(LightControl, RunsThroughAllColours) {
  const Bench bench;
  const auto root = GameObject::Create("Lights");
  for (int i = 0; i < 2; ++i) {
    const auto light = GameObject::Create("Light", &root->transform())->AddComponent<MeshRenderer>();
    light->SetSharedMaterial(MakeRef<Material>("Sprite"));
  }
  LightControl& control = *root->AddComponent<LightControl>();
  control.S = control.V = 1;
  // With 0 the colours stand still while the bench runs, so the first light is exactly red and the
  // second, half a turn on, is 0, 1, 1.
  control.SetDt(0);
  bench.Step(3);
  const auto colourOf = [&](size_t light) { return control.materials[light]->GetColor("_BrightColor"); };
  ASSERT_EQ(control.materials.size(), 2);
  EXPECT_EQ(colourOf(0), Color(1, 0, 0));
  EXPECT_NEAR(colourOf(1).r, 0, 1e-5f) << "half a turn further";
  EXPECT_NEAR(colourOf(1).g, 1, 1e-5f);
  EXPECT_NEAR(colourOf(1).b, 1, 1e-5f);
  control.SetDt(0.5f);
  bench.Step();
  EXPECT_FLOAT_EQ(control.H, 0.25f);
  // One step with 0.5 takes V from 1 to 1.25, and the next takes it down by the same amount.
  EXPECT_FLOAT_EQ(control.V, 1.25f);
  bench.Step();
  EXPECT_FLOAT_EQ(control.V, 1) << "it turns back";
}

TEST(UIShaderParameterController, ShowsTheFirstNumbersAndColours) {
  const Bench bench;
  const Ref<Material> material = MakeRef<Material>("Text");
  material->SetName("Title");
  const Ptr<GameObject> object = GameObject::Create("Title");
  const Ptr<Image> image = object->AddComponent<Image>();
  image->SetSharedMaterial(material);
  // The component comes after the material is set, because its labels are names of that material's
  // properties.
  UIShaderParameterController& shown = *object->AddComponent<UIShaderParameterController>();
  EXPECT_EQ(shown.GetFloatLabel1(), "_FaceDilate");
  EXPECT_EQ(shown.GetColorLabel2(), "_OutlineColor");
  EXPECT_EQ(shown.color1, Color(1, 1, 1));
  shown.float1 = 0.25f;
  bench.Step();
  EXPECT_EQ(material->GetFloat("_FaceDilate"), 0.25f);
}

TEST(UIShaderParameterController, LeavesAloneWhatOthersShare) {
  const Bench bench;
  const Ptr<Image> image = GameObject::Create("Grey")->AddComponent<Image>(),
                   other = GameObject::Create("Other")->AddComponent<Image>();
  UIShaderParameterController& shown = *image->gameObject().AddComponent<UIShaderParameterController>();
  shown.color1 = Color(0.5f, 0.5f, 0.5f);
  bench.Step();
  const auto tint = [&shown](const Image& of) { return of.sharedMaterial()->GetColor(shown.GetColorLabel1()); };
  // Both images begin with the same default material. Grey must get one of its own before the
  // colour is written, or Other would turn grey too.
  EXPECT_EQ(tint(*image), Color(0.5f, 0.5f, 0.5f));
  EXPECT_EQ(tint(*other), Color(1, 1, 1));
  shown.RefreshShaderProperties();
  EXPECT_EQ(shown.color1, Color(0.5f, 0.5f, 0.5f)) << "it reads its own material";
}

}  // namespace
}  // namespace zarn

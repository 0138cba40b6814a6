/*
 * Tests post-process effects in two ways. EffectPictures draws a small sprite scene through an
 * effect and compares the result with a named picture, while Stacks records the commands of a
 * stack and compares their trace as text, which shows the targets and copies that a picture can't.
 * Both work through EffectBench, which puts a stack on the bench's camera; effects run in the
 * order in which Add was called.
 */
#include "app/render/pipeline/grab_pass.h"
#include "app/render/pipeline/scene_blur.h"
#include "app/render/pipeline_bench.h"
#include "app/render/postprocess/bloom.h"
#include "app/render/postprocess/color_effects.h"
#include "app/render/postprocess/lens_effects.h"
#include "app/render/postprocess/ui_post_process.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/ui_frame.h"

namespace zarn {
namespace {

template <class Bench> class EffectBench : public PipelineBench<Bench> {
 public:
  // The base class depends on the template parameter, so its members are reached through this, and
  // the call needs the word template to be parsed.
  EffectBench() { stack = this->camera->gameObject().template AddComponent<PostProcessStack>(); }

  // Returns the effect after it has joined the stack. The entry shares it, so settings changed by
  // the caller still count when the stack is drawn.
  template <class T> Ref<T> Add(const std::string& shader) {
    const Ref<T> effect = MakeRef<T>();
    // The shader is named apart from the type because the two needn't match: Bloom is given Blur,
    // for example.
    effect->shader = shaders.Load(shader);
    const Ref<PostProcessEntry> entry = MakeRef<PostProcessEntry>();
    entry->Process = effect;
    entry->Enable = true;
    stack->postProcesses.push_back(entry);
    return effect;
  }

  EffectShaders shaders;
  Ptr<PostProcessStack> stack;
};

class EffectPictures : public testing::Test {
 protected:
  EffectPictures() {
    bench.Gles().poisonsTargets = true;  // shows whoever relies on what nobody has drawn
    MakeSpriteScene();
    // Brighter than white.
    AddSprite("Lamp", MakeSprite({1, 0.6f, 0.2f}), {6, -3})->material()->SetColor(Color{3, 2, 1});
  }
  // The bench is a member and is destroyed after this body, so it can still be reached here.
  ~EffectPictures() override { bench.Gles().poisonsTargets = false; }

  EffectBench<PictureBench> bench;
};

TEST_F(EffectPictures, BloomV2) {
  bench.Add<BloomV2>("BloomV2")->pixels = 100;
  bench.ExpectPicture("bloom_v2");
}
TEST_F(EffectPictures, QuickBloom) {
  bench.Add<QuickBloom>("QuickBloom")->pixels = 128;
  bench.ExpectPicture("quick_bloom");
}
TEST_F(EffectPictures, Bloom) {
  bench.Add<Bloom>("Blur");
  bench.ExpectPicture("bloom");
}
TEST_F(EffectPictures, Blur) {
  bench.Add<Blur>("Blur")->addtiveUpSample = true;
  bench.ExpectPicture("blur");
}
TEST_F(EffectPictures, QuickBlur) {
  bench.Add<QuickBlur>("QuickBlur")->pixels = 128;
  bench.ExpectPicture("quick_blur");
}
TEST_F(EffectPictures, DirectionalBlur) {
  bench.Add<DirectionalBlur>("DirectionalBlur")->direction = 45;
  bench.ExpectPicture("directional_blur");
}
TEST_F(EffectPictures, RadialBlur) {
  bench.Add<RadialBlur>("RadialBlur")->distance = 40;
  bench.ExpectPicture("radial_blur");
}
TEST_F(EffectPictures, ColorControl) {
  const Ref<ColorControl> effect = bench.Add<ColorControl>("ColorControl");
  effect->Brightness = 70;
  effect->Saturation = 20;
  bench.ExpectPicture("color_control");
}
TEST_F(EffectPictures, ChromaticAberration) {
  bench.Add<ChromaticAberration>("ChromaticAberration")->Intensity = 0.5f;
  bench.ExpectPicture("chromatic_aberration");
}
TEST_F(EffectPictures, FXAA) {
  bench.Add<FXAA>("FXAA");
  bench.ExpectPicture("fxaa");
}
TEST_F(EffectPictures, GlitchDigitalStripe) {
  const Ref<GlitchDigitalStripe> effect = bench.Add<GlitchDigitalStripe>("GlitchDigitalStripe");
  effect->Indensity = 0.8f;
  // A fixed seed, so that an effect drawing on this generator gives the same picture each time.
  engineRandom.seed(1);
  bench.ExpectPicture("glitch_digital_stripe");
}
TEST_F(EffectPictures, Grayscale) {
  bench.Add<Grayscale>("Grayscale");
  bench.ExpectPicture("grayscale");
}
TEST_F(EffectPictures, LensDistortion) {
  bench.Add<LensDistortion>("LensDistortion")->Distortion = 1;
  bench.ExpectPicture("lens_distortion");
}
TEST_F(EffectPictures, Pixelize) {
  bench.Add<Pixelize>("Pixelize")->pixelSize = 8;
  bench.ExpectPicture("pixelize");
}
TEST_F(EffectPictures, Tint) {
  bench.Add<Tint>("Tint")->tintColor = {0.3f, 0.9f, 0.8f, 1};
  bench.ExpectPicture("tint");
}

// A camera after the first one shows that the texture is there.
TEST_F(EffectPictures, BlurGlobalTexture) {
  bench.Add<BlurGlobalTexture>("Blur")->textureName = "_Blurred";
  // The texture is published while a frame is drawn, so one frame has to pass before it can be
  // looked up.
  bench.Step();
  const Ref<Texture> blurred = Shader::Globals().GetTexture("_Blurred");
  ASSERT_TRUE(blurred);
  EXPECT_EQ(blurred->width(), 240);
  const Ptr<SpriteRenderer> shown = AddSprite("Shown", MakeSprite({1, 1, 1}, 1));
  // Puts the sprite above the others of its layer.
  shown->sortingOrder = 9;
  shown->Properties().SetTexture("_MainTex", blurred);
  bench.ExpectPicture("blur_global_texture");
}

TEST_F(EffectPictures, SeveralInOnePass) {
  // Loaded for itself: the result is dropped, and no effect is given this shader.
  bench.shaders.Load("UberPost");
  bench.stack->RenderMode = PostProcessStack::Mode::Uber;
  bench.Add<BloomV2>("BloomV2")->pixels = 100;
  bench.Add<ColorControl>("ColorControl")->Contrast = 80;
  bench.Add<Pixelate>("Pixelize")->PixelateSize = 16;
  const Ref<Vignette> vignette = bench.Add<Vignette>("Tint");
  vignette->Intensity = 0.5f;
  vignette->Smoothness = 0.5f;
  bench.ExpectPicture("uber");
}

TEST_F(EffectPictures, ASceneBlurKeepsWhatComesAfterItSharp) {
  AddSprite("Sharp", MakeSprite({1, 1, 0}, 2), {0, 0})->SetSortingLayerName("Near");
  // This blur has an effect of its own and doesn't use the stack on the camera. It takes the
  // picture between sorting layers, so the sprite in Near, drawn later, must stay sharp over the
  // blurred scene.
  const Ptr<SceneBlur> blur = GameObject::Create("Blur")->AddComponent<SceneBlur>();
  blur->GrabAfterSortingLayer = 2;
  blur->BlurStack = MakeRef<QuickBlur>();
  blur->BlurStack->shader = bench.shaders.Load("QuickBlur");
  blur->BlurStack->pixels = 128;
  bench.ExpectPicture("scene_blur");
}

TEST_F(EffectPictures, AWindowOverItsBlurredBackdrop) {
  const UIFrame interface;
  const Ptr<Camera> eye = bench.AddCamera("UI", 1, CameraMode::Canvas);
  eye->transform().SetPosition({0, 0, -5000});
  PostProcessStack& effects = *GameObject::Create("Effects")->AddComponent<PostProcessStack>();
  // Add puts effects only into the bench's stack. The lists are swapped around the call, so the
  // blur ends up in the other stack and the camera's own stays empty; otherwise the whole scene
  // would be blurred and not just the backdrop.
  std::swap(bench.stack->postProcesses, effects.postProcesses);
  const Ref<QuickBlur> blur = bench.Add<QuickBlur>("QuickBlur");
  blur->pixels = 128;
  std::swap(bench.stack->postProcesses, effects.postProcesses);

  const Ptr<GameObject> window = GameObject::Create("Window");
  window->AddComponent<RectTransform>();
  const Ptr<Canvas> canvas = window->AddComponent<Canvas>();
  canvas->SetMode(CanvasMode::Camera);
  canvas->SetWorldCamera(eye);
  const Ptr<GameObject> backdrop = GameObject::Create("Backdrop", &window->transform());
  backdrop->AddComponent<RectTransform>()->SetSizeDelta({300, 180});
  backdrop->AddComponent<RawImage>();
  // Kept inactive until m_stack is set, so that the component isn't enabled without its stack.
  backdrop->SetActive(false);
  backdrop->AddComponent<UIPostProcess>()->m_stack = &effects;
  backdrop->SetActive(true);
  const Ptr<GameObject> panel = GameObject::Create("Panel", &window->transform());
  panel->AddComponent<RectTransform>()->SetSizeDelta({200, 60});
  panel->AddComponent<Image>()->SetColor({0.1f, 0.3f, 0.35f, 0.8f});
  // Lets one frame go by before the picture is taken.
  bench.Step();
  bench.ExpectPicture("backdrop");
}

TEST_F(EffectPictures, ASecondCameraKeepsTheFirstPicture) {
  const Ptr<Camera> second = bench.AddCamera("Second", 1, CameraMode::Normal);
  // The second camera draws no objects, so the picture must be the same with and without it. A
  // difference would mean that it cleared or replaced what the first camera had drawn.
  second->cullingMask = 0;
  bench.camera->gameObject().GetComponent<PostProcessStack>()->SetEnabled(false);
  const std::vector<Color32> both = bench.Draw();
  second->SetEnabled(false);
  EXPECT_EQ(bench.Draw(), both);
}

TEST_F(EffectPictures, WhatIsSeenThroughGlassStaysWhereItIs) {
  Screen::Display narrow = Screen::GetDisplay();
  narrow.width = narrow.height;  // the camera keeps a margin
  Screen::SetDisplay(narrow);
  bench.Settings().UseGrabPass = true;
  const Ptr<SpriteRenderer> glass = AddSprite("Glass", MakeSprite({1, 1, 1}, 0.3f));
  glass->SetSharedMaterial(MakeRef<Material>(bench.shaders.Load("../Ripple")));
  // Without strength the ripple mustn't shift anything, so the picture seen through the glass has
  // to match the one without it.
  glass->material()->SetFloat("_Strength", 0);
  glass->color = Color::Black();
  glass->gameObject().AddComponent<GrabPass>();
  // Lets two frames go by before the picture that counts.
  bench.Step(2);
  const std::vector<Color32> seen = bench.Draw();
  glass->SetEnabled(false);
  const std::vector<Color32> without = bench.Draw();
  ASSERT_EQ(without.size(), seen.size());
  // Counts pixels whose red and green differ by more than 8 in sum, which leaves room for
  // rounding: 4 and 4 pass, 5 and 4 count as moved. Blue isn't compared.
  int moved = 0;
  for (size_t i = 0; i < seen.size(); ++i)
    moved += std::abs(seen[i].r - without[i].r) + std::abs(seen[i].g - without[i].g) > 8;
  EXPECT_EQ(moved, 0);
}

class Stacks : public testing::Test {
 protected:
  // Lines about targets and pictures only.
  std::string Passes() {
    const Ref<RenderTexture> source = MakeRef<RenderTexture>(64, 64), target = MakeRef<RenderTexture>(64, 64);
    // The names appear in the trace, so the expected texts can tell the two apart.
    source->SetName("Source");
    target->SetName("Target");
    CommandBuffer buffer;
    // Render only records into the buffer. The lines traced so far are thrown away before Execute,
    // so what is returned comes from the recorded commands alone.
    bench.stack->Render(buffer, source, target, 64, 64);
    bench.trace->TakeLines();
    bench.graphics.Context().Execute(buffer);
    return bench.trace->TakeLines();
  }

  EffectBench<TraceBench> bench;
};

TEST_F(Stacks, PassOnFromEffectToEffectAndLeaveTheSourceAlone) {
  // An empty stack still has to bring the picture to the target, with a plain copy.
  EXPECT_EQ(Passes(),
            "target Target (new)\n"
            "_MainTex = Source\n"
            "draw FullScreen with Hidden/Moxa/BlitCopy\n"
            "_MainTex = none\n");
  bench.Add<Tint>("Tint");
  // A single effect draws straight from source to target and needs no texture in between.
  EXPECT_EQ(Passes(),
            "target Target (new)\n"
            "_MainTex = Source\n"
            "draw FullScreen with Tint\n"
            "_MainTex = none\n");
  bench.Add<ColorControl>("ColorControl");  // declines
  // Tint isn't the last entry now, so it draws into a temporary texture. The last effect then
  // draws nothing, and a copy has to take its place, or the target would stay empty.
  EXPECT_EQ(Passes(),
            "take _PostProcess 64x64 RG11B10Float\n"
            "target _PostProcess (new)\n"
            "_MainTex = Source\n"
            "draw FullScreen with Tint\n"
            "_MainTex = none\n"
            "target Target (new)\n"
            "_MainTex = _PostProcess\n"
            "draw FullScreen with Hidden/Moxa/BlitCopy\n"
            "_MainTex = none\n"
            "release _PostProcess\n");
  bench.Add<Tint>("Tint");
  bench.Add<Tint>("Tint");
  // Of four entries three draw. The one that declines takes no texture and the next goes on from
  // _PostProcess. The last effect draws into the target itself, so no copy is needed, and both
  // temporaries are released at the end.
  EXPECT_EQ(Passes(),
            "take _PostProcess 64x64 RG11B10Float\n"
            "target _PostProcess (new)\n"
            "_MainTex = Source\n"
            "draw FullScreen with Tint\n"
            "_MainTex = none\n"
            "take _PostProcess2 64x64 RG11B10Float\n"
            "target _PostProcess2 (new)\n"
            "_MainTex = _PostProcess\n"
            "draw FullScreen with Tint\n"
            "_MainTex = none\n"
            "target Target (new)\n"
            "_MainTex = _PostProcess2\n"
            "draw FullScreen with Tint\n"
            "_MainTex = none\n"
            "release _PostProcess\n"
            "release _PostProcess2\n");
}

TEST_F(Stacks, TheHighestPriorityCounts) {
  const auto add = [](int32_t priority) {
    const Ptr<GameObject> object = GameObject::Create("Stack");
    // Inactive while it is set up, so that the stack has its priority before it is enabled.
    object->SetActive(false);
    const Ptr<PostProcessStack> stack = object->AddComponent<PostProcessStack>();
    stack->Priority = priority;
    object->SetActive(true);
    return stack;
  };
  const Ptr<PostProcessStack> first = add(5), second = add(5);
  // The lower priority must not win, not even when one of the two higher stacks is switched off.
  add(2);
  // Of two stacks with the same priority the later one counts. It gives way to the first while it
  // is disabled and takes its place again afterwards.
  EXPECT_EQ(PostProcessStack::Current(), second);
  second->SetEnabled(false);
  EXPECT_EQ(PostProcessStack::Current(), first);
  second->SetEnabled(true);
  EXPECT_EQ(PostProcessStack::Current(), second);
}

TEST_F(Stacks, LevelsOfABloom) {
  const Ref<BloomV2> bloom = bench.Add<BloomV2>("BloomV2");
  CommandBuffer buffer;
  // Prepare records its commands into this buffer, so it has to be set first.
  bloom->SetBuffer(buffer);
  ASSERT_TRUE(bloom->Prepare(MakeRef<RenderTexture>(1920, 1080), 1920, 1080));
  // Drops the lines traced while recording; those of the execution are wanted.
  bench.trace->TakeLines();
  bench.graphics.Context().Execute(buffer);
  const std::string lines = bench.trace->TakeLines();
  // Only the lines that take a texture are kept, as the sizes are all that matters here.
  std::string sizes;
  for (const std::string_view line : Split(lines, "\n"))
    if (line.starts_with("take ")) (sizes += line) += '\n';
  // The result has half the size of the source. The first level keeps its shape, as 32 * 1920 /
  // 1080 is 56.9, and the second is half of the first.
  EXPECT_EQ(sizes, "take _BloomResult 960x540 RGBA32\ntake _Bloom_1 56x32 RGBA32\ntake _Bloom_2 28x16 RGBA32\n");
}

}  // namespace
}  // namespace zarn

/*
 * Checks the pipeline mostly by the text of the commands that it issues. Lines draws one frame
 * through the bench and returns the matching lines, and Drawn keeps the draws and copies, so a
 * second call means a second frame. The tests set up layers, queues and cameras first and compare
 * the order of the commands; the last two look at sizes instead.
 */
#include "app/render/pipeline/grab_pass.h"
#include "app/render/pipeline/scene_blur.h"
#include "app/render/pipeline_bench.h"
#include "engine/core/text.h"

namespace zarn {
namespace {

class Pipelines : public testing::Test {
 protected:
  Ptr<SpriteRenderer> Add(const std::string& name, std::string_view layer = "Default", int queue = 3000) {
    const Ptr<SpriteRenderer> renderer = AddSprite(name, sprite);
    renderer->SetSortingLayerName(layer);
    // The default queue leaves the material untouched.
    if (queue != 3000) renderer->material()->SetRenderQueue(queue);
    return renderer;
  }
  template <class Fits> std::string Lines(Fits fits) {
    std::string found;
    // Kept in a variable because the views from the split point into it.
    const std::string lines = bench.Draw();
    for (const std::string_view line : Split(lines, "\n"))
      if (!line.empty() && fits(line)) (found += line) += '\n';
    return found;
  }
  // Only what is drawn, with its filter, and what is copied.
  std::string Drawn() {
    return Lines([](std::string_view line) { return line.starts_with("draw ") || line.starts_with("copy "); });
  }

  // Declared first and so destroyed last, after the sprite and the shaders.
  PipelineBench<TraceBench> bench;
  EffectShaders shaders;
  const Ref<Sprite> sprite = MakeSprite({1, 0, 0});
};

TEST_F(Pipelines, AFrame) {
  Add("Hero", "Mid");
  // Lines with an equals sign are left out. What remains is the whole path: the world goes to a
  // texture, which is then drawn to the screen and released.
  EXPECT_EQ(Lines([](std::string_view line) { return line.find(" = ") == std::string_view::npos; }),
            "cull Camera: 1\n"
            "target Screen\n"
            "viewport 0,0 480x270\n"
            "take _ColorTexture 480x270 RG11B10Float\n"
            "take _DepthTexture 480x270 RGBA32 depth\n"
            "target _ColorTexture (new) depth _DepthTexture (new)\n"
            "viewport 0,0 480x270\n"
            "viewport 0,0 480x270\n"
            "clear color depth\n"
            "viewport 0,0 480x270\n"
            "keyword _DEBUG_MIPMAPS off\n"
            "draw q2501-5000 layers 0-3 [OutLine,SRPUnlit]: Hero\n"
            "submit\n"
            "target Screen (new)\n"
            "draw FullScreen with Hidden/Moxa/BlitCopy\n"
            "release _ColorTexture\n"
            "release _DepthTexture\n"
            "submit\n");
}

TEST_F(Pipelines, NothingIsDrawnWithoutCameras) {
  bench.camera->SetEnabled(false);
  int events = 0;
  ZarnRenderContext::Current()->AfterSubmit.Add([&](RenderContext&, std::span<const Ptr<Camera>>) { ++events; });
  EXPECT_EQ(bench.Draw(), "");
  bench.camera->SetEnabled(true);
  bench.Draw();
  // The frame without a camera must not have raised the event.
  EXPECT_EQ(events, 1);
}

TEST_F(Pipelines, GrabsAndABlurInOrder) {
  bench.Settings().UseGrabPass = true;
  Add("Sky", "Far");
  Add("Hero", "Mid");
  Add("Smoke", "Near", 3099);
  for (const int queue : {3100, 3100, 3200})
    Add("Glass" + std::to_string(queue), "Near", queue)->gameObject().AddComponent<GrabPass>();
  Add("Rain", "Near", 4000);
  const Ptr<SceneBlur> blur = GameObject::Create("Blur")->AddComponent<SceneBlur>();
  // Layer 1 is Far, so the blur splits the first queue range into layers 0-1 and 2-3.
  blur->GrabAfterSortingLayer = 1;
  blur->BlurStack = MakeRef<QuickBlur>();
  blur->BlurStack->shader = shaders.Load("QuickBlur");
  blur->BlurStack->pixels = 8;  // one level
  // A grab comes where a queue with a GrabPass begins. The two glasses at 3100 share one, the
  // glass at 3200 gets another, and Rain at 4000 has none and joins the last range. Smoke at 3099
  // is still drawn before the first grab.
  EXPECT_EQ(Drawn(),
            "draw q2501-3000 layers 0-1 [OutLine,SRPUnlit]: Sky\n"
            "draw FullScreen#1 with QuickBlur\n"
            "draw FullScreen with Hidden/Moxa/BlitCopy\n"  // nothing is read and written at once
            "draw FullScreen#3 with QuickBlur\n"
            "draw q2501-3000 layers 2-3 [OutLine,SRPUnlit]: Hero\n"
            "draw q3001-3099 layers 0-3 [OutLine,SRPUnlit]: Smoke\n"
            "copy _ColorTexture to _GrabTexture\n"
            "draw q3100-3199 layers 0-3 [OutLine,SRPUnlit]: Glass3100 Glass3100\n"
            "copy _ColorTexture to _GrabTexture\n"
            "draw q3200-5000 layers 0-3 [OutLine,SRPUnlit]: Glass3200 Rain\n"
            "draw FullScreen with Hidden/Moxa/BlitCopy\n");
}

TEST_F(Pipelines, WhatCanNotGrabIsNotDrawn) {
  // UseGrabPass isn't turned on here, and a glass without its grab is left out altogether.
  Add("Glass", "Mid", 3100)->gameObject().AddComponent<GrabPass>();
  EXPECT_EQ(Drawn().find("Glass"), std::string::npos);
}

TEST_F(Pipelines, CamerasOfEachMode) {
  Add("Hero", "Mid");
  Add("Far", "Default");
  bench.parameter->sortingLayerMax = 0;
  bench.AddCamera("UI", 2, CameraMode::Canvas);
  bench.AddCamera("Effects", 1, CameraMode::Procedural);
  // The sprite Far is in the layer Default, which the first camera sees, while Hero is in layer 2,
  // above its limit of 0. The canvas camera has no such range and draws both; the procedural one
  // adds no draw.
  EXPECT_EQ(Drawn(),
            "draw q2501-5000 layers 0-0 [OutLine,SRPUnlit]: Far\n"
            "draw q2501-5000 [SRPUnlit]: Far+Hero\n"
            "draw FullScreen with Hidden/Moxa/BlitCopy\n");
}

TEST_F(Pipelines, AWorldThatStandsStillIsDrawnOnce) {
  const Ptr<SpriteRenderer> hero = Add("Hero", "Mid");
  bench.AddCamera("UI", 2, CameraMode::Canvas);
  const std::string world = "draw q2501-5000 layers 0-3 [OutLine,SRPUnlit]: Hero\n",
                    others = "draw q2501-5000 [SRPUnlit]: Hero\ndraw FullScreen with Hidden/Moxa/BlitCopy\n";
  EXPECT_EQ(Drawn(), world + others);
  ZarnRenderPipeline::Current()->KeepsWorld = true;
  EXPECT_EQ(Drawn(), world + "copy _ColorTexture to World\n" + others);
  // The world comes from the copy in both frames, while the rest is drawn anew. Hero still counts
  // as visible though he isn't drawn.
  for (int frame = 0; frame < 2; ++frame) EXPECT_EQ(Drawn(), "copy World to _ColorTexture\n" + others);
  EXPECT_TRUE(hero->isVisible());
  ZarnRenderPipeline::Current()->KeepsWorld = false;
  EXPECT_EQ(Drawn(), world + others);
}

TEST_F(Pipelines, TheResolutionFollowsTheTier) {
  Screen::SetFixedDpiFactor(1);
  // Level 0 gives 0.9 of the display's width and level 1 gives 0.75: 1728 and 1440 of 1920. The
  // third case goes back to level 0, so a result built on the previous width would fail.
  const struct {
    int level;
    int displayWidth;
    int width;
  } cases[] = {{0, 1920, 1728}, {1, 1920, 1440}, {0, 1920, 1728}, {1, 3840, 2880}};
  for (const auto& [level, displayWidth, width] : cases) {
    Screen::SetDisplay({.width = displayWidth, .height = 1080, .dpi = 300});
    bench.Settings().SetResolutionLevel(level);
    bench.Step();
    EXPECT_EQ(Screen::width(), width) << level;
  }
}

TEST_F(Pipelines, NarrowScreensKeepAMargin) {
  Screen::Display display;
  display.width = 400;
  display.height = 400;
  Screen::SetDisplay(display);
  bench.Step();
  bench.Step();
  // At 16:9 a width of 400 takes a height of 225, which leaves 175 below it at the upper edge. A
  // sixth of 400 is 66.7, and 175 - 66.7 gives 108.
  const RectInt seen = ZarnRenderPipeline::Current()->CurrentViewPort;
  // From the upper edge, lowered by a sixth.
  EXPECT_EQ(seen, (RectInt{0, 108, 400, 225}));
  EXPECT_NEAR(bench.camera->aspect(), 16.0f / 9, 0.01f);
}

}  // namespace
}  // namespace zarn

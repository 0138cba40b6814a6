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
    if (queue != 3000) renderer->material()->SetRenderQueue(queue);
    return renderer;
  }
  // Only what is drawn, with its filter, and what is copied.
  std::string Drawn() {
    std::string found;
    const std::string lines = bench.Draw();
    for (const std::string_view line : Split(lines, "\n")) {
      if (line.starts_with("draw ") || line.starts_with("copy ")) (found += line) += '\n';
    }
    return found;
  }

  PipelineBench<TraceBench> bench;
  const Ref<Sprite> sprite = MakeSprite({1, 0, 0});
};

TEST_F(Pipelines, AFrame) {
  Add("Hero", "Mid");
  bench.Draw();
  EXPECT_EQ(bench.Draw(), "");
}

TEST_F(Pipelines, NothingIsDrawnWithoutCameras) {
  bench.camera->SetEnabled(false);
  int events = 0;
  ZarnRenderContext::Current()->AfterSubmit.Add([&](RenderContext&, std::span<const Ptr<Camera>>) { ++events; });
  EXPECT_EQ(bench.Draw(), "");
  bench.camera->SetEnabled(true);
  bench.Draw();
  EXPECT_EQ(events, 1);
}

TEST_F(Pipelines, GrabsAndABlurInOrder) {
  bench.Settings().UseGrabPass = true;
  Add("Sky", "Far");
  Add("Hero", "Mid");
  Add("Smoke", "Near", 3099);
  for (const int queue : {3100, 3100, 3200}) Add("Glass" + std::to_string(queue), "Near", queue)->gameObject().AddComponent<GrabPass>();
  Add("Rain", "Near", 4000);
  const Ptr<SceneBlur> blur = GameObject::Create("Blur")->AddComponent<SceneBlur>();
  blur->GrabAfterSortingLayer = 1;
  EXPECT_EQ(Drawn(), "");
}

TEST_F(Pipelines, WhatCanNotGrabIsNotDrawn) {
  Add("Glass", "Mid", 3100)->gameObject().AddComponent<GrabPass>();
  EXPECT_EQ(Drawn().find("Glass"), std::string::npos);
}

TEST_F(Pipelines, CamerasOfEachMode) {
  Add("Hero", "Mid");
  Add("Far", "Default");
  bench.parameter->sortingLayerMax = 0;
  bench.AddCamera("UI", 2, CameraMode::Canvas);
  bench.AddCamera("Effects", 1, CameraMode::Procedural);
  EXPECT_EQ(Drawn(), "");
}

TEST_F(Pipelines, TheResolutionFollowsTheTier) {
  Screen::Display display;
  display.width = 1920;
  display.height = 1080;
  display.dpi = 300;
  Screen::SetDisplay(display);
  Screen::SetFixedDpiFactor(1);
  const struct {
    int level;
    int width;
  } cases[] = {{0, 1728}, {1, 1440}, {0, 1728}};
  for (const auto& [level, width] : cases) {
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
  const RectInt seen = ZarnRenderPipeline::Current()->CurrentViewPort;
  // From the upper edge, lowered by a sixth.
  EXPECT_EQ(seen, (RectInt{0, 108, 400, 225}));
  EXPECT_NEAR(bench.camera->aspect(), 16.0f / 9, 0.01f);
}

}  // namespace
}  // namespace zarn

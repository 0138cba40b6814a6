#include <memory>
#include <random>

#include "app/render/pipeline/custom_render_parameter.h"
#include "app/render/pipeline/zarn_render_asset.h"
#include "engine/gfx/graphics.h"
#include "engine/gfx/screen.h"
#include "engine/gfx/sprite_renderer.h"
#include "engine/gfx/trace_device.h"
#include "engine/scene/scene.h"
#include "ratio.h"

namespace zarn {
namespace {

constexpr int kinds = 4, count = 2000;

void MakeScene() {
  std::vector<Ref<Sprite>> sprites;
  for (int kind = 0; kind < kinds; ++kind) sprites.push_back(MakeRef<Sprite>(MakeRef<Texture2D>(16, 16)));
  std::minstd_rand random(1);
  for (int i = 0; i < count; ++i) {
    const Ptr<SpriteRenderer> renderer = GameObject::Create("Sprite")->AddComponent<SpriteRenderer>();
    renderer->SetSprite(sprites[random() % kinds]);
    renderer->transform().SetPosition({static_cast<float>(random() % 160) / 10 - 8, static_cast<float>(random() % 80) / 10 - 4, 0});
  }
  const Ptr<Camera> camera = GameObject::Create("Camera")->AddComponent<Camera>();
  camera->orthographic = true;
  camera->transform().SetPosition({0, 0, -10});
  camera->gameObject().AddComponent<CustomCamera>()->Parameter->RenderLight = true;
}

void Run() {
  Screen::SetResolution(480, 270, false);
  MakeScene();
  const auto trace = std::make_shared<TraceDevice>();
  Graphics graphics(trace);
  const Ref<ZarnRenderAsset> asset = MakeRef<ZarnRenderAsset>();
  const auto drawWith = [&](Ref<PipelineAsset> chosen) {
    PipelineAsset::SetCurrent(std::move(chosen));
    return Seconds([&] {
      for (int i = 0; i < 10; ++i) graphics.RenderFrame();
      trace->TakeLines();
    });
  };
  CompareRuns("2,000 sprites: the game's pipeline / the plain", [&] { drawWith(asset); }, [&] { drawWith(nullptr); }, 1.5);
  PipelineAsset::SetCurrent(nullptr);
  Scene::Clear();
}

}  // namespace
}  // namespace zarn

int main() { zarn::Run(); }

/*
 * Fills a scene with 2,000 sprites, eight lamps with shadow casters and a camera, and compares
 * drawing it with a ZarnRenderAsset to drawing it with no pipeline asset. The pictures go to a
 * TraceDevice. One frame is drawn first and its trace searched for a sign of shadows, and the
 * program exits with 1 if there is none.
 */
#include <cstdlib>
#include <fstream>
#include <memory>
#include <random>
#include <sstream>

#include "app/render/light/lighting.h"
#include "app/render/light/mesh_builder.h"
#include "app/render/light/shadow_caster.h"
#include "app/render/light/zarn_light.h"
#include "app/render/material/map_resource_manager.h"
#include "app/render/pipeline/custom_render_parameter.h"
#include "engine/core/frame_time.h"
#include "engine/core/main_loop.h"
#include "engine/gfx/graphics.h"
#include "engine/gfx/screen.h"
#include "engine/gfx/sprite_renderer.h"
#include "engine/gfx/trace_device.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_frame.h"
#include "ratio.h"

namespace zarn {
namespace {

constexpr int kinds = 4, count = 2000;

// The path is relative, so the program has to be started in the directory that holds content.
Own<Shader> ReadShader(const std::string& name) {
  std::ostringstream text;
  text << std::ifstream("content/Shader/" + name + ".shader").rdbuf();
  return Shader::Read(name, text.str());
}

// Lamps all over the picture, each with a shadow, and some figures that throw them.
void AddLights(const Own<Shader>& light, const Own<Shader>& figure) {
  MapResourceManager::Instance()->LightMapMat = MakeRef<Material>(Ref<Shader>(light));
  for (int i = 0; i < 8; ++i) {
    const Ptr<GameObject> lamp = GameObject::Create("Lamp");
    // From -7 to 7 in steps of 2.
    lamp->transform().SetPosition({static_cast<float>(i * 2 - 7), 0, 0});
    lamp->AddComponent<MeshFilter>();
    lamp->AddComponent<Light2D::MeshBuilder>()->m_LightType = Light2D::MeshBuilder::LightType::Point;
    LightInfo& info = lamp->AddComponent<ZarnLight>()->Light;
    info.m_enable = info.UseShadow = true;
    info.LightLayer = LightLayer::Role | LightLayer::Scene;
    const Ptr<SpriteRenderer> caster = GameObject::Create("Figure", &lamp->transform())->AddComponent<SpriteRenderer>();
    caster->SetSprite(MakeRef<Sprite>(MakeRef<Texture2D>(16, 16)));
    caster->SetSharedMaterial(MakeRef<Material>(Ref<Shader>(figure)));
    caster->gameObject().AddComponent<ShadowCaster>();
  }
}

void MakeScene() {
  std::vector<Ref<Sprite>> sprites;
  for (int kind = 0; kind < kinds; ++kind) sprites.push_back(MakeRef<Sprite>(MakeRef<Texture2D>(16, 16)));
  // A fixed seed, and a generator whose numbers the standard lays down, so each run of the program
  // draws the same scene.
  std::minstd_rand random(1);
  for (int i = 0; i < count; ++i) {
    const Ptr<SpriteRenderer> renderer = GameObject::Create("Sprite")->AddComponent<SpriteRenderer>();
    renderer->SetSprite(sprites[random() % kinds]);
    // In tenths, x from -8 to 7.9 and y from -4 to 3.9. Values in braces are evaluated from left
    // to right, so x takes its random number before y; plain function arguments would leave that
    // order open.
    renderer->transform().SetPosition(
        {static_cast<float>(random() % 160) / 10 - 8, static_cast<float>(random() % 80) / 10 - 4, 0});
  }
  const Ptr<Camera> camera = GameObject::Create("Camera")->AddComponent<Camera>();
  camera->orthographic = true;
  camera->transform().SetPosition({0, 0, -10});
  camera->gameObject().AddComponent<CustomCamera>()->Parameter->RenderLight = true;
}

void Run() {
  Screen::SetResolution(480, 270, false);
  const SceneFrame scenes;
  // Owned here until the function returns, which is after the scene is cleared; the materials get
  // only a Ref made from them.
  const Own<Shader> light = ReadShader("LightMap"), figure = ReadShader("Actor");
  MakeScene();
  AddLights(light, figure);
  const auto trace = std::make_shared<TraceDevice>();
  Graphics graphics(trace);
  const Ref<ZarnRenderAsset> asset = MakeRef<ZarnRenderAsset>();
  PipelineAsset::SetCurrent(asset);
  MainLoop::Step(FrameTime::fixedDeltaTime);  // lights begin
  graphics.RenderFrame();
  // Without this check, a scene whose shadows went missing would look cheap and pass.
  if (trace->TakeLines().find("_ShadowVP") == std::string::npos) std::printf("nothing throws a shadow\n"), std::exit(1);
  // Switches the pipeline, then draws ten frames. The trace is fetched once after them and inside
  // the run, which burdens both sides alike.
  const auto drawWith = [&](Ref<PipelineAsset> chosen) {
    PipelineAsset::SetCurrent(std::move(chosen));
    return Seconds([&] {
      for (int i = 0; i < 10; ++i) graphics.RenderFrame();
      trace->TakeLines();
    });
  };
  CompareRuns(
      "2,000 sprites: the game's pipeline / the plain", [&] { drawWith(asset); }, [&] { drawWith(nullptr); }, 1.5);
  // No pipeline asset stays current while the scene and the main loop are taken down.
  PipelineAsset::SetCurrent(nullptr);
  Scene::Clear();
  MainLoop::Shutdown();
}

}  // namespace
}  // namespace zarn

int main() { zarn::Run(); }

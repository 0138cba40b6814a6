/*
 * Checks how well sprites are batched and what drawing them costs. One scene of 2,000 sprites
 * first goes through a tracing device, which gives the number of draw calls and the time without a
 * graphics card. The same scene is then drawn with OpenGL ES and compared with equal quads in
 * ready meshes. The scene has to exist before either part, since the meshes are made from its
 * renderers.
 */
#include <cstdio>
#include <memory>
#include <random>

#include "engine/gfx/gles_device.h"
#include "engine/gfx/graphics.h"
#include "engine/gfx/screen.h"
#include "engine/gfx/sorting_layer.h"
#include "engine/gfx/sprite_renderer.h"
#include "engine/gfx/trace_device.h"
#include "engine/scene/scene.h"
#include "ratio.h"

namespace zarn {
namespace {

// The kinds are texture, sorting layer and mesh at once; SortingLayer::Define lists exactly these
// four layers by hand.
constexpr int kinds = 4, count = 2000;

Ref<Sprite> MakeSprite(int kind) {
  Ref<Texture2D> texture = MakeRef<Texture2D>(16, 16);
  // Goes through the 16 by 16 pixels in rows: i = 35 is column 3 of row 2. Green depends on the
  // kind, 0.5 for kind 2, so the textures differ.
  for (int i = 0; i < 256; ++i)
    texture->SetPixel(i % 16, i / 16, Color(i % 16 / 16.0f, static_cast<float>(kind) / kinds, 1));
  return MakeRef<Sprite>(texture);
}

// One sorting layer for each texture; created in random order.
void MakeScene() {
  SortingLayer::Define({{"0", 0}, {"1", 1}, {"2", 2}, {"3", 3}});
  std::vector<Ref<Sprite>> sprites;
  for (int kind = 0; kind < kinds; ++kind) sprites.push_back(MakeSprite(kind));
  std::minstd_rand random(1);
  for (int i = 0; i < count; ++i) {
    const size_t kind = random() % kinds;
    Ptr<SpriteRenderer> renderer = GameObject::Create("Sprite")->AddComponent<SpriteRenderer>();
    renderer->SetSprite(sprites[kind]);
    // The layer equals the kind, so sorting by layer brings sprites of one texture together,
    // however mixed they were created.
    renderer->sortingLayerID = static_cast<int>(kind);
    // Places run from -8 to 7.9 across and from -4 to 3.9 upwards, in steps of a tenth.
    renderer->transform().SetPosition(
        {static_cast<float>(random() % 160) / 10 - 8, static_cast<float>(random() % 80) / 10 - 4, 0});
  }
  Ptr<Camera> camera = GameObject::Create("Camera")->AddComponent<Camera>();
  camera->orthographic = true;
  camera->transform().SetPosition({0, 0, -10});
}

void Run() {
  Screen::SetResolution(480, 270, false);
  MakeScene();

  auto trace = std::make_shared<TraceDevice>();
  double withoutPicture = 0;
  {
    // This block ends the first Graphics before the one for the real device is made.
    Graphics graphics(trace);
    graphics.RenderFrame();
    // Read after a single frame, before the timed ones go through the same device.
    std::printf("%-45s %6d  (at most 20)\n", "calls for 2,000 sprites of 4 textures", trace->drawCalls);
    CheckAim(trace->drawCalls <= 20);
    withoutPicture = Seconds([&] {
                       for (int i = 0; i < 20; ++i) graphics.RenderFrame();
                     }) /
                     20;
  }
  std::printf("%-45s %6.2f ms\n", "a frame of them up to the device", withoutPicture * 1000);

  // The same vertices as ready meshes: what the card needs by itself.
  auto gles = std::make_shared<GlesDevice>();
  Graphics graphics(gles);
  CommandBuffer bare;
  for (int kind = 0; kind < kinds; ++kind) {
    Ref<Mesh> mesh = MakeRef<Mesh>();
    Ref<Material> material = MakeRef<Material>("Sprite");
    for (const Ptr<Renderer>& renderer : Renderer::Enabled()) {
      // Keeps each mesh to one texture, so the whole yardstick needs only four meshes.
      if (renderer->sortingLayerID != kind) continue;
      const Vector3 place = renderer->transform().position();
      // Centres a quad 0.16 wide on the sprite's place: at x = 1 it spans 0.92 to 1.08.
      mesh->AddQuad({place.x - 0.08f, place.y - 0.08f, 0.16f, 0.16f}, {0, 0, 1, 1});
      material->SetMainTexture(renderer->Properties().GetTexture("_MainTex"));
    }
    bare.DrawMesh(mesh, {}, material);
  }
  // Reading the pixels back makes the processor wait until the card has drawn them. Without it,
  // the times would cover little more than handing over the commands.
  const auto finish = [&] { gles->ReadPixels(graphics.Picture()); };
  CompareRuns(
      "2,000 sprites / the same as ready meshes",
      [&] {
        graphics.RenderFrame();
        finish();
      },
      [&] {
        graphics.Context().SetupCamera(Camera::allCameras().front());
        gles->Clear(true, true, {});
        graphics.Context().Execute(bare);
        finish();
      });
  // The objects go while the device and its Graphics still exist, as both are destroyed only when
  // this function returns.
  Scene::Clear();
}

}  // namespace
}  // namespace zarn

int main() { zarn::Run(); }

/*
 * Sets up what the light tests draw. LightScene fills in the map materials, then creates two
 * sprites and two lights, while LitFrames makes a lit pipeline asset current and turns the lights
 * on for the camera of a bench. The bench has to exist before LitFrames, which adds a component to
 * its camera. The current pipeline and its context are global, so LitFrames takes them down again
 * when it goes.
 */
#pragma once

#include <fstream>
#include <sstream>

#include "app/render/light/light_source.h"
#include "app/render/light/lighting.h"
#include "app/render/light/mesh_builder.h"
#include "app/render/light/shadow.h"
#include "app/render/light/shadow_caster.h"
#include "app/render/light/zarn_light.h"
#include "app/render/material/map_resource_manager.h"
#include "app/render/pipeline/custom_render_parameter.h"
#include "app/render/pipeline/zarn_render_context.h"
#include "app/render/pipeline/zarn_render_pipeline.h"
#include "engine/gfx/sprite_renderer.h"
#include "engine/picture.h"

namespace zarn {

// Shaders as the game has them.
inline Own<Shader> ReadShader(const std::string& name) {
  std::ostringstream text;
  // The path is relative to the working directory. A file that can't be opened adds no characters,
  // so Shader::Read then gets an empty text.
  text << std::ifstream("content/Shader/" + name + ".shader").rdbuf();
  return Shader::Read("Shader/" + name, text.str());
}

// The game's pipeline, which draws the camera of a bench with lights.
class LitFrames {
 public:
  LitFrames(DrawingBench& bench, MRTType type) {
    const Ref<ZarnRenderContext> shared = ZarnRenderContext::Current();
    shared->RoleClearColors->Ambient = shared->SceneClearColors->Ambient = Color(0.3f, 0.3f, 0.4f);
    // The settings are filled in before the asset becomes current, since a pipeline takes them
    // over when it is built.
    asset->settings->SetMRTLighting(type);
    asset->settings->Lighting = true;
    PipelineAsset::SetCurrent(asset);
    const Ptr<CustomCamera> custom = bench.camera->gameObject().AddComponent<CustomCamera>();
    custom->Parameter->RenderLight = true;
    custom->Parameter->ClearColor = Color(0.1f, 0.15f, 0.2f);
  }
  ~LitFrames() {
    PipelineAsset::SetCurrent(nullptr);
    ZarnRenderContext::CleanUp();
  }

  // From now on one of the maps takes the place of the picture.
  void Show(const char* map) {
    const PropertyId id = PropertyToID(map);
    // Without this the copies of earlier maps would stay in the list and run too. The new one
    // captures the id by value, as it runs after Show has returned.
    ZarnRenderContext::Current()->AfterCameraRender.Clear();
    ZarnRenderContext::Current()->AfterCameraRender.Add([id](RenderContext& context, ZarnRenderContext::Cameras) {
      CommandBuffer buffer;
      buffer.Copy(id, ZarnRenderPipeline::Current()->ColorTarget());
      context.Execute(buffer);
    });
  }

 private:
  const Ref<ZarnRenderAsset> asset = MakeRef<ZarnRenderAsset>();
};

// A pale wall, a fighter before it and two lights: a warm one on the left, and a triangle of the stage.
class LightScene {
 public:
  LightScene() {
    const Ptr<MapResourceManager> resources = MapResourceManager::Instance();
    resources->LightMapMat = MakeRef<Material>(Ref<Shader>(lightShader));
    resources->UnlitMat = MakeRef<Material>(Ref<Shader>(unlitShader));
    wall = Add("Wall", {0, 0, 0.5f}, 20, Color(0.8f, 0.8f, 0.8f), true);
    hero = Add("Hero", {-1, 0, 0}, 1.5f, Color(1, 1, 1), false);
    lamp = AddLight("Lamp", {-4, 1, 0}, LightLayer::Role | LightLayer::Scene);
    lamp->Light.AmbientColor = Color(1, 0.8f, 0.5f);
    lamp->Light.BrightColor = Color(0.5f, 0.3f, 0.1f);
    lamp->Light.HighlightColor = Color(1, 0.9f, 0.5f);
    lampShape = ShapeOf(lamp);
    lampShape->m_LightType = Light2D::MeshBuilder::LightType::Point;
    lampShape->_innerRadius = 1;
    lampShape->_falloff = 4;
    // Unlike the lamp it has just the Scene bit, so the two differ in their layers as well as in
    // colour and shape.
    window = AddLight("Window", {4, 0, 0}, LightLayer::Scene);
    window->Light.AmbientColor = Color(0.4f, 0.6f, 1);
    window->Light.BrightColor = Color(0, 0.1f, 0.3f);
    const auto shape = ShapeOf(window);
    shape->m_ShapeLightParametricSides = 3;
    shape->_innerRadius = 2;
  }

  static Ptr<Light2D::MeshBuilder> ShapeOf(Ptr<ZarnLight> light) {
    // The filter is there before the builder is added. Both calls reuse a component that exists,
    // so asking again returns the same shape.
    light->gameObject().GetOrAddComponent<MeshFilter>();
    return light->gameObject().GetOrAddComponent<Light2D::MeshBuilder>();
  }

  // Initialised before the constructor's body, which already makes materials from them.
  const Own<Shader> lightShader = ReadShader("LightMap"), unlitShader = ReadShader("Unlit"),
                    actorShader = ReadShader("Actor");
  Ptr<SpriteRenderer> wall, hero;
  Ptr<ZarnLight> lamp, window;
  Ptr<Light2D::MeshBuilder> lampShape;

 private:
  static Ptr<ZarnLight> AddLight(const char* name, Vector3 place, uint32_t layer) {
    const Ptr<GameObject> object = GameObject::Create(name);
    object->transform().SetPosition(place);
    const Ptr<ZarnLight> light = object->AddComponent<ZarnLight>();
    light->Light.m_enable = true;
    light->Light.LightLayer = layer;
    return light;
  }
  Ptr<SpriteRenderer> Add(const char* name, Vector3 place, float size, Color color, bool isStage) {
    const Ptr<GameObject> object = GameObject::Create(name);
    object->transform().SetPosition(place);
    object->transform().SetLocalScale({size, size, 1});
    const Ptr<SpriteRenderer> renderer = object->AddComponent<SpriteRenderer>();
    const Ref<Texture2D> picture = MakeRef<Texture2D>(64, 64);
    for (int y = 0; y < 64; ++y) {
      for (int x = 0; x < 64; ++x) {
        // A disc of radius 30 around pixel 32,32. On the middle row x = 3 is inside with 29 * 29 =
        // 841, and x = 2 is outside, as 900 is not less than 900. The stage fills the whole
        // square.
        const bool isInside = isStage || (x - 32) * (x - 32) + (y - 32) * (y - 32) < 30 * 30;
        picture->SetPixel(x, y, isInside ? color : Color::Clear());
      }
    }
    renderer->SetSprite(MakeRef<Sprite>(picture, 64));
    renderer->sortingOrder = isStage ? 0 : 1;
    const Ref<Material> material = MakeRef<Material>(Ref<Shader>(actorShader));
    // The material is made for this one sprite, so the keyword reaches the stage and not the
    // fighter.
    if (isStage) material->EnableKeyword("_USE_SCENE_LIGHT");
    renderer->SetSharedMaterial(material);
    return renderer;
  }
};

}  // namespace zarn

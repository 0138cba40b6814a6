/*
 * Puts a bench of any kind under the game's own pipeline. PipelineBench adds sorting layers, an
 * asset and camera parameters to the bench that it derives from, and its destructor resets the
 * global state. EffectShaders reads post-process shaders from disk and keeps them.
 */
#pragma once

#include <fstream>
#include <sstream>

#include "app/render/pipeline/custom_render_parameter.h"
#include "app/render/pipeline/zarn_render_context.h"
#include "app/render/pipeline/zarn_render_pipeline.h"
#include "app/render/postprocess/post_process_stack.h"
#include "engine/gfx/sorting_layer.h"
#include "engine/gfx/sprites.h"
#include "engine/picture.h"

namespace zarn {

// A bench whose frames the game's own pipeline draws. Its camera sees the sorting layers 0 to 3.
template <class Bench> class PipelineBench : public Bench {
 public:
  PipelineBench() {
    // A layer counts by its place in this list and not by its number: Far is 1 and Mid is 2.
    // Canvas and Top lie beyond the camera's limit of 3.
    SortingLayer::Define({{"Default", 0}, {"Far", -7}, {"Mid", 300}, {"Near", 5}, {"Canvas", 9}, {"Top", 10}});
    asset->ResolutionTiers = {1, 0.5f};
    asset->settings->PreZPass = false;
    PipelineAsset::SetCurrent(asset);
    parameter = AddParameter(this->camera);
    parameter->sortingLayerMax = 3;
    parameter->ClearColor = this->camera->backgroundColor;
  }
  ~PipelineBench() {
    PipelineAsset::SetCurrent(nullptr);
    ZarnRenderContext::CleanUp();
    SortingLayer::Define({{"Default", 0}});
    // Worked out from the display as it is now, since a test may have changed it.
    Screen::SetFixedDpiFactor(Screen::dpi() / 300);
  }

  static Ref<CustomRenderParameter> AddParameter(const Ptr<Camera>& camera) {
    return camera->gameObject().template AddComponent<CustomCamera>()->Parameter;
  }
  Ptr<Camera> AddCamera(const std::string& name, float depth, CameraMode mode) {
    const Ptr<GameObject> object = GameObject::Create(name);
    object->transform().SetPosition({0, 0, -10});
    const Ptr<Camera> added = object->template AddComponent<Camera>();
    added->orthographic = true;
    added->depth = depth;
    AddParameter(added)->mode = mode;
    return added;
  }

  // Takes effect with the next pipeline.
  ZarnRenderAsset::Settings& Settings() { return *asset->settings; }
  void Rebuild() { PipelineAsset::Rebuild(); }

  // Made before the constructor's body, which already changes its settings.
  const Ref<ZarnRenderAsset> asset = MakeRef<ZarnRenderAsset>();
  Ref<CustomRenderParameter> parameter;
};

// Shaders of the game by their names, as content/ has them.
class EffectShaders {
 public:
  Ref<Shader> Load(const std::string& name) {
    std::ostringstream text;
    text << std::ifstream("content/Shader/PostProcess/" + name + ".shader").rdbuf();
    // The loader keeps the shader. A name loaded twice is read twice.
    return Ref<Shader>(loaded.emplace_back(Shader::Read(name == "UberPost" ? "Hidden/Zarn/UberPost" : name, text.view())));
  }

 private:
  std::vector<Own<Shader>> loaded;
};

}  // namespace zarn

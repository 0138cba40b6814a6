/*
 * Starts the game and takes it down again. The constructor sets up logging, host information,
 * hooks and sorting layers, then the managers, and opens the render pipeline and the first scene
 * last. Both of those come from bundles through UseFile, which lends out an asset for the length
 * of one call. The destructor tells the components about the end before it clears the scene, and
 * shuts the shared services down after that.
 */
#include "app/client.h"

#include "app/battle/core/battle_cleaner.h"
#include "app/fill_hooks.h"
#include "app/render/pipeline/zarn_render_asset.h"
#include "app/render/pipeline/zarn_render_context.h"
#include "app/root/game_global.h"
#include "app/root/scene_manager.h"
#include "engine/assets/basic_assets.h"
#include "engine/assets/bundle.h"
#include "engine/core/log.h"
#include "engine/core/main_loop.h"
#include "engine/gfx/pipeline_asset.h"
#include "engine/gfx/sorting_layer.h"
#include "engine/scene/scene.h"
#include "framework/asset/record_file.h"
#include "framework/data/data_binding.h"
#include "framework/debug/log_tool.h"
#include "framework/native/host_files.h"
#include "framework/native/host_info.h"
#include "math/physics/layer_helper.h"

namespace zarn {

namespace {

void DefineSortingLayers() {
  std::vector<SortingLayer> layers;
  // Taken from the enumeration itself, so a new enumerator becomes a layer without a change here.
  for (const Enumerator& layer : TypeOf<LayerHelper::ESortingLayer>().enumerators) {
    layers.push_back({std::string(layer.name), static_cast<int32_t>(layer.value)});
  }
  SortingLayer::Define(std::move(layers));
}

}  // namespace

Client::Client(AudioOutput sound) : audio(sound) {
  Moxa::Debug::LogTool::Install();
  Moxa::Asset::RecordFile::AreShared();
  Moxa::Native::HostInfo::ReadDevice();
  FillHooks();
  DefineSortingLayers();
  Moxa::Scene::SceneManager::Initialize();
  BattleCleaner::Init();
  OpenPipeline();
  OpenFirstScene();
}

Client::~Client() {
  // Has to come before Scene::Clear, while there are still components to tell. The frame and audio
  // members outlive this whole body, since members are destroyed after it.
  Scene::NotifyAll(&Component::OnApplicationQuit);
  Scene::Clear();
  Moxa::Asset::RecordFile::Close();
  MainLoop::Shutdown();
  PipelineAsset::SetCurrent(nullptr);
  ZarnRenderContext::CleanUp();
  Moxa::Core::DataBinding::ResetHooks();
}

// There is no asset manager yet, so these two need nothing but their own files.
void Client::UseFile(std::string_view name, const std::function<void(Ptr<NamedObject>)>& use) {
  // "rendering/pipeline" becomes "/AssetBundle/rendering/pipeline.ab" below the package folder.
  const std::string file = Moxa::Native::HostFolders::package + "/AssetBundle/" + std::string(name) + ".ab";
  try {
    const Ref<AssetBundle> bundle = AssetBundle::Open(file);
    // The callback gets the bundle's first asset and must not keep it, because the bundle is
    // unloaded right afterwards. An Error thrown inside the callback is reported as a damaged file
    // too.
    use(bundle->LoadAll().at(0));
    bundle->Unload(true);
  } catch (const Error& error) {
    throw IoError(file + " is damaged or missing. Please install the game again. (" + error.what() + ")");
  }
}

// Without its file the plain one draws.
void Client::OpenPipeline() {
  try {
    UseFile("rendering/pipeline", [](Ptr<NamedObject> asset) {
      // A copy: what a bundle holds ends with it.
      PipelineAsset::SetCurrent(MakeRef<ZarnRenderAsset>(*Cast<ZarnRenderAsset>(asset)));
    });
  } catch (const IoError& error) {
    Log(LogLevel::Error, "Render", error.what());
  }
}

void Client::OpenFirstScene() {
  // Not caught here, unlike for the pipeline: without a first scene the error leaves the
  // constructor.
  UseFile("scene/sceneentry",
          [](Ptr<NamedObject> asset) { Scene::Replace("SceneEntry", Cast<SceneAsset>(asset)->MakeObjects()); });
}

}  // namespace zarn

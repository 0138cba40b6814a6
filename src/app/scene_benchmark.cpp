/*
 * Enters a scene whose camera runs along a timeline: it points the follow camera at the player
 * model, instantiates the prefab and binds the camera track to that model. LateTick then updates
 * the camera director.
 */
#include "app/scene_benchmark.h"

#include "app/battle/camera/camera_director.h"
#include "app/battle/camera/camera_follow.h"
#include "engine/anim/clip/animator.h"
#include "engine/anim/timeline/timeline_director.h"
#include "framework/asset/asset_manager.h"

namespace zarn {

Task<> SceneBenchmark::Enter() {
  if (camFollow && fakeplayer) camFollow->SetFollowTarget(&fakeplayer->transform());
  const auto assets = Moxa::Asset::AssetManagerBase::Instance();
  // Without an asset manager or a prefab there is no director, and the scene is entered all the
  // same.
  const Ptr<GameObject> scene = assets ? assets->InstantiatePrefab(BenchmarkScenePrefab) : nullptr;
  Playabledirector = scene ? scene->GetComponentInChildren<TimelineDirector>(true) : nullptr;
  if (Playabledirector && Playabledirector->asset) {
    for (const Ref<TimelineTrack>& track : Playabledirector->asset->tracks) {
      if (track->name == "CamAnim") Playabledirector->Bind(*track, fakeplayer);
    }
  }
  // This is no coroutine: everything above has run before the shared Enter starts.
  return SceneController::Enter();
}

void SceneBenchmark::LateTick(float deltaTime) {
  if (CameraDirector) CameraDirector->LateUpdateCamera(deltaTime);
}

}  // namespace zarn

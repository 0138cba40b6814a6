#pragma once

#include "app/root/scene_controller.h"
#include "framework/core/singleton_organizer.h"

namespace zarn {

class Animator;
class CameraDirector;
class CameraFollowSinglePlayer;
class TimelineDirector;

// Leads the battle's camera through a scene, along the track "CamAnim" of its timeline. Measuring is up to the overlays
// that stand in the scene.
class SceneBenchmark : public Moxa::Scene::ISceneBase<SceneBenchmark> {
 public:
  Ptr<zarn::CameraDirector> CameraDirector;
  Moxa::Core::AssetReference BenchmarkScenePrefab;
  Ptr<Animator> fakeplayer;  // whom the camera follows
  Ptr<CameraFollowSinglePlayer> camFollow;
  UNSAVED Ptr<TimelineDirector> Playabledirector;

  Task<> Enter() override;
  HIDDEN void LateTick(float deltaTime) override;
};

}  // namespace zarn

#pragma once

#include "engine/core/list.h"
#include "engine/scene/vectors.h"
#include "framework/core/singleton_behaviour.h"

namespace zarn {

// Shows rays and moving boxes to authors for half a second, as far as BoxesManager2D.DebugDrawType wants it.
class GameCastingDebugManager : public Moxa::ShortTermSingleton<GameCastingDebugManager> {
 public:
  struct Marker {
    Ptr<GameObject> Object;
    float TimeLeft = 0;
  };

  Ptr<GameObject> markerTemplate;
  bool showLayerText = false;
  UNSAVED List<Marker> BoxTimerList;

  void DebugRayCast(Vector2 from, Vector2 direction, float maxDistance, int32_t layerMask, const List<Vector2>& hitPoints);
  void DebugBoxCast(Vector2 from, Vector2 size, float angle, Vector2 direction, float distance, int32_t layerMask);

  HIDDEN void Awake() override;
  HIDDEN void Update() override;

 private:
  void Draw(Vector2 from, Vector2 direction, float distance, float height, int32_t layerMask);
  Ptr<GameObject> TakeMarker();

  Ptr<GameObject> parent;
  List<Ptr<GameObject>> idle;
};

}  // namespace zarn

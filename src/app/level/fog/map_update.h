#pragma once

#include "app/level/fog/fog_update.h"
#include "engine/scene/game_object.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/rect_transform.h"

namespace zarn::GamePlay::Map {

// The picture of a map on the display, as far as the fog has gone, with marks for the places that were seen.
class MapUpdate : public Component {
 public:
  Ref<BaseMapAttr> baseMapAttr;
  Ref<Texture2D> miniMapTexture;  // as large as that of the fog
  Ptr<GameObject> TeleportPrefab, TreasurePrefab;
  Ptr<Transform> TeleportRoot, TreasureRoot;
  Ptr<Transform> CustomRoot;      // has marks of its own
  UNSAVED Ptr<RawImage> map;
  UNSAVED float pixelDensity = 1;
  UNSAVED Ptr<FogUpdate> FogData;

  PROPERTY Ptr<RectTransform> rectTransform() const;
  PROPERTY Vector2 mapOrigin() const { return baseMapAttr->mapOrigin; }
  PROPERTY Vector2 OriginAnchoredPosition() const { return originAnchoredPosition; }
  PROPERTY float Scale() const { return transform().localScale().x; }

  Vector2 WorldToMapPosition(Vector2 world) const { return (world - mapOrigin()) * pixelDensity; }
  // Where the picture has to lie for this place to be at its anchor.
  Vector2 WorldToMapAnchoredPostion(Vector2 world) const { return -WorldToMapPosition(world) * Scale(); }
  void SetFogUpdate(Ptr<FogUpdate> fog);  // shows the marks that it has uncovered
  void ApplyPixelsToTexture();

  HIDDEN void Awake() override;

 private:
  void AddMarks(const std::vector<WayPoint>& places, Ptr<GameObject> prefab, Ptr<Transform> root, float higher);
  void ShowSeenMarks(Ptr<Transform> root) const;
  bool IsSeen(Vector2 pixel) const;

  Ref<Texture2D> _pathTexture;
  Vector2 originAnchoredPosition;
};

// Moves the maps of an area so that the player stays where he is.
class MapController : public Component {
 public:
  List<Ptr<MapUpdate>> _mapUpdateList;

 private:
  void Update() override;
};

}  // namespace zarn::GamePlay::Map

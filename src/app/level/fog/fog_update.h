#pragma once

#include "engine/core/any.h"
#include "engine/core/delegate.h"
#include "engine/core/list.h"
#include "engine/gfx/texture.h"
#include "engine/scene/component.h"
#include "math/physics/base_map_attr.h"

namespace zarn::GamePlay::Map {

// The fog over the map of a stage. The picture of the map shows the paths; those that the player hasn't seen are
// transparent. Nothing is seen through what is no path.
class FogUpdate : public Component {
 public:
  bool enableMapTolerance = true;  // only takes what was explored of a map with as many pixels
  float updateCooldown = 0.1f;
  float fogRadius = 6;
  Ref<BaseMapAttr> baseMapAttr;
  Ref<Texture2D> originMapTexture;
  bool _isFirstUpdate = false;  // then it looks around without waiting for a move
  UNSAVED List<Color32> PathPixels;  // row by row from below
  UNSAVED float pixelDensity = 1;    // in each unit of the world

  Vector2 WorldToMapPosition(Vector2 world) const { return (world - mapOrigin()) * pixelDensity; }
  PROPERTY Vector2 mapOrigin() const { return baseMapAttr->mapOrigin; }

  // What was explored, as compressed bytes; none when that fails. The callback comes later.
  void SerializeFogData(Delegate<void(Bytes)> callback) const;
  void DeserializeFogData(const Bytes& compressed);  // adds it; what doesn't fit is ignored
  void ClearFog();   // everything is seen
  void OriginFog();  // nothing is

  HIDDEN bool IsCurrent() const { return IsCurrent(*baseMapAttr); }
  HIDDEN static bool IsCurrent(const BaseMapAttr& map);  // whether the battle takes place there

  void ExploreUpdate(Vector2 world);
  bool IsLineOfSightClear(int32_t sx, int32_t sy, int32_t ex, int32_t ey, int32_t width, int32_t height) const;
  HIDDEN void Awake() override;

 private:
  void FixedUpdate() override;
  void Reveal(size_t pixel, float closeness);
  void Restore(std::string_view plain);
  size_t LargestBlob() const;

  Bytes _originAlpha;  // of the path; 0 elsewhere
  int32_t exploreBitCount = 0;
  Vector2 _previousPlayerPosition;
  float _updateTimer = 0;
};

}  // namespace zarn::GamePlay::Map

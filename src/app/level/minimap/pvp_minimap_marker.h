#pragma once

#include <string>

#include "engine/ui/graphics/image.h"
#include "engine/ui/graphics/label.h"

namespace zarn {

class PvpWorldMinimap;

enum class PvpMiniMapMarkerType : int32_t { Player = 0, ExitDoor = 1, PinPoint = 2, Boss = 3, Treasure = 4, Eye = 5 };

struct PvpMinimapMarkerSetting {
  std::string colorHex = "#FFFFFF";
  Vector2 size{1, 1};    // against that of its icon
  std::string iconName;  // may be missing
};

// Something on the arena's map. It has a short name for the open map, and an exact one for the corner.
class PvpMinimapMarker : public Object {
 public:
  Ptr<PvpWorldMinimap> m_owner;
  PvpMiniMapMarkerType MarkerType = PvpMiniMapMarkerType::Player;
  Ptr<Transform> HolderTransform;
  bool ShouldRelease = false;    // whoever uses it is done with it
  bool ShouldSkipLogic = false;  // for scripts
  Vector2 m_origImageSize{1, 1};
  Ptr<Label> m_name;
  Ptr<Image> m_icon;
  bool showPreciseName = false;
  std::string nameCache, preciseNameCache;

  PvpMinimapMarker(PvpMiniMapMarkerType markerType, Ptr<Transform> holder, Ptr<PvpWorldMinimap> owner);
  void SetNameVisibility(bool visible);  // the short one
  void SetSize(Vector2 relativeSize);
  void SetIcon(Ptr<Sprite> newSprite, const std::string& colorHex);  // white keeps the colour
  void SetIcon(const std::string& atlas, const std::string& sprite, Color color);
  void SetColor(const std::string& colorHex);
  void SetName(const std::string& newName, const std::string& preciseName);

 private:
  void ShowName();
};

// Colours a room of the map; one that flickers is updated in each frame.
class MinimapRoomTinter : public Object {
 public:
  Ptr<Graphic> image;
  float time = 0;
  bool flicker = false;
  float alphaMax = 0.25f;

  MinimapRoomTinter(Ptr<Graphic> image, bool flicker) : image(image), flicker(flicker) {}
  void FlickerTinter(float deltaTime);
};

}  // namespace zarn

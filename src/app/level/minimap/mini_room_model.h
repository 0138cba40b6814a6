/*
 * Declares a room of the minimap and its marker, which point at each other: the room holds the
 * marker weakly typed as Ptr, the marker holds its room by Ref.
 */
#pragma once

#include "app/level/minimap/world_minimap.h"

namespace zarn {

// A room of the map.
class MiniRoomModel : public Object {
 public:
  Ptr<WorldMinimap> Owner;
  Ptr<GameObject> Room;                     // its view
  Ptr<WorldRoomModelLogic> RoomModelLogic;
  // In the map's units, not those of the world.
  Rect UiBounds;
  Ptr<RawImage> img;
  MinimapRoomMarkerStatus MarkerStatus = MinimapRoomMarkerStatus::Normal;
  // Null until AddOwnMarker, and afterwards too if the room has nothing to mark.
  Ptr<WorldMinimapMarker> m_marker;

  MiniRoomModel(Ptr<WorldMinimap> owner, Ptr<GameObject> view, Ptr<WorldRoomModelLogic> room);
  void AddOwnMarker();

  PROPERTY int32_t RoomId() const;
  void SetMarkerStatus(MinimapRoomMarkerStatus status);
  void SetMarkerButtonStatus(bool enabled);
  Ref<Texture2D> getRoomTex(Ptr<WorldRoomModelLogic> room) const;
  Ref<Texture2D> GetInvertedRoomTex() const;
  void refreshMarker_imp();

 private:
  void AddGrass(Texture2D& picture, const WorldRoomModelLogic& room) const;
  void ShowBonusIcon(int32_t bonusIndex);
};

class WorldMinimapMarker : public Component {
 public:
  // Must be set before SetIcon or a click, since both reach the map through it.
  UNSAVED Ref<MiniRoomModel> Owner;
  UNSAVED WorldMinimapMarkerType MarkerType = WorldMinimapMarkerType::None;

  void SetIcon(const std::string& atlas, const std::string& sprite, Color color);
  HIDDEN void Awake() override;
};

}  // namespace zarn

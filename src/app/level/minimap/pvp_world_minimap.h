#pragma once

#include "app/level/minimap/pvp_minimap_marker.h"
#include "app/level/minimap/world_minimap.h"
#include "app/vfx/vfx_effect_hub.h"
#include "engine/core/ordered_map.h"
#include "engine/ui/events/event_handlers.h"

namespace zarn {

// The map of the arena: with marks for players, doors, bosses and treasures, and with coloured rooms. Open, it shows
// either the surroundings of the player or the whole arena.
class PvpWorldMinimap : public WorldMinimap, public IPointerClickHandler {
 public:
  using Markers = List<Ref<PvpMinimapMarker>>;

  static inline const Color MinimapGrassColor{0.4f, 0.8f, 0.3f, 0.8f}, MinimapPoisonRoomColor{0.545f, 0.051f, 0.051f, 0.5f},
      MinimapRiskyRoomColor{0.545f, 0.051f, 0.051f, 0.55f}, MinimapSafeRoomColor{0.2f, 0.8f, 0.2f, 0.25f},
      MinimapTransparentColor{1, 1, 1, 0};

  // ---- Of the template
  Ptr<Sprite> flagSprite;
  Ptr<GameObject> roomTinterObject, clickHandler, parentInputGroup, switchMapModeInteract;  // for scripts
  Ptr<Transform> markerTemplate;  // markers stand beside it
  Ptr<VFXEffectHub> selfPlayerEffect;

  UNSAVED OrderedMap<PvpMiniMapMarkerType, Markers> m_typedMiniMapMarkers;
  UNSAVED OrderedMap<int32_t, Ref<PvpMinimapMarker>> m_playerBoundMinimapFlag;
  UNSAVED OrderedMap<int32_t, Ref<MinimapRoomTinter>> m_roomIdToTinterMap;
  UNSAVED OrderedMap<PvpMiniMapMarkerType, PvpMinimapMarkerSetting> m_typedMarkerVisualSetting;
  UNSAVED bool m_playerCentered = false;
  UNSAVED Vector2Int m_roomSizeDelta{48, 24};  // of a room, in units of the world

  PvpWorldMinimap();

  Ptr<GameObject> RegisterNewMarkerPoint(PvpMiniMapMarkerType type, Vector2 position, const std::string& imageOverride,
                                         const std::string& overrideColorHex, const std::string& markerName);
  Ptr<GameObject> ShowPlayerMinimapFlag(int32_t playerId, Vector2 worldPoint, const std::string& overrideColorHex);
  void CleanUpUnusedMarkerObjectsForType(PvpMiniMapMarkerType type);
  void SetRoomTintColor(int32_t roomId, Color roomTint, bool shouldFlicker);
  void SwitchMapMode();

  void CreateMinimap(const List<Ptr<WorldRoomModelLogic>>& rooms, Vector2 roomsExtend, Ref<Texture2D> texFog) override;
  void UpdatePosInMinimap() override;
  void OpenMiniMap(bool transferStatus) override;
  void CloseMiniMap(bool playCloseAudio) override;
  void OnPointerClick(PointerEvent&) override {}

  Ptr<Sprite> GetMarkerIcon(const std::string& iconName);
  static Vector2 UICameraPointToWorldPoint(Vector3 uiCamPoint);
  static Vector2Int RoundToInt(Fp2 position) { return {static_cast<int32_t>(position.x), static_cast<int32_t>(position.y)}; }
  bool IsInSameRoom(Fp2 posAlpha, Fp2 posBeta) const;
  static Ref<Texture2D> GetMinimapRoomTintTexture(Ptr<WorldRoomModelLogic>) { return {}; }

  Ref<PvpMinimapMarker> GetNewMarker();
  void OnGetNewMarker(Ref<PvpMinimapMarker> marker);
  void OnReleaseNewMarker(Ref<PvpMinimapMarker> marker);
  void OnDestroyNewMarker(Ref<PvpMinimapMarker>) {}

 private:
  void Update() override;
  void ShowNames(bool areShort);
  void ShowControls(bool isOpen);
  bool ShowsAll(float scale) const;       // a small arena stands still in its frame
  Vector2 ShownPlace(float scale) const;  // where the map's move layer stands

  Ref<PvpMinimapMarker> TakeMarker();

  Markers m_markerPool;  // those that nobody uses
};

}  // namespace zarn

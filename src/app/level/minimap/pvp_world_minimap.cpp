/*
 * Extends the general world map with pooled markers, one flag per player, tinted rooms and two
 * views of the open map. The base class builds the rooms first; their images then get tinters
 * keyed by room id, which the frame update makes flicker. Markers move from the pool into a list
 * by type, and go back once they are flagged for release and their type is cleaned up. Opening,
 * switching and following the player share one calculation of the move layer's place, so the open
 * state and the view mode must be set before it runs.
 */
#include "app/level/minimap/pvp_world_minimap.h"

#include <cmath>

#include "app/battle/core/battle_base.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/world/world_room_model_logic.h"
#include "app/input/game_input_manager.h"
#include "app/level/minimap/mini_room_model.h"
#include "engine/anim/tween/tweens.h"
#include "engine/core/frame_time.h"
#include "engine/core/type.h"
#include "framework/asset/asset_manager.h"
#include "host/utility/trans_query.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

constexpr Vector2Int arenaSize(240, 120);
constexpr float centeredScale = 0.5f, overviewScale = 0.35f, switchSeconds = 0.15f;
constexpr const char* white = "#FFFFFF";

}  // namespace

// Registration looks its type up here with no fallback, so a new marker type needs an entry.
// PinPoint and Eye rest on the setting's defaults and on the caller's overrides.
PvpWorldMinimap::PvpWorldMinimap()
    : m_typedMarkerVisualSetting{
          {PvpMiniMapMarkerType::Player, {white, {1.5f, 1.5f}, "Icon_PvpMapIcon_PVPPlayer"}},
          {PvpMiniMapMarkerType::ExitDoor, {"#19ECEE", {1.65f, 1.65f}, "Icon_PvpMapIcon_PVPEscapeDoor"}},
          {PvpMiniMapMarkerType::PinPoint, {}},
          {PvpMiniMapMarkerType::Boss, {"#FF3434", {1.5f, 1.5f}, "Icon_PvpMapIcon_PVPBosds"}},
          {PvpMiniMapMarkerType::Treasure, {"#FFD800", {1.65f, 1.65f}, "Icon_PvpMapIcon_PVPChest"}},
          {PvpMiniMapMarkerType::Eye, {}}} {}

void PvpWorldMinimap::CreateMinimap(const List<Ptr<WorldRoomModelLogic>>& rooms, Vector2 roomsExtend,
                                    Ref<Texture2D> texFog) {
  // Has to come first: it replaces m_MiniRooms and destroys the old rooms, whose images the old
  // tinters still refer to.
  WorldMinimap::CreateMinimap(rooms, roomsExtend, texFog);
  m_roomIdToTinterMap.clear();
  for (const Ref<MiniRoomModel>& room : m_MiniRooms) {
    if (room->img) m_roomIdToTinterMap[room->RoomId()] = MakeRef<MinimapRoomTinter>(room->img, false);
  }
}

void PvpWorldMinimap::Update() {
  for (const auto& [id, tinter] : m_roomIdToTinterMap) {
    if (tinter->flicker) tinter->FlickerTinter(FrameTime::deltaTime);
  }
}

// ---- Markers

Ref<PvpMinimapMarker> PvpWorldMinimap::GetNewMarker() {
  const Ptr<GameObject> holder = Instantiate(&markerTemplate->gameObject(), markerTemplate->parent());
  holder->SetActive(true);
  return MakeRef<PvpMinimapMarker>(PvpMiniMapMarkerType::Player, &holder->transform(), this);
}

void PvpWorldMinimap::OnGetNewMarker(Ref<PvpMinimapMarker> marker) {
  marker->HolderTransform->gameObject().SetActive(true);
  const auto plain = markerTemplate->GetComponentInChildren<Image>(true);
  if (plain) marker->SetIcon(Ptr<Sprite>(plain->sprite()), white);
}

void PvpWorldMinimap::OnReleaseNewMarker(Ref<PvpMinimapMarker> marker) {
  // Left set, this would make the next cleanup take the marker away from its new user.
  marker->ShouldRelease = false;
  marker->SetColor(white);  // a flag takes neither a name nor always a colour
  marker->SetName("", "");
  marker->HolderTransform->gameObject().SetActive(false);
}

Ref<PvpMinimapMarker> PvpWorldMinimap::TakeMarker() {
  if (m_markerPool.empty()) m_markerPool.push_back(GetNewMarker());
  const Ref<PvpMinimapMarker> marker = m_markerPool.back();
  m_markerPool.pop_back();
  OnGetNewMarker(marker);
  return marker;
}

Ptr<GameObject> PvpWorldMinimap::RegisterNewMarkerPoint(PvpMiniMapMarkerType type, Vector2 position,
                                                        const std::string& imageOverride,
                                                        const std::string& overrideColorHex, const std::string& markerName) {
  const PvpMinimapMarkerSetting& setting = m_typedMarkerVisualSetting.at(type);
  const Ref<PvpMinimapMarker> marker = TakeMarker();
  const Ptr<GameObject> holder(&marker->HolderTransform->gameObject());
  holder->SetName(EnumName(type) + "_Marker");
  marker->MarkerType = type;
  m_typedMiniMapMarkers[type].push_back(marker);
  // A position of exactly (0, 0) counts as not given and puts the marker where the template
  // stands. Otherwise (10, 5) in the world becomes (200, 100) on the map.
  marker->HolderTransform->SetLocalPosition(position == Vector2() ? markerTemplate->localPosition()
                                                                  : Vector3(GlobalPosToMinimapOffset(position)));
  // White means no override: a boss passed with #FFFFFF still gets #FF3434. The comparison is by
  // text, so #ffffff would count as an override.
  marker->SetColor(overrideColorHex == white ? setting.colorHex : overrideColorHex);
  const std::string& icon = imageOverride.empty() ? setting.iconName : imageOverride;
  marker->SetIcon(icon.empty() ? nullptr : GetMarkerIcon(icon), white);
  marker->SetSize(setting.size);
  marker->SetName(markerName, "");
  marker->SetNameVisibility(IsOpenMap);
  return holder;
}

Ptr<GameObject> PvpWorldMinimap::ShowPlayerMinimapFlag(int32_t playerId, Vector2 worldPoint,
                                                       const std::string& overrideColorHex) {
  // A reference into the map, so the assignment below stores the new flag. Later calls for the
  // same player recolour and move that flag.
  Ref<PvpMinimapMarker>& flag = m_playerBoundMinimapFlag[playerId];
  if (flag) {
    flag->SetColor(overrideColorHex);
  } else {
    // A flag is not entered in the lists by type, so neither the cleanup nor ShowNames reaches it.
    flag = TakeMarker();
    flag->MarkerType = PvpMiniMapMarkerType::PinPoint;
    flag->HolderTransform->SetLocalScale({0.5f, 0.5f, 1});
    flag->SetIcon(flagSprite, overrideColorHex);
  }
  flag->HolderTransform->SetLocalPosition(GlobalPosToMinimapOffset(worldPoint));
  return &flag->HolderTransform->gameObject();
}

void PvpWorldMinimap::CleanUpUnusedMarkerObjectsForType(PvpMiniMapMarkerType type) {
  Markers* markers = m_typedMiniMapMarkers.Find(type);
  // Runs from the back, so that removing an entry does not shift those still to be visited.
  for (size_t i = markers ? markers->size() : 0; i-- > 0;) {
    const Ref<PvpMinimapMarker> marker = (*markers)[i];
    if (!marker->ShouldRelease) continue;
    markers->RemoveAt(i);
    OnReleaseNewMarker(marker);
    m_markerPool.push_back(marker);
  }
}

Ptr<Sprite> PvpWorldMinimap::GetMarkerIcon(const std::string& iconName) {
  return Moxa::Asset::AssetHelper::LoadSubAsset<Sprite>("UI/Atlas/PvPCombat/PvPCombat", iconName, this);
}

void PvpWorldMinimap::SetRoomTintColor(int32_t roomId, Color roomTint, bool shouldFlicker) {
  const Ref<MinimapRoomTinter>* tinter = m_roomIdToTinterMap.Find(roomId);
  if (!tinter) return;
  if ((*tinter)->image) (*tinter)->image->SetColor(roomTint);
  (*tinter)->time = 0;
  (*tinter)->flicker = shouldFlicker;
  if (shouldFlicker) (*tinter)->FlickerTinter(0);
}

// ---- What it shows

bool PvpWorldMinimap::ShowsAll(float scale) const {
  const Vector2 frame = place->sizeDelta();
  return m_allRoomBounds.width * scale <= frame.x && m_allRoomBounds.height * scale <= frame.y;
}

// Returns the negative of the map point that should be in the middle, as the layer moves against
// the view. A map that fits is centred on its rooms, the open overview in PvP mode on the arena;
// otherwise the view follows the player, clamped to the rooms. That last case needs a current
// battle with its own player.
Vector2 PvpWorldMinimap::ShownPlace(float scale) const {
  if (ShowsAll(scale)) return -m_allRoomBounds.center();
  const Vector2 middle(arenaSize.x / 2, arenaSize.y / 2);
  if (IsOpenMap && !m_playerCentered && PvpDefine::IsPVPGameMode()) return -GlobalPosToMinimapOffset(middle);
  return ClampMoveLocalPosition(-GlobalPosToMinimapOffset(BattleBase::Cur->PlayerSelf->Position()));
}

void PvpWorldMinimap::UpdatePosInMinimap() {
  if (!BattleBase::Cur || !BattleBase::Cur->PlayerSelf) return;
  if (SelfPlayer)
    SelfPlayer->transform().SetLocalPosition(GlobalPosToMinimapOffset(BattleBase::Cur->PlayerSelf->Position()));
  // Unlike the base version this leaves the scale alone, so the open map keeps that of its view
  // mode.
  MoveTrans->transform().SetLocalPosition(ShownPlace(ScaleTrans ? ScaleTrans->transform().localScale().x : 1));
}

void PvpWorldMinimap::ShowControls(bool isOpen) {
  Show(closeMapAction, isOpen);
  Show(CloseMinimapInteracter, isOpen);
  Show(OpenMinimapInteracter, !isOpen);
}

void PvpWorldMinimap::ShowNames(bool areShort) {
  for (const auto& [type, markers] : m_typedMiniMapMarkers) {
    for (const Ref<PvpMinimapMarker>& marker : markers) marker->SetNameVisibility(areShort);
  }
}

void PvpWorldMinimap::OpenMiniMap(bool transferStatus) {
  // Sets IsOpenMap, which ShownPlace reads, and also a scale and place that are replaced below.
  WorldMinimap::OpenMiniMap(transferStatus);
  if (!IsOpenMap) return;
  ShowControls(true);
  const float scale = m_playerCentered ? centeredScale : overviewScale;
  if (ScaleTrans) ScaleTrans->transform().SetLocalScale({scale, scale, 1});
  MoveTrans->transform().SetLocalPosition(ShownPlace(scale));
  if (!m_playerCentered && selfPlayerEffect) selfPlayerEffect->Reactivate();
  ShowNames(true);
}

void PvpWorldMinimap::CloseMiniMap(bool playCloseAudio) {
  // This calls the UpdatePosInMinimap above once the map counts as closed and has its corner
  // scale, so the overview's fixed middle no longer applies.
  WorldMinimap::CloseMiniMap(playCloseAudio);
  ShowControls(false);
  ShowNames(false);
}

void PvpWorldMinimap::SwitchMapMode() {
  if (!IsOpenMap) return;
  // Flipped before ShownPlace reads it. The place is worked out for the final scale, not the one
  // the animation starts from.
  m_playerCentered = !m_playerCentered;
  const float scale = m_playerCentered ? centeredScale : overviewScale;
  const Vector2 place = ShownPlace(scale);
  if (ScaleTrans)
    Tweens::AnimateMember(&ScaleTrans->transform(), "localScale", {scale, scale, 1}, switchSeconds)->ease = Ease::InOutCubic;
  const Ptr<Transform> layer(&MoveTrans->transform());
  const auto move = [layer](Vector2 at) {
    layer->SetLocalPosition({std::nearbyint(at.x), std::nearbyint(at.y)});
  };  // sharp at each step
  Tweens::AnimateVector2([layer] { return layer->localPosition().XY(); }, Tweens::Setter<Vector2>(layer.Get(), move), place,
                         switchSeconds)
      ->ease = Ease::InOutCubic;
}

// ---- Places

Vector2 PvpWorldMinimap::UICameraPointToWorldPoint(Vector3 uiCamPoint) {
  // Linear around 500, which gives the arena's middle: x from 465 to 535 becomes 0 to 240, y from
  // 480 to 520 becomes 0 to 120. Points outside are not clamped.
  return {((uiCamPoint.x - 500) * 0.028571429f + 1) * 0.5f * arenaSize.x,
          ((uiCamPoint.y - 500) * 0.05f + 1) * 0.5f * arenaSize.y};
}

bool PvpWorldMinimap::IsInSameRoom(Fp2 posAlpha, Fp2 posBeta) const {
  // Compares cells of a grid: at a width of 48, x = 40 is in column 0 and x = 50 in column 1, so
  // these are different rooms.
  const Vector2Int a = RoundToInt(posAlpha), b = RoundToInt(posBeta);
  return a.x / m_roomSizeDelta.x == b.x / m_roomSizeDelta.x && a.y / m_roomSizeDelta.y == b.y / m_roomSizeDelta.y;
}

}  // namespace zarn

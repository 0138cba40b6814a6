/*
 * Builds the picture of one room on the minimap and the marker that lies on it. The constructor
 * places the view and draws its texture from the room's layout and saved state; AddOwnMarker then
 * asks the map for a marker, if the room deserves one. Later changes of status go through
 * refreshMarker_imp, which picks the icon from the marker's type, the saved state and
 * MarkerStatus. The marker itself loads the sprite and passes clicks on to the map.
 */
#include "app/level/minimap/mini_room_model.h"

#include <cmath>

#include "app/battle/level_script/trigger_region.h"
#include "app/battle/world/world_room_model_logic.h"
#include "app/level/minimap/room_picture.h"
#include "app/ui/binding/ui_extensions.h"
#include "config/xlsx/explore_dungeon_bonus_conf.h"
#include "engine/core/format.h"
#include "explore_dungeon.pb.h"
#include "framework/asset/asset_manager.h"
#include "framework/debug/log_tool.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

constexpr const char* iconAtlas = "UI/Atlas/Fight/Fight";
const Color grassColor{0.4f, 0.8f, 0.3f, 0.8f};

struct OwnMarker {
  WorldMinimapMarkerType type;
  bool isOnTop = false;
};

// An enabled transfer point wins over the room's type, so a shop with one shows the transfer
// marker. A bonus counts only if no other case fits and its index is at least 1.
OwnMarker MarkerOf(const ::STExploreDungeon_RoomStatus& room) {
  using enum WorldMinimapMarkerType;
  if (room.transferpointenable()) return {Transfer};
  switch (room.roomdetailtype()) {
    case ::EExploreDungeonRoomDetailType_ShopJump: return {Shop};
    case ::EExploreDungeonRoomDetailType_BigBossJump: return {BigBoss, true};
    case ::EExploreDungeonRoomDetailType_LittleBossJump: return {LittleBoss};
    default: return {room.bonusindex() >= 1 ? Bonus : None};
  }
}

}  // namespace

MiniRoomModel::MiniRoomModel(Ptr<WorldMinimap> owner, Ptr<GameObject> view, Ptr<WorldRoomModelLogic> room)
    : Owner(owner), Room(view), RoomModelLogic(room) {
  const Vector2 place = WorldMinimap::GlobalPosToMinimapOffset(room->transform().localPosition().XY());
  const Vector2 size = WorldMinimap::GlobalPosToMinimapOffset(room->ModelBrief->WallSize());
  // The size loses its fraction, so 37.8 becomes 37, while the position keeps it.
  UiBounds = {place, Vector2(std::trunc(size.x), std::trunc(size.y))};
  if (const auto rect = view->GetComponent<RectTransform>()) {
    rect->SetAnchoredPosition(place);
    rect->SetSize(0, UiBounds.width);
    rect->SetSize(1, UiBounds.height);
  }
  img = TransQuery::Query<RawImage>(&view->transform(), "Room");
  // Drawn once, so the picture shows the saved state as it was at construction.
  if (img) img->SetTexture(getRoomTex(room));
}

void MiniRoomModel::AddOwnMarker() {
  const ::STExploreDungeon_RoomStatus& room = *RoomModelLogic->SaveData;
  const auto [type, isOnTop] = MarkerOf(room);
  if (type == WorldMinimapMarkerType::None) return;
  // Markers of all types use the transfer point's coordinates, raised by 2.
  const Vector2 place(room.transferpointlocalposx(), room.transferpointlocalposy() + 2);
  const Ref<MiniRoomModel> self(this);
  m_marker = isOnTop ? Owner->AddMarkerTop(self, place, type) : Owner->AddMarker(self, place, type);
  // The icon depends on the saved state, so a new marker needs this to get its first one.
  refreshMarker_imp();
}

int32_t MiniRoomModel::RoomId() const { return RoomModelLogic ? RoomModelLogic->RoomId() : 0; }

// Later layers cover earlier ones: the room first, then its platforms, and in PVP the grass on
// top.
Ref<Texture2D> MiniRoomModel::getRoomTex(Ptr<WorldRoomModelLogic> room) const {
  const StageInfoModelBrief& brief = *room->ModelBrief;
  const Ref<Texture2D> picture = RoomPicture::Draw(brief, {WorldMinimap::ColorWallEdge, Owner->ColorOf(*room->SaveData)});
  RoomPicture::AddPlatforms(*picture, brief, WorldMinimap::ColorWallEdge);
  if (PvpDefine::IsPVPGameMode()) AddGrass(*picture, *room);
  return picture;
}

// The wall colour moves to where getRoomTex puts the room's colour, and the walls' own place turns
// transparent. Platforms and grass are left out.
Ref<Texture2D> MiniRoomModel::GetInvertedRoomTex() const {
  return RoomPicture::Draw(*RoomModelLogic->ModelBrief, {WorldMinimap::ColorTransparent, WorldMinimap::ColorWallEdge});
}

void MiniRoomModel::AddGrass(Texture2D& picture, const WorldRoomModelLogic& room) const {
  // The regions are read from the room's model, so without one there is no grass to draw.
  if (!room.Model || !room.Model->Logic) return;
  for (const auto& region : room.Model->Logic->GetComponentsInChildren<TriggerRegion>()) {
    if (region->name().find("EnterGrass") == std::string::npos) continue;
    const Vector3 place = region->transform().localPosition();
    // The region's position is its centre, while the rectangle starts at a corner. With x 10 and
    // width 4 it starts at 8 and is 3.5 wide, as half a unit is taken off each side length.
    RoomPicture::Fill(
        picture,
        {place.x - region->Width() / 2, place.y - region->Height() / 2, region->Width() - 0.5f, region->Height() - 0.5f},
        grassColor);
  }
}

void MiniRoomModel::SetMarkerStatus(MinimapRoomMarkerStatus status) {
  MarkerStatus = status;
  // Some icons have a second look for a status other than Normal, so the change must be drawn at
  // once.
  refreshMarker_imp();
}

void MiniRoomModel::SetMarkerButtonStatus(bool enabled) {
  const auto button = m_marker ? m_marker->GetComponent<Button>() : nullptr;
  if (button) button->SetEnabled(enabled);
}

// Does nothing for a room without a marker. A transfer point follows the saved state, a little
// boss or bonus follows MarkerStatus, and big boss and shop always look the same.
void MiniRoomModel::refreshMarker_imp() {
  if (!m_marker) return;
  const auto show = [this](const std::string& sprite) { m_marker->SetIcon(iconAtlas, sprite, {1, 1, 1, 1}); };
  const ::STExploreDungeon_RoomStatus& room = *RoomModelLogic->SaveData;
  switch (m_marker->MarkerType) {
    case WorldMinimapMarkerType::Transfer: return show(room.transferpointactivate() ? "ImgMapIcon6" : "ImgMapIcon6_Null");
    case WorldMinimapMarkerType::LittleBoss:
      return show(MarkerStatus == MinimapRoomMarkerStatus::Normal ? "ImgMapIcon4" : "ImgMapIcon4_Null");
    case WorldMinimapMarkerType::BigBoss: return show("ImgMapIcon3");
    case WorldMinimapMarkerType::Shop: return show("ImgMapIcon5");
    case WorldMinimapMarkerType::Bonus: return ShowBonusIcon(room.bonusindex());
    default: return;
  }
}

void MiniRoomModel::ShowBonusIcon(int32_t bonusIndex) {
  for (const ExploreDungeonBonusConfRow& row : Xlsx::ExploreDungeonBonusConf()) {
    if (static_cast<int32_t>(row.Index()) != bonusIndex) continue;
    const bool isNew = MarkerStatus == MinimapRoomMarkerStatus::Normal;
    return m_marker->SetIcon(iconAtlas, row.MapIconSprite() + (isNew ? "" : "_Null"), {1, 1, 1, 1});
  }
  // Reached only if no row has the index; the marker then keeps the icon it had.
  Moxa::Debug::LogTool::LogError("Zelk", Format("no bonus found: {0} ", bonusIndex));
}

void WorldMinimapMarker::Awake() {
  // Owner is read on the click and not here, so it may still be unset when this runs.
  Moxa::UI::UIExtensions::BindButtonEvent(&transform(),
                                          Delegate<void()>(this, [this] { Owner->Owner->OnRoomMarkerClick(this); }));
}

void WorldMinimapMarker::SetIcon(const std::string& atlas, const std::string& sprite, Color color) {
  const auto icon = TransQuery::Query<Image>(&transform(), "Icon");
  if (!icon) return;
  icon->SetSprite(Ref<Sprite>(Moxa::Asset::AssetHelper::LoadSubAsset<Sprite>(atlas, sprite, Owner->Owner)));
  // Takes its size from the sprite, so it has to follow SetSprite.
  icon->SetNativeSize();
  icon->SetColor(color);
}

}  // namespace zarn

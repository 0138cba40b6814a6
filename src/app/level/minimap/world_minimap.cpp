/*
 * Runs the world map in its two states, small in the corner and open, and switches between them.
 * Creating a map clears the previous rooms and markers, builds new ones, joins their bounds and
 * ends in the closed state. Zoom goes to the scale layer and panning to the move layer, whose
 * position is the negative of the map point in view. Opening pauses the battle and closing resumes
 * it, with flags recording what has to be undone. Transfer markers are selected first and used on
 * a second click, which closes the map before the player is moved.
 */
#include "app/level/minimap/world_minimap.h"

#include <algorithm>

#include "app/audio/sonavox_audio_manager.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/world/world_mgr_utils.h"
#include "app/battle/world/world_room_model_logic.h"
#include "app/input/game_input_manager.h"
#include "app/level/minimap/mini_room_model.h"
#include "app/level/minimap/world_minimap_transfer_sel_ui.h"
#include "app/ui/binding/ui_extensions.h"
#include "config/xlsx/explore_dungeon_bonus_conf.h"
#include "engine/anim/tween/tweens.h"
#include "engine/core/frame_time.h"
#include "explore_dungeon.pb.h"
#include "host/settings/settings_manager.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

using Moxa::UI::UIExtensions;

void PlayCue(const std::string& cue) {
  if (const auto audio = Moxa::Sonavox::SonavoxAudioManager::Instance()) audio->PlaySoundUI(cue);
}

}  // namespace

void WorldMinimap::Show(Ptr<SceneItem> part, bool isShown) {
  if (part) part->gameObject().SetActive(isShown);
}

// ---- Its life

void WorldMinimap::Awake() {
  m_maskImg = Mask->GetComponent<RawImage>();
  m_inputGroup = GetComponent<InputGroup>();
  CGroup = GetComponent<CanvasGroup>();
  m_switcher = GetComponent<Moxa::UI::UIChildrenSwitcher>();
  // Read before anything moves the panel, because closing the map puts it back here.
  m_originalSmallMiniMapPosition = place->anchoredPosition();
  if (TransferSel) {
    TransferSel->DoInit(this);
    Show(TransferSel, false);
  }
  BindInputs();
  // Without these parents or the matching prefab, adding a marker returns null instead of creating
  // one.
  m_MarkerParent = TransQuery::QueryTransform(&transform(), "Markers");
  m_MarkerParentTop = TransQuery::QueryTransform(&transform(), "TopMarkers");
  Show(MinimapBlocker, false);
}

void WorldMinimap::OnDestroy() {
  // A map destroyed while open would otherwise leave the battle's time at 0 and the input locked.
  Pause(false);
  WorldMinimapBase::OnDestroy();
}

void WorldMinimap::BindInputs() {
  const auto bindButton = [this](Ptr<SceneItem> part, auto&& act) {
    if (part) UIExtensions::BindButtonEvent(&part->transform(), Delegate<void()>(this, act));
  };
  const auto bindStick = [this](Ptr<GameObject> part, auto&& act) {
    if (part) UIExtensions::BindAxis2DEvent(&part->transform(), Delegate<void(Vector2)>(this, act));
  };
  bindButton(OpenMinimapInteracter, [this] { OpenMiniMap(false); });
  for (const auto& part : {CloseMinimapInteracter, CloseBtn, CloseMinimapInteracterAlternative})
    bindButton(part, [this] { Close(); });
  bindButton(ConfirmTransferInteracter, [this] {
    if (!TransferSel || !TransferSel->ConfirmTransferInteracter()) return;
    Show(TransferConfirmButton, false);
    Show(TransferSel, false);
  });
  bindButton(TransferConfirmButton, [this] {
    // Passing the marker that is already selected makes this count as the second click, so it goes
    // straight to the teleport.
    if (TransferSel && TransferSel->SelectedMarker()) OnRoomMarkerClick(TransferSel->SelectedMarker());
  });
  // Only stores the direction; Update moves the map in each frame while the stick is held.
  bindStick(MoveMinimapInteracter, [this](Vector2 value) { m_MiniMapMoveDir = value; });
  bindStick(SwitchGateInteracter, [this](Vector2 value) {
    const Vector2Int step = transferSteps.Next(value);
    const Vector2 direction(static_cast<float>(step.x), static_cast<float>(step.y));
    if (TransferSel && step != Vector2Int()) TransferSel->SwitchTransferByMoveDir(direction);
  });
  // Leaves the whole method, so bindings that don't depend on this part belong above it.
  if (!ChangeScaleMinimapInteracter) return;
  UIExtensions::BindAxisEvent(&ChangeScaleMinimapInteracter->transform(), Delegate<void(float)>(this, [this](float value) {
    // Zero has to be filtered out here, as changeMapScale would take it for a step inwards.
    if (value != 0) changeMapScale(value);
  }));
}

void WorldMinimap::Close() {
  CloseMiniMap(true);
  Show(TransferSel, false);
}

Ptr<BattleBase> WorldMinimap::battleBase() const { return BattleBase::Cur; }

Vector2 WorldMinimap::PlayerPlace() const {
  const Ptr<PlayerObj> player = BattleBase::Cur ? BattleBase::Cur->PlayerSelf : nullptr;
  return player ? GlobalPosToMinimapOffset(player->Position()) : Vector2();
}

// Picks the map point to show in the middle, separately for each axis. A panel 700 wide at scale
// 0.35 shows 2000 units; with rooms from 0 to 3000 and the player at 200, the middle becomes 1000,
// so no space beyond the rooms is shown. Rooms that fit are centred instead, which also keeps the
// lower limit of the clamp from exceeding the upper one.
Vector2 WorldMinimap::OpenMiddle() const {
  const Vector2 shown = place->rect().size() / m_MapScales.at(static_cast<size_t>(m_curMapScaleIndex)),
                player = PlayerPlace();
  const auto choose = [](float at, float from, float to, float length) {
    return to - from <= length ? (from + to) / 2 : std::clamp(at, from + length / 2, to - length / 2);
  };
  const Vector2 min = m_allRoomBounds.min(), max = m_allRoomBounds.max();
  return {choose(player.x, min.x, max.x, shown.x), choose(player.y, min.y, max.y, shown.y)};
}

// ---- Building it

void WorldMinimap::CreateMinimap(const List<Ptr<WorldRoomModelLogic>>& rooms, Vector2 roomsExtend, Ref<Texture2D> texFog) {
  if (m_inputGroup) m_inputGroup->SetEnabled(false);
  removeRooms();
  createRooms(rooms);
  // The extent is doubled after conversion, so it counts as half the size: (120, 60) gives a mask
  // of 4800 by 2400.
  m_maskImgSize = GlobalPosToMinimapOffset(roomsExtend) * 2;
  if (m_maskImg) {
    m_maskImg->SetTexture(texFog);
    if (const auto rect = m_maskImg->GetComponent<RectTransform>()) rect->SetSizeDelta(m_maskImgSize);
  }
  // Virtual, so a derived map also goes through its own closing here. It brings all parts into the
  // corner state, without a sound.
  CloseMiniMap(false);
}

// Those of the battle before: the display may outlast it.
void WorldMinimap::removeRooms() {
  // The selection goes first, as it may refer to a marker that is about to be destroyed.
  if (TransferSel) TransferSel->SetSelectedMarker(nullptr);
  for (const Ptr<WorldMinimapMarker>& marker : Markers) {
    if (marker) Destroy(&marker->gameObject());
  }
  for (const Ref<MiniRoomModel>& room : m_MiniRooms) {
    if (room->Room) Destroy(room->Room);
  }
  Markers.clear();
  m_MiniRooms.clear();
}

void WorldMinimap::createRooms(const List<Ptr<WorldRoomModelLogic>>& rooms) {
  for (const Ptr<WorldRoomModelLogic>& room : rooms) {
    const Ptr<GameObject> view = Instantiate(RoomPrefab, &RoomParent->transform());
    view->transform().SetLocalPosition({});
    view->transform().SetLocalRotation({});
    view->transform().SetLocalScale({1, 1, 1});
    const auto shown = MakeRef<MiniRoomModel>(this, view, room);
    shown->AddOwnMarker();
    const bool isFirst = m_MiniRooms.empty(),
               isOutside = WorldMgrUtils::IsOutboundsRoomType(room->SaveData->roomdetailtype());
    view->SetActive(!isOutside);  // no fog lies over it, and whoever is there has no map
    // The first room replaces the bounds, which may still hold those of the previous battle.
    // Merging into them would stretch the new map.
    if (isFirst) m_allRoomBounds = shown->UiBounds;
    else if (!isOutside) m_allRoomBounds = WorldMgrUtils::MergeRect(m_allRoomBounds, shown->UiBounds);
    m_MiniRooms.push_back(shown);
  }
  if (m_scaleAndDragHandler && !m_MiniRooms.empty())
    m_scaleAndDragHandler->SetRestrictCorners(-m_allRoomBounds.max(), -m_allRoomBounds.min());
}

// Derives a colour key from the room's type, or for other types from its bonus. Without a bonus
// index of at least 1, or without a matching row, the key stays "Normal". A key missing from
// RoomColors falls back to the first entry, so that list must not be empty.
Color WorldMinimap::ColorOf(const ::STExploreDungeon_RoomStatus& room) const {
  std::string key = "Normal";
  switch (room.roomdetailtype()) {
    case ::EExploreDungeonRoomDetailType_Start: key = "Start"; break;
    case ::EExploreDungeonRoomDetailType_LittleBossJump:
    case ::EExploreDungeonRoomDetailType_BigBossJump:
    case ::EExploreDungeonRoomDetailType_LittleBossSpawn:
    case ::EExploreDungeonRoomDetailType_BigBossSpawn: key = "BigBossJump"; break;
    case ::EExploreDungeonRoomDetailType_ShopJump: key = "ShopJump"; break;
    default:
      if (room.bonusindex() < 1) break;
      for (const ExploreDungeonBonusConfRow& row : Xlsx::ExploreDungeonBonusConf()) {
        if (static_cast<int32_t>(row.Index()) != room.bonusindex()) continue;
        key = row.CurseTag() != 0 ? "BonusCurse" : "BonusNormal";
        break;
      }
  }
  const auto found = std::ranges::find(RoomColors, key, &RoomColor::roomType);
  return found != RoomColors.end() ? found->col : RoomColors[0].col;
}

Ptr<WorldMinimapMarker> WorldMinimap::AddMarker(Ref<MiniRoomModel> room, Vector2 localStagePos,
                                                WorldMinimapMarkerType type) {
  return addMarkerImp(m_MarkerParent, MarkerPrefab, room, localStagePos, type);
}

Ptr<WorldMinimapMarker> WorldMinimap::AddMarkerTop(Ref<MiniRoomModel> room, Vector2 localStagePos,
                                                   WorldMinimapMarkerType type) {
  return addMarkerImp(m_MarkerParentTop, MarkerPrefabTop, room, localStagePos, type);
}

Ptr<WorldMinimapMarker> WorldMinimap::addMarkerImp(Ptr<Transform> parent, Ptr<GameObject> prefab, Ref<MiniRoomModel> room,
                                                   Vector2 localStagePos, WorldMinimapMarkerType type) {
  if (!parent || !prefab) return {};
  const ::STExploreDungeon_RoomStatus& status = *room->RoomModelLogic->SaveData;
  const Ptr<GameObject> view = Instantiate(prefab, parent);
  view->transform().SetLocalScale({1, 1, 1});
  view->transform().SetLocalRotation({});
  // The room's position is added before scaling: a room at (48, 24) with a local point (2, 1)
  // gives (50, 25), which is (1000, 500) on the map.
  view->transform().SetLocalPosition(
      GlobalPosToMinimapOffset(localStagePos + Vector2(status.positionx(), status.positiony())));
  const auto marker = view->GetOrAddComponent<WorldMinimapMarker>();
  marker->Owner = room;
  marker->MarkerType = type;
  // Being in this list is what lets removeRooms destroy the marker before the next map is built.
  Markers.push_back(marker);
  return marker;
}

Ref<MiniRoomModel> WorldMinimap::FindByRoomId(int32_t roomId) const {
  const auto found = std::ranges::find(m_MiniRooms, roomId, [](const auto& room) { return room->RoomId(); });
  // The first room with the id wins; callers get null for an unknown one.
  return found != m_MiniRooms.end() ? *found : nullptr;
}

void WorldMinimap::SetRoomMarkerStatus(int32_t roomId, MinimapRoomMarkerStatus status) {
  if (const Ref<MiniRoomModel> room = FindByRoomId(roomId)) room->SetMarkerStatus(status);
}

void WorldMinimap::SetTransferStatus(bool status) {
  const auto stick = SwitchGateInteracter ? SwitchGateInteracter->GetComponent<Axis2DAction>() : nullptr;
  if (stick) stick->SetEnabled(status);
  for (const Ref<MiniRoomModel>& room : m_MiniRooms) room->SetMarkerButtonStatus(status);
}

// ---- Open and closed

// Scripts use the same lock: only what this map has locked does it unlock. With that of an arena one goes on.
void WorldMinimap::Pause(bool isPaused) {
  // Repeated calls must stop here. A second pause would find the lock set by the first, record it
  // as someone else's and never release it.
  if (isPaused == hasPaused) return;
  constexpr auto lock = Moxa::Input::LockFlag::ScriptRequire;
  const auto input = GameInputManager::Instance();
  // Decided only when pausing and kept until resuming, since by then the lock no longer tells who
  // set it.
  if (isPaused) hasLocked = input && !input->GetActorActionLockFlag(lock) && !PvpDefine::IsPVPGameMode();
  if (input && hasLocked) input->SetActorActionLock(lock, isPaused);
  if (BattleBase::Cur) BattleBase::Cur->SetTimeScale(isPaused ? 0 : 1);
  hasPaused = isPaused;
}

void WorldMinimap::OpenMiniMap(bool transferStatus) {
  Show(MinimapBlocker, true);
  // The corner map may have been made invisible by the user's setting, but the open one has to
  // show.
  if (CGroup) CGroup->SetAlpha(1);
  SetTransferStatus(transferStatus);
  IsOpenMap = true;
  UIExtensions::SetEnabled<Button>(OpenMinimapInteracter ? &OpenMinimapInteracter->transform() : nullptr, false);
  if (m_inputGroup && !PvpDefine::IsPVPGameMode()) m_inputGroup->SetEnabled(true);
  Show(Bg, true);
  Pause(true);
  setMapScale(true, m_curMapScaleIndex);
  MoveTrans->transform().SetLocalScale({1, 1, 1});
  if (m_switcher) m_switcher->SetState(0);
  place->SetLocalPosition(centerPoint->localPosition());
  // The negative of the chosen point, which brings that point to the middle of the panel.
  MoveTrans->transform().SetLocalPosition(-OpenMiddle());
  if (TransferSel) {
    Show(TransferSel, true);
    TransferSel->Show();
  }
  PlayCue("sfx_ui_07");
}

void WorldMinimap::CloseMiniMap(bool playCloseAudio) {
  const auto settings = SettingsManager::Instance();
  // Missing settings count as shown, so the corner map is hidden only when the setting says so.
  const bool isShown = !settings || !settings->MiscSettings || settings->MiscSettings->battleUIOpen;
  if (CGroup) CGroup->SetAlpha(isShown ? 1 : 0);
  // Has to precede UpdatePosInMinimap below, which picks the scale by this flag and would
  // otherwise bring back that of the open map.
  IsOpenMap = false;
  UIExtensions::SetEnabled<Button>(OpenMinimapInteracter ? &OpenMinimapInteracter->transform() : nullptr, true);
  if (m_inputGroup) m_inputGroup->SetEnabled(false);
  Show(Bg, false);
  Show(TransferConfirmButton, false);
  Pause(false);
  const Ptr<PlayerObj> player = BattleBase::Cur ? BattleBase::Cur->PlayerSelf : nullptr;
  // Drops input gathered before the map closed, so that it does not act on the resumed battle.
  if (player && player->Input) player->Input->Clear();
  m_MiniMapMoveDir = {};  // the stick may still be held, and nobody tells when it no longer is
  MoveTrans->transform().SetLocalPosition({});
  setMapScale(false, m_curMapScaleIndex);
  if (m_switcher) m_switcher->SetState(1);
  place->SetAnchoredPosition(m_originalSmallMiniMapPosition);
  UpdatePosInMinimap();
  if (playCloseAudio) PlayCue("sfx_ui_36");
  Show(MinimapBlocker, false);
  if (TransferSel) TransferSel->SetSelectedMarker(nullptr);
  Tweens::KillOf(&MoveTrans->transform());  // a pan would take the small map away from the player
}

void WorldMinimap::OnRoomMarkerClick(Ptr<WorldMinimapMarker> marker) {
  if (marker->MarkerType != WorldMinimapMarkerType::Transfer || !TransferSel) return;
  if (marker != TransferSel->SelectedMarker()) return TransferSel->SetSelectedMarker(marker);
  const WorldRoomModelLogic& room = *marker->Owner->RoomModelLogic;
  // A transfer point must be enabled and its room visited; otherwise the second click does nothing
  // and the map stays open.
  if (!room.SaveData->transferpointenable() || room.SaveData->visited() == 0) return;
  const Vector2 transfer(room.SaveData->transferpointlocalposx(), room.SaveData->transferpointlocalposy());
  const Vector2 target = room.transform().position().XY() + transfer;
  // Closing ends the pause before the player is moved. The target is already computed, so clearing
  // the selection does not affect it.
  Close();
  WorldMgrUtils::PlayerSelfTeleport(target);
}

// ---- Moving and zooming

void WorldMinimap::UpdatePosInMinimap() {
  const Vector2 player = PlayerPlace();
  if (SelfPlayer) SelfPlayer->transform().SetLocalPosition(player);
  // Moving the layer by the player's negated place keeps the player in the middle of the corner
  // map.
  if (const auto rect = MoveTrans->GetComponent<RectTransform>()) rect->SetAnchoredPosition(-player);
  setMapScale(IsOpenMap, m_curMapScaleIndex);
}

void WorldMinimap::setMapScale(bool useScaleIndex, int32_t scaleIndex) {
  // The index must lie within m_MapScales, as changeMapScale ensures. The corner scale ignores the
  // index, which is kept for the next opening.
  const float scale = useScaleIndex ? m_MapScales.at(static_cast<size_t>(scaleIndex)) : m_cornerMapScale;
  if (ScaleTrans) ScaleTrans->transform().SetLocalScale({scale, scale, scale});
}

void WorldMinimap::changeMapScale(float deltaScroll) {
  const auto last = static_cast<int32_t>(m_MapScales.size()) - 1;
  // Only the sign of the scroll counts, one level per call: from index 1 a positive value leads to
  // 2, scale 0.55. At either end the index stays put.
  m_curMapScaleIndex = std::clamp(m_curMapScaleIndex + (deltaScroll >= 0 ? 1 : -1), 0, last);
  setMapScale(IsOpenMap, m_curMapScaleIndex);
}

void WorldMinimap::Update() {
  // Panning by stick needs the transfer selection and is left out in PvP mode.
  if (m_MiniMapMoveDir.Magnitude() <= 0 || !TransferSel || PvpDefine::IsPVPGameMode()) return;
  MoveViewByDirButton(m_MiniMapMoveDir * MoveMinimapSpeed * FrameTime::deltaTime);
}

// A held stick moves on from where the map is going: it would hardly get anywhere if it began anew in each frame.
void WorldMinimap::MoveViewByDirButton(Vector2 deltaUiPos) {
  SetMoveTransPos(ClampMoveLocalPosition((pan ? panEnd : MoveTrans->transform().localPosition().XY()) + deltaUiPos));
}

// Limits the layer so that the middle of the view stays within the rooms' bounds. Rooms from 0 to
// 4800 across allow positions from -4800 to 0.
Vector2 WorldMinimap::ClampMoveLocalPosition(Vector2 destLocalPos) const {
  const Vector2 min = -m_allRoomBounds.max(), max = -m_allRoomBounds.min();
  return {std::max(std::min(destLocalPos.x, max.x), min.x), std::max(std::min(destLocalPos.y, max.y), min.y)};
}

void WorldMinimap::SetMoveTransPos(Vector2 destLocalPos) {
  // Remembered because the layer reaches it only after 0.3 seconds, and the next stick movement
  // has to add to the goal, not to the place reached so far.
  panEnd = destLocalPos;
  pan = Tweens::AnimateMember(&MoveTrans->transform(), "localPosition", {destLocalPos.x, destLocalPos.y, 0}, 0.3f);
}

}  // namespace zarn

#pragma once

#include <array>
#include <string>

#include "app/battle/world/world_mgr.h"
#include "app/ui/groups/input_group.h"
#include "app/ui/widgets/pinch_handlers.h"
#include "app/ui/widgets/ui_children_switcher.h"
#include "app/worldgen/stick_steps.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/controls/button.h"
#include "engine/ui/graphics/image.h"
#include "engine/ui/rect_transform.h"

namespace zarn {

class MiniRoomModel;
class Tween;
class WorldMinimapMarker;
class WorldMinimapTransferSelUI;

enum class WorldMinimapMarkerType : int32_t { None = 0, Transfer = 1, LittleBoss = 2, BigBoss = 3, Shop = 4, Bonus = 5 };
enum class MinimapRoomMarkerStatus : int32_t { Normal = 0, Bought = 1, Passed = 2 };

struct RoomColor {
  std::string roomType;
  Color col;
};

// The map of a world: small in a corner, where it follows the player; or open over the whole screen, where one zooms,
// pans and jumps to transfer points while the battle stands still. A unit of the world is 20 units on it.
class WorldMinimap : public WorldMinimapBase {
 public:
  static constexpr float GlobalPos2UIPos = 20;
  static inline const Color ColorWallEdge{1, 1, 1, 0.8f}, ColorTransparent{0, 0, 0, 0};

  // ---- Of the template. What may be missing is told.
  Ptr<GameObject> RoomPrefab, MarkerPrefab, MarkerPrefabTop;
  Ptr<GameObject> Mask;                       // shows the fog
  Ptr<GameObject> ScaleTrans, MoveTrans;      // the first may be missing
  Ptr<GameObject> MinimapBlocker;             // may be missing; like the background it belongs to the open map
  Ptr<GameObject> RoomParent, Bg, SelfPlayer; // the last may be missing
  List<RoomColor> RoomColors;                 // at least "Normal"
  Ptr<GameObject> OpenMinimapInteracter, CloseMinimapInteracter, CloseMinimapInteracterAlternative,
      ChangeScaleMinimapInteracter, MoveMinimapInteracter, ConfirmTransferInteracter, SwitchGateInteracter, CloseBtn;
  float MoveMinimapSpeed = 200;
  Ptr<Moxa::UI::ScaleAndDragHandler> m_scaleAndDragHandler;  // may be missing
  Ptr<WorldMinimapTransferSelUI> TransferSel;
  Ptr<RectTransform> place, centerPoint;      // the panel, and where it stands while the map is open
  Ptr<Button> TransferConfirmButton;          // may be missing

  UNSAVED bool IsOpenMap = false;
  UNSAVED Ptr<Moxa::UI::UIChildrenSwitcher> m_switcher;
  UNSAVED Ptr<RawImage> m_maskImg;
  UNSAVED List<Ref<MiniRoomModel>> m_MiniRooms;
  UNSAVED Rect m_allRoomBounds;               // on the map
  UNSAVED Vector2 m_maskImgSize{1024, 1024};
  UNSAVED std::array<float, 4> m_MapScales{0.2f, 0.35f, 0.55f, 0.85f};
  UNSAVED int32_t m_curMapScaleIndex = 1;
  float m_cornerMapScale = 1.2f;
  UNSAVED Ptr<InputGroup> m_inputGroup;
  UNSAVED Vector2 m_MiniMapMoveDir;
  UNSAVED Ptr<Transform> m_MarkerParent, m_MarkerParentTop;
  UNSAVED Ptr<ButtonAction> closeMapAction;   // for variants
  UNSAVED List<Ptr<WorldMinimapMarker>> Markers;
  UNSAVED float WorldPos2FogPixel = 0;        // for scripts
  UNSAVED Ptr<CanvasGroup> CGroup;
  UNSAVED Vector2 m_originalSmallMiniMapPosition;

  void CreateMinimap(const List<Ptr<WorldRoomModelLogic>>& rooms, Vector2 roomsExtend, Ref<Texture2D> texFog) override;
  void UpdatePosInMinimap() override;
  void OpenMiniMap(bool transferStatus) override;
  virtual void CloseMiniMap(bool playCloseAudio);

  static Vector2 GlobalPosToMinimapOffset(Vector2 position) { return position * GlobalPos2UIPos; }
  Vector2 ClampMoveLocalPosition(Vector2 destLocalPos) const;  // the rooms stay in view
  void SetMoveTransPos(Vector2 destLocalPos);
  void MoveViewByDirButton(Vector2 deltaUiPos);
  void changeMapScale(float deltaScroll);
  void setMapScale(bool useScaleIndex, int32_t scaleIndex);

  Ptr<WorldMinimapMarker> AddMarker(Ref<MiniRoomModel> room, Vector2 localStagePos, WorldMinimapMarkerType type);
  Ptr<WorldMinimapMarker> AddMarkerTop(Ref<MiniRoomModel> room, Vector2 localStagePos, WorldMinimapMarkerType type);
  void SetRoomMarkerStatus(int32_t roomId, MinimapRoomMarkerStatus status);
  Ref<MiniRoomModel> FindByRoomId(int32_t roomId) const;
  void OnRoomMarkerClick(Ptr<WorldMinimapMarker> marker);  // selects it; the second time one is there
  void SetTransferStatus(bool status);
  PROPERTY Ptr<BattleBase> battleBase() const;
  void InitColor() {}
  HIDDEN Color ColorOf(const ::STExploreDungeon_RoomStatus& room) const;

  HIDDEN void Awake() override;
  HIDDEN void OnDestroy() override;

 protected:
  static void Show(Ptr<SceneItem> part, bool isShown);

 private:
  void Update() override;
  void BindInputs();
  void Close();
  void Pause(bool isPaused);
  void removeRooms();
  void createRooms(const List<Ptr<WorldRoomModelLogic>>& rooms);
  Ptr<WorldMinimapMarker> addMarkerImp(Ptr<Transform> parent, Ptr<GameObject> prefab, Ref<MiniRoomModel> room,
                                       Vector2 localStagePos, WorldMinimapMarkerType type);
  Vector2 PlayerPlace() const;
  Vector2 OpenMiddle() const;  // that of all rooms, or near the player where they don't fit in

  StickSteps transferSteps;
  Ptr<Tween> pan;  // the last one, while it moves the map
  Vector2 panEnd;
  bool hasPaused = false, hasLocked = false;  // what this map has done to the battle
};

}  // namespace zarn

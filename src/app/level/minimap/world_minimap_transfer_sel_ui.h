#pragma once

#include "app/level/minimap/mini_room_model.h"

namespace zarn {

// Choosing a transfer point without a pointer: each push of the stick steps to the best one in that direction. An arrow
// leads there, and the map follows.
class WorldMinimapTransferSelUI : public Component {
 public:
  UNSAVED Ptr<WorldMinimap> Owner;
  Ptr<RectTransform> Arrow, ToImage;  // may be missing
  float MaxAngle = 50;                // between the push and the way there, in degrees
  float AlongDirWeight = 2;           // of the distance to the side
  float InteractRange = 5;            // what is nearer, in units of the world, is passed
  Vector2 FocusOnTransferOffsetRadius{500, 300};  // how far from the middle the focus may stand
  UNSAVED Ptr<WorldMinimapMarker> m_selectedMarker;

  void DoInit(Ptr<WorldMinimap> owner) { Owner = owner, m_selectedMarker = nullptr; }
  void Show();
  PROPERTY Ptr<WorldMinimapMarker> SelectedMarker() const { return m_selectedMarker; }
  void SetSelectedMarker(Ptr<WorldMinimapMarker> marker);
  PROPERTY Vector2 FromUiPos() const { return fromPlace; }
  void SetFromUiPos(Vector2 position) { fromPlace = position; }
  PROPERTY Vector2 CurrentFocusedTransferPos() const { return focus; }
  void SetCurrentFocusedTransferPos(Vector2 position) { focus = position; }
  void SwitchTransferByMoveDir(Vector2 buttonDir);
  bool ConfirmTransferInteracter();  // false when none is in focus

  void OnMarkerSelect(Ptr<WorldMinimapMarker> marker);
  List<Ptr<WorldMinimapMarker>> transferMarkers() const;
  Vector2 markerLocalPos(const WorldMinimapMarker& marker) const;
  bool isMarkerAngleOK(Vector2 fromPos, Vector2 markerPos, Vector2 buttonDir) const;
  float calcMarkerDist(Vector2 fromPos, Vector2 markerPos, Vector2 buttonDir) const;
  void showArrowToTransfer();
  void focusToTransfer(Vector2 transferPos);

 private:
  Vector2 PlayerIconPlace() const;

  Vector2 fromPlace, focus;
};

}  // namespace zarn

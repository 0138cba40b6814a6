/*
 * Steps a focus point across the minimap from one active transfer marker to another and confirms
 * the one it rests on. A push goes through SwitchTransferByMoveDir, which picks a marker, to
 * SetSelectedMarker and OnMarkerSelect, which move the focus, the arrow and the map. Places are
 * compared in the local space of Owner's MoveTrans, so markers are converted first. DoInit has to
 * set Owner before Show, which puts both ends of the way at the player.
 */
#include "app/level/minimap/world_minimap_transfer_sel_ui.h"

#include <algorithm>
#include <cmath>

#include "app/battle/actor/actor_util.h"
#include "app/battle/world/world_room_model_logic.h"
#include "explore_dungeon.pb.h"

namespace zarn {

Vector2 WorldMinimapTransferSelUI::PlayerIconPlace() const {
  return Owner->SelfPlayer ? Owner->SelfPlayer->transform().localPosition().XY() : Vector2();
}

void WorldMinimapTransferSelUI::Show() {
  for (const Ptr<RectTransform>& part : {Arrow, ToImage}) {
    if (part) part->gameObject().SetActive(false);
  }
  fromPlace = focus = PlayerIconPlace();
}

void WorldMinimapTransferSelUI::SetSelectedMarker(Ptr<WorldMinimapMarker> marker) {
  // The same marker again changes nothing. During OnMarkerSelect, SelectedMarker still gives the
  // old one.
  if (marker != m_selectedMarker) OnMarkerSelect(marker);
  m_selectedMarker = marker;
}

void WorldMinimapTransferSelUI::OnMarkerSelect(Ptr<WorldMinimapMarker> marker) {
  // Choosing a marker leaves the start where it was, so the arrow leads from there; none brings
  // both ends back to the player, and the arrow shrinks to length 0.
  if (marker) focus = markerLocalPos(*marker);
  else fromPlace = focus = PlayerIconPlace();
  if (Owner->TransferConfirmButton) Owner->TransferConfirmButton->gameObject().SetActive(static_cast<bool>(marker));
  showArrowToTransfer();
  focusToTransfer(focus);
}

List<Ptr<WorldMinimapMarker>> WorldMinimapTransferSelUI::transferMarkers() const {
  List<Ptr<WorldMinimapMarker>> active;
  std::ranges::copy_if(Owner->Markers, std::back_inserter(active), [](const Ptr<WorldMinimapMarker>& marker) {
    return marker->MarkerType == WorldMinimapMarkerType::Transfer &&
           marker->Owner->RoomModelLogic->SaveData->transferpointactivate();
  });
  return active;
}

Vector2 WorldMinimapTransferSelUI::markerLocalPos(const WorldMinimapMarker& marker) const {
  return Owner->MoveTrans->transform().InverseTransformPoint(marker.transform().position()).XY();
}

bool WorldMinimapTransferSelUI::isMarkerAngleOK(Vector2 fromPos, Vector2 markerPos, Vector2 buttonDir) const {
  const Vector2 way = markerPos - fromPos;
  const float turn = ActorUtil::DeltaPos2Angle(way.x, way.y) - ActorUtil::DeltaPos2Angle(buttonDir.x, buttonDir.y);
  // Angles jump at the half turn: 170 and -170 differ by 340, which remainder brings to -20, well
  // within 50.
  return std::abs(std::remainder(turn, 360.0f)) < MaxAngle;
}

float WorldMinimapTransferSelUI::calcMarkerDist(Vector2 fromPos, Vector2 markerPos, Vector2 buttonDir) const {
  const Vector2 way = markerPos - fromPos;
  // With a direction of length 1, a marker 30 ahead and 10 to the side costs 30 + 2 * 10 = 50 and
  // so beats one 60 straight ahead.
  return buttonDir.Dot(way) + AlongDirWeight * std::abs(buttonDir.y * way.x - buttonDir.x * way.y);
}

void WorldMinimapTransferSelUI::SwitchTransferByMoveDir(Vector2 buttonDir) {
  const Vector2 direction = buttonDir.Normalized();
  Ptr<WorldMinimapMarker> best;
  float least = 0;
  for (const Ptr<WorldMinimapMarker>& marker : transferMarkers()) {
    const Vector2 place = markerLocalPos(*marker);
    const float distance = calcMarkerDist(focus, place, direction);
    // The marker in focus has distance 0, so this limit keeps the choice from staying on it.
    if (distance < InteractRange * WorldMinimap::GlobalPos2UIPos || !isMarkerAngleOK(focus, place, direction)) continue;
    if (!best || distance < least) {
      best = marker;
      least = distance;
    }
  }
  if (best) SetSelectedMarker(best);
}

bool WorldMinimapTransferSelUI::ConfirmTransferInteracter() {
  const auto markers = transferMarkers();
  // Goes by the focus, not by the selected marker: one less than 10 units away counts, since 100
  // is the square.
  const auto focused = std::ranges::find_if(
      markers, [this](const auto& marker) { return (markerLocalPos(*marker) - focus).SqrMagnitude() < 100; });
  if (focused == markers.end()) return false;
  Owner->OnRoomMarkerClick(*focused);
  return true;
}

void WorldMinimapTransferSelUI::showArrowToTransfer() {
  if (ToImage) {
    ToImage->gameObject().SetActive(true);
    ToImage->SetLocalPosition(focus);
  }
  if (!Arrow) return;
  const Vector2 way = focus - fromPlace;
  Arrow->gameObject().SetActive(true);
  Arrow->SetLocalPosition(fromPlace);
  Arrow->SetSize(0, way.Magnitude());
  Arrow->SetLocalRotation(Quaternion::AroundZ(ActorUtil::DeltaPos2Angle(way.x, way.y)));
}

// The map moves no further than it must.
void WorldMinimapTransferSelUI::focusToTransfer(Vector2 transferPos) {
  // The map's position negated is the point now in the middle. If that is 0 and the reach 500, a
  // target at 400 changes nothing, while one at 700 brings the middle to 200 and so the map to
  // -200.
  const Vector2 middle = -Owner->MoveTrans->transform().localPosition().XY(), radius = FocusOnTransferOffsetRadius;
  const Rect& rooms = Owner->m_allRoomBounds;
  const auto moved = [](float at, float target, float reach, float from, float to) {
    const float shown = target - reach > at ? target - reach : target + reach < at ? target + reach : at;
    return std::min(std::max(shown, from), to);
  };
  Owner->SetMoveTransPos({-moved(middle.x, transferPos.x, radius.x, rooms.x, rooms.xMax()),
                          -moved(middle.y, transferPos.y, radius.y, rooms.y, rooms.yMax())});
}

}  // namespace zarn

/*
 * Lets the battle's camera follow an object that a film animates. Init chooses the start and the
 * target, Update then carries the place over, blended and fitted to the screen, and Restore lets
 * go. Without a target Update does nothing, so a film without a battle camera is harmless here.
 */
#include "app/cinema/cinema_camera.h"

#include <algorithm>

#include "app/battle/camera/camera_director.h"
#include "app/hud/adapt/adapt_screen.h"
#include "engine/anim/timeline/stock_tracks.h"
#include "framework/extension/util.h"

namespace zarn::CustomTimeline {

void CinemaCamera::Start() { m_adaptScreenCam = Cast<AdaptScreenCam>(Moxa::Util::FindInScene(&TypeOf<AdaptScreenCam>())); }

void CinemaCamera::Init(Ptr<TimelineTrack> track) {
  Pause = true;
  m_startPos = StartPos;
  if (const Ptr<CameraDirector> camera = CameraDirector::Cur) {
    const Vector3 now = camera->transform().position();
    // Update adds again what the screen's shape has changed already.
    if (StartPosCur) m_startPos = {now.x, now.y - camera->m_adaptScreenYRelative, now.z / camera->m_adaptScreenZScale};
    Target = &camera->transform();
  }
  if (const auto path = Cast<AnimationTrack>(track); path && RelativeChange) path->position = m_startPos;
  Pause = false;
}

void CinemaCamera::Update() {
  if (!Target || Pause) return;
  Vector3 place = transform().position();
  // Weight 0 keeps the animated place, 1 gives the other one: from x 0 towards 8, 0.25 gives 2.
  // Clamping keeps a curve beyond that range from overshooting.
  if (!RelativeChange) place += ((BlendWithStart ? m_startPos : EndPos) - place) * std::clamp(BlendWeight, 0.0f, 1.0f);
  if (m_adaptScreenCam) {
    place.y += m_adaptScreenCam->YRelative->CurrentValue();
    const float scale = m_adaptScreenCam->ZScale->CurrentValue();
    if (scale != 0) place.z *= scale;  // else it was never set
  }
  Target->SetPosition(place);
}

void CinemaCamera::Restore() {
  Target = nullptr;
  Pause = true;
  if (!RelativeChange && CameraDirector::Cur) CameraDirector::Cur->SetParam(LastX, ReferX);
}

}  // namespace zarn::CustomTimeline

/*
 * Turns the aspect ratio of the battle camera or of a rectangle into a number from 0 to 1 and
 * applies it to the camera, to a list of parameters or to a position. Events from the render
 * manager, the UI manager and the hierarchy lead to the virtual Refresh. The base Refresh decides
 * whether the number has changed and keeps it in m_lastLerp, so an override has to call it first
 * and may read m_lastLerp only afterwards.
 */
#include "app/hud/adapt/adapt_screen.h"

#include <algorithm>

#include "app/battle/camera/camera_director.h"
#include "app/render/animation/comparer.h"
#include "app/render/pipeline/render_manager.h"
#include "app/ui/window/ui_manager.h"
#include "engine/gfx/camera.h"

namespace zarn {

using Moxa::VFXInterpolator::Comparer;

namespace {

using Moxa::UI::UIManager;

// Climbs from node, which itself counts, to the root; a null node gives false.
bool IsAboveOrSame(const Transform& above, const Transform* node) {
  for (; node != nullptr; node = node->parent() ? &*node->parent() : nullptr) {
    if (node == &above) return true;
  }
  return false;
}

}  // namespace

void AdaptScreenBase::OnEnable() {
  if (const auto render = RenderManager::Instance()) {
    render->OnBattleCameraAspectRatioChange.Add({this, &AdaptScreenBase::OnBattleCameraAspectChange});
  }
  if (const auto windows = UIManager::Instance()) {
    windows->OnCanvasRootRectTransformChanged.Add({this, &AdaptScreenBase::OnUIRootAspectChange});
  }
  // Unforced, yet the first call gets through, because m_lastLerp starts at -1, outside 0 to 1.
  Refresh(false);
}

void AdaptScreenBase::OnDisable() {
  if (const auto render = RenderManager::Instance()) {
    render->OnBattleCameraAspectRatioChange.Remove({this, &AdaptScreenBase::OnBattleCameraAspectChange});
  }
  if (const auto windows = UIManager::Instance()) {
    windows->OnCanvasRootRectTransformChanged.Remove({this, &AdaptScreenBase::OnUIRootAspectChange});
  }
}

// The ratio passed in is ignored, since GetLerp reads the camera again.
void AdaptScreenBase::OnBattleCameraAspectChange(float) {
  if (DependOnBattleCam()) Refresh(false);
}
void AdaptScreenBase::OnUIRootAspectChange() {
  if (AspectDependOn) Refresh(false);
}
void AdaptScreenBase::OnParentChanged() {
  if (AspectDependOn && IsAboveOrSame(*AspectDependOn, &transform())) Refresh(false);
}
void AdaptScreenBase::OnChildrenChanged() {
  // The reverse of OnParentChanged: here the rectangle must be this object or lie below it.
  if (AspectDependOn && AspectDependOn->gameObject().activeInHierarchy() && IsAboveOrSame(transform(), &*AspectDependOn))
    Refresh(false);
}

float AdaptScreenBase::GetLerp() const {
  if (AspectDependOn) {
    const Vector2 size = AspectDependOn->rect().size();
    // A rectangle without height counts as narrow instead of dividing by zero.
    return size.y != 0 ? getLerp(size.x / size.y) : 0;
  }
  const Ptr<Camera> camera = CameraDirector::Cur ? CameraDirector::Cur->MainCamera() : nullptr;
  return camera ? getLerp(camera->aspect()) : 0;
}

// With the default limits, 1.778 gives (1.778 - 1.2) / 1.133, about 0.51. The last check keeps
// nearly equal limits out of the division.
float AdaptScreenBase::getLerp(float aspect) const {
  if (aspect <= MinAspectRatio) return 0;
  if (aspect >= MaxAspectRatio) return 1;
  if (Comparer::Approximately(MinAspectRatio, MaxAspectRatio)) return 0;
  return (aspect - MinAspectRatio) / (MaxAspectRatio - MinAspectRatio);
}

bool AdaptScreenBase::Refresh(bool force) {
  // Even force does not get past a disabled component.
  if (!enabled()) return false;
  const float lerp = GetLerp();
  if (!force && Comparer::Approximately(lerp, m_lastLerp)) return false;
  m_lastLerp = lerp;
  return true;
}

// ---- The camera

bool AdaptScreenCam::Refresh(bool force) {
  if (!AdaptScreenBase::Refresh(force) || !CameraDirector::Cur) return false;
  // A part that is switched off or has no parameter yields its neutral value: scale 1, offset 0.
  const auto find = [&](bool isEnabled, const Ref<AdaptParamWithCurve>& param, float usual) {
    if (!isEnabled || !param) return usual;
    param->SetValue(m_lastLerp, force);
    return param->CurrentValue();
  };
  const float zScale = find(EnableZScale, ZScale, 1), yRelative = find(EnableYRelative, YRelative, 0);
  CameraDirector::Cur->SetAdaptScreenParam(InstanceId(), zScale, yRelative);
  return true;
}

void AdaptScreenCam::Reset() {
  if (CameraDirector::Cur) CameraDirector::Cur->ResetAdaptScreenParam(InstanceId());
}

// What it gave to the camera is lost, so that it gives it again.
void AdaptScreenCam::OnDisable() {
  AdaptScreenBase::OnDisable();
  Reset();
  // Again outside 0 to 1, so the unforced Refresh in OnEnable counts as a change.
  m_lastLerp = -1;
}

// ---- Others

void AdaptScreenParams::setSelf() {
  for (const Ref<AdaptParam>& param : Params) {
    if (param) param->SetTarget(&gameObject(), false);
  }
}

bool AdaptScreenParams::Refresh(bool force) {
  if (!AdaptScreenBase::Refresh(force)) return false;
  for (const Ref<AdaptParam>& param : Params) {
    if (param) param->SetValue(m_lastLerp, force);
  }
  return true;
}

bool AdaptScreenPos::Refresh(bool force) {
  if (!AdaptScreenBase::Refresh(force) || !Target) return false;
  const Vector3 place = MinPos + (MaxPos - MinPos) * std::clamp(m_lastLerp, 0.0f, 1.0f);
  const Vector3 old = ChangeLocalPosition ? Target->localPosition() : Target->position();
  // Axes that are not enabled get back the value just read, which is why reading and writing must
  // use the same space, local or world.
  const Vector3 next{EnableX ? place.x : old.x, EnableY ? place.y : old.y, EnableZ ? place.z : old.z};
  if (ChangeLocalPosition) Target->SetLocalPosition(next);
  else Target->SetPosition(next);
  return true;
}

}  // namespace zarn

/*
 * Moves the battle camera in a chain of steps, each kept in a field of its own. The followed place
 * is smoothed along x, blended with focus points, held in the bounds and blended with camera
 * points; then comes damping over time, and last the motors, the shake and the scales.
 * LateUpdateCamera runs the chain each frame, and TeleportToTarget runs it without the damping.
 * CameraParamMgr supplies the target, the bounds and the blend values, so it has to be updated
 * first.
 */
#include "app/battle/camera/camera_director.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "app/audio/sonavox_audio_manager.h"
#include "app/battle/action/items/hit_data.h"
#include "app/battle/camera/camera_follow.h"
#include "app/battle/camera/camera_param_mgr.h"
#include "app/render/pipeline/render_manager.h"
#include "app/render/pipeline/zarn_render_asset.h"
#include "app/render/postprocess/post_process_stack.h"
#include "app/vfx/actor_visual_helper.h"
#include "engine/anim/clip/animator.h"
#include "engine/anim/curve/smooth_damp.h"
#include "engine/gfx/camera.h"
#include "framework/asset/asset_manager.h"
#include "host/settings/settings_manager.h"

namespace zarn {
namespace {

// Of a value whose surroundings are seen from seenMin to seenMax.
float KeepInBounds(float value, float min, float max, float seenMin, float seenMax, float align) {
  // A view larger than the bounds is placed by the rule alone, whatever the value was. With bounds
  // from 0 to 10 and a view 14 wide, align 0 gives 7, so 0 to 14 is seen, and align 1 gives 3, so
  // -4 to 10 is seen.
  if (seenMax - seenMin > max - min) {
    const float half = (seenMax - seenMin) / 2, low = min + half, high = max - half;
    return low + (high - low) * std::clamp(align, 0.0f, 1.0f);
  }
  if (seenMax > max) {
    value += max - seenMax;
    seenMin += max - seenMax;
  }
  return seenMin < min ? value + min - seenMin : value;
}

void DeactivateChildren(const Ptr<Transform>& parent) {
  for (int i = 0; parent && i < parent->childCount(); ++i) parent->GetChild(i)->gameObject().SetActive(false);
}

}  // namespace

void CameraDirector::Awake() {
  Cur = this;
  RenderManager::BattleCamera = m_mainCamera;
  CameraSettings::battleCameraAspect = AspectRatio();
  ActorVisualHelper::FullScreenEffectRoot = m_fullScreenEffectRoot;
  m_zLevelConf = Moxa::Asset::AssetHelper::LoadAsset<CameraZLevelConf>("Data/CameraZLevelConf", this);
  Vector3 place = transform().localPosition();
  place.z = Param->ZAbsolute.Value;
  transform().SetLocalPosition(place);
  // Damping starts from here, so the first frame does not glide in from the origin.
  m_cameraSmoothPos = place;
  if (const auto audio = Moxa::Sonavox::SonavoxAudioManager::Instance()) {
    audio->ListenerFollow(m_mainCamera ? Ptr<Transform>(&m_mainCamera->transform()) : nullptr);
  }
  if (const auto picture = RenderManager::Instance()) {
    picture->OnBattleCameraAspectRatioChange.Add({this, &CameraDirector::OnBattleCameraAspectChange});
  }
  const Ptr<ZarnRenderAsset> pipeline = ZarnRenderAsset::Current();
  if (PostProcessStack && pipeline) PostProcessStack->SetEnabled(pipeline->settings->ScenePostProcessing);
}

void CameraDirector::OnDestroy() {
  if (const auto picture = RenderManager::Instance()) {
    // Must name the same object and method as in Awake, or the event would go on calling a
    // destroyed camera.
    picture->OnBattleCameraAspectRatioChange.Remove({this, &CameraDirector::OnBattleCameraAspectChange});
  }
  if (RenderManager::BattleCamera == m_mainCamera) RenderManager::BattleCamera = nullptr;
  // Another camera may have made itself the current one in the meantime, and then its entry and
  // aspect must stay.
  if (Cur != this) return;
  Cur = nullptr;
  CameraSettings::battleCameraAspect = -1;
}

// ---- Each frame

void CameraDirector::LateUpdateCamera(float delta) {
  CameraSettings::battleCameraAspect = AspectRatio();
  // Comes before the base position, which reads the target, the bounds and the blend values from
  // there.
  if (const auto parameters = CameraParamMgr::Instance()) parameters->Update(delta);
  calculateCameraBasePos(delta);
  // With hardly any time passed there is nothing to damp over, so the camera takes the wanted
  // place directly.
  if (delta > 1e-5f) {
    // Takes the axis as a pointer to a member, so that x, y and z share the code but keep their
    // own speed and damping time.
    const auto damp = [&](float Vector3::*axis) {
      m_cameraSmoothPos.*axis = SmoothDamp(m_cameraSmoothPos.*axis, m_cameraBlendedPos.*axis, m_smoothDampSpeed.*axis,
                                           CurZLevel.SmoothDampTime.*axis, std::numeric_limits<float>::infinity(), delta);
    };
    damp(&Vector3::x);
    damp(&Vector3::y);
    damp(&Vector3::z);
  } else {
    m_cameraSmoothPos = m_cameraBlendedPos;
  }
  calculateCameraExtraPos(delta);
  // In other modes the whole chain still runs and m_finalPos stays up to date, but the transform
  // is left to whoever moves it.
  if (Mode == CameraControlMode::BaseLogic) transform().SetPosition(m_finalPos);
}

void CameraDirector::calculateCameraBasePos(float delta) {
  const Ptr<CameraParamMgr> parameters = CameraParamMgr::Instance();
  const Vector3 target = parameters ? parameters->GetFollowTargetPos(delta) : Vector3();
  // The smoothing along x and the lead belong to the player only. Any other target is taken as it
  // stands.
  const bool followsPlayer = parameters && FollowPlayer && parameters->CurFollowTarget == FollowPlayer;
  m_focusSmoothXPos = target;
  if (followsPlayer) {
    const float lead = LookAhead(target.x, delta);
    // The lead is added afterwards, so focusXSmooth works on the x of the followed and not on a
    // point ahead of him.
    m_focusSmoothXPos.x = focusXSmooth(target.x, delta) + lead;
  }
  m_focusBasePos = target;
  m_focusBlendedPos = parameters ? parameters->BlendFocusPointMgr.Value.Blend(m_focusSmoothXPos) : m_focusSmoothXPos;
  m_focusAddedPos = m_focusBlendedPos + (RelativeMotor ? RelativeMotor->GetPointAdd() : Vector3());
  m_cameraBasePos = changeFocusPos2CameraPos(m_focusAddedPos);
  // Comes after the bounds, so a camera point can draw the camera past them. Focus points and the
  // motor's point are added earlier and are still held in.
  m_cameraBlendedPos = parameters ? parameters->BlendCamPointMgr.Value.Blend(m_cameraBasePos) : m_cameraBasePos;
}

void CameraDirector::calculateCameraExtraPos(float delta) {
  // Works on a copy, so motors and shake are neither damped nor added up from frame to frame.
  m_cameraAddedPos = m_cameraSmoothPos;
  if (RelativeMotor) m_cameraAddedPos += RelativeMotor->GetCameraAdd() + RelativeMotor->GetEffectCameraAdd();
  // While time stands still the shake keeps its last offset.
  if (delta > 0) Shaker->Update(m_shakePos, delta);
  const Vector3 shaken = m_cameraAddedPos + m_shakePos;
  // The scale applies before the additions: a y of 4 with YScale 0.5 and YExtra 1 becomes 3. For z
  // there are only factors, so -10 with a ZScale of 1.5 becomes -15.
  m_finalPos = {shaken.x, shaken.y * CurZLevel.YScale + CurZLevel.YExtra + m_adaptScreenYRelative,
                shaken.z * CurZLevel.ZScale * m_adaptScreenZScale};
}

Vector3 CameraDirector::changeFocusPos2CameraPos(Vector3 look) const {
  const Ptr<CameraParamMgr> parameters = CameraParamMgr::Instance();
  if (!parameters) return look;
  look.z += DistanceZ();
  const Ref<CameraBoundsBase> bounds = parameters->Bounds;
  if (!bounds || !m_mainCamera) return look;
  // The final z will be scaled by ZScale, so the view is measured at that depth: a z of -20 with a
  // scale of 1.2 is looked at from 24.
  const Rect view = ViewAt(*m_mainCamera, CurZLevel.ZScale * -look.z), &rect = bounds->Rect;
  // The view belongs to the camera's present place. The offset moves it to the place being tried,
  // before the bounds are applied.
  const Vector3 offset = look - m_mainCamera->transform().position();
  look.x = KeepInBounds(look.x, rect.x, rect.x + rect.width, offset.x + view.x, offset.x + view.x + view.width,
                        bounds->AlignRule.x);
  look.y = KeepInBounds(look.y, rect.y, rect.y + rect.height, offset.y + view.y, offset.y + view.y + view.height,
                        bounds->AlignRule.y);
  return look;
}

void CameraDirector::TeleportToTarget() {
  // A speed left over from before the jump would carry the camera past its new place.
  m_smoothDampSpeed = {};
  m_lastXInit = false;
  if (const auto parameters = CameraParamMgr::Instance()) {
    parameters->ForceUpdate();
    parameters->FinishSmoothBounds();
    parameters->LastFollowTarget = nullptr;
    if (parameters->CurFollowTarget) parameters->CurFollowTarget->CalculateLookPos(0);
  }
  calculateCameraBasePos(0);
  // Stands in for the damping, and the next frame goes on from here.
  m_cameraSmoothPos = m_cameraBlendedPos;
  calculateCameraExtraPos(0);
  // Done in every mode, unlike in LateUpdateCamera.
  transform().SetPosition(m_finalPos);
}

// ---- How near it is

int32_t CameraDirector::MaxZLevel() const { return m_zLevelConf ? m_zLevelConf->Sets.Count() - 1 : -1; }

void CameraDirector::UseZLevel(int32_t index) {
  m_smoothDampSpeed = {};
  // An index out of range falls back to the first level. Without a configuration MaxZLevel is -1,
  // so each index ends up as 0 and the next line returns.
  if (index < 0 || index > MaxZLevel()) index = 0;
  if (MaxZLevel() < 0) return;  // without levels it stays as its template says
  CurZLevel.Copy(*m_zLevelConf->Sets[index]);
  // An empty curve has no last key to read, so the end point stays as it was.
  if (CurZLevel.XStopCurve.keys.empty()) return;
  const Keyframe& last = CurZLevel.XStopCurve.keys.back();
  m_xStopCurveEndPoint = {last.time, last.value};
}

void CameraDirector::SetZLevel(int32_t level) {
  // Lets OnBattleCameraAspectChange pick a level again later; outside of fights it does nothing.
  InFightMode = true;
  UseZLevel(level);
}

void CameraDirector::ResetDefaultZLevel() {
  InFightMode = false;
  UseZLevel(m_zLevelConf ? m_zLevelConf->DefaultLevel : 0);
}

void CameraDirector::OnBattleCameraAspectChange(float) {
  const Ptr<SettingsManager> settings = SettingsManager::Instance();
  if (!InFightMode || !settings || !settings->CameraSettings) return;
  SetZLevel(settings->CameraSettings->BreedFightZLevel());
  // Shows the new level at once instead of gliding to it.
  TeleportToTarget();
}

void CameraDisplayAspectParam::ChangeCameraZLevel() {
  if (CameraDirector::Cur) CameraDirector::Cur->ResetDefaultZLevel();
}

void CameraDirector::SetAdaptScreenParam(int32_t instanceId, float zScale, float yRelative) {
  m_adaptScreenComponentInstanceId = instanceId;
  m_adaptScreenZScale = zScale;
  m_adaptScreenYRelative = yRelative;
}

void CameraDirector::ResetAdaptScreenParam(int32_t instanceId) {
  // Only the one who set the values last can take them back. If 5 sets them, then 7, a reset by 5
  // changes nothing.
  if (instanceId == m_adaptScreenComponentInstanceId) SetAdaptScreenParam(instanceId, 1, 0);
}

float CameraDirector::DistanceZ() const {
  const Ptr<CameraParamMgr> parameters = CameraParamMgr::Instance();
  if (!parameters) return -9999;
  const ControlParam& common = parameters->Params->ZAbsolute;
  // An enabled common value wins over this camera's own.
  return common.Enable ? common.Value : Param->ZAbsolute.Value;
}

// ---- What it sees

float CameraDirector::AspectRatio() const {
  // The same -1 that OnDestroy leaves in the settings when there is no battle camera.
  if (!m_mainCamera) return -1;
  const Rect pixels = m_mainCamera->pixelRect();
  return pixels.width / pixels.height;
}

Rect CameraDirector::GetViewportRange(float depth) const { return m_mainCamera ? ViewAt(*m_mainCamera, depth) : Rect(); }

Rect CameraDirector::GetCurrentViewportRange() const {
  return m_mainCamera ? GetViewportRange(-m_mainCamera->transform().position().z) : Rect();
}

float CameraDirector::GetMinZByBoundsX(float xrange) const {
  const float depth = -m_mainCamera->transform().position().z;
  // The seen width grows in proportion to the depth: if 20 is seen at a depth of 10, a range of 30
  // needs 15. The result is a positive depth, and m_mainCamera must be set.
  return xrange / GetViewportRange(depth).width * depth;
}

// ---- Others who move it

void CameraDirector::ResetToAutoMode(bool immediate) {
  StopAnim();
  // Comes before the jump, so that no leftover of the motor goes into the new place.
  ResetMotorPos();
  if (FollowPlayer) FollowPlayer->gameObject().SetActive(true);
  DeactivateChildren(m_fullScreenEffectRoot);
  Mode = CameraControlMode::BaseLogic;
  if (immediate) TeleportToTarget();
}

void CameraDirector::ResetMotorPos() {
  if (RelativeMotor) RelativeMotor->Reset();
}

void CameraDirector::PlayAnim(const std::string& state) {
  if (!Animator) return;
  Animator->SetEnabled(true);
  Animator->Play(state);
}

void CameraDirector::StopAnim() {
  if (!Animator) return;
  // ReleaseAnimControl alone leaves the blend points of the animation active; stopping also
  // switches them off.
  ReleaseAnimControl();
  DeactivateChildren(AnimBlendPointContainer);
}

void CameraDirector::ReleaseAnimControl() {
  if (Animator) Animator->SetEnabled(false);
}

void CameraDirector::StartCounteract(Vector3 targetPos) {
  // In the other mode LateUpdateCamera would overwrite the jump in the next frame.
  if (Mode != CameraControlMode::ManualFull || !CounteractMotor) return;
  const Vector3 before = transform().position();
  transform().SetPosition(targetPos);
  // The motor starts with the way back to the old place, which is why that was read before the
  // jump. Going from x = 10 to x = 4 gives it 6.
  CounteractMotor->transform().SetLocalPosition(before - targetPos);
  CounteractMotor->Play();
}

void CameraDirector::SetNoPlayerLookPoint(Vector3 pos) {
  if (DefaultFollowTarget) DefaultFollowTarget->transform().SetPosition(pos);
}

void CameraDirector::ForceSetSinglePlayerFollowTarget(Ptr<Transform> target) {
  if (FollowPlayer) FollowPlayer->SetFollowTarget(target);
}

void CameraDirector::ShakeBy(const CameraShakeData& shake) {
  const float strength = std::hypot(shake.ShakeStr.x, shake.ShakeStr.y);
  // Also keeps a strength of 0 from being divided by below.
  if (strength <= 0 || shake.Duration <= 0) return;
  const Ptr<SettingsManager> settings = SettingsManager::Instance();
  const float wanted = settings && settings->CameraSettings ? settings->CameraSettings->ShakeStrength() : 1;
  // Strength and direction are passed apart: a shake of (3, 4) has strength 5 and direction (0.6,
  // 0.8). The player's setting scales the strength only, and counts as 1 if there are no settings.
  Shaker->Shake(strength * wanted, shake.Duration, shake.ShakeStr * (1 / strength));
}

}  // namespace zarn

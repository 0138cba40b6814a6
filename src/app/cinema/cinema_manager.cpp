/*
 * Keeps films under their names and leads each from loading to its end. A film is loaded or
 * registered, then goes through InitCinemaControl, InitCinemaDirector and PlayCinema in this
 * order. InitCinemaDirector switches parts of the battle off, and End switches them on again. A
 * director that stops, a destroyed film and one with nothing to play all lead to End, which frees
 * the name unless the film has been started again.
 */
#include "app/cinema/cinema_manager.h"

#include "app/battle/camera/camera_director.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/map/interactable_obj.h"
#include "app/cinema/cinema_camera.h"
#include "app/cinema/wait_marker.h"
#include "app/ui/window/ui_manager.h"
#include "engine/anim/timeline/timeline_director.h"
#include "engine/core/format.h"
#include "engine/core/log.h"
#include "engine/scene/scene.h"
#include "framework/asset/asset_manager.h"
#include "host/script/js_util.h"
#include "math/support/pvp_define.h"

namespace zarn::CustomTimeline {

void CinemaManager::InitSingleton() {
  SingletonBehaviour::InitSingleton();
  Js::JsUtil::AddJsBehaviourWithScript(&gameObject(), "Manager/TsCinemaManager");
}

void CinemaManager::OnDestroy() {
  FinishCallback.Clear();
  SingletonBehaviour::OnDestroy();
}

// A film that went with its scene has ended.
Ptr<CinemaControl> CinemaManager::Find(const std::string& name) {
  const Ptr<CinemaControl>* control = m_mapCinema.Find(name);
  if (control == nullptr) return nullptr;
  if (*control) return *control;
  // Frees the name for the next film. As this changes the map, Find must not be called from a loop
  // over it.
  m_mapCinema.erase(name);
  return nullptr;
}

bool CinemaManager::IsCinemaExist(const std::string& name) {
  // An empty name asks whether there is any film at all. That loop passes over films that are gone
  // without erasing them.
  if (!name.empty()) return static_cast<bool>(Find(name));
  for (const auto& [each, control] : m_mapCinema) {
    if (control) return true;
  }
  return false;
}

bool CinemaManager::RegisterCinema(const std::string& name, Ptr<CinemaControl> control) {
  if (!control || IsCinemaExist(name)) return false;
  m_mapCinema[name] = control;
  return true;
}

Ptr<CinemaControl> CinemaManager::LoadCinema(const std::string& name, bool destroyWhenEnd) {
  // Tested before the prefab is made, so a name that is taken costs no second object.
  if (IsCinemaExist(name)) return nullptr;
  const Ptr<GameObject> made = Moxa::Asset::AssetHelper::InstantiatePrefab(prefixPath + name);
  if (!made) return nullptr;
  made->SetName(name);
  Scene::MoveToActive(made);
  const auto control = made->GetComponent<CinemaControl>();
  if (!control) return nullptr;
  control->DestroyWhenEnd = destroyWhenEnd;
  RegisterCinema(name, control);
  return control;
}

bool CinemaManager::IsPlaying(const std::string& name) {
  const Ptr<CinemaControl> control = Find(name);
  return control && control->Director && control->Director->isRunning();
}

void CinemaManager::InitCinemaControl(const std::string& name) {
  if (const Ptr<CinemaControl> control = Find(name)) control->InitBase();
}

void CinemaManager::InitCinemaDirector(const std::string& name) {
  const Ptr<CinemaControl> control = Find(name);
  if (!control) return;
  // Set before anything is switched off, so a film destroyed from here on is still ended and the
  // battle gets back what it lost. InitBase must have run, or InitTrack finds no tracks.
  control->isPrepared = true;
  ToggleContext(control, false);
  control->InitTrack();
  control->InitPos();
  AwaitEnd(*control);
  control->gameObject().SetActive(false);
}

void CinemaManager::PlayCinema(const std::string& name) {
  const Ptr<CinemaControl> control = Find(name);
  if (!control) return;
  control->gameObject().SetActive(true);
  if (control->Director) control->Director->Play();
  // Playing may already have led to the end and freed the name. Only a film that is still listed
  // but does not run is reported and ended by hand, since no stop would follow.
  if (!Find(name) || IsPlaying(name)) return;
  Log(LogLevel::Error, "Cinema", Format("{0} has nothing to play", name));
  End(name, control);
}

void CinemaManager::JumpTo(const std::string& name, float time) {
  const Ptr<CinemaControl> control = Find(name);
  if (!control || !control->Director) return;
  control->Director->SetTime(static_cast<double>(time));
  // Also sets a paused film going again.
  control->Director->Resume();
}

void CinemaManager::StopCinema(const std::string& name) {
  const Ptr<CinemaControl> control = Find(name);
  // Nothing is cleaned up here: the director's stopped event leads to OnStopped, and that to End.
  if (control && control->Director) control->Director->Stop();
}

float CinemaManager::GetCinemaDuration(const std::string& name) {
  const Ptr<CinemaControl> control = Find(name);
  // In seconds, unlike CinemaControl::Play, which gives milliseconds.
  return control && control->Director ? static_cast<float>(control->Director->duration()) : 0;
}

void CinemaManager::ToggleTLActorUpdatePause(const std::string& name, bool pause) {
  if (const Ptr<CinemaControl> control = Find(name)) control->ToggleTLActorUpdatePause(pause);
}

void CinemaManager::UpdateDynamicBindDefaultTrack(const std::string& name) {
  if (const Ptr<CinemaControl> control = Find(name)) control->UpdateTrack(false);
}

// ---- The end

Delegate<void(Ptr<TimelineDirector>)> CinemaManager::StopHandler() { return {this, &CinemaManager::OnStopped}; }

void CinemaManager::AwaitEnd(const CinemaControl& control) {
  if (!control.Director) return;
  // Taken out first, so the handler is in the list once even if the film is prepared repeatedly.
  control.Director->stopped.Remove(StopHandler());
  control.Director->stopped.Add(StopHandler());
}

void CinemaManager::OnStopped(Ptr<TimelineDirector> director) {
  for (const auto& [name, control] : m_mapCinema) {
    // End may erase this entry, so the name is copied and the loop is left at once.
    if (control && control->Director == director) return End(std::string(name), control);
  }
}

void CinemaManager::EndDestroyed(Ptr<CinemaControl> control) {
  for (const auto& [name, each] : m_mapCinema) {
    if (each == control) return End(std::string(name), control);
  }
}

// Whatever goes wrong here, the name must be free afterwards: level scripts wait for that.
void CinemaManager::End(const std::string& name, Ptr<CinemaControl> control) {
  // Without the handler, a stop during the steps below cannot begin a second End.
  if (control->Director) control->Director->stopped.Remove(StopHandler());
  control->isPrepared = false;
  if (control->WaitReceiver) control->WaitReceiver->SimplePlay();  // what it waited for must not lead the next show
  Guarded([&] { control->Uninit(); });
  Guarded([&] { ToggleContext(control, true); });
  // The name is still taken while listeners run, so one of them can start the same film again.
  Guarded([&] { FinishCallback.Raise(name); });
  if (IsPlaying(name)) return AwaitEnd(*control);  // a listener has begun it again
  // Tested once more, because a listener may have destroyed the film.
  if (control && control->DestroyWhenEnd) NamedObject::Destroy(&control->gameObject());
  m_mapCinema.erase(name);
}

// ---- The battle meanwhile

// Online everybody has to compute the same, and films run at their own pace.
static bool CanChangeBattle() { return BattleBase::Cur && !PvpDefine::IsOnlineMode(); }

// Called with false when a film is prepared and with true when it ends. Each part then decides by
// the film's own settings whether it changes.
void CinemaManager::ToggleContext(Ptr<CinemaControl> control, bool on) {
  ToggleFightLogic(control, on);
  ToggleCameraControl(control, on);
  ToggleUIControl(control, on);
  ToggleSceneIteractableObj(control, on);
}

void CinemaManager::ToggleFightLogic(Ptr<CinemaControl> control, bool on) {
  if (!control || !CanChangeBattle() || !ContextControlValid(control->logicControl, on)) return;
  // The film sets how much of the battle is held; at the end nothing is.
  BattleBase::Cur->SetHoldLogic(on ? BattleHoldLogicLevel::None : control->logicControlType);
}

void CinemaManager::ToggleCameraControl(Ptr<CinemaControl> control, bool on) {
  const Ptr<CameraDirector> camera = CameraDirector::Cur;
  if (!control || !camera || !ContextControlValid(control->cameraControl, on)) return;
  // The film has to let go of the camera before the battle takes it over, or both would move it.
  if (on && control->CinemaCam) control->CinemaCam->Restore();
  camera->Toggle(on);
  if (on) camera->TeleportToTarget();
}

void CinemaManager::ToggleUIControl(Ptr<CinemaControl> control, bool on) {
  const auto windows = Moxa::UI::UIManager::Instance();
  // Does not ask CanChangeBattle, so windows are switched online as well, like the camera.
  if (control && windows && ContextControlValid(control->uiControl, on)) windows->ToggleWindowNormal(on);
}

void CinemaManager::ToggleSceneIteractableObj(Ptr<CinemaControl> control, bool on) {
  // Online the objects stay as they are, at the start and at the end alike.
  if (!control || !CanChangeBattle() || !BattleBase::Cur->InteractableObjMgr) return;
  if (!ContextControlValid(control->interactObjControl, on)) return;
  if (on) BattleBase::Cur->InteractableObjMgr->ActivateAllInteractables();
  else BattleBase::Cur->InteractableObjMgr->DeactivateAllInteractables();
}

}  // namespace zarn::CustomTimeline

/*
 * Keeps films under string names and takes each through register or load, set-up, play and end.
 * Callers hold only the name: the by-name switches for fight logic and UI look the control up with
 * Find and pass it to the overload that takes a control. A film's context flags decide which parts
 * of the battle are switched off at its start and on again at its end. Presence in the map is the
 * shared state, and a name that Find doesn't resolve counts as ended.
 */
#pragma once

#include <string>

#include "app/cinema/cinema_control.h"
#include "engine/core/event.h"
#include "framework/core/singleton_behaviour.h"

namespace zarn::CustomTimeline {

// Films of the running game, by name: RegisterCinema or LoadCinema, InitCinemaControl, InitCinemaDirector, PlayCinema.
// At its end a film gives the battle back, and its name is free again.
class CinemaManager : public Moxa::Core::SingletonBehaviour<CinemaManager> {
 public:
  std::string prefixPath = "Timeline/Prefab/";
  Event<std::string> FinishCallback;
  UNSAVED bool IsCinemaEditorMode = false;  // for scripts
  UNSAVED OrderedMap<std::string, Ptr<CinemaControl>> m_mapCinema;

  bool RegisterCinema(const std::string& name, Ptr<CinemaControl> control);
  bool IsCinemaExist(const std::string& name);  // without a name: any
  Ptr<CinemaControl> LoadCinema(const std::string& name, bool destroyWhenEnd);
  void InitCinemaControl(const std::string& name);
  void InitCinemaDirector(const std::string& name);
  void PlayCinema(const std::string& name);
  void JumpTo(const std::string& name, float time);
  void StopCinema(const std::string& name);
  float GetCinemaDuration(const std::string& name);
  HIDDEN bool IsPlaying(const std::string& name);
  // True also for a name that was never registered, so a caller who has to tell "over" from "not
  // yet there" must ask before the film is registered and again afterwards.
  bool IsCinemaEnd(const std::string& name) { return !Find(name); }
  void ToggleTLActorUpdatePause(const std::string& name, bool pause);
  void UpdateDynamicBindDefaultTrack(const std::string& name);

  // What of the battle is off meanwhile
  void ToggleContext(Ptr<CinemaControl> control, bool on);
  void ToggleFightLogic(const std::string& name, bool on) { ToggleFightLogic(Find(name), on); }
  void ToggleFightLogic(Ptr<CinemaControl> control, bool on);
  void ToggleUIControl(const std::string& name, bool on) { ToggleUIControl(Find(name), on); }
  void ToggleUIControl(Ptr<CinemaControl> control, bool on);
  void ToggleCameraControl(Ptr<CinemaControl> control, bool on);
  void ToggleSceneIteractableObj(Ptr<CinemaControl> control, bool on);
  // The two directions have separate flags: with closeWhenStart set and openAfterFinish clear, a
  // part is closed for the film and isn't opened again by this rule.
  static bool ContextControlValid(const ContextControl& context, bool open) {
    return open ? context.openAfterFinish : context.closeWhenStart;
  }

  HIDDEN void EndDestroyed(Ptr<CinemaControl> control);
  HIDDEN void OnDestroy() override;

 protected:
  void InitSingleton() override;

 private:
  Ptr<CinemaControl> Find(const std::string& name);
  void AwaitEnd(const CinemaControl& control);
  void OnStopped(Ptr<TimelineDirector> director);
  void End(const std::string& name, Ptr<CinemaControl> control);
  Delegate<void(Ptr<TimelineDirector>)> StopHandler();
};

}  // namespace zarn::CustomTimeline

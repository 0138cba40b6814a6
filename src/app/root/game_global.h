#pragma once

#include "engine/core/event.h"
#include "engine/core/ordered_map.h"
#include "framework/core/singleton_organizer.h"
#include "framework/data/data_service.h"
#include "framework/event/event_service.h"

namespace zarn {

class LogoSplash;

// The application's root: it stays from the first scene to the end, starts all managers, and starts them
// anew when the game is reset.
class GameGlobal : public Moxa::Core::SingletonBehaviour<GameGlobal> {
 public:
  static inline bool DebugMode = false;  // switched by scripts only
  static inline int32_t BootCounter = 0;
  static inline bool IsApplicationQuiting = false;

  Ptr<Moxa::Core::SingletonOrganizer> m_organizer;
  UNSAVED bool IsReady = false;    // all managers are started
  UNSAVED bool IsLoading = false;  // they are being started
  UNSAVED bool IsPause = false;
  UNSAVED bool IsFocus = false;
  UNSAVED Ptr<LogoSplash> Splash;
  Event<bool> OnPause, OnFocusChange;
  UNSAVED int64_t timestamp;  // of its creation, in ticks of 100 ns since 1601
  PROPERTY OrderedMap<std::string, int32_t>& JsObjNameMap() const;  // how many script objects each component's name has
  UNSAVED Ref<Moxa::EventService::EventService> EventService;
  UNSAVED Ref<Moxa::DataService::DataService> DataService;

  GameGlobal();

  void Setup(Ptr<LogoSplash> splash);
  void InitSingleton() override;
  void UninitSingleton() override;
  void ReleaseCache() override;
  bool LoadingCheck() const;
  Task<> TotalReset();
  void ResetGame(Delegate<void(std::string)> callback = nullptr);  // back to the first steps, in the next frame
  static void Quit();
  // Ends the program with an error, of which the player is told.
  static void Fail(const std::string& reason);
  static inline std::string Failure;  // the first reason

  HIDDEN void OnApplicationPause(bool paused) override;
  HIDDEN void OnApplicationFocus(bool focus) override;
  HIDDEN void OnApplicationQuit() override;
  HIDDEN void OnDestroy() override;

 private:
  void OnStarted(const Task<>& start);
  void StartAgainOrFail(const std::string& reason);
  bool StartsWithoutPatches();
  void OnFileDamaged(const std::string& file);

  bool needsNewStart = false;  // since some patch is damaged
};

}  // namespace zarn

/*
 * Starts the game's services and managers, tears them down and starts them anew. Setup leads into
 * an asynchronous start whose end OnStarted handles: it creates the scripted child and reports
 * ready, or hands over to StartAgainOrFail, which begins again with patches locked or ends the
 * program. IsLoading spans a start and bars a second one, so a restart needs it false before
 * InitSingleton. needsNewStart remembers a damaged patch until a start or a reset deals with it.
 */
#include "app/root/game_global.h"

#include "app/cutscene/object_snapshot.h"
#include "app/root/logo_splash.h"
#include "app/root/root_hooks.h"
#include "app/root/scene_manager.h"
#include "app/vfx/actor_visual_helper.h"
#include "app/vfx/vfx_manager.h"
#include "engine/anim/tween/tweens.h"
#include "engine/core/damaged_files.h"
#include "engine/core/frame_time.h"
#include "engine/core/log.h"
#include "engine/core/main_loop.h"
#include "engine/core/wait.h"
#include "engine/input/motion_sensors.h"
#include "engine/ui/graphics/image.h"
#include "framework/asset/asset_adapters.h"
#include "framework/asset/asset_manager.h"
#include "framework/core/async_behaviour.h"
#include "framework/time/clocks.h"
#include "host/script/js_injector.h"
#include "host/script/js_util.h"
#include "math/support/game_utility.h"
#include "math/support/pvp_define.h"

namespace zarn {

using Moxa::GameTime;
using Moxa::ServerTime;

namespace {

// OnStarted creates the child under this name and UninitSingleton finds it by the same one.
constexpr const char* scriptedChild = "TsGameGlobal";

// Pictures come from scripts and adapters. What cutscenes restore leaves them alone.
void KeepPicturesInCutscenes() {
  using namespace Moxa::AssetImporters;
  for (const Type* kind : {&TypeOf<Image>(), &TypeOf<RawImage>(), &TypeOf<AssetImageAdapter>(),
                           &TypeOf<AssetRawImageAdapter>(), &TypeOf<GameObject>()}) {
    Vantor::ObjectSnapshot::AppendIgnoreType(kind);
  }
}

void Say(const std::string& text) { Log(LogLevel::Info, "App", text); }

}  // namespace

GameGlobal::GameGlobal() : timestamp(ToFileTime(MachineClock::now())) { JSObjHolder::CountAnew(timestamp); }

OrderedMap<std::string, int32_t>& GameGlobal::JsObjNameMap() const { return JSObjHolder::JsObjNameMap; }

void GameGlobal::Setup(Ptr<LogoSplash> splash) {
  Splash = splash;
  JSObjHolder::InitJsInjectorCount();
  GameTime::Initialize();
  KeepPicturesInCutscenes();
  DontDestroyOnLoad(this);
  if (splash) DontDestroyOnLoad(splash);
  // Added before Init, so that damage found during the start is heard of.
  DamagedFiles::Found.Add({this, &GameGlobal::OnFileDamaged});
  Init();
}

bool GameGlobal::LoadingCheck() const {
  if (IsLoading) Log(LogLevel::Error, "App", "A GameGlobal is in loading.");
  return IsLoading;
}

void GameGlobal::InitSingleton() {
  ++BootCounter;
  if (LoadingCheck()) return;
  EventService = MakeRef<Moxa::EventService::EventService>();
  Moxa::EventService::EventService::Current = EventService;
  DataService = MakeRef<Moxa::DataService::DataService>();
  Plexin::MotionSensors::SwitchGyroscope(true);
  if (IsReady) return;
  GameTime::Reset();
  ServerTime::Clear();
  GameUtility::InitRandom();
  PvpDefine::CreateOnlineInstance(&gameObject());
  // Set before the call, in case the task ends at once and OnStarted clears it.
  IsLoading = true;
  m_organizer->InitAsync().Then([self = Ptr<GameGlobal>(this)](const Task<>& start) {
    if (self) self->OnStarted(start);
  });
}

void GameGlobal::OnStarted(const Task<>& start) {
  if (start.IsCancelled()) {  // by a reset, which starts again
    IsLoading = false;
    return;
  }
  if (start.IsFailed()) return StartAgainOrFail(Describe(start.Error()));
  CallHook(rootHooks.setCameraParameters, true);
  ActorVisualHelper::ResetEffectOrder();
  if (const auto effects = Moxa::VFX::VFXManager::Instance()) {
    effects->OnPostProcessEffect = &ActorVisualHelper::OnPostProcessEffect;
  }
  const Ptr<GameObject> companion = GameObject::Create(scriptedChild, &transform());
  Js::JsUtil::AddJsBehaviourWithScript(companion, "Manager/TsGameGlobal");
  // A patch found damaged during the start has set needsNewStart, as OnFileDamaged doesn't reset a
  // game that isn't ready.
  if (needsNewStart || !Js::JsExtension::IsValid(companion->GetComponent<JsInjector>())) {
    return StartAgainOrFail("its scripts don't run.");
  }
  IsReady = true;
  IsLoading = false;
}

void GameGlobal::StartAgainOrFail(const std::string& reason) {
  if (!StartsWithoutPatches()) Fail("The game can't start: " + reason);
}

// Once a start has failed, what was installed counts, if there was anything newer.
bool GameGlobal::StartsWithoutPatches() {
  const auto assets = Moxa::Asset::AssetManagerBase::Instance();
  // The flag is taken and cleared in one go. If it was set, OnFileDamaged has dealt with the
  // patches already. If not, there must be patches to lock, or nothing else is left to try and the
  // start fails.
  if (!std::exchange(needsNewStart, false)) {
    if (!assets || !assets->HasPatches()) return false;
    Log(LogLevel::Error, "App", "The game can't start with its updates, and does without them.");
    assets->SetPatchLocked(true);
  }
  // Posted, so that the teardown runs outside the start that is just ending.
  MainLoop::Post([self = Ptr<GameGlobal>(this)] {
    if (!self || !self->IsLoading) return;
    self->UninitSingleton();
    // InitSingleton would turn back at LoadingCheck if this were still true.
    self->IsLoading = false;
    self->InitSingleton();
  });
  return true;
}

void GameGlobal::OnFileDamaged(const std::string& file) {
  using Moxa::Asset::AssetManagerBase;
  const auto assets = AssetManagerBase::Instance();
  if (!assets || !file.starts_with(AssetManagerBase::GetWritablePath("Patch/"))) {
    // A tiny client doesn't have everything from the start.
    if (!assets || !assets->ConstConfig.TinyClient) Fail(file + " is damaged or missing. Please install the game again.");
    return;
  }
  if (!assets->PatchRoot().empty()) assets->SetPatchLocked(true);
  // The first damaged patch resets a game that is ready; later ones find the flag set and do no
  // more. During a start the flag is enough, since OnStarted looks at it.
  if (!std::exchange(needsNewStart, true) && IsReady) ResetGame();
}

void GameGlobal::UninitSingleton() {
  if (EventService) EventService->Dispose();
  if (DataService) DataService->Dispose();
  EventService = nullptr;
  DataService = nullptr;
  Plexin::MotionSensors::SwitchGyroscope(false);
  // Stopped before the managers go, as a coroutine could otherwise run on and reach for one that
  // is gone.
  Moxa::Core::AsyncBehaviour::Instance()->StopAllCoroutines();
  if (const Ptr<Transform> child = transform().Find(scriptedChild)) DestroyImmediate(&child->gameObject());
  m_organizer->UninitSingletons();
  ServerTime::Clear();
  PvpDefine::DestroyOnlineInstance(&gameObject());
  CallHook(rootHooks.setCameraParameters, false);
  IsReady = false;
}

void GameGlobal::ReleaseCache() {
  ActorVisualHelper::ResetEffectOrder();
  m_organizer->ReleaseCache();
}

Task<> GameGlobal::TotalReset() {
  const Ref<GameGlobal> self(this);
  ActorVisualHelper::ResetEffectOrder();
  Tweens::KillAll();
  // Left set, it would make OnStarted begin the new start once more.
  self->needsNewStart = false;
  self->UninitSingleton();
  co_await WaitUntil([self] { return !self->IsLoading; });  // a start that was under way ends cancelled
  self->InitSingleton();
  co_await WaitUntil([self] { return !self->IsLoading && self->IsReady; });
}

void GameGlobal::ResetGame(Delegate<void(std::string)> callback) {
  // This logs a start that is under way but doesn't hold up the reset.
  LoadingCheck();
  // The callback is a parameter and not a capture: parameters are copied into the coroutine, while
  // the lambda itself is gone at the end of this statement, before the next frame comes.
  StartCoroutine([](Delegate<void(std::string)> callback) -> Routine {
    co_await WaitNextFrame();
    Moxa::Scene::SceneManager::LoadScene("ScenePatch", true, callback);
  }(callback));
}

void GameGlobal::Quit() { MainLoop::Quit(); }

void GameGlobal::Fail(const std::string& reason) {
  Log(LogLevel::Error, "App", reason);
  if (Failure.empty()) Failure = reason;
  MainLoop::Quit(1);
}

void GameGlobal::OnApplicationPause(bool paused) {
  Say(Format("Game Pause: {0}", paused));
  IsPause = paused;
  // IsPause follows during a start as well, but listeners are told only while the game is ready.
  if (IsReady) OnPause.Raise(paused);
}

void GameGlobal::OnApplicationFocus(bool focus) {
  IsFocus = focus;
  if (IsReady) OnFocusChange.Raise(focus);
}

void GameGlobal::OnApplicationQuit() {
  // The listeners are let go, so a pause that comes while quitting doesn't reach them.
  OnPause.Clear();
  IsApplicationQuiting = true;
}

void GameGlobal::OnDestroy() {
  BootCounter = 0;
  DamagedFiles::Found.Remove({this, &GameGlobal::OnFileDamaged});
  if (Inited) UninitSingleton();
  SingletonBehaviour::OnDestroy();
}

}  // namespace zarn

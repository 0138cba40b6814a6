#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <functional>
#include <stdexcept>
#include <string>

#include "app/client.h"
#include "app/ui/window/ui_manager.h"
#include "engine/core/log_gate.h"
#include "engine/core/main_loop.h"
#include "engine/core/workers.h"
#include "engine/input/package.h"
#include "engine/input/standard_elements.h"
#include "engine/scene/scene.h"
#include "framework/native/host_files.h"
#include "host/script/js_manager.h"

// The script engine's own leftovers
extern "C" __attribute__((used)) inline const char* __lsan_default_suppressions() { return "leak:libjavascriptcoregtk"; }

namespace zarn {

// The whole client on the packed sample, without picture and, mostly, sound, with a player who starts with nothing.
// Errors in the log fail the test, unless it takes them with `TakeErrors`.
//
// Every play is the same, however busy the machine is: what is loaded is there at once. Tests that wait for servers or
// other programs set `Workers::areUsed` after it, and then frames leave them time.
//
//   Play play;
//   play.Until([] { return Scene::Active()->name() == "SceneLobby"; });
//   EXPECT_EQ(play.Script<int>("1 + 2"), 3);
class Play {
 public:
  explicit Play(AudioOutput sound = AudioOutput::Clock) : sound(sound) {
    using Moxa::Native::HostFolders;
    std::filesystem::remove_all(folder);
    setenv("LC_ALL", "C", 1);
    Workers::areUsed = false;
    HostFolders::package = CONTENT;
    HostFolders::writable = folder / "data";
    HostFolders::persistent = folder / "shared";
    HostFolders::temporaryCache = folder / "cache";
    Start();
  }
  ~Play() {
    Stop();
    Workers::areUsed = usedWorkers;
    EXPECT_EQ(errors, "");
    std::filesystem::remove_all(folder);
  }

  void Start() {
    client = std::make_unique<Client>(sound);
    SetLogGate(nullptr);
    logBefore = SetLogSink([this](LogLevel level, std::string_view tag, std::string_view message) {
      (log += message) += "\n";
      if (level == LogLevel::Error) (((errors += tag) += ": ") += message) += "\n";
    });
  }
  void Stop() {
    client = nullptr;
    SetLogSink(std::move(logBefore));
  }

  // Frames of 1/60 s; ends the test when it takes more minutes of the game. Servers may be slow beyond that.
  void Until(const std::function<bool()>& condition, int minutes = 1) {
    constexpr int framesPerMinute = 3600;
    const auto patience = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    for (int frame = 0; !condition(); ++frame) {
      const bool isLate = !Workers::areUsed || std::chrono::steady_clock::now() > patience;
      if (frame > minutes * framesPerMinute && isLate) throw std::runtime_error("Waited in vain.\n" + log);
      if (MainLoop::ExitCode()) throw std::runtime_error("The client has ended.\n" + log);
      MainLoop::Step(1.0 / 60);
      if (Workers::areUsed) usleep(100);
    }
  }
  void Reach(const std::string& scene) {
    Until([&] { return Scene::Active()->name() == scene; });
  }

  // Frames until the window is open and listens; then a touch on one of its buttons.
  void Tap(const std::string& window, const std::string& button) {
    Until([&] { return IsOpen(window) && Script<bool>("require('autoplay').listens('" + window + "')"); });
    Script("require('autoplay').tap('" + window + "', '" + button + "')");
    MainLoop::Step(1.0 / 60);
  }

  // From the lobby into a battle that has its hero.
  void Enter(const std::string& button) {
    Tap("Lobby", button);
    Until([this] { return TopWindow() == "Fight" && Script<bool>("Boolean(CS.BattleBase.Cur?.PlayerSelf)"); });
  }

  static void Step(int frames = 1) {
    for (int i = 0; i < frames; ++i) MainLoop::Step(1.0 / 60);
  }

  static void Press(const Ref<Plexin::Controller>& controller, int element) {
    for (const bool isDown : {true, false}) {
      controller->SetButton(element, isDown);
      Step(2);
    }
  }
  static void Press(Plexin::KeyCode key) { Press(Plexin::Package::Instance()->keyboard(), static_cast<int>(key)); }
  static Ref<Plexin::Controller> ConnectPad() {
    const auto pad = MakeRef<Plexin::Controller>();
    pad->identity.controllerType = Plexin::ControllerType::Joystick;
    pad->elements = Plexin::GamepadElements();
    Plexin::Package::Instance()->Connect(pad);
    return pad;
  }

  static std::string TopWindow() {
    const auto windows = Moxa::UI::UIManager::Instance();
    const auto top = windows ? windows->TopWindow() : nullptr;
    return top ? top->name() : "";
  }

  // On top, or one of those that lie above them all.
  static bool IsOpen(const std::string& window) {
    if (TopWindow() == window) return true;
    const auto windows = Moxa::UI::UIManager::Instance();
    const auto found = windows ? windows->FindWindow(window) : nullptr;
    return found && found->Config().SortingOrder > 0;
  }

  template <class T = void> T Script(const std::string& text) { return JsManager::Instance()->Env()->Eval<T>(text); }

  std::string TakeErrors() { return std::exchange(errors, {}); }

  std::string log;
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / ("play_" + std::to_string(getpid()));

 private:
  const AudioOutput sound;
  const bool usedWorkers = Workers::areUsed;
  std::string errors;
  std::unique_ptr<Client> client;
  LogSink logBefore;
};

}  // namespace zarn

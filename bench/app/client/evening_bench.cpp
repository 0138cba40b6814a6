#include <SDL2/SDL_events.h>
#include <unistd.h>

#include <fstream>
#include <map>
#include <string>

#include "allocations.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/player_obj.h"
#include "app/client/play.h"
#include "engine/gfx/frame_loop.h"
#include "engine/gfx/window.h"
#include "ratio.h"

// What an evening of play takes of a phone. Its picture is small here, because a processor draws it.

namespace zarn {
namespace {

void Tell(const char* what, double measured, double limit) {
  std::printf("%-45s %7.1f, at most %.0f\n", what, measured, limit);
  CheckAim(measured <= limit);
}

double ProgramMegabytes() {
  const std::string stripped = std::filesystem::temp_directory_path() / ("stripped_" + std::to_string(getpid()));
  if (std::system(("strip -o " + stripped + " " PROGRAM).c_str()) != 0) throw IoError("can't strip " PROGRAM);
  const auto bytes = static_cast<double>(std::filesystem::file_size(stripped));
  std::filesystem::remove(stripped);
  return bytes / 1e6;
}

// A number from a status file of the system
double ReadStatus(const std::filesystem::path& file, const std::string& name) {
  std::ifstream status(file);
  for (std::string word; status >> word;) {
    if (double number = 0; word == name + ":" && status >> number) return number;
  }
  return 0;  // the thread has ended
}

// Without the libraries that draw in place of a graphics card.
double ResidentMegabytes() {
  std::ifstream mappings("/proc/self/smaps");
  bool isCounted = true;
  double kilobytes = 0;
  for (std::string line, name; std::getline(mappings, line);) {
    std::istringstream words(line);
    double number = 0;
    if (words >> name && name.back() != ':')
      isCounted = line.find("libLLVM") == line.npos && line.find("swrast") == line.npos;
    else if (name == "Rss:" && isCounted && words >> number) kilobytes += number;
  }
  return kilobytes * 1024 / 1e6;
}

// Of each thread, since it began.
std::map<std::string, double> WakeUps() {
  std::map<std::string, double> all;
  for (const auto& thread : std::filesystem::directory_iterator("/proc/self/task"))
    all[thread.path().filename()] = ReadStatus(thread.path() / "status", "voluntary_ctxt_switches");
  return all;
}

// Some threads may have ended since then.
double WakeUpsSince(std::map<std::string, double> before) {
  double all = 0;
  for (const auto& [thread, count] : WakeUps()) all += count - before[thread];
  return all;
}

class Evening {
 public:
  void Run() {
    Tell("megabytes of the program, stripped", ProgramMegabytes(), 40);
    play.Tap("Login", "Start");
    play.Until([] { return Play::IsOpen("Lobby"); });
    Tell("frames a second in the lobby", FramesPerSecond(), 30.5);
    Fight();
    play.Script("CS.Moxa.UI.UIManager.Instance.AcquireWindow('Pause')");
    Tell("frames a second in a pause", FramesPerSecond(), 30.5);
    Minimize();
  }

 private:
  // Five who strike at a hero who can't fall.
  void Fight() {
    play.Enter("Menu/Fight");
    play.Script("require('lib/fight').mode.hero.BuffMgr.AddBuff('2209', 9999, 1, 1, null, null, 0, null)");
    for (int i = 0; i < 4; ++i)
      BattleBase::Cur->CreateNpc(900001, "Monster", Fp(i), Fp::Point05)->StartAI("Mossling", false, true);
    constexpr int frames = 300;
    Play::Step(frames);
    const size_t before = allocations;
    Play::Step(frames);
    Tell("allocations in a frame of a fight", static_cast<double>(allocations - before) / frames, 100);
    Tell("megabytes of memory in a fight", ResidentMegabytes(), 250);
  }

  void Minimize() {
    SDL_Event event{};
    event.type = SDL_WINDOWEVENT;
    event.window.event = SDL_WINDOWEVENT_MINIMIZED;
    SDL_PushEvent(&event);
    FramesPerSecond(12);  // until the script engine's memory has come to rest, too
    const auto before = WakeUps();
    const double seconds = Seconds([&] { FramesPerSecond(); });
    Tell("wake-ups a second while minimised", WakeUpsSince(before) / seconds, 10);
  }

  // Once all has come to rest.
  double FramesPerSecond(double restless = 2) {
    const auto count = [&](double wanted) {
      const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(wanted);
      int frames = 0;
      for (; std::chrono::steady_clock::now() < end; ++frames) loop.Step();
      return frames;
    };
    count(restless);
    int frames = 0;
    const double seconds = Seconds([&] { frames = count(3); });
    return frames / seconds;
  }

  Window window{{.title = "Evening", .width = 320, .height = 180}};
  FrameLoop loop{&window};
  Play play{AudioOutput::Speakers};
};

}  // namespace
}  // namespace zarn

int main() {
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  zarn::Evening().Run();
}

// The client: zarn [--picture FILE] [--sound FILE] [CONTENT]. It finds its content beside itself. Without a display it
// plays by itself, and leaves its last picture in the file. What one would hear goes to a WAV file instead.
#include <SDL2/SDL_messagebox.h>
#include <SDL2/SDL_video.h>

#include <csignal>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <memory>
#include <string>

#include "app/client.h"
#include "app/root/game_global.h"
#include "app/root/root_hooks.h"
#include "engine/audio/sound_recording.h"
#include "engine/core/error.h"
#include "engine/core/main_loop.h"
#include "engine/gfx/frame_loop.h"
#include "engine/gfx/gles_device.h"
#include "engine/gfx/png.h"
#include "engine/gfx/window.h"
#include "engine/input/devices.h"
#include "framework/native/host_files.h"
#include "framework/native/host_info.h"

namespace zarn {
namespace {

// The signal handler does nothing but set this, as little else is allowed in one; RunFrames looks
// at it before each frame.
volatile std::sig_atomic_t isTerminated = 0;

// Other users of the machine can read the arguments.
std::string AskForCode() {
  std::cout << "Code: " << std::flush;
  std::string code;
  std::getline(std::cin, code);
  return code;
}

struct CommandLine {
  std::string picture, sound;
  // Resolved from the running executable, so the working directory doesn't matter. canonical
  // throws when it fails, even if a content folder is named among the arguments.
  std::string content = (std::filesystem::canonical("/proc/self/exe").parent_path() / "content").string();

  CommandLine(int count, char** texts) {
    for (int i = 1; i < count; ++i) {
      std::string text = texts[i];
      // Replaced before it is stored, so the process's own argument list keeps only the dash.
      if (text == "join=-") text = "join=" + AskForCode();
      // The values of --picture and --sound are skipped by ++i and don't get in here: "--picture
      // a.png data" records "--picture" and "data", and makes "data" the content.
      Moxa::Native::HostInfo::arguments.push_back(text);
      const bool isForMatches = text.find('=') != text.npos || text == "autotest";
      if (text == "--picture" && i + 1 < count) picture = texts[++i];
      else if (text == "--sound" && i + 1 < count) sound = texts[++i];
      else if (!isForMatches) content = text;
    }
  }
};

bool HasDisplay() { return std::getenv("DISPLAY") != nullptr || std::getenv("WAYLAND_DISPLAY") != nullptr; }

void TellPlayer(const std::string& failure) {
  if (HasDisplay()) SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Zarn", failure.c_str(), nullptr);
}

// The window may be null. After a signal one more step runs before the exit code is looked at
// again.
int RunFrames(Window* window) {
  FrameLoop loop(window);
  while (!MainLoop::ExitCode()) {
    if (isTerminated) MainLoop::Quit();
    loop.Step();
  }
  return *MainLoop::ExitCode();
}

// Locals are destroyed in reverse order, so the client is gone before the recording, and both
// before the window or the pictures.
int Run(const CommandLine& arguments) {
  Moxa::Native::HostFolders::SetDefaults(arguments.content);
  std::unique_ptr<Window> window;
  std::unique_ptr<Graphics> pictures;
  // Just one of the two is made, and the tests of window and pictures below rely on that.
  if (HasDisplay()) window = std::make_unique<Window>(Window::Options{.title = "Zarn"});
  else pictures = std::make_unique<Graphics>(std::make_shared<GlesDevice>());
  Plexin::DeviceLink devices;
  if (window) {
    window->DeviceEvent.Add({&devices, &Plexin::DeviceLink::Handle});
    rootHooks.keepScreenOn = &SDL_DisableScreenSaver;
  }
  Client::PlaysItself = !window;
  std::unique_ptr<SoundRecording> recording;
  if (!arguments.sound.empty()) recording = std::make_unique<SoundRecording>(arguments.sound);
  // The recording has to be there already, as it decides which output the client gets.
  const Client client(recording ? AudioOutput::Recorder : AudioOutput::Speakers);
  const int exitCode = RunFrames(window.get());
  if (!GameGlobal::Failure.empty()) TellPlayer(GameGlobal::Failure);
  // With a display pictures is null, and --picture writes nothing. The pixels are read after the
  // last frame, while the device still exists.
  if (pictures && !arguments.picture.empty()) {
    const Ref<RenderTexture> drawn = pictures->Picture();
    std::ofstream(arguments.picture, std::ios::binary) << EncodePng(pictures->GetDevice().ReadPixels(drawn), drawn->width());
  }
  return exitCode;
}

}  // namespace
}  // namespace zarn

int main(int count, char** texts) {
  // Line by line even into a pipe or a file, where stdout would otherwise hold back whole blocks.
  std::setvbuf(stdout, nullptr, _IOLBF, 0);
  std::signal(SIGPIPE, SIG_IGN);  // whoever read the output has had enough
  for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { zarn::isTerminated = 1; });
  try {
    // The arguments are parsed inside the try, so a failure there is reported like one while
    // running.
    return zarn::Run(zarn::CommandLine(count, texts));
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    zarn::TellPlayer(error.what());
    return 1;
  }
}

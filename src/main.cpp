// The client. Without arguments it finds its content beside itself.
#include <chrono>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <thread>

#include "app/client.h"
#include "engine/core/error.h"
#include "engine/core/main_loop.h"
#include "framework/native/host_files.h"

namespace {

volatile std::sig_atomic_t isTerminated = 0;

}  // namespace

int main(int count, char** arguments) {
  using namespace zarn;
  using Clock = std::chrono::steady_clock;
  constexpr std::chrono::duration<double> frameTime(1.0 / 60);

  std::setvbuf(stdout, nullptr, _IOLBF, 0);
  for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { isTerminated = 1; });

  const std::filesystem::path program = std::filesystem::canonical("/proc/self/exe");
  Moxa::Native::HostFolders::SetDefaults(count > 1 ? arguments[1] : (program.parent_path() / "content").string());
  try {
    const Client client;
    for (Clock::time_point last = Clock::now(); !MainLoop::ExitCode();) {
      const Clock::time_point now = Clock::now();
      if (isTerminated) MainLoop::Quit();
      MainLoop::Step(std::chrono::duration<double>(now - last).count());
      last = now;
      std::this_thread::sleep_until(now + std::chrono::duration_cast<Clock::duration>(frameTime));
    }
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
  return *MainLoop::ExitCode();
}

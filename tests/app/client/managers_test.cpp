/*
 * Starts the client once with all it needs and once without a manifest, and reads from log, errors
 * and exit code how that went.
 */
#include "app/client/play.h"

namespace zarn {
namespace {

TEST(Client, TellsWhatEachManagerCost) {
  Play play;
  play.Reach("SceneLogin");
  size_t place = play.log.find("Singletons Init Statistics");
  for (const char* name : {"NativeInterface", "AssetManager", "LogViewer", "SettingsManager", "RestManager", "JsManager",
                           "GameInputManager", "PatchManager", "All Singletons Init"}) {
    // Each search goes on from the last hit, so the order of the names counts too; once one is
    // missing, the rest fail with it.
    place = play.log.find(std::string("\n") + name + " cost:", place);
    EXPECT_NE(place, std::string::npos) << name;
  }
}

TEST(Client, EndsWithAMessageWhenAManagerFails) {
  using Moxa::Native::HostFolders;
  Play play;
  play.Stop();
  HostFolders::package = play.folder / "package";  // has no manifest
  const std::filesystem::path first = "AssetBundle/scene/sceneentry.ab";
  std::filesystem::create_directories((std::filesystem::path(HostFolders::package) / first).parent_path());
  std::filesystem::copy(std::filesystem::path(CONTENT) / first, std::filesystem::path(HostFolders::package) / first);
  play.Start();
  for (int i = 0; i < 600 && !MainLoop::ExitCode(); ++i) MainLoop::Step(1.0 / 60);
  EXPECT_EQ(MainLoop::ExitCode(), 1);
  // Taking the errors also empties them; `~Play` would otherwise fail the test.
  EXPECT_NE(play.TakeErrors().find("The game can't start: IoError: There is no manifest"), std::string::npos);
}

}  // namespace
}  // namespace zarn

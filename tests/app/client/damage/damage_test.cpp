/*
 * Damages one file at a time and starts the client again to see what it makes of it. Files of the
 * player and patches are damaged in the folder of Play, where the client must reach the lobby;
 * installed files are damaged in a copy, where it must end and name the file. The damages table
 * serves the tests that go through several kinds, and EndOfStart runs a start that is meant to
 * fail.
 */
#include <gmock/gmock.h>

#include <fstream>

#include "app/account/local_account.h"
#include "app/client/play.h"
#include "app/root/game_global.h"
#include "engine/assets/bundle_format.h"
#include "engine/input/package.h"
#include "framework/asset/asset_manager.h"
#include "net/patch/patch_manager.h"

// Damaged files cost the player nothing that is whole, and never end in silence.

namespace zarn {
namespace {

namespace fs = std::filesystem;
using Moxa::Native::HostFolders;
using testing::HasSubstr;

// The kinds of damage, each with the name that shows in a failed test. Cutting, flipping and
// emptying need a file that exists. The unreadable one can be opened, but reading from its
// beginning fails because nothing is mapped at address zero; unlike taking away permissions this
// works for root, too.
const struct Damage {
  const char* what;
  void (*apply)(const fs::path& file);
} damages[] = {
    {"cut", [](const fs::path& file) { fs::resize_file(file, fs::file_size(file) / 2); }},
    {"flipped",
     [](const fs::path& file) {
       // Opened for reading as well, since opening for writing alone would empty the file.
       std::fstream stream(file, std::ios::binary | std::ios::in | std::ios::out);
       const auto middle = static_cast<std::streamoff>(fs::file_size(file) / 2);
       stream.seekg(middle);
       // The mask isn't zero, so the byte surely changes: 0x61 becomes 0x74. The size stays as it
       // was.
       const char changed = static_cast<char>(stream.get() ^ 0x15);
       // Reading moved the position on by one, and a stream needs a seek between reading and
       // writing.
       stream.seekp(middle);
       stream.put(changed);
     }},
    {"emptied", [](const fs::path& file) { fs::resize_file(file, 0); }},
    {"unreadable", [](const fs::path& file) { fs::remove(file), fs::create_symlink("/proc/self/mem", file); }},
    {"missing", [](const fs::path& file) { fs::remove(file); }},
};

class Damaged : public testing::Test {
 protected:
  Damaged() { play.Reach("SceneLogin"); }
  ~Damaged() override {
    // Both are static and would reach the next test: the package may point into a folder of this
    // one.
    HostFolders::package = CONTENT;
    GameGlobal::Failure.clear();
  }

  void EnterLobby() {
    play.Tap("Login", "Start");
    play.Reach("SceneLobby");
  }
  // A new start, up to the point where the game can't go on; what the log then tells of errors.
  std::string EndOfStart() {
    // Stopping and taking the old errors first leaves only those of the new start to be returned.
    play.Stop();
    play.TakeErrors();
    GameGlobal::Failure.clear();
    play.Start();
    bool hasTapped = false;
    // At most 3600 steps of 1/60, a minute of game time. A start that neither fails nor ends runs
    // out here and is caught by the check of the exit code.
    for (int frame = 0; frame < 3600 && !MainLoop::ExitCode(); ++frame) {
      MainLoop::Step(1.0 / 60);
      if (!hasTapped && Play::TopWindow() == "Login") {
        hasTapped = true;
        play.Script("require('autoplay').tap('Login', 'Start')");
      }
      // Goes on into a fight, so that damage to files that are first needed there is met as well.
      if (Play::TopWindow() == "Lobby") play.Script("require('lib/flow').enter('SceneFight')");
    }
    EXPECT_EQ(MainLoop::ExitCode(), 1);
    return play.TakeErrors();
  }
  // One that may be damaged.
  fs::path CopyInstallation() {
    // The client reads its package from here on, and CONTENT itself stays whole. Whoever calls
    // this sets the package back before a start that should succeed.
    HostFolders::package = play.folder / "package";
    fs::create_directories(HostFolders::package);
    fs::copy(CONTENT, HostFolders::package, fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    return HostFolders::package;
  }

  Play play;
};

TEST_F(Damaged, FilesOfThePlayerComeBack) {
  EnterLobby();
  // Values that differ from a fresh start, so that a client that had lost its files could not pass
  // by chance.
  play.Script(
      "CS.SettingsManager.Instance.MiscSettings.Language = 'chs'; CS.SettingsManager.Instance.GameSettings.Save();"
      "require('lib/saves').choose(2).set('gold', 7)");
  // These two write what might otherwise not be on disk yet; the loop demands that each file
  // exists.
  Plexin::Package::Instance()->GetStore()->Save();
  Moxa::Asset::PatchManager::Instance()->SavePatchInfoMeta();
  const std::string account = LocalAccount::Id();
  const fs::path data = play.folder / "data";
  for (const std::string& name :
       {std::string("GameData"), account + "/PlayerData", account + "/Archive/2", account + "/Settings/GameSettings",
        account + "/Settings/GraphicSettings", account + "/Settings/PlexinSettings", std::string("PatchInfoMeta"),
        std::string("GameVersionInfo")}) {
    ASSERT_TRUE(fs::exists(data / name)) << name;
    for (const Damage& damage : damages) {
      SCOPED_TRACE(name + " is " + damage.what);
      // Damaged only while the client is stopped, as it could write the file anew when it ends.
      // The log is emptied before the start, so the name of the file found in it comes from this
      // start.
      play.Stop();
      damage.apply(data / name);
      play.log.clear();
      play.Start();
      EnterLobby();
      EXPECT_EQ(LocalAccount::Id(), account);
      EXPECT_EQ(play.Script<int>("require('lib/saves').active().get('gold')"), 7);
      // A plain file may be flipped into another one that can be read.
      const std::string what = damage.what;
      // Two files have no copy to come back from, and these and the settings are plain. A flipped
      // GameSettings may still be read with another value, so its language isn't checked; GameData
      // is checked after each kind of damage.
      const bool hasCopy = name != "GameVersionInfo" && name != "PatchInfoMeta",
                 isPlain = !hasCopy || name.ends_with("Settings");
      if (!isPlain || what != "flipped") {
        EXPECT_EQ(play.Script<std::string>("CS.SettingsManager.Instance.MiscSettings.Language"), "chs");
        // Without a copy a missing file looks like one that was never written, so no message is
        // expected.
        if (hasCopy || what != "missing") EXPECT_THAT(play.log, HasSubstr(name));
      }
      EXPECT_NE(play.Script<std::string>("CS.Localization.LocalizationManager.Instance.GetString('lobby.fight')"),
                "lobby.fight");
      play.TakeErrors();
    }
  }
}

// His next start finds the same folder.
TEST_F(Damaged, PlayersKeepTheirFolderWhenNothingCanBeSaved) {
  play.Stop();
  const fs::path data = play.folder / "data";
  fs::remove_all(data);
  for (const char* name : {"GameData_tmp", "GameData.copy_tmp"})
    fs::create_directories(data / name);  // where it is written first
  // The second start must find the folder that the first one made, although GameData could not be
  // written.
  for (int start = 0; start < 2; ++start) {
    play.Start();
    EnterLobby();
    play.Stop();
  }
  EXPECT_THAT(play.TakeErrors(), HasSubstr("GameData"));
  EXPECT_FALSE(fs::exists(data / "GameData"));
  const auto isPlayers = [](const fs::directory_entry& entry) {
    return std::isdigit(entry.path().filename().string().front()) != 0;
  };
  // The default iterator marks the end. Folders of players begin with a digit, and two of them
  // would mean that the second start made a new player.
  EXPECT_EQ(std::count_if(fs::directory_iterator(data), {}, isPlayers), 1);
  play.Start();
}

TEST_F(Damaged, LanguagesGiveWayToOneThatIsThere) {
  // Saved as a valid setting for a language that isn't there; the text falls back to English.
  play.Script("CS.SettingsManager.Instance.MiscSettings.Language = 'chz'; CS.SettingsManager.Instance.GameSettings.Save()");
  play.Stop();
  play.Start();
  EnterLobby();
  EXPECT_EQ(play.Script<std::string>("CS.Localization.LocalizationManager.Instance.GetString('lobby.fight')"), "Fight");
  EXPECT_THAT(play.TakeErrors(), HasSubstr("\"chz\" not found"));
}

// Without them there are no updates, but there is a game.
TEST_F(Damaged, FoldersAreDoneWithout) {
  for (const char* folder : {"cache", "data/Patch"}) {
    play.Stop();
    fs::remove_all(play.folder / folder);
    // A plain file under the name of the folder keeps the folder from being created.
    std::ofstream(play.folder / folder) << "in the way";
    play.Start();
    EnterLobby();
    EXPECT_THAT(play.TakeErrors(), HasSubstr(folder));
  }
}

// The game goes on as it was installed.
TEST_F(Damaged, PatchesDontCount) {
  const fs::path patches = play.folder / "data/Patch/AssetBundle", package = fs::path(CONTENT) / "AssetBundle";
  for (const char* name : {"manifest", "singleton/jsmanager.ab", "scene/scenelobby.ab", "ui/prefab/window/lobby/lobby.ab"}) {
    for (const Damage& damage : damages) {
      SCOPED_TRACE(std::string(name) + " is " + damage.what);
      play.Stop();
      // Each round begins without the patch and the lock of the last one, which would otherwise
      // decide this start as well.
      fs::remove_all(play.folder / "data/Patch");
      fs::remove(play.folder / "data/Patch.lock");
      fs::create_directories((patches / name).parent_path());
      fs::copy_file(package / name, patches / name);
      damage.apply(patches / name);
      play.Start();
      EnterLobby();
      // Without its file there is no patch, so there is nothing to report and no lock.
      if (damage.what == std::string("missing")) continue;
      // Some patches are read only after the lobby was entered, so the client may be back at the
      // login by then. Either window will do.
      play.Until([] { return Play::TopWindow() == "Lobby" || Play::TopWindow() == "Login"; });
      EXPECT_THAT(play.TakeErrors(), HasSubstr(name));
      EXPECT_TRUE(Moxa::Asset::AssetManagerBase::Instance()->PatchLocked());
      // Looks at the entry itself and doesn't follow a link, as the unreadable kind leaves one
      // here.
      EXPECT_TRUE(fs::exists(fs::symlink_status(patches / name))) << "nothing is written over";
    }
  }
}

TEST_F(Damaged, PatchedScriptsThatDontRunDontCount) {
  play.Stop();
  const fs::path script = play.folder / "data/Patch/AssetBundle/data/js/init.ab";
  fs::create_directories(script.parent_path());
  // The bundle itself is whole and can be read; only the script in it breaks off, so the failure
  // comes when it is run.
  std::ofstream(script, std::ios::binary) << BundleContent{"data/js/init", {{"Text", "init", "exports.init = ("}}}.Write();
  play.Start();
  EnterLobby();
  EXPECT_THAT(play.TakeErrors(), HasSubstr("does without them"));
  EXPECT_TRUE(Moxa::Asset::AssetManagerBase::Instance()->PatchLocked());
}

TEST_F(Damaged, InstallationsEndWithAMessage) {
  const fs::path package = CopyInstallation();
  for (const char* name :
       {"manifest", "scene/scenepatch.ab", "scene/scenelobby.ab", "singleton/jsmanager.ab",
        "ui/prefab/window/login/login.ab", "ui/art/backdrop.ab", "gameplay/map/scenes/stage01/101001.ab"}) {
    const fs::path file = package / "AssetBundle" / name;
    const fs::path whole = play.folder / "whole";
    ASSERT_TRUE(fs::exists(file)) << name;
    for (const Damage& damage : damages) {
      SCOPED_TRACE(std::string(name) + " is " + damage.what);
      // Keeps a whole copy outside the package, from which the file is restored after each kind of
      // damage.
      fs::copy_file(file, whole, fs::copy_options::overwrite_existing);
      damage.apply(file);
      EXPECT_THAT(EndOfStart(), HasSubstr(name));
      EXPECT_THAT(GameGlobal::Failure, testing::Not(""));
      // The damaged file may be a link, which must go rather than be written through. Besides, the
      // copy below fails if the file exists.
      fs::remove(file);
      fs::copy_file(whole, file);
    }
  }
  // The entry scene is needed while the client is being built, so here the constructor throws
  // instead of the game ending with an exit code. The running client is stopped first.
  play.Stop();
  fs::remove(package / "AssetBundle/scene/sceneentry.ab");
  try {
    const Client client(AudioOutput::Clock);
    FAIL();
  } catch (const IoError& error) {
    EXPECT_THAT(error.what(), HasSubstr("sceneentry.ab is damaged or missing"));
  }
  // The copy now lacks its entry scene, so the last start needs the whole package again.
  HostFolders::package = CONTENT;
  play.Start();
}

// A missing sound is none; half a sound tells that more is wrong.
TEST_F(Damaged, SoundsAndMoviesEndTheGameToo) {
  const fs::path files = CopyInstallation() / "AssetBundle";
  for (const char* name : {"Audio/ui.cues", "Audio/ui.waves", "Movie/MovieData.d", "Movie/intro.usm"}) {
    // Only cut, not the whole table, since a missing sound is allowed. Each file is fetched afresh
    // from CONTENT before the next is cut, so the error can only name this one.
    fs::resize_file(files / name, fs::file_size(files / name) / 2);
    EXPECT_THAT(EndOfStart(), HasSubstr(name));
    EXPECT_THAT(GameGlobal::Failure, HasSubstr(name));
    fs::remove(files / name);
    fs::copy_file(fs::path(CONTENT) / "AssetBundle" / name, files / name);
  }
  HostFolders::package = CONTENT;
  play.Stop();
  // Left over from the last start that failed; it is cleared before one that should succeed.
  GameGlobal::Failure.clear();
  play.Start();
}

}  // namespace
}  // namespace zarn

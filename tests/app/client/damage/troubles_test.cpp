/*
 * Runs the client against files that can't be written, read or understood, and checks what is left
 * of them and which message the player gets. The fixture keeps a table of files, each with a
 * setter that saves and a getter, so that one loop can put a number into all of them and look for
 * it later. A test brings about a trouble by a guard object or by rewriting files on disk, then
 * compares bytes, messages and values, often after a restart. The guards undo their trouble at the
 * end of their scope, before the checks that need working files.
 */
#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/file.h>
#include <sys/resource.h>

#include <csignal>

#include "app/account/account_cache.h"
#include "app/account/local_account.h"
#include "app/client/play.h"
#include "app/lockstep/host/known_rooms.h"
#include "app/render/pipeline/zarn_render_asset.h"
#include "framework/asset/keyed_file.h"
#include "framework/asset/record_file.h"
#include "framework/extension/util.h"
#include "host/settings/settings_manager.h"
#include "net/rest/rest_manager.h"
#include "orvane/orvservice/account/account.pb.h"

// Whatever stands in the way of the player's files, nothing whole is lost, and the player reads what to do.

namespace zarn {
namespace {

namespace fs = std::filesystem;
using Moxa::Asset::KeyedFile;
using Moxa::Asset::RecordFile;
using Moxa::Native::IO;

// While it lives, the system refuses something to this program.
class Limit {
 public:
  // Writing past RLIMIT_FSIZE raises SIGXFSZ, which would end the program; ignored, it leaves a
  // failed write that can be reported. The hard limit stays as it was, because an ordinary user
  // who lowered it couldn't raise it again in the destructor.
  Limit(__rlimit_resource kind, rlim_t value) : kind(kind) {
    std::signal(SIGXFSZ, SIG_IGN);
    getrlimit(kind, &before);
    const rlimit lower{value, before.rlim_max};
    setrlimit(kind, &lower);
  }
  ~Limit() { setrlimit(kind, &before); }

 private:
  const __rlimit_resource kind;
  rlimit before;
};

// Others may write where the program itself may not; to the administrator that takes another user's rights.
class NoRights {
 public:
  // Takes write permission from the folders alone, which refuses new, renamed and removed entries.
  // Reading and entering stay allowed, so the walk through the tree goes on.
  explicit NoRights(const fs::path& folder) {
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
      if (entry.is_directory()) fs::permissions(entry.path(), fs::perms(0555));
    }
    fs::permissions(folder, fs::perms(0555));
    // Mode bits don't stop root, so it steps down to another user, after the changes of
    // permissions that this user couldn't make. Just the effective id changes, which lets the
    // destructor return to root.
    if (geteuid() == 0) isAdministrator = seteuid(nobody) == 0;
    this->folder = folder;
  }
  ~NoRights() {
    // Root's rights come back first, as the permissions can't be restored without them. Going on
    // as the wrong user would spoil whatever runs next.
    if (isAdministrator && seteuid(0) != 0) abort();
    fs::permissions(folder, fs::perms::owner_all);
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
      if (entry.is_directory()) fs::permissions(entry.path(), fs::perms::owner_all);
    }
  }

 private:
  static constexpr uid_t nobody = 65534;
  bool isAdministrator = false;
  fs::path folder;
};

class Troubles : public testing::Test {
 protected:
  // A saved number and where it lies: name is the path below the data folder, and value gives back
  // what set was given. isPlain marks files that are kept without a key.
  struct File {
    std::string name;
    std::function<void(int)> set;  // and saves
    std::function<int()> value;
    bool isPlain = false;
  };

  Troubles() {
    EnterLobby();
    const std::string own = LocalAccount::Id() + "/";
    const auto data = [&](std::string name, const std::string& file) {
      // The captures copy file, because the parameter is gone when the functions are called. A
      // number that isn't stored reads as 0, which differs from the values that the tests set.
      return File{std::move(name),
                  [=, this](int value) { play.Script(file + ".set('number', " + std::to_string(value) + ")"); },
                  [=, this] { return play.Script<int>(file + ".get('number') ?? 0"); }};
    };
    files = {data("GameData", "require('lib/files').game()"),
             data(own + "PlayerData", "require('lib/files').player()"),
             data(own + "Archive/1", "require('lib/saves').active()"),
             {own + "Settings/GameSettings",
              [](int value) {
                SettingsManager::Instance()->CameraSettings->shakeLevel = value;
                SettingsManager::Instance()->GameSettings->Save();
              },
              [] { return SettingsManager::Instance()->CameraSettings->shakeLevel; }, true},
             {own + "Settings/GraphicSettings",
              [](int value) {
                ZarnRenderAsset::Current()->settings->Brightness = value;
                ZarnRenderAsset::Current()->Save();
              },
              [] { return ZarnRenderAsset::Current()->settings->Brightness; }, true},
             {own + "Settings/PlexinSettings",
              [](int value) {
                // Turns the number into a key: 1 becomes 'B', and the getter takes 'A' off again
                // to find 1. Name and id change together, so that both mean the same key.
                Plexin::Binding& binding = Keys()->bindings[0];
                binding.elementName = std::string(1, static_cast<char>('A' + value));
                binding.elementId = Plexin::Package::Instance()->keyboard()->FindElement(binding.elementName)->id;
                Plexin::Package::Instance()->GetStore()->Save();
              },
              [] { return Keys()->bindings[0].elementName[0] - 'A'; }, true}};
    // Gives the files something to hold, as tests read their bytes without asking whether they
    // exist.
    SetAll(1);
  }
  ~Troubles() override { play.TakeErrors(); }

  static Ref<Plexin::ControllerMap> Keys() {
    const auto package = Plexin::Package::Instance();
    return package->players()[0]->GetMap(package->keyboard(), 0, 0);
  }
  void EnterLobby() {
    play.Tap("Login", "Start");
    play.Reach("SceneLobby");
  }
  void Restart() {
    play.Stop();
    play.Start();
    EnterLobby();
  }
  fs::path PathOf(const File& file) const { return play.folder / "data" / file.name; }
  // Asks for the salt at each call instead of keeping it, since it may be another one after a
  // start with files from elsewhere.
  uint32_t KeyOf(const File& file) const { return file.isPlain ? 0 : Moxa::Util::Salt(); }
  // Reads from disk and not through the running client. A file that can't be read counts as an
  // empty object, so a lookup in it finds nothing.
  Json Stored(const File& file) const {
    return Json::Parse(KeyedFile::ReadString(PathOf(file), KeyOf(file)).value_or("{}"));
  }
  void SetAll(int value) const {
    for (const File& file : files) file.set(value);
  }
  void ExpectAll(int value) const {
    for (const File& file : files) EXPECT_EQ(file.value(), value) << file.name;
  }
  // Another program puts something into each file.
  void WriteElsewhere() const {
    // The setters above know nothing of "others", so ExpectOthers can tell by it whether a save
    // kept what was written behind the client's back.
    for (const File& file : files) RecordFile::Write(PathOf(file), R"({"others": 5})", KeyOf(file), "{}", 1);
  }
  void ExpectOthers() const {
    for (const File& file : files) EXPECT_EQ(Stored(file)["others"].ToInt(0), 5) << file.name;
  }
  std::string Text(const std::string& window, const std::string& path) {
    return play.Script<std::string>("CS.Moxa.UI.UIManager.Instance.FindWindow('" + window + "').transform.Find('" + path +
                                    "').GetComponent(CS.Label).text");
  }
  // The line that the player reads, and answers with yes.
  void ExpectLine(const std::string& key) {
    play.Until([] { return Play::IsOpen("Message"); });
    const std::string told = Text("Message", "Panel/Text"), errors = play.TakeErrors();
    // Trouble with files must not show up as a script error. The other messages are exempt, as a
    // test may throw an error on purpose to get them.
    if (key.starts_with("files.")) EXPECT_THAT(errors, testing::Not(testing::HasSubstr("Js: ")));
    EXPECT_EQ(told.substr(0, told.find('\n')),
              play.Script<std::string>("require('lib/window').translate('" + key + "').split('\\n')[0]"));
    play.Tap("Message", "Panel/Yes");
    // Waits until the window is gone, so that the next call can't take this message for its own.
    play.Until([] { return !Play::IsOpen("Message"); });
  }

  Play play;
  std::vector<File> files;
};

TEST_F(Troubles, NeverCostWhatIsWhole) {
  // Each case tries to go from 1 to 2. With kept at 1 the bytes on disk must be the same as
  // before, and with 2 they must have changed.
  const struct {
    const char* what;
    std::function<void()> happen;  // while everything is set from 1 to 2
    const char* line;
    int kept;  // meanwhile
  } cases[] = {
      {"two writers", [&] { WriteElsewhere(), SetAll(2); }, nullptr, 2},
      {"a full disk",
       [&] {
         const Limit limit(RLIMIT_FSIZE, 0);
         SetAll(2);
         play.Tap("Message", "Panel/Yes");  // it is still full, and asks again
       },
       "files.full", 1},
      {"a folder without rights",
       [&] {
         const NoRights none(play.folder / "data");
         SetAll(2);
       },
       "files.locked", 1},
      {"files that can't be read once",
       [&] {
         // Descriptors are numbered from 0, so a limit of 3 leaves room for the three standard
         // streams, and further files can't be opened.
         const Limit limit(RLIMIT_NOFILE, 3);
         SetAll(2);
       },
       "files.unreadable", 1},
  };
  WriteElsewhere();
  for (const auto& [what, happen, line, kept] : cases) {
    SCOPED_TRACE(what);
    SetAll(1);
    std::vector<std::string> before;
    for (const File& file : files) before.push_back(*IO::ReadAllBytes(PathOf(file)));
    happen();
    for (size_t i = 0; i < files.size(); ++i) {
      EXPECT_EQ(*IO::ReadAllBytes(PathOf(files[i])) == before[i], kept == 1) << files[i].name;
    }
    if (line != nullptr) ExpectLine(line);
    // The trouble is over by now. The same save has to succeed, and still carry along what the
    // other program wrote.
    SetAll(2);
    ExpectOthers();
    Restart();
    ExpectAll(2);
    ExpectOthers();
  }
}

// The ways back to the account and into rooms lie in files that only their owner can read.
TEST_F(Troubles, LeaveTheWayBackIn) {
  using GamePlay::Account::AccountCache;
  using Reply = ::orvane::orvservice::account::ApiAuthSMSResponse;
  Moxa::Network::Rest::RestManager::Instance()->GetService("account")->Url = "https://127.0.0.1:1/";
  // Puts one number into both stores, as the account's token and as the port of the rooms, so that
  // expect can check them together.
  const auto set = [](int value) {
    Reply reply;
    reply.set_token(std::to_string(value));
    AccountCache::SignIn(reply);
    KnownRooms rooms;
    rooms.Load();
    rooms.port = value;
    rooms.Save();
  };
  const auto expect = [](int value) {
    // Forgets the token in memory, so that it can come back from the stored account alone.
    AccountCache::Identity()->AccessToken.clear();
    EXPECT_TRUE(AccountCache::Restore<Reply>());
    EXPECT_EQ(AccountCache::Identity()->AccessToken, std::to_string(value));
    KnownRooms rooms;
    rooms.Load();
    EXPECT_EQ(rooms.port, value);
  };
  set(1);
  const std::string guest = AccountCache::GuestId();
  {
    const Limit limit(RLIMIT_FSIZE, 0);
    set(2);
  }
  ExpectLine("files.full");
  expect(1);
  {
    const NoRights none(play.folder / "data");
    set(2);
  }
  ExpectLine("files.locked");
  expect(1);
  {
    const Limit limit(RLIMIT_NOFILE, 3);
    EXPECT_THROW(AccountCache::GuestId(), IoError) << "another one would be another player";
  }
  EXPECT_EQ(AccountCache::GuestId(), guest);
  set(3);
  expect(3);
}

TEST_F(Troubles, OfTwoWindowsCostNoWayIntoRooms) {
  KnownRooms one, other;
  one.Load(), other.Load();
  one.Remember({"first", "1", "0"}), one.Save();
  // The other window loaded before the first one saved. It loads again before it adds its room, or
  // its save would write the older list. The tokens "1" and "2" then join to "12".
  other.Load(), other.Remember({"second", "2", "1"}), other.Save();
  one.Load();
  EXPECT_EQ(one.SeatAt("first").token + one.SeatAt("second").token, "12");
}

// A new system, or a copied folder.
TEST_F(Troubles, OfAnotherMachineAreNone) {
  play.Stop();
  const uint32_t key = Moxa::Util::Salt(), other = key + 12345;
  for (const File& file : files) {
    if (file.isPlain) continue;
    const std::string text = *KeyedFile::ReadString(PathOf(file), key);
    fs::remove(RecordFile::CopyOf(PathOf(file)));
    // Written under another name and moved into place together with its copy, so that nothing
    // under the old key remains beside it.
    RecordFile::Write(PathOf(file).string() + "2", text, other);
    fs::rename(PathOf(file).string() + "2", PathOf(file));
    fs::rename(RecordFile::CopyOf(PathOf(file).string() + "2"), RecordFile::CopyOf(PathOf(file)));
  }
  play.Start();
  EnterLobby();
  EXPECT_EQ(Moxa::Util::Salt(), other);
  ExpectAll(1);
  SetAll(2);
  Restart();
  ExpectAll(2);

  // A single file among others can't be read, and stays as it is.
  const File& save = files[2];
  play.Stop();
  fs::remove(PathOf(save));
  fs::remove(RecordFile::CopyOf(PathOf(save)));
  // Uses the old key on purpose, while the client has gone over to the other one. Both the file
  // and its copy were removed first, so no readable version is left to fall back on.
  RecordFile::Write(PathOf(save), R"({"number": 7})", key);
  const std::string bytes = *IO::ReadAllBytes(PathOf(save));
  play.Start();
  EnterLobby();
  ExpectLine("files.foreign");
  save.set(3);
  EXPECT_EQ(*IO::ReadAllBytes(PathOf(save)), bytes);
}

TEST_F(Troubles, OfAnotherVersionKeepWhatItKnows) {
  WriteElsewhere();
  play.Stop();
  std::vector<std::string> before;
  for (const File& file : files) {
    Json data = Stored(file);
    if (!data["version"].IsNull()) data.Set("version", 99);
    if (Json camera = data["cameraSettings"]; !camera.IsNull()) {
      camera.Set("version", 99);
      data.Set("cameraSettings", camera);
    }
    KeyedFile::WriteString(PathOf(file), data.Write(2), KeyOf(file));
    before.push_back(data.Write(2));
  }
  play.Start();
  EnterLobby();
  ExpectLine("files.version");
  SetAll(2);
  ExpectOthers();
  for (size_t i = 0; i < files.size(); ++i) {
    // Two of the files are replaced, and their former text must lie beside them as ".old". For the
    // others that file must be missing or empty.
    const bool isReplaced = files[i].name.ends_with("/GameSettings") || files[i].name.ends_with("/PlexinSettings");
    EXPECT_EQ(IO::ReadAllBytes(PathOf(files[i]).string() + ".old").value_or(""), isReplaced ? before[i] : "");
  }
  Restart();
  ExpectAll(2);
}

TEST_F(Troubles, OfScenesLeadBackToTheLobby) {
  // Names set without a declaration outlive a script, so the second cause can put back the start
  // that the first one replaced.
  const char* const causes[] = {
      "fight = require('lib/fight'); start = fight.start; fight.start = () => { throw new Error('no ground'); }",
      "fight.start = start; mode = require('GamePlay/Battle/FightMode').default.prototype; enterStage = mode.enterStage;"
      "mode.enterStage = () => { throw new Error('no stage'); }",
  };
  for (const char* cause : causes) {
    SCOPED_TRACE(cause);
    play.Script(cause);
    play.Tap("Lobby", "Menu/Fight");
    play.Reach("SceneFight");
    play.Reach("SceneLobby");
    ExpectLine("scene.failed");
  }
  play.Script("mode.enterStage = enterStage");
  play.Enter("Menu/Fight");
}

TEST_F(Troubles, OfTwoWindowsAreToldBeforeTheyBegin) {
  const auto hint = [&] {
    play.Until([] { return Play::TopWindow() == "Login"; });
    return Text("Login", "Hint");
  };
  // The added slash makes the path a different string that still leads to the same folder.
  Moxa::Native::HostFolders::writable += "/";  // seen anew
  play.Stop();
  const int other = open((play.folder / "data/InUse").c_str(), O_RDWR | O_CREAT, 0600);
  // Locks of flock belong to the opened file and not to the process, so this one stands for
  // another program although the test holds it. Being shared, it gets in the way of exclusive
  // locks.
  ASSERT_EQ(flock(other, LOCK_SH), 0);
  play.Start();
  EXPECT_EQ(hint(), play.Script<std::string>("require('lib/window').translate('login.twice')"));
  close(other);
}

}  // namespace
}  // namespace zarn

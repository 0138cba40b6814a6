/*
 * Damages, ages and locks record files and checks what RecordFile still gives back. Write keeps a
 * file and a copy of it, Read chooses between the two and repairs the file, and what can't be used
 * is set aside under a name with ".damaged" in it. KeyedFile goes to the file alone, so the tests
 * use it to see whether the file itself was repaired. Each test works in the folder of its process
 * and collects log messages in one string, which TakeLog empties.
 */
#include "framework/asset/record_file.h"

#include <gmock/gmock.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/bench.h"
#include "engine/core/log.h"
#include "framework/asset/keyed_file.h"
#include "framework/native/host_files.h"
#include "framework/native/host_info.h"

namespace zarn::Moxa::Asset {
namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;

class RecordFiles : public testing::Test {
 protected:
  RecordFiles() {
    Native::HostFolders::writable = folder;
    fs::create_directories(folder);
    logBefore = SetLogSink([this](LogLevel, std::string_view, std::string_view message) { said += message; });
  }
  ~RecordFiles() override {
    RecordFile::Close();
    // The sink refers to this fixture, so it has to be gone before the fixture is.
    SetLogSink(std::move(logBefore));
    fs::remove_all(folder);
  }

  static std::string Content(const fs::path& path) {
    std::ifstream in(path, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
  }
  static void Put(const fs::path& path, const std::string& bytes) { std::ofstream(path, std::ios::binary) << bytes; }
  int CountAside() const {
    int count = 0;
    for (const auto& entry : fs::directory_iterator(folder))
      count += entry.path().string().find(".damaged") != std::string::npos;
    return count;
  }

  // Leaves the string empty, so the next check sees just what was said since.
  std::string TakeLog() { return std::exchange(said, {}); }

  Bench bench;
  LogSink logBefore;
  std::string said;
  const fs::path folder = fs::temp_directory_path() / ("records_" + std::to_string(getpid()));
  const std::string path = folder / "save";
};

const std::string first = R"({"gold": 12345678})", second = R"({"gold": 23456789})";

TEST_F(RecordFiles, OutliveDamage) {
  const struct {
    const char* what;
    std::function<void(const std::string& path)> damage;
    // False where no file is left that could be set aside.
    bool isSetAside = true;
  } cases[] = {
      {"cut", [](auto& path) { fs::resize_file(path, fs::file_size(path) / 2); }},
      {"emptied", [](auto& path) { fs::resize_file(path, 0); }},
      {"a flipped digit",
       [](auto& path) {
         // One bit changes and the length stays, so the damage shows in the content alone.
         std::string bytes = Content(path);
         bytes[bytes.size() - 3] ^= 1;
         Put(path, bytes);
       }},
      {"unreadable", [](auto& path) { fs::remove(path), fs::create_symlink(path, path); }},
      {"blown up", [](auto& path) { fs::resize_file(path, uintmax_t{3} << 30); }},
      {"a folder", [](auto& path) { fs::remove(path), fs::create_directories(path + "/below"); }},
      {"missing", [](auto& path) { fs::remove(path); }, false},
  };
  for (const auto& [what, damage, isSetAside] : cases) {
    SCOPED_TRACE(what);
    // Clears what the case before set aside, so that CountAside begins at zero.
    fs::remove_all(folder);
    fs::create_directories(folder);
    EXPECT_TRUE(RecordFile::Write(path, first, 7));
    // After the damage the second text is expected, not the first: the copy holds the newest
    // state, not the one before it.
    EXPECT_TRUE(RecordFile::Write(path, second, 7));
    damage(path);
    EXPECT_EQ(RecordFile::Read(path, 7), second);
    EXPECT_THAT(TakeLog(), HasSubstr("its copy takes its place"));
    EXPECT_EQ(CountAside(), isSetAside);
    // Read has put the good content back into the file, so the next Read finds nothing to report.
    EXPECT_EQ(KeyedFile::ReadString(path, 7), second);
    EXPECT_EQ(RecordFile::Read(path, 7), second);
    EXPECT_EQ(TakeLog(), "") << "it is said once";

    // Now the same damage hits the copy. The file is good, so Read answers from it and says
    // nothing.
    damage(RecordFile::CopyOf(path));
    EXPECT_EQ(RecordFile::Read(path, 7), second);
    EXPECT_EQ(TakeLog(), "");
  }
}

// The program was killed after the first of the two files: nothing is damaged.
TEST_F(RecordFiles, OutliveTheirProgram) {
  EXPECT_TRUE(RecordFile::Write(path, first, 7));
  const std::string old = Content(path);
  EXPECT_TRUE(RecordFile::Write(path, second, 7));
  Put(path, old);
  // Makes the old content 10 ms older than the copy. Both can be read, so the newer one counts:
  // the copy is taken, the file is brought up to date, and neither a message nor a file set aside
  // results.
  fs::last_write_time(path, fs::last_write_time(RecordFile::CopyOf(path)) - std::chrono::milliseconds(10));
  EXPECT_EQ(RecordFile::Read(path, 7), second);
  EXPECT_EQ(KeyedFile::ReadString(path, 7), second);
  EXPECT_EQ(CountAside(), 0);
  EXPECT_EQ(TakeLog(), "");
}

TEST_F(RecordFiles, AreNeverWrittenOverWhenNothingCanBeRead) {
  // No copy exists here, so there is nothing to fall back on. The second round must find another
  // name, or it would replace what the first one set aside.
  for (int time = 1; time <= 2; ++time) {
    Put(path, "{oops" + std::to_string(time));
    EXPECT_FALSE(RecordFile::Read(path, 0));
    EXPECT_THAT(TakeLog(), HasSubstr("it begins anew"));
    EXPECT_EQ(CountAside(), time);
  }
  EXPECT_EQ(Content(path + ".damaged"), "{oops1");
  // The round before moved the file away, so this Read meets a missing file.
  EXPECT_FALSE(RecordFile::Read(path, 0));
  EXPECT_EQ(TakeLog(), "") << "a file that never was is no news";
}

// Whoever writes one by hand, or in another way, means it.
TEST_F(RecordFiles, TakeWhatOthersWrote) {
  RecordFile::Write(path, first, 7);
  // Goes past RecordFile, so the copy still holds the first text. The text is also plain, not
  // encoded with the key, and Read takes it all the same.
  Put(path, second);
  EXPECT_EQ(RecordFile::Read(path, 7), second);
  RecordFile::Write(path, first, 7);
  KeyedFile::WriteString(path, second, 7);
  EXPECT_EQ(RecordFile::Read(path, 7), second);
  EXPECT_EQ(TakeLog(), "");
}

// Four processes each raise a counter of their own from 1 to 20 in the same file. Had one written
// over the file with what it read before another's change, a counter would end below 20 or "gold"
// would be lost.
TEST_F(RecordFiles, TakeChangesOfSeveralPrograms) {
  constexpr int programs = 4, changes = 20;
  RecordFile::Write(path, first, 7);
  for (int program = 0; program < programs; ++program) {
    if (fork() != 0) continue;
    const std::string name(1, static_cast<char>('a' + program));
    for (int i = 1; i <= changes; ++i) RecordFile::Write(path, Json::Object({{name, i}}).Write(), 7, "{}", 1);
    // Leaves without running destructors; the fixture's would remove the folder the other
    // processes still use.
    _exit(0);
  }
  // Gives -1 once no child is left.
  while (wait(nullptr) > 0) {
  }
  const Json now = Json::Parse(*RecordFile::Read(path, 7));
  EXPECT_EQ(now["gold"].ToInt(), 12345678);
  for (const char* name : {"a", "b", "c", "d"}) EXPECT_EQ(now[name].ToInt(0), changes) << name;
}

// Write merges the text into what the file holds by comparing it with what its caller knew. A key
// in the file that the caller did not know stays; one it knew and left out is removed. The number
// of levels says how deep this goes: changing b to {"x":2} loses y with one level and keeps it
// with two. With no levels the text replaces the file.
TEST_F(RecordFiles, KeepWhatWasSavedWithoutKnowingThem) {
  const struct {
    const char *known, *text;
    int levels;
    const char* kept;
  } cases[] = {{"{}", R"({"c":2})", 1, R"({"a":1,"b":{"x":1,"y":1},"c":2})"},
               {R"({"a":1})", "{}", 1, R"({"b":{"x":1,"y":1}})"},
               {"{}", R"({"b":{"x":2}})", 1, R"({"a":1,"b":{"x":2}})"},
               {"{}", R"({"b":{"x":2}})", 2, R"({"a":1,"b":{"x":2,"y":1}})"},
               {"", R"({"c":2})", 0, R"({"c":2})"},
               {"", R"({"a":2,"c":2})", 1, R"({"a":1,"c":2,"b":{"x":1,"y":1}})"}};
  for (const auto& [known, text, levels, kept] : cases) {
    fs::remove_all(folder);
    // The folder was just removed, so Write has to make it.
    RecordFile::Write(path, R"({"a":1,"b":{"x":1,"y":1}})", 7);
    EXPECT_EQ(RecordFile::Write(path, text, 7, known, levels), kept) << known << " " << text;
  }
}

TEST_F(RecordFiles, ThatCantBeReadJustNowAreLeftAlone) {
  RecordFile::Write(path, first, 7);
  const std::string bytes = Content(path);
  rlimit before;
  getrlimit(RLIMIT_NOFILE, &before);
  // Lowers just the soft limit. The hard one stays as it was, so the process may raise the soft
  // one again.
  const rlimit none{0, before.rlim_max};
  // From here no file can be opened although the file is intact. Setting it aside now would throw
  // away a good save.
  setrlimit(RLIMIT_NOFILE, &none);
  EXPECT_FALSE(RecordFile::Read(path, 7));
  EXPECT_FALSE(RecordFile::Write(path, second, 7, first, 1));
  // Has to come before the checks, which open the folder and the file themselves.
  setrlimit(RLIMIT_NOFILE, &before);
  EXPECT_EQ(CountAside(), 0);
  EXPECT_EQ(Content(path), bytes);
  EXPECT_EQ(RecordFile::TakeTroubles().at(0).what, "unreadable");
  // The write that failed above was remembered and is made up for here, so Read now gives the
  // second text. It is then done with: after a newer Write, another TryAgain must not bring it
  // back.
  RecordFile::TryAgain();
  EXPECT_EQ(RecordFile::Read(path, 7), second);
  RecordFile::Write(path, first, 7);
  RecordFile::TryAgain();
  EXPECT_EQ(RecordFile::Read(path, 7), first) << "what was saved since stays";
}

// The key isn't passed to ReadDevice: it has to find it from the saved GameData, and from its copy
// once the file is damaged.
TEST_F(RecordFiles, OfAnotherMachineTellTheirKey) {
  using Native::HostFolders, Native::HostInfo;
  const std::string writable = std::exchange(HostFolders::writable, folder), device = HostInfo::deviceId;
  const std::string file = folder / "GameData";
  for (const uint32_t key : {0x12345678u, 0xFF00FF00u, 1u}) {
    RecordFile::Write(file, R"({"Volume":5,"LocalAccountID":"123456789"})", key);
    HostInfo::ReadDevice();
    EXPECT_EQ(RecordFile::playersKey, key);
    Put(file, "damaged");
    HostInfo::ReadDevice();
    EXPECT_EQ(RecordFile::playersKey, key) << "its copy tells it, too";
    // Also removes the copy, which would still tell the key of this round.
    fs::remove_all(folder);
  }
  HostFolders::writable = writable;
  HostInfo::deviceId = device;
}

// Saves can be read with it only.
TEST_F(RecordFiles, HoldTheIdOfADeviceWithoutOne) {
  using Native::HostInfo;
  const std::string device = HostInfo::deviceId;
  // Nothing can be read from this path, so an id is made up and kept in the file DeviceId.
  HostInfo::ReadDevice("/nowhere");
  const std::string id = HostInfo::deviceId;
  const fs::path file = folder / "DeviceId";
  // Both sizes are worked out before the first cut. Cut in half or emptied, the file must lead to
  // the same id, not to a new one.
  for (const uintmax_t size : {fs::file_size(file) / 2, uintmax_t{0}}) {
    fs::resize_file(file, size);
    HostInfo::ReadDevice("/nowhere");
    EXPECT_EQ(HostInfo::deviceId, id);
  }
  HostInfo::deviceId = device;
}

}  // namespace
}  // namespace zarn::Moxa::Asset

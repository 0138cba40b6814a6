/*
 * Checks how a client asks for updates, downloads, verifies and installs them, with a peer that
 * serves whatever a test has uploaded. For each test the fixture builds a folder with a small
 * package and starts the asset and patch managers on it. Offer uploads an archive and adds it to
 * the list `normal`, Publish uploads this list with the servers as the service's reply, and Update
 * drives the manager through it; they are needed in this order. What the manager tells the scripts
 * is gathered in `events`, and the tests judge by that text, by the errors and by the files on
 * disk. SignedPatches puts a key into the constants, and from then on archives need a signature.
 */
#include <gmock/gmock.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zip.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <memory>

#include "engine/assets/bundle_format.h"
#include "engine/core/lz4.h"
#include "framework/asset/asset_manager.h"
#include "framework/asset/keyed_file.h"
#include "framework/format_constants.h"
#include "framework/native/host_files.h"
#include "framework/native/host_info.h"
#include "framework/native/native_interface.h"
#include "framework/patch/checksums.h"
#include "host/script/js_manager.h"
#include "net/patch/archive.h"
#include "net/patch/patch_manager.h"
#include "net/rest/rest_bench.h"

namespace zarn::Moxa::Asset {
namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;
using testing::Not;

// The type in `mode` decides what the entry is: a file, a folder or a symbolic link, whose target
// is then the text.
struct ZipEntry {
  std::string name, text;
  uint32_t mode = S_IFREG | 0644;
};

// An update service and its content servers at the peer, and the managers of a client.
class Patches : public Network::RestTest {
 protected:
  // The process id keeps test programs that run at the same time out of each other's files.
  const std::string folder = fs::temp_directory_path() / ("patch_test_" + std::to_string(getpid()));
  const std::string root = folder + "/data/Patch/", constants = "data/configjson/gameconstconfig";
  std::string events;
  Ptr<AssetManager> assets = GameObject::Create("Assets")->AddComponent<AssetManager>();
  Ptr<PatchManager> manager;
  // Grows with each Offer, and is published as a whole until a test empties or replaces it.
  Json normal = Json::List();
  // The test's name is part of the path, so a reply that one test has uploaded isn't taken for the
  // answer in another.
  const std::string service = "service/" + std::string(testing::UnitTest::GetInstance()->current_test_info()->name());

  Patches() {
    // These folders are static and hold for the whole process, so they are set before the first
    // component that reads them starts.
    Native::HostFolders::writable = folder + "/data";
    Native::HostFolders::temporaryCache = folder + "/cache";
    Native::HostFolders::package = folder + "/package";
    Native::HostFolders::persistent = folder + "/shared";
    Native::HostInfo::appVersion = "1.2.7";
    AssetManifest manifest;
    manifest.Add(constants, {});
    // InitAsync reads the manifest and the constants from the package, so both must be on disk
    // before it is called.
    const std::string bundles = folder + "/package/AssetBundle/";
    WriteFile(bundles + "manifest", CompressLz4(manifest.ToString()));
    WriteConstants(bundles, R"({"GameId": 7, "ChannelId": "c&1"})");
    Wait(assets->InitAsync());
    GameObject::Create("Scripts")->AddComponent<JsManager>()->OnCsEvent.Add([this](std::string name, std::string payload) {
      // Cuts off the first six characters of the name, which must have that many. A payload of 12
      // after a name ending in "Info" is noted as "Info=12 ", and without a payload just the name
      // and a space. Progress is left out, so no test has to foresee how often it is told.
      if (!name.ends_with("Progress")) events += name.substr(6) + (payload.empty() ? " " : "=" + payload + " ");
    });
    GameObject::Create("System")->AddComponent<Native::NativeInterface>();
    StartManager();
  }
  ~Patches() override {
    // The asset manager lets go before its files are removed.
    assets->Uninit();
    fs::remove_all(folder);
  }
  void StartManager() {
    // A second call stands for a new start of the program: the new manager has to learn from the
    // disk what is installed, while `assets` stays the same.
    manager = GameObject::Create("Patches")->AddComponent<PatchManager>();
    manager->Init();
    manager->host = peer.Url("/files/" + service + "//");
  }

  static void WriteFile(const std::string& path, const std::string& text) {
    fs::create_directories(fs::path(path).parent_path());
    std::ofstream(path, std::ios::binary) << text;
  }
  // A file that can't be read gives "-", which tells a missing file from an empty one.
  static std::string ReadFile(const std::string& path) { return Native::IO::ReadAllBytes(path).value_or("-"); }

  void WriteConstants(const std::string& bundles, std::string_view text) {
    WriteFile(bundles + constants + ".ab", BundleContent{constants, {{"Text", "gameconstconfig", text}}}.Write());
  }

  void Upload(const std::string& path, std::string_view content) {
    // The path ends in a query, so what the client may add to the address falls into the query and
    // the file keeps its name.
    rest->GetService("upload")->Url = peer.Url("/files/" + path + "?x=");
    // Sent uncompressed, so that the peer stores exactly these bytes; lengths and checksums are
    // compared with them later.
    Wait(rest->ResourceAt("upload", "")->SetAllowCompress(false)->PerformAsync("PUT", Network::ToBytes(content)));
  }
  std::string MakeZip(const std::vector<ZipEntry>& entries) {
    const std::string path = folder + "/made.zip";
    // zip_open would otherwise go on with the archive of the call before, and its entries would be
    // in this one too.
    fs::remove(path);
    zip_t* archive = zip_open(path.c_str(), ZIP_CREATE, nullptr);
    for (const ZipEntry& entry : entries) {
      // The source doesn't copy the text, and libzip reads it when the archive is closed, so
      // `entries` must stay unchanged until then.
      const auto index =
          zip_file_add(archive, entry.name.c_str(), zip_source_buffer(archive, entry.text.data(), entry.text.size(), 0), 0);
      // The Unix mode belongs in the upper 16 bits of the attributes. Without it folders and links
      // would be unpacked as plain files.
      zip_file_set_external_attributes(archive, static_cast<zip_uint64_t>(index), 0, ZIP_OPSYS_UNIX, entry.mode << 16);
    }
    EXPECT_EQ(zip_close(archive), 0);
    return path;
  }
  // Offers an archive; with a wrong checksum when `isDamaged`.
  std::string Offer(const std::string& name, int version, const std::vector<ZipEntry>& entries, bool isDamaged = false) {
    // The archive stays at the same path until the next one is made, and OfferSigned relies on
    // that to sign it.
    const std::string path = MakeZip(entries);
    const std::string bytes = ReadFile(path);
    Upload("good/" + name, bytes);
    normal.Add(Json::Object({{"url", "/" + name},
                             {"length", bytes.size()},
                             {"version", version},
                             {"checksum", static_cast<int32_t>(Crc32OfFile(path)) + (isDamaged ? 1 : 0)}}));
    return bytes;
  }
  // The first offer, of which the service says something wrong.
  Json WithLength(int length) const {
    // Works on a copy, so `normal` keeps the true length. Something must have been offered before.
    Json entry = normal[0];
    entry.Set("length", length);
    return Json::List({entry});
  }
  // Servers by weight, the first one first.
  void Publish(const std::vector<std::string>& servers) {
    Json list = Json::List();
    // The weights are 10, 90, 170 and so on, so the server named last weighs most.
    int weight = 10;
    for (const std::string& server : servers) {
      list.Add(Json::Object({{"cdn", peer.Url(server)}, {"weight", weight}})), weight += 80;
    }
    const Json patch = Json::Object({{"normal", normal}, {"cdn", Json::Object({{"cdnWeight", list}})}});
    Reply("patch", "patch", patch);
  }
  void Reply(const std::string& path, std::string_view member, const Json& content) {
    // The reply has the form {"message":{"data":{"patch":...}}}. With another member name it is
    // well-formed but offers nothing.
    const Json data = Json::Object({{member, content}});
    Upload(service + "/" + path + "/", Json::Object({{"message", Json::Object({{"data", data}})}}).Write());
  }
  std::string TakeEvents() { return std::exchange(events, {}); }
  std::string WaitFor(std::string_view end) {
    // The text may stand anywhere in what has come so far, and everything up to then is taken,
    // also the events before it.
    EXPECT_TRUE(StepUntil([&] { return events.find(end) != std::string::npos; })) << events;
    return TakeEvents();
  }
  std::string Update() {
    manager->FetchPatchInfo();
    StepUntil([&] { return !events.empty(); });
    // Anything but an offer ends the matter here: there is no update, or the reply was refused.
    if (events.find("Info=") == std::string::npos) return TakeEvents();
    manager->StartDownload();
    // Unpacking is asked for right after the download, without waiting for it, so the manager has
    // to bring the two into order itself.
    manager->StartUnzip();
    // The result isn't checked, since a test may expect a failure. When the time is over, the
    // events so far are returned for it to judge.
    StepUntil([&] { return events.find("Unzip=") != std::string::npos && events.find("Downloaded") != std::string::npos; });
    return TakeEvents();
  }
};

TEST_F(Patches, AreInstalledOnce) {
  WriteFile(root + "AssetBundle/a.ab", "old");
  const std::string first = Offer("1/one.zip", 5, {{"AssetBundle/a.ab", "new"}, {"AssetBundle/deep/", "", S_IFDIR | 0755}});
  const std::string second = Offer("two.zip", 3, {{"AssetBundle/deep/b.ab", std::string(100'000, 'b')}});
  Publish({"/files/nothing", "/files/good"});
  const std::string total = std::to_string(first.size() + second.size());
  EXPECT_EQ(Update(), "Info=" + total + " Downloaded Unzip=True ");
  EXPECT_EQ(ReadFile(root + "AssetBundle/a.ab"), "new");
  EXPECT_EQ(ReadFile(root + "AssetBundle/deep/b.ab").size(), 100'000u);
  // The archives have the versions 5 and 3, and the higher one counts for the whole update.
  EXPECT_EQ(manager->LocalPatchInfo.Version, 5u);
  EXPECT_EQ(assets->FullVersion(), "1.2.7.5");
  // Once the archives are installed they don't stay in the cache.
  EXPECT_TRUE(fs::is_empty(assets->PatchCachePath()));
  EXPECT_EQ(Update(), "Message=NoUpdate ");
  // The record has one entry for each of the two archives and the version once. The last number of
  // an entry may be negative, as the offered checksums are signed.
  const std::string record = *KeyedFile::ReadString(assets->PatchInfoPath(), FormatConstants::patchInfoKey);
  EXPECT_THAT(record,
              testing::MatchesRegex(R"(\{"PatchedEntries":\["\|[0-9]+\|-?[0-9]+","\|[0-9]+\|-?[0-9]+"\],"Version":5\})"));

  StartManager();
  EXPECT_EQ(Update(), "Message=NoUpdate ") << "after a new start";
  // A record that can't be read is reported and then treated as if nothing were installed, so the
  // same update comes again.
  WriteFile(assets->PatchInfoPath(), "MoxaGarbage");
  StartManager();
  EXPECT_THAT(bench.TakeErrors(), HasSubstr("JsonError"));
  EXPECT_THAT(Update(), HasSubstr("Unzip=True"));
}

TEST_F(Patches, AreOfferedAgainOnceTheyAreLocked) {
  Offer("one.zip", 5, {{"AssetBundle/a.ab", "new"}});
  Publish({"/files/good"});
  EXPECT_THAT(Update(), HasSubstr("Unzip=True"));
  // No archive on offer contains this file, so it can only vanish if the folder is replaced as a
  // whole.
  WriteFile(root + "AssetBundle/old.ab", "of an earlier update");
  // After a new start the locked update counts as version 0, although its files are still there.
  // Installing it again takes the lock away.
  assets->SetPatchLocked(true);
  StartManager();
  EXPECT_EQ(assets->PatchVersion(), 0u);
  EXPECT_THAT(Update(), HasSubstr("Unzip=True"));
  EXPECT_FALSE(assets->PatchLocked());
  EXPECT_EQ(ReadFile(root + "AssetBundle/a.ab"), "new");
  EXPECT_EQ(ReadFile(root + "AssetBundle/old.ab"), "-") << "they belong together";
}

TEST_F(Patches, AreNotInstalledWithoutARecord) {
  Offer("one.zip", 5, {{"AssetBundle/a.ab", "new"}});
  Publish({"/files/good"});
  // A folder with something in it stands where the record should go, so writing the record fails
  // and nothing may be moved in.
  fs::create_directories(assets->PatchInfoPath() + "/in the way");
  EXPECT_THAT(Update(), HasSubstr("Unzip=False")) << "or they would be offered for ever";
  EXPECT_EQ(ReadFile(root + "AssetBundle/a.ab"), "-");
  EXPECT_THAT(bench.TakeErrors(), HasSubstr("is a directory"));
}

// With the tool by which the makers sign.
class SignedPatches : public Patches {
 protected:
  SignedPatches() {
    // The tool prints the public part on its first line. It must be in the constants before
    // InitAsync reads them again, and the new manager starts after that.
    const std::string key = Run("tools/sign_update key " + folder + "/key");
    WriteConstants(folder + "/package/AssetBundle/", R"({"UpdateKey": ")" + std::string(Trim(key)) + "\"}");
    Wait(assets->InitAsync());
    StartManager();
  }
  static std::string Run(const std::string& command) {
    // pclose waits until the tool has ended, so a file that it writes is complete when Run
    // returns.
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> output(popen(command.c_str(), "r"), &pclose);
    char line[300] = "";
    EXPECT_NE(std::fgets(line, sizeof line, output.get()), nullptr) << command;
    return line;
  }
  // What the file says would be the signature of an archive.
  std::string Signature(const std::string& archive, int version, const std::string& program = Native::HostInfo::appVersion) {
    // The tool prints the name of the file into which it has written the signature; program,
    // version and archive all go into the command.
    return ReadFile(
        std::string(Trim(Run(Format("tools/sign_update {0}/key {1} {2} {3}", folder, program, version, archive)))));
  }
  std::string OfferSigned(const std::string& name, int version, const std::vector<ZipEntry>& entries) {
    const std::string bytes = Offer(name, version, entries);
    // made.zip is still the archive that Offer has just built. Another MakeZip in between would
    // make this the signature of the wrong one.
    Upload("good/" + name + ".sig", Signature(folder + "/made.zip", version));
    return bytes;
  }
  // Hides the method without a parameter, so a test here has to say what is offered. The list
  // replaces `normal` and is published before the manager asks.
  std::string Update(const Json& offered) {
    normal = offered;
    Publish({"/files/good"});
    return Patches::Update();
  }
};

TEST_F(SignedPatches, AreThoseOfTheMakersOnly) {
  const std::string bytes = OfferSigned("right.zip", 5, {{"a", "1"}});
  const Json right = normal;
  Offer("other.zip", 5, {{"a", "2"}});
  const Json other = Json::List({normal[1]});
  // Genuine signatures of the same key, but for another version, another file and another program.
  // made.zip is other.zip at this point, so just one thing is wrong in the first and the last.
  const std::string ofOtherVersion = Signature(folder + "/made.zip", 6), ofOtherFile = Signature(folder + "/key", 5),
                    ofOtherProgram = Signature(folder + "/made.zip", 5, "1.2.6");
  for (const std::string& signature :
       {ofOtherVersion, ofOtherFile, ofOtherProgram, std::string(88, 'A'), std::string("?")}) {
    // Each round overwrites the signature of the round before, while the archive and its checksum
    // stay right. So the refusal comes from the signature alone.
    Upload("good/other.zip.sig", signature);
    EXPECT_THAT(Update(other), HasSubstr("Error=-p19001")) << signature;
    EXPECT_THAT(bench.TakeErrors(), HasSubstr("/other.zip isn't signed"));
  }
  normal = Json::List();
  Offer("unsigned.zip", 5, {{"a", "3"}});
  EXPECT_THAT(Update(normal), HasSubstr("Error=-p19001"));
  EXPECT_THAT(bench.TakeErrors(), HasSubstr("There is no " + peer.Url("/files/good/unsigned.zip.sig")));
  // What was refused is neither kept in the cache nor installed.
  EXPECT_TRUE(fs::is_empty(assets->PatchCachePath()));
  EXPECT_EQ(ReadFile(root + "a"), "-");

  WriteFile(assets->PatchCachePath() + "/right.zip", bytes);  // by an earlier run
  EXPECT_THAT(Update(right), HasSubstr("Unzip=True"));
  EXPECT_EQ(ReadFile(root + "a"), "1");
}

TEST_F(SignedPatches, NeverGoBack) {
  OfferSigned("new.zip", 9, {{"a", "new"}});
  // Has the same version as new.zip but a wrong checksum, so the update ends half installed, with
  // version 9 on record.
  Offer("broken.zip", 9, {{"b", "new"}}, true);
  EXPECT_THAT(Update(normal), HasSubstr("Unzip=False")) << "only a part of this update is installed";
  bench.TakeErrors();
  StartManager();
  normal = Json::List();
  // Rightly signed, and still left out, because 8 is less than 9. The signature alone doesn't make
  // an older archive acceptable.
  OfferSigned("old.zip", 8, {{"a", "old"}});
  EXPECT_EQ(Update(normal), "Message=NoUpdate ");
  EXPECT_EQ(bench.TakeErrors(), "Version 8 is left out, since there is 9 already.\n");
  EXPECT_EQ(ReadFile(root + "a"), "new");
  normal = Json::List();
  // An equal version is no step back, so the missing part of version 9 can still be installed.
  OfferSigned("rest.zip", 9, {{"b", "new"}});
  EXPECT_THAT(Update(normal), HasSubstr("Unzip=True"));
}

TEST_F(SignedPatches, AreNoLongerThanTheServiceSays) {
  OfferSigned("one.zip", 5, {{"a", "1"}});
  // The archive and its signature are right, but it is longer than the one byte announced. With a
  // key that is an error; without one, in the next test, the same entry is installed.
  EXPECT_THAT(Update(WithLength(1)), HasSubstr("Error=-p19001"));
  bench.TakeErrors();
}

TEST_F(Patches, MayBeLongerThanTheServiceSays) {
  Offer("one.zip", 5, {{"a", "1"}});
  normal = WithLength(1);
  Publish({"/files/good"});
  // The total is the sum of what the service says, not of what is downloaded.
  EXPECT_EQ(Update(), "Info=1 Downloaded Unzip=True ");
}

TEST_F(Patches, BringNewCertificates) {
  const auto write = [&](const std::string& text) {
    // The certificates come as a bundle of the update. CollectAssets makes it known, and a new
    // CurlManager writes the text to the data folder during Init, from where it is read back here.
    WriteFile(root + "AssetBundle/cacert.ab", BundleContent{"cacert", {{"Text", "cacert", text}}}.Write());
    assets->CollectAssets();
    const auto curl = GameObject::Create()->AddComponent<Network::CurlManager>();
    curl->m_curlMultiUpdater = updater;
    curl->Init();
    return ReadFile(folder + "/data/cacert");
  };
  // Connects to the peer over TLS, which succeeds only with certificates that vouch for it.
  const auto connect = [&] {
    const auto fetcher = manager->AcquireRemoteFetcher();
    return Wait(fetcher->StartFetch(peer.SecureUrl("/bytes/1"), {}, "GET", {}));
  };
  const std::string right = ReadFile(peer.certificate);
  EXPECT_EQ(write("of nobody"), "of nobody");
  EXPECT_EQ(connect(), Network::FetchResult::Error);
  EXPECT_EQ(write(right), right);
  EXPECT_EQ(connect(), Network::FetchResult::Succeed);
  EXPECT_EQ(write("second"), "second");
  const std::string kept = folder + "/data/cacert";
  fs::remove(kept);
  fs::create_symlink("/proc/self/mem", kept);  // which nobody can read
  // The text is the same as before, but the file in place can't be compared with it, so it has to
  // be written anew instead of being kept.
  EXPECT_EQ(write("second"), "second");
  // An empty text makes the file disappear, and the path that curl was given is cleared with it.
  EXPECT_EQ(write(""), "-") << "those of an update that is gone count no more";
  EXPECT_EQ(CurlBind::CurlEasy::s_capath, "");
  bench.TakeErrors();
}

TEST_F(Patches, AreMovedInBeforeAnyBundleIsOpened) {
  WriteConstants(folder + "/data/Patch.complete/AssetBundle/", R"({"GameId": 8})");  // as a crash leaves it
  // The complete update is moved in before the constants are read: 8 comes from it, 7 would be
  // from the package.
  Wait(assets->InitAsync());
  EXPECT_EQ(assets->ConstConfig.GameId, 8);
}

TEST_F(Patches, ComeFromTheNextServerWhenOneFails) {
  const std::string good = Offer("one.zip", 1, {{"a", std::string(50'000, 'a')}});
  // Has the same length as the right archive, so it takes the checksum to tell them apart.
  Upload("bad/one.zip", std::string(good.size(), 'x'));
  // By falling weight: breaks off half-way, has another file, has none, has it.
  Publish({"/files/good", "/files/none", "/files/bad", "/half/good"});
  EXPECT_THAT(Update(), HasSubstr("Downloaded Unzip=True"));
  EXPECT_EQ(ReadFile(root + "a").size(), 50'000u);
  // The failure of the heaviest server is reported even though another one delivers in the end.
  EXPECT_THAT(bench.TakeErrors(), HasSubstr("Remote fetch failed: " + peer.Url("/half/good/one.zip")));
}

TEST_F(Patches, GoOnWhileTheWindowIsMinimised) {
  Offer("one.zip", 1, {{"a", "1"}});
  Publish({"/files/good"});
  rest->OnApplicationPause(true);
  EXPECT_THAT(Update(), HasSubstr("Unzip=True"));
  // An ordinary request made during the pause doesn't finish within 0.3 seconds, while the update
  // above did. The pause must end before Wait, or the request would never complete.
  const auto other = rest->ResourceAt("test", "")->PerformAsync("GET", {});
  EXPECT_FALSE(StepUntil([&] { return other.IsCompleted(); }, 0.3)) << "all else rests";
  rest->OnApplicationPause(false);
  Wait(other);
}

TEST_F(Patches, KeepWhatIsRightAndStopAtWhatIsWrong) {
  Offer("one.zip", 1, {{"a", "1"}});
  Offer("two.zip", 2, {{"b", "2"}}, true);
  // Comes after the damaged one in the list, so it shows that the manager stops there.
  Offer("three.zip", 3, {{"c", "3"}});
  Publish({"/files/good"});
  EXPECT_THAT(Update(), HasSubstr("Error=-p19001"));
  EXPECT_THAT(bench.TakeErrors(), HasSubstr("Patch download failed: /two.zip"));
  EXPECT_EQ(ReadFile(root + "b"), "-");
  EXPECT_FALSE(manager->basePatchEntry[2]->downloaded) << "it never began";

  // Now the service leaves out the damaged archive, and the other two are installed together.
  normal = Json::List({normal[0], normal[2]});
  Publish({"/files/good"});
  EXPECT_THAT(Update(), HasSubstr("Unzip=True"));
  EXPECT_EQ(ReadFile(root + "a") + ReadFile(root + "c"), "13");
}

TEST_F(Patches, MayHaveTheSameName) {
  Offer("1/patch.zip", 1, {{"a", "1"}});
  Offer("2/patch.zip", 2, {{"b", "2"}});
  Publish({"/files/good"});
  // Unlike Update, this lets both downloads end before unpacking begins. Both archives are then in
  // the cache at once, where equal names would overwrite each other.
  manager->FetchPatchInfo();
  WaitFor("Info=");
  manager->StartDownload();
  WaitFor("Downloaded");
  manager->StartUnzip();
  EXPECT_EQ(WaitFor("Unzip="), "Unzip=True ");
  EXPECT_EQ(ReadFile(root + "a") + ReadFile(root + "b"), "12");
}

TEST_F(Patches, RefuseArchivesThatReachOut) {
  // Each archive begins with a harmless file, which would be left behind if entries were unpacked
  // before all are checked. The others try a parent folder, one within a path, one with a
  // backslash, an absolute path, and a link through which the next entry would be written.
  const std::vector<ZipEntry> evil[] = {
      {{"good", "1"}, {"../evil", "x"}},
      {{"good", "1"}, {"a/../../evil", "x"}},
      {{"good", "1"}, {"..\\evil", "x"}},
      {{"good", "1"}, {folder + "/evil", "x"}},
      {{"good", "1"}, {"link", folder, S_IFLNK | 0777}, {"link/evil", "x"}},
  };
  for (const auto& entries : evil) {
    normal = Json::List();
    Offer("evil.zip", 1, entries);
    Publish({"/files/good"});
    EXPECT_THAT(Update(), HasSubstr("Error=-p19003 Error=-p19004 Unzip=False"));
    EXPECT_THAT(bench.TakeErrors(), HasSubstr("forbidden entry"));
    EXPECT_EQ(ReadFile(root + "good"), "-") << "all or nothing";
  }
  // Looks through the test's whole folder, since the paths above would lead to places beside the
  // target as well.
  for (const auto& entry : fs::recursive_directory_iterator(folder)) EXPECT_NE(entry.path().filename(), "evil");
}

// Each file says that it has 4 GB. Others may clean up meanwhile.
TEST_F(Patches, UnpackNothingThatTheDeviceCantHold) {
  // Enough entries to exceed the free space by a wide margin: with 100 GB free there are 23 + 20 =
  // 43, which claim about 185 GB. The margin keeps the test right when space is freed while it
  // runs.
  std::vector<ZipEntry> entries(fs::space(folder).available / 0xFFFFFFFE + 20);
  for (size_t i = 0; i < entries.size(); ++i) entries[i].name = std::to_string(i);
  const std::string path = MakeZip(entries), into = folder + "/into";
  std::string bytes = ReadFile(path);
  constexpr size_t place = 24;  // of the size in an entry of the directory
  // Each record of the central directory begins with these four bytes. The size is set to
  // 0xFFFFFFFE, the largest that fits, since 0xFFFFFFFF would mean that the size stands in a ZIP64
  // field.
  for (size_t at = 0; (at = bytes.find("PK\1\2", at)) != bytes.npos; at += place)
    bytes.replace(at + place, 4, "\xFE\xFF\xFF\xFF");
  WriteFile(path, bytes);
  fs::create_directories(into);
  // Called directly, without the manager. It must add up the claimed sizes before it writes, as
  // the folder is still empty afterwards.
  EXPECT_THAT([&] { UnpackArchive(path, into); }, testing::ThrowsMessage<IoError>(HasSubstr("no room")));
  EXPECT_TRUE(fs::is_empty(into));
}

TEST_F(Patches, JudgeReplies) {
  // Nothing has been uploaded for this test yet, so the service's address isn't found.
  EXPECT_EQ(Update(), "RemoteFetcherFailed=NotFound ");
  Reply("patch", "patch", Json::Object());
  EXPECT_EQ(Update(), "Message=NoUpdate ");
  // A list instead of an object, an object without data, and no JSON at all lead to the same
  // error.
  for (const char* text : {"[]", "{\"message\":{}}", "broken"}) {
    Upload(service + "/patch/", text);
    EXPECT_EQ(Update(), "Error=-p19006 ");
    EXPECT_THAT(bench.TakeErrors(), HasSubstr("ProcessPatchInfo exception =>"));
  }
  // The url ends in "..", which is no name for a file, and the whole reply is refused before
  // anything is downloaded.
  Offer("..", 1, {{"a", "1"}});
  Publish({"/files/good"});
  EXPECT_EQ(Update(), "Error=-p19006 ");
  bench.TakeErrors();

  // Plain http does for the peer, but not for this host.
  manager->host = "http://192.0.2.1/";
  EXPECT_EQ(Update(), "RemoteFetcherFailed=Error ");
  EXPECT_THAT(bench.TakeErrors(), HasSubstr("its address must begin with https"));
  manager->host = peer.SecureUrl("/files/" + service);
  // The last reply, the one with "..", is still there. So this error means that it was fetched
  // over TLS and read, where a failed connection would give RemoteFetcherFailed.
  EXPECT_EQ(Update(), "Error=-p19006 ") << "the service answers over TLS";
  bench.TakeErrors();
}

TEST_F(Patches, TellTheServiceWhoAsks) {
  Native::HostInfo::deviceId = "device1";
  Native::HostInfo::publisher = 1001;
  const auto fetcher = manager->AcquireRemoteFetcher();
  // This address answers with the request itself as JSON, so the test can read what was sent. It
  // holds no package, hence the event.
  manager->host = peer.Url("/echo/");
  manager->FetchPackageInfo();
  EXPECT_EQ(WaitFor("Message"), "Message=NoPackage ");
  const Json asked = Json::Parse(*fetcher->Text());
  // The channel is the publisher's number here, although the constants name "c&1", which the
  // request for patches uses; gid comes from the constants.
  EXPECT_EQ(asked["path"].ToText(),
            "/echo/package/?platform=android&version=1.2.7.0&tiny=0&channel=1001&gid=7&api_version=2&lang=chs"
            "&publisher_install_channel=");
  EXPECT_EQ(asked["headers"]["DeviceId"].ToText(), "device1");
  EXPECT_EQ(asked["headers"]["FullVersion"].ToText(), "1.2.7.0");
  EXPECT_EQ(manager->patchRequestParams["channel"].ToString(), "c&1");
  // The same peer under another host name than the manager's, so the device's id must not be sent
  // along. The fetcher is the one acquired above, used again.
  EXPECT_EQ(Wait(manager->StartRemoteFetcher("http://localhost:" + std::to_string(peer.port) + "/echo/")), fetcher);
  EXPECT_FALSE(Json::Parse(*fetcher->Text())["headers"].Has("DeviceId")) << "a server that isn't ours";
  // The value is static and would stay for the tests that follow.
  Native::HostInfo::deviceId = "";
}

TEST_F(Patches, ReplaceTheProgramsPackage) {
  const std::string diff(10'000, 'd');
  Upload("good/apk.diff", diff);
  WriteFile(folder + "/diff", diff);
  WriteFile(folder + "/new", "new package");
  const Json servers =
      Json::Object({{"cdnWeight", Json::List({Json::Object({{"cdn", peer.Url("/files/good")}, {"weight", 1}})})}});
  Json offer = Json::Object({{"url", "/apk.diff"},
                             {"checksum", Md5OfFile(folder + "/diff")},
                             {"size", diff.size()},
                             {"packageChecksum", "../../evil"},
                             {"cdn", servers}});
  Reply("diff", "diff", offer);
  manager->FetchApkDiffInfo();
  EXPECT_EQ(WaitFor("Error"), "ApkDiff/Error=apkDiffResponse parsed error ");
  EXPECT_THAT(bench.TakeErrors(), HasSubstr("This is no checksum"));

  offer.Set("packageChecksum", Md5OfFile(folder + "/new"));
  Reply("diff", "diff", offer);
  manager->FetchApkDiffInfo();
  EXPECT_EQ(WaitFor("Package"), "ApkDiff/Package=" + offer.Write() + " ");
  manager->DownloadApkDiff();
  // The diff is downloaded, but this system can't apply it. From here on the test plays the
  // system's part and reports the result itself.
  EXPECT_EQ(WaitFor("Patch error"), "ApkDiff/Message=Unzipping ApkDiff/Error=Patch error:1 ") << "not on this system";
  EXPECT_EQ(ReadFile(folder + "/shared/apkdiff/apk.diff"), diff);

  const auto system = Native::NativeInterface::Instance();
  // Reports success, but there is no built package yet, so the check of its checksum fails. The
  // error is a text here and a number below, and both are understood.
  system->BroadcastNativeEvent("ApkDiff/PatchDone", R"({"error": "0"})");
  EXPECT_EQ(WaitFor("failed"), "ApkDiff/Message=Validate ApkDiff/Error=apkdiff patch checksum failed ");
  const std::string made = folder + "/shared/apkdiff/" + Md5OfFile(folder + "/new") + ".apk";
  WriteFile(made, "new package");
  system->BroadcastNativeEvent("ApkDiff/PatchDone", R"({"error": 0})");
  EXPECT_EQ(WaitFor("Install"), "ApkDiff/Message=Validate ApkDiff/InstallRequest=" + made + " ");
  // The package with the right checksum is there, so it is offered for installation without
  // another download.
  manager->FetchApkDiffInfo();
  EXPECT_EQ(WaitFor("Install"), "ApkDiff/InstallRequest=" + made + " ") << "built before";

  // The reply lacks the member "diff", so there is no update, and what was downloaded and built
  // before is removed.
  Reply("diff", "none", Json());
  manager->FetchApkDiffInfo();
  EXPECT_EQ(WaitFor("NoUpdate"), "ApkDiff/Message=NoUpdate ");
  EXPECT_TRUE(fs::is_empty(folder + "/shared/apkdiff")) << "no package there is newer than the installed one";
}

}  // namespace
}  // namespace zarn::Moxa::Asset

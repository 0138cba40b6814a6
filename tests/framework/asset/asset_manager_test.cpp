/*
 * Checks how the asset manager starts, finds, loads, shares and lets go of assets, mostly with
 * small bundles that a test writes into a folder of its own. The usual path is Write, then Start,
 * then a load through the manager, with Wait or MainLoop::Step driving what is asynchronous. An
 * asset lives as long as an owner, an instance or another asset holds it, and CollectAssets closes
 * the rest, so AssetBundle::OpenCount shows whether something was held too long. The log sink, the
 * account hook and the localization settings are global, so tests that change them put them back
 * before they end.
 */
#include "framework/asset/asset_manager.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/assets/asset_kind.h"
#include "engine/core/text.h"
#include "framework/asset/asset_delay_action.h"
#include "framework/asset/asset_provider.h"
#include "framework/asset/assets.h"
#include "framework/asset/io_util.h"
#include "framework/asset/keyed_file.h"
#include "framework/debug/reasons.h"
#include "framework/locale/locale_settings.h"
#include "framework/samples.h"
#include "framework/text_hash.h"

namespace zarn::Moxa::Asset {
namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;

// The full version is the app version with the patch version behind it: "1.2" and 0 give "1.2.0".
// The record is read back with the key that the manager writes it with, so a changed key or field
// order fails here.
TEST_F(Assets, KeepTheirVersionRecord) {
  Start();
  EXPECT_EQ(manager->ConstConfig.GameId, 7);
  EXPECT_EQ(manager->FullVersion(), "1.2.0");
  EXPECT_TRUE(manager->Inited);
  const std::string file = folder + "/data/GameVersionInfo";
  EXPECT_EQ(*KeyedFile::ReadString(file, 0x5A41524E), R"({"AppVersion":"1.2","PatchVersion":0,"PatchChecksum":""})");
  // An empty file marks the patch folder. A second start under 1.2 must leave it, while the start
  // under 1.3 must clear it, since patches belong to the app version they were made for.
  std::ofstream(folder + "/data/Patch/AssetBundle/old.ab");
  Start();
  EXPECT_TRUE(fs::exists(folder + "/data/Patch/AssetBundle/old.ab")) << "the same version keeps its patches";
  Native::HostInfo::appVersion = "1.3";
  Start();
  EXPECT_FALSE(fs::exists(folder + "/data/Patch/AssetBundle/old.ab"));
  // Strings that were not set are written as null and not as "", so a reader can tell the two
  // apart.
  manager->VersionInfo = {};
  manager->SaveVersionInfo();
  EXPECT_EQ(*KeyedFile::ReadString(file, 0x5A41524E), R"({"AppVersion":null,"PatchVersion":0,"PatchChecksum":null})");
  // Whatever can't be read counts as none, and is written anew.
  const std::string record = R"({"AppVersion":"1.3","PatchVersion":5,"PatchChecksum":null})";
  // A record counts when it is plain or encoded with the right key, and then gives patch version
  // 5. A key that is off by one, a text cut after 30 bytes, JSON that is no object and members of
  // the wrong type give 0 without an exception.
  const struct {
    std::string content;
    uint32_t version;
  } cases[] = {{record, 5},  // plain
               {KeyedFile::EncodeBytes(record, 0x5A41524E), 5},
               {KeyedFile::EncodeBytes(record, 0x5A41524F), 0},
               {KeyedFile::EncodeBytes(record, 0x5A41524E).substr(0, 30), 0},
               {"Moxa", 0},
               {"Mo", 0},
               {"", 0},
               {"[1]", 0},
               {R"({"AppVersion": 1, "PatchVersion": "x"})", 0}};
  for (const auto& [content, version] : cases) {
    std::ofstream(file, std::ios::binary) << content;
    Start();
    EXPECT_EQ(manager->VersionInfo.PatchVersion, version) << content;
    // Whatever the file held, the app version afterwards is the one the host reports, which has
    // been 1.3 since the change above.
    EXPECT_EQ(manager->AppVersion(), "1.3");
  }
}

// Broken JSON and a GameId that is no number both end the start with an Error and leave Inited
// false, so nobody takes a half-started manager for a working one. A bundle that isn't there at
// all gives an IoError instead.
TEST_F(Assets, NeedTheirConstants) {
  for (const char* text : {"{", R"({"GameId": "many"})"}) {
    Write("data/configjson/gameconstconfig", "Text", text);
    EXPECT_THROW(Start(), Error) << text;
    EXPECT_FALSE(manager->Inited);
  }
  fs::remove(folder + "/package/AssetBundle/data/configjson/gameconstconfig.ab");
  EXPECT_THROW(Start(), IoError);
}

TEST_F(Assets, KnowTheFolderOfThePlayer) {
  // With an empty account id there is no folder of the player, and the answer is an empty
  // optional, not a path that ends up in the shared folder.
  const auto before = std::exchange(getAccountId, [] { return ""; });
  EXPECT_FALSE(AssetManagerBase::TryGetAccountWritablePath("Settings"));
  getAccountId = [] { return "1234"; };
  const std::string own = folder + "/data/1234";
  EXPECT_EQ(AssetManagerBase::TryMakeAccountWritablePath(""), own);
  EXPECT_EQ(AssetManagerBase::TryGetAccountWritablePath("a/Settings"), own + "/a/Settings");
  // Asking for the folder itself, with "", creates nothing. TryGet only puts the path together,
  // and TryMake below creates the folders above the last part: "a", but not "Settings".
  EXPECT_FALSE(fs::exists(own));
  EXPECT_EQ(AssetManagerBase::TryMakeAccountWritablePath("a/Settings"), own + "/a/Settings");
  EXPECT_TRUE(fs::exists(own + "/a"));
  // A plain file stands where a folder would be needed, so the folder can't be made. TryMake
  // reports that as an empty optional and doesn't throw.
  std::ofstream(own + "/file");
  EXPECT_FALSE(AssetManagerBase::TryMakeAccountWritablePath("file/Settings"));
  // Without a writable folder GetWritablePath throws, while the Try form stays quiet even though
  // there is an account again.
  Native::HostFolders::writable = "";
  EXPECT_THROW(AssetManagerBase::GetWritablePath("x"), IoError);
  EXPECT_FALSE(AssetManagerBase::TryGetAccountWritablePath("Settings"));
  // The hook is global and would otherwise answer "1234" in later tests.
  getAccountId = before;
}

// Runs the ways to load or instantiate, first with a path that exists and then with one that
// doesn't, and compares which callbacks came, in which order and with what.
TEST_F(Assets, AreHandedToCallbacks) {
  Write("atlas", "Template", "{}");
  Start();
  const Own<Object> owner = MakeOwn<Object>();
  std::string calls;
  // The callback adds its name with + for an object and - for null, so a callback that never comes
  // is simply absent from the text. It refers to the local string, which is why the asynchronous
  // calls are waited for inside the loop.
  const auto note = [&](const char* name) {
    return [&calls, name](Ptr<NamedObject> asset) { calls += name + std::string(asset ? "+ " : "- "); };
  };
  const Type* type = &TypeOf<GameObject>();
  using None = std::optional<Vector3>;
  for (const std::string path : {"Atlas", "nowhere"}) {
    manager->LoadAsset(path, owner, note("any"));
    manager->LoadAsset(Core::AssetReference(path), owner, note("reference"));
    // The part after the dot names the asset inside the bundle, so "Atlas.atlas" asks for the same
    // thing as the sub-asset call below. Case doesn't matter in either, as "ATLAS" shows.
    manager->LoadAsset(type, path + ".atlas", owner, note("typed"));
    manager->LoadSubAsset(type, path, "atlas", owner, note("sub"));
    manager->LoadAsset<GameObject>(path, owner, note("own"));
    Wait(manager->LoadAssetAsync(type, path, owner, note("async")));
    Wait(manager->LoadSubAssetAsync<GameObject>(path, "ATLAS", owner, note("async-own")));
    manager->InstantiatePrefab(path, owner, note("instance"));
    Wait(manager->InstantiatePrefabAsync(path, owner, note("async-instance"), None()));
  }
  manager->DoInstantiate(nullptr, note("nothing"));
  // For "nowhere" just the five synchronous loads call back with null. The asynchronous loads and
  // both ways to instantiate a prefab stay silent, so callers of those have to look at the result.
  // DoInstantiate does call back when it is given null.
  EXPECT_EQ(calls,
            "any+ reference+ typed+ sub+ own+ async+ async-own+ instance+ async-instance+ "
            "any- reference- typed- sub- own- nothing- ");
}

TEST_F(Assets, TellWhichPartsTheyDontBind) {
  Write("pool", "Template", R"({"components": [{"$type": "GameObjectPool"}]})");
  Start();
  std::string told;
  const LogSink before = SetLogSink([&](LogLevel, std::string_view, std::string_view text) { (told += text) += "\n"; });
  // Nothing may be logged while AreTold is false, and this silent pass must not use up the one
  // message: of the two calls that follow with the flag set, exactly one is to be told.
  manager->InstantiatePrefab("pool");  // nobody wants to know
  Debug::Reasons::AreTold = true;
  for (int i = 0; i < 2; ++i) manager->InstantiatePrefab("pool");
  Debug::Reasons::AreTold = false;
  SetLogSink(before);
  EXPECT_EQ(told, "pool binds no m_cacheRoot of GameObjectPool\n");
}

TEST_F(Assets, StandWhereTheirInstancesAreWanted) {
  Write("box", "Template", R"({"transform": {"localPosition": [1, 0, 0]}})");
  Write("resources/cube", "Template", "{}");
  Start();
  const auto parent = GameObject::Create("Parent");
  parent->transform().SetPosition({10, 0, 0});
  // With no position given the template's own local position counts: the parent at 10 plus 1 makes
  // 11.
  const auto first = manager->InstantiatePrefab("box", nullptr, nullptr, {}, {}, &parent->transform());
  EXPECT_EQ(first->transform().position(), Vector3(11, 0, 0));
  // A given position replaces the template's and is relative to the parent: (10, 0, 0) plus (0, 2,
  // 0) makes (10, 2, 0), with the template's 1 gone. The rotation is local as well.
  const auto second =
      manager->InstantiatePrefab("box", nullptr, nullptr, Vector3(0, 2, 0), Quaternion::AroundZ(90), &parent->transform());
  EXPECT_EQ(second->transform().position(), Vector3(10, 2, 0));
  EXPECT_EQ(second->transform().localRotation(), Quaternion::AroundZ(90));

  // Resources are looked for below "resources/", without regard to case, so "Cube" finds
  // "resources/cube". An unknown name gives null and not an exception.
  EXPECT_FALSE(AssetManagerBase::LoadResource("Ball", {}, {}));
  EXPECT_EQ(AssetManagerBase::LoadResource("Cube", {1, 2, 3}, {})->transform().position(), Vector3(1, 2, 3));
}

TEST_F(Assets, CountHowLongTheFrameWaited) {
  Write("a", "Template", "{}");
  Start();
  // The count is per frame. This step clears what the loads during Start may have added, so that
  // the rise below comes from the one synchronous load, and the next step sets it to 0 again.
  MainLoop::Step(0.01);
  EXPECT_EQ(AssetManagerBase::SyncLoadingTicksStatistic, 0u);
  manager->LoadAsset("a", nullptr);
  EXPECT_GT(AssetManagerBase::SyncLoadingTicksStatistic, 0u);
  MainLoop::Step(0.01);
  EXPECT_EQ(AssetManagerBase::SyncLoadingTicksStatistic, 0u);
}

TEST_F(Assets, TextsHaveKeysOfTheirNames) {
  const std::string names[] = {"plain", "图标", "ü.😀"};
  for (const std::string& name : names) {
    // The key comes from the name behind "text/", not from the whole path. Names beyond ASCII are
    // in the list because the hash must come out the same for the writer and the reader.
    const std::string encoded = KeyedFile::EncodeBytes("text of " + name, CalculateHash(name));
    Write("text/" + name, "Text", encoded);
  }
  // A text that was never encoded is handed out as it stands, so plain and encoded texts can be
  // mixed.
  Write("text/open", "Text", "open");
  Start();
  for (const std::string& name : names) EXPECT_EQ(manager->GetString("Text/" + name), "text of " + name);
  EXPECT_EQ(manager->GetString("text/open"), "open");
  std::string told;
  // A text that isn't there still reaches the callback, as an empty optional, in addition to the
  // empty result.
  EXPECT_FALSE(manager->GetText("nowhere", [&](const std::optional<std::string>& text) { told = text ? "some" : "none"; }));
  EXPECT_EQ(told, "none");
  const Ptr<TextAsset> asset = manager->LoadAsset<TextAsset>("text/plain", nullptr);
  // The bytes are decoded too: "text of " has 8 and "plain" 5, which makes 13. The encoded form is
  // 4 bytes longer.
  EXPECT_EQ(manager->GetBytes(asset)->size(), 13u);
}

TEST_F(Assets, StayWhileSomebodyHoldsThem) {
  // The three hold each other in different ways: a names b in a member of a component, and b has c
  // as the template of a child. Holding a must therefore keep all three bundles open.
  Write("a", "Template", R"({"components": [{"$type": "Holder", "other": "b"}]})", {"b"});
  Write("b", "Template", R"({"children": [{"template": "c"}]})", {"c"});
  Write("c", "Template", "{}");
  Start();
  const auto isOpen = [&](const char* path) {
    return static_cast<bool>(manager->LoadAsset<GameObject>(path, nullptr, nullptr, AssetLogType::None));
  };
  Own<Object> owner = MakeOwn<Object>();
  const Ptr<GameObject> a = manager->LoadAsset<GameObject>("A", owner);
  ASSERT_TRUE(a);
  // Taken before the first collection and used just in the message, since the start may have
  // opened bundles of its own that are collected along with the rest.
  const size_t open = AssetBundle::OpenCount();
  manager->CollectAssets();
  EXPECT_EQ(AssetBundle::OpenCount(), 3u) << "of " << open;
  const Ptr<GameObject> instance = manager->DoInstantiate(a, nullptr);
  EXPECT_EQ(instance->name(), "a");
  // The owner is gone, but the instance was made from a and may still need what a refers to, so a
  // has to stay until the instance is destroyed.
  owner = nullptr;
  manager->CollectAssets();
  EXPECT_TRUE(a) << "its instance holds it";
  NamedObject::DestroyImmediate(instance);
  manager->CollectAssets();
  // Closing a frees b, and that frees c. Collection has to follow this within one call and not
  // leave one link for each later call.
  EXPECT_EQ(AssetBundle::OpenCount(), 0u) << "a chain goes in one pass";
  EXPECT_FALSE(a);
  // What was closed must not be remembered as gone: the same path loads again.
  EXPECT_TRUE(isOpen("a"));
}

TEST_F(Assets, LoadOnceForAllWhoWait) {
  Write("a", "Template", "{}", {"b"});
  Write("b", "Template", "{}");
  Start();
  const Own<Object> x = MakeOwn<Object>(), y = MakeOwn<Object>();
  // The second request joins the one in flight and is not a load of its own, yet x and y each
  // become a holder of the result.
  const auto first = manager->LoadAssetAsync<GameObject>("a", x), second = manager->LoadAssetAsync<GameObject>("a", y);
  EXPECT_FALSE(first.IsCompleted());
  // A synchronous load of the same asset has to finish the pending work instead of making a second
  // copy. Both tasks then give this very object.
  const Ptr<GameObject> now = manager->LoadAsset<GameObject>("a", nullptr);
  EXPECT_TRUE(now) << "who can't wait gets it at once";
  EXPECT_EQ(Wait(first), now);
  EXPECT_EQ(Wait(second), now);
  // Just x lets go, so y still keeps the asset through the collection.
  manager->ReleaseRetainer(x);
  manager->CollectAssets();
  EXPECT_TRUE(now);
  // Holders can be changed by path or by object, and both must lead to the same entry: x holds by
  // "A" before y lets go by the object, so there is no moment without a holder.
  manager->RetainAsset("A", x);
  manager->ReleaseAsset(now, y);
  manager->CollectAssets();
  EXPECT_TRUE(now) << "held by its path";
  manager->ReleaseAsset("A", x);
  manager->CollectAssets();
  EXPECT_EQ(AssetBundle::OpenCount(), 0u);

  // Uninit must complete a pending task with null. A task left open would keep its waiter forever.
  const auto late = manager->LoadAssetAsync<GameObject>("a", x);
  manager->Uninit();
  EXPECT_FALSE(Wait(late)) << "released while it was in flight";
}

TEST_F(Assets, KeepWhatAPendingLoadNeeds) {
  Write("a", "Template", R"({"components": [{"$type": "Holder", "other": "b"}]})", {"b"});
  Write("b", "Template", "{}");
  Start();
  const Own<Object> owner = MakeOwn<Object>();
  const auto a = manager->LoadAssetAsync<GameObject>("a", owner);
  // Nobody holds b by this load, so the pending load of a is all that keeps it.
  EXPECT_TRUE(manager->LoadAsset<GameObject>("b", nullptr)) << "while it is being loaded for a";
  while (!a.IsCompleted()) {
    MainLoop::Step(0.01);
    // Collecting after every step hits the load at whatever stage it has reached. If b were closed
    // on the way, the member "other" of a would be empty at the end.
    manager->CollectAssets();
  }
  ASSERT_TRUE(a.Result());
  EXPECT_TRUE(a.Result()->GetComponent<Holder>()->other);
  manager->ReleaseRetainer(owner);
  manager->CollectAssets();
  EXPECT_EQ(AssetBundle::OpenCount(), 0u);
}

TEST_F(Assets, BeginAnewAfterEverythingWasReleased) {
  Write("a", "Template", "{}", {"b"});
  Write("b", "Template", "{}");
  Start();
  // A provider apart from the manager's, so that everything can be released again and again
  // without ending the manager. Its InitAsync needs the main loop to be stepped before it
  // completes.
  const Ref<AssetBundleProvider> provider = MakeRef<AssetBundleProvider>(folder + "/data");
  const Task<> start = provider->InitAsync();
  while (!start.IsCompleted()) MainLoop::Step(0.01);
  const Own<Object> owner = MakeOwn<Object>();
  const auto load = [&] { return provider->LoadAssetAsync(TypeOf<GameObject>(), "a", "", owner, AssetLogType::None); };
  const auto run = [](int frames) {
    for (int i = 0; i < frames; ++i, usleep(1000)) MainLoop::Step(0.01);  // workers read meanwhile
  };
  // The number of frames from 0 to 3 moves the release to different stages of the load, from just
  // requested to perhaps finished.
  for (int frames = 0; frames < 4; ++frames) {
    // First case: nobody waits for the load. Work that was under way at the release must not open
    // a bundle during the ten frames after it.
    load().Forget();
    run(frames);
    provider->ReleaseAllAssets();
    run(10);
    EXPECT_EQ(AssetBundle::OpenCount(), 0u) << "nothing comes late: " << frames;

    // Second case: the release completes the early task at once, and a new request for the same
    // path follows directly. What is left of the old load must neither answer the new one nor take
    // its asset away in the ten frames after. The 2 open bundles are a and its dependency b.
    const auto early = load();
    run(frames);
    provider->ReleaseAllAssets();
    EXPECT_TRUE(early.IsCompleted()) << frames;
    const Ptr<NamedObject> asset = Wait(load());
    EXPECT_TRUE(asset) << frames;
    run(10);
    EXPECT_TRUE(asset) << frames;
    EXPECT_EQ(AssetBundle::OpenCount(), 2u) << frames;
    provider->ReleaseAllAssets();
    EXPECT_EQ(AssetBundle::OpenCount(), 0u) << frames;
  }
}

TEST_F(Assets, RunActionsLater) {
  const auto note = [](const char* text) { return Delegate<void()>([text] { Bench::Note(text); }); };
  const auto actions = AssetDelayAction::Instance();
  // Actions that are due run in one step from the last to the first, hence "last first". The one
  // that throws stands between them: its error is logged, and the others still run.
  actions->PostAction(note("first"), 0);
  actions->PostAction([] { throw Error("late"); }, 0);
  actions->PostAction(note("last"), 0);
  actions->PostAction(note("later"), 0.15f);
  MainLoop::Step(0.1);
  EXPECT_EQ(Bench::TakeNotes(), "last first");
  EXPECT_THAT(bench.TakeErrors(), HasSubstr("late"));
  // The delay of 0.15 isn't over after the first step of 0.1, but it is after the second, at 0.2.
  MainLoop::Step(0.1);
  EXPECT_EQ(Bench::TakeNotes(), "later");
}

TEST_F(Assets, TellOfWhatIsMissing) {
  // Each of the two names the other as a dependency, so a loader that waits for all dependencies
  // first would never finish.
  Write("ring", "Template", "{}", {"chain"});
  Write("chain", "Template", "{}", {"ring"});
  Write("broken", "Template", "{");
  Start();
  EXPECT_FALSE(manager->LoadAsset<GameObject>("nowhere", nullptr));
  EXPECT_FALSE(Wait(manager->LoadAssetAsync<GameObject>("nowhere", nullptr)));
  // The bundle holds a template, so asking for a text gives null. The dependencies are followed
  // all the same, which is what reports the circle.
  EXPECT_FALSE(manager->LoadAsset<TextAsset>("ring", nullptr)) << "another type";
  EXPECT_THAT(bench.TakeErrors(), HasSubstr("circle reference detected"));
  // Closes what the attempt above opened, so that the asynchronous load goes through the ring
  // itself.
  manager->CollectAssets();
  EXPECT_TRUE(Wait(manager->LoadAssetAsync<GameObject>("chain", nullptr))) << "a ring doesn't wait for itself";
  EXPECT_FALSE(manager->LoadAsset<GameObject>("broken", nullptr));
  EXPECT_FALSE(Wait(manager->InstantiatePrefabAsync("broken")));
  EXPECT_NE(bench.TakeErrors(), "");
}

// Stands outside the test because the loader below captures nothing and can only reach a global.
bool isMemoryFull = false;
// An asset kind whose loading can be made to fail at will. Its bundles need no content, as the
// text is made from the name alone.
const AssetKind feastKind("Feast", {}, [](AssetSource& source) -> Own<NamedObject> {
  if (isMemoryFull) throw std::bad_alloc();
  return MakeOwn<TextAsset>(source.name);
});

TEST_F(Assets, AreTriedAgainOnceThereIsMemory) {
  Write("feast", "Feast", "");
  Start();
  // Running out of memory says nothing about the asset, so the failure must not be remembered: the
  // same path has to load as soon as the flag is off, both at once and by waiting.
  for (const bool isWaited : {false, true}) {
    const auto load = [&] {
      return isWaited ? Wait(manager->LoadAssetAsync<TextAsset>("feast", nullptr))
                      : manager->LoadAsset<TextAsset>("feast", nullptr);
    };
    isMemoryFull = true;
    EXPECT_FALSE(load()) << isWaited;
    EXPECT_THAT(bench.TakeErrors(), HasSubstr("feast"));
    isMemoryFull = false;
    EXPECT_TRUE(load()) << isWaited;
    // Without this the second round could be given the asset of the first and would never reach
    // the loader.
    manager->CollectAssets();
  }
}

// One path is answered from four states in turn: the package, a patch over it, the package again
// once patches are locked, and the language's own text. The collections in between drop the loaded
// text, so that the next read has to look for its bundle anew.
TEST_F(Assets, HavePatchesAndLanguages) {
  Write("text/note", "Text", "packed");
  Write("text/i18n/en/note", "Text", "english");
  Start();
  EXPECT_EQ(*manager->GetString("Text/Note"), "packed");
  manager->CollectAssets();
  Write("text/note", "Text", "patched", {}, "/data/Patch/AssetBundle/");
  EXPECT_EQ(*manager->GetString("text/note"), "patched");
  manager->CollectAssets();
  manager->SetPatchLocked(true);
  EXPECT_EQ(*manager->GetString("text/note"), "packed");
  manager->CollectAssets();
  Write("data/localization/localization_en", "Text", "");
  Localization::LocalizationManager::InitializeLazy(MakeRef<Locale::LocaleSettings>("en"));
  EXPECT_EQ(*manager->GetString("text/note"), "english");
  Localization::LocalizationManager::SetSettings(nullptr);
  // Without settings there is no language part. The fallback part takes the language it is given,
  // "ja", until the constants name one, and then "ko" goes before it.
  EXPECT_EQ(AssetManagerBase::GetI18nPart(), "");
  EXPECT_EQ(AssetManagerBase::GetFallBackI18nPart("ja"), "i18n/ja/");
  manager->ConstConfig.FallbackLanguage = "ko";
  EXPECT_EQ(AssetManagerBase::GetFallBackI18nPart("ja"), "i18n/ko/");
}

TEST_F(Assets, TakeThePlaceOfDamagedPatches) {
  Write("note", "Text", "packed");
  for (const bool isWaited : {false, true}) {
    Start();
    fs::create_directories(folder + "/data/Patch/AssetBundle");
    // Four bytes and nothing after them, so the bundle can't be read. The load has to report the
    // file by name and then go on to the packed one, both at once and by waiting.
    std::ofstream(folder + "/data/Patch/AssetBundle/note.ab") << "ZBN1";
    manager->SetPatchLocked(false);
    const Ptr<TextAsset> note = isWaited ? Wait(manager->LoadAssetAsync<TextAsset>("note", nullptr))
                                         : manager->LoadAsset<TextAsset>("note", nullptr);
    EXPECT_THAT(bench.TakeErrors(), HasSubstr("note.ab"));
    ASSERT_TRUE(note);
    EXPECT_EQ(note->text(), "packed");
  }
}

TEST_F(Assets, ReferToWhateverStandsForThemHere) {
  // Just this variant has a child "touched", so finding it proves which button the window got. The
  // child is still called "button", without a trace of the variant's folder.
  Write("ui/__android/button", "Template", R"({"children": [{"name": "touched"}]})");
  Write("ui/button", "Template", "{}");
  Write("ui/window", "Template", R"({"children": [{"template": "UI/Button"}]})", {"ui/button"});
  Start();
  for (const bool isWaited : {false, true}) {
    const Ptr<GameObject> window = isWaited ? Wait(manager->LoadAssetAsync<GameObject>("UI/Window", nullptr))
                                            : manager->LoadAsset<GameObject>("UI/Window", nullptr);
    ASSERT_TRUE(window);
    EXPECT_TRUE(window->transform().Find("button/touched"));
    manager->CollectAssets();
  }
}

TEST_F(Assets, AreLookedForFromTheLanguageToThePlainOne) {
  Write("data/localization/localization_en", "Text", "");
  Start();
  Localization::LocalizationManager::InitializeLazy(MakeRef<Locale::LocaleSettings>("en"));
  // The current language goes before the fallback, and that before no language. Within each pair
  // the platform's folder comes first. The parts are put in front of the last name, so "icons"
  // stays the end of every path.
  EXPECT_THAT(
      IAssetProvider::GetCandidatePaths("ui/atlas/icons", "ja"),
      testing::ElementsAre("ui/atlas/__android/i18n/en/icons", "ui/atlas/i18n/en/icons", "ui/atlas/__android/i18n/ja/icons",
                           "ui/atlas/i18n/ja/icons", "ui/atlas/__android/icons", "ui/atlas/icons"));
  // An empty fallback language adds no pair, which leaves four candidates instead of six.
  EXPECT_THAT(
      IAssetProvider::GetCandidatePaths("gameconfig", ""),
      testing::ElementsAre("__android/i18n/en/gameconfig", "/i18n/en/gameconfig", "__android/gameconfig", "gameconfig"));
  Localization::LocalizationManager::SetSettings(nullptr);
  // The way back from a candidate to the plain path: the language part is found in either case,
  // and the rest keeps its spelling.
  EXPECT_EQ(IAssetProvider::RemoveVarientInfo("data/i18n/en/story"), "data/story");
  EXPECT_EQ(IAssetProvider::RemoveVarientInfo("UI/I18N/EN/logo"), "UI/logo");
  std::string path = "a.b.c";
  // Cuts at the first dot, not the last, and shortens the path that was passed in: "a.b.c" gives
  // "b.c" and leaves "a".
  EXPECT_EQ(AssetManagerBase::ExtractAssetName(path), "b.c");
  EXPECT_EQ(path, "a");
}

TEST(KeyedFile, TurnsItsKey) {
  std::string bytes(12, '\0');
  // The sum is 0x34231201, with the bytes 01 12 23 34 from the lowest up. Zero bytes come out as
  // the key stream itself, which shows the key turning by one byte after every four: 01 12 23 34,
  // then 12 23 34 01, then 23 34 01 12.
  KeyedFile::FastObfuscateBytes(bytes, 0x33221100 + 0x01010101);
  EXPECT_EQ(bytes, "\x01\x12\x23\x34\x12\x23\x34\x01\x23\x34\x01\x12");
  // Ranges don't follow the stream of the whole string: one that begins at 8 has 01 there, where
  // the whole string above has 23. An end past the string is cut to it, and an end before the
  // beginning changes nothing. The lengths are given because a zero byte would otherwise end the
  // literal.
  const struct {
    size_t begin, end;
    std::string result;
  } parts[] = {{5, 6, std::string("\0\0\0\0\0\x01\0\0\0", 9)},
               {2, 9, std::string("\0\0\x12\x23\x01\x12\x23\x34\x12", 9)},
               {8, 99, std::string("\0\0\0\0\0\0\0\0\x01", 9)},
               {7, 3, std::string(9, '\0')}};
  for (const auto& [begin, end, result] : parts) {
    std::string part(9, '\0');
    KeyedFile::FastObfuscateBytes(part, 0x34231201, begin, end);
    EXPECT_EQ(part, result) << begin;
  }
  Bytes bytesOfScripts(9);
  // An end of -1 means up to the last byte, so this equals the range from 8 to 99 above.
  AssetManagerBase::FastObfuscateBytes(bytesOfScripts, 0x34231201, 8, -1);
  EXPECT_EQ(bytesOfScripts.back(), 1);
  // Encoding adds 4 bytes by which encoded data is recognized. That is why encoding twice changes
  // nothing and decoding a plain text returns it. Key 0 means no encoding.
  for (const std::string& text : {std::string(), std::string("{\"a\":1}"), std::string("plain \xE6\x96\x87")}) {
    const std::string encoded = KeyedFile::EncodeBytes(text, 99);
    EXPECT_EQ(encoded.size(), text.size() + 4);
    EXPECT_EQ(KeyedFile::EncodeBytes(encoded, 99), encoded);
    EXPECT_EQ(KeyedFile::DecodeBytes(encoded, 99), text);
    EXPECT_EQ(KeyedFile::DecodeBytes(text, 99), text);
    EXPECT_EQ(KeyedFile::EncodeBytes(text, 0), text);
  }
}

// The game goes on without them, and without whatever names them.
TEST_F(Assets, MissingOnesAreToldOnce) {
  Write("actor/ghost", "Template",
        R"({"components": [{"$type": "SpriteRenderer", "sharedMaterials": ["Rendering/Nowhere"]}]})");
  Start();
  std::string told;
  const LogSink before =
      SetLogSink([&](LogLevel, std::string_view, std::string_view message) { (told += message) += "\n"; });
  Debug::Reasons::AreTold = true;
  // The second round asks for the same things again and still gets null, but must add no message.
  for (int i = 0; i < 2; ++i) {
    EXPECT_FALSE(manager->LoadAsset<Material>("Rendering/Nobody", manager));
    EXPECT_FALSE(manager->LoadAsset<GameObject>("Actor/Ghost", manager));
  }
  Debug::Reasons::AreTold = false;
  SetLogSink(before);
  // Counts occurrences: a text found once cuts the log into two pieces, and 2 - 1 is 1.
  const auto count = [&](const std::string& text) { return Split(told, text).size() - 1; };
  EXPECT_EQ(count("there is no asset: 'rendering/nobody'"), 1u);
  EXPECT_EQ(count("there is no Material Rendering/Nowhere"), 1u);
  EXPECT_EQ(count("damaged"), 0u);  // then the game would end
}

}  // namespace
}  // namespace zarn::Moxa::Asset

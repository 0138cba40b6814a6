#include "framework/asset/asset_manager.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "framework/asset/asset_paths.h"
#include "framework/asset/assets.h"
#include "framework/asset/keyed_file.h"

namespace zarn::Moxa::Asset {
namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;

TEST_F(Assets, KeepTheirVersionRecord) {
  Start();
  EXPECT_EQ(manager->ConstConfig.GameId, 7);
  EXPECT_EQ(manager->FullVersion(), "1.2.0");
  EXPECT_TRUE(manager->Inited);
  const std::string file = folder + "/data/GameVersionInfo";
  EXPECT_EQ(*KeyedFile::ReadString(file, 0x5A41524E), R"({"AppVersion":"1.2","PatchVersion":0,"PatchChecksum":""})");
  std::ofstream(folder + "/data/Patch/AssetBundle/old.ab");
  Start();
  EXPECT_TRUE(fs::exists(folder + "/data/Patch/AssetBundle/old.ab")) << "the same version keeps its patches";
  Native::HostInfo::appVersion = "1.3";
  Start();
  EXPECT_FALSE(fs::exists(folder + "/data/Patch/AssetBundle/old.ab"));
  std::ofstream(file) << "MoxaGarbage";
  Start();
  EXPECT_EQ(manager->VersionInfo.AppVersion, "1.3");
}

TEST_F(Assets, StayWhileSomebodyHoldsThem) {
  Write("a", "Template", R"({"components": [{"$type": "Holder", "other": "b"}]})", {"b"});
  Write("b", "Template", R"({"children": [{"template": "c"}]})", {"c"});
  Write("c", "Template", "{}");
  Start();
  const auto isOpen = [&](const char* path) { return static_cast<bool>(manager->LoadAsset<GameObject>(path, nullptr, AssetLogType::None)); };
  Own<Object> owner = MakeOwn<Object>();
  const Ptr<GameObject> a = manager->LoadAsset<GameObject>("A", owner);
  ASSERT_TRUE(a);
  const size_t open = AssetBundle::OpenCount();
  manager->CollectAssets();
  EXPECT_EQ(AssetBundle::OpenCount(), 3u) << "of " << open;
  const Ptr<GameObject> instance = manager->DoInstantiate(a, nullptr);
  EXPECT_EQ(instance->name(), "a");
  owner = nullptr;
  manager->CollectAssets();
  EXPECT_TRUE(a) << "its instance holds it";
  NamedObject::DestroyImmediate(instance);
  manager->CollectAssets();
  EXPECT_EQ(AssetBundle::OpenCount(), 0u) << "a chain goes in one pass";
  EXPECT_FALSE(a);
  EXPECT_TRUE(isOpen("a"));
}

TEST_F(Assets, LoadOnceForAllWhoWait) {
  Write("a", "Template", "{}", {"b"});
  Write("b", "Template", "{}");
  Start();
  const Own<Object> x = MakeOwn<Object>(), y = MakeOwn<Object>();
  const auto first = manager->LoadAssetAsync<GameObject>("a", x), second = manager->LoadAssetAsync<GameObject>("a", y);
  EXPECT_FALSE(first.IsCompleted());
  const Ptr<GameObject> now = manager->LoadAsset<GameObject>("a", nullptr);
  EXPECT_TRUE(now) << "who can't wait gets it at once";
  EXPECT_EQ(Wait(first), now);
  EXPECT_EQ(Wait(second), now);
  manager->ReleaseRetainer(x);
  manager->CollectAssets();
  EXPECT_TRUE(now);
  manager->ReleaseAsset(now, y);
  manager->CollectAssets();
  EXPECT_EQ(AssetBundle::OpenCount(), 0u);

  const auto late = manager->LoadAssetAsync<GameObject>("a", x);
  manager->Uninit();
  EXPECT_FALSE(Wait(late)) << "released while it was in flight";
}

TEST_F(Assets, TellOfWhatIsMissing) {
  Write("ring", "Template", "{}", {"chain"});
  Write("chain", "Template", "{}", {"ring"});
  Write("broken", "Template", "{");
  Start();
  EXPECT_FALSE(manager->LoadAsset<GameObject>("nowhere", nullptr));
  EXPECT_FALSE(Wait(manager->LoadAssetAsync<GameObject>("nowhere", nullptr)));
  EXPECT_FALSE(manager->LoadAsset<TextAsset>("ring", nullptr)) << "another type";
  EXPECT_THAT(bench.TakeErrors(), HasSubstr("circle reference detected"));
  manager->CollectAssets();
  EXPECT_TRUE(Wait(manager->LoadAssetAsync<GameObject>("chain", nullptr))) << "a ring doesn't wait for itself";
  EXPECT_FALSE(manager->LoadAsset<GameObject>("broken", nullptr));
  EXPECT_FALSE(Wait(manager->InstantiatePrefabAsync("broken")));
  EXPECT_NE(bench.TakeErrors(), "");
}

TEST_F(Assets, HavePatchesAndLanguages) {
  Write("note", "Text", "packed");
  Write("i18n/en/note", "Text", "english");
  Start();
  EXPECT_EQ(*manager->GetString("Note"), "packed");
  manager->CollectAssets();
  Write("note", "Text", "patched", {}, "/data/Patch/AssetBundle/");
  EXPECT_EQ(*manager->GetString("note"), "patched");
  manager->CollectAssets();
  manager->SetPatchLocked(true);
  EXPECT_EQ(*manager->GetString("note"), "packed");
  manager->CollectAssets();
  getLanguage = [] { return "en"; };
  EXPECT_EQ(*manager->GetString("note"), "english");
}

TEST(AssetPaths, GoFromTheLanguageToThePlainOne) {
  EXPECT_THAT(AssetPaths::GetCandidatePaths("ui/atlas/icons", "i18n/en/", "i18n/ja/"),
              testing::ElementsAre("ui/atlas/__android/i18n/en/icons", "ui/atlas/i18n/en/icons", "ui/atlas/__android/i18n/ja/icons",
                                   "ui/atlas/i18n/ja/icons", "ui/atlas/__android/icons", "ui/atlas/icons"));
  EXPECT_THAT(AssetPaths::GetCandidatePaths("gameconfig", "i18n/en/", ""),
              testing::ElementsAre("__android/i18n/en/gameconfig", "i18n/en/gameconfig", "__android/gameconfig", "gameconfig"));
  EXPECT_EQ(AssetPaths::RemoveVarientInfo("data/i18n/en/story"), "data/story");
  EXPECT_EQ(AssetPaths::RemoveVarientInfo("UI/I18N/EN/logo"), "UI/logo");
  std::string path = "a.b.c";
  EXPECT_EQ(AssetPaths::ExtractAssetName(path), "b.c");
  EXPECT_EQ(path, "a");
}

TEST(KeyedFile, TurnsItsKey) {
  std::string bytes(12, '\0');
  KeyedFile::FastObfuscateBytes(bytes, 0x33221100 + 0x01010101);
  EXPECT_EQ(bytes, "\x01\x12\x23\x34\x12\x23\x34\x01\x23\x34\x01\x12");
  std::string one(8, '\0');
  KeyedFile::FastObfuscateBytes(one, 0x34231201, 5, 6);
  EXPECT_EQ(one, std::string("\0\0\0\0\0\x01\0\0", 8));
  for (const std::string& text : {std::string(), std::string("{\"a\":1}"), std::string("plain \xE6\x96\x87")}) {
    const std::string encoded = KeyedFile::EncodeBytes(text, 99);
    EXPECT_EQ(encoded.size(), text.size() + 4);
    EXPECT_EQ(KeyedFile::EncodeBytes(encoded, 99), encoded);
    EXPECT_EQ(KeyedFile::DecodeBytes(encoded, 99), text);
    EXPECT_EQ(KeyedFile::DecodeBytes(text, 99), text);
    EXPECT_EQ(KeyedFile::EncodeBytes(text, 0), text);
  }
}

}  // namespace
}  // namespace zarn::Moxa::Asset

/*
 * Checks that bundles can be written, read from memory or from a file, loaded into objects and
 * unloaded again, and that damaged or mistaken ones are refused. Make writes a bundle with a
 * single object; the tests open it, call LoadAll and follow the pointers that come out. Open
 * bundles, scenes and the main loop are shared by the whole process, so the fixture clears them
 * after each test.
 */
#include "engine/assets/bundle.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "engine/assets/bundle_format.h"
#include "engine/assets/samples.h"
#include "engine/bench.h"
#include "engine/core/main_loop.h"

namespace zarn {
namespace {

// Names the object after the last part of the path. Without a slash, rfind gives npos, and npos +
// 1 wraps to 0, so the whole path is the name.
std::string Make(std::string path, std::string_view kind, std::string_view bytes) {
  return BundleContent{path, {{std::string(kind), path.substr(path.rfind('/') + 1), bytes}}}.Write();
}

class Bundles : public testing::Test {
 protected:
  // Scene objects go first, then the bundles with everything loaded from them. The count makes
  // sure that no test leaves a bundle open for the next.
  ~Bundles() override {
    Scene::Clear();
    AssetBundle::UnloadAll(true);
    EXPECT_EQ(AssetBundle::OpenCount(), 0u);
    MainLoop::Shutdown();
    std::filesystem::remove(file);
  }
  // Each call writes over the one file. The stream is a temporary and closes at the end of its
  // statement, so the bytes are on disk when the path is returned.
  std::string Save(const std::string& bytes) {
    std::ofstream(file, std::ios::binary) << bytes;
    return file;
  }
  // The process id keeps tests that run side by side from writing to the same file.
  const std::string file = "/tmp/bundle_test_" + std::to_string(getpid());
};

TEST_F(Bundles, MakeObjectsThatReferToEachOther) {
  // The potion this one names is not open yet. That does no harm, because the name is looked up
  // when the bottle is loaded.
  AssetBundle::Read(Make("item/bottle", "Template", R"({"components": [{"$type": "Holder", "potion": "item/potion"}]})"));
  const auto potion = AssetBundle::Read(Make("item/potion", "Data", R"({"$type": "PotionData", "healing": 7})"));
  // The bundle starts after the 8 bytes of "in front", which is the offset given to Open.
  // "Item/Bottle" finds "item/bottle": case does not matter in paths.
  const auto sample = AssetBundle::Open(
      Save("in front" + Make("Item/Best", "Data", R"({"$type": "PotionData", "bottle": "Item/Bottle"})")), 8);
  const Ptr<PotionData> best = Cast<PotionData>(sample->LoadAll().at(0));
  EXPECT_EQ(best->name(), "Best");
  EXPECT_EQ(best->healing, 10);
  EXPECT_EQ(best->loads, 1);
  const auto copy = NamedObject::Instantiate(best->bottle);
  EXPECT_EQ(copy->GetComponent<Holder>()->potion->healing, 7);
  // Unloading with true destroys the objects even while others point at them, and the pointers
  // then test as false.
  potion->Unload(true);
  EXPECT_FALSE(copy->GetComponent<Holder>()->potion);
  EXPECT_FALSE(potion);
}

TEST_F(Bundles, LeaveTheirObjectsToWhoeverHoldsThem) {
  const auto bundle = AssetBundle::Read(Make("note", "Text", "some text"));
  Ref<TextAsset> held(Cast<TextAsset>(bundle->LoadAll().at(0)));
  const Ptr<TextAsset> seen = held;
  bundle->Unload(false);
  // A Ref keeps its object through this, a Ptr does not. Letting go of the Ref destroys nothing by
  // itself; that waits for the next call.
  AssetBundle::UnloadUnused();
  EXPECT_EQ(held->text(), "some text");
  held = nullptr;
  EXPECT_TRUE(seen);
  AssetBundle::UnloadUnused();
  EXPECT_FALSE(seen);
}

TEST_F(Bundles, OpenInTheBackgroundUnlessSomebodyCannotWait) {
  const auto request = MakeRef<BundleRequest>(Save(Make("a", "Text", "x")), 0);
  const auto other = MakeRef<BundleRequest>(file, 0);
  // Asking for the bundle finishes the request on the spot, while the other one is left to the
  // main loop. Both read the same file.
  EXPECT_EQ(request->Bundle()->Path(), "a");
  EXPECT_TRUE(request->IsDone());
  while (!other->IsDone()) MainLoop::Step(0.01);
  EXPECT_EQ(other->Bundle()->Path(), "a");
  const auto missing = MakeRef<BundleRequest>("/nowhere", 0);
  // A missing file is reported when the bundle is asked for, not when the request is made.
  EXPECT_THROW(missing->Bundle(), IoError);
  const auto loading = request->Bundle()->LoadAllAsync();
  MainLoop::Step(0.01);
  EXPECT_EQ(loading.Result().size(), 1u);
}

TEST_F(Bundles, RefuseWhatIsDamaged) {
  const std::string good = Make("a", "Template", R"({"name": "A", "children": [{"name": "B"}]})");
  // Tries every shorter length, the empty one included, from memory and from a file.
  for (size_t size = 0; size < good.size(); ++size) {
    EXPECT_THROW(AssetBundle::Read(good.substr(0, size)), BundleError) << size;
    EXPECT_THROW(AssetBundle::Open(Save(good.substr(0, size))), BundleError) << size;
  }
  for (size_t i = 0; i < good.size(); ++i) {
    std::string damaged = good;
    // XOR with a number other than 0 changes the byte whatever it was, so each position is really
    // damaged.
    damaged[i] ^= 0x21;
    EXPECT_THROW(AssetBundle::Read(damaged), BundleError) << i;
  }
}

TEST_F(Bundles, TellWhatIsWrongInside) {
  const struct {
    const char* kind;
    const char* bytes;
    const char* message;
  } cases[] = {
      {"Statue", "", "unknown kind"},
      {"Data", R"({"$type": "Unheard"})", "Unheard"},
      {"Data", R"({"$type": "PotionData", "healling": 1})", "healling"},
      {"Data", R"({"$type": "PotionData", "bottle": "no/where"})", "no/where"},
      {"Template", R"({"components": [{"$type": "Holder", "other": "@Nobody"}]})", "Nobody"},
      {"Template", R"({"template": "a"})", "refers to itself"},
      {"Template", R"({"name")", "line 1"},
  };
  for (const auto& [kind, bytes, message] : cases) {
    // Reading works for all of these, as the container is sound; the mistake shows when the object
    // is loaded.
    const auto bundle = AssetBundle::Read(Make("a", kind, bytes));
    try {
      bundle->LoadAll();
      ADD_FAILURE() << bytes;
    } catch (const Error& error) {
      EXPECT_NE(std::string(error.what()).find(message), std::string::npos) << error.what();
    }
    // All cases share the path "a", so each bundle has to go before the next is read.
    bundle->Unload(true);
  }
}

TEST_F(Bundles, HoldScenes) {
  const auto bundle = AssetBundle::Read(Make("scene/yard", "Scene", R"([{"name": "Tree"}, {"name": "House"}])"));
  const auto scene = Cast<SceneAsset>(bundle->LoadAll().at(0));
  Scene::Replace("Yard", scene->MakeObjects());
  EXPECT_EQ(Scene::Active()->GetRootGameObjects().size(), 2u);
  EXPECT_TRUE(GameObject::Find("House"));
}

}  // namespace
}  // namespace zarn

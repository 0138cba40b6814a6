/*
 * Packs small trees of content in a temporary folder and checks what comes out: bundles that load,
 * lists of movies and shaders, and the texts of mistakes. Write lays down the sources, and Pack
 * runs a new ContentPacker over the whole tree and returns its mistakes. Sources and output stay
 * in place until the test ends, so a second Pack in the same test shows how a change is taken up.
 */
#include "pack/content_packer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <fstream>

#include "engine/assets/bundle.h"
#include "engine/audio/audio_collection.h"
#include "engine/core/lz4.h"
#include "engine/gfx/sprite.h"
#include "framework/asset/asset_manifest.h"
#include "tools/pack/samples.h"

namespace zarn {
namespace {

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::UnorderedElementsAre;

class Packer : public testing::Test {
 protected:
  // The process id keeps test programs that run at once apart. Tests of one process share the
  // path, so each has to leave it empty for the next.
  const fs::path folder = fs::temp_directory_path() / ("packer_test_" + std::to_string(getpid()));
  const fs::path content = folder / "content", output = folder / "out";

  Packer() { fs::create_directories(content); }
  ~Packer() override {
    // Open bundles are reached through static functions and would outlive the fixture. They are
    // unloaded before their files go, so that the next test doesn't meet this one's assets.
    AssetBundle::UnloadAll(true);
    fs::remove_all(folder);
  }
  void Write(const std::string& name, const std::string& text) const {
    fs::create_directories((content / name).parent_path());
    // An existing file is replaced. The stream is a temporary and closes at the end of the
    // statement, so the text is on disk before Pack reads it.
    std::ofstream(content / name) << text;
  }
  std::vector<std::string> Pack(size_t* written = nullptr) const {
    ContentPacker packer(content, output);
    packer.Run();
    if (written != nullptr) *written = packer.WrittenFiles();
    std::vector<std::string> mistakes = packer.Mistakes();
    // Cuts the content folder and the slash after it, which leaves texts such as Soup.json:2:
    // Recipe has no field tme.
    for (std::string& mistake : mistakes) mistake.erase(0, content.string().size() + 1);
    return mistakes;
  }
};

TEST_F(Packer, MakesBundlesThatLoad) {
  Write("Food/Soup.json", R"({"$type": "Recipe", "time": 9, "dish": "Food/Bowl"})");
  Write("Food/Bowl.template.json", R"({"children": [{"name": "Spoon"}]})");
  // A folder named like a file holds the parts of one asset. The second part names no type, and
  // its steps follow those of the first: cut, then cook and eat.
  Write("Food/Menu.json/1.json", "{\"$type\": \"Recipe\",\n \"steps\": [\"cut\"]}");
  Write("Food/Menu.json/2.json", R"({"steps": ["cook", "eat"]})");
  Write("Notes.txt", "hello");
  size_t written;
  ASSERT_THAT(Pack(&written), ElementsAre());
  // Soup, Bowl, Menu and Notes give a bundle each, and the manifest and the version make six.
  EXPECT_EQ(written, 6u);

  std::ifstream file(output / "manifest", std::ios::binary);
  const std::string bytes(std::istreambuf_iterator<char>(file), {});
  const Moxa::Asset::AssetManifest manifest(DecompressLz4(bytes));
  EXPECT_THAT(*manifest.GetDependencies("Food/Soup"), ElementsAre("food/bowl"));

  AssetBundle::Open(output / "food/bowl.ab");
  const auto soup = Cast<Recipe>(AssetBundle::Open(output / "food/soup.ab")->LoadAll().at(0));
  EXPECT_EQ(soup->time, 9);
  EXPECT_EQ(soup->dish->transform().childCount(), 1);
  const auto menu = Cast<Recipe>(AssetBundle::Open(output / "food/menu.ab")->LoadAll().at(0));
  EXPECT_THAT(menu->steps, ElementsAre("cut", "cook", "eat"));

  EXPECT_THAT(Pack(&written), ElementsAre());
  EXPECT_EQ(written, 0u) << "nothing has changed";
  fs::remove(content / "Notes.txt");
  // Without its source the bundle of the notes is deleted, which isn't counted as a written file.
  Pack(&written);
  EXPECT_EQ(written, 2u) << "the manifest and the version";
  EXPECT_FALSE(fs::exists(output / "notes.ab"));
}

TEST_F(Packer, MakesAnAssetOfEachSpriteInAnAtlas) {
  Write("UI/Icons.json",
        R"({"$type": "SpriteAtlas", "sprites": {"Soup": {"rect": [0, 0, 8, 8]}, "Bread": {"rect": [8, 0, 8, 8]}}})");
  Write("Plate.template.json", R"({"components": [{"$type": "SpriteRenderer", "sprite": "UI/Icons.Bread"}]})");
  ASSERT_THAT(Pack(), ElementsAre());
  const Ref<AssetBundle> bundle = AssetBundle::Open((output / "ui/icons.ab").string());
  const auto sprite = AssetBundle::FindAsset("UI/Icons.Bread", TypeOf<Sprite>()).ToObject<Sprite>();
  ASSERT_TRUE(sprite);
  // Soup lies at 0 and Bread at 8, so this tells that the right sprite was found.
  EXPECT_EQ(sprite->rect.x, 8);
  Write("Plate.template.json", R"({"components": [{"$type": "SpriteRenderer", "sprite": "UI/Icons.Cheese"}]})");
  EXPECT_THAT(Pack(), ElementsAre(HasSubstr("UI/Icons.Cheese")));
}

TEST_F(Packer, MakesSoundsAndTheirCollection) {
  Write("Audio/ui.cues.json",
        R"({"cues": [{"id": 3, "name": "click", "waves": ["click"]}], "tones": {"click": {"tones": [{}]}}})");
  ASSERT_THAT(Pack(), ElementsAre());
  EXPECT_TRUE(fs::exists(output / "Audio/ui.waves"));
  const auto sounds =
      Cast<Moxa::Sonavox::AudioCollection>(AssetBundle::Open(output / "data/audiocollection.ab")->LoadAll().at(0));
  EXPECT_EQ(sounds->GetCueId("click"), 3);
  EXPECT_EQ(sounds->FindVariant("ui")->SheetFile, "Audio/ui.cues");

  Write("Audio/ui.cues.json", "{\"cues\": [\n{\"id\": 3, \"nme\": \"click\"}]}");
  EXPECT_THAT(Pack(), ElementsAre("Audio/ui.cues.json:2: Cue has no field nme"));
}

TEST_F(Packer, ListsMovies) {
  Write("Movie/intro.usm", R"({"width": 64, "height": 36, "frames": 50, "fps": 25})");
  Write("Movie/intro.jpn.usm", R"({"frames": 75})");
  Write("Movie/Mobile/intro.usm", R"({"frames": 1})");
  ASSERT_THAT(Pack(), ElementsAre());
  std::ifstream file(output / "Movie/MovieData.d");
  const Json list = Json::Parse(std::string(std::istreambuf_iterator<char>(file), {}))["List"];
  // Three files make two entries, since intro.jpn.usm is a language of intro and not a movie of
  // its own.
  ASSERT_EQ(list.Size(), 2u);
  EXPECT_EQ(list[0]["Name"].ToText(), "Mobile/intro");
  EXPECT_EQ(list[1]["Linguals"][0]["LingualTag"].ToText(), "jpn");
  // A file without a language tag counts as enu. Its text has 52 bytes, hence Size, and 50 frames
  // at 25 a second last 2 seconds.
  EXPECT_EQ(list[1]["Linguals"][1].Write(),
            R"({"LingualTag":"enu","Path":"intro","Size":52,"Duration":2,"FPS":25,"W":64,"H":36})");
  EXPECT_TRUE(fs::exists(output / "Movie/intro.jpn.usm"));
  Write("Movie/bad.usm", "no movie");
  EXPECT_THAT(Pack(), ElementsAre("Movie/bad.usm: this is no movie"));
}

TEST_F(Packer, ListsWithWhichKeywordsShadersDraw) {
  const std::string source = "\n---\nvoid main() {}\n";
  // Each listed variant gives a line of its own beside the plain Normal, so Sea gets three and
  // Sky, which lists none, gets one.
  Write("Sea.shader", R"({keywords: ["WAVES", "FOAM"], variants: ["WAVES", "WAVES FOAM"], passes: [{}]})" + source);
  Write("Sky.shader", "{passes: [{}]}" + source);
  ASSERT_THAT(Pack(), ElementsAre());
  std::ifstream file(output / "shadervariantinfos");
  EXPECT_EQ(std::string(std::istreambuf_iterator<char>(file), {}),
            "s:sea\nNormal\nNormal WAVES\nNormal WAVES FOAM\ns:sky\nNormal\n");
  Write("Sky.shader", "{\n variants: [\"STARS\"], passes: [{}]}" + source);
  EXPECT_THAT(Pack(), ElementsAre("Sky.shader:2: The shader has no keyword STARS."));
}

TEST_F(Packer, MissesTextsThatOtherLanguagesHave) {
  // A missing text is told where another language has it, a missing placeholder where the
  // translation stands. The format in {0:F1} doesn't matter: what the other text lacks is {0}.
  Write("Texts/menu_a.strings.json", "{\"start\": \"Start\",\n \"quit\": \"Quit\", \"found\": \"{0:F1} of {1}\"}");
  Write("Texts/menu_b.strings.json", "{\"start\": \"Beginnen\",\n\n \"found\": \"{1} gesamt\"}");
  EXPECT_THAT(Pack(), UnorderedElementsAre("Texts/menu_a.strings.json:2: menu_b has no quit",
                                           "Texts/menu_b.strings.json:3: found lacks {0}"));
}

TEST_F(Packer, TakesWhatALanguageLacksFromTheOneThatItIsLike) {
  std::string texts = "{\"start\": \"Start\"";
  for (int i = 0; i < 30; ++i) texts += ", \"tip." + std::to_string(i) + "\": \"Run\"";
  Write("Texts/a.strings.json", texts + "}");
  Write("Texts/b.strings.json", "{\"start\": \"Beginnen\"}");
  EXPECT_THAT(Pack(), ElementsAre("Texts/b.strings.json:1: 30 texts of a are missing. With \"$like\": \"Texts/a\" they come "
                                  "from there"));
  Write("Texts/b.strings.json", "{\"$like\": \"Texts/a\", \"start\": \"Beginnen\"}");
  EXPECT_THAT(Pack(), ElementsAre());
}

TEST_F(Packer, MakesAssetsThatAreLikeOthers) {
  Write("Soup.json", "{\"$type\": \"Recipe\", \"time\": 9,\n \"steps\": [\"cut\", \"cook\"]}");
  // Keys of the object are places in the inherited list, and $more adds to its end: cut, cook
  // becomes cut, simmer, rest. Roast then replaces place 0 and keeps the time of 90.
  Write("Stew.json", R"({"$like": "Soup", "time": 90, "steps": {"1": "simmer", "$more": ["rest"]}})");
  Write("Roast.json", R"({"$like": "Stew", "steps": {"0": "salt"}})");
  ASSERT_THAT(Pack(), ElementsAre());
  const auto roast = Cast<Recipe>(AssetBundle::Open(output / "roast.ab")->LoadAll().at(0));
  EXPECT_EQ(roast->time, 90);
  EXPECT_THAT(roast->steps, ElementsAre("salt", "simmer", "rest"));

  Write("Soup.json", "{\"$type\": \"Recipe\",\n \"tme\": 9}");
  Write("Stew.json", "{\n\"$like\": \"Soop\"}");
  // Soup's wrong field is expected twice, once for Soup and once through Roast, both times with
  // Soup's own file and line.
  Write("Roast.json", "{\"$like\": \"Soup\",\n\n \"tim\": 3}");
  Write("Pie.json", "{\"$like\": \"Pie\"}");
  EXPECT_THAT(Pack(),
              testing::UnorderedElementsAre("Soup.json:2: Recipe has no field tme", "Stew.json:2: there is no asset Soop",
                                            "Roast.json:3: Recipe has no field tim", "Soup.json:2: Recipe has no field tme",
                                            "Pie.json:1: it would be like itself"));
}

TEST_F(Packer, TellsOfAllMistakesWithFileAndLine) {
  Write("A.json", "{\"$type\": \"Recipe\",\n \"tme\": 5,\n \"dish\": \"Nowhere\"}");
  Write("B.json/1.json", "{\"$type\": \"Recipe\"}\n");
  Write("B.json/2.json", "{\n\"time\": \"long\"}");
  Write("C.template.json", "{\"template\": \"D\"}");
  Write("D.template.json", "{\"template\": \"C\"}");
  Write("E.template.json", "{\"components\": [\n{\"$type\": \"Cook\", \"recipe\": \"C\"}]}");
  Write("F.json", "{\"$type\":\n\n oops}");
  Write("G.exe", "");
  Write("H.template.json", "{\"children\": [{\"name\": \"Lid\",\n \"template\": \"Nowhere\"}]}");
  // The matcher wants exactly these nine mistakes, in whatever order they come.
  EXPECT_THAT(Pack(), testing::UnorderedElementsAre(HasSubstr("A.json:2: "), HasSubstr("A.json:3: "),
                                                    HasSubstr("B.json/2.json:2: "), HasSubstr("refers to itself"),
                                                    HasSubstr("C.template.json:1: "), HasSubstr("E.template.json:2: "),
                                                    HasSubstr("F.json:3: "), HasSubstr("G.exe: nobody knows"),
                                                    "H.template.json:2: there is no template Nowhere"));
  EXPECT_FALSE(fs::exists(output / "manifest"));
}

}  // namespace
}  // namespace zarn

/*
 * Checks the path from authored cue files to a collection that can be asked about cues, blocks,
 * categories and languages. Tests write JSON or a wave into the fixture's folder with Author; Pack
 * turns the folder into wave files and a description, and Collect reads that description as the
 * game's data. The answers are then compared with what was written. Other tests look at the
 * packing itself: which waves are made anew, which mistakes are told and which recordings are
 * taken.
 */
#include "engine/audio/audio_collection.h"

#include <algorithm>
#include <map>

#include "engine/audio/sounds.h"

namespace zarn {
namespace {

using Moxa::Sonavox::AudioCollection;

class Collections : public Sounds {
 protected:
  // Stops at problems in reading before OnLoaded runs, so that it works on complete data.
  Ref<AudioCollection> Collect() {
    const PackedSounds packed = Pack();
    EXPECT_EQ(packed.errors, std::vector<std::string>());
    DataReader reader("collection");
    Ref<AudioCollection> collection = reader.Create<AudioCollection>(packed.collection);
    reader.ThrowProblems();
    collection->OnLoaded();
    return collection;
  }
};

TEST_F(Collections, MakeOnlyWavesAnewThatHaveChanged) {
  const std::filesystem::path kept = folder / "kept";
  // Packs two waves, of which only the second depends on pitch, and returns the kept files with
  // the times they were written.
  const auto packWith = [&](const std::string& pitch) {
    Author("a.cues.json", R"({"cues": [{"id": 1, "num": 1, "name": "a", "waves": ["one", "two"]}],
        "tones": {"one": {"tones": [{"pitch": 300}]}, "two": {"tones": [{"pitch": )" +
                              pitch + "}]}}}");
    std::map<std::filesystem::path, std::filesystem::file_time_type> times;
    const std::string waves = PackSounds(folder, "a", "", kept).files.at("a.waves");
    // What comes from kept files has to equal, byte for byte, what is made from nothing.
    EXPECT_EQ(waves, PackSounds(folder, "a").files.at("a.waves"));
    for (const auto& file : std::filesystem::directory_iterator(kept)) times[file.path()] = file.last_write_time();
    return times;
  };
  const auto first = packWith("500");
  EXPECT_EQ(first.size(), 2u);
  // The same names with the same times: no file was written again.
  EXPECT_EQ(packWith("500"), first);
  const auto changed = packWith("600");
  EXPECT_EQ(changed.size(), 2u) << "the old one is gone";
  // One file is still there under its old name, and the changed wave has got a new one. So a
  // file's name goes with what its wave is made of.
  EXPECT_EQ(std::ranges::count_if(changed, [&](const auto& file) { return first.contains(file.first); }), 1);
}

TEST_F(Collections, AgreeWithTheSheets) {
  Author("project.json", R"({"VirtualCues": [{"Name": "nothing", "Num": 9}],
      "Categories": [{"Name": "VOICE", "CueSheets": ["voice"]}],
      "Selectors": [{"Name": "voice_type", "Labels": ["on", "off"]}], "Aisacs": [{"Name": "Distance", "Id": 4}]})");
  Author("bgm.cues.json", R"({"cues": [
      {"id": 7, "num": 1007, "name": "bgm_a", "waves": ["a"], "blocks": [{"name": "intro", "to": 500}, {"name": "main", "loop": true}]},
      {"id": 8, "num": 1008, "name": "jingle", "waves": ["a"], "blocks": [{"name": "main", "to": 250}, {"name": "end", "from": 500}]},
      {"id": 9, "num": 1009, "name": "hush", "stops": ["BGM"]},
      {"id": 10, "num": 1010, "name": "line", "waves": ["a"], "lasts": 900}],
      "tones": {"a": {"tones": [{"ms": 600}]}}})");
  // The ending "jpn" makes the second file a variant of the sheet "voice" for that language, with
  // the same cue at a different length.
  for (const auto& [file, ms] : {std::pair{"voice", 100}, {"voice.jpn", 300}}) {
    Author(std::string(file) + ".cues.json", R"({"cues": [{"id": 1, "num": 1, "name": "hello", "waves": ["h"]}],
        "tones": {"h": {"tones": [{"ms": )" + std::to_string(ms) +
                                                 "}]}}}");
  }
  const auto all = Collect();
  all->Load("common", {});
  EXPECT_EQ(all->GetCueSheet("bgm_a"), "bgm");
  EXPECT_EQ(all->GetCueId("bgm_a"), 7);
  EXPECT_EQ(all->GetCue(1007), "bgm_a");
  // Its last block loops, so no length can be given.
  EXPECT_EQ(all->GetCueDuration("bgm_a"), -1) << "without end";
  // The blocks add up: 250 ms, then from 500 to the wave's end at 600 ms, which is 0.35 seconds.
  EXPECT_FLOAT_EQ(all->GetCueDuration("jingle"), 0.35f);
  // The length written in "lasts" goes before the 600 ms of the wave.
  EXPECT_FLOAT_EQ(all->GetCueDuration("line"), 0.9f) << "for who reads along";
  EXPECT_EQ(all->GetBlock(1008, all->GetBlockId("end")), "end");
  // "intro" is a block of bgm_a, so it has an id, but cue 1008 has no such block.
  EXPECT_EQ(all->GetBlock(1008, all->GetBlockId("intro")), "");
  EXPECT_TRUE(all->StopsBgm("hush"));
  EXPECT_FALSE(all->StopsBgm("jingle"));

  EXPECT_EQ(all->GetCueSheet("nothing"), "");
  EXPECT_EQ(all->GetCueId("nothing"), -1);
  // A virtual cue has a name and a number but no sound, so it lasts 0. An unknown name gives -1,
  // the same answer as a cue without end.
  EXPECT_EQ(all->GetCueDuration("nothing"), 0);
  EXPECT_EQ(all->GetCue(9), "nothing");
  EXPECT_EQ(all->GetCueDuration("missing"), -1);
  EXPECT_EQ(all->GetCue(12345), "");
  EXPECT_EQ(all->GetSelector("off"), "voice_type");
  EXPECT_EQ(all->GetAisac(all->GetAisacId("Distance")), "Distance");

  EXPECT_FLOAT_EQ(all->GetCueDuration("hello"), 0.1f);
  // Choosing a language for a category only names the sheets concerned; each of them is then
  // switched by its own call.
  for (const std::string& sheet : all->SetCategoryLanguage("VOICE", "jpn")) all->SetCueSheetLanguage(sheet, "jpn");
  EXPECT_FLOAT_EQ(all->GetCueDuration("hello"), 0.3f);
  EXPECT_TRUE(all->FindVariant("voice")->WaveFile.ends_with("voice.jpn.waves"));
  all->Load("enu", {});
  EXPECT_FLOAT_EQ(all->GetCueDuration("hello"), 0.1f) << "the common one stands in";
  // The language given for one category goes before the general one.
  all->Load("common", {{"VOICE", "jpn"}});
  EXPECT_FLOAT_EQ(all->GetCueDuration("hello"), 0.3f);
}

TEST_F(Collections, CantBeMadeOfMistakes) {
  Author("a.cues.json", "{\"cues\": [{\"name\": \"x\", \"waves\": [\"missing\"]}]}");
  Author("b.cues.json", "{\"cues\":\n [{\"name\": \"x\"},]}");
  const std::vector<std::string> errors = Pack().errors;
  // Both files are reported in one go, the first for its content and the second with the line of
  // its stray comma.
  ASSERT_EQ(errors.size(), 2u);
  EXPECT_EQ(errors[0], (folder / "a.cues.json").string() + ": there is no wave missing");
  EXPECT_TRUE(errors[1].starts_with((folder / "b.cues.json").string() + ":2: ")) << errors[1];
}

// 22 kHz, 8 bits: as somebody may record it.
TEST_F(Collections, TakeWavesOfAnyKind) {
  constexpr uint32_t rate = 22050, frames = rate / 10;
  // The dots take the place of the file's size, so the test also needs a reader that does not
  // depend on it.
  std::string wav = "RIFF....WAVEfmt ";
  // Appends the lowest byte first, as WAV files store their numbers.
  auto put = [&](uint32_t value, int bytes) {
    for (int i = 0; i < bytes; ++i) wav += static_cast<char>(value >> (8 * i));
  };
  // The format chunk: 16 bytes long, plain PCM, one channel, the rate, bytes per second, bytes per
  // frame, bits per sample. With one byte per frame, the bytes per second equal the rate.
  put(16, 4), put(1, 2), put(1, 2), put(rate, 4), put(rate, 4), put(1, 2), put(8, 2);
  wav += "data";
  put(frames, 4);
  // Samples of 8 bits are unsigned with silence at 128, so 178 and 78 swing 50 to either side. The
  // square wave repeats every 40 frames.
  for (uint32_t i = 0; i < frames; ++i) put(i % 40 < 20 ? 178 : 78, 1);
  std::filesystem::create_directories(folder / "waves");
  Author("waves/drum.wav", wav);
  Author("a.cues.json", R"({"cues": [{"name": "drum", "waves": ["drum"]}]})");
  // 2205 frames at 22050 per second are 0.1 seconds. The margin leaves room for a wave that comes
  // out slightly longer or shorter once packed.
  EXPECT_NEAR(Collect()->GetCueDuration("drum"), 0.1f, 0.002f);
}

}  // namespace
}  // namespace zarn

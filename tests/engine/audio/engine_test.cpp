/*
 * Tests the audio engine by listening to what it renders and by asking it about its sounds. A test
 * registers cues written as JSON, starts one on a SoundSource and then moves two things on: Hear
 * pulls samples out of the engine, while bench.Step runs the main loop, where ended sounds are
 * removed. The waves have known levels, so a loudness tells what is playing: `one` peaks at 0.5,
 * `two` at 0.25, and `long` grows over its second by about 0.08 in 100 ms. The later tests let a
 * clock, a recorder or an SDL driver move the engine instead.
 */
#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <iterator>
#include <thread>

#include "engine/audio/sound_recording.h"
#include "engine/audio/sounds.h"
#include "engine/audio/wave.h"

namespace zarn {
namespace {

// With manual output the mix moves on through Hear alone, so a test can render to an exact
// millisecond and look at the state before the main loop has noticed anything.
class Playing : public Sounds {
 protected:
  void SetUp() override { source = GameObject::Create("Source")->AddComponent<SoundSource>(); }

  // The left channel of the next milliseconds.
  std::vector<float> Hear(int milliseconds) {
    // Rendered in blocks of 1000 frames, or 2000 interleaved floats, and the last block takes what
    // is left: 50 ms at 48000 frames a second are 2400 frames, in blocks of 1000, 1000 and 400.
    std::vector<float> stereo(static_cast<size_t>(FramesOf(milliseconds)) * 2);
    constexpr int step = 1000;
    for (size_t from = 0; from < stereo.size(); from += 2 * step) {
      engine.Render(&stereo[from], static_cast<int>(std::min<size_t>(step, (stereo.size() - from) / 2)));
    }
    std::vector<float> left;
    for (size_t i = 0; i < stereo.size(); i += 2) left.push_back(stereo[i]);
    return left;
  }
  // How loud it is around a moment, in hundredths. The waves swing once in 2 ms.
  static int LoudnessAt(const std::vector<float>& heard, int millisecond) {
    // A window of 3 ms is longer than one swing, so it holds a positive peak wherever the wave
    // stands. It must lie inside the samples: from the first millisecond up to 2 ms before their
    // end.
    const auto from = heard.begin() + FramesOf(millisecond - 1), to = heard.begin() + FramesOf(millisecond + 2);
    return static_cast<int>(std::lround(*std::max_element(from, to) * 100));
  }
  int Loudness() { return LoudnessAt(Hear(100), 50); }  // of the next 100 ms

  AudioEngine engine{AudioOutput::Manual};
  Ptr<SoundSource> source;
};

TEST_F(Playing, LoopsWithoutAGap) {
  Register(R"({"id": 1, "name": "a_loop", "waves": ["one"], "loop": true})");
  const PlaybackId id = source->Play("test", 1);
  const std::vector<float> heard = Hear(1050);
  for (int ms = 1; ms < 1048; ++ms) ASSERT_NEAR(LoudnessAt(heard, ms), 50, 8) << ms;
  // A sine of 480 swings a second with a peak of 0.5 moves by at most 0.5 * 2π * 480 / 48000,
  // about 0.03, between two frames. A difference of 0.07 is hence a jump, as a bad seam would
  // make.
  for (size_t i = 1; i < heard.size(); ++i) ASSERT_LT(std::abs(heard[i] - heard[i - 1]), 0.07f) << "it clicks at " << i;
  bench.Step();
  EXPECT_EQ(engine.TimeMs(id), 1050) << "a loop goes on counting";
}

// A start time serves a single play. Loudness looks 50 ms ahead, so the first play is heard at
// place 550 of `long`, 550 * 0.08 = 44, and the second at 50, which gives 4.
TEST_F(Playing, StartsInTheMiddleOnceOnly) {
  Register(R"({"id": 1, "name": "a", "waves": ["long"]})");
  source->SetStartTime(500);
  source->Play("test", 1);
  EXPECT_NEAR(Loudness(), 44, 2);
  source->Stop();
  Hear(100);
  bench.Step();
  source->Play("test", 1);
  EXPECT_NEAR(Loudness(), 4, 2);
  source->Stop();
  Hear(100);
  source->SetStartTime(5000);
  source->Play("test", 1);
  bench.Step();
  EXPECT_EQ(source->status(), SourceStatus::Ended);
}

// Rendering past the end doesn't change what the main loop sees: the sound counts as playing, and
// its sheet as in use, until the next step.
TEST_F(Playing, EndsBetweenFrames) {
  Register(R"({"id": 1, "name": "a", "waves": ["one"]})");
  const PlaybackId id = source->Play("test", 1);
  EXPECT_NE(id, 0u);
  Hear(200);
  EXPECT_EQ(engine.StatusOf(id), PlaybackStatus::Playing);
  EXPECT_FALSE(engine.ReadyToRelease("test"));
  bench.Step();
  EXPECT_EQ(engine.StatusOf(id), PlaybackStatus::Removed);
  EXPECT_TRUE(engine.ReadyToRelease("test"));
  EXPECT_EQ(source->status(), SourceStatus::Ended);
  EXPECT_GE(source->TimeMs(), 100) << "whoever waits for its length must see it reached";
}

// During its release a stopped sound still counts as playing. Halfway through the 100 ms, half of
// the level 50 is left.
TEST_F(Playing, FadesWhenItIsStopped) {
  Register(R"({"id": 1, "name": "a", "waves": ["one"], "loop": true, "release": 100})");
  const PlaybackId id = source->Play("test", 1);
  Hear(50);
  engine.Stop(id);
  bench.Step();
  EXPECT_EQ(engine.StatusOf(id), PlaybackStatus::Playing);
  const std::vector<float> heard = Hear(150);
  EXPECT_NEAR(LoudnessAt(heard, 50), 25, 3);
  EXPECT_EQ(heard[FramesOf(103)], 0);
  for (size_t i = 1; i < heard.size(); ++i) ASSERT_LT(std::abs(heard[i] - heard[i - 1]), 0.07f) << "it clicks at " << i;
  bench.Step();
  EXPECT_EQ(engine.StatusOf(id), PlaybackStatus::Removed);
  EXPECT_EQ(source->status(), SourceStatus::Stopped);

  const PlaybackId hard = source->Play("test", 1);
  engine.Stop(hard, false);
  EXPECT_EQ(engine.StatusOf(hard), PlaybackStatus::Removed);

  // A negative release is taken like none, so the sound is removed at once.
  Register(R"({"id": 1, "name": "a", "waves": ["one"], "loop": true, "release": -20})");
  const PlaybackId odd = source->Play("test", 1);
  engine.Stop(odd);
  EXPECT_EQ(engine.StatusOf(odd), PlaybackStatus::Removed);
}

TEST_F(Playing, KeepsItsPlaceWhilePaused) {
  Register(R"({"id": 1, "name": "a", "waves": ["long"]})");
  const PlaybackId id = source->Play("test", 1);
  Hear(500);
  engine.Pause(id, true);
  EXPECT_TRUE(engine.IsPaused(id));
  Hear(25);
  for (float value : Hear(2000)) ASSERT_EQ(value, 0);
  bench.Step();
  EXPECT_EQ(engine.StatusOf(id), PlaybackStatus::Playing);
  engine.Pause(id, false);
  // 46 belongs to place 575: 500 ms heard before the pause, up to 25 ms while it took hold, and
  // the 50 ms that Loudness looks ahead. The two silent seconds don't count.
  EXPECT_NEAR(Loudness(), 46, 3);
  engine.Pause(id, true);
  Hear(100);
  engine.Stop(id);
  EXPECT_EQ(engine.StatusOf(id), PlaybackStatus::Removed) << "nobody hears a fade";
}

TEST_F(Playing, MultipliesTheVolumesOfItsCategories) {
  Register(R"({"id": 1, "name": "a", "waves": ["one"], "loop": true, "categories": ["MASTER_OUT", "SFX", "UI"]})");
  source->Play("test", 1);
  EXPECT_NEAR(Loudness(), 50, 2);
  // The result is 0.5 * 0.5 * 1.5 * 0.8 = 0.3. BGM is muted but isn't among the cue's categories,
  // so it has no part in this.
  engine.SetCategoryVolume("SFX", 0.5f);
  engine.SetCategoryVolume("UI", 1.5f);
  engine.SetCategoryVolume("MASTER_OUT", 0.8f);
  engine.SetCategoryVolume("BGM", 0);
  bench.Step();
  Hear(50);
  EXPECT_NEAR(Loudness(), 30, 2);
  EXPECT_EQ(engine.CategoryVolume("UI"), 1.5f);
  source->volume = 0.5f;
  // A step and 50 ms of sound lie between a change and its measurement, so that a gradual change
  // has settled.
  bench.Step();
  Hear(50);
  EXPECT_NEAR(Loudness(), 15, 2);
}

TEST_F(Playing, GoesThroughBlocks) {
  Register(R"({"id": 1, "name": "bgm", "waves": ["long"], "blocks": [{"name": "intro", "to": 100},
              {"name": "main", "from": 500, "to": 550, "loop": true}, {"name": "end", "from": 900}]})");
  EXPECT_EQ(engine.BlockIndex("test", 1, "end"), 2);
  EXPECT_EQ(engine.BlockIndex("test", 1, "chorus"), -1);
  const PlaybackId id = source->Play("test", 1);
  EXPECT_NEAR(Loudness(), 4, 2);
  // Main repeats 50 ms, so Loudness listens just where one round ends and the next begins: 42 lies
  // between 44 at place 550 and 40 at 500.
  for (int i = 0; i < 3; ++i) EXPECT_NEAR(Loudness(), 42, 3);
  Hear(10);
  engine.SetNextBlock(id, 7);
  engine.SetNextBlock(id, 2);
  // After 410 ms main is 10 ms into a round and has 40 left. At 37 it is at place 547; at 53 the
  // last block is at 913, and at 140 the wave is over.
  const std::vector<float> heard = Hear(150);
  EXPECT_NEAR(LoudnessAt(heard, 37), 43, 3) << "the present block plays to its end";
  EXPECT_NEAR(LoudnessAt(heard, 53), 72, 3);
  EXPECT_EQ(heard[FramesOf(143)], 0);
  source->Play("test", 1, 1);
  EXPECT_NEAR(Loudness(), 42, 3);
}

// The place in `long` is heard by how loud it is.
TEST_F(Playing, EntersAnotherBlockOfTheSongWithTheNextBar) {
  // Calm and fight belong to one song, so a change between them keeps the number of the bar. Boss
  // names no song and is entered at its beginning.
  Register(R"({"id": 1, "name": "bgm", "waves": ["long"], "blocks": [
              {"name": "calm", "to": 400, "bar": 100, "loop": true, "song": "fens"},
              {"name": "fight", "from": 500, "to": 900, "bar": 100, "loop": true, "song": "fens"},
              {"name": "boss", "from": 500, "to": 900, "bar": 40, "loop": true}]})");
  const PlaybackId id = source->Play("test", 1);
  Hear(230);
  // Asking for the present block takes back the change to fight, which would have come at 300. So
  // calm reaches place 320, which gives 25.
  for (int block : {1, 0}) engine.SetNextBlock(id, block);
  EXPECT_NEAR(LoudnessAt(Hear(100), 90), 25, 3) << "it goes on where it was";
  Hear(300);
  // After 630 ms calm is at 230 in its second round, and its third bar lasts another 70 ms. Fight
  // enters at its fourth bar, 500 + 300, and is at 820 when 90 ms are heard, which gives about 65.
  engine.SetNextBlock(id, 1);
  std::vector<float> heard = Hear(150);
  EXPECT_NEAR(LoudnessAt(heard, 60), 23, 3) << "the bar isn't over";
  EXPECT_NEAR(LoudnessAt(heard, 90), 65, 3) << "the fourth bar of the song follows";
  EXPECT_NEAR(LoudnessAt(heard, 140), 69, 3);
  engine.SetNextBlock(id, 2);
  heard = Hear(100);
  EXPECT_NEAR(LoudnessAt(heard, 10), 71, 3);
  EXPECT_NEAR(LoudnessAt(heard, 50), 42, 3) << "another song begins";
  // Boss runs from 580 to 900 and wraps to 510. Its bar of 40 ms ends at 540, so calm begins after
  // 30 ms; with bars of 100 ms it would take 90.
  Hear(330);
  engine.SetNextBlock(id, 0);
  heard = Hear(100);
  EXPECT_GT(LoudnessAt(heard, 5), 40);
  EXPECT_LT(LoudnessAt(heard, 60), 10) << "its bars are shorter";
  EXPECT_EQ(engine.StatusOf(id), PlaybackStatus::Playing);
}

TEST_F(Playing, BeginsWithAnotherVerseEachTime) {
  Register(
      R"({"id": 1, "name": "bgm", "waves": ["long"], "blocks": [{"name": "all", "from": 100, "to": 600, "loop": true, "verses": [100, 400]},
              {"name": "boss", "from": 700, "to": 900, "loop": true, "verses": [700, 800]}]})");
  // Plays take turns with the verses: they begin at 100, at 400 and at 100 again. Stopping without
  // a fade keeps one play out of the next measurement.
  for (const int loudness : {11, 33, 11}) {
    const PlaybackId id = source->Play("test", 1);
    EXPECT_NEAR(Loudness(), loudness, 3);
    engine.Stop(id, false);
  }
  const PlaybackId id = source->Play("test", 1);
  Hear(200);
  EXPECT_NEAR(Loudness(), 11, 3) << "after the last verse comes the first";
  engine.SetNextBlock(id, 1);
  // The block goes on from 200 to 600 before boss takes over. This play began with its second
  // verse, so boss does too: it is heard at 850, which gives 68, then wraps to 700 and is heard at
  // 750.
  Hear(400);
  EXPECT_NEAR(Loudness(), 68, 3) << "another block has begun with its second verse, too";
  EXPECT_NEAR(Loudness(), 60, 3);
}

// The tail goes on in the wave behind the block and fades under the next one. At 150 it is at
// place 850 with half its volume, 68 / 2 = 34, plus the faint start of `silent`. At 230 it is
// over, and place 130 of `silent` gives 10.
TEST_F(Playing, LetsABlockRingOutUnderTheNext) {
  Register(R"({"id": 1, "name": "bgm", "waves": ["long"], "tail": 100, "blocks": [
              {"name": "loud", "from": 700, "to": 800}, {"name": "silent", "to": 300}]})");
  source->Play("test", 1);
  const std::vector<float> heard = Hear(300);
  EXPECT_NEAR(LoudnessAt(heard, 90), 63, 3);
  EXPECT_NEAR(LoudnessAt(heard, 150), 35, 5);
  EXPECT_NEAR(LoudnessAt(heard, 230), 10, 3);
}

TEST_F(Playing, JoinsBlocksThatAreCutAnywhere) {
  Register(R"({"id": 1, "name": "bgm", "waves": ["long"], "blocks": [{"name": "cut", "from": 500, "to": 600, "loop": true},
              {"name": "last", "from": 900, "loop": true}]})");
  const PlaybackId id = source->Play("test", 1);
  std::vector<float> heard = Hear(350);
  // The change is asked for in the middle of a round. Both stretches are joined before the
  // comparison, so the border between the two calls is checked like the seams between rounds and
  // blocks.
  engine.SetNextBlock(id, 1);
  std::ranges::copy(Hear(350), std::back_inserter(heard));
  for (size_t i = 1; i < heard.size(); ++i) ASSERT_LT(std::abs(heard[i] - heard[i - 1]), 0.07f) << "it clicks at " << i;
}

TEST_F(Playing, IsNeverTooLoudForSpeakers) {
  Register(
      R"({"id": 1, "name": "a", "waves": ["one"], "loop": true, "release": 0}, {"id": 2, "name": "b", "waves": ["one"]})");
  const PlaybackId first = source->Play("test", 1);
  EXPECT_NEAR(Loudness(), 50, 1);
  EXPECT_EQ(engine.FramesLimited(), 0);
  std::vector<float> heard;
  // Five more sounds of 0.5 begin over the loop, so the sum could reach 3. The output must stay
  // within 0.9 but also come close to it, so turning everything far down wouldn't pass.
  for (int i = 0; i < 5; ++i) {
    source->Play("test", 2);
    std::ranges::copy(Hear(13), std::back_inserter(heard));
  }
  std::ranges::copy(Hear(200), std::back_inserter(heard));
  for (float value : heard) ASSERT_LE(std::abs(value), 0.9f);
  EXPECT_GT(*std::ranges::max_element(heard), 0.85f);
  EXPECT_GT(engine.FramesLimited(), 0);
  EXPECT_NEAR(Loudness(), 50, 1) << "it is over";
  engine.Stop(first);
}

// Within 50 ms a cue is heard once, from its loudest source: the play at full volume displaces the
// one at 0.5, and another at 0.5 is refused.
TEST_F(Playing, BeginsOnceInACrowdWhereItIsLoudest) {
  Register(R"({"id": 1, "name": "a", "waves": ["one"]}, {"id": 2, "name": "a_loop", "waves": ["two"], "loop": true})");
  engine.apart = 50;
  const auto other = GameObject::Create()->AddComponent<SoundSource>();
  source->volume = 0.5f;
  const PlaybackId quiet = source->Play("test", 1), loud = other->Play("test", 1);
  EXPECT_NE(loud, invalidPlayback);
  EXPECT_EQ(source->Play("test", 1), invalidPlayback);
  EXPECT_NE(source->Play("test", 2), invalidPlayback);
  EXPECT_NE(other->Play("test", 2), invalidPlayback) << "a loop belongs to its object";
  // After 60 ms the cue may begin anew, even though its last sound is still playing.
  Hear(60);
  bench.Step();
  EXPECT_EQ(engine.StatusOf(quiet), PlaybackStatus::Removed);
  EXPECT_EQ(engine.StatusOf(loud), PlaybackStatus::Playing);
  EXPECT_NE(source->Play("test", 1), invalidPlayback);
}

// The n-th sound playing in a crowd gets 1/n of the volume, whichever cue it comes from: cues 1, 2
// and 1 share `cry` and get 1, 1/2 and 1/3. Cue 3 names no crowd and keeps 1.
TEST_F(Playing, IsSofterBehindOthersOfItsCrowd) {
  Register(
      R"({"id": 1, "name": "a", "waves": ["one"], "crowd": "cry"}, {"id": 2, "name": "b", "waves": ["two"], "crowd": "cry"},
              {"id": 3, "name": "c", "waves": ["one"]})");
  for (const int cue : {1, 2, 1, 3}) source->Play("test", cue);
  std::vector<float> volumes;
  for (const auto& sound : engine.Sounds()) volumes.push_back(sound.left);
  EXPECT_EQ(volumes, (std::vector<float>{1, 1 / 2.0f, 1 / 3.0f, 1}));
  Hear(200);
  bench.Step();
  source->Play("test", 1);
  EXPECT_EQ(engine.Sounds().back().left, 1);
}

TEST_F(Playing, StepsBackForOthers) {
  Register(R"({"id": 1, "name": "a", "waves": ["one"], "loop": true, "categories": ["BGM"]})");
  source->Play("test", 1);
  // The share scales the volume. Frequencies above `highest` are dampened, and 0 turns that off,
  // so 10000 lets the wave pass while 100 nearly silences it.
  const auto loudness = [&](float share, float highest) {
    engine.Subdue("BGM", share, highest);
    bench.Step();
    Hear(50);
    return Loudness();
  };
  EXPECT_NEAR(loudness(0.5f, 0), 25, 1);
  EXPECT_NEAR(loudness(1, 10000), 50, 1);
  EXPECT_LT(loudness(1, 100), 5) << "it swings 480 times a second";
  EXPECT_NEAR(loudness(1, 0), 50, 1);
  EXPECT_EQ(engine.CategoryVolume("BGM"), 1);
}

TEST_F(Playing, FollowsLabelsAndControls) {
  Register(R"({"id": 1, "name": "a", "waves": ["one"], "loop": true,
               "variants": [{"selector": "voice_type", "label": "soft", "wave": "two"},
                            {"selector": "voice_type", "label": "off", "volume": 0}],
               "controls": [{"name": "Distance", "points": [[0, 1], [0.5, 0.2], [1, 0.2]]}]})");
  engine.SetGlobalLabel("voice_type", "soft", true);
  EXPECT_EQ(engine.DefaultLabel("voice_type"), "soft");
  source->Play("test", 1);
  EXPECT_NEAR(Loudness(), 25, 2);
  engine.SetGlobalLabel("voice_type", "on", true);
  EXPECT_NEAR(Loudness(), 50, 2) << "running sounds follow";
  // A label of the source goes before the global one, but running sounds take it up with
  // UpdateAll, not at once.
  source->SetLabel("voice_type", "soft");
  EXPECT_NEAR(Loudness(), 50, 2);
  source->UpdateAll();
  EXPECT_NEAR(Loudness(), 25, 2);
  source->ClearLabels();
  source->UpdateAll();
  // 0.25 lies halfway between the points at 0 and 0.5, so the volume is halfway between 1 and 0.2:
  // 0.5 * 0.6 gives 30.
  source->SetControl("Distance", 0.25f);
  bench.Step();
  Hear(50);
  EXPECT_NEAR(Loudness(), 30, 2);
  engine.SetGlobalLabel("voice_type", "off", false);
  bench.Step();
  Hear(50);
  EXPECT_EQ(Loudness(), 0);
}

// The two variants for `wood` measure 50 and 25, so a pair of different ones adds up to 75. The
// first and fourth play must differ as well, which asks for strict alternation; which variant
// comes first is left open.
TEST_F(Playing, TakesTurnsWithinALabel) {
  Register(R"({"id": 1, "name": "a", "waves": ["long"],
               "variants": [{"selector": "ground", "label": "wood", "wave": "one"}, {"selector": "ground", "label": "iron", "wave": "long"},
                            {"selector": "ground", "label": "wood", "wave": "two"}]})");
  source->SetLabel("ground", "wood");
  std::vector<float> heard;
  for (int i = 0; i < 4; ++i) {
    source->Play("test", 1);
    heard.push_back(Loudness());
    Hear(200);
    bench.Step();
  }
  EXPECT_NEAR(heard[0] + heard[1], 75, 3) << "both, one after the other";
  EXPECT_NEAR(heard[0] + heard[3], 75, 3);
}

// Up to 10 away a sound is full, 15 is halfway to the farthest and gives half, and 30 is beyond
// it. Places on the second axis favour neither ear, which matters because Hear returns the left
// channel. A farthest of 0 turns the distance off.
TEST_F(Playing, GetsQuieterWithTheDistance) {
  Register(R"({"id": 1, "name": "a", "waves": ["one"], "loop": true, "nearest": 10, "farthest": 20},
              {"id": 2, "name": "music", "waves": ["one"], "loop": true, "farthest": 0})");
  source->is3D = true;
  source->listener = GameObject::Create("Ear")->AddComponent<Listener>();
  const PlaybackId sound = source->Play("test", 1);
  auto loudnessAt = [&](Vector3 place) {
    source->transform().SetPosition(place);
    bench.Step();
    Hear(50);
    return Loudness();
  };
  EXPECT_NEAR(loudnessAt({0, 8}), 50, 2);
  EXPECT_NEAR(loudnessAt({0, 15}), 25, 2);
  EXPECT_LT(loudnessAt({15, 0}), 15) << "the left ear is turned away";
  EXPECT_NEAR(loudnessAt({-15, 0}), 25, 2);
  EXPECT_EQ(loudnessAt({0, 30}), 0);
  engine.Stop(sound);
  source->Play("test", 2);
  EXPECT_NEAR(loudnessAt({0, 30}), 50, 2) << "music is everywhere";
}

TEST_F(Playing, EndsTheOldestWhenASourceIsFull) {
  // Without a release the end of the first sound shows at once; while fading it would still count
  // as playing.
  Register(R"({"id": 1, "name": "a", "waves": ["one"], "loop": true, "release": 0})");
  source->voiceLimit = 2;
  const PlaybackId first = source->Play("test", 1), second = source->Play("test", 1), third = source->Play("test", 1);
  EXPECT_EQ(engine.StatusOf(first), PlaybackStatus::Removed);
  EXPECT_EQ(engine.StatusOf(second), PlaybackStatus::Playing);
  EXPECT_EQ(engine.StatusOf(third), PlaybackStatus::Playing);
}

// The second cue has no waves, yet playing it yields a valid id, as its effect is to stop the
// category.
TEST_F(Playing, CanSilenceACategory) {
  Register(R"({"id": 1, "name": "bgm", "waves": ["one"], "loop": true, "release": 0, "categories": ["BGM"]},
              {"id": 2, "name": "quiet", "stops": ["BGM"]})");
  const PlaybackId music = source->Play("test", 1);
  const PlaybackId silence = source->Play("test", 2);
  EXPECT_NE(silence, invalidPlayback);
  EXPECT_EQ(engine.StatusOf(music), PlaybackStatus::Removed);
}

TEST_F(Playing, EndsWithItsSourceAndItsSheet) {
  Register(R"({"id": 1, "name": "a", "waves": ["one"], "loop": true})");
  source->Play("test", 1);
  // The loop would never end by itself, and its source is gone, so the engine has to end it.
  GameObject::DestroyImmediate(Ptr<GameObject>(&source->gameObject()));
  Hear(50);
  bench.Step();
  EXPECT_EQ(engine.PlayingCount(), 0);
  const auto other = GameObject::Create()->AddComponent<SoundSource>();
  const PlaybackId id = other->Play("test", 1);
  engine.UnregisterSheet("test");
  EXPECT_EQ(engine.StatusOf(id), PlaybackStatus::Removed);
  EXPECT_EQ(other->Play("test", 1), invalidPlayback);
  EXPECT_FALSE(engine.RegisterSheet("test", "/nowhere", "/nowhere"));
  EXPECT_EQ(bench.TakeErrors(), "cue sheet test: can't read /nowhere\n");
}

TEST_F(Playing, IsHeardByAnalysers) {
  Register(R"({"id": 1, "name": "a", "waves": ["one"]})");
  OutputAnalyser analyser;
  std::vector<float> pcm(32, 1.0f);
  analyser.ReadPcm(0, pcm);
  EXPECT_EQ(pcm[0], 0);
  EXPECT_TRUE(analyser.Attach(*source));
  source->Play("test", 1);
  source->Play("test", 1);
  const auto other = GameObject::Create()->AddComponent<SoundSource>();
  other->Play("test", 1);
  Hear(50);
  analyser.ReadPcm(1, pcm);
  // 32 samples cover a third of a swing and may miss the peak; 200 cover two swings. Two sounds of
  // 0.5 add up to 1, and the one from the other source would make it 1.5.
  std::vector<float> all(200);
  analyser.ReadPcm(1, all);
  EXPECT_NEAR(*std::ranges::max_element(all), 1.0f, 0.1f) << "both sounds of the source, and no other";
  Hear(100);
  analyser.ReadPcm(0, pcm);
  EXPECT_EQ(pcm[31], 0) << "silence when nothing plays";
}

// Narration, music and pooled sources wait for the ends of sounds that nobody hears.
TEST_F(Sounds, TakeTheirTimeWithoutADevice) {
  AudioEngine engine(AudioOutput::Clock);
  Register(R"({"id": 1, "name": "a", "waves": ["long"]}, {"id": 2, "name": "b", "waves": ["one"], "loop": true})");
  const auto source = GameObject::Create()->AddComponent<SoundSource>();
  const PlaybackId id = source->Play("test", 1), loop = source->Play("test", 2);
  FrameTime::timeScale = 0;  // real time counts
  // 49 steps of 20 ms make 980 ms, short of the second that `long` lasts; two more make 1020 and
  // end it.
  bench.Step(49);
  EXPECT_EQ(engine.StatusOf(id), PlaybackStatus::Playing);
  EXPECT_NEAR(static_cast<double>(engine.TimeMs(id)), 980, 21);
  bench.Step(2);
  EXPECT_EQ(engine.StatusOf(id), PlaybackStatus::Removed);
  EXPECT_EQ(engine.StatusOf(loop), PlaybackStatus::Playing);
  FrameTime::Reset();
  FrameTime::timeScale = 1;
}

TEST_F(Sounds, AreRecordedFrameByFrame) {
  AudioEngine engine(AudioOutput::Recorder);
  Register(R"({"id": 1, "name": "a", "waves": ["one"]})");
  const auto source = GameObject::Create()->AddComponent<SoundSource>();
  const std::string file = folder / "heard.wav";
  {
    // The file is complete when the recording is destroyed at the end of this scope. The ten steps
    // after it must not lengthen it.
    const SoundRecording recording(file);
    source->Play("test", 1);
    bench.Step(10);
  }
  bench.Step(10);
  std::ifstream in(file, std::ios::binary);
  const std::string bytes((std::istreambuf_iterator<char>(in)), {});
  // Ten steps of 20 ms are 10 * 960 frames of two floats, 76800 bytes, behind a header of 46. The
  // header's last four bytes, at 42, hold the size of the samples.
  ASSERT_NEAR(static_cast<double>(bytes.size()), 46 + 10 * 960 * 8, 16);
  std::vector<float> samples((bytes.size() - 46) / sizeof(float));
  std::memcpy(samples.data(), &bytes[46], samples.size() * sizeof(float));
  EXPECT_NEAR(*std::ranges::max_element(samples), 0.5f, 0.02f);
  EXPECT_EQ(samples.back(), 0);
  EXPECT_EQ(bytes.substr(0, 4) + bytes.substr(8, 8), "RIFFWAVEfmt ");
  uint32_t size = 0;
  std::memcpy(&size, &bytes[42], sizeof(size));
  EXPECT_EQ(size, bytes.size() - 46);
  EXPECT_THROW(SoundRecording("/nowhere/heard.wav"), IoError);
}

TEST_F(Sounds, ComeFromSpeakersOnAThreadOfTheirOwn) {
  // Set before the engine exists, since SDL reads the variable when its audio starts. The dummy
  // driver needs no sound card.
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  AudioEngine engine(AudioOutput::Speakers);
  Register(R"({"id": 1, "name": "a", "waves": ["one"]}, {"id": 2, "name": "b", "waves": ["long"], "loop": true})");
  const auto source = GameObject::Create()->AddComponent<SoundSource>();
  const PlaybackId id = source->Play("test", 1);
  // Starts, stops and changes volumes while another thread renders, until the first sound has
  // ended. The limit of 5000 rounds keeps a stuck engine from holding up the test forever.
  for (int i = 0; i < 5000 && engine.StatusOf(id) == PlaybackStatus::Playing; ++i) {
    engine.Stop(source->Play("test", 2));
    engine.SetCategoryVolume("MASTER_OUT", static_cast<float>(i % 3));
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
    bench.Step();
  }
  EXPECT_EQ(engine.StatusOf(id), PlaybackStatus::Removed);
}

TEST_F(Sounds, StandStillWhileNobodyListensAndGoOnThen) {
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  AudioEngine engine(AudioOutput::Speakers);
  Register(R"({"id": 1, "name": "a", "waves": ["long"], "loop": true})");
  const PlaybackId id = GameObject::Create()->AddComponent<SoundSource>()->Play("test", 1);
  // Tells whether the sound moves on within 100 tries of 2 ms. Steps of 0 add no time, so progress
  // has to come from the audio thread.
  const auto passes = [&] {
    const int64_t before = engine.TimeMs(id);
    for (int i = 0; i < 100 && engine.TimeMs(id) == before; ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
      MainLoop::Step(0);  // only a sound card takes time
    }
    return engine.TimeMs(id) > before;
  };
  for (const bool isSuspended : {false, true, false}) {
    engine.SetSuspended(isSuspended);
    EXPECT_EQ(passes(), !isSuspended);
  }
}

TEST_F(Sounds, TakeTheirTimeWhereThereAreNoSpeakers) {
  // SDL has no driver of this name, so no device opens and the main loop's time counts instead:
  // ten steps make 200 ms, and `one` is over after 100.
  setenv("SDL_AUDIODRIVER", "none of these", 1);
  AudioEngine engine(AudioOutput::Speakers);
  Register(R"({"id": 1, "name": "a", "waves": ["one"]})");
  const auto source = GameObject::Create()->AddComponent<SoundSource>();
  const PlaybackId id = source->Play("test", 1);
  bench.Step(10);
  EXPECT_EQ(engine.StatusOf(id), PlaybackStatus::Removed);
}

TEST(Silence, IsWhatSourcesPlayWithoutAnEngine) {
  const Bench bench;
  const auto source = GameObject::Create()->AddComponent<SoundSource>();
  EXPECT_EQ(source->Play("test", 1), invalidPlayback);
  source->Stop();
  source->Pause(true);
  source->UpdateAll();
  EXPECT_EQ(source->status(), SourceStatus::Stopped);
}

}  // namespace
}  // namespace zarn

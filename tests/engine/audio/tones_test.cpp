/*
 * Tests of rendered tones, judged by measuring the sound rather than by comparing stored samples.
 * A ToneWave is rendered, Heard turns the result into interleaved stereo, and Loudness or PitchAt
 * measures stretches of it. Positions are given in milliseconds: 48 frames each, so 96 values of
 * the interleaved data. Music is probed well inside the notes, so that attacks and releases don't
 * disturb the measurement.
 */
#include "engine/audio/pack/tones.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <numbers>
#include <utility>

#include "engine/audio/pack/instruments.h"
#include "engine/audio/pack/loudness.h"
#include "engine/audio/pack/room.h"
#include "engine/audio/pack/vorbis_encoder.h"
#include "engine/audio/wave_bank.h"

namespace zarn {
namespace {

// Gives left and right in turn, scaled from 16 bits to between -1 and 1. The loop starts at the
// number of channels: a mono value is pushed twice (i = 1, 2), a stereo value once (i = 2).
std::vector<float> Heard(const Samples& samples) {
  std::vector<float> stereo;
  for (int16_t value : samples.values) {
    for (int i = samples.channels; i <= 2; ++i) stereo.push_back(static_cast<float>(value) / 32768);
  }
  return stereo;
}

// A sine of amplitude 0.1 on both sides measures -20. In the second half the right side is silent,
// which halves the power there, so the mean power is (1 + 0.5) / 2 = 0.75, and 10 * log10(0.75) =
// -1.25 gives -21.25.
TEST(Loudness, IsThatOfTheStandard) {
  std::vector<float> stereo;
  for (int i = 0; i < 2 * framesPerSecond; ++i) {
    const float value = 0.1f * std::sin(2 * std::numbers::pi_v<float> * 997 * static_cast<float>(i) / framesPerSecond);
    stereo.insert(stereo.end(), {value, i < framesPerSecond ? value : 0});
  }
  const Loudness loudness(stereo);
  EXPECT_NEAR(loudness.loudest, -20, 0.1f);
  EXPECT_NEAR(loudness.average, -21.25f, 0.1f) << "one side is half";
}

TEST(Tones, AreAsLoudAsTheyAreToBe) {
  using Tone = ToneWave::Tone;
  using enum ToneWave::Shape;
  // These are hard to level: very short ones, noise, one that is nearly silent before levelling,
  // and one that sounds on one side.
  for (const Tone& tone :
       {Tone{.pitch = 60, .ms = 900}, Tone{.shape = Noise, .ms = 30}, Tone{.shape = Pluck, .ms = 300, .volume = 0.01f},
        Tone{.shape = Noise, .ms = 60, .cut = 300, .ring = 20}, Tone{.ms = 200, .side = -1}}) {
    for (const float aim : {-16.0f, -28.0f}) {
      ToneWave wave{.loudness = aim, .room = 0.3f, .tones = {tone}};
      const std::vector<float> heard = Heard(wave.Render());
      EXPECT_NEAR(Loudness(heard).loudest, aim, 0.3f) << tone.ms;
      EXPECT_LT(std::ranges::max(heard), 1) << tone.ms;
    }
  }
}

// Walls answer some notes louder than others; in music it mustn't be heard.
TEST(Rooms, StressNoNote) {
  for (int note = 0; note < 40; ++note) {
    const float hertz = 110 * std::exp2(static_cast<float>(note) / 12);
    std::vector<float> held;
    for (int i = 0; i < 3 * framesPerSecond / 2; ++i) {
      held.insert(held.end(), 2,
                  0.3f * std::sin(2 * std::numbers::pi_v<float> * hertz * static_cast<float>(i) / framesPerSecond));
    }
    std::vector<float> heard = held;
    AddRoom(heard, 0.22f, 2000);
    // Counted in interleaved values, this is one second. Skipping it gives the echoes time to
    // build up, and leaves half a second to compare.
    const auto later = static_cast<int64_t>(framesPerSecond) * 2;
    const float more =
        Loudness({heard.begin() + later, heard.end()}).average - Loudness({held.begin() + later, held.end()}).average;
    // The room may change a held note by -3 to +6, whatever its pitch.
    EXPECT_NEAR(more, 1.5f, 4.5f) << hertz;
  }
}

// The last note goes on over the beginning, as loud as if there were no end.
TEST(Tones, GoRoundWithoutASeam) {
  // Four beats of 100 ms fill the round of 400 ms exactly, so the 250 ms release of the last note
  // has to sound over the start. Another 20 ms of the beginning follow, which makes 420 ms in all.
  const ToneWave wave{.tones = {{.attack = 50, .release = 250, .side = 0.1f, .notes = "A4 A4 A4 A4", .beat = 100}},
                      .rounds = {{.ms = 400, .loudness = -20, .again = 20}}};
  const std::vector<float> heard = Heard(wave.Render());
  ASSERT_EQ(heard.size(), 2u * 420 * 48);
  const auto loudnessFrom = [&](int ms) {
    const auto from = heard.begin() + ms * 96;
    return Loudness({from, from + 100 * 96}).average;
  };
  for (const int ms : {100, 200, 300}) EXPECT_NEAR(loudnessFrom(ms), loudnessFrom(0), 0.5f) << ms;
  // Two values back is the same side one frame earlier, so a click at the seam would show as a
  // large step.
  for (size_t i = 2; i < heard.size(); ++i) ASSERT_LT(std::abs(heard[i] - heard[i - 2]), 0.05f) << i / 96;
}

// By how often it rises through 0 in 200 ms.
int PitchAt(const std::vector<float>& heard, int ms) {
  int rises = 0;
  // Looks at the left side only and reads one frame beyond the 200 ms. One rise more or less
  // changes the result by 5, hence the tolerance of 5 in the tests.
  for (int i = ms * 48; i < (ms + 200) * 48; ++i) rises += heard[2 * i] < 0 && heard[2 * i + 2] >= 0;
  return rises * 5;
}

TEST(Tones, PlayLinesOfMusic) {
  // With beats of 400 ms, A4 sounds from 0, the rest lasts from 400 to 800, A#5 takes one and a
  // half beats to 1400, and C3 follows.
  ToneWave wave{.tones = {{.release = 10, .notes = "A4 - A#5:1.5 C3", .beat = 400}}};
  const std::vector<float> heard = Heard(wave.Render());
  EXPECT_NEAR(PitchAt(heard, 100), 440, 5);
  EXPECT_EQ(PitchAt(heard, 500), 0);
  EXPECT_NEAR(PitchAt(heard, 1100), 932, 5);
  EXPECT_NEAR(PitchAt(heard, 1500), 131, 5);
  for (const char* wrong : {"H4", "A", "A##4", "4A", "A4:x"}) {
    wave.tones[0].notes = wrong;
    EXPECT_THROW(wave.Render(), WaveError) << wrong;
  }
}

TEST(Tones, PlayRecordedNotesAtAnyPitch) {
  namespace fs = std::filesystem;
  const fs::path folder = "/tmp/instruments_" + std::to_string(getpid());
  fs::create_directories(folder / "pipe");
  for (const auto& [note, pitch] : {std::pair("A4", 440.0f), {"A5", 880.0f}}) {
    // Just two notes are recorded. The b5 and C4 played below have no recording of their own and
    // must come from one at another pitch.
    const ToneWave pipe{.tones = {{.pitch = pitch, .ms = 900}}};
    std::ofstream(folder / "pipe" / (std::string(note) + ".ogg"), std::ios::binary) << EncodeWave(pipe.Render());
  }
  const Instruments instruments(folder);
  ToneWave wave{.tones = {{.release = 10, .notes = "A4 - b5 C4", .beat = 400, .instrument = "pipe"}}};
  const std::vector<float> heard = Heard(wave.Render(&instruments));
  EXPECT_NEAR(PitchAt(heard, 100), 440, 5);
  EXPECT_EQ(PitchAt(heard, 550), 0);
  EXPECT_NEAR(PitchAt(heard, 900), 988, 5);
  EXPECT_NEAR(PitchAt(heard, 1300), 262, 5);
  const auto loudestFrom = [&](int ms) {
    return *std::max_element(heard.begin() + ms * 96, heard.begin() + (ms + 200) * 96);
  };
  EXPECT_LT(loudestFrom(900), 0.9f * loudestFrom(100)) << "small letters are softer";
  // No folder of this name was written, so rendering has to throw instead of staying silent.
  wave.tones[0].instrument = "drum";
  EXPECT_THROW(wave.Render(&instruments), WaveError);
  fs::remove_all(folder);
}

}  // namespace
}  // namespace zarn

/*
 * Tests the way of a sound from rendered samples through Vorbis and a wave bank file back to
 * samples. Sine makes the input, EncodeWave compresses it, WaveBank::Write joins the waves into
 * the bytes of a bank, and Save puts these on disk and opens them. Readers from Open are then
 * compared with the input. The other tests damage the bytes at different depths and expect an
 * error rather than a crash.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <cmath>
#include <filesystem>
#include <fstream>

#include "engine/audio/media_file.h"
#include "engine/audio/ogg_pages.h"
#include "engine/audio/pack/tones.h"
#include "engine/audio/pack/vorbis_encoder.h"
#include "engine/audio/wave_bank.h"

namespace zarn {
namespace {

// No attack and no release, so the volume is the same from the first frame to the last.
Samples Sine(int ms) {
  ToneWave wave;
  wave.tones.push_back({.pitch = 480, .ms = ms, .attack = 0, .release = 0});
  return wave.Render();
}

TEST(Tones, BeginAndEndSoftly) {
  ToneWave wave;
  wave.tones.push_back({.pitch = 480, .ms = 100, .attack = 20, .release = 40});
  const Samples sound = wave.Render();
  const auto loudest = [&](int from, int to) {  // ms
    int most = 0;
    // The sound lasts 100 ms, so a hundredth of its frames is one millisecond. Indexing the values
    // by frame relies on the sound being mono.
    const int64_t each = sound.Frames() / 100;
    for (int64_t i = from * each; i < to * each; ++i)
      most = std::max<int>(most, std::abs(sound.values[static_cast<size_t>(i)]));
    return most;
  };
  // Full volume lies between the attack, which ends at 20 ms, and the release, which starts at 60.
  const int whole = loudest(20, 60);
  EXPECT_LT(loudest(0, 5), whole / 2);
  EXPECT_GT(loudest(62, 70), whole / 2);
  EXPECT_LT(loudest(95, 100), whole / 4);
}

class WaveBanks : public testing::Test {
 protected:
  ~WaveBanks() override { std::filesystem::remove(file); }
  WaveBank Save(const std::string& bytes) {
    // The temporary stream is closed at the end of this statement, so the bytes are on disk before
    // the bank reads them. Each call overwrites the same file.
    std::ofstream(file, std::ios::binary) << bytes;
    return WaveBank(file);
  }
  const std::string file = "/tmp/wave_test_" + std::to_string(getpid());
};

class WavesWithKey : public WaveBanks, public testing::WithParamInterface<const char*> {};
INSTANTIATE_TEST_SUITE_P(All, WavesWithKey, testing::Values("", "12345678901234567"));

TEST_P(WavesWithKey, ReadExactlyTheFramesThatWereWritten) {
  const Samples shortWave = Sine(101), longWave = Sine(3000);
  // The same sound encoded in parts that end at these frames. It must read like the one encoded
  // whole, also across the borders.
  const std::string parts = EncodeWave(longWave, 0.4f, {1500, 96'000, longWave.Frames()});
  WaveBank bank = Save(
      WaveBank::Write({{"short", EncodeWave(shortWave)}, {"long", EncodeWave(longWave)}, {"parts", parts}}, GetParam()));
  // The key is shared by the whole program: it has to be set before the first Open and is cleared
  // at the end for the tests that follow.
  MediaFile::key = GetParam();
  ChannelBuffer buffer;
  for (const auto& [name, samples] : {std::pair{"short", shortWave}, {"long", longWave}, {"parts", longWave}}) {
    const auto reader = bank.Open(name);
    ASSERT_EQ(reader->Length(), samples.Frames()) << name;
    EXPECT_EQ(bank.OpenSilent(name)->Length(), samples.Frames());
    // The start, a jump ahead, the last 500 frames and a jump back, all with one reader, so that
    // seeking in both directions is tested.
    for (int64_t from : {int64_t{0}, int64_t{1234}, samples.Frames() - 500, int64_t{77}}) {
      // AddTo mixes into what is there, so the buffer is cleared for each read.
      const Channels read = buffer.Clear(500);
      reader->AddTo(read, 500, from, {1, 0.5f});
      float worst = 0;
      for (int i = 0; i < 500; ++i) {
        const float wanted = samples.values[static_cast<size_t>(from + i)] / 32768.0f;
        worst = std::max({worst, std::abs(read.left[i] - wanted), std::abs(read.right[i] - wanted / 2)});
      }
      // Vorbis is lossy: lengths must match exactly, values only nearly.
      EXPECT_LT(worst, 0.08f) << name << " from " << from;
    }
  }
  EXPECT_EQ(bank.Open("missing"), nullptr);
  MediaFile::key.clear();
}

TEST_F(WaveBanks, RefuseDamagedFiles) {
  const std::string bytes = WaveBank::Write({{"a", EncodeWave(Sine(50))}});
  // Cuts at each of the first 64 sizes, including an empty file, then at every 97th to save time.
  for (size_t size = 0; size < bytes.size(); size += size < 64 ? 1 : 97) {
    EXPECT_THROW(Save(bytes.substr(0, size)), Error) << size;
  }
  std::string broken = bytes;
  // The damage starts behind the beginning of the bank, which must still load. The error comes
  // when the wave is opened.
  for (size_t i = 60; i < broken.size(); i += 3) broken[i] = 'x';
  WaveBank bank = Save(broken);
  EXPECT_THROW(bank.Open("a"), WaveError);
}

// Gives a stream another serial number by changing its first byte in each page, which is what
// tells joined streams apart. The checksum of a page covers this byte, so it has to be made anew.
std::string WithSerial(std::string ogg, char serial) {
  constexpr size_t place = 14;  // in the head of a page
  for (size_t at = 0; (at = ogg.find("OggS", at)) != ogg.npos; at += place) ogg[at + place] = serial;
  return WithChecksums(ogg);
}

TEST_F(WaveBanks, RefuseFilesWhosePartsDiffer) {
  const Samples mono = Sine(50), stereo{2, std::vector<int16_t>(9600)};
  const std::string one = WithSerial(EncodeWave(mono), 2), two = EncodeWave(stereo);
  EXPECT_THROW(WaveBank::Write({{"a", two + one}}), WaveError);
  // Parts with the same number of channels may be joined, and their lengths add up: 4800 + 4800
  // frames.
  EXPECT_EQ(FramesOfWave(two + WithSerial(two, 2)), 2 * stereo.Frames());
}

// The heads of a wave describe its decoder.
TEST_F(WaveBanks, SurviveHeadsThatMakeNoSense) {
  const std::string ogg = EncodeWave(Sine(3000));
  constexpr size_t heads = 4000;
  for (size_t i = 60; i < heads; i += 5) {
    std::string odd = ogg;
    // Flips a single bit. With fresh checksums the page still counts as whole, so the damage
    // reaches the decoder.
    odd[i] ^= 0x10;
    try {
      const auto reader = Save(WaveBank::Write({{"a", WithChecksums(odd)}})).Open("a");
      ChannelBuffer read;
      for (const int64_t from : {0, 70'000, 1000}) {
        // Odd heads may also change the length, so reads beyond the end are left out. Either sound
        // or a WaveError will do here.
        if (from + 500 <= reader->Length()) reader->AddTo(read.Clear(500), 500, from, {1, 1});
      }
    } catch (const WaveError&) {
    }
  }
}

}  // namespace
}  // namespace zarn

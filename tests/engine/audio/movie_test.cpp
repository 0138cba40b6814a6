/*
 * Tests reading movies from files and playing them. The Movies tests encode a small Theora movie,
 * save it and compare painted pixels with the brightness they put in, also after encrypting or
 * damaging the bytes. The Players tests use a JSON description instead, whose red tells the frame,
 * and move a MoviePlayer on by stepping the bench and then calling its Update. Status changes are
 * collected as notes, so a test can compare their whole order.
 */
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include "engine/audio/media_file.h"
#include "engine/audio/movie_encoder.h"
#include "engine/audio/movie_player.h"
#include "engine/audio/ogg_pages.h"
#include "engine/bench.h"

namespace zarn {
namespace {

class Movies : public testing::Test {
 protected:
  ~Movies() override { std::filesystem::remove(file); }
  void Save(const std::string& bytes) const { std::ofstream(file, std::ios::binary) << bytes; }

  // The process id keeps tests that run at the same time from sharing a file.
  const std::string file = "/tmp/movie_test_" + std::to_string(getpid()) + ".usm";
  Bench bench;
};

// Noise makes frames large, so that some go over the end of a page.
TEST_F(Movies, FindEveryFrame) {
  constexpr int frames = 60;
  Save(EncodeMovie(64, 48, frames, false,
                   [](int frame, int x, int y) { return y < 24 ? frame * 4 : (x * 37 + y * 101 + frame * 59) % 256; }));
  const auto movie = OpenMovie(file);
  EXPECT_EQ(movie->Info().frames, frames);
  EXPECT_EQ(movie->Info().fpsN, 25);
  std::vector<uint8_t> pixels(64 * 48 * 4);
  // The order mixes single steps, repeats, jumps back and the borders of key frames at 8 and 16.
  for (int frame : {0, 1, 2, 30, 29, 59, 7, 8, 9, 15, 17, 58, 0, 40, 12}) {
    movie->GoTo(frame);
    movie->Paint(pixels);
    // Painted rows run from the bottom up: row 40 of 48 is y = 7, in the even upper part. Its
    // brightness grows by 4 a frame, so a margin of 1 tells neighbours apart.
    const size_t upper = (40 * 64 + 32) * 4;
    EXPECT_NEAR(pixels[upper], frame * 4, 1) << frame;
    EXPECT_EQ(pixels[upper + 3], 255);
  }
}

TEST_F(Movies, HoldTransparencyInTheirLowerHalf) {
  // The upper half is the picture, the lower half its alpha. So 64 rows show as 32, with pixel 4
  // transparent and pixel 28 opaque.
  Save(EncodeMovie(32, 64, 2, true, [](int, int x, int y) { return y < 32 ? 200 : x < 16 ? 0 : 255; }));
  const auto movie = OpenMovie(file);
  EXPECT_EQ(movie->Info().height, 32);
  std::vector<uint8_t> pixels(32 * 32 * 4);
  movie->GoTo(0);
  movie->Paint(pixels);
  EXPECT_NEAR(pixels[4 * 4], 200, 2);
  EXPECT_NEAR(pixels[4 * 4 + 3], 0, 3);
  EXPECT_NEAR(pixels[28 * 4 + 3], 255, 3);
}

TEST_F(Movies, CanBeEncrypted) {
  const std::string key = "12345678901234567";
  const std::string plain =
      EncodeMovie(64, 48, 60, false, [](int frame, int x, int y) { return (x * 37 + y * 101 + frame * 59) % 256; });
  const auto paint = [this](int frame) {
    std::vector<uint8_t> pixels(64 * 48 * 4);
    const auto movie = OpenMovie(file);
    movie->GoTo(frame);
    movie->Paint(pixels);
    return pixels;
  };
  Save(plain);
  const auto early = paint(1), late = paint(50);
  Save(MediaFile::Encrypt(plain, key));
  EXPECT_THROW(paint(1), IoError) << "without a key";
  MediaFile::key = "76543210987654321";
  EXPECT_THROW(paint(1), MovieError);
  MediaFile::key = key;
  EXPECT_EQ(paint(1), early);
  EXPECT_EQ(paint(50), late);
  // The key is shared by all movies of the process, so it must not stay set for the tests that
  // follow.
  MediaFile::key.clear();
}

TEST_F(Movies, SurviveDamage) {
  const std::string whole = EncodeMovie(64, 48, 30, false, [](int frame, int x, int) { return (frame * 8 + x) % 256; });
  std::vector<uint8_t> pixels(64 * 48 * 4);
  // A file cut off anywhere may fail with a MovieError or open with fewer frames; another
  // exception would fail the test.
  for (size_t size = 0; size < whole.size(); size += 211) {
    Save(whole.substr(0, size));
    try {
      const auto movie = OpenMovie(file);
      for (int frame : {5, 29, 2}) movie->GoTo(frame);
      movie->Paint(pixels);
    } catch (const MovieError&) {
    }
  }
  std::string broken = whole;
  for (size_t i = 4000; i < broken.size(); i += 501) broken[i] ^= 0x55;
  Save(broken);
  // No exception is caught here, so opening and seeking have to get over the changed bytes.
  const auto movie = OpenMovie(file);
  for (int frame = 0; frame < 30; ++frame) movie->GoTo(frame);
  movie->Paint(pixels);

  std::string empty = EncodeMovie(64, 48, 1, false, [](int, int, int) { return 0; });
  // An Ogg page has a header of 27 bytes, whose last one counts the entries of the segment table
  // behind it. The packet starts after both, and its second byte is changed.
  const size_t lastPage = empty.rfind("OggS"), segments = static_cast<uint8_t>(empty[lastPage + 26]);
  empty[lastPage + 27 + segments + 1] = 0x70;  // bits that no frame has
  // The checksums are renewed, or the page could be dropped before its odd bits are read.
  Save(WithChecksums(empty));
  OpenMovie(file)->Paint(pixels);
}

// Its first page tells the size, in blocks of 16 pixels.
TEST_F(Movies, RefuseMorePixelsThanAnybodyShows) {
  std::string movie = EncodeMovie(64, 48, 1, false, [](int, int, int) { return 0; });
  // The first page has one segment, so its packet starts at 27 + 1. At 10 and 12 stand the high
  // bytes of the width and height in blocks: 8 * 256 + 4 blocks make 32832 pixels.
  constexpr size_t head = 28;
  movie[head + 10] = movie[head + 12] = 8;  // 32768 and more
  for (const std::string& bytes : {WithChecksums(movie), std::string(R"({"width": 10000, "height": 10000})")}) {
    Save(bytes);
    EXPECT_THAT([this] { OpenMovie(file); }, testing::ThrowsMessage<MovieError>("a movie of too many pixels"));
  }
}

// Ten frames of a tenth of a second; the bench's frames take 20 ms.
class Players : public Movies {
 protected:
  void SetUp() override {
    Save(R"({"width": 4, "height": 2, "frames": 10, "fps": 10, "to": [0.9, 0, 0]})");
    player->SetFile(file);
    player->onStatus = [this](MovieStatus status) {
      constexpr const char* names[] = {"Stopped", "Preparing", "Ready", "Playing", "Ended", "Stopping", "Error"};
      EXPECT_TRUE(isUpdating) << "whoever calls it isn't ready for this";
      Bench::Note(names[static_cast<int>(status)]);
    };
  }
  // The flag is up during the player's Update alone, so a status reported from Start or Stop, for
  // instance, fails the test.
  void Update(int frames = 1) {
    for (int i = 0; i < frames; ++i) {
      Bench::Step();
      isUpdating = true;
      player->Update();
      isUpdating = false;
    }
  }
  // Gives the shown frame's number within the ten, as frame 3 has a red of 0.3, or -1 when there
  // is no picture yet.
  int Red() {
    Material material{Ref<Shader>()};
    if (!player->UpdateMaterial(material)) return -1;
    return static_cast<int>(std::lround(Cast<Texture2D>(material.GetTexture("_MainTex"))->GetPixel(0, 0).r * 10));
  }

  Ref<MoviePlayer> player = MakeRef<MoviePlayer>();
  bool isUpdating = false;
};

TEST_F(Players, PlayInRealTimeToTheEnd) {
  FrameTime::timeScale = 0;
  player->Prepare();
  EXPECT_EQ(Red(), -1);
  Update(3);
  EXPECT_EQ(Bench::TakeNotes(), "Ready");
  EXPECT_EQ(player->Info()->frames, 10);
  EXPECT_EQ(Red(), 0);
  player->Start();
  // One update starts the movie, and 15 more take 300 ms, which is three frames.
  Update(1 + 15);
  EXPECT_EQ(player->FrameNumber(), 3);
  EXPECT_EQ(Red(), 3);
  player->Pause(true);
  Update(50);
  EXPECT_EQ(player->FrameNumber(), 3);
  player->Pause(false);
  Update(50);
  EXPECT_EQ(Bench::TakeNotes(), "Playing Ended");
  EXPECT_EQ(Red(), 9);
  FrameTime::timeScale = 1;
}

TEST_F(Players, GoOnCountingInALoop) {
  player->loop = true;
  player->Start();
  // 125 updates take 2.5 seconds, or 25 frames. The number doesn't wrap, but the picture does: 25
  // % 10 = 5.
  Update(1 + 25 * 5);
  EXPECT_EQ(player->FrameNumber(), 25);
  EXPECT_EQ(Red(), 5);
  EXPECT_EQ(Bench::TakeNotes(), "Ready Playing");
}

TEST_F(Players, SeekOnceTheyHaveStopped) {
  player->Start();
  Update(10);
  player->StopForSeek();
  EXPECT_EQ(player->status(), MovieStatus::Stopping);
  Update();
  EXPECT_EQ(player->status(), MovieStatus::Stopped);
  player->Seek(7);
  player->Start();
  player->Pause(true);
  Update(20);
  EXPECT_EQ(player->FrameNumber(), 7);
  EXPECT_EQ(Red(), 7);
  EXPECT_EQ(Bench::TakeNotes(), "Ready Playing Stopped Ready Playing");
  player->StopForSeek();
  Update();
  player->Start();
  Update();
  EXPECT_EQ(player->FrameNumber(), 0) << "a seek holds for one start";
}

TEST_F(Players, LeaveOutFramesToKeepUpButNotTooMany) {
  player->loop = true;
  player->maxFrameDrop = 2;
  player->Start();
  Update();
  // The limit is raised so that a step of a whole second isn't cut short. The first step makes
  // frame 2 due, leaving out one. The second makes 12 due, but with two left out at most the
  // player gets from 2 to 5.
  FrameTime::maximumDeltaTime = 10;
  MainLoop::Step(0.2);
  player->Update();
  EXPECT_EQ(player->FrameNumber(), 2);
  MainLoop::Step(1);
  player->Update();
  EXPECT_EQ(player->FrameNumber(), 5);
  FrameTime::Reset();
  FrameTime::maximumDeltaTime = 1.0f / 3;
}

TEST_F(Players, TellOfMissingMovies) {
  player->SetFile("/nowhere.usm");
  player->Start();
  Update(2);
  EXPECT_EQ(Bench::TakeNotes(), "Error");
  EXPECT_EQ(bench.TakeErrors(), "/nowhere.usm: can't read /nowhere.usm\n");
}

}  // namespace
}  // namespace zarn

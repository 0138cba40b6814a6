/*
 * Tests the recording of battle traces and the files made from them. FSP_TRACK adds a call id and
 * its values to the current frame, EnterTrackFrame starts the next frame, and CreateTrackFile
 * collects the frames still held. The later tests follow such a file through its byte layout,
 * compression, reading back, printing with a table of calls and upload. The recorder and the log
 * are static, so the fixture starts them before each test and resets them afterwards.
 */
#include <gtest/gtest.h>
#include <stdlib.h>

#include <filesystem>
#include <fstream>

#include "engine/core/text.h"
#include "engine/core/type.h"
#include "framework/native/host_files.h"
#include "math/online_battle.h"
#include "math/trace/codec.h"
#include "math/trace/debuger.h"
#include "math/trace/fsp_debuger.h"
#include "math/trace/gzip.h"
#include "math/trace/log_track_file.h"
#include "math/trace/log_track_statistics.h"
#include "math/trace/request_server.h"
#include "net/transport/http_request.h"

namespace zarn {
namespace {

using LogTrack::Gunzip;
using LogTrack::Gzip;
using LogTrack::LogTrackFile;
using LogTrack::LogTrackFrame;
using LogTrack::LogTrackPdbFile;
using Moxa::Native::IO;

// As the upper bound of a range it lets Open read a file to its end.
constexpr int32_t lastFrame = INT32_MAX;

class TraceTest : public testing::Test {
 protected:
  TraceTest() {
    // mkdtemp writes the folder's real name over the X's, so this must be an array that can be
    // changed.
    char name[] = "/tmp/traceXXXXXX";
    Moxa::Native::HostFolders::writable = folder = mkdtemp(name);
    LogTrack::Debuger::EnableLog = false;
    FSPDebuger::BeginTrack();
  }
  ~TraceTest() {
    // These switches are static and would otherwise stay on for tests outside this fixture.
    FSPDebuger::TempLogTrack = FSPDebuger::EnableLogTrackInternal = false;
    LogTrack::Debuger::EnableLog = true;
    std::filesystem::remove_all(folder);
  }

  static std::vector<LogTrackFrame> Frames() { return FSPDebuger::CreateTrackFile("r1").frames; }

  Bench bench;
  std::string folder;
};

TEST_F(TraceTest, KeepsTheLastFrames) {
  FSP_TRACK(5);  // before the first frame
  for (const int32_t frame : {100, 101, 102}) {
    FSPDebuger::EnterTrackFrame(frame);
    FSP_TRACK(5);
    FSP_TRACK(5, 7, int64_t{-1});
  }
  const std::vector<LogTrackFrame> frames = Frames();
  // Only the two latest frames are held, so entering 102 drops 100.
  ASSERT_EQ(frames.size(), 2u);
  EXPECT_EQ(frames[0].frameIndex, 101);
  EXPECT_EQ(frames[1].frameIndex, 102);
  // An item is the call's id shifted left by 4, plus the number of its values: 5 << 4 is 80, and
  // with two values 82.
  EXPECT_EQ(frames[1].items, (std::vector<uint16_t>{80, 82}));
  EXPECT_EQ(frames[1].args, (std::vector<int64_t>{7, -1}));
}

TEST_F(TraceTest, WritesEveryKindOfValueAsNumbers) {
  FSPDebuger::EnterTrackFrame(1);
  // 4095 is the largest id that fits the 12 bits above the count. Vectors spread into their parts,
  // so these seven arguments become 1+1+1+1+2+3+1 = 10 values.
  FSP_TRACK(4095, true, uint32_t{4000000000}, -2.9f, Fp(1), Fp2(1, -1), Fp3(0, 0, 1), LogLevel::Error);
  constexpr int64_t one = Fp::ONE;
  EXPECT_EQ(Frames()[0].args, (std::vector<int64_t>{1, 4000000000, -2, one, one, -one, 0, 0, one, 3}));
  EXPECT_EQ(Frames()[0].items[0], 4095 << 4 | 10);
}

TEST_F(TraceTest, ComputesNoValuesWhileItIsOff) {
  FSPDebuger::EnterTrackFrame(1);
  int computed = 0;
  PvpDefine::CloseLogTrack();
  // The arguments must not be evaluated while tracking is off, so a trace call costs little then,
  // and side effects in its arguments don't happen.
  FSP_TRACK(1, ++computed);
  EXPECT_EQ(computed, 0);
  PvpDefine::OpenLogTrack();
  FSP_TRACK(1, ++computed);
  EXPECT_EQ(computed, 1);
  FSPDebuger::EndTrack();
  // After EndTrack, entering a frame adds none, hence still one frame.
  FSPDebuger::EnterTrackFrame(2);
  EXPECT_EQ(Frames().size(), 1u) << "what was recorded stays";
}

TEST_F(TraceTest, StoresGrowInStepsAndStay) {
  // The comma makes EnterTrackFrame run first, so that the frame's store exists when its size is
  // read.
  const int32_t before = (FSPDebuger::EnterTrackFrame(1), FSPDebuger::GetRealUsedMemorySize());
  EXPECT_EQ(before, 6000 * 2 + 16000 * 8);
  // One record more than the 6000 that fit at first, which makes the store grow by 1500 items of 2
  // bytes.
  for (int i = 0; i < 6001; ++i) FSP_TRACK(1);
  EXPECT_EQ(FSPDebuger::GetRealUsedMemorySize(), before + 1500 * 2);
  FSPDebuger::EnterTrackFrame(2);
  FSPDebuger::EnterTrackFrame(3);
  // Frame 2 got a second store of the first size, and frame 3 reuses the grown one: 2 * 140000 +
  // 3000 bytes. Its old records are gone, as the next check shows.
  EXPECT_EQ(FSPDebuger::GetRealUsedMemorySize(), 2 * before + 1500 * 2) << "the first frame's store serves again";
  EXPECT_EQ(Frames()[1].items.size(), 0u);
}

TEST_F(TraceTest, ItsLogIsSavedAsSoonAsThereIsAPlace) {
  using LogTrack::Debuger;
  // A plain file where the log's folder should be makes the first save fail.
  std::ofstream(folder + "/taken") << "no folder";
  Debuger::LogFileDir = folder + "/taken";
  Debuger::EnableSave = true;
  Debuger::LogWarning("lost");
  EXPECT_NE(bench.TakeErrors(), "");
  // Once the folder is usable saving works again, but the line that failed isn't written later.
  Debuger::LogFileDir = folder + "/logs";
  Debuger::LogWarning("kept");
  Debuger::EnableSave = false;
  std::ifstream file(Debuger::LogFileDir + "/" + Debuger::LogFileName);
  const std::string text{std::istreambuf_iterator(file), {}};
  EXPECT_EQ(text.find("lost"), std::string::npos);
  EXPECT_NE(text.find("kept"), std::string::npos);
}

class Console : public LogTrack::IDebugerConsole {
 public:
  void Log(std::string_view msg, Ptr<Object>) override { (lines += msg) += '|'; }
  void LogWarning(std::string_view msg, Ptr<Object>) override { ((lines += "W ") += msg) += '|'; }
  // GoogleTest's FAIL returns from the function, which is allowed here because it returns void.
  void LogError(std::string_view, Ptr<Object>) override { FAIL() << "errors go into the engine's log"; }
  std::string lines;
};

class Tagged : public LogTrack::ILogTag {
 public:
  std::string LOG_TAG() const override { return "tag"; }
  // The method's name is part of the expected line, so renaming it breaks the test.
  void Tick() const { FSPDebuger::LogFrame({*this, "tagged"}); }
};

TEST_F(TraceTest, LinesNameTheFrameAndTheirWriter) {
  using LogTrack::Debuger;
  const auto console = std::make_shared<Console>();
  Debuger::Init(folder, console);
  FSPDebuger::EnterTrackFrame(12);
  FSPDebuger::LogFrame("off");
  FSPDebuger::EnableLogFrame = true;
  Tagged().Tick();
  // A script reaches the method through its type description, so no calling function is known and
  // the brackets stand alone.
  CallMember(&TypeOf<FSPDebuger>(), "LogFrame", {"by a script"});
  FSPDebuger::EnableLogFrame = false;
  // Warnings are written even with the switch off, unlike the line "off" above.
  FSPDebuger::LogFrameWarning("late");
  EXPECT_TRUE(console->lines.starts_with("Frame#12:tag::Tick() tagged|Frame#12:() by a script|W Frame#12:"))
      << console->lines;
  // The console belongs to this test, so the log is set up again without it.
  Debuger::Init(folder);
}

TEST_F(TraceTest, FoldsTexts) {
  EXPECT_EQ(FSPDebuger::SParam2Long(""), 0);
  // Each character is added and the sum then shifted left by 8 bits: "A" is 0x41 and gives 0x4100,
  // and "abc" gives 0x61626300. The lowest byte is therefore 0.
  EXPECT_EQ(FSPDebuger::SParam2Long("A"), 16640);
  EXPECT_EQ(FSPDebuger::SParam2Long("abc"), 1633837824);
}

TEST_F(TraceTest, PayloadIsAsOthersReadIt) {
  // Four bytes of length, highest first, then the text itself.
  EXPECT_EQ(ToHex(AsBytes(LogTrackFile{"r1", {}}.Serialize())), "000000027231");
  const LogTrackFile file{"", {{7, {80, 97}, {-1}}}};
  // After the empty version come the frame's index and the size of its body, 0x11 or 17 bytes. The
  // body is in protobuf form: field 1 holds 7, field 2 the items 80 and 97, and field 3 the value
  // -1, which takes ten bytes as a varint.
  EXPECT_EQ(ToHex(AsBytes(file.Serialize())),
            "00000000"
            "00000007"
            "00000011"
            "08071050106118"
            "ffffffffffffffffff01");
}

TEST_F(TraceTest, CodecKeepsWithinItsBytes) {
  using LogTrack::Codec;
  Bytes bytes(10);
  // PutString returns the position after the text, 2 + 4 + 2, while ToString returns the count of
  // bytes it read, 4 + 2.
  EXPECT_EQ(Codec::PutString(bytes, "ab", 2), 8);
  std::string text;
  EXPECT_EQ(Codec::ToString(bytes, 2, text), 6);
  EXPECT_EQ(text, "ab");
  // From position 2 this needs 4 + 5 bytes and would end at 11, beyond the 10 there are.
  EXPECT_THROW(Codec::PutString(bytes, "abcde", 2), IndexError);
  EXPECT_THROW(Codec::PutBytes(bytes, 1, -1), IndexError);
  // Writes -1 where the text's length stood.
  Codec::PutBytes(bytes, -1, 2);
  EXPECT_THROW(Codec::ToString(bytes, 2, text), IndexError) << "a length that nothing can have";
}

TEST_F(TraceTest, SavedTracesComeBack) {
  FSPDebuger::EnterTrackFrame(8);
  FSP_TRACK(6, 5);
  const std::string path = FSPDebuger::SaveTrack("r1", 8, "room_1");
  EXPECT_TRUE(path.starts_with(folder + "/DebugerLog/20")) << path;
  EXPECT_TRUE(path.ends_with("_LogTrack_room_1_LinuxPlayer.bin")) << path;
  const auto file = LogTrackFile::Open(path, 0, lastFrame);
  ASSERT_TRUE(file);
  EXPECT_EQ(file->version, "r1");
  EXPECT_EQ(file->frames[0].args, std::vector<int64_t>{5});

  // Without a version nothing is saved: the path is empty and an error is reported.
  EXPECT_EQ(FSPDebuger::SaveTrack("", 8, "x"), "");
  EXPECT_NE(bench.TakeErrors(), "");
}

TEST_F(TraceTest, OpensARangeOfFrames) {
  LogTrackFile file{"r1", {}};
  for (int32_t frame = 8; frame <= 25; ++frame) file.frames.push_back({frame, {}, {}});
  // The tail is the index of a frame 28 followed by a single byte, so it is cut off. The length 5
  // is given because the text contains zero bytes.
  std::string payload = file.Serialize() + std::string("\0\0\0\x1c\0", 5);
  const LogTrackFile part = LogTrackFile::Parse(payload, 10, 20);
  // Both ends count, so 10 to 20 are 11 frames. Reading stops before the broken tail, whereas a
  // range up to 30 runs into it and throws.
  EXPECT_EQ(part.frames.size(), 11u);
  EXPECT_EQ(part.frames[0].frameIndex, 10);
  EXPECT_THROW(LogTrackFile::Parse(payload, 10, 30), Error);
}

TEST_F(TraceTest, BrokenFilesAreRefused) {
  const LogTrackFile file{"r1", {{7, {82}, {1, 2}}}};
  const std::string payload = file.Serialize(), packed = Gzip(payload);
  const std::string path = folder + "/trace.bin";
  // True only if Open gives nothing and also reports an error; a silent failure doesn't count.
  const auto refuses = [&](std::string_view bytes) {
    IO::WriteAllBytes(path, bytes);
    return !LogTrackFile::Open(path, 0, lastFrame) && !bench.TakeErrors().empty();
  };
  for (size_t length = 0; length < packed.size(); ++length) EXPECT_TRUE(refuses(packed.substr(0, length))) << length;
  // The first 6 bytes are the version alone, which is a valid file without frames, so the damage
  // starts at 7.
  for (size_t length = 7; length < payload.size(); ++length) {
    EXPECT_TRUE(refuses(Gzip(payload.substr(0, length)))) << length;
  }
  EXPECT_TRUE(refuses(Gzip("\xff\xff\xff\xff")));
  EXPECT_TRUE(refuses(Gzip(std::string(130 << 20, '\0')))) << "unpacks to more than any trace";
  EXPECT_FALSE(LogTrackFile::Open(folder + "/none", 0, lastFrame));
  EXPECT_NE(bench.TakeErrors(), "");
  // The undamaged file opens, which shows that the cases above failed for their damage and not for
  // the way they were written.
  EXPECT_FALSE(refuses(packed));
  EXPECT_EQ(Gunzip(Gzip(""), 0), "");
}

TEST_F(TraceTest, PrintsRecordsByTheTableOfCalls) {
  LogTrackPdbFile table;
  table.version = "r1";
  // The fields are the id, the number of values, the source file, its line and the function, as
  // the printed table below shows.
  table.items = {{5, {5, 2, "battle/hero.cpp", 12, "Hero::Run"}}, {300, {300, 0, "a.cpp", 1, ""}}};
  const std::string path = folder + "/LogPdb.pdb", text = folder + "/text";
  ASSERT_TRUE(table.Save(path));
  const auto opened = LogTrackPdbFile::Open(path);
  ASSERT_TRUE(opened);
  EXPECT_EQ(opened->version, "r1");
  EXPECT_TRUE(opened->SaveAsCSV(text));
  EXPECT_EQ(IO::ReadAllBytes(text), "2\n    5,    2,   12  battle/hero.cpp,Hero::Run\n  300,    0,    1  a.cpp,");

  // Two calls with the id 5, with and without values, and one with the id 9, which the table
  // lacks. That one gets no line in the text but an error.
  const LogTrackFile trace{"r1", {{7, {82, 80, 9 << 4}, {3, -4}}, {9, {}, {}}}};
  EXPECT_TRUE(trace.SaveAsText(text, *opened, 8, 0));
  const std::string bar = std::string(54, '=') + "\n", line = std::string(54, '-') + "\n";
  EXPECT_EQ(IO::ReadAllBytes(text), bar + "#7 [H] [EnterFrame]\n" + line +
                                        "#7 [H] battle/hero.cpp,line:12,Hero::Run(3,-4)\n"
                                        "#7 [H] battle/hero.cpp,line:12,Hero::Run()\n" +
                                        bar + bar + "#9 [H] [EnterFrame]\n" + line + bar);
  EXPECT_NE(bench.TakeErrors().find("No call has the id 9"), std::string::npos);
}

TEST_F(TraceTest, UploadsAFileUnderItsName) {
  IO::WriteAllBytes(folder + "/a.bin", "abc");
  RequestServer store("200 OK"), broken("503 Busy");
  FSPDebuger::UploadLogFile(store.url + "/x", folder + "/a.bin", "PUT");
  // An empty address and, below, a missing file are passed over without a request or an error.
  FSPDebuger::UploadLogFile("", folder + "/a.bin", "PUT");
  FSPDebuger::UploadLogFile(store.url + "/x", folder + "/b.bin", "PUT");
  EXPECT_EQ(store.TakeRequests(), "PUT /x/a.bin abc\n");
  EXPECT_EQ(bench.TakeErrors(), "");
  // The request does arrive, but the status 503 is reported as an error.
  FSPDebuger::UploadLogFile(broken.url, folder + "/a.bin", "POST");
  EXPECT_EQ(broken.TakeRequests(), "POST /a.bin abc\n");
  EXPECT_NE(bench.TakeErrors(), "");
  EXPECT_EQ(NetModule::SendHttpRequest("GET", store.url + "/latest_version", ""), "r7");
}

TEST_F(TraceTest, CountsWhatFramesHold) {
  using Statistics = LogTrack::LogTrackStatistics;
  const auto frame = [](int32_t index, uint32_t records, uint32_t values) {
    Statistics::CurrentFrameLogCnt = records;
    Statistics::CurrentFrameArgCnt = values;
    Statistics::EnterTrackFrame(index);
  };
  frame(1, 10, 2);
  frame(2, 6, 4);
  frame(3, 3, 5);
  // The tie holds if a value weighs as much as two records: 10 + 2 * 2 and 6 + 2 * 4 are both 14,
  // and the third frame has 13.
  EXPECT_EQ(Statistics::MaxMemFrameIndex, 1) << "as heavy as the second, but earlier";
  // This is 3 in the upper 32 bits and the 5 values in the lower.
  EXPECT_EQ(Statistics::ListTrackFrame.back(), 12884901893u);
  // 19 records in 3 frames, cut to a whole number.
  EXPECT_NE(Statistics::ToDumpString().find("AvgLogCnt/Frame:6\n"), std::string::npos);
}

TEST_F(TraceTest, FightsAreTracedWhenTheyShould) {
  OnlineBattle battle;
  // Returns whether tracing is on after the setup. It takes the switch, checks asked for, more
  // than one fighter and no replay; the cases below take these away one at a time.
  const auto begins = [](bool checks, int32_t fighters) {
    PvpDefine::InitLogTrack(checks, fighters);
    return FSPDebuger::TempLogTrack;
  };
  EXPECT_FALSE(begins(true, 2)) << "no switch is on";
  FSPDebuger::HighTrackOpen = true;
  EXPECT_TRUE(begins(true, 2));
  EXPECT_TRUE(battle.OpenHashCheck);
  EXPECT_FALSE(begins(true, 1));
  EXPECT_FALSE(battle.OpenHashCheck);
  EXPECT_FALSE(begins(false, 2));
  battle.m_isReplay = true;
  EXPECT_FALSE(begins(true, 2));
  // The fixture doesn't reset this static switch, so the test does.
  FSPDebuger::HighTrackOpen = false;
}

}  // namespace
}  // namespace zarn

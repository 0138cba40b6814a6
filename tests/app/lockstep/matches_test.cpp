#include <gtest/gtest.h>

#include <fstream>

#include "engine/core/log.h"
#include "gate.h"
#include "match.h"

namespace zarn {
namespace {

// Short here; the command `./matches` plays them at length, and those that are disabled too.
uint32_t Length(uint32_t usual) {
  const char* frames = std::getenv("FRAMES");
  return frames == nullptr ? usual : static_cast<uint32_t>(std::stoul(frames));
}

double NumberIn(const std::string& path) {
  double number = 0;
  std::ifstream(path) >> number;
  return number;
}

class Matches : public testing::Test {
 protected:
  const LogSink before = SetLogSink([](LogLevel, std::string_view, std::string_view) {});
  ~Matches() override { SetLogSink(before); }
};

// Programs with another local player, another language and fewer pictures come to the same state in every step. So does one
// that gets the frames from a file when all is over.
class EachMode : public Matches, public testing::WithParamInterface<const char*> {};
TEST_P(EachMode, IsEqualForAll) {
  Match match(GetParam(), Length(200));
  match.Start("1");
  match.Start("2", {{"PICTURE", "15"}, {"LANGUAGE", "chs"}});
  match.Join();
  match.ExpectEqual("1", "2");
  match.Start("3", {{"REPLAY", match.SaveReplay("1")}});
  match.Join();
  match.ExpectEqual("1", "3");
}

// A device loses power in the middle. In the arena its new program runs all that it has missed; the others begin the stage
// anew for it.
TEST_P(EachMode, LetsPlayersComeBack) {
  constexpr uint32_t forEver = 1'000'000;
  const uint32_t length = Length(200);
  const bool isArena = GetParam() == std::string("ScenePvp");
  Match match(GetParam(), forEver);
  match.Start("1");
  match.Start("2");
  match.WaitForSteps("2", length * 6 / 10);
  match.Kill("2");
  match.Start("2", {{"BACK", "1"}});
  match.WaitForSteps("2", isArena ? length : 100 + length * 4 / 10);
  for (const char* seat : {"1", "2"}) match.Kill(seat);
  constexpr uint32_t handover = 60;
  match.ExpectEqual("1", "2", isArena ? 0 : match.StatesOf("2").begin()->first + handover);
  if (isArena && length > 1000) EXPECT_GE(NumberIn(match.FileOf("2", "speed")), 20) << "times as fast as play";
}
INSTANTIATE_TEST_SUITE_P(Of, EachMode, testing::Values("ScenePvpBoss", "ScenePvpBreed", "ScenePvp"));

// Hit points that only one device changes: the next comparison finds it, the traces name the call, and the fight begins anew.
TEST_F(Matches, NoticeWhatOnlyOneHas) {
  constexpr uint32_t hurt = 95;
  Match match("ScenePvpBoss", Length(300));
  match.Start("1");
  match.Start("2", {{"HURT", std::to_string(hurt)}});
  match.Join();
  for (const char* seat : {"1", "2"}) {
    const double noticed = NumberIn(match.FileOf(seat, "noticed"));
    EXPECT_GT(noticed, hurt);
    EXPECT_LE(noticed, hurt + 30);
  }
  EXPECT_TRUE(match.FirstCallThatDiffers("1", "2").starts_with(std::to_string(hurt + 1) + ": ")) << match.FirstCallThatDiffers("1", "2");
  match.ExpectEqual("1", "2", 220, 50);
}

// Each of the datagram transports loses 5 % and needs 200 ms.
TEST_F(Matches, DISABLED_StayEqualOverBadNetworks) {
  Match match("ScenePvpBoss", Length(150));
  const auto relay = static_cast<uint16_t>(match.server.GetTcpPort());
  const Gate<NetModule::RdpEcho> rdp(relay, 0.05, 100);
  const Gate<NetModule::KcpEcho> kcp(relay, 0.05, 100);
  match.Start("1", {{"RDP", rdp.Address()}});
  match.Start("2", {{"KCP", kcp.Address()}});
  match.Join();
  match.ExpectEqual("1", "2");
}

}  // namespace
}  // namespace zarn

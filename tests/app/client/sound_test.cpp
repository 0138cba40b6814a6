#include <gmock/gmock.h>

#include "app/client/play.h"

namespace zarn {
namespace {

constexpr const char* music = "CS.Moxa.Sonavox.SonavoxAudioManager.Instance.GetCurBgmInfo().join(' ')";

TEST(Sounds, FollowTheFight) {
  Play play;
  play.Tap("Login", "Start");
  play.Tap("Lobby", "Menu/Fight");
  play.Until([&] { return Windows::Top() && Windows::Top()->name() == "Fight"; });
  const auto begun = [&] { return play.Script<int>("CS.Moxa.Sonavox.SonavoxAudioManager.Instance.PlaySoundUI('sfx_ui_03')"); };
  const int before = begun();
  std::string heard;
  play.Until([&] {
    play.Script("require('autoplay').attack()");
    const auto now = play.Script<std::string>(music);
    if (!heard.ends_with(now)) heard += (heard.empty() ? "" : ", ") + now;
    return Windows::Top()->name() == "Result";
  });
  EXPECT_THAT(heard, testing::StartsWith("bgm_fight calm, bgm_fight fight, "));
  EXPECT_THAT(heard, testing::HasSubstr("bgm_fight boss, "));
  EXPECT_THAT(heard, testing::EndsWith("bgm_fight calm"));
  EXPECT_GT(begun() - before, 30) << "steps, swings, blows and warnings";
  play.Tap("Result", "Panel/Lobby");
  play.Until([&] { return play.Script<std::string>(music) == "bgm_lobby "; });
}

}  // namespace
}  // namespace zarn

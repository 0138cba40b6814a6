#include <gmock/gmock.h>

#include "app/client/play.h"

namespace zarn {
namespace {

constexpr const char* music = "CS.Moxa.Sonavox.SonavoxAudioManager.Instance.GetCurBgmInfo().join(' ')";

TEST(Sounds, FollowTheFight) {
  Play play;
  play.Tap("Login", "Start");
  play.Tap("Lobby", "Menu/Fight");
  play.Until([&] { return Play::TopWindow() == "Fight"; });
  play.Script("require('lib/fight').mode.hero.BuffMgr.BuffAttr.Invincipal = 1");  // or chance may end it before the boss
  const auto begun = [&] {
    return play.Script<int>("CS.Moxa.Sonavox.SonavoxAudioManager.Instance.PlaySoundUI('sfx_ui_03')");
  };
  const int before = begun();
  std::string heard;
  play.Until(
      [&] {
        play.Script("require('autoplay').attack()");
        const auto now = play.Script<std::string>(music);
        if (!heard.ends_with(now)) heard += (heard.empty() ? "" : ", ") + now;
        return Play::TopWindow() == "Result";
      },
      3);
  EXPECT_THAT(heard, testing::StartsWith("bgm_fight calm, bgm_fight fight, "));
  EXPECT_THAT(heard, testing::HasSubstr("bgm_fight boss, "));
  EXPECT_THAT(heard, testing::EndsWith("bgm_fight calm"));
  EXPECT_GT(begun() - before, 30) << "steps, swings, blows and warnings";
  play.Tap("Result", "Panel/Lobby");
  play.Until([&] { return play.Script<std::string>(music) == "bgm_lobby "; });
}

TEST(Movies, BeginTheGameWithTheirLines) {
  Play play;
  play.Until([] { return Play::TopWindow() == "Login"; });
  const auto movie = [&](const std::string& question) {
    return play.Script<bool>(
        "CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Intro').GetComponent(CS.Moxa.Sonavox.SonavoxMovieAssistUI)"
        "." +
        question);
  };
  std::string lines;
  play.Until([&] {
    const auto now = play.Script<std::string>(
        "CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Lines').GetComponent(CS.MeshText).text");
    if (!lines.ends_with(now + "|")) lines += now + "|";
    return movie("PlayEnd");
  });
  EXPECT_EQ(lines, "|One after another, the lamps went out.|Somebody has to go down.|");
  MainLoop::Step(1.0 / 60);
  EXPECT_TRUE(movie("GetMaterial() === null")) << "the title is seen";
}

}  // namespace
}  // namespace zarn

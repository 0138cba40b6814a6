/*
 * Plays the story and the film in the fens with keys and taps, and checks their effect on a later
 * fight and on the state of the game. The fixture steps the main loop itself, sets keyboard
 * buttons directly and gathers what a story could change into one string. One test skips at
 * several moments and compares the rounds with each other; another compares the battle after a
 * film with fixed values.
 */
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/player_obj.h"
#include "app/client/play.h"
#include "engine/audio/audio_engine.h"
#include "engine/input/package.h"

namespace zarn {
namespace {

using Plexin::KeyCode;

class Stories : public testing::Test {
 protected:
  void Wait(double seconds) {
    // Steps until the passed time reaches the wanted one, so 0 waits for no frame at all.
    for (double passed = 0; passed < seconds; passed += frame) MainLoop::Step(frame);
  }
  void Press(KeyCode key) {
    // Down and up each last two frames, so the game has frames in which to see both; one press
    // takes four.
    for (const bool isDown : {true, false}) {
      Plexin::Package::Instance()->keyboard()->SetButton(static_cast<int>(key), isDown);
      Wait(2 * frame);
    }
  }
  bool Shows(const std::string& path) {
    return Play::TopWindow() == "Plot" &&
           play.Script<bool>("CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('" + path + "').gameObject.activeSelf");
  }
  // What a story could leave behind.
  std::string Traces() {
    // One string for locks, time scale, volumes and the counts of sounds and windows lets a single
    // comparison cover them.
    return play.Script<std::string>(
        "[CS.GameInputManager.Instance.UIActionFlag, CS.GameInputManager.Instance.ActorActionFlag, CS.Moxa.GameTime.timeScale,"
        " ...['BGM', 'SFX', 'VOICE'].map(name => CS.AudioEngine.Instance().CategoryVolume(name)),"
        " CS.AudioEngine.Instance().PlayingCount, CS.Moxa.UI.UIManager.Instance.CachedWindowCount].join(' ')");
  }

  static constexpr double frame = 1.0 / 60;
  Play play;
};

TEST_F(Stories, AreToldToTheEndByKeysAndMatterLater) {
  play.Tap("Login", "Start");
  play.Tap("Lobby", "Menu/Story");
  play.Until([&] { return Shows("Talk"); });  // film and crossing end by themselves
  // Two presses lead through the talk to the question, the third takes the selected answer, and
  // two more end the talk. The checks between them fail early if a press was lost or counted
  // twice.
  Press(KeyCode::Return);
  Press(KeyCode::Return);
  ASSERT_TRUE(Shows("Answers"));
  Press(KeyCode::Return);
  ASSERT_FALSE(Shows("Answers"));
  Press(KeyCode::Return);
  Press(KeyCode::Return);
  play.Enter("Menu/Stairwell");
  const Ptr<PlayerObj> hero = BattleBase::Cur->PlayerSelf;
  Wait(1.2);
  EXPECT_FALSE(hero->BuffMgr->BuffExist("warmth"));
  hero->SetPositionFp({42, Fp::Point05});
  Wait(1.2);
  EXPECT_TRUE(hero->BuffMgr->BuffExist("warmth")) << "the ferrywoman waits there";
}

TEST_F(Stories, GoOnWithoutWhatIsMissing) {
  play.Tap("Login", "Start");
  // Turned on again at the end, since the switch belongs to the class.
  play.Script("CS.Moxa.Sonavox.SonavoxMovieAssist.PlayMovie = false");
  play.Tap("Lobby", "Menu/Story");
  play.Until([&] { return Play::TopWindow() == "Plot"; });
  play.Until([&] { return play.Script<bool>("Boolean(CS.GameObject.Find('Story').GetComponent(CS.Plot.FragmentPreview).Root)"); });
  EXPECT_FALSE(Shows("Movie"));
  play.Script("CS.Moxa.Sonavox.SonavoxMovieAssist.PlayMovie = true");
}

TEST_F(Stories, LeaveNothingBehindWheneverTheyAreSkipped) {
  play.Tap("Login", "Start");
  std::string before;
  for (const double skipped : {0.0, 0.1, 0.2, 0.5, 1.1, 3.3}) {
    play.Tap("Lobby", "Menu/Story");
    // Film and crossing have a Skip of their own, so each is skipped after the same delay.
    for (int part = 0; part < 2; ++part) {
      play.Until([&] { return Shows("Skip"); });
      Wait(skipped);
      play.Tap("Plot", "Skip");
    }
    play.Until([&] { return Shows("Talk"); });
    // Taps through the talk, with the second answer at a question. The limit of 8 keeps a talk
    // that hangs from going on for ever; the wait for the lobby then fails.
    for (int i = 0; i < 8 && Play::TopWindow() == "Plot"; ++i) {
      play.Tap("Plot", Shows("Answers") ? "Answers/Second" : "Talk");
      Wait(0.1);
    }
    play.Until([] { return Play::TopWindow() == "Lobby"; });
    Wait(1);
    const std::string now = Traces();
    // The first round has nothing to compare with. The other five must each leave the same state
    // as the one before.
    if (!before.empty()) EXPECT_EQ(now, before) << "skipped after " << skipped;
    before = now;
  }
}

// Whenever the film is skipped, the battle goes on as after all of it.
TEST_F(Stories, GiveTheBattleBack) {
  play.Tap("Login", "Start");
  for (const double skipped : {9.0, 0.0, 0.4, 2.5}) {
    // Runs are forgotten before each entry, so that an earlier meeting does not count in this
    // round.
    play.Script("require('lib/runs').forget()");
    play.Enter("Menu/Fens");
    play.Script("battle = CS.BattleBase.Cur; hero = battle.PlayerSelf; films = CS.CustomTimeline.CinemaManager.Instance;"
                "battle.CreateNpc(900002, 'Monster', hero.Position.x + 6, 2.05)");
    play.Until([&] { return play.Script<bool>("films.IsCinemaExist('Meeting')"); });
    play.Script("place = hero.Position.x");
    EXPECT_TRUE(play.Script<bool>("hero.CinemaControl && battle.HoldLogic === 2"));
    // For 9.0 the film is left to end by itself; the smaller values are seconds until Escape.
    if (skipped < 3) {
      Wait(skipped);
      Press(KeyCode::Escape);
    } else {
      play.Until([&] { return !play.Script<bool>("films.IsCinemaExist('Meeting')"); });
    }
    // The fight must be on top again, without a pause. The last field is empty because join writes
    // a null from Find as nothing.
    EXPECT_EQ(play.Script<std::string>("[[...battle.PlayerObjMgr.ActorList].some(actor => actor.CinemaControl), battle.HoldLogic,"
                                       " battle.CameraDirector.Mode, CS.Moxa.UI.UIManager.Instance.TopWindow.name,"
                                       " Math.abs(hero.Position.x - place) < 0.2, CS.GameObject.Find('Meeting')].join()"),
              "false,0,0,Fight,true,")
        << skipped;
    // With the film over, Escape now opens the pause menu, through which the battle is left.
    Press(KeyCode::Escape);
    play.Tap("Pause", "Panel/Leave");
  }
}

}  // namespace
}  // namespace zarn

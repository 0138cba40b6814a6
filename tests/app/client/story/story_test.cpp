/*
 * Runs the story scenes and the films within battles, and checks that they can be followed,
 * skipped and left without a trace. The fixture holds one Play and helpers that wait in frames,
 * look into the Plot window and collect the lines it shows. Most steps are scripts that keep
 * globals such as battle, hero or plot, which later scripts of the same test use, so their order
 * matters. Tests of skipping compare the state afterwards with that of an undisturbed run or with
 * fixed values.
 */
#include <set>

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/player_obj.h"
#include "app/client/play.h"
#include "engine/audio/audio_engine.h"
#include "engine/gfx/screen.h"

namespace zarn {
namespace {

using Plexin::KeyCode;

class Stories : public testing::Test {
 protected:
  // Turns seconds into frames at 60 a second, rounded up: 0.5 gives 30 steps, and a part of a
  // frame counts as a whole one.
  static void Wait(double seconds) { Play::Step(static_cast<int>(std::ceil(seconds * 60))); }
  bool Shows(const std::string& path) {
    // The window is asked for first, so the path is not looked up in a window that has no such
    // child. activeSelf tells of the object's own switch, not of its parents'.
    return Play::TopWindow() == "Plot" &&
           play.Script<bool>("CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('" + path + "').gameObject.activeSelf");
  }
  // What a story could leave behind.
  std::string Traces() {
    // Joins locks, time scale, volumes, the counts of sounds and windows, and the place of the
    // view into one string, so that two moments can be compared at once. Three decimals hide tiny
    // differences in the place.
    return play.Script<std::string>(
        "[CS.GameInputManager.Instance.UIActionFlag, CS.GameInputManager.Instance.ActorActionFlag, "
        "CS.Moxa.GameTime.timeScale,"
        " ...['BGM', 'SFX', 'VOICE'].map(name => CS.AudioEngine.Instance().CategoryVolume(name)),"
        " CS.AudioEngine.Instance().PlayingCount, CS.Moxa.UI.UIManager.Instance.CachedWindowCount,"
        " CS.GameObject.Find('View').transform.localPosition.x.toFixed(3)].join(' ')");
  }

  // By somebody who was never there, and whose fens begin on even ground: a film comes where both who meet stand on the
// same.
  void EnterFens() {
    play.Script(
        "Math.random = () => 0.1; require('lib/runs').forget(); require('lib/saves').active().set('book', undefined)");
    play.Enter("Menu/Fens");
  }

  // What is told until the lobby is there again. `confirm` does what players do at the button.
  std::set<std::string> Hear(const std::function<void(const std::string&)>& confirm) {
    // A set, because the same line is seen again at each look while it stays on the screen.
    std::set<std::string> lines;
    // Defines a script function that gives the text of the first of the two places that is visible
    // and not empty, or an empty string if there is none.
    play.Script(
        "shown = () => ['Lines', 'Talk/Text'].map(path => CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find(path))"
        "  .find(text => text.gameObject.activeInHierarchy && "
        "text.GetComponent(CS.MeshText).text)?.GetComponent(CS.MeshText).text ?? ''");
    // Looks every half second until another window is on top. Answers are tried before Talk, so a
    // question is answered even if the talk behind it is still showing.
    play.Until([&] {
      Wait(0.5);
      if (Play::TopWindow() != "Plot") return true;
      lines.insert(play.Script<std::string>("shown()"));
      if (Shows("Answers")) confirm("Answers/First");
      else if (Shows("Talk")) confirm("Talk");
      return false;
    });
    // Moments without text put an empty string into the set, which would spoil the count.
    lines.erase("");
    return lines;
  }

  Play play;
};

TEST_F(Stories, AreToldToTheEndByKeysPadsAndTouches) {
  play.Tap("Login", "Start");
  play.Script("require('lib/files').player().set('knowsFens', true)");  // no hint stands in the way
  const auto pad = Play::ConnectPad();
  // Buttons are found by name on the connected pad, and their ids are what Press needs.
  const int down = pad->FindElement("D-Pad Down")->id, a = pad->FindElement("A")->id;
  const struct {
    const char* language;
    std::function<void()> next, confirm;  // none: touches
  } players[] = {
      {"enu", [] { Play::Press(KeyCode::DownArrow); }, [] { Play::Press(KeyCode::Return); }},
      {"chs", [=] { Play::Press(pad, down); }, [=] { Play::Press(pad, a); }},
      {"enu", nullptr, nullptr},
  };
  for (const auto& [language, next, confirm] : players) {
    play.Until([] { return Play::TopWindow() == "Lobby"; });
    // The language is changed in the running game, so the locale must be set up again for the
    // texts to follow. It goes from enu to chs and back.
    play.Script("CS.SettingsManager.Instance.MiscSettings.Language = '" + std::string(language) +
                "'; CS.Moxa.Locale.LocaleInitializer.Instance.Init()");
    const auto selected = [&] {
      return play.Script<std::string>("CS.GameInputManager.Instance.CurInputGroup?.CurrentSelectable?.name ?? ''");
    };
    // Keys and pads move the selection one step at a time until Story has it. Touches need no
    // selection, so for them the wait ends at once.
    play.Until([&, next = next] {
      const bool isThere = !next || selected() == "Story";
      if (!isThere) next();
      return isThere;
    });
    if (confirm) confirm();
    else play.Tap("Lobby", "Menu/Story");
    play.Until([] { return Play::TopWindow() == "Plot"; });
    const std::set<std::string> lines = Hear([&](const std::string& button) {
      if (confirm) confirm();
      else play.Tap("Plot", button);
    });
    EXPECT_EQ(lines.size(), 7u) << language;  // two of the film, three of the crossing, two of the ferrywoman's
    for (const std::string& line : lines) {
      // Chinese characters in UTF-8 consist of bytes with the high bit set, which are negative
      // where char is signed. One such byte is enough to make a line not English.
      const bool isEnglish = std::ranges::all_of(line, [](char c) { return c > 0; });
      EXPECT_EQ(isEnglish, language == std::string("enu")) << line;
      EXPECT_EQ(line.find('_'), line.npos) << "a text is missing";
    }
  }
}

TEST_F(Stories, MatterLater) {
  play.Tap("Login", "Start");
  // Sets the choice in the save directly, in place of playing the story up to it.
  play.Script("require('lib/saves').active().set('ferry', 'oil')");
  play.Enter("Menu/Stairwell");
  const Ptr<PlayerObj> hero = BattleBase::Cur->PlayerSelf;
  Wait(1.2);
  // The buff must be missing at first, or finding it at the end would prove nothing.
  EXPECT_FALSE(hero->BuffMgr->BuffExist("warmth"));
  hero->SetPositionFp({42, Fp::Point05});
  Wait(1.2);
  // Fells the monster with BaseID 900008 by a blow of 9999 that has no attacker. The hero already
  // stands at 42 by then.
  play.Script(
      "keeper = require('lib/fight').mode.monsters.find(monster => monster.BaseID === 900008);"
      "CS.BattleUtils.ActorDirectDamage(null, keeper, CS.BattleUtils.GetFpForTS(9999), 0)");
  Wait(2.5);  // his end is slow
  EXPECT_TRUE(hero->BuffMgr->BuffExist("warmth")) << "the ferrywoman waits there";
}

TEST_F(Stories, GoOnWithoutWhatIsMissing) {
  play.Tap("Login", "Start");
  play.Script("CS.Moxa.Sonavox.SonavoxMovieAssist.PlayMovie = false");
  play.Tap("Lobby", "Menu/Story");
  play.Until([&] { return Play::TopWindow() == "Plot"; });
  // A Root shows that the staged part was loaded although no film was played.
  play.Until(
      [&] { return play.Script<bool>("Boolean(CS.GameObject.Find('Story').GetComponent(CS.Plot.FragmentPreview).Root)"); });
  EXPECT_FALSE(Shows("Movie"));
  // The switch belongs to the class and not to this story, so it is turned on again.
  play.Script("CS.Moxa.Sonavox.SonavoxMovieAssist.PlayMovie = true");
}

TEST_F(Stories, LeaveNothingBehindWheneverTheyAreSkipped) {
  play.Tap("Login", "Start");
  play.Tap("Lobby", "Menu/Story");
  play.Until([&] { return Shows("Skip"); });
  // One part by itself, again and again
  play.Script(
      "plot = CS.Moxa.UI.UIManager.Instance.TopWindow.GetComponent(CS.JsInjector).BindingObject;"
      "plot.isOpen = false; plot.finish();"
      "movie = plot.find('Movie').GetComponent(CS.Moxa.Sonavox.SonavoxMovieAssistUI);"
      "director = () => plot.stage.GetComponent(CS.Plot.FragmentPreview).Root?.GetComponent(CS.TimelineDirector)");
  Wait(0.1);
  // isRunning tells when a part can take a jump, and jump moves it to a tenth. The film takes a
  // ratio, so tenth 30 of 60 is its middle; the crossing takes seconds, so tenth 30 is 3.0.
  const struct {
    const char *part, *isRunning, *jump;
    int tenths;
  } parts[] = {
      {"showMovie", "movie.Ready", "movie.SetSeekRatio(tenth / 60, false, false)", 60},
      {"cross", "Boolean(director()?.isRunning)", "director().time = tenth / 10", 120},
  };
  for (const auto& [part, isRunning, jump, tenths] : parts) {
    // This local play hides the member of the same name, hence this->play around it. The flag is
    // cleared before the part begins, or the end of the last round would count for this one.
    const auto play = [&, part = part] {
      this->play.Script("hasEnded = false; plot.play('" + std::string(part) + "').then(() => hasEnded = true)");
    };
    const auto hasEnded = [&] { return this->play.Script<bool>("hasEnded"); };
    play();
    this->play.Until(hasEnded);
    Wait(0.5);
    // One run to the end without a skip gives the state that each skipped run must match.
    const std::string whole = Traces();
    for (int tenth = 0; tenth < tenths; ++tenth) {
      play();
      // The jump needs something that already runs: before that the director may not exist. The
      // short wait after it lets the new position take effect before the skip.
      this->play.Until([&, isRunning = isRunning] { return this->play.Script<bool>(isRunning); });
      this->play.Script("tenth = " + std::to_string(tenth) + "; " + jump);
      Wait(0.1);
      this->play.Script("plot.skip()");
      this->play.Until(hasEnded);
      Wait(0.2);  // voices fade
      ASSERT_EQ(Traces(), whole) << part << " skipped after " << tenth << " tenths of a second";
    }
  }
}

// The camera begins elsewhere for each screen, and for touch controls.
TEST_F(Stories, ShowBothWhoMeet) {
  play.Tap("Login", "Start");
  // With a height of 720 these are 4:3 and 20:9, a narrow and a wide view.
  for (const int width : {960, 1600}) {
    Screen::SetDisplay({.width = width, .height = 720});
    for (const char* isTouched : {"false", "true"}) {
      EnterFens();
      play.Script("require('lib/touch').set(" + std::string(isTouched) + ")");
      Wait(0.5);
      // The camera is moved to the hero at once, so that the depth noted here is not that of a
      // camera still on its way.
      play.Script(
          "battle = CS.BattleBase.Cur; hero = battle.PlayerSelf;"
          "hero.PositionFp = CS.BattleUtils.GetFp2ForTS(20, 2.05); battle.CameraDirector.TeleportToTarget();"
          "depth = () => battle.CameraDirector.transform.position.z; before = depth();"
          "met = battle.CreateNpc(900002, 'Monster', hero.Position.x + 6, 2.05)");
      play.Until([&] { return play.Script<bool>("CS.CustomTimeline.CinemaManager.Instance.IsCinemaExist('Meeting')"); });
      Wait(0.1);
      EXPECT_NEAR(play.Script<float>("depth() - before"), 0, 1) << width << ": it comes nearer slowly";
      Wait(1.4);
      // Leaves a tenth of the height free at the top and the bottom. With view.y 0 and a height of
      // 10, y must be above 1 and y + 2 below 9; at the sides one unit is kept.
      play.Script("view = battle.CameraDirector.GetCurrentViewportRange(); bar = view.height / 10");
      EXPECT_TRUE(
          play.Script<bool>("[hero, met].every(({Position: {x, y}}) => x > view.x + 1 && x < view.x + view.width - 1"
                            " && y > view.y + bar && y + 2 < view.y + view.height - bar)"))
          << width << ", touched: " << isTouched;
      play.Script("require('lib/touch').set(false)");
      Play::Press(KeyCode::Escape);
      play.Tap("Pause", "Panel/Leave");
    }
  }
  // The display is shared by what runs after this test, so the default comes back.
  Screen::SetDisplay({});
}

// Whenever the film is skipped, the battle goes on as after all of it.
TEST_F(Stories, GiveTheBattleBack) {
  play.Tap("Login", "Start");
  // Values below 3 are seconds until the skip; 9.0 only selects the branch that lets the film
  // reach its end.
  for (const double skipped : {9.0, 0.4}) {
    EnterFens();
    play.Script(
        "battle = CS.BattleBase.Cur; hero = battle.PlayerSelf; films = CS.CustomTimeline.CinemaManager.Instance;"
        "battle.CreateNpc(900002, 'Monster', hero.Position.x + 6, 2.05)");
    play.Until([&] { return play.Script<bool>("films.IsCinemaExist('Meeting')"); });
    play.Script("place = hero.Position.x");
    EXPECT_TRUE(play.Script<bool>("hero.CinemaControl && battle.HoldLogic === 2"));
    if (skipped < 3) Wait(skipped);
    else play.Until([&] { return !play.Script<bool>("films.IsCinemaExist('Meeting')"); });
    Play::Press(KeyCode::Escape);  // it ends the film as well as it pauses the fight
    // No actor is held by the film, the logic runs, the camera is in mode 0 and the hero has
    // hardly moved. join writes null as nothing, so the bare comma at the end means that no
    // Meeting object is left.
    EXPECT_EQ(
        play.Script<std::string>("[[...battle.PlayerObjMgr.ActorList].some(actor => actor.CinemaControl), battle.HoldLogic,"
                                 " battle.CameraDirector.Mode, CS.Moxa.UI.UIManager.Instance.TopWindow.name,"
                                 " Math.abs(hero.Position.x - place) < 0.2, CS.GameObject.Find('Meeting')].join()"),
        "false,0,0,Pause,true,")
        << skipped;
    play.Tap("Pause", "Panel/Leave");
  }
}

TEST_F(Stories, AskWhileTheFightGoesOn) {
  play.Tap("Login", "Start");
  play.Enter("Menu/Fight");
  // Starts the dialogue on an object made for it, without a story scene, while the fight is
  // running.
  play.Script(
      "controller = CS.GameObject.Create('Stone').AddComponent(CS.ZarnDialogue.ZarnDialogueTreeController); "
      "controller.LoadGraph('Ferry');"
      "CS.AsideManager.Instance.StartAside(controller);"
      "aside = CS.Moxa.UI.UIManager.Instance.FindWindow('AsideWindow').GetComponent(CS.AsideWindow)");
  play.Until([&] { return play.Script<bool>("aside.Choosing"); });
  Wait(0.1);
  // One step down and then Return takes the answer below the first; the blackboard must hold its
  // result.
  Play::Press(KeyCode::DownArrow);
  Play::Press(KeyCode::Return);
  play.Until([&] { return !play.Script<bool>("aside.Choosing"); });
  EXPECT_EQ(play.Script<std::string>("controller.GetBlackboardValue('dialogResult')"), "kept");
  EXPECT_EQ(play.Script<float>("CS.Moxa.GameTime.timeScale"), 1);
}

TEST_F(Stories, MayLeadElsewhereAtTheirEnd) {
  play.Tap("Login", "Start");
  // The handler is added once and stays for both rounds, so the count must be 1 and then 2. It
  // changes the scene from within the end of the film.
  play.Script(
      "films = CS.CustomTimeline.CinemaManager.Instance; ended = 0;"
      "films.FinishCallback.add(() => { ended++; require('lib/flow').enter('SceneLobby'); })");
  for (int time = 1; time <= 2; ++time) {
    EnterFens();
    play.Script("battle = CS.BattleBase.Cur; battle.CreateNpc(900002, 'Monster', battle.PlayerSelf.Position.x + 6, 2.05)");
    play.Reach("SceneLobby");
    EXPECT_EQ(play.Script<int>("ended"), time);
    EXPECT_FALSE(play.Script<bool>("films.IsCinemaExist('')"));
  }
}

}  // namespace
}  // namespace zarn

/*
 * Plays fights in the running client and checks their rules, their display and their controls. A
 * test enters a fight by Begin or BeginShared, which leave the current mode in the script variable
 * "mode"; later scripts read and change the fight through it. Input comes from keys, touches or
 * direct calls, and Play or MainLoop moves the frames on until a condition holds. Script variables
 * outlive a single call, so "mode" has to be taken again for a new fight. Keys stay down until
 * they are released, which is why tests end with PlayKeys(0, false).
 */
#include "app/battle/core/battle_base.h"
#include "app/battle/level_script/bll_script_manager.h"
#include "app/battle/map/scene_air_wall.h"
#include "app/battle/player/player_input.h"
#include "app/battle/player/player_obj.h"
#include "app/client/play.h"
#include "app/input/game_input_manager.h"
#include "engine/core/frame_time.h"
#include "engine/input/package.h"
#include "engine/ui/events/event_system.h"

namespace zarn {
namespace {

using Plexin::Controller;
using Plexin::KeyCode;
using Plexin::Package;

class Fights : public testing::Test {
 protected:
  // What the player does before a frame.
  using Act = std::function<void(int direction, bool strikes)>;

  Fights() {
    play.Tap("Login", "Start");
    play.Script("Math.random = () => 0.5");  // the same fights each time
    play.Script("CS.ScenePvpBoss.ClearFakeFighterInfo()");  // another test may have ended in a boss rush for one
  }

  // Starts from the lobby, by the button that a player would use. The script variable is set after
  // the window is on top, when the fight has its mode.
  void Begin() {
    play.Script("require('lib/files').player().set('knowsFerry', true)");  // no hint stands in the way
    play.Tap("Lobby", "Menu/Fight");
    play.Until([&] { return Play::TopWindow() == "Fight"; });
    play.Script("mode = require('lib/fight').mode");
  }
  // Enters a scene by its name, past the menu. It waits for the lobby first, because the
  // constructor taps the login without waiting for what follows.
  void BeginShared(const std::string& scene) {
    play.Until([] { return Play::TopWindow() == "Lobby"; });
    play.Script("require('lib/flow').enter('" + scene + "')");
    play.Until([] { return Play::TopWindow() == "Fight"; });
    play.Script("mode = require('lib/fight').mode");
  }
  // For who doesn't dodge.
  void Guard() { play.Script("mode.hero.BuffMgr.AddBuff('2209', 9999, 1, 1, mode.hero, null, 0, null)"); }
  // Towards the enemies, striking without a pause; true when that wins the fight.
  bool Fight(
      const Act& act, const std::function<bool()>& isAttacking = [] { return true; }) {
    // Runs until the result is shown: findEnemy gives the way to go, and 0 means that a blow can
    // reach. While isAttacking is false, the hero neither walks nor strikes. The path of the fight
    // is left in steps.
    steps.clear();
    bool strikes = false;
    play.Until(
        [&] {
          if (Play::TopWindow() == "Result") return true;
          const int direction = isAttacking() ? play.Script<int>("require('autoplay').findEnemy()") : 0;
          // Strikes on every other round at most, so that the key goes up in between and the next
          // blow is a new press: true, false, true, false.
          strikes = !strikes && direction == 0 && isAttacking();
          act(direction, strikes);
          const auto state = play.Script<std::string>(
              "[mode.hero, ...mode.monsters].map(actor => `${actor.BaseID} ${actor.ActionMgr.CurrentActionName} "
              "${CS.PvpDefine.GetFloatSafe(actor.Attr.HP)} `).join('')");
          // Keeps a state just when it differs from the last one, so steps lists changes and not
          // frames.
          if (steps.empty() || steps.back() != state) steps.push_back(state);
          return false;
        },
        3);
    // Lets go of what act still holds, or it would be carried into the lobby and the next fight.
    act(0, false);
    const bool isWon = play.Script<bool>("mode.isWon");
    play.Tap("Result", "Panel/Lobby");
    play.Reach("SceneLobby");
    return isWon;
  }

  static Ref<Package> Input() { return Ref(Package::Instance()); }
  // A positive direction holds D, a negative one A, and 0 lets go of both. Each call sets all
  // three keys, so nothing stays down from an earlier one.
  static void PlayKeys(int direction, bool strikes) {
    const Ref<Controller> keyboard = Input()->keyboard();
    keyboard->SetButton(static_cast<int>(KeyCode::D), direction > 0);
    keyboard->SetButton(static_cast<int>(KeyCode::A), direction < 0);
    keyboard->SetButton(static_cast<int>(KeyCode::J), strikes);
  }

  Play play;
  std::vector<std::string> steps;  // what has become of everybody in the last fight
};

// The wave would never end otherwise.
TEST_F(Fights, BringBackWhoGetsOutOfTheStage) {
  Begin();
  play.Until([&] { return play.Script<bool>("mode.monsters.length > 0"); });
  // Far outside a stage that is 40 wide, where no blow could reach it.
  play.Script("lost = mode.monsters[0]; lost.PositionFp = CS.BattleUtils.GetFp2ForTS(500, 0)");
  play.Until([&] { return play.Script<bool>("Math.abs(lost.Position.x - mode.hero.Position.x) < 20"); });
}

TEST_F(Fights, TellOnceWhatTheirScriptsLack) {
  Begin();
  // The second call checks that the complaint isn't repeated: a single line break means a single
  // line.
  for (int i = 0; i < 2; ++i) BLLScriptManager::CallWithPlayer("Nobody", BattleBase::Cur->PlayerSelf, {}, "");
  const std::string told = play.TakeErrors();
  EXPECT_TRUE(told.starts_with("GamePlay: GamePlay/Battle/BattleJsExternCall has no function Nobody, which ")) << told;
  EXPECT_EQ(std::ranges::count(told, '\n'), 1) << told;
}

TEST_F(Fights, HealWhoDrinks) {
  Begin();
  // Of 100 points 60 are lost, which leaves 40, and the flask brings 30 back to make 70.
  play.Script("mode.hero.Attr.ChangeHPBy(-60); mode.hero.ScriptMgr.CallWithParams('UseHealthFlaskSucc', '', null)");
  EXPECT_NEAR(play.Script<float>("Number(mode.hero.Attr.HP)"), 70, 0.01);
}

TEST_F(Fights, ShowTheWallThatTheHeroRunsInto) {
  Begin();
  const auto isShown = [] { return static_cast<bool>(BattleBase::Cur->AirWall->m_SelfPlayerCollisionVFX); };
  EXPECT_FALSE(isShown());
  // Runs left until the wall shows itself, then turns round, as it has to vanish again once nobody
  // presses against it.
  PlayKeys(-1, false);
  play.Until(isShown);
  PlayKeys(1, false);
  play.Until([&] { return !isShown(); });
  PlayKeys(0, false);
}

// The window loses the player's eyes, and the fight waits for him.
TEST_F(Fights, StandStillInAPause) {
  Begin();
  PlayKeys(1, false);
  // The hero is on his way when the focus is lost, and the key stays down, so a fight that went on
  // would show in his position.
  play.Until([&] { return play.Script<float>("Number(mode.hero.Position.x)") > -1; });
  Scene::NotifyAll(&Component::OnApplicationFocus, false);
  play.Until([] { return Play::TopWindow() == "Pause"; });
  const auto state = [&] {
    return play.Script<std::string>("[mode.hero, ...mode.monsters].map(actor => `${actor.Position.x} `).join('')");
  };
  // Lets one frame pass before the positions are noted, so that what was still under way is over.
  // The 120 frames after it are two seconds.
  MainLoop::Step(1.0 / 60);
  const std::string before = state();
  for (int frame = 0; frame < 120; ++frame) MainLoop::Step(1.0 / 60);
  EXPECT_EQ(state(), before);
  PlayKeys(0, false);
  play.Tap("Pause", "Panel/Resume");
  for (int frame = 0; frame < 60; ++frame) MainLoop::Step(1.0 / 60);
  // The key is up by now, but the monsters are part of the state too, so it changes as soon as the
  // fight goes on.
  EXPECT_NE(state(), before);
  play.Script("CS.Moxa.UI.UIManager.Instance.AcquireWindow('Pause')");
  play.Tap("Pause", "Panel/Leave");
  play.Reach("SceneLobby");
  // Leaving from a pause has to set time going again, or the next scene would stand still.
  EXPECT_EQ(FrameTime::timeScale, 1);
}

// The player only waits.
TEST_F(Fights, ComeToThePlayer) {
  Begin();
  const float hp = play.Script<float>("CS.PvpDefine.GetFloatSafe(mode.hero.Attr.HP)");
  play.Until([&] { return play.Script<float>("CS.PvpDefine.GetFloatSafe(mode.hero.Attr.HP)") < hp; });
}

TEST_F(Fights, EndAsTheirLevelWants) {
  for (const bool isWon : {false, true}) {
    Begin();
    play.Script(isWon ? "mode.battle.TriggerBattleJump()" : "mode.battle.TriggerBattleLose()");
    play.Until([] { return Play::TopWindow() == "Result"; });
    EXPECT_EQ(play.Script<bool>("mode.isWon"), isWon);
    // Goes back to the lobby after each result, because Begin starts from its menu.
    play.Tap("Result", "Panel/Lobby");
    play.Reach("SceneLobby");
  }
}

TEST_F(Fights, KeepTheHeroOnTheStage) {
  Begin();
  for (const int direction : {-1, 1}) {
    // Runs for 15 seconds each way, far longer than the stage takes. The first frame outside ends
    // the test instead of failing hundreds of times.
    for (int frame = 0; frame < 900; ++frame) {
      PlayKeys(direction, false);
      MainLoop::Step(1.0 / 60);
      ASSERT_LT(std::abs(play.Script<float>("Number(mode.hero.Position.x)")), 20) << "the stage is 40 wide";
    }
  }
  PlayKeys(0, false);
}

TEST_F(Fights, BeginAsTheirPictureStays) {
  for (const char* place : {"Fight", "Fens", "Stairwell"}) {
    play.Enter(std::string("Menu/") + place);
    // Notes the camera's place and the width of the life bar as rounded numbers, the width in
    // units of 30, so that tiny movements hardly count. A picture that still slides into place
    // after the beginning would differ 20 steps later.
    play.Script(
        "look = () => [CS.CameraDirector.Cur.transform.position.x, CS.CameraDirector.Cur.transform.position.y,"
        "  CS.Moxa.UI.UIManager.Instance.FindWindow('Fight').transform.Find('Hero').GetComponent(CS.BattleUIPlayerStatusV2)"
        "    .CurrentHpBar.Hp.rectTransform.rect.width / 30].map(Math.round).join(); first = look()");
    Play::Step(20);
    EXPECT_EQ(play.Script<std::string>("look()"), play.Script<std::string>("first")) << place;
    play.Script("require('lib/flow').enter('SceneLobby')");
    play.Reach("SceneLobby");
  }
}

TEST_F(Fights, ShowWhatIsLeftOfTheWave) {
  Begin();
  const auto text = [&](const char* path) {
    // A frame has to pass before the labels show what a script has just changed.
    MainLoop::Step(1.0 / 60);
    return play.Script<std::string>(std::string("CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('") + path +
                                    "').GetComponent(CS.Label).text");
  };
  EXPECT_TRUE(text("Wave/Count").ends_with(" 2"));
  play.Script("mode.hero.Attr.SetHP(40)");
  EXPECT_EQ(text("Hero/HpBar/Ground/Points"), "40 / 100");
  play.Script("mode.die(mode.monsters[0])");
  EXPECT_TRUE(text("Wave/Count").ends_with(" 1"));
  const char* const boss = "CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Boss').gameObject.activeSelf";
  EXPECT_FALSE(play.Script<bool>(boss));
  // Fells wave after wave but stops at the last one. As long as it isn't reached, the right side
  // kills everybody and yields false, so the wait goes on; once it is, nobody is killed, and the
  // boss is there to be shown.
  play.Until(
      [&] { return play.Script<bool>("mode.wave === mode.waveCount || (mode.battle.KillAllEnemyPlayers(true), false)"); });
  play.Until([&] { return play.Script<bool>(boss); });
}

TEST_F(Fights, AreSeenThroughTheirDisplay) {
  Begin();
  play.Until([&] { return play.Script<bool>("mode.monsters.length > 0"); });
  // put takes a place on the screen, from 0 to 1 in each direction, and moves the first monster to
  // the point of the stage that is seen there. A part counts as faint below half of its opacity.
  play.Script(
      "display = CS.Moxa.UI.UIManager.Instance.TopWindow.transform; camera = mode.battle.CameraDirector.MainCamera;"
      "isFaint = part => display.Find(part).GetComponent(CS.CanvasGroup).alpha < 0.5;"
      "put = (x, y) => { const at = camera.ViewportToWorldPoint(new CS.Vector3(x, y, -camera.transform.position.z));"
      "  mode.monsters[0].PositionFp = CS.BattleUtils.GetFp2ForTS(at.x, at.y); }");
  const auto hides = [&](const std::string& part, const std::string& place) {
    // The monster would walk off by itself, so it is put back before each step while the display
    // has time to fade.
    for (int frame = 0; frame < 30; ++frame) {
      play.Script("put(" + place + ")");
      Play::Step();
    }
    return play.Script<bool>("isFaint('" + part + "')");
  };
  EXPECT_TRUE(hides("Wave", "0.85, 0.9"));
  EXPECT_FALSE(play.Script<bool>("isFaint('Hero')"));
  EXPECT_FALSE(hides("Wave", "0.5, 0.5")) << "it comes back";
  EXPECT_FALSE(hides("Hero", "0.15, 0.9")) << "one's life can always be read";

  play.Script("require('lib/touch').set(true)");
  play.Until([] { return Play::TopWindow() == "TouchInput"; });
  // isFaint looks up "display" when it is called, so from here on it searches the touch controls.
  play.Script("display = CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Surface')");
  EXPECT_TRUE(hides("Attack/Circle", "0.93, 0.12"));
  EXPECT_FALSE(hides("Attack/Circle", "0.5, 0.5"));
  play.Script("require('lib/touch').set(false)");
}

TEST_F(Fights, GiveEachHeroALight) {
  Begin();
  // Joins the names of the lights that are found on the hero, so a second light would show up in
  // the answer as well.
  const auto lights = [&] {
    return play.Script<std::string>(
        "['LampLight', 'ColdLight'].filter(name => mode.hero.ActorModel.transform.Find(name)).join()");
  };
  EXPECT_EQ(lights(), "LampLight");
  // The choice of a hero takes effect in the next fight, which is why this one is left for the
  // lobby first.
  play.Script(
      "require('lib/saves').active().set('storm', 'calmed'); require('lib/heroes').choose(103801);"
      "require('lib/flow').enter('SceneLobby')");
  Begin();
  EXPECT_EQ(lights(), "ColdLight");
}

TEST_F(Fights, LetEveryHeroStrikeWhatFlies) {
  // Sets the marks of the story before the loop, as the heroes it chooses depend on how far the
  // save has come.
  play.Script(
      "save = require('lib/saves').active();"
      "for (const [key, value] of Object.entries({ferry: 'shared', fens: 'lit', storm: 'calmed'})) save.set(key, value)");
  const Ref<Controller> keyboard = Input()->keyboard();
  for (const std::string hero : {"103501", "101401", "102901", "103801"}) {
    play.Script("require('lib/heroes').choose(" + hero + ")");
    Begin();
    play.Until([&] { return play.Script<bool>("mode.monsters.length > 0"); });
    play.Script(
        "foe = mode.monsters[0]; lifeOf = ({Attr}) => CS.BattleUtils.GetFloatForTS(Attr.HP); whole = lifeOf(foe); at = "
        "mode.hero.PositionFp");
    // The foe is held 1.3 ahead of the hero and 3 above the place where he began, whatever it
    // wants to do itself. The jump is pressed in frames 0 to 4 and the blow in 12 to 14, when he
    // is in the air.
    for (int frame = 0; frame < 60; ++frame) {  // out of reach from the ground
      play.Script("foe.PositionFp = CS.BattleUtils.GetFp2ForTS(Number(at.x) + 1.3 * mode.hero.Dir, Number(at.y) + 3)");
      keyboard->SetButton(static_cast<int>(KeyCode::K), frame < 5);
      keyboard->SetButton(static_cast<int>(KeyCode::J), frame >= 12 && frame < 15);
      Play::Step();
    }
    EXPECT_TRUE(play.Script<bool>("lifeOf(foe) < whole")) << hero;
    play.Script("require('lib/flow').enter('SceneLobby')");
  }
}

TEST_F(Fights, WarnWhoeverHasHardlyAnyLifeLeft) {
  Begin();
  // The warning must appear somewhere between 0.3 and 0.2 of the full life, and go away again at
  // 0.9, which is why the healthy case comes last.
  for (const auto& [life, isWarned] : {std::pair("0.3", false), {"0.2", true}, {"0.9", false}}) {
    play.Script("life = mode.hero.Attr; life.SetHP(CS.BattleUtils.GetFpForTS(" + std::string(life) +
                " * CS.BattleUtils.GetFloatForTS(life.MaxHp)))");
    Play::Step(3);
    EXPECT_EQ(play.Script<bool>("CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Peril').gameObject.activeSelf"),
              isWarned)
        << life;
  }
}

TEST_F(Fights, MakeRoomForManyOils) {
  Begin();
  const auto belowOils = [&](int most) {
    play.Script("for (let id = 1; id <= " + std::to_string(most) +
                "; id++) require('lib/oils').pour(mode.hero, CS.Xlsx.BlessQualityConf.Get(id, 1))");
    Play::Step(3);
    // Heights grow upwards, so the combo has to lie lower than the lowest icon. The row must push
    // it down however many oils there are.
    return play.Script<bool>(
        "fight = CS.Moxa.UI.UIManager.Instance.TopWindow.transform; lowest = Math.min(...fight.Find('Hero/Oils/Row')"
        ".GetComponentsInChildren(CS.BattleUIPlayerBuffIcon).map(({transform}) => transform.position.y));"
        "fight.Find('Combo').position.y < lowest");
  };
  for (const int most : {12, 13, 25}) EXPECT_TRUE(belowOils(most)) << most;
}

TEST_F(Fights, ExplainTheIconThatThePlayerPointsAt) {
  Begin();
  play.Script("require('lib/oils').pour(mode.hero, CS.Xlsx.BlessQualityConf.Get(4, 2))");
  Play::Step(2);
  // Points at the icon and gives the text of the prompt, or an empty string when none has opened,
  // which is how the jump is told from the skills.
  const auto explanationOf = [&](const std::string& icon) {
    play.Script("CS.EventSystem.Current().MovePointer(-2, require('autoplay').placeOf('Fight', '" + icon + "/Prompter'))");
    Play::Step(3);
    return Play::IsOpen("Prompt") ? play.Script<std::string>(
                                        "CS.Moxa.UI.UIManager.Instance.FindWindow('Prompt').transform.Find('Panel/"
                                        "Text').GetComponent(CS.MeshText).text")
                                  : "";
  };
  EXPECT_NE(explanationOf("Hero/Oils/Row/Oil003").find("Frost oil"), std::string::npos);
  EXPECT_NE(explanationOf("Skills/Skill1").find("Flare"), std::string::npos);
  EXPECT_EQ(explanationOf("Skills/Jump"), "") << "everybody jumps";
  EXPECT_FALSE(play.Script<bool>(
      "CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Hero/Oils/Row/Oil000').gameObject.activeSelf"))
      << "a kind of oil that the lamp doesn't have takes no place";
  // Makes sure that a prompt is open. Otherwise the last check would pass without the pause having
  // closed anything.
  ASSERT_NE(explanationOf("Skills/Skill1"), "");
  play.Script("CS.Moxa.UI.UIManager.Instance.AcquireWindow('Pause')");
  Play::Step(3);
  EXPECT_FALSE(Play::IsOpen("Prompt")) << "it would lie over the menu";
}

TEST_F(Fights, StandStillBelowMenusWhoseTipsEnd) {
  Begin();
  for (const char* menu : {"Pause", "Controls"}) {
    play.Script(Format("CS.Moxa.UI.UIManager.Instance.AcquireWindow('{0}')", menu));
    Play::Step(3);
  }
  // The tip is to last for one second: it must still be there after 30 steps and be gone after 90.
  // The fight stands still below the menus, and the tip has to end all the same.
  play.Script("require('lib/tips').showTip('Defaults restored', 1)");
  const auto isTold = [&] {
    return play.Script<bool>("CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Panel/Tip').gameObject.activeSelf");
  };
  Play::Step(30);
  EXPECT_TRUE(isTold());
  Play::Step(60);
  EXPECT_FALSE(isTold());
}

// Native code doesn't know this function.
TEST_F(Fights, ForetellLightningByAScript) {
  Begin();
  play.Script("mode.hero.ScriptMgr.CallWithParams('Forewarn', \"text:'storm.lightning'\", null)");
  // Asked before another step is made, so box and label must have their widths at once: the label
  // wider than 300, and the box wider than the label.
  EXPECT_TRUE(play.Script<bool>(
      "box = CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Tip'); box.rect.width > box.Find('Label').rect.width &&"
      "box.Find('Label').rect.width > 300"))
      << "it stands in its box from the first moment";
  Play::Step(2);
  EXPECT_EQ(play.Script<std::string>(
                "CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Tip/Label').GetComponent(CS.Label).text"),
            "Lightning falls where you stand.");
}

TEST_F(Fights, AreEnteredOnceByTwoTaps) {
  play.Until([&] { return Play::TopWindow() == "Lobby"; });
  // Both taps happen in one script, with no frame between them in which the lobby could go away.
  play.Script("{const {tap} = require('autoplay'); tap('Lobby', 'Menu/Fight'); tap('Lobby', 'Menu/Fight')}");
  play.log.clear();
  play.Until([&] { return Play::TopWindow() == "Fight"; });
  // Gives a second entry five seconds to show itself in the log before it is searched for.
  for (int frame = 0; frame < 300; ++frame) MainLoop::Step(1.0 / 60);
  const size_t first = play.log.find("Scene: SceneFight");
  EXPECT_NE(first, play.log.npos);
  EXPECT_EQ(play.log.find("Scene: SceneFight", first + 1), play.log.npos);
}

// A mode of several devices, without the others: it can wait, and it goes on from boss to boss.
TEST_F(Fights, AreFoughtAloneInABossRush) {
  play.Tap("Lobby", "Menu/Bosses");
  play.Reach("ScenePvpBoss");
  play.Until([] { return Play::TopWindow() == "Fight"; });
  play.Script("mode = require('lib/fight').mode");
  play.Script("CS.Moxa.UI.UIManager.Instance.AcquireWindow('Pause')");
  Play::Step(2);
  // A fight that nobody shares can be stopped, unlike the same scene with others in it.
  EXPECT_EQ(FrameTime::timeScale, 0);
  play.Tap("Pause", "Panel/Resume");
  play.Script("goOn = roomIndex => mode.goOnFrom({roomIndex, rooms: [{useTime: 4e9}]}, {deeds: []})");
  // A number out of range is brought to the nearest place that may be reached: 99 becomes 2, and
  // -5 becomes 0.
  for (const auto& [told, place] : {std::pair("99", 2), {"-5", 0}}) {  // a peer may tell anything
    play.Script("goOn(" + std::string(told) + ")");
    EXPECT_EQ(play.Script<int>("mode.place"), place);
  }
  // Translating a key that has no text gives the key itself, so the filter keeps the bosses
  // without a name, and the list must be empty.
  EXPECT_EQ(play.Script<std::string>("CS.Xlsx.MonsterInBossRushConfig.All.map(({MonsterId}) => `boss.${MonsterId}`)"
                                     ".filter(key => require('lib/window').translate(key) === key).join()"),
            "")
      << "bosses without a name";
  for (const int wave : {1, 2, 3}) {
    // Gives 0 as long as no monster is there, so a wave counts as reached when its boss has come
    // and not when its number changes.
    play.Until([&] { return play.Script<int>("mode.monsters.length && mode.wave") == wave; });
    play.Script("for (const boss of mode.monsters) boss.Attr.SetHP(1)");
    play.Until([&] {
      // Heals the hero in each round, so that he can't lose, and then asks for the way. The strike
      // follows from the key's last state, so J goes down and up in turn.
      const int direction = play.Script<int>("mode.hero.Attr.SetHP(1000), require('autoplay').findEnemy()");
      PlayKeys(direction, !Input()->keyboard()->GetButton(static_cast<int>(KeyCode::J)) && direction == 0);
      return play.Script<int>("mode.monsters.length") == 0;
    });
  }
  play.Until([] { return Play::TopWindow() == "Result"; });
  EXPECT_FALSE(play.Script<bool>("mode.isSomebodyFalling()")) << "the battle stands still, so whoever is there would stay";
  EXPECT_EQ(play.Script<std::string>("String(mode.record)"), "Your best so far!");

  // Whoever has won meets two at once behind the others.
  play.Tap("Result", "Panel/Again");
  // The window of the old fight has the same name, so the wait is also for a mode that isn't the
  // old one.
  play.Until([&] { return Play::TopWindow() == "Fight" && play.Script<bool>("require('lib/fight').mode !== mode"); });
  play.Script("mode = require('lib/fight').mode; mode.place = 3");
  play.Until([&] { return play.Script<int>("mode.monsters.length") == 2; });
  // Goes through a copy, since the list of monsters may shrink while they die.
  play.Script("for (const boss of [...mode.monsters]) boss.Attr.SetHP(0)");
  play.Until([] { return Play::TopWindow() == "Result"; });
  EXPECT_TRUE(play.Script<bool>("mode.isWon"));
}

// Otherwise a player could take the others elsewhere at any time.
TEST_F(Fights, GoOnOnlyFromWhatWasAskedFor) {
  play.Tap("Lobby", "Menu/Bosses");
  play.Reach("ScenePvpBoss");
  play.Until([] { return Play::TopWindow() == "Fight"; });
  // tell plays a peer: it hands over a message with room 2 and then the synchronisation of the
  // present step, and gives the place where the mode is afterwards. An answer of 0 means that the
  // message had no effect.
  play.Script(R"(
    mode = require('lib/fight').mode;
    tell = seat => {
      const codec = require('lib/codec'), {code, type} = mode.restore, step = CS.LockStepManager.Instance.m_logicFrame;
      mode.receive(seat, code, codec.encode({$type: type, roomIndex: 2, rooms: [{useTime: 9}]}));
      mode.receive(seat, CS.FightExDataType.TsDungeonSync, codec.toBytes({deeds: [], step}));
      return mode.place;
    };
  )");
  EXPECT_EQ(play.Script<int>("tell(1)"), 0);
  play.Script("mode.giveTurn({index: 2})");
  EXPECT_EQ(play.Script<int>("tell(2)"), 0) << "this device knows it itself";
  play.Script("mode.giveTurn({index: 2}, true)");
  EXPECT_EQ(play.Script<int>("tell(1)"), 0) << "another one was asked";
  // The accepted message comes last. It moves the mode to place 2, after which a refusal could no
  // longer be told from a success.
  EXPECT_EQ(play.Script<int>("tell(2)"), 2);
}

// Fights of teams ask another physics for the ground, which may take a ledge for it from below.
TEST_F(Fights, LetNobodyHangBelowALedge) {
  BeginShared("ScenePvpBreed");
  // jump puts the hero under the left part of a ledge and makes him jump. For a ledge at 10, 5
  // with a scale of 2 and 0.45 aside he starts at 7.45, 2.35.
  play.Script(R"(
    ledges = mode.battle.WorldMgr.Stages.flatMap(({Model}) => [...Model.Model.GetComponentsInChildren(CS.BoxCollider2D, true)])
      .filter(({gameObject}) => gameObject.name === 'Platform').map(({transform}) => transform);
    jump = (ledge, aside) => {
      const {position: {x, y}, lossyScale} = ledge;
      mode.hero.PositionFp = CS.BattleUtils.GetFp2ForTS(x - 1.5 * lossyScale.x + aside, y - 2.65);
      mode.hero.ActionMgr.ChangeAction('jump');
    })");
  // The stage needs at least ten ledges for this. After 90 steps the hero must have come down, and
  // an action whose name begins with "drop" would mean that he hasn't.
  for (int ledge = 0; ledge < 10; ++ledge) {
    for (const char* aside : {"0.45", "0.5"}) {
      play.Script("jump(ledges[" + std::to_string(ledge) + "], " + aside + ")");
      Play::Step(90);
      EXPECT_FALSE(play.Script<bool>("mode.hero.ActionMgr.CurrentActionName.startsWith('drop')")) << ledge << " " << aside;
    }
  }
}

// With others, a fight goes on while a player has windows open.
TEST_F(Fights, CloseWhatLiesOverAStageWithIt) {
  BeginShared("ScenePvpBoss");
  play.Script(
      "windows = CS.Moxa.UI.UIManager.Instance; isOpen = name => "
      "Boolean(windows.FindWindow(name))");
  // Opens two windows, one above the other, and sets time going again, as it would run on in a
  // fight with others.
  const auto cover = [&] {
    play.Script("for (const name of ['Pause', 'Settings']) windows.AcquireWindow(name); CS.Moxa.GameTime.timeScale = 1");
    ASSERT_EQ(Play::TopWindow(), "Settings");
  };
  const auto isFightOnTop = [&] {
    return play.Script<bool>("windows.IsTopWindow('Fight', true) && !isOpen('Pause') && !isOpen('Settings')");
  };
  const auto isSteered = [] { return GameInputManager::Instance()->ActorActionFlag() == Moxa::Input::LockFlag::None; };
  cover();
  play.Script("mode.isRunning = false");  // as when the next room is ready
  play.Until([&] { return play.Script<bool>("mode.isRunning"); });
  EXPECT_TRUE(isFightOnTop());
  // The windows are gone before the controls come back, so this waits where the check above
  // doesn't.
  play.Until(isSteered);  // as soon as all may begin
  cover();
  play.Script("mode.end(false)");
  EXPECT_TRUE(isFightOnTop());
  EXPECT_FALSE(isSteered()) << "nobody does anything more";
  play.Tap("Result", "Panel/Lobby");
  BeginShared("ScenePvpBoss");
  play.Script("windows.AcquireWindow('Pause')");
  play.Tap("Pause", "Panel/Leave");
  play.Reach("SceneLobby");
}

// Nor does it wait for who looks at the map.
TEST_F(Fights, LeaveTheMapOpenUntilItsReaderFalls) {
  BeginShared("ScenePvpBreed");
  // The map counts as covering when it is open or when scripts still hold back the controls, so a
  // lock that is left behind is found too.
  play.Script(
      "map = mode.battle.WorldMgr.MiniMap; isCovered = () => Boolean(map.IsOpenMap || "
      "CS.GameInputManager.Instance.GetActorActionLockFlag(CS.Moxa.Input.LockFlag.ScriptRequire))");
  play.Tap("Fight", "MinimapWidget/Place/Open");
  Play::Step(2);
  play.Script("mode.bringOil(); mode.offer()");
  Play::Step(2);
  EXPECT_EQ(Play::TopWindow(), "Fight") << "nothing to choose comes over it";
  ASSERT_TRUE(play.Script<bool>("isCovered()"));
  // Gives this mode a fixed answer of its own, as if the hero had fallen, without a fight that
  // would take him there.
  play.Script("Object.defineProperty(mode, 'isOut', {value: true})");
  Play::Step(2);
  EXPECT_FALSE(play.Script<bool>("isCovered()")) << "the others fight on, and he watches them";
}

// While one reads what to do with it, friends may drink from the spring, or travel and take him along.
TEST_F(Fights, AskOnlyWhatCanStillBeChosen) {
  BeginShared("ScenePvpBreed");
  // ask brings the hero to the spring with 20 points of life, so that there is a reason to drink,
  // and lets time run on, as friends keep playing.
  play.Script(R"(
    comeTo = ({x, y}) => { mode.hero.PositionFp = CS.BattleUtils.GetFp2ForTS(x, y + 0.05); };
    hurt = () => mode.hero.Attr.SetHP(CS.BattleUtils.GetFpForTS(20));
    ask = () => { comeTo(mode.springPlace); hurt(); mode.ask(mode.spring.ask(mode), 'spring'); CS.Moxa.GameTime.timeScale = 1; })");
  const auto isAsked = [] { return Play::TopWindow() == "Choice"; };
  const auto isSteered = [] { return GameInputManager::Instance()->ActorActionFlag() == Moxa::Input::LockFlag::None; };
  play.Until(isSteered);
  // Three ways for the question to lose its sense: the friends travel on, the hero no longer
  // stands at the spring, or the last draught is gone.
  for (const char* end : {"comeTo({x: 5, y: 2}); mode.comeAlong(0)", "comeTo({x: 5, y: 2})",
                          "mode.spring.left = 0; mode.shareSpring('Ada')"}) {
    play.Script("ask()");
    play.Until(isAsked);
    // A friend drinks but leaves one draught, so the window has to stay open and tell the new
    // number.
    play.Script("mode.spring.left = 1; mode.shareSpring('Ada')");
    Play::Step(2);
    const std::string offer = play.Script<std::string>(
        "CS.Moxa.UI.UIManager.Instance.FindWindow('Choice').transform.Find('Panel/First/"
        "Label').GetComponent(CS.Label).text");
    EXPECT_TRUE(offer.starts_with("Drink (1 left)")) << offer;
    play.Script(end);
    Play::Step(4);
    EXPECT_FALSE(isAsked()) << end;
    EXPECT_FALSE(isSteered()) << "a press that was meant for the window would be a blow";
    // The controls come back a little later, and the next question begins from that state.
    play.Until(isSteered);
  }
}

TEST_F(Fights, KeepTheLifeOfWhoLeavesThem) {
  BeginShared("ScenePvpBreed");
  // lifeAfter gives the hero 80 points, lets the mode pass a second with them, and then takes them
  // all away. With a netState of 1 he has left, and with 0 he was beaten. It puts the state back
  // to 0, so that the next call starts alike.
  play.Script(R"(
    const {hero} = mode, [member] = CS.PvpDefine.ls_info.playerList, set = life => hero.Attr.SetHP(CS.BattleUtils.GetFpForTS(life));
    CS.LockStepManager.Instance.m_reconnectPlayerId = 99;  // nobody comes back
    lifeAfter = netState => {
      set(80);
      mode.second(1);
      member.netState = netState;
      set(0);
      const {health} = mode.describeRun().team[0];
      member.netState = 0;
      return health;
    })");
  EXPECT_EQ(play.Script<int>("lifeAfter(1)"), 80);
  EXPECT_EQ(play.Script<int>("lifeAfter(0)"), 40) << "he was beaten, and gets up with half of it";
}

// Foes are there before he has seen where he is.
TEST_F(Fights, GoOnWithHalfOfOnesLifeAtLeast) {
  BeginShared("ScenePvpBreed");
  // Replaces the team's record by the same member with another health, then gathers the team and
  // reads the hero's life. A stored 6 is raised to 40, while 70 is enough and stays.
  play.Script(
      "comeBackWith = health => { const [one] = mode.describeRun().team; mode.run.team = [{...one, health}]; mode.gather();"
      "return CS.BattleUtils.GetFloatForTS(mode.hero.Attr.HP); }");
  EXPECT_EQ(play.Script<int>("comeBackWith(6)"), 40);
  EXPECT_EQ(play.Script<int>("comeBackWith(70)"), 70);
}

// Whoever comes back in the last moment saves the fight for the fallen, who then win or lose like everybody.
TEST_F(Fights, ForgetThatAllHadLeftOnceSomebodyIsBack) {
  BeginShared("ScenePvpBreed");
  // The first end is for a run that all have left, and its tale is kept for comparison. After
  // takeBack the second end must tell its own tale, without the consolation of the first.
  play.Script("mode.isForsaken = true; mode.end(false); consolation = mode.tale.join(); mode.takeBack(); mode.end(true)");
  EXPECT_NE(play.Script<std::string>("consolation"), "");
  EXPECT_FALSE(play.Script<bool>("mode.tale.includes(consolation)"));
}

TEST_F(Fights, AreSteeredBesideTheMapOfTheArena) {
  BeginShared("ScenePvp");
  play.Script("mode.battle.WorldMgr.MiniMap.OpenMiniMap(false)");
  EXPECT_FALSE(GameInputManager::Instance()->GetActorActionLockFlag(Moxa::Input::LockFlag::ScriptRequire));
  // The map is closed by a key that also opens the pause, so the top window is checked as well, to
  // see that one press doesn't do both.
  Play::Step(10);
  Play::Press(Plexin::KeyCode::Escape);
  Play::Step(10);
  EXPECT_FALSE(play.Script<bool>("require('lib/fight').mode.battle.WorldMgr.MiniMap.IsOpenMap"));
  EXPECT_EQ(Play::TopWindow(), "Fight") << "the same key pauses";
}

// Three seconds after their first step, and at once when somebody comes back for whom all begin anew
TEST_F(Fights, ObeyADirectionThatIsHeldAsTheyBegin) {
  BeginShared("ScenePvpBoss");
  play.Script("CS.Moxa.UI.UIManager.Instance.AcquireWindow('Pause')");  // which gives nobody a head start
  Play::Step(2);
  play.Tap("Pause", "Panel/Resume");
  PlayKeys(1, false);
  // Looks at the direction that the input has stored for the hero and not at his movement, so a
  // wall or a blow doesn't matter. Straight to the right is 1, 0.
  const auto isObeyed = [] {
    const Ptr<IInput> input = BattleBase::Cur->PlayerSelf->Input;
    return Cast<PlayerInput>(input)->GetMoveDirFromPureInputCache() == Fp2(1, 0);
  };
  play.Until(isObeyed);
  // Thirty logic frames make a second, so 90 are the three seconds, with a little room for the
  // steps between two looks.
  EXPECT_NEAR(play.Script<int>("CS.LockStepManager.Instance.m_logicFrame"), 90, 3);
  play.Script("require('lib/fight').mode.restart()");
  Play::Step(6);
  EXPECT_TRUE(isObeyed());
  play.Script("CS.LockStepManager.Instance.EnterChangeScene()");
  Play::Step(6);
  // The key goes up while the scene changes, when nobody is steered. The input has to notice that
  // afterwards and not go on with the old direction.
  PlayKeys(0, false);
  Play::Step(6);
  play.Script("CS.LockStepManager.Instance.ExitChangeScene()");
  Play::Step(6);
  EXPECT_FALSE(isObeyed()) << "it was let go while the next room was loading";
  PlayKeys(1, false);
  play.Until(isObeyed);
  // Ends the fight from inside a step. The replacement removes itself first, so the mode's own
  // tick is back for the next one.
  play.Script("mode.tick = () => { delete mode.tick; mode.end(false); }");
  Play::Step(6);
  EXPECT_FALSE(isObeyed()) << "who has won or lost does nothing more";
  PlayKeys(0, false);
}

// It stands outside until its time has come.
TEST_F(Fights, LeaveTheBossOfTheArenaAloneUntilItComes) {
  play.Until([] { return Play::TopWindow() == "Lobby"; });
  // Alone in the arena, the hero would be the last one left and win at once. This has to be set
  // before the mode exists, so that the fight goes on.
  play.Script("Object.defineProperty(require('GamePlay/Battle/ArenaMode').default.prototype, 'isDecided', {value: false})");
  BeginShared("ScenePvp");
  play.Until([&] { return play.Script<int>("CS.LockStepManager.Instance.m_logicFrame") > 100; });  // all are steered
  play.Script("[boss] = mode.rules.bossList; isStriking = false");
  for (int blow = 0; blow < 12; ++blow) {
    // The hero is brought back to the boss's place before each blow, so that he stands where a
    // blow would hurt it if it were there.
    play.Script("mode.hero.PositionFp = boss.bornPos");
    Play::Press(Plexin::KeyCode::J);
    Play::Step(10);
    // Remembers whether one of the looks found him attacking. Without that, a boss with full life
    // would prove nothing.
    play.Script("isStriking ||= mode.hero.ActionMgr.CurrentActionType === CS.ActionType.Attack");
  }
  EXPECT_TRUE(play.Script<bool>("isStriking"));
  EXPECT_TRUE(play.Script<bool>("boss.obj.Attr.IsHpMax"));
}

// In the arena, which goes on without a relay, too
TEST_F(Fights, EndAtAFarDoorOrForTheLastOne) {
  BeginShared("ScenePvp");
  play.Script(
      "float = CS.BattleUtils.GetFloatForTS; near = (one, other) => Math.hypot(one.x - "
      "other.x, one.y - other.y);"
      "mode.openDoor(); door = mode.doors[0].place");
  // Collects the tips and calls for them directly, first as a hero who is down, then as one beaten
  // by nobody and by a monster. The victors are cleared at the end, as these defeats were made up
  // and the fight goes on.
  play.Script(
      "tips = []; CS.Moxa.UI.UIManager.Instance.OnShowTips.add(text => tips.push(text)); "
      "mode.hero.nearDeath = true; mode.tellDown(); mode.hero.nearDeath = false; "
      "for (const victor of [null, {BaseID: 900001}]) mode.tellDefeat(mode.hero, victor); mode.victors.clear()");
  EXPECT_EQ(play.Script<std::string>("tips[0]"), "You are down. Once the violet bar is empty, you are out");
  EXPECT_EQ(play.Script<std::string>("tips.slice(-2).join()"), "The poison has beaten you,Mossling has beaten you");
  EXPECT_TRUE(play.Script<bool>("near(door, mode.hero.Position) > 24")) << "not in the same room";
  EXPECT_TRUE(
      play.Script<bool>("[...mode.rules.exitMap.get(mode.poison.clean.at(-1).RoomIndex)].some(({x, y}) => near({x: "
                        "float(x), y: float(y)}, door) < 1)"))
      << "poison takes its room last";
  // Teleports the actor that belongs to the door and compares its room before and after, since it
  // must not go where this device's hero happens to be.
  play.Script(
      "actor = mode.doors[0].actor; roomOf = place => mode.battle.WorldMgr.FindRoomByPos(place).RoomIndex; before = "
      "roomOf(actor.PositionFp);"
      "actor.ScriptMgr.CallWithParams('TeleportToMapElement', \"name:'SpawnTreasurePvp'\", null)");
  EXPECT_TRUE(play.Script<bool>("roomOf(actor.PositionFp) === before")) << "on each device, wherever its own hero is";
  play.Until([] { return Play::TopWindow() == "Result"; });
  EXPECT_TRUE(play.Script<bool>("mode.isWon"));
  EXPECT_EQ(play.Script<std::string>("String(mode.record)"), "Nobody else is left: you have won");
}

// Of two teams and one who is alone: Ada gets out, Cyd stands at the end, all others have fallen.
TEST_F(Fights, AreWonByTeamsTogether) {
  // Factions are teams: Ada and Bob, Cyd and Dan, and Eve alone, hence three places. The seconds
  // are how long somebody lasted, and 0 stands for nobody's end yet. The map says that Dan has
  // beaten Bob, and the fight took 90 seconds.
  play.Script(R"(
    time = CS.BattleUtils.GetFpForTS;
    make = (name, Faction, seconds, PVPExit, IsHPZero) => ({name, hero: {Faction, PVPExit, Attr: {IsHPZero}, Statistics: {PvpLiveTime: time(seconds)}}});
    players = [make('Ada', 2, 70, true, false), make('Bob', 2, 10, false, true), make('Cyd', 3, 0, false, false), make('Dan', 3, 30, false, true),
               make('Eve', 4, 20, false, true)];
    tell = (seat, among) => {
      const {isWon, summary, record} = require('GamePlay/Battle/standings').sumUp(among[seat].hero, among, new Map([[players[1].hero, players[3].hero]]), 90, 'watch.last');
      return [isWon, String(summary).split('   ')[0], record].join('; ');
    })");
  const auto told = [&](int seat, const std::string& among) {
    return play.Script<std::string>("tell(" + std::to_string(seat) + ", " + among + ")");
  };
  // Bob fell first of all but shares the victory, because Ada of his team got out.
  EXPECT_EQ(told(1, "players"), "true; Place 1 of 3; Dan has beaten you   First: Ada");
  EXPECT_EQ(told(3, "players").substr(0, 19), "false; Place 2 of 3");
  EXPECT_EQ(told(4, "players").substr(0, 19), "false; Place 3 of 3");
  // Without Ada the seats move up by one, so 2 is Dan. He has fallen, but Cyd of his team still
  // stands, which makes them first.
  EXPECT_EQ(told(2, "players.slice(1)").substr(0, 18), "true; Place 1 of 3") << "nobody has got out";
  // Fay has no life left while her time is still 0, so she fell just now and comes before Dan's 30
  // and Eve's 20 seconds.
  EXPECT_EQ(told(1, "[players[3], make('Fay', 5, 0, false, true), players[4]]").substr(0, 18), "true; Place 1 of 3")
      << "whoever falls in this step has outlasted those before";
}

// One blow fells two. Their mode hears of it only after it has summed up.
TEST_F(Fights, TellOfATieAndWhoseBlowItWas) {
  // The sums are made for all three before fall sets times and victors. The texts are built when
  // tell asks for them, so they must show what was entered afterwards.
  play.Script(R"(
    make = (name, Faction, IsHPZero) => ({name, hero: {Faction, Attr: {IsHPZero}, Statistics: {PvpLiveTime: CS.BattleUtils.GetFpForTS(0)}}});
    players = [make('Ada', 1, true), make('Bo', 2, true), make('Cy', 3, false)];
    victors = new Map();
    const {sumUp} = require('GamePlay/Battle/standings'), all = players.map(({hero}) => sumUp(hero, players, victors, 58, 'watch.last'));
    tell = seat => `${all[seat].summary}; ${all[seat].record}`;
    fall = (seat, seconds) => {
      victors.set(players[seat].hero, players[2].hero);
      players[seat].hero.Statistics.PvpLiveTime = CS.BattleUtils.GetFpForTS(seconds);
    };
    fall(0, 58); fall(1, 58))");
  EXPECT_EQ(play.Script<std::string>("tell(0)"), "Tied for place 2 of 3   Lasted 0:58; Cy has beaten you   First: Cy");
  EXPECT_EQ(play.Script<std::string>("tell(2)"), "Place 1 of 3   Lasted 0:58; You have beaten Ada, Bo");
  // One second less breaks the tie: Ada drops to place 3, and Bo has place 2 for himself.
  play.Script("fall(0, 57)");
  EXPECT_EQ(play.Script<std::string>("tell(0).split('   ')[0]"), "Place 3 of 3");
  EXPECT_EQ(play.Script<std::string>("tell(1).split('   ')[0]"), "Place 2 of 3");
}

TEST_F(Fights, GoTheSameWayWithTheSameSeed) {
  Begin();
  Guard();
  EXPECT_TRUE(Fight(&PlayKeys));
  const std::vector<std::string> first = steps;
  // Makes sure that something was recorded, as two empty lists would be equal too.
  EXPECT_GT(first.size(), 20u);
  Begin();
  Guard();
  EXPECT_TRUE(Fight(&PlayKeys));
  EXPECT_EQ(steps, first);
}

TEST_F(Fights, AreWonWithTapsAndSwipes) {
  play.Script("touch = require('lib/touch'); touch.set(true); touch.isSwiped = true");
  Begin();
  Guard();
  // Switches from one kind of touch control to the other while the fight is on. It ends with
  // swipes, whose button the blows below press.
  for (const char* choice : {"false", "true"}) {  // who changes his mind on the way
    play.Script(std::string("touch.isSwiped = ") + choice);
    Play::Step(3);
  }
  EXPECT_TRUE(Fight([&](int direction, bool strikes) {
    // Stands for the thumb: a direction of -1 pushes 60 to the left, and a strike presses the
    // button that the next round lets go.
    const std::string walks = std::to_string(direction * 60), event = strikes ? "PointerDown" : "PointerUp";
    play.Script("CS.CommandManager.Instance.ResolveInput(CS.InputCmd.Move, true, new CS.Vector2(" + walks + ", 0))");
    play.Script("CS.Moxa.UI.UIExtensions." + event +
                "(CS.Moxa.UI.UIManager.Instance.FindWindow('Fight').transform.Find('Swipes/Swipes/Strike'))");
  }));
  EXPECT_TRUE(play.Script<bool>("touch.isShown"));
  // One key press is enough to hide the touch controls, though touch is still set.
  Play::Press(KeyCode::UpArrow);
  EXPECT_FALSE(play.Script<bool>("touch.isShown")) << "who takes keys sees keys";
  play.Script("touch.set(false)");
}

// Through a pause, and into the next fight
TEST_F(Fights, GoOnUnderAThumbThatStays) {
  // The two kinds of control have their stick in different windows, so each case names the window
  // to wait for and the path in it.
  const struct {
    const char *isSwiped, *window, *stick;
  } cases[] = {{"false", "TouchInput", "Surface/Direction"}, {"true", "Fight", "Swipes/Swipes/Walk/Base"}};
  for (const auto& [isSwiped, window, stick] : cases) {
    Begin();
    play.Script(std::string("touch = require('lib/touch'); touch.set(true); touch.isSwiped = ") + isSwiped);
    const auto windows = Moxa::UI::UIManager::Instance();
    const auto isOpen = [&] { return static_cast<bool>(windows->FindWindow(window)); };
    play.Until(isOpen);
    Play::Step(5);
    // Finds the stick on the screen, where pointers are measured, and presses there. The finger
    // then moves 60 to the left and isn't lifted until the next fight.
    const Vector3 place = windows->FindWindow(window)->transform().Find(stick)->position();
    const Vector2 middle = windows->MainCamera()->WorldToScreenPoint(place).XY();
    EventSystem::Current()->PressPointer(3, middle);
    EventSystem::Current()->MovePointer(3, middle + Vector2(-60, 0));
    const auto isLed = [&] {
      Play::Step(5);
      return play.Script<bool>("mode.hero.Input.GetMoveDirSimple().x < 0");
    };
    EXPECT_TRUE(isLed()) << stick;
    play.Script("CS.Moxa.UI.UIManager.Instance.AcquireWindow('Pause')");
    // The pause takes the control away without a release of the finger. After it the same touch
    // has to lead again, with no new press.
    EXPECT_FALSE(isLed()) << stick;
    play.Tap("Pause", "Panel/Resume");
    play.Until([] { return Play::TopWindow() != "Pause"; });
    EXPECT_TRUE(isLed()) << stick;
    // Drops the old mode, so that a script which comes too early fails instead of asking the fight
    // that is over.
    play.Script("mode = undefined; require('lib/flow').enter('SceneFight')");
    play.Reach("SceneTransition");
    play.Reach("SceneFight");
    play.Until(isOpen);
    play.Script("mode = require('lib/fight').mode");
    play.Until(isLed);
    // Lifting the finger is what ends the walk, in a fight that never saw it put down.
    EventSystem::Current()->ReleasePointer(3, middle);
    EXPECT_FALSE(isLed()) << stick;
    play.Script("touch.set(false); require('lib/flow').enter('SceneLobby')");
    play.Reach("SceneLobby");
  }
}

TEST_F(Fights, AreLostByWhoWaitsForABite) {
  Begin();
  play.Script("mode.hero.Attr.SetHP(1)");
  // He attacks as long as the monsters are unhurt and stands still after the first wound, so with
  // one point of life the next bite decides.
  EXPECT_FALSE(Fight(&PlayKeys, [&] { return play.Script<bool>("mode.monsters.every(monster => monster.Attr.IsHpMax)"); }));
  EXPECT_EQ(play.Script<std::string>("String(mode.record)"), "Your farthest is wave 1");
  // Winning after the loss must beat the record of wave 1 that was just set.
  Begin();
  Guard();
  EXPECT_TRUE(Fight(&PlayKeys));
  EXPECT_EQ(play.Script<std::string>("String(mode.record)"), "Your best so far!");
}

// One from each side: the second finds nobody who is free.
TEST_F(Fights, LetOneSpiderAtATimePull) {
  Begin();
  // Spawns one spider 6 to the right and one 6 to the left. The opposite sign of way as direction
  // turns each towards the hero.
  play.Script(
      "spiders = [6, -6].map(way => CS.BattleUtils.SpawnMonster(900005, CS.BattleUtils.GetFp2ForTS(mode.hero.Position.x + "
      "way, 0.05),"
      "                                                         CS.BattleUtils.GetFpForTS(-way), 1, null, null, null, '', "
      "'', true))");
  const auto pulling = [&] {
    return play.Script<int>("spiders.filter(({ActionMgr}) => ActionMgr.CurrentActionName === 'drag').length");
  };
  play.Until([&] { return pulling() > 0; });
  // Twenty steps are watched and not just the first, as the second spider could join in a moment
  // later.
  for (int frame = 0; frame < 20; ++frame) {
    EXPECT_EQ(pulling(), 1);
    Play::Step();
  }
}

// The ferrywoman throws her chain: in the air she hangs from it, and on the ground it brings somebody to her.
TEST_F(Fights, HangOnAChain) {
  play.Until([&] { return Play::TopWindow() == "Lobby"; });
  play.Script("require('lib/saves').active().set('ferry', 'told'); require('lib/heroes').choose(101401)");
  Begin();
  // Presses the key again and again until the hero is in the named action, since a press during
  // another action may go unheard.
  const auto act = [&](KeyCode key, const std::string& action) {
    play.Until([&] {
      Play::Press(key);
      return play.Script<std::string>("mode.hero.ActionMgr.CurrentActionName") == action;
    });
  };
  act(KeyCode::K, "jump");
  // W is held while the chain is thrown, which makes her hang from it; without it the same key
  // gives "pull" further down.
  Input()->keyboard()->SetButton(static_cast<int>(KeyCode::W), true);
  act(KeyCode::U, "SPM_hang");
  Input()->keyboard()->SetButton(static_cast<int>(KeyCode::W), false);
  act(KeyCode::K, "SPM_Hend");
  // Puts her on the ground, 3 to the left of a monster and facing it, so that the chain has
  // somebody to catch.
  play.Script(
      "mode.hero.PositionFp = CS.BattleUtils.GetFp2ForTS(mode.monsters[0].Position.x - 3, 0.05); mode.hero.DirFp = "
      "CS.BattleUtils.GetFpForTS(1)");
  act(KeyCode::U, "pull");
  play.Until([&] {
    return play.Script<bool>("mode.monsters.some(({Position: {x}}) => Math.abs(x - mode.hero.Position.x) < 1.5)");
  });
}

// Where the shade dashes off, a shadow strikes and is gone.
TEST_F(Fights, LeaveAShadowBehind) {
  play.Until([&] { return Play::TopWindow() == "Lobby"; });
  play.Script("require('lib/saves').active().set('fens', 'lit'); require('lib/heroes').choose(102901)");
  Begin();
  // Counts the actors with the hero's own number, and she is one of them: 2 means that the shadow
  // is there, and 1 that she is alone.
  const auto shades = [&] {
    return play.Script<int>("[...mode.battle.PlayerObjMgr.ActorList].filter(actor => actor.BaseID === 102901).length");
  };
  // The comma makes each round press first and count afterwards, so the dash is repeated until a
  // shadow appears.
  play.Until([&] { return Play::Press(KeyCode::L), shades() == 2; });
  play.Until([&] { return shades() == 1; });
}

}  // namespace
}  // namespace zarn

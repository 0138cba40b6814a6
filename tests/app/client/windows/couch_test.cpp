/*
 * Plays the game with two pads at one screen. The tests plug in controllers, set their buttons and
 * sticks, step frames of a sixtieth of a second, and read heroes, camera and windows back through
 * scripts. Begin leads from the login through the choice of seats into a fight, where the pad
 * called first moves the hero and second his partner. Names that scripts assign without declaring
 * them, such as mode, stay for the later scripts of a test, so the order of scripts matters.
 */
#include "app/client/play.h"
#include "engine/gfx/screen.h"
#include "engine/input/package.h"
#include "engine/input/standard_elements.h"

// Two players at one screen.
namespace zarn {
namespace {

using Plexin::Controller;

class Couch : public testing::Test {
 protected:
  // The elements are set before Connect, so that the pad is whole when the package sees it. The
  // test keeps the returned pad to move it.
  static Ref<Controller> PlugIn(const char* name) {
    const auto pad = MakeRef<Controller>();
    pad->identity.controllerType = Plexin::ControllerType::Joystick;
    pad->name = name;
    pad->elements = Plexin::GamepadElements();
    Plexin::Package::Instance()->Connect(pad);
    return pad;
  }
  // Sixty of them are one second of play.
  static void Frames(int count) {
    for (; count > 0; --count) MainLoop::Step(1.0 / 60);
  }
  // Held for three frames and released for three, so the game sees both, and a second press counts
  // as a new one.
  static void Press(const Ref<Controller>& pad, const char* button) {
    for (const bool isDown : {true, false}) {
      pad->SetButton(pad->FindElement(button)->id, isDown);
      Frames(3);
    }
  }
  // The stick stays there until the next Push, and nothing happens before frames are run.
  static void Push(const Ref<Controller>& pad, float direction) {
    pad->SetAxis(pad->FindElement("Left Stick X")->id, direction);
  }
  // Here hero is a field of the mode, "hero" or "partner". The mode is looked up anew on each
  // call, so this also works after another fight has begun.
  float PlaceOf(const char* hero) {
    return play.Script<float>(std::string("Number(require('lib/fight').mode.") + hero + ".Position.x)");
  }
  // Opens nothing itself: it waits for the window to be on top and gives it ten more frames.
  void Open(const char* window) {
    play.Until([&] { return Play::TopWindow() == window; });
    Frames(10);
  }

  // One controller is plugged in after the question, and taken first.
  void Begin(int game) {  // from the boss rush on
    play.Tap("Login", "Start");
    Open("Lobby");
    second = PlugIn("Second");
    play.Tap("Lobby", "Menu/Together");
    play.Tap("Together", "Panel/Ask/Where/Choice");
    // Each tap goes one game further: 0 stays with the boss rush, 1 and 2 lead to the next ones,
    // and 2 is the fens.
    for (; game > 0; --game) play.Tap("Together", "Panel/Ask/Mode/Choice");
    play.Tap("Together", "Panel/Ask/Open");
    Open("ControllerBinding");
    first = PlugIn("First");
    // The order of these presses gives the seats: first becomes the hero, though second was
    // plugged in earlier.
    for (const Ref<Controller>& pad : {first, second}) Press(pad, "X");
    Frames(30);
    Press(second, "A");  // begins
    Open("Fight");
    play.Script("mode = require('lib/fight').mode");
  }
  // Boolean turns whatever the condition gives, such as an object, null or a number, into true or
  // false.
  bool Is(const std::string& condition) { return play.Script<bool>("Boolean(" + condition + ")"); }

  Play play;
  Ref<Controller> first, second;
};

// Fingers take no seat, and the keyboard only one.
TEST_F(Couch, TellsWhatASeatNeeds) {
  play.Tap("Login", "Start");
  Open("Lobby");
  play.Script("CS.TouchInput.SetMobileUI(true); require('lib/couch').ask('fight')");
  Open("ControllerBinding");
  // Compares with the translation of a key and not with words, so the test holds in whatever
  // language is set.
  const auto tells = [&](const char* text) {
    Frames(2);
    return Is(std::string("CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Panel/Second/"
                          "Empty').GetComponent(CS.Label).text === require('lib/window').translate('") +
              text + "')");
  };
  // With fingers alone, both seats lack something. A key brings in the keyboard, so one more
  // device is needed; with the pad there are enough.
  EXPECT_TRUE(tells("couch.needs"));
  Play::Press(Plexin::KeyCode::A);
  EXPECT_TRUE(tells("couch.needsOne"));
  PlugIn("Second");
  EXPECT_TRUE(tells("couch.press"));
}

TEST_F(Couch, TwoControllersMoveTwoHeroes) {
  Open("Login");
  // Switched on before the game, to see that it is off during the fight for two and on again in
  // the lobby.
  play.Script("touch = require('lib/touch'); touch.set(true)");
  Begin(1);
  EXPECT_FALSE(Is("touch.isOn")) << "they would hide whose keys are whose";
  EXPECT_TRUE(play.Script<bool>("CS.BattleBase.Cur.IsLocalCoopMode"));
  const float hero = PlaceOf("hero"), partner = PlaceOf("partner");
  Push(first, 1);
  Push(second, -1);
  Frames(20);
  EXPECT_GT(PlaceOf("hero"), hero + 1) << "who was first to take a controller";
  EXPECT_LT(PlaceOf("partner"), partner - 1);

  // The game waits for a controller that was pulled out, and gives it back to its player.
  Plexin::Package::Instance()->Disconnect(second);
  Open("Pause");
  // A new controller with the old name, so the seat can't be found again by the object itself.
  const Ref<Controller> again = PlugIn("Second");
  play.Tap("Pause", "Panel/Resume");
  Frames(30);
  const float before = PlaceOf("partner");
  Push(again, 1);
  Frames(20);
  EXPECT_GT(PlaceOf("partner"), before + 1);
  play.Script(
      "level = require('GamePlay/Battle/BattleJsExternCall'); level.BattleMorveSetTempRebornPoint({x: 5, y: 0.05}); "
      "level.BattleTeleport({})");
  // Both sticks are still pushed, so the places are compared before Frames runs again.
  EXPECT_EQ(PlaceOf("hero"), 5);
  EXPECT_EQ(PlaceOf("partner"), 5) << "levels lead all on";

  // One goes on while the other lies on the ground, and helps him up by beating the wave.
  Push(first, 0);
  Push(again, 0);
  // One at zero must not end the game for both; beating the wave brings the next one and sets him
  // on his feet.
  play.Script("mode = require('lib/fight').mode; mode.partner.Attr.SetHP(0)");
  Frames(60);
  EXPECT_FALSE(play.Script<bool>("Boolean(mode.isOver)"));
  play.Script("mode.battle.KillAllEnemyPlayers(true)");
  play.Until([&] { return play.Script<bool>("mode.wave === 2"); });
  EXPECT_FALSE(play.Script<bool>("mode.partner.Attr.IsHPZero"));
  // Each of the two must be the target of some monster, so that they don't all go for one.
  EXPECT_TRUE(
      Is("mode.team.every(({UniqueId}) => mode.monsters.some(({TargetMgr}) => TargetMgr.GetDefaultTarget()?.UniqueId === "
         "UniqueId))"));
  play.Script("mode.team.forEach(hero => hero.Attr.SetHP(0))");
  play.Tap("Result", "Panel/Lobby");
  Open("Lobby");
  // The four include both pads, which were shared out between the players during the fight.
  EXPECT_EQ(Plexin::Package::Instance()->players()[0]->controllers().Count(), 4) << "all are the first player's again";
  EXPECT_TRUE(Is("touch.isOn"));
}

TEST_F(Couch, NobodyWalksOutOfThePicture) {
  Begin(1);
  play.Script(
      "mode.team.forEach(hero => { hero.BuffMgr.AddBuff('hearty', 9999, 5000, 1, hero, null, 0, null); "
      "hero.Attr.SetHPToMax(); })");
  Push(first, 1);
  Push(second, -1);
  // A wide, a narrow and a middle picture, four seconds each, while the sticks pull the heroes
  // apart. Both must stay more than 2 away from either edge.
  for (const int width : {2560, 960, 1280}) {
    Screen::SetDisplay({.width = width, .height = 720});
    Frames(240);
    play.Script("view = mode.battle.CameraDirector.GetCurrentViewportRange()");
    EXPECT_TRUE(Is("mode.team.every(({Position: {x}}) => x > view.x + 2 && x < view.x + view.width - 2)")) << width;
  }
  Screen::SetDisplay({});
  // Without this, keeping the two close together would also pass the checks above.
  EXPECT_GT(PlaceOf("hero"), PlaceOf("partner") + 15) << "they have room";
}

TEST_F(Couch, EachFindsHisPadAmongTheControls) {
  Begin(1);
  // A function and not a value, because the window is opened anew for each pad.
  play.Script(
      "list = () => "
      "CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Panel/"
      "List').GetComponentInChildren(CS.GamePlay.Controller.ControllerMapper)");
  // The second pad goes first, so that a list which simply shows the first player's pad fails.
  for (const Ref<Controller>& pad : {second, first}) {
    Press(pad, "Y");
    play.Script("CS.Moxa.UI.UIManager.Instance.AcquireWindow('Controls')");
    Open("Controls");
    EXPECT_EQ(play.Script<std::string>("list().GetController()?.name ?? 'none'"), pad->name);
    play.Tap("Controls", "Back");
    Open("Fight");
  }
}

// Whoever leads sees what comes, and whoever stands below is above the keys.
TEST_F(Couch, PicturesHaveRoomAheadAndBelow) {
  Open("Login");
  play.Script("Math.random = () => 0.5");  // the same fens each time
  Begin(2);
  // Offers are switched off so that none breaks into the walk. In these scripts first and second
  // are the places of the heroes, not the pads: look() must run before each check, as it takes
  // them and the view afresh.
  play.Script(
      "mode.hasMetBrute = true; mode.offer = () => {}; mode.team.forEach(hero => hero.BuffMgr.AddBuff('2209', 9999, 1, 1, "
      "hero, null, 0, null));"
      "put = (hero, x, y) => { hero.PositionFp = CS.BattleUtils.GetFp2ForTS(x, y); };"
      "look = () => { view = mode.battle.CameraDirector.GetCurrentViewportRange(); [first, second] = "
      "mode.team.map(({Position}) => Position); }");
  for (const int width : {2560, 1280, 960}) {
    Screen::SetDisplay({.width = width, .height = 720});
    // Both start from one spot for each width, so that the three walks are alike.
    play.Script("put(mode.partner, 10, 2.05); put(mode.hero, 10, 2.05)");
    Frames(60);
    Push(first, 1);
    // Looks every ten frames, because the camera could lose one of them on the way and have both
    // again at the end.
    for (int i = 0; i < 14; ++i) {
      Frames(10);
      play.Script("look()");
      // The leader sees more than 3 ahead of him, and the other has not dropped out on the left.
      EXPECT_TRUE(Is("view.x + view.width > first.x + 3 && view.x < second.x")) << width << " after " << PlaceOf("hero");
    }
    Push(first, 0);
    // Looks for a stage with a gate that leads up, to put the hero high and his partner low. If
    // the fens had none, reading GlobalRect would throw here.
    play.Script(
        "below = [...mode.battle.WorldMgr.Stages].find(({ModelBrief}) => ModelBrief.BigCellW === 12 && "
        "[...ModelBrief.Gates].some(({ExitDirection}) => ExitDirection === CS.WorldGenAxisDirection.Up)).GlobalRect;"
        "put(mode.hero, below.x + 11.2, below.y + 8.5); put(mode.partner, below.x + 20.5, below.y + 2.05)");
    Frames(120);
    play.Script("look()");
    EXPECT_TRUE(Is("first.y > second.y + 3 && view.y + view.height > first.y + 2")) << width;
    // The lowest 12 percent belong to the keys: in a picture 10 high, he must stand more than 1.2
    // above its lower edge.
    EXPECT_TRUE(Is("second.y > view.y + 0.12 * view.height")) << width;
  }
  Screen::SetDisplay({});
}

TEST_F(Couch, BossesGoOnFromOneToTheOther) {
  Begin(0);
  play.Script(
      "put = (one, x) => { one.PositionFp = CS.BattleUtils.GetFp2ForTS(x, one.Position.y); }; row = 0;"
      "mode.hero.BuffMgr.AddBuff('hearty', 9999, 5000, 1, mode.hero, null, 0, null)");
  // The script counts its own row along with this one, so both name the same boss.
  for (int row = 1; row <= 6; ++row) {
    play.Script(
        "mode.monsters.forEach(one => one.DeactivateOnDeadEnd()); boss = CS.PvpBossLogic.CreateMonster(++row);"
        "put(boss, 4); put(mode.partner, 2); put(mode.hero, -12); boss.TargetMgr.SetTarget(mode.partner);"
        "mode.partner.Attr.SetHP(0); mode.hero.Attr.SetHPToMax()");  // he outlives them all
    // The boss is given the partner as target, and then the partner falls. The hero stands 16
    // away, and within these ten seconds the boss must have turned to him.
    Frames(600);
    EXPECT_TRUE(Is("boss.TargetMgr.GetDefaultTarget()?.UniqueId === mode.hero.UniqueId")) << row;
  }
}

TEST_F(Couch, TwoGoThroughTheFens) {
  Begin(2);
  play.Script("mode.offer = () => {}; mode.partner.PositionFp = CS.BattleUtils.GetFp2ForTS(40, 2.05)");
  // He was put far ahead at 40 and must come back to the hero without anyone moving his stick.
  play.Until([&] { return PlaceOf("partner") < 20; });

  play.Script("mode.wasCalled = false; CS.WorldMgrUtils.PlayerSelfTeleport(new CS.Vector2(30, 2.05))");
  Frames(5);
  // Teleporting the hero brings the partner along, set beside him and not onto the same spot.
  EXPECT_NEAR(PlaceOf("hero") - PlaceOf("partner"), 1.5f, 0.2f);
  EXPECT_FALSE(Is("mode.wasCalled")) << "the map took both there";

  // Whoever has fallen, the leader too, stands up once nothing bites any more.
  for (const std::string fallen : {"mode.partner", "mode.hero"}) {
    // All are set to 9 first, so the one who stays up has little life as well. Whoever stands up
    // again must have about the same share, not more.
    play.Script(
        "life = ({Attr}) => CS.BattleUtils.GetFloatForTS(Attr.HPR);"
        "mode.team.forEach(({Attr}) => Attr.SetHP(CS.BattleUtils.GetFpForTS(9)));" +
        fallen + ".Attr.SetHP(0)");
    Frames(120);  // until nothing is seen of him any more
    EXPECT_TRUE(Is(fallen + ".Attr.IsHPZero && !mode.isOver"));
    play.Script("mode.battle.KillAllEnemyPlayers(true)");
    play.Until([&] { return Is("!" + fallen + ".Attr.IsHPZero"); });
    EXPECT_TRUE(Is("Math.abs(life(mode.hero) - life(mode.partner)) < 0.05")) << "falling doesn't pay";
  }
  play.Script("mode.team.forEach(hero => hero.Attr.SetHP(0))");
  Open("Result");
  EXPECT_FALSE(Is("mode.isWon"));
}

TEST_F(Couch, TwoGoOnThroughTheFensAsTheyWereLeft) {
  Open("Login");
  // The saved run of a lone player is just a word here. It must still be there at the end,
  // whatever happens to the run of two.
  play.Script("saves = require('lib/saves').active(); saves.set('ferry', 'oil'); saves.set('run', 'alone')");
  Begin(2);
  // Leaves traces to look for later: 40 life for the first seat and 41 for the second, oil 3 at
  // level 2 for the partner, and three rooms fewer in the dark.
  play.Script(
      "mode.offer = () => {}; oils = require('lib/oils'); life = ({Attr}) => CS.BattleUtils.GetFloatForTS(Attr.HP);"
      "mode.team.forEach(({Attr}, seat) => Attr.SetHP(CS.BattleUtils.GetFpForTS(40 + seat)));"
      "oils.pour(mode.partner, CS.Xlsx.BlessQualityConf.Get(3, 2)); [...mode.dark].slice(0, 3).forEach(room => "
      "mode.dark.delete(room)); left = mode.team.map(hero => hero.BaseID);"
      "CS.Moxa.UI.UIManager.Instance.AcquireWindow('Pause')");
  play.Tap("Pause", "Panel/Leave");
  Open("Lobby");
  EXPECT_TRUE(Is("saves.get('run') === 'alone' && left[0] !== left[1]"));

  // They have their seats again, and each has now chosen whom the other played.
  play.Script("heroes = require('lib/heroes'); heroes.choose(left[1]); heroes.choosePartner(left[0])");
  play.Tap("Lobby", "Menu/Together");
  play.Tap("Together", "Panel/Ask/Open");
  Open("ControllerBinding");
  Frames(30);
  Press(second, "A");
  Open("Run");
  // One step back to the seats and forward again: going back must not cost the run or the seats.
  Press(first, "B");
  Open("ControllerBinding");
  Frames(30);
  Press(second, "A");
  play.Tap("Run", "Panel/GoOn");
  Open("Fight");
  play.Script("mode = require('lib/fight').mode");
  // Each hero is told as his old seat, his life and the level of oil 3. The first seat now plays
  // the partner's hero with 41 life and level 2, so all this goes with the hero and not with the
  // seat.
  EXPECT_EQ(
      play.Script<std::string>(
          "mode.team.map(hero => [left.indexOf(hero.BaseID), Math.round(life(hero)), oils.levelOf(hero, 3)]).join(' ')"),
      "1,41,2 0,40,0");
  EXPECT_EQ(play.Script<int>("mode.wave"), 3);
  Frames(30);
  EXPECT_TRUE(
      Is("CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Hero/"
         "Potential').GetComponent(CS.BattleUIPotentialIconOrderList).Children[0].BG.sprite"))
      << "what three lamps give has lost its picture";

  // A lost run is over: the saved one of the two is gone, and that of the lone player is
  // untouched.
  play.Script("mode.team.forEach(hero => hero.Attr.SetHP(0))");
  Open("Result");
  EXPECT_TRUE(Is("!require('lib/runs').saved() && saves.get('run') === 'alone'"));
}

TEST_F(Couch, TwoMeetOneBossAfterTheOther) {
  Begin(0);
  for (const int wave : {1, 2, 3}) {
    // The script gives 0 while no monster is there, so a wave counts only once its boss has come.
    play.Until([&] { return play.Script<int>("mode.monsters.length && mode.wave") == wave; });
    // The partner falls together with each boss, so he must be up again when the next one comes.
    EXPECT_TRUE(Is("mode.team.every(hero => !hero.Attr.IsHPZero)"));
    play.Script("mode.partner.Attr.SetHP(0); for (const boss of mode.monsters) boss.Attr.SetHP(0)");
  }
  // He revives on the very spot where the hero stands, so the result has to move them apart. The 7
  // hits are looked for in the deeds below.
  play.Script("mode.partner.Revive(mode.hero.PositionFp); mode.partner.Statistics.HitTimes = 7");
  Open("Result");
  EXPECT_TRUE(Is("mode.isWon"));
  EXPECT_GT(std::abs(PlaceOf("hero") - PlaceOf("partner")), 0.8f) << "one hides the other";
  Frames(60);
  EXPECT_TRUE(Is("Math.abs(mode.hero.Position.x - mode.battle.CameraDirector.transform.position.x) < 0.6"))
      << "the result covers him";
  EXPECT_TRUE(
      Is("CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Panel/Deeds').GetComponent(CS.Label).text.includes(': 7 "
         "hits')"));
}

}  // namespace
}  // namespace zarn

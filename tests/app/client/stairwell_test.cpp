/*
 * Plays the stairwell and the floors after it in the running game, by taps, keys and scripts whose
 * results the expectations check. The fixture enters a fight before each test and leaves short
 * helpers behind as script globals, which later scripts of the same test call and add to. The
 * helpers work on whatever the global mode holds. A new fight brings a new mode object, so tests
 * that start one wait until it differs from the old, then set mode again or run Meet before they
 * use the helpers.
 */
#include "app/client/play.h"

namespace zarn {
namespace {

// The constructor does the whole way in, so each test body begins with a hero in the stairwell and
// with the script globals set. The random numbers are fixed before the fight is entered, so that
// its making is covered too.
class Stairwell : public testing::Test {
 protected:
  Stairwell() {
    play.Tap("Login", "Start");
    play.Script("Math.random = () => 0.5");  // the same fights each time
    Enter();
  }

  void Enter() {
    play.Enter("Menu/Stairwell");
    Meet();
  }
  // Has to run again after the stairwell is entered anew through the menus, for mode is taken
  // once, here. The helpers look mode up when they are called, so assigning mode alone is enough
  // to turn them to another fight. The extra 0.05 in go sets the hero slightly above the height
  // that is asked for, and hit deals 999 with no attacker.
  void Meet() {
    play.Script(
        "mode = require('lib/fight').mode;"
        "go = (x, y) => { mode.hero.PositionFp = CS.BattleUtils.GetFp2ForTS(x, y + 0.05); "
        "mode.battle.CameraDirector.TeleportToTarget(); };"
        "hit = actor => CS.BattleUtils.ActorDirectDamage(null, actor, CS.BattleUtils.GetFpForTS(999), 0);"
        "seen = () => [...mode.fog.PathPixels].filter(pixel => pixel.a > 0).length");
  }
  // Sets the hero down at the place, without a walk, and then runs 60 frames of 1/60, one second
  // of the game, so that what waits there can respond. It takes whole numbers; tests that need a
  // fraction or a place known to the script call go themselves and get no such second.
  void Go(int x, int y) {
    play.Script("go(" + std::to_string(x) + ", " + std::to_string(y) + ")");
    for (int frame = 0; frame < 60; ++frame) MainLoop::Step(1.0 / 60);
  }
  // The value is whatever may follow "mode.hero." in a script, such as "Position.x", and has to be
  // a number.
  float Hero(const std::string& value) { return play.Script<float>("mode.hero." + value); }

  Play play;
};

TEST_F(Stairwell, GivesWhatLiesInIt) {
  Go(4, 20);
  EXPECT_EQ(play.Script<int>("require('GamePlay/Battle/BattleJsExternCall').BattleMorveGetPackageItemNum({id: 'oil'})"), 1);
  play.Script("mode.hero.Attr.ChangeHPBy(CS.BattleUtils.GetFpForTS(-60))");
  Go(29, 10);
  // The blessing need not be there when the second in Go is over, so its trigger is waited for
  // instead of expected at once.
  play.Until([&] {
    return play.Script<int>(
               "[...mode.hero.TriggerMgr.FindTriggersBySource(CS.PlayerTriggerNodeSource.Bless, true)].length") > 0;
  });
}

TEST_F(Stairwell, TellsOfOneOilAfterTheOther) {
  // The listener is added before the reward is given, so that no tip is missed. The grant is
  // replaced on the prototype, which reaches heat objects that exist already.
  play.Script(
      "tips = []; CS.Moxa.UI.UIManager.Instance.OnShowTips.add(text => tips.push(text));"
      "require('lib/heat').Heat.prototype.grant = () => 1; mode.give({type: "
      "CS.GamePlay.BattleGrimhold.RewardType.AddBless})");
  play.Until([&] {
    // The length is asked first because every is true of an empty pack, which would end the wait
    // before an oil has come.
    return play.Script<bool>(
        "oils = require('lib/oils'); oils.pack(mode.hero).length === 2 && "
        "oils.pack(mode.hero).every(oil => tips.includes(oils.tellGain(oil)))");
  });
}

TEST_F(Stairwell, NamesItsWatchmanInTheLanguageOfTheMoment) {
  Go(27, 20);
  play.Until([&] { return play.Script<bool>("Boolean(mode.watchman)"); });
  // The watchman is met once, before the loop, so the second name shows that the same actor
  // follows a change of language and need not be made again.
  for (const auto& [language, name] : {std::pair("chs", "老看守"), {"enu", "The watchman"}}) {
    play.Script("CS.SettingsManager.Instance.MiscSettings.Language = '" + std::string(language) +
                "'; CS.Moxa.Locale.LocaleInitializer.Instance.Init()");
    EXPECT_EQ(play.Script<std::string>("mode.watchman.RecheckInfoBoard(true).TeamLobbyNameDefault.text"), name);
  }
}

TEST_F(Stairwell, IsLostBeforeItsFirstLamp) {
  play.Script("hit(mode.hero)");
  play.Until([] { return Play::TopWindow() == "Result"; });
  EXPECT_FALSE(play.Script<bool>("mode.isWon"));
}

TEST_F(Stairwell, HasLampsThatKnowWhoeverFallsOrLeaves) {
  Go(11, 0);
  // If exactly half of the wounds stay each time, 50 new ones per round leave 25, then 37.5, then
  // 43.75. The bounds of 20 and 50 therefore hold in all three rounds, though wounds add up.
  for (int time = 0; time < 3; ++time) {
    Go(30, 0);
    // The boss is set by hand, so that the check after the waking can tell that it has been
    // cleared. The keeper is wounded before the hero falls, since it is his wounds that are looked
    // at afterwards.
    play.Script(
        "keeper = () => mode.monsters.find(monster => monster.BaseID === 900008); mode.boss = keeper();"
        "CS.BattleUtils.ActorDirectDamage(null, keeper(), CS.BattleUtils.GetFpForTS(50), 0); hit(mode.hero)");
    // Life alone or place alone would not do: he has to be alive again and back near the lamp at
    // 11, while he fell at 30.
    play.Until([&] { return !play.Script<bool>("mode.hero.Attr.IsHPZero") && Hero("Position.x") < 12; });
    EXPECT_FALSE(play.Script<bool>("Boolean(mode.boss)"));
    Go(30, 0);
    const auto wounds = play.Script<float>(
        "CS.BattleUtils.GetFloatForTS(keeper().Attr.MaxHp) - CS.BattleUtils.GetFloatForTS(keeper().Attr.HP)");
    EXPECT_GT(wounds, 20) << "half of them stay";
    EXPECT_LT(wounds, 50) << "he has rested, too";
  }
  Go(16, 0);
  // isFirst stays behind as a script global and is used again after the way through the lobby, to
  // look for the same monster by its UniqueId.
  play.Script("isFirst = ({UniqueId}) => UniqueId === 8; hit(mode.monsters.find(isFirst))");
  play.Until([&] { return play.Script<int>("mode.wave") == 1; });
  // The lamp is cleared and the rest is then taken at 11, though the hero stands at 16. The place
  // found after the return thus tells the lamp's record from the spot he left.
  play.Script(
      "oils = require('lib/oils'); oils.pour(mode.hero, CS.Xlsx.BlessQualityConf.Get(1, 2)); mode.lamp = null; "
      "mode.rest([11, 0]);"
      "CS.Moxa.UI.UIManager.Instance.AcquireWindow('Pause')");
  play.Tap("Pause", "Panel/Leave");
  play.Tap("Lobby", "Menu/Stairwell");
  play.Tap("Run", "Panel/GoOn");
  play.Until([] { return Play::TopWindow() == "Fight"; });
  // Going on has made another fight, and mode still holds the one that was left.
  Meet();
  // Expects the lamp's place and level 2 of oil 1, as poured before he left: both come from what
  // was saved.
  EXPECT_EQ(play.Script<std::string>("[Math.round(mode.hero.Position.x), oils.levelOf(mode.hero, 1)].join()"), "11,2");
  // Goes back to where the counted monster was met, so that it would be there to be found if it
  // had come again.
  Go(16, 0);
  EXPECT_EQ(play.Script<std::string>("[mode.wave, mode.monsters.some(isFirst)].join()"), "1,false")
      << "who is counted stays away";
}

// What burns him goes out with him: nobody falls while he lies there.
TEST_F(Stairwell, WakesAHeroThreeTimes) {
  Go(11, 0);
  // The saved number is one less after each waking: 2, 1 and 0 as left runs from 3 to 1. The fall
  // after the loop finds none left and leads to the result.
  for (int left = 3; left > 0; --left) {
    Go(30, 0);
    play.Script("keeper = mode.monsters.find(monster => monster.BaseID === 900008); hit(mode.hero)");
    Play::Step(2);
    play.Script("keeper.BuffMgr.AddBuff('1101', 0.1, 999, 1, mode.hero, null, 0, null)");
    EXPECT_FALSE(play.Script<bool>("keeper.Attr.IsHPZero"));
    play.Until([&] { return !play.Script<bool>("mode.hero.Attr.IsHPZero") && Hero("Position.x") < 12; });
    EXPECT_EQ(play.Script<int>("require('lib/runs').saved('stairwell').wakings"), left - 1) << "also for who goes on later";
  }
  play.Script("hit(mode.hero)");
  play.Until([] { return Play::TopWindow() == "Result"; });
  // The run itself must still be saved, for reading lamp from nothing would throw; just its lamp
  // is gone.
  EXPECT_FALSE(play.Script<bool>("Boolean(require('lib/runs').saved('stairwell').lamp)")) << "he begins at the top again";
}

TEST_F(Stairwell, HasMothsThatDiveAtTheHero) {
  Go(16, 0);
  play.Script("moth = require('lib/foes').spawn(900006, {x: 20, y: 3.2}, -1, 'Moth')");
  // The height is read once the swoop is seen, so it tells where the dive starts: more than 0.5
  // above the hero.
  play.Until([&] { return play.Script<std::string>("moth.ActionMgr.CurrentActionName") == "swoop"; });
  EXPECT_GT(play.Script<float>("moth.Position.y"), Hero("Position.y") + 0.5f);
}

// What is seen of actors is used again, also for those without pictures of their own.
TEST_F(Stairwell, ShowsNobodyWhereItsPostsStand) {
  play.Script(
      "foes = Array.from({length: 10}, () => CS.BattleUtils.SpawnMonster(900001, mode.hero.PositionFp, 1, 0, null, null, "
      "null, '', 'Mossling', false))");
  Go(29, 20);
  // The ten are let go before the hero comes near the posts, so that their models are free to be
  // taken up again when the posts appear.
  play.Script("foes.forEach(foe => foe.DeactivateOnDeadEnd())");
  Go(29, 10);
  play.Script(
      "posts = [...mode.battle.PlayerObjMgr.ActorList].filter(({BaseID}) => BaseID === 901220);"
      "shows = ({ActorModel: {Renderer: picture}}) => Boolean(picture.GetComponent(CS.MeshFilter).sharedMesh)");
  // Two conditions keep this from passing for nothing: without the length, no posts at all would
  // do, and without a monster that shows, a picture check that never says yes would do.
  EXPECT_TRUE(play.Script<bool>("posts.length === 2 && !posts.some(shows) && mode.monsters.some(shows)"));
  EXPECT_TRUE(play.Script<bool>("posts.every(post => post.GetInvincipalLevel() > 0)")) << "nobody can break them";
}

TEST_F(Stairwell, TellsWhoStrikesItsPostsThatNothingBreaksThem) {
  play.Script("tips = []; CS.Moxa.UI.UIManager.Instance.OnShowTips.add(text => tips.push(text))");
  Go(30, 10);
  play.Script("mode.hero.Dir = 1; mode.hero.ActionMgr.ChangeAction('attack1')");
  // The expected tip is translated by the game itself, so the test does not hang on the wording or
  // the language.
  play.Until([&] { return play.Script<bool>("tips.includes(require('lib/window').translate('posts'))"); });
}

TEST_F(Stairwell, IsAMatchForTheOilsThatOneBrings) {
  // The two lists are read side by side: oil 1 is poured at levels 1, 2 and 3, then oil 2 at level
  // 1. This happens after the fight has begun, so the first life read below belongs to a keeper
  // whose fight started without them.
  play.Script(
      "fight = require('lib/fight'); oils = require('lib/oils'); levels = [1, 2, 3, 1];"
      "[1, 1, 1, 2].forEach((oil, i) => oils.pour(mode.hero, CS.Xlsx.BlessQualityConf.Get(oil, levels[i])));"
      "keeper = () => mode.monsters.find(monster => monster.BaseID === 900008); life = () => "
      "CS.BattleUtils.GetFloatForTS(keeper().Attr.HP)");
  Go(30, 0);
  const auto life = play.Script<float>("life()");
  // Stands in for a victory in the fens, which leads to the top of the stairwell. The fight
  // entered next is one that starts with the oils in hand.
  play.Script(
      "fight.place = 'fens'; mode.isWon = true; fight.reward(); fight.goOn(); require('lib/flow').enter('SceneFight')");
  play.Until([&] { return play.Script<bool>("fight.mode !== mode && Boolean(fight.mode.hero)"); });
  // keeper and life read mode when called, so from here they speak of the new fight's keeper.
  play.Script("mode = fight.mode");
  Go(30, 0);
  EXPECT_GT(play.Script<float>("life()"), 1.3f * life);
}

// Each victory in the fens leads to its top.
TEST_F(Stairwell, AsksOnlyWhoHasBegunItWhetherHeGivesItUp) {
  play.Script(
      "fight = require('lib/fight'); runs = require('lib/runs'); mode.isWon = true;"
      "winFens = () => { fight.place = 'fens'; fight.reward(); return fight.hasOtherWay; }");
  // The second victory is asked for just when the first gave false, so a false result means that
  // both ran and neither offered another way. Winning in the fens does not count as having begun.
  EXPECT_FALSE(play.Script<bool>("winFens() || winFens()"));
  play.Script("runs.descend(mode.hero, {where: 'stairwell', lamp: [11, 0]})");
  EXPECT_TRUE(play.Script<bool>("winFens()"));
}

TEST_F(Stairwell, LetsThePlayerOutBehindItsKeeperAndStaysKnown) {
  // The way out is tried first with the keeper alive and must not end the fight. isOver may still
  // be undefined then, hence the fallback to false.
  Go(47, 0);
  EXPECT_FALSE(play.Script<bool>("mode.isOver ?? false"));
  Go(30, 0);
  play.Script("hit(mode.monsters.find(monster => monster.BaseID === 900008))");
  play.Until([&] { return play.Script<bool>("Boolean(mode.oil)"); });
  // The place is known to the script alone, so go is called directly. An oil has to be chosen
  // there before the way out is tried again.
  play.Script("go(mode.grave, 0)");
  play.Tap("Oils", "Panel/First");
  Go(47, 0);
  play.Until([] { return Play::TopWindow() == "Result"; });
  EXPECT_TRUE(play.Script<bool>("mode.isWon"));
  // Counted before the lobby is entered, while mode is still the fight that was won. The new fight
  // must have at least as many pixels uncovered from its start, though the run begins anew.
  const int seen = play.Script<int>("seen()");
  play.Tap("Result", "Panel/Lobby");
  play.Tap("Lobby", "Menu/Stairwell");
  play.Tap("Run", "Panel/Anew");
  play.Tap("Message", "Panel/Yes");  // the way down that has just begun is lost
  play.Until([] { return Play::TopWindow() == "Fight"; });
  Meet();
  EXPECT_GE(play.Script<int>("seen()"), seen);
}

// Oil, the lift, the key, the keeper, his light and the way out.
TEST_F(Stairwell, IsPlayedFromItsTopToItsEnd) {
  play.Script("fight = require('lib/fight'); bot = require('autoplay'); stages = new Set()");
  for (const int seed : {413733, 413734}) {  // things lie elsewhere
    // The old mode is kept as last, since the wait below could otherwise be satisfied by the fight
    // that is still there.
    play.Script("last = fight.mode; fight.goOnWith({where: 'stairwell', seed: " + std::to_string(seed) +
                ", oils: []}); require('lib/flow').enter('SceneFight')");
    play.Until([&] {
      return Play::TopWindow() == "Fight" && play.Script<bool>("fight.mode !== last && Boolean(fight.mode.hero)");
    });
    play.Script(
        "mode = fight.mode; stages.add(mode.battle.BattleContextBase.Stage);"
        "mode.hero.BuffMgr.AddBuff('2209', 9999, 1, 1, mode.hero, null, 0, null)");
    // The condition also plays: each time it is asked, the bot takes a step in the fight or picks
    // the first oil. It ends with isOver, which does not say who won, so isWon is checked
    // afterwards.
    play.Until(
        [&] {
          if (Play::TopWindow() == "Fight") play.Script("bot.explore()");
          else if (Play::TopWindow() == "Oils") play.Script("bot.tap('Oils', 'Panel/First')");
          return play.Script<bool>("mode.isOver ?? false");
        },
        4);
    EXPECT_TRUE(play.Script<bool>("mode.isWon")) << seed;
  }
  // A set keeps equal stages once, so 2 means that each seed had a stage of its own.
  EXPECT_EQ(play.Script<int>("stages.size"), 2);
}

TEST_F(Stairwell, IsFlooded) {
  // The stage is pinned by replacing the function that picks it, so that the landing comes with
  // water whatever it would have chosen.
  play.Script(
      "require('lib/finale').stage = () => 'Stairwell/Landing'; fight = require('lib/fight');"
      "fight.goOnWith({where: 'landing', oils: [], isWarmed: true}); require('lib/flow').enter('SceneFight')");
  play.Until([&] { return play.Script<bool>("fight.mode !== mode && Boolean(fight.mode.water)"); });
  play.Script("mode = fight.mode");
  EXPECT_EQ(play.Script<float>("CS.PvpDefine.GetFloatSafe(mode.hero.Attr.MaxHp)"), 130)
      << "the ferrywoman's lamp has warmed him";
  const auto isCold = [&] { return play.Script<bool>("mode.hero.BuffMgr.BuffExist('tide')"); };
  // He starts dry on the floor, gets cold there without moving, and loses the cold higher up at
  // 1.8. The level above 1 afterwards shows that he is dry for where he stands, not because the
  // water has gone.
  Go(-4, 0);
  EXPECT_FALSE(isCold());
  play.Until(isCold);
  play.Script("go(-4, 1.8)");
  play.Until([&] { return !isCold(); });
  EXPECT_GT(play.Script<float>("mode.level"), 1) << "the stones are dry";

  // Each call first keeps the scene going: it refills the hero's life, fells everyone but the
  // pikes and puts him back up if he is below 1. Only then does it ask whether some pike is at the
  // action, so a long wait is not cut short by his death.
  const auto pikesDo = [&](const std::string& action) {
    play.Script(
        "mode.hero.Attr.SetHPToMax(); mode.monsters.filter(({BaseID}) => BaseID !== 900010).forEach(hit);"
        "if (mode.hero.Position.y < 1) go(-4, 1.8)");  // somebody may have thrown him down
    return play.Script<bool>(
        "mode.monsters.some(({BaseID, ActionMgr}) => BaseID === 900010 && ActionMgr.CurrentActionName === '" + action +
        "')");
  };
  // The order matters: a leap after one was stranded shows that being stranded does not end their
  // leaping.
  for (const char* action : {"leap", "stranded", "leap"}) play.Until([&] { return pikesDo(action); });
}

// Who waits there hangs on the seed alone, and on how hard the night is.
TEST_F(Stairwell, IsAnotherEachTimeAndTheSameWithItsSeed) {
  // Foes are kept in one of two places: with the dynamic map manager where a fight has one,
  // otherwise in the spawn regions of the stage.
  play.Script(
      "fight = require('lib/fight');"
      "foesOf = ({MapMgr: map, DynamicMapMgr: posts}) => posts ? [...posts.GetAllDynamicMonsterData()] : "
      "[...map.CurStageModel.Logic.GetComponentsInChildren(CS.SpawnRegion, true)].flatMap(region => "
      "[...region.FixedSpawnList])");
  // Starts a fight and puts what the seed decides into one string, the mood's name followed by the
  // monsters' ids, so that two draws can be compared at once.
  const auto draw = [&](const std::string& where, int seed, int hero, const std::string& heat) {
    play.Script("last = fight.mode; fight.goOnWith({where: '" + where + "', seed: " + std::to_string(seed) + ", hero: " +
                std::to_string(hero) + ", oils: [], heat: " + heat + "}); require('lib/flow').enter('SceneFight')");
    play.Until([&] { return play.Script<bool>("fight.mode !== last && Boolean(fight.mode.hero)"); });
    return play.Script<std::string>(
        "fight.mode.mood.name + foesOf(fight.mode.battle).map(({MonsterID}) => MonsterID).join()");
  };
  for (const std::string where : {"stairwell", "landing", "guardroom"}) {
    const std::string first = draw(where, 413733, 103501, "{}");
    // The three draws change one thing each: another seed must give another floor, another hero
    // must not, and more heat must bring more foes.
    EXPECT_NE(draw(where, 551644, 103501, "{}"), first) << where;
    EXPECT_EQ(draw(where, 413733, 101401, "{}"), first) << where;
    // Fights without a wave count are measured by their foes. The number is taken from the draw
    // just made, with the hero used below, so that heat is the one difference.
    const int count = play.Script<int>("fight.mode.waveCount || foesOf(fight.mode.battle).length");
    draw(where, 413733, 101401, "{1: 2, 2: 2}");
    EXPECT_GT(play.Script<int>("fight.mode.waveCount || foesOf(fight.mode.battle).length"), count) << where;
  }
}

// With this seed toads come in the place of mosslings, and more of them than on other nights.
TEST_F(Stairwell, HasNoCrowdsThatShoot) {
  play.Script(
      "fight = require('lib/fight'); require('lib/finale').stage = () => 'Stairwell/Landing';"
      "fight.goOnWith({where: 'landing', seed: 63352, oils: []}); require('lib/flow').enter('SceneFight')");
  play.Until([&] { return play.Script<bool>("fight.mode !== mode && Boolean(fight.mode.hero)"); });
  // One string checks number and order together: five foes, of which the first two are toads.
  EXPECT_EQ(play.Script<std::string>(
                "[...fight.mode.battle.MapMgr.CurStageModel.Logic.transform.Find('Mosslings').GetComponent(CS.SpawnRegion)"
                ".FixedSpawnList].map(({AI}) => AI === 'Toad').join()"),
            "true,true,false,false,false");
}

// Some of them hide, hang at the ceiling or stand behind a shield, and each may come in any place.
TEST_F(Stairwell, HasFloorsThatCanBeWonWhoeverWaitsThere) {
  play.Script("fight = require('lib/fight'); bot = require('autoplay')");
  for (const std::string where : {"landing", "guardroom"}) {
    for (const int seed : {137911, 689555}) {
      play.Script("last = fight.mode; fight.goOnWith({where: '" + where + "', seed: " + std::to_string(seed) +
                  ", oils: [[1, 2]]}); require('lib/flow').enter('SceneFight')");
      play.Until([&] {
        return Play::TopWindow() == "Fight" && play.Script<bool>("fight.mode !== last && Boolean(fight.mode.hero)");
      });
      play.Script("fight.mode.hero.BuffMgr.AddBuff('2209', 9999, 1, 1, fight.mode.hero, null, 0, null)");
      // The bot's steps are part of the condition, and a defeat ends the wait as well, which is
      // why the victory is checked on its own.
      play.Until(
          [&] {
            if (Play::TopWindow() == "Fight") play.Script("bot.explore()");
            else if (Play::TopWindow() == "Oils") play.Script("bot.tap('Oils', 'Panel/First')");
            return play.Script<bool>("fight.mode.isOver ?? false");
          },
          4);
      EXPECT_TRUE(play.Script<bool>("fight.mode.isWon")) << where << " " << seed;
    }
  }
}

// It goes on from floor to floor, and shines in the lobby.
TEST_F(Stairwell, KeepsTheNightOnWhichAllIsLit) {
  // No scene is entered here. The first fight stays the current one and counts as won, so each
  // reward moves the run one floor on. Heat is given once and has to come back out of the saved
  // run for the second floor.
  play.Script(
      "fight = require('lib/fight'); runs = require('lib/runs'); mode.isWon = true; heat = {1: 2, 2: 2};"
      "fight.goOnWith({where: 'lantern', oils: [], heat}); fight.reward(); fight.goOnWith(runs.saved('stairwell'))");
  EXPECT_FALSE(play.Script<bool>("require('lib/heat').isBeaconLit()"));
  play.Script("fight.reward()");
  EXPECT_TRUE(play.Script<bool>("require('lib/heat').isBeaconLit()"));
}

// Its floors come in another order on some ways down, and nobody has to hear the story's end again. Runs that were saved
// before know of no order.
TEST_F(Stairwell, LeadsOtherWaysToWhoeverKnowsTheStory) {
  // wayDown walks a whole run without playing it: it wins, goes on and notes the place until a
  // victory leads no further. wayFrom wins one floor and tells where the saved run goes next, or
  // an empty string if none is left.
  play.Script(
      "fight = require('lib/fight'); runs = require('lib/runs'); saves = require('lib/saves').active(); mode.isWon = true;"
      "wayDown = (seed, story) => { saves.set('tower', story); mode.battle.BattleContextBase.RandSeed = seed; fight.place = "
      "'stairwell'; const way = [];"
      "for (fight.reward(); fight.leadsOn; fight.reward()) { fight.goOn(); way.push(fight.place); } return way.join(); };"
      "wayFrom = where => { fight.goOnWith({where, oils: []}); fight.reward(); return runs.saved('stairwell')?.where ?? ''; "
      "}");
  // The first text holds the arguments of wayDown as they are written in the script, so "4" leaves
  // the story undefined. Seeds 4 and 6 give the same way until the story is known; then the cellar
  // drops out and 6 swaps the first two floors.
  for (const auto& [seedAndStory, way] : {std::pair("4", "landing,guardroom,lantern,cellar"),
                                          {"6", "landing,guardroom,lantern,cellar"},
                                          {"4, 'lit'", "landing,guardroom,lantern"},
                                          {"6, 'lit'", "guardroom,landing,lantern"}}) {
    EXPECT_EQ(play.Script<std::string>("wayDown(" + std::string(seedAndStory) + ")"), way) << seedAndStory;
  }
  // Looks at what the last walk, seed 6 with the story known, has left behind.
  EXPECT_TRUE(play.Script<bool>("fight.isTowerLit && !fight.isStoryOver && !runs.saved('stairwell')"));
  EXPECT_EQ(play.Script<std::string>("mode.tale.join()"),
            "The tower is lit up to its roof. Out in the fens, lamps are still dark.,Won: a calm night");
  // The tower still counts as lit from the walks above, yet these runs carry no order and keep the
  // usual one: after the guardroom comes the lantern, not the landing.
  for (const auto& [where, next] : {std::pair("landing", "guardroom"), {"guardroom", "lantern"}, {"cellar", ""}}) {
    EXPECT_EQ(play.Script<std::string>("wayFrom('" + std::string(where) + "')"), next);
  }
}

TEST_F(Stairwell, MakesFallsDearFurtherDownOnHardNights) {
  play.Script(
      "fight = require('lib/fight'); runs = require('lib/runs'); oils = require('lib/oils');"
      "oils.pour(mode.hero, CS.Xlsx.BlessQualityConf.Get(2, 1)); oils.pour(mode.hero, CS.Xlsx.BlessQualityConf.Get(1, 2))");
  // Each fall begins with the same oils, since they are taken from mode.hero, the hero of the
  // first fight, who is not the one that falls. The result holds the saved oils as pairs of id and
  // level, and the lines of the tale.
  const auto fallOn = [&](const std::string& heat) {
    play.Script("last = fight.mode; runs.descend(mode.hero, {where: 'guardroom', heat: " + heat +
                "}); fight.goOn(); require('lib/flow').enter('SceneFight')");
    play.Until([&] {
      return Play::TopWindow() == "Fight" && play.Script<bool>("fight.mode !== last && Boolean(fight.mode.hero)");
    });
    play.Script("hit(fight.mode.hero)");
    play.Until([] { return Play::TopWindow() == "Result"; });
    return play.Script<std::string>("JSON.stringify([runs.saved('stairwell').oils, (fight.mode.tale ?? []).map(String)])");
  };
  EXPECT_EQ(fallOn("{1: 2}"), "[[[2,1],[1,2]],[]]");
  const std::string name = play.Script<std::string>("require('lib/window').translate('oils.1')");
  // With the second kind of heat, oil 1 goes from level 2 to 1 and oil 2 stays at 1. The tale
  // names the oil that was lowered.
  EXPECT_EQ(fallOn("{1: 2, 2: 1}"), "[[[2,1],[1,1]],[\"The way back costs one level of: " + name + "\"]]");
  play.Tap("Result", "Panel/Again");
  play.Until([&] { return Play::TopWindow() == "Fight" && play.Script<bool>("Boolean(fight.mode.hero)"); });
  // The loss is not just told or saved: the next hero starts with it.
  EXPECT_EQ(play.Script<int>("oils.levelOf(fight.mode.hero, 1)"), 1);
}

// One after the other. What he leaves there comes along by itself.
TEST_F(Stairwell, LetsTheHeroChooseAmongOilsOnItsFloors) {
  play.Script(
      "fight = require('lib/fight'); fight.goOnWith({where: 'guardroom', oils: [], heat: {1: 2, 2: 2}});"
      "require('lib/flow').enter('SceneFight')");
  play.Until([&] { return play.Script<bool>("fight.mode !== mode && Boolean(fight.mode.hero)"); });
  play.Script("mode = fight.mode; chosen = []");
  // The list is copied before the blows, since a death may change it while it is being gone
  // through. The comma lets one script strike and then answer.
  play.Until([&] { return play.Script<bool>("[...mode.monsters].forEach(hit), Boolean(mode.oil)"); });
  const int count = play.Script<int>("mode.oilsLeft");
  // An assertion, because the loop below takes its number of rounds from this count.
  ASSERT_EQ(count, 3) << "no more, however hard the night is";
  // Takes two of the three, with left at 2 and then 1, and leaves the last one lying when he walks
  // out.
  for (int left = count - 1; left > 0; --left) {
    play.Until([&] { return play.Script<bool>("Boolean(mode.oil)"); });
    play.Script("go(mode.grave, 0)");
    play.Until([] { return Play::TopWindow() == "Oils"; });
    // Index 1 is what the second button offers. It is noted before the tap, while the choice is
    // still open.
    play.Script("chosen.push(mode.oils[1].Id)");
    play.Tap("Oils", "Panel/Second");
    EXPECT_EQ(play.Script<int>("mode.oilsLeft"), left);
  }
  Go(17, 0);
  play.Until([] { return Play::TopWindow() == "Result"; });
  EXPECT_EQ(play.Script<int>("mode.tale.length"), 2);
  EXPECT_TRUE(play.Script<bool>(
      "had = require('lib/runs').saved('stairwell').oils.map(([id]) => id); chosen.every(id => had.includes(id))"));
}

TEST_F(Stairwell, HasGratingsThatFallWhenTheirWinchIsStruck) {
  play.Script(
      "fight = require('lib/fight'); fight.goOnWith({where: 'guardroom', oils: []}); "
      "require('lib/flow').enter('SceneFight')");
  play.Until([&] { return Play::TopWindow() == "Fight" && play.Script<bool>("Boolean(fight.mode.winch)"); });
  // The foe at 4 is the one to be struck and the foe at 7 the measure: it must keep its full life,
  // so the blow has to come from a grating and reach no further.
  play.Script(
      "mode = fight.mode; go(-1, 0); foes = [4, 7].map(x => require('lib/foes').spawn(900002, {x, y: 0.05}, 1, ''));"
      "foes.forEach(foe => foe.BuffMgr.AddBuff('unaware', 99, 1, 1, foe, null, 0, null))");
  Play::Press(Plexin::KeyCode::J);
  play.Until([&] { return play.Script<bool>("foes[0].Attr.HPR < 1"); });
  EXPECT_TRUE(play.Script<bool>("foes[1].Attr.IsHpMax && !mode.isReady"));
  // The winch is not ready straight after the blow but becomes so again without being touched.
  play.Until([&] { return play.Script<bool>("mode.isReady"); });
}

TEST_F(Stairwell, LeadsToAHallWhoseLampsDazeTheStorm) {
  play.Script(
      "fight = require('lib/fight'); fight.goOnWith({where: 'lantern', oils: []}); require('lib/flow').enter('SceneFight')");
  play.Until([&] { return Play::TopWindow() == "Fight" && play.Script<bool>("Boolean(fight.mode.boss)"); });
  // Calls go directly because -10.5 is no whole number.
  play.Script("mode = fight.mode; storm = mode.boss; storm.Attr.SetHP(CS.BattleUtils.GetFpForTS(400)); go(-10.5, 0)");
  // Two lamps have to be out before the key is pressed, so that striking one can be seen: it
  // leaves the list, the storm is dazed, and one lamp remains out.
  play.Until([&] { return play.Script<int>("mode.out.length") == 2; });
  Play::Press(Plexin::KeyCode::J);
  play.Until([&] { return play.Script<bool>("storm.BuffMgr.BuffExist('unaware')"); });
  EXPECT_EQ(play.Script<int>("mode.out.length"), 1);
  play.Script("hit(storm); hit(storm)");
  play.Until([&] { return play.Script<bool>("!mode.boss"); });
  EXPECT_EQ(play.Script<int>("mode.out.length"), 0) << "they burn again";
}

// Whoever has fallen may not hold the stairs any more; then one walks to them.
TEST_F(Stairwell, LeadsToTheNextFloorAndOnFromThere) {
  for (const std::string before : {"stairwell", "landing"}) {
    play.Script("fight = require('lib/fight'); fight.place = '" + before +
                "'; mode.isWon = true; fight.reward(); fight.goOn(); require('lib/flow').enter('SceneFight')");
    play.Until([&] {
      return Play::TopWindow() == "Fight" && play.Script<bool>("fight.mode !== mode && Boolean(fight.mode.hero)");
    });
    play.Script("mode = fight.mode");
    // The blows are repeated with each question, so foes that arrive later fall too, until the way
    // opens.
    play.Until([&] {
      play.Script("[...mode.monsters].forEach(hit)");
      return play.Script<bool>("Boolean(mode.way)");
    });
    EXPECT_FALSE(play.Script<bool>("Boolean(mode.isOver)"));
    Go(17, 0);
    play.Until([] { return Play::TopWindow() == "Result"; });
    EXPECT_TRUE(play.Script<bool>("fight.leadsOn")) << before;
    // The length is asked as well, for every would also be true of an empty tale.
    EXPECT_TRUE(play.Script<bool>("mode.tale.length > 0 && mode.tale.every(text => String(text).includes('oil'))"))
        << "what he has found";
  }
  // Both floors were won, so this enters one further down and loses there. The old mode is kept
  // under another name to tell when the new fight has come.
  play.Script("lost = mode; fight.goOn(); require('lib/flow').enter('SceneFight')");
  play.Until(
      [&] { return Play::TopWindow() == "Fight" && play.Script<bool>("fight.mode !== lost && Boolean(fight.mode.hero)"); });
  play.Script("hit(fight.mode.hero)");
  play.Until([] { return Play::TopWindow() == "Result"; });
  EXPECT_EQ(play.Script<std::string>(
                "CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Panel/Again/Label').GetComponent(CS.Label).text"),
            "Again, with your oils");
}

}  // namespace
}  // namespace zarn

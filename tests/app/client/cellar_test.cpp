/*
 * Plays the fight at the last place through the real client, mostly by script. The constructor
 * wins the fight at 'lantern' first and starts again from its result, so each test begins in the
 * new fight. Begin stores the current mode and helpers as script globals, which later scripts use;
 * it has to run again after each change of fight.
 */
#include "app/client/play.h"
#include "engine/ui/events/event_system.h"

namespace zarn {
namespace {

class Cellar : public testing::Test {
 protected:
  // Whoever calms the storm goes on from there.
  Cellar() {
    play.Tap("Login", "Start");
    play.Until([] { return Play::TopWindow() == "Lobby"; });
    // The hero must still be locked here, so that finding him open later shows that this victory
    // opened him.
    EXPECT_FALSE(play.Script<bool>("require('lib/heroes').isOpen(103801)"));
    play.Script("fight = require('lib/fight'); fight.place = 'lantern'; require('lib/flow').enter('SceneFight')");
    Begin();
    play.Until([&] { return play.Script<bool>("Boolean(mode.boss)"); });
    // Tips are gathered from before the blow on, because one may have vanished again by the time
    // the test looks. The list keeps them.
    play.Script("tips = []; CS.Moxa.UI.UIManager.Instance.OnShowTips.add(text => tips.push(text)); hit(mode.boss)");
    play.Until([&] { return play.Script<bool>("Boolean(mode.oil)"); });
    play.Until([&] { return play.Script<bool>("tips.includes(require('lib/window').translate('fight.oil'))"); });
    // Standing at the grave brings up the choice of oils; the one taken here is the single oil
    // that the first test counts at its start.
    play.Script("go(mode.grave, 0.1)");
    play.Tap("Oils", "Panel/First");
    play.Tap("Result", "Panel/Again");
    // Waits for the result to close, so that Begin doesn't read the mode of the fight that is just
    // ending.
    play.Until([] { return Play::TopWindow() != "Result"; });
    Begin();
  }

  void Begin() {
    play.Until([] { return Play::TopWindow() == "Fight"; });
    // Assigned without a declaration, these names are globals and outlive this one script. hit
    // deals 9999 damage with no attacker, go sets the hero down at a place, and oils adds up
    // qualities rather than counting: oils of quality 1 and 2 give 3.
    play.Script(
        "mode = fight.mode;"
        "hit = actor => CS.BattleUtils.ActorDirectDamage(null, actor, CS.BattleUtils.GetFpForTS(9999), 0);"
        "go = (x, y) => { mode.hero.PositionFp = CS.BattleUtils.GetFp2ForTS(x, y); };"
        "oils = () => [...mode.hero.TriggerMgr.FindTriggersBySource(CS.PlayerTriggerNodeSource.Bless, true)].reduce((sum, "
        "{Quality}) => sum + Quality, 0)");
  }

  Play play;
};

TEST_F(Cellar, BelongsToTheStrangerAndHoldsHisTreasures) {
  EXPECT_TRUE(play.Script<bool>("mode.hero.BaseID === 103801 && require('lib/heroes').isOpen(103801)"));
  const auto mostHealth = [&] { return play.Script<float>("CS.PvpDefine.GetFloatSafe(mode.hero.Attr.MaxHp)"); };
  const float before = mostHealth();
  int oils = play.Script<int>("oils()");
  EXPECT_EQ(oils, 1) << "the storm's";
  // oils is captured by reference, so raising it after a find makes the same check wait for the
  // next one.
  const auto hasMore = [&] { return play.Script<int>("oils()") > oils; };
  play.Script("go(5, 0.1)");
  play.Until([&] { return mostHealth() > before; });
  play.Script("go(17, 3.9)");
  play.Until(hasMore);
  oils = play.Script<int>("oils()");
  play.Script("go(33, 0.1)");
  play.Until(hasMore);
  // While no lamp is lit, each try strikes down whatever monsters there are and waits on. It ends
  // with lamps lit and monsters alive, which the check of the gate needs.
  play.Until([&] {
    return play.Script<bool>("mode.lit.length > 0 ? mode.monsters.length > 0 : (mode.monsters.forEach(hit), false)");
  });
  // Putting out the lamps alone must not win: the hero stands at the gate and two foes are left.
  play.Script("go(38, 0.1); mode.lit.forEach(lamp => mode.putOut(lamp))");
  Play::Step(2);
  const char* const shown =
      "CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('Wave/Count').GetComponent(CS.Label).text";
  EXPECT_EQ(play.Script<std::string>(shown), "Foes: 2") << "the gate stays shut until they are dead";
  // Repeated on each try, so that the hero is at the gate at the moment the last foe is dead.
  play.Until([&] {
    play.Script("go(38, 0.1); mode.monsters.forEach(hit)");
    return Play::TopWindow() == "Plot";
  });
  EXPECT_TRUE(play.Script<bool>("mode.isWon"));

  // It is the last place: the way home is told, to the last sheet.
  play.Tap("Plot", "Skip");
  const auto shows = [&](const std::string& part) {
    return play.Script<bool>("CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('" + part + "').gameObject.activeSelf");
  };
  // How many sheets there are doesn't matter; it taps on while there is talk, until the end shows.
  play.Until([&] {
    if (shows("Talk")) play.Tap("Plot", "Talk");
    return shows("End");
  });
  play.Tap("Plot", "End/Lobby");
  play.Until([] { return Play::TopWindow() == "Lobby"; });
}

// Who strikes him at the right moment is struck himself.
TEST_F(Cellar, IsGuardedByHisCounterBlow) {
  // A guard that has run out is taken up again on each try. No script strikes the monsters in this
  // fight, so one below full health was hurt by the counter blow.
  play.Until([&] {
    play.Script(
        "if (mode.hero.ActionMgr.CurrentActionName !== 'guard') mode.hero.ActionMgr.ChangeAction('guard');"
        "mode.monsters.forEach(monster => monster.TargetMgr.SetTarget(mode.hero))");  // most want the lamps
    return play.Script<bool>("mode.monsters.some(monster => monster.Attr.HPR < 1)");
  });
}

TEST_F(Cellar, GivesWhoGuardsADPadToTouch) {
  constexpr int thumb = 3;
  play.Script("require('lib/touch').set(true)");
  play.Until([] { return static_cast<bool>(Moxa::UI::UIManager::Instance()->FindWindow("TouchInput")); });
  const auto hasPad = [&] {
    return play.Script<bool>(
        "CS.Moxa.UI.UIManager.Instance.FindWindow('TouchInput').transform.Find('Surface/Direction/"
        "DPad').gameObject.activeSelf");
  };
  Play::Step(5);
  EXPECT_FALSE(hasPad());

  // The thumb goes on leading him, through the guard and after it.
  const auto windows = Moxa::UI::UIManager::Instance();
  const Vector3 stick = windows->FindWindow("TouchInput")->transform().Find("Surface/Direction")->position();
  // Pointers are given in places on the screen, so the stick's place in the world is converted
  // first.
  const Vector2 place = windows->MainCamera()->WorldToScreenPoint(stick).XY();
  EventSystem::Current()->PressPointer(thumb, place);
  // 60 to the right of the middle of the stick, which has to show as a positive x.
  EventSystem::Current()->MovePointer(thumb, place + Vector2(60, 0));
  const auto isLed = [&] { return play.Script<bool>("mode.hero.Input.GetMoveDirSimple().x > 0"); };
  Play::Step(2);
  EXPECT_TRUE(isLed());
  play.Script("mode.hero.ActionMgr.ChangeAction('guard')");
  Play::Step(2);
  EXPECT_TRUE(hasPad());
  EXPECT_TRUE(isLed());
  // The pad goes when the guard ends, while the thumb is still down.
  play.Until([&] { return !hasPad(); });
  Play::Step(2);
  EXPECT_TRUE(isLed());
  EventSystem::Current()->ReleasePointer(thumb, place);

  play.Script("mode.hero.ActionMgr.ChangeAction('guard')");
  Play::Step(2);

  // Keys close the controls. He still guards when a finger brings them back.
  play.Script("require('lib/touch').hide(); require('lib/touch').show(mode.hero)");
  EXPECT_TRUE(hasPad());
  play.Script("require('lib/touch').set(false)");
}

}  // namespace
}  // namespace zarn

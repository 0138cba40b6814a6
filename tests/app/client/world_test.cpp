#include "app/client/play.h"

namespace zarn {
namespace {

class Fens : public testing::Test {
 protected:
  Fens() { play.Tap("Login", "Start"); }

  void Enter(const std::string& button) {
    play.Enter(button);
    play.Script("battle = CS.BattleBase.Cur; world = battle.WorldMgr; map = world?.MiniMap; mode = require('lib/fight').mode");
  }
  void EnterDarkRoom() {
    play.Script("next = world.GetRoomModelById([...mode.dark][0]).transform.position;"
                "CS.WorldMgrUtils.PlayerSelfTeleport(new CS.Vector2(next.x + 5, next.y + 2.05))");
    for (int frame = 0; frame < 90; ++frame) MainLoop::Step(1.0 / 60);
  }
  void KillAll() {
    play.Script("for (const monster of mode.monsters) CS.BattleUtils.ActorDirectDamage(mode.hero, monster, CS.BattleUtils.GetFpForTS(999), 0)");
  }
  float HeroX() { return play.Script<float>("battle.PlayerSelf.Position.x"); }

  Play play;
};

TEST_F(Fens, HaveAMapThatStopsTheFightAndLeadsToVisitedRooms) {
  Enter("Menu/Fens");
  play.Until([&] { return play.Script<int>("mode.monsters.length") > 0; });
  play.Script("map.OpenMiniMap(true)");
  EXPECT_EQ(play.Script<float>("battle.TimeScale"), 0);
  EXPECT_TRUE(play.Script<bool>("CS.GameInputManager.Instance.ActorActionLock"));

  // A second touch on a mark goes there, once the room is known.
  play.Script("mark = map.Markers[0]; room = mark.Owner.RoomModelLogic; map.OnRoomMarkerClick(mark); map.OnRoomMarkerClick(mark)");
  EXPECT_LT(HeroX(), 24);
  play.Script("room.SaveData.Visited = 1; map.OnRoomMarkerClick(mark)");
  EXPECT_GT(HeroX(), 24);
  EXPECT_EQ(play.Script<float>("battle.TimeScale"), 1);
  EXPECT_FALSE(play.Script<bool>("CS.GameInputManager.Instance.ActorActionLock"));
  play.Until([&] { return play.Script<std::string>("world.CurrentRoom?.SaveData.ModelRes ?? ''") == "Fens/Way"; });
}

TEST_F(Fens, GiveOilForEachLampAndBlowsUseIt) {
  Enter("Menu/Fens");
  EnterDarkRoom();
  KillAll();
  play.Until([] { return Play::TopWindow() == "Oils"; });
  play.Until([&] { return play.Script<float>("CS.Moxa.GameTime.timeScale") == 0; });
  play.Tap("Oils", "Panel/Second");
  play.Until([] { return Play::TopWindow() == "Fight"; });
  EXPECT_EQ(play.Script<float>("CS.Moxa.GameTime.timeScale"), 1);
  EXPECT_EQ(play.Script<int>("[...mode.hero.TriggerMgr.FindTriggersBySource(CS.PlayerTriggerNodeSource.Bless, true)].length"), 1);
  // The same oil again is stronger, and is no longer offered once it is at its strongest.
  play.Script("oils = require('lib/oils'); for (let id = 1; id <= 6; id++) for (let level = 1; level <= (id === 2 ? 2 : 3); level++)"
              "  oils.pour(mode.hero, CS.Xlsx.BlessQualityConf.Get(id, level))");
  EXPECT_EQ(play.Script<std::string>("oils.offer(mode.hero).map(({Id, Quality}) => `${Id}/${Quality}`).join()"), "2/3");
}

TEST_F(Fens, AreWonWhenNothingLivesInThem) {
  Enter("Menu/Fens");
  for (int lit = 0; lit < 20 && !play.Script<bool>("mode.isOver ?? false"); ++lit) {
    EnterDarkRoom();
    KillAll();
    for (int frame = 0; frame < 10; ++frame) MainLoop::Step(1.0 / 60);
    play.Script("mode.hasOil = false");
  }
  EXPECT_TRUE(play.Script<bool>("mode.isWon"));
  play.Tap("Result", "Panel/Lobby");
  play.Reach("SceneLobby");
  Enter("Menu/Fight");  // the same window, without the map
  EXPECT_FALSE(play.Script<bool>("CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('MinimapWidget').gameObject.activeSelf"));
}

TEST_F(Fens, GoOnAsTheyWereLeft) {
  Enter("Menu/Fens");
  EnterDarkRoom();
  KillAll();
  play.Until([] { return Play::TopWindow() == "Oils"; });
  play.Tap("Oils", "Panel/First");
  play.Script("mode.hero.Attr.SetHP(CS.BattleUtils.GetFpForTS(40)); runs = require('lib/runs')");
  std::string left;
  for (int time = 0; time < 3; ++time) {
    play.Until([] { return Play::TopWindow() == "Fight"; });
    play.Script("CS.Moxa.UI.UIManager.Instance.AcquireWindow('Pause')");
    play.Tap("Pause", "Panel/Leave");
    play.Reach("SceneLobby");
    const auto saved = play.Script<std::string>("JSON.stringify(runs.saved())");
    if (time == 0) left = saved;
    EXPECT_EQ(saved, left);
    play.Tap("Lobby", "Menu/Fens");
    play.Tap("Run", "Panel/GoOn");
  }
}

TEST_F(Fens, LeadDownToTheStormWithTheOilsThatWereFound) {
  Enter("Menu/Fens");
  play.Script("oils = require('lib/oils'); oils.pour(mode.hero, CS.Xlsx.BlessQualityConf.Get(3, 2))");
  for (const char* next : {"mode.battle.MapMgr", "mode.boss"}) {
    play.Script("mode.battle.TriggerBattleWin()");
    play.Tap("Result", "Panel/Again");
    play.Until([] { return Play::TopWindow() == "Fight"; });
    play.Script("mode = require('lib/fight').mode");
    play.Until([&] { return play.Script<bool>(std::string("Boolean(") + next + ")"); });
    EXPECT_EQ(play.Script<std::string>("oils.pack(mode.hero).map(({Id, Quality}) => `${Id}/${Quality}`).join()"), "3/2");
  }
  EXPECT_EQ(play.Script<int>("mode.boss.BaseID"), 353201);
  play.Script("mode.battle.TriggerBattleWin()");
  play.Tap("Result", "Panel/Lobby");  // it doesn't lead further
  play.Reach("SceneLobby");
}

}  // namespace
}  // namespace zarn

#include "app/client/play.h"

namespace zarn {
namespace {

class Fens : public testing::Test {
 protected:
  Fens() { play.Tap("Login", "Start"); }

  void Enter(const std::string& button) {
    play.Tap("Lobby", button);
    play.Until([] { return Play::TopWindow() == "Fight"; });
    play.Script("battle = CS.BattleBase.Cur; world = battle.WorldMgr; map = world?.MiniMap; mode = require('lib/fight').mode");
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

TEST_F(Fens, AreWonWhenNothingLivesInThem) {
  Enter("Menu/Fens");
  for (int lit = 0; lit < 20 && !play.Script<bool>("mode.isOver ?? false"); ++lit) {
    play.Script("next = world.GetRoomModelById([...mode.dark][0]).transform.position;"
                "CS.WorldMgrUtils.PlayerSelfTeleport(new CS.Vector2(next.x + 5, next.y + 2.05))");
    for (int frame = 0; frame < 90; ++frame) MainLoop::Step(1.0 / 60);
    play.Script("for (const monster of mode.monsters) CS.BattleUtils.ActorDirectDamage(mode.hero, monster, CS.BattleUtils.GetFpForTS(999), 0)");
    for (int frame = 0; frame < 10; ++frame) MainLoop::Step(1.0 / 60);
  }
  EXPECT_TRUE(play.Script<bool>("mode.isWon"));
  play.Tap("Result", "Panel/Lobby");
  play.Reach("SceneLobby");
  Enter("Menu/Fight");  // the same window, without the map
  EXPECT_FALSE(play.Script<bool>("CS.Moxa.UI.UIManager.Instance.TopWindow.transform.Find('MinimapWidget').gameObject.activeSelf"));
}

}  // namespace
}  // namespace zarn

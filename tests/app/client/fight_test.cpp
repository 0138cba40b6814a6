#include "app/client/play.h"

namespace zarn {
namespace {

class Fights : public testing::Test {
 protected:
  // Whether the fight is won. The player attacks as long as the script says so.
  bool Fight(const std::string& isAttacking = "true", const std::string& prepare = "") {
    play.Tap("Lobby", "Menu/Fight");
    play.Until([&] { return Windows::Top() && Windows::Top()->name() == "Fight"; });
    play.Script("mode = require('lib/fight').mode; " + prepare);
    play.Until([&] {
      play.Script("if (" + isAttacking + ") require('autoplay').attack()");
      return Windows::Top()->name() == "Result";
    });
    const bool isWon = play.Script<bool>("mode.isWon");
    play.Tap("Result", "Panel/Lobby");
    play.Reach("SceneLobby");
    return isWon;
  }

  Play play;
};

TEST_F(Fights, AreWonAndLostByThePlayer) {
  play.Tap("Login", "Start");
  EXPECT_TRUE(Fight());
  EXPECT_FALSE(Fight("mode.monsters.every(monster => monster.Attr.IsHpMax)", "mode.hero.Attr.SetHP(1)"))
      << "who wakes a monster and waits for its bite";
  EXPECT_TRUE(Fight());
}

}  // namespace
}  // namespace zarn

#include "app/battle/bench.h"

namespace zarn {
namespace {

TEST(Fight, AHeroKillsAMonsterWithTwoBlows) {
  BattleBench battle;
  const Ptr<PlayerObj> hero = battle.Hero(0), monster = battle.Monster(Fp(12) / 10);
  battle.battle->BattleStart();
  battle.onDeath = [&] { battle.battle->TriggerBattleWin(); };
  const int frames = battle.Until([&] { return monster->Attr->IsHPZero(); }, [&] { battle.Attack(hero); });
  EXPECT_EQ(battle.TakeLog(),
            "script: init\n"
            "script: leave for Stage01/101001\n"
            "stage finished\n"
            "script: enter Stage01/101001\n"
            "script: spawn 103501\n"
            "script: spawn 900001\n"
            "hero: attack1\n"
            "monster: -20 HP\n"
            "monster: hurt\n"
            "monster: stand\n"
            "hero: stand\n"
            "hero: attack1\n"
            "script: dead 900001\n"
            "script: win\n"
            "monster: -20 HP\n"
            "monster: dead\n");
  EXPECT_EQ(frames, 37);
  EXPECT_THAT(NotBuiltCalls(), testing::IsEmpty());
}

}  // namespace
}  // namespace zarn

#include "app/battle/bench.h"

namespace zarn {
namespace {

TEST(Fight, AHeroKillsAMonsterWithTwoBlows) {
  BattleBench battle;
  const Ptr<PlayerObj> hero = battle.Hero(0), monster = battle.Monster(Fp(12) / 10);
  battle.battle->BattleStart();
  battle.onDeath = [&] { battle.battle->TriggerBattleWin(); };
  const int frames = battle.Until([&] { return monster->Attr->IsHPZero(); }, [&] { battle.Attack(hero); });
  EXPECT_EQ(battle.TakeLog(), "");
  EXPECT_EQ(frames, 32);
  EXPECT_THAT(NotBuiltCalls(), testing::IsEmpty());
}

}  // namespace
}  // namespace zarn

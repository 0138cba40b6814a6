/*
 * Breaks one part of a battle at a time and checks that the rest goes on and that the fault is
 * reported. TakeErrors hands over the errors gathered so far, and the tests look for the telling
 * words in them.
 */
#include "app/battle/actor/actor_settings.h"
#include "app/battle/bench.h"
#include "app/battle/player/player_input.h"

// What is broken or missing spoils nothing else.

namespace zarn {
namespace {

TEST(FaultyBattle, OthersGoOnWhenAnActorIsIncomplete) {
  BattleBench bench;
  // A bare actor without any parts, put in before the hero, so the hero's updates must survive its
  // failure.
  bench.battle->PlayerObjMgr->AddActorRef(MakeRef<ActorBase>());
  const Ptr<PlayerObj> hero = bench.Hero(0);
  bench.battle->BattleStart();
  hero->Input->ForceSetMoveDir({1, 0});
  bench.Frame(30);
  EXPECT_THAT(bench.TakeErrors(), testing::HasSubstr("NullReferenceError"));
  EXPECT_GT(hero->PositionFp().x, Fp(1));
}

TEST(FaultyBattle, WithoutActionsNobodyComes) {
  BattleBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0);
  // Empty settings yield no hero, and the one already there carries on undisturbed.
  EXPECT_FALSE(bench.battle->PlayerObjMgr->CreateHero("Nobody", MakeRef<ActorSettings>()));
  bench.Frame(5);
  EXPECT_EQ(hero->ActionMgr->CurrentActionName(), "stand");
}

TEST(FaultyBattle, CallbacksThatAreMissingAreReported) {
  BattleBench bench;
  const Ptr<PlayerObj> hero = bench.Hero(0), monster = bench.Monster(Fp(12) / 10);
  bench.battle->BattleStart();
  bench.battle->BattleJs->JsPlayerDie = nullptr;
  bench.battle->BattleJs->JsBattleWin = nullptr;
  // The monster's death needs the first missing callback, the win below the second; one collected
  // text must name both.
  bench.Until([&] { return monster->Attr->IsHPZero(); }, [&] { bench.Attack(hero); });
  bench.battle->TriggerBattleWin();
  bench.Frame(5);
  EXPECT_THAT(bench.TakeErrors(), testing::AllOf(testing::HasSubstr("JsPlayerDie"), testing::HasSubstr("JsBattleWin")));
}

}  // namespace
}  // namespace zarn

/*
 * Checks that objects of the running battle can be found by their role: players, monsters by tag,
 * the fight camera and the source of the music. The search works on global state, so it has to
 * come back empty before a battle exists, and the music source appears only once BattleSounds has
 * been created.
 */
#include "app/battle/battle_sounds.h"
#include "app/battle/bench.h"
#include "app/battle/camera/camera_director.h"
#include "math/support/game_utility.h"

namespace zarn {
namespace {

using TargetType = GameUtility::SpecialTargetType;

TEST(SpecialTargets, AreFoundInTheRunningBattle) {
  const auto find = [](TargetType type, const std::string& name = "") { return GameUtility::GetSpecialTarget(type, name); };
  EXPECT_FALSE(find(TargetType::Player)) << "nothing is fought";
  BattleBench battle;
  const Ptr<PlayerObj> hero = battle.Hero(0), first = battle.Monster(3), second = battle.Monster(4);
  EXPECT_EQ(find(TargetType::Player), hero->gameObject());
  // Two monsters carry the tag, and the one created first is returned.
  EXPECT_EQ(find(TargetType::Npc, "Monster"), first->gameObject());
  EXPECT_FALSE(find(TargetType::Npc, "nobody"));
  EXPECT_FALSE(find(TargetType::Player2));
  EXPECT_EQ(find(TargetType::FightCamera), &battle.battle->CameraDirector()->gameObject());
  EXPECT_FALSE(find(TargetType::BGMSource));
  const BattleSounds sounds;
  EXPECT_EQ(find(TargetType::BGMSource), &sounds.audio->BgmControl->gameObject());
  EXPECT_EQ(GameUtility::GetSpecialTargets(TargetType::AllEnemies, ""),
            (std::vector{first->gameObject(), second->gameObject()}));
}

}  // namespace
}  // namespace zarn

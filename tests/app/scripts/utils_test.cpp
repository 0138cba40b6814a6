#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "app/scripts/runtime/buffs.h"
#include "script_bench.h"

namespace zarn {
namespace {

using Utils = ActorFuncUtils;

class ScriptUtils : public testing::Test {
 protected:
  template <class Act> std::string Do(const std::string& given, const Act& act) {
    return bench.Do(given, [&](const Any&) { act(); });
  }
  int Bullets(const std::string& tag = "") const {
    return bench.battle->BulletMgr->GetBulletsByCasterAndActionGroupAndTag(bench.hero, "", tag).Count();
  }

  ScriptBench bench;
  const Ptr<PlayerObj> hero = bench.hero, foe = bench.foe;
};

TEST_F(ScriptUtils, StatusesGrowWithPassives) {
  EXPECT_EQ(Do("", [&] { Utils::AddBuffSlow(hero, foe, 2, .3_fp); }),
            "foe: 2102 2 s x0.3 by hero; foe: 2102_cd 0.1 s by hero");
  EXPECT_EQ(Do("2234=1,.5", [&] {
    Utils::AddBuffSlow(hero, foe, 2, .3_fp);
    Utils::AddBuffSlow(hero, foe, 5, .3_fp);  // too soon for another one
  }), "foe: 2102 3 s x0.3 by hero; foe: 2102_cd 0.1 s by hero; foe: 22341 3 s x0.5 2 layers by hero");
  EXPECT_EQ(Do("hero+23061=9,0.5", [&] { Utils::AddBuffPoison(hero, foe, 4, 10, 1, 3); }),
            "foe: 1119 4 s x15 by hero; foe: 1123 4 s by hero");
  EXPECT_EQ(foe->BuffMgr->Find("1119")->OverrideBuffLogicDamageInterval, 2);
  EXPECT_EQ(Do("2404=1,0.5 | 2409=1", [&] { Utils::AddBuffFire(hero, foe, 4, 10, 3); }), "foe: 1116 5 s x25 by hero");
  EXPECT_EQ(Do("", [&] { Utils::AddBuffKillPoison(hero, foe, foe->Attr->HP() / 10, 3, 2); }),
            "foe: 33551 9 s x3 by hero");
  EXPECT_EQ(Do("", [&] {
    foe->TagMgr->AppendTag("Boss");
    Utils::AddBuffKillPoison(hero, foe, 10, 3, 2);
    foe->TagMgr->RemoveTag("Boss");
  }), "foe: 33551 6 s x3 by hero");
  EXPECT_EQ(Do("", [&] { Utils::AddBuffSlow(hero, nullptr, 2, 1); }), "nothing");
}

TEST_F(ScriptUtils, OneChainFiresAPassiveOnce) {
  const Ref<TriggerChain> chain = TriggerChain::Fire({}, 21221);
  EXPECT_EQ(Do("", [&] { Utils::CreateLuolei(hero, {1, 1}, 5, chain, 21221); }), "nothing");
  EXPECT_NE(Do("", [&] { Utils::CreateLuolei(hero, {1, 1}, 5, chain, 21401); }), "nothing");
  EXPECT_EQ(chain->Ids, (List<int32_t>{21221}));
  const auto& bolt = bench.battle->BulletMgr->BulletList.back();
  EXPECT_EQ(TriggerChain::Of(bolt)->Ids, (List<int32_t>{21221, 21401}));
}

TEST_F(ScriptUtils, OldOnesMakeRoom) {
  Do("", [&] {
    for (int i = 0; i < 4; ++i) Utils::CreatePoisonDragon(hero, 1, 9, 2);
  });
  EXPECT_EQ(Bullets("poison_dragon"), 2);
}

TEST_F(ScriptUtils, SummonsStandWhereTheyAreAsked) {
  const BattleUtilsJs::SummonMonsterParams ahead{.id = 900001, .x = 3, .isLocal = true, .dir = -2};
  Ptr<PlayerObj> monster;
  EXPECT_EQ(Do("5026=2", [&] {
    hero->SetDirFp(-1);
    monster = BattleUtilsJs::SummonMonster(hero, ahead);
  }), "new 900001 at -3,0.05; 900001: 50261 999 s x2 by hero");
  EXPECT_EQ(monster->DirFp(), 1) << "it looks at its summoner";
  EXPECT_EQ(monster->Faction, hero->Faction);
  EXPECT_EQ(Do("", [&] { EXPECT_FALSE(BattleUtilsJs::SummonMonster(hero, {.id = 1})); }), "error");
}

}  // namespace
}  // namespace zarn

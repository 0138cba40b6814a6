#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "app/scripts/runtime/buffs.h"
#include "script_bench.h"

#include <functional>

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

// Whatever passives there are: nothing fails, and it comes out the same again.
TEST_F(ScriptUtils, EverythingCanBeMade) {
  const Fp2 at{1, 1}, ahead{1, 0};
  const auto trigger = [&] { return Ptr<PlayerTriggerNode>(hero->TriggerMgr->GetAllTriggers(true)[0]); };
  const auto buff = [&] { return AddBuff(foe, {"33551", 5, 3, hero}); };
  const std::pair<const char*, std::function<void()>> makers[] = {
      {"AddBuffElec", [&] { Utils::AddBuffElec(hero, foe, 2, 3, 1, true); }},
      {"AddBuff22151", [&] { Utils::AddBuff22151(hero, hero, 999, 1, 1); }},
      {"AddBuffFire_bl", [&] { Utils::AddBuffFire_bl(hero, foe, 2, 3, 2, 1); }},
      {"AddBuffHuoJingLing", [&] { Utils::AddBuffHuoJingLing(hero, 2, 3, 1); }},
      {"AddBuffDark", [&] { Utils::AddBuffDark(hero, foe, 2, 3); }},
      {"AddBuffDelayPoison", [&] { Utils::AddBuffDelayPoison(hero, foe, 2, 3); }},
      {"AddBuffBlood", [&] { Utils::AddBuffBlood(hero, foe, 2, 3); }},
      {"AddBuffLightMark", [&] { Utils::AddBuffLightMark(hero, foe, 2, 3), Utils::LightMarkHit(hero, foe, 2); }},
      {"AddBuffGuangdun", [&] { Utils::AddBuffGuangdun(hero, foe, 2, 3); }},
      {"AddBuffHot", [&] { Utils::AddBuffHot(hero, 2, 3, 4); }},
      {"AddBuffMoveSpeed", [&] { Utils::AddBuffMoveSpeed(hero, 2, 3); }},
      {"DarkAgain", [&] { Utils::DarkAgain(hero, at, 2, 3, 9); }},
      {"KillPoisonAgain", [&] { Utils::KillPoisonAgain(hero, at, 2, 3, 9, 2, 1, 1, true); }},
      {"ShowSlow", [&] { Utils::ShowSlow(hero); }},
      {"CreateDianqiu", [&] { Utils::CreateDianqiu(hero, 3, 2, 5, "dianqiu", trigger(), 2); }},
      {"CreateTrackDianqiu", [&] { Utils::CreateTrackDianqiu(hero, 2, 2, 5, "dianqiu", trigger(), 2, foe, 2175); }},
      {"CreateMaiChong", [&] { Utils::CreateMaiChong(hero, at, 2, hero, 0, 1, "tag"); }},
      {"CreateMaiChong_rc", [&] { Utils::CreateMaiChong_rc(hero, at, 2, hero, 0, 1); }},
      {"CreateShandianlian", [&] { Utils::CreateShandianlian(hero, at, foe, 2, 3); }},
      {"CreateLeiYun", [&] { Utils::CreateLeiYun(hero, at, 2, 3); }},
      {"CreatePoisonFogEruption", [&] { Utils::CreatePoisonFogLowerResist(hero, foe, 2, 1); }},
      {"CreatePoisonZone", [&] { Utils::CreatePoisonZone(hero, foe, 2, 1); }},
      {"CreateDuDan", [&] { Utils::CreateDuDan(hero, at, 2, 1, 1, 1); }},
      {"CreateDuYe", [&] { Utils::CreateDuYe(hero, at, 2, 3); }},
      {"CreateDuWu", [&] { Utils::CreateDuWu(hero, at, 2, 3), Utils::CreateDuWuNew(hero, at, 2, 3, 4); }},
      {"ApplyPoisonToOtherEnemies", [&] { Utils::ApplyPoisonToOtherEnemies(buff(), foe, 1); }},
      {"CreateSlm", [&] { Utils::CreateSlm(hero, at, ahead, 2, 1); }},
      {"CreateDuHuan", [&] { Utils::CreateDuHuan(hero, at, 2, 3), Utils::CreateDuHuanNew(hero, at, 2, 3, 4); }},
      {"CreateBingBaoStorm", [&] { Utils::CreateBingBaoStorm(hero, at, 2, 3); }},
      {"CreateBingBaoCrystal", [&] { Utils::CreateBingBaoCrystal(hero, at, 2, 1, ahead, "fly"); }},
      {"CreateOrUpdateXuanBingJian",
       [&] { Utils::CreateOrUpdateXuanBingJian(hero), Utils::CreateOrUpdateXuanBingJian(hero); }},
      {"CreateBingzhui", [&] { Utils::CreateBingzhui(hero, at, 2, {}, 22561); }},
      {"CreateFireRoad", [&] { Utils::CreateFireRoad(hero, at, 2); }},
      {"CreateDiLei", [&] { Utils::CreateDiLei(hero, at, 2, {}, 1); }},
      {"CreateHuoHuan", [&] { Utils::CreateHuoHuan(hero, at, 2, {}, 1, 1); }},
      {"CreateHuoDan", [&] { Utils::CreateHuoDan(hero, at, ahead, 2, {}, 1); }},
      {"CreateHuoZhong", [&] { Utils::CreateHuoZhong(hero, 2, 3, 4); }},
      {"CreateGuangQiang", [&] { Utils::CreateGuangQiang(hero, at, 2, 3, {}, 1, 0); }},
      {"CreateGuangZhen", [&] { Utils::CreateGuangZhen(trigger(), hero, at, 2, 3); }},
      {"CreateGuangBo", [&] { Utils::CreateGuangBo(hero, at, 1, 0, 2, 1); }},
      {"CreateRenHuan", [&] { Utils::CreateRenHuan(hero, at, 2, {}, 1); }},
      {"CreateFeiJian", [&] { Utils::CreateFeiJian(hero, at, ahead, 2, 1); }},
      {"CreateFengBao", [&] { Utils::CreateFengBao(hero, at, 2, 3, 1); }},
      {"CreateFeiDao", [&] { Utils::CreateFeiDao(hero, ahead, at, foe); }},
      {"CreateFeiDaoByFJ", [&] { Utils::CreateFeiDaoByFJ(foe, ahead, at, 2, foe); }},
      {"CreateFeiDaoByLL", [&] { Utils::CreateFeiDaoByLL(hero, ahead, at, 2, foe, at); }},
      {"CreateHeiDong", [&] { Utils::CreateHeiDong(hero, at, 2, 3); }},
      {"ApplyShadowChain", [&] { Utils::ApplyShadowChain(hero, foe, {}, 2); }},
      {"CreateChuanCi", [&] { Utils::CreateChuanCi(hero, at, 2, 1); }},
      {"CreateYingziChongci", [&] { Utils::CreateYingziChongci(hero, at, -1, 2); }},
      {"CreateChuShou", [&] { Utils::CreateChuShou(hero, 2, 3, 4, {}, foe); }},
      {"CreateMPBall", [&] { Utils::CreateMPBall(hero, at, 2), Utils::CreateSPBall(hero, at, 2); }},
      {"CreateHPBall", [&] { Utils::CreateHPBall(hero, at, .2_fp), Utils::CreateHPBallAbsolute(hero, at, 9); }},
      {"CreateHPBall_rg", [&] { Utils::CreateHPBall_rg(hero, at, 2), Utils::CreateHPBall_rg_Ultra(hero, at, 2); }},
      {"BreedRestoreHPOnBossKill", [&] { Utils::BreedRestoreHPOnBossKill(hero, 5000); }},
      {"ChangeSkill", [&] { Utils::ChangeSkill(hero, "attack1"); }},
      {"SetMuteAll", [&] { Utils::SetMuteAll(hero, 2); }},
  };
  for (const auto& [name, make] : makers) {
    for (const std::string passives : {"all=0", "all=1"}) {
      const std::string done = Do(passives, make);
      EXPECT_EQ(done.find("error"), done.npos) << name << ": " << done << "\n" << bench.errors;
      EXPECT_EQ(done, Do(passives, make)) << name;
    }
  }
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

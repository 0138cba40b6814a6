/*
 * Drives gameplay helpers in a small battle and compares what they change with what is expected.
 * Most tests hand a line of setup and an action to Do; the bench answers with a text such as
 * "hero: 43101 999 s x15 by hero", or "nothing" when there is no change and "error" when a call
 * fails. What the text doesn't show, such as directions, bullets or display counts, is read
 * afterwards from the same hero, foe and battle.
 */
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/copies.h"
#include "script_bench.h"

#include <functional>

namespace zarn {
namespace {

using Utils = ActorFuncUtils;

class ScriptUtils : public testing::Test {
 protected:
  // The bench hands its callback an argument that the tests don't need, so act takes none. The
  // action works on the fixture's own battle, and what it leaves there can still be read after the
  // call.
  template <class Act> std::string Do(const std::string& given, const Act& act) {
    return bench.Do(given, [&](const Any&) { act(); });
  }
  // Only bullets cast by the hero are counted, narrowed down by the tag that is passed in.
  int Bullets(const std::string& tag = "") const {
    return bench.battle->BulletMgr->GetBulletsByCasterAndActionGroupAndTag(bench.hero, "", tag).Count();
  }

  // Must stay above hero and foe: members are initialised in the order of their declaration, and
  // both are taken from the bench.
  ScriptBench bench;
  const Ptr<PlayerObj> hero = bench.hero, foe = bench.foe;
};

TEST_F(ScriptUtils, StatusesGrowWithPassives) {
  // Without passives the numbers come out as they were passed: 2 seconds and 0.3. Beside the slow
  // stands 2102_cd, which lasts 0.1 seconds.
  EXPECT_EQ(Do("", [&] { Utils::AddBuffSlow(hero, foe, 2, .3_fp); }),
            "foe: 2102 2 s x0.3 by hero; foe: 2102_cd 0.1 s by hero");
  // The passive's first value lengthens the slow, 2 + 1 = 3 seconds, and its second is the
  // strength of 22341. The other slow would have lasted 6 seconds, but it comes while 2102_cd is
  // still there, so 2102 keeps its 3.
  EXPECT_EQ(Do("2234=1,.5",
               [&] {
                 Utils::AddBuffSlow(hero, foe, 2, .3_fp);
                 Utils::AddBuffSlow(hero, foe, 5, .3_fp);  // too soon for another one
               }),
            "foe: 2102 3 s x0.3 by hero; foe: 2102_cd 0.1 s by hero; foe: 22341 3 s x0.5 2 layers by hero");
  // Setup with a plus puts a status on someone beforehand, here 23061 on the hero. Its 0.5 raises
  // the poison by half: 10 * 1.5 = 15.
  EXPECT_EQ(Do("hero+23061=9,0.5", [&] { Utils::AddBuffPoison(hero, foe, 4, 10, 1, 3); }),
            "foe: 1119 4 s x15 by hero; foe: 1123 4 s by hero");
  // The text has no place for the damage interval, so it is read from the poison that the call
  // above has left on the foe.
  EXPECT_EQ(foe->BuffMgr->Find("1119")->OverrideBuffLogicDamageInterval, 2);
  // A bar separates two passives in one setup. Together they turn 4 seconds into 5 and a strength
  // of 10 into 25.
  EXPECT_EQ(Do("2404=1,0.5 | 2409=1", [&] { Utils::AddBuffFire(hero, foe, 4, 10, 3); }), "foe: 1116 5 s x25 by hero");
  EXPECT_EQ(Do("", [&] { Utils::AddBuffKillPoison(hero, foe, foe->Attr->HP() / 10, 3, 2); }), "foe: 33551 9 s x3 by hero");
  EXPECT_EQ(Do("",
               [&] {
                 // The tag goes on and comes off within one action, so the later calls meet a foe
                 // that is no boss. With it the status is expected to last 6 seconds, not the 9 of
                 // the call before.
                 foe->TagMgr->AppendTag("Boss");
                 Utils::AddBuffKillPoison(hero, foe, 10, 3, 2);
                 foe->TagMgr->RemoveTag("Boss");
               }),
            "foe: 33551 6 s x3 by hero");
  // A missing target is no error: the call has to come back without having changed anything.
  EXPECT_EQ(Do("", [&] { Utils::AddBuffSlow(hero, nullptr, 2, 1); }), "nothing");
}

TEST_F(ScriptUtils, OneChainFiresAPassiveOnce) {
  // The chain lists the passives that have already fired on the way to an effect. It starts here
  // with 21221, so a bolt made on behalf of 21221 is refused, while one for 21401 goes through.
  const Ref<TriggerChain> chain = TriggerChain::Fire({}, 21221);
  EXPECT_EQ(Do("", [&] { Utils::CreateLuolei(hero, {1, 1}, 5, chain, 21221); }), "nothing");
  EXPECT_NE(Do("", [&] { Utils::CreateLuolei(hero, {1, 1}, 5, chain, 21401); }), "nothing");
  // The chain that was passed in must not grow. The bolt carries a longer one of its own, so two
  // effects that start from the same chain don't block each other.
  EXPECT_EQ(chain->Ids, (List<int32_t>{21221}));
  // The last bullet in the list is taken for the one that the call for 21401 has made.
  const auto& bolt = bench.battle->BulletMgr->BulletList.back();
  EXPECT_EQ(TriggerChain::Of(bolt)->Ids, (List<int32_t>{21221, 21401}));
}

// Whatever passives there are: nothing fails, and it comes out the same again.
TEST_F(ScriptUtils, EverythingCanBeMade) {
  const Fp2 at{1, 1}, ahead{1, 0};
  // Looked up when a maker runs and not when the table is built, because Do sets the passives
  // first. Index 0 needs at least one trigger on the hero.
  const auto trigger = [&] { return Ptr<PlayerTriggerNode>(hero->TriggerMgr->GetAllTriggers(true)[0]); };
  // Puts a poison on the foe within the running action, so that the maker that spreads it has a
  // live one to start from.
  const auto buff = [&] { return AddBuff(foe, {"33551", 5, 3, hero}); };
  // Each row is a name to print on failure and a call to make. Where two calls share a row, a
  // comma joins them, and the name stands for both. A new maker needs no more than a row here.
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
    // Each maker runs under both settings, so the branches that depend on a passive are entered as
    // well as passed by.
    for (const std::string passives : {"all=0", "all=1"}) {
      const std::string done = Do(passives, make);
      // A failing call doesn't stop the loop: it shows up as "error" in the text, and bench.errors
      // tells the details.
      EXPECT_EQ(done.find("error"), done.npos) << name << ": " << done << "\n" << bench.errors;
      // The same setup and action a second time must give the same text. This fails if the first
      // run leaves something behind that counts, or if the outcome hangs on chance.
      EXPECT_EQ(done, Do(passives, make)) << name;
    }
  }
}

TEST_F(ScriptUtils, PoisonBurstsOverTheFarthest) {
  Do("", [&] {
    // A second enemy beside the foe, at x = 6. Just one of the two may get 33601, and it has to be
    // this one. Both are checked within the action because the pointer lives no longer than that.
    const Ptr<PlayerObj> farther = bench.battle->CreateNpc(900001, "Monster", 6, Fp::Point05);
    Utils::KillPoisonAgain(hero, {4, 1}, 2, 3, 9, 1, 1, 0);
    EXPECT_TRUE(farther->BuffMgr->BuffExist("33601"));
    EXPECT_FALSE(foe->BuffMgr->BuffExist("33601"));
  });
}

TEST_F(ScriptUtils, OldOnesMakeRoom) {
  Do("", [&] {
    // Four are made with 2 as the last argument, and two must be left in the battle.
    for (int i = 0; i < 4; ++i) Utils::CreatePoisonDragon(hero, 1, 9, 2);
  });
  EXPECT_EQ(Bullets("poison_dragon"), 2);
}

TEST_F(ScriptUtils, SummonsStandWhereTheyAreAsked) {
  // The place is meant relative to the hero and to the way he faces. He is turned to -1 below, so
  // 3 ahead becomes 3 * -1 = -3.
  const BattleUtilsJs::SummonMonsterParams ahead{.id = 900001, .x = 3, .isLocal = true, .dir = -2};
  Ptr<PlayerObj> monster;
  // The passive 5026 reaches the summoned monster too: its value 2 is the strength of 50261, which
  // the monster gets from the hero.
  EXPECT_EQ(Do("5026=2",
               [&] {
                 hero->SetDirFp(-1);
                 monster = BattleUtilsJs::SummonMonster(hero, ahead);
               }),
            "new 900001 at -3,0.05; 900001: 50261 999 s x2 by hero");
  // The monster stands at -3, left of the hero, so looking at him means facing right, which is 1.
  EXPECT_EQ(monster->DirFp(), 1) << "it looks at its summoner";
  EXPECT_EQ(monster->Faction, hero->Faction);
  // An id that no monster has gives back an empty pointer and an error in the text, not an
  // exception that would leave the action.
  EXPECT_EQ(Do("", [&] { EXPECT_FALSE(BattleUtilsJs::SummonMonster(hero, {.id = 1})); }), "error");
}

TEST_F(ScriptUtils, CountsBecomeStrength) {
  using Js = BattleUtilsJs;
  // Fetched anew for each use, since the setups differ in their passives and an older pointer
  // might belong to an earlier one.
  const auto passive = [&] { return Ptr<PlayerTriggerNode>(hero->TriggerMgr->GetAllTriggers(true)[0]); };
  // Strength is the passive's value times the count: 5 * 3 = 15. The display count shows the same
  // product as text.
  EXPECT_EQ(Do("4310=5", [&] { Js::tr4310_AddDamageBySanBuffCount(hero, passive(), 3); }), "hero: 43101 999 s x15 by hero");
  EXPECT_EQ(passive()->DisplayCount, "15");
  // A count of zero has to take away the status that was there, not leave it with a strength of 0,
  // and the display must follow.
  EXPECT_EQ(Do("4310=5 | hero+43101=9", [&] { Js::tr4310_AddDamageBySanBuffCount(hero, passive(), 0); }), "hero: no 43101");
  EXPECT_EQ(passive()->DisplayCount, "0");
  // The product keeps its fraction: 0.5 * 7 = 3.5.
  EXPECT_EQ(Do("4314=0.5", [&] { Js::tr4314_AddDamageByCurrentCoin(hero, passive(), 7); }),
            "hero: 43141 9999 s x3.5 by hero");
  EXPECT_EQ(passive()->DisplayCount, "3.5");
  EXPECT_EQ(Do("4313=2", [&] { Js::tr4313_AddDamageByDoubleBlessCount(hero, passive(), 4); }),
            "hero: 43131 9999 s x8 by hero");
  // The parameter still holds the 2 for a single count and not the product 8. Were it overwritten,
  // the next update would multiply an already multiplied value.
  EXPECT_EQ(passive()->ParamSet->GetFp("v1"), 2) << "that of one";
  EXPECT_EQ(Do("4301=2", [&] { Js::tr4301_AddDamageByHealthFlaskUseCount(hero, passive()); }), "nothing");
  EXPECT_EQ(Do("", [&] { Js::BuffAddHpMaxOrShield_5101(hero, 2500, 100, 9); }), "hero: 5101_shield 9 s x125");
  // Applying an empty set of attributes removes the status 1311 that the setup gave the hero.
  EXPECT_EQ(Do("hero+1311=9", [&] { Js::ApplyPotentialDamageAttrToPlayer({}, hero); }), "hero: no 1311");
}

TEST_F(ScriptUtils, CopiesFightForTheirHero) {
  // The copy is given this status below, so the bench has to know it before the copying starts.
  bench.KnowBuff("shadow_player");
  Ptr<PlayerObj> copy;
  const std::string done = Do("", [&] {
    // Turned to the left, so that a copy which merely faced right would be noticed.
    hero->SetDirFp(-1);
    copy = CopyHero(hero, {.tags = {"3401"}, .buffs = {{"shadow_player", 8, 1, hero}}, .noEffects = true});
    // Triggers are copied in a second step, and only if there is a copy to receive them.
    if (copy) CopyTriggers(hero, copy);
  });
  // An assertion and not an expectation, because the lines below would go through an empty
  // pointer. The text of the action is printed with it.
  ASSERT_TRUE(copy) << done;
  EXPECT_EQ(copy->Caster(), hero);
  EXPECT_EQ(copy->Faction, hero->Faction);
  EXPECT_EQ(copy->PositionFp(), hero->PositionFp());
  EXPECT_EQ(copy->DirFp(), -1);
  EXPECT_EQ(copy->PlayerObjType, PlayerObjType::Summoned);
  EXPECT_TRUE(copy->TagMgr->HasTag("3401"));
  EXPECT_TRUE(copy->BuffMgr->BuffExist("shadow_player"));
}

TEST_F(ScriptUtils, WormHolesCarryPlayersThrough) {
  for (const bool fromItsCentre : {false, true}) {
    // Set again in each round, since the first one leaves the hero at the far end.
    hero->SetPositionFp({1, 3});
    // From {2, 3} to {8, 5} it is the root of 36 + 4, about 6.32 units; at a speed of 4 that takes
    // 1.58 seconds. Starting one unit left of the entrance he comes out one unit left of the exit,
    // at x = 7, unless he is carried from its centre, which ends at 8.
    BattleUtilsJs::PlayerWormHoleMove(hero, {2, 3}, {8, 5}, 4, {}, fromItsCentre, "");
    EXPECT_EQ(hero->ActionMgr->CurrentActionName(), "drop");
    float seconds = 0;
    while (!hero->MotionMgr->FindByTag("Wormhole").empty() && seconds < 5) bench.Frame(), seconds += 1 / 60.0f;
    EXPECT_NEAR(seconds, 1.58f, 0.1f) << "6.3 units";
    EXPECT_NEAR(static_cast<float>(hero->PositionFp().x), fromItsCentre ? 8 : 7, 0.1f);
  }
}

TEST_F(ScriptUtils, PlayersAndMonstersAreBroughtBack) {
  const RectFp bounds = bench.battle->PlayerMoveBounds;
  Do("", [&] {
    // Four units below the lower edge. He keeps his x and is put back at half the height of the
    // bounds.
    hero->SetPositionFp({1, bounds.m_YMin - 4});
    BattleUtilsJs::CheckFixPlayerSelfOutsideBounds();
    EXPECT_EQ(hero->PositionFp(), Fp2(1, bounds.m_YMin + bounds.m_Height * Fp::Point5));
  });
  Do("", [&] {
    hero->SetPositionFp({2, 3});
    // The group and the tag are set first, so that the foe counts as a monster when the check
    // looks for strays.
    foe->GroupID = 1;
    foe->TagMgr->AppendTag("Monster");
    // Thirty units below the bounds. The monster is brought to the hero's x, which is 2, but to
    // the ground and not to his height of 3.
    foe->SetPositionFp({3, bounds.m_YMin - 30});
    BattleUtilsJs::CheckFixMonsterOutsideBounds();
    EXPECT_EQ(foe->PositionFp().x, 2);
    EXPECT_NEAR(static_cast<float>(foe->PositionFp().y), 0, 0.1f) << "on the ground below the hero";
    hero->SetPositionFp({2, Fp::Point01});
    foe->SetPositionFp({3, bounds.m_YMin - 30});
    BattleUtilsJs::CheckFixMonsterOutsideBounds();
    EXPECT_NEAR(static_cast<float>(foe->PositionFp().y), 0, 0.1f) << "beside a hero who stands there, not in the ground";
    // An inactive monster far outside must be left where it is, though its place alone would call
    // for bringing it back.
    foe->SetLogicActive(false, true);
    foe->SetPositionFp({9999, 8888});
    BattleUtilsJs::CheckFixMonsterOutsideBounds();
    EXPECT_EQ(foe->PositionFp().x, 9999) << "who waits out there for his time";
  });
  // With no such objects in the battle, deleting them changes nothing and raises no error.
  EXPECT_EQ(Do("", [&] { BattleUtilsJs::DeleteHuDie(), BattleUtilsJs::DeleteIceBullet(); }), "nothing");
  EXPECT_FALSE(BattleUtilsJs::GetOtherPlayerObj(hero));
}

}  // namespace
}  // namespace zarn

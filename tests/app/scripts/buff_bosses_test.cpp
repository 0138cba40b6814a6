/*
 * Checks buff functions of bosses and guest heroes, and functions that actors call to make, change
 * or remove bullets. The first three tests are tables for ScriptBench, where a line names a call,
 * its conditions and the expected outcome. The ForeignBuffs fixture serves what a table line can't
 * show: it adds buff 1102 with a chosen carrier and caster, calls functions on it directly, and
 * looks at actors, modules and bullets between the calls. Several of its tests depend on the order
 * of these calls, since the buff remembers things from one to the next.
 */
#include "app/battle/actor/modules/hang_modules.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/i_input.h"
#include "app/scripts/runtime/bullets.h"
#include "script_bench.h"

namespace zarn {
namespace {

using Kind = ScriptBench::Kind;

// The carrier's first buff is the one that calls.

TEST(BuffFuncs, LeadBosses) {
  ScriptBench bench;
  // Layers are tried at their limits: with 2.7 the shield bar goes from 9 to 7, from 1 to 0 and
  // not below, and from 98 to 99 and not above. CheckPoisonDragonHitStack acts at 99 layers and
  // not at 98. Penetration of 0.5 lets 25 of 50 through while the attacker has 3006. Where a line
  // gives the hero both 1102 and 1126, 1102 must stay first, or the other buff would be the
  // caller.
  bench.Check(R"(
    Repeat_leiji_finalchapter_hp hp_ratio:0.4,hp_buffid:'1126' | hero+1102=8 -> hero: 1126 0.9 s x0.4 by hero
    Repeat_leiji_finalchapter_hp hp_ratio:0.5,hp_buffid:'1126' | hero+1102=8 -> nothing
    Repeat_leiji_yinlei | foe+1102=8 | by foe -> new 35320101 at 2,0.05
    Behit_BossBeKillTask | foe+1102=8 | by foe | hit=1 -> damage 1
    Behit_BossBeKillTask | foe+1102=8 | by foe | hit=2 -> hero: BossBeKillTask_Player 1 s by foe; foe: no 1102; damage 2
    Behit_BigTreeTask | foe+1102=8 | by foe | hit=2 -> foe: no 1102; damage 2
    DestroySelf | by bullet -> no 5001
    Repeat_mi_623B_shieldbar decrease_ratio_time:2.7,buff_id:'1126' | hero+1102=8,1,1 | hero+1126=10 -> hero: 1102 8 s 0 layers by hero
    Repeat_mi_623B_shieldbar decrease_ratio_time:2.7,buff_id:'1126' | hero+1102=8,1,9 | hero+1126=10 -> hero: 1102 8 s 7 layers by hero
    Repeat_mi_623B_shieldbar increase_ratio_time:2.7,buff_id:'1126' | hero+1102=8,1,98 -> hero: 1102 8 s 99 layers by hero
    Behit_mi_623B_shieldbar increase_ratio_hp:0.5,buff_id:'1126' | hero+1102=8,1,1 | hurt=50 -> hero: 1102 8 s 99 layers by hero; damage 50
    Behit_mi_623B_shieldbar decrease_ratio_hp:0.5,buff_id:'1126' | hero+1102=8,1,9 | hero+1126=10 | hurt=50 -> hero: 1102 8 s 0 layers by hero; damage 0; blocked
    Behit_mi_623B_shieldbar penetration_ratio:0.5,buff_id:'1126' | hero+1102=8,1,9 | hero+1126=10 | foe+3006=5 | hurt=50 -> damage 25
    Behit_mi_623B_shieldbar_weakboss wind_resist:2 | hero+1102=8,1,0 | hurt=50 -> hero: 2302_true 0.3 s by foe; hero: 3021 0.3 s by foe; hero: weak_boss 5 s by foe; hero: wind_resist_weak 5 s x2; damage 50
    Behit_mi_623B_shieldbar_weakboss | hero+1102=8,1,1 | hurt=50 -> damage 50
    zz_elite_delay_bite_end | foe+1102=8,.3 | by foe -> hero: 1102 0.02 s x0.3 by hero; hero: 80281 0.02 s x-0.3 by hero; foe: 1103 0.02 s x1.05 by hero
    zz_elite_gen_zz_on_damage threshold:0.1 | foe+1102=8 | by foe | hit=25 -> new 355102 at 1.5157,1.1647; new 355102 at 1.6015,1.0152; new 355102 at 1.5191,0.5687; new 355102 at 2.4974,1.1033; new 355102 at 1.8637,1.1165; new 355102 at 2.2946,0.5608; damage 25
    CheckPoisonDragonHitStack | foe+poison_dragon_hit_stack=8,1,99 | by foe -> foe: poison_bubble_wrap 2 s by hero; foe: no poison_dragon_hit_stack
    CheckPoisonDragonHitStack | foe+poison_dragon_hit_stack=8,1,98 | by foe -> nothing
  )",
              Kind::Buff);
}

TEST(BuffFuncs, HelpGuests) {
  ScriptBench bench;
  // The shield of strength 50 swallows a blow of 50 and one of 51, but the latter also ends the
  // buff, and a blow of .5 passes it untouched. Behit_80041_selka has three outcomes: a small hit
  // changes nothing, a huge one gives four buffs, and with the selka_aside_l14_voice mark on the
  // hero the huge hit merely ends the calling buff.
  bench.Check(R"(
    Behit_selka_shield | hero+1102=8,50 | hurt=50 | as blow -> hero: selka_shield 999 s by hero; damage 0
    Behit_selka_shield | hero+1102=8,50 | hurt=51 | as blow -> hero: 1102 8 s x50 by hero ending; damage 0
    Behit_selka_shield | hero+1102=8,50 | hurt=.5 | as blow -> damage 0.5
    Behit_selka_shield_once | hero+selka_shield_once=8 | hurt=5 -> hero: 2206 0.5 s by hero; hero: no selka_shield_once; damage 0
    Hit_selka_excution | hero+1102=8 | hit=5 -> foe: selka_excution_enemy 6 s by hero; damage 5
    Hit_selka_excution | hero+1102=8 | foe+selka_excution_ok=5 | hit=5 -> damage 5
    Start_selka_excution_ok | foe+1102=8 | by foe -> foe: 2100 8 s by hero; foe: 2107_selka 8 s by hero
    Start_selka_excution_ok | hero+1102=8 -> hero: 1102 8 s by hero ending
    morve_hover_Start | hero+1102=8 -> hero: morve_hover_imp 999 s by hero
    Repeat_morve_speeduprule speed_str:2 | hero+1102=8 -> hero: 80061_morve 99999 s x2
    Repeat_morve_speeduprule threshold_KillNum:2 | hero+1102=8 | hero+80061_morve=9 -> hero: no 80061_morve
    Behit_morve_arrowwound | foe+1102=8,1,3 | 6822=1 | by foe | hit=10 | as morve_arrowwound -> damage 10
    Start_change_weapon_color color:2 | hero+1102=8 | 6826=3,4,5 -> hero: morve_weapon_color_dam 3 s x4 by hero
    BehitChangeAction action:'run' | hero+1102=8 | hurt=5 -> hero: does run; hero: 1102 8 s by hero ending; damage 5
    Start_MorveMpBullet | hero+1102=8 -> new 10380101 at -1,1.05
    Repeat_morve_drop_down | hero+1102=8,3 -> hero: 1102 8 s x3 by hero ending; new 10380101 at 0,0.05
    Behit_morve_dead_buff | hero+1102=8 | hero+11361=5 | hurt=5 -> hero: -100 HP; hero: no 11361; damage 5
    Kill_morve_summon_killnum | hero+1102=8 -> hero: morve_summon_upgrade 99999 s
    Repeat_RemoveBuff | hero+1102=8 -> hero: 1102 8 s by hero ending
    Behit_CheckHPRAndBlock | hero+1102=8,1 | hurt=5 -> hero: 2302_true 0.3 s by foe; hero: 3021 0.3 s by foe; hero: weak_boss 15 s by foe; damage 5
    BeHit_teacherSkill_ha | hero+1102=8 | skill=3 | hurt=5 -> hero: 1102 8 s by hero ending; hero: 2207 1.2 s x9 by hero; hero: addlooptime 0.65 s by hero; new 100011 at 0,0.05; 100011: teacherSkill_time 3 s by hero; damage 0; blocked
    BeHit_teacherSkill_ha | hero+1102=8 | foe+grab_attacker=5 | hurt=5 -> damage 5
    Start_teacherSkill_es | hero+1102=8 -> hero: 1102 8 s by hero ending; new 100034 at 0,0.05
    Repeat_teacherSkill_es | hero+1102=8,2 -> hero: 1102 8 s x2 by hero ending; new 100034 at 0,0.05
    Repeat_teacherSkill_bl_1 | hero+1102=8,2 -> hero: 1102 8 s x2 by hero ending; new 100022 at 0,0.05
    Repeat_level2_aside | hero+1102=8,1,35 -> hero: selka_aside_l2_wait 999 s by hero; hero: selka_aside_l2_wait_ok 999 s by hero
    Repeat_level5_aside | hero+1102=8,1,40 -> hero: selka_aside_l5_wait 999 s by hero
    Behit_80041_selka | foe+1102=8,2 | by foe | hit=5 -> damage 5
    Behit_80041_selka | foe+1102=8,2 | hero+selka_aside_l14_voice=9 | by foe | hit=99999 -> foe: 1102 8 s x2 by hero ending; damage 99999
    Behit_80041_selka | foe+1102=8,2 | by foe | hit=99999 -> foe: 2209 1.6 s x9 by foe; foe: 3018_stopAI_always 2 s by foe; foe: 80041_hp 2 s x2 by foe; foe: selka_aside_l14_delay 15 s by foe; damage 99999
    Behit_level7_aside | hero+1102=8,1,7 | hurt=5 -> hero: selka_aside_l7_baby 999 s by hero; damage 5
  )",
              Kind::Buff);
}

TEST(ActorFuncs, SteerOwnAndForeignBullets) {
  ScriptBench bench;
  // Missing parameters matter as much as given ones: DeleteBulletByActionName without a name
  // deletes nothing, and LightningShock with Num:0 makes no bullet. Offsets count from the caller,
  // so pos_x:1 gives 1.12 for a bullet at 0.12. A buff given by ScanBulletsAndChangeAction without
  // a duration lasts 999 s.
  bench.Check(R"(
    CreateBingci -> new 800003 at 0,2.55
    CreateBingci act:'fly',damage:2 | 2221=1 -> new 800003 at 0,2.55
    CreateBingciFaShe | 2240=1,2 -> new 800003 at 0,0.05; 800003: 1204 30 s x2 by hero
    CreateHuoJingLing dam:2,lifetime:5 -> new 800001 at 0,1.55; 800001: 24551_lifetime 5 s by hero
    CreateHuoJingLing dam:2,pos_x:3 | 2465=2,3 -> new 800001 at 0,1.55; 800001: 24651 99 s x3 2 layers by hero
    DudanDuye | 3325=0,0,3,4,1 -> new 800005 at 0,0.05; 800005: 33361 4 s by hero
    LightningShock -> new 800002 at 2,0.05
    LightningShock Num:0 -> nothing
    TestDianQiu n:2 -> new 800002 at 0,0.05; new 800002 at 0,0.05
    GroundFire -> new 800001 at 2.5,0.05
    DeleteBullet | by bullet -> no 5001
    DeleteBulletByActionName | by bullet -> nothing
    DeleteBulletByActionName bullet_action:'fly' | by bullet -> no 5001
    ScanBulletsAndChangeAction Action:'hit',Buff:'1126' | by bullet -> 5001: 1126 999 s
    ScanBulletsAndChangeAction Action:'hit',MaxNum:1 | by bullet -> nothing
    ScanBulletAndAddBuff Action:'fly',Buff:'1126',Dur:3,Str:2 | by bullet -> 5001: 1126 3 s x2 by hero
    ScanBulletsAndCreateBullet bullet_id:800000,pos_x:1 | by bullet -> new 800000 at 1.12,0.05
    countdownBombChangeTarget | by bullet | hit=5 -> 5001: 80671 0 s by foe; 5001: 80671_cd 1 s by foe; damage 5
    ScanBulletConvert2481 x1:-5,x2:5,y1:-5,y2:5,BulletId:800000 -> hero: 24811 0.1 s 0 layers by hero
  )");
}

// A buff of the hero, with a caster of its own.
class ForeignBuffs : public testing::Test {
 protected:
  // GoogleTest builds the fixture anew for each test, so buffs and actors of one test can't leak
  // into the next through the bench.
  ScriptBench bench;

  // The id is fixed and the duration of 99 is long enough that a buff near its end has been ended
  // by a script. A second call for the same carrier can renew the buff instead of making another,
  // which the test of renewed weakness relies on.
  Ptr<Buff> Add(const Ptr<PlayerObj>& to, const Ptr<PlayerObj>& by, Fp strength = 1) {
    return to->BuffMgr->AddBuff("1102", 99, strength, 1, by);
  }
  // Bypasses the table and runs the function on this very buff, with parameters written as
  // "name=value;name=value". Errors are collected by the bench and not thrown, so they are taken
  // here after the call. Otherwise a failing script could look like one that rightly did nothing.
  void Call(const Ptr<Buff>& buff, const char* function, const char* params = "", const Any& context = {}) {
    BuffScriptMgr::CallWithParams(buff, function, MakeRef<ParamSet>(params), context);
    EXPECT_EQ(bench.TakeErrors(), "") << function;
  }
};

TEST_F(ForeignBuffs, MonstersSplitIntoFreeCopies) {
  const size_t before = bench.battle->PlayerObjMgr->ActorList.size();
  Call(Add(bench.foe, bench.foe), "8060_SpawnMonster");
  // Stops the test if nothing was added, because the last entry would then be some older actor and
  // the checks below would speak of the wrong one.
  ASSERT_EQ(bench.battle->PlayerObjMgr->ActorList.size(), before + 1);
  const Ref<ActorBase> copy = bench.battle->PlayerObjMgr->ActorList.back();
  EXPECT_EQ(copy->BaseID(), bench.foe->BaseID());
  // Being its own root and having no caster is what makes the copy free: it doesn't count as
  // something the first monster summoned.
  EXPECT_EQ(copy->RootCaster(), copy);
  EXPECT_FALSE(copy->Caster());
}

TEST_F(ForeignBuffs, RageGrowsOnceTheLossIsWorthALayer) {
  const Ptr<PlayerObj> foe = bench.foe;
  const Ptr<Buff> buff = Add(foe, foe);
  // Takes a share of the full health, not of what is left, so equal shares are equal losses. It
  // then lets the buff look at the health once and returns the layers of 1126, or 0 while there is
  // no such buff.
  const auto lose = [&](Fp share) {
    foe->Attr->SetHP(foe->Attr->HP() - foe->Attr->MaxHp() * share);
    Call(buff, "Repeat_leiji_nuqi", "ratio=1;buffid=1126");
    const Ptr<Buff> rage = foe->BuffMgr->Find("1126");
    return rage ? rage->Stack() : 0;
  };
  EXPECT_EQ(lose(0), 0);  // notes the whole
  EXPECT_EQ(lose(0), 0);  // notes where it begins
  // Losses add up over calls: .006 is too little for a layer, twice .006 makes .012 and gives one.
  // The last call, without a loss, shows that the same loss isn't counted again.
  EXPECT_EQ(lose(.006_fp), 0);
  EXPECT_EQ(lose(.006_fp), 1);
  EXPECT_EQ(lose(0), 1);
}

TEST_F(ForeignBuffs, TotemsStrikeTheNextOneOnTheirRight) {
  bench.AddPassive(21781, {2});
  // Makes an ordinary bullet of the hero into a totem by its tag.
  const auto put = [&](Fp x, Fp y) {
    const Ptr<BulletObj> totem = Shoot(bench.hero, {5001, "fly", {x, y}});
    totem->TagMgr->AppendTag("totem");
    return totem;
  };
  // Made out of order on purpose of the check: last at 9, first at 0, middle at 5. A chain that
  // followed the order of the bullet list instead of their places would mark the wrong ones.
  const Ptr<BulletObj> last = put(9, 5), first = put(0, 5), middle = put(5, 5);
  put(1, 9);  // too high
  Call(Add(bench.hero, bench.hero), "ArrangeTotemLightChain");
  // A totem gets the chain buff if there is another to its right at its height. Here 0 finds 5 and
  // 5 finds 9, while 9 has none.
  EXPECT_TRUE(first->BuffMgr->Find("totem_light_chain"));
  ASSERT_TRUE(middle->BuffMgr->Find("totem_light_chain"));
  EXPECT_FALSE(last->BuffMgr->Find("totem_light_chain"));

  // Runs the totem's own buff and looks at the newest bullet. If no spark was made, the newest is
  // still something other than 800002, and the zero returned can't be mistaken for a strike. The
  // totem must carry the chain buff already.
  const auto strike = [&](const Ptr<BulletObj>& totem) {
    Call(totem->BuffMgr->Find("totem_light_chain"), "GenerateTotemLightChain");
    const Ptr<BulletObj> spark = bench.battle->BulletMgr->BulletList.back();
    return spark->BaseID() == 800002 ? spark->DamageScale : Fp::Zero;
  };
  EXPECT_EQ(strike(first), 2);
  bench.battle->BulletMgr->RemoveAllBullets(false);
}

TEST_F(ForeignBuffs, WebsTearAtTheThirdTry) {
  const Ptr<Buff> web = Add(bench.hero, bench.foe);
  // A torn web isn't removed at once: its remaining time is cut to almost nothing, so the test
  // reads the time and doesn't search for the buff.
  const auto isTorn = [&] { return web->TimeRemain() <= Fp::Point01; };
  const auto wait = [&] { Call(web, "Update_SpiderWebStrongControl"); };
  // Without a direction from the player these updates don't count as tries, however many there
  // are.
  for (int i = 0; i < 5; ++i) wait();
  EXPECT_FALSE(isTorn());
  // The direction stays set from here on, so the following three updates are the three tries: two
  // leave the web whole, the third ends it.
  bench.hero->Input->ForceSetMoveDir({1, 0});
  wait(), wait();
  EXPECT_FALSE(isTorn());
  wait();
  EXPECT_TRUE(isTorn());
}

TEST_F(ForeignBuffs, GuestsHoverAtTwoHeights) {
  const Ptr<PlayerObj> hero = bench.hero;
  const Ptr<Buff> buff = Add(hero, hero);
  Call(buff, "morve_hover_Start");
  const auto hover =
      Cast<ActorBattleModule_HoverAtHeight>(hero->BattleModuleManager->FindModuleByName("ActorBattleModule_HoverAtHeight"));
  // The lambda below reads the module without a check, so the test must stop here if there is
  // none.
  ASSERT_TRUE(hover);
  // Steers up or down for one update and returns the height, or 0 if the module is switched off.
  // Clearing the countdown stands for waiting: without it a step that comes right after another is
  // ignored, which the second call uses.
  const auto steer = [&](Fp up, bool waits = true) {
    if (waits) hero->ActionCountDown->Clear();
    hero->Input->ForceSetMoveDir({0, up});
    Call(buff, "morve_hover_Update");
    return hover->Enable ? hover->HoverHeight : Fp::Zero;
  };
  EXPECT_EQ(steer(1), 3);
  EXPECT_EQ(steer(-1, false), 3) << "Too soon.";
  EXPECT_EQ(steer(-1), .5_fp);
  // One more step down from the low height of .5 switches hovering off and takes morve_hover_imp
  // away.
  EXPECT_EQ(steer(-1), 0);
  EXPECT_FALSE(hero->BuffMgr->Find("morve_hover_imp"));
  // From the ground the way up begins at .5 again and doesn't lead straight to 3.
  EXPECT_EQ(steer(1), .5_fp);
}

TEST_F(ForeignBuffs, BubblesCarryVictimsOnAsTheyFly) {
  const Ptr<PlayerObj> foe = bench.foe;
  const Fp2 from = foe->PositionFp();
  // Facing and velocity are set against each other, -1 and +5, so that the drift to the right can
  // come from the velocity alone. Both must be set before the buff's function is called.
  foe->SetDirFp(-1);
  foe->ActorPosition->ForceSetCurrentPhysicsVelocity({5, 0});
  Call(Add(foe, bench.hero), "OnPoisonBubbleAdded");
  bench.Frame(10);
  EXPECT_GT(foe->PositionFp().x, from.x) << "Although it faces the other way.";
  // The bubble lifts its victim as well as carrying it along.
  EXPECT_GT(foe->PositionFp().y, from.y);
}

TEST_F(ForeignBuffs, BossesStandFirmAgainAfterARenewedWeakness) {
  const Ptr<PlayerObj> foe = bench.foe;
  // This is the firmness that the weakness takes away at its start and has to give back at its
  // end.
  foe->BuffMgr->AddBuff("3010_nohitfly", 99, 1, 1, foe);
  const Ptr<Buff> weakness = Add(foe, bench.hero);
  Call(weakness, "WeakBossStart");
  EXPECT_FALSE(foe->BuffMgr->Find("3010_nohitfly"));
  // Renews the running weakness and checks that it is still the same buff. No second start is
  // called, so what the first start noted about 3010_nohitfly must outlast the renewal, or the end
  // would have nothing to give back.
  ASSERT_EQ(Add(foe, bench.hero), weakness);
  Call(weakness, "WeakBossEnd");
  EXPECT_TRUE(foe->BuffMgr->Find("3010_nohitfly"));
}

TEST_F(ForeignBuffs, ChainsGrowToTheFarthest) {
  bench.AddPassive(34571, {1, 5, 9, 9});
  bench.AddPassive(34601, {0, 1});
  const Ptr<PlayerObj> foe = bench.foe;
  const auto put = [&](Fp x) { return bench.battle->CreateNpc(900001, "Monster", x, Fp::Point05); };
  // The farthest is made second of three, so a function that simply took the first or the last
  // found would fail.
  const Ptr<PlayerObj> near = put(3), far = put(6), middle = put(4);
  const Ptr<Buff> link = Add(foe, bench.hero);
  // The range belongs to the link's own parameters, not to those of a call, and is set before the
  // start. With 9 the monsters at 3, 4 and 6 are candidates together, and distance has to decide.
  link->ParamSet->Set("Range", Fp(9));
  Call(link, "Start_34571");
  const Ref<ActorHitResult> hit = bench.MakeHit(bench.hero, foe, 10);
  // The hit is given hit data of its own before it goes to the function as context.
  hit->HitData = MakeRef<ActionHitData>();
  Call(link, "BeHit_34571", "", hit);
  EXPECT_TRUE(far->BuffMgr->Find("34571"));
  EXPECT_FALSE(near->BuffMgr->Find("34571"));
  EXPECT_FALSE(middle->BuffMgr->Find("34571"));
}

}  // namespace
}  // namespace zarn

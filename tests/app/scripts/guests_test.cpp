/*
 * Calls script functions by name on a bench with a hero and a foe, and compares the text of what
 * they did with the text after the arrow. Left of the arrow stand the call with its parameters
 * and, between bars, the state it finds, such as a hit, passives with their values or buffs on
 * either fighter. On the right, "false" is the function's answer and "nothing" means that there
 * was neither that answer nor an effect. The last two tests drive the actors by hand, because they
 * look at state that one call leaves for the next.
 */
#include "app/scripts/runtime/held.h"
#include "script_bench.h"

namespace zarn {
namespace {

// The reduction is the share taken off, not the share left: 0.25 of 40 leaves 30. A dodge is
// reported as missed even where half the damage still arrives. With 3006 on the foe or
// morve_dead_buff on the hero, the defence rows let all 40 through.
TEST(Guests, MorveAnswersHits) {
  ScriptBench bench;
  bench.Check(R"(
    morve.BehitDefenseOrCounterOrDodge isDodge:true,dmgReduce:0.5 | hurt=40 | as blow -> damage 20; missed
    morve.BehitDefenseOrCounterOrDodge isDodge:true,resIgnoreDash:false | hurt=40 | as blow | foe+3006=3 -> damage 0; missed
    morve.BehitDefenseOrCounterOrDodge isDefense:true,dmgReduce:0.5 | hurt=40 | as blow -> damage 20
    morve.BehitDefenseOrCounterOrDodge isDefense:true | hurt=40 | foe+3006=3 | as blow -> damage 40
    morve.BehitDefenseOrCounterOrDodge isDefense:true | hurt=40 | hero+morve_dead_buff=3 | as blow -> damage 40
    drillboss_morve3.BehitBlock damageReduction:0.25 | hurt=40 -> damage 30; blocked
    drillboss_morve3.BehitBlock action:'run' | hurt=40 -> false; hero: does run; damage 0; blocked
    drillboss_morve3.BehitBlock action:'run',hitTime:2 | hurt=40 -> hero: skill_times 99 s; damage 0; blocked
    destroy_002_morve.FrontBehit damageReduction:0.5 | hurt=40 -> damage 20; blocked
    selka.SelkaGP | hurt=40 -> hero: 2206 2 s x9 by hero; hero: selka_excution_self 99999 s by hero; hero: selka_mpadd 0.5 s by hero; damage 0; blocked
  )");
}

TEST(Guests, MorveShootsAndPutsStatuses) {
  ScriptBench bench;
  bench.Check(R"(
    morve.Hold_to_SkillA -> false; hero: morve_change_mp_ot 9999 s x0.03 by hero; new 10380101 at -0.5,1.85
    morve.CreateBullet_morve bullet_id:3526,pos_x:1 | 1042=4,6 -> new 3526 at 1,0.05
    morve.CreateBullet_morve bullet_id:3526,trigger:10421 -> nothing
    morve.RaycastCreateBullet bulletId:3526,dirx:1,dist:5,y:1 -> new 3526 at 1.8,1.05
    morve.CreateFireRoad -> new 10380101 at 0,0; 10380101: 3003_zudang 2 s by hero
    morve.AddBuffBlood_morve dur:2,str:3 | hit=40 -> foe: 32201 2 s x3 by hero; damage 40
    morve.CreateMaiChong_morve dur:2 | hit=40 | foe+10001=4 -> foe: 21521 2 s by hero; foe: no 10001; new 800002 at 2,1.05; damage 40
    morvebullet.RegisterAtkFollow | by bullet -> 5001: tags CircleFollow
    morvebullet.LostTargetAction | by bullet -> false
  )");
}

// The mark selka_excution_ok decides both ways: without it the check only puts selka_excution_self
// on the hero, with it the check answers false and a bullet appears at the foe. SelkaSlashHit is
// what puts the mark there, for 3 s.
TEST(Guests, SelkaExecutesWhoIsMarked) {
  ScriptBench bench;
  bench.Check(R"(
    selka.SelkaCheckExcution -> hero: selka_excution_self 99999 s by hero
    selka.SelkaCheckExcution | foe+selka_excution_ok=5 -> false; hero: nogravity 0.1 s by hero; hero: noplatformcollision 0.1 s by hero; hero: selka_excution_self 99999 s by hero; new 10370101 at 2,1.05
    selkabullet.SelkaSlashHit | by bullet | hit=40 | 6525=1 | 6529=1 -> foe: selka_excution_ok 3 s by hero; foe: selka_slash_created 10 s by hero; damage 40
    selkabullet.ExcutionHit | by bullet | hit=40 | 6524=1 | 6528=1 | foe+selka_excution_ok=5 -> new 10370101 at 2,1.05; damage 40
    selkabullet.CreateRoleAndAction_selka | by bullet | hit=40 -> new 103501 at 0.12,0; 103501: shadow_player_1037 1.1 s by hero; no 5001; damage 40
  )");
}

// Counts may be fractions and are rounded up here: multipleAtOnce:2.5 gives three missiles, 1
// apart in height. The three rocks come out 2 apart, and only the middle one has a ChangeAction of
// 0 s.
TEST(Guests, DrillBossesSendMissilesAndRocks) {
  ScriptBench bench;
  bench.Check(R"(
    drillboss_morve1.GenerateMissile -> new 3552 at 6,9.55
    drillboss_morve1.GenerateMissile horizontal:true,multipleAtOnce:2.5 -> new 3552 at 8,1.55; new 3552 at 8,2.55; new 3552 at 8,3.55
    drillboss_morve1.GenerateMissile angleDelta:90,centerAroundWho:1 -> new 3552 at -9,1.05
    drillboss_morve_body.GenerateMissile horizontal:true -> new 3552 at 12,1.5
    drillboss_morve2.GenerateRock count:3 -> new 3554 at -1,0; 3554: ChangeAction 0.25 s by hero; new 3554 at 1,0; 3554: ChangeAction 0 s by hero; new 3554 at 3,0; 3554: ChangeAction 0.25 s by hero
    drillboss_morve3.Morve3SummonMissile nonRandom:true,totalCount:1 -> new 3554 at 12,1
    drillboss_morve_body.IsPhaseUnlocked phase:1 -> false
    drillboss_morve_body.IsPhaseUnlocked phase:0,inPhaseRange:true -> nothing
    drillboss_morve_body.RenewHpLockBuff tempLockDur:3 -> hero: 1109_boss 3 s
  )");
}

TEST(Guests, ArrowsCountWhereTheyStick) {
  ScriptBench bench;
  const Ptr<PlayerObj> other = bench.battle->CreateNpc(900001, "Monster", 4, Fp::Point05);
  const Ptr<BulletObj> arrow =
      bench.battle->BulletMgr->CreateBulletByParams(bench.hero, 5001, {1, 1}, {1, 0}, 1, "fly", {}, {});
  const Ref<ActorJs_base> script = ActorJs_Factory::GetPool("morvebullet", "")->Create();
  script->Actor = arrow;
  script->OnCreate();
  // Two digits, the foe's count first, so "10" means one arrow in the foe and none in the other.
  const auto counts = [&] {
    const auto count = [](const Ptr<PlayerObj>& victim) {
      return std::to_string(ParamsOf(victim).GetI("morve_arrow_count"));
    };
    return count(bench.foe) + count(other);
  };
  const auto hit = [&](const Ptr<PlayerObj>& victim) {
    // The event itself is given no hit, so the victim has to be set as the last one hit before the
    // call.
    arrow->TargetMgr->SetLastHit(victim);
    script->EventCall("HitSetTargetAndSnap", "", {});
  };
  hit(bench.foe);
  // A second hit on the same victim must not count again: the expected text is still "10", not
  // "20".
  hit(bench.foe);
  EXPECT_EQ(counts(), "10");
  hit(other);
  EXPECT_EQ(counts(), "01") << "it has left the first one";
  script->EventCall("StopSnap", "", {});
  EXPECT_EQ(counts(), "00");
}

TEST(Guests, AreReadyAgainWhenTheirTeamBeginsAnew) {
  ScriptBench bench;
  // The name is put back at the end of the test. EXPECT goes on after a failure, so that line is
  // still reached; an ASSERT in between would return early and leave the changed name behind.
  const std::string usual = std::exchange(bench.hero->ActorSettings->ScriptName, "selka");
  bench.hero->FullReset();
  EXPECT_TRUE(bench.hero->BuffMgr->BuffExist("selka_excution_self"));
  EXPECT_EQ(bench.hero->Attr->GetMP(3), bench.hero->Attr->GetMPMax(3));
  bench.hero->ActorSettings->ScriptName = usual;
}

}  // namespace
}  // namespace zarn

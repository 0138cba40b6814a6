/*
 * Checks hero scripts, first with tables of calls and expected effects, then with tests that keep
 * scripts and bullets alive over several calls. In the tables a buff is given as duration, value
 * and layers, and the effects are written in the order in which they are expected. The later tests
 * use HeroBench to make a script for a certain actor and to send bullets that pass for those of
 * another script. Their bodies run inside Do, which sets up the given passives first. Steps in
 * them build on each other, so moving one changes what the following ones find.
 */
#include "app/battle/actor/actor_attack_box_manager.h"
#include "app/scripts/actors/heroes/hz.h"
#include "app/scripts/actors/heroes/kk.h"
#include "app/scripts/actors/heroes/rc.h"
#include "app/scripts/runtime/held.h"
#include "math/online_battle.h"
#include "math/support/online_rooms.h"
#include "script_bench.h"

namespace zarn {
namespace {

// The unknown function of blbullet yields "nothing", while the same name yields "false" for
// kkbullet further down, so the answer to an unknown name depends on the script.
TEST(HeroScripts, Bl) {
  ScriptBench bench;
  bench.Check(R"(
    bl.ScanTargetAndChangeSkill x:9,y:9 -> false
    bl.Bl_dashUp_behit | hurt=5 -> damage 5
    bl.SummonNpc_bl id:900001,new_pos_x:1,faction:1,tag1:'a' -> new 900001 at 1,0.05; 900001: 2209 1 s x9
    bl.ChangeActIfTargetDead act:'jump' -> false; hero: does jump
    blbullet.NobodyKnowsThis | by bullet -> nothing
    bladebullet.CreateBullet_flySword type:1,bullet_id:800009,off_ry:0.5 | 3225=2 | 3260=1 | 3228=0.5 -> new 800009 at 0,0.55; new 800009 at 0,0.55
    bladebullet.CreateBullet_Portal_Feidao | by bullet | 3275=1 -> false; no 5001
  )");
}

// n:2.5 gives three bullets, as a count that goes up while it is below n would. The created role
// takes over the value of the hero's 1311, here 2, but gets its own duration of 999 s.
TEST(HeroScripts, Hb) {
  ScriptBench bench;
  bench.Check(R"(
    hb.XuliBullet dup:2 -> new 10290101 at 0.16,0.05; new 10290101 at 0.16,0.05
    hb.CreateFeibiao id:10290101,action:'xuli',n:2.5 -> false; new 10290101 at 0.16,0.05; new 10290101 at 0.16,0.05; new 10290101 at 0.16,0.05
    hb.CheckTriggerCD_hb triggerid:59127 | 5912=1 -> nothing
    hb.CheckTriggerCD_hb triggerid:59127 -> false; hero: does dash
    hb.CreateRoleAndAction tag:'a',dur:3 | hero+1311=5,2 -> new 103501 at 0,0.05; 103501: 1311 999 s x2 by hero; 103501: 2206 0 s by hero; 103501: hb_fenshenzisha 3 s by hero
  )");
}

TEST(HeroScripts, Hz) {
  ScriptBench bench;
  bench.Check(R"(
    hz.Create_spchain -> new 10140101 at 0.5,1.05; new 10140101 at 0.7,1.05
    hz.aD3_CreateChain | foe+hz_ad3hit=5 -> new 10140101 at 2,1.05
    hz.HitAddMP action:'jump',offsetY:1 | hit=1 -> hero: does jump; damage 1
    hzbullet.CheckNearCasterDestroy | by bullet -> false; no 5001
  )");
}

// Layers are cut down to whole numbers: stack:2.5 puts 2 layers on the foe, unlike the bullet
// counts elsewhere, where 2.5 gives three.
TEST(HeroScripts, Kk) {
  ScriptBench bench;
  bench.Check(R"(
    kk.attackAirEndBullet offset_x:1 | 5826=1,3 | 5829=0,0,2 | 5830=1 -> new 10250101 at 1,0.05; 10250101: 12041_end 7 s by hero
    kk.CreateBeam Move:2 | 5813=0.5,1 | 5812=1 -> new 10250101 at 0,0.25; 10250101: 12501_end 8 s by hero
    kk.HitBuff_58011_58221 | hit=5 | 5801=1 | 5822=1 -> foe: 2102_kk 9 s x0.09 by hero; damage 5
    kk.AddBuffIfTrigger2 buff:'2100',trigger1:58011,trigger2:58227,stack:2.5 | hit=5 | 5801=1 | 5822=1 -> foe: 2100 1 s 2 layers by hero; damage 5
    kkbullet.CreateSkillAirsTop1202 | by bullet -> new 10250101 at 0.5,-2.5
    kkbullet.a3upCollide | by bullet -> new 10250101 at 0.12,0.05
    kkbullet.ChangeActionCheckTrigger action:'fly',cd:2 | by bullet -> false
    kkbullet.NobodyKnowsThis | by bullet -> false
  )");
}

// The foe stands at 2, so the box from 1 to 3 holds it and nothing happens, while the box from -3
// to -1 is empty and the hero jumps. In the last BehitCounter row 3006 on the foe stops the
// counter altogether: no jump, no block, and all 40 damage.
TEST(HeroScripts, EsHaJn) {
  ScriptBench bench;
  bench.Check(R"(
    es.MatchYAction action:'jump',offsetY:1 | hit=1 -> hero: does jump; damage 1
    ha.NoTargetAction action:'jump',x1:1,x2:3,y1:-1,y2:1 -> nothing
    ha.NoTargetAction action:'jump',x1:-3,x2:-1,y1:-1,y2:1 -> hero: does jump
    ha.BehitCounter action:'jump',damageReduction:0.5,cd:3 | hurt=40 -> false; hero: does jump; damage 20; blocked
    ha.BehitCounter action:'jump' | hurt=40 | foe+3006=5 -> damage 40
    jn.ScanIceTargetAndCreateBullet_jn x:5,y:5,bullet_id:800003,buff:'2107_3',clear_times:1 | foe+2107_3=5 | 5421=0,0.5,1,2 -> foe: 3008_ice_jn 0.6 s by hero; foe: no 2107_3; new 800003 at 2,0.05
  )");
}

// The five positions of randomBulletInCameraBounds_Pump are random draws written out as they come.
// Drawing once more, once less or in another order inside the function changes this row.
TEST(HeroScripts, Rc) {
  ScriptBench bench;
  bench.Check(R"(
    rc.Summon_gi -> new 357201 at -0.75,1.8; 357201: invincible_gi 9999 s by hero
    rc.AddBuffIfCasterHaveBuff maxstack:2 | hero+skill_times=5,1,3 | 6407=1 -> hero: 3006 2 s by hero; hero: rc_64361 2 s x0.4 by hero
    rc.ScanBulletAndChangeActOrCreateNew bulletId:10040101,new_x:1 -> new 10040101 at 1,0.05
    rcbullet.rodScanCreateBullet | by bullet -> new 10040101 at 2,0
    rcbullet.PushMonsterAndBullet x1:-5,x2:5,y1:-5,y2:5,push:2 | by bullet -> hero: wind_hit_tag 9 s x0.5 by hero; foe: wind_hit_tag 9 s x0.5 by hero
    rcbullet.randomBulletInCameraBounds_Pump | by bullet -> new 10040102 at 1.3562,3.8715; new 10040102 at -2.7342,0.7321; new 10040102 at 1.5493,-0.0831; new 10040102 at 2.0649,2.433; new 10040102 at 1.9382,1.1338
    rcbullet.BatStartCommon | by bullet -> 5001: 3003 999 s by 5001; 5001: 3006 999 s by 5001; 5001: rc_bat_repeathit 999 s by 5001
    rc_frog.FrogBullet | 6430=1 | skill=2 -> new 10040101 at 0,0.05
  )");
}

// Bullets of this script start 0.12 ahead of the place asked for: pos_x:1 gives 1.12, and
// attackD1Bullet with off_x:1 gives 2 for the foe plus 1 plus 0.12, so 3.12. Without a box
// attackD1Bullet finds no target and does notarget_action instead of shooting.
TEST(HeroScripts, Rm) {
  ScriptBench bench;
  bench.Check(R"(
    rm.CreateBullet_rm bullet_id:5001,bullet_action:'fly',pos_x:1,limit:1 -> new 5001 at 1.12,0.05
    rm.CreateBullet_rm bullet_id:5001,bullet_action:'fly',trigger_double:12471 -> nothing
    rm.CreateBulletIfTriggerChange bullet_id:5001,bullet_action:'fly',trigger:12471,bullet_action_new:'fly' | 1247=2,3 -> new 5001 at 0.12,0.05
    rm.attackD1Bullet bullet_id:5001,bullet_action:'fly',x1:0,x2:5,y1:-2,y2:2,off_x:1 -> new 5001 at 3.12,0.05
    rm.attackD1Bullet bullet_id:5001,bullet_action:'fly',notarget_action:'jump' -> hero: does jump
    rm.ScanTargetAndCreateBullet bullet_id:5001,bullet_action:'fly',x1:0,x2:5,y1:-2,y2:2 -> new 5001 at 0.1073,0.1037
    rm.RandomPosCreateBullet bullet_id:5001,bullet_action:'fly',off_rx:2 -> new 5001 at -1.8797,0.05
    rm.ScanTargetWithBuffAndCreateBullets bullet_id:5001,bullet_action:'fly' | foe+rm_skill_DashHit=5,1,7 | 5726=1 -> new 5001 at 2.12,1.05
    teacher_rmbullet.AddBuff_teacher_rm | skill=3,0.5 -> hero: 1204 3 s by hero; hero: teacherSkill_time 3 s by hero
  )");
}

// HitAddMotion counts on from what is there, so 8 layers become 9. SaveBuff1204 moves the value
// and the 3 layers to the _save buff, but not the remaining time, which becomes 1.5 s, and takes
// the old buff away.
TEST(HeroScripts, Tk) {
  ScriptBench bench;
  bench.Check(R"(
    tk.HitAddMotion | 6306=1 | hero+tk_attackair_times=5,1,8 | 6312=1 | 6313=1 -> hero: 1202_replace 2 s x0.3 by hero; hero: 2301 2 s x7 by hero; hero: nogravity 0.25 s by hero; hero: tk_attackair_dam 2 s x0.2 by hero; hero: tk_attackair_times 5 s 9 layers by hero
    tk.SaveBuff1204 | hero+1204tk_10stack=5,2,3 -> hero: 1204tk_10stack_save 1.5 s x2 3 layers; hero: no 1204tk_10stack
    tk.SummonTkBaby id:900001,tag1:'a' | hero+1311=5,2 -> new 900001 at 0,0.03; 900001: 2209 1 s x9; 900001: tk_fenshendam 9999 s x2 by hero
    tk.TkBabyHitEvent test:7 | hit=5 | 6332=1 -> new 10050101 at 3.5,0.55; damage 5
    tk_baby.ScanRollaAndAddBuff buffstack:3 -> new 10050101 at -0.1,1.05; 10050101: 1204tkbullet 99 s 3 layers by hero
    teacher_tkbullet.CreateBulletAndAddBuff_Tk_Teacher | skill=3 -> hero: tk_rebound_bullet 1.6 s 3 layers by hero; new 100005 at 0,0.05; 100005: 1204tkbullet2 99 s 3 layers by hero
  )");
}

// The rays stop before their full length: level, the bullet appears at 1.92, just short of the foe
// at 2; downwards from 0.55, it appears at 0.05 and not 9 lower.
TEST(HeroScripts, RgNoAndLentSkills) {
  ScriptBench bench;
  bench.Check(R"(
    rgbullet.AddBuffIfHPLow | 5331=0,0,1 | 5332=0,1 -> hero: 1304_stack 0.5 s by hero
    ma.CreateBullet id:5001,OldBullet:'none',NewBullet:'fly' | 1083=1 -> false; new 5001 at 0.12,0.05
    mabullet.Rebounce down:true | by bullet -> 5001: at 0.12,0.25
    mabullet.MaSkillHit | by bullet | hit=5 | 6100=0,1,2 -> hero: 10811 0.5 s by hero; new 1006 at 2,1.05; damage 5
    mabullet.IfBuffAddBuff | by bullet | hero+ma_AddDamTimes=5,1,3 -> 5001: ma_AddDam 99 s x2 by hero
    no.RaycastCreateBullet bulletId:5001,bulletAction:'fly',y:0.5,dirx:1,dist:9 -> new 5001 at 1.92,0.55
    no.RaycastCreateBullet bulletId:5001,bulletAction:'fly',y:0.5,diry:-1,dist:9 -> new 5001 at 0,0.05
    teacher_nobullet.ScanArcherTargetAndCreateBullet x:9,y:9 | by bullet | skill=2 -> new 100003 at 2,1.05
    teacher_jnbullet.ScanTargetAndCreateBullet_Jn x:3,y:3,bullet_id:800003 -> new 800003 at 2,0.1
    teacher_jnbullet.ScanTargetAndCreateBullet_MustCreate_Jn bullet_id:800003,noPlayerPos_x:2 | skill=2 -> new 800003 at 2,0.05
    teacher_kkbullet.transmit_kk_teacher | skill=3 -> hero: 3003_NoPlaform 3.2 s by hero; hero: 3006_ResIgnoreDash 3.2 s by hero; hero: addlooptime 3.2 s by hero; hero: dodge 3.2 s by hero; hero: kk_transmit 3 s by hero
    teacher_hzbullet.Create_spchain_teacher -> new 100014 at 0,1.05
  )");
}

// Gives tests direct hold of scripts and bullets, for state that the effect texts of the tables do
// not show.
class HeroBench : public ScriptBench {
 public:
  // Takes a script through the steps it needs before it can be called: Actor first, then OnCreate,
  // then OnBorn. T has to be the class that the pool makes for this name, since callers use the
  // result without a check.
  template <class T> Ref<T> ScriptFor(const Ptr<ActorBase>& actor, const std::string& name) {
    const Ref<ActorJs_base> script = ActorJs_Factory::GetPool(name, "")->Create();
    script->Actor = actor;
    script->OnCreate();
    script->OnBorn();
    return Ref<T>(Cast<T>(script));
  }
  // Makes an ordinary 5001 of the hero and then changes its action group and tag, so that scripts
  // which search by these take it for one of theirs. An empty tag is appended like any other.
  Ptr<BulletObj> Send(Fp2 place, const std::string& group, const std::string& tag) {
    const auto bullet = battle->BulletMgr->CreateBulletByParams(hero, 5001, place, {1, 0}, 1, "fly", {}, {});
    bullet->ActorSettings->ActionGroupName = group;
    bullet->TagMgr->AppendTag(tag);
    bullet->Time = 1;
    return bullet;
  }
};

// Follows one laser script while bullets come and go. Clusters change only when LinkBullets or
// LaserExplode runs, so each step adds or removes bullets first and then links.
TEST(HeroScripts, LasersLinkBullets) {
  HeroBench bench;
  bench.Do("5826=1", [&](const Any&) {
    const auto laser = bench.ScriptFor<ActorJs_kkbulletlaser>(bench.Send({}, "kkbulletlaser", ""), "kkbulletlaser");
    const auto add = [&](Fp2 place) {
      const auto bullet = bench.Send(place, "kkbullet", "kkbullet_yd");
      laser->LinkBullets();
      return bullet;
    };
    // One digit for each cluster, so "3" is a single cluster of three bullets and an empty text
    // means that there is none.
    const auto sizes = [&] {
      std::string text;
      for (const auto& cluster : laser->BulletClusters) text += std::to_string(cluster.Bullets.Count());
      return text;
    };
    add({0, 3});
    add({3, 3});
    EXPECT_EQ(sizes(), "");
    const auto flat = add({6, 3});
    EXPECT_EQ(sizes(), "") << "on one line: the oldest no longer counts";
    // This point is off the line, so (3,3), (6,3) and (3,6) make a triangle. The bullet at (0,3)
    // is already out of the count and does not make it a cluster of four.
    add({3, 6});
    EXPECT_EQ(sizes(), "3");
    // The lasers form a closed ring, one for each side: three bullets have 3 and four have 4,
    // without diagonals.
    EXPECT_EQ(laser->BulletClusters.front().Lasers.Count(), 3);
    // This passive has to be there before the next bullet is linked; it lets a fourth one join.
    bench.AddPassive(58301, {1});
    add({0, 6});
    EXPECT_EQ(sizes(), "4") << "the fourth joins them";
    EXPECT_EQ(laser->BulletClusters.front().Lasers.Count(), 4);
    // Ending the bullet does not yet break the cluster by itself in this test; the LinkBullets
    // call after it is what looks again.
    flat->DeactivateOnDeadEnd();
    laser->LinkBullets();
    EXPECT_EQ(sizes(), "") << "without one of them it breaks";
    // Four new corners of a square, sent first and linked in one go, give a cluster of four at
    // once without growing from three.
    for (const Fp2 place : {Fp2{0, 3}, {3, 3}, {3, 6}, {0, 6}}) bench.Send(place, "kkbullet", "kkbullet_yd");
    laser->LinkBullets();
    EXPECT_EQ(sizes(), "4");
    laser->LaserExplode();
    EXPECT_EQ(sizes(), "");
  });
}

// The hero jumps to clones that were left at other places. A clone appears where the hero stands,
// so clone() moves him there, creates it and puts him back to 0, which makes each landing place
// tell which clone was used.
TEST(HeroScripts, ClonesChangePlacesWithTheirHero) {
  HeroBench bench;
  bench.Do("", [&](const Any&) {
    const auto script = bench.ScriptFor<ActorJs_base>(bench.hero, "hb");
    const auto clone = [&](Fp x, const std::string& params) {
      bench.hero->SetPositionFp({x, Fp::Point05});
      script->EventCall("CreateRoleAndAction", params, {});
      bench.hero->SetPositionFp({0, Fp::Point05});
    };
    // Calls the function with a hit between foe and hero and returns where the hero is afterwards.
    // The frame has to pass first, or a second try in the same frame would not be carried out.
    const auto placeAfter = [&](const std::string& function, const std::string& params) {
      bench.Frame();  // an action is tried once in each
      script->EventCall(function, params, bench.MakeHit(bench.foe, bench.hero, 5));
      return static_cast<float>(bench.hero->PositionFp().x);
    };
    EXPECT_EQ(placeAfter("ScanFenshenAndSetPos", ""), 0) << "without clones";
    clone(3, "tag:'fenshen0'");
    EXPECT_EQ(placeAfter("ScanFenshenAndSetPos", ""), 3) << "to the only one, which stays";
    clone(-4, "tag:'b'");
    EXPECT_EQ(placeAfter("ScanFenshenAndSetPos", ""), -4) << "not to the first of two: it is marked";
    // He is still at -4 from the jump before. Only from 0 does the next result show that he was
    // not moved.
    bench.hero->SetPositionFp({0, Fp::Point05});
    EXPECT_EQ(placeAfter("ScanFenshenAndSetPosBySwitch", "tag:'b'"), 0) << "this one is gone";
    EXPECT_EQ(placeAfter("ScanFenshenAndSetPosBySwitch", "tag:'fenshen0'"), 3);
  });
}

// Goes through the life of a chain in order: it stops, becomes the hero's target, carries him on
// the rope and is given up. Each call relies on what the one before left in the hero's target and
// ExtParams.
TEST(HeroScripts, ChainsPullOrCarry) {
  HeroBench bench;
  bench.Do("", [&](const Any&) {
    const auto script = bench.ScriptFor<ActorJs_hz>(bench.hero, "hz");
    const auto call = [&](const std::string& function) { return script->EventCall(function, "", {}); };
    EXPECT_TRUE(call("SPM_chainMoveStartOnTimeEnd")) << "nothing to fly to";
    const auto chain = bench.Send({1, 1}, "hzbullet", "hz_spchain");
    call("SPM_chainBulletStop");
    EXPECT_EQ(bench.hero->TargetMgr->GetDefaultTarget(), chain);
    EXPECT_EQ(bench.hero->ExtParams->GetI("SPM_matchdir"), 1) << "it is near";
    EXPECT_FALSE(call("SPM_chainMoveStartMatchDir"));
    call("SPM_hangStart");
    EXPECT_TRUE(script->Rope().Enable);
    call("SPM_hangEnd");
    EXPECT_FALSE(script->Rope().Enable);
    // The end of hanging also uses up the chain, which is why the second half sends a new one.
    EXPECT_EQ(chain->ActiveState, ActorActivity::WaitDestroy);

    const auto hook = bench.Send({1, 1}, "hzbullet", "hz_spchain");
    // The drag is called without a hit, so the hook's own target is what leads it to the foe.
    hook->TargetMgr->SetTarget(bench.foe);
    call("DragMonsterToCaster");
    EXPECT_EQ(bench.foe->TargetMgr->GetDefaultTarget(), bench.hero);
    EXPECT_TRUE(bench.foe->BuffMgr->BuffExist("nogravity_change"));
  });
}

// Both victims start at x 2 and face left, and both have to end up at a smaller x. A speed meant
// for one side but applied along the facing would send them the other way.
TEST(HeroScripts, WhoFacesLeftIsMovedTheRightWay) {
  HeroBench bench;
  bench.Do("", [&](const Any&) {
    const auto bat = bench.Send({2, 3}, "rcbullet", "rc_bats");
    const auto pull = bench.Send({1, 1}, "mabullet", "");
    ParamsOf(bat).Set("MarkPos_y", Fp(3));
    bat->SetDirFp(-1);
    // The bullet was created flying. Its speed is cleared so that the movement measured afterwards
    // comes from the script.
    bat->ActorPosition->ForceSetCurrentPhysicsVelocity({});
    bench.foe->SetDirFp(-1);
    bench.foe->SetPositionFp({2, Fp::Point05});
    bench.ScriptFor<ActorJs_base>(bat, "rcbullet")->EventCall("BackToMarkPos", "", {});
    bench.ScriptFor<ActorJs_base>(pull, "mabullet")->EventCall("PushBack_h2", "", {});
    // The calls set things in motion rather than placing anybody, so some frames have to pass
    // before the positions are compared.
    bench.Frame(6);
    EXPECT_LT(bat->PositionFp().x, 2) << "back to its place";
    EXPECT_LT(bench.foe->PositionFp().x, 2) << "to the hero";
  });
}

// Whoever has come back to the team has been through less than the others.
TEST(HeroScripts, CompanionsAreTheSameForAllWhenATeamBeginsAnew) {
  // Starts a team battle anew after the given number of resets and frames, and returns the
  // companion's id and place together with the state of the random generator. That state is
  // included so that one draw too many shows even if the companion stands in the right spot. The
  // seed is set before the resets, since these may already draw from it.
  const auto beginAnew = [](int steps) {
    ScriptBench bench;
    const OnlineBattle online;
    PvpDefine::ls_info->randomSeed = 1;
    bench.hero->ActorSettings->ScriptName = "rc";
    for (int i = 0; i < steps; ++i) bench.hero->FullReset(), bench.Frame();
    BattleUtils::TeamBattleFullResetBattle();
    const Ptr<PlayerObj> companion = ActorJs_rc::Find_gi(bench.hero);
    bench.Frame(20);
    const std::string state =
        companion ? Format("{0} at {1}, {2}", companion->UniqueId, companion->PositionFp(), online.m_random.state) : "none";
    // ls_info is shared by the runs, so it is cleared before the next one sets its own seed.
    PvpDefine::ls_info->Clear();
    return state;
  };
  const std::string state = beginAnew(1);
  // Without this, two runs that both have no companion would compare equal and pass.
  EXPECT_NE(state, "none");
  EXPECT_EQ(state, beginAnew(3));
}

}  // namespace
}  // namespace zarn

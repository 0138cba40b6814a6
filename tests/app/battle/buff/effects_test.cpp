/*
 * Checks single kinds of effects by putting them on an actor and reading what the buff manager
 * makes of them: summed attributes, replaced names, held or copied movement, follow-up buffs and
 * timed damage. The script tests register a function under the name that their effects call and
 * watch a shared counter to see in which frame a call comes. Several cases run the same effect
 * twice, since effects are pooled and must not carry anything over from the buff before. The ring
 * buffer is tested on its own, without any actor.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/buff/ring_buffer.h"
#include "app/battle/player/player_replace_mgr.h"
#include "buff_bench.h"

namespace zarn {
namespace {

TEST_F(BuffTest, BuffsWithBannedTagsLeaveAndStayAway) {
  ConfigureEffects("burn", "", ", Tags: fire");
  ConfigureEffects("freeze", "", ", Tags: ice");
  ConfigureEffects("fireproof", Effect("BuffResist", "0", "tags=fire,unknown"));
  Fighter fighter;
  Add(fighter, "burn");
  Add(fighter, "freeze");
  // The ban reaches back as well: burn is already on the actor and has to leave, while freeze,
  // with another tag, stays. The unknown tag in the list does not hinder fire.
  Add(fighter, "fireproof");
  EXPECT_FALSE(fighter.BuffMgr->BuffExist("burn"));
  EXPECT_TRUE(fighter.BuffMgr->BuffExist("freeze"));
  EXPECT_FALSE(Add(fighter, "burn"));
  fighter.BuffMgr->Remove("fireproof");
  EXPECT_TRUE(Add(fighter, "burn"));
}

TEST_F(BuffTest, ResistancesWeakenBuffs) {
  ConfigureEffects("burn", "", ", Tags: 'fire,ice'");
  ConfigureEffects("calm", Effect("BuffResistStr", "0.5", "tags=fire") + Effect("BuffResistStr", "0.5", "tags=ice") +
                               Effect("BuffResistTime", "0.75", "tags=fire"));
  Fighter fighter;
  Add(fighter, "calm");
  const Ptr<Buff> burn = Add(fighter, "burn", 8, 4);
  // Burn carries both tags, so both strength resistances apply one after the other: 4 * 0.5 * 0.5
  // = 1. A time resistance of 0.75 leaves a quarter: 8 * 0.25 = 2.
  EXPECT_EQ(burn->Strength(), 1);
  EXPECT_EQ(burn->Duration(), 2);
}

TEST_F(BuffTest, SkillGroups) {
  ConfigureEffects("skills", Effect("AddSkillGroupDamR", "2", "groups=1,3,15,-2") +
                                 Effect("AddSkillGroupSkillSpeed", "0.25", "groups=1,x") +
                                 Effect("AddSkillGroupSkillSpeed", "0.25", "groups=1"));
  Fighter fighter;
  Add(fighter, "skills");
  const auto& groups = fighter.BuffMgr->BuffAttr.SkAttr;
  EXPECT_EQ(groups[0].DamR, 0);
  EXPECT_EQ(groups[1].DamR, 2);
  EXPECT_EQ(groups[3].DamR, 2);
  // Speeds start at 1 and add up. Group 0 gets 0.25 once, through "x"; group 1 gets it from both
  // effects, 1 + 0.25 + 0.25 = 1.5.
  EXPECT_EQ(groups[0].Speed, Fp::Convert("1.25")) << "what is no number is group 0";
  EXPECT_EQ(groups[1].Speed, Fp::Convert("1.5"));
}

TEST_F(BuffTest, DamageAndMovementAreScaled) {
  ConfigureEffects("mixed", Effect("BehitDamageClamp", "300") + Effect("BehitDamageClamp", "200") +
                                Effect("ActorTagHitDamageRatio", "0.5", "ActorTag=boss,big") +
                                Effect("ActorTagHitDamageRatio", "0.5") + Effect("HitDistAdaptModifyRate", "0.5") +
                                Effect("ActiveMoveDeltaRatio", "-0.5", "x=1") + Effect("WindResist", "0.5", "x=0.5") +
                                Effect("HideBody") + Effect("HideBody", "0", "HideBodyType=HideRenderer"));
  Fighter fighter;
  Add(fighter, "mixed");
  const PlayerBuffAttr& sum = fighter.BuffMgr->BuffAttr;
  // Of two clamps the lower one holds, 200 rather than 300.
  EXPECT_EQ(sum.BehitDamageClampMax, 200);
  // The effect without an ActorTag makes an entry in the list too.
  EXPECT_EQ(sum.ActorTagHitDamageRatioList.size(), 2u);
  EXPECT_EQ(sum.HitDistAdaptRatioMul, Fp2(Fp::Point5, Fp::Point5));
  // With x=1 given, x stays at 1 and the -0.5 shows in y alone, as 1 - 0.5. WindResist below is
  // the other way round: x=0.5 changes x to 0.25 and leaves y at 1.
  EXPECT_EQ(sum.ActiveDeltaMoveRatio, Fp2(1, Fp::Point5));
  EXPECT_EQ(sum.WindResistR, Fp2(Fp::Convert("0.25"), 1));
  EXPECT_EQ(sum.HideBody, ActorHideBodyType::HideRenderer);
}

TEST_F(BuffTest, MovesAreNeverBackwards) {
  ConfigureEffects("slow", Effect("ActiveMoveDeltaRatio", "-1.5") + Effect("ActiveMoveDeltaRatio", "0.5"));
  Fighter fighter;
  Add(fighter, "slow");
  // The ratio is held at zero after each effect, not just at the end: 1 - 1.5 becomes 0, then 0.5
  // is added. Holding only the total would give 0, so the order of effects matters.
  EXPECT_EQ(fighter.BuffMgr->BuffAttr.ActiveDeltaMoveRatio, Fp2(Fp::Point5, Fp::Point5));
}

TEST_F(BuffTest, NamesAreReplacedWhileABuffLasts) {
  ConfigureEffects("swap", Effect("ReplaceAction", "0", "Attack=Bite") + Effect("ReplaceBulletId", "0", "100=200") +
                               Effect("ReplaceBulletAction", "0", "bow/shot=bow/volley/late odd=bow/shot"));
  Fighter fighter;
  fighter.ReplaceMgr = MakeOwn<PlayerReplaceMgr>();
  Add(fighter, "swap");
  std::string action = "Attack";
  EXPECT_TRUE(fighter.ReplaceMgr->ActionReplace.TryReplace(action));
  EXPECT_EQ(action, "Bite");
  int32_t bullet = 100;
  EXPECT_TRUE(fighter.ReplaceMgr->BulletIdReplace.TryReplace(bullet));
  EXPECT_EQ(bullet, 200);
  // Two pairs were configured but one is kept: "odd" is no name with a slash in it, as "bow/shot"
  // is.
  ASSERT_EQ(fighter.ReplaceMgr->BulletActionReplace.Count(), 1u);
  EXPECT_EQ(fighter.ReplaceMgr->BulletActionReplace[0].second.ActionName, "volley");

  fighter.BuffMgr->Remove("swap");
  action = "Attack";
  EXPECT_FALSE(fighter.ReplaceMgr->ActionReplace.TryReplace(action));
  EXPECT_TRUE(fighter.ReplaceMgr->BulletActionReplace.Count() == 0);
}

// Counts the calls that effects make.
class BuffScriptTest : public BuffTest {
 protected:
  BuffScriptTest() {
    // The counter is static, so that the captureless function can reach it, and has to be reset
    // for each test.
    calls = 0;
    BuffFuncsJs::AllFuncs()["Count"] = [](Ptr<ActorBase>, Ptr<Buff>, Ptr<ParamSet>, const Any&) { ++calls; };
  }
  // The table of functions outlives the fixture, so the name must not stay behind for later tests.
  ~BuffScriptTest() override { BuffFuncsJs::AllFuncs().erase("Count"); }

  void ConfigureCall(const std::string& type, const std::string& params = {}) {
    ConfigureEffects("call", Effect(type, "0", params, ", ScriptCall: Count"));
  }
  // The calls after each frame, as digits.
  static std::string CallsInFrames(ActorBase& actor, Fp frame, int count) {
    // The count runs on from frame to frame, and gives one digit a frame only while it is below
    // 10.
    std::string seen;
    for (int i = 0; i < count; ++i) {
      Run(actor, frame);
      seen += std::to_string(calls);
    }
    return seen;
  }

  static inline int calls = 0;
};

TEST_F(BuffScriptTest, Repeated) {
  ConfigureCall("ScriptCallRepeat", "Delay=1");
  Fighter fighter;
  Add(fighter, "call", 9);
  // The first call comes in the sixth frame and the next ones in the eighth and tenth. A call that
  // moves by a single frame changes the text.
  EXPECT_EQ(CallsInFrames(fighter, Fp::Convert("0.25"), 10), "0000011223");
}

TEST_F(BuffScriptTest, AtListedTimes) {
  ConfigureCall("ScriptCallDelayed", "Delay=0,0,1");
  Fighter fighter;
  Add(fighter, "call", 9);
  // At most one call is made in a frame: the two zero delays are served in frames one and two, and
  // the delay of 1 in frame four, when 4 * 0.25 seconds have passed.
  EXPECT_EQ(CallsInFrames(fighter, Fp::Convert("0.25"), 5), "12233");
  fighter.BuffMgr->Remove("call");
  calls = 0;
  Add(fighter, "call", 9);
  EXPECT_EQ(CallsInFrames(fighter, Fp::Convert("0.25"), 5), "12233") << "the same effect serves the next buff";
}

TEST_F(BuffScriptTest, AtTheEndUnlessItIsEarly) {
  ConfigureCall("ScriptCallEnd", "NoCallWhenEarlyEnd=1");
  Fighter fighter;
  Add(fighter, "call");
  Run(fighter, 3);
  fighter.BuffMgr->Remove("call");
  EXPECT_EQ(calls, 0);
  Add(fighter, "call");
  // Two frames of 3 seconds go past the duration of 5, so this buff runs out by itself and the
  // call is made. The first one was removed after 3 seconds.
  Run(fighter, 3, 2);
  EXPECT_EQ(calls, 1);
}

TEST_F(BuffScriptTest, WhenHitPointsRise) {
  ConfigureCall("ScriptCallHpChange", "Up=1");
  Fighter fighter;
  Add(fighter, "call");
  fighter.BuffMgr->NotifyHpChange(-5);
  EXPECT_EQ(calls, 0);
  fighter.BuffMgr->NotifyHpChange(5);
  EXPECT_EQ(calls, 1);
}

TEST_F(BuffScriptTest, AtOnceMayEndABuffBeforeItBurns) {
  BuffFuncsJs::AllFuncs()["Leave"] = [](Ptr<ActorBase>, Ptr<Buff> buff, Ptr<ParamSet>, const Any&) {
    buff->Owner->Remove(buff->Idx());
  };
  Fighter fighter;
  for (const char* burn : {"HPOT", "HPAttOT"}) {
    ConfigureEffects(std::string("burn") + burn, Effect(burn, "-10"));
    // The script stands before the burn in the list, so the buff is gone before its burn has been
    // started. That burn may come from the pool with the caster and times of the last user, and
    // ending it must not deal damage on their behalf.
    ConfigureEffects(std::string("brief") + burn,
                     Effect("ScriptCallStart", "0", "", ", ScriptCall: Leave") + Effect(burn, "-10"));
    Hero caster;
    caster.Attr->FinalAttr[EAttrType::AtkBase] = 1;
    BuffStartParam param;
    param.Idx = std::string("burn") + burn, param.Duration = param.StrengthInit = 1;
    param.Ssss.Caster = &caster;
    fighter.BuffMgr->AddBuff(param);
    Run(fighter, 1, 2);
    const Fp left = fighter.Attr->HP();
    EXPECT_LT(left, 1000);
    param.Idx = std::string("brief") + burn;
    fighter.BuffMgr->AddBuff(param);
    EXPECT_EQ(fighter.Attr->HP(), left) << "of whoever used the effect before";
    // The second kind of burn starts from full hit points again, as the check for less than 1000
    // would otherwise pass by itself.
    fighter.Attr->SetHPToMax();
  }
  // The fixture erases only "Count"; names added by a test have to be erased there.
  BuffFuncsJs::AllFuncs().erase("Leave");
}

TEST_F(BuffScriptTest, AtAnEndThatComesAgainEachFrame) {
  BuffFuncsJs::AllFuncs()["Return"] = [](Ptr<ActorBase> actor, Ptr<Buff> buff, Ptr<ParamSet>, const Any&) {
    // The buff puts itself back with the same dead caster, so it is due to end again at once. The
    // limit keeps the test finite should that happen within one frame instead of once in each.
    if (++calls < 9) Add(*actor, buff->Idx(), 5, 1, 1, buff->Caster());
  };
  ConfigureEffects("bond", Effect("ScriptCallEnd", "0", "", ", ScriptCall: Return"), ", StopCond: {EndOnCasterDie: true}");
  Fighter fighter;
  Hero caster;
  Add(fighter, "bond", 5, 1, 1, &caster);
  caster.Attr->SetHP({});
  EXPECT_EQ(CallsInFrames(fighter, Fp::Point1, 3), "123");
  BuffFuncsJs::AllFuncs().erase("Return");
}

TEST_F(BuffTest, ActorsAreHeldAtAPoint) {
  ConfigureEffects("pin", Effect("ConstrainXZ"));
  ConfigureEffects("leash", Effect("ConstrainXZ", "2"));
  Fighter pinned, leashed;
  Add(pinned, "pin");
  Add(leashed, "leash");
  for (Fighter* fighter : {&pinned, &leashed}) {
    // The move is added before the update because the effect cuts down what the frame has gathered
    // so far. Without a value nothing of (5, 3) is left; with 2, x is cut from 5 to 2 and y
    // passes.
    fighter->ActorPosition->AddMove({5, 3});
    Run(*fighter, Fp::Point1);
  }
  EXPECT_EQ(pinned.ActorPosition->UnAppliedAccumulatedMoveInCurFrame(), Fp2());
  const Fp2 move = leashed.ActorPosition->UnAppliedAccumulatedMoveInCurFrame();
  EXPECT_NEAR(static_cast<double>(move.x), 2, 1e-6);
  EXPECT_EQ(move.y, 3);
}

TEST_F(BuffTest, AShadowGoesItsCastersWayLater) {
  ConfigureEffects("shadow", Effect("DelayCopyCasterActionAndPos", "0", "DelaySec=1"));
  Fighter caster, shadow;
  caster.ActionMgr = MakeOwn<ActionMgr>(&caster);
  Add(shadow, "shadow", 9, 1, 1, &caster);
  const auto walk = [&](int from, int to) {
    for (int i = from; i < to; ++i) {
      // One step of 1/32 in each frame of 1/32 second makes the caster's x equal to the seconds
      // passed. After 31 frames the delay of 1 is not over and the shadow has not moved; after 96
      // the caster is at 3 and the shadow near 2.
      caster.SetPositionFp({Fp(i) / 32, 0});
      Run(shadow, Fp::One / 32);
    }
  };
  walk(1, 32);
  EXPECT_EQ(shadow.PositionFp().x, 0);
  walk(32, 97);
  EXPECT_NEAR(static_cast<double>(shadow.PositionFp().x), 2, 0.1);
}

TEST(RingBufferTest, KeepsTheLastOnes) {
  RingBuffer<int> last(3, true), strict(1);
  // Built with true, a full buffer drops its oldest entry: of 1 to 4 it keeps 2, 3 and 4. The
  // strict one throws instead.
  for (int i = 1; i <= 4; ++i) last.Put(i);
  EXPECT_EQ(last.GetFromHead(2), 4);
  EXPECT_EQ(last.PopHead(), 2);
  EXPECT_THROW(last.GetFromHead(2), InvalidOperationError);
  strict.Put(1);
  EXPECT_THROW(strict.Put(2), InvalidOperationError);
  strict.Clear();
  EXPECT_THROW(strict.PopHead(), InvalidOperationError);

  last.Add(5);
  EXPECT_TRUE(last.Remove(4));  // from the middle, across the end of the storage
  EXPECT_FALSE(last.Contains(4));
  std::vector<int> copy(3);
  // After the pop, the add and the removal 3 and 5 are left, and they are written from index 1 on,
  // so copy[0] keeps its 0.
  last.CopyTo(copy, 1);
  EXPECT_EQ(copy, (std::vector{0, 3, 5}));
}

TEST_F(BuffTest, OneBuffFollowsAnother) {
  ConfigureEffects("first", Effect("BuffAddAtEnd", "0", "Buff=second Dur=3 Prob=0.5 Stack=1") +
                                Effect("BuffAddAtEnd", "0", "Buff=never Dur=3 Prob=0"));
  ConfigureEffects("second", "");
  ConfigureEffects("never", "");
  Fighter fighter;
  Add(fighter, "first", 1, 4);
  // Three frames of a second end the first buff, which lasts 1, and leave the second, which lasts
  // 3, still there to be found. With random numbers off, Prob=0.5 comes true here and Prob=0 does
  // not.
  Run(fighter, 1, 3);
  const Ptr<Buff> second = fighter.BuffMgr->Find("second");
  ASSERT_TRUE(second);
  EXPECT_EQ(second->Strength(), 4);
  EXPECT_FALSE(fighter.BuffMgr->BuffExist("never"));
}

TEST_F(BuffTest, ElementsHurtAtIntervals) {
  ConfigureEffects("burn", Effect("ElementDamageOT", "100", "Element=1"));
  Hero caster;
  Fighter victim;
  Add(victim, "burn", 9, 1, 1, &caster);
  const Fp frame = Fp::Convert("0.4");
  Run(victim, frame);
  EXPECT_TRUE(victim.losses.empty());
  Run(victim, frame, 2);
  ASSERT_EQ(victim.losses.size(), 2u);
  // The numbers fit an interval of half a second and a value meant per second: nothing by 0.4
  // seconds, two losses by 1.2, each 100 * 0.5.
  EXPECT_EQ(victim.losses[0].HPDelta, -50);
  EXPECT_EQ(victim.losses[0].Element, EAttrElementType::Fire);
}

TEST_F(BuffTest, Control) {
  ConfigureEffects("stun", Effect("Stun") + Effect("LockInputMove") + Effect("StopAIBehit", "0", "HitBack=1 HitArmor=1") +
                               Effect("MPGainRAdd", "0.5"));
  Fighter fighter;
  Add(fighter, "stun");
  // A reference, not a copy, so that the last check sees the attributes as they are after the
  // removal.
  const PlayerBuffAttr& sum = fighter.BuffMgr->BuffAttr;
  EXPECT_TRUE(sum.Stun);
  EXPECT_TRUE(sum.LockInputMove);
  EXPECT_FALSE(sum.LockInputAttack);
  EXPECT_EQ(sum.StopAIBehitProc, BattleHitPassiveTypeFilter::HitBack | BattleHitPassiveTypeFilter::HitArmor);
  EXPECT_EQ(sum.MPGainRAdd, Fp::Point5);
  fighter.BuffMgr->Remove("stun");
  EXPECT_FALSE(sum.Stun);
}

}  // namespace
}  // namespace zarn

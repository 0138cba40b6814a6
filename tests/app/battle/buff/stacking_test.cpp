/*
 * Checks what becomes of a buff's time, stack, strength and layers when it is added again, changed
 * or left to run out. Each test configures its buffs as text, adds them to a fighter with a
 * duration, a strength and a stack, and lets time pass with Run. The results are read from the
 * buff itself and, where a logic is configured, from the sums in BuffAttr, which have to follow
 * the strength and the end of the buff.
 */
#include "buff_bench.h"

namespace zarn {
namespace {

struct Layer {
  Fp start, finish;
  bool operator==(const Layer&) const = default;
};

// Reads layer 0 alone, so it tells nothing about further layers of a buff that coexists with
// itself.
Layer LayerOf(const Buff& buff) { return {buff.m_Layers[0].StartTime, buff.m_Layers[0].FinishTime()}; }

TEST_F(BuffTest, AnotherAddMovesTheTimeByItsRule) {
  Configure(R"(
    {Idx: keep,    AddReplaceType: Replace, TimeReplaceType: KeepTime},
    {Idx: add,     AddReplaceType: Replace, TimeReplaceType: AddTime},
    {Idx: longer,  AddReplaceType: Replace, TimeReplaceType: KeepLonger},
    {Idx: restart, AddReplaceType: Replace, TimeReplaceType: RestartAsNewDur})");
  struct Case {
    const char* idx;
    Fp newDuration;
    Fp time;
    Layer layer;
    Fp startDuration;
  };
  // Each case adds the buff for 5, runs 1 and adds it again, so 4 are left. AddTime ends at 5 + 8
  // = 13. KeepLonger compares the new duration with the rest: 8 beats 4 and gives 0 to 8, while 2
  // loses and the rest becomes the duration, 0 to 4.
  const Case cases[] = {
      {"keep", 8, 1, {1, 5}, 5},   {"add", 8, 1, {1, 13}, 13},   {"longer", 8, 0, {0, 8}, 8},
      {"longer", 2, 0, {0, 4}, 4}, {"restart", 8, 0, {0, 8}, 8},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.idx);
    // A fighter for each case, because "longer" comes twice and would otherwise meet its own
    // earlier buff.
    Fighter fighter;
    const Ptr<Buff> buff = Add(fighter, c.idx, 5);
    Run(fighter, 1);
    EXPECT_EQ(Add(fighter, c.idx, c.newDuration), buff);
    EXPECT_EQ(buff->TimeEllapsed, c.time);
    EXPECT_EQ(LayerOf(*buff), c.layer);
    EXPECT_EQ(buff->StartParam.Duration, c.startDuration);
  }
}

TEST_F(BuffTest, AnotherAddChangesStackAndStrengthByItsRule) {
  Configure(R"(
    {Idx: stack,  MaxStack: 3},
    {Idx: reject, AddReplaceType: Reject, MaxStack: 3},
    {Idx: weaker, AddReplaceType: ReplaceLessStr, MaxStack: 3})");
  Fighter fighter;
  Add(fighter, "stack", 5, 1, 2);
  // 2 + 2 would be 4, but MaxStack cuts it to 3. The strength is replaced, not summed.
  EXPECT_EQ(Add(fighter, "stack", 5, 4, 2)->Stack(), 3);
  EXPECT_EQ(fighter.BuffMgr->Find("stack")->Strength(), 4);

  Add(fighter, "reject", 5, 1, 2);
  // A rejected add still returns the buff that is there, with its old strength.
  EXPECT_EQ(Add(fighter, "reject", 5, 4, 3)->Strength(), 1);

  Add(fighter, "weaker", 5, 2);
  // An equal strength isn't less, so this add changes nothing. The next one is stronger and brings
  // its own stack of 2 instead of adding to the old one, which would give 3.
  EXPECT_EQ(Add(fighter, "weaker", 5, 2, 3)->Stack(), 1);
  EXPECT_EQ(Add(fighter, "weaker", 5, 3, 2)->Stack(), 2);
  EXPECT_EQ(fighter.BuffMgr->Count(), 3);
}

TEST_F(BuffTest, LayersThatCoexistGiveOneStrength) {
  Configure(R"(
    {Idx: sum, AddReplaceType: CoExist, MaxStack: 3, LogicArray: [{Type: Armor, ValueConstFp: 1}]},
    {Idx: max, AddReplaceType: CoExist, MaxStack: 3, CoexistStrCalcType: MaxStrength},
    {Idx: min, AddReplaceType: CoExist, MaxStack: 3, CoexistStrCalcType: MinStrength},
    {Idx: two, AddReplaceType: CoExist, MaxStack: 2})");
  Fighter fighter;
  for (const char* idx : {"sum", "max", "min"}) {
    // Three layers with the strengths 1, 2 and 3. The middle one is shorter, so after 3 the sum
    // falls from 6 to 1 + 3 = 4, and the armor with it.
    Add(fighter, idx, 5, 1);
    Add(fighter, idx, 2, 2);
    Add(fighter, idx, 5, 3);
  }
  EXPECT_EQ(fighter.BuffMgr->Find("sum")->Strength(), 6);
  EXPECT_EQ(fighter.BuffMgr->Find("max")->Strength(), 3);
  EXPECT_EQ(fighter.BuffMgr->Find("min")->Strength(), 1);
  EXPECT_EQ(fighter.BuffMgr->BuffAttr.ArmorAdd, 6);
  Run(fighter, 3);  // one layer of each is over
  EXPECT_EQ(fighter.BuffMgr->Find("sum")->Strength(), 4);
  EXPECT_EQ(fighter.BuffMgr->BuffAttr.ArmorAdd, 4);

  // A full one takes only what is stronger than its weakest layer.
  for (const Fp strength : {3, 3, 3}) Add(fighter, "two", 5, strength);
  // The third 3 is no stronger than the weakest layer and is refused, leaving 3 + 3. The 4 then
  // takes the place of one 3, giving 7.
  EXPECT_EQ(fighter.BuffMgr->Find("two")->Strength(), 6);
  EXPECT_EQ(Add(fighter, "two", 5, 4)->Strength(), 7);
}

TEST_F(BuffTest, AStrengthOfItsOwnStartsANewLayer) {
  Configure("{Idx: aura}");
  Fighter fighter;
  const Ptr<Buff> buff = Add(fighter, "aura", 10);
  Run(fighter, 4);
  buff->ChangeStrength(3);
  // The new layer starts at the present time 4 and gets the whole duration again, 4 + 10 = 14. It
  // comes first, as the old layer is gone.
  EXPECT_EQ(LayerOf(*buff), (Layer{4, 14}));
  EXPECT_EQ(buff->Strength(), 3);
  EXPECT_EQ(buff->Duration(), 10);
}

TEST_F(BuffTest, ABuffThatIsAddedWithItsOwnParametersKeepsThem) {
  Configure("{Idx: aura}");
  Fighter fighter;
  const Ptr<Buff> buff = fighter.BuffMgr->AddBuff("aura", 5, 1, 1, {}, {}, 0, std::string("Slot=2"));
  // The add is given the parameters of the very buff it lands on. If they were cleared before they
  // are read, Slot would be lost.
  fighter.BuffMgr->AddBuff("aura", 5, 1, 1, {}, {}, 0, buff->ParamSet);
  EXPECT_EQ(buff->ParamSet->GetI("Slot"), 2);
}

TEST_F(BuffTest, ABuffEndsOnceItsTimeIsExceeded) {
  Configure("{Idx: short, LogicArray: [{Type: MovSCRatio, ValueConstFp: -0.5}]}");
  Fighter fighter;
  Add(fighter, "short", 2);
  EXPECT_EQ(fighter.BuffMgr->BuffAttr.MoveSpeedRatio, Fp::Point5);
  // Four steps of 0.5 reach the duration of 2 exactly, and the buff is still there. The next step
  // exceeds it, which ends the buff and brings the ratio back from 1 - 0.5 to 1.
  Run(fighter, Fp::Point5, 4);
  EXPECT_TRUE(fighter.BuffMgr->BuffExist("short"));
  Run(fighter, Fp::Point5);
  EXPECT_EQ(fighter.BuffMgr->Count(), 0);
  EXPECT_EQ(fighter.BuffMgr->BuffAttr.MoveSpeedRatio, 1);
}

}  // namespace
}  // namespace zarn

/*
 * Checks the kinds of effects as such: how their objects are pooled, which flags each kind
 * reports, how its value is computed and written as text, and how several effects fold into one
 * set of attributes. Most sums go through a helper that puts a single buff on a fresh actor and
 * hands back a copy of the attributes. Tag masks and the short text form of a buff are tested
 * directly, since they need no actor.
 */
#include "app/battle/enums/buff_logic_type.h"
#include "buff_bench.h"

namespace zarn {
namespace {

TEST_F(BuffTest, EffectsAreUsedAgain) {
  const Ptr<IBuffLogicPool> pool = BuffLogicFactory::GetPool(BuffLogicType::HPOT);
  EXPECT_EQ(pool->LogicFlags(), 192u);
  // A kind without a pool yields null from both calls, which callers have to expect.
  EXPECT_FALSE(BuffLogicFactory::GetPool(BuffLogicType::AutoDash));
  EXPECT_FALSE(BuffLogicFactory::CreateBuffLogic(BuffLogicType::AutoDash));

  Ref<BuffLogic> first = pool->CreateLogic(), second = pool->CreateLogic();
  const BuffLogic* addresses[] = {first.Get(), second.Get()};
  pool->ReleaseLogic(first);
  pool->ReleaseLogic(second);
  // A repeated release must change nothing. If the pool listed the effect twice, it would give the
  // same object to two buffs.
  pool->ReleaseLogic(second);
  // The pool passes over an effect that somebody still refers to, so these references must go
  // before it can be used again. The last check shows the other side: first is released but still
  // held, and a different object comes out.
  first = second = nullptr;
  first = pool->CreateLogic(), second = pool->CreateLogic();
  EXPECT_EQ(first.Get(), addresses[1]) << "the last one first";
  EXPECT_EQ(second.Get(), addresses[0]);
  pool->ReleaseLogic(first);
  EXPECT_NE(pool->CreateLogic().Get(), addresses[1]) << "somebody still works on it";
}

// The flags decide who calls a kind. All others only add to the summed attributes.
TEST_F(BuffTest, KindsAreCalledByTheirFlags) {
  // The keys are sums of flags: ScriptCallRepeat has 80, the 64 of ForceField and the 16 of
  // ScriptCallStart. A new kind with flags other than plain AttrCalc has to be entered here.
  const std::map<uint32_t, std::string> expected = {
      {0,
       "None HP HPRatio HPRatioCur AI BuffAddAtEnd ElementDamage PauseAI ChangeSan ChangeSanRatio "
       "ReplaceAction ReplaceEffect ReplaceBulletId ReplaceAudio ReplaceHitData ReplaceBulletAction "
       "DelayCopyCasterActionAndPos HitSimulateOnStart HitSimulateOnEnd SkeldaBindFollowTarget "
       "SkeldaForceUpdate SkeldaSubAnimation SkeldaCustomUpdate"},
      {3, "BuffResist BuffResistStr BuffResistTime BuffResistPassProb BuffAttackerResistPassProb"},
      {16, "ScriptCallStart ScriptCallEnd ScriptCallDelayed"},
      {20, "ScriptCallOnBehit"},
      {24, "ScriptCallOnHit"},
      {32, "ShieldChange ShieldChangeRatio"},
      {33, "ShieldMaxChangeRatioByHPMax ShieldMaxChange"},
      {64, "ConstrainXZ ForceField ForceFieldRoleSize BindToTransform GravityExtra Aurora FreeMove MPChangeOT"},
      {65, "LockInputAttackUntilPress"},
      {80, "ScriptCallRepeat"},
      {192, "HPSkillOT HPAttOT HPOT HPRatioOT ElementDamageOT ChangeSanOverTime"},
      {272, "ScriptCallOnKill"},
      {528, "ScriptCallHpChange"},
  };
  std::map<uint32_t, std::string> found;
  for (const Enumerator& kind : TypeOf<BuffLogicType>().enumerators) {
    const auto pool = BuffLogicFactory::GetPool(static_cast<BuffLogicType>(kind.value));
    if (!pool || pool->LogicFlags() == static_cast<uint32_t>(BuffLogicFlag::AttrCalc)) continue;
    // Names are appended in the order of the enumerators, so the lists above must keep that order,
    // with one blank between names.
    std::string& names = found[pool->LogicFlags()];
    names += (names.empty() ? "" : " ") + std::string(kind.name);
  }
  EXPECT_EQ(found, expected);
}

TEST_F(BuffTest, ValuesAsTexts) {
  const Ref<BuffLogic> logic = BuffLogicFactory::CreateBuffLogic(BuffLogicType::HP);
  // The sign in the format goes before values that are not negative, zero included, while -2 keeps
  // its own. 25.5 percent is shown as 25, but 3.7 as 4.
  EXPECT_EQ(logic->GetValueText("+%", Fp::Convert("0.255")), "+25%");
  EXPECT_EQ(logic->GetValueText("-", Fp::Convert("3.7")), "-4");
  EXPECT_EQ(logic->GetValueText("+", 0), "+0");
  EXPECT_EQ(logic->GetValueText("+", -2), "-2");
  EXPECT_EQ(logic->GetValueText("%", -Fp::Point5), "-50%");
}

TEST_F(BuffTest, TheValueGrowsWithStackAndStrength) {
  Configure("{Idx: armor, MaxStack: 9, LogicArray: [{Type: Armor, ValueConstFp: 1, ValueAddForStackFp: 0.5}]}");
  Fighter fighter;
  Add(fighter, "armor", 5, 2, 3);
  // The stack adds to the constant before the strength multiplies: (1 + 0.5 * 3) * 2 = 5. With a
  // stack of 0 the buff stays and gives 1 * 2 = 2.
  EXPECT_EQ(fighter.BuffMgr->BuffAttr.ArmorAdd, 5);
  fighter.BuffMgr->ChangeBuffStack("armor", 0);
  EXPECT_EQ(fighter.BuffMgr->BuffAttr.ArmorAdd, 2);
}

// The effects of one buff, and what they add up to.
PlayerBuffAttr SumOf(const std::string& effects, const std::function<void(const std::string&)>& configure) {
  // Configure is a protected member of the fixture, which a free function cannot call, so it is
  // handed in.
  configure("{Idx: sum, LogicArray: [" + effects + "]}");
  Fighter fighter;
  BuffStartParam param;
  param.Idx = "sum", param.Duration = 5, param.StrengthInit = 1, param.Stack = 1;
  fighter.BuffMgr->AddBuff(param);
  // Returned by value, as the fighter and its manager end with this function.
  return fighter.BuffMgr->BuffAttr;
}

TEST_F(BuffTest, EffectsOnAttributesAddUp) {
  const auto sum = [&](const std::string& effects) {
    // Each sum uses the same Idx, so the config of the one before has to go first.
    BuffConfigMgr::ClearCache();
    return SumOf(effects, [&](const std::string& config) { Configure(config); });
  };
  const auto params = [](const std::string& pairs) { return "ParamSet: {ParamList: [" + pairs + "]}"; };

  const PlayerBuffAttr speed =
      sum("{Type: PActSC, ValueConstFp: -0.5, " + params("{Key: action, Value: '1'}, {Key: motion, Value: '0'}") + "}");
  EXPECT_EQ(speed.PassiveActTimeRatioModify, -Fp::Point5);
  EXPECT_EQ(speed.PassiveMotionTimeRatioModify, 0);

  // No fraction is left: 2.5 gives 2, and 1 together with 3.5 gives 4.
  EXPECT_EQ(sum("{Type: Inv, ValueConstFp: 2.5}").Invincipal, 2);
  EXPECT_EQ(sum("{Type: Inv, ValueConstFp: 1}, {Type: Inv, ValueConstFp: 3.5}").Invincipal, 4);

  const auto bound = [&](const char* priority, const char* value) {
    return std::string("{Type: ArmorLowBound, ValueConstFp: ") + value + ", " +
           params(std::string("{Key: Priority, Value: '") + priority + "'}") + "}";
  };
  // The higher priority wins over the higher value, in either order of the effects. Among equals 3
  // prevails, which is both the later and the larger one.
  EXPECT_EQ(sum(bound("0", "5") + "," + bound("1", "2") + "," + bound("1", "3")).ArmorLowerBound, 3);
  EXPECT_EQ(sum(bound("1", "3") + "," + bound("0", "5")).ArmorLowerBound, 3);

  const PlayerBuffAttr resistances =
      sum("{Type: ResistanceChange, " + params("{Key: NoHitFly, Value: '1'}, {Key: NoBuff, Value: '0'}") + "}");
  EXPECT_EQ(resistances.AttrResistance[static_cast<size_t>(ActorAttrResistance::NoHitFly)], TriState::True);
  // A parameter of 0 is a statement too: it sets False.
  EXPECT_EQ(resistances.AttrResistance[static_cast<size_t>(ActorAttrResistance::NoBuff)], TriState::False);

  const std::string element = params("{Key: AttrBegin, Value: ElementDamReduceRatioBegin}, {Key: Element, Value: Chaos}");
  const PlayerBuffAttr chaos = sum("{Type: ElementAttrChange, ValueConstFp: 2, " + element + "}");
  // The attribute is found from two parameters, the beginning of a range and the element within
  // it.
  EXPECT_EQ(chaos.BasicAttr[EAttrType::ElementDamReduceRatioChaos], 2);
  EXPECT_EQ(sum("{Type: AttrChange, ValueConstFp: 2}").BasicAttr[EAttrType::None], 0);

  const PlayerBuffAttr fly =
      sum("{Type: HitFlySpeedR, ValueConstFp: 2, " + params("{Key: X, Value: '0.5'}, {Key: Y, Value: '1'}") + "}");
  // Each axis is the value times its own factor: 2 * 0.5 = 1 and 2 * 1 = 2.
  EXPECT_EQ(fly.HitFlySpeedRatioAdd, (Fp2{1, 2}));

  const PlayerBuffAttr clamp =
      sum("{Type: HPRClamp, ValueConstFp: 0.5, " + params("{Key: Min, Value: '0.25'}, {Key: Max, Value: '0.75'}") + "}");
  // The bounds are in hit points of a maximum of 1000. Max gives 1000 * 0.75 = 750; the lower
  // bound fits 1000 * 0.25 * 0.5 = 125.
  EXPECT_EQ(clamp.HPClamp, (Fp2{125, 750}));
}

TEST_F(BuffTest, ShieldsGrowByTheirRatio) {
  Configure("{Idx: shield, AddReplaceType: Replace, LogicArray: [{Type: ShieldChangeRatio, ValueConstFp: 0.5}]}");
  Fighter fighter;
  fighter.Attr->OriAttr[EAttrType::MaxShield] = 200;
  fighter.BuffMgr->RefreshBuffAttrForce();
  fighter.Attr->SetShield(0);
  // Written into the sum by hand, after the forced refresh, which would compute it anew. The
  // shield then grows by 200 * 0.5 * 1.5 = 150.
  fighter.BuffMgr->BuffAttr.ShieldAddRatio = Fp::One + Fp::Point5;
  Add(fighter, "shield");
  EXPECT_EQ(fighter.Attr->Shield(), 150);
}

TEST_F(BuffTest, Tags) {
  const Ptr<GameTagNameGroup> tags = BuffTagAsset::GetTagGroup();
  // Fire is bit 0 and poison bit 2, so 1 + 4 = 5; the empty and the unknown name add nothing.
  EXPECT_EQ(tags->TagMaskByTagName("fire,,poison,unknown"), 5u);
  EXPECT_EQ(tags->TagNamesByTagMask(5), (List<std::string>{"fire", "poison"}));
  EXPECT_EQ(Buff::ElementByTagMask(6), EAttrElementType::Poison);
  BuffTagAsset::SetTagGroup({"a", "b", "a"});
  // For a name listed twice the last place counts: index 2, mask 4. Appending a name that is there
  // already is refused.
  EXPECT_EQ(BuffTagAsset::GetTagGroup()->TagMaskByTagName("a"), 4u);
  EXPECT_FALSE(BuffTagAsset::GetTagGroup()->AppendTagName("b"));
}

TEST_F(BuffTest, BriefTexts) {
  BuffStartParam param;
  // Set beforehand to show which texts leave it alone: two fields are too few and change nothing,
  // three set Idx and Duration, and only a fourth replaces the stack.
  param.Stack = 7;
  param.ParseBriefString("1,2");
  EXPECT_EQ(param.Idx, "");
  param.ParseBriefString("1116,2.5,3");
  EXPECT_EQ(param.Idx, "1116");
  EXPECT_EQ(param.Duration, Fp::Convert("2.5"));
  EXPECT_EQ(param.Stack, 7);
  param.ParseBriefString("1116,2.5,3,4,5");
  EXPECT_EQ(param.Stack, 4);
}

}  // namespace
}  // namespace zarn

// Effects that bring about further buffs and hits, and those on sanity.
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_kinds.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/buff/repeat_clock.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/target_scan.h"

namespace zarn {
namespace {

// Gives another buff to all around, time and again.
class BuffLogic_Aurora : public BuffLogic {
 public:
  // Prepares all that stays the same between emissions: the buff to give and the filter of the
  // scan. Update then just places the box and emits.
  void Start() override {
    clock.Start(GetOverTimeUpdateInterval());
    // Starts from this buff's own start parameters, so whatever is not replaced below passes on to
    // the given buff.
    given = Owner->StartParam;
    // This buff's own parameters must not reach the buff it gives.
    given.ParamSet = {};
    given.Idx = Conf->Text("Buff");
    // Str is a factor on Value: 0.5 with a Value of 200 gives 100, and without Str the Value
    // itself is passed on. It is reckoned here once, so a later change of Value does not reach the
    // buffs given.
    given.StrengthInit = Conf->Number("Str", 1) * Value;
    given.Duration = Conf->Number("Dur", 1);
    given.Stack = Conf->Int("Stack", 1);
    // The scan object is reused when the logic is, so it has to be emptied before it is filled.
    scan->SetZero();
    scan->Scanner = Actor();
    scan->FactionFilter = Conf->Enum<ActorTargetFactionFilter>("TargetFilter");
    scan->ScanRange.Shape = Conf->Enum<BattleTargetScanShape>("Shape");
    scan->InvincipalBreak = Conf->Int("InvincipalBreak", std::numeric_limits<int32_t>::max());
    if (Conf->ParamSet) {
      // The erasing works on a copy because both names are still read from Conf after the merge.
      GamePlay::ParamSetForSerialize others = *Conf->ParamSet;  // without the names: it throws for misspelt ones
      std::erase_if(others.ParamList,
                    [](const auto& pair) { return pair.Key == "CollisionCheck" || pair.Key == "TargetAreaCheck"; });
      scan->OtherParams.MergeFromParamSet(others);
    }
    scan->OtherParams.CollisionCheck = Conf->Enum<CollisionFilter>("CollisionCheck");
    scan->OtherParams.TargetAreaCheck = Conf->Enum<ActorTargetAreaCheck>("TargetAreaCheck");
  }
  // Lets go of the actor and of the start parameters, so that a recycled logic holds nothing of
  // the buff it served.
  void OnRecycle() override {
    BuffLogic::OnRecycle();
    scan->SetZero();
    given = {};
  }
  void Update(Fp time) override {
    if (IsHeldBack() || !clock.IsDueAfter(time)) return;
    // Done ahead of the emission, after which no member is touched.
    clock.Restart();
    // The actor's present position is the centre, so the area follows it. Radius holds half sizes:
    // 3 and 2 cover a box of 6 by 4.
    const Fp2 center = Actor()->PositionFp(), radius = Conf->Pair("Radius");
    scan->ScanRange.SetCenterSize2(center.x, center.y, radius.x * 2, radius.y * 2);
    const BuffStartParam param = given;  // this buff may end by it
    BattleUtils::EmitAurora(scan, param);
  }

 private:
  Ref<TargetScanParam> scan = MakeRef<TargetScanParam>();
  BuffStartParam given;
  RepeatClock clock;
};

// When the buff ends, passes its start parameters on to another buff, with a chance of Prob.
class BuffLogic_EndAddBuff : public BuffLogic {
 public:
  void Finish() override {
    // With a Prob of 0.3 only draws below 0.3 go on. A number is drawn in any case, even when no
    // buff is named.
    if (BattleUtils::Random01() >= Conf->Number("Prob", 1)) return;
    BuffStartParam next = Owner->StartParam;
    next.Idx = Conf->Text("Buff");
    if (next.Idx.empty()) return;
    next.Duration = Conf->Number("Dur");
    next.StrengthInit = Conf->Number("Str");
    // A Str of zero means the strength of the buff that is ending.
    if (next.StrengthInit == Fp::Zero) next.StrengthInit = Owner->Strength();
    next.Stack = Conf->Int("Stack");
    // Goes through the manager's queue, because this buff is still in the middle of its own
    // Finish.
    Manager()->AddBuffQueued(next);
  }
};

// The caster hits the actor.
class HitSimulation : public BuffLogic {
 protected:
  // Without a caster, or with one that is no player, the hit still takes place and gets a null
  // attacker.
  void Hit() {
    const Ptr<ActorBase> caster = Owner->Caster();
    const Ptr<PlayerObj> attacker = caster ? caster->AsPlayer() : nullptr;
    const auto damageId = static_cast<uint32_t>(Conf->Int("SkillDamageID"));
    BattleUtils::ForceHit(attacker, Actor(), Conf->Text("VictimData"), damageId, Conf->Text("SkillDamageAction"),
                          Conf->Number("DamageScale", 1), {});
  }
};

class BuffLogic_HitSimulateOnStart : public HitSimulation {
 public:
  void Start() override { Hit(); }
};

class BuffLogic_HitSimulateOnEnd : public HitSimulation {
 public:
  void Finish() override { Hit(); }
};

// Each refresh or add applies the whole current Value once more.
class BuffLogic_ChangeSan : public BuffLogic {
 public:
  void Start() override { Actor()->Attr->ChangeSanBy(Value); }
  void OnRefreshOrAppending() override { Start(); }
};

// Value is a share of the maximum: 0.1 of 200 changes sanity by 20.
class BuffLogic_ChangeSanRatio : public BuffLogic {
 public:
  void Start() override { Actor()->Attr->ChangeSanBy(Value * Actor()->Attr->MaxSan()); }
  void OnRefreshOrAppending() override { Start(); }
};

// Value is an amount per second: -2 with an interval of 0.5 takes 1 at each tick. While it is held
// back the clock is not asked.
class BuffLogic_ChangeSanOverTime : public BuffLogic {
 public:
  void Start() override { clock.Start(GetOverTimeUpdateInterval()); }
  void Update(Fp time) override {
    if (!IsHeldBack() && clock.IsDueAfter(time)) Actor()->Attr->ChangeSanBy(Value * clock.interval);
  }

 private:
  RepeatClock clock;
};

}  // namespace

void AddFollowUpKinds(BuffKindTable& kinds) {
  using Type = BuffLogicType;

  // The parameters in lower case and OnlyCheckHitbox0 are not read by name in Start: they reach
  // the scan through MergeFromParamSet.
  kinds.Add<BuffLogic_Aurora, BuffLogicFlag::Update>(Type::Aurora)
      .Takes({"Buff", "Str", "Dur", "Stack", "Radius", "Shape", "TargetFilter", "InvincipalBreak", "CollisionCheck",
              "TargetAreaCheck", "buff", "nobuff", "bufftag", "nobufftag", "pltag", "nopltag", "invincipalmax",
              "OnlyCheckHitbox0"});
  kinds.Add<BuffLogic_EndAddBuff>(Type::BuffAddAtEnd).Takes({"Buff", "Prob", "Dur", "Str", "Stack"});
  kinds.Add<BuffLogic_HitSimulateOnStart>(Type::HitSimulateOnStart)
      .Takes({"SkillDamageID", "VictimData", "SkillDamageAction", "DamageScale"});
  kinds.Add<BuffLogic_HitSimulateOnEnd>(Type::HitSimulateOnEnd)
      .Takes({"SkillDamageID", "VictimData", "SkillDamageAction", "DamageScale"});
  kinds.Add<BuffLogic_ChangeSan>(Type::ChangeSan);
  kinds.Add<BuffLogic_ChangeSanRatio>(Type::ChangeSanRatio);
  kinds.Add<BuffLogic_ChangeSanOverTime, BuffLogicFlag::Update | BuffLogicFlag::DOT>(Type::ChangeSanOverTime);
}

}  // namespace zarn

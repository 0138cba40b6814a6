// Effects on how an actor moves, falls, stands and is seen.
#include "app/battle/action/items/hit_data.h"
#include "app/battle/action/items/motion_items.h"
#include "app/battle/action/items/state_items.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/buff/buff_kinds.h"
#include "app/battle/buff/force_field.h"
#include "app/battle/buff/player_buff_attr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/i_input.h"
#include "fixed/fp_math.h"

namespace zarn {
namespace {

// Fills its settings once in Init and hands the same object to the sums each time they are
// reckoned. Of several such buffs the one summed last holds.
class BuffLogic_BlockMove : public BuffLogic {
 public:
  void Init(Ptr<Buff> owner, Fp value, const Ref<BuffLogicConf>& conf) override {
    BuffLogic::Init(owner, value, conf);
    block->BlockDir = conf->Enum<ActionMoveBlockDir>("BlockDir");
    block->Faction = conf->Enum<ActorTargetFactionFilter>("Faction");
  }
  void CalcWithBuffAttributes(PlayerBuffAttr& sum) override { sum.BlockMove = block; }

 private:
  Ref<ActionBlockMove> block = MakeRef<ActionBlockMove>();
};

// The alpha lasts from Start to Finish, which sets full opacity and not what was there before. The
// PvpHide flag goes its own way, through the sums.
class BuffLogic_PvpHide : public BuffLogic {
 public:
  void Start() override { Actor()->SetLogicAlpha(static_cast<float>(Conf->Number("Alpha"))); }
  void Finish() override { Actor()->SetLogicAlpha(1); }
  void CalcWithBuffAttributes(PlayerBuffAttr& sum) override { sum.PvpHide = true; }
};

// The speed grows on the ground, too, and counts once the actor leaves it.
class BuffLogic_GravityExtra : public BuffLogic {
 public:
  void Init(Ptr<Buff> owner, Fp value, const Ref<BuffLogicConf>& conf) override {
    BuffLogic::Init(owner, value, conf);
    gravity = conf->Number("Gravity", -20);
    // A logic can be set up again for another buff, which must not inherit the speed of the last
    // fall.
    fallSpeed = {};
  }
  void Update(Fp time) override {
    ActorBase& actor = *Actor();
    // A fixed actor gains no speed either; what it had is kept for later.
    if (actor.Attr->GetResistance(ActorAttrResistance::FixPosition)) return;
    // The speed changes before it is used: at -20 and frames of 0.1 it is -2, then -4, and the
    // moves are -0.2 and -0.4.
    fallSpeed += gravity * time;
    if (actor.ActorPosition->IsOffGround) actor.ActorPosition->AddMove({Fp::Zero, fallSpeed * time});
  }

 private:
  Fp gravity, fallSpeed;
};

// Its caster steers the actor.
class BuffLogic_FreeMove : public BuffLogic {
 public:
  void Update(Fp time) override {
    // The one who steers is the root caster of the actor itself, which need not be the caster of
    // this buff.
    const Ptr<ActorBase> actor = Actor(), steering = actor ? actor->RootCaster() : nullptr;
    if (!steering || !steering->Input) return;
    const Fp2 dir = steering->Input->GetMoveDirSimple();
    if (dir == Fp2()) return;
    // The speed is that of the one who steers, not of the actor moved.
    const Fp speed = steering->Attr->FinalAttr.MoveSpeed;
    // With SpeedX 0.5, a speed of 6 and a frame of 0.02, full input to the right moves the actor
    // by 0.06. An axis whose parameter is zero stands still.
    actor->ActorPosition->AddMove(
        {dir.x * Conf->Number("SpeedX") * speed * time, dir.y * Conf->Number("SpeedY") * speed * time});
  }
};

// A push in each frame.
class BuffLogic_ForceField : public BuffLogic {
 public:
  void Init(Ptr<Buff> owner, Fp value, const Ref<BuffLogicConf>& conf) override {
    // Has to come first, since SetArea reads Conf or the actor, which this call provides.
    BuffLogic::Init(owner, value, conf);
    field = MakeRef<ActionForceField>();  // pushes that wait for their turn keep the old one
    SetArea(*field->Area);
    field->ForceType = conf->Enum("ForceType", ActorForceFieldForceType::addMove);
    field->Dir = conf->Enum("Dir", ActorForceFieldDirType::attract);
    field->FactionFilter = conf->Enum("Filter", ActorTargetFactionFilter::enemy);
    field->PushInvincipalLvl = conf->Int("PushInvinciple");
    field->Strength = conf->Number("Strength");
    field->StrengthY = conf->Number("StrengthY");
  }
  void Update(Fp) override {
    // A queued push is used up by one update, hence a new one each time. The actor with the buff
    // is passed as the field's caster, so its place, facing and faction count, not those of
    // whoever gave the buff.
    if (!IsHeldBack()) BattleBase::Cur->ForcefieldMgr->CreateForceField(field, Actor(), {});
  }

 protected:
  // The area is relative to the actor's feet; GetGlobalBox mirrors it by facing.
  virtual void SetArea(LogicBoxProto& area) const {
    area.Min = {Conf->Number("Minx"), Conf->Number("Miny")};
    area.Max = {Conf->Number("Maxx"), Conf->Number("Maxy")};
  }

 private:
  Ref<ActionForceField> field;
};

// Takes the actor's own size for the area: 2 by 4 gives -1 to 1 and 0 to 4. The size is read in
// Init, so later changes of it are not followed.
class BuffLogic_ForceFieldRoleSize : public BuffLogic_ForceField {
 protected:
  void SetArea(LogicBoxProto& area) const override {
    const Fp2 size = Actor()->SceneCollideSize;
    area.Min = {-size.x * Fp::Point5, Fp::Zero};
    area.Max = {size.x * Fp::Point5, size.y};
  }
};

// An axis whose parameter is 1 is left alone.
void ScaleActiveMoves(const BuffLogic& logic, PlayerBuffAttr& sum) {
  const auto change = [&](Fp& ratio, const char* axis) {
    // Compared with a tolerance, as a parameter read as a fraction may miss 1 by a hair.
    const bool isExempt = MathFp::abs(logic.Conf->Number(axis) - Fp::One) < Fp::Point0001;
    // The floor applies after each buff, so their order can matter: from 1, adding -1.5 and then
    // 0.5 ends at 0.5, the other way round at 0.
    ratio = MathFp::max(ratio + (isExempt ? Fp::Zero : logic.Value), Fp::Zero);
  };
  change(sum.ActiveDeltaMoveRatio.x, "x");
  change(sum.ActiveDeltaMoveRatio.y, "y");
}

// Only for axes that have a parameter.
void ResistWind(const BuffLogic& logic, PlayerBuffAttr& sum) {
  const auto change = [&](Fp& ratio, const char* axis) {
    // The test for presence is needed because the default of 1 would still let Value scale an axis
    // that was left out. Factors multiply: a Value of 0.5 with x at 0.5 leaves a quarter.
    if (logic.Conf->ParamSet && logic.Conf->ParamSet->Get(axis)) ratio *= logic.Value * logic.Conf->Number(axis, 1);
  };
  change(sum.WindResistR.x, "x");
  change(sum.WindResistR.y, "y");
}

}  // namespace

void AddMovementKinds(BuffKindTable& kinds) {
  using Type = BuffLogicType;
  using Logic = const BuffLogic&;
  using Attr = PlayerBuffAttr&;

  // Set and not merged, so the buff summed last decides how the body is hidden.
  kinds
      .AddSum(Type::HideBody,
              [](Logic logic, Attr sum) { sum.HideBody = logic.Conf->Enum("HideBodyType", ActorHideBodyType::HideObject); })
      .Takes({"HideBodyType"});
  kinds.AddSum(Type::NoGravity, [](Logic, Attr sum) { sum.NoGravity = true; });
  // The flag tells an override of zero from no override at all.
  kinds.AddSum(Type::GravityOverride, [](Logic logic, Attr sum) {
    sum.HasGravityOverride = true;
    sum.GravityROverride = logic.Value;
  });
  kinds.AddSum(Type::FakeGround, [](Logic, Attr sum) { sum.FakeGround = true; });
  kinds.AddSum(Type::ActiveMoveDeltaRatio, ScaleActiveMoves).Takes({"x", "y"});
  kinds.AddSum(Type::WindResist, ResistWind).Takes({"x", "y"});
  // The two kinds here that override CalcWithBuffAttributes carry AttrCalc, those that override
  // Update carry Update. A new class needs the flag that fits its overrides.
  kinds.Add<BuffLogic_BlockMove, BuffLogicFlag::AttrCalc>(Type::BlockMove).Takes({"BlockDir", "Faction"});
  kinds.Add<BuffLogic_PvpHide, BuffLogicFlag::AttrCalc>(Type::PvpHide).Takes({"Alpha"});
  kinds.Add<BuffLogic_GravityExtra, BuffLogicFlag::Update>(Type::GravityExtra).Takes({"Gravity"});
  kinds.Add<BuffLogic_FreeMove, BuffLogicFlag::Update>(Type::FreeMove).Takes({"SpeedX", "SpeedY"});
  kinds.Add<BuffLogic_ForceField, BuffLogicFlag::Update>(Type::ForceField)
      .Takes({"Minx", "Miny", "Maxx", "Maxy", "ForceType", "Dir", "Filter", "PushInvinciple", "Strength", "StrengthY"});
  // Takes no box parameters, since its SetArea uses the actor's size instead.
  kinds.Add<BuffLogic_ForceFieldRoleSize, BuffLogicFlag::Update>(Type::ForceFieldRoleSize)
      .Takes({"ForceType", "Dir", "Filter", "PushInvinciple", "Strength", "StrengthY"});
}

}  // namespace zarn

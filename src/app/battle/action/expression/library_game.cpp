/*
 * Lets expressions read the battle around the running actor: buffs, parameters, places, target,
 * caster, input and the item of logic that asks. Functions look the actor up afresh through a
 * static context, so a value belongs to whichever actor runs at that moment. Templates turn plain
 * measures of one actor into library functions, and the table at the end binds them to names. None
 * of its entries is marked as definitive, so constant folding leaves them alone and they run at
 * each evaluation.
 */
#include "app/battle/action/action_logic_runner.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/expression/expression.h"
#include "app/battle/action/trace_actor.h"
#include "app/battle/action/value_holders.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_dir.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/battle/player/trigger/player_trigger_node.h"
#include "app/input/input_cmd_enum_helper.h"
#include "engine/core/access.h"
#include "engine/core/number.h"
#include "fixed/fp_math.h"
#include "framework/debug/log_tool.h"
#include "math/support/pvp_define.h"

// What expressions know of the actor whose logic runs. Who is missing gives 0.
namespace zarn {
namespace {

using Arguments = ExpArguments;

Ptr<ActorBase> Actor() { return ActionLogicRunnerStaticContext::Current().Runner; }

// Null in three cases: no actor runs, it has no target manager, or the manager has no default
// target.
Ptr<ActorBase> Target() {
  const Ptr<ActorBase> actor = Actor();
  return actor && actor->TargetMgr ? actor->TargetMgr->GetDefaultTarget() : nullptr;
}

Ptr<ActorBase> Caster() {
  const Ptr<ActorBase> actor = Actor();
  return actor ? actor->m_Caster : nullptr;
}

std::string Text(const Arguments& arguments, size_t index) { return At(arguments, index).ToString(); }

// The default stands in only for an argument that was left out; one that is present is converted,
// whatever its type.
Fp NumberOr(const Arguments& arguments, size_t index, Fp otherwise) {
  return index < arguments.size() ? arguments[index].ToFp() : otherwise;
}

// ---- Buffs, triggers, parameters

Ptr<Buff> FindBuff(const Arguments& a) { return Actor()->BuffMgr->Find(Text(a, 0)); }
// Has to be asked before FindBuff, which follows both pointers without a test.
bool HasBuffs() { return Actor() && Actor()->BuffMgr; }

void BuffStr(const Arguments& a, ExpValue& result) {
  if (!HasBuffs()) return;
  const Ptr<Buff> buff = FindBuff(a);
  result = buff ? buff->Strength() : Fp::Zero;
}

void BuffStack(const Arguments& a, ExpValue& result) {
  if (!HasBuffs()) return;
  const Ptr<Buff> buff = FindBuff(a);
  result = buff ? buff->StackOrCoexistLayerCount() : 0;
}

void TriggerLv(const Arguments& a, ExpValue& result) {
  const Ptr<PlayerObj> player = Actor() ? Actor()->AsPlayer() : nullptr;
  if (!player || !player->TriggerMgr) return;
  // For an argument of 12 the bounds are 120 and 129, so the trigger is found at whichever level
  // it has.
  const int32_t first = At(a, 0).ToInt() * 10;  // the last digit is the level
  const Ref<PlayerTriggerNode> trigger = player->TriggerMgr->FindTriggerByIdxRange(first, first + 9, true, false);
  result = trigger ? trigger->Lvl() : Fp::Zero;
}

void Curve(const Arguments& a, ExpValue& result) {
  // Worked out before the actor is tested, since it serves twice: as the fallback of the curve
  // lookup and as the result when no actor runs.
  const Fp otherwise = NumberOr(a, 2, Fp::Zero);
  result = Actor() ? Actor()->ActionMgr->GetCurveValue(Text(a, 0), At(a, 1).ToFp(), otherwise) : otherwise;
}

void HasTag(const Arguments& a, ExpValue& result) { result = Actor() && Actor()->TagMgr->HasTag(Text(a, 0)) ? 1 : 0; }

void CountDown(const Arguments& a, ExpValue& result) {
  if (Actor() && Actor()->ActionCountDown) result = Actor()->ActionCountDown->GetCountDown(Text(a, 0));
}

void HPR(const Arguments&, ExpValue& result) {
  if (Actor() && Actor()->Attr) result = Actor()->Attr->HPR();
}

// A text may be a whole number, any number or just a text.
ExpValue ParseParameter(const std::string& text) {
  // Whole numbers are tried first so that they stay Int. The type matters later: Min and Max, for
  // example, give an Int only if all their arguments are Int.
  if (const std::optional<int32_t> whole = ParseInt(text)) return *whole;
  try {
    return Fp::Convert(text);
  } catch (const Error& error) {
    // The failure doesn't end the evaluation: it is logged and the text itself becomes the value.
    Moxa::Debug::LogTool::LogError({},
                                   "Trying parsing the value '" + text + "' to Fp, but failed. Error msg: " + error.what());
    return text;
  }
}

// What scripts have set comes first, then what the actor was made with.
void ReadParameter(const Ptr<ActorBase>& actor, const Arguments& a, ExpValue& result) {
  if (!actor) return;
  FSP_TRACK(2571, actor);
  const std::string key = Text(a, 0);
  // Presence decides, not the value: a key held here with 0 still hides an entry of 5 in
  // ExtParams.
  if (actor->FpValueHolder && actor->FpValueHolder->HasKey(key)) {
    result = actor->FpValueHolder->Get(key);
    return;
  }
  // A negative index means that the key is absent. The result is then left as it was, which is how
  // an unknown parameter comes to be 0.
  if (!actor->ExtParams || actor->ExtParams->FindIndexByKey(key) < 0) return;
  const Any value = actor->ExtParams->Get(key);
  // Numbers keep their kind. An entry of any other kind is read as text and goes through
  // ParseParameter, so a number stored as text still arrives as a number.
  if (value.GetKind() == Any::Kind::Int) result = value.ToInt();
  else if (value.IsLike(Any::Kind::Fp)) result = value.ToFp();
  else result = ParseParameter(actor->ExtParams->GetS(key));
}

void Param(const Arguments& a, ExpValue& result) { ReadParameter(Actor(), a, result); }
// A missing caster needs no test here, because ReadParameter returns at once on null. The same
// holds for the root caster below.
void CasterParam(const Arguments& a, ExpValue& result) { ReadParameter(Caster(), a, result); }
void RootCasterParam(const Arguments& a, ExpValue& result) {
  if (Actor()) ReadParameter(Actor()->RootCaster(), a, result);
}

// ---- Places

Fp2 PlaceOf(const Ptr<ActorBase>& actor) { return actor ? actor->PositionFp() : Fp2::zero; }
void GX(const Arguments&, ExpValue& result) { result = PlaceOf(Actor()).x; }
void GY(const Arguments&, ExpValue& result) { result = PlaceOf(Actor()).y; }
void Dir(const Arguments&, ExpValue& result) { result = Actor() ? Actor()->DirFp() : Fp::Zero; }

void GroundHeight(const Arguments&, ExpValue& result) {
  if (Actor()) result = BattleUtils::GroundHeight(Actor()->PositionFp());
}

void Angle(const Arguments&, ExpValue& result) {
  if (!Actor()) return;
  const Fp2 direction = Actor()->ActorDir->m_Dir;
  // Turns the direction vector into an angle, whereas Dir above hands out DirFp as it is.
  result = ActorUtil::DeltaPos2Angle(direction.x, direction.y);
}

// From the lower edge, 0, to the upper one, 1.
Fp Within(Fp min, Fp size, const Arguments& a) { return min + NumberOr(a, 0, Fp::Point5) * ((size + min) - min); }

void MoveBoundX(const Arguments& a, ExpValue& result) {
  if (!BattleBase::Cur) return;
  const RectFp& bounds = BattleBase::Cur->PlayerMoveBounds;
  // With a left edge of -10 and a width of 40, an argument of 0.25 gives -10 + 0.25 * 40 = 0. The
  // bare name passes no argument and gives the middle, 10. The share isn't clamped, so 1.5 lies
  // beyond the right edge, at 50.
  result = Within(bounds.m_XMin, bounds.m_Width, a);
}

void MoveBoundY(const Arguments& a, ExpValue& result) {
  if (!BattleBase::Cur) return;
  const RectFp& bounds = BattleBase::Cur->PlayerMoveBounds;
  result = Within(bounds.m_YMin, bounds.m_Height, a);
}

// All players of an online battle see the same.
RectFp CameraBounds() {
  // The online branch reads Cur without a test, so callers check it first, as CamBoundX and
  // CamBoundY do.
  return PvpDefine::IsOnlineMode() ? BattleBase::Cur->PlayerMoveBounds : PvpDefine::ToRectFp(BattleUtils::GetCameraBounds());
}

void CamBoundX(const Arguments& a, ExpValue& result) {
  if (!BattleBase::Cur) return;
  const RectFp bounds = CameraBounds();
  result = Within(bounds.m_XMin, bounds.m_Width, a);
}

void CamBoundY(const Arguments& a, ExpValue& result) {
  if (!BattleBase::Cur) return;
  const RectFp bounds = CameraBounds();
  result = Within(bounds.m_YMin, bounds.m_Height, a);
}

// ---- The target and the caster. Offsets are as the actor sees them.

using GetActor = Ptr<ActorBase> (*)();

// Follows the actor without a test. This holds because Target and Caster are null whenever the
// actor is, so Of and OfTargetOrDefault never get here without one.
Fp2 OffsetTo(const ActorBase& other) { return other.PositionFp() - Actor()->PositionFp(); }
Fp2 SeenOffsetTo(const ActorBase& other) { return Actor()->TransformDirToLocal(OffsetTo(other)); }
// Scaled to length 1 before it is turned. The safe form is there for two actors on the same spot,
// whose offset has no direction.
Fp2 SeenDirectionTo(const ActorBase& other) { return Actor()->TransformDirToLocal(MathFp::normalizesafe(OffsetTo(other))); }

Fp GlobalX(const ActorBase& other) { return other.PositionFp().x; }
Fp GlobalY(const ActorBase& other) { return other.PositionFp().y; }
Fp SeenX(const ActorBase& other) { return SeenOffsetTo(other).x; }
Fp SeenY(const ActorBase& other) { return SeenOffsetTo(other).y; }
// A share of a unit vector, not a distance. For an offset of (3, 4) in the actor's view, SeenX
// gives 3 and DirectionX 0.6. In the table TargetX uses SeenX, while CasterX uses DirectionX.
Fp DirectionX(const ActorBase& other) { return SeenDirectionTo(other).x; }
Fp DirectionY(const ActorBase& other) { return SeenDirectionTo(other).y; }
// Needs no turning into the actor's view, since a turn leaves the length as it is: (3, 4) gives 5
// either way.
Fp Distance(const ActorBase& other) { return MathFp::length(OffsetTo(other)); }
// Measured in the actor's own view, so it changes when the actor turns, even if neither of the two
// moves.
Fp AngleTo(const ActorBase& other) {
  const Fp2 direction = SeenDirectionTo(other);
  return ActorUtil::DeltaPos2Angle(direction.x, direction.y);
}

// Both the lookup and the measure are template arguments, so each pair becomes a plain function
// that fits LibFunc, which can't carry captured state.
template <GetActor who, Fp (*value)(const ActorBase&)> void Of(const Arguments&, ExpValue& result) {
  if (const Ptr<ActorBase> other = who()) result = value(*other);
}

template <Fp (*value)(const ActorBase&)> void OfTargetOrDefault(const Arguments& a, ExpValue& result) {
  const Ptr<ActorBase> target = Target();
  // The argument is read only when there is no target.
  result = target ? value(*target) : At(a, 0).ToFp();
}

template <GetActor who> void ActionOf(const Arguments&, ExpValue& result) {
  // Gives a text. Without the other actor nothing is written, so the result is the default 0 and
  // not an empty text.
  if (const Ptr<ActorBase> other = who()) result = other->ActionMgr->CurrentActionName();
}

void HasTarget(const Arguments&, ExpValue& result) { result = Target() ? 1 : 0; }

// ---- Input

void InpPress(const Arguments& a, ExpValue& result) {
  const Ptr<ActorBase> actor = Actor();
  InputCmd command = InputCmd::None;
  if (!actor || !actor->Input || !InputCmdEnumHelper::TryParse(Text(a, 0), command)) return;
  // A name can parse and still mean None, which is no command to ask the state of.
  if (command == InputCmd::None) return;
  const Ptr<InputCmdState> state = actor->Input->GetCmdStatus(command);
  if (!state || !state->Pressing) return;
  // The second argument is the least time the key must have been held; left out, it is 0 and any
  // current press counts.
  const Fp least = NumberOr(a, 1, Fp::Zero);
  // A limit of 0 or less skips the clock. With a limit of 0.5, a press 0.3 old gives 0 and one 0.5
  // old gives 1.
  const bool isLongEnough = least <= Fp::Zero || actor->Input->GetTimeEllaps(state->LastPressTimeStamp) >= least;
  result = isLongEnough ? 1 : 0;
}

void InpDirX(const Arguments&, ExpValue& result) {
  if (Actor() && Actor()->Input) result = Actor()->Input->GetMoveDirSimple().x;
}
void InpDirY(const Arguments&, ExpValue& result) {
  if (Actor() && Actor()->Input) result = Actor()->Input->GetMoveDirSimple().y;
}

// ---- The item that asks

template <auto value, class Nothing> void OfRunner(const Arguments&, ExpValue& result) {
  // The getter is a pointer to a member of the action runner. Without an actor the other branch
  // gives a default value of the type named in the table, so Index stays a whole number.
  if (Actor()) result = (Actor()->ActionMgr->ActionRunner.*value)();
  else result = Nothing();
}

// The function is a template argument, so the wrapper itself still fits LibFunc. The mark is set
// before the call and so is there even if the call throws.
template <LibNodeFuncDesc::LibFunc function> void Traced(const Arguments& arguments, ExpValue& result) {
  FSP_TRACK(2579);
  function(arguments, result);
}

// Keeps the default kind, which the parser accepts only with brackets: HPR() works, a bare HPR is
// an unknown value.
template <LibNodeFuncDesc::LibFunc function> LibNodeFuncDesc Call(std::string name) {
  return {.Name = std::move(name), .Func = &Traced<function>};
}

// Entries of this kind work as bare names. The parser also falls back to them for calls, which is
// how MoveBoundX(0.25) gets its argument.
template <LibNodeFuncDesc::LibFunc function> LibNodeFuncDesc Value(std::string name) {
  return {.FuncType = LibFuncType::GetValue, .Name = std::move(name), .Func = &Traced<function>};
}

}  // namespace

// CurveV and Curve share one function, as do ParamV and Param, so a change to either function
// shows under both names.
std::vector<LibNodeFuncDesc> LibraryGame() {
  return {
      Call<BuffStr>("BuffStr"),
      Call<BuffStack>("BuffStack"),
      Call<TriggerLv>("TriggerLv"),
      Call<Curve>("CurveV"),
      Call<Curve>("Curve"),
      Call<HasTag>("HasTag"),
      Call<Param>("ParamV"),
      Call<Param>("Param"),
      Call<CountDown>("CountDown"),
      Call<HPR>("HPR"),
      Value<GX>("GX"),
      Value<GY>("GY"),
      Value<Dir>("Dir"),
      Value<GroundHeight>("GroundHeight"),
      Value<Angle>("Angle"),
      Value<MoveBoundX>("MoveBoundX"),
      Value<MoveBoundY>("MoveBoundY"),
      Value<CamBoundX>("CamBoundX"),
      Value<CamBoundY>("CamBoundY"),
      Value<HasTarget>("HasTarget"),
      Call<Of<Target, AngleTo>>("TargetAngle"),
      Call<OfTargetOrDefault<AngleTo>>("TargetAngleOrDefault"),
      Call<Of<Target, SeenX>>("TargetX"),
      Call<OfTargetOrDefault<SeenX>>("TargetXOrDefault"),
      Call<Of<Target, SeenY>>("TargetY"),
      Call<OfTargetOrDefault<SeenY>>("TargetYOrDefault"),
      Call<Of<Target, GlobalX>>("TargetGX"),
      Call<Of<Target, GlobalY>>("TargetGY"),
      Call<Of<Target, Distance>>("TargetDist"),
      Call<OfTargetOrDefault<Distance>>("TargetDistOrDefault"),
      Call<ActionOf<Target>>("TargetAction"),
      Call<Of<Caster, DirectionX>>("CasterX"),
      Call<Of<Caster, DirectionY>>("CasterY"),
      Call<Of<Caster, GlobalX>>("CasterGX"),
      Call<Of<Caster, GlobalY>>("CasterGY"),
      Call<Of<Caster, Distance>>("CasterDist"),
      Call<ActionOf<Caster>>("CasterAction"),
      Call<CasterParam>("CasterParam"),
      Call<RootCasterParam>("RootCasterParam"),
      Call<InpPress>("InpPress"),
      Value<InpDirX>("InpDirX"),
      Value<InpDirY>("InpDirY"),
      Value<OfRunner<&ActionLogicRunner::CurrentTime, Fp>>("ActionTime"),
      Value<OfRunner<&ActionLogicRunner::CurrentLogicCallIndex, int32_t>>("Index"),
      Value<OfRunner<&ActionLogicRunner::CurrentLogicCallTime, Fp>>("Time"),
      Value<OfRunner<&ActionLogicRunner::CurrentLogicDuplicate, int32_t>>("Dup"),
  };
}

}  // namespace zarn

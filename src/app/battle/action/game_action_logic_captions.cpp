/*
 * Sums up an action's lists in one line of text for each folded group: CountOf adds the sizes, and
 * Format puts them into a Chinese caption. Nothing is stored, so a caption shows the lists as they
 * are when it is asked for. A new list of the action shows up only once it is named in one of
 * these sums.
 */
#include "app/battle/action/game_action_logic.h"
#include "engine/core/format.h"
#include "fixed/fp_math.h"

// What authors see of an action whose groups of items are folded.
namespace zarn {
namespace {

// The lists may hold different kinds of items, but there must be at least one, as a fold over +
// has no value for none.
template <class... Lists> int32_t CountOf(const Lists&... lists) { return (lists.Count() + ...); }

bool IsAny(Fp2 v) { return MathFp::maxabscomponent(v) > Fp::Zero; }

}  // namespace

std::string GameActionLogic::GroupTitleMove() const {
  // An acceleration hides the initial speed when both are set, while inheritance is added to
  // either: speed and inheritance with three items give (初速,继承, +3).
  std::string speeds = IsAny(StartSpeed->Accelerate) ? "减速," : IsAny(StartSpeed->Speed) ? "初速," : "";
  if (IsAny(StartSpeed->InheritSpeed)) speeds += "继承,";
  return Format("速度, 运动: ({0} +{1})", speeds,
                CountOf(SpeedChanges, AddMotions, StopMotions, OverridePhysics, FreeMoves, PlatMoveLimit));
}

std::string GameActionLogic::GroupTitleInput() const {
  return Format("切招 (+{0}), 碰撞(+{1}) 判断(+{2}) 保护时间({3})", CountOf(ActionSwitchs),
                CountOf(RaycastList, CollisionSwitchList), CountOf(CDList, TurnList, Interrupt), ProtectTime);
}

std::string GameActionLogic::GroupTitleFX() const {
  return Format("特效 (+{0}), 震动 (+{1})", CountOf(AddEffects, RemoveEffect),
                CountOf(CameraShake, ShakeBody, JoystickVibrate, MobileVibrate));
}

std::string GameActionLogic::GroupTitleHit() const {
  return Format("打击 (+{0}), 被击 (+{1})", CountOf(HitEffects, HitDataList), CountOf(BehitBoxs));
}

std::string GameActionLogic::GroupTitleAudio() const { return Format("音效 (+{0})", CountOf(Audios, HitAudios)); }

std::string GameActionLogic::GroupTitleGrab() const {
  return Format("投技 (+{0})", CountOf(GrabStart, GrabTimeRange, GrabControlFrames, GrabDamages));
}

std::string GameActionLogic::GroupTitleImportantLogic() const {
  // Removals add to the count as well: two buffs added and one removed show Buff(+3).
  return Format("子弹(+{0}) Buff(+{1}) 脚本(+{2}) 推人/霸体/无敌(+{3}) 光环(+{4})", CountOf(AddRoles),
                CountOf(AddBuff, RemoveBuff), CountOf(ScriptCalls), CountOf(ForceFields, Invincibility, Armors),
                CountOf(Aurora));
}

std::string GameActionLogic::GroupTitleTrivial() const {
  return Format("其它逻辑(+{0})", CountOf(BehitNotify, SetTarget, OthersBlockMove, MuteSkills, ValueCurve, ChangeActorTag,
                                          CollideBoxs, SelfCollideBox, DisableMoveInputs));
}

}  // namespace zarn

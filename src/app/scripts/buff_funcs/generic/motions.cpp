/*
 * Registers small handlers that stop or convert motions, resize a collider, set an AI suffix and
 * reward combos.
 */
#include "app/scripts/runtime/motions.h"
#include "app/battle/actor/actor_position.h"
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {

void AddGenericMotions(BuffFuncs& f) {
  f["StopMotion"] = [](BuffCall& c) {
    if (const std::string tag = c.p.GetS("tag"); !tag.empty()) c.actor->MotionMgr->StopByTag(tag);
  };
  f["StopMotionConvertToPhysicalVelocity"] = [](BuffCall& c) {
    const Fp x = c.p.GetFp("x"), y = c.p.GetFp("y");
    LetDrift(c.actor, c.p.GetS("tag"), {x, y});
  };
  f["Start3018_Hot"] = [](BuffCall& c) { c.player->SetAISurfixByBuff("_hot"); };
  f["Start_ChangeColliderSize"] = [](BuffCall& c) { c.actor->ChangeSceneColliderSize({c.Str(), c.Str()}); };
  f["Hit_63081"] = [](BuffCall& c) {
    const int combo = c.hit->ComboNum;
    if (c.hit->SkillGroup() == static_cast<int>(PlayerSkillGroup::Ultra) || combo < 1 || !Every(combo, 10) || !c.target)
      return;
    // The amount grows slowly with the combo: 10 gives .05 * 1.02 = .051, and 50 gives .055.
    // Multiplying before dividing keeps the fraction that combo / 50 would lose on whole numbers.
    SpBall(AsPlayer(c.by), Center(c.target), Fp::Point05 * (Fp::One + Fp::Point1 * combo / 50));
  };
}

}  // namespace zarn

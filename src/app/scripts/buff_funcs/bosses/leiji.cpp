/*
 * Gives a boss its rage, a link effect and its answers to deadly hits. The rage handlers compare
 * the hit points with a note in c.own and turn the loss into layers through Rage, whose result
 * tells them whether to move the note on. The hit handlers ask KilledBySkill whether a skill hit
 * is enough to kill, and answer with a new action or the removal of a buff.
 */
#include "app/battle/actor/actor_position.h"
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {
namespace {

void LinkToMark(BuffCall& c) {
  const auto layer = static_cast<int32_t>(LayerHelper::ESortingLayer::MidEffectBack);
  const Ptr<VFXEffectHub> link = PlayEffect(c.actor, c.p.GetS("effect"), {.layer = layer});
  if (link && c.by) ActorFuncUtils::BindVFXLink(link, c.actor, ActorBindPos::Origin, {}, c.by, ActorBindPos::Origin, {}, 5);
}

// Rage grows with lost hit points: so many layers for all of them. What is worth less than a layer is kept for later.
bool Rage(const BuffCall& c, const std::string& buff, Fp worth) {
  // A worth of 0.025 gives 2 layers, and the caller then moves its note, so the half layer is
  // gone. A worth of 0.005 gives none, the note stays, and further loss adds to it.
  const int layers = static_cast<int>(MathFp::floor(worth * 100));
  if (layers < 1) return false;
  return Give(c.actor, {buff, 9999, 1, {}, layers});
}

void RageByHp(BuffCall& c) {
  const Fp ratio = c.p.GetFp("ratio");
  const std::string buff = c.p.GetS("buffid");
  if (!c.player) return;
  const Fp now = c.actor->Attr->HP(), whole = c.own->GetFp("BaseHp"), before = c.own->GetFp("oldHp");
  // The first call only notes the whole and the next one only the old value, so layers come from
  // the third call at the earliest.
  if (whole <= Fp::Zero) return c.own->Set("BaseHp", now);
  if (before <= Fp::Zero || Rage(c, buff, ratio * c.Str() * ((before - now) / whole))) c.own->Set("oldHp", now);
}

void RageByShare(BuffCall& c) {
  const Fp ratio = c.p.GetFp("nuqi_ratio");
  const std::string buff = c.p.GetS("nuqi_buffid");
  if (!c.player) return;
  const Fp now = c.actor->Attr->HPR(), before = c.own->GetFp("oldHpr");
  // HPR is already a share, so no whole has to be noted first. With a positive ratio and strength,
  // healing gives no layers and leaves the note where it was.
  if (before <= Fp::Zero || Rage(c, buff, ratio * c.Str() * (before - now))) c.own->Set("oldHpr", now);
}

bool KilledBySkill(const BuffCall& c) {
  return c.hit && c.player && c.hit->Ssss.SkillActivate && c.hit->DamageTotal() >= c.actor->Attr->HP();
}

}  // namespace

void AddBossesLeiji(BuffFuncs& f) {
  f["End_leiji_shan_point_kill"] = [](BuffCall& c) { c.actor->ActionMgr->ChangeAction("kuangbao_shan_point_dis"); };
  f["End_leiji_shan_point_link"] = LinkToMark;
  f("Repeat_leiji_yinlei", "bullet 35320101") = [](BuffCall& c) {
    if (c.player && c.root) Shoot(c.root, {35320101, "lei_warning", OnGround(c.actor->PositionFp()), {1, 0}});
  };
  f["Repeat_leiji_nuqi"] = RageByHp;
  f["Repeat_leiji_finalchapter_nuqiadd"] = RageByShare;
  f["Repeat_leiji_finalchapter_hp"] = [](BuffCall& c) {
    const Fp share = c.p.GetFp("hp_ratio");
    const std::string buff = c.p.GetS("hp_buffid");
    // With a share of 0.3 the boss needs more than 0.6 of its hit points to get the buff.
    if (!c.player || c.actor->Attr->HPR() <= share * 2 || HasTag(c.actor, "leiji_shadow_once")) return;
    AddBuff(c.actor, {buff, Fp::One - Fp::Point1, share, c.actor});
  };
  f["BeHit_leiji_stage_m"] = [](BuffCall& c) {
    const std::string air = c.p.GetS("air_action"), ground = c.p.GetS("ground_action");
    if (!KilledBySkill(c) || FindBuff(c.actor, "leiji_kuangbao")) return;
    c.actor->ActionMgr->ChangeAction(c.actor->ActorPosition->IsOffGround ? air : ground);
    RemoveBuff(c.actor, "weak_boss");
  };
  f["BeHit_leiji_finalchapter"] = [](BuffCall& c) {
    if (KilledBySkill(c)) RemoveBuff(c.actor, "1108");
  };
}

}  // namespace zarn

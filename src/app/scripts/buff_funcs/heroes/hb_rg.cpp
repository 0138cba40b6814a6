/*
 * Serves two heroes: the knives and bats of one, and the healing by hits of rg. HealOfHit works
 * out the heal for a hit, and the layers of rg_hittimes tell it how many came before. Plain hits
 * pay at once with a ball, while those of the ultra also save their heal in a buff whose end pays
 * it out through HealBySavedHits.
 */
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {
namespace {

void CallKnivesBack(BuffCall& c) {
  const std::string flying = c.p.GetS("act", "feibiao"), action = c.p.GetS("next_act", "return");
  const bool endsSkill = c.p.GetI("notSkill") != 1;
  if (IsIn(c.actor, "stand_s", "run_s")) c.actor->ActionMgr->ChangeAction("stand");
  PlayEffect(c.actor, "Role/Hb/BMG/hb_burst_02");
  if (!c.owner) return;
  // The reward is given just when the buff ends early, and then once for each knife in the loop
  // below.
  const TriggerRef reward = c.Early() ? Trigger(c.owner, 5931) : TriggerRef();
  const Fp bonus = reward ? reward.v(1) : Fp::Zero;
  const auto knives = OwnBullets(c.actor, "hbbullet", flying);
  const bool speedsUp = Trigger(c.owner, 5913) && c.Left() > .1_fp;
  // Half of the time left becomes the strength: 0.8 left gives 0.4. With 0.1 or less left the
  // knives get no speed buff.
  const Fp speed = c.Left() * .5_fp;
  for (const auto& knife : knives) {
    if (speedsUp) AddBuff(knife, {"1304", 1, speed, c.owner});
    knife->ActionMgr->ChangeAction(action);
    if (reward) AddBuff(c.owner, {"1112_morve", .5_fp, bonus, c.owner});
  }
  if (!knives.empty()) c.actor->PlayAudio("vo_hb_downend");
  if (endsSkill) RemoveBuff(c.actor, "11781_skill");
}

void ReleaseBats(BuffCall& c) {
  const Fp2 place = c.actor->PositionFp() + Fp2{0, 1.5_fp};
  for (const auto& knife : OwnBullets(c.root, "hbbullet")) {
    // Returns before the buff is removed, so the bats wait for a later repeat when no knife is on
    // its way back.
    if (IsIn(knife, "return", "return2")) return;
  }
  const TriggerRef passive = Trigger(c.root, 1196);
  if (!passive) return;
  // The passive sets the limit: 7 layers with a limit of 5 release 5 bats.
  const Fp count = MathFp::min(Fp(c.Stack()), passive.v(1)), damage = c.Str();
  for (int i = 0; Fp(i) < count; ++i) {
    const Fp x = BattleUtils::Random01() - .5_fp;
    const Fp y = BattleUtils::Random01();
    Shoot(c.root, {10290101, "bianfu", place, {x, y}, damage});
  }
  RemoveBuff(c.actor, c.buff->Idx());
}

// The hero rg heals by hits of skills, less with each in a row. None for other hits.
std::optional<Fp> HealOfHit(const BuffCall& c, bool isSkill, std::initializer_list<int> moreHits) {
  const bool counts =
      isSkill || IsHit(c.hit, "rg_skill_hit") || (IsHit(c.hit, "rg_skill_hit2") && HasAny(c.owner, moreHits));
  if (!c.owner || !counts || HasTag(c.target, "CantSuckBlood")) return {};
  if (!c.target || c.target->Attr->HP() <= Fp::Zero) return {};
  const int row = BuffStack(c.actor, "rg_hittimes") + 1;
  // The actor's own buff goes before the owner's. The bonus of 5331 counts only when one of them
  // is found.
  Ptr<Buff> better = FindBuff(c.actor, "12581");
  if (!better) better = FindBuff(c.owner, "12581");
  const Fp bonus = better ? better->Strength() + Bonus(c.owner, 5331, 1) : Fp::Zero;
  // Divides by the square of the row: 0.04 gives 0.04, then 0.01 for the second hit. The floor is
  // one point of HP as a share, so with 1000 max HP the heal stays at 0.001 or more.
  return MathFp::max((Fp::One + bonus) * c.Str() / (row * row), Fp::One / c.owner->Attr->MaxHp());
}

void HealBySavedHits(BuffCall& c) {
  if (!c.owner) return;
  Fp heal = c.Str(), dur = .05_fp;
  if (const int row = BuffStack(c.actor, "rg_hittimes")) {
    heal = heal / row;
    dur = .05_fp * row;
  }
  // The factor 20 undoes the 0.05 in the length. A saved 0.12 from 3 hits gives 0.04 a hit, a
  // length of 0.15 and a strength of 0.8, and 0.15 times 0.8 is 0.12 again. With a share of 0.5,
  // 0.06 comes at once and the strength falls to 0.4.
  Fp slowly = heal * 20;
  if (const TriggerRef atOnce = Trigger(c.owner, 5316)) {
    const Fp share = atOnce.v(0);
    AddBuff(c.owner, {"1102", .5_fp, dur * heal * 20 * share, c.owner});
    slowly = heal * 20 * (Fp::One - share);
  }
  AddBuff(c.owner, {"rg_UltraHitAddHPR_ot", dur, slowly, c.owner});
}

}  // namespace

void AddHeroesHbRg(BuffFuncs& f) {
  f("HBActionReplace_End", "buff 1304, effect Role/Hb/BMG/hb_burst_02") = CallKnivesBack;
  f("Repeat_1196", "bullet 10290101") = ReleaseBats;
  f("Hit_rg_SkillHitAddHP",
    "buff 11221, bullet 1006, effect Role/Rg/rg_buff_00, effect Role/Rg/rg_buff_01, effect Role/Rg/rg_buff_02") =
      [](BuffCall& c) {
        const bool isSkill = FindBuff(c.actor, "1103_ot_teacher") && c.hit->Ssss.SkillActivate;
        const auto heal = HealOfHit(c, isSkill, {5331, 5302});
        if (!heal) return;
        ActorFuncUtils::CreateHPBall_rg(c.owner, Center(c.target), *heal);
        // Added after the heal is worked out, so a hit doesn't reduce itself.
        AddBuff(c.actor, {"rg_hittimes", .1_fp, 1, c.owner});
      };
  f("Hit_rg_UltraHitAddHPR",
    "buff rg_hittimes, buff rg_UltraHitAddHPR_Save, effect Role/Rg/rg_buff_03_1") = [](BuffCall& c) {
    const auto heal = HealOfHit(c, false, {5331});
    if (!heal) return;
    ActorFuncUtils::CreateHPBall_rg_Ultra(c.owner, Center(c.target), *heal);
    AddBuff(c.actor, {"rg_UltraHitAddHPR_Save", 10, *heal, c.owner});
    // Lasts 10 like the saved heal, because HealBySavedHits needs these layers when that buff
    // ends.
    AddBuff(c.actor, {"rg_hittimes", 10, 1, c.owner});
  };
  f("End_rg_UltraHitAddHPR_Save", "buff rg_UltraHitAddHPR_ot") = HealBySavedHits;
  f("Kill_rg_ultra_kill", "buff rg_ultra_kill") = [](BuffCall& c) {
    if (HasTag(c.dead, "FinalBoss")) AddBuff(c.actor, {"rg_ultra_kill", 99, 1, c.actor});
  };
}

}  // namespace zarn

/*
 * Fills a table of named buff handlers in which shadow copies of a hero dash, explode and strike,
 * mostly as bullets shot in the name of `c.root`. A copy is made by `CopyHero` with a timed buff
 * on it, and that buff's own handler later makes the copy act, so making a copy and letting it
 * strike are separate steps joined by the buff's name. The passives are looked up with `Trigger`
 * on the root or caster rather than on the copy, and they change damage, reach and follow-up
 * effects. A dash may leave a `nogravity` buff behind, which the end handler of the dash cuts
 * short.
 */
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_skill.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "app/scripts/runtime/copies.h"

namespace zarn {
namespace {

bool Stands(const Ptr<ActorBase>& actor) { return ActorDefine::IsStandState(actor->ActionMgr->CurrentActionType()); }

// A dark bullet of the player, from where the shadow is.
Ptr<BulletObj> Strike(const BuffCall& c, const char* action, Fp damage) {
  // The bullet belongs to `c.root` but starts at the hit center of `c.actor` and flies the way
  // that one faces, so a caller that wants it to fly elsewhere has to turn the actor first. The
  // result can be null, hence the check in ExplodeAsShadow before scaling.
  const Ptr<BulletObj> bullet = Shoot(c.root, {800010, action, HitCenter(c.actor), {c.actor->DirFp(), 0}, damage});
  if (bullet) bullet->TargetMgr->SetTarget(c.actor);
  return bullet;
}
void PullCommon(const BuffCall& c) {
  if (Trigger(c.root, 3450)) AddBuff(c.actor, {"3027_common", .5_fp, 3, c.actor});
}

void ShowBladeDash(const BuffCall& c) {
  const Fp side = c.actor->DirFp();
  // A left-facing effect is turned by 180 degrees instead of being mirrored, and its vertical
  // offset changes sign with it. Facing left with 3450 gives the offset (-3.5, .85) at 1.5 times
  // the length; facing right without it gives (2, -.5) at normal length.
  const bool isLong = static_cast<bool>(Trigger(c.root, 3450)), isLeft = side < Fp::Zero;
  const Fp2 offset{side * (isLong ? 3.5_fp : 2), isLeft ? .85_fp : -.5_fp};
  SceneEffect("Benediction/Dark/benediction_dark_022", HitCenter(c.actor) + offset, {isLong ? 1.5_fp : 1, 1},
              isLeft ? 180 : 0);
}

void DashAsShadow(BuffCall& c) {
  if (!c.root) return;
  // Stance, place and direction are read before ChangeAction, because the stance is judged by the
  // current action, which that call replaces.
  const bool stood = Stands(c.actor);
  const TriggerRef blade = Trigger(c.root, 3453);
  // Passive 3453 raises the strength by its share: a strength of 2 with v(0) = .5 gives 3.
  const Fp damage = blade ? c.Str() * (Fp::One + blade.v(0)) : c.Str();
  const Fp2 from = HitCenter(c.actor);
  const Fp side = c.actor->DirFp();
  if (blade) {
    ShowBladeDash(c);
    // Two seconds are an upper bound here: EndBladeDash ends this buff early, once the copy has
    // been moved forward.
    AddBuff(c.actor, {"nogravity", 2, 1, c.root});
  }
  c.actor->ActionMgr->ChangeAction(stood ? "dash" : "dashAir");
  const char* action = blade ? "yingrenchongci" : "anyingchongci";
  const Ptr<BulletObj> bullet = Shoot(c.root, {800010, action, from, {side, 0}, damage});
  if (bullet) bullet->TargetMgr->SetTarget(c.actor);
  PullCommon(c);
}

void DashBack(BuffCall& c) {
  const TriggerRef passive = Trigger(c.root, 3449);
  if (!passive || !ChanceOrEqual(passive.v(0))) return;
  Fp damage = c.Str();
  // Turning comes first, since the effect's place and the bullet's direction below are both read
  // from the new direction.
  c.actor->SetDirFp(-c.actor->DirFp());
  const char* action = Stands(c.actor) ? "dash" : "dashAir";
  // The countdown of the chosen action is set to zero before the change, so time left over from an
  // earlier dash doesn't count against this one.
  c.actor->ActionCountDown->SetCountDown(action, 0);
  c.actor->ActionMgr->ChangeAction(action);
  PullCommon(c);
  if (const TriggerRef blade = Trigger(c.root, 3453)) {
    // Two units behind the new direction and half a unit down: facing right with the hit center at
    // (5, 1), the effect plays at (3, .5).
    const Fp2 place = HitCenter(c.actor) - Fp2{c.actor->DirFp() * 2, .5_fp};
    PlayEffect(c.actor, "Benediction/Dark/benediction_dark_022", {.at = place});
    damage *= Fp::One + blade.v(0);
  }
  Strike(c, "anyingchongci", damage);
}

void HealNearby(BuffCall& c) {
  const Ptr<PlayerObj> caster = AsPlayer(c.by);
  if (!caster) return;
  // Height plays no part, as the distance is taken along x alone.
  const Fp distance = MathFp::abs(caster->PositionFp().x - c.actor->PositionFp().x);
  if (HasTag(c.actor, "Boss", "totem")) {
    // A carrier with these tags uses its own body scale as the reach instead of one unit, and
    // hands out a longer but far weaker heal buff: 1 second at .05 against .6 seconds at 2.
    if (distance < BodyScale(c.actor)) AddBuff(c.actor, {"34431_hpr_ot_boss", 1, .05_fp, caster});
  } else if (distance < Fp::One) {
    AddBuff(c.actor, {"34431_hpr_ot", .6_fp, 2, caster});
  }
}

void EndBladeDash(BuffCall& c) {
  if (!Trigger(c.root, 3453)) return;
  // The copy is really moved, by 1.95 with 3450 or 1.2 without, and the effect is played at the
  // place it arrives at.
  const Fp2 place = Ahead(c.actor, {Trigger(c.root, 3450) ? 1.95_fp : 1.2_fp, 0});
  c.actor->SetPositionFp(place);
  PlayEffect(c.actor, "Benediction/Dark/benediction_dark_027", {.at = place});
  EndSoon(FindBuff(c.actor, "nogravity"));
}

void ReplaceByShadow(BuffCall& c) {
  const TriggerRef passive = Trigger(c.root, 3456);
  const bool isSpark = c.actor->ActorName() == "dianqiu_shadow" && Trigger(c.root, 2169);
  if (!passive && !isSpark) return;
  const Fp drawn = BattleUtils::Random01();
  // A draw equal to the chance still goes on: with v(1) = .3, draws of .2 and .3 make a copy and
  // .31 doesn't.
  if (!passive || drawn > passive.v(1)) return;
  // The copy takes over place and direction, and its `shadow_player_3417` buff leads to
  // ExplodeAsShadow. That buff lasts 1.3 seconds, and `nogravity` equally long.
  const Ptr<PlayerObj> shadow = CopyHero(c.root, {.tags = {"3417"},
                                                  .at = c.actor->PositionFp(),
                                                  .dir = c.actor->DirFp(),
                                                  .buffs = {{"shadow_player_3417", 1.3_fp, 1, c.root},
                                                            {"nogravity", 1.3_fp, 1, c.root},
                                                            {"1205", 1.1_fp, -.75_fp, c.root},
                                                            {"addlooptime", 1.4_fp, 1, c.root}},
                                                  .action = "stand",
                                                  .noEffects = true});
  // The carrier goes away once a copy stands in for it; if none could be made, it stays.
  if (shadow) c.actor->DeactivateOnDeadEnd();
}

void ExplodeAsShadow(BuffCall& c) {
  if (!c.root) return;
  c.actor->ActionMgr->ChangeAction(Stands(c.actor) ? "teacherskill" : "teacherskillAir");
  // The order of these steps matters. 3420 multiplies base damage and size, then 3456 throws the
  // damage so far away and puts its own value there, while the size is kept. 3445 is added
  // afterwards and so counts in both cases, and `more` multiplies the sum at the end. For example,
  // a base of 2 with 3420 at .5 is 3, plus 1 from 3445 is 4, and with .25 from 3447 counted twice
  // the blast deals 6.
  Fp damage = Bonus(c.root, 3417), more, scale = .7_fp;
  if (const TriggerRef larger = Trigger(c.root, 3420)) {
    damage *= Fp::One + larger.v(0);
    scale *= Fp::One + larger.v(1);
  }
  if (const TriggerRef replaces = Trigger(c.root, 3456)) damage = replaces.v(0);
  if (const TriggerRef passive = Trigger(c.root, 3444)) {
    more += passive.v(1);
    scale += passive.v(0);
  }
  damage += Bonus(c.root, 3445);
  more += Bonus(c.root, 3447) * 2 + Bonus(c.root, 3448) * .2_fp;
  if (const Ptr<BulletObj> blast = Strike(c, "anyingbaozha", damage * (Fp::One + more))) blast->SetScale(scale);
}

void HurtByDarkness(BuffCall& c) {
  const Ptr<PlayerObj> caster = AsPlayer(c.by);
  // A foe without health left is passed over, so the extra damage isn't dealt to somebody already
  // beaten.
  if (!caster || !c.foe || c.foe->Attr->HP() <= Fp::Zero) return;
  const Fp ratio = BattleUtils::GetElementDamageRatio(caster, c.foe, EAttrElementType::Dark);
  // The extra damage is a share of the whole hit, weighted by element: 100 damage at strength .2
  // and a ratio of 1.5 adds 30.
  BattleUtils::ActorDirectDamage(caster, c.foe, c.hit->DamageTotal() * c.Str() * ratio, EAttrElementType::Dark);
}

// The shadow fights along as long as the player attacks.
void FollowAttacks(BuffCall& c) {
  const Ptr<PlayerObj> caster = AsPlayer(c.by);
  if (!caster) return;
  const Ptr<PlayerSkill> skill = caster->LastSkill();
  // A caster without a last skill counts as kind 0 here.
  const auto group = static_cast<PlayerSkillGroup>(skill ? skill->SkillType() : 0);
  if (group == PlayerSkillGroup::Attack || group == PlayerSkillGroup::LongAttack) return;
  // Taken as a string of its own before the removals, so the name remains valid even if the buff
  // object goes away with them.
  const std::string own = c.buff->Idx();
  AddBuff(c.actor, {"shadow_player_3418_end", 1.5_fp, 1, caster});
  RemoveBuff(caster, "34181");
  RemoveBuff(c.actor, own);
  c.actor->ActionMgr->ChangeAction("stand");
}

void PierceFromBelow(BuffCall& c) {
  const Ptr<PlayerObj> caster = AsPlayer(c.by);
  const TriggerRef passive = Trigger(caster, 3405);
  if (!passive) return;
  const Fp height = c.actor->SceneCollideSize.y;
  // Up to a height of 3 the spike keeps scale 1. Above that it grows with the height, 3.2 giving
  // 2, and is capped at 2.5 from a height of 4 on.
  const Fp scale = height > 3 ? MathFp::min(height / 1.6_fp, 2.5_fp) : Fp::One;
  if (ChanceOrEqual(passive.v(1))) ActorFuncUtils::CreateChuanCi(caster, Center(c.actor), passive.v(0), scale);
}

void CopyAsShadow(BuffCall& c) {
  const Ptr<PlayerObj> caster = AsPlayer(c.by);
  if (!caster) return;
  const TriggerRef passive = Trigger(caster, 3428);
  const int damage = passive ? passive.n(0) : 0;
  BattleUtilsJs::SummonMonsterParams monster;
  monster.id = c.actor->BaseID();
  monster.isLocal = monster.useSummonerAttr = true;
  monster.dir = 1;
  monster.group = 9;
  monster.bornAct = "stand";
  const Ptr<PlayerObj> copy =
      CopyMonster(c.actor, monster, {.buffs = {{"shadow_player_ore", 3, 1, c.actor}, {"nogravity", 3}}, .noEffects = true});
  if (copy) copy->SetScale(1.35_fp);
  // Either side may lack something to draw with, so both are checked before the copy is sorted
  // into the caster's original layer.
  if (copy && copy->Renderer() && caster->ActorModel) {
    copy->Renderer()->SetSortingOrder(caster->ActorModel->OriginalRenderLayer, -1);
  }
  // This is added even when no copy came about or 3428 is missing; the strength is then simply 0
  // in the latter case.
  AddBuff(c.actor, {"34281_dam", 3, damage, caster});
}

}  // namespace

void AddElementsDarkBlades(BuffFuncs& f) {
  f["Hit_34031"] = [](BuffCall& c) {
    if (const TriggerRef passive = Trigger(c.root, 2156)) c.root->TriggerMgr->TriggerTrigger(passive, c.obj);
  };
  // The body does nothing; this entry is there for its list of names.
  f("Delay_34031", "buff 21561, buff 34031, buff 34201, buff 34221, buff 34221_reduce") = [](BuffCall&) {};
  f("Hit_34041", "effect Benediction/Dark/buff_dark_hit_01") = [](BuffCall& c) {
    const Fp2 place = Center(c.hit->Target);
    // The hit's own effect is switched off, and the one below is shown at the target's center in
    // its place.
    c.hit->HitEffEnable = false;
    SceneEffect("Benediction/Dark/buff_dark_hit_01", place);
  };
  f["Delay_shadow_player_3415"] = [](BuffCall& c) {
    // The shadow repeats whatever action the root is in at this moment. The Repeat handler below
    // drops the buff as soon as the shadow stands again.
    if (c.root) c.actor->ActionMgr->ChangeAction(ActionOf(c.root));
  };
  f["Repeat_shadow_player_3415"] = [](BuffCall& c) {
    if (Stands(c.actor)) RemoveBuff(c.actor, c.buff->Idx());
  };
  f("Delay_shadow_player_3416", "buff nogravity, effect Benediction/Dark/benediction_dark_022") = DashAsShadow;
  f["Delay_34431"] = HealNearby;
  f("Delay_shadow_player_3449", "effect Benediction/Dark/benediction_dark_022") = DashBack;
  f("Start_shadow_player_3453", "effect Benediction/Dark/benediction_dark_001") = [](BuffCall& c) {
    if (!Trigger(c.root, 3453)) return;
    PlayEffect(c.actor, "Benediction/Dark/benediction_dark_001");
    AddBuff(c.actor, {"34531", .75_fp, 1, c.root});
  };
  f("End_shadow_player_3453", "effect Benediction/Dark/benediction_dark_027") = EndBladeDash;
  f("End_3456", "bullet 800010") = ReplaceByShadow;
  f["Delay_shadow_player_3417"] = ExplodeAsShadow;
  f("End_34171", "buff 3008_addhp, buff nogravity, buff shadow_player_3417") = [](BuffCall& c) {
    const Ptr<PlayerObj> caster = AsPlayer(c.by);
    // The strike itself follows from `shadow_player_3417` on the new copy, through
    // ExplodeAsShadow.
    CopyHero(caster,
             {.tags = {"3417"},
              .buffs = {{"shadow_player_3417", 4, 1, caster}, {"nogravity", 1, 1, caster}, {"3008_addhp", 4, 1, caster}},
              .action = "stand",
              .noEffects = true});
  };
  f["Hit_34181"] = HurtByDarkness;
  f["Repeat_shadow_player_3418"] = FollowAttacks;
  f("CreateBullet_3405", "buff 3010, bullet 800010") = PierceFromBelow;
  f["Delay_34241"] = [](BuffCall& c) {
    const Ptr<PlayerObj> caster = AsPlayer(c.by);
    if (!caster) return;
    // `PosNow` and `DirNow` must have been stored in the caster's parameters beforehand. This
    // buff's strength is passed on through `shadow_player_3416`, where DashAsShadow uses it as the
    // damage.
    CopyHero(caster, {.tags = {"3416"},
                      .at = ParamsOf(caster).GetFp2("PosNow"),
                      .dir = ParamsOf(caster).GetFp("DirNow"),
                      .buffs = {{"shadow_player_3416", 1.5_fp, c.Str(), caster},
                                {"2206", 1.5_fp, 9, caster},
                                {"nogravity", .2_fp, 1, caster}},
                      .action = "stand",
                      .noEffects = true});
  };
  f("Delay_34281", "buff 34281_dam, buff nogravity, buff shadow_player_ore") = CopyAsShadow;
}

}  // namespace zarn

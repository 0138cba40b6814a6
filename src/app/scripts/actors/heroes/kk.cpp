/*
 * Supplies the functions that the hero's actions call by name: leaving bullets behind, carrying on
 * combos, sending beams, shooting once for each bullet already out, and giving buffs on a hit.
 * Nearly all shots use the same bullet id, and the action name decides what the bullet does.
 * Triggers decide what is allowed and how strong it is. Little is stored here, as limits and links
 * are found again through the tags and buffs that the bullets carry.
 */
#include "app/scripts/actors/heroes/kk.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_skill.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/scripts/actors/heroes/hero_tools.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {
namespace {

constexpr int kkBullet = 10250101;

// ---- Bullets that stay, and may be linked

void LeaveBullet(ActorCall& c) {
  const std::string action = c.p.GetS("bulletAction", "fxq");
  const Fp2 offset{c.p.GetFp("offset_x"), c.p.GetFp("offset_y")};
  const TriggerRef stays = Trigger(c.root, 5826), longer = Trigger(c.root, 5829), more = Trigger(c.root, 5830);
  if (!stays) return;
  int limit = stays.n(0);
  Fp dur = stays.v(1);
  // Say the base is a limit of 3 and 5 seconds, with 2 more seconds from one trigger and 1 more
  // bullet from the other. Either alone gives 7 seconds or a limit of 4; both give 9 seconds and a
  // limit of 5.
  const int times = longer && more ? 2 : 1;  // together they count twice
  if (longer) dur += longer.v(2) * times;
  if (more) limit += more.n(0) * times;
  // A full count stops new bullets, but the action "laser_eq_fall" is let through even then.
  if (OwnBullets(c.root, "kkbullet", "kkbullet_boom").Count() >= limit && action != "laser_eq_fall") return;
  const Ptr<BulletObj> bullet =
      Shoot(c.root, {kkBullet, action, Ahead(c.actor, offset), Fp2{c.actor->DirFp(), 0}, 1, LastSkill(c.root)});
  // The first tag offers the bullet to the linking lasers, which take it off again once they link
  // it or turn it down. The second is the one that the limit above counts, so it has to stay.
  AddTag(bullet, "kkbullet_yd");
  AddTag(bullet, "kkbullet_boom");
  // The id matters beyond the duration: when a laser cluster breaks, "12041_end" leads to the
  // action "daojudis" and "12071_end" to "boom".
  AddBuff(bullet, {Trigger(c.root, 5828) ? "12071_end" : "12041_end", dur, 1, c.root});
}

// ---- Combos

void GoOnWhilePressed(ActorCall& c) {
  // The time since the last press decides: above .3 the combo ends and its chain starts over,
  // above .1 nothing happens yet, and up to .1 another bullet is shot. A missing key counts as 1
  // second and so ends the combo.
  const Ptr<InputCmdState> key = c.actor->Input->GetCmdStatus(InputCmd::Attack);
  const Fp elapsed = key ? c.actor->Time - key->LastPressTimeStamp : Fp::One;  // copies have no keys
  if (elapsed > .3_fp) {
    c.actor->ActionMgr->ChangeAction("attack3end");
    c.player->SkillMgr->ResetChain(static_cast<int32_t>(PlayerSkillGroup::Attack), 0);
    return;
  }
  // Five stacks of the buff that each shot adds below hold back further shots.
  if (BuffStack(c.actor, "kk_keypress") > 4 || elapsed > .1_fp) return;
  const char* actions[] = {"a4", "a42", "a43"};
  // Cutting off the fraction picks an index from 0 to 2: a draw of .5 gives 1.5 and so "a42". A
  // draw of exactly 1 would give 3, past the end, which is why the index is capped where it is
  // used.
  const int drawn = static_cast<int32_t>(BattleUtils::Random01() * 3);
  const Fp2 above = c.actor->TransformPointToGlobal({0, 2.5_fp});
  Shoot(c.actor, {kkBullet, actions[std::min(drawn, 2)], above, {}, 1, LastSkill(c.player)});
  AddBuff(c.actor, {"kk_keypress", .5_fp});
}

bool TurnIntoBeam(ActorCall& c) {
  if (!Trigger(c.player, 1250)) return true;
  // The group is taken from the action that runs now, not from the last skill, and only the two
  // attack groups turn into a beam.
  const Ref<PlayerSkill> skill = c.player->SkillMgr->FindSkillByActionName(c.actor->ActionMgr->CurrentActionName());
  const auto group = static_cast<PlayerSkillGroup>(skill ? skill->SkillType() : 0);
  if (group != PlayerSkillGroup::AttackAir && group != PlayerSkillGroup::Attack) return true;
  return SwitchSkill(c.player, group == PlayerSkillGroup::Attack ? "beam" : "beamAir", PlayerSkillGroup::Skill1);
}

// Bonuses on damage are added up before they multiply: .2 from trigger 5813 and .1 from 5814 make
// 1.3, not 1.32. Duration and scale have factors of their own, so the default scale of .7 with a
// bonus of .5 becomes 1.05.
void SendBeam(ActorCall& c) {
  const Fp2 offset{c.p.GetFp("pos_x"), c.p.GetFp("pos_y", .2_fp)};
  const Fp2 way{c.p.GetFp("dir_x", 1) * c.actor->DirFp(), c.p.GetFp("dir_y")};
  const Fp slide = c.p.GetFp("Move"), damage = c.p.GetFp("dam", 1);
  const std::string action = c.p.GetS("bullet_action", "beam_eq");
  const TriggerRef larger = Trigger(c.root, 5813);
  const Fp dur = c.p.GetFp("Time", 4) * (Fp::One + Bonus(c.root, 5812));
  const Fp scale = c.p.GetFp("Scale", .7_fp) * (Fp::One + (larger ? larger.v(0) : Fp::Zero));
  const Fp bonus = (larger ? larger.v(1) : Fp::Zero) + Bonus(c.root, 5814, 1);
  Ref<SkillActivateFixedPointWrap> skill = LastSkill(c.root);
  // If the hero has no last skill, a bullet that sends the beam hands on its own.
  if (const Ptr<BulletObj> bullet = c.actor->AsBullet(); !skill && bullet) skill = bullet->Ssss.SkillActivate;
  const Ptr<BulletObj> beam =
      Shoot(c.root, {kkBullet, action, Ahead(c.actor, offset), way, damage * (Fp::One + bonus), skill});
  if (!beam) return;
  beam->SetScale(scale);
  // CheckCasterAndDelete looks for this buff on a caster, so its id must match the one there.
  AddBuff(beam, {"12501_end", dur, 1, c.root});
  StartMotion(beam, {AddMotionType::Linear, {slide, 0}, .01_fp});
  AddTag(beam, "kk_beam");
}

// ---- One for each of its bullets

struct Echo {
  int id;
  std::string action;
  Fp2 offset, way;

  // The x values are multiplied by the facing of the actor and the y values are not, so one set of
  // parameters serves both sides. Without "dir_x" the shot goes the way the actor faces. All is
  // read once, and every shot of the call shares it.
  explicit Echo(const ActorCall& c)
      : id(c.p.GetI("bullet_id")),
        action(c.p.GetS("bullet_action")),
        offset{c.p.GetFp("pos_x") * c.actor->DirFp(), c.p.GetFp("pos_y")},
        way{c.p.GetFp("dir_x", 1) * c.actor->DirFp(), c.p.GetFp("dir_y")} {}

  void Send(const ActorCall& c, const Ptr<ActorBase>& caster, const Ptr<BulletObj>& at) const {
    Shoot(caster, {id, action, at->PositionFp() + offset, way, 1, LastSkill(c.root)});
  }
};

void EchoActions(ActorCall& c) {
  const Echo echo(c);
  const std::string names[] = {c.p.GetS("BulletActName1"), c.p.GetS("BulletActName2"), c.p.GetS("BulletActName3")};
  for (const auto& bullet : OwnBullets(c.root, c.p.GetS("BulletLogic"))) {
    // A bullet sends one shot even if two of the names match its action. The actor is the caster
    // here, while EchoTagged makes each found bullet the caster of its own shot.
    if (std::ranges::count(names, bullet->ActionMgr->CurrentActionName()) > 0) echo.Send(c, c.actor, bullet);
  }
}

void EchoTagged(ActorCall& c) {
  const Echo echo(c);
  for (const auto& bullet : OwnBullets(c.root, c.p.GetS("BulletLogic"), c.p.GetS("BulletTag"))) {
    echo.Send(c, bullet, bullet);
  }
}

// ---- Others

void RainFromAbove(ActorCall& c) {
  const RectFp view = View(c.actor);
  // The height is 2.5 below the upper edge of the view: a view from 10 with a height of 20 gives
  // 27.5. The x lies half a unit ahead in the hero's own space.
  const Fp2 from{c.root->TransformPointToGlobal({.5_fp, 0}).x, view.yMin() + view.height() - 2.5_fp};
  const Fp2 way = ActorUtil::Angle2DeltaPos(-15);
  // Only x follows the facing, so the shot keeps its slope on both sides.
  Shoot(c.actor, {kkBullet, "skillAirs", from, Fp2{way.x * c.actor->DirFp(), way.y}, 1, LastSkill(c.root)});
}

// One row of the table of hit functions below; the target gets the buff only if the hero has all
// the families.
struct HitBuff {
  const char* name;
  std::vector<int> families;
  const char* buff;
  Fp dur, str;
};

}  // namespace

void AddHeroesKk(ScriptKinds& k) {
  k["kk"] = {.trace = {.born = 4081, .gone = 4082}, .born = {HeroBirth}, .gone = {ClearToKept}};
  ActorFuncs& f = k["kk"].functions;
  f("attackAirdashBullet", "bullet 10250101") = [](ActorCall& c) {
    if (!Trigger(c.player, 5821)) return false;
    Shoot(c.actor, {kkBullet, "aa", {}, {}, 1, LastSkill(c.player)});
    return true;
  };
  f("attackAirEndBullet", "bullet 10250101") = LeaveBullet;
  f("checkKeyAndBullet", "bullet 10250101") = GoOnWhilePressed;
  f["CheckAttack"] = TurnIntoBeam;
  f["LaserExplode"] = [](ActorCall& c) {
    const auto linking = OwnBullets(c.actor, "kkbulletlaser", "kkbulletlaser");
    if (linking.empty()) return;
    // Only the first linking bullet is asked, and it sets off every cluster that it holds.
    if (const auto script = Cast<ActorJs_kkbulletlaser>(linking.front()->ScriptMgr->BindingObjectCs())) {
      script->LaserExplode();
    }
  };
  f["AddBuffIfTrigger2"] = [](ActorCall& c) {
    // The parameters carry one digit more than the trigger family: 58221 / 10 is 5822.1, which is
    // cut to 5822.
    const int first = static_cast<int32_t>(c.p.GetFp("trigger1") / 10);
    const int second = static_cast<int32_t>(c.p.GetFp("trigger2") / 10);
    const BuffGrant buff{c.p.GetS("buff"), c.p.GetFp("dur", 1), c.p.GetFp("str", 1), c.root,
                         static_cast<int32_t>(c.p.GetFp("stack", 1))};
    if (HasAll(c.root, {first, second})) AddBuff(c.target, buff);
  };
  f["ScanBulletsAndCreateBullet"] = EchoActions;
  f["ScanBulletsAndCreateCanliu"] = EchoTagged;
  f("CreateSkillAirsTop1202", "bullet 10250101") = RainFromAbove;
  f["CheckCasterAndDelete"] = [](ActorCall& c) {
    const Ptr<ActorBase> caster = c.actor->Caster();
    // Left bullets carry one of the first two buffs and beams the third, so this actor goes once
    // its caster has none of them.
    if (!FindBuff(caster, "12041_end") && !FindBuff(caster, "12071_end") && !FindBuff(caster, "12501_end")) {
      c.actor->DeactivateOnDeadEnd();
    }
  };
  f["CreateBeam"] = SendBeam;
  f["DashLoop"] = [](ActorCall& c) { return RunOn(c, "dashloop"); };
  f["DashAirHit"] = [](ActorCall& c) {
    // The comma makes the result false whatever ChangeAction returns.
    return !HasTag(c.actor->TargetMgr->GetLastHit(), "Monster", "Boss") ||
           (c.actor->ActionMgr->ChangeAction("dashairhit"), false);
  };
  f["ScanBulletsAndChangeAction_Boom"] = [](ActorCall& c) { SetOffInTurn(c, c.As<ActorJs_kk>()->m_bulletObjSwitch); };
  for (const HitBuff& row : {HitBuff{"HitBuff_58221", {5822}, "2102_kk", 9, .09_fp},
                             {"HitBuff_58011", {5801}, "2102_kk", 9, .09_fp},
                             {"HitBuff_58011_58221", {5801, 5822}, "2102_kk", 9, .09_fp},
                             {"HitBuff2100_58091", {5809}, "2100", 2, 1}}) {
    // The row is captured by value because the table is a temporary that ends with the loop, while
    // the function is called later.
    f[row.name] = [row](ActorCall& c) {
      if (c.root && HasAll(c.root, row.families)) AddBuff(c.target, {row.buff, row.dur, row.str, c.root});
    };
  }
  f.Spawn("HitBuff2100_58091", "buff 2100");
  f.Spawn("HitBuff_58011", "buff 2102_kk");
  f.Spawn("HitBuff_58011_58221", "buff 2102_kk");
  f.Spawn("HitBuff_58221", "buff 2102_kk");
}

}  // namespace zarn

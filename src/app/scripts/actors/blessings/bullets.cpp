/*
 * Fills in what several kinds of bullets do that passives create: one locks on to a target, one
 * blasts, chains and flings enemies, one keeps a summon going and one hands over a buff when it is
 * gone. The functions look up triggers on the root hero, which switch an effect on or make it
 * stronger, and parameters supply the rest. AddBlessingsBullets ties them to the kinds by the
 * names under which actions call them.
 */
#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/attr_util.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_skill.h"
#include "app/battle/player/player_skill_chain.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {
namespace {

// ---- Fire

// Flags count when they are there, whatever they say.
bool LockOn(ActorCall& c) {
  // Gives true as long as nobody fit is found, so that the action can go on looking, and false
  // once a target has been taken.
  const std::string action = c.p.GetS("act");
  // Here turn = 0 still turns, and isskill = 0 still means a skill. Only turn360 goes by its
  // value.
  const bool turns = c.p.Has("turn"), turnsRound = c.p.GetB("turn360"), isSkill = c.p.Has("isskill");
  const TriggerRef wider = Trigger(c.root, 2447);
  // A v(1) of 0.2 makes a box of 10 by 5 one of 12 by 6.
  const Fp reach = wider ? Fp::One + wider.v(1) : Fp::One;
  Scan scan{Box(c.p.GetFp("x") * reach, c.p.GetFp("y") * reach), ActorTargetSort::Default,
            c.p.GetEnum("faction", ActorTargetFactionFilter::enemy)};
  scan.filter.ReqBuff = c.p.GetS("buff");
  scan.filter.ReqBuffTag = c.p.GetS("bufftag");
  const Ptr<ActorBase> target = ScanOne(c.actor, scan);
  // The scan may return somebody invincible, who is turned down here; no second one is tried in
  // the same call.
  if (!target || target->GetInvincipalLevel() > 0) return true;
  // Set before the action or skill changes, so that the new one starts with its target in place.
  c.actor->TargetMgr->SetTarget(target);
  if (turns) ActorUtilJs::TurnToTarget(c.actor, target, turnsRound);
  if (!isSkill) c.actor->ActionMgr->ChangeAction(action);
  else if (c.player) ActorFuncUtils::ChangeSkill(c.player, action);
  return false;
}

// ---- Darkness

void BlastAgain(ActorCall& c) {
  const TriggerRef blast = Trigger(c.root, 3456), stronger = Trigger(c.root, 3420);
  if (!blast) return;
  // Trigger 3420 only strengthens and does nothing without 3456. With 2 from the blast and 0.5
  // from the other the damage is 3; the size grows by a value of its own, v(1).
  const Fp damage = blast.v(0) * (stronger ? Fp::One + stronger.v(0) : Fp::One);
  const Fp scale = stronger ? Fp::One + stronger.v(1) : Fp::One;
  const Ptr<BulletObj> sent = Shoot(c.root, {800010, "baozhahuisuo", c.actor->PositionFp(), {}, damage});
  if (sent) sent->SetScale(scale);
}

void ChainFurthest(ActorCall& c) {
  const TriggerRef passive = Trigger(c.root, 3463);
  if (!passive) return;
  // Grows with the bullet: at a scale of 1.5 the box is 3 by 3.
  const Fp reach = c.actor->Scale() * 2;
  Scan scan{Box(reach, reach), ActorTargetSort::Farest};
  scan.filter.InvincipalMax = 10;
  // Who has this buff already is passed over, so repeated calls move on to others.
  scan.filter.NoBuff = "34571";
  if (const Ptr<ActorBase> foe = ScanOne(c.actor, scan)) ActorFuncUtils::ApplyShadowChain(c.root, foe, passive);
}

// Bosses only when they stagger. All draw, so that all clients draw alike.
void FlingUp(const ActorCall& c, const Ptr<ActorBase>& foe) {
  const Fp rise = BattleUtils::RandomRange(20, 25);
  const bool isLeft = BattleUtils::Random01() > Fp::Point5;
  const Fp side = isLeft ? BattleUtils::RandomRange(-2, -6) : BattleUtils::RandomRange(2, 6);
  const bool canBePushed = static_cast<bool>(foe->ActionMgr->ActionGroup()->FindAction("push_back"));
  // Read before the hit and the buffs below, so that what these change has no say in how this foe
  // is treated.
  const bool isFixed = foe->Attr->GetResistance(ActorAttrResistance::FixPosition), isBoss = HasTag(foe, "Boss");
  // A boss needs both a push_back action and the buff weak_boss; otherwise it is left alone
  // altogether.
  if (isBoss && (!canBePushed || !FindBuff(foe, "weak_boss"))) return;
  if (canBePushed) {
    if (!isBoss) {
      BattleUtils::ForceHit(c.root, foe, "hatest", 800010, "Heidong_open", c.actor->AsBullet()->DamageScale, "");
    }
    // Asked for after the hit, so that push_back is the last action the foe is given here.
    foe->ActionMgr->ChangeAction("push_back");
  }
  if (!isBoss && HasTag(foe, "Fly")) AddBuff(foe, {"3013_delay", 1, 1, c.root});
  // Who resists being moved still takes the hit and the buffs, but keeps its velocity. A boss
  // rises at 25 flat, others at the drawn 20 to 25.
  if (!isFixed) foe->ActorPosition->ForceSetCurrentPhysicsVelocity({side, isBoss ? Fp(25) : rise});
  if (!isBoss) AddBuff(foe, {"3012", 3});
}

void FlingAllUp(ActorCall& c) {
  if (!Trigger(c.root, 3466)) return;
  Scan scan{Box(3, 3)};
  scan.filter.NoPlTag = "Stuff";
  for (const auto& foe : ScanAll(c.actor, scan)) FlingUp(c, foe);
}

// ---- Others

// Who holds the key of a summon that comes from a passive goes on summoning.
bool SummonOnWhenHeld(ActorCall& c) {
  if (!c.root) return false;
  // Allows a tenth less than asked: a pressTime of 1 is met after 0.9. Left out, it is so long
  // that the buff practically never comes.
  const Fp least = c.p.GetFp("pressTime", 999) - Fp::Point1;
  const Ptr<PlayerSkillChain> summon = (*c.root->SkillMgr)[static_cast<int32_t>(PlayerSkillGroup::Summon)];
  const Ref<PlayerSkill> skill = summon ? summon->FirstSkill() : nullptr;
  // A summon that no trigger gave, or none at all, is no reason to stop, hence true.
  if (!skill || skill->SourceTriggerId == 0) return true;
  const Ptr<InputCmdState> key = c.root->Input->GetCmdStatus(InputCmd::Summon);
  // The key must still be down; a long press that has ended doesn't count.
  if (key && key->Pressing && c.root->Input->GetTimeEllaps(key->LastPressTimeStamp) >= least) {
    AddBuff(c.root, {"AutoSummon", 99999, 1, c.root});
  }
  return true;
}

// Pickups give what they carry when they arrive.
bool GiveCarried(ActorJs_base& script) {
  // Name, duration and strength of the buff travel in the parameters of the pickup. A hero who is
  // about to be destroyed gets nothing, and the pickup ends just the same.
  ParamSet& carried = ParamsOf(script.Actor);
  const Ptr<ActorBase> root = RootOf(script.Actor);
  if (!root || root->ActiveState == ActorActivity::WaitDestroy) return true;
  AddBuff(root, {carried.GetS("buff"), carried.GetFp("dur"), carried.GetFp("str"), root});
  return true;
}

}  // namespace

void AddBlessingsBullets(ScriptKinds& k) {
  k["firebullet"].functions["ScanTargetAndChangeAction"] = LockOn;

  // Replaces the whole entry, so it must come before the functions are added, or they would be
  // lost.
  k["darkbullet"] = {.trace = {.ready = 4079}};
  ActorFuncs& f = k["darkbullet"].functions;
  f("CreateBullet_dark", "bullet 800010") = BlastAgain;
  f("AddBuffByTr3463", "buff 34571") = ChainFurthest;
  f("ThrowEnemyUp", "buff 3012") = FlingAllUp;

  k["commonbullet"].functions("CheckAddAutoSummon", "buff AutoSummon") = SummonOnWhenHeld;
  k["addbuffbullet"] = {.trace = {.gone = 4080}, .gone = {GiveCarried}};
  k["hashratebullet"] = {};
}

}  // namespace zarn

/*
 * Connects a buff's carrier with someone or somewhere else: the striker who is healed, the caster
 * at the other end of a visual link, or a stage position to move to. ReviveHero brings a dying
 * hero back and pushes it away through PushBack. Some buffs wait until their stack is high enough
 * for Fires, act once and then remove themselves. The stage handlers read the destination through
 * StageTarget from the caster's "Target" parameter, so it has to be set on the caster beforehand.
 */
#include "app/battle/actor/actor_position.h"
#include "app/battle/level_script/get_var_util.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "app/scripts/runtime/motions.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

// A dying hero falls back, at least so fast.
void PushBack(PlayerObj& hero) {
  Fp2 speed = hero.ActorPosition->CurPhysicsVelocity();
  const Ptr<ActorHitResult> hit = hero.LastBehitResult;
  // A hero who stands still falls the way the blow was facing, but only if that blow landed less
  // than .1 ago.
  if (speed.x == Fp::Zero && hit && hero.Time - hero.LastBehitTimeStamp < .1_fp) speed.x = hit->AttackFace;
  if (hero.BaseID() == 103801) return;
  // Multiplying by side makes upward speed add to the push in both directions. A speed of (-10, 4)
  // gives -15 - 2 = -17, so the hero goes back at 17 to the left; (4, 6) gives 6 + 3 = 9, which is
  // raised to 12. The vertical speed becomes -5 or stays lower.
  const Fp side = MathFp::sign(speed.x), rising = speed.y > Fp::Zero ? speed.y * side * .5_fp : Fp::Zero;
  const Fp back = MathFp::max(MathFp::abs(speed.x * 1.5_fp + rising), 12);
  hero.ActorPosition->ForceSetCurrentPhysicsVelocity({side * back, MathFp::min(speed.y, -5)});
}

void ReviveHero(BuffCall& c) {
  if (!c.player) return;
  // With passive 9106 this revival steps aside and its buff ends shortly.
  if (Trigger(c.player, 9106)) {
    EndSoon(c.buff, .1_fp);
    return;
  }
  ActorAttrMgr& attr = *c.player->Attr;
  // Acts only on a hero at the brink of death, at 1.1 HP or less, with a revival left.
  if (attr.HP() > 1.1_fp || attr.RebornRemain() < 1) return;
  // The heal is a share of the base maximum: a rate of .5 and a maximum of 1000 give 500, passed
  // on as the strength of buff 11362.
  const Fp heal = attr.RebornHpRate() * attr.MaxHpBaseOri();
  c.player->ActionMgr->ChangeAction("dead_backup");
  PushBack(*c.player);
  AddBuff(c.player, {"11362", 2, heal, c.player});
  AddBuff(c.player, {"2208", 6, 9, c.player});
  attr.SetRebornUseCount(attr.RebornUseCount() + 1);
  // Asked again after the use was counted, so the buff ends along with the last revival.
  if (attr.RebornRemain() < 1) EndSoon(c.buff);
}

// The player who has struck last, whatever stands in between.
Ptr<PlayerObj> FindStriker(const Ptr<ActorBase>& attacker) {
  if (const Ptr<PlayerObj> root = AsPlayer(RootOf(attacker))) return root;
  if (const Ptr<PlayerObj> behind = AsPlayer(attacker->TargetMgr->GetLastAttacker())) return behind;
  // Offline the local player is taken as the striker of last resort. Online that could credit the
  // wrong player, so nobody is.
  return PvpDefine::IsOnlineMode() ? nullptr : BattleBase::Cur->PlayerSelf;
}

void HealStriker(BuffCall& c) {
  const Ptr<ActorHitResult> hit = c.player ? c.player->LastBehitResult : nullptr;
  const Ptr<PlayerObj> striker = hit && hit->Attacker ? FindStriker(hit->Attacker) : nullptr;
  if (!striker || Trigger(striker, 8017)) return;
  const Fp heal = c.Str();
  // The ball's look follows the heal: .3 and up, .1 and up, or less. A heal of .2 shows
  // "Common/buff_641_2".
  const char* ball = heal >= .3_fp ? "Common/buff_641" : heal >= .1_fp ? "Common/buff_641_2" : "Common/buff_641_1";
  PlayEffectTowards(striker, ball, {.at = Center(c.actor)});
  // The healing itself is scheduled for 2 later, after the ball has set out.
  Later(striker, 2, "AddHPBuffDelay", {{"num", heal}});
}

void LinkToCaster(BuffCall& c) {
  const auto layer = static_cast<int32_t>(LayerHelper::ESortingLayer::MidEffectBack);
  const Ptr<VFXEffectHub> link = PlayEffect(c.actor, c.p.GetS("FX"), {.layer = layer});
  // Without a caster the effect still plays, but is tied to nobody.
  if (link && c.root) {
    ActorFuncUtils::BindVFXLink(link, c.actor, ActorBindPos::Center, {}, c.root, ActorBindPos::Center, {}, 5);
  }
}

// A stack so high stands for a buff that fires at once.
bool Fires(const BuffCall& c) { return c.Stack() >= 10000; }

// Where the caster wants others to be.
Fp2 StageTarget(const Ptr<PlayerObj>& caster) {
  return BLLInstruction_GetVarUtil::GetPosByPosParam(ParamsOf(caster).GetS("Target"), nullptr);
}

void PullInFront(BuffCall& c) {
  const bool sparesBosses = c.p.GetFp("noboss") == Fp::One;
  // With "noboss" set to 1 bosses stay where they are, unless they carry "weak_boss".
  if (!c.root || (sparesBosses && HasTag(c.actor, "Boss") && !FindBuff(c.actor, "weak_boss"))) return;
  const Fp2 way = Ahead(c.root, {c.Str(), 0}) - c.actor->PositionFp();
  // The motion's x counts along the carrier's facing. A target 3 to the left of a carrier that
  // faces left becomes +3, a move forward.
  StartMotion(c.actor, {AddMotionType::Ease, {way.x * c.actor->DirFp(), way.y}, c.Dur()});
}

}  // namespace

void AddGenericLinks(BuffFuncs& f) {
  f["PlaySceneEffect_FinishedOrTerminated"] = [](BuffCall& c) {
    const std::string effect = c.p.GetS(c.Early() ? "interrupteffect" : "endeffect");
    SceneEffect(effect, EffectPlace(c), EffectScale(c), 0, c.p.GetFp("lifeOverride"));
  };
  f("behit11361", "buff 11362, buff 2208") = ReviveHero;
  f("ShootHPBall", "buff 11381, effect Common/buff_641, effect Common/buff_641_1, effect Common/buff_641_2") = HealStriker;
  f["SkillSetCD"] = [](BuffCall& c) {
    const Fp cd = c.p.GetFp("cd");
    // Without "cdmax" the full cooldown equals the one being set.
    if (c.player) c.player->SkillMgr->SetChainCD(c.p.GetI("chain"), cd, c.p.GetFp("cdmax", cd));
  };
  for (const char* name : {"PlayLinkVFX", "PlayLinkVFXForBuff", "Arboss2LinkVFX", "Arboss2LinkVFXEnd"}) {
    f[name] = LinkToCaster;
  }
  for (const char* name : {"PlayLinkVFXEnd", "PlayLinkVFXEndForBuff"}) {
    f[name] = [](BuffCall& c) { StopEffect(c.actor, c.p.GetS("FX")); };
  }
  f["KillSelf"] = [](BuffCall& c) {
    if (c.player) Vanish(c.player, c.p.GetS("Action"));
  };
  for (const auto& [name, buff] : {std::pair{"AddBuff_3014_eff", "3014_eff"},
                                   {"AddBuff_3014_eff_selka", "3014_eff_selka"},
                                   {"AddBuff_3025_eff", "3025_eff"}}) {
    f[name] = [buff](BuffCall& c) {
      // Until the stack is high enough the buff just waits. Only "3025_eff" also insists on a
      // caster; the others are granted without one.
      if (!Fires(c) || (!c.root && buff == std::string_view("3025_eff"))) return;
      AddBuff(c.actor, {buff, 1, 1, c.root});
      RemoveBuff(c.actor, c.buff->Idx());
    };
  }
  f["SwitchAwake"] = [](BuffCall& c) {
    if (!c.root || !Fires(c)) return;
    c.root->ActionMgr->ChangeAction("awake");
    RemoveBuff(c.actor, c.buff->Idx());
  };
  f("TeleportToStagePos", "buff 2206") = [](BuffCall& c) {
    if (!c.root) return;
    c.actor->SetPositionFp(StageTarget(c.root));
    c.actor->ActionMgr->ChangeAction("reborn");
    AddBuff(c.actor, {"2206", 3, 9, c.actor});
  };
  f["WormHoleToStagePos"] = [](BuffCall& c) {
    if (!c.root) return;
    const std::string buff = c.p.GetS("TargetBuff");
    // An empty "TargetBuff" falls back to "chongdong_2".
    BattleUtilsJs::PlayerWormHoleMove(c.actor, c.root->PositionFp(), StageTarget(c.root), 20, c.root, {},
                                      buff.empty() ? "chongdong_2" : buff);
  };
  f["WormHoleTeleportFix"] = [](BuffCall& c) {
    if (!c.root) return;
    c.actor->SetPositionFp(StageTarget(c.root));
    // The speed is cleared so that the carrier does not drift on from the new place.
    c.actor->ActorPosition->ForceSetCurrentPhysicsVelocity({});
  };
  f["Start_3027"] = PullInFront;
  // The loop above registers these names without saying what they spawn, so that is added here.
  f.Spawn("AddBuff_3014_eff", "buff 3014_eff");
  f.Spawn("AddBuff_3014_eff_selka", "buff 3014_eff_selka");
  f.Spawn("AddBuff_3025_eff", "buff 3025_eff");
}

}  // namespace zarn

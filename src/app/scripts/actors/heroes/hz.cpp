/*
 * Runs the hero's chain: throwing it, flying to it, hanging from it, and dragging or hooking a foe
 * with it. The chain is a bullet that ChainOf looks up by tag at every step, because it may be
 * gone by then. ChooseFlight notes its decision in the parameter SPM_matchdir, which FlyToChain
 * reads later. Hang then starts the rope module kept in ActorJs_hz, and LetGo stops it and ends
 * the chain. The ultimate is separate: its charge is stored under ultraScale and turned into
 * effect sizes by ShowUltra.
 */
#include "app/scripts/actors/heroes/hz.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_replace_mgr.h"
#include "app/battle/player/player_skill.h"
#include "app/battle/player/player_skill_chain.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/scripts/actors/heroes/hero_tools.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/kind_steps.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/vfx/vfx_effect_hub.h"
#include "config/xlsx_fixed_point/skill_activate.h"
#include "engine/anim/particles/particle_system.h"
#include "host/utility/trans_query.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// ---- What is seen of the way it goes

Vector2 SeenWay(Fp2 way) { return PvpDefine::GetVec2Safe(way).Normalized(); }

// The digit of the slanted animations that fit, or 0 for the level ones.
int SlantOf(Vector2 way) {
  // Expects a way of length 1: (.6, .8) gives 9, (0, -1) gives 2. Left and right are treated
  // alike. With abs(x) up to .9, y is at least about .43 up or down, so the final 0 is left for
  // input such as (0, 0).
  if (std::abs(way.x) > 0.9f) return 0;
  return way.y > 0.9f ? 8 : way.y < -0.9f ? 2 : way.y > 0.2f ? 9 : way.y < -0.2f ? 3 : 0;
}

// "1_end": the level animation of that name gives way to the slanted one.
void Slant(const Ptr<PlayerObj>& hero, std::initializer_list<const char*> names, Fp2 way) {
  const int slant = SlantOf(SeenWay(way));
  for (const std::string name : names) {
    const std::string level = "hz_SP_DM6_" + name;
    // The earlier replacement is removed even when the new way is level; otherwise the last slant
    // would stay. For the way (0, 1), the name 1_end turns hz_SP_DM6_1_end into hz_SP_DM8_1_end.
    hero->ReplaceMgr->AnimateReplace.RemoveKey(level);
    if (slant != 0) hero->ReplaceMgr->AnimateReplace.AddItem(level, "hz_SP_DM" + std::to_string(slant) + "_" + name);
  }
}

using HangState = ActorJs_hz_HangAnimController::AnmState;

const ActorJs_hz_HangAnimController::AnmAndTime& LookOf(HangState state) {
  // The order must follow AnmState, whose value is the index; Count has no entry. HangLoop has no
  // name here because hangLoopAnm chooses one by the movement.
  static const ActorJs_hz_HangAnimController::AnmAndTime looks[] = {
      {"", .2_fp}, {"hz_AUAir_j2C_H", .5_fp}, {"hz_AUAir_j2C_Hloop", .2_fp}, {"hz_AUAir_j2C_Hend", .2_fp}};
  return looks[static_cast<size_t>(state)];
}

HangState WantedState(const Ptr<PlayerObj>& player) {
  // The furthest state is asked for first, so skill_times5 wins when several of these buffs are
  // there at once.
  if (FindBuff(player, "skill_times5")) return HangState::AttExit;
  if (FindBuff(player, "skill_times4")) return HangState::AttLoop;
  return FindBuff(player, "hz_skill_times") ? HangState::Att1 : HangState::HangLoop;
}

void PlayLoop(const Ptr<PlayerObj>& player, const std::string& animation) {
  if (player->Renderer()) player->Renderer()->SetCurrentAnimation(animation, true);
}

}  // namespace

ActorJs_hz_HangAnimController::ActorJs_hz_HangAnimController() { FSP_TRACK(4069); }

void ActorJs_hz_HangAnimController::Enter(const Ptr<PlayerObj>& player, AnmState state) {
  CurSt = state;
  // The time starts again even if the same state is entered anew.
  AnimEllaps = {};
  if (state == AnmState::HangLoop) hangLoopAnm(player);
  else PlayLoop(player, LookOf(state).Anm);
}

void ActorJs_hz_HangAnimController::Tick(Ptr<PlayerObj> player, Fp dt) {
  FSP_TRACK(4071, dt);
  AnimEllaps += dt;
  const AnmState wanted = WantedState(player);
  // A later state breaks in at once, while an earlier one waits until the time of the current one
  // is over: Att1 yields to AttLoop immediately, but to HangLoop only after more than .5. When the
  // time is over and the state is unchanged, it is entered again, and so HangLoop keeps adapting
  // to the movement.
  if (CurSt < wanted || AnimEllaps > LookOf(CurSt).Time) Enter(player, wanted);
}

void ActorJs_hz_HangAnimController::hangLoopAnm(Ptr<PlayerObj> player) {
  FSP_TRACK(4074);
  const Vector2 way = SeenWay(player->ActorPosition->CurPhysicsVelocity());
  // SlantOf gives 0 for a level way, so level movement is picked out beforehand as 6. A 0 that
  // remains means no clear direction, and then the running animation goes on.
  const int slant = std::abs(way.x) > 0.9f ? 6 : SlantOf(way);
  if (slant != 0) PlayLoop(player, "hz_SP_DM" + std::to_string(slant) + "_2");
}

bool ActorJs_hz::checkMonsterCanBeDrag(Ptr<PlayerObj> monster) {
  FSP_TRACK(4077);
  using enum ActorAttrResistance;
  // Either resistance forbids dragging, and so does an armour type above 7. Invincibility of level
  // 1 or more forbids it only for a monster tagged Boss; others can still be dragged.
  return !monster->Attr->GetResistance(FixPosition) && !monster->Attr->GetResistance(NoBeGrab) &&
         monster->GetArmorType() <= 7 && (monster->GetInvincipalLevel() < 1 || !HasTag(monster, "Boss"));
}

ActorBattleModule_RopeHingeAndDynamicMove& ActorJs_hz::Rope() {
  // The module is made and registered at first use, so this also works after Renew has dropped the
  // reference.
  if (!m_RopeDyna) {
    m_RopeDyna = MakeRef<ActorBattleModule_RopeHingeAndDynamicMove>();
    Actor->BattleModuleManager->RefModule(m_RopeDyna);
  }
  return *m_RopeDyna;
}

namespace {

bool MakeRope(ActorJs_base& script) {
  const auto hero = Cast<ActorJs_hz>(&script);
  // Clearing the manager takes the old rope out of it. The reference has to go as well, or Rope
  // would return a module that the manager no longer holds.
  hero->Actor->BattleModuleManager->Clear();
  hero->m_RopeDyna = nullptr;
  hero->Rope();
  return true;
}

Ptr<BulletObj> ChainOf(const ActorCall& c) {
  // HookMarked gives its bullet the same tag, so the steps built on this find a hooked chain as
  // well as a thrown one.
  const auto chains = OwnBullets(c.player, "hzbullet", "hz_spchain");
  return chains.empty() ? nullptr : chains.front();
}

Ptr<BulletObj> ThrowPart(const ActorCall& c, const std::string& action, Fp2 from, Fp2 way, const std::string& tag) {
  const Ptr<BulletObj> part = Shoot(c.player, {10140101, action, from, way, 1, LastSkill(c.player)});
  AddTag(part, tag);
  return part;
}

// ---- The charge of the ultimate

void ShowUltra(ActorCall& c) {
  const std::string name = c.p.GetS("fx"), side = c.p.GetS("fxside");
  Fp2 at = c.actor->PositionFp();
  BattleUtils::SnapToGround(at, 10);
  const Ptr<VFXEffectHub> effect = PlayEffect(c.actor, name, {at});
  if (!effect) return;
  // ChargeUltra stores its value without an upper limit, hence the clamp. A scale of .5 makes wide
  // 2.5, so snake02 gets a radius of 3.25 and a rate of 12.5. If nothing was stored, .1 is used.
  const Fp scale = MathFp::clamp(ParamsOf(c.actor).GetFp(ultraScale, Fp::Point1), 0, 1);
  const float wide = 3 * PvpDefine::GetFloatSafe(scale) + 1;
  struct Part {
    const char* name;
    float radius, rate;  // 0: as it is
  };
  for (const Part& part : {Part{"snake02", 1.3f, 5},
                           {"snake03", 1.3f, 5},
                           {"Sharp01", 1.5f, 20},
                           {"smoke01", 0.5f, 0},
                           {"smoke02", 1, 0},
                           {"smoke03", 1, 10},
                           {"lizi01", 1.2f, 0}}) {
    const auto particles = TransQuery::Query<ParticleSystem>(&effect->transform(), part.name);
    // An effect that lacks one of these parts just goes without it.
    if (!particles) continue;
    particles->shape.radius = part.radius * wide;
    if (part.rate > 0) particles->emission.rateOverTime = part.rate * wide;
  }
  if (const auto haze = TransQuery::QueryTransform(&effect->transform(), "Rafract01")) {
    haze->SetLocalScale({16 * wide, 5, 1});
  }
  // The side effects move outwards with the charge, from 1.5 on either side at scale 0 to 6 at
  // scale 1; .5 gives 3.75.
  const Fp apart = 4.5_fp * scale + 1.5_fp;
  for (const Fp x : {-apart, apart}) PlayEffect(c.actor, side, {at + Fp2{x, 0}});
}

// ---- Throwing the chain

void ThrowChain(ActorCall& c) {
  const Fp2 aim = HzChain::Aim(c.actor), offset{c.p.GetFp("offset_x"), c.p.GetFp("offset_y")};
  const Fp reach = c.p.GetFp("offset_dir", Fp::Point5);
  // The point is given relative to the hero, with x pointing forwards, so the aim's x is
  // multiplied by the facing. Facing left (-1) with the aim (-1, 0), a reach of .5 and no offsets,
  // it is (1, 1): forwards, not behind.
  const Fp2 from = c.actor->TransformPointToGlobal(
      {.5_fp + aim.x * c.actor->DirFp() * reach + offset.x, Fp::One + aim.y * reach + offset.y});
  // Without an aim the chain flies straight ahead.
  const Fp2 way = aim == Fp2{} ? Fp2{c.actor->DirFp(), 0} : aim;
  const Ptr<BulletObj> gate = ThrowPart(c, "spchainGate", from, way, "hz_spchaingate");
  const Ptr<BulletObj> chain = ThrowPart(c, "spchain", from, way, "hz_spchain");
  if (gate && chain) HzChain::Link(chain, "Role/Hzm/hz_chain_01", gate, ActorBindPos::Center);
}

bool StartChainOrNext(ActorCall& c) {
  if (!c.player) return false;
  // True while a chain is out. Without one, the skill whose order is one higher is looked for and
  // started instead, so order 2 leads to 3, and the result is false.
  if (ChainOf(c)) return true;
  if (const Ptr<PlayerSkill> skill = ObjectIn<PlayerSkill>(c.obj)) {
    skill->Owner->FindAndStartSkillFromMidByOrder(skill->SkillActivate->Order() + 1);
  }
  return false;
}

Fp AngleBetween(Fp2 a, Fp2 b) {
  const Fp apart = MathFp::abs(ActorUtil::DeltaPos2Angle(a.x, a.y) - ActorUtil::DeltaPos2Angle(b.x, b.y));
  // The shorter way round counts: directions 340 degrees apart are really 20 apart.
  return MathFp::min(apart, Fp(360) - apart);
}

void StopChain(const Ptr<BulletObj>& chain) {
  const std::string action = chain->ActionMgr->CurrentActionName();
  // A chain in flight goes to spchainStop0; one that is already stopping or has hit enters its own
  // action again. In any other action it is left alone.
  if (action == "spchain" || action == "spchainStop0") chain->ActionMgr->ChangeAction("spchainStop0");
  if (action == "spchainStop" || action == "spchainHit") chain->ActionMgr->ChangeAction(action);
}

bool ChooseFlight(ActorCall& c) {
  const Fp speed = c.p.GetFp("inputMove");
  if (!c.player) return false;
  const Ptr<BulletObj> chain = ChainOf(c);
  if (!chain) return true;
  c.actor->TargetMgr->SetTarget(chain);
  StopChain(chain);
  const Fp2 aim = Steering(c.actor), way = chain->PositionFp() - c.actor->PositionFp();
  c.actor->SetDirFp(MathFp::sign(way.x));
  // The hero flies if the player steers within 25 degrees of the chain, or if the chain is less
  // than 2 away on both axes: at (1.5, -1) the steering doesn't matter. Otherwise the hero gets
  // the given speed in the steered direction, which without steering means a standstill.
  const bool flies = AngleBetween(way, aim) < 25 || MathFp::maxabscomponent(way) < 2;
  ParamsOf(c.actor).Set("SPM_matchdir", flies ? 1 : 0);
  if (!flies) c.actor->ActorPosition->ForceSetCurrentPhysicsVelocity(aim * Fp2(speed));
  return true;
}

// ---- Flying to it

bool FlyToChain(ActorCall& c, bool onlyIfChosen) {
  if (!c.player) return false;
  const Ptr<BulletObj> chain = ChainOf(c);
  // With onlyIfChosen the flight needs the 1 that ChooseFlight has stored. True means that nothing
  // was changed.
  if (!chain || (onlyIfChosen && ParamsOf(c.actor).GetI("SPM_matchdir") != 1)) return true;
  c.actor->TargetMgr->SetTarget(chain);
  // The slant is set before SPM1 is entered, so that the action finds the replaced animations from
  // its start.
  Slant(c.player, {"1", "1_end"}, chain->PositionFp() - c.actor->PositionFp());
  c.actor->ActionMgr->ChangeAction("SPM1");
  return false;
}

bool SayWhereItFlies(ActorCall& c) {
  if (!c.player) return false;
  const Ptr<BulletObj> chain = ChainOf(c);
  if (!chain || !c.actor->ActorModel) return true;
  // Both ways have length 1, so the product is a cosine: above .9 the player steers towards the
  // chain, below -.9 away from it. Everything between, including no steering, plays the second
  // sound.
  const float along = SeenWay(chain->PositionFp() - c.actor->PositionFp()).Dot(SeenWay(c.actor->Input->GetMoveDirSimple()));
  c.actor->ActorModel->PlayAudio(along > 0.9f    ? "vo_hz_SPM_start_01"
                                 : along < -0.9f ? "vo_hz_SPM_start_03"
                                                 : "vo_hz_SPM_start_02");
  return true;
}

// ---- Hanging from it

void Hang(ActorCall& c) {
  if (!c.player) return;
  const Ptr<BulletObj> chain = ChainOf(c);
  // The chain may have ended before the hero got there; then it falls instead of hanging.
  if (!chain) {
    c.actor->ActionMgr->ChangeAction("drop");
    return;
  }
  const Fp speed = c.p.GetFp("InputSpeedR", 1), length = c.p.GetFp("InputLenR", 1);
  const Fp least = c.p.GetFp("MinBindLen", 1), most = c.p.GetFp("MaxBindLen", 5);
  const Fp elastic = c.p.GetFp("Ellastic", 10), bias = c.p.GetFp("EllasticLenBias", 10);
  const Fp gravity = c.p.GetFp("ManualGravity", -30);
  const Fp idleTime = c.p.GetFp("NoInputBreakTime", 9999), idleSpeed = c.p.GetFp("LowSpeedBreak", 1);
  const std::string idleAction = c.p.GetS("BreakChangeAction");
  chain->ActionMgr->ChangeAction("spchainHang");
  c.actor->TargetMgr->SetTarget(chain);
  auto& rope = c.As<ActorJs_hz>()->Rope();
  // The settings are written after Start, so nothing that Start does to them can last. All of them
  // are written at each hang, and none is left over from the one before.
  rope.Start(chain, 2);
  rope.InputControlSpeedR = speed;
  rope.InputControlLenR = length;
  rope.MinBindLen = least;
  rope.MaxBindLen = most;
  rope.Ellastic = elastic;
  rope.EllasticLenBias = bias;
  rope.ManualGravity = gravity;
  rope.NoInputBreakTime = idleTime;
  rope.LowSpeedBreak = idleSpeed;
  rope.BreakChangeAction = idleAction;
}

bool LetGo(ActorCall& c) {
  if (!c.player) return true;
  // The rope is attached to the chain bullet, so it is stopped before that bullet is ended.
  c.As<ActorJs_hz>()->Rope().Stop();
  c.actor->ActionMgr->ChangeAction("SPM_Hend");
  if (const Ptr<BulletObj> chain = ChainOf(c)) chain->DeactivateOnDeadEnd();
  Slant(c.player, {"2_end"}, c.actor->ActorPosition->CurPhysicsVelocity());
  return false;
}

// ---- Whom it has struck

void DragToHero(ActorCall& c) {
  const Ptr<BulletObj> chain = ChainOf(c);
  const Ptr<PlayerObj> monster = chain ? AsPlayer(chain->TargetMgr->GetDefaultTarget()) : nullptr;
  if (!monster) return;
  // A target that can't be dragged makes the chain explode, and the hero gets no GrabSucc event.
  if (!ActorJs_hz::checkMonsterCanBeDrag(monster)) {
    chain->ActionMgr->ChangeAction("spchainExplo");
    return;
  }
  // The drag leads to whomever the moved actor aims at, so the hero must be the monster's target
  // before the motion starts.
  monster->TargetMgr->SetTarget(c.player);
  monster->ActionMgr->ChangeAction("push_back");
  AddMotionData drag = HzChain::Drag(2.5_fp, 10, 20);
  drag.InheriteRemainingSpeedWhenMotionEnds = true;
  StartMotion(monster, drag);
  AddBuff(monster, {"nogravity_change", 2});
  chain->ActionMgr->ChangeAction("spchainDrag");
  c.player->TriggerMgr->NotifyEvent(PlayerBattleTriggerType::GrabSucc, "", c.obj, c.player);
}

bool CanThrow(ActorCall& c) {
  const Ptr<BulletObj> chain = ChainOf(c);
  // Without a chain nothing stands in the way. With one, its target must be draggable and less
  // than .5 behind the hero: facing left, a monster .3 to the right gives -.3 and passes, one at
  // .6 gives -.6 and fails.
  if (!chain) return true;
  const Ptr<PlayerObj> monster = AsPlayer(chain->TargetMgr->GetDefaultTarget());
  return monster && ActorJs_hz::checkMonsterCanBeDrag(monster) &&
         (monster->PositionFp().x - c.actor->PositionFp().x) * c.actor->DirFp() > -.5_fp;
}

Ptr<ActorBase> FindHooked(const ActorCall& c) {
  Scan scan{Box(99, 99)};
  scan.filter.ReqBuff = "hz_ad3hit";
  return ScanOne(c.player, scan);
}

void HookMarked(ActorCall& c) {
  const Ptr<ActorBase> foe = FindHooked(c);
  if (!foe) return;
  const Fp face = c.actor->DirFp();
  // This chain begins at the foe and is drawn to the hero, while ThrowChain links its chain to a
  // gate bullet.
  const Ptr<BulletObj> chain = ThrowPart(c, "spchainHit", HitCenter(foe), {face, face}, "hz_spchain");
  if (!chain) return;
  chain->TargetMgr->SetLastHit(foe);
  chain->TargetMgr->SetTarget(foe);
  HzChain::Link(chain, "Role/Hzm/hz_chain_01", c.actor, ActorBindPos::BehitBoxCenter);
  HzChain::Flash(c.actor, "Role/Hzm/hz_chain_08", chain->PositionFp(), HitCenter(c.actor) - Center(chain),
                 {{"smoke01", 10}});
}

}  // namespace

void AddHeroesHz(ScriptKinds& k) {
  k["hz"] = {.trace = {.born = 4090, .ready = 4091, .gone = 4092},
             .born = {HeroBirth},
             .ready = {MakeRope, SpecialKeys},
             .gone = {ClearToKept}};
  // The assignment above replaces the whole entry, so the functions have to be added after it.
  ActorFuncs& f = k["hz"].functions;
  f["HitAddMP"] = SlideToHeight;
  // Without this a new charge would begin with the scale of the one before.
  f["ExpandWarnStart"] = [](ActorCall& c) { ParamsOf(c.actor).Set(ultraScale, 0); };
  f["ExpandWarn"] = ChargeUltra;
  f("Create_spchain", "bullet 10140101") = [](ActorCall& c) { return c.player && (ThrowChain(c), true); };
  f["SPM_start_check"] = StartChainOrNext;
  f["SPM_chainBulletStop"] = ChooseFlight;
  // The same flight is offered twice: here only if ChooseFlight decided for it, and in
  // SPM_chainMoveStartOnTimeEnd in any case as long as the chain exists.
  f["SPM_chainMoveStartMatchDir"] = [](ActorCall& c) { return FlyToChain(c, true); };
  f["SPM_chainMoveStartAudio"] = SayWhereItFlies;
  f["SPM_chainMoveStartOnTimeEnd"] = [](ActorCall& c) { return FlyToChain(c, false); };
  f["SPM_hangStart"] = Hang;
  f["SPM_hangEnd"] = LetGo;
  f("DragMonsterToCaster", "buff nogravity_change") = DragToHero;
  f["DeleteChainBulletIfNotHang"] = [](ActorCall& c) {
    if (c.actor->ActionMgr->LastActionChangeParams.Name == "SPM_hang") return;
    for (const auto& chain : OwnBullets(c.player, "hzbullet", "hz_spchain")) chain->DeactivateOnDeadEnd();
  };
  // Every call counts as .05, whatever time has really passed, so the animation times hold only if
  // it is called at that pace.
  f["SPM_hangAnimate"] = [](ActorCall& c) { c.As<ActorJs_hz>()->m_HangAnimController.Tick(c.player, Fp::Point05); };
  f["UltraFXScale"] = ShowUltra;
  f["AtkD3_CheckCreateChain"] = [](ActorCall& c) { return static_cast<bool>(FindHooked(c)); };
  f("aD3_CreateChain", "bullet 10140101") = HookMarked;
  f["Throw_CheckSkill"] = CanThrow;
}

}  // namespace zarn

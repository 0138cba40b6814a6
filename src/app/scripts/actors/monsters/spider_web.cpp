/*
 * Runs the elite spider's web, from aiming to the bite. DetermineAttachRayDir stores a direction,
 * RayCastAndDetermineStickTarget casts along it and holds the first prey, UpdateDrag pulls it in
 * while OnDraggingPlayer decides when that ends, and DragMonsterToSelf sets it beside the spider.
 * These calls share the held prey, the drag radius and the drag timer in the script object.
 * ReleaseAttachedTarget resets all three and is the way out whenever the prey is lost.
 */
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/action/items/effect_items.h"
#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/player_grab.h"
#include "app/scripts/actors/monsters/spider.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/kind_families.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/places.h"
#include "app/vfx/vfx_effect_hub.h"
#include "app/vfx/vfx_manager.h"
#include "math/physics/physics_utility.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

constexpr auto webLayer = LayerHelper::ESortingLayer::MidEffectBack;
constexpr CollisionFilter webWalls = CollisionFilter::Solid | CollisionFilter::AirWall;

// Empties the handle even when there is no effect manager, so it may be called on a line that was
// never started or is already stopped.
void StopLine(PlayingEffect& line) {
  if (const auto effects = Moxa::VFX::VFXManager::Instance(); effects && line) effects->StopEffect(line);
  line = {};
}

// The kill mode decides how long a line lasts: the one that holds prey stays across changes of
// action, the others end with the action that drew them. Without an effect manager the result is
// empty, so callers check it.
Ptr<VFXEffectHub> StartLine(const Ptr<ActorBase>& spider, ActorBindPos bind, EffectKillMode ends) {
  const Ptr<ActorEffectMgr> effects = spider->EffectMgr();
  if (!effects) return {};
  const auto line = MakeRef<EffectObjectData>();
  line->NameEx.Set("Monster/Grimhold/zz_elite_02");
  line->BindPos = bind;
  line->BindDirType = ActorEffectDirType::LockDirRight;
  line->Layer = webLayer;
  line->KillMode = ends;
  return effects->StartActionEffect(line);
}

// CastWeb adds this buff, ReleaseAttachedTarget removes it and IsHeld asks for it, so all three
// must use the same name.
constexpr const char* caught = "zz_web_limit_move";

// By another web or by somebody's arms. Two that pull would tear their prey about.
bool IsHeld(PlayerObj& actor) { return actor.BuffMgr->BuffExist(caught) || actor.Grab->IsGrabbed(); }

// Spiders that share leave those alone whom somebody holds, and their own kind.
bool Shares(const ActorCall& c) { return c.p.GetI("sharesPrey") > 0; }

// Heroes and monsters that a web can hold.
Ptr<PlayerObj> PreyIn(const RaycastHit2DWarp& hit, const Ptr<ActorBase>& spider, bool shares) {
  const Ptr<BehitBox> box = hit.collider ? hit.collider->GetComponent<BehitBox>() : nullptr;
  const Ptr<ActorBase> owner = box ? box->Owner : nullptr;
  // Drops hits without an owner, the spider's own box and anybody with an armour type above 0.
  if (!owner || owner == spider || owner->GetArmorType() > 0) return {};
  const Ptr<PlayerObj> prey = HasTag(owner, "InteractOnly", "NoRaycast", "Boss") ? Ptr<PlayerObj>() : AsPlayer(owner);
  // Faction and hold matter only to spiders that share. The others can catch their own kind too,
  // which ActOnPrey handles as a case of its own.
  return prey && shares && (prey->Faction == spider->Faction || IsHeld(*prey)) ? Ptr<PlayerObj>() : prey;
}

// Takes the limit in nearest and narrows it with each prey found, so the order of the hits doesn't
// matter. With a wall at 8 and prey at 9, 6 and 4, the first is skipped, the second taken and the
// third wins.
Ptr<PlayerObj> FirstInRay(const Ptr<ActorBase>& spider, Fp2 way, Fp length, Fp nearest, bool shares) {
  std::array<RaycastHit2DWarp, 8> hits;
  const int count = PhysicsUtility::RaycastBehitBox(Center(spider), way, hits, length,
                                                    static_cast<int32_t>(LayerHelper::LayerMaskEx::BehitBox));
  Ptr<PlayerObj> prey;
  // Caps the count at the size of the buffer, so that the span can't reach past it.
  for (const RaycastHit2DWarp& hit : std::span(hits).first(static_cast<size_t>(MathFp::min(count, 8)))) {
    if (hit.distance >= nearest) continue;
    const Ptr<PlayerObj> found = PreyIn(hit, spider, shares);
    // A rejected hit doesn't narrow the limit, so somebody who can't be caught doesn't shield the
    // prey behind.
    if (!found) continue;
    prey = found;
    nearest = hit.distance;
  }
  return prey;
}

void AimWeb(ActorCall& c) {
  const auto self = c.As<ActorJs_zz_elite>();
  // While prey is held, the direction of the cast that caught it stays.
  if (self->m_attachedActor) return;
  const Ptr<ActorBase> target = c.actor->TargetMgr->GetDefaultTarget();
  self->m_attachRayDir = target ? MathFp::normalizesafe(Center(target) - Center(c.actor)) : Fp2(c.actor->DirFp(), 0);
}

// It holds the nearest one before any wall.
void CastWeb(ActorCall& c) {
  const Fp length = c.p.GetFp("castLength", 1), time = c.p.GetFp("dragTimeTotal");
  const auto self = c.As<ActorJs_zz_elite>();
  if (self->m_attachedActor) return;
  const Fp2 from = Center(c.actor), way = self->m_attachRayDir;
  const RaycastHit2DWarp wall = Probe(from, way, length, webWalls);
  // Without a wall the limit lies far beyond any usual cast, so the length of the ray alone
  // decides.
  const Ptr<PlayerObj> prey = FirstInRay(c.actor, way, length, wall ? wall.distance : Fp(999999), Shares(c));
  Fp2 end = wall ? wall.point : from + way * Fp2(length);
  if (prey) {
    AddBuff(prey, {caught, time, Fp::Point5, c.actor});
    end = Center(prey);
    self->StickToTarget(prey);
  } else {
    // Nobody is held at this point, so this clears old lines and resets the radius and the timer.
    self->ReleaseAttachedTarget();
  }
  // Must follow the two branches above, since both stop m_tempCatchVfx and would cut a line drawn
  // earlier. With prey no web end is drawn on a wall.
  self->GenerateWebLineFx(self->m_tempCatchVfx, from, end, 1, true, prey);
  Shoot(c.actor, {3551, "zz_elite_sound_dragtip", end, {1, 0}, 0});
}

// Picks an action by who was caught. Of another faction only the main hero counts, of the spider's
// own only a monster that isn't a boss; for the rest the action stays. The result is false in
// every case, so it says nothing about success.
bool ActOnPrey(ActorCall& c) {
  const std::string hero = c.p.GetS("validAction", "stand"), monster = c.p.GetS("enemyAction", "stand");
  const Ptr<PlayerObj> prey = c.As<ActorJs_zz_elite>()->m_attachedActor;
  if (!prey) return false;
  if (prey->Faction != c.actor->Faction) {
    if (prey->PlayerObjType == PlayerObjType::MainHero) c.actor->ActionMgr->ChangeAction(hero);
  } else if (prey->PlayerObjType == PlayerObjType::Monster && !HasTag(prey, "Boss")) {
    c.actor->ActionMgr->ChangeAction(monster);
  }
  return false;
}

// Prey without a current action counts as None, and so as heavy in ReelIn and as not flying in
// PullBeside.
FlyinType FlightOf(const Ptr<PlayerObj>& prey) {
  const Ptr<GameActionLogic> action = prey->ActionMgr->CurrentAction;
  return action ? action->Flyin : FlyinType::None;
}

// Whoever stays within the radius isn't pulled, but it shrinks.
void ReelIn(ActorCall& c) {
  const Fp time = c.p.GetFp("dt"), shrink = c.p.GetFp("distRadiusDecrease") * time;
  const Fp strength = c.p.GetFp("hardDragRatio");
  const bool turns = c.p.GetI("changeDir") > 0;
  const auto self = c.As<ActorJs_zz_elite>();
  const Ptr<PlayerObj> prey = self->m_attachedActor;
  if (!prey) return;
  const Fp2 way = At(c.actor, ActorBindPos::Origin) - At(prey, ActorBindPos::Origin), distance = MathFp::abs(way);
  // The way points from the prey to the spider, so a positive product means that the spider has
  // its back to the prey. With prey on the right and the spider facing left, both factors are
  // negative and it turns.
  if (turns && way.x * c.actor->DirFp() > 0) c.actor->SetDirFp(-c.actor->DirFp());
  if (distance.x <= 1 && distance.y <= 1) return;
  // Only the horizontal distance is held against the radius; height alone never causes a pull.
  const Fp excess = distance.x - self->m_distRadius;
  if (excess <= 0) {
    self->m_distRadius -= shrink;
    return;
  }
  // The pull grows faster than the excess, up to double strength at 4. With a ratio of 0.5, an
  // excess of 2 gives 2 * 0.75 = 1.5 and an excess of 4 gives 4 * 1 = 4.
  const Fp pull = excess * (strength + strength * MathFp::clamp(excess / 4, Fp::Zero, Fp::One));
  const Fp2 towards = MathFp::normalize(way);
  const FlyinType flight = FlightOf(prey);
  const bool isHeavy = flight == FlyinType::None || flight == FlyinType::GNoDropEnd;  // never pulled upwards
  AddMotionData motion;
  motion.MotionType = AddMotionType::Ease;
  motion.EaseMode = MotionEaseMode::EaseInOut;
  motion.IsGlobalDelta = true;
  motion.DurationEx = time;
  motion.DeltaX = towards.x * pull;
  motion.DeltaY = towards.y > 0 && isHeavy ? Fp::Zero : towards.y * pull;
  StartMotion(prey, motion);
  // While the prey is being pulled the radius shrinks at half the rate.
  self->m_distRadius -= shrink * Fp::Point5;
}

// True means that the drag goes on or that nobody is held; false means that this call has chosen
// another action. Prey that has come near stays attached, because PullBeside still needs it.
bool WatchPrey(ActorCall& c) {
  const Fp time = c.p.GetFp("dt"), most = c.p.GetFp("dragTimeTotal");
  const std::string closeAction = c.p.GetS("closeAction", "stand"), highAction = c.p.GetS("yDistAction", "lift_up");
  const auto self = c.As<ActorJs_zz_elite>();
  const Ptr<PlayerObj> prey = self->m_attachedActor;
  if (!prey) return true;
  const Fp2 from = Center(c.actor), sight = Center(prey) - from;
  const RaycastHit2DWarp wall = Probe(from, MathFp::normalizesafe(sight), MathFp::length(sight), webWalls);
  // The web breaks when a wall comes between, when the drag has lasted longer than dragTimeTotal,
  // or, for spiders that share, when somebody grabs the prey.
  if (wall || self->m_dragTimer > most || (Shares(c) && prey->Grab->IsGrabbed())) {
    self->ReleaseAttachedTarget();
    c.actor->ActionMgr->ChangeAction("stand");
    return false;
  }
  const Fp2 distance = MathFp::abs(At(prey, ActorBindPos::Origin) - At(c.actor, ActorBindPos::Origin));
  if (distance.x > 2.5_fp) {
    // Time counts only while the prey is more than 2.5 away to the side.
    self->m_dragTimer += time;
    return true;
  }
  // Prey at about the same height gets the close action. Higher or lower prey gets the other one,
  // which then rests.
  if (distance.y <= 1) c.actor->ActionMgr->ChangeAction(closeAction);
  else self->ActAndRest(highAction);
  return false;
}

// To a place right beside the spider. Who stands there already is attacked.
bool PullBeside(ActorCall& c) {
  const Fp time = c.p.GetFp("duration", 1), offset = c.p.GetFp("offset", 1);
  const std::string attack = c.p.GetS("atkAction", "stand");
  const Ptr<PlayerObj> prey = c.As<ActorJs_zz_elite>()->m_attachedActor;
  if (!prey) {
    c.actor->ActionMgr->ChangeAction("stand");
    return false;
  }
  const Fp2 spider = At(c.actor, ActorBindPos::Origin), from = At(prey, ActorBindPos::Origin);
  const Fp side = MathFp::sign(from.x - spider.x);
  const Fp2 way{spider.x + side * offset - from.x, spider.y - from.y};
  // The limits are measured to the place beside the spider, not to the spider. With an offset of
  // 1, prey at 5 to the right has to move by -4 and is pulled, while at 2.5 it is only -1.5 and
  // the attack starts.
  if (MathFp::abs(way.x) < offset * 2 && MathFp::abs(way.y) < 1) {
    // A side of 0 means both stand at the same x, and the spider keeps its facing, since 0 is no
    // direction.
    if (side != 0) c.actor->SetDirFp(side);
    c.actor->ActionMgr->ChangeAction(attack);
    return false;
  }
  // These end 0.05 before the motion does, while the two below last for the whole of it.
  for (const char* id : {"3003", "3003_NoPlaform", "nogravity"}) AddBuff(prey, {id, time - Fp::Point05, 1, c.actor});
  for (const char* id : {"3012", "zz_web_strong_control"}) AddBuff(prey, {id, time, 1, c.actor});
  const FlyinType flight = FlightOf(prey);
  const bool isFlying = flight == FlyinType::NoGNoDropEnd || flight == FlyinType::NoGWithDropEnd;
  AddMotionData motion;
  // Fliers are drawn in a straight line. Others go in an arc with a middle offset of 2.5 and keep
  // their remaining speed when it ends.
  motion.MotionType = isFlying ? AddMotionType::Linear : AddMotionType::ParabFix;
  motion.DeltaX = way.x;
  motion.DeltaY = way.y;
  motion.DurationEx = time;
  motion.IsGlobalDelta = true;
  motion.CanInterrupt = false;
  if (!isFlying) motion.MidOffsetY = 2.5_fp;
  motion.InheriteRemainingSpeedWhenMotionEnds = !isFlying;
  StartMotion(prey, motion);
  return true;
}

void BiteGrabbed(ActorCall& c) {
  const Fp delay = c.p.GetFp("delay", 1), heal = c.p.GetFp("addHp", Fp::Point2);
  if (!c.player) return;
  const List<Ptr<PlayerObj>> grabbed = c.player->Grab->Grabbings;
  for (const auto& prey : grabbed) {
    if (!prey) continue;
    if (prey->PlayerObjType == PlayerObjType::Monster && HasTag(prey, "Monster")) {
      // Ends 0.02 before the bite buff: with a delay of 1 it lasts 0.98.
      AddBuff(prey, {"1108", delay - Fp::Point02, 1, c.actor});
    }
    AddBuff(prey, {"zz_elite_delay_bite", delay, heal, c.actor});
  }
}

// Undoes at the end what birth and the web set up: the prey is let go and the aims are given back
// to the module manager.
bool LetGo(ActorJs_base& script) {
  const auto self = Cast<ActorJs_zz_elite>(&script);
  self->ReleaseAttachedTarget();
  for (const auto& aim : self->parabAims) script.Actor->BattleModuleManager->UnrefModule(aim);
  return true;
}

}  // namespace

// Brings the state back to that of a fresh spider. It only forgets the prey and the effects;
// taking the buff off and stopping the lines is left to ReleaseAttachedTarget, which LetGo calls.
void ActorJs_zz_elite::Renew() {
  ActorJs_aiming::Renew();
  m_attachedActor = {};
  m_attachRayDir = m_fallTargetPos = m_liftUpTargetPos = {};
  m_distRadius = 99;
  m_dragTimer = 0;
  m_tempCatchVfx = m_catchLinkVfx = m_liftLinkVfx = m_linkEndVfx = {};
}

void ActorJs_zz_elite::ReleaseAttachedTarget() {
  FSP_TRACK(3355);
  // The web end in m_linkEndVfx isn't among these; it runs out by its lifetime or is stopped by
  // ClearLinkEndFx.
  for (auto* line : {&m_catchLinkVfx, &m_liftLinkVfx, &m_tempCatchVfx}) StopLine(*line);
  // Comes before the prey is forgotten, since afterwards nobody would know whose buff to remove.
  RemoveBuff(m_attachedActor.Get(), caught);
  m_attachedActor = {};
  m_distRadius = 99;
  m_dragTimer = 0;
}

void ActorJs_zz_elite::ActAndRest(const std::string& action) {
  const Ptr<ActorBase> spider = Actor;
  // The countdown is set to 0 first so that it doesn't hold back the change, and to 3 afterwards
  // so that the same action can't follow at once.
  spider->ActionCountDown->SetCountDown(action, 0);
  spider->ActionMgr->ChangeAction(action);
  spider->ActionCountDown->SetCountDown(action, 3);
}

void ActorJs_zz_elite::StickToTarget(Ptr<PlayerObj> target) {
  FSP_TRACK(3354, Ptr<ActorBase>(target));
  StopLine(m_catchLinkVfx);
  StopLine(m_tempCatchVfx);
  m_catchLinkVfx = StartLine(Actor, ActorBindPos::Center, EffectKillMode::OnActorDestroy);
  if (m_catchLinkVfx) {
    m_catchLinkVfx->SetSortingLayer(static_cast<int32_t>(webLayer), 9999);
    ActorFuncUtils::BindVFXLink_ChainStyle(m_catchLinkVfx, Actor, ActorBindPos::Center, {}, target, ActorBindPos::Center,
                                           {});
  }
  m_attachedActor = target;
  // Starts at the present distance, so there is hardly any pull at first. It sets in as UpdateDrag
  // shrinks the radius.
  m_distRadius = MathFp::distance(Center(Actor), Center(target));
  m_dragTimer = 0;
}

// The lifetime holds only for the web end; the line itself lasts until the action changes. With a
// target no end is made, and m_linkEndVfx keeps what it had.
void ActorJs_zz_elite::GenerateWebLineFx(PlayingEffect& line, Fp2 from, Fp2 to, Fp lifeTime, bool makeWebEnd,
                                         const Ptr<ActorBase>& target) {
  FSP_TRACK(3356, from, to, lifeTime, makeWebEnd);
  StopLine(line);
  if (makeWebEnd && !target) {
    const Fp angle = ActorUtil::DeltaPos2Angle(to.x - from.x, to.y - from.y);
    m_linkEndVfx = SceneEffect("Monster/Grimhold/zz_elite_03", to, {1, 1}, angle, lifeTime);
  }
  line = StartLine(Actor, ActorBindPos::Origin, EffectKillMode::OnActionChange);
  if (!line) return;
  const Vector3 end{static_cast<float>(to.x), static_cast<float>(to.y), 0};
  ActorFuncUtils::BindVFXLink_ChainStyle(line, Actor, ActorBindPos::Center, {}, {}, ActorBindPos::Center, end, true);
}

void AddMonstersSpiderWeb(ScriptKinds& k) {
  ScriptKind& spider = k["zz_elite"];
  spider = {.trace = {.map = 3357, .born = 3350, .gone = 3351}, .gone = {LetGo}};
  spider.born = {[](ActorJs_base& script) {
    // The only aim added here, and the one that ShowAim and StopAim take by index 0.
    AddAim(*Cast<ActorJs_aiming>(&script), {.up = webWalls, .down = webWalls, .layer = webLayer});
    return true;
  }};
  spider.functions["DetermineAttachRayDir"] = AimWeb;
  spider.functions("RayCastAndDetermineStickTarget", "bullet 3551") = CastWeb;
  spider.functions["SwitchToActionIfAttached"] = ActOnPrey;
  spider.functions["UpdateDrag"] = ReelIn;
  spider.functions["OnDraggingPlayer"] = WatchPrey;
  spider.functions["DetachAttachedTarget"] = [](ActorCall& c) {
    const auto self = c.As<ActorJs_zz_elite>();
    // Without prey the call leaves lines, radius and timer alone.
    if (self->m_attachedActor) self->ReleaseAttachedTarget();
  };
  spider.functions["DragMonsterToSelf"] = PullBeside;
  spider.functions("ProcessGrabTarget", "buff zz_elite_delay_bite") = BiteGrabbed;
  spider.functions["ShowAim"] = [](ActorCall& c) {
    const Fp length = c.p.GetFp("castLength", 1);
    const auto self = c.As<ActorJs_zz_elite>();
    // Reads the stored direction, so DetermineAttachRayDir has to run first for the line to match
    // the cast.
    const Fp2 way = self->m_attachRayDir;
    const auto aim = self->parabAims.at(0);
    aim->MaxDistance = length;
    aim->Start(Center(c.actor), ActorUtil::DeltaPos2Angle(way.x, way.y), true);
  };
  spider.functions["StopAim"] = [](ActorCall& c) { c.As<ActorJs_zz_elite>()->parabAims.at(0)->Stop(); };
}

}  // namespace zarn

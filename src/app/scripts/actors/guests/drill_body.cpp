/*
 * Registers the scripts of the drill body and its three pillars. The body fires two beams,
 * commands its hands, which are separate actors found by tag, and trades buffs that depend on its
 * share of hit points. Its missile functions come from Missiles, in the form for a fixed room.
 * MakeBeams runs at birth and fixes the order of the lasers, left before right; StartBeams and
 * BurnAtBeamEnd find a side by that index. BurnAtBeamEnd makes and moves the held sound bullet,
 * while DestroyLaserSoundBullet and Renew let go of it.
 */
#include "app/audio/sonavox_audio_assist.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/action/trace_actor.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/scripts/actors/guests/drill_tools.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/motions.h"
#include "app/scripts/runtime/scans.h"
#include "engine/core/text.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// ---- Hands are actors of their own

Ptr<ActorBase> FindHand(const std::string& tag) {
  // The first actor in the list with the tag wins. The result is empty when there is none, and
  // callers must allow for that.
  for (const Ref<ActorBase>& actor : BattleBase::Cur->PlayerObjMgr->ActorList) {
    if (HasTag(actor, tag)) return actor;
  }
  return {};
}

// Needs a player, because both lookups read its GroupID for the trace. A tag that names neither
// hand gives null.
Ptr<ActorBase> HandOf(const ActorCall& c, const std::string& tag) {
  if (tag == "hand_L") return ActorJs_drillboss_morve_body::FindHandL(c.player);
  return tag == "hand_R" ? ActorJs_drillboss_morve_body::FindHandR(c.player) : nullptr;
}

// The text "null" counts as no command, just like an empty one.
void Command(const Ptr<ActorBase>& hand, const std::string& action) {
  if (hand && !action.empty() && action != "null") hand->ActionMgr->ChangeAction(action);
}

// Unless the hand is random, everything but "hand_L" counts as the right one: an action with an
// empty "actorhand" goes to the right hand and "otherHandAction" to the left. The hand is drawn
// before the action, and swapping them would change which random number each gets.
bool CommandHands(ActorCall& c) {
  const std::string other = c.p.GetS("otherHandAction"), choices = c.p.GetS("randomActions");
  const bool isAnyAction = c.p.GetB("randomAction"), isAnyHand = c.p.GetB("randomHand");
  std::string action = isAnyAction ? choices : c.p.GetS("action"), hand = c.p.GetS("actorhand");
  if (!c.player) return false;
  if (isAnyHand) hand = BattleUtils::Random01() > Fp::Point5 ? "hand_L" : "hand_R";
  else if (action.empty() && hand.empty()) return true;
  if (isAnyAction) {
    const auto pieces = Split(choices, ",");
    action = pieces[static_cast<size_t>(BattleUtils::RandomRangeInt(0, static_cast<int32_t>(pieces.size())))];
  }
  const bool isLeft = hand == "hand_L";
  Command(HandOf(c, isLeft ? "hand_L" : "hand_R"), action);
  Command(HandOf(c, isLeft ? "hand_R" : "hand_L"), other);
  return true;
}

bool MoveHand(ActorCall& c) {
  AddMotionData motion;
  motion.MotionType = AddMotionType::Ease;
  motion.EaseMode = MotionEaseMode::EaseInOut;
  motion.DeltaX = c.p.GetFp("motionX");
  motion.DeltaY = c.p.GetFp("motionY");
  motion.DurationEx = c.p.GetFp("duration", 1);
  motion.CanInterrupt = false;
  const std::string hand = c.p.GetS("actorhand");
  if (!c.player || hand.empty()) return false;
  StartMotion(HandOf(c, hand), motion);
  return true;
}

// ---- A beam to each side

bool MakeBeams(ActorJs_base& script) {
  const LaserRow beam{.text =
                          "HitboxWidth=1f;RotateUpdateInterval=0.02;LaserWarn=Scene/pitfall_605a;LaserAttack=;"
                          "LaserFXLen=3;WarnLaserFxLen=7.5;LaserPoint=Scene/pitfall_605b;LaserDissapear=;"
                          "LaserHitData=laser_drill_boss_body;LaserMaxLen=20;LaserHitPlatform=1;DisableOutboundsFx=1;"
                          "LaserEndNonHitPoint=Monster/combat/rotate_ray_03;"};
  for (const char* side : {"Left", "Right"}) {
    const Ref<ActorBattleModule_Laser> laser = AddLaser(*Cast<ActorJs_aiming>(&script), beam);
    laser->FireStartOffset = {0, 5};
    laser->RotateValueKey = std::string("Rotate") + side;
    laser->FireOffsetXKey = std::string("OffsetX") + side;
  }
  return true;
}

void StartBeams(ActorCall& c) {
  const Ptr<ActorJs_drillboss_morve_body> body = c.As<ActorJs_drillboss_morve_body>();
  const bool isWanted[] = {c.p.GetB("left"), c.p.GetB("right")};
  const Fp up = c.p.GetFp("offsetY", 5), length = ParamsOf(c.actor).GetFp("LaserMaxLen");
  // A new length is taken over only if it is positive and whole: 12 is, 12.5 is not. Otherwise
  // m_laserLength stays as it was, and the beams use the last good one.
  if (length > Fp::Zero && length == MathFp::floor(length)) body->m_laserLength = length;
  for (int i = 0; i < 2; ++i) {
    if (!isWanted[i] || i >= body->lasers.Count()) continue;
    ActorBattleModule_Laser& laser = *body->lasers[i];
    laser.RotateAdd = c.actor->RendererRotation();
    laser.MaxLen = body->m_laserLength;
    laser.FireStartOffset = {0, up};
    // A beam that is already on takes the new values without being started again.
    if (!laser.Enabled()) laser.Start();
  }
}

// Sound follows the beam's end, and fire stays behind where there is none yet.
bool BurnAtBeamEnd(ActorCall& c) {
  const Ptr<ActorJs_drillboss_morve_body> body = c.As<ActorJs_drillboss_morve_body>();
  BulletSpawn fire{c.p.GetI("bulletId", 3552), c.p.GetS("bulletAction")};
  const Fp up = c.p.GetFp("offsetY", 1), near = c.p.GetFp("checkRadius", 1);
  const int side = c.p.GetB("leftLaser") ? 0 : 1;
  if (!c.player) return false;
  const Ref<ActorBattleModule_Laser> laser = side < body->lasers.Count() ? body->lasers[side] : nullptr;
  if (!laser || !laser->Enabled() || !laser->HasLaserEnd) return true;
  const Fp2 end = laser->LaserEnd;
  const Ptr<BulletObj> sound = body->m_laserSoundBullet;
  // The sound moves before the search for fire, so it follows the beam even where nothing new is
  // lit. If the held bullet is gone or inactive, a new one takes its place.
  if (sound && sound->ActiveState == ActorActivity::Active) sound->SetPositionFp(end);
  else body->m_laserSoundBullet = Shoot(c.actor, {3552, "morve_laser_end_sound", end, {1, 0}});
  Scan around{.faction = ActorTargetFactionFilter::ally, .local = false};
  around.range.SetCenterSize2(end.x, end.y, near, 1);
  const auto burns = [](const Ptr<BulletObj>& bullet) {
    return ToLower(bullet->ActionMgr->CurrentActionName()).starts_with("morve_fire");
  };
  if (std::ranges::any_of(ScanBullets(c.actor, around), burns)) return true;
  fire.pos = end + Fp2{0, up};
  fire.dir = Fp2{0, -1};
  Shoot(c.actor, fire);
  return true;
}

// ---- Its hit points decide what it may do, and wait while it does it

const Fp third = Fp(1) / 3;

bool IsUnlocked(ActorCall& c) {
  const int phase = c.p.GetI("phase");
  const bool isOnlyNow = c.p.GetB("inPhaseRange");
  // Entry phase + 1 is the lower end of a phase, and -1 closes the last one so that zero hit
  // points still belong to it. At a share of 0.5, phase 0 is unlocked but over, phase 1 is the
  // current one (at most 0.67, above 0.4), and phase 2 is locked.
  const Fp ends[] = {1, Fp(2) / 3, Fp::Point4, -1};  // by shares of its hit points
  if (!c.player) return false;
  // An unknown phase counts as unlocked, but not as the current one.
  if (phase < 0 || phase > 2) return !isOnlyNow;
  const Fp left = c.actor->Attr->HPR();
  return left <= ends[phase] && (!isOnlyNow || left > ends[phase + 1]);
}

// The class of functions that do nothing without a player.
template <class F> auto ForPlayer(F body) {
  // The result tells whether there was a player, not whether the body did anything: one that
  // returns early still yields true.
  return [body](ActorCall& c) {
    if (c.player) body(c, c.actor->Attr->HPR());
    return static_cast<bool>(c.player);
  };
}

void AddLocks(ActorFuncs& f) {
  f["IsPhaseUnlocked"] = IsUnlocked;
  f("RenewHpLockBuff", "buff 1109_boss") = ForPlayer([](ActorCall& c, Fp left) {
    const Fp dur = c.p.GetFp("tempLockDur", 1);
    // Comes before the check, so the countdown starts even at a third or less, where no lock is
    // given.
    c.actor->ActionCountDown->SetCountDown("attack1_Both", 12);
    if (left <= third) return;
    // The two buffs take turns: renewing one removes the other first.
    RemoveBuff(c.actor, "morve_drillboss_check_hp");
    AddBuff(c.actor, {"1109_boss", dur, left});
  });
  f("RenewHpLockBuffCheckHp", "buff morve_drillboss_check_hp") = ForPlayer([](ActorCall& c, Fp left) {
    // At a share of 0.5 the rest above a third is 0.167, and that goes into the buff. At 0.4 it is
    // 0.067, too little, and both buffs stay as they are.
    if (left - third <= Fp::Point1) return;
    RemoveBuff(c.actor, "1109_boss");
    AddBuff(c.actor, {"morve_drillboss_check_hp", 9999, left - third});
  });
  f("LockHpToCompleteAction", "buff 1109_boss_EndOnSwitch") = ForPlayer([](ActorCall& c, Fp left) {
    // The lock gets the whole duration of the current action. Without an action that is zero, and
    // no lock is given.
    const Ptr<GameActionLogic> action = c.actor->ActionMgr->CurrentAction;
    const Fp dur = action ? action->TotalDuration : Fp::Zero;
    if (left > Fp::Zero && dur > Fp::Zero) AddBuff(c.actor, {"1109_boss_EndOnSwitch", dur, left});
  });
}

void AddHands(ActorFuncs& f) {
  f["InitHands"] = [](ActorCall& c) {
    if (!c.player) return false;
    for (const char* tag : {"hand_L", "hand_R"}) {
      if (const Ptr<ActorBase> hand = HandOf(c, tag)) hand->SetCaster(c.actor);
    }
    return false;
  };
  f["HandChangeActionByBody"] = CommandHands;
  f("HandRemove3010ByBody", "buff 3010_delete") = [](ActorCall& c) {
    const Fp dur = c.p.GetFp("duration", 1);
    const std::string hand = c.p.GetS("actorhand");
    return c.player && !hand.empty() && Give(HandOf(c, hand), {"3010_delete", dur});
  };
  f["HandAddMotionByBody"] = MoveHand;
}

// ---- Pillars stand behind everything

bool StandBehindScene(ActorJs_base& script) {
  if (script.Actor->ActorModel) {
    Transform& place = script.Actor->ActorModel->transform();
    const Vector3 at = place.position();
    place.SetPosition({at.x, at.y, 22.85f});
  }
  if (const Ptr<ActorVisualBase> look = script.Actor->Renderer()) {
    look->SetSortingOrder(static_cast<int32_t>(LayerHelper::ESortingLayer::FarScene), 0);
  }
  return true;
}

}  // namespace

Ptr<ActorBase> ActorJs_drillboss_morve_body::FindHandL(Ptr<PlayerObj> player) {
  FSP_TRACK(3080, player->GroupID, Ptr<ActorBase>(player));
  return FindHand("hand_L");
}
Ptr<ActorBase> ActorJs_drillboss_morve_body::FindHandR(Ptr<PlayerObj> player) {
  FSP_TRACK(3081, player->GroupID, Ptr<ActorBase>(player));
  return FindHand("hand_R");
}

// Lets go of the sound bullet without destroying it, so the next BurnAtBeamEnd shoots a new one.
void ActorJs_drillboss_morve_body::Renew() {
  MissileBoss::Renew();
  m_laserSoundBullet = {};
}

void AddGuestsDrillBody(ScriptKinds& k) {
  ScriptKind& body = k["drillboss_morve_body"];
  // This assignment replaces the whole kind, so it has to come before the missiles and functions
  // are added.
  body = {.trace = {.map = 3082, .born = 3078, .gone = 3079}, .born = {MakeBeams}, .gone = {ClearToKept}};
  body += Missiles(true);
  ActorFuncs& f = body.functions;
  f["LaserStart"] = StartBeams;
  f["LaserStop"] = [](ActorCall& c) {
    // Stops both sides. The sound at the beam's end is a bullet of its own and needs
    // DestroyLaserSoundBullet.
    for (const auto& laser : c.As<ActorJs_aiming>()->lasers) laser->Stop();
    if (const Ptr<SonavoxAudioAssist> audio = c.actor->AudioAssist()) audio->StopSoundNormal();
  };
  f("GenerateBulletAtLaserTip", "bullet 3552") = BurnAtBeamEnd;
  f["DestroyLaserSoundBullet"] = [](ActorCall& c) {
    Held<BulletObj>& held = c.As<ActorJs_drillboss_morve_body>()->m_laserSoundBullet;
    // A pointer of its own is needed because held is emptied before the bullet is destroyed.
    const Ptr<BulletObj> sound = held;
    if (!sound || sound->ActiveState != ActorActivity::Active) return;
    held = {};
    sound->OnActionChangeToDestroy();
  };
  AddHands(f);
  AddLocks(f);
  // The other two pillars are twins of this one, so it must be registered first.
  k["drillboss_morve_pillar_L"] = {.trace = {.map = 3084, .born = 3083}, .born = {StandBehindScene}};
  k["drillboss_morve_pillar_M"] = Twin(k["drillboss_morve_pillar_L"], {.map = 3086, .born = 3085});
  k["drillboss_morve_pillar_R"] = Twin(k["drillboss_morve_pillar_L"], {.map = 3088, .born = 3087});
}

}  // namespace zarn

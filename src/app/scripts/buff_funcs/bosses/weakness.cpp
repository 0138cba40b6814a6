/*
 * Starts and ends a boss's weakness and the cameras that go with it. BeginWeakness takes away
 * buffs 3021 and 3008 and EndWeakness gives them back, while the firmness buff returns only if a
 * note in the boss's parameters says it was there. In between, ShowHeavyHit shows strong hits,
 * spaced by the WeakBossBehit countdown that BeginWeakness sets first. FrameBoss and EndRig work
 * as a pair on a named camera rig, one for weakness and one for skills.
 */
#include "app/battle/action/items/hit_data.h"
#include "app/battle/actor/actor_timing.h"
#include "app/battle/camera/camera_follow_multi.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/scripts/buff_funcs/buff_tools.h"
#include "app/scripts/runtime/battle_utils_js.h"
#include "app/scripts/runtime/motions.h"
#include "app/vfx/vfx_effect_hub.h"
#include "engine/anim/clip/animator.h"

namespace zarn {
namespace {

// ---- A camera that frames the player and the boss

Ptr<PlayerObj> Followed() {
  const auto& players = BattleBase::Cur->GetAllMainPlayers();
  const Ptr<PlayerObj> local = BattleBase::Cur->PlayerSelf;
  // Once the local player is at zero hit points, the first of the main players is followed
  // instead, if there is one.
  return local && local->Attr->IsHPZero() && !players.empty() ? players[0] : local;
}

bool IsLastBossAlone() { return BattleBase::Cur->PlayerObjMgr->FindPlayersByTag("FinalBoss").size() == 1; }

void FrameBoss(const BuffCall& c, const std::string& rig, bool hasCoop) {
  const Ptr<PlayerObj> player = Followed();
  if (!player || !IsLastBossAlone() || !BattleBase::Cur->BattleScene) return;
  const Ptr<VFXEffectHub> effect = BattleBase::Cur->BattleScene->StartSceneEffectSimple(rig, c.actor->PositionFp());
  if (!effect) return;
  if (const Ptr<CameraFollowMultiPlayer> camera = effect->GetComponentInChildren<CameraFollowMultiPlayer>()) {
    camera->PlayerFollowing = {player, c.player};
    camera->CalculateLookPos(0);
  }
  const bool isNear = MathFp::abs(player->PositionFp().x - c.actor->PositionFp().x) < 5;
  // Coop wins over distance, but only where the caller allows it. Otherwise less than 5 units
  // apart sideways is near, and exactly 5 is far.
  const char* state = hasCoop && BattleBase::Cur->IsLocalCoopMode ? "coop" : isNear ? "near" : "far";
  if (const Ptr<Animator> animator = effect->GetComponent<Animator>()) animator->Play(state);
}

void EndRig(const std::string& rig) {
  if (!BattleBase::Cur || !BattleBase::Cur->BattleScene) return;
  for (const std::string& name : {rig, rig + "Far"}) BattleBase::Cur->BattleScene->StopSceneEffectByName(name, true);
}

constexpr const char* weakRig = "Common/CameraBossWeak";
constexpr const char* skillRig = "Common/CameraBossSkill";

// ---- The boss is weak

// A buff, and the boss's note that it gets it back. The weakness can't keep that: given anew, it forgets everything.
constexpr const char* firmness = "3010_nohitfly";

void BeginWeakness(BuffCall& c) {
  if (!BattleBase::Cur) return;
  const Fp dur = c.Dur();
  const Ptr<PlayerObj> by = c.root;
  RemoveBuff(c.actor, "3021", "3008");
  // Without the buff, the note is left as it is: when weakness is given anew, the buff is already
  // gone, and the note from the first time has to survive.
  if (FindBuff(c.actor, firmness)) {
    RemoveBuff(c.actor, firmness);
    ParamsOf(c.actor).Set(firmness, 1);
  }
  c.actor->ActionCountDown->SetCountDown("WeakBossBehit", 2);
  // NoWeakCam spares the called elite monsters too, not just the camera.
  const bool isQuiet = c.actor->ExtParams && c.actor->ExtParams->GetI("NoWeakCam") == 1;
  if (!isQuiet) BattleUtilsJs::DeleteEliteGenMonsters();
  if (!HasTag(c.actor, "FinalBoss")) return;
  const List<Ptr<PlayerObj>> heroes = BattleBase::Cur->GetAllMainPlayers();
  for (const auto& hero : heroes) AddBuff(hero, {"vad_mpsp", dur, 5, hero});
  c.actor->PlayAudio("vo_" + c.actor->ActionGroupID() + "_break");
  if (!isQuiet && by && by == BattleBase::Cur->PlayerSelf) FrameBoss(c, weakRig, false);
}

void EndWeakness(BuffCall& c) {
  if (!BattleBase::Cur) return;
  // Read before the next line resets the note, or the firmness would not come back.
  const bool wasFirm = ParamsOf(c.actor).GetI(firmness) == 1;
  ParamsOf(c.actor).Set(firmness, 0);
  EndRig(weakRig);
  // The strength adds up to 0.66.
  AddBuff(c.actor, {"3021", 99999, Fp::Point5 + Fp::Point1 + Fp::Point05 + Fp::Point01});
  AddBuff(c.actor, {"3008", 99999});
  if (wasFirm) AddBuff(c.actor, {firmness, 99999});
  RemoveBuff(c.actor, "wind_resist_weak");
}

void ShowHeavyHit(BuffCall& c) {
  if (!BattleBase::Cur || c.actor->ActionCountDown->GetCountDown("WeakBossBehit") > Fp::Zero) return;
  const VictimData& victim = *c.hit->HitData->Victim;
  // 64 is the square of 8, so no root is needed: a speed of (6, 5) gives 61 and is too low, while
  // (6, 6) gives 72 and passes. The Splash death effect passes at any speed.
  if (MathFp::lengthsq(victim.Speed) < 64 && victim.DieEffect.Name != "Splash") return;
  c.actor->ActorTimingCtrl->Reset();
  PlayEffect(c.actor, "Hit/hit_624",
             {.at = Center(c.actor), .layer = static_cast<int32_t>(LayerHelper::ESortingLayer::MidEffectBack)});
  c.actor->PlayAudio("sfx_vfx_hit_624");
  c.actor->ActionCountDown->SetCountDown("WeakBossBehit", 3);
}

}  // namespace

void AddBossesWeakness(BuffFuncs& f) {
  f["WeakMove"] = [](BuffCall& c) {
    const Fp dur = c.p.GetFp("duration"), strength = c.p.GetFp("strength");
    // The last blow gives the direction of the move, so without one the boss stays where it is.
    const Ptr<ActorHitResult> blow = BattleBase::Cur && c.player ? c.player->LastBehitResult : nullptr;
    if (blow) StartMotion(c.actor, {AddMotionType::Ease, {strength * blow->AttackFace, 0}, dur, true});
  };
  f["WeakBossStart"] = BeginWeakness;
  f("WeakBossEnd", "buff 3008, buff 3010_nohitfly, buff 3021") = EndWeakness;
  f["WeakBossBehit"] = ShowHeavyHit;
  f["WeakBossCamStart"] = [](BuffCall& c) {
    if (BattleBase::Cur) FrameBoss(c, weakRig, true);
  };
  f["WeakBossCamEnd"] = [](BuffCall&) { EndRig(weakRig); };
  f["SkillBossCamStart"] = [](BuffCall& c) {
    if (BattleBase::Cur) FrameBoss(c, skillRig, false);
  };
  f["SkillBossCamEnd"] = [](BuffCall&) { EndRig(skillRig); };
}

}  // namespace zarn

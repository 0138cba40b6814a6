/*
 * Gives the kind "selka" its script functions and implements the target list that its second skill
 * keeps on the actor script. Skill2Start fills the list, Skill2Bullet hands its entries out in
 * turn to the shots, and Skill2End empties it, so shots fired outside that span find no targets
 * and go straight ahead. The remaining functions keep nothing on the script: they read the call's
 * parameters and the talents, then clear attack countdowns, reward hits, trade places with a
 * shadow or replace bullets.
 */
#include "app/audio/sonavox_audio_assist.h"
#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/game_action_logic.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/view/actor_visual_base.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/render/ribbon/skeleton_ribbon.h"
#include "app/scripts/actors/guests/selka_tools.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/timing.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {

void ActorJs_selka::Skill2ScanTargets() {
  FSP_TRACK(3144);
  m_Skill2Targets.clear();
  for (const auto& enemy : ScanAll(Actor, {.range = Box(10, 10), .filter = Vulnerable()})) {
    if (const Ptr<PlayerObj> target = AsPlayer(enemy)) m_Skill2Targets.push_back(target);
  }
}

// The index wraps round the list, so index 5 among three targets gives entry 2. If that entry is
// gone or has no HP left, the list is scanned anew and the same index is applied to the new list,
// which may be shorter or empty; the second pick is not tested for HP. An empty list returns null
// at once without a scan, so callers must cope with null.
Ptr<PlayerObj> ActorJs_selka::Skill2GetTargetByIndex(int32_t index) {
  FSP_TRACK(3145, index);
  const auto turn = [&]() -> Ptr<PlayerObj> {
    return m_Skill2Targets.empty() ? nullptr : m_Skill2Targets[static_cast<size_t>(index) % m_Skill2Targets.size()].Get();
  };
  if (m_Skill2Targets.empty()) return {};
  if (const Ptr<PlayerObj> target = turn(); target && !target->Attr->IsHPZero()) return target;
  Skill2ScanTargets();
  return turn();
}

void ActorJs_selka::Skill2ClearTargets() {
  FSP_TRACK(3146);
  m_Skill2Targets.clear();
}

void StrikeWithLantern(const Ptr<PlayerObj>& hero, const Ptr<PlayerObj>& target) {
  // The buff on the target is the lock: whoever still has it is passed over, and it is put on
  // right after the shot. Without it, each further hit that calls this would send another lantern.
  if (!target || FindBuff(target, "skill_times")) return;
  const Fp dir = target->DirFp();
  Shoot(hero, {selkaBullet, "denglong", Center(target), {dir, dir}, 1, LastSkill(hero)});
  AddBuff(target, {"skill_times", 2, 1, target});
}

namespace {

// ---- Shots of shadows, each at another enemy

void ShootShadows(ActorCall& c) {
  const Ptr<ActorJs_selka> self = c.As<ActorJs_selka>();
  const Fp height = c.p.GetFp("y");
  const int count = c.p.GetI("dup");
  if (!self) return;
  const Fp2 from = c.actor->TransformPointToGlobal({0, height});
  // Consecutive firings go on where the last one stopped. With dup 3 and firing index 2, the shots
  // ask for entries 6, 7 and 8, which the lookup wraps round the list.
  const int first = count * FiringIndex(c);
  for (int i = 0; i < count; ++i) {
    const Ptr<PlayerObj> target = self->Skill2GetTargetByIndex(first + i);
    // The way is measured between the two positions and not from the raised starting point, so the
    // shot runs parallel to the line from actor to target. Without a target it flies level in the
    // direction the actor faces.
    const Fp2 way = target ? target->PositionFp() - c.actor->PositionFp() : Fp2{c.actor->DirFp(), 0};
    const Ptr<BulletObj> shot = Shoot(c.actor, {selkaBullet, "xuli", from, way, 1, LastSkill(c.player)});
    if (!shot) continue;
    shot->TargetMgr->SetTarget(target);
    AddTag(shot, "yingzi");
  }
}

void SwapWithShadow(ActorCall& c) {
  const List<Ptr<ActorBase>> shadows = BattleBase::Cur->PlayerObjMgr->FindPlayersByCaster(c.actor);
  if (shadows.empty()) return;
  const Ptr<ActorBase> shadow = shadows[0];
  // The shadow's place and direction must be copied before the shadow is moved onto the actor, or
  // the actor would be sent to where it already stands. Just the first shadow found takes part.
  const Fp2 place = shadow->PositionFp();
  const Fp dir = shadow->DirFp();
  shadow->SetPositionFp(c.actor->PositionFp());
  shadow->SetDirFp(c.actor->DirFp());
  c.actor->SetPositionFp(place);
  c.actor->SetDirFp(dir);
  shadow->ActionMgr->ChangeAction("stand");
}

// ---- Dashes and jumps interrupt attacks, which then may begin again

void RefreshAttacks(ActorCall& c) {
  for (const char* action :
       {"attackAir1", "attackAir2", "attackAir3", "attackAir4_start", "attackAir_i_1", "attackAir_i_2", "attackAir_i_3"}) {
    c.actor->ActionCountDown->SetCountDown(action, 0);
  }
}

void JumpOutOfAttack(ActorCall& c) {
  RefreshAttacks(c);
  // The attacks are refreshed for everyone who jumps, but what follows needs this talent and an
  // action of type Attack as the one that was left.
  if (!Trigger(c.root, 6502)) return;
  const Ptr<GameActionLogic> from = c.actor->ActionMgr->ActionGroup()->FindAction(c.actor->ActionMgr->FromAction);
  if (!from || from->ActionType != ActionType::Attack) return;
  GainMp(c.player, Graded(c.root, Fp::Point03, Fp::Point5, Fp::Point1));
  if (Trigger(c.root, 6529)) ActorFuncUtils::CreateSPBall(c.root, Center(c.actor), Fp::Point01, 3);
}

// ---- Rewards for hits

void RewardFirstSkill(ActorCall& c) {
  // The conditions are nested: 6510 and 6529 together open the rewards, 6511 and 6501 together add
  // the ball at the foe, and 6522 alone decides how large the gain is.
  if (!c.foe || !HasAll(c.root, {6510, 6529})) return;
  if (HasAll(c.root, {6511, 6501})) ActorFuncUtils::CreateSPBall(c.root, c.foe->PositionFp(), Fp::Point01);
  GainMp(c.player, Trigger(c.root, 6522) ? Fp::Point05 : Fp::Point01);
}

// ---- Enemy bullets become the hero's

void ConvertBullets(ActorCall& c) {
  const int id = c.p.GetI("BulletId");
  const std::string action = c.p.GetS("BulletAction");
  Scan near{CornerBox(c.p)};
  near.filter.ReqPlTag = c.p.GetS("ScanTag");
  if (!c.p.Has("BulletId")) return;
  for (const auto& bullet : ScanBullets(c.actor, near)) {
    // A bullet that ReturnBoomerang takes care of is left as it is and gets no replacement.
    if (ReturnBoomerang(bullet)) continue;
    // Place and direction are read before the old bullet is ended. The new one starts at the same
    // spot and flies level the other way: a bullet with direction 1 is answered by one with the
    // way (-1, 0).
    const Fp2 place = bullet->PositionFp();
    const Fp dir = -bullet->DirFp();
    bullet->DeactivateOnDeadEnd();
    Shoot(c.actor, {id, action, place, {dir, 0}});
  }
}

}  // namespace

void AddGuestsSelkaSkills(ScriptKinds& k) {
  ActorFuncs& f = k["selka"].functions;
  f("SelkaCreateDashBullet", "bullet 10370101") = [](ActorCall& c) {
    if (!FindBuff(c.actor, "selka_shield")) return;
    // The dash bullet has the actor itself as its target, and it appears just while the actor has
    // its shield buff.
    const Ptr<BulletObj> shield = Shoot(c.actor, {selkaBullet, "dashHit", Center(c.actor), {c.actor->DirFp(), 0}});
    if (shield) shield->TargetMgr->SetTarget(c.actor);
  };
  f["SelkaDashCancel"] = RefreshAttacks;
  f("SelkaJumpCancel",
    "buff 11221, bullet 1006, effect Common/buff_643, effect Common/buff_643_1, effect Common/buff_643_2, effect "
    "Common/buff_657, effect Common/buff_657_1, effect Common/buff_657_2") = JumpOutOfAttack;
  f("SelkaDengLongHit", "buff skill_times, bullet 10370101") = [](ActorCall& c) {
    if (Trigger(c.root, 6513)) StrikeWithLantern(c.player, c.foe);
  };
  f("SelkaSkill1Hit",
    "buff 11221, bullet 1006, effect Common/buff_643, effect Common/buff_643_1, effect Common/buff_643_2, effect "
    "Common/buff_657, effect Common/buff_657_1, effect Common/buff_657_2") = RewardFirstSkill;
  f["Skill2Start"] = [](ActorCall& c) {
    if (const auto self = c.As<ActorJs_selka>()) self->Skill2ScanTargets();
  };
  f["Skill2Bullet"] = ShootShadows;
  f["Skill2End"] = [](ActorCall& c) {
    if (const auto self = c.As<ActorJs_selka>()) self->Skill2ClearTargets();
  };
  f["ScanYingziAndChangePos"] = SwapWithShadow;
  f("SelkaScanBulletConvert", "bullet $bullet_id") = ConvertBullets;
  f["SelkaStopAudio"] = [](ActorCall& c) {
    const Ptr<SonavoxAudioAssist> audio = c.actor->AudioAssist();
    if (audio && c.p.Has("audio")) audio->StopSound(c.p.GetS("audio"));
  };
  f["SelkaCheckSkin"] = [](ActorCall& c) {
    return c.actor->BaseID() == 103701 && c.actor->ActorSettings->SkinReplaceInfo.SkinName == "02";
  };
  f["SelkaResetRibbon"] = [](ActorCall& c) {
    const Ptr<ActorVisualBase> look = c.actor->Renderer();
    if (const auto ribbon = look ? look->GetComponent<SkeletonRibbon>() : nullptr) ribbon->RefreshAllBones();
  };
}

}  // namespace zarn

/*
 * Drives three sorts of ice bullets that share one script class: spikes that seek a target, a
 * blade that gathers charges, and drops that may leave a thorn where they land. Spikes remember
 * whom they aim at in AimTarget. The blade keeps its number of charges in the actor's parameters
 * and only the fact that it is full in m_chargedUp. Functions that return false have just changed
 * the action or ended the bullet.
 */
#include "app/scripts/actors/blessings/ice.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/attr_util.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/triggers.h"
#include "app/vfx/tinter/material_collector.h"
#include "app/vfx/vfx_effect_hub.h"
#include "engine/anim/particles/trail_renderer.h"
#include "engine/gfx/renderer.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

constexpr const char* iceCharges = "iceBladeStack";

// What an effect of the bullet is drawn with.
template <class T> Ptr<T> PartOfEffect(const Ptr<ActorBase>& actor, const std::string& name) {
  // Gives null when there is no effect manager, no effect of that name or no such part in it, so
  // callers have to check.
  const Ptr<ActorEffectMgr> effects = actor->EffectMgr();
  const Ptr<VFXEffectHub> effect = effects ? effects->FindEffectByName(name) : nullptr;
  return effect ? effect->gameObject().GetComponentInChildren<T>(true) : nullptr;
}

}  // namespace

void ActorJs_icebullet::UpdateChargeRatio(Fp ratio) {
  FSP_TRACK(4057, ratio);
  const auto materials = PartOfEffect<Moxa::VFX::MaterialCollector>(Actor, "Benediction/Ice/benediction_ice_603");
  const Ptr<MeshRenderer> renderer = materials ? materials->GetComponent<MeshRenderer>() : nullptr;
  if (renderer) {
    renderer->Properties().SetVector("_MeshParamB", {(1 - PvpDefine::GetFloatSafe(ratio * ratio)) * 0.7f - 0.2f, 0, 0, 0});
  }
}

namespace {

// ---- Spikes that seek somebody, rather one who isn't slowed yet

Ptr<ActorBase> FindForSpike(const ActorCall& c) {
  const TriggerRef wider = Trigger(c.root, 2252);
  // A v(0) of 0.25 widens the reach from 8 to 10.
  const Fp reach = Fp(8) * (wider ? Fp::One + wider.v(0) : Fp::One);
  Scan scan{.range = Box(reach, reach), .sort = ActorTargetSort::Random, .filter = Vulnerable()};
  scan.filter.NoPlTag = "CantScan";
  scan.filter.CollisionCheck = CollisionFilter::Solid | CollisionFilter::AirWall;
  // With this passive two scans may run: the first takes only those without buff 2102, and if
  // there are none, the second takes anybody. The filter has to be cleared in between, or the
  // second would fail like the first.
  if (Trigger(c.root, 2232)) {
    scan.filter.NoBuff = "2102";
    if (const Ptr<ActorBase> found = ScanOne(c.actor, scan)) return found;
    scan.filter.NoBuff.clear();
  }
  return ScanOne(c.actor, scan);
}

bool AimSpike(ActorCall& c) {
  const std::string action = c.p.GetS("act");
  Held<ActorBase>& aim = c.As<ActorJs_icebullet>()->AimTarget;
  Ptr<ActorBase> target = aim;
  // Stays with its target as long as that can be selected, so a spike doesn't jump between enemies
  // although the search is random.
  if (!target || !c.root->TargetMgr->IsSelectableTarget(target)) target = FindForSpike(c);
  aim = target;
  if (!target) {
    // With nobody to aim at it flies the way the hero faces, except for bullets with these tags,
    // which keep their direction.
    if (!HasTag(c.actor, "yingzibingci", "fenshenbingci")) c.actor->SetDirFp(c.root->DirFp());
    return true;
  }
  ActorUtilJs::TurnToPos(c.actor, HitCenter(target), true);
  // Without an action the spike only turns, and what it is doing goes on.
  if (action.empty()) return true;
  c.actor->ActionMgr->ChangeAction(action);
  c.actor->TargetMgr->SetTarget(target);
  return false;
}

// ---- The blade that follows a hero and gathers charges

void ShowCharge(ActorCall& c) {
  const auto blade = c.As<ActorJs_icebullet>();
  const int charges = ParamsOf(c.actor).GetI(iceCharges);
  // Made a fixed point number before dividing, as whole numbers would give 0 until the blade is
  // full. 27 of 54 charges give 0.5; charges beyond 54 stay at 1.
  blade->UpdateChargeRatio(MathFp::clamp(Fp(charges) / ActorJs_icebullet::MaxEffectStack, 0, 1));
  if (charges < ActorJs_icebullet::MaxEffectStack) return;
  PlayEffect(c.actor, "Benediction/Ice/benediction_ice_603a", {Center(c.actor)});
  // Keeps CheckIceBladeGrow from coming here again, so the effect of a full blade isn't played at
  // each check. CheckIceBladeGrowStart doesn't ask and shows it anew.
  blade->m_chargedUp = true;
}

bool EndBlade(ActorCall& c) {
  // The charges outlast an attack unless the action asks for them to be cleared; the mark for a
  // full blade goes in either case.
  if (c.p.GetB("clearStack")) ParamsOf(c.actor).Set(iceCharges, 0);
  c.As<ActorJs_icebullet>()->m_chargedUp = false;
  // With this passive the blade survives its attack. Otherwise the two triggers below leave the
  // hero and the blade is destroyed.
  if (Trigger(c.root, 2274)) return true;
  if (c.root) {
    for (const int passive : {22751, 22761}) c.root->TriggerMgr->RemoveTriggerNodeByIdx(passive);
  }
  c.actor->OnActionChangeToDestroy();
  return false;
}

// The new blade starts at an offset from the center of this one and takes over its size and
// damage.
void AddBlade(const ActorCall& c, const std::string& action, Fp2 offset) {
  const Ptr<BulletObj> self = c.actor->AsBullet();
  const Fp scale = self->Scale();
  const Ptr<BulletObj> blade = Shoot(self, {800003, action, Center(self) + offset, {}, self->DamageScale});
  if (blade) blade->SetScale(scale);
}

// ---- Drops

// No two thorns at one place, at least not at once.
bool HasFreshThorn(const ActorCall& c) {
  return std::ranges::any_of(ScanBullets(c.actor, {.range = Box(.5_fp, 2.5_fp), .faction = ActorTargetFactionFilter::ally}),
                             [](const auto& thorn) {
                               const std::string action = thorn->ActionMgr->CurrentActionName();
                               // Only thorns younger than 0.3 seconds count; older ones don't keep
                               // a new one from growing at the same spot.
                               return (action == "ground_thorn" || action == "ground_thorn_s") && thorn->Time < .3_fp;
                             });
}

void LandDrop(ActorCall& c) {
  const Fp scale = c.p.GetFp("scale", 1);
  const bool isBig = c.p.GetFp("big") == Fp::One;
  const Fp2 at = c.actor->PositionFp(), way = c.actor->AsBullet()->GetDir2();
  // Turned to the way the drop was flying, and shown whether or not a thorn follows.
  SceneEffect("Benediction/Ice/buff_ice_020a", at, {scale, scale}, ActorUtil::DeltaPos2Angle(way.x, way.y), .5_fp);
  RootOf(c.actor)->PlayAudio(isBig ? "sfx_benediction_icebullet_icebig_dropend" : "sfx_benediction_icebullet_ice_dropend");
  const TriggerRef thorn = Trigger(c.root, 2281);
  const Fp height = Height(c.actor);
  // Drops that end more than 5 above the ground leave no thorn.
  if (!thorn || height > 5 || HasFreshThorn(c)) return;
  // Taking off the height puts the thorn on the ground: a drop that ends at y = 7 with a height of
  // 2 leaves it at y = 5.
  ActorFuncUtils::CreateBingzhui(c.root, at - Fp2{0, height}, thorn.v(0), Fp::One, 2213);
}

}  // namespace

void AddBlessingsIce(ScriptKinds& k) {
  ActorFuncs& f = k["icebullet"].functions;
  f["ScanTargetAndChangeDir"] = AimSpike;
  f["IceCheckCollide"] = [](ActorCall& c) {
    const Ptr<ActorBase> caster = c.actor->Caster();
    // Happens once the bullet is more than 3 below its caster, for instance at 6 with the caster
    // at 10.
    if (caster && c.actor->PositionFp().y - caster->PositionFp().y < -3) RemoveBuff(c.actor, "3003");
  };
  f("CheckIceBladeGrowStart", "effect Benediction/Ice/benediction_ice_603a") = ShowCharge;
  f("CheckIceBladeGrow", "effect Benediction/Ice/benediction_ice_603a") = [](ActorCall& c) {
    if (!c.As<ActorJs_icebullet>()->m_chargedUp) ShowCharge(c);
  };
  f["IceBladeAttacked"] = EndBlade;
  f["DoubleStrikeCheck"] = [](ActorCall& c) {
    c.actor->ActionMgr->ChangeAction("iceblade_attack2");
    return false;
  };
  // The offset is taken as it is here, while GenerateIceBladeRanged mirrors dx with the facing, so
  // that there a positive dx lies in front.
  f["GenerateShadowIceBlade"] = [](ActorCall& c) { AddBlade(c, c.p.GetS("action"), {c.p.GetFp("dx"), c.p.GetFp("dy")}); };
  f["GenerateIceBladeRanged"] = [](ActorCall& c) {
    const std::string action = c.p.GetS("action");
    const Fp2 offset{c.p.GetFp("dx") * c.actor->DirFp(), c.p.GetFp("dy")};
    AddBlade(c, action.empty() ? "iceblade_attack_ranged" : action, offset);
  };
  f("EndOrGenerateIceThorn", "bullet 800003") = [](ActorCall& c) {
    LandDrop(c);
    return false;
  };
  f["AdjustTrailWidthMultiplier"] = [](ActorCall& c) {
    // The trail follows the size of the bullet: multiplier 1 at scale 2 gives a width of 1.
    const Fp width = c.p.GetFp("multiplier", 1) * c.actor->Scale() / 2;
    const auto trail = PartOfEffect<TrailRenderer>(c.actor, "Benediction/Ice/buff_ice_020b");
    if (trail) trail->widthMultiplier = PvpDefine::GetFloatSafe(width);
  };
}

}  // namespace zarn

/*
 * Plays, swaps and stops visual effects and sounds for scripts. Small helpers read rotation, scale
 * and offset from the parameters, and the handlers pass them on either to an effect in the scene
 * or to one on the actor. Some handlers first ask whether the effect should appear at all: because
 * of a running pause, another one close by, a setting for teammates or the view of the camera.
 * AddEffects registers them, and those that avoid neighbours come in through AddLonelyEffects.
 */
#include <cmath>

#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_util.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/player_replace_mgr.h"
#include "app/battle/player/player_skill.h"
#include "app/scripts/actor_funcs/themes.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/places.h"
#include "app/vfx/effect_group.h"
#include "app/vfx/vfx_effect_hub.h"
#include "app/vfx/vfx_manager.h"
#include "math/support/pvp_define.h"

namespace zarn {
namespace {

using ESortingLayer = LayerHelper::ESortingLayer;

// The name under which the actor shows this effect.
std::string NameFor(const Ptr<ActorBase>& actor, std::string name) {
  // The manager may change the name in place, which is why it is taken by value. An actor without
  // a manager keeps the given name.
  if (const Ptr<ActorEffectMgr> effects = actor->EffectMgr()) effects->TryEffectReplace(name);
  return name;
}

Fp RotationOf(const ActorCall& c) {
  // An explicit "rotate" wins over the bullet's direction. "rotateToBulletDir" needs an actor that
  // is a bullet, since the direction is read from it.
  if (c.p.Has("rotate") || !c.p.GetB("rotateToBulletDir")) return c.p.GetFp("rotate");
  const Fp2 way = c.actor->AsBullet()->GetDir2();
  return ActorUtil::DeltaPos2Angle(way.x, way.y);
}

Fp2 ScaleOf(const ActorCall& c) {
  const Fp scale = c.p.GetFp("scale", 1);
  // With "front" set to 1 the x scale takes the sign of the facing, which mirrors the effect: a
  // scale of 2 becomes (-2, 2) for an actor facing left.
  return {c.p.GetI("front") == 1 ? scale * c.actor->DirFp() : scale, scale};
}

Fp2 OffsetOf(const ActorCall& c) { return {c.p.GetFp("offsetx"), c.p.GetFp("offsety")}; }

void PlayInScene(ActorCall& c) {
  const std::string effect = c.p.GetS("effect"), audio = c.p.GetS("audio");
  const Fp2 offset = OffsetOf(c), scale = ScaleOf(c);
  const Fp rotation = RotationOf(c), lifetime = c.p.GetFp("lifeOverride");
  if (!BattleBase::Cur) return;
  // The offset is turned into a point in the world once, and the effect gets that point and not
  // the actor.
  SceneEffect(NameFor(c.actor, effect), c.actor->TransformPointToGlobal(offset), scale, rotation, lifetime);
  c.actor->PlayAudio(audio);
}

void PlayOnActor(ActorCall& c) {
  const std::string effect = c.p.GetS("effect"), audio = c.p.GetS("audio"), pause = c.p.GetS("ScriptCDName");
  const Fp cd = c.p.GetFp("ScriptCD");
  EffectLook look{.scale = ScaleOf(c), .lockDir = c.p.GetFp("lockDir")};
  ActorCountDown& countDown = *c.actor->ActionCountDown;
  // While the named pause runs, both effect and sound are left out. Calls that share a
  // "ScriptCDName" on one actor share the pause as well.
  if (!pause.empty() && countDown.GetCountDown(pause) > Fp::Zero) return;
  look.rotation = RotationOf(c);
  look.at = At(c.actor, c.p.GetEnum("bindpos", ActorBindPos::Origin)) + OffsetOf(c);
  if (!BattleBase::Cur) return;
  PlayEffect(c.actor, effect, look);
  c.actor->PlayAudio(audio);
  // The pause is set after the effect has been asked for, so a call that returned early doesn't
  // start or lengthen it.
  if (!pause.empty()) countDown.SetCountDown(pause, cd);
}

bool IsHiddenForMates(const ActorCall& c, const std::string& effect) {
  // The setting is read from the root, so a bullet follows the one who sent it. Without effects,
  // the setting or a manager nothing is hidden.
  const Ptr<ActorEffectMgr> effects = RootOf(c.actor)->EffectMgr();
  const auto manager = BattleBase::Cur->VFXManager();
  if (!effects || !effects->UseTeamMateFxLod || !manager) return false;
  VFXHubLOD lod = VFXHubLOD::Max;
  bool isHidden = false;
  // Fills both of its last arguments. Just the hidden flag is used here, the level of detail is
  // not.
  manager->GetLODForTeammate(effect, lod, isHidden);
  return isHidden;
}

// Another one of this name plays within "distx" and "disty".
bool PlaysNear(const ActorCall& c, const std::string& effect, Fp2 place) {
  const auto x = static_cast<float>(c.p.GetFp("distx")), y = static_cast<float>(c.p.GetFp("disty"));
  const Vector2 at = PvpDefine::GetVec2Safe(place);
  const auto manager = BattleBase::Cur->VFXManager();
  const auto group = manager ? manager->AcquireEffectGroup(effect, false) : nullptr;
  // No manager or no group for this name means that none can be near, so the effect may play.
  if (!group) return false;
  for (const Ptr<VFXEffectHub>& other : group->GetActiveList()) {
    if (!other) continue;
    const Vector3 there = other->transform().position();
    // Each axis is tested by itself and the edges count: with 2 and 1, another effect 2 to the
    // side and 1 higher is still near.
    if (std::abs(there.x - at.x) <= x && std::abs(there.y - at.y) <= y) return true;
  }
  return false;
}

void AddLonelyEffects(ActorFuncs& f) {
  f["PlaySceneEffectNoNear"] = [](ActorCall& c) {
    const std::string effect = c.p.GetS("effect"), audio = c.p.GetS("audio");
    const Fp scale = c.p.GetFp("scale", 1), lifetime = c.p.GetFp("time", 99);
    const Fp2 at = c.actor->TransformPointToGlobal(OffsetOf(c));
    if (!BattleBase::Cur || IsHiddenForMates(c, effect) || PlaysNear(c, effect, at)) return;
    SceneEffect(NameFor(c.actor, effect), at, {scale, scale}, 0, lifetime);
    c.actor->PlayAudio(audio);
  };
  f["PlayEffectNoNear"] = [](ActorCall& c) {
    const std::string effect = c.p.GetS("effect");
    const Fp scale = c.p.GetFp("scale", 1);
    // Measures from the actor's own position without an offset, and asks neither for the teammate
    // setting nor for a sound.
    if (!BattleBase::Cur || PlaysNear(c, effect, c.actor->PositionFp())) return;
    PlayEffect(c.actor, effect, {.scale = {scale, scale}});
  };
}

void WarnOfHidden(ActorCall& c) {
  const Fp2 at = Center(c.actor);
  const Ptr<CameraDirector> camera = BattleBase::Cur->CameraDirector();
  // No warning is needed while the centre of the actor is in view, and none can be placed without
  // a camera.
  if (!camera || camera->GetCurrentViewportRange().Contains(PvpDefine::GetVec2Safe(at))) return;
  SceneEffect("Common/important_001", at);
  if (PvpDefine::IsOnlineMode()) return;  // each client has another camera: nothing may hang on it
  const Ptr<PlayerObj> hero = BattleBase::Cur->GetFirstNetMainPlayer();
  if (hero) hero->ActionCountDown->SetCountDown("OutScreenAttackWarn", 3);
}

void SwapEffect(ActorCall& c) {
  const std::string from = c.p.GetS("from"), to = c.p.GetS("to");
  const Fp hpr = c.p.GetFp("hpr");
  // With "hpr" given the swap waits until the actor's HPR() is below it: at 0.5 a limit of 0.5
  // still does nothing. Without it the swap happens at once.
  if (c.p.Has("hpr") && c.actor->Attr->HPR() >= hpr) return;
  StopEffect(c.actor, from, true);
  PlayEffect(c.actor, to);
  // The pair is also noted in EffReplace, besides swapping the effect that runs now.
  c.actor->ReplaceMgr->EffReplace.AddItem(from, to);
}

void SendSmoke(ActorCall& c) {
  const int id = c.p.GetI("bullet_id", 2000);
  const std::string action = c.p.GetS("bullet_action", "smoke");
  if (!c.player) return;
  const Ptr<PlayerSkill> skill = ObjectIn<PlayerSkill>(c.obj);
  const Fp dur = SkillValue(skill, c.p.GetS("durV"), 0), str = SkillValue(skill, c.p.GetS("strV"));
  const int stack = static_cast<int32_t>(SkillValue(skill, c.p.GetS("stackV")));
  // The smoke bullet is shot with zero damage. The buff goes on the bullet that Shoot returns, not
  // on the player, and carries the time, strength and stack taken from the skill.
  AddBuff(Shoot(c.player, {id, action, Center(c.player), {}, 0}), {"2707_pvp", dur, str, {}, stack});
}

}  // namespace

void AddEffects(ActorFuncs& f) {
  f["PlaySceneEffect"] = PlayInScene;
  f["PlayEffect"] = PlayOnActor;
  f["PlayAudio"] = [](ActorCall& c) { c.actor->PlayAudio(c.p.GetS("audio")); };
  f["PlayEffectMotionDir"] = [](ActorCall& c) {
    // The angle comes from the movement since the last frame, so the effect follows the real path
    // and not the facing.
    const Fp2 way = c.actor->ActorPosition->PositionDeltaFromLastFrame();
    SceneEffect(NameFor(c.actor, c.p.GetS("Effect")), c.actor->PositionFp(), {1, 1},
                ActorUtil::DeltaPos2Angle(way.x, way.y));
  };
  f["SetFXLayer"] = [](ActorCall& c) {
    const auto layer = c.p.GetFp("front") == Fp::Zero ? ESortingLayer::MidEffectBack : ESortingLayer::MidEffectFront;
    const Ptr<ActorEffectMgr> effects = c.actor->EffectMgr();
    const Ptr<VFXEffectHub> effect = effects ? effects->FindEffectByName(c.p.GetS("fx")) : nullptr;
    if (effect) effect->SetSortingLayer(static_cast<int32_t>(layer), 0);
  };
  f["OutScreenAttackWarn"] = WarnOfHidden;
  f["ReplaceEffect"] = SwapEffect;
  // Only the text "0" asks for a slow end. A missing parameter or any other text stops the effect
  // at once.
  f["StopEffect"] = [](ActorCall& c) { StopEffect(c.actor, c.p.GetS("effect"), c.p.GetS("immediate") != "0"); };
  f["UnbindActorEffect"] = [](ActorCall& c) {
    if (const Ptr<ActorEffectMgr> effects = c.actor->EffectMgr()) effects->EffectUnbind(c.p.GetS("name"));
  };
  f["RestartParticles"] = [](ActorCall& c) {
    if (const Ptr<ActorEffectMgr> effects = c.actor->EffectMgr()) effects->RestartActiveParticles();
  };
  f["BackgroundRobotEffect"] = [](ActorCall& c) {
    const std::string effect = c.p.GetS("Effect");
    // A second call while the effect runs does nothing, so repeated calls don't pile up copies.
    if (!c.player || EffectRuns(c.player, effect)) return;
    PlayEffect(c.player, effect, {.layer = static_cast<int32_t>(ESortingLayer::FarScene), .autoOrder = false});
  };
  AddLonelyEffects(f);
  f("SmokePvp", "buff 2707_pvp, bullet $bullet_id") = SendSmoke;
}

}  // namespace zarn

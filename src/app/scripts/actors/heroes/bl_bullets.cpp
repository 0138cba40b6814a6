/*
 * Holds the functions of two bullet kinds: "blbullet" restarts its trail, and "bladebullet" sends
 * swords, shadow knives and the knives of a portal. The portal's knives are a number in the
 * parameters of the root and not of the portal: RegisterFeiDaoPortal raises it by chance, and
 * ReleaseKnife takes one off for each knife. Both do so just for a root with the passive 3275.
 */
#include "app/battle/action/items/effect_items.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/scripts/actors/themes.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/timing.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {
namespace {

void RestartTrail(ActorCall& c) {
  const std::string trail = "Role/Bl/bl_atk4_Down_01b";
  const Ptr<ActorEffectMgr> effects = c.actor->EffectMgr();
  if (!effects) return;
  // The running trail is stopped by its name before a new one is started, so that a call in
  // mid-flight begins it anew instead of adding a second.
  effects->StopEffect(trail, false);
  const Ref<EffectObjectData> data = MakeRef<EffectObjectData>();
  data->CheckExistingByName = false;
  data->Binding = true;
  data->HideEffectWhenNoVisible = true;
  data->KillMode = EffectKillMode::OnDifferentActionChange;
  data->Layer = LayerHelper::ESortingLayer::MidEffectFront;
  data->NameEx.Set(trail);
  effects->StartActionEffect(data);
}

// ---- Blades

// Flying swords: a second one goes backwards for those who have the passive.
void SendSwords(ActorCall& c) {
  const int id = c.p.GetI("bullet_id"), type = c.p.GetI("type", -1);
  std::string action = c.p.GetS("bullet_action", "fly_sword_bullet");
  const Fp x = c.p.GetFp("off_rx"), givenY = c.p.GetFp("off_ry");
  const Fp2 way{c.p.GetFp("dir_x", 1) * c.actor->DirFp(), c.p.GetFp("dir_y")};
  const TriggerRef dashing = Trigger(c.root, 3259), twin = Trigger(c.root, 3260), strong = Trigger(c.root, 3230);
  // During a dash the value of 3259 replaces this base, while 3260 adds to whichever of the two
  // holds. The bonuses are summed and multiply at the end: a base of 1, 0.2 from 3260 and bonuses
  // of 0.5 give 1.2 * 1.5 = 1.8.
  Fp damage = Trigger(c.root, 3225).v(0);
  if (dashing && HasTag(c.actor, "isDash")) damage = dashing.v(0);
  if (twin) damage += twin.v(0);
  Fp bonus = Bonus(c.root, 3228), y;
  if (type == 1) y = BattleUtils::RandomRange(.25_fp, .7_fp);
  if (type == 0) y = BattleUtils::RandomRange(-.3_fp, -.1_fp);
  // A given height wins over the random one even when it is 0, because its presence is tested and
  // not its value.
  if (c.p.Has("off_ry")) y = givenY;
  if (strong) {
    bonus += strong.v(0);
    action = "fly_sword_bullet_s";
  }
  const Fp2 from = c.actor->PositionFp() + Fp2{x, y};
  damage *= Fp::One + bonus;
  Shoot(c.actor, {id, action, from, way, damage});
  // The second sword leaves from the same point with the same full damage; just the sideways part
  // of its way is turned round.
  if (twin) Shoot(c.actor, {id, action, from, Fp2{-way.x, way.y}, damage});
}

void SendShadowKnife(ActorCall& c) {
  const Ptr<BulletObj> self = c.actor->AsBullet();
  if (!c.root || !self) return;
  const Fp damage = Trigger(c.root, 3469).v(0) + Bonus(c.root, 3271) + Bonus(c.root, 3272);
  const Fp2 way = self->GetDir2();
  const Ptr<BulletObj> knife = Shoot(c.root, {800009, "feidao_back_shadow", Center(c.actor), way, damage});
  knife->ChangeDir2(way);
  // The knife starts out along the bullet's way, but its target is the root, the one who shot it.
  knife->TargetMgr->SetTarget(c.root);
}

// ---- A portal lets out as many knives as chance has put into it.

constexpr const char* knivesInPortal = "FeiDaoPortalRegisteredCount";

bool ReleaseKnife(ActorCall& c) {
  const Ptr<BulletObj> portal = c.actor->AsBullet();
  if (!c.root || !portal || !Trigger(c.root, 3275)) return true;
  const int count = ParamsOf(c.root).GetI(knivesInPortal);
  // The portal ends on the call after its last knife: with a count of 2, two calls release one
  // each and the third clears the kept entry and destroys the portal. That is the one case that
  // returns false.
  if (count < 1) {
    Keep(c.root, "FeiDaoPortal", {});
    c.actor->OnActionChangeToDestroy();
    ParamsOf(c.root).Set(knivesInPortal, 0);
    return false;
  }
  const Fp side = BattleUtils::RandomRangeInt(0, 2) == 1 ? 1 : -1;
  // The sideways value lies between 0.5 and 1 on either side and so is never near 0, while the
  // height may be.
  const Fp x = BattleUtils::RandomRange(.5_fp, 1) * side;
  const Fp y = BattleUtils::RandomRange(-.5_fp, 1);
  const Ptr<BulletObj> knife = ActorFuncUtils::CreateFeiDao(c.root, portal->GetDir2(), {x, y});
  ParamsOf(c.root).Set(knivesInPortal, count - 1);
  // CreatePortalBulletFx looks for this tag to show its effect on portal knives and on no others.
  AddTag(knife, "PortalFeiDao");
  return true;
}

}  // namespace

void AddHeroesBlBullets(ScriptKinds& k) {
  k["blbullet"] = {.next = "bl", .unknown = true};
  k["blbullet"].functions["RestartRunEffect"] = RestartTrail;

  ActorFuncs& f = k["bladebullet"].functions;
  f("CreateBullet_flySword", "buff 34681, bullet 800009, bullet $bullet_id") = SendSwords;
  f["CreateBullet_feidao_shadow"] = SendShadowKnife;
  f["RegisterFeiDaoPortal"] = [](ActorCall& c) {
    const TriggerRef passive = Trigger(c.root, 3275);
    if (passive && ChanceOrEqual(passive.v(0))) {
      ParamsOf(c.root).Set(knivesInPortal, ParamsOf(c.root).GetI(knivesInPortal) + 1);
    }
  };
  f("CreateBullet_Portal_Feidao", "buff 34681, bullet 800009") = ReleaseKnife;
  f["CreatePortalBulletFx"] = [](ActorCall& c) {
    if (HasTag(c.actor, "PortalFeiDao")) {
      SceneEffect("Benediction/Blade/benediction_blade_012", Center(c.actor), {.6_fp, .6_fp});
    }
  };
}

}  // namespace zarn

/*
 * Carries out actions that buff data describes through parameters: swapping one buff for another,
 * shooting and ending bullets, changing an action, and the special hit reaction of a big tree. The
 * handlers read their settings from c.p, so one function serves many buffs. Both buff swaps share
 * IsReadyForChange as their gate and NewBuff for what they grant. The two handlers that end
 * bullets by id share EndBullets and differ in the extra test they pass to it.
 */
#include "app/battle/core/battle_scene.h"
#include "app/battle/player/player_skill.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/scripts/buff_funcs/buff_tools.h"

namespace zarn {
namespace {

// The carrier has one buff, and is in one action.
bool IsReadyForChange(const BuffCall& c) {
  return FindBuff(c.actor, c.p.GetS("buff_check")) && ActionOf(c.actor) == c.p.GetS("act_check");
}
BuffGrant NewBuff(const BuffCall& c) { return {c.p.GetS("buff_new"), c.p.GetFp("dur"), c.p.GetFp("str"), c.actor}; }

void ShootByParams(BuffCall& c) {
  const int trigger = c.p.GetI("trigger");
  BulletSpawn bullet{c.p.GetI("bullet_id"), c.p.GetS("bullet_action")};
  const Fp2 offset{c.p.GetFp("pos_x"), c.p.GetFp("pos_y")}, way{c.p.GetFp("dir_x"), c.p.GetFp("dir_y")};
  bullet.damage = c.p.GetFp("damage", 1);
  Fp scale = c.p.GetFp("scale", 1);
  const std::string tag = c.p.GetS("tag"), skill = c.p.GetS("skillactive_skill_name");
  if (!c.owner) return;
  // A trigger number loses its last digit to give the passive's id, so 22571 asks for 2257. The
  // passive's v(0) then replaces the damage parameter, while v(1) multiplies the scale; without
  // the passive no bullet is shot.
  if (trigger != 0) {
    const TriggerRef passive = Trigger(c.owner, trigger / 10);
    if (!passive) return;
    bullet.damage = passive.v(0);
    scale *= passive.v(1);
  }
  bullet.pos = c.actor->TransformPointToGlobal(offset);
  // The direction is written for a carrier that faces right, and x is mirrored by its facing.
  bullet.dir = {way.x * c.actor->DirFp(), way.y};
  bullet.skill = LastSkill(c.owner);
  if (!skill.empty()) {
    // A named skill takes the place of the last one used. If the name is not found the bullet gets
    // no skill at all, not the last one.
    const Ref<PlayerSkill> named = c.owner->SkillMgr->FindSkillByActionName(skill);
    bullet.skill = named ? named->SkillActivate : nullptr;
  }
  const Ptr<BulletObj> made = Shoot(c.owner, bullet);
  if (!made) return;
  made->SetScale(scale);
  if (!tag.empty()) AddTag(made, tag);
}

// Only the bullets of players are found.
template <class Test> void EndBullets(const BuffCall& c, const Test& isMeant) {
  if (!c.player) return;
  // A bullet must have this id and also pass the test, so DestroyBulletByID can pass a test that
  // is always true.
  const int id = c.p.GetI("bullet_del");
  for (const auto& bullet : OwnBullets(c.player)) {
    if (bullet->BaseID() == id && isMeant(bullet)) bullet->OnActionChangeToDestroy();
  }
}

// The bark in front of the big tree wards off most of a hit.
void HitBigTree(BuffCall& c) {
  if (c.hit->HitData && c.hit->HitData->Victim && c.hit->HitData->Victim->NoCombo) return;
  const int box = c.hit->BehitBoxIndex();
  // Box 0 only swaps the usual hit effect for the tree's own and leaves the damage as it is. Box 1
  // is the bark, and other boxes are left alone.
  if (box == 0) {
    c.hit->HitEffEnable = false;
    PlayEffect(c.actor, "Monster/Bigtree/bigtree_hit_05");
    SceneEffect("Monster/Bigtree/bigtree_hit_06", HitCenter(c.actor), {1, 1}, 0, 1);
  }
  if (box != 1) return;
  c.hit->HitEffEnable = false;
  // A hit of 100 on the bark is scaled to 20.
  ScaleDamage(c.hit, .2_fp);
  c.hit->DestActionName.clear();
  const Fp face = c.hit->AttackFace;
  // The effects appear .6 to the side the blow came from: with an attack face of 1, that is left
  // of the tree. The angle below becomes 180 for face 1 and 0 for face -1.
  const Fp2 place = c.actor->PositionFp() + Fp2{-face * .6_fp, 1.5_fp};
  SceneEffect("Monster/Bigtree/bigtree_hit_01", place, {-face, 1});
  SceneEffect("Hit/mhcr2_parry1_02", place, {1.5_fp, 1.5_fp}, (face + 1) * 90, 1);
  c.actor->PlayAudio("sfx_bigtree_bark");
}

}  // namespace

void AddGenericActions(BuffFuncs& f) {
  f("ChangeBuffWhenAction", "buff $buff") = [](BuffCall& c) {
    if (!IsReadyForChange(c)) return;
    // The parameters are read before any buff changes, and the carrying buff is removed last, so
    // nothing uses it after its removal. An empty "buff_new" turns this into a plain removal.
    const BuffGrant buff = NewBuff(c);
    const bool isReplaced = c.p.GetI("removeself") == 1;
    if (!buff.id.empty()) AddBuff(c.actor, buff);
    if (isReplaced) RemoveBuff(c.actor, c.buff->Idx());
  };
  f("ChangeBuffAndCreateBulletWhenAction", "bullet 800001, buff $buff") = [](BuffCall& c) {
    if (!IsReadyForChange(c)) return;
    const BuffGrant buff = NewBuff(c);
    const bool isReplaced = c.p.GetI("removeself") == 1;
    AddBuff(c.actor, buff);
    if (!isReplaced) return;
    // The bullet belongs to the swap and is shot only when the old buff goes.
    Shoot(c.actor, {800001, "fire", {}, {1, 0}});
    RemoveBuff(c.actor, c.buff->Idx());
  };
  f("CreateBullet", "bullet $bullet_id") = ShootByParams;
  // Takes the bullets of the carrier and filters them by logic and tag, where EndBullets takes
  // those of c.player and filters by id.
  f["DestroyBulletByTag"] = [](BuffCall& c) {
    for (const auto& bullet : OwnBullets(c.actor, c.p.GetS("bullet_logic"), c.p.GetS("bullet_tag"))) {
      if (bullet) bullet->OnActionChangeToDestroy();
    }
  };
  f["DestroyBulletByAction"] = [](BuffCall& c) {
    const std::string action = c.p.GetS("bullet_action");
    EndBullets(c, [&](const Ptr<BulletObj>& bullet) { return ActionOf(bullet) == action; });
  };
  f["DestroyBulletByID"] = [](BuffCall& c) { EndBullets(c, [](const Ptr<BulletObj>&) { return true; }); };
  f("BigTreeBehit",
    "effect Hit/mhcr2_parry1_02, effect Monster/Bigtree/bigtree_hit_01, effect Monster/Bigtree/bigtree_hit_05, effect "
    "Monster/Bigtree/bigtree_hit_06") = HitBigTree;
  f["ChangeAction"] = [](BuffCall& c) {
    if (!c.actor) return;
    const std::string air = c.p.GetS("action_air");
    // The air action needs both a name and a height above 1.5; otherwise the ground action is
    // used.
    const bool flies = !air.empty() && Height(c.actor) > 1.5_fp;
    c.actor->ActionMgr->ChangeAction(flies ? air : c.p.GetS("action"));
  };
}

}  // namespace zarn

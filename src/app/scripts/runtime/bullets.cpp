/*
 * Sends out bullets through the bullet manager of the current battle, and finds, ends or sends
 * home those that already fly. The skill lookups give the record that a spawn carries to count as
 * part of a skill. Shoot and OwnBullets go through BattleBase::Cur, so they need a running battle.
 */
#include "app/scripts/runtime/bullets.h"

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/player_skill.h"
#include "app/battle/player/player_skill_mgr.h"
#include "app/scripts/runtime/buffs.h"

namespace zarn {

Ptr<BulletObj> Shoot(const Ptr<ActorBase>& caster, const BulletSpawn& bullet) {
  const Fp2 from = bullet.pos ? *bullet.pos : caster->PositionFp();
  // Left out, the way is level and follows the caster's facing: a DirFp of -1 gives (-1, 0).
  const Fp2 way = bullet.dir ? *bullet.dir : Fp2{caster ? caster->DirFp() : Fp::One, 0};
  return BattleBase::Cur->BulletMgr->CreateBulletByParams(caster, bullet.id, from, way, bullet.damage, bullet.action,
                                                          bullet.skill, bullet.params);
}

Ref<SkillActivateFixedPointWrap> LastSkill(const Ptr<PlayerObj>& player) {
  const Ptr<PlayerSkill> skill = player->LastSkill();
  return skill ? skill->SkillActivate : nullptr;
}

Ref<SkillActivateFixedPointWrap> SkillOf(const Ptr<PlayerObj>& player, const std::string& action) {
  const Ref<PlayerSkill> skill = player ? player->SkillMgr->FindSkillByActionName(action) : nullptr;
  return skill ? skill->SkillActivate : nullptr;
}

// Text that begins with "v" must go on with a number and needs a skill: "v2" reads AttrValue(2).
// For other text the skill isn't touched, so it may be none.
Fp SkillValue(const Ptr<PlayerSkill>& skill, const std::string& name, Fp otherwise) {
  return name.starts_with('v') ? skill->AttrValue(ParseInt(name.substr(1)).value()) : otherwise;
}

List<Ptr<BulletObj>> OwnBullets(const Ptr<ActorBase>& caster, const std::string& group, const std::string& tag) {
  return BattleBase::Cur->BulletMgr->GetBulletsByCasterAndActionGroupAndTag(caster, group, tag);
}

Ptr<BulletObj> EndOldest(const List<Ptr<BulletObj>>& bullets, int most) {
  if (bullets.Count() <= most) return {};
  Ptr<BulletObj> oldest = bullets.front();
  for (const auto& bullet : bullets) {
    // The largest Time wins, and a tie moves on to the later entry: of 2, 5 and 5 the last one
    // ends. One call ends one bullet, however many there are too many.
    if (bullet->Time >= oldest->Time) oldest = bullet;
  }
  oldest->OnActionChangeToDestroy();
  return oldest;
}

bool ReturnBoomerang(const Ptr<BulletObj>& bullet) {
  for (const std::string kind : {"huixuanbiao", "huixuanbiaos"}) {
    if (HasTag(bullet, "leiji_" + kind)) {
      // The tag "leiji_huixuanbiao" leads to the action "huixuanbiao_dis".
      bullet->ActionMgr->ChangeAction(kind + "_dis");
      return true;
    }
  }
  return false;
}

}  // namespace zarn

#pragma once

#include <optional>
#include <string>

#include "app/battle/actor/bullet_obj.h"
#include "app/scripts/runtime/calls.h"

namespace zarn {

// A place or a direction that may be left out.
struct Spot : std::optional<Fp2> {
  Spot() = default;
  Spot(Fp2 place) : optional(place) {}
  Spot(Fp x, Fp y) : optional(Fp2{x, y}) {}
};

// A bullet to send out: Shoot(c.actor, {800003, "break_iceboom", Center(c.actor)}).
struct BulletSpawn {
  int id = 0;
  std::string action;        // that it starts with; empty: its own
  Spot pos = {}, dir = {};   // left out: where its caster stands, and the way it faces
  Fp damage = 1;             // times that of its table row
  Ref<SkillActivateFixedPointWrap> skill = {};
  Ref<ParamSet> params = {};
};

// It has run its first frame when this returns, and may have hit already. None when there is no such bullet.
Ptr<BulletObj> Shoot(const Ptr<ActorBase>& caster, const BulletSpawn& bullet);
// What a bullet needs to count as part of the skill that the player used last; none before the first one.
Ref<SkillActivateFixedPointWrap> LastSkill(const Ptr<PlayerObj>& player);
Ref<SkillActivateFixedPointWrap> SkillOf(const Ptr<PlayerObj>& player, const std::string& action);  // or none
// Parameters name the values of a skill: "v2". Any other text gives the default.
Fp SkillValue(const Ptr<PlayerSkill>& skill, const std::string& name, Fp otherwise = 1);

// Empty texts match all, and so does no caster.
List<Ptr<BulletObj>> OwnBullets(const Ptr<ActorBase>& caster, const std::string& group = {}, const std::string& tag = {});
// Ends the oldest one when there are more than that; it is the result, or none.
Ptr<BulletObj> EndOldest(const List<Ptr<BulletObj>>& bullets, int most);
// Two kinds of boomerangs can't be turned round: they go home. False for all others.
bool ReturnBoomerang(const Ptr<BulletObj>& bullet);

}  // namespace zarn

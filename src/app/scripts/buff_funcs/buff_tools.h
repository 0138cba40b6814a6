#pragma once

#include <algorithm>
#include <string>

#include "app/battle/action/action_mgr.h"
#include "app/battle/action/items/hit_data.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/scripts/buff_funcs/themes.h"
#include "app/scripts/runtime/actor_func_utils.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/effects.h"
#include "app/scripts/runtime/held.h"
#include "app/scripts/runtime/hits.h"
#include "app/scripts/runtime/places.h"
#include "app/scripts/runtime/scans.h"
#include "app/scripts/runtime/timing.h"
#include "app/scripts/runtime/triggers.h"

namespace zarn {

// What only functions of buffs need.

// The name of a hit's data; empty without.
std::string HitId(const Ptr<ActorHitResult>& hit);
template <class... Id> bool IsHit(const Ptr<ActorHitResult>& hit, const Id&... ids) {
  const std::string id = HitId(hit);
  return ((id == ids) || ...);
}

bool CountsForCombo(const Ptr<ActorHitResult>& hit);  // unless its data says no
bool ByAttack(const Ptr<ActorHitResult>& hit);  // by an attack or a dash, and not by a skill

std::string ActionOf(const Ptr<ActorBase>& actor);  // empty without one
template <class... Name> bool IsIn(const Ptr<ActorBase>& actor, const Name&... actions) {
  const std::string action = ActionOf(actor);
  return ((action == actions) || ...);
}

void SetStack(const Ptr<Buff>& buff, int stack);  // with all that hangs on it

// "act1", "act2" … name this one. The first empty one ends the list, and counts.
bool IsListed(ParamSet& p, const std::string& name);
// Whom to look for, by the filters among the parameters.
TargetScanParamRarelyUsed FilterOf(const BuffCall& c);
ActorTargetFactionFilter FactionOf(const BuffCall& c);  // "TargetFilter": enemies without one, all for an unknown one

// One of these bullets lies so near, and is younger than that.
template <class... Action> bool LiesNear(const Ptr<ActorBase>& actor, Fp2 reach, Fp age, const Action&... actions) {
  const Scan around{.range = Box(reach.x, reach.y), .faction = ActorTargetFactionFilter::ally};
  return std::ranges::any_of(ScanBullets(actor, around),
                             [&](const auto& bullet) { return IsIn(bullet, actions...) && bullet->Time < age; });
}
// What enemies have thrown, as near as the buff is strong.
List<Ptr<BulletObj>> ThrownNear(const BuffCall& c);
constexpr Fp stepHeight = 2.5_fp;  // what grows from the ground reaches nobody who is higher

// Where an effect goes and how large it is: "offsetx", "offsety", "bindPos"; "scale", "front".
Fp2 EffectPlace(const BuffCall& c);
Fp2 EffectScale(const BuffCall& c);
// Of what must fit the actor's body and grows with its own scale.
Fp BodyScale(const Ptr<ActorBase>& actor, Fp usualHeight = 1.6_fp);
// The shield that the caster has given was hit: "effect", "scale", "front", "lifeOverride", "audio". Its passives hear of
// it.
void ShowShieldHit(const BuffCall& c, Fp2 at);

// The end of somebody whom nobody has killed. The body is gone at once, then the action begins, if any.
void Vanish(const Ptr<PlayerObj>& player, const std::string& action = {});
// Some hits of the guest morve leave ice whole, and cause no reaction.
bool SparesIce(const Ptr<ActorHitResult>& hit);

// Players who are held struggle free by pressing anything.
struct LastTurn {
  Fp dir, time = 9999;  // to which side, and how long the buff still had then
};
inline PerBattle<LastTurn> lastTurn;
bool IsStruggling(const Ptr<ActorBase>& actor);

}  // namespace zarn

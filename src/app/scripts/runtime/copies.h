#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "app/scripts/runtime/battle_utils_js.h"
#include "app/scripts/runtime/buffs.h"
#include "app/scripts/runtime/bullets.h"

namespace zarn {

// What a copy has of its own. It stands where its model does, faces the same way, fights on the same side, and is
// drawn just behind it.
struct CopyLook {
  std::vector<std::string> tags = {};  // beside those of its model
  std::string onlyTags = {};           // in place of those, with commas
  Spot at = {};
  Fp dir = {};                         // 0: as its model
  std::vector<BuffGrant> buffs = {};
  std::string action = {};     // that it begins with; empty: the usual one
  bool lastSkill = false;      // it counts as using the hero's last skill
  bool noSkills = false;       // none of its own
  bool noEffects = false;      // its actions show none
  int32_t order = -1;          // among what is drawn on the layer
  std::function<void(ActorSettings&)> change = {};  // of what it is made from
};

// The hero's potentials and blessings, as they are now.
void CopyTriggers(const Ptr<PlayerObj>& hero, const Ptr<PlayerObj>& copy);

// A summoned image of a hero, or none.
Ptr<PlayerObj> CopyHero(const Ptr<ActorBase>& hero, const CopyLook& look);
// The same as a monster with a row of its own. It isn't moved when its place is given.
Ptr<PlayerObj> CopyMonster(const Ptr<ActorBase>& summoner, const BattleUtilsJs::SummonMonsterParams& monster,
                           const CopyLook& look);

// A shadow of the storm looks like one, and appears with an effect just behind its model.
void DressShadow(const Ptr<ActorBase>& model, const Ptr<PlayerObj>& shadow, const std::string& effect);

// How data wants a summoned monster to begin. It is read before that comes, and given to it then.
class SummonedStart {
 public:
  explicit SummonedStart(const ActorCall& c);
  void Give(const ActorCall& c, const Ptr<PlayerObj>& npc) const;

 private:
  Fp2 place;
  bool isMirror;
  Fp guarded;  // for how long
  std::string tags[2];
};

// Of the actor's enemies with a tag the oldest end, until there are less than `limit`.
void EndSurplus(const Ptr<ActorBase>& actor, const std::string& tag, int limit);

}  // namespace zarn

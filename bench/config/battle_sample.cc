// Compiled by the benchmark, not part of any program: like a source of the battle, with and without its tables.
#include <string>

#include "engine/core/event.h"
#include "engine/core/format.h"
#include "engine/core/list.h"
#include "engine/core/ordered_map.h"
#include "engine/core/pointers.h"
#include "fixed/fp.h"
#ifdef TABLES
#include "config/xlsx_fixed_point/action_instruction_match_config.h"
#include "config/xlsx_fixed_point/base_actor_attr_conf.h"
#include "config/xlsx_fixed_point/bullet_config.h"
#include "config/xlsx_fixed_point/hero_config.h"
#include "config/xlsx_fixed_point/monster_attr_config.h"
#include "config/xlsx_fixed_point/monster_config.h"
#include "config/xlsx_fixed_point/player_battle_trigger_detail.h"
#include "config/xlsx_fixed_point/skill_activate.h"
#include "config/xlsx_fixed_point/skill_attr.h"
#include "config/xlsx_fixed_point/skill_damage.h"
#include "config/xlsx_fixed_point/st_attr.h"
#endif

namespace zarn {

// Stands for a battle unit whose damage map goes from an attacker's number to a fixed-point
// amount, so each attacker has one entry at most.
class Actor : public Object {
 public:
  std::string name;
  Fp hp;
  List<Fp> mp;
  OrderedMap<int, Fp> damage;
  Event<int> hit;
};

// Stores the actor's whole current hp under the attacker, replacing an earlier entry of the same
// one, and only then raises the event, so handlers already see the new entry. The mp list needs at
// least one element by the time they have run.
Fp Hit(const Ptr<Actor>& actor, int attacker) {
  actor->damage[attacker] = actor->hp;
  actor->hit.Raise(attacker);
  return actor->mp[0];
}

std::string Describe(const Ptr<Actor>& actor) { return Format("{0} has {1}", actor->name, actor->mp.Count()); }

#ifdef TABLES
using Xlsx = XlsxFixedPoint::Xlsx;

// Reads four tables, and Damage reads six more: together the ten that CompileReaders names in its
// output, so a table added here changes that text.
void SetUp(const Ptr<Actor>& actor, int id) {
  auto hero = Xlsx::HeroConfigFixedPoint().Get(id);
  actor->mp = hero->MpRecover();
  for (auto attribute : Xlsx::BaseActorAttrConfFixedPoint().Get(id)->Attr()) actor->hp += attribute->Value();
  auto monster = Xlsx::MonsterConfigFixedPoint().Get(id);
  actor->name = monster->Name();
  // The attributes have a key of two parts, the number from the monster's row and a level, here 1.
  // A row with 200 hp and a rate of 1.5 gives 300.
  actor->hp = Xlsx::MonsterAttrConfigFixedPoint().Get(monster->MonsterAttr(), 1)->Hp() * monster->MonsterHpRate();
}

Fp Damage(int attacker, const std::string& action) {
  Fp damage = Xlsx::SkillDamageFixedPoint().Get(attacker, action)->DamageRatio()[0];
  // These loops take in the rows of whole tables, whoever attacks, so iteration gets compiled
  // beside the look-ups by key.
  for (auto skill : Xlsx::SkillAttrFixedPoint()) damage += skill->Damage();
  for (auto skill : Xlsx::SkillActivateFixedPoint()) damage += skill->Timeout();
  damage += Xlsx::BulletConfigFixedPoint().Get(attacker, action)->Width();
  damage += Xlsx::PlayerBattleTriggerDetailFixedPoint().Get(attacker, 1)->Value()[0];
  return damage + Xlsx::ActionInstructionMatchConfigFixedPoint().Get(attacker)->ActionCd();
}
#endif

}  // namespace zarn

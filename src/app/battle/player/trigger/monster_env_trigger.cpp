/*
 * Keeps a list of effects for the monsters of one battle and turns them into trigger nodes on the
 * monsters themselves. Add hands a new item to the monsters already there, and
 * AddMonsterTriggersOnSpawn hands the kept items to one that comes later; both go through Apply,
 * which checks tags and builds the node. Removal goes by id through the same actor list. Applying
 * or removing can run trigger and buff code that changes the lists being walked, so the loops go
 * by index and read the size again.
 */
#include "app/battle/player/trigger/monster_env_trigger.h"

#include <algorithm>

#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "engine/core/format.h"
#include "engine/core/text.h"
#include "fixed/fp_extra.h"

namespace zarn {
namespace {

List<std::string> SplitTags(const std::string& tags) {
  List<std::string> list;
  // Empty pieces are dropped, so "a,,b" gives two tags and an empty text gives an empty list,
  // which for the white list means no restriction.
  for (const std::string_view tag : Split(tags, ",", EmptyPieces::Drop)) list.emplace_back(tag);
  return list;
}

Ptr<PlayerObj> AsLivingMonster(Ptr<ActorBase> actor) {
  const Ptr<PlayerObj> player = actor ? actor->AsPlayer() : nullptr;
  return player && player->IsMonster() && player->ActiveState == ActorActivity::Active ? player : nullptr;
}

// Those on the players' side get nothing.
bool IsMeant(Ptr<PlayerObj> monster) { return monster && monster->Faction != static_cast<int32_t>(ActorFaction::Player); }

int32_t Apply(const MonsterEnvTrigger& item, PlayerObj& monster) {
  const auto hasTag = [&](const std::string& tag) { return monster.TagMgr->HasTag(tag); };
  // One matching white tag is enough, but a black tag refuses the monster even when a white one
  // matched.
  if (!item.TagWhiteList.empty() && std::ranges::none_of(item.TagWhiteList, hasTag)) return 0;
  if (std::ranges::any_of(item.TagBlackList, hasTag)) return 0;
  const Ref<PlayerTriggerNode> node = PlayerTriggerMgr::NewTriggerNode(item.Id, MathFpExtra::RoundToInt(item.Lv));
  if (node) {
    // The node goes into its list before the start types fire, so a function run by that start can
    // already find or remove it.
    monster.TriggerMgr->AddTriggerNode(node);
    monster.TriggerMgr->TriggerNodeStartOnInstantAdded(node);
  }
  return 1;
}

}  // namespace

void MonsterEnvTrigger::SetTagWhiteList(const std::string& tags) { TagWhiteList = SplitTags(tags); }
void MonsterEnvTrigger::SetTagBlackList(const std::string& tags) { TagBlackList = SplitTags(tags); }

std::string MonsterEnvTrigger::ToString() const {
  return Format("{0},{1},{2}, {3},{4}, {5}", Id, Lv, SourceType, SourceId, Join(TagWhiteList, ","), Join(TagBlackList, ","));
}

void MonsterEnvTriggerMgr::Add(const Ref<MonsterEnvTrigger>& item) {
  // An id that is already kept wins: adding it again with another level changes nothing.
  if (Find(item->Id)) return;
  Items.push_back(item);
  const auto& actors = m_Owner->PlayerObjMgr->ActorList;
  // Apply may run a trigger function that shortens the actor list, hence the check of i against
  // the current size.
  for (size_t i = actors.size(); i-- > 0;) {
    const Ptr<PlayerObj> monster = i < actors.size() ? AsLivingMonster(actors[i]) : nullptr;
    if (IsMeant(monster)) Apply(*item, *monster);
  }
}

Ref<MonsterEnvTrigger> MonsterEnvTriggerMgr::Find(int32_t id) const {
  const auto found = std::ranges::find_if(Items, [&](const auto& item) { return item->Id == id; });
  return found == Items.end() ? Ref<MonsterEnvTrigger>() : *found;
}

void MonsterEnvTriggerMgr::RemoveFromMonsters(const MonsterEnvTrigger& item) {
  const auto& actors = m_Owner->PlayerObjMgr->ActorList;
  for (size_t i = 0; i < actors.size(); ++i) {
    // Faction is not asked here, so a monster that changed sides after getting the effect loses it
    // as well.
    if (const Ptr<PlayerObj> monster = AsLivingMonster(actors[i])) monster->TriggerMgr->RemoveTriggerNodeByIdx(item.Id);
  }
}

void MonsterEnvTriggerMgr::RemoveById(int32_t id) {
  const Ref<MonsterEnvTrigger> item = Find(id);
  if (!item) return;
  RemoveFromMonsters(*item);
  Items.Remove(item);
}

void MonsterEnvTriggerMgr::RemoveAll() {
  // Items is emptied first, so a monster that spawns during the removal gets none of these
  // effects.
  const List<Ref<MonsterEnvTrigger>> removed = std::exchange(Items, {});
  for (size_t i = removed.size(); i-- > 0;) RemoveFromMonsters(*removed[i]);
}

int32_t MonsterEnvTriggerMgr::AddMonsterTriggersOnSpawn(Ptr<PlayerObj> monster) {
  if (!IsMeant(AsLivingMonster(monster))) return 0;
  int32_t count = 0;
  // The temporary Ref keeps the item alive until Apply returns, even if a function it starts
  // removes that item from Items.
  for (size_t i = 0; i < Items.size(); ++i) count += Apply(*Ref(Items[i]), *monster);
  return count;
}

void MonsterEnvTriggerMgr::Release() {
  // Monsters keep the nodes they have. Add must not be called after this, as it reaches the actors
  // through m_Owner.
  m_Owner = nullptr;
  Items.clear();
}

}  // namespace zarn

/*
 * Brings heroes and monsters into a battle, takes them out again, reports deaths and answers who
 * is present. PlayerObjMgr owns the list of actors and PlayerSelf points to the local one, so code
 * that removes that hero clears the pointer as well. Creation fills a settings object from the
 * config tables, hands it to PlayerObjMgr and, for the local hero and monsters, tells the script.
 * Scripts can change the battle during such calls, which is why loops that call out go by index.
 * Temporary actor lists come from one pool shared by all battles, and UpdateCacheList takes back
 * those lent for a tick.
 */
#include <deque>
#include <unordered_set>

#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_define.h"
#include "app/battle/actor/bullet_mgr.h"
#include "app/battle/actor/bullet_obj.h"
#include "app/battle/actor/view/actor_effect_mgr.h"
#include "app/battle/actor/view/actor_model.h"
#include "app/battle/buff/buff.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_js_object.h"
#include "app/battle/core/battle_scene.h"
#include "app/battle/core/battle_statistic.h"
#include "app/battle/core/guarded.h"
#include "app/battle/core/online_mode.h"
#include "app/battle/core/played_here.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_ai.h"
#include "app/battle/player/player_combo.h"
#include "app/battle/player/player_grab.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/vfx/particle_collector.h"
#include "config/xlsx_fixed_point/hero_config.h"
#include "config/xlsx_fixed_point/monster_config.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"

namespace zarn {
namespace {

// Zero HP counts as dead here, even while the actor still stands in ActorList.
bool IsLivingMainHero(const PlayerObj& player) { return IsMainHero(player) && !player.Attr->IsHPZero(); }

// The resistance protects an actor only while the caller passes false; with true nobody is spared
// and the attribute is not even read.
bool IsSpared(const ActorBase& actor, bool includeNoAutoKill) {
  return !includeNoAutoKill && actor.Attr->GetResistance(ActorAttrResistance::NoAutoKill);
}

// Leaves HP alone and plays no dead action. Effects are stopped first, while the actor is still
// active.
void EndQuietly(ActorBase& actor) {
  if (actor.EffectMgr()) actor.EffectMgr()->StopAll(true);
  actor.DeactivateOnDeadEnd();
}

// Gives an empty string for a hero without skins, so callers need no check of their own.
std::string FirstSkin(const HeroConfigFixedPointWrap& hero) { return hero.Skin().Count() > 0 ? hero.Skin()[0] : ""; }

// Walks from an actor to those it refers to: its casters, whoever grabs it and the casters of its
// buffs. This also reaches actors that have left the lists of the managers but are still pointed
// to.
class RefCollector {
 public:
  explicit RefCollector(List<Ptr<ActorBase>>& found) : found(found) {}

  void Collect(Ptr<ActorBase> actor) {
    // An actor is marked as known before its references are followed. Two actors that point to
    // each other therefore end the recursion, and each one is found once.
    if (!actor || !known.insert(actor.Get()).second) return;
    found.push_back(actor);
    Collect(actor->RootCaster());
    Collect(actor->m_Caster);
    const Ptr<PlayerObj> player = actor->AsPlayer();
    if (!player) return;
    if (player->Grab) Collect(player->Grab->GrabbedBy);
    if (!player->BuffMgr) return;
    for (const Ref<Buff>& buff : player->BuffMgr->m_BuffList) {
      // A buff without a direct caster is passed over entirely, so its root caster is not asked
      // for either.
      if (!buff->Caster()) continue;
      Collect(buff->Caster());
      Collect(buff->RootCaster());
    }
  }

 private:
  List<Ptr<ActorBase>>& found;
  std::unordered_set<const ActorBase*> known;
};

}  // namespace

// ---- Heroes and monsters come

Ptr<PlayerObj> BattleBase::CreatePlayerSelf(int32_t heroId, Fp x, Fp y, const std::string& bornAction,
                                            const std::string& skin, Ptr<ActorAttrBaseSet> attr, bool dontChangeCamera,
                                            const std::string& preferLogicResSurfix) {
  FSP_TRACK(19, heroId, x, y);
  // PlayerSelf is emptied before the old hero is deactivated, so whatever that sets off no longer
  // finds it as the local player. This comes before the lookup: an unknown heroId still removes
  // the old hero and leaves the battle without one.
  if (const Ptr<PlayerObj> old = std::exchange(PlayerSelf, nullptr)) old->DeactivateOnDeadEnd();
  const Ref<HeroConfigFixedPointWrap> hero = XlsxFixedPoint::Xlsx::HeroConfigFixedPoint().Get(heroId);
  if (!hero) return {};

  const auto settings = MakeOwn<ActorSettings>();
  settings->BaseID = heroId;
  settings->InitFromHeroConfig(heroId);
  settings->Faction = static_cast<int32_t>(ActorFaction::Player);
  settings->Position = {x, y};
  settings->Dir = 1;
  settings->Attr.InitFromHeroIdAndAttrBaseSet(heroId, attr);
  settings->BornAction = bornAction;
  settings->RenderOrder = ActorDefine::HeroDefaultRenderOrder;
  settings->PreferLogicResSurfix = preferLogicResSurfix;
  // A skin named by the caller wins; an empty name falls back to the first one in the hero's row.
  settings->SetSkinInfo(skin.empty() ? FirstSkin(*hero) : skin, nullptr);

  // PlayerSelf is set before the camera and the script are told, since both may look for the local
  // player. It stays null if creation fails.
  PlayerSelf = Cast<PlayerObj>(PlayerObjMgr->CreateHero(hero->LogicRes(), settings));
  if (!PlayerSelf) return {};
  PlayerSelf->InitAsSelfPlayer();
  if (const Ptr<ActorModel> model = PlayerSelf->ActorModel) {
    if (const auto collector = model->GetComponentInChildren<Moxa::VFX::ParticleCollector>()) collector->SetTag("actor");
    // The camera follows the new hero in either case. dontChangeCamera only spares the jump to it.
    if (CameraDirector()) {
      CameraDirector()->ForceSetSinglePlayerFollowTarget(&model->transform());
      if (!dontChangeCamera) CameraDirector()->TeleportToTarget();
    }
  }
  // The script told of the spawn may remove or replace PlayerSelf, so the hero made here is kept
  // in a local for the return value.
  const Ptr<PlayerObj> player = PlayerSelf;
  NotifyPlayerSpawn(player);
  return player;
}

void BattleBase::NotifyPlayerSpawn(Ptr<PlayerObj> pl) {
  FSP_TRACK(20);
  if (BattleJs) BattleJs->JsBattlePlayerSpawn(pl);
}

// Returns null for an unknown monsterId or when creation fails, and the script hears of the
// monster only on success. The tag travels in the ParamSet under the key "Tag".
Ptr<PlayerObj> BattleBase::CreateNpc(int32_t monsterId, const std::string& tag, Fp x, Fp y) {
  FSP_TRACK(21, monsterId, x, y);
  const Ref<MonsterConfigFixedPointWrap> row = XlsxFixedPoint::Xlsx::MonsterConfigFixedPoint().Get(monsterId);
  if (!row) return {};
  const auto start = MakeOwn<MonsterStartParams>();
  start->MonsterConfig = row;
  start->Pos = {x, y};
  start->Dir = 1;
  start->ParamSet->Set("Tag", tag);
  const Ptr<PlayerObj> monster = PlayerObjMgr->CreateMonsterActor(start);
  if (monster) NotifyPlayerSpawn(monster);
  return monster;
}

// Unlike CreatePlayerSelf, this leaves PlayerSelf and the camera alone and does not call
// NotifyPlayerSpawn, so a caller that wants the script to know must see to it.
Ptr<PlayerObj> BattleBase::CreatePlayerReplica(int32_t heroId, const std::string& name, Fp x, Fp y, bool autonomous) {
  FSP_TRACK(22, heroId, x, y);
  const Ref<HeroConfigFixedPointWrap> hero = XlsxFixedPoint::Xlsx::HeroConfigFixedPoint().Get(heroId);
  if (!hero) return {};
  const auto settings = MakeOwn<ActorSettings>();
  settings->BaseID = heroId;
  settings->InitFromHeroConfig(heroId);
  settings->Name = name;
  settings->Faction = static_cast<int32_t>(ActorFaction::Player);
  settings->Position = {x, y};
  settings->Dir = settings->Scale = 1;
  settings->Attr.BaseAttr.InitFromHeroConfig(heroId);
  // Comes after InitFromHeroConfig so that 100 of 100 HP replaces what the hero's row gave.
  settings->Attr.BaseAttr[EAttrType::MaxHp] = settings->Attr.BaseAttr[EAttrType::Hp] = 100;
  settings->BornAction = "stand";
  settings->SetSkinInfo(FirstSkin(*hero), nullptr);
  const Ptr<PlayerObj> player = Cast<PlayerObj>(PlayerObjMgr->CreateHero(hero->LogicRes(), settings));
  if (player) player->InitAsReplicaPlayer(autonomous);
  return player;
}

void BattleBase::NotifyPlayerBornOK(Ptr<PlayerObj> pl) {
  FSP_TRACK(23);
  if (BattleJs) BattleJs->JsBattlePlayerBornOK(pl);
}

// ---- They go

void BattleBase::RemovePlayerSelf() {
  FSP_TRACK(24);
  // Online there may be several main heroes, so all of them go, not just the local one.
  if (PvpDefine::IsOnlineMode()) return RemoveAllMainPlayers();
  if (!PlayerSelf) return;
  // The pointer is cleared first, so nothing called during the deactivation can reach the hero
  // through PlayerSelf.
  std::exchange(PlayerSelf, nullptr)->DeactivateOnDeadEnd();
  PlayerObjMgr->ValidatePlayers(false);
}

void BattleBase::RemoveAllMainPlayers() {
  FSP_TRACK(25);
  if (!PlayerObjMgr) return;
  // Goes by index and reads Count anew in each round, because deactivating an actor may change the
  // list and would invalidate a range loop.
  for (int i = 0; i < PlayerObjMgr->ActorList.Count(); ++i) {
    const Ref<ActorBase> actor = PlayerObjMgr->ActorList[i];
    const Ptr<PlayerObj> player = actor->AsPlayer();
    if (player && player->PlayerObjType == PlayerObjType::MainHero) player->DeactivateOnDeadEnd();
  }
  PlayerSelf = nullptr;
  PlayerObjMgr->ValidatePlayers(false);
}

void BattleBase::RemoveNpc(Ptr<ActorBase> actor) {
  FSP_TRACK(26);
  if (actor) actor->DeactivateOnDeadEnd();
}

// Kills with the full course of a death, while the Quiet variants just deactivate. Without
// PlayerSelf there is no side to compare with and nothing happens.
void BattleBase::KillAllEnemyPlayers(bool includeNoAutoKill) {
  FSP_TRACK(27, includeNoAutoKill);
  if (!PlayerSelf) return;
  // Copied before the loop, since a death may run code that clears PlayerSelf.
  const int32_t ownFaction = PlayerSelf->Faction;
  Guarded([&] {
    for (int i = 0; i < PlayerObjMgr->ActorList.Count(); ++i) {
      const Ref<ActorBase> actor = PlayerObjMgr->ActorList[i];
      // Actors already at zero HP are left out, or they would die a second time.
      if (actor->Faction == ownFaction || IsSpared(*actor, includeNoAutoKill) || actor->Attr->IsHPZero()) continue;
      // HP is zero before OnHPZero runs, so code reached from there already sees a dead actor. The
      // dead action comes last.
      actor->Attr->SetHP(0);
      actor->OnHPZero(true, false, nullptr);
      actor->ActionMgr->ChangeAction(actor->ActionMgr->CurrentDeadAction());
    }
  });
}

void BattleBase::KillAllEnemyPlayersQuiet(bool includeNoAutoKill) {
  FSP_TRACK(28, includeNoAutoKill);
  if (!PlayerSelf) return;
  const int32_t ownFaction = PlayerSelf->Faction;
  Guarded([&] {
    for (int i = 0; i < PlayerObjMgr->ActorList.Count(); ++i) {
      const Ref<ActorBase> actor = PlayerObjMgr->ActorList[i];
      // HP is not tested here, so enemies that are already dying are removed too.
      if (actor->Faction != ownFaction && !IsSpared(*actor, includeNoAutoKill)) EndQuietly(*actor);
    }
  });
}

// Goes by identity and not by faction: allies are removed as well, and without a PlayerSelf so is
// everyone who is not spared.
void BattleBase::KillAllOtherPlayersQuiet(bool includeNoAutoKill) {
  FSP_TRACK(29, includeNoAutoKill);
  for (int i = 0; i < PlayerObjMgr->ActorList.Count(); ++i) {
    const Ref<ActorBase> actor = PlayerObjMgr->ActorList[i];
    if (actor != PlayerSelf && !IsSpared(*actor, includeNoAutoKill)) EndQuietly(*actor);
  }
}

// Kills one actor per call, the first in the list that is alive and not PlayerSelf. Faction and
// NoAutoKill do not matter, so an ally may be the one.
void BattleBase::GMKill() {
  FSP_TRACK(30);
  for (int i = 0; i < PlayerObjMgr->ActorList.Count(); ++i) {
    const Ref<ActorBase> actor = PlayerObjMgr->ActorList[i];
    if (actor == PlayerSelf || actor->Attr->IsHPZero()) continue;
    actor->Attr->SetHP(0);
    actor->OnHPZero(true, true, nullptr);
    actor->ActionMgr->ChangeAction(ActorDefine::DefaultPlayerDeadActionName);
    return;
  }
}

namespace {

// Reaches actors and bullets whose direct caster is the one that went; those linked to it only
// through their root caster are not told. Both managers must exist.
void TellSummoned(const BattleBase& battle, Ptr<ActorBase> caster) {
  const auto tell = [&](const auto& list) {
    for (int i = 0; i < list.Count(); ++i) {
      const Ref<ActorBase> actor = list[i];
      if (actor->m_Caster == caster) actor->NotifyCasterDie(caster);
    }
  };
  tell(battle.PlayerObjMgr->ActorList);
  tell(battle.BulletMgr->BulletList);
}

void CountKill(PlayerObj& player, Ptr<PlayerObj> dead) {
  if (player.ComboKill) player.ComboKill->ProcPlayerKill(dead);
}

}  // namespace

// Summoned actors hear of the death even if triggerScript is false; all the rest depends on it.
// With no killer, or one who killed himself, combos are skipped, but statistics, script and
// listeners still get the news.
void BattleBase::NotifyPlayerDie(Ptr<PlayerObj> dead, Ptr<PlayerObj> killer, bool triggerScript) {
  FSP_TRACK(31, triggerScript);
  TellSummoned(*this, dead);
  if (!triggerScript) return;

  if (killer && killer != dead) {
    killer->TriggerMgr->NotifyOtherDie(dead);
    const bool isEnemy = dead->Faction != killer->Faction;
    // Tested before the online mode, so in PvP a kill counts for the killer alone.
    if (PvpDefine::IsPVPGameMode()) {
      if (isEnemy) CountKill(*killer, dead);
    } else if (PvpDefine::IsOnlineMode() || IsLocalCoopMode) {
      for (int i = 0; isEnemy && i < PlayerObjMgr->ActorList.Count(); ++i) {
        const Ptr<PlayerObj> player = PlayerObjMgr->ActorList[i]->AsPlayer();
        // In co-op one kill counts for each main hero, whoever struck, as long as the dead one is
        // not of the Player faction.
        const bool countsForAll = dead->Faction != static_cast<int32_t>(ActorFaction::Player);
        if (countsForAll && player && IsMainHero(*player)) CountKill(*player, dead);
      }
    } else if (isEnemy && PlayerSelf && dead->Faction != PlayerSelf->Faction) {
      CountKill(*PlayerSelf, dead);
    }
  }
  if (Statistics) Statistics->OnPlayerKill(killer, dead);
  if (BattleJs) BattleJs->CallRequired(&BattleJsObject::JsPlayerDie, "JsPlayerDie", dead, killer);
  BattleListener::NotifyPlayerDie(dead, killer);
}

void BattleBase::NotifyBulletDestroy(Ptr<BulletObj> bullet) {
  FSP_TRACK(32);
  TellSummoned(*this, bullet);
}

// ---- Who is there

const List<Ptr<PlayerObj>>& BattleBase::GetAllMainPlayers() {
  FSP_TRACK(33);
  if (PvpDefine::IsOnlineMode() || IsLocalCoopMode) return GetAllMainPlayersForDualMode(false);
  s_getPlayersCache.clear();
  if (PlayerSelf) s_getPlayersCache.push_back(PlayerSelf);
  return s_getPlayersCache;
}

const List<Ptr<PlayerObj>>& BattleBase::GetAllMainPlayersForDualMode(bool includeDead) {
  FSP_TRACK(34, includeDead);
  s_getPlayersCache.clear();
  for (const Ref<ActorBase>& actor : PlayerObjMgr->ActorList) {
    const Ptr<PlayerObj> player = actor->AsPlayer();
    if (player && (includeDead ? IsMainHero(*player) : IsLivingMainHero(*player))) s_getPlayersCache.push_back(player);
  }
  return s_getPlayersCache;
}

// Online the mode's main player comes first; PlayerSelf steps in while there is no mode or it has
// no player yet.
Ptr<PlayerObj> BattleBase::GetPlayerSelf() const {
  const Ptr<OnlineMode> mode = PvpDefine::IsOnlineMode() ? OnlineMode::Current : nullptr;
  const Ptr<PlayerObj> online = mode ? mode->MainPlayer() : nullptr;
  return online ? online : PlayerSelf;
}

// Offline this is PlayerSelf, dead or alive. Online it is the first living main hero in the order
// of ActorList, or null.
Ptr<PlayerObj> BattleBase::GetFirstNetMainPlayer() const {
  FSP_TRACK(35);
  if (!PvpDefine::IsOnlineMode()) return PlayerSelf;
  for (const Ref<ActorBase>& actor : PlayerObjMgr->ActorList) {
    const Ptr<PlayerObj> player = actor->AsPlayer();
    if (player && IsLivingMainHero(*player)) return player;
  }
  return {};
}

// Actors and bullets share one range of ids, and actors are searched first.
Ptr<ActorBase> BattleBase::GetActorByUniqueId(int32_t id) const {
  FSP_TRACK(36, id);
  if (const Ptr<ActorBase> actor = PlayerObjMgr->FindByUniqueId(id)) return actor;
  return BulletMgr->FindByUniqueId(id);
}

int32_t BattleBase::GenActorUniqueId() {
  FSP_TRACK(37);
  // Counts up before it tests: from 1 the first candidate is 2, and if 2 and 3 are taken the
  // result is 4. The id is not reserved, so it has to be given to an actor before it is sure to be
  // skipped.
  while (GetActorByUniqueId(++m_ActorUniqueIdGen)) {
  }
  return m_ActorUniqueIdGen;
}

namespace {

using ActorRefs = List<Ptr<ActorBase>>;

// Those of all battles. A list keeps its memory and its place.
struct TempActorLists {
  // A deque, because adding at its end leaves references to the elements valid, and borrowers hold
  // such references.
  std::deque<ActorRefs> all;
  // Both point into the deque: the first holds lists that are free, the second those lent until
  // the end of the tick.
  std::vector<ActorRefs*> s_tempActorListCache, s_perTickClearList;
  // Mirrors the free lists as a set, so that a second release is noticed without a search.
  std::unordered_set<const ActorRefs*> s_saftyCheck;
};

TempActorLists& TempLists() {
  static TempActorLists lists;
  return lists;
}

}  // namespace

// Hands out the list freed last and makes a new one only when none is free. It arrives empty,
// because releasing clears it.
ActorRefs& BattleBase::GetTempActorList(TempListClearType clearType) {
  FSP_TRACK(446, static_cast<int32_t>(clearType));
  TempActorLists& lists = TempLists();
  ActorRefs* list = nullptr;
  if (lists.s_tempActorListCache.empty()) {
    list = &lists.all.emplace_back();
  } else {
    list = lists.s_tempActorListCache.back();
    lists.s_tempActorListCache.pop_back();
    if (lists.s_saftyCheck.erase(list) == 0) {
      Moxa::Debug::LogTool::LogError("GamePlay", "Untracked element when s_tempActorListCache.Pop");
    }
  }
  // UpdateCacheList gives this list back, so its borrower must not release it too.
  if (clearType == TempListClearType::PerTick) lists.s_perTickClearList.push_back(list);
  return *list;
}

void BattleBase::ReleaseTempActorList(ActorRefs& list) {
  list.clear();
  TempActorLists& lists = TempLists();
  // A list that is already free is not added again, or two borrowers would later get the same one.
  if (lists.s_saftyCheck.insert(&list).second) lists.s_tempActorListCache.push_back(&list);
}

void BattleBase::ClearTempActorLists() { TempLists() = {}; }

void BattleBase::UpdateCacheList() {
  FSP_TRACK(447);
  std::vector<ActorRefs*>& lists = TempLists().s_perTickClearList;
  // Goes backwards because the free lists are a stack. If A, B and C were lent, they return as C,
  // B, A, and the next tick gets A first again, with the memory it had grown to.
  for (size_t i = lists.size(); i-- > 0;) ReleaseTempActorList(*lists[i]);
  lists.clear();
}

const ActorRefs& BattleBase::CollectActorRefsInBattle() const {
  FSP_TRACK(38);
  // Lent for the tick, so callers may read it until UpdateCacheList clears it and need not give it
  // back.
  ActorRefs& found = GetTempActorList(TempListClearType::PerTick);
  RefCollector collector(found);
  for (const Ref<ActorBase>& actor : PlayerObjMgr->ActorList) collector.Collect(actor);
  for (const Ref<BulletObj>& bullet : BulletMgr->BulletList) collector.Collect(bullet);
  return found;
}

void BattleBase::SetHoldLogic(BattleHoldLogicLevel level) {
  FSP_TRACK(39, static_cast<int32_t>(level));
  if (PvpDefine::PVPModeForbidden("SetHoldLogic")) return;
  // Stored before the script is told, so a script that reads HoldLogic sees the new level.
  HoldLogic = level;
  if (BattleJs) BattleJs->JsBattleHoldLogic(static_cast<int32_t>(level));
  if (!PlayerObjMgr) return;  // it ends, and a film with it
  for (const Ref<ActorBase>& actor : PlayerObjMgr->ActorList) {
    const Ptr<PlayerObj> player = actor->AsPlayer();
    // Drops input left over on actors whose AI does not run during a hold, so old commands are not
    // carried on. This happens at each change of level, None included.
    if (player && player->AI && !player->AI->EnableWhenBattleHoldLogic() && player->Input) player->Input->Clear();
  }
}

}  // namespace zarn

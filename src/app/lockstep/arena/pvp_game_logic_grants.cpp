// Talents, blessings and potentials: all become triggers of the player's passive effects.
#include "app/battle/core/battle_base.h"
#include "app/battle/player/player_obj.h"
#include "app/battle/player/trigger/player_trigger_mgr.h"
#include "app/lockstep/arena/pvp_game_logic.h"
#include "app/lockstep/driver/lockstep_log.h"
#include "common_struct.pb.h"
#include "config/xlsx/base_actor_potential_conf.h"
#include "config/xlsx/base_actor_talent_quality_conf.h"
#include "config/xlsx/bless_conf.h"
#include "config/xlsx/bless_quality_conf.h"
#include "config/xlsx/st_trigger.h"
#include "config/xlsx/talent_effect_conf.h"
#include "math/support/pvp_define.h"
#include "math/trace/fsp_debuger.h"
#include "typedef.pb.h"

namespace zarn {

namespace {

using TriggerNode = Ref<PlayerTriggerNode>;

// The config tables hold ids and levels unsigned, the trigger manager takes them signed, so the
// conversion is done here once. The result may be empty, and each caller tests it before filling
// in fields.
TriggerNode MakeNode(uint32_t id, uint32_t level) {
  return PlayerTriggerMgr::NewTriggerNode(static_cast<int32_t>(id), static_cast<int32_t>(level));
}

// The fight record is of the local player.
::STFesActor* RecordOf(const Ptr<PlayerObj>& player) {
  // With no current battle, or for anybody but PlayerSelf, the caller gets null and writes no
  // record. PlayerSelf must therefore be set before the local hero receives blessings, as
  // CreateMember does.
  const bool isSelf = BattleBase::Cur && BattleBase::Cur->PlayerSelf == player;
  return isSelf ? PvpDefine::pvpFightInfo->mutable_fes_actor() : nullptr;
}

}  // namespace

// Goes from id and quality to the talent row, from there to its effect row, and makes a node of
// the effect's trigger. Talents are not written to the fight record, unlike blessings and
// potentials.
TriggerNode PvpGameLogic::AddTalents(Ptr<PlayerObj> player, int32_t id, int32_t quality, int32_t order, bool addSelf) {
  FSP_TRACK(598, id, quality, order, addSelf);
  const auto talent = Xlsx::BaseActorTalentQualityConf().Get(static_cast<uint32_t>(id), static_cast<uint32_t>(quality));
  const auto effect = talent ? Xlsx::TalentEffectConf().Get(talent.TalentEffectId()) : TalentEffectConfRow();
  if (!effect || effect.EffectType() != ::ETalentEffectType_DungeonTrigger || effect.Trigger().Count() == 0) return {};
  // Only the first trigger of an effect is used; the count check above keeps this index in range.
  const auto trigger = effect.Trigger()[0];
  const TriggerNode node = MakeNode(trigger.TriggerId(), trigger.TriggerLevel());
  if (!node) return {};
  node->Source = PlayerTriggerNodeSource::Talent;
  node->Icon = "Talent_" + std::to_string(id);
  node->SortOrder = order;
  node->TriggerGroup = EPlayerTriggerGroup::None;
  node->BlessID = id;
  node->Quality = quality;
  return player->TriggerMgr->AddTriggerNode(node) ? node : nullptr;
}

// Only builds the node. SortOrder and the handover to a player's trigger manager are left to
// AddBless.
TriggerNode PvpGameLogic::NewTriggerNodeByBless(int32_t id, int32_t quality, bool active) {
  FSP_TRACK(599, id, quality, active);
  const auto row = Xlsx::BlessQualityConf().Get(static_cast<uint32_t>(id), static_cast<uint32_t>(quality));
  if (!row) return {};
  const auto bless = Xlsx::BlessConf().Get(static_cast<uint32_t>(id));
  if (!bless) {
    WarnLockstep("可以有这种Bless? {0}", id);
    return {};
  }
  const TriggerNode node = MakeNode(row.TriggerId(), row.TriggerLv());
  if (!node) return {};
  node->Source = PlayerTriggerNodeSource::Bless;
  node->Icon = "IconBless_" + std::to_string(id);
  // A blessing may list several series, but the node carries just the first, or 0 if there is
  // none.
  node->Serie = bless.Series().Count() > 0 ? static_cast<int32_t>(bless.Series()[0]) : 0;
  node->Inactive = !active;
  node->BlessID = id;
  node->Quality = quality;
  node->DisplayQuality = static_cast<int32_t>(row.DisplayQuality());
  node->TriggerGroup = static_cast<EPlayerTriggerGroup>(bless.TriggerGroup());
  return node;
}

// An empty result means that the player did not get the blessing: a row is missing, no node was
// made, or the manager refused it.
TriggerNode PvpGameLogic::AddBless(Ptr<PlayerObj> player, int32_t id, int32_t quality, bool active, int32_t timestamp) {
  FSP_TRACK(600, id, quality, active, timestamp);
  const TriggerNode node = NewTriggerNodeByBless(id, quality, active);
  if (!node) return {};
  node->SortOrder = timestamp;
  if (!player->TriggerMgr->AddTriggerNode(node)) return {};
  // The record is written only after the manager has accepted the node, so a refused blessing
  // never appears in it.
  if (::STFesActor* const record = RecordOf(player)) {
    ::STBless& bless = *record->add_blesses();
    bless.set_id(static_cast<uint32_t>(id));
    bless.set_quality(static_cast<uint32_t>(quality));
    bless.set_active(active);
  }
  return node;
}

TriggerNode PvpGameLogic::AddBless(PlayerObj& hero, int32_t blessId, int32_t quality) {
  return AddBless(&hero, blessId, quality, true, 0);
}

// Works like AddBless, but a single row supplies everything and a row without trigger info grants
// nothing.
TriggerNode PvpGameLogic::AddPotential(Ptr<PlayerObj> player, int32_t id, int32_t timestamp) {
  FSP_TRACK(601, id, timestamp);
  const auto row = Xlsx::BaseActorPotentialConf().Get(static_cast<uint32_t>(id));
  if (!row || !row.HasTriggerInfo()) return {};
  const TriggerNode node = MakeNode(row.TriggerInfo().Id(), row.TriggerInfo().Level());
  if (!node) return {};
  node->Source = PlayerTriggerNodeSource::Potential;
  // The icon comes from the row's IconId, while BlessID below keeps the potential's own id.
  node->Icon = "Potential_" + std::to_string(row.IconId());
  node->BlessID = id;
  node->TriggerGroup = EPlayerTriggerGroup::None;
  node->SortOrder = timestamp;
  if (!player->TriggerMgr->AddTriggerNode(node)) return {};
  if (::STFesActor* const record = RecordOf(player)) {
    ::STPotential& potential = *record->add_potentials();
    potential.set_id(static_cast<uint32_t>(id));
    potential.set_active(true);
  }
  return node;
}

// Compares the row's actor with the player's BaseID; an unknown id gives false. AddPotential does
// not make this comparison itself.
bool PvpGameLogic::IsPotentialAvailable(Ptr<PlayerObj> player, int32_t id) {
  const auto row = Xlsx::BaseActorPotentialConf().Get(static_cast<uint32_t>(id));
  return row && static_cast<int32_t>(row.ActorId()) == player->BaseID();
}

}  // namespace zarn

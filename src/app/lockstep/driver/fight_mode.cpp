/*
 * Holds what the online modes share in handling heroes. MakeHero creates and tags a hero;
 * InstallPVPActor then puts an ActorPVP on it and registers that with the ActorManager, and only
 * from then on do Actors and ShowBoards reach it. Running collects the modes that have entered
 * themselves in PvpDefine. DescribeOwnHero and SayGoodbye concern the local player only, the one
 * writing into the shared fight info, the other into the queue of commands.
 */
#include "app/lockstep/driver/fight_mode.h"

#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/player/player_obj.h"
#include "app/input/online_commands.h"
#include "app/lockstep/driver/actor_manager.h"
#include "common_struct.pb.h"
#include "config/messages.h"
#include "lock_step.pb.h"
#include "math/support/pvp_define.h"

namespace zarn {

List<Ptr<FightMode>> FightMode::Running() {
  List<Ptr<FightMode>> running;
  // The slots hold plain objects; an empty one, or one that isn't a FightMode, is left out of the
  // result.
  for (const Ptr<Object>& mode : {PvpDefine::PvpGameLogic, PvpDefine::PvpBossLogic, PvpDefine::PvpBreedLogic}) {
    if (const Ptr<FightMode> found = Cast<FightMode>(mode)) running.push_back(found);
  }
  return running;
}

// Builds a new list at each call, so the caller may add or remove actors while going through it.
// Without an ActorManager it is empty.
List<Ptr<PlayerObj>> FightMode::Actors() const {
  List<Ptr<PlayerObj>> heroes;
  const auto actors = PVP::ActorManager::Instance();
  if (!actors) return heroes;
  for (const Ptr<ActorPVP>& actor : actors->m_actorList) {
    if (actor && actor->m_playerObj) heroes.push_back(actor->m_playerObj);
  }
  return heroes;
}

void FightMode::ShowBoards() {
  for (const Ptr<PlayerObj>& hero : Actors()) hero->RecheckInfoBoard(true);
}

void FightMode::DescribeOwnHero(int32_t heroId) {
  auto& own = *PvpDefine::pvpFightInfo->mutable_fes_actor();
  own.set_id(static_cast<uint32_t>(heroId));
  // The fight info outlives the choice of a hero, so what an earlier hero had gained must not
  // stick to the new one.
  own.clear_potentials();
  own.clear_blesses();
}

void FightMode::SayGoodbye() {
  const auto queue = PVP::InputManager::Instance();
  if (!queue) return;
  ::FightExDataGameStateSync state;
  state.set_flag(::FightExDataGameStateFlag_Leave);
  const std::string bytes = ProtoExtension::ByteString(state);
  queue->AddExDataCmd(::FightExDataType_TsGameState, {bytes.begin(), bytes.end()});
  queue->Tick(0);  // before this client is gone
}

Ptr<PlayerObj> FightMode::MakeHero(const std::string& logic, const Own<ActorSettings>& settings) {
  const Ptr<PlayerObj> hero = Cast<PlayerObj>(BattleBase::Cur->PlayerObjMgr->CreateHero(logic, settings));
  // The caller has to check for null, since InstallPVPActor dereferences the hero at once.
  if (!hero) return {};
  hero->InitAsSelfPlayer();
  TagHero(*hero);
  return hero;
}

void FightMode::TagHero(PlayerObj& hero) { hero.TagMgr->AppendTag("PvpPlayer"); }

Ptr<ActorPVP> FightMode::InstallPVPActor(int32_t index, const std::string& name, uint64_t playerId,
                                         Ptr<PlayerObj> playerObj) {
  const Ptr<ActorPVP> actor = playerObj->gameObject()->AddComponent<ActorPVP>();
  // Must come before AddActor, which files the actor under the m_uid that is set here; without it
  // every actor would be filed under 0.
  actor->Init(playerObj);
  actor->m_name = name;
  actor->m_index = index;
  // The same id as text and as a number: GetActorByPlayerIDString parses the text back, so the two
  // must agree.
  playerObj->PlayerID = std::to_string(playerId);
  playerObj->PlayerIDForFS64 = playerId;
  PVP::ActorManager::Instance()->AddActor(playerId, actor);
  return actor;
}

}  // namespace zarn

/*
 * Fills in the hooks through which the math code reaches the running battle: restarting ids,
 * returning boxes, finding the local player, drawing random numbers and looking up special
 * targets. The hooks are set once, during static initialisation. The target search and the local
 * player hook read the current battle at the time of the call, and without one they give an empty
 * list and null.
 */
#include "app/audio/sonavox_audio_manager.h"
#include "app/battle/action/items/hit_data.h"
#include "app/battle/actor/boxes_manager2d.h"
#include "app/battle/actor/hit_box.h"
#include "app/battle/camera/camera_director.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/core/battle_utils.h"
#include "app/battle/core/player_obj_mgr.h"
#include "app/battle/map/map_element.h"
#include "app/battle/map/map_mgr.h"
#include "app/battle/player/player_obj.h"
#include "math/physics/physics_hooks.h"
#include "math/support/game_utility.h"
#include "math/support/online_hooks.h"

// What the rooms below ask of the battle.
namespace zarn {
namespace {

using Targets = std::vector<Ptr<GameObject>>;
using TargetType = GameUtility::SpecialTargetType;

// For actors, whose game object may be missing: one without a view adds nothing, so the list holds
// no null entries.
template <class T> void Add(Targets& targets, const Ptr<T>& target) {
  if (target && target->gameObject()) targets.push_back(target->gameObject());
}
// Components return their game object by reference, so only the component itself is tested. Being
// the more constrained template, this one is chosen for them.
template <std::derived_from<Component> T> void Add(Targets& targets, const Ptr<T>& component) {
  if (component) targets.push_back(&component->gameObject());
}

// Who plays the second hero: an actor with that tag, else the second of the main players.
Ptr<ActorBase> FindSecondPlayer(BattleBase& battle) {
  for (const Ptr<ActorBase>& actor : battle.PlayerObjMgr->FindPlayersByTag("P2")) {
    // A tagged actor without a game object is passed over, and the search goes on to the next.
    if (actor->gameObject()) return actor;
  }
  const List<Ptr<PlayerObj>>& players = battle.GetAllMainPlayersForDualMode(true);
  // With a single main player there is no index 1, and the result is null, which Add ignores.
  return players.size() > 1 ? players[1] : nullptr;
}

// `name` is read only for map elements and NPCs. A type without a case gives an empty list.
Targets FindSpecialTargets(TargetType type, const std::string& name) {
  const Ptr<BattleBase> battle = BattleBase::Cur;
  Targets targets;
  if (!battle) return targets;
  const Ptr<StageMapModel> stage = battle->CurStageModel();
  switch (type) {
    case TargetType::Player: Add(targets, battle->GetFirstNetMainPlayer()); break;
    case TargetType::FightCamera: Add(targets, battle->CameraDirector()); break;
    case TargetType::BGMSource:
      if (const auto audio = battle->SonavoxAudioManager(); audio && audio->BgmControl)
        Add(targets, audio->BgmControl->Source);
      break;
    case TargetType::Player2: Add(targets, FindSecondPlayer(*battle)); break;
    case TargetType::MapElement:
      if (stage) Add(targets, stage->FindMapElementByName(name));
      break;
    case TargetType::Npc:
      // Only the first actor with the tag counts. The list found keeps the order of ActorList, so
      // that is the one added earliest.
      if (const auto& found = battle->PlayerObjMgr->FindPlayersByTag(name); !found.empty()) Add(targets, found.front());
      break;
    case TargetType::AllPlayers:
      for (const Ptr<PlayerObj>& player : battle->GetAllMainPlayersForDualMode(false)) Add(targets, player);
      break;
    case TargetType::AllEnemies:
      // Enemies are those whose faction differs from that of PlayerSelf, so without it there is no
      // side to compare with.
      if (!battle->PlayerSelf) break;
      for (const Ptr<ActorBase> actor : battle->PlayerObjMgr->ActorList) {
        if (actor && actor->Faction != battle->PlayerSelf->Faction) Add(targets, actor);
      }
      break;
    case TargetType::AllMapElements:
      if (!stage) break;
      for (const Ptr<MapElement>& element : stage->FindMapElements()) Add(targets, element);
      break;
    default: break;
  }
  return targets;
}

// Evaluated for its assignments alone; the value carries no information.
[[maybe_unused]] const bool isLinked = [] {
  // Both counters go back to 0 together, so hit boxes and hit data number from the start again.
  physicsHooks.restartIds = [] { HitBox::s_UniqueIdGen = 0, ActionHitData::s_UniqueIdAutoIncrement = 0; };
  physicsHooks.returnBoxes = [] {
    if (const auto boxes = BoxesManager2D::WeakInstance()) boxes->ClearAllBox();
  };
  onlineHooks.getLocalPlayer = [] { return BattleBase::Cur ? Ptr<Object>(BattleBase::Cur->PlayerSelf) : nullptr; };
  GameUtility::seedBattle = &BattleUtils::InitBattleRandom;
  GameUtility::drawFromBattle = &BattleUtils::Random01;
  GameUtility::findSpecialTargets = &FindSpecialTargets;
  return true;
}();

}  // namespace
}  // namespace zarn

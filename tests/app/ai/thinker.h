/*
 * Test fixture that runs behaviour trees, written as lenient JSON, on a monster in a small battle.
 * Read turns the text into a tree, Think makes it the monster's AI, and Try also steps the battle
 * and sums up the result in a word. The tree returned is the one that runs, so tests can look into
 * its nodes and blackboard.
 */
#pragma once

#include "app/ai/ai_utils.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_resource_manager.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/bench.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/actor_hit_result.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/i_input.h"
#include "app/battle/player/player_ai.h"
#include "engine/core/data_reader.h"
#include "engine/graph/behaviour_tree.h"

namespace zarn {

// A monster whose tree is given as text, and a hero three steps to its left.
class Thinker : public testing::Test {
 protected:
  Thinker() {
    bench.battle->BattleStart();
    bench.battle->PlayerMoveBounds = {-15, 0, 30, 10};
    bench.Frame(5);
    monster->TargetMgr->SetTarget(hero);
    // Drops what the setup logged.
    bench.TakeLog();
  }

  static Ref<Treelet::BehaviourTree> Read(const std::string& root) {
    DataReader reader("test");
    Ref<Treelet::BehaviourTree> tree =
        reader.Create<Treelet::BehaviourTree>(Json::Parse("{root: " + root + "}", Json::Mode::Lenient));
    // Must come before OnLoaded: a misspelt node then throws here instead of leaving a half-read
    // tree to run.
    reader.ThrowProblems();
    tree->OnLoaded();
    return tree;
  }
  Ref<Treelet::BehaviourTree> Think(const std::string& root, bool repeat = true) {
    // The old tree has to stop first, as both would drive the same monster.
    monster->StopAI(true);
    const Ref<Treelet::BehaviourTree> tree = Read(root);
    tree->repeat = repeat;
    // The tree is stored and started by name, so a new name for each call keeps an earlier tree
    // from being picked up.
    const std::string name = "thought" + std::to_string(++thoughts);
    ActorResourceManager::Instance()->RecycleBevTree(tree, name);
    monster->StartAI(name, false, false);
    return tree;
  }
  // How the node ends within that time: "yes", "no", "skipped" or "still".
  std::string Try(const std::string& root, int frames = 1) {
    const Ref<Treelet::BehaviourTree> tree = Think(root, false);
    // The frames are an upper limit; the loop ends as soon as the tree does.
    for (int i = 0; i < frames && tree->isRunning(); ++i) bench.Frame();
    const Treelet::Status status = tree->rootStatus();
    if (tree->isRunning()) return "still";
    // Whatever is neither Optional nor Success reads as "no".
    return status == Treelet::Status::Optional ? "skipped" : status == Treelet::Status::Success ? "yes" : "no";
  }
  std::string ActionOf(const Ptr<PlayerObj>& player) { return player->ActionMgr->CurrentActionName(); }
  float X(const Ptr<PlayerObj>& player) { return static_cast<float>(player->PositionFp().x); }

  BattleBench bench;
  // Declared after bench, because members are built in that order and both come from it.
  Ptr<PlayerObj> hero = bench.Hero(0), monster = bench.Monster(3);
  int thoughts = 0;
};

}  // namespace zarn

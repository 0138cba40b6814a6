/*
 * Declares the nodes with which a dialogue tree acts on the battle and questions it. Those that
 * need the player derive from MapAction or PlayerCondition and override Do or Check, which get a
 * player that exists. Those that need none derive from GameAction, whose Do cannot report failure.
 * Map_PlayBll and Map_CheckMapElement stand directly on the engine's tasks and work out their
 * result themselves.
 */
#pragma once

#include <string>

#include "app/battle/values/core_values.h"
#include "engine/graph/tasks.h"

namespace zarn {
class PlayerObj;
}

// What dialogues of stages do and ask. Players are always the own one of the running battle.
namespace zarn::GamePlay::Aside::MapNode {

using Treelet::BBParameter;

// Done at once. Without a battle and a player it fails.
class MapAction : public Treelet::ActionTask {
 protected:
  void OnExecute() override;
  // Without an override the action succeeds as soon as there is a player.
  virtual bool Do(PlayerObj&) { return true; }
};

// The same for what needs no player.
class GameAction : public Treelet::ActionTask {
 protected:
  // The comma keeps the order: the work is done before the action is reported as ended.
  void OnExecute() override { Do(), EndAction(true); }
  virtual void Do() = 0;
};

// Without a player the answer is no, whatever the question, so Check needs no test of its own.
class PlayerCondition : public Treelet::ConditionTask {
 protected:
  bool OnCheck() override;
  virtual bool Check(PlayerObj& player) = 0;
};

class Map_AddBuff : public MapAction {
 public:
  BBParameter<std::string> Idx;
  BBParameter<Fp> Duration, Str;
  BBParameter<int32_t> Stack;

 protected:
  bool Do(PlayerObj& player) override;
};

class Map_RemoveBuff : public MapAction {
 public:
  BBParameter<std::string> Idx;
  // The default takes the buff off whole, unless it has more than 9999 stacks.
  BBParameter<int32_t> Stack{9999};

 protected:
  bool Do(PlayerObj& player) override;
};

class Map_AddPotential : public MapAction {
 public:
  BBParameter<int32_t> Id;

 protected:
  bool Do(PlayerObj& player) override;
};

class Map_DoActorScript : public MapAction {
 public:
  BBParameter<std::string> Function, FuncParams;

 protected:
  bool Do(PlayerObj& player) override;
};

// Fails if no list of that name is found, which a GameAction could not tell the tree.
class Map_PlayBll : public Treelet::ActionTask {
 public:
  BBParameter<std::string> BllName;

 protected:
  void OnExecute() override;
};

class Map_OpenWindow : public GameAction {
 public:
  BBParameter<std::string> windowName;

 protected:
  void Do() override;
};

class Map_CloseWindow : public GameAction {
 public:
  BBParameter<std::string> windowName;

 protected:
  void Do() override;
};

class Map_OpenUIAction : public GameAction {
 protected:
  void Do() override;
};

// The lock outlasts this node, which does not lift it itself; Map_OpenUIAction does.
class Map_CloseUIAction : public GameAction {
 protected:
  void Do() override;
};

class Map_TriggerAside : public GameAction {
 public:
  BBParameter<std::string> AsideAssetName;

 protected:
  void Do() override;
};

class Map_TriggerEvent : public GameAction {
 public:
  BBParameter<std::string> Event, Value;

 protected:
  void Do() override;
};

class Map_PlayBgm : public GameAction {
 public:
  BBParameter<std::string> CueName, Block;

 protected:
  void Do() override;
};

class Map_StopBgm : public GameAction {
 protected:
  void Do() override;
};

class Map_CheckMapElement : public Treelet::ConditionTask {
 public:
  BBParameter<std::string> Name;  // also one that is switched off

 protected:
  bool OnCheck() override;
};

class Map_CheckPotential : public PlayerCondition {
 public:
  BBParameter<int32_t> Id;

 protected:
  bool Check(PlayerObj& player) override;
};

class Map_CheckBuff : public PlayerCondition {
 public:
  BBParameter<std::string> BuffIdx;

 protected:
  bool Check(PlayerObj& player) override;
};

class Map_CheckBuffStack : public PlayerCondition {
 public:
  BBParameter<std::string> BuffIdx;
  // The default asks for no certain number of stacks.
  BBParameter<ValueRange> Range2{{0, 9999}};

 protected:
  bool Check(PlayerObj& player) override;

 private:
  // What the last Check counted, written anew by each one.
  int32_t m_curValue = 0;
};

class Map_CheckPlayerBeHit : public PlayerCondition {
 public:
  // Both bounds are tested, so "at least 3" needs a large Max as well.
  BBParameter<int32_t> Min, Max;

 protected:
  bool Check(PlayerObj& player) override;
};

// In whole percent
class Map_CheckPlayerHpRange : public PlayerCondition {
 public:
  // Compared after rounding down: a Max of 50 still lets 50.9 percent pass.
  BBParameter<int32_t> Min, Max;

 protected:
  bool Check(PlayerObj& player) override;
};

}  // namespace zarn::GamePlay::Aside::MapNode

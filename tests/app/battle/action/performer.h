/*
 * Provides an actor that can play actions in tests without a view, and a fixture with the world it
 * stands in. A test gives Performer its actions as text, starts one by name, advances time in
 * fixed frames and then reads position, attributes or the calls that scripts received. ReadGroup
 * turns the text into the action group that the constructor hands to the action manager. The
 * script and the actor's own end-of-life hooks write into one shared list, which keeps them in the
 * order they happened.
 */
#pragma once

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "app/battle/action/action_logic_group.h"
#include "app/battle/action/action_mgr.h"
#include "app/battle/action/value_holders.h"
#include "app/battle/actor/actor_action_collider.h"
#include "app/battle/actor/actor_attack_box_manager.h"
#include "app/battle/actor/actor_attr_mgr.h"
#include "app/battle/actor/actor_base.h"
#include "app/battle/actor/actor_count_down.h"
#include "app/battle/actor/actor_dir.h"
#include "app/battle/actor/actor_log.h"
#include "app/battle/actor/actor_position.h"
#include "app/battle/actor/actor_script_mgr.h"
#include "app/battle/actor/actor_tag_mgr.h"
#include "app/battle/actor/actor_timing.h"
#include "app/battle/actor/motion/actor_motion.h"
#include "app/battle/buff/buff_tags.h"
#include "app/battle/player/actor_target_mgr.h"
#include "app/battle/player/monster_input.h"
#include "app/battle/player/player_replace_mgr.h"
#include "app/battle/scripts/actor_js_base.h"
#include "engine/bench.h"
#include "engine/core/data_reader.h"
#include "engine/physics2d/collider2d.h"

namespace zarn {

// An actor without a view on a floor. Its actions are told as text, with the four that every actor needs added,
// and what its scripts are asked for becomes a list.
class Performer : public ActorBase {
 public:
  static constexpr Fp FrameTime = Fp::Point02;

  // The order matters: Attr is used only after InitPubComponents, the final attributes are worked
  // out from OriAttr before they are cached, and hit points are filled once the maximum of 100 is
  // known. The script is bound before the first action starts, so calls from "stand" would reach
  // it too.
  explicit Performer(const std::string& actions) {
    ActionMgr = MakeOwn<zarn::ActionMgr>(this);
    Input = MakeOwn<MonsterInput>();
    Logger = MakeOwn<ActorLog>();
    SceneCollideSize = DefaultSceneCollideSize = {1, 2};
    InitPubComponents();
    Attr->OriAttr[EAttrType::MaxHp] = 100;
    Attr->FinalAttr.CaculateFinal(Attr->OriAttr);
    Attr->FinalAttr.MoveSpeed = 5;
    Attr->UpdateCachedAttr();
    Attr->SetHPToMax();
    ScriptMgr = MakeOwn<ActorScriptMgr>();
    script->calls = &calls;
    script->Actor = this;
    ScriptMgr->Owner = this;
    ScriptMgr->m_bindingObjectCs = script;
    group = ReadGroup(actions);
    ActionMgr->InitActionGroup(group);
    // The fixture's floor has its top at y = 0, so the actor begins just above it.
    SetPositionFp({0, Fp::Point05});
    ActionMgr->ChangeAction("stand");
  }
  // The script holds a plain pointer to calls, and members of this class are destroyed before
  // those of ActorBase. Unbinding here keeps the script manager from holding on to a script whose
  // list is gone.
  ~Performer() override { ScriptMgr->m_bindingObjectCs = nullptr; }

  static Ref<ActionLogicGroup> ReadGroup(const std::string& actions) {
    static const std::string common = R"(
      {Name: "stand", ActionType: "Standby", TotalDuration: 1},
      {Name: "drop", ActionType: "Drop", TotalDuration: 1, NextAction: "drop"},
      {Name: "dropend", ActionType: "Standby", TotalDuration: 0.1},
      {Name: "dead", ActionType: "Dead", TotalDuration: 0.3})";
    DataReader reader("actions");
    // The comma is left out for empty text, so Performer("") still gets the common actions.
    // Lenient parsing is what allows keys without quotes.
    const std::string text = "{_actions: [" + actions + (actions.empty() ? "" : ",") + common + "]}";
    auto group = reader.Create<ActionLogicGroup>(Json::Parse(text, Json::Mode::Lenient));
    // Problems met while reading are thrown before the group is used, so a typo in a test's text
    // fails there instead of playing a half-read action.
    reader.ThrowProblems();
    group->OnLoaded();
    return group;
  }

  // Whole frames for at least so many seconds; the name of the action at the end.
  std::string Run(Fp seconds) {
    DeltaTimeAndScale time;
    time.SetRealTimeAndScale(FrameTime, 1);
    // Rounds up to whole frames: 0.05 seconds take three frames of 0.02, and 0 seconds take none.
    for (Fp passed; passed < seconds; passed += FrameTime) {
      UpdateLogic(time);
      ActorPosition->ApplyRemainingMoveAccumulated(false);
    }
    return ActionMgr->CurrentActionName();
  }
  std::string Start(const std::string& action) {
    EXPECT_TRUE(ActionMgr->ChangeAction(action));
    return ActionMgr->CurrentActionName();
  }
  void Push(Fp x, Fp y = 0) { Input->ForceSetMoveDir({x, y}); }
  // Empties the list as it returns it, so the next call tells only what came since.
  std::vector<std::string> TakeCalls() { return std::exchange(calls, {}); }
  std::string LastLine() const { return Logger->Lines.empty() ? "" : Logger->Lines.back().Content; }

  void DeactivateOnDeadEnd() override { calls.push_back("gone"); }
  void OnActionChangeToDestroy() override { calls.push_back("destroyed"); }

  // Functions: "no" refuses, "go" changes to the action that its parameter names, others only leave a line.
  class Script : public ActorJs_base {
   public:
    std::vector<std::string>* calls = nullptr;

    bool EventCall(const std::string& function, const std::string& parameter, const Any&) override {
      // Recorded before the action changes, so the line for "go" stands ahead of any that the new
      // action causes.
      calls->push_back(function + (parameter.empty() ? "" : " " + parameter));
      if (function == "go") Actor->ActionMgr->ChangeAction(parameter);
      return function != "no";
    }
  };

  Ref<ActionLogicGroup> group;
  std::vector<std::string> calls;
  Ref<Script> script = MakeRef<Script>();
};

class ActionTest : public testing::Test {
 protected:
  // The world is a member and exists before this body runs. Performers that are members of a
  // derived fixture are built after the floor and the tag, and destroyed before the world.
  ActionTest() {
    AddWall({0, -1}, {200, 2});  // the floor
    BuffTagAsset::SetTagGroup({"wet"});
  }

  void AddWall(Vector2 center, Vector2 size) {
    const auto wall = GameObject::Create("Wall");
    wall->layer = static_cast<int>(LayerHelper::ObjectLayer::Solid);
    const auto box = wall->AddComponent<BoxCollider2D>();
    box->SetOffset(center);
    box->SetSize(size);
  }

  Bench world;
};

}  // namespace zarn

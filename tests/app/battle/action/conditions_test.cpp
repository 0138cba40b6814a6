/*
 * Puts a Performer into a known state and asks the conditions of action data about it. Ask reads a
 * group from JSON and hands it to the actor's ActionRunner; Holds wraps a single condition in such
 * a group. OneKey replaces the actor's input, so that a test can write the state of a command
 * directly. The tests go from combining conditions over input to a table of the other kinds, and
 * end with the text shown to authors.
 */
#include "app/battle/action/conditions.h"
#include "app/battle/action/performer.h"
#include "app/battle/buff/buff_mgr.h"
#include "app/battle/core/battle_base.h"
#include "app/battle/player/player_input.h"

namespace zarn {
namespace {

// Answers with one state for one command.
class OneKey : public MonsterInput {
 public:
  // Keeps a reference, so the actor must outlive its input.
  explicit OneKey(const ActorBase& actor) : actor(actor) { state.Cmd = InputCmd::Attack; }
  // The pointer leads to the public `state`, so a test can go on changing it after the actor has
  // taken the input. Other commands get null, which the conditions take as not pressed.
  Ptr<InputCmdState> GetCmdStatus(InputCmd command) override { return command == state.Cmd ? &state : nullptr; }
  // Measured on the actor's own clock: a test chooses the age of a press by setting its stamp
  // relative to `actor.Time`.
  Fp GetTimeEllaps(Fp stamp) const override { return actor.Time - stamp; }

  InputCmdState state;

 private:
  const ActorBase& actor;
};

class ConditionTest : public ActionTest {
 protected:
  // Of a group in data.
  ActionLogicConditionCheckResult Ask(const std::string& group) {
    DataReader reader("conditions");
    const auto conditions = reader.Create<ActionLogicConditionGroup>(Json::Parse(group, Json::Mode::Lenient));
    // Raises the mistakes gathered while reading; otherwise a misspelt field could pass for a
    // condition that doesn't hold.
    reader.ThrowProblems();
    return actor.ActionMgr->ActionRunner.Check(conditions);
  }
  // Without `fields` a comma is left before the closing brace, which the lenient mode accepts.
  bool Holds(const std::string& kind, const std::string& fields = "") {
    return Ask("{Conditions: [{$type: 'ActionLogicCondition_" + kind + "', " + fields + "}]}").Passed;
  }

  Performer actor{R"({Name: "strike", ActionType: "Attack", TotalDuration: 1})"};
};

TEST_F(ConditionTest, GroupsCombine) {
  const std::string yes = "{$type: 'ActionLogicCondition_FromAction'}", no = "{$type: 'ActionLogicCondition_InputDir'}";
  const std::string notYes = "{$type: 'ActionLogicCondition_FromAction', Invert: true}";
  // `all` is the answer of the default combination, `any` that of AnyTrue. An empty group passes
  // both ways, although nothing in it held, and a null entry counts as a condition that failed.
  const struct {
    std::string conditions;
    bool all, any;
  } cases[] = {
      {"", true, true},
      {"null", false, false},
      {yes, true, true},
      {no, false, false},
      {yes + "," + no, false, true},
      {notYes, false, false},
      {notYes + "," + yes, false, true},
      {yes + ", null", false, true},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(Ask("{Conditions: [" + c.conditions + "]}").Passed, c.all) << c.conditions;
    EXPECT_EQ(Ask("{Combine: 'AnyTrue', Conditions: [" + c.conditions + "]}").Passed, c.any) << c.conditions;
  }
}

// A test that says nothing repeats what the one before it said.
TEST_F(ConditionTest, TheDeadHaveNoInput) {
  // For the dead the Input condition gives no answer of its own. Alone it leaves the group failed;
  // behind a condition that held, the group stays passed. The order of conditions therefore
  // matters.
  actor.Attr->SetHP(0);
  EXPECT_FALSE(Holds("Input"));
  EXPECT_TRUE(Ask(R"({Conditions: [
    {$type: 'ActionLogicCondition_FromAction'}, {$type: 'ActionLogicCondition_Input'}]})")
                  .Passed);
}

TEST_F(ConditionTest, Commands) {
  auto input = MakeOwn<OneKey>(actor);
  // The reference stays valid when the input is moved into the actor below, since only its
  // ownership moves.
  InputCmdState& key = input->state;
  actor.Input = std::move(input);
  actor.Time = 10;
  key.Pressing = true;
  key.LastStartPressingDir = {-1, 0};
  const auto holds = [&](const std::string& mode) {
    return Holds("Input", "InputKey: 'Attack', InputKeyMode: '" + mode + "'");
  };

  // A press 0.05 old counts as new and as held, but not yet as long.
  key.LastPressTimeStamp = actor.Time - Fp::Point05;
  EXPECT_TRUE(holds("Pressed"));
  EXPECT_TRUE(holds("Pressing"));
  EXPECT_FALSE(holds("LongPressing"));
  EXPECT_FALSE(holds("UnPressed"));
  // The direction held when the press began is passed on with the result, here the -1 set above.
  EXPECT_EQ(Ask("{Conditions: [{$type: 'ActionLogicCondition_Input', InputKey: 'Attack'}]}").InputDirOverride, -1);
  key.LastPressTimeStamp = actor.Time - Fp::Point5;
  EXPECT_FALSE(holds("Pressed"));
  EXPECT_TRUE(holds("LongPressing"));
  // LongPressing is a window, not a minimum: it holds at an age of 0.5 and no longer at 0.9,
  // although the key is still down.
  key.LastPressTimeStamp = actor.Time - Fp(9) / 10;
  EXPECT_FALSE(holds("LongPressing"));
  EXPECT_TRUE(Holds("Input", "InputKey: 'Jump', InputKeyMode: 'NotPressing'"));
  EXPECT_FALSE(Holds("Input", "InputKey: 'Jump'"));

  actor.BuffMgr = MakeOwn<BuffMgr>(&actor);
  // A stunned actor's commands fail even while the key is held. A condition that names no command
  // isn't affected.
  actor.BuffMgr->BuffAttr.Stun = true;
  EXPECT_FALSE(holds("Pressing"));
  EXPECT_TRUE(Holds("Input"));  // no command at all
}

TEST_F(ConditionTest, WhatTheActorIsAndHas) {
  // Left and down. The actor still faces right, as no frame has run to turn it, so the stick
  // points to its back.
  actor.Push(-1, -1);
  actor.TagMgr->SetTags({"boss", "wet"});
  actor.ActionCountDown->SetCountDown("again", 2);
  actor.FpValueHolder->Set("rage", 3);
  actor.Start("strike");
  const ActionContextScope context(&actor);
  // Each row is one condition with its fields and the expected answer. An empty tag list holds
  // when all tags are asked for and fails with AnyTags, unlike an empty group with AnyTrue, which
  // passes. The countdown stands at 2, so it satisfies a Min of 1 and exceeds a Max of 1.
  const struct {
    const char *kind, *fields;
    bool holds;
  } cases[] = {
      {"InputDir", "CheckLR: true", true},
      {"InputDir", "CheckFront: true", false},
      {"InputDir", "CheckBack: true", true},
      {"InputDir", "CheckUp: true", false},
      {"Input", "InputKey: 'Move'", true},
      {"ActorTag", "", true},
      {"ActorTag", "Tags: ['boss', 'dry']", false},
      {"ActorTag", "Tags: ['boss', 'dry'], Match: 'AnyTags'", true},
      {"ActorTag", "Tags: []", true},
      {"ActorTag", "Tags: [], Match: 'AnyTags'", false},
      {"ActionCD", "ActionName: 'again', Min: 1", true},
      {"ActionCD", "ActionName: 'again', Max: 1", false},
      {"FromAction", "FromAction: 'stand'", true},
      {"CasterIsAttackState", "", true},
      {"CasterIsAttackState", "CheckSt: 6", false},
      {"GroundCheck", "", true},
      {"GroundCheck", "OffGroundCheck: 'OffGround'", false},
      {"Mode", "", true},
      {"Mode", "Mode: 'PVP'", false},
      {"Mode", "Mode: 0", false},
      {"ActorTime", "TimeRange: {Min: 1, Max: 2}", false},
      {"Hit", "", false},
      {"CheckCollisionSpace", "", true},
      {"Expression", "Source: 'Param(\"rage\") > 2 && HPR() == 1'", true},
      {"Expression", "", false},
      {"IsDynamicMap", "", true},
      {"Script", "Call: {Function: 'yes'}", true},
      {"Script", "Call: {Function: 'no'}", false},
      {"GrabCheck", "GrabCheckType: 'HaveGrab'", true},  // who can't grab at all isn't asked
      {"GrabCheck", "GrabCheckType: 'GrabResisted'", false},
      {"Trigger", "", false},
      {"Buff", "", false},
  };
  for (const auto& c : cases) EXPECT_EQ(Holds(c.kind, c.fields), c.holds) << c.kind << " " << c.fields;
}

TEST_F(ConditionTest, AuthorsReadThem) {
  DataReader reader("conditions");
  const Json data = Json::Parse(R"({Conditions: [{$type: 'ActionLogicCondition_MP', Invert: true},
                                                 {$type: 'ActionLogicCondition_Input', InputKey: 'Jump'}]})",
                                Json::Mode::Lenient);
  const auto group = reader.Create<ActionLogicConditionGroup>(data);
  // The text names the conditions in their order and fills in defaults such as the range 0 to 100.
  // The inverted condition carries an X at its end.
  EXPECT_EQ(group->BriefDesc(), "条件列表: MP判断[1],范围[0,100]X,指令Jump");
  EXPECT_EQ(group->Clone()->BriefDesc(), group->BriefDesc());
}

}  // namespace
}  // namespace zarn

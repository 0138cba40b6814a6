/*
 * Checks how an actor gets from one action to the next: by running out, by request, by switches
 * and scripts inside the actions, and by stick, gravity or lost hit points. A test authors its
 * actions as JSON for a Performer, starts one and lets time pass with Run, which returns the name
 * of the action that is current afterwards. Scripts named in the data leave their names in a list
 * of calls, which shows what ran and in what order.
 */
#include "app/battle/action/performer.h"
#include "fixed/fp_math.h"

namespace zarn {
namespace {

using testing::Test;
using Lines = std::vector<std::string>;

// `strike` takes 0.1, so it still runs after 0.05 and hands over to `rest` after another 0.05. The
// last 0.2 is longer than the 0.1 of `rest`.
TEST_F(ActionTest, ActionsFollowEachOther) {
  Performer actor(R"(
    {Name: "strike", ActionType: "Attack", TotalDuration: 0.1, NextAction: "rest"},
    {Name: "rest", ActionType: "Pose", TotalDuration: 0.1})");
  actor.Start("strike");
  EXPECT_EQ(actor.Run(Fp::Point05), "strike");
  EXPECT_EQ(actor.Run(Fp::Point05), "rest");
  EXPECT_EQ(actor.ActionMgr->FromAction, "strike");
  EXPECT_EQ(actor.Run(Fp::Point2), "stand");  // nothing follows: the actor stands
}

// A refused change leaves the current action alone. An unknown name is logged, while `end`
// destroys the actor and still returns false.
TEST_F(ActionTest, ChangesAreRefused) {
  Performer actor(R"({Name: "strike", ActionType: "Attack", TotalDuration: 1},
                     {Name: "knockdown", ActionType: "PassiveLie", TotalDuration: 1})");
  ActionMgr& mgr = *actor.ActionMgr;
  EXPECT_FALSE(mgr.ChangeAction(""));
  EXPECT_FALSE(mgr.ChangeAction("fly"));
  EXPECT_EQ(actor.LastLine(), "Cant find new action: fly, cur action is: stand");
  EXPECT_FALSE(mgr.ChangeAction("end"));
  EXPECT_EQ(actor.TakeCalls(), Lines{"destroyed"});
  EXPECT_EQ(mgr.CurrentActionName(), "stand");

  actor.ActionCountDown->SetCountDown("strike", 1);
  EXPECT_FALSE(mgr.CheckCanChangeToAction("strike"));
  EXPECT_FALSE(mgr.ChangeAction("strike"));
  // Without this the countdown would go on refusing `strike`, and the checks below would say
  // nothing about being near death.
  actor.ActionCountDown->Clear();

  actor.nearDeath = true;
  EXPECT_FALSE(mgr.CheckCanChangeToAction("strike"));
  // Near death the request succeeds but is redirected to the action of type PassiveLie. True
  // therefore doesn't mean that the requested action runs; the requested name is kept in
  // LastActionChangeParams.
  EXPECT_TRUE(mgr.ChangeAction("strike"));
  EXPECT_EQ(mgr.CurrentActionName(), "knockdown");
  EXPECT_EQ(mgr.LastActionChangeParams.Name, "strike");
}

// The group has no PassiveLie action to redirect to, so near death even a change to `stand` is
// refused.
TEST_F(ActionTest, WithoutAKnockdownNobodyFalls) {
  Performer actor(R"({Name: "strike", ActionType: "Attack", TotalDuration: 1})");
  actor.nearDeath = true;
  EXPECT_FALSE(actor.ActionMgr->ChangeAction("strike"));
  EXPECT_FALSE(actor.ActionMgr->ChangeAction("stand"));
  EXPECT_EQ(actor.ActionMgr->CurrentActionName(), "stand");
}

TEST_F(ActionTest, ElevenChangesFitIntoAFrame) {
  Performer actor("");
  // Runs one frame first, so that the count starts afresh whatever the actor has used up before.
  actor.Run(Performer::FrameTime);
  // A change to the action that is already current counts as well. The twelfth is refused until
  // the next frame begins.
  for (int i = 0; i < 11; ++i) EXPECT_TRUE(actor.ActionMgr->ChangeAction("stand"));
  EXPECT_FALSE(actor.ActionMgr->ChangeAction("stand"));
  actor.Run(Performer::FrameTime);
  EXPECT_TRUE(actor.ActionMgr->ChangeAction("stand"));
}

// Two actions that lead to each other at their start must not hang.
TEST_F(ActionTest, CirclesEnd) {
  // Each action switches to the other while it is being started, so the changes nest inside the
  // first call. The limit of changes in a frame breaks the chain, and the refusal comes back
  // through the outermost call as false.
  Performer actor(R"(
    {Name: "a", TotalDuration: 1, ActionSwitchs: [{TimeCheck: {StartType: "Other"}, NewActionEx: "b"}]},
    {Name: "b", TotalDuration: 1, ActionSwitchs: [{TimeCheck: {StartType: "Other"}, NewActionEx: "a"}]})");
  EXPECT_FALSE(actor.ActionMgr->ChangeAction("a"));
  // A name of one letter means `a` or `b` and rules out `stand`. Which of the two remains depends
  // on the limit, so the test leaves it open.
  EXPECT_EQ(actor.Run(Fp::Point1).size(), 1u);
}

// The inner change wins; the outer one ends on it.
TEST_F(ActionTest, AStartScriptMayChangeTheAction) {
  // The script `go` changes to `b` while ChangeAction("a") is still at work. The outer call
  // returns true although `a` is no longer current when it ends.
  Performer actor(R"(
    {Name: "a", TotalDuration: 1, ScriptCalls: [
      {TimeConfig: {StartType: "Other"}, Call: {Function: "go", Params: "b"}}]},
    {Name: "b", TotalDuration: 0.5})");
  EXPECT_TRUE(actor.ActionMgr->ChangeAction("a"));
  EXPECT_EQ(actor.ActionMgr->CurrentActionName(), "b");
  EXPECT_EQ(actor.Run(Fp::Point3), "b");
}

// The replacement is looked up when an action is started. Near death it is passed over, and the
// same request gives `strike` itself.
TEST_F(ActionTest, NamesAreReplaced) {
  Performer actor(R"({Name: "strike", TotalDuration: 1}, {Name: "smash", TotalDuration: 1})");
  actor.ReplaceMgr->ActionReplace.AddItem("strike", "smash");
  EXPECT_EQ(actor.Start("strike"), "smash");
  actor.nearDeath = true;
  EXPECT_EQ(actor.Start("strike"), "strike");
}

// Prewarming runs the items bound to the start of an action and leaves the current action as it
// is. `later` has no such binding and stays out; an unknown action gives false.
TEST_F(ActionTest, StartItemsRunWithoutTheirAction) {
  Performer actor(R"({Name: "a", TotalDuration: 1, ScriptCalls: [
    {TimeConfig: {StartType: "Other"}, Call: {Function: "start"}}, {Call: {Function: "later"}}]})");
  EXPECT_TRUE(actor.ActionMgr->ForceExecuteActionPrewarm("a"));
  EXPECT_EQ(actor.TakeCalls(), Lines{"start"});
  EXPECT_EQ(actor.ActionMgr->CurrentActionName(), "stand");
  EXPECT_FALSE(actor.ActionMgr->ForceExecuteActionPrewarm("b"));
}

// Both actors have the same data. One leaves at 0.05 of 0.1 and gets just the Interrupt item, the
// other runs past the end and gets just the TimeEnd item.
TEST_F(ActionTest, LeavingBeforeTheEndIsAnInterruption) {
  const char* const actions = R"({Name: "a", TotalDuration: 0.1, ScriptCalls: [
    {TimeConfig: {StartType: "Other", NonTimeType: "Interrupt"}, Call: {Function: "cut"}},
    {TimeConfig: {StartType: "Other", NonTimeType: "TimeEnd"}, Call: {Function: "done"}}]})";
  Performer hasty(actions), patient(actions);
  hasty.Start("a");
  hasty.Run(Fp::Point05);
  hasty.Start("stand");
  EXPECT_EQ(hasty.TakeCalls(), Lines{"cut"});
  patient.Start("a");
  patient.Run(Fp::Point2);
  EXPECT_EQ(patient.TakeCalls(), Lines{"done"});
}

// Asking for `c` interrupts `a`, whose switch begins `b`, as the recorded `begin` shows. The
// request still stands after this detour, so the actor ends on `c`.
TEST_F(ActionTest, AnInterruptionMayLeadElsewhereOnce) {
  Performer actor(R"(
    {Name: "a", TotalDuration: 1, ActionSwitchs: [
      {TimeCheck: {StartType: "Other", NonTimeType: "Interrupt"}, NewActionEx: "b"}]},
    {Name: "b", TotalDuration: 1, ScriptCalls: [{TimeConfig: {StartType: "Other"}, Call: {Function: "begin"}}]},
    {Name: "c", TotalDuration: 1})");
  actor.Start("a");
  EXPECT_EQ(actor.Start("c"), "c");
  EXPECT_EQ(actor.TakeCalls(), Lines{"begin"});
}

// The copy is never run by itself. Its first state is taken at 0.3, the second at 0.6; taking over
// the later time makes it run what lies between, here `x` at 0.5.
TEST_F(ActionTest, CopiesFollow) {
  const char* const actions = R"({Name: "a", TotalDuration: 1, ScriptCalls: [
    {TimeConfig: {Start: 0.5}, Call: {Function: "x"}}]})";
  Performer leader(actions), copy(actions);
  leader.Start("a");
  leader.Run(Fp::Point3);
  copy.ActionMgr->CopyStateFrom(leader.ActionMgr);
  EXPECT_EQ(copy.ActionMgr->CurrentActionName(), "a");
  EXPECT_EQ(copy.ActionMgr->Time, leader.ActionMgr->Time);
  leader.Run(Fp::Point3);
  copy.ActionMgr->CopyStateFrom(leader.ActionMgr);
  EXPECT_EQ(copy.TakeCalls(), Lines{"x"});
}

// Adds up the durations along NextAction until `stand`: 0.5 + 0.25 = 3/4 for `a`. A circle has no
// such sum and gives -1, and so does the 16 of `long`; an unknown name gives 0.
TEST_F(ActionTest, TimeBackToStanding) {
  Performer actor(R"(
    {Name: "a", TotalDuration: 0.5, NextAction: "b"}, {Name: "b", TotalDuration: 0.25, NextAction: "stand"},
    {Name: "c", TotalDuration: 1, NextAction: "d"}, {Name: "d", TotalDuration: 1, NextAction: "c"},
    {Name: "long", TotalDuration: 16})");
  const ActionMgr& mgr = *actor.ActionMgr;
  EXPECT_EQ(mgr.GetActionSpontaneousDuration("a"), Fp(3) / 4);
  EXPECT_EQ(mgr.GetActionSpontaneousDuration("stand"), 1);
  EXPECT_EQ(mgr.GetActionSpontaneousDuration("c"), -1);
  EXPECT_EQ(mgr.GetActionSpontaneousDuration("long"), -1);
  EXPECT_EQ(mgr.GetActionSpontaneousDuration("none"), 0);
}

// ---- What the kinds of actions do by themselves

const char* const runner = R"(
  {Name: "run", ActionType: "Run", TotalDuration: 0.2, InputDirSpeed: [1, 0]},
  {Name: "squat", ActionType: "Squat", TotalDuration: 1},
  {Name: "knock", ActionType: "Passive", TotalDuration: 0.1})";

// `run` lasts 0.2 but is still current after a whole second, because the held stick keeps it
// going. InputDirSpeed is a factor, not a speed: 1 carries the actor about 5 units in that second.
TEST_F(ActionTest, PushingTheStickRunsAndLettingGoStands) {
  Performer actor(runner);
  EXPECT_EQ(actor.Run(Fp::Point1), "stand");
  actor.Push(-1);
  EXPECT_EQ(actor.Run(1), "run");  // on and on
  EXPECT_EQ(actor.DirFp(), -1);
  EXPECT_NEAR(static_cast<double>(actor.PositionFp().x), -5, 0.3);
  actor.Push(0);
  EXPECT_EQ(actor.Run(Fp::Point05), "stand");
  actor.Push(0, -1);
  EXPECT_EQ(actor.Run(Fp::Point05), "squat");
  actor.Push(0);
  EXPECT_EQ(actor.Run(Fp::Point05), "stand");
}

// From a height of 3 the actor is still falling after 0.1 and is down after 0.5 in all. `dropend`
// then gives way to `stand`. Neither falling action is authored in `runner`.
TEST_F(ActionTest, WhoIsInTheAirFallsAndLands) {
  Performer actor(runner);
  actor.SetPositionFp({0, 3});
  EXPECT_EQ(actor.Run(Fp::Point1), "drop");
  EXPECT_EQ(actor.Run(Fp(4) / 10), "dropend");
  EXPECT_LT(actor.PositionFp().y, Fp::Point1);
  EXPECT_EQ(actor.Run(Fp::Point2), "stand");
}

// Death shows first as the action `dead`; the call `gone` follows once that has had time to pass.
TEST_F(ActionTest, WithoutHitPointsActorsDieAndGo) {
  Performer actor(runner);
  actor.Attr->SetHP(0);
  EXPECT_EQ(actor.Run(Fp::Point1), "dead");
  actor.Run(Fp::Point3);
  EXPECT_EQ(actor.calls.front(), "gone");
}

// `knock` is the one action of type Passive here, so the random choice is certain. A group without
// any gives null.
TEST_F(ActionTest, PassiveActionsAreFoundForHits) {
  Performer actor(runner);
  EXPECT_EQ(actor.ActionMgr->GetRandomHitBackAction()->Name, "knock");
  EXPECT_FALSE(Performer("").ActionMgr->GetRandomHitBackAction());
}

}  // namespace
}  // namespace zarn

/*
 * Checks how instruction lists and their triggers run: blocks, loops, repeated starts, failing
 * lines and lists that are changed or destroyed by their own lines. Script functions registered on
 * the bench leave notes, steer conditions or interfere with the list, and the order of the notes
 * shows which lines ran. Run starts a list at once, while List leaves that to the test, and Frame
 * lets time pass. Since taking the notes empties them, each check covers what happened after the
 * one before.
 */
#include "app/level/bench.h"

namespace zarn {
namespace {

std::string Note(const std::string& text) { return "ScriptRun Func=note;Params=" + text; }
// As a condition 0 is false and other numbers are true, as the case with 2 shows.
std::string Answer(int answer) { return "ScriptRun Func=answer;Params=" + std::to_string(answer); }

TEST(Lists, GoThroughBlocksAsTheirConditionsSay) {
  LevelBench bench;
  // Two blanks of indentation put a line into the block above it, so the spaces in these texts
  // matter.
  struct Case {
    const char* name;
    std::vector<std::string> lines;
    const char* notes;
  };
  const Case cases[] = {
      {"then, not else",
       {"If", "  " + Answer(1), "Then", "  " + Note("yes"), "Else", "  " + Note("no"), Note("on")},
       "yes on"},
      {"else",
       {"If", "  " + Answer(1), "  " + Answer(0), "Then", "  " + Note("yes"), "Else", "  " + Note("no"), Note("on")},
       "no on"},
      {"no else", {"If", "  " + Answer(0), "Then", "  " + Note("yes"), Note("on")}, "on"},
      {"to the end", {"If", "  " + Answer(0), "Then", "  " + Note("yes")}, ""},
      {"one suffices", {"If CheckType=HasTrue", "  " + Answer(0), "  " + Answer(2), "Then", "  " + Note("yes")}, "yes"},
      {"by number", {"If CheckType=3", "  Comment", "Then", "  " + Note("yes")}, "yes"},  // no answer is false
      {"inside each other",
       {"If", "  " + Answer(1), "Then", "  If", "    " + Answer(0), "  Then", "    " + Note("a"), "  Else",
        "    " + Note("b"), "Else", "  " + Note("c")},
       "b"},
      {"a loop that never begins", {"While", "  " + Answer(0), "Do", "  " + Note("pass"), "End", Note("on")}, "on"},
  };
  for (const Case& one : cases) {
    // No frame follows: blocks without a repeated pass have to finish within the first pass, even
    // where the list ends inside a branch that isn't taken.
    const Ptr<BLLInstructionComp> list = bench.Run("List", one.lines);
    EXPECT_EQ(bench.TakeNotes(), one.notes) << one.name;
    EXPECT_FALSE(list->Executing()) << one.name;
  }
}

// Each frame has one pass. The second loop comes back to the end of the first.
TEST(Lists, LoopOneAfterTheOther) {
  LevelBench bench;
  int32_t left = 0;
  // Compares first and then counts down. Set to 2 it answers true, true, false, which makes two
  // passes, and the next "set" puts right the -1 it ends on.
  bench.Function("left", [&](const std::string&) { return Any(left-- > 0); });
  bench.Function("set", [&](const std::string& text) { return left = *ParseInt(text), Any(); });
  const std::string isLeft = "  ScriptRun Func=left";
  // Run makes the first pass. The third finds nothing left, leaves the loop, sets 3 and notes the
  // first "b" in that same frame.
  const Ptr<BLLInstructionComp> list =
      bench.Run("Loops", {"ScriptRun Func=set;Params=2", "While", isLeft, "Do", "  " + Note("a"), "End",
                          "ScriptRun Func=set;Params=3", "While", isLeft, "Do", "  " + Note("b"), "End", Note("end")});
  EXPECT_EQ(bench.TakeNotes(), "a");
  bench.Frame();
  EXPECT_EQ(bench.TakeNotes(), "a");
  bench.Frame();
  EXPECT_EQ(bench.TakeNotes(), "b");
  // More frames than the two passes left need, so a loop that didn't stop would show up as extra
  // notes.
  bench.Frame(9);
  EXPECT_EQ(bench.TakeNotes(), "b b end");
  EXPECT_FALSE(list->Executing());
}

// What a line does wrong is told with its place, and costs nothing but the line.
TEST(Lists, TakeTheSameTimeWhenTheyRunAgain) {
  LevelBench bench;
  const Ptr<BLLInstructionComp> list = bench.List("List", {"Wait Sec=0.3", Note("waited")});
  for (int time = 0; time < 3; ++time) {
    list->ForceExecuteImmediately(&bench.Script());
    // 0.3 seconds must not be over after 15 frames but must be after 21. If time were carried over
    // from the round before, the second round would end too early.
    bench.Frame(15);
    EXPECT_EQ(bench.TakeNotes(), "") << time;
    bench.Frame(6);
    EXPECT_EQ(bench.TakeNotes(), "waited") << time;
  }
}

TEST(Lists, GoOnBehindALineThatFails) {
  LevelBench bench;
  bench.Function("fail", [](const std::string&) -> Any { throw ArgumentError("out of oil"); });
  // Four lines go wrong in different ways: a value that isn't a number, a function that throws, a
  // kind without an implementation and a Then without its If. The note behind them still has to
  // come, and places count from #0.
  bench.Run("Bad", {"Wait Sec=soon", "ScriptRun Func=fail", "109", "Then", "  " + Note("still here")});
  bench.Frame();
  EXPECT_EQ(bench.TakeNotes(), "still here");
  EXPECT_THAT(bench.TakeErrors(), testing::AllOf(testing::HasSubstr("Bad:#0 Wait: "),
                                                 testing::HasSubstr("Bad:#1 ScriptRun: ArgumentError: out of oil"),
                                                 testing::HasSubstr("can't find BLLInstructionImpPool for PlayerAIMove"),
                                                 testing::HasSubstr("BLL If not found at Bad:#3")));
}

// Lines may do anything to their own list.
TEST(Lists, OutliveWhatTheirOwnLinesDoToThem) {
  LevelBench bench;
  Ptr<BLLInstructionComp> list;
  bench.Function("destroy", [&](const std::string&) { return GameObject::DestroyImmediate(&list->gameObject()), Any(); });
  // The list is made before it starts, so that "destroy" finds it in the variable. Run would
  // return it only after the first pass.
  list = bench.List("Gone", {Note("a"), "ScriptRun Func=destroy", Note("never")});
  list->DoStart();
  bench.Frame(2);
  EXPECT_EQ(bench.TakeNotes(), "a");
  EXPECT_FALSE(list);

  // Now the first line destroys the list, while the call that started it is still under way.
  list = bench.List("Gone", {"ScriptRun Func=destroy", Note("never")});
  list->ForceExecuteImmediately(&bench.Script());
  EXPECT_FALSE(list);

  int32_t starts = 0;
  bench.Function("again", [&](const std::string&) {
    // Three restarts give four times "begin". The interrupted runs must not go on afterwards, so
    // "rest" comes once and not four times.
    if (++starts < 4) list->ForceExecuteImmediately(&bench.Script());
    return Any();
  });
  list = bench.List("Again", {Note("begin"), "ScriptRun Func=again", Note("rest")});
  list->DoStart();
  bench.Frame(5);
  EXPECT_EQ(bench.TakeNotes(), "begin begin begin begin rest");

  bench.Function("back", [&](const std::string&) { return Any(list->SetNextJump(1)); });
  list = bench.List("Round", {"Comment", "ScriptRun Func=back"});
  list->ForceExecuteImmediately(&bench.Script());
  EXPECT_THAT(bench.TakeErrors(), testing::HasSubstr("goes round without an end"));
  EXPECT_FALSE(list->Executing());

  list = bench.Run("Off", {"DisableSelf StopRemainingInstructions=1", Note("never")});
  bench.Frame();
  // Enabling it again must not pick up the line that was skipped.
  list->EnableHolder();
  bench.Frame();
  EXPECT_EQ(bench.TakeNotes(), "");
}

TEST(Triggers, StartTheirListWhenTheirLinesHold) {
  LevelBench bench;
  bool isOpen = false;
  bench.Function("open", [&](const std::string&) { return Any(isOpen); });
  // The trigger asks "open", and its list notes the trigger's own name, so the notes tell who has
  // fired.
  const auto make = [&](const std::string& name, const std::string& more) {
    return bench
        .Add("{name: '" + name + "', components: [{$type: 'BLLTrigger', Lines: ['ScriptRun Func=open'], " + more +
             "}, {$type: 'BLLInstructionComp', Lines: ['ScriptRun Func=note;Params=" + name + "']}]}")
        ->GetComponent<BLLTrigger>();
  };
  const auto once = make("once", ""), off = make("off", "StartEnable: false, TriggerRepeatReactivateSeconds: 0.5");
  // Given as plain seconds in the text, the value has to arrive in the fixed-point field.
  EXPECT_EQ(off->TriggerRepeatReactivateSecondsFp, Fp::Point5);
  make("again", "EnableRepeatTrigger: true, TriggerRepeatReactivateSecondsFp: 0.5");
  bench.Frame(20);
  EXPECT_EQ(bench.TakeNotes(), "");
  isOpen = true;
  bench.Frame(7);  // they look every tenth of a second
  EXPECT_EQ(bench.TakeNotes(), "once");
  EXPECT_EQ(once->Status, BLLTriggerStatus::Ended);
  bench.Frame(60);
  EXPECT_EQ(bench.TakeNotes(), "again again");
  bench.Script().EnableTrigger("off");
  bench.Script().DisableTrigger("again");
  // "off" has a repeat time but no repeat flag, so it runs once. "again" is disabled and must add
  // nothing.
  bench.Frame(40);
  EXPECT_EQ(bench.TakeNotes(), "off");

  // On an inactive object the change to Listen has no effect, and the status stays Ended from the
  // run before.
  off->gameObject().SetActive(false);
  off->ChangeStatus(BLLTriggerStatus::Listen);
  EXPECT_EQ(off->Status, BLLTriggerStatus::Ended);
}

// The last line starts its own trigger: that begins anew in the next frame, without end but without a hang.
TEST(Triggers, CanBeStartedByTheirOwnList) {
  LevelBench bench;
  const Ptr<GameObject> bell = bench.Add(
      "{name: 'Bell', components: [{$type: 'BLLTrigger'}, {$type: 'BLLInstructionComp', Lines: ["
      "'ScriptRun Func=note;Params=ding', 'TriggerChangeStatus Name=Bell;Status=2']}]}");
  for (int i = 0; i < 4; ++i) {
    bench.Frame();
    EXPECT_EQ(bell->GetComponent<BLLTrigger>()->Status, BLLTriggerStatus::Execute);
  }
  // Three notes joined by blanks have 14 characters, one less than the 15 asked for, so at least
  // four are needed.
  EXPECT_GE(bench.TakeNotes().size(), 3 * std::string("ding ").size());
  bench.Script().DisableAll();
  bench.Frame();
  EXPECT_EQ(bench.TakeNotes(), "");
}

TEST(Containers, KeepWhatTheyKnowAndForgetWhatIsGone) {
  LevelBench bench;
  const auto waiting = bench.Run("Waiting", {"Wait Sec=0.2", Note("done")});
  const auto gone = bench.List("Gone", {"Comment"});
  const Ref<BLLVarTable> variables = bench.Script().GlobalVars;
  variables->Set("$Lamp", "lit");
  GameObject::DestroyImmediate(&gone->gameObject());
  EXPECT_FALSE(bench.Script().FindInstructionCompByName("Gone"));
  EXPECT_EQ(bench.Script().FindInstructionCompByName("Waiting"), waiting);
  // Set among the global variables and found through the list's own table.
  EXPECT_EQ(waiting->GetVarTable()->Get("$Lamp").ToString(), "lit");
  bench.Frame(15);
  EXPECT_EQ(bench.TakeNotes(), "done");
  // A fresh start forgets the variables. They are fetched through Script() again, as the reference
  // above was taken before it.
  bench.Script().InitFresh(bench.battle->CurStageModel(), true);
  EXPECT_TRUE(bench.Script().GlobalVars->Get("$Lamp").IsNone());
}

}  // namespace
}  // namespace zarn

#pragma once

#include "app/battle/bench.h"
#include "app/battle/level_script/bll_container.h"
#include "app/battle/level_script/bll_instruction_comp.h"
#include "app/battle/level_script/bll_script_manager.h"
#include "app/battle/level_script/bll_trigger.h"
#include "app/battle/map/map_mgr.h"

namespace zarn {

// A battle with a level script of the test's own. Lines can call two functions: "note" writes its text down, "answer"
// gives it back.
//
//   LevelBench bench;
//   bench.Run("List", {"If", "  ScriptRun Func=answer;Params=1", "Then", "  ScriptRun Func=note;Params=yes"});
//   EXPECT_EQ(bench.TakeNotes(), "yes");
class LevelBench : public BattleBench {
 public:
  LevelBench() {
    Function("note", [](const std::string& text) { return Bench::Note(text), Any(); });
    Function("answer", [](const std::string& text) { return Any(text); });
  }
  ~LevelBench() {
    for (const std::string& name : functions) BattleJsExternCall::AllFuncs().erase(name);
  }

  void Function(const std::string& name, std::function<Any(const std::string&)> function) {
    functions.push_back(name);
    BattleJsExternCall::AllFuncs()[name] = [=](Ptr<BLLInstruction>, const std::string& text, Ptr<ParamSet>) {
      return function(text);
    };
  }

  // An object of the stage's logic, as templates have it.
  Ptr<GameObject> Add(std::string_view text) {
    const Ptr<GameObject> object = Bench::Make(text, &battle->CurStageModel()->Logic->transform());
    Script().ForceRefresh();
    battle->CurStageModel()->RefreshMapElementCache(true);
    return object;
  }
  Ptr<BLLInstructionComp> List(const std::string& name, const std::vector<std::string>& lines) {
    Json texts = Json::List();
    for (const std::string& line : lines) texts.Add(line);
    Json list = Json::Object();
    list.Set("$type", "BLLInstructionComp");
    list.Set("Lines", texts);
    return Add("{name: '" + name + "', components: [" + list.Write() + "]}")->GetComponent<BLLInstructionComp>();
  }
  Ptr<BLLInstructionComp> Run(const std::string& name, const std::vector<std::string>& lines) {
    const Ptr<BLLInstructionComp> list = List(name, lines);
    list->ForceExecuteImmediately(&Script());
    return list;
  }
  BLLContainer& Script() { return *battle->BllContainer; }
  static std::string TakeNotes() { return Bench::TakeNotes(); }

 private:
  std::vector<std::string> functions;
};

}  // namespace zarn

#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string_view>
#include <vector>

#include "app/battle/buff/ref_pool.h"
#include "app/battle/level_script/bll_instruction.h"

namespace zarn {

// What lines of level scripts can do, by kind. Each room that builds some adds its rows when the program starts:
//
//   kinds.Do(Kind::ClearSceneBounds, [](Line) { BattleBase::Cur->ClearCamAndPlayerBoundsRegion(); });
//   kinds.ForPlayers(Kind::SetFaction, "ID", [](Line line, PlayerObj& p) { … }).Takes({{"Faction", Is::Whole}});
//   kinds.Check(Kind::CheckNPCGroupClear, IsGroupClear).Takes({{"Group", Is::Whole}});
//   kinds.Add<BLLInstruction_Wait>(Kind::Wait).Takes({{"Sec", Is::Number}});
//
// The packer refuses parameters that a row doesn't name, and so does a line that reads them.
class HIDDEN InstructionKinds {
 public:
  using Kind = BLLInstructionFunc;
  using Status = BLLInstructionStatus;
  using Line = BLLInstruction&;
  using Step = std::function<Status(Line)>;
  using Make = std::function<Ref<BLLInstruction_Implement>()>;

  enum class Is { Text, Whole, Number, Flag, Pair, Buff, Bullet, BehaviourTree, Trigger, List, Region };
  struct Parameter {
    std::string_view name;
    Is is = Is::Text;

    Parameter(const char* name, Is is = Is::Text) : name(name), is(is) {}
  };

  struct Row {
    Make make;
    Step start, update;  // of kinds without a class of their own
    std::vector<Parameter> parameters;
    bool takesAll = false;  // what it is given goes on to others

    Row& Takes(std::initializer_list<Parameter> more) {
      parameters.insert(parameters.end(), more);
      return *this;
    }
    Row& TakesAll() {
      takesAll = true;
      return *this;
    }
    const Parameter* Find(std::string_view name) const;

    RefPool<BLLInstruction_Implement> idle;
  };

  static InstructionKinds& All();
  Row* Find(Kind kind);
  void ClearPools();

  // A kind that keeps something while it runs.
  template <std::derived_from<BLLInstruction_Implement> T> Row& Add(Kind kind) {
    return AddRow(kind, [] { return Ref<BLLInstruction_Implement>(MakeRef<T>()); });
  }
  // One that is over at once. `action` answers nothing, whether it succeeded, or a status; with Running, `update` follows
  // in each frame until that answers another one.
  template <class F> Row& Do(Kind kind, F action) { return AddSteps(kind, ToStep(action), nullptr); }
  template <class F, class G> Row& Do(Kind kind, F action, G update) {
    return AddSteps(kind, ToStep(action), ToStep(update));
  }
  // For everybody whom a parameter names. It succeeds when it did so for one of them.
  template <class F> Row& ForActors(Kind kind, const char* who, F action) {
    return Do(kind, [=](Line line) { return ForEach(line, line.GetParamPlayers(who), action); }).Takes({who});
  }
  template <class F> Row& ForPlayers(Kind kind, const char* who, F action) {
    return Do(kind, [=](Line line) { return ForEach(line, PlayersOf(line, who), action); }).Takes({who});
  }
  // A condition. Its answer becomes the line's return value; without one (nullopt) that is false, and the line fails.
  template <class F> Row& Check(Kind kind, F test) {
    return Do(kind, [=](Line line) { return Answer(line, test(line)) ? Status::Succ : Status::Fail; });
  }
  // Waits until the condition holds.
  template <class F> Row& WaitFor(Kind kind, F test) {
    return Do(
        kind, [](Line) { return Status::Running; },
        [=](Line line) {
          Answer(line, test(line));
          return line.ReturnValue > 0 ? Status::Succ : Status::Running;
        });
  }

 private:
  template <class F> static Step ToStep(F action) {
    return [=](Line line) {
      using Result = decltype(action(line));
      if constexpr (std::is_void_v<Result>) {
        action(line);
        return Status::Succ;
      } else if constexpr (std::same_as<Result, bool>) return action(line) ? Status::Succ : Status::Fail;
      else return action(line);
    };
  }
  template <class L, class F> static bool ForEach(Line line, const L& all, F action) {
    bool isDone = false;
    for (const auto& one : all) {
      if (!one) continue;  // it ended meanwhile
      if constexpr (std::is_void_v<decltype(action(line, *one))>) {
        action(line, *one);
        isDone = true;
      } else isDone |= action(line, *one);
    }
    return isDone;
  }
  static bool Answer(Line line, std::optional<bool> answer) {
    line.SetReturnValue(answer.value_or(false));
    return answer.has_value();
  }
  static List<Ptr<PlayerObj>> PlayersOf(Line line, const char* who);
  Row& AddRow(Kind kind, Make make);
  Row& AddSteps(Kind kind, Step start, Step update);

  std::map<Kind, Row> rows;
};

// Gives lines what they do, and takes it back for others.
class BLLInstruction_Factory {
 public:
  static Ref<BLLInstruction_Implement> Create(Ptr<BLLInstruction> line);  // null, with an error, for unknown kinds
  static void Recycle(Ref<BLLInstruction_Implement> implementation);
  static void ClearPools();
};

void AddFlowInstructions(InstructionKinds& kinds);

}  // namespace zarn

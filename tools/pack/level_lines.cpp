// What can be wrong with the lines of level scripts.
#include "app/battle/level_script/bll_defines.h"
#include "app/battle/level_script/bll_instruction_comp.h"
#include "app/battle/level_script/bll_trigger.h"
#include "app/battle/level_script/instruction_kinds.h"
#include "app/battle/map/regions.h"
#include "engine/core/format.h"
#include "engine/core/number.h"
#include "engine/core/text.h"
#include "pack/battle_names.h"

namespace zarn {
namespace {

using Flow = BLLInstructionListFlowUtils;
using Func = BLLInstructionFunc;
using Is = InstructionKinds::Is;

// Looks only at the form of a value. Kinds that fall to the default, such as Buff or Region, pass
// whatever they hold, because LookAtLine records them as names instead. Bullet gets both: "12"
// passes here and is recorded there, too.
bool Fits(const std::string& value, Is is) {
  switch (is) {
    case Is::Whole:
    case Is::Bullet: return ParseInt(value).has_value();
    case Is::Number: return ParseDouble(value).has_value();
    case Is::Flag: return value == "0" || value == "1";
    case Is::Pair: {
      // "1.5,-2" gives two parts that both parse; "1,2,3" gives three and fails. The count has to
      // be tested first, since both[1] is read behind it.
      const auto both = Split(value, ",");
      return both.size() == 2 && ParseDouble(both[0]) && ParseDouble(both[1]);
    }
    default: return true;
  }
}

// Has to keep step with Fits: Whole, Bullet, Number, Flag and Pair can fail there, so the default
// here speaks for Pair. Another kind that Fits may refuse needs its own words here, or its message
// would ask for two numbers.
std::string_view Wanted(Is is) {
  switch (is) {
    case Is::Whole:
    case Is::Bullet: return "a whole number";
    case Is::Number: return "a number";
    case Is::Flag: return "0 or 1";
    default: return "two numbers";
  }
}

// The line that this one needs and lacks.
std::string_view MissingPartner(const Flow::Lines& lines, const BLLInstruction& line) {
  // Both searches give a position in the lines, where 0 is a valid one, hence the comparison with
  // >= 0.
  const auto before = [&](Func kind) { return Flow::FindLastInstructionByFuncTypeAndIndent(lines, kind, line) >= 0; };
  const auto behind = [&](Func kind) { return Flow::FindNextInstructionByFuncTypeAndIndent(lines, kind, line) >= 0; };
  switch (line.FuncType) {
    case Func::If: return behind(Func::Then) ? "" : "Then";
    case Func::Then: return before(Func::If) ? "" : "If";
    // Else leans on Then and not on If: the Then is itself checked for its If, so a lacking If is
    // told once, at the Then.
    case Func::Else: return before(Func::Then) ? "" : "Then";
    case Func::While: return behind(Func::Do) ? "" : "Do";
    // Do needs a partner on each side, but one lack is told at a time: without a While before it,
    // the End isn't looked for.
    case Func::Do: return !before(Func::While) ? "While" : behind(Func::End) ? "" : "End";
    case Func::End: return before(Func::Do) ? "" : "Do";
    default: return "";
  }
}

}  // namespace

// Works in two passes, because MissingPartner also looks at lines behind the one it is asked
// about: all have to be parsed and numbered before the first is judged.
void BattleNames::LookAtLines(const std::string& asset, const Json& texts) {
  Flow::Lines lines;
  for (const Json& text : texts.Items()) {
    // One unreadable text ends the look at the whole list. If it were left out, the numbers would
    // no longer match the texts, and its neighbours could seem to lack a partner.
    try {
      lines.push_back(BLLInstruction::Parse(text.ToText()));
    } catch (const Error&) {
      return;  // the reader has told
    }
    // Each text adds exactly one line, so this number is also the index of its text. The second
    // loop uses it to get back to the JSON, which knows the place in the file.
    lines.back()->LineNum = lines.Count() - 1;
  }
  for (const Ref<BLLInstruction>& line : lines) {
    const Json& text = texts[static_cast<size_t>(line->LineNum)];
    LookAtLine(asset, text, *line);
    const std::string_view missing = MissingPartner(lines, *line);
    if (!missing.empty()) Report(asset, text, EnumName(line->FuncType) + " has no " + std::string(missing));
  }
}

void BattleNames::LookAtLine(const std::string& asset, const Json& where, const BLLInstruction& line) {
  const std::string kind = EnumName(line.FuncType);
  const InstructionKinds::Row* row = InstructionKinds::All().Find(line.FuncType);
  // Without a row there are no parameters to compare with, so this is the one mistake told for the
  // line.
  if (row == nullptr) return Report(asset, where, "nothing is built that does " + kind);
  for (const auto& [key, value] : line.ParamSet.ParamList) {
    const InstructionKinds::Parameter* parameter = row->Find(key);
    // With takesAll an unknown parameter is no mistake, but it has no kind either, so the next
    // line skips it in both cases.
    if (parameter == nullptr && !row->takesAll) Report(asset, where, kind + " takes no parameter " + key);
    // A value that begins with '$' is neither checked for its form nor recorded as a name: "$x"
    // passes even where 0 or 1 is wanted.
    if (parameter == nullptr || value.starts_with('$')) continue;
    if (!Fits(value, parameter->is)) {
      Report(asset, where, Format("{0} of {1} must be {2}: {3}", key, kind, Wanted(parameter->is), value));
    }
    // Notes the name with its kind, asset and line instead of looking it up at once.
    const auto use = [&](Kind named, const std::string& name) { used.emplace(asset, where.Position().line, named, name); };
    if (parameter->is == Is::Buff) use(Kind::Buff, value);
    if (parameter->is == Is::Bullet) use(Kind::Bullet, value);
    if (parameter->is == Is::BehaviourTree && !IsNone(Kind::BehaviourTree, value)) use(Kind::BehaviourTree, value);
    if (parameter->is == Is::Trigger) use(Kind::Trigger, value);
    if (parameter->is == Is::List) use(Kind::List, value);
    // A value with this prefix names a region whatever the kind of its parameter, and only what
    // follows the prefix is the name. The else keeps such a value from being recorded a second
    // time with its prefix.
    const std::string& prefix = BLLDefines::PosRegionTypeNamePrefix;
    if (value.starts_with(prefix)) use(Kind::Region, value.substr(prefix.size()));
    else if (parameter->is == Is::Region) use(Kind::Region, value);
  }
}

// Triggers, lists and regions are found by the names of their objects; regions only in their own stage.
void BattleNames::LookAtObject(const std::string& asset, const Json& object) {
  // HasRegion follows these links to the regions that an asset takes over from its template.
  if (const Json* beginning = object.Find("template")) templates.emplace(asset, beginning->ToText());
  const std::string name = object["name"].ToText();
  for (const Json& component : object["components"].Items()) {
    const Type* type = FindType(component["$type"].ToText());
    if (type == nullptr) continue;  // the reader has told
    if (type->Is(TypeOf<BLLTrigger>())) known.emplace(Kind::Trigger, "", name);
    if (type->Is(TypeOf<BLLInstructionComp>())) known.emplace(Kind::List, "", name);
    if (type->Is(TypeOf<LogicRegion>())) known.emplace(Kind::Region, asset, name);
  }
}

// Stages may begin as others.
bool BattleNames::HasRegion(const std::string& asset, const std::string& name) const {
  if (known.contains({Kind::Region, asset, name})) return true;
  const auto [first, last] = templates.equal_range(asset);
  // If A begins as B and B as C, a region of C is found for A, but one of A is not found for C. An
  // asset without a template gives an empty range, and so false.
  return std::any_of(first, last, [&](const auto& one) { return HasRegion(one.second, name); });
}

}  // namespace zarn

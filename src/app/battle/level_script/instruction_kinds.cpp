/*
 * Keeps one row per kind of script line and hands out the objects that carry lines out. Create
 * finds the row by the line's kind and takes an implementation from the row's pool; Recycle resets
 * it and gives it back to the same pool. Kinds made of plain functions share one class, which
 * calls the functions in its row. Rows have to be added before a line of their kind is created.
 */
#include "app/battle/level_script/instruction_kinds.h"

#include <algorithm>

#include "app/battle/core/guarded.h"
#include "app/battle/player/player_obj.h"
#include "engine/core/format.h"

namespace zarn {

using Moxa::Debug::LogTool;

namespace {

// What a row alone describes.
class InstructionSteps : public BLLInstruction_Implement {
 public:
  explicit InstructionSteps(const InstructionKinds::Row& row) : row(row) {}
  BLLInstructionStatus DoStart() override { return row.start(*m_parent); }
  // Without an update step a line that is still running succeeds in its next frame.
  BLLInstructionStatus DoUpdate(Fp) override { return row.update ? row.update(*m_parent) : BLLInstructionStatus::Succ; }

 private:
  const InstructionKinds::Row& row;
};

}  // namespace

InstructionKinds& InstructionKinds::All() {
  // Built at the first call, so rows can be added during static initialisation in whatever order.
  // AddFlowInstructions gets the object passed in, because calling All() from there would enter
  // this initialiser again.
  static InstructionKinds* all = [] {
    auto* kinds = new InstructionKinds;
    kinds->AddRow(Kind::None, [] { return MakeRef<BLLInstruction_Implement>(); }).TakesAll();  // calls of scripts have one
    AddFlowInstructions(*kinds);
    return kinds;
  }();
  return *all;
}

const InstructionKinds::Parameter* InstructionKinds::Row::Find(std::string_view name) const {
  const auto found = std::ranges::find(parameters, name, &Parameter::name);
  return found == parameters.end() ? nullptr : &*found;
}

InstructionKinds::Row* InstructionKinds::Find(Kind kind) {
  const auto found = rows.find(kind);
  return found == rows.end() ? nullptr : &found->second;
}

InstructionKinds::Row& InstructionKinds::AddRow(Kind kind, Make make) {
  Row& row = rows[kind];
  // Adding a kind twice starts afresh: steps, parameters and idle objects of the earlier row go.
  row = {};
  row.make = std::move(make);
  return row;
}

InstructionKinds::Row& InstructionKinds::AddSteps(Kind kind, Step start, Step update) {
  Row& row = AddRow(kind, nullptr);
  row.start = std::move(start);
  row.update = std::move(update);
  // The reference may be kept because a std::map doesn't move its entries when others are added.
  row.make = [&row] { return Ref<BLLInstruction_Implement>(MakeRef<InstructionSteps>(row)); };
  return row;
}

void InstructionKinds::ClearPools() {
  for (auto& [kind, row] : rows) row.idle.Clear();
}

List<Ptr<PlayerObj>> InstructionKinds::PlayersOf(Line line, const char* who) {
  List<Ptr<PlayerObj>> players;
  for (const Ptr<ActorBase>& actor : line.GetParamPlayers(who)) {
    if (const Ptr<PlayerObj> player = actor ? actor->AsPlayer() : nullptr) players.push_back(player);
  }
  return players;
}

Ref<BLLInstruction_Implement> BLLInstruction_Factory::Create(Ptr<BLLInstruction> line) {
  if (InstructionKinds::Row* row = InstructionKinds::All().Find(line->FuncType)) {
    Ref<BLLInstruction_Implement> implementation = row->idle.Take(row->make);
    // Recycle finds the pool by this kind, so it is set on each object that is handed out.
    implementation->m_FuncType = line->FuncType;
    return implementation;
  }
  LogTool::LogError("GamePlay",
                    Format("BLLInstruction_Factory::Create() can't find BLLInstructionImpPool for {0}", line->FuncType));
  return {};
}

void BLLInstruction_Factory::Recycle(Ref<BLLInstruction_Implement> implementation) {
  InstructionKinds::Row* row = InstructionKinds::All().Find(implementation->FuncType());
  if (row == nullptr) {
    return LogTool::LogError("GamePlay", Format("BLLInstruction_Factory::Recycle() can't find BLLInstructionImpPool for {0}",
                                                implementation->FuncType()));
  }
  // An implementation goes back to the pool only if its reset went through; otherwise a later line
  // could inherit its leftovers.
  if (Guarded([&] { implementation->OnRecycle(); })) row->idle.Give(implementation);
}

void BLLInstruction_Factory::ClearPools() { InstructionKinds::All().ClearPools(); }

}  // namespace zarn

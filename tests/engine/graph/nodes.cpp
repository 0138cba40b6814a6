/*
 * Turns what happens to the test nodes into notes in the bench and then calls the test's hooks,
 * which may end, reset or replace things from inside the call.
 */
#include "engine/graph/nodes.h"

#include "engine/bench.h"

namespace zarn {

void Work::Note(const std::string& mark) {
  Bench::Note(name + mark);
  if (auto found = reactions.find(name + mark); found != reactions.end()) {
    const auto react = found->second;  // it may clear the table
    react(*this);
  }
}

void Work::OnExecute() {
  count = 0;
  Note("+");
  EndIfDue();
}

void Work::OnUpdate() {
  ++count;
  Note(".");
  EndIfDue();
}

void Work::OnStop() { Note("-"); }

void Work::EndIfDue() {
  // Checked at count 0 too, so an action with 0 updates ends while it begins.
  if (count == updates.Get()) EndAction(!fails.Get());
}

Treelet::Status Lot::Perform(const Ptr<Object>&, Treelet::Blackboard&) { return Treelet::Status::Success; }

Treelet::Status Line::OnExecute(const Ptr<Object>&, Treelet::Blackboard&) {
  Bench::Note(text);
  if (auto react = onEnter) react(*this);
  return Treelet::Status::Running;
}

}  // namespace zarn

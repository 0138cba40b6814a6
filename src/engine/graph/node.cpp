/*
 * Runs and resets single nodes. Execute calls Perform and stores its result as the status, while
 * Leave marks whatever still runs of the node as outdated. Reset walks on through the connections;
 * ResetAlone stays with one node. The rest reads and writes connections as data.
 */
#include "engine/graph/node.h"

#include "engine/core/data_reader.h"
#include "engine/core/log.h"
#include "engine/graph/graph.h"

namespace zarn::Treelet {

Status Connection::Execute(const Ptr<Object>& agent, Blackboard& blackboard) const {
  return target->Execute(agent, blackboard);
}

void Connection::Reset() const {
  if (target) target->Reset();
}

Status Node::Execute(const Ptr<Object>& agent, Blackboard& blackboard) {
  const Ref<Graph> keep(ownGraph);  // the node may be what drops it
  if (!keep || !keep->isRunning()) return Status::Resting;
  // The execution that begins a run sets zero, and each one that finds the node Running adds the
  // graph's step.
  elapsedTime = status == Status::Running ? elapsedTime + keep->deltaTime : Fp();
  const uint32_t before = leaves;
  Status result = Status::Failure;
  ++executions;
  Attempt([&] { result = Perform(agent, blackboard); });
  --executions;
  // If the node was left meanwhile, the status set by whoever left it stands.
  if (leaves == before) status = result;
  return status;
}

void Node::Reset() {
  // A node at rest with nothing on the stack ends the walk, so nodes behind it aren't reached this
  // way.
  if (status == Status::Resting && executions == 0) return;
  ResetAlone();
  for (size_t i = 0; i < out.size(); ++i) out[i].Reset();
}

void Node::ResetAlone() {
  Leave();
  status = Status::Resting;
  elapsedTime = Fp();
  Attempt([&] { OnReset(); });
}

void Node::Leave() { ++leaves; }

void Node::LogError() const {
  const Type* type = TypeOf(*this);
  const std::string name = type != nullptr ? std::string(type->Name()) : "node";
  const std::string place = (ownGraph ? ownGraph->name() : "") + ", " + name + " " + std::to_string(position);
  Log(LogLevel::Error, "Treelet", place + ": " + DescribeCurrentError());
}

}  // namespace zarn::Treelet

namespace zarn {

using Treelet::Connection;

Any ValueTypeOf<Connection>::Get(const void* connection) {
  return Any(Ptr<Object>(static_cast<const Connection*>(connection)->target));
}

void ValueTypeOf<Connection>::Read(void* address, const Json& data, DataReader& reader) {
  auto& connection = *static_cast<Connection*>(address);
  if (data.IsNumber()) connection.position = data.ToInt();
  else if (data.IsText()) connection.id = data.ToText();
  else connection.nested = reader.Create<Treelet::Node>(data);
}

// After loading, nested nodes stand in the graph's flat list, so a position is enough for each
// authored form.
Json ValueTypeOf<Connection>::Write(const void* address, DataWriter&) {
  const auto& connection = *static_cast<const Connection*>(address);
  return connection.target ? Json(connection.target->position) : Json();
}

}  // namespace zarn

/*
 * Loads, copies and runs graphs of nodes. OnLoaded turns authored data into one flat list with
 * connections and parameters in place, and has to come before Start, which works on that list.
 * Clone writes a graph as text and reads it back, ending in OnLoaded again. From Start on, Update
 * gathers time and hands it to Tick, until Stop resets the nodes and reports the end. Nodes may
 * stop or restart the graph while it starts, so Start checks running and runs after them.
 */
#include "engine/graph/graph.h"

#include <algorithm>
#include <unordered_map>

#include "engine/core/data_reader.h"
#include "engine/core/data_writer.h"
#include "engine/core/frame_time.h"
#include "engine/core/number.h"
#include "engine/core/type.h"
#include "engine/graph/parameter.h"

namespace zarn::Treelet {

namespace {

// Filled once for each type, then looked up. Growth of an unordered_map leaves its elements where
// they are, so references given out earlier stay good.
const std::vector<Type::FoundField>& ParametersOf(const Type& type) {
  static std::unordered_map<const Type*, std::vector<Type::FoundField>> known;
  const auto [place, isNew] = known.try_emplace(&type);
  if (!isNew) return place->second;
  for (const Type::FoundField& found : type.AllFields()) {
    const bool isParameter = found.field->type->name.starts_with("zarn::Treelet::BBParameter<");
    if (isParameter && !found.field->isStatic) place->second.push_back(found);
  }
  return place->second;
}

}  // namespace

template <class F> void Graph::ForParameters(Node& node, const F& act) {
  const Type* type = TypeOf(node);
  if (type == nullptr) return;
  void* self = type->operations.fromObject(&node);
  for (const auto& [owner, field] : ParametersOf(*type)) {
    // A field may come from a base class, so the object is cast to the field's owner before its
    // address is taken.
    act(*static_cast<BBParameterBase*>(field->In(type->Cast(self, *owner))));
  }
}

void Graph::Start(Ptr<Object> agent, Ptr<Blackboard> extra, UpdateMode mode, Delegate<void(bool)> done) {
  const Ref<Graph> self(this);
  Stop(false);
  ownAgent = agent;
  blackboard.parent = extra;
  finished = std::move(done);
  running = true;
  hasTicked = false;
  gathered = deltaTime = Fp();
  // A node's callback below may stop the graph and start it anew; the number then differs and this
  // older start gives up.
  const uint32_t run = ++runs;
  if (mode == UpdateMode::Normal) {
    frames = MainLoop::AddHook(FramePhase::Update, 0, [weak = Ptr<Graph>(this)] {
      if (weak) weak->Update(Fp(FrameTime::deltaTime));
    });
  }
  for (size_t i = 0; i < nodes.size() && running && run == runs; ++i) nodes[i]->Attempt([&] { nodes[i]->OnGraphStarted(); });
  if (running && run == runs) OnStarted();
}

void Graph::Update(Fp delta) {
  if (!running) return;
  gathered += delta;
  if (hasTicked && gathered < updateInterval) return;
  hasTicked = true;
  // The whole sum is handed on and nothing is carried over: with an interval of 5 and steps of 2,
  // the first update ticks with 2, the next two wait at 2 and 4, and the fourth ticks with 6.
  deltaTime = std::exchange(gathered, Fp());
  const Ref<Graph> self(this);
  Tick();
}

void Graph::Stop(bool success) {
  if (!running) return;
  const Ref<Graph> self(this);
  // Cleared before the resets, so that a Stop from inside OnReset returns at once.
  running = false;
  frames = nullptr;
  for (size_t i = 0; i < nodes.size(); ++i) {
    // A node in its first execution still rests by status; only the count of executions tells that
    // it needs the reset.
    if (nodes[i]->status != Status::Resting || nodes[i]->executions > 0) nodes[i]->ResetAlone();
  }
  // Emptied before the call, so that the delegate can start the graph again with a new one.
  std::exchange(finished, {})(success);
}

void Graph::Detach() {
  Stop(false);
  ownAgent = nullptr;
  blackboard.parent = nullptr;
  blackboard.TakeVariables(firstVariables);
  for (const Ref<Node>& node : nodes) {
    ForParameters(*node, [](BBParameterBase& parameter) { parameter.ForgetChanges(); });
    node->Attempt([&] { node->OnDetached(); });
  }
}

Ref<Graph> Graph::Clone() const {
  List<Ref<NamedObject>> references;
  const std::string text = Serialize(references);
  return Deserialize(text, references);
}

std::string Graph::Serialize(List<Ref<NamedObject>>& references) const {
  DataWriter writer;
  writer.nameObject = [&](const Object& object) -> std::string {
    auto* asset = dynamic_cast<const NamedObject*>(&object);
    if (asset == nullptr) return {};
    references.push_back(Ref<NamedObject>(const_cast<NamedObject*>(asset)));
    return "@" + std::to_string(references.size() - 1);
  };
  Json data = writer.Write(*this);
  data.Set("name", name());
  return data.Write();
}

// The references must be the list that Serialize filled for this text, since places in the text
// index it directly.
Ref<Graph> Graph::Deserialize(const std::string& text, const List<Ref<NamedObject>>& references) {
  DataReader reader("a copy of a graph");
  reader.findObject = [&](std::string_view place, const Type&) {
    return Any(references[static_cast<size_t>(*ParseInt(place))]);
  };
  Json data = Json::Parse(text);
  const std::string name = data["name"].ToText();
  data.Remove("name");
  Ref<Graph> copy = reader.Create<Graph>(data);
  reader.ThrowProblems();
  // OnLoaded puts the name into its errors, so it is set first.
  copy->SetName(name);
  copy->OnLoaded();
  return copy;
}

void Graph::OnLoaded() {
  if (root) nodes.insert(nodes.begin(), std::exchange(root, nullptr));
  // Positions in the data count the authored list, root included. With A holding X and Y, followed
  // by B, the flat list is A, X, Y, B: a connection to 1 still means B, whose own position becomes
  // 3.
  const List<Ref<Node>> authored = std::exchange(nodes, {});
  for (const Ref<Node>& node : authored) Flatten(nodes, node);
  for (size_t i = 0; i < nodes.size(); ++i) {
    nodes[i]->ownGraph = this;
    nodes[i]->position = static_cast<int>(i);
  }
  for (const Ref<Node>& node : nodes) {
    for (Connection& connection : node->out) {
      connection.target = Target(connection, authored);
      connection.nested = nullptr;
      if (connection.target) continue;
      const std::string place = connection.id.empty() ? std::to_string(connection.position) : connection.id;
      throw DataError(name() + ": node " + std::to_string(node->position) + " leads to " + place + ", which isn't there");
    }
    if (node->MaxOut() >= 0 && node->out.Count() > node->MaxOut()) {
      throw DataError(name() + ": node " + std::to_string(node->position) + " has too many connections");
    }
    ForParameters(*node, [this](BBParameterBase& parameter) { parameter.SetBlackboard(&blackboard); });
  }
  firstVariables.TakeVariables(blackboard);
}

void Graph::Flatten(List<Ref<Node>>& all, const Ref<Node>& node) {
  if (!node) throw DataError(name() + " has a node without content");
  all.push_back(node);
  for (const Connection& connection : node->out) {
    if (connection.nested) Flatten(all, connection.nested);
  }
}

Ptr<Node> Graph::Target(const Connection& connection, const List<Ref<Node>>& authored) const {
  if (connection.nested) return connection.nested;
  if (connection.id.empty()) {
    // A negative position becomes a huge unsigned number, so this one comparison covers it too.
    const auto place = static_cast<size_t>(connection.position);
    return place < authored.size() ? Ptr<Node>(authored[place]) : nullptr;
  }
  for (const Ref<Node>& node : nodes) {
    if (node->id == connection.id) return node;
  }
  return nullptr;
}

// Takes each node once all that lead to it are taken: those of a ring never are.
void Graph::RefuseRings() const {
  constexpr int deepest = 500;
  struct Place {
    int open = 0;  // connections from nodes that aren't taken yet
    int depth = 0;
  };
  std::vector<Place> places(nodes.size());
  const auto placeOf = [&](const Node& node) -> Place& { return places[static_cast<size_t>(node.position)]; };
  for (const Ref<Node>& node : nodes) {
    for (const Connection& connection : node->out) ++placeOf(*connection.target).open;
  }
  std::vector<const Node*> next;
  for (const Ref<Node>& node : nodes) {
    if (placeOf(*node).open == 0) next.push_back(node.Get());
  }
  for (size_t i = 0; i < next.size(); ++i) {
    // Starting nodes get depth 1, and a chain of 501 throws at its last node. A node joins the
    // list only after its last incoming connection, when its longest way is known.
    const int depth = placeOf(*next[i]).depth + 1;
    if (depth > deepest) throw DataError(name() + ": its nodes are nested too deeply");
    for (const Connection& connection : next[i]->out) {
      Place& below = placeOf(*connection.target);
      below.depth = std::max(below.depth, depth);
      if (--below.open == 0) next.push_back(connection.target.Get());
    }
  }
  if (next.size() < nodes.size()) throw DataError(name() + ": its nodes lead round in a ring");
}

namespace {

int32_t lastSeed = 0;

}  // namespace

void Seed(int32_t seed) { lastSeed = seed; }
int32_t CurrentSeed() { return lastSeed; }

}  // namespace zarn::Treelet

#pragma once

#include <string>
#include <vector>

#include "engine/assets/basic_assets.h"
#include "engine/core/main_loop.h"
#include "engine/graph/node.h"

namespace zarn::Treelet {

enum class UpdateMode : int32_t {
  Normal = 0,  // by itself, in every frame
  Manual = 3,  // its owner calls Update
};

// Nodes that lead to each other and share variables. The first node is the one that it starts with.
//
//   {"$type": "BehaviourTree", "vars": {"BeHit": ""}, "root": {"$type": "Sequence", "out": [{…}, {…}]}}
//   {"$type": "DialogueTree", "nodes": [{"$type": "Line", "out": [1]}, {"$type": "Line", "id": "end"}]}
//
// The asset itself never runs: everybody has a copy of his own, with its state in it.
class Graph : public DataAsset {
 public:
  Blackboard blackboard NAMED("vars");
  List<Ref<Node>> nodes;    // in the order of the data, with each node before those that stand inside it
  UNSAVED Ref<Node> root;   // another way to write the first node
  Fp updateInterval;        // at least so much time lies between two updates
  UNSAVED Fp deltaTime;     // since the update before this one

  PROPERTY bool isRunning() const { return running; }
  PROPERTY const Ptr<Object>& agent() const { return ownAgent; }

  // `extra` are variables behind the graph's own. `done` is called once, with whether it ended well; it may stop,
  // start or drop the graph.
  void Start(Ptr<Object> agent, Ptr<Blackboard> extra, UpdateMode mode, Delegate<void(bool)> done = {});
  // The first update after the start runs at once; later ones gather time until the interval has passed.
  void Update(Fp delta);
  void Stop(bool success);
  // Forgets who it ran for, and all that has happened to it: it is like a new copy of its asset.
  void Detach();

  Ref<Graph> Clone() const;
  template <class G> HIDDEN Ref<G> CloneAs() const { return Ref<G>(Cast<G>(Clone())); }
  // The same in two steps. The text refers to assets by their place in the list.
  std::string Serialize(List<Ref<NamedObject>>& references) const;
  static Ref<Graph> Deserialize(const std::string& text, const List<Ref<NamedObject>>& references);

  // Puts connections and parameters in place. DataError when a connection leads nowhere.
  HIDDEN void OnLoaded() override;

 protected:
  virtual void OnStarted() {}
  virtual void Tick() = 0;
  // DataError when nodes lead back to an earlier one, or a way through them is longer than any stack.
  void RefuseRings() const;

 private:
  void Flatten(List<Ref<Node>>& all, const Ref<Node>& node);
  Ptr<Node> Target(const Connection& connection, const List<Ref<Node>>& authored) const;
  template <class F> void ForParameters(Node& node, const F& act);

  Blackboard firstVariables;  // the variables that it begins with
  bool running = false;
  uint32_t runs = 0;
  bool hasTicked = false;
  Fp gathered;
  Ptr<Object> ownAgent;
  Delegate<void(bool)> finished;
  MainLoop::Hook frames;
};

// Battles start their random numbers here as well. The nodes of the engine draw none; those of others may
// begin with this seed.
void Seed(int32_t seed);
int32_t CurrentSeed();

}  // namespace zarn::Treelet

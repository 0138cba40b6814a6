/*
 * Common ground for the graph tests: reads graphs from lenient JSON, starts them for an agent in
 * manual mode and collects the bench's notes per update.
 */
#pragma once

#include "engine/bench.h"
#include "engine/graph/nodes.h"

namespace zarn {

class Graphs : public testing::Test {
 protected:
  // The hooks are static and often capture a test's locals, so they must not survive it.
  ~Graphs() override {
    Work::reactions.clear();
    Line::onEnter = nullptr;
  }

  template <class G = Treelet::BehaviourTree> static Ref<G> Read(std::string_view text) {
    DataReader reader("test");
    Ref<G> graph = reader.Create<G>(Json::Parse(text, Json::Mode::Lenient));
    // Problems gathered while reading are thrown here, before OnLoaded works on a graph that is
    // incomplete.
    reader.ThrowProblems();
    graph->OnLoaded();
    return graph;
  }
  Ref<Treelet::BehaviourTree> StartTree(std::string_view text) {
    auto tree = Read(text);
    Start(tree);
    return tree;
  }
  void Start(const Ref<Treelet::Graph>& graph) { graph->Start(agent, nullptr, Treelet::UpdateMode::Manual, Ended()); }
  static Delegate<void(bool)> Ended() {
    return [](bool success) { Bench::Note(success ? "well" : "badly"); };
  }
  // The notes of some updates of a tenth of a second, each in a line of its own.
  static std::string Run(const Ref<Treelet::Graph>& graph, int updates = 1) {
    std::string text;
    for (int i = 0; i < updates; ++i) {
      graph->Update(Fp(1) / 10);
      text += (i == 0 ? "" : " | ") + Bench::TakeNotes();
    }
    return text;
  }

  Bench bench;
  Ptr<Object> agent = GameObject::Create("Agent");
};

}  // namespace zarn

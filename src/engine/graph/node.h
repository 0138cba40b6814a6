#pragma once

#include <cstdint>
#include <string>

#include "engine/core/converters.h"
#include "engine/core/list.h"
#include "engine/graph/blackboard.h"

namespace zarn::Treelet {

class Graph;
class Node;

enum class Status : int32_t {
  Failure,
  Success,
  Running,
  Resting,   // it hasn't run since the last reset, or doesn't want to now
  Optional,  // whoever runs it goes on as if it weren't there
};

// Leads from a node to the next one, or to one below it.
class HIDDEN Connection {
 public:
  Ptr<Node> target;

  Status Execute(const Ptr<Object>& agent, Blackboard& blackboard) const;
  void Reset() const;

 private:
  friend Graph;
  friend ValueTypeOf<Connection>;

  // As authored, until the graph puts the target in place.
  int position = -1;
  std::string id;
  Ref<Node> nested;
};

// A step of a graph. In a behaviour tree it runs at every update until it has an end; in a dialogue only while
// it is the current one.
class Node : public Object {
 public:
  std::string id;   // connections may lead here by it
  std::string tag;  // for whoever looks for certain nodes
  List<Connection> out;
  UNSAVED Status status = Status::Resting;
  UNSAVED Fp elapsedTime;  // since it began to run, in the graph's time

  PROPERTY Ptr<Graph> graph() const { return ownGraph; }
  virtual int MaxOut() const { return -1; }  // how many connections may leave it; -1: any number

  // Runs it once. An error is logged and counts as failure. When the node is reset or left meanwhile, its own
  // result means nothing any more.
  HIDDEN Status Execute(const Ptr<Object>& agent, Blackboard& blackboard);
  // Also resets everything behind it. A resting node stays as it is.
  void Reset();
  // Logs the error that is being handled, with the names of graph and node.
  HIDDEN void LogError() const;

 protected:
  virtual Status Perform(const Ptr<Object>& agent, Blackboard& blackboard) = 0;
  virtual void OnReset() {}
  virtual void OnGraphStarted() {}
  virtual void OnDetached() {}  // forgets what it keeps from run to run: the graph will serve somebody else

 private:
  friend Graph;
  friend class DialogueTree;
  friend ValueTypeOf<Connection>;

  template <class F> void Attempt(F&& step) const {
    try {
      step();
    } catch (...) {
      LogError();
    }
  }
  void Leave();  // drops the result of what runs of it
  void ResetAlone();

  Ptr<Graph> ownGraph;
  int position = -1;  // in the graph
  uint32_t leaves = 0;
  uint32_t executions = 0;  // that are on the stack
};

}  // namespace zarn::Treelet

namespace zarn {

// In authored data a connection is the position of a node, its id, or the node itself.
template <> struct ValueTypeOf<Treelet::Connection> {
  static consteval ValueType Make() {
    return {.kind = ValueType::Kind::Any, .name = "zarn::Treelet::Connection", .get = &Get, .read = &Read, .write = &Write};
  }
  static Any Get(const void* connection);
  static void Read(void* connection, const Json& data, DataReader& reader);
  static Json Write(const void* connection, DataWriter& writer);
};

}  // namespace zarn
